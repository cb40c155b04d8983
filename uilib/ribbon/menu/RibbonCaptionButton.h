#pragma once

#include "uilib/ribbon/elements/RibbonButton.h"

/// Minimizes, restores or closes a maximized document, from the end of the row of tabs.
class CZavuRibbonCaptionButton : public CZavuRibbonButton {
    DECLARE_DYNCREATE(CZavuRibbonCaptionButton)

public:
    /// `command`: SC_MINIMIZE, SC_RESTORE or SC_CLOSE. Without a target it goes to the bar's frame.
    explicit CZavuRibbonCaptionButton(UINT command = 0, HWND target = nullptr);

    /// With the tip that belongs to it.
    void SetCommand(UINT command);

    CSize GetRegularSize(CDC* dc) override;
    CSize GetCompactSize(CDC* dc) override { return GetRegularSize(dc); }
    BOOL CanBeAddedToQuickAccessToolbar() const override { return FALSE; }
    int AddToListBox(CZavuRibbonCommandsListBox*, BOOL) override { return -1; }
    CZavuGridRow* AddToGrid(CZavuGridCtrl*, CZavuGridRow*) override { return nullptr; }
    void OnDraw(CDC* dc) override;
    BOOL IsDetachedFromRibbonBar() const override { return FALSE; }
    void OnLButtonUp(CPoint point) override;
    BOOL IsCaptionButton() const override { return TRUE; }

    HWND hwndTarget = nullptr;
};
