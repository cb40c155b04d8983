#include "uilib/docking/panes/DialogBar.h"

#include "platform/app/core/Handlers.h"
#include "uilib/docking/Places.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/foundation/gestures/GestureManager.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;

namespace {

/// How far a scroll-bar action moves along one axis.
int DistanceOf(BYTE action, int position, int line, int page, int content) {
    const int button = CZavuDockingControlBar::GetScrollButtonSize();
    const int distances[] = {-line, line, -page, page, 0, 0, -position, content};
    const int distance = action < std::size(distances) ? distances[action] : 0;
    // At the start a button comes or goes, and takes its room from the content.
    if (distance > 0 && position == 0) {
        return distance + button;
    }
    return distance < 0 && position + distance <= button ? distance - button : distance;
}

int RangeOf(int overhang, bool hasBothButtons) {
    const int button = CZavuDockingControlBar::GetScrollButtonSize();
    const int range = overhang - (hasBothButtons ? button : 0);
    return range > button ? range : 0;
}

}  // namespace

IMPLEMENT_SERIAL(CZavuDialogBar, CZavuDockingControlBar, VERSIONABLE_SCHEMA | 1)

BEGIN_MESSAGE_MAP(CZavuDialogBar, CZavuDockingControlBar)
ON_WM_CREATE()
ON_WM_DESTROY()
ON_WM_SIZE()
ON_WM_WINDOWPOSCHANGING()
ON_WM_PAINT()
ON_WM_ERASEBKGND()
ON_WM_CTLCOLOR()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONDBLCLK()
ON_MESSAGE(WM_INITDIALOG, HandleInitDialog)
ON_REGISTERED_MESSAGE(ROVA_CHANGEVISUALMANAGER, OnChangeVisualManager)
END_MESSAGE_MAP()

// ---- life ----

BOOL CZavuDialogBar::Create(LPCTSTR caption, CWnd* parent, BOOL hasCaption, LPCTSTR templateName, DWORD style, UINT id,
                            DWORD tabbedStyle, DWORD controlBarStyle) {
    const CZavuScopedValue dialog(lpszDialogTemplate, templateName);
    if (!CreatePane(caption, parent, CRect(), hasCaption, id, style, tabbedStyle, controlBarStyle)) {
        return FALSE;
    }
    SetBarRect(m_rectDefault, kSizeOnly);
    recentDockInfo.GetRecentDockedRect(TRUE) = m_rectDefault;
    const int borders = 2 * GlobalData().Scale(4);  // of a floating frame
    recentDockInfo.SetFirstFloatingRect(
        CRect(recentDockInfo.m_rectFloating.TopLeft(), m_rectDefault.Size() + CSize(borders, borders)));
    return TRUE;
}

int CZavuDialogBar::OnCreate(LPCREATESTRUCT create) {
    return CZavuDockingControlBar::OnCreate(create) == -1 ? -1 : m_Impl.OnCreate();
}

LRESULT CZavuDialogBar::HandleInitDialog(WPARAM wParam, LPARAM lParam) {
    CZavuDockingControlBar::HandleInitDialog(wParam, lParam);
    if (IsVisualManagerStyle()) {
        m_Impl.m_bTransparentStatics = false;
        m_Impl.EnableVisualManagerStyle(TRUE, FALSE);
    }
    if (m_bScrollingEnabled) {
        m_sizeContent = ClientRectOf(this).Size();
        CZavuGestureConfig gestures;
        gestures.EnablePan(TRUE, GC_PAN_WITH_SINGLE_FINGER_VERTICALLY | GC_PAN_WITH_SINGLE_FINGER_HORIZONTALLY |
                                     GC_PAN_WITH_GUTTER | GC_PAN_WITH_INERTIA);
        CZavuGestureManager::SetGestureConfig(m_hWnd, gestures);
    }
    return TRUE;
}

void CZavuDialogBar::OnDestroy() {
    m_Impl.OnDestroy();
    CZavuDockingControlBar::OnDestroy();
}

void CZavuDialogBar::OnSize(UINT kind, int width, int height) {
    CZavuDockingControlBar::OnSize(kind, width, height);
    AdjustControlsLayout();
}

void CZavuDialogBar::OnWindowPosChanging(WINDOWPOS* position) {
    Default();
    if (IsDockable() || (position->flags & SWP_NOSIZE)) {
        return;
    }
    if (IsHorizontal()) {
        position->cy = std::max<int>(position->cy, GetMinSize().cy);
    } else {
        position->cx = std::max<int>(position->cx, GetMinSize().cx);
    }
}

// ---- colours ----

BOOL CZavuDialogBar::OnEraseBkgnd(CDC* dc) {
    const CRect client = ClientRectOf(this);
    if (!IsVisualManagerStyle() || !CZavuVisualManager::GetInstance()->OnFillDialogBackground(dc, this, client)) {
        dc->FillRect(&client, &GlobalData().brBtnFace);
    }
    return TRUE;
}

void CZavuDialogBar::OnEraseBackground(CDC* dc, CRect rect) {
    if (!IsVisualManagerStyle() || !CZavuVisualManager::GetInstance()->OnFillDialogBackground(dc, this, rect)) {
        CZavuDockingControlBar::OnEraseBackground(dc, rect);
    }
}

HBRUSH CZavuDialogBar::OnCtlColor(CDC* dc, CWnd* control, UINT kind) {
    const HBRUSH brush = IsVisualManagerStyle() ? m_Impl.OnCtlColor(dc, control, kind) : nullptr;
    return brush ? brush : CZavuDockingControlBar::OnCtlColor(dc, control, kind);
}

LRESULT CZavuDialogBar::OnChangeVisualManager(WPARAM wParam, LPARAM lParam) {
    if (IsVisualManagerStyle()) {
        m_Impl.UpdateNonClientArea();
    }
    return CZavuDockingControlBar::OnChangeVisualManager(wParam, lParam);
}

// ---- the mouse: the client area is the dialog's ----

int CZavuDialogBar::HitTestClientPoint(CPoint point) {
    ClientToScreen(&point);
    return HitTest(point, TRUE);
}

void CZavuDialogBar::OnLButtonDown(UINT keys, CPoint point) {
    if (HitTestClientPoint(point) > HTCLIENT) {
        CZavuDockingControlBar::OnLButtonDown(keys, point);
    } else {
        Default();
    }
}

void CZavuDialogBar::OnLButtonDblClk(UINT keys, CPoint point) {
    if (HitTestClientPoint(point) > HTCLIENT) {
        CZavuDockingControlBar::OnLButtonDblClk(keys, point);
    } else {
        Default();
    }
}

BOOL CZavuDialogBar::OnGesturePan(const CPoint& from, const CPoint& to, CSize& overPan) {
    const bool isVertical = from.x == to.x;
    const auto canScroll = [&](BOOL back) { return isVertical ? CanScrollVert(back) : CanScrollHorz(back); };
    if (from == to || (!canScroll(TRUE) && !canScroll(FALSE))) {
        return FALSE;
    }
    const bool back = isVertical ? to.y > from.y : to.x > from.x;
    const BYTE action = back ? SB_LINEUP : SB_LINEDOWN;
    if (canScroll(back)) {
        ScrollAndReframe(isVertical ? MAKEWORD(kNoScroll, action) : MAKEWORD(action, kNoScroll));
    } else if (isVertical) {
        overPan.cy = m_sizeLine.cy;
    } else {
        overPan.cx = m_sizeLine.cx;
    }
    return TRUE;
}

// ---- scrolling ----

BOOL CZavuDialogBar::CanScrollHorz(BOOL towardsLeft) const {
    return m_sizeRange.cx > 0 && !IsMirrored(this) && (towardsLeft ? m_ptScroll.x > 0 : m_ptScroll.x < m_sizeRange.cx);
}

BOOL CZavuDialogBar::CanScrollVert(BOOL towardsTop) const {
    return m_sizeRange.cy > 0 && (towardsTop ? m_ptScroll.y > 0 : m_ptScroll.y < m_sizeRange.cy);
}

void CZavuDialogBar::ScrollClient(UINT code) {
    const CSize page = ClientRectOf(this).Size();
    ScrollBy(CSize(DistanceOf(LOBYTE(code), m_ptScroll.x, m_sizeLine.cx, page.cx, m_sizeContent.cx),
                   DistanceOf(HIBYTE(code), m_ptScroll.y, m_sizeLine.cy, page.cy, m_sizeContent.cy)));
}

void CZavuDialogBar::ScrollBy(CSize distance) {
    const CPoint position(std::clamp<LONG>(m_ptScroll.x + distance.cx, 0, m_sizeRange.cx),
                          std::clamp<LONG>(m_ptScroll.y + distance.cy, 0, m_sizeRange.cy));
    const CSize shift = std::exchange(m_ptScroll, position) - position;
    if (shift == CSize()) {
        return;
    }
    for (CWnd* child = GetWindow(GW_CHILD); child; child = child->GetWindow(GW_HWNDNEXT)) {
        const CPoint corner = RectInParent(child).TopLeft() + shift;
        child->SetWindowPos(nullptr, corner.x, corner.y, 0, 0, kMoveOnly | SWP_NOREDRAW);
    }
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN);
}

void CZavuDialogBar::AdjustScrollSizes() {
    if (!m_hWnd || m_sizeContent == CSize() || m_bAdjusting) {
        return;
    }
    const CZavuScopedValue adjusting(m_bAdjusting, true);
    const CSize overhang = m_sizeContent - ClientRectOf(this).Size();
    m_sizeRange = CSize(RangeOf(overhang.cx, CanScrollHorz(TRUE) && CanScrollHorz(FALSE)),
                        RangeOf(overhang.cy, CanScrollVert(TRUE) && CanScrollVert(FALSE)));
    ScrollBy(CSize());
    UpdateScrollButtons();
}
