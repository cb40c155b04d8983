#pragma once

#include "uilib/toolbars/ToolBar.h"

/// At the top of a tasks pane: back, forward, home, and the active page's name with the menu of all pages.
class CZavuTasksPaneToolBar : public CZavuToolBar {
    DECLARE_SERIAL(CZavuTasksPaneToolBar)

public:
    void UpdateMenuButtonText(const CString& text);
    void RebuildHistoryMenus();

    /// The menu button takes all that is left of the row; the close button never shows.
    void AdjustLocations() override;
    /// The pane's too.
    void RecalcLayout() override;
    BOOL OnUserToolTip(CZavuToolbarButton* button, CString& text) const override;
    BOOL IsInControlBarMenu() const override { return FALSE; }
    BOOL IsButtonExtraSizeAvailable() const override { return FALSE; }
    BOOL IsShownInToolbarsList() const override { return FALSE; }
};
