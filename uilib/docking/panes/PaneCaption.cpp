// The non-client area of a pane: its caption with the buttons, and the scroll buttons.

#include <cstdlib>

#include "platform/app/controls/ToolTipCtrl.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/windows/menus/ClosingPress.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/docking/DockSite.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/docking/res/resource.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/tabs/res/resource.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;

namespace {

int PaneButtonMargin() {
    return GlobalData().Scale(CZavuDockingControlBar::m_nCaptionButtonMargin);
}

/// Between a caption and the pane's content.
int CaptionGap() {
    return GlobalData().Scale(2);
}

}  // namespace

// ---- measures ----

void CZavuDockingControlBar::EnableCaption(BOOL enable) {
    const CZavuGlobalData& data = GlobalData();
    const int text =
        CZavuVisualManager::GetInstance()->IsLargeCaptionFont() ? data.nTextHeightLarge : data.nTextHeightHorz;
    m_nCaptionHeight =
        enable && m_bHasCaption ? text - data.nTextMarginsHorz + GlobalData().Scale(2 * m_nCaptionTextMargin + 3) : 0;
    const CZavuDockSite* const main = CZavuDockSite::Of(AfxGetMainWnd());
    if (m_hWnd && !m_bDying && !(main && main->IsClosing())) {
        Reframe();
    }
}

int CZavuDockingControlBar::GetCaptionHeight() const {
    if (m_nCaptionHeight == 0 || m_bTabbedDocument || IsFloating()) {
        return 0;
    }
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    return m_nCaptionHeight + look->GetDockingBarCaptionExtraHeight() + look->GetCaptionButtonExtraBorder().cy;
}

void CZavuDockingControlBar::OnSettingChange(UINT flags, LPCTSTR section) {
    CZavuControlBar::OnSettingChange(flags, section);
    EnableCaption(m_nCaptionHeight > 0);
}

LRESULT CZavuDockingControlBar::OnChangeVisualManager(WPARAM, LPARAM) {
    EnableCaption(m_nCaptionHeight > 0);
    return 0;
}

void CZavuDockingControlBar::OnNcCalcSize(BOOL, NCCALCSIZE_PARAMS* parameters) {
    Default();
    CRect client = parameters->rgrc[0];
    PlaceCaptionButtons(client.Width());
    LayOutScrollButtons(client.Size());
    client.top += GetCaptionHeight();
    client.DeflateRect(GetScrollMargins());
    client.top = std::min(client.top, parameters->rgrc[0].bottom);
    parameters->rgrc[0] = CRect(client.TopLeft(), AtLeast(client.Size(), CSize()));
}

void CZavuDockingControlBar::OnSize(UINT kind, int width, int height) {
    CZavuControlBar::OnSize(kind, width, height);
    const CRect margins = GetScrollMargins();
    AdjustScrollSizes();
    UpdateScrollButtons();
    if (GetScrollMargins() != margins) {
        Reframe();
    }
    if (!margins.IsRectNull() || !GetScrollMargins().IsRectNull()) {
        PostMessage(PaneRedrawFrameMessage);
    }
}

LRESULT CZavuDockingControlBar::OnRedrawFrame(WPARAM, LPARAM) {
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_UPDATENOW | RDW_FRAME);
    return 0;
}

int CZavuDockingControlBar::HitTest(CPoint point, BOOL detectCaption) {
    const CRect window = ScreenRectOf(this);
    if (!window.PtInRect(point)) {
        return HTNOWHERE;
    }
    const CZavuDockManager* const manager = GetSiteManager();
    if (const CZavuCaptionButton* const button =
            manager && !manager->IsUpdateLocked() ? FindButtonAtPoint(point) : nullptr) {
        return static_cast<int>(button->m_nHitCode);
    }
    if (ToScreen(this, ClientRectOf(this)).PtInRect(point)) {
        return HTCLIENT;
    }
    if (GetCaptionHeight() == 0 || point.y > window.top + GetCaptionHeight() + GetScrollMargins().top) {
        return HTERROR;
    }
    return detectCaption ? HTCAPTION : HTCLIENT;
}

LRESULT CZavuDockingControlBar::OnNcHitTest(CPoint point) {
    const int hit = HitTest(point);
    return hit == HTERROR ? Default() : hit;
}

// ---- the caption's buttons ----

void CZavuDockingControlBar::SetCaptionButtons() {
    RemoveCaptionButtons();
    for (const UINT hitCode : {kHitClose, kHitPin, kHitMenu}) {
        m_captionButtons.m_buttons.push_back(std::make_unique<CZavuCaptionButton>(hitCode));
    }
}

void CZavuDockingControlBar::PlaceCaptionButtons(int width) {
    const int height = GetCaptionHeight();
    const CSize size = CZavuCaptionButton::GetSize();
    int right = width - size.cx - PaneButtonMargin();
    int left = PaneButtonMargin();
    for (const auto& button : m_captionButtons.m_buttons) {
        const UINT code = button->m_nHitCode;
        const bool isUseless = (code == kHitPin && !CanAutoHide()) || (code == kHitClose && !CanBeClosed());
        button->m_bInvisible =
            height < 1 || (isUseless && m_bHideInapplicableButtons) || (code == kHitMenu && !bCaptionMenuButton);
        button->m_bPressed = FALSE;
        button->m_bHasFocus = FALSE;
        int& next = button->m_bFromLeft ? left : right;
        button->m_ptOrigin = CPoint(next, (height - size.cy) / 2);
        if (!button->m_bInvisible) {
            next += (button->m_bFromLeft ? 1 : -1) * (size.cx + PaneButtonMargin());
        }
    }
    for (const auto& button : m_captionButtons.m_buttons) {
        button->m_bInvisible |= button->m_bFromLeft && right <= button->m_ptOrigin.x;
    }
}

void CZavuDockingControlBar::EnableCaptionButton(UINT hitCode, BOOL enable) {
    if (CZavuCaptionButton* const button = FindButtonByHitCode(hitCode)) {
        button->m_bButtonEnabled = enable;
    }
}

void CZavuDockingControlBar::StopCaptionButtonsTracking() {
    KillTimer(kScrollTimer);
    m_captionButtons.StopTracking();
}

void CZavuDockingControlBar::ReleaseCaptionButton() {
    const UINT pressed = m_captionButtons.GetPressed();
    const bool isClick = pressed == m_captionButtons.GetHot();
    StopCaptionButtonsTracking();
    if (!isClick) {
        return;
    }
    if (pressed == kHitMenu) {
        OpenOptionsMenu();
    } else if (pressed == kHitPin) {
        OnPressPinButton();
    } else if (pressed != kHitClose) {
        OnCaptionButtonPressed(pressed);
    } else if (CZavuDockSite* const frame = CZavuDockSite::Of(GetLeadingFrame(this));
               !frame || frame->OnCloseDockingBar(this)) {
        OnPressCloseButton();
    }
}

void CZavuDockingControlBar::OpenOptionsMenu() {
    const auto showDropped = [this](BOOL dropped) {
        if (CZavuCaptionButton* const button = FindButtonByHitCode(kHitMenu)) {
            button->m_bMenuDropped = dropped;
            RedrawCaptionButton(button);
        }
    };
    const CRect rect = ToScreen(this, FindButtonByHitCode(kHitMenu)->GetRect() - ClientRectInWindow(this).TopLeft());
    showDropped(TRUE);
    ShowBarOptionsMenu(CPoint(IsMirrored(this) ? rect.right : rect.left, rect.bottom + 1));
    ForgetClosingPress(rect);
    showDropped(FALSE);
}

BOOL CZavuDockingControlBar::OnNeedTipText(UINT, NMHDR* header, LRESULT*) {
    const CZavuCaptionButton* const button = m_captionButtons.GetAskedButton(header);
    CString text;
    if (!button || button->GetCustomToolTip(text)) {
        return button && CZavuCaptionButtons::AnswerToolTip(header, text);
    }
    if (button->m_nHitCode == kHitClose) {
        text = LibraryString(IDS_ZAVU_CLOSE);
    } else if (button->m_nHitCode == kHitPin) {
        text = LibraryString(IsControlKeyDown() && GetGroupPinSwitch() ? IDS_ZAVU_AUTO_HIDE_ALL : IDS_ZAVU_AUTO_HIDE);
    } else if (button->m_nHitCode == kHitMenu) {
        text = LibraryString(IDS_ZAVU_WINDOW_POSITION);
    }
    return CZavuCaptionButtons::AnswerToolTip(header, text);
}

// ---- painting ----

void CZavuDockingControlBar::OnNcPaint() {
    const auto lock = LockPainting();
    CWindowDC dc(this);
    DoNcPaint(&dc);
}

void CZavuDockingControlBar::DoNcPaint(CDC* target) {
    const CRect window(CPoint(), ScreenRectOf(this).Size());
    // Mostly the caption is all there is to paint.
    CRect area;
    if (!area.SubtractRect(window, ClientRectInWindow(this))) {
        return;
    }
    const int state = target->SaveDC();
    m_captionButtons.ClipNonClient(target);
    {
        CZavuMemDC buffer(*target, area);
        CDC* const dc = &buffer.GetDC();
        OnEraseBackground(dc, window);
        if (const int height = GetCaptionHeight(); height > 0) {
            DrawCaption(dc, CRect(0, 0, window.right, height - CaptionGap()));
            for (const auto& button : m_captionButtons.m_buttons) {
                const UINT code = button->m_nHitCode;
                button->OnDraw(dc, m_bActive, IsHorizontal(), code == kHitMenu || (code == kHitPin && m_bAutoHide));
                button->m_clrGlyph = CLR_NONE;
            }
        }
        for (const bool highlighted : {false, true}) {
            for (const auto& button : m_captionButtons.m_scrollButtons) {
                if (!button->m_bHasFocus == !highlighted) {
                    button->OnDraw(dc, FALSE);
                }
            }
        }
    }
    target->RestoreDC(state);
}

void CZavuDockingControlBar::OnEraseBackground(CDC* dc, CRect rect) {
    CZavuVisualManager::GetInstance()->OnFillBarBackground(dc, this, rect, rect, TRUE);
}

void CZavuDockingControlBar::DrawCaption(CDC* dc, CRect caption) {
    CRect rightLimit(caption.BottomRight(), CSize());
    CRect leftLimit(caption.TopLeft(), CSize());
    for (const auto& button : m_captionButtons.m_buttons) {
        if (!button->m_bInvisible) {
            (button->m_bFromLeft ? leftLimit : rightLimit) = button->GetRect();
        }
    }
    const COLORREF color =
        CZavuVisualManager::GetInstance()->OnFillBarCaption(dc, this, m_bActive, caption, rightLimit);
    for (const auto& button : m_captionButtons.m_buttons) {
        button->m_clrGlyph = color;
    }
    CRect text(leftLimit.right, caption.top + 1, rightLimit.left, caption.bottom);
    text.DeflateRect(2 * PaneButtonMargin(), 0);
    DrawCaptionText(dc, this, m_bActive, TextOf(this), text, color, GlobalData().fontRegular);
}

// ---- the scroll buttons ----

int CZavuDockingControlBar::GetScrollButtonSize() {
    const CSize glyph = CZavuMenuImages::Size();
    return std::max(glyph.cx, glyph.cy) + GlobalData().Scale(2);
}

void CZavuDockingControlBar::UpdateScrollButtons() {
    LayOutScrollButtons(ScreenRectOf(this).Size());
}

UINT CZavuDockingControlBar::GetScrollAbilities() const {
    return (CanScrollVert(TRUE) ? 1 : 0) | (CanScrollVert(FALSE) ? 2 : 0) | (CanScrollHorz(TRUE) ? 4 : 0) |
           (CanScrollHorz(FALSE) ? 8 : 0);
}

void CZavuDockingControlBar::LayOutScrollButtons(CSize window) {
    const int size = GetScrollButtonSize();
    const int caption = GetCaptionHeight();
    // Below the caption: buttons that come and go with the room that they take would never end to do so.
    const UINT ways = std::min<int>(window.cx, window.cy - caption) < 3 * size ? 0 : GetScrollAbilities();
    const int top = (ways & 1) ? caption + size - 1 : caption;
    const int bottom = (ways & 2) ? window.cy - size + 1 : window.cy;
    const CRect rects[] = {{0, caption, window.cx, caption + size},
                           {0, window.cy - size, window.cx, window.cy},
                           {0, top, size, bottom},
                           {window.cx - size, top, window.cx, bottom}};
    for (std::size_t way = 0; way < std::size(rects); ++way) {
        auto& button = static_cast<CZavuDockingBarScrollButton&>(*m_captionButtons.m_scrollButtons[way]);
        button.m_bInvisible = !(ways >> way & 1);
        button.m_rectButton = button.m_bInvisible ? CRect() : rects[way];
        button.m_bPressed = button.m_nHitCode == m_captionButtons.GetPressed();
        button.m_bHasFocus = button.m_nHitCode == m_captionButtons.GetHot();
    }
}

CRect CZavuDockingControlBar::GetScrollMargins() const {
    const auto& buttons = m_captionButtons.m_scrollButtons;
    return {buttons[2]->GetRect().Width(), buttons[0]->GetRect().Height(), buttons[3]->GetRect().Width(),
            buttons[1]->GetRect().Height()};
}

void CZavuDockingControlBar::ScrollAndReframe(UINT code) {
    const UINT abilities = GetScrollAbilities();
    ScrollClient(code);
    if (GetScrollAbilities() != abilities) {
        Reframe();
    }
}

void CZavuDockingControlBar::ScrollByButton(UINT hitCode, bool toEnd) {
    const bool forward = hitCode == kHitScrollDown || hitCode == kHitScrollRight;
    const BYTE action = toEnd ? (forward ? SB_BOTTOM : SB_TOP) : (forward ? SB_LINEDOWN : SB_LINEUP);
    ScrollAndReframe(hitCode <= kHitScrollDown ? MAKEWORD(kNoScroll, action) : MAKEWORD(action, kNoScroll));
}

BOOL CZavuDockingControlBar::OnMouseWheel(UINT keys, short delta, CPoint) {
    if (CZavuPopupMenus::GetActiveMenu()) {
        return TRUE;
    }
    if (keys & (MK_CONTROL | MK_SHIFT)) {
        return FALSE;
    }
    if (delta == 0 || !CanScrollVert(delta > 0)) {
        return static_cast<BOOL>(Default());
    }
    for (int notches = std::abs(m_wheel.TurnNotches(delta)); notches > 0; --notches) {
        ScrollByButton(delta > 0 ? kHitScrollUp : kHitScrollDown, false);
    }
    return TRUE;
}

void CZavuDockingControlBar::OnTimer(UINT_PTR id) {
    const CZavuCaptionButton* const held = FindButtonByHitCode(m_captionButtons.GetPressed());
    if (id == kSlideBackTimer || id == kSlideOutTimer) {
        OnSlideTimer(id == kSlideOutTimer);
    } else if (id == kAutoHideCheckTimer) {
        CheckAutoHideCondition();
    } else if (id != kScrollTimer) {
        Default();
    } else if (held && !held->m_bInvisible && held->m_nHitCode == m_captionButtons.GetHot()) {
        ScrollByButton(held->m_nHitCode, false);
    }
}
