#pragma once

#include "platform/app/controls/ListBox.h"
#include "platform/app/dialogs/PropertyPage.h"

class CZavuToolbarButton;

/// Commands, each drawn as its button would be in a menu. They can be dragged onto toolbars and into menus, which make
/// new buttons of them. The item data are the buttons.
class CButtonsTextList : public CListBox {
    DECLARE_DYNAMIC(CButtonsTextList)

public:
    void PreSubclassWindow() override;
    void MeasureItem(LPMEASUREITEMSTRUCT item) override;
    void DrawItem(LPDRAWITEMSTRUCT item) override;

protected:
    void OnLButtonDown(UINT keys, CPoint point);
    BOOL OnEraseBkgnd(CDC* dc);
    /// The control fills nothing itself.
    HBRUSH CtlColor(CDC*, UINT) { return static_cast<HBRUSH>(::GetStockObject(NULL_BRUSH)); }
    DECLARE_MESSAGE_MAP()

private:
    int m_nItemHeight = 0;
};

/// The page "Commands": the catalogue by categories.
class CZavuCustomizePage : public CPropertyPage {
    DECLARE_DYNCREATE(CZavuCustomizePage)

public:
    CZavuCustomizePage();

    /// Of the category that holds every command; it is shown in the order of the alphabet.
    void SetAllCommandsName(LPCTSTR name) { m_strAllCommands = name; }
    BOOL OnInitDialog() override;
    /// The catalogue has changed. The user's choice stays where it can.
    void ListAgain();

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    void OnCategoryChanged();
    void OnCommandChanged();
    /// Null: of none.
    void ShowDescription(const CZavuToolbarButton* button);
    DECLARE_MESSAGE_MAP()

private:
    CListBox m_wndCategories;
    CButtonsTextList m_wndCommands;
    CString m_strDescription;
    CString m_strAllCommands;
};
