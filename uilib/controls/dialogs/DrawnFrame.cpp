#include "uilib/controls/dialogs/DrawnFrame.h"

#include <algorithm>
#include <utility>

#include "platform/controls/dialogs/Dialog.h"
#include "platform/windows/display/Metrics.h"
#include "platform/windows/frames/Frame.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/themes/VisualManager.h"

namespace {

using Button = CZavuFrameCaptionButton;

/// From the right.
constexpr struct {
    UINT hitCode;
    DWORD style;  ///< that brings it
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

CZavuVisualManager& Look() {
    return *CZavuVisualManager::GetInstance();
}

}  // namespace

void CZavuDrawnFrame::Use(bool isDrawn) {
    if (!isInUse_ && !isDrawn) {
        return;
    }
    isInUse_ = isDrawn;
    ::UseDesktopFrame(owner_, !isDrawn);
    if (isDrawn) {
        Arrange();
    } else if (std::exchange(hasShape_, false)) {
        owner_.SetWindowRgn(nullptr, TRUE);
    }
    Redraw();
}

void CZavuDrawnFrame::Redraw() {
    owner_.RedrawWindow(nullptr, nullptr, RDW_FRAME | RDW_INVALIDATE | RDW_UPDATENOW | RDW_NOCHILDREN);
}

// ---- places ----

CRect CZavuDrawnFrame::CaptionRect() const {
    CRect window;
    owner_.GetWindowRect(&window);
    const CSize border = CZavuGlobalUtils::GetSystemBorders(&owner_);
    const int height = ::GetSystemMetrics(owner_.GetExStyle() & WS_EX_TOOLWINDOW ? SM_CYSMCAPTION : SM_CYCAPTION);
    return {border.cx, border.cy, window.Width() - border.cx, border.cy + height};
}

void CZavuDrawnFrame::MakeButtons() {
    const HMENU menu = ::GetSystemMenu(owner_, FALSE);
    const DWORD style = menu ? owner_.GetStyle() : 0;
    const auto isMissing = [&](const auto& button) {
        return (style & WS_SYSMENU) && (style & button.style) &&
               std::ranges::find(buttons_, button.hitCode, &Button::m_nHitCode) == buttons_.end();
    };
    if (!(style & WS_SYSMENU)) {
        hot_ = pressed_ = nullptr;
        list_.RemoveAll();
        buttons_.clear();
    }
    for (const auto& button : kButtons) {
        if (isMissing(button)) {
            buttons_.push_back(std::make_unique<Button>(button.hitCode));
            list_.AddTail(buttons_.back().get());
        }
    }
    for (const auto& button : buttons_) {
        constexpr UINT kDisabled = MF_GRAYED | MF_DISABLED;
        const UINT state = ::GetMenuState(menu, CommandOf(button->m_nHitCode), MF_BYCOMMAND);
        const bool canRestore = button->m_nHitCode == Button::kMaximize && owner_.IsZoomed();
        button->m_bButtonEnabled = button->m_nHitCode == Button::kHelp || canRestore || !(state & kDisabled);
    }
}

void CZavuDrawnFrame::Arrange() {
    if (!isInUse_ || owner_.IsIconic()) {
        return;
    }
    CRect window;
    owner_.GetWindowRect(&window);
    hasShape_ = Look().OnSetFrameWindowRegion(&owner_, window.Size()) != FALSE;

    MakeButtons();
    const CRect caption = CaptionRect();
    if (Look().OnNcLayoutCaptionButtons(&owner_, list_, caption)) {
        return;
    }
    CSize size = Look().GetNcCaptionButtonSize((owner_.GetExStyle() & WS_EX_TOOLWINDOW) != 0);
    if (size == CSize()) {
        size = CSize(::GetSystemMetrics(SM_CXSIZE), ::GetSystemMetrics(SM_CYSIZE));
    }
    size.cy = std::min(size.cy, caption.Height() - 2);
    CPoint place(caption.right - size.cx, caption.top + (caption.Height() - size.cy) / 2);
    for (const auto& button : buttons_) {
        button->m_rectButton = CRect(place, size);
        place.x -= size.cx;
    }
}

CZavuFrameCaptionButton* CZavuDrawnFrame::ButtonAt(CPoint screen) const {
    CRect window;
    owner_.GetWindowRect(&window);
    const CPoint point(screen.x - window.left, screen.y - window.top);
    const auto found =
        std::ranges::find_if(buttons_, [point](const auto& button) { return button->GetRect().PtInRect(point); });
    return found == buttons_.end() ? nullptr : found->get();
}

LRESULT CZavuDrawnFrame::OnNcHitTest(CPoint screen) const {
    if (!isInUse_) {
        return HTNOWHERE;
    }
    if (const Button* const button = ButtonAt(screen)) {
        return button->m_nHitCode;
    }
    CRect window;
    owner_.GetWindowRect(&window);
    CRect caption = CaptionRect() + window.TopLeft();
    if (!caption.PtInRect(screen)) {
        return HTNOWHERE;
    }
    constexpr int kBesideIcon = 2;
    caption.right = caption.left + ::GetSystemMetrics(SM_CXSMICON) + kBesideIcon;
    const bool hasIcon = (owner_.GetStyle() & WS_SYSMENU) && !(owner_.GetExStyle() & WS_EX_TOOLWINDOW);
    return hasIcon && caption.PtInRect(screen) ? HTSYSMENU : HTCAPTION;
}

// ---- painting ----

BOOL CZavuDrawnFrame::OnNcPaint() {
    return isInUse_ && Look().OnNcPaintFrame(&owner_, list_, limit_);
}

void CZavuDrawnFrame::Repaint(const CZavuFrameCaptionButton& button) {
    limit_ = button.GetRect();
    owner_.SendMessage(WM_NCPAINT);
    limit_.SetRectEmpty();
}

void CZavuDrawnFrame::OnNcActivate(BOOL active) {
    if (isInUse_) {
        Look().OnNcActivateWindow(&owner_, active);
        Redraw();
    }
}

// ---- the mouse ----

void CZavuDrawnFrame::OnMouseMove(CPoint screen) {
    if (!isInUse_) {
        return;
    }
    Button* const under = ButtonAt(screen);
    Button* const now = under && under->m_bButtonEnabled ? under : nullptr;
    Button* const before = std::exchange(hot_, now);
    if (now == before) {
        return;
    }
    for (Button* const button : {before, now}) {
        if (button) {
            button->m_bHasFocus = button == now;
            Repaint(*button);
        }
    }
    if (pressed_) {
        return;
    }
    if (now) {
        owner_.SetCapture();
    } else {
        ::ReleaseCapture();
    }
}

void CZavuDrawnFrame::OnLButtonDown() {
    if (hot_) {
        pressed_ = hot_;
        pressed_->m_bPressed = TRUE;
        Repaint(*pressed_);
    }
}

void CZavuDrawnFrame::OnLButtonUp() {
    const Button* const released = pressed_;
    const bool isMeant = released && released == hot_;
    if (released) {
        ::ReleaseCapture();
    }
    if (isMeant) {
        const bool restores = released->m_nHitCode == Button::kMaximize && owner_.IsZoomed();
        owner_.PostMessage(WM_SYSCOMMAND, restores ? SC_RESTORE : CommandOf(released->m_nHitCode));
    }
}

void CZavuDrawnFrame::OnCaptureLost() {
    for (Button* const button : {std::exchange(pressed_, nullptr), std::exchange(hot_, nullptr)}) {
        if (button) {
            button->m_bPressed = button->m_bHasFocus = FALSE;
            Repaint(*button);
        }
    }
}
