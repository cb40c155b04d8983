#include "uilib/docking/DragFrameImpl.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/frames/FrameWnd.h"
#include "uilib/docking/DockSite.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/markers/SmartDockingManager.h"
#include "uilib/docking/panes/TabbedControlBar.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/tabs/BaseTabWnd.h"

using namespace docking;

namespace {

/// Where the cursor holds a rectangle that it would otherwise lose.
int Grip() {
    return GlobalData().Scale(5);
}

/// Stands in a tab for the pane that is being dragged.
class CZavuDummyDockingControlBar : public CZavuDockingControlBar {
public:
    static constexpr UINT kId = static_cast<UINT>(-2);

    void DoPaint(CDC*) override {}

protected:
    BOOL OnEraseBkgnd(CDC*) { return FALSE; }
    DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(CZavuDummyDockingControlBar, CZavuDockingControlBar)
ON_WM_ERASEBKGND()
END_MESSAGE_MAP()

/// Drawn a second time, it is gone.
void InvertFrame(const CRect& rect, int width) {
    CClientDC(nullptr).DrawDragRect(rect, CSize(width, width), nullptr, CSize());
}

CZavuBaseTabbedBar* WithVisibleStrip(CZavuDockingControlBar* pane) {
    auto* const bar = dynamic_cast<CZavuBaseTabbedBar*>(pane);
    return bar && bar->GetVisibleTabsNum() >= (bar->GetTabWndOption() ? 2 : 1) ? bar : nullptr;
}

}  // namespace

CZavuDragFrameImpl::CZavuDragFrameImpl() = default;
CZavuDragFrameImpl::~CZavuDragFrameImpl() = default;

CZavuDockManager* CZavuDragFrameImpl::GetDockManager() const {
    const auto* const bar = dynamic_cast<CZavuBaseControlBar*>(m_pDragged);
    return bar ? bar->GetSiteManager() : CZavuGlobalUtils::GetDockManager(m_pDragged);
}

CZavuSmartDockingManager* CZavuDragFrameImpl::GetActiveMarkers() const {
    const CZavuDockManager* const manager = GetDockManager();
    return manager ? manager->GetStartedSmartDocking() : nullptr;
}

// ---- the rectangle ----

CRect CZavuDragFrameImpl::GetFirstRect() const {
    CRect rect = ScreenRectOf(m_pDragged);
    if (const auto* const bar = dynamic_cast<CZavuControlBar*>(m_pDragged)) {
        if (!bar->GetParentMiniFrame()) {
            rect = CRect(rect.TopLeft(), bar->recentDockInfo.m_rectFloating.Size());
        }
        if (!rect.PtInRect(ptLastDrag)) {
            rect.MoveToX(ptLastDrag.x - Grip());
        }
    }
    return rect;
}

void CZavuDragFrameImpl::FollowCursor(CPoint cursor) {
    m_rectDrag += cursor - std::exchange(ptLastDrag, cursor);
    if (m_rectPlace.IsRectEmpty() && !m_rectDrag.PtInRect(cursor)) {
        m_rectDrag.MoveToXY(cursor.x - m_rectDrag.Width() / 2, cursor.y - Grip());
    }
}

void CZavuDragFrameImpl::TrackMove(BOOL force) {
    CZavuDockManager* const manager = GetDockManager();
    if (!manager) {
        return;
    }
    const CPoint cursor = CursorPosition();
    if (m_rectDrag.IsRectEmpty()) {
        const CSize moved = cursor - ptLastDrag;
        const CSize least = GlobalData().sizeDrag;
        if (!force && std::abs(moved.cx) < least.cx && std::abs(moved.cy) < least.cy) {
            return;
        }
        m_rectDrag = GetFirstRect();
    }
    BOOL asTab = FALSE;
    CZavuDockingControlBar* target = nullptr;
    manager->CalcExpectedDockedRect(m_pDragged, cursor, m_rectPlace, asTab, &target);
    if (!asTab || target != m_previewBar) {
        RemovePreviewTab();
    }
    m_target = target;
    if (asTab && target) {
        PreviewTabAt(target);
        return;
    }
    // Under the markers the floating frame stays where it is.
    CZavuSmartDockingManager* const markers = GetActiveMarkers();
    if (!markers) {
        FollowCursor(cursor);
    }
    if (!m_rectPlace.IsRectEmpty()) {
        PaintFrame(m_rectPlace, GlobalData().Scale(GlobalData().nDragFrameWidthDocked));
    } else if (markers) {
        markers->HideDockPlace();
    } else {
        PaintFrame(m_rectDrag, GlobalData().Scale(GlobalData().nDragFrameWidth));
    }
}

void CZavuDragFrameImpl::PaintFrame(const CRect& rect, int width) {
    if (CZavuSmartDockingManager* const markers = GetActiveMarkers()) {
        markers->ShowDockPlace(rect);
        return;
    }
    GetDockManager()->LockUpdate(TRUE);
    CClientDC(nullptr).DrawDragRect(rect, CSize(width, width), m_bFrameShown ? &m_rectDrawn : nullptr,
                                    CSize(m_nDrawnWidth, m_nDrawnWidth));
    m_bFrameShown = true;
    m_rectDrawn = rect;
    m_nDrawnWidth = width;
}

void CZavuDragFrameImpl::EraseFrame() {
    if (std::exchange(m_bFrameShown, false)) {
        InvertFrame(m_rectDrawn, m_nDrawnWidth);
    }
    if (CZavuDockManager* const manager = GetDockManager()) {
        manager->LockUpdate(FALSE);
    }
    if (CZavuSmartDockingManager* const markers = GetActiveMarkers()) {
        markers->HideDockPlace();
    }
}

void CZavuDragFrameImpl::FinishDrag(BOOL clear) {
    m_bEndedOverPreview = HasPreview();
    if (clear) {
        RemovePreviewTab();
        m_rectDrag.SetRectEmpty();
        m_rectPlace.SetRectEmpty();
        m_target = nullptr;
    }
    EraseFrame();
}

void CZavuDragFrameImpl::Reset() {
    FinishDrag(TRUE);
    m_bEndedOverPreview = false;
    ptLastDrag = CPoint(-1, -1);
}

// ---- the preview of a tab ----

void CZavuDragFrameImpl::PreviewTabAt(CZavuDockingControlBar* pane) {
    if (pane != m_previewBar) {
        RemovePreviewTab();
    }
    if (!pane || HasPreview()) {
        return;
    }
    EraseFrame();
    m_target = pane;
    m_previewBar = pane;
    if (CZavuBaseTabbedBar* const bar = WithVisibleStrip(pane)) {
        InsertPreviewTab(bar);
    } else {
        m_nPreviewTab = 1;
        m_rectOutlined = ScreenRectOf(pane);
        DrawTabOutline(false);
    }
}

void CZavuDragFrameImpl::InsertPreviewTab(CZavuBaseTabbedBar* bar) {
    CZavuBaseTabWnd* const tabs = bar->GetTabWnd();
    auto placeholder = std::make_unique<CZavuDummyDockingControlBar>();
    if (!placeholder->CreatePane(u"", tabs, CRect(), FALSE, CZavuDummyDockingControlBar::kId, WS_CHILD)) {
        return;
    }
    const auto* const frame = dynamic_cast<CZavuMiniFrameWnd*>(m_pDragged);
    const CWnd* const titled = frame && frame->GetFirstVisibleBar() ? frame->GetFirstVisibleBar() : m_pDragged;
    tabs->AddTab(placeholder.get(), TextOf(titled), -1, TRUE);
    m_nPreviewTab = tabs->GetTabFromHwnd(placeholder->m_hWnd);
    m_placeholder = std::move(placeholder);
    if (GetActiveMarkers()) {
        m_bHidDragged = m_pDragged->ShowWindow(SW_HIDE);
    }
}

void CZavuDragFrameImpl::RemovePreviewTab(CZavuDockingControlBar* bar) {
    if (!HasPreview()) {
        return;
    }
    if (!m_placeholder) {
        DrawTabOutline(true);
    } else if (const auto* const tabbed = dynamic_cast<CZavuBaseTabbedBar*>(bar ? bar : m_previewBar.Get())) {
        CZavuBaseTabWnd* const tabs = tabbed->GetTabWnd();
        tabs->RemoveTab(tabs->GetTabFromHwnd(m_placeholder->m_hWnd), TRUE);
    }
    m_placeholder.reset();
    if (std::exchange(m_bHidDragged, false)) {
        m_pDragged->ShowWindow(SW_SHOWNOACTIVATE);
    }
    m_nPreviewTab = -1;
    m_previewBar = nullptr;
}

void CZavuDragFrameImpl::DrawTabOutline(bool erase) {
    const CZavuGlobalData& data = GlobalData();
    const int width = data.Scale(data.nDragFrameWidthDocked);
    const int tabOffset = data.Scale(10);
    const int tabWidth = data.Scale(40);
    const int tabHeight = data.nTextHeightHorz;
    const DWORD side = CZavuTabbedControlBar::m_bTabsOnTop ? CBRS_ALIGN_TOP : CBRS_ALIGN_BOTTOM;
    const CRect body = WithoutStrip(m_rectOutlined, side, tabHeight);
    CRect tab = StripAt(m_rectOutlined, side, tabHeight);
    tab.left += tabOffset;
    tab.right = tab.left + tabWidth < body.right ? tab.left + tabWidth : body.right - width - data.Scale(4);

    if (CZavuSmartDockingManager* const markers = GetActiveMarkers()) {
        if (erase) {
            markers->HideDockPlace();
        } else {
            markers->ShowTabbedDockPlace(body, tabOffset, tab.Width(), tabHeight);
        }
        return;
    }
    // The third frame takes away the lines between tab and body.
    const int border = side == CBRS_ALIGN_TOP ? body.top : body.bottom;
    for (const CRect& rect : {tab, body, CRect(tab.left + width, border - width, tab.right - width, border + width)}) {
        InvertFrame(rect, width);
    }
}
