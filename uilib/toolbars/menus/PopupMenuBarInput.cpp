// Mouse and keys in a popup menu, the timing of its sub-menus, and the running of the chosen command.

#include <algorithm>

#include "platform/app/core/WinApp.h"
#include "platform/base/text/NumberText.h"
#include "platform/windows/input/KeptFocus.h"
#include "uilib/foundation/Registry.h"
#include "uilib/foundation/settings/SettingsSection.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/PopupOwner.h"
#include "uilib/toolbars/buttons/CustomizeButton.h"
#include "uilib/toolbars/buttons/CustomizeMenuButton.h"
#include "uilib/toolbars/buttons/ShowAllButton.h"
#include "uilib/toolbars/commands/Accelerators.h"
#include "uilib/toolbars/commands/CommandManager.h"
#include "uilib/toolbars/commands/UserToolsManager.h"
#include "uilib/toolbars/menus/ContextMenuManager.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/MenuSound.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

int ReadMenuShowDelay() {
    constexpr int kUsual = 500;
    constexpr int kLongest = 5000;
    const CZavuSettingsSection desktop(u"Control Panel\\Desktop", CZavuSettingsSection::kRead);
    CString text;
    if (!desktop || !desktop->ReadString(u"MenuShowDelay", text)) {
        return kUsual;
    }
    const int delay = _wtoi(text);
    return delay < 0 || delay > kLongest ? kLongest : delay;
}

bool CanBeChosen(const CZavuToolbarButton& item) {
    return !item.IsSeparator() && !item.rect.IsRectEmpty() && item.nCommandId != kMenuLabelId;
}

}  // namespace

// ---- life ----

int CZavuPopupMenuBar::OnCreate(LPCREATESTRUCT create) {
    if (CZavuToolBar::OnCreate(create) == -1) {
        return -1;
    }
    if (menuShowDelay == -1) {
        menuShowDelay = ReadMenuShowDelay();
    }
    ::GetCursorPos(&ptCreateCursor);
    return 0;
}

void CZavuPopupMenuBar::OnDestroy() {
    KillTimer(kOpenTimer);
    KillTimer(kCloseTimer);
    pDelayedOpenButton = pDelayedCloseButton = nullptr;
    while (CZavuToolbarMenuButton* const item = GetDroppedDownMenu()) {
        CZavuPopupMenu* const subMenu = std::exchange(item->pOpenPopup, nullptr);
        if (!subMenu) {
            break;
        }
        subMenu->SaveItemsToParentButton();
        subMenu->pParentBtn = nullptr;
        subMenu->CloseMenu();
    }
    CZavuToolBar::OnDestroy();
}

void CZavuPopupMenuBar::ForgetButton(const CZavuToolbarButton* button) {
    CZavuToolBar::ForgetButton(button);
    if (pDelayedOpenButton == button) {
        pDelayedOpenButton = nullptr;
        KillTimer(kOpenTimer);
    }
    if (pDelayedCloseButton == button) {
        pDelayedCloseButton = nullptr;
        KillTimer(kCloseTimer);
    }
}

// ---- commands ----

CWnd* CZavuPopupMenuBar::GetCommandTarget() const {
    if (bModalTracking) {
        return nullptr;
    }
    CWnd* const target = GetPopup() ? GetPopup()->pMessageWnd.Get() : nullptr;
    return target ? target : CZavuToolBar::GetCommandTarget();
}

LRESULT CZavuPopupMenuBar::OnIdleUpdateCmdUI(WPARAM, LPARAM) {
    CWnd* const target = GetStyle() & WS_VISIBLE ? GetCommandTarget() : nullptr;
    if (!target) {
        return 0;
    }
    // The popup, which is a frame, passes questions on to a target that is none.
    CFrameWnd* const frame = target->IsFrameWnd() ? static_cast<CFrameWnd*>(target) : GetParentFrame();
    if (frame) {
        OnUpdateCmdUI(frame, frame->m_bAutoMenuEnable);
    }
    return 0;
}

void CZavuPopupMenuBar::ShowCommandMessageString(UINT command) {
    CZavuToolBar::ShowCommandMessageString(bListMode ? 0 : command);
}

BOOL CZavuPopupMenuBar::AllowSelectDisabled() const {
    return CZavuMenuBar::bHighlightDisabledItems;
}

BOOL CZavuPopupMenuBar::OnClick(CZavuToolbarButton* button) {
    if (button->nCommandId == kMenuLabelId) {
        return TRUE;
    }
    auto* const item = dynamic_cast<CZavuToolbarMenuButton*>(button);
    if (button->IsDisabled() && dynamic_cast<CZavuCustomizeMenuButton*>(button)) {
        item->OnClickMenuItem();
        return TRUE;
    }
    if (button->IsDisabled() || button->nCommandId == kSubMenuId) {
        return FALSE;
    }
    if (item && item->HasCommandArea() && item->rectSplit.PtInRect(GetCursorInClient())) {
        return TRUE;
    }
    if (item && item->pOpenPopup) {
        if (item->HasCommandArea()) {
            item->pOpenPopup->SendMessage(WM_CLOSE);
        }
        return FALSE;
    }
    const CZavuWeakPtr<CZavuToolbarButton> watched(button);
    SetInCommand(TRUE);
    const BOOL isDone = item && item->OnClickMenuItem();
    SetInCommand(FALSE);
    if (isDone || !watched) {
        return TRUE;
    }
    if (dynamic_cast<CZavuShowAllButton*>(button)) {
        button->OnClick(this, FALSE);
    } else {
        InvokeCommand(button->nCommandId, button);
    }
    return TRUE;
}

void CZavuPopupMenuBar::SetInCommand(BOOL inCommand) {
    bInCommand = inCommand;
    if (CZavuPopupMenu* const parent = GetPopup() ? GetPopup()->GetParentPopupMenu() : nullptr) {
        parent->GetMenuBar()->SetInCommand(inCommand);
    }
}

void CZavuPopupMenuBar::InvokeCommand(UINT command, const CZavuToolbarButton* item) {
    const CZavuWeakPtr alive(this);
    CZavuPopupMenu* const popup = GetPopup();
    if (popup && popup->pMessageWnd) {
        popup->pMessageWnd->SendMessage(WM_SETMESSAGESTRING, AFX_IDS_IDLEMESSAGE);
    } else {
        ShowIdlePrompt();
    }
    lastCommandIndex = ButtonToIndex(item);
    const CZavuPopupMenu* outermost = popup;
    while (outermost && outermost->GetParentPopupMenu()) {
        outermost = outermost->GetParentPopupMenu();
    }
    SetInCommand(TRUE);
    if (CZavuToolBar* const toolbar = outermost ? outermost->GetParentToolBar() : nullptr) {
        toolbar->Deactivate();
    } else if (outermost && outermost->pParentRibbonElement && !bListMode) {
        windows::ReturnKeyboard();
    }
    if (alive && command != 0) {
        PlayMenuSound(MenuSound::Command);
        DispatchCommand(popup, command, item);
    }
    if (CZavuToolbarMenuButton* const opener = bPaletteMode && command != 0 && popup ? popup->pParentBtn : nullptr) {
        opener->nCommandId = command;
        opener->SetImage(LookupCommandImage(command, opener->bUserImage));
        if (opener->pParentWnd) {
            opener->pParentWnd->InvalidateRect(&opener->rect);
        }
    }
    SetInCommand(FALSE);
    if (popup) {
        popup->DestroyWindow();
    }
}

void CZavuPopupMenuBar::DispatchCommand(CZavuPopupMenu* popup, UINT command, const CZavuToolbarButton* item) {
    if (bListMode && popup) {
        popup->OnChooseItem(command);
        return;
    }
    if (bModalTracking) {
        if (contextMenuManager) {
            contextMenuManager->m_nLastCommand = command;
        }
        return;
    }
    auto* const chevron = popup ? dynamic_cast<CCustomizeButton*>(popup->pParentBtn) : nullptr;
    if (chevron && chevron->InvokeCommand(this, item)) {
        return;
    }
    AddCommandUsage(command);
    if (!InvokeUserTool(command) && !(popup && popup->PostCommand(command)) && GetOwner()) {
        GetOwner()->PostMessage(IsSystemCommand(command) ? WM_SYSCOMMAND : WM_COMMAND, command);
    }
    if (CZavuPopupOwner* const element = popup ? std::exchange(popup->pParentRibbonElement, nullptr) : nullptr) {
        element->SetDroppedDown(nullptr);
        element->OnPopupMenuCommand(command);
    }
}

// ---- keys ----

BOOL CZavuPopupMenuBar::OnKey(UINT key) {
    if (key == VK_TAB) {
        key = ::GetKeyState(VK_SHIFT) < 0 ? VK_UP : VK_DOWN;
    }
    switch (key) {
        case VK_RETURN:
            PressReturn();
            return TRUE;
        case VK_UP:
            return MoveHighlight(iHighlighted < 0 ? GetCount() : iHighlighted, -1);
        case VK_END:
            return MoveHighlight(GetCount(), -1);
        case VK_DOWN:
            return MoveHighlight(iHighlighted, 1);
        case VK_HOME:
            return MoveHighlight(-1, 1);
        case VK_PRIOR:
        case VK_NEXT:
            return TurnPage(key);
        default:
            return !bCustomizeMode && ::GetKeyState(VK_CONTROL) >= 0 && IsCharacterKey(key) && PressMnemonic(key);
    }
}

void CZavuPopupMenuBar::PressReturn() {
    const CZavuWeakPtr<CZavuToolbarButton> button(GetHighlightedButton());
    auto* const item = dynamic_cast<CZavuToolbarMenuButton*>(button.Get());
    if (item && !item->HasCommandArea() && OpenByKey(*item)) {
        return;
    }
    if (button) {
        ShowIdlePrompt();
        OnClick(button);
    }
}

bool CZavuPopupMenuBar::OpenByKey(CZavuToolbarMenuButton& item) {
    if (item.IsDisabled() || !item.OpenPopupMenu(this)) {
        return false;
    }
    if (item.pOpenPopup) {
        item.pOpenPopup->SendMessage(WM_KEYDOWN, VK_HOME);
    }
    return true;
}

/// To the next item that can be chosen. A list has ends; a menu goes round.
bool CZavuPopupMenuBar::MoveHighlight(int from, int step) {
    const int count = GetCount();
    for (int tried = 0, index = from + step; tried < count; ++tried, index += step) {
        if (!GetButton(index) && bListMode) {
            break;
        }
        index = (index + count) % count;
        if (CanBeChosen(*GetButton(index))) {
            SetHighlight(index);
            break;
        }
    }
    return true;
}

bool CZavuPopupMenuBar::TurnPage(UINT key) {
    if (!bListMode || nRowsPerPage <= 0) {
        return false;
    }
    const int former = iHighlighted;
    bPaging = TRUE;
    for (int row = 0; row < nRowsPerPage; ++row) {
        OnKey(key == VK_PRIOR ? VK_UP : VK_DOWN);
    }
    bPaging = FALSE;
    if (iHighlighted != former) {
        NotifyAccessibilityFocus(iHighlighted);
    }
    return true;
}

bool CZavuPopupMenuBar::PressMnemonic(UINT key) {
    const std::u16string letters = MnemonicsMeantBy(key);
    const auto meant = std::ranges::find_if(
        letters, [&](WCHAR letter) { return mnemonics.contains(letter) || hiddenMnemonics.contains(letter); });
    if (meant == letters.end()) {
        return false;
    }
    const WCHAR character = *meant;
    const auto [shown, end] = mnemonics.equal_range(character);
    if (shown == end) {
        const auto hidden = hiddenMnemonics.find(character);
        if (hidden == hiddenMnemonics.end() || !CZavuMenuBar::bRecentlyUsedMenus || bAllShown) {
            return false;
        }
        InvokeCommand(hidden->second, nullptr);
        return true;
    }
    if (std::next(shown) != end) {
        // Nobody knows which was meant: the key only goes from one to the next.
        const auto later =
            std::find_if(shown, end, [&](const auto& entry) { return ButtonToIndex(entry.second) > iHighlighted; });
        SetHighlight(ButtonToIndex((later == end ? shown : later)->second));
        return true;
    }
    const CZavuWeakPtr<CZavuToolbarButton> button(shown->second);
    SetHighlight(ButtonToIndex(button));
    auto* const item = dynamic_cast<CZavuToolbarMenuButton*>(button.Get());
    if ((item && OpenByKey(*item)) || !button) {
        return true;
    }
    if (button->IsDisabled()) {
        InvokeCommand(0, button);
        return true;
    }
    return OnClick(button);
}

void CZavuPopupMenuBar::SetHighlight(int index) {
    if (bCustomizeMode) {
        iSelected = index;
    }
    iHot = index;
    RedrawButton(std::exchange(iHighlighted, index));
    RedrawButton(index);
    if (!bPaging) {
        NotifyAccessibilityFocus(index);
    }
    ShowCommandMessageString(GetButtonID(index));
}

// ---- sub-menus ----

bool CZavuPopupMenuBar::IsCursorOn(const CZavuToolbarButton* item) const {
    const CPoint cursor = GetCursorInClient();
    return item && !IsOutside(cursor) && item->rect.PtInRect(cursor);
}

void CZavuPopupMenuBar::ChangeHotButton(int index) {
    if (index == -1 && IsCursorOn(GetButton(iHot))) {
        iHighlighted = iHot;
        return;
    }
    if (index != -1 && !GetButton(index)) {
        return;
    }
    CZavuToolbarMenuButton* const open = GetDroppedDownMenu();
    auto* const item = dynamic_cast<CZavuToolbarMenuButton*>(GetButton(index));
    iHot = index;
    if (open && item == open) {
        KeepSubMenu(*open);
    } else {
        if (open) {
            LeaveSubMenu(*open);
        }
        if (item && (item->nCommandId == kSubMenuId || item->bShowArrow) && !item->LooksDisabled(bCustomizeMode)) {
            item->OnClick(this, TRUE);
        }
    }
    const CZavuWeakPtr<CZavuPopupMenu> popup(GetPopup());
    if (!popup) {
        return;
    }
    // The mouse has come back from the parent in time.
    CZavuPopupMenu* const parent = index >= 0 ? popup->GetParentPopupMenu() : nullptr;
    if (parent && popup->pParentBtn && parent->GetMenuBar()->pDelayedCloseButton == popup->pParentBtn) {
        parent->GetMenuBar()->RestoreDelayedSubMenu();
    }
    SendMenuSelect(index);
    if (bListMode && popup) {
        popup->OnHighlightItem(index);
    }
}

void CZavuPopupMenuBar::KeepSubMenu(CZavuToolbarMenuButton& open) {
    if (pDelayedCloseButton == &open) {
        open.bClosePending = FALSE;
        pDelayedCloseButton = nullptr;
        KillTimer(kCloseTimer);
    }
}

void CZavuPopupMenuBar::LeaveSubMenu(CZavuToolbarMenuButton& open) {
    const MSG* const cause = GetCurrentMessage();
    if (bCustomizeMode || (cause && cause->message == WM_KEYDOWN)) {
        open.OnCancelMode();
        ReactivatePopup();
    } else if (pDelayedCloseButton != &open) {
        open.bClosePending = TRUE;
        pDelayedCloseButton = &open;
        SetTimer(kCloseTimer, static_cast<UINT>(std::max(0, menuShowDelay - 1)));
        RedrawButton(ButtonToIndex(&open));
    }
}

void CZavuPopupMenuBar::ReactivatePopup() {
    if (CZavuPopupMenu* const popup = GetPopup(); popup && popup != CZavuPopupMenu::pActiveMenu) {
        CZavuPopupMenu::ActivatePopupMenu(TopLevelFrameOf(this), popup);
    }
}

void CZavuPopupMenuBar::SendMenuSelect(int index) const {
    const CZavuToolbarButton* const item = GetButton(index);
    if (!CZavuPopupMenu::bSendMenuSelect || !item) {
        return;
    }
    CWnd* target = GetPopup()->pMessageWnd;
    target = target ? target : TopLevelFrameOf(this);
    target = target ? target : AfxGetMainWnd();
    const bool isSubMenu = item->nCommandId == kSubMenuId;
    const UINT flags = MF_HILITE | (item->IsDisabled() ? MF_DISABLED : 0) |
                       (item->nStyle & TBBS_CHECKED ? MF_CHECKED : 0) | (isSubMenu ? MF_POPUP : 0);
    if (target) {
        target->SendMessage(WM_MENUSELECT, MAKEWPARAM(isSubMenu ? static_cast<UINT>(index) : item->nCommandId, flags),
                            reinterpret_cast<LPARAM>(GetPopup()->hMenu));
    }
}

void CZavuPopupMenuBar::OpenSubMenuDelayed(CZavuToolbarMenuButton* item, int factor) {
    KillTimer(kOpenTimer);
    pDelayedOpenButton = item;
    if (item && item == pDelayedCloseButton) {
        RestoreDelayedSubMenu();
    } else if (item) {
        SetTimer(kOpenTimer, static_cast<UINT>(menuShowDelay * factor));
    }
}

void CZavuPopupMenuBar::CloseDelayedSubMenu() {
    if (CZavuToolbarMenuButton* const item = std::exchange(pDelayedCloseButton, nullptr)) {
        KillTimer(kCloseTimer);
        item->OnCancelMode();
    }
}

void CZavuPopupMenuBar::RestoreDelayedSubMenu() {
    if (CZavuToolbarMenuButton* const item = pDelayedCloseButton) {
        KeepSubMenu(*item);
        iHot = ButtonToIndex(item);
        ptLastMouse = CPoint(-1, -1);
        RedrawButton(std::exchange(iHighlighted, iHot));
        RedrawButton(iHighlighted);
    }
}

void CZavuPopupMenuBar::OnTimer(UINT_PTR id) {
    if (id != kOpenTimer && id != kCloseTimer && id != kDwellTimer) {
        CZavuToolBar::OnTimer(id);
        return;
    }
    KillTimer(id);
    if (id == kDwellTimer) {
        if (IsCursorOn(GetButton(iLastTimerHit))) {
            NotifyAccessibilityFocus(iLastTimerHit);
        }
        return;
    }
    if (pDelayedCloseButton && !IsCursorOn(pDelayedCloseButton)) {
        CloseDelayedSubMenu();
        ReactivatePopup();
    }
    if (id == kOpenTimer) {
        if (pToolTip && pToolTip->m_hWnd) {
            pToolTip->Pop();
        }
        CZavuToolbarMenuButton* const item = std::exchange(pDelayedOpenButton, nullptr);
        if (item && item == GetHighlightedButton() && !GetDroppedDownMenu()) {
            item->OpenPopupMenu(this);
        }
    }
}

// ---- the mouse ----

bool CZavuPopupMenuBar::IsOutside(CPoint point) const {
    CRect client;
    GetClientRect(&client);
    return !client.PtInRect(point);
}

CZavuToolBar* CZavuPopupMenuBar::FindParentBarAtPoint(CPoint screen) const {
    for (const CZavuPopupMenu* popup = GetPopup(); popup; popup = popup->GetParentPopupMenu()) {
        CZavuPopupMenu* const parent = popup->GetParentPopupMenu();
        CZavuToolBar* const bar = parent ? parent->GetMenuBar() : popup->GetParentToolBar();
        CRect area;
        if (bar && bar->m_hWnd) {
            bar->GetClientRect(&area);
            bar->ClientToScreen(&area);
        }
        if (area.PtInRect(screen)) {
            return bar;
        }
    }
    return nullptr;
}

void CZavuPopupMenuBar::PassToParentBar(UINT message, UINT keys, CPoint point) {
    ClientToScreen(&point);
    if (const CZavuToolBar* const bar = FindParentBarAtPoint(point)) {
        bar->ScreenToClient(&point);
        bar->SendMessage(message, keys, MAKELPARAM(point.x, point.y));
    }
}

void CZavuPopupMenuBar::OnMouseMove(UINT keys, CPoint point) {
    CPoint screen = point;
    ClientToScreen(&screen);
    // The menu has come up under a mouse that has not moved.
    if (screen == ptCreateCursor) {
        return;
    }
    ptCreateCursor = CPoint(-1, -1);
    if (!bCustomizeMode && IsOutside(point)) {
        PassToParentBar(WM_MOUSEMOVE, keys, point);
    } else {
        CZavuToolBar::OnMouseMove(keys, point);
    }
}

void CZavuPopupMenuBar::OnLButtonDown(UINT keys, CPoint point) {
    bIgnoreOutsideUp = FALSE;
    bProcessButtonUp = TRUE;
    if (!bCustomizeMode && IsOutside(point)) {
        PassToParentBar(WM_LBUTTONDOWN, keys, point);
    }
    // Between the items a press would drag the bar.
    if (bCustomizeMode || HitTest(point) >= 0) {
        CZavuToolBar::OnLButtonDown(keys, point);
    }
}

void CZavuPopupMenuBar::OnLButtonUp(UINT keys, CPoint point) {
    // What was pressed as on a toolbar, like the key of a calculator, gets the release wherever that is.
    if (mousePress) {
        CZavuToolBar::OnLButtonUp(keys, point);
        mousePress.End();
        return;
    }
    if (!bIgnoreOutsideUp && !bCustomizeMode && IsOutside(point)) {
        PassToParentBar(WM_LBUTTONUP, keys, point);
        if (CZavuPopupMenu* const popup = GetPopup()) {
            popup->DestroyWindow();
        }
        return;
    }
    bIgnoreOutsideUp = FALSE;
    if (!bProcessButtonUp) {
        return;
    }
    if (!bCustomizeMode && iHighlighted >= 0) {
        iPressed = iHighlighted;
    }
    CZavuToolBar::OnLButtonUp(keys, point);
}

void CZavuPopupMenuBar::OnLButtonDblClk(UINT keys, CPoint point) {
    const CZavuToolbarButton* const item = GetButton(HitTest(point));
    if (!item || item->nCommandId == kSubMenuId || item->IsDroppedDown()) {
        Default();
        return;
    }
    bProcessButtonUp = TRUE;
    CZavuToolBar::OnLButtonDblClk(keys, point);
}
