#pragma once

#include "uilib/ribbon/elements/BaseRibbonElement.h"

/// A line between elements. As a sub-item of a button it lies between the rows of the menu.
class CZavuRibbonSeparator : public CZavuBaseRibbonElement {
    DECLARE_DYNCREATE(CZavuRibbonSeparator)

public:
    explicit CZavuRibbonSeparator(BOOL horizontal = FALSE) : bIsHorz(horizontal) {}

    CSize GetRegularSize(CDC* dc) override;
    BOOL IsSeparator() const override { return TRUE; }
    BOOL IsTabStop() const override { return FALSE; }
    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    int AddToListBox(CZavuRibbonCommandsListBox* list, BOOL deep) override;
    CZavuGridRow* AddToGrid(CZavuGridCtrl*, CZavuGridRow*) override { return nullptr; }
    void OnDrawOnList(CDC* dc, const CString& text, int textOffset, CRect line, BOOL selected,
                      BOOL highlighted) override;
    void OnDraw(CDC* dc) override;
    void OnAddToParentMenu(CZavuBaseRibbonElement*) override { bIsHorz = TRUE; }

    BOOL bIsHorz;  ///< the line lies; else it stands
};
