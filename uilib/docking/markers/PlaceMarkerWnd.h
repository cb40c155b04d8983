#pragma once

#include "platform/app/core/Wnd.h"

/// The translucent preview of where a pane would dock. Where windows cannot be translucent it is an outline. Rectangles
/// are on the screen.
class CZavuSDPlaceMarkerWnd : public CWnd {
public:
    using CWnd::Create;
    void Create(CWnd* dockSite);
    void ShowAt(const CRect& rect) { ShowTabbedAt(rect, CRect()); }
    void ShowTabbedAt(const CRect& rect, const CRect& tab);
    void Hide();
    bool IsTabbed() const { return !m_rectTab.IsRectEmpty(); }

protected:
    void OnPaint();
    BOOL OnEraseBkgnd(CDC*) { return TRUE; }
    void OnClose() {}
    DECLARE_MESSAGE_MAP()

private:
    CRect m_rectShown;
    CRect m_rectTab;
    bool m_bLayered = false;
};
