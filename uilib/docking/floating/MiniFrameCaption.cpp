// The border and the caption of a floating frame, with its buttons; and its rolling up to that caption.

#include "platform/app/frames/FrameWnd.h"
#include "platform/windows/input/KeptFocus.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/controls/shadow/AttachedShadow.h"
#include "uilib/docking/CaptionMenuButton.h"
#include "uilib/docking/DockSite.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/bars/BaseToolBar.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/docking/res/resource.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/Messages.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;

// ---- measures ----

void CZavuMiniFrameWnd::RecalcCaptionHeight() {
    // The height is kept in m_nCaptionHeight, so it must be worked out again when the system's
    // settings or the look change, and before the frame is measured anew.
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    m_nCaptionHeight =
        (look->IsLargeCaptionFont() ? GlobalData().nTextHeightLarge : ::GetSystemMetrics(SM_CYSMCAPTION)) +
        look->GetCaptionButtonExtraBorder().cy;
}

void CZavuMiniFrameWnd::CalcBorderSize(CRect& borders) const {
    const int width = GlobalData().Scale(m_bHoldsToolBar ? 3 : 4);
    borders.SetRect(width, width, width, width);
}

CRect CZavuMiniFrameWnd::GetVisibleBorders() const {
    CRect borders;
    // A maximized frame has no borders to grab. Caption, client area and hit tests all start from
    // this rectangle, so they agree on that.
    if (!IsMaximized()) {
        CalcBorderSize(borders);
    }
    return borders;
}

// In window coordinates, with 0, 0 at the window's upper left corner, as the window DC and the
// buttons' places need it. It is neither in client nor in screen coordinates.
void CZavuMiniFrameWnd::GetCaptionRect(CRect& rect) const {
    const CRect borders = GetVisibleBorders();
    rect.SetRect(borders.left, borders.top, ScreenRectOf(this).Width() - borders.right,
                 borders.top + GetCaptionHeight());
}

CString CZavuMiniFrameWnd::GetCaptionText() const {
    const CWnd* const bar = GetControlBar();
    return bar ? TextOf(bar) : CString();
}

// rgrc[0] comes in as the window's rectangle and leaves as that of the client area. A frame rolled
// up to its caption leaves nothing for the client area, and its size must not become negative
// then.
void CZavuMiniFrameWnd::OnNcCalcSize(BOOL, NCCALCSIZE_PARAMS* parameters) {
    CRect client = parameters->rgrc[0];
    client.DeflateRect(GetVisibleBorders());
    client.top += GetCaptionHeight();
    parameters->rgrc[0] = CRect(client.TopLeft(), AtLeast(client.Size(), CSize()));
    Default();
}

void CZavuMiniFrameWnd::OnSettingChange(UINT, LPCTSTR) {
    Default();
    RecalcCaptionHeight();
    Reframe();
}

LRESULT CZavuMiniFrameWnd::OnChangeVisualManager(WPARAM wParam, LPARAM lParam) {
    RecalcCaptionHeight();
    SendMessageToDescendants(ROVA_CHANGEVISUALMANAGER, wParam, lParam, TRUE, FALSE);
    // CreateShadow makes nothing while a shadow is there, so the old one goes first. The new look
    // may want none at all.
    CZavuAttachedShadow::Remove(*this);
    CreateShadow(FALSE);
    Reframe();
    // The buttons' places depend on the caption's height, which was worked out anew above.
    ArrangeCaptionButtons();
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN);
    return 0;
}

// ---- hit tests ----

BOOL CZavuMiniFrameWnd::IsInCustomizeMode() const {
    // A frame with a toolbar stays out of this, so HitTest still answers for it while the user
    // customizes.
    return CZavuPopupMenus::IsCustomizing() && !GetToolBar();
}

// `point` is in screen coordinates. The border is tested before the caption, so the topmost strip
// sizes the frame and does not move it.
LRESULT CZavuMiniFrameWnd::HitTest(CPoint point, BOOL detectCaption) {
    const CRect window = ScreenRectOf(this);
    if (IsInCustomizeMode() || !window.PtInRect(point)) {
        return HTNOWHERE;
    }
    const CRect borders = GetVisibleBorders();
    CRect inside = window;
    inside.DeflateRect(borders);
    if (!inside.PtInRect(point)) {
        return HitTestBorder(point, window, borders);
    }
    // Its buttons, too, get the messages of a client area.
    return detectCaption && point.y < inside.top + GetCaptionHeight() ? HTCAPTION : HTCLIENT;
}

LRESULT CZavuMiniFrameWnd::HitTestBorder(CPoint point, const CRect& window, const CRect& borders) const {
    // Corners reach further along the edges than the border is thick: with a cursor of 32 by 32, a
    // point on the top border 10 from the left edge still answers HTTOPLEFT. With a toolbar the
    // size is 0, so there are no corners and only the four sides answer.
    const CSize corner =
        m_bHoldsToolBar ? CSize() : CSize(::GetSystemMetrics(SM_CXCURSOR) / 2, ::GetSystemMetrics(SM_CYCURSOR) / 2);
    const bool left = point.x < window.left + corner.cx;
    const bool top = point.y < window.top + corner.cy;
    if ((left || point.x >= window.right - corner.cx) && (top || point.y >= window.bottom - corner.cy)) {
        return top ? (left ? HTTOPLEFT : HTTOPRIGHT) : (left ? HTBOTTOMLEFT : HTBOTTOMRIGHT);
    }
    if (point.y < window.top + borders.top) {
        return HTTOP;
    }
    if (point.x < window.left + borders.left) {
        return HTLEFT;
    }
    // The point lies in the border and neither at the top nor at the left, so what is not the
    // bottom must be the right side.
    return point.y >= window.bottom - borders.bottom ? HTBOTTOM : HTRIGHT;
}

BOOL CZavuMiniFrameWnd::OnSetCursor(CWnd*, UINT hit, UINT) {
    // In the order of the codes from HTLEFT to HTBOTTOMRIGHT, which follow one another. HTTOPRIGHT
    // is HTLEFT + 4 and so finds IDC_SIZENESW.
    const LPCTSTR shapes[] = {IDC_SIZEWE,   IDC_SIZEWE, IDC_SIZENS,   IDC_SIZENWSE,
                              IDC_SIZENESW, IDC_SIZENS, IDC_SIZENESW, IDC_SIZENWSE};
    if (hit < HTLEFT || hit > HTBOTTOMRIGHT) {
        return static_cast<BOOL>(Default());
    }
    ::SetCursor(::LoadCursor(nullptr, shapes[hit - HTLEFT]));
    return TRUE;
}

// ---- the buttons ----

void CZavuMiniFrameWnd::SetCaptionButtons(DWORD flags) {
    const CZavuDockManager* const manager = GetDockManager();
    const CZavuBaseControlBar* const bar = GetControlBar();
    // This also sets m_dwCaptionButtons to 0. Callers may still pass a value made from that
    // member, since `flags` is a copy.
    RemoveAllCaptionButtons();
    // The caller has no say in the maximize button: the bit is dropped and set again only for a
    // frame without a toolbar whose manager allows it.
    flags &= ~kMaximizeButton;
    flags |= !m_bHoldsToolBar && manager && manager->bMaximizeFloatingBars ? kMaximizeButton : 0;
    // A bar that cannot be closed gets 0 for its flag, which matches nothing below. The wish for a
    // close button stays in m_dwCaptionButtons, so a later call with that value asks the bar
    // again.
    const std::pair<DWORD, UINT> buttons[] = {{bar && bar->CanBeClosed() ? kCloseButton : 0, kHitClose},
                                              {kMaximizeButton, IsMaximized() ? kHitRestore : kHitMaximize},
                                              {kPinButton, kHitPin},
                                              {kAutoHideButton, kHitAutoHide},
                                              {kOptionsButton, kHitOptions}};
    // Each button goes to the head of the list, and ArrangeCaptionButtons walks from its tail. So
    // the close button, first here, ends up outermost on the right.
    for (const auto& [flag, hitCode] : buttons) {
        if (flags & flag) {
            AddCaptionButton(hitCode);
        }
    }
    m_dwCaptionButtons = flags;
    UpdateTooltipTools();
    ArrangeCaptionButtons();
    SendMessage(WM_NCPAINT);
}

// A hit code has one button at most; a second call answers the one that is there.
CZavuCaptionButton* CZavuMiniFrameWnd::AddCaptionButton(UINT hitCode) {
    if (CZavuCaptionButton* const existing = FindCaptionButton(hitCode)) {
        return existing;
    }
    return hitCode == kHitOptions ? AddAtHead(std::make_unique<CZavuCaptionMenuButton>(hitCode))
                                  : AddAtHead(std::make_unique<CZavuCaptionButton>(hitCode));
}

// The list owns the button. The pointer answered holds until RemoveAllCaptionButtons, which
// SetCaptionButtons calls each time, so it should not be kept.
CZavuCaptionButton* CZavuMiniFrameWnd::AddAtHead(std::unique_ptr<CZavuCaptionButton> button) {
    return m_captionButtons.m_buttons.insert(m_captionButtons.m_buttons.begin(), std::move(button))->get();
}

void CZavuMiniFrameWnd::RemoveAllCaptionButtons() {
    m_captionButtons.m_buttons.clear();
    m_dwCaptionButtons = 0;
}

void CZavuMiniFrameWnd::ArrangeCaptionButtons() {
    CRect caption;
    GetCaptionRect(caption);
    const CSize size = CZavuCaptionButton::GetSize();
    const int margin = GlobalData().Scale(nCaptionButtonMargin);
    const int spacing = GlobalData().Scale(nCaptionButtonSpacing);
    int left = caption.left + margin;
    // `right` is the left edge of the next button from the right. With the caption ending at 200,
    // a margin of 2, buttons 16 wide and a spacing of 1, they start at 182, then 165. Invisible
    // ones take no place.
    int right = caption.right - margin - size.cx;
    for (auto next = m_captionButtons.m_buttons.rbegin(); next != m_captionButtons.m_buttons.rend(); ++next) {
        if (CZavuCaptionButton& button = **next; !button.m_bInvisible) {
            int& place = button.m_bFromLeft ? left : right;
            // In a caption too narrow for its buttons they pile up at its left end and do not run
            // out over the border.
            button.m_ptOrigin =
                CPoint(std::max<int>(place, caption.left), caption.top + (caption.Height() - size.cy) / 2);
            place += (button.m_bFromLeft ? 1 : -1) * (size.cx + spacing);
        }
    }
    UpdateTooltipRects();
}

int CZavuMiniFrameWnd::GetCaptionButtonsWidth() const {
    int width = 2 * GlobalData().Scale(nCaptionButtonMargin);
    for (const auto& button : m_captionButtons.m_buttons) {
        width += button->m_bInvisible ? 0 : button->GetRect().Width() + GlobalData().Scale(nCaptionButtonSpacing);
    }
    return width;
}

void CZavuMiniFrameWnd::OnNcMouseMove(UINT, CPoint point) {
    if (!IsInDragMode()) {
        OnTrackCaptionButtons(point);
    }
    Default();
}

void CZavuMiniFrameWnd::ReleaseCaptionButton() {
    // Pressed and hot button are read before the tracking ends. It is a click only if the mouse is
    // released over the button on which it was pressed.
    const UINT pressed = m_captionButtons.GetPressed();
    const bool isClick = pressed == m_captionButtons.GetHot();
    StopCaptionButtonsTracking();
    if (!isClick) {
        return;
    }
    if (pressed == kHitPin) {
        // CanRollUp asks for this: a pinned frame stays unrolled.
        m_bPinned = !m_bPinned;
        RedrawCaptionButton(FindCaptionButton(kHitPin));
    } else if (pressed == kHitClose) {
        OnClose();
    } else if (pressed == kHitMaximize) {
        Maximize();
    } else if (pressed == kHitRestore) {
        Restore();
    } else if (!CZavuPopupMenus::IsCustomizing()) {
        OnPressCaptionButton(pressed);
    }
}

void CZavuMiniFrameWnd::OnPressCaptionButton(UINT hitCode) {
    CZavuCaptionButton* const button = FindCaptionButton(kHitOptions);
    CZavuBaseToolBar* const bar = GetToolBar();
    if (hitCode != kHitOptions || !button || !bar || CZavuPopupMenus::IsCustomizing()) {
        return;
    }
    // The button's rectangle counts from the window's corner, ToScreen from that of the client
    // area. With the client area at 4, 28 a button at 182, 6 becomes 178, -22; the caption lies
    // above it, hence the negative number.
    const CRect rect = ToScreen(this, button->GetRect() - ClientRectInWindow(this).TopLeft());
    // The button stays down as long as the menu is open, and OnOptionsMenuClosed lets it up. If no
    // menu opens, nobody would report its end, so that is called right here.
    button->m_bPressed = TRUE;
    RedrawCaptionButton(button);
    if (!bar->ShowOptionsMenu(this, CPoint(IsMirrored(this) ? rect.right : rect.left, rect.bottom))) {
        OnOptionsMenuClosed();
    }
}

void CZavuMiniFrameWnd::OnOptionsMenuClosed() {
    // Looked up again, because the buttons may have been replaced while the menu was open.
    if (CZavuCaptionButton* const button = FindCaptionButton(kHitOptions)) {
        button->m_bPressed = FALSE;
        RedrawCaptionButton(button);
    }
}

BOOL CZavuMiniFrameWnd::OnNeedTipText(UINT, NMHDR* header, LRESULT*) {
    constexpr std::pair<UINT, UINT> kTexts[] = {
        {kHitClose, IDS_ZAVU_CLOSE_FRAME},     {kHitMaximize, IDS_ZAVU_MAXIMIZE_FRAME},
        {kHitRestore, IDS_ZAVU_RESTORE_FRAME}, {kHitPin, IDS_ZAVU_AUTO_HIDE},
        {kHitAutoHide, IDS_ZAVU_AUTO_HIDE},    {kHitOptions, IDS_ZAVU_FRAME_OPTIONS}};
    const CZavuCaptionButton* const button = m_captionButtons.GetAskedButton(header);
    CString text;
    // A text of the button's own comes first, then the table. A hit code that is not in the table
    // gives an empty text, and no button at all answers FALSE.
    if (button && !button->GetCustomToolTip(text)) {
        const auto* const found = std::ranges::find(kTexts, button->m_nHitCode, &std::pair<UINT, UINT>::first);
        text = found != std::end(kTexts) ? LibraryString(found->second) : CString();
    }
    return button && CZavuCaptionButtons::AnswerToolTip(header, text);
}

void CZavuMiniFrameWnd::OnContextMenu(CWnd*, CPoint point) {
    if (CZavuPopupMenus::IsCustomizing() || IsInDragMode() || CZavuPopupMenus::GetActiveMenu()) {
        return;
    }
    StopCaptionButtonsTracking();
    // The cast gives null for a bar of another kind, and then no menu appears. The bar's own
    // options menu has precedence; the menu of bars comes only if there is none and the point lies
    // in the caption.
    auto* const bar = dynamic_cast<CZavuControlBar*>(GetFirstVisibleBar());
    if (bar && !bar->ShowBarOptionsMenu(point) && HitTest(point, TRUE) == HTCAPTION) {
        bar->OnShowControlBarMenu(GetOwnerFrame(), point);
    }
}

// ---- painting ----

bool CZavuMiniFrameWnd::CanPaint() const {
    // Without a manager nothing is painted. CheckRollState asks this too, so a frame does not roll
    // while updates are locked.
    const CZavuDockManager* const manager = GetDockManager();
    return manager && !manager->IsUpdateLocked();
}

void CZavuMiniFrameWnd::OnNcPaint() {
    if (IsShown(this) && CanPaint()) {
        CWindowDC dc(this);
        // DrawBorder fills the whole window rectangle, client area included, so the DC is clipped
        // before anything reaches the screen.
        m_captionButtons.ClipNonClient(&dc);
        CZavuMemDC buffer(dc, CRect(CPoint(), ScreenRectOf(this).Size()));
        PaintNonClient(&buffer.GetDC());
    }
}

void CZavuMiniFrameWnd::PaintNonClient(CDC* dc) {
    // The order matters: the border's fill would cover the rest, and DrawCaption sets the glyph
    // colour that DrawCaptionButtons uses and then resets to CLR_NONE.
    DrawBorder(dc);
    DrawCaption(dc);
    DrawCaptionButtons(dc);
}

void CZavuMiniFrameWnd::DrawBorder(CDC* dc) {
    const CRect window(CPoint(), ScreenRectOf(this).Size());
    CRect borders;
    CalcBorderSize(borders);
    dc->FillRect(&window, &GlobalData().brBarFace);
    if (CZavuBaseToolBar* const bar = GetToolBar()) {
        CZavuVisualManager::GetInstance()->OnDrawFloatingToolbarBorder(dc, bar, window, borders);
    } else {
        CZavuVisualManager::GetInstance()->OnDrawMiniFrameBorder(dc, this, window, borders);
    }
}

void CZavuMiniFrameWnd::DrawCaption(CDC* dc) {
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const bool active = m_bActive && !m_bHoldsToolBar;
    CRect text;
    GetCaptionRect(text);
    const COLORREF color = look->OnFillMiniFrameCaption(dc, text, this, active);
    const int margin = GlobalData().Scale(2);
    // The text gets what the buttons leave: it starts after the last visible one from the left and
    // ends before the first one from the right.
    for (const auto& button : m_captionButtons.m_buttons) {
        button->m_clrGlyph = color;
        if (!button->m_bInvisible && button->m_bFromLeft) {
            text.left = std::max<int>(text.left, button->GetRect().right + margin);
        } else if (!button->m_bInvisible) {
            text.right = std::min(text.right, button->GetRect().left);
        }
    }
    text.DeflateRect(margin, 0);
    DrawCaptionText(dc, dynamic_cast<CZavuDockingControlBar*>(GetFirstVisibleBar()), active, GetCaptionText(), text,
                    color, look->IsMiniFrameCaptionBold(this) ? GlobalData().fontBold : GlobalData().fontRegular);
}

void CZavuMiniFrameWnd::DrawCaptionButtons(CDC* dc) {
    for (const auto& button : m_captionButtons.m_buttons) {
        button->m_bButtonEnabled |= CZavuPopupMenus::IsCustomizing();
        button->OnDraw(dc, m_bActive && !m_bHoldsToolBar, TRUE, !(button->m_nHitCode == kHitPin && m_bPinned));
        button->m_clrGlyph = CLR_NONE;
    }
}

BOOL CZavuMiniFrameWnd::CreateShadow(BOOL updatePosition) {
    constexpr int kToolBarBrightness = 75;
    // FALSE also when a shadow is already there, so repeated calls do no harm.
    if (!CZavuVisualManager::GetInstance()->IsCustomFrameBorders() || !GlobalData().bUseLayeredShadows ||
        CZavuAttachedShadow::Of(*this)) {
        return FALSE;
    }
    CZavuShadowManager& shadow = CZavuAttachedShadow::Attach(*this, false);
    const int size = GlobalData().Scale(m_bHoldsToolBar ? 4 : 6);
    if (!(m_bHoldsToolBar ? shadow.Create(CSize(size, size), -1, kToolBarBrightness)
                          : shadow.Create(CSize(size, size)))) {
        return FALSE;
    }
    UpdateShadowColor();
    if (updatePosition) {
        shadow.UpdatePosition();
    }
    return TRUE;
}

void CZavuMiniFrameWnd::UpdateShadowColor() {
    constexpr COLORREF kInactive = RGB(192, 192, 192);
    if (CZavuShadowManager* const shadow = CZavuAttachedShadow::Of(*this)) {
        // A frame with a toolbar never counts as active here, so its shadow keeps the grey.
        shadow->UpdateShadowColor(m_bActive && !m_bHoldsToolBar ? CLR_NONE : kInactive);
    }
}

void CZavuMiniFrameWnd::OnShowWindow(BOOL show, UINT) {
    Default();
    if (show) {
        CreateShadow(TRUE);
    } else {
        CZavuAttachedShadow::Remove(*this);
    }
}

// ---- activation ----

void CZavuMiniFrameWnd::SetActive(bool active) {
    // Idle processing calls this over and over; only a real change repaints the caption and the
    // shadow.
    if (std::exchange(m_bActive, active) != active) {
        SendMessage(WM_NCPAINT);
        UpdateShadowColor();
    }
}

BOOL CZavuMiniFrameWnd::OnNcActivate(BOOL) {
    // The system's flag is ignored: active means that the focus lies inside. TRUE without Default
    // lets the change go on and keeps the system from drawing a caption of its own.
    SetActive(HasFocusInside(this));
    return TRUE;
}

LRESULT CZavuMiniFrameWnd::OnIdleUpdateCmdUI(WPARAM wParam, LPARAM) {
    // The focus can move without a WM_NCACTIVATE for this window, so idle time catches up with it.
    SetActive(HasFocusInside(this));
    if (IsShown(this)) {
        SendMessageToDescendants(WM_IDLEUPDATECMDUI, wParam, 0, TRUE, TRUE);
    }
    return 0;
}

int CZavuMiniFrameWnd::OnMouseActivate(CWnd*, UINT, UINT) {
    if (!m_bHoldsToolBar || HasFocusInside(this)) {
        return static_cast<int>(Default());
    }
    // A click on a floating toolbar raises it but leaves activation and focus where they are, so
    // its commands still act on the window in which the user works.
    SetWindowPos(&wndTop, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    return MA_NOACTIVATE;
}

void CZavuMiniFrameWnd::OnSetFocus(CWnd*) {
    // Its owner, too, comes before other programs' windows.
    if (CWnd* const owner = GetLeadingFrame(GetOwnerFrame())) {
        owner->SetWindowPos(&wndTop, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE);
    }
    // The window inside that had the focus before gets it back; failing that, the first visible
    // bar that can take it.
    if (const HWND kept = windows::GetKeptFocus(m_hWnd)) {
        ::SetFocus(kept);
    } else if (CZavuBaseControlBar* const bar = GetFirstVisibleBar(); bar && bar->CanFocus()) {
        bar->SetFocus();
    }
}

// ---- rolling up ----

bool CZavuMiniFrameWnd::WantsRollUp() const {
    // One bar with kBarRollUp is enough for the whole frame.
    return GetBars().FindIf([](const CZavuBaseControlBar* bar) { return bar->GetControlBarStyle() & kBarRollUp; });
}

void CZavuMiniFrameWnd::SetRollUpTimer() {
    // Asks the bars as they are now, so it belongs after a bar has come in, just as
    // KillRollUpTimer belongs after one has gone. The flag keeps a second timer from being set.
    if (!m_bRollUpTimer && WantsRollUp()) {
        m_bRollUpTimer = true;
        SetTimer(kRollUpTimer, nRollUpTimeOut, nullptr);
        SetCaptionButtons(m_dwCaptionButtons | kPinButton);
    }
}

void CZavuMiniFrameWnd::KillRollUpTimer() {
    if (m_bRollUpTimer && !WantsRollUp()) {
        m_bRollUpTimer = false;
        KillTimer(kRollUpTimer);
        // A rolled-up frame is opened here, since no timer would do so later.
        RollUp(false);
        SetCaptionButtons(m_dwCaptionButtons & ~kPinButton);
    }
}

BOOL CZavuMiniFrameWnd::IsCursorInFrame() const {
    // WindowFromPoint answers the child or covering window, if there is one, so this holds only
    // over the frame's own caption and border. That suits a rolled-up frame, which shows nothing
    // else.
    return WindowFromPoint(CursorPosition()) == this;
}

BOOL CZavuMiniFrameWnd::CanRollUp() const {
    // Here the rectangle counts, so a cursor over a bar inside the frame, too, keeps it open.
    return !m_bPinned && !IsInDragMode() && !IsMaximized() && !ScreenRectOf(this).PtInRect(CursorPosition());
}

void CZavuMiniFrameWnd::CheckRollState() {
    if (CanPaint()) {
        // The two states ask different questions: a rolled-up frame opens when the cursor is on
        // it, an open one rolls up when CanRollUp allows it.
        RollUp(m_bRolledUp ? !IsCursorInFrame() : CanRollUp() != FALSE);
    }
}

void CZavuMiniFrameWnd::RollUp(bool up) {
    if (std::exchange(m_bRolledUp, up) == up) {
        return;
    }
    const CSize size = ScreenRectOf(this).Size();
    if (up) {
        m_nHeightBeforeRollUp = size.cy;
    }
    // Window height minus client height leaves borders and caption: 200 with a client area of 162
    // becomes 38. The former height was stored above, before the window shrinks, and the width
    // does not change.
    SetWindowPos(nullptr, 0, 0, size.cx, up ? size.cy - ClientRectOf(this).Height() : m_nHeightBeforeRollUp, kSizeOnly);
}
