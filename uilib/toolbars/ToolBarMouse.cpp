// The mouse on a toolbar: highlighting, pressing and releasing buttons.

#include "platform/windows/input/MousePress.h"
#include "platform/windows/queue/Hook.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/tabs/TabWnd.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/buttons/ToolbarMenuButtonsButton.h"
#include "uilib/toolbars/buttons/ToolbarSystemMenuButton.h"
#include "uilib/toolbars/commands/UserToolsManager.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

const CPoint kNowhere(-1, -1);

/// What a check box becomes by a click.
UINT Toggled(UINT style) {
    return style & TBBS_CHECKBOX ? (style & ~TBBS_INDETERMINATE) ^ TBBS_CHECKED : style;
}

/// The pane around a toolbar is active while the toolbar is used. Null: the user already works in it, and goes on.
CZavuControlBar* FindBarToFocus(const CZavuToolBar& bar) {
    auto* const pane = dynamic_cast<CZavuControlBar*>(bar.GetParent());
    const bool isAtWork = pane && docking::HasFocusInside(pane) && !docking::HasFocusInside(&bar);
    return CZavuToolBar::bCustomizeMode || isAtWork ? nullptr : pane;
}

}  // namespace

int CZavuToolBar::HitTest(CPoint point) const {
    for (int index = 0; const CZavuToolbarButton* const button = GetButton(index); ++index) {
        if (button->rect.PtInRect(point) && !button->bOverflowHidden) {
            return button->IsSeparator() ? -1 : index;
        }
    }
    return -1;
}

CPoint CZavuToolBar::GetCursorInClient() const {
    return CursorIn(*this);
}

BOOL CZavuToolBar::OnSetCursor(CWnd* window, UINT hitCode, UINT message) {
    const CPoint cursor = GetCursorInClient();
    if (bStretching ||
        (IsBeingCustomized() && HitTest(cursor) == iSelected && IsOnStretchGrip(GetButton(iSelected), cursor))) {
        ::SetCursor(GlobalData().hcurHorzSplit);
        return TRUE;
    }
    CRect gripper;
    ncImpl.GetGripperRect(gripper, TRUE);
    if (gripper.PtInRect(cursor) && !CZavuPopupMenu::GetActiveMenu()) {
        ::SetCursor(GlobalData().hcurSizeAll);
        return TRUE;
    }
    return CZavuBaseToolBar::OnSetCursor(window, hitCode, message);
}

// ---- highlighting ----

void CZavuToolBar::TrackMouse() {
    if (!std::exchange(bTracked, TRUE)) {
        TrackMouseLeave(this);
    }
}

int CZavuToolBar::FindHighlight(CPoint point) const {
    const int index = HitTest(point);
    return index >= 0 && GetButton(index)->IsDisabled() && !AllowSelectDisabled() ? -1 : index;
}

void CZavuToolBar::OnMouseMove(UINT keys, CPoint point) {
    if (IsInDragMode()) {
        CZavuBaseToolBar::OnMouseMove(keys, point);
        return;
    }
    if (IsBeingCustomized()) {
        Stretch(point);
        return;
    }
    if (std::exchange(ptLastMouse, point) == point) {
        return;
    }
    const int hit = HitTest(point);
    const CZavuToolbarMenuButton* const open = GetDroppedDownMenu();
    if ((bRememberFocus && hit < 0 && ::GetFocus() == m_hWnd) || (open && open->IsExclusive())) {
        return;
    }
    const int former = std::exchange(iHighlighted, FindHighlight(point));
    StartDwellTimer(hit);
    TrackMouse();
    if (iHighlighted != former) {
        OnHighlightChanged(former);
    }
    CZavuBaseToolBar::OnMouseMove(keys, point);
}

void CZavuToolBar::StartDwellTimer(int index) {
    constexpr UINT kDwell = 500;
    constexpr UINT kDwellOnSubMenu = 1300;
    if (bMenuMode && GlobalData().bEnableAccessibility && index >= 0 && std::exchange(iLastTimerHit, index) != index) {
        const auto* const item = dynamic_cast<CZavuToolbarMenuButton*>(GetHighlightedButton());
        SetTimer(kDwellTimer, item && item->bShowArrow ? kDwellOnSubMenu : kDwell);
    }
}

void CZavuToolBar::OnHighlightChanged(int former) {
    const bool isFree = bMenuMode || iPressed < 0;
    if (iHighlighted >= 0 && (isFree || iHighlighted == iPressed)) {
        ShowCommandMessageString(GetButtonID(iHighlighted));
    } else if (isFree && !HasMouseHook()) {
        ShowIdlePrompt();
    }
    if (iPressed >= 0) {
        const UINT released = GetButtonStyle(iPressed) & ~TBBS_PRESSED;
        SetButtonStyle(iPressed, iHighlighted == iPressed ? released | TBBS_PRESSED : released);
    }
    // One after the other: together they would have all between them painted too.
    for (const int index : {former, iHighlighted}) {
        if (isFree || index == iPressed) {
            RedrawButton(index);
        }
    }
    if (iHot != iHighlighted || bMenuMode) {
        ChangeHotButton(iHighlighted);
    }
}

void CZavuToolBar::OnMouseLeave() {
    bTracked = FALSE;
    // While the bar is being customized, its highlight does not follow the mouse.
    if (HasMouseHook() || IsBeingCustomized() || (bMenuMode && !bCustomizeMode && GetDroppedDownMenu())) {
        return;
    }
    ptLastMouse = kNowhere;
    if (iHighlighted < 0) {
        ShowIdlePrompt();
        return;
    }
    const CWnd* const focus = GetFocus();
    const auto* const tabs = dynamic_cast<CZavuTabWnd*>(GetParent());
    if (focus == this || (tabs && (focus == tabs || focus == tabs->GetParent())) || KeepHighlightOnLeave()) {
        return;
    }
    const int former = std::exchange(iHighlighted, -1);
    ChangeHotButton(-1);
    RedrawButton(former);
    if (!GetButton(former) || !GetButton(former)->IsDroppedDown()) {
        ShowIdlePrompt();
    }
}

// ---- the hook ----

void CZavuToolBar::SetMouseHook(BOOL install) {
    if (install && !hMouseHook) {
        hMouseHook = ::SetWindowsHookEx(WH_MOUSE, MouseHook, nullptr, 0);
    } else if (!install && hMouseHook) {
        ::UnhookWindowsHookEx(std::exchange(hMouseHook, nullptr));
        pLastHookedBar = nullptr;
        ForEachToolbar([](CZavuToolBar& bar) { bar.OnCancelMode(); });
    }
}

LRESULT CZavuToolBar::MouseHook(int code, WPARAM wParam, LPARAM lParam) {
    if (code == HC_ACTION && wParam == WM_MOUSEMOVE) {
        FollowMouse(reinterpret_cast<const MOUSEHOOKSTRUCT*>(lParam)->pt);
    }
    return ::CallNextHookEx(hMouseHook, code, wParam, lParam);
}

void CZavuToolBar::FollowMouse(CPoint screen) {
    const CZavuWeakPtr<CZavuToolBar> bar(dynamic_cast<CZavuToolBar*>(FromHandlePermanent(::WindowFromPoint(screen))));
    if (bar) {
        bar->ScreenToClient(&screen);
        bar->OnMouseMove(0, screen);
    }
    CZavuToolBar* const left = std::exchange(pLastHookedBar, bar.Get());
    if (!left || left == pLastHookedBar) {
        return;
    }
    left->bTracked = FALSE;
    left->ptLastMouse = kNowhere;
    const int former = std::exchange(left->iHighlighted, -1);
    const auto* const popup = bar ? dynamic_cast<CZavuPopupMenu*>(bar->GetParent()) : nullptr;
    if (former >= 0 && (!popup || popup->GetParentToolBar() != left)) {
        left->ChangeHotButton(-1);
        left->RedrawButton(former);
    }
}

// ---- pressing ----

void CZavuToolBar::FocusParentBar() {
    if (CWnd* const parent = FindBarToFocus(*this)) {
        parent->SetFocus();
    }
}

void CZavuToolBar::OnLButtonDown(UINT keys, CPoint point) {
    const int index = HitTest(point);
    if (bCustomizeMode) {
        TakeSelection();
    }
    if (CWnd* const parent = FindBarToFocus(*this); parent && !windows::FocusByPress(*this, *parent)) {
        return;
    }
    if (index < 0) {
        iPressed = -1;
        if (IsBeingCustomized()) {
            Select(-1);
            ChangeHotButton(-1);
        }
        if (CanFloat()) {
            ::SetCursor(GlobalData().hcurSizeAll);
        }
        CZavuBaseToolBar::OnLButtonDown(keys, point);
        return;
    }
    const bool canDrag = !bLocked && !bNoDrop;
    bAltCustomizing =
        canDrag && bAltCustomization && AllowAltCustomization() && !bCustomizeMode && ::GetKeyState(VK_MENU) < 0;
    if (bAltCustomizing) {
        iHighlighted = -1;
        pSelectedToolbar = this;
    }
    if (canDrag && (bCustomizeMode || bAltCustomizing)) {
        PressToCustomize(index, keys, point);
    } else {
        PressButton(index);
    }
}

void CZavuToolBar::PressButton(int index) {
    const CZavuWeakPtr alive(this);
    const CZavuWeakPtr<CZavuToolbarButton> button(GetButton(index));
    UpdateButtonCmdUI(index);
    if (!alive || !button || (button->IsDisabled() && !button->CanBePressedWhileDisabled())) {
        return;
    }
    iPressed = index;
    button->nStyle |= TBBS_PRESSED;
    RedrawButton(index);
    ShowCommandMessageString(button->nCommandId);

    const BOOL wasOpen = button->IsDroppedDown();
    const BOOL isHandled = button->OnClick(this, FALSE);
    if (!isHandled) {
        mousePress.Begin(*this);
        return;
    }
    if (button) {
        button->nStyle &= ~TBBS_PRESSED;
    }
    iPressed = iHighlighted = -1;
    ChangeHotButton(-1);
    RedrawButton(index);
    const int child = button && button->IsDroppedDown() != wasOpen ? GetAccessibleChildId(index) : 0;
    if (child > 0) {
        GlobalData().NotifyWinEvent(EVENT_OBJECT_STATECHANGE, m_hWnd, OBJID_CLIENT, child);
        GlobalData().NotifyWinEvent(EVENT_OBJECT_FOCUS, m_hWnd, OBJID_CLIENT, child);
    }
}

void CZavuToolBar::OnLButtonUp(UINT keys, CPoint point) {
    if (IsBeingCustomized() && iPressed < 0) {
        if (bStretching) {
            CZavuToolbarButton* const stretched = pDragButton;
            EndStretch();
            const int width = stretched ? point.x - stretched->rect.left : 0;
            if (width >= GetNarrowestStretch() && !IsOnStretchGrip(stretched, point)) {
                stretched->OnSize(width);
            }
            FitToButtons();
        }
        CZavuBaseToolBar::OnLButtonUp(keys, point);
    } else if (iPressed >= 0 && !IsInDragMode()) {
        ReleaseButton(point);
    } else if (IsInDragMode()) {
        CZavuBaseToolBar::OnLButtonUp(keys, point);
    } else {
        mousePress.End();  // The pressed button may have been removed meanwhile.
        if (HitTest(point) < 0) {
            CZavuBaseToolBar::OnLButtonUp(keys, point);
        }
    }
}

void CZavuToolBar::ReleaseButton(CPoint point) {
    const CZavuWeakPtr alive(this);
    const CZavuWeakPtr<CZavuToolbarButton> button(GetButton(iPressed));
    const int index = std::exchange(iPressed, -1);
    const bool isOnButton = HitTest(point) == index;
    mousePress.End();
    if (isOnButton) {
        UpdateButtonCmdUI(index);
    }
    if (!alive || !button) {
        return;
    }
    const UINT command = isOnButton && !button->IsDisabled() ? button->nCommandId : 0;
    const UINT released = button->nStyle & ~TBBS_PRESSED;
    SetButtonStyle(index, command != 0 ? Toggled(released) : released);
    if (!HasMouseHook()) {
        ShowIdlePrompt();
    }
    iHighlighted = iHot = -1;
    RestoreFocus();

    const bool isSent = isOnButton && !OnClick(button) && IsRealCommand(command);
    if (alive && button && isSent) {
        RedrawButton(index);
        AddCommandUsage(command);
        if (!button->OnClickUp() && !InvokeUserTool(command) && alive) {
            GetOwner()->SendMessage(WM_COMMAND, command);
        }
    } else if (alive && button) {
        button->OnClickCancelled();
    }
    if (!alive) {
        return;  // Who gets the command may end the bar at once.
    }
    UpdateButtonCmdUI(ButtonToIndex(button));
    if (alive) {
        RedrawButton(ButtonToIndex(button));
        // A command may have taken its time; the mouse is where it is now.
        ptLastMouse = kNowhere;
        CZavuToolBar::OnMouseMove(0, point);
    }
}

void CZavuToolBar::OnLButtonDblClk(UINT keys, CPoint point) {
    CZavuToolbarButton* const button = GetButton(HitTest(point));
    if (button) {
        const CZavuWeakPtr alive(this);
        const bool isPress = !dynamic_cast<CZavuToolbarSystemMenuButton*>(button);
        button->OnDblClk(this);
        if (alive && isPress) {
            OnLButtonDown(keys, point);
        }
    } else if (IsDocked()) {
        CZavuBaseToolBar::OnLButtonDblClk(keys, point);
    } else if (CZavuMiniFrameWnd* const frame = GetParentMiniFrame()) {
        frame->DockToRecentSite();
    }
}

void CZavuToolBar::OnRButtonDown(UINT keys, CPoint point) {
    CZavuBaseToolBar::OnRButtonDown(keys, point);
    FocusParentBar();
}

void CZavuToolBar::OnCancelMode() {
    CZavuBaseToolBar::OnCancelMode();
    if (bStretching) {
        EndStretch();
    }
    if (CZavuToolbarButton* const pressed = GetButton(iPressed)) {
        pressed->nStyle &= ~TBBS_PRESSED;
        pressed->OnClickCancelled();
        mousePress.End();
    }
    if (iPressed >= 0 || iHighlighted >= 0) {
        iPressed = iHighlighted = -1;
        ChangeHotButton(-1);
    }
    for (int index = 0; CZavuToolbarButton* const button = GetButton(index); ++index) {
        button->OnCancelMode();
    }
    RedrawAll();
}

LRESULT CZavuToolBar::OnHelpHitTest(WPARAM wParam, LPARAM point) {
    OnCancelMode();
    CZavuToolbarButton* const button = GetButton(HitTest(CPoint(point)));
    if (!button) {
        ::MessageBeep(static_cast<UINT>(-1));
        return -1;
    }
    if (button->OnContextHelp(this)) {
        return -1;
    }
    const auto* const captionButton = dynamic_cast<CZavuToolbarMenuButtonsButton*>(button);
    const UINT command = captionButton ? captionButton->nSysCommand : button->nCommandId;
    const LRESULT topic = IsSystemCommand(command) ? HID_BASE_COMMAND + PromptOf(command)
                                                   : CZavuBaseToolBar::OnHelpHitTest(wParam, point);
    if (topic > 0) {
        SetMouseHook(FALSE);
    }
    return topic;
}
