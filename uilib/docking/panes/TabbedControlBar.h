#pragma once

#include "platform/base/objects/Array.h"
#include "uilib/docking/panes/BaseTabbedBar.h"

/// The usual tabbed bar, as it is made when one pane is dropped on another.
class CZavuTabbedControlBar : public CZavuBaseTabbedBar {
    DECLARE_SERIAL(CZavuTabbedControlBar)

public:
    explicit CZavuTabbedControlBar(BOOL autoDelete = FALSE) : CZavuBaseTabbedBar(autoDelete) {}

    /// Gives the tab windows of all such bars the current look and settings.
    static void ResetTabs();

    /// Hides the active tab, and the bar with the last one.
    void OnPressCloseButton() override;
    /// The bar can be closed while its active tab can.
    BOOL CanBeClosed() const override;
    void GetTabArea(CRect& top, CRect& bottom) const override;
    BOOL IsTabLocationBottom() const override;
    /// FALSE for the only tab, which stays.
    BOOL FloatTab(CWnd* window, int tab, int method, BOOL hide = FALSE) override;
    BOOL DetachControlBar(CWnd* pane, BOOL hide = FALSE) override;
    /// The bar's frame rolls up when the active tab's would.
    void OnTabActivated(CWnd* window) override;

    static inline int m_nTabStyle = 0;  ///< a `CZavuTabWnd::Style`
    static inline bool m_bTabsOnTop = false;
    static inline bool m_bAutoColors = false;
    static inline CArray<COLORREF, COLORREF> m_autoColors;
    static CRuntimeClass* m_pTabWndClass;  ///< a `CZavuTabWnd`

protected:
    void OnTabNotify(int tab) override;
    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    DECLARE_MESSAGE_MAP()

private:
    void ApplyLook();

    static inline CZavuWindowList<CZavuTabbedControlBar> m_allBars;
};
