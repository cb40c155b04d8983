#pragma once

class CArchive;

/// How the tabs of documents look and act.
struct CZavuMDITabOptions {
    CZavuMDITabOptions();
    /// Only what concerns the layout: eight of the fields.
    void Serialize(CArchive& archive);

    int nLocation = 1;      ///< a `CZavuBaseTabWnd::Location`: at the top
    int nStyle = 3;         ///< a `CZavuTabWnd::Style`: raised and scrolling
    int nTabCloseMode = 0;  ///< a `CZavuTabWnd::CloseButtonMode`
    int bTabIcons = 0;
    int bStripCloseButton = 1;
    int bCustomTooltips = 0;  ///< the frame is asked by ROVA_ON_GET_TAB_TOOLTIP
    int bAutoColors = 0;
    int bActiveTabsMenu = 0;  ///< a menu of all tabs in place of scrolling
    int bTabDrag = 1;
    int nBorderSize;  ///< at first the look's; -1: the tab window's own
    int bDrawFrame = 1;
    int bActiveTabClose = 0;  ///< counts while `nTabCloseMode` is 0
    int bReuseGroupWnds = 0;
    int bBoldActiveTab = 1;
    int bLargeFont = 0;
};
