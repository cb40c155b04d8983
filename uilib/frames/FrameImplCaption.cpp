// Caption, borders and shadow of a frame, while the look draws them.

#include "uilib/controls/dialogs/DrawnBorders.h"
#include "uilib/controls/shadow/ShadowManager.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/frames/FrameImpl.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/menus/PopupMenu.h"

using namespace docking;

namespace {

constexpr UINT kRedrawBar = RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW | RDW_FRAME;

}  // namespace

BOOL CZavuFrameImpl::IsOwnerDrawCaption() const {
    return Look()->IsOwnerDrawFrameCaption() && !m_bInPlaceActive && !m_bKeepsWindowsMenu;
}

bool CZavuFrameImpl::IsRibbonCaptionShown() const {
    return HasRibbonCaption() && (IsShown(m_pFrameRibbon) || IsFullScreen());
}

bool CZavuFrameImpl::DrawsMainFrame() const {
    return m_drawnFrame.IsInUse() && !(m_pOwnerFrame->GetStyle() & WS_CHILD);
}

// ---- a change of look ----

void CZavuFrameImpl::OnChangeVisualManager() {
    if (!m_pOwnerFrame->m_hWnd) {
        return;
    }
    const DWORD style = m_pOwnerFrame->GetStyle();
    // Tabbed documents and frames in place have nothing to draw.
    const bool hasFrame = !(style & WS_CHILD) || (style & WS_CAPTION) == WS_CAPTION;
    const bool wasDrawn = m_drawnFrame.IsInUse();
    UpdateShadow(!(style & WS_CHILD) && IsOwnerDrawCaption() && Look()->IsCustomFrameBorders());
    if (CZavuFrameRibbon* const ribbon = GetRibbon()) {
        ribbon->OnFrameLookChanged();
    }
    m_drawnFrame.Use(hasFrame && (IsOwnerDrawCaption() || IsRibbonCaptionShown()));
    if (wasDrawn || m_drawnFrame.IsInUse()) {
        m_pOwnerFrame->SetWindowPos(nullptr, 0, 0, 0, 0, kReframeOnly);
        m_pOwnerFrame->RecalcLayout();
    }
}

void CZavuFrameImpl::UpdateShadow(bool isWanted) {
    const bool isLayered = GlobalData().bUseLayeredShadows && GlobalData().HasLayeredWindows();
    if (const bool isSystems = isWanted && !isLayered; std::exchange(m_bHasSystemShadow, isSystems) != isSystems) {
        CZavuGlobalUtils::EnableWindowShadow(m_pOwnerFrame, isSystems);
    }
    m_pFrameShadow.reset();
    if (isWanted && isLayered) {
        m_pFrameShadow =
            std::make_unique<CZavuShadowManager>(m_pOwnerFrame, (m_pOwnerFrame->GetStyle() & WS_THICKFRAME) != 0);
        m_pFrameShadow->Create();
    }
}

void CZavuFrameImpl::UpdateShadowVisibility(BOOL active) {
    if (m_pFrameShadow) {
        m_pFrameShadow->SetVisible((active || (m_pOwnerFrame->m_nFlags & WF_STAYACTIVE)) &&
                                   m_pOwnerFrame->IsWindowEnabled());
    }
}

void CZavuFrameImpl::OnSysCommand(UINT command) {
    constexpr UINT kCommandBits = 0xFFF0;
    if (m_pFrameShadow && (command & kCommandBits) == SC_MINIMIZE) {
        m_pFrameShadow->Show(FALSE);
    }
}

// ---- size ----

BOOL CZavuFrameImpl::OnNcCalcSize(BOOL, NCCALCSIZE_PARAMS* parameters) {
    const bool isDrawn = DrawsMainFrame() && !m_pOwnerFrame->IsIconic();
    auto* const statusBar = dynamic_cast<CZavuFrameRibbonStatusBar*>(m_pFrameRibbonStatusBar.Get());
    const bool hasBarInBorder = isDrawn && IsShown(m_pFrameRibbonStatusBar) && IsOwnerDrawCaption() &&
                                Look()->IsOwnerDrawFrameBorder() && !m_pOwnerFrame->IsZoomed();
    if (statusBar && (statusBar->IsBottomFrame() != FALSE) != hasBarInBorder) {
        statusBar->SetBottomFrame(hasBarInBorder);
        m_pFrameRibbonStatusBar->RecalcLayout();
    }
    if (!isDrawn) {
        return FALSE;
    }
    const CSize border = DrawnBordersOf(*m_pOwnerFrame);
    const int caption = IsRibbonCaptionShown() ? 0 : m_drawnFrame.GetCaptionHeight();
    CRect client = parameters->rgrc[0];
    client.DeflateRect(border.cx, border.cy + caption, border.cx, hasBarInBorder ? 0 : border.cy);
    parameters->rgrc[0] = CRect(client.TopLeft(), AtLeast(client.Size(), CSize()));
    return TRUE;
}

void CZavuFrameImpl::OnChangeFrameSize(const WINDOWPOS* position) {
    const UINT flags = position ? position->flags : SWP_FRAMECHANGED;
    if (m_bInPlaceActive) {
        return;
    }
    if (CZavuFrameRibbon* const ribbon = (flags & SWP_NOSIZE) || m_pOwnerFrame->IsIconic() ? nullptr : GetRibbon()) {
        ribbon->OnFrameSizeChanged(ScreenRectOf(m_pOwnerFrame).Size());
    }
    if (m_drawnFrame.IsInUse() && (!(flags & SWP_NOSIZE) || (flags & SWP_FRAMECHANGED))) {
        const CZavuScopedValue held(CZavuDockManager::bDisableRecalcLayout, TRUE);
        m_drawnFrame.UpdateShape();
    }
}

void CZavuFrameImpl::GetMaximizedArea(CRect& area) const {
    MINMAXINFO limits{};
    m_drawnFrame.LimitToWorkArea(limits);
    area = CRect(limits.ptMaxPosition, CSize(limits.ptMaxSize.x, limits.ptMaxSize.y));
}

void CZavuFrameImpl::OnGetMinMaxInfo(MINMAXINFO* limits) const {
    if (IsFullScreen()) {
        m_FullScreenState.OnGetMinMaxInfo(limits);
    } else if (DrawsMainFrame()) {
        m_drawnFrame.LimitToWorkArea(*limits);
    }
}

void CZavuFrameImpl::OnWindowPosChanging(WINDOWPOS* position) const {
    if (DrawsMainFrame() && m_pOwnerFrame->IsZoomed() && !(position->flags & SWP_NOSIZE)) {
        CRect area;
        GetMaximizedArea(area);
        position->cx = std::min(position->cx, area.Width());
        position->cy = std::min(position->cy, area.Height());
    }
}

void CZavuFrameImpl::OnWindowPosChanged(const WINDOWPOS* position) {
    if (m_pFrameShadow) {
        m_pFrameShadow->UpdatePosition();
    }
    if (!(position->flags & SWP_NOSIZE)) {
        RepositionBackstageView();
    }
}

void CZavuFrameImpl::RepositionBackstageView() {
    if (CZavuFrameRibbon* const ribbon = m_pOpenBackstage ? GetRibbon() : nullptr) {
        const CRect rect = ribbon->GetBackstageViewRect();
        m_pOpenBackstage->SetWindowPos(nullptr, rect.left, rect.top, rect.Width(), rect.Height(), kPlaceOnly);
        m_pOpenBackstage->RedrawWindow(nullptr, nullptr, kRedrawBar);
    }
}

// ---- painting ----

BOOL CZavuFrameImpl::OnNcPaint() {
    if (GlobalData().bInSettingChange) {
        return FALSE;
    }
    // A ribbon that stands in for the caption has buttons of its own.
    return IsRibbonCaptionShown() ? Look()->OnNcPaintFrame(m_pOwnerFrame, CObList(), CRect())
                                  : m_drawnFrame.OnNcPaint();
}

BOOL CZavuFrameImpl::OnNcActivate(BOOL active) {
    if (m_bInPlaceActive) {
        return FALSE;
    }
    CZavuFrameRibbon* const ribbon = GetVisibleRibbon();
    if (ribbon && !active) {
        ribbon->RemoveKeyTips();
        ribbon->DeactivateKeyboardFocus(FALSE);
    }
    const BOOL looksActive = active || (m_pOwnerFrame->m_nFlags & WF_STAYACTIVE);
    const BOOL isTaken = Look()->OnNcActivateWindow(m_pOwnerFrame, looksActive);
    if (!m_pOwnerFrame->IsWindowVisible()) {
        return FALSE;
    }
    if (ribbon && HasRibbonCaption()) {
        ribbon->OnFrameActivated(looksActive);
        m_pFrameRibbon->RedrawWindow(nullptr, nullptr, kRedrawBar);
    }
    if (m_pFrameRibbonStatusBar) {
        m_pFrameRibbonStatusBar->RedrawWindow();
    }
    m_drawnFrame.Redraw();
    UpdateShadowVisibility(active);
    return isTaken;
}

void CZavuFrameImpl::OnSetText() {
    if (GetVisibleRibbon() && HasRibbonCaption()) {
        m_pFrameRibbon->RedrawWindow();
    }
    m_drawnFrame.Redraw();
}

// ---- the mouse ----

LRESULT CZavuFrameImpl::OnNcHitTest(CPoint screen) const {
    return IsRibbonCaptionShown() ? HTNOWHERE : m_drawnFrame.OnNcHitTest(screen);
}

void CZavuFrameImpl::TrackCaptionButtons(CPoint screen) {
    if (!CZavuPopupMenu::GetActiveMenu() && !IsRibbonCaptionShown()) {
        m_drawnFrame.OnMouseMove(screen);
    }
}

BOOL CZavuFrameImpl::OnNcLButtonDown(CPoint screen) {
    return !CZavuPopupMenu::GetActiveMenu() && !IsRibbonCaptionShown() && m_drawnFrame.OnLButtonDown(screen);
}

BOOL CZavuFrameImpl::OnLButtonDown(CPoint client) {
    m_pOwnerFrame->ClientToScreen(&client);
    return OnNcLButtonDown(client);
}

void CZavuFrameImpl::OnMouseMove(CPoint client) {
    m_pOwnerFrame->ClientToScreen(&client);
    TrackCaptionButtons(client);
}
