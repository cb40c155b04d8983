#pragma once

#include "uilib/ribbon/elements/RibbonButton.h"

/// An arrow at the end of a category whose panels do not fit. It scrolls them, again and again while it is pressed.
class CZavuRibbonCategoryScroll : public CZavuRibbonButton {
    DECLARE_DYNCREATE(CZavuRibbonCategoryScroll)

public:
    BOOL IsAutoRepeatMode(int&) const override { return TRUE; }
    BOOL OnAutoRepeat() override;
    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    void OnDraw(CDC* dc) override;
    void OnLButtonDown(CPoint) override { OnAutoRepeat(); }
    void OnLButtonUp(CPoint) override {}

    BOOL bIsLeft = FALSE;
};
