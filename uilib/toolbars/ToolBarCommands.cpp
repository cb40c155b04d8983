// A toolbar's open menus, its keyboard, and the way of commands and their state between it and the program.

#include "platform/app/controls/ComboBox.h"
#include "platform/app/controls/ToolTipCtrl.h"
#include "platform/windows/input/KeptFocus.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/tabs/BaseTabWnd.h"
#include "uilib/toolbars/OldToolCmdUI.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/buttons/CustomizeMenuButton.h"
#include "uilib/toolbars/commands/Accelerators.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/commands/UserToolsManager.h"
#include "uilib/toolbars/controls/ControlButton.h"
#include "uilib/toolbars/controls/DropDownToolbarButton.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/MenuSound.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

// Tells whether a button's state can be asked of the program through update handlers. Separators,
// command 0, system commands and numbers from kFirstWindowListCommand upwards are passed over, so
// both UpdateButtons and UpdateButtonCmdUI leave their state as it is.
bool HasUpdateHandlers(const CZavuToolbarButton& button) {
    const UINT command = button.nCommandId;
    // The items that add and remove buttons only bear the numbers of commands.
    return !button.IsSeparator() && command != 0 && !IsSystemCommand(command) && command < kFirstWindowListCommand &&
           !dynamic_cast<const CZavuCustomizeMenuButton*>(&button);
}

/// The window is a combo box whose list is open, or its edit.
bool IsListOpen(HWND window) {
    // The parent is asked too because the keyboard sits in the edit, which is a child of the combo
    // box. A null handle, as for a window without a parent, counts as closed.
    const auto isOpen = [](HWND combo) { return combo && ::SendMessage(combo, CB_GETDROPPEDSTATE, 0, 0); };
    return isOpen(window) || isOpen(::GetParent(window));
}

bool IsForToolTip(UINT message) {
    // Key messages stand beside the mouse messages so that the tip hears of typing as well.
    // PreTranslateMessage relays nothing that is missing here.
    constexpr UINT kMessages[] = {WM_KEYDOWN,     WM_SYSKEYDOWN,    WM_MOUSEMOVE,   WM_LBUTTONDOWN,   WM_LBUTTONUP,
                                  WM_RBUTTONDOWN, WM_RBUTTONUP,     WM_MBUTTONDOWN, WM_MBUTTONUP,     WM_NCLBUTTONDOWN,
                                  WM_NCLBUTTONUP, WM_NCRBUTTONDOWN, WM_NCRBUTTONUP, WM_NCMBUTTONDOWN, WM_NCMBUTTONUP};
    return std::ranges::find(kMessages, message) != std::end(kMessages);
}

void ChooseFirstItem(const CZavuToolbarMenuButton* opener) {
    // The popup gets a Home key as if the user had pressed it, so its own keyboard code picks the
    // item. Without an open popup nothing happens.
    if (opener && opener->pOpenPopup) {
        opener->pOpenPopup->SendMessage(WM_KEYDOWN, VK_HOME);
    }
}

}  // namespace

// ---- open menus ----

CZavuToolbarMenuButton* CZavuToolBar::GetDroppedDownMenu(int* index) const {
    // The walk ends at the first index for which GetButton gives null. A dropped-down button that
    // is not a menu button is passed over, and with no open menu the result is null and the index
    // -1.
    for (int at = 0; CZavuToolbarButton* const button = GetButton(at); ++at) {
        if (auto* const open = button->IsDroppedDown() ? dynamic_cast<CZavuToolbarMenuButton*>(button) : nullptr) {
            if (index) {
                *index = at;
            }
            return open;
        }
    }
    if (index) {
        *index = -1;
    }
    return nullptr;
}

void CZavuToolBar::SetDroppedDownButton(const CZavuToolbarButton* button) {
    // ChangeHotButton treats the index that is already hot as a request to clear it, so an
    // unchanged button must not get that far.
    if (const int index = ButtonToIndex(button); index != iHot) {
        ChangeHotButton(index);
    }
}

void CZavuToolBar::ChangeHotButton(int index) {
    // Naming the hot button again clears it, and so does an index without a button. With iHot at
    // 2, a call with 2 gives -1, and a call with 3 gives 3 if that button exists.
    iHot = (index == iHot || !GetButton(index)) ? -1 : index;
    CZavuToolbarMenuButton* const open = GetDroppedDownMenu();
    // With no menu open and no customizing there is nothing to switch. The hot index is merely
    // kept, and announced if the bar itself has the keyboard.
    if (!open && !bCustomizeMode) {
        if (::GetFocus() == m_hWnd) {
            NotifyFocusOn(iHot);
        }
        return;
    }
    // An exclusive menu stays open while the pointer or keyboard reaches other buttons. iHot has
    // changed by now, but neither the menu nor the highlight follows.
    if (open && open->IsExclusive()) {
        return;
    }
    if (iHot < 0) {
        // Losing the hot button closes the open menu only in customize mode, and not while
        // bAltCustomizing is set. Otherwise the menu stays open.
        if (open && bCustomizeMode && !bAltCustomizing) {
            open->OnCancelMode();
        }
        return;
    }
    SwitchMenu(open);
    HighlightHotButton();
}

/// The hot button's menu takes the place of the open one.
void CZavuToolBar::SwitchMenu(CZavuToolbarMenuButton* open) {
    // The next button is held weakly because closing the open menu runs other code, after which
    // the button may be gone.
    const CZavuWeakPtr<CZavuToolbarMenuButton> next(dynamic_cast<CZavuToolbarMenuButton*>(GetButton(iHot)));
    if (next == open) {
        return;
    }
    // Closing the old menu can change iHot, so the index is kept here and put back before the next
    // button is clicked.
    const int hot = iHot;
    if (open) {
        // Outside customize mode the highlight is taken away while the old menu closes, and the
        // scoped value restores it afterwards.
        const CZavuScopedValue unlit(iHighlighted, bCustomizeMode ? iHighlighted : -1);
        open->OnCancelMode();
    }
    // In customize mode only regular menu buttons open by being reached. Others still cause the
    // former menu to close.
    if (next && !(bCustomizeMode && !next->IsRegularMenuButton())) {
        // Moving from one open menu to the next goes without animation. When none was open, the
        // current type is set to itself, so the first menu opens with the user's animation.
        const CZavuScopedValue still(CZavuPopupMenu::animationType,
                                     open ? CZavuPopupMenu::animNone : CZavuPopupMenu::animationType);
        iHot = hot;
        next->OnClick(this, TRUE);
    }
}

void CZavuToolBar::HighlightHotButton() {
    // While customizing, the selection follows the hot button unless a drag marker is shown. A
    // separator cannot be selected this way and clears the selection instead.
    if (bCustomizeMode && iDragMarker < 0) {
        InvalidateButton(iHighlighted);
        Select(GetButtonStyle(iHot) & TBBS_SEPARATOR ? -1 : iHot);
    }
    if (iHot >= 0 && iHot != iHighlighted) {
        // The focus is announced only when nothing was lit before.
        if (iHighlighted < 0) {
            NotifyFocusOn(iHot);
        }
        // iHighlighted takes its new value before either button is painted, so the former one is
        // drawn unlit and the new one lit.
        InvalidateButton(std::exchange(iHighlighted, iHot));
        RedrawButton(iHighlighted);
    }
}

/// Only the menu bar is walked with the keyboard.
void CZavuToolBar::NotifyFocusOn(int index) {
    if (dynamic_cast<CZavuMenuBar*>(this)) {
        NotifyAccessibilityFocus(index);
    }
}

BOOL CZavuToolBar::StepMenu(int step) {
    // Left and right steps go round the bar from the button whose menu is open. FALSE means that
    // no menu could be left, while TRUE is returned even if no other button could take over.
    int start = -1;
    const CZavuToolbarMenuButton* const open = GetDroppedDownMenu(&start);
    if (!open || open->IsExclusive()) {
        return FALSE;
    }
    const int count = GetCount();
    // Adding count before the remainder keeps the index from going negative. With 5 buttons, start
    // 0 and step -1, the first try is (0 - 1 + 5) % 5 = 4. Coming back to start ends the search.
    for (int index = (start + step + count) % count; index != start; index = (index + step + count) % count) {
        const auto* const next = dynamic_cast<CZavuToolbarMenuButton*>(GetButton(index));
        // Buttons that are disabled, have no area or are hidden by overflow are skipped, since a
        // menu cannot sensibly hang from them.
        if (next && !next->IsDisabled() && !next->rect.IsRectEmpty() && !next->bOverflowHidden) {
            const CZavuScopedValue still(CZavuPopupMenu::animationType, CZavuPopupMenu::animNone);
            // The open menu's button becomes the hot one first. As index differs from start,
            // ChangeHotButton then cannot mistake the step for a second choice of the same button
            // and clear it.
            iHot = start;
            ChangeHotButton(index);
            ChooseFirstItem(next);
            break;
        }
    }
    return TRUE;
}

// A drop-down toolbar button opens its own toolbar and skips the rest. For a menu button the click
// must succeed before the button becomes hot and the first item is chosen. FALSE lets
// TranslateChar run the button as a plain command.
BOOL CZavuToolBar::DropDownMenu(CZavuToolbarButton* button) {
    if (auto* const toolbar = dynamic_cast<CZavuDropDownToolbarButton*>(button)) {
        return toolbar->DropDownToolbar();
    }
    auto* const opener = dynamic_cast<CZavuToolbarMenuButton*>(button);
    if (!opener || opener->IsDisabled() || !opener->OnClick(this, TRUE)) {
        return FALSE;
    }
    SetDroppedDownButton(opener);
    ChooseFirstItem(opener);
    return TRUE;
}

// ---- the keyboard ----

void CZavuToolBar::RebuildAccelerationKeys() {
    // The map holds bare pointers to buttons, so it has to be rebuilt when the buttons or their
    // texts change. Only a button that shows its text has a mnemonic, as the user could not see it
    // otherwise.
    mnemonics.clear();
    for (const auto& button : buttons) {
        if (const WCHAR mnemonic = button->bShowText && !button->IsSeparator() ? MnemonicOf(button->strText) : 0) {
            mnemonics.emplace(mnemonic, button.get());
        }
    }
}

CZavuToolbarButton* CZavuToolBar::FindByMnemonic(UINT virtualKey) const {
    if (!IsCharacterKey(virtualKey) || !IsWindowEnabled()) {
        return nullptr;
    }
    // One key may stand for several characters. They are tried in the order given, and the first
    // one that some button bears wins. If buttons share it, the first in the map's range is taken.
    for (const WCHAR mnemonic : MnemonicsMeantBy(virtualKey)) {
        if (const auto [first, end] = mnemonics.equal_range(mnemonic); first != end) {
            return first->second;
        }
    }
    return nullptr;
}

BOOL CZavuToolBar::TranslateChar(UINT virtualKey) {
    // The button is watched because opening its menu may run code that deletes it, and it is used
    // again below.
    const CZavuWeakPtr<CZavuToolbarButton> button(FindByMnemonic(virtualKey));
    if (!button) {
        return FALSE;
    }
    {
        const CZavuScopedValue still(CZavuPopupMenu::animationType, CZavuPopupMenu::animNone);
        if (DropDownMenu(button)) {
            return TRUE;
        }
    }
    // It may end the program, which then keeps the user's animation.
    return button && ProcessCommand(button);
}

/// To the next box, and after the last one back to where the keyboard was before.
void CZavuToolBar::GoToNextBox(bool previous) {
    std::vector<const CZavuToolbarButton*> boxes;
    std::ptrdiff_t place = -1;
    for (const auto& button : buttons) {
        // A button without a window has a null handle and is no box.
        const HWND box = button->GetHwnd();
        if (box && button->HasFocus()) {
            // The place is noted before the box is added, so it equals the box's own index in the
            // list.
            place = std::ssize(boxes);
        }
        if (box && button->IsAccessible() && !button->IsDisabled()) {
            boxes.push_back(button.get());
        }
    }
    // With three usable boxes and the second focused, place is 1. Tab gives 2, the third box, and
    // Shift+Tab gives 0. From the third box Tab gives 3, which is outside the list, so the
    // keyboard goes back. With no box focused, Tab starts at 0.
    place += previous ? -1 : 1;
    if (place >= 0 && place < std::ssize(boxes)) {
        ::SetFocus(boxes[static_cast<std::size_t>(place)]->GetHwnd());
    } else {
        windows::ReturnKeyboard();
    }
}

bool CZavuToolBar::TakeBoxKey(const MSG& message) {
    // Keys meant for the bar's own window are not box keys, nor are any while bMenuMode is set.
    const bool isInBox = message.message == WM_KEYDOWN && message.hwnd != m_hWnd && !bMenuMode;
    // An open list keeps Tab and Escape for itself, and combinations with Ctrl pass through.
    if (!isInBox || IsListOpen(message.hwnd) || ::GetKeyState(VK_CONTROL) < 0 ||
        (message.wParam != VK_TAB && message.wParam != VK_ESCAPE)) {
        return false;
    }
    if (message.wParam == VK_ESCAPE) {
        LeaveBoxByEscape();
        return true;
    }
    // Leaving with Tab accepts the typed text as Enter would: the owner hears IDOK as the
    // notification code, but only if TakeTyped reports something to take.
    if (CZavuControlButton* const box = GetFocusedBox(); box && box->TakeTyped()) {
        NotifyControlCommand(box, TRUE, 0, IDOK, reinterpret_cast<LPARAM>(box->GetHwnd()));
    }
    GoToNextBox(::GetKeyState(VK_SHIFT) < 0);
    return true;
}

CZavuControlButton* CZavuToolBar::GetFocusedBox() const {
    // The first button with the focus decides. If it is not a control button the result is null,
    // just as when none has the focus.
    const auto focused = std::ranges::find_if(buttons, [](const auto& button) { return button->HasFocus(); });
    return focused == buttons.end() ? nullptr : dynamic_cast<CZavuControlButton*>(focused->get());
}

void CZavuToolBar::LeaveBoxByEscape() {
    if (CZavuControlButton* const box = GetFocusedBox()) {
        // The typing is called off before the keyboard leaves, while the box can still be found by
        // its focus.
        box->CallOffTyping();
    }
    windows::ReturnKeyboard();
}

BOOL CZavuToolBar::PreTranslateMessage(MSG* message) {
    const bool isEscape = message->message == WM_KEYDOWN && message->wParam == VK_ESCAPE;
    // Escape is left alone during a drag, and in a box whose list is open, where it closes the
    // list.
    if (isEscape && !IsInDragMode() && !IsListOpen(message->hwnd)) {
        if (bStretching) {
            OnCancelMode();
            return TRUE;
        }
        // An open menu takes the key first, whoever has opened it.
        if (message->hwnd == m_hWnd && !CZavuPopupMenu::GetActiveMenu() && !bMenuMode) {
            Deactivate();
            return TRUE;
        }
    }
    // This comes after the checks for Escape on the bar itself, so only keys of its boxes are left
    // for it.
    if (TakeBoxKey(*message)) {
        return TRUE;
    }
    if (message->message == DOVAVUDAVE_RESETRPROMPT) {
        OnResetPrompt();
        return TRUE;
    }
    // A menu that is open over other bars keeps their tips away.
    const bool isCovered = !bMenuMode && CZavuPopupMenu::GetActiveMenu();
    if (pToolTip && pToolTip->m_hWnd && IsForToolTip(message->message) && !isCovered) {
        // The tip's tools are brought up to date only when a message is about to reach it, so
        // changes in between cost one update.
        if (m_bToolsStale) {
            UpdateTooltips();
        }
        pToolTip->RelayEvent(message);
    }
    return CZavuBaseToolBar::PreTranslateMessage(message);
}

void CZavuToolBar::OnKillFocus(CWnd* next) {
    CZavuBaseToolBar::OnKillFocus(next);
    const auto* const popup = dynamic_cast<CZavuPopupMenu*>(next);
    // Focus that goes to a popup of this same bar leaves the bar active, otherwise opening a menu
    // would put out its own button. Customize mode keeps its state as well.
    if (!bCustomizeMode && (!popup || popup->GetParentToolBar() != this)) {
        Deactivate();
    }
}

void CZavuToolBar::Deactivate() {
    if (GetHighlightedButton()) {
        iHot = -1;
        // The highlight is cleared before the redraw, so the button is painted unlit.
        RedrawButton(std::exchange(iHighlighted, -1));
        ShowIdlePrompt();
    }
    RestoreFocus();
}

void CZavuToolBar::RestoreFocus() {
    // A box of the bar may have the keyboard, and keeps it.
    if (bRememberFocus && ::GetFocus() == m_hWnd && !dynamic_cast<CZavuBaseTabWnd*>(GetParent())) {
        windows::ReturnKeyboard();
    }
    CZavuGlobalData& data = GlobalData();
    // Cues shown for the keyboard's sake are hidden again, unless the system setting shows them
    // permanently or the bar is being customized.
    if (data.bShowKeyboardCues && !data.bSysKeyboardCues && !bCustomizeMode) {
        data.bShowKeyboardCues = FALSE;
        HideKeyboardCues();
    }
}

// ---- commands ----

BOOL CZavuToolBar::ProcessCommand(CZavuToolbarButton* button) {
    // The state is refreshed first because it may date from the last idle time. A command that has
    // since been disabled is then refused below.
    UpdateButtonCmdUI(ButtonToIndex(button));
    if (!m_hWnd || !IsRealCommand(button->nCommandId) || button->IsDisabled()) {
        return FALSE;
    }
    PlayMenuSound(MenuSound::Command);
    AddCommandUsage(button->nCommandId);
    // The command is posted, so this returns before it runs, and TRUE means sent and not done.
    GetOwner()->PostMessage(WM_COMMAND, button->nCommandId);
    return TRUE;
}

BOOL CZavuToolBar::OnCommand(WPARAM wParam, LPARAM lParam) {
    if (IsBeingCustomized()) {
        return CZavuBaseToolBar::OnCommand(wParam, lParam);
    }
    const auto control = reinterpret_cast<HWND>(lParam);
    // Enter and Escape in a control come as they would in a dialog.
    if (!control && (wParam == IDCANCEL || HIWORD(wParam) == IDCANCEL)) {
        // IDCANCEL is accepted in the low word with a zero code, or in the high word as a code. A
        // null lParam shows that no control sent it.
        LeaveBoxByEscape();
        return TRUE;
    }
    const bool isKey = !control && (wParam == IDOK || HIWORD(wParam) == IDOK);
    // Enter carries no window handle, so the control with the focus counts as its sender.
    const HWND sender = isKey ? ::GetFocus() : control;
    for (const auto& button : buttons) {
        if (sender && button->IsOwnerOf(sender)) {
            LRESULT ignored = 0;
            // A control that handles its own notifications hears of them first.
            if (control && ReflectLastMsg(control, &ignored)) {
                return TRUE;
            }
            const BOOL isTold = NotifyControlCommand(button.get(), isKey, HIWORD(wParam), wParam, lParam);
            if (isKey) {
                if (CZavuControlButton* const box = GetFocusedBox()) {
                    // The owner's message has already been posted, with no text in it. The box
                    // accepts what was typed before it loses the keyboard, and the owner handles
                    // the message later.
                    box->TakeTyped();
                }
                windows::ReturnKeyboard();
            }
            return isTold;
        }
    }
    return CZavuBaseToolBar::OnCommand(wParam, lParam);
}

BOOL CZavuToolBar::NotifyControlCommand(CZavuToolbarButton* button, BOOL accelerator, int code, WPARAM, LPARAM lParam) {
    // For a key the button is not asked. Otherwise it may decline a notification code, and the
    // owner hears nothing.
    if (!accelerator && !button->NotifyCommand(code)) {
        return FALSE;
    }
    // The button's command goes into the low word and the code into the high word. Command 100
    // with IDOK, which is 1, gives 0x00010064.
    GetOwner()->PostMessage(WM_COMMAND, MAKEWPARAM(button->nCommandId, static_cast<DWORD_PTR>(code)), lParam);
    return TRUE;
}

void CZavuToolBar::ShowCommandMessageString(UINT command) {
    if (!HasMouseHook() && GetOwner()) {
        GetOwner()->SendMessage(WM_SETMESSAGESTRING, PromptOf(command));
    }
}

void CZavuToolBar::ShowIdlePrompt() {
    if (const CWnd* const owner = GetOwner()) {
        owner->SendMessage(WM_SETMESSAGESTRING, AFX_IDS_IDLEMESSAGE);
    }
}

// ---- the state of commands ----

CWnd* CZavuToolBar::GetCommandTarget() const {
    CWnd* const owner = GetOwner();
    // The parent frame takes over when there is no owner, or when routing by frame is on and the
    // owner is no frame. If no parent frame is found, the owner remains the target, which may be
    // null.
    CWnd* const frame = !owner || (bRouteCommandsViaFrame && !owner->IsFrameWnd()) ? GetParentFrame() : nullptr;
    return frame ? frame : owner;
}

LRESULT CZavuToolBar::OnIdleUpdateCmdUI(WPARAM disableIfNoHandler, LPARAM) {
    // Only the bar's own style bit counts here. A bar without WS_VISIBLE skips the whole update.
    CWnd* const target = GetStyle() & WS_VISIBLE ? GetCommandTarget() : nullptr;
    if (auto* const frame = dynamic_cast<CFrameWnd*>(target)) {
        OnUpdateCmdUI(frame, static_cast<BOOL>(disableIfNoHandler));
    } else if (target) {
        // A target that is no frame gets FALSE, so commands without a handler stay enabled there.
        UpdateButtons(target, FALSE);
    }
    return 0;
}

void CZavuToolBar::UpdateButtons(CCmdTarget* target, BOOL disableIfNoHandler) {
    if (!target) {
        return;
    }
    // Update handlers are program code and may destroy the bar or change its buttons. So the bar
    // is watched, and the count is read anew on every pass.
    const CZavuWeakPtr<CZavuToolBar> self(this);
    const BOOL disables = disableIfNoHandler && bDisableIfNoHandler;
    for (int index = 0; self && index < GetCount(); ++index) {
        if (HasUpdateHandlers(*GetButton(index))) {
            // User tools are run without a handler of the program, so a missing handler must not
            // disable them.
            COldToolCmdUI(*this, index).DoUpdate(target, disables && !IsUserToolCommand(GetButtonID(index)));
        }
    }
    if (self && m_hWnd) {
        UpdateDialogControls(target, disables);
    }
}

void CZavuToolBar::UpdateButtonCmdUI(int index) {
    CWnd* const target = GetCommandTarget();
    if (!target || !GetButton(index) || !HasUpdateHandlers(*GetButton(index))) {
        return;
    }
    const auto* const frame = dynamic_cast<CFrameWnd*>(target);
    // Here no caller says whether to disable, so the frame's own m_bAutoMenuEnable decides
    // together with the bar's flag.
    const bool disables = frame && frame->m_bAutoMenuEnable && bDisableIfNoHandler;
    COldToolCmdUI(*this, index).DoUpdate(target, disables && !IsUserToolCommand(GetButtonID(index)));
}
