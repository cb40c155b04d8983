#pragma once

#include "uilib/ribbon/elements/RibbonButton.h"

/// The chevron at the end of the row of tabs. It minimizes the ribbon, or restores it.
class CZavuRibbonMinimizeButton : public CZavuRibbonButton {
    DECLARE_DYNCREATE(CZavuRibbonMinimizeButton)

public:
    CString GetToolTipText() const override;
    CSize GetRegularSize(CDC* dc) override;
    CSize GetCompactSize(CDC* dc) override { return GetRegularSize(dc); }
    BOOL CanBeAddedToQuickAccessToolbar() const override { return FALSE; }
    BOOL IsTabStop() const override { return FALSE; }
    void OnDraw(CDC* dc) override;
    void OnLButtonUp(CPoint point) override;
    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;
};
