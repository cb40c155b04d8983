#pragma once

#include "platform/app/controls/ListBox.h"
#include "uilib/foundation/LifeToken.h"

class CZavuBaseRibbonElement;
class CZavuRibbonBar;

/// A list of a ribbon's commands, from which the user picks some. Elements put themselves in
/// (`CZavuBaseRibbonElement::AddToListBox`) and draw their lines; a line's data is its element, which must outlive the
/// list.
class CZavuRibbonCommandsListBox : public CListBox {
    DECLARE_DYNAMIC(CZavuRibbonCommandsListBox)

public:
    explicit CZavuRibbonCommandsListBox(CZavuRibbonBar* ribbonBar);

    /// Answers the line.
    int AddElement(CZavuBaseRibbonElement* element, const CString& text);
    CZavuBaseRibbonElement* GetElement(int line) const;
    CZavuBaseRibbonElement* GetSelected() const { return GetElement(GetCurSel()); }
    /// -1: none.
    int FindCommand(UINT id) const;
    /// Of separators; empty: the library's own.
    CString GetSeparatorText() const;

    BOOL PreCreateWindow(CREATESTRUCT& create) override;
    void MeasureItem(LPMEASUREITEMSTRUCT item) override;
    void DrawItem(LPDRAWITEMSTRUCT item) override;

    CZavuWeakPtr<CZavuRibbonBar> pRibbonBar;
    /// A button with a menu is listed beside another element with the same command.
    BOOL bAllowMenuDuplicates = FALSE;
};
