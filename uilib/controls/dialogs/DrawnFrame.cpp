#include "uilib/controls/dialogs/DrawnFrame.h"

#include <algorithm>
#include <utility>

#include "platform/app/dialogs/PropertySheet.h"
#include "platform/controls/dialogs/Dialog.h"
#include "platform/windows/display/Metrics.h"
#include "platform/windows/frames/Frame.h"
#include "uilib/controls/dialogs/DrawnBorders.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"

namespace {

using Button = CZavuFrameCaptionButton;

constexpr UINT kRedrawFrame = RDW_FRAME | RDW_INVALIDATE | RDW_UPDATENOW | RDW_NOCHILDREN;

/// From the right.
constexpr struct {
    UINT hitCode;
    DWORD style;  ///< windows of this style have the button
    UINT command;
} kButtons[] = {
    {Button::kClose, WS_SYSMENU, SC_CLOSE},
    {Button::kMaximize, WS_MAXIMIZEBOX, SC_MAXIMIZE},
    {Button::kMinimize, WS_MINIMIZEBOX, SC_MINIMIZE},
    {Button::kHelp, DS_CONTEXTHELP, SC_CONTEXTHELP},
};

UINT CommandOf(UINT hitCode) {
    return std::ranges::find(kButtons, hitCode, [](const auto& button) { return button.hitCode; })->command;
}

/// Minimized, and unlike a document not even its caption is seen.
bool IsOutOfSight(const CWnd& window) {
    return window.IsIconic() && !(window.GetStyle() & WS_CHILD);
}

}  // namespace

void CZavuDrawnFrame::Use(bool isDrawn) {
    if (!m_bInUse && !isDrawn) {
        return;
    }
    const bool isChanged = std::exchange(m_bInUse, isDrawn) != isDrawn;
    ::UseDesktopFrame(m_owner, !isDrawn);
    if (!isDrawn) {
        ReleaseButtons();
        if (std::exchange(m_bHasShape, false)) {
            m_owner.SetWindowRgn(nullptr, TRUE);
        }
    }
    // A maximized window has its borders outside of the work area, or none at all.
    if (isChanged && m_owner.IsZoomed() && !(m_owner.GetStyle() & WS_CHILD)) {
        m_owner.ShowWindow(SW_RESTORE);
        m_owner.ShowWindow(SW_SHOWMAXIMIZED);
    }
    UpdateShape();
    LayoutButtons();
    m_owner.RedrawWindow(nullptr, nullptr, kRedrawFrame);
}

void CZavuDrawnFrame::Forget() {
    m_bInUse = m_bHasShape = false;
    RemoveButtons();
}

void CZavuDrawnFrame::Redraw() {
    if (m_bInUse) {
        m_owner.RedrawWindow(nullptr, nullptr, kRedrawFrame);
    }
}

// ---- places ----

CSize DrawnBordersOf(CWnd& window) {
    constexpr CSize kThinBorders(3, 3);
    if (window.IsZoomed()) {
        return {};
    }
    const bool isMainFrame = window.IsFrameWnd() && !(window.GetStyle() & WS_CHILD);
    return isMainFrame && Look()->IsCustomFrameBorders() ? kThinBorders : CZavuGlobalUtils::GetSystemBorders(&window);
}

int CZavuDrawnFrame::GetCaptionHeight() const {
    if (!m_owner.m_hWnd || (m_owner.GetStyle() & WS_CAPTION) != WS_CAPTION) {
        return 0;
    }
    return ::GetSystemMetrics(m_owner.GetExStyle() & WS_EX_TOOLWINDOW ? SM_CYSMCAPTION : SM_CYCAPTION);
}

CRect CZavuDrawnFrame::GetCaptionRect() const {
    const int height = GetCaptionHeight();
    if (height == 0) {
        return {0, 0, 0, 0};
    }
    CRect window;
    m_owner.GetWindowRect(&window);
    const CSize border = DrawnBordersOf(m_owner);
    return {border.cx, border.cy, window.Width() - border.cx, border.cy + height};
}

void CZavuDrawnFrame::LimitToWorkArea(MINMAXINFO& limits) const {
    MONITORINFO info{};
    info.cbSize = sizeof info;
    ::GetMonitorInfo(::MonitorFromWindow(m_owner, MONITOR_DEFAULTTONEAREST), &info);
    // Both limits count from the monitor's corner.
    CRect area = CRect(info.rcWork) - CRect(info.rcMonitor).TopLeft();
    CZavuGlobalData& data = GlobalData();
    if (!std::exchange(data.bAutoHideTaskbarEdgesKnown, TRUE)) {
        data.UpdateTaskbarAutoHideEdges();
    }
    enum { kLeft = 1, kRight = 2, kTop = 4, kBottom = 8 };
    const auto gap = [&](int edge) { return (data.nAutoHideTaskbarEdges & edge) != 0 ? 2 : 0; };
    area.DeflateRect(gap(kLeft), gap(kTop), gap(kRight), gap(kBottom));
    limits.ptMaxPosition = area.TopLeft();
    limits.ptMaxSize = {area.Width(), area.Height()};
}

void CZavuDrawnFrame::RemoveButtons() {
    m_press.End();
    m_hot = nullptr;
    m_list.RemoveAll();
    m_buttons.clear();
}

void CZavuDrawnFrame::MakeButtons() {
    const HMENU menu = ::GetSystemMenu(m_owner, FALSE);
    DWORD style = menu && GetCaptionHeight() > 0 ? m_owner.GetStyle() : 0;
    if (dynamic_cast<CPropertySheet*>(&m_owner)) {
        style &= ~DS_CONTEXTHELP;
    }
    const auto isMissing = [&](const auto& button) {
        return (style & WS_SYSMENU) && (style & button.style) && !FindButton(button.hitCode);
    };
    if (!(style & WS_SYSMENU)) {
        RemoveButtons();
    }
    for (const auto& button : kButtons) {
        if (isMissing(button)) {
            m_buttons.push_back(std::make_unique<Button>(button.hitCode));
            m_list.AddTail(m_buttons.back().get());
        }
    }
    for (const auto& button : m_buttons) {
        constexpr UINT kDisabled = MF_GRAYED | MF_DISABLED;
        const UINT state = ::GetMenuState(menu, CommandOf(button->m_nHitCode), MF_BYCOMMAND);
        // The menu of a frame is only brought up to date when it opens.
        const bool canRestore = m_owner.IsFrameWnd() ? button->m_nHitCode != Button::kClose
                                                     : button->m_nHitCode == Button::kMaximize && m_owner.IsZoomed();
        button->m_bButtonEnabled = button->m_nHitCode == Button::kHelp || canRestore || !(state & kDisabled);
    }
}

void CZavuDrawnFrame::UpdateShape() {
    // A new region is a change of the frame, which would come back here.
    if (!m_bInUse || m_bShaping || IsOutOfSight(m_owner)) {
        return;
    }
    const CZavuScopedValue shaping(m_bShaping, true);
    CRect window;
    m_owner.GetWindowRect(&window);
    m_bHasShape = Look()->OnSetFrameWindowRegion(&m_owner, window.Size()) != FALSE;
}

void CZavuDrawnFrame::LayoutButtons() {
    if (m_bInUse && !IsOutOfSight(m_owner)) {
        MakeButtons();
        PlaceButtons();
        m_owner.SendMessage(ROVA_ONAFTERUPDATECAPTION);
        Redraw();
    }
}

CZavuFrameCaptionButton* CZavuDrawnFrame::FindButton(UINT hitCode) const {
    const auto found = std::ranges::find(m_buttons, hitCode, &Button::m_nHitCode);
    return found == m_buttons.end() ? nullptr : found->get();
}

void CZavuDrawnFrame::PlaceButtons() {
    const CRect caption = GetCaptionRect();
    if (Look()->OnNcLayoutCaptionButtons(&m_owner, m_list, caption)) {
        return;
    }
    CSize size = Look()->GetNcCaptionButtonSize((m_owner.GetExStyle() & WS_EX_TOOLWINDOW) != 0);
    if (size == CSize()) {
        size = CSize(::GetSystemMetrics(SM_CXSIZE), ::GetSystemMetrics(SM_CYSIZE));
    }
    size.cy = std::min(size.cy, caption.Height() - 2);
    CPoint place(caption.right - size.cx, caption.top + (caption.Height() - size.cy) / 2);
    for (const auto& button : m_buttons) {
        button->m_rectButton = CRect(place, size);
        place.x -= size.cx;
    }
}

CPoint CZavuDrawnFrame::InWindow(CPoint screen) const {
    CRect window;
    m_owner.GetWindowRect(&window);
    const bool isMirrored = (m_owner.GetExStyle() & WS_EX_LAYOUTRTL) != 0;
    return {isMirrored ? window.right - 1 - screen.x : screen.x - window.left, screen.y - window.top};
}

CZavuFrameCaptionButton* CZavuDrawnFrame::ButtonAt(CPoint screen) const {
    const CPoint point = InWindow(screen);
    const auto found =
        std::ranges::find_if(m_buttons, [point](const auto& button) { return button->GetRect().PtInRect(point); });
    return found == m_buttons.end() ? nullptr : found->get();
}

LRESULT CZavuDrawnFrame::OnNcHitTest(CPoint screen) const {
    if (!m_bInUse) {
        return HTNOWHERE;
    }
    if (const Button* const button = ButtonAt(screen)) {
        return button->m_nHitCode;
    }
    const CPoint point = InWindow(screen);
    CRect caption = GetCaptionRect();
    if (!caption.PtInRect(point)) {
        return HTNOWHERE;
    }
    constexpr int kBesideIcon = 2;
    caption.right = caption.left + ::GetSystemMetrics(SM_CXSMICON) + GlobalData().Scale(kBesideIcon);
    const bool hasIcon = (m_owner.GetStyle() & WS_SYSMENU) && !(m_owner.GetExStyle() & WS_EX_TOOLWINDOW) &&
                         CZavuGlobalUtils::GetWndIcon(&m_owner, nullptr, FALSE);
    return hasIcon && caption.PtInRect(point) ? HTSYSMENU : HTCAPTION;
}

// ---- painting ----

BOOL CZavuDrawnFrame::OnNcPaint() {
    return m_bInUse && Look()->OnNcPaintFrame(&m_owner, m_list, m_limit);
}

void CZavuDrawnFrame::Repaint(const CZavuFrameCaptionButton* button) {
    if (!button || !m_bInUse) {
        return;
    }
    m_limit = button->GetRect();
    m_owner.SendMessage(WM_NCPAINT);
    m_limit.SetRectEmpty();
}

void CZavuDrawnFrame::OnNcActivate(BOOL active) {
    if (m_bInUse) {
        Look()->OnNcActivateWindow(&m_owner, active);
        Redraw();
    }
}

// ---- the mouse ----

void CZavuDrawnFrame::SetHot(Button* button) {
    Button* const before = std::exchange(m_hot, button);
    for (Button* const each : {before, button}) {
        if (each && before != button) {
            each->m_bHasFocus = each == button;
            Repaint(each);
        }
    }
}

void CZavuDrawnFrame::OnMouseMove(CPoint screen) {
    if (!m_bInUse) {
        return;
    }
    Button* const under = ButtonAt(screen);
    const bool isFree = under && under->m_bButtonEnabled && (!m_press || m_press.IsOn(under));
    SetHot(isFree ? under : nullptr);
    if (m_hot && !m_press) {
        TrackMouseLeave(&m_owner, true);
    }
}

void CZavuDrawnFrame::OnMouseLeave() {
    if (!m_press) {
        SetHot(nullptr);
    }
}

bool CZavuDrawnFrame::OnLButtonDown(CPoint screen) {
    OnMouseMove(screen);
    if (m_hot) {
        m_press.Begin(m_owner, m_hot);
        m_hot->m_bPressed = TRUE;
        Repaint(m_hot);
    }
    return m_hot != nullptr;
}

void CZavuDrawnFrame::OnLButtonUp() {
    const Button* const button = m_hot;
    const bool isMeant = m_press.Release(m_hot) && button;
    ReleaseButtons();
    if (isMeant) {
        const bool restores = button->m_nHitCode == Button::kMaximize
                                  ? m_owner.IsZoomed()
                                  : button->m_nHitCode == Button::kMinimize && m_owner.IsIconic();
        m_owner.PostMessage(WM_SYSCOMMAND, restores ? SC_RESTORE : CommandOf(button->m_nHitCode));
    }
}

void CZavuDrawnFrame::ReleaseButtons() {
    m_press.End();
    const auto pressed = std::ranges::find_if(m_buttons, [](const auto& button) { return button->m_bPressed; });
    SetHot(nullptr);
    if (pressed != m_buttons.end()) {
        (*pressed)->m_bPressed = FALSE;
        Repaint(pressed->get());
    }
}
