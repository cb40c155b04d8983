// Mouse, keys, timers, scroll bars and tooltips in the popups of the ribbon.

#include <algorithm>
#include <cstdlib>

#include "platform/app/controls/ScrollSteps.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "platform/windows/accessibility/Accessible.h"
#include "platform/windows/input/ReadingDirection.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/ToolTipManager.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/edits/RibbonEditCtrl.h"
#include "uilib/ribbon/elements/ElementToolTip.h"
#include "uilib/ribbon/galleries/RibbonPaletteButton.h"
#include "uilib/ribbon/keys/ChosenElement.h"
#include "uilib/ribbon/keys/DisableMenuAnimation.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/RibbonFloaty.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"

#include "uilib/toolbars/commands/Accelerators.h"

namespace {

// Turns window messages into highlighting, presses, scrolling and sub-menus for the panel or
// category that a popup shows. Mouse moves, presses and the leaving of the mouse go through
// `FollowMouse`, which passes the point on; a change of highlight comes back in
// `OnChangeHighlighted`. That only notes which menu is to close and which to open, in
// `pDelayedClose` and `pDelayedOpen`, and two timers carry it out unless the mouse returns first.
// Keys first go to the key tips, then to the category or panel. Scrolling, context menus and
// tooltips work on the same elements, found by hit test or keyboard focus.
constexpr CPoint kNowhere = RibbonPointer::kNowhere;

CFrameWnd* MainFrameOf(const CWnd& window) {
    return window.GetTopLevelFrame();
}

// Tells a highlight moved by a key from one moved by the mouse, by the message now being handled.
// `OnChangeHighlighted` drops the delay before closing a menu in the first case.
bool IsKeyBeingHandled() {
    const MSG* const cause = CWnd::GetCurrentMessage();
    return cause && cause->message == WM_KEYDOWN;
}

/// Where a scroll message leads; the old position for one that scrolls nothing.
int NewScrollPosition(const SCROLLINFO& info, UINT code, int position, int line) {
    // A page of 0 counts as 1, so the last position can be worked out as `nMax - page + 1`: with
    // `nMax` 99 and a page of 20 it is 80. When everything fits, the inner `max` makes it 0 and
    // the result stays 0.
    const int page = std::max(static_cast<int>(info.nPage), 1);
    const int target = ScrollSteps<>{info.nPos, line, page, info.nMax, position}.After(code);
    return std::clamp(target, 0, std::max(info.nMax - page + 1, 0));
}

}  // namespace

// ---- the window ----

int CZavuRibbonPanelMenuBar::OnCreate(LPCREATESTRUCT create) {
    if (CZavuPopupMenuBar::OnCreate(create) == -1) {
        return -1;
    }
    ::GetCursorPos(&ptStartCursor);
    CreateToolTip();
    const CRect nowhere(0, 0, 0, 0);
    // Only a gallery or the backstage view scrolls. The bars start with an empty rectangle, and
    // the panel gets pointers to these members, not bars of its own.
    if (pPanel && (pPanel->pPaletteButton || IsBackstageView())) {
        scrollVert.Create(WS_CHILD | WS_VISIBLE | SBS_VERT, nowhere, this, 1);
        pPanel->pScrollBarVert = &scrollVert;
    }
    if (pPanel && IsBackstageView()) {
        scrollHorz.Create(WS_CHILD | WS_VISIBLE | SBS_HORZ, nowhere, this, 2);
        pPanel->pScrollBarHorz = &scrollHorz;
    }
    const CZavuRibbonBar* const bar = GetRibbonBar();
    // A level of 0 or more means that key tips are in use. They are only marked as pending here,
    // and `OnKey` shows them early if a character is typed first.
    bKeyTipsPending = bTopmostTips = bar && bar->nKeyTipsLevel >= 0;
    return 0;
}

void CZavuRibbonPanelMenuBar::OnDestroy() {
    // Ends the live preview of a gallery in it. That of a drop-down ends with its opener's state.
    if (!pPanel || !pPanel->pPaletteButton) {
        pointer.CallOff();
    }
    CZavuToolTipManager::DeleteToolTip(m_pRibbonToolTip);
    CloseOpenTimer();
    CZavuPopupMenuBar::OnDestroy();
}

void CZavuRibbonPanelMenuBar::OnSize(UINT kind, int width, int height) {
    CZavuPopupMenuBar::OnSize(kind, width, height);
    // Tool 1 covers the whole client area, so its rectangle has to grow and shrink with the
    // window. Which element a tip is for is decided later, in `OnNeedTipText`.
    if (m_pRibbonToolTip && m_pRibbonToolTip->m_hWnd) {
        const CRect client(0, 0, width, height);
        m_pRibbonToolTip->SetToolRect(this, 1, &client);
    }
}

// ---- the mouse ----

void CZavuRibbonPanelMenuBar::OnMouseMove(UINT keys, CPoint point) {
    // Highlighting comes before the tooltip hears of the move, because a new highlight pops the
    // tip through `OnChangeHighlighted`. `PreTranslateMessage` leaves these moves out for that
    // reason.
    CZavuPopupMenuBar::OnMouseMove(keys, point);
    FollowMouse(point);
    // Only now, since the tip of the former element has just been taken away.
    TellToolTip({m_hWnd, WM_MOUSEMOVE, keys, MAKELPARAM(point.x, point.y), 0, {}});
}

void CZavuRibbonPanelMenuBar::FollowMouse(CPoint point) {
    if (GlobalData().bEnableAccessibility) {
        // Setting a timer that already runs starts it again, so screen readers hear of an element
        // only after the mouse has stayed on it for 500 ms. Sweeping over ten elements reports
        // just the last.
        if (CZavuBaseRibbonElement* const element = HitTestElement(point); element != m_pDwelling.Get()) {
            constexpr UINT kDwellMilliseconds = 500;
            m_pDwelling = element;
            SetTimer(kDwellTimer, kDwellMilliseconds);
        }
    }
    // An open menu freezes the highlight, except in a panel in menu mode, where moving to another
    // row has to switch sub-menus. The test also returns when there is neither category nor panel,
    // on which the last line relies.
    if (pCategory ? pCategory->GetDroppedDown() != nullptr
                  : !pPanel || (!pPanel->bMenuMode && pPanel->GetDroppedDown())) {
        return;
    }
    // The start is kept in screen coordinates, so the point is converted first. With a threshold
    // of 10 and a start at (100, 100), a move to (105, 108) is ignored and one to (110, 100)
    // counts. After that the start is forgotten, and even the smallest move counts. Leaving, with
    // `kNowhere`, skips the test so that the highlight can go.
    if (ptStartCursor != kNowhere && point != kNowhere) {
        const int smallMove = GlobalData().Scale(10);
        CPoint screen = point;
        ClientToScreen(&screen);
        if (std::abs(screen.x - ptStartCursor.x) < smallMove && std::abs(screen.y - ptStartCursor.y) < smallMove) {
            return;
        }
        ptStartCursor = kNowhere;
    }
    const bool isInside = point != kNowhere;
    // Windows reports the leaving once per request, so a new one is made only when the mouse comes
    // in. `OnMouseLeave` clears the flag to allow the next.
    if (std::exchange(bMouseTracked, isInside) != isInside && isInside) {
        TrackMouseLeave(this);
    }
    if (pPanel && isInside) {
        StayOpen();
    }
    pCategory ? pCategory->OnMouseMove(point) : pPanel->Highlight(isInside, point);
}

void CZavuRibbonPanelMenuBar::OnMouseLeave() {
    CZavuPopupMenuBar::OnMouseLeave();
    CRect client;
    GetClientRect(&client);
    // The message can come while the cursor is still within the client rectangle, for instance
    // when another window covers that spot. The highlight then stays.
    if (!client.PtInRect(GetCursorInClient())) {
        FollowMouse(kNowhere);
    }
    bMouseTracked = FALSE;
}

void CZavuRibbonPanelMenuBar::OnLButtonDown(UINT keys, CPoint point) {
    CZavuPopupMenuBar::OnLButtonDown(keys, point);
    // A press counts however little the mouse has moved. Forgetting the start before `FollowMouse`
    // lets the element below be highlighted before it is pressed.
    ptStartCursor = kNowhere;
    FollowMouse(point);
    if (pCategory) {
        pCategory->OnLButtonDown(point);
    } else if (pPanel) {
        pPanel->MouseButtonDown(point);
    }
}

void CZavuRibbonPanelMenuBar::OnLButtonUp(UINT keys, CPoint point) {
    CZavuPopupMenuBar::OnLButtonUp(keys, point);
    if (pCategory) {
        pCategory->OnLButtonUp(point);
    } else if (pPanel) {
        pPanel->MouseButtonUp(point);
    }
}

CZavuRibbonPanel* CZavuRibbonPanelMenuBar::GetPanelAt(CPoint point) {
    // A category can hold several panels, so the point decides; a popup with a single panel
    // answers with it for every point.
    return pCategory ? pCategory->GetPanelFromPoint(point) : pPanel.get();
}

void CZavuRibbonPanelMenuBar::OnLButtonDblClk(UINT keys, CPoint point) {
    // Two quick clicks on a button are two clicks.
    OnLButtonDown(keys, point);
    if (CZavuBaseRibbonElement* const element = HitTestElement(point)) {
        element->OnLButtonDblClk(point);
    }
}

// ---- timers ----

void CZavuRibbonPanelMenuBar::OnTimer(UINT_PTR id) {
    // Where the mouse is now counts, not where it was when the timer was set. The opening, closing
    // and dwell timers are stopped at once because Windows timers repeat; `kRepeatTimer` is left
    // running for `pointer`.
    const CPoint cursor = GetCursorInClient();
    switch (id) {
        case kOpenTimer:
            KillTimer(id);
            OpenDelayedSubMenu(cursor);
            break;
        case kCloseTimer:
            KillTimer(id);
            // If the mouse is back on the row that owns the menu, the menu stays open and
            // `pDelayedClose` stays set, so that a later change of highlight can still settle it.
            if (pDelayedClose && !pDelayedClose->GetRect().PtInRect(cursor)) {
                CloseDelayedSubMenu();
                ReactivatePopup();
            }
            break;
        case kRepeatTimer:
            pointer.OnTimer();
            break;
        case kDwellTimer:
            KillTimer(id);
            // The record is filled before the event goes out, and a number of 0, for an element
            // that does not show, sends none.
            if (const int child = FillAccDataOf(HitTestElement(cursor))) {
                GlobalData().NotifyWinEvent(EVENT_OBJECT_FOCUS, m_hWnd, OBJID_CLIENT, child);
            }
            break;
        default:
            CZavuPopupMenuBar::OnTimer(id);
    }
}

// ---- sub-menus ----

void CZavuRibbonPanelMenuBar::OnChangeHighlighted(CZavuBaseRibbonElement* element) {
    PopToolTip();
    if (!pPanel || !pPanel->bMenuMode) {
        return;
    }
    auto* const open = dynamic_cast<CZavuRibbonButton*>(pPanel->GetDroppedDown());
    auto* const hot = dynamic_cast<CZavuRibbonButton*>(element);
    // Coming to nothing, or to an element that is not a button, leaves the open sub-menu alone.
    // The mouse may be on its way into it.
    if (open && !hot) {
        return;
    }
    // A button with a menu part of its own has a command part too, and there its menu should not
    // stay open. So the same button counts as a change when its command is highlighted.
    const bool isOnCommand = hot && !hot->rectMenu.IsRectEmpty() && hot->IsCommandAreaHighlighted();
    if (open == hot && !isOnCommand) {
        // Back on the button whose menu was about to close: the closing is called off and the menu
        // stays as it is.
        if (hot && pDelayedClose == hot) {
            hot->bHideDroppedDown = FALSE;
            pDelayedClose = nullptr;
            KillTimer(kCloseTimer);
        }
        return;
    }
    const bool isByKeyboard = IsKeyBeingHandled() || (pRibbonBar && pRibbonBar->nKeyTipsLevel >= 0);
    // With the mouse the menu closes after a delay, which gives time to cross other rows on the
    // way into it. With keys or key tips it closes at once.
    if (open && !isByKeyboard) {
        open->bHideDroppedDown = TRUE;
        pDelayedClose = open;
        open->Redraw();
        // One millisecond less than the opening timer, so the old menu is due to go before the new
        // one comes: a delay of 400 gives 399 and 400. The `max` keeps a delay of 0 from becoming
        // negative.
        SetTimer(kCloseTimer, static_cast<UINT>(std::max(menuShowDelay - 1, 0)));
    } else {
        KillTimer(kCloseTimer);
        if (open) {
            open->ClosePopupMenu();
            ReactivatePopup();
        }
    }
    if (!hot || !hot->HasMenu()) {
        return;
    }
    CloseOpenTimer();
    pDelayedOpen = hot;
    const bool isOnMenu = hot->rectMenu.IsRectEmpty() || hot->rectMenu.PtInRect(GetCursorInClient());
    // The menu to open is the very one that waits to close, so it is kept instead of being closed
    // and opened again.
    if (pDelayedClose == hot && isOnMenu) {
        RestoreDelayedSubMenu();
        pDelayedOpen = nullptr;
    } else {
        SetTimer(kOpenTimer, static_cast<UINT>(std::max(menuShowDelay, 0)));
    }
}

void CZavuRibbonPanelMenuBar::CloseOpenTimer() {
    if (pDelayedOpen) {
        // `KillTimer` does not take back a timer message already posted. With `pDelayedOpen` null,
        // such a late message opens nothing.
        KillTimer(kOpenTimer);
        pDelayedOpen = nullptr;
    }
}

void CZavuRibbonPanelMenuBar::OpenDelayedSubMenu(CPoint cursor) {
    PopToolTip();
    // The mouse still rests on the row whose menu is open, so nothing is switched. `pDelayedOpen`
    // is kept.
    if (pDelayedClose && pDelayedClose->GetRect().PtInRect(cursor)) {
        return;
    }
    CloseDelayedSubMenu();
    // Taken out before the menu is shown, so that calls arriving meanwhile find nothing waiting.
    // It opens only if the highlight has not moved on during the delay.
    CZavuBaseRibbonElement* const element = std::exchange(pDelayedOpen, {});
    if (element && element->IsHighlighted()) {
        element->OnShowPopupMenu();
    }
}

void CZavuRibbonPanelMenuBar::CloseDelayedSubMenu() {
    if (CZavuBaseRibbonElement* const element = pDelayedClose) {
        // The timer and `pDelayedClose` are cleared before the menu closes, so a call that comes
        // back here finds nothing left to do.
        KillTimer(kCloseTimer);
        pDelayedClose = nullptr;
        if (auto* const button = dynamic_cast<CZavuRibbonButton*>(element)) {
            button->bHideDroppedDown = FALSE;
        }
        element->ClosePopupMenu();
    }
}

/// On its way into a sub-menu the mouse may cross another item of the parent.
void CZavuRibbonPanelMenuBar::StayOpen() {
    const CZavuPopupMenu* const popup = GetPopup();
    CZavuPopupMenu* const parent = popup ? popup->GetParentPopupMenu() : nullptr;
    auto* const bar = parent ? dynamic_cast<CZavuRibbonPanelMenuBar*>(parent->GetMenuBar()) : nullptr;
    // Runs in the sub-menu and looks at its parent. Only if the parent is about to close this very
    // popup is the closing undone; the menu of another row is left to its timer.
    if (bar && bar->pDelayedClose && popup->pParentRibbonElement == bar->pDelayedClose.Get()) {
        bar->RestoreDelayedSubMenu();
    }
}

void CZavuRibbonPanelMenuBar::RestoreDelayedSubMenu() {
    CZavuBaseRibbonElement* const element = pDelayedClose;
    if (!element || !pPanel) {
        return;
    }
    CPoint menuPart = element->GetRect().TopLeft();
    if (auto* const button = dynamic_cast<CZavuRibbonButton*>(element)) {
        button->bHideDroppedDown = FALSE;
        // On its command the menu would close again.
        menuPart = button->rectMenu.IsRectEmpty() ? menuPart : button->rectMenu.TopLeft();
    }
    // First, since highlighting leads back to `OnChangeHighlighted`.
    pDelayedClose = nullptr;
    KillTimer(kCloseTimer);
    // Puts the highlight back on the row that owns the menu, although the mouse is elsewhere, so
    // that the parent shows which row the open sub-menu belongs to.
    pointer.Move(menuPart);
}

void CZavuRibbonPanelMenuBar::ReactivatePopup() {
    // A closed sub-menu may leave another popup, or none, as the active one. `OnNeedTipText` gives
    // no tips while a different popup is active.
    if (CZavuPopupMenu* const popup = GetPopup(); popup && popup != CZavuPopupMenu::pActiveMenu) {
        CZavuPopupMenu::ActivatePopupMenu(MainFrameOf(*this), popup);
    }
}

// ---- keys ----

BOOL CZavuRibbonPanelMenuBar::OnKey(UINT key) {
    if (key == VK_APPS || (key == VK_F10 && ::GetKeyState(VK_SHIFT) < 0)) {
        // `kNowhere` stands for the keyboard: `OnContextMenu` then takes the focused element
        // instead of one under the mouse.
        OnContextMenu(this, kNowhere);
        return TRUE;
    }
    CZavuRibbonBar* const bar = GetRibbonBar();
    // Who types fast does not wait for them. The other keys move through the popup.
    if (IsCharacterKey(key)) {
        // Pending key tips have to show before the character is matched against them. If the
        // ribbon bar does not take it, the character goes on as an ordinary key.
        ShowPendingKeyTips();
        if (bar && bar->OnKeyTipChar(key)) {
            return TRUE;
        }
    }
    // A named object, so that it lasts until the key has been handled; a temporary would end on
    // this line. The key is turned to the reading direction only now, since key tips need it as
    // typed.
    const CZavuDisableMenuAnimation still;
    key = InReadingDirection(*this, key);
    if (pCategory) {
        // While a menu of the category is open, Tab is reported as not handled.
        return !(key == VK_TAB && pCategory->GetDroppedDown()) && pCategory->OnKey(key);
    }
    return pPanel && pPanel->OnKey(key);
}

void CZavuRibbonPanelMenuBar::FocusElement(CZavuBaseRibbonElement& element) {
    if (pCategory) {
        pCategory->SetFocused(element);
    } else {
        pPanel->SetFocused(&element);
    }
}

BOOL CZavuRibbonPanelMenuBar::PreTranslateMessage(MSG* message) {
    // Moves over this window reach the tooltip from `OnMouseMove`, after the highlight has
    // changed. Everything else, including messages for child windows such as edits, is relayed
    // here.
    if (message->message != WM_MOUSEMOVE || message->hwnd != m_hWnd) {
        TellToolTip(*message);
    }
    if (message->message == WM_KEYDOWN && message->wParam == VK_TAB) {
        // From an edit it leads on from there, also when the user came by the mouse.
        auto* const edit = dynamic_cast<CZavuRibbonEditCtrl*>(FromHandlePermanent(message->hwnd));
        if (edit && edit->pEdit && !edit->pEdit->IsFocused()) {
            FocusElement(*edit->pEdit);
        }
        if (OnKey(VK_TAB)) {
            return TRUE;
        }
    }
    if (message->message == WM_LBUTTONDOWN) {
        // The press has closed the menu that it was shown with.
        if (auto* const floaty = dynamic_cast<CZavuRibbonFloaty*>(GetPopup())) {
            floaty->SetNormalMode();
        }
        // A click beside the edit that has the keyboard ends the typing.
        if (auto* const edit = dynamic_cast<CZavuRibbonEditCtrl*>(GetFocus()); edit && edit->pEdit) {
            LeaveKeys(*edit->pEdit);
            edit->pEdit->OnClickOutside(GetCursorInClient());
        }
    }
    return CZavuPopupMenuBar::PreTranslateMessage(message);
}

// ---- scroll bars ----

void CZavuRibbonPanelMenuBar::OnVScroll(UINT code, UINT position, CScrollBar* bar) {
    if (bar == &scrollVert && scrollVert.m_hWnd) {
        ScrollVertically(code, position);
    } else {
        CZavuPopupMenuBar::OnVScroll(code, position, bar);
    }
}

void CZavuRibbonPanelMenuBar::ScrollVertically(UINT code, UINT position) {
    CZavuRibbonPaletteButton* const gallery = pPanel ? pPanel->pPaletteButton.Get() : nullptr;
    // Elements may call this for any popup, so it does nothing without a scroll bar or when there
    // is neither a gallery nor the backstage view.
    if (!scrollVert.m_hWnd || (!gallery && !IsBackstageView())) {
        return;
    }
    if (!gallery) {
        ScrollBackstage(scrollVert, pPanel->nScrollOffsetVert, code, position);
        return;
    }
    SCROLLINFO info{};
    info.cbSize = sizeof info;
    info.fMask = SIF_ALL;
    scrollVert.GetScrollInfo(&info);
    // A range that ends at position 2 or lower counts as nothing to scroll: `nMax` 20 with a page
    // of 19 gives 1 and returns, while a page of 18 gives 2 and scrolls.
    if (info.nMax - static_cast<int>(info.nPage) < 2) {
        return;
    }
    const int target = NewScrollPosition(info, code, static_cast<int>(position), gallery->GetRowHeight());
    if (target != info.nPos) {
        pPanel->ScrollPalette(target);
        scrollVert.SetScrollPos(target);
        RedrawWindow();
    }
}

void CZavuRibbonPanelMenuBar::OnHScroll(UINT code, UINT position, CScrollBar* bar) {
    if (bar != &scrollHorz || !scrollHorz.m_hWnd) {
        CZavuPopupMenuBar::OnHScroll(code, position, bar);
        return;
    }
    // No check for the panel is needed: `OnCreate` makes this bar only when there is one. The
    // ribbon bar is then told the offset, moved or not.
    ScrollBackstage(scrollHorz, pPanel->nScrollOffsetHorz, code, position);
    if (pRibbonBar) {
        pRibbonBar->SetBackstageHorzScroll(pPanel->nScrollOffsetHorz);
    }
}

void CZavuRibbonPanelMenuBar::ScrollBackstage(CZavuScrollBar& bar, int& offset, UINT code, UINT position) {
    SCROLLINFO info{};
    info.cbSize = sizeof info;
    info.fMask = SIF_ALL;
    bar.GetScrollInfo(&info);
    const int target = NewScrollPosition(info, code, static_cast<int>(position), GlobalData().nTextHeightHorz);
    if (info.nMax - static_cast<int>(info.nPage) < 2 || target == info.nPos) {
        return;
    }
    // `offset` refers to the panel's own field. It is stored before the layout, so that the
    // elements are placed for the new position before the redraw.
    offset = target;
    AdjustLocations();
    bar.SetScrollPos(target);
    RedrawWindow();
}

// ---- the context menu ----

void CZavuRibbonPanelMenuBar::OnContextMenu(CWnd*, CPoint screen) {
    CZavuRibbonBar* const bar = GetRibbonBar();
    const CZavuRibbonPaletteButton* const gallery = pPanel ? pPanel->pPaletteButton.Get() : nullptr;
    if (!bar || IsBackstageView() || (gallery && gallery->IsMenuModeRestricted())) {
        return;
    }
    const CZavuBaseRibbonElement* const opener = pPanel ? pPanel->GetPopupOwner() : nullptr;
    if (opener && opener->bToolbarRow) {
        return;
    }
    // A press still under way is called off first, even when one of the next tests then prevents
    // the menu.
    if (pointer.GetPressed()) {
        pointer.CallOff();
    }
    if (::GetKeyState(VK_LBUTTON) < 0 || (bFloaty && !bOneRow)) {
        return;
    }
    CloseOpenTimer();
    // Closing the open menu may take this popup with it. After that call no member may be touched
    // until `alive` has been checked.
    const CZavuWeakPtr alive(this);
    if (CZavuBaseRibbonElement* const open = pCategory ? pCategory->GetDroppedDown()
                                             : pPanel  ? pPanel->GetDroppedDown()
                                                       : nullptr) {
        open->ClosePopupMenu();
    }
    if (!alive) {
        return;
    }
    CZavuBaseRibbonElement* element = nullptr;
    // From the keyboard the menu comes at the top left corner of the focused element, or of the
    // client area when nothing has the focus.
    if (screen == kNowhere) {
        element = pCategory ? pCategory->GetFocused() : pPanel ? pPanel->GetFocused() : nullptr;
        screen = element ? element->GetRect().TopLeft() : CPoint(0, 0);
        ClientToScreen(&screen);
    } else {
        CPoint point = screen;
        ScreenToClient(&point);
        element = HitTestElement(point);
    }
    bar->ShowElementContextMenu(this, screen.x, screen.y, element);
}

// ---- tooltips ----

void CZavuRibbonPanelMenuBar::CreateToolTip() {
    // Ordinary popups get tooltips whatever the setting. A mini toolbar needs the setting, unless
    // it is the single row of the quick access toolbar.
    if (GlobalData().bRibbonToolTips || !bFloaty || bOneRow) {
        CreateElementToolTip(m_pRibbonToolTip, this, kToolTipType);
    }
}

void CZavuRibbonPanelMenuBar::TellToolTip(MSG message) {
    if (m_pRibbonToolTip && m_pRibbonToolTip->m_hWnd) {
        m_pRibbonToolTip->RelayEvent(&message);
    }
}

void CZavuRibbonPanelMenuBar::PopToolTip() {
    if (m_pRibbonToolTip && m_pRibbonToolTip->m_hWnd) {
        m_pRibbonToolTip->Pop();
    }
}

LRESULT CZavuRibbonPanelMenuBar::OnUpdateToolTips(WPARAM types, LPARAM lParam) {
    if (types & kToolTipType) {
        CreateToolTip();
    }
    return CZavuPopupMenuBar::OnUpdateToolTips(types, lParam);
}

BOOL CZavuRibbonPanelMenuBar::OnNeedTipText(UINT id, NMHDR* header, LRESULT* result) {
    if (!m_pRibbonToolTip || header->hwndFrom != m_pRibbonToolTip->m_hWnd) {
        return CZavuPopupMenuBar::OnNeedTipText(id, header, result);
    }
    const CZavuPopupMenu* const active = CZavuPopupMenu::GetActiveMenu();
    CZavuRibbonBar* const bar = GetRibbonBar();
    // TRUE without a text ends the request with no tip. That holds while another popup, such as an
    // open sub-menu, is active, and when the ribbon bar has tips turned off.
    if ((active && GetPopup() && active != GetPopup()) || (bar && !bar->bShowToolTips)) {
        return TRUE;
    }
    CZavuBaseRibbonElement* const element = HitTestElement(GetCursorInClient());
    if (bar) {
        // Done before the tests below, so the ribbon bar also hears of elements without a tip, and
        // of null when the mouse is on none.
        bar->SetHelpCommand(element);
    }
    if (!element || (element->HasMenu() && element->IsDroppedDown())) {
        return TRUE;
    }
    CString text;
    // The ribbon bar is asked first and can replace the text; the element's own serves when it
    // declines.
    if (!bar || !bar->GetElementToolTipText(element, text)) {
        text = element->GetToolTipText();
    }
    if (text.IsEmpty()) {
        return TRUE;
    }
    if (bar) {
        CPoint place = kNowhere;
        // In a panel the tip goes below the whole popup, in line with the element's left edge, so
        // it does not cover its neighbours: a left of 40 and a client bottom of 90 give (40, 90),
        // converted to the screen. Menus and the main panel pass `kNowhere`.
        if (!bShowAsMenu && !IsMainPanel()) {
            CRect client;
            GetClientRect(&client);
            place = CPoint(element->GetRect().left, client.bottom);
            ClientToScreen(&place);
        }
        bar->SetupToolTip(m_pRibbonToolTip, element, place);
    }
    if (bTopmostTips) {
        m_pRibbonToolTip->SetWindowPos(&wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    }
    auto* const answer = reinterpret_cast<TOOLTIPTEXT*>(header);
    m_strToolTip = text;
    answer->lpszText = const_cast<LPTSTR>(m_strToolTip.GetString());
    return TRUE;
}

CSize CZavuRibbonPanelMenuBar::GetTipImageSize() {
    // The same hit test as for the text, so image and text belong to the same element. A size of 0
    // by 0 means no image.
    const CZavuBaseRibbonElement* const element = HitTestElement(GetCursorInClient());
    return element ? element->GetTipImageSize() : CSize(0, 0);
}

BOOL CZavuRibbonPanelMenuBar::DrawTipImage(CDC* dc, const CRect& place) {
    CZavuBaseRibbonElement* const element = HitTestElement(GetCursorInClient());
    return element && element->DrawTipImage(dc, place);
}
