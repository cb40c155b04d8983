// Keys and clicks that belong to menus, toolbars and the ribbon, wherever the focus is.

#include <algorithm>

#include "platform/app/core/KeyOrder.h"
#include "platform/windows/input/HeldKeys.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/settings/AppWorkspace.h"
#include "uilib/frames/FrameImpl.h"
#include "uilib/toolbars/commands/Accelerators.h"
#include "uilib/toolbars/commands/UserToolsManager.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

using Verdict = CZavuFrameImpl::Verdict;

// GetKeyState sets the high bit while a key is held, which makes the SHORT negative. The toggle
// bit is the low one and leaves the sign alone.
bool IsDown(int key) {
    return ::GetKeyState(key) < 0;
}

/// As tables of shortcuts write them.
BYTE Modifiers() {
    // Ctrl with Shift gives FCONTROL | FSHIFT, 0x08 | 0x04 = 0x0C. FVIRTKEY is not in the result,
    // so a caller that looks in an accelerator table has to add it.
    return (IsDown(VK_CONTROL) ? FCONTROL : 0) | (IsDown(VK_MENU) ? FALT : 0) | (IsDown(VK_SHIFT) ? FSHIFT : 0);
}

bool HasFocusInside(const CWnd& window) {
    // IsChild does not count a window as its own child, hence the separate comparison. Descendants
    // at any depth count.
    return ::GetFocus() == window.m_hWnd || ::IsChild(window.m_hWnd, ::GetFocus());
}

bool IsTypingOnToolBar() {
    return std::ranges::any_of(CZavuToolBar::GetAllToolbars(), [](const CZavuToolBar* bar) {
        // A toolbar without a window is passed over by the loop condition, before any of its
        // buttons is asked.
        for (int index = 0; bar->m_hWnd && index < bar->GetCount(); ++index) {
            if (bar->GetButton(index)->HasFocus()) {
                return true;
            }
        }
        return false;
    });
}

Verdict ConsumedIf(bool isConsumed) {
    return isConsumed ? Verdict::Consumed : Verdict::PassOn;
}

CPoint ScreenPointOf(const MSG& message) {
    CPoint point(message.lParam);
    // Client messages carry coordinates relative to their window. If that window is gone there is
    // nothing to convert by, and the point stays as it came.
    if (::IsWindow(message.hwnd)) {
        ::ClientToScreen(message.hwnd, &point);
    }
    return point;
}

}  // namespace

// ---- sorting the messages ----

Verdict CZavuFrameImpl::FilterMessage(const MSG& message) {
    // Who goes on by the keyboard no longer asks what is under the mouse, unless for help on it.
    if ((message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN) && !IsHelpKey(&message)) {
        if (CZavuFrameRibbon* const ribbon = GetRibbon()) {
            ribbon->ResetKeyboardState();
        }
    }
    // Only WM_KEYDOWN can end in NoAccelerators; the other cases give Consumed or PassOn.
    switch (message.message) {
        case WM_KEYDOWN:
            return FilterKeyDown(message);
        case WM_SYSKEYDOWN:
            if (CZavuFrameRibbon* const ribbon = GetRibbon()) {
                // The ribbon sees a system key before the menus do. What it takes reaches neither
                // the toolbars nor FilterMenuKey.
                if (ribbon->TranslateFrameKey(m_pOwnerFrame, message.wParam, message.lParam)) {
                    return Verdict::Consumed;
                }
                // Alt+F4 goes on without FilterMenuKey here, so that neither an open menu nor the
                // backstage view can take it in this mode.
                if (message.wParam == VK_F4 && ribbon->IsSwallowingMenuKeys()) {
                    return Verdict::PassOn;
                }
            }
            // Done before the key is offered, because ProcessKeyboard may hand it to a toolbar
            // button through OnMenuChar.
            if (!CZavuPopupMenu::GetActiveMenu()) {
                UpdateToolbarButtons();
            }
            return ConsumedIf(FilterMenuKey(message.wParam));
        // Offered as the Apps key whether the keyboard or the mouse asked for the menu; the
        // coordinates in the message are not used.
        case WM_CONTEXTMENU:
            return ConsumedIf(FilterMenuKey(VK_APPS));
        case WM_SYSKEYUP:
            return ConsumedIf(ProcessMenuActivationKey(message.wParam, message.lParam));
        case WM_LBUTTONDOWN:
        case WM_RBUTTONDOWN:
        case WM_RBUTTONUP:
        case WM_MBUTTONDOWN:
        case WM_MBUTTONUP: {
            const CPoint point = ScreenPointOf(message);
            // The order matters: handling the click may destroy the window it was meant for, so
            // IsWindow is asked afterwards. A message whose window is gone counts as consumed.
            return ConsumedIf(ProcessMouseClick(message.message, point.x, point.y, message.hwnd) ||
                              !::IsWindow(message.hwnd));
        }
        case WM_NCLBUTTONDOWN:
        case WM_NCLBUTTONUP:
        case WM_NCRBUTTONDOWN:
        case WM_NCRBUTTONUP:
        case WM_NCMBUTTONDOWN:
        case WM_NCMBUTTONUP:
            // Nonclient messages already carry screen coordinates. The macros keep the sign, which
            // monitors left of or above the primary one need: a low word of 0xFFF6 is x = -10.
            return ConsumedIf(ProcessMouseClick(message.message, GET_X_LPARAM(message.lParam),
                                                GET_Y_LPARAM(message.lParam), message.hwnd));
        case WM_MOUSEMOVE: {
            const CPoint point = ScreenPointOf(message);
            return ConsumedIf(ProcessMouseMove(point.x, point.y));
        }
        case WM_MOUSEWHEEL:
        case WM_MOUSEHWHEEL:
            if (CZavuFrameRibbon* const ribbon = GetVisibleRibbon(); ribbon && IsDown(VK_MENU)) {
                ribbon->LeaveKeyTips();  // Alt serves for the wheel, and opens nothing
            }
            // The horizontal wheel only makes the ribbon leave its key tips and then passes on;
            // ProcessMouseWheel gets the vertical one alone.
            return ConsumedIf(message.message == WM_MOUSEWHEEL && ProcessMouseWheel(message.wParam, message.lParam));
        default:
            return Verdict::PassOn;
    }
}

BOOL CZavuFrameImpl::FilterCommand(WPARAM command) {
    constexpr WORD kFromAccelerator = 1;
    // The low word is the command and the high word its source: 0x00018003 is command 0x8003 from
    // an accelerator, while a menu leaves 0 in the high word.
    const UINT id = LOWORD(command);
    // Asked before the source is looked at, so that help chosen from a menu can reach the ribbon's
    // element as well as help by key.
    if (id == ID_HELP && ProcessRibbonHelp()) {
        return TRUE;
    }
    if (HIWORD(command) != kFromAccelerator) {
        return FALSE;
    }
    // Only commands that came by accelerator are counted here. If the Escape below is taken,
    // InvokeUserTool is not tried.
    CZavuToolBar::AddCommandUsage(id);
    // An open menu takes a shortcut as Escape.
    return ProcessKeyboard(VK_ESCAPE) || InvokeUserTool(id);
}

// ---- keys ----

BOOL CZavuFrameImpl::IsHelpKey(const MSG* message) {
    // Auto-repeat is excluded, so holding F1 asks for help once. Ctrl+F1 fails the modifier test
    // and stays free for minimizing the ribbon.
    return message->message == WM_KEYDOWN && message->wParam == VK_F1 && !windows::IsRepeated(message->lParam) &&
           Modifiers() == 0;
}

// One Escape does one thing: it leaves full screen if it can, and only otherwise goes to a drag of
// the dock manager. In a print preview full screen is kept.
bool CZavuFrameImpl::CancelDragByEscape() {
    if (IsFullScreen() && !IsPrintPreview()) {
        InvokeFullScreenCommand();
        return true;
    }
    return CZavuDockManager::CancelDrag();
}

Verdict CZavuFrameImpl::FilterKeyDown(const MSG& message) {
    // With Ctrl it shows or hides the ribbon's panels.
    if (message.wParam == VK_F1 && windows::IsSpent(message)) {
        return Verdict::Consumed;
    }
    // Has to start as TRUE: for plain F1 ProcessKeyboard is not called, and when the frame is
    // disabled it returns without writing to the flag.
    BOOL processAccelerators = TRUE;
    // Escape goes through ProcessKeyboard first, so an open menu or the backstage view takes it
    // before full screen or a drag is ended.
    if ((!IsHelpKey(&message) && ProcessKeyboard(static_cast<int>(message.wParam), &processAccelerators)) ||
        (message.wParam == VK_ESCAPE && CancelDragByEscape())) {
        return Verdict::Consumed;
    }
    // An "a" typed into a toolbar's edit box arrives here untaken with the flag FALSE.
    // NoAccelerators then keeps a shortcut on that letter from firing, while the edit box can
    // still get the key.
    return processAccelerators ? Verdict::PassOn : Verdict::NoAccelerators;
}

bool CZavuFrameImpl::FilterMenuKey(WPARAM key) {
    // The first menu key sets bShowKeyboardCues. While that stays set, or if bSysKeyboardCues is,
    // the block is skipped.
    if (CZavuGlobalData& data = GlobalData(); !data.bSysKeyboardCues && !data.bShowKeyboardCues) {
        data.bShowKeyboardCues = TRUE;
        CZavuToolBar::HideKeyboardCues();
    }
    return ProcessKeyboard(static_cast<int>(key));
}

// TRUE means that the key is taken. The checks run from the most exclusive owner to the least:
// open menu, shortcuts, ribbon, backstage view, mnemonics. `processAccelerators` may be null; it
// ends as FALSE only if the key belongs to text being typed and nothing here took it.
BOOL CZavuFrameImpl::ProcessKeyboard(int key, BOOL* processAccelerators) {
    if (!m_pOwnerFrame->IsWindowEnabled()) {
        return FALSE;
    }
    if (processAccelerators) {
        *processAccelerators = TRUE;
    }
    // An open menu goes before every shortcut, and its answer is final even when it refuses the
    // key.
    if (CZavuPopupMenus::GetActiveMenu()) {
        return CZavuPopupMenus::ProcessKey(static_cast<UINT>(key));
    }
    if (m_pOwnerFrame->IsIconic() || CZavuToolBar::bCustomizeMode) {
        // A minimized frame swallows the key. In customize mode a frame that is not minimized lets
        // it pass on.
        return m_pOwnerFrame->IsIconic();
    }

    const BYTE modifiers = Modifiers();
    const bool isTyping = IsForKeyboardOwner(static_cast<UINT>(key), modifiers);
    const auto isShortcutOf = [&](CFrameWnd* frame, BOOL isDefault) {
        // Accelerator tables mark virtual keys with FVIRTKEY, so Ctrl+S is looked up as key 0x53
        // with FCONTROL | FVIRTKEY, 0x09.
        return IsAcceleratorKey(static_cast<UINT>(key), modifiers | FVIRTKEY, frame, isDefault);
    };
    // A shortcut is not carried out here: FALSE with the flag still TRUE leaves it to the
    // accelerators. As this comes first, a program's own Ctrl+F1 wins over minimizing the ribbon.
    if (!isTyping && (isShortcutOf(m_pOwnerFrame, TRUE) || isShortcutOf(m_pOwnerFrame->GetActiveFrame(), FALSE))) {
        return FALSE;
    }
    if (CZavuFrameRibbon* const ribbon = GetVisibleRibbon();
        ribbon && modifiers == FCONTROL && key == VK_F1 && ribbon->ToggleMinimized()) {
        return TRUE;
    }
    // A page with controls has keys of its own.
    if (m_pOpenBackstage && !::IsChild(*m_pOpenBackstage, ::GetFocus())) {
        if (key == VK_ESCAPE) {
            m_pOpenBackstage->SendMessage(WM_CLOSE);
        } else {
            m_pOpenBackstage->OnKey(static_cast<UINT>(key));
        }
        // Taken whatever OnKey made of it, so that no key reaches the window that has the focus
        // behind the view.
        return TRUE;
    }
    // Alt with F4 closes the window, though the number of that key is the one of an "s".
    if (modifiers == FALT && IsCharacterKey(static_cast<UINT>(key)) && OnMenuChar(static_cast<UINT>(key))) {
        return TRUE;
    }
    if (isTyping && processAccelerators) {
        *processAccelerators = FALSE;
    }
    return FALSE;
}

/// Text that is being typed keeps its keys. In a toolbar or the ribbon all are for it that could be typed.
bool CZavuFrameImpl::IsForKeyboardOwner(UINT key, BYTE modifiers) {
    if (modifiers & FALT) {
        return false;
    }
    // Everything but Ctrl combinations and F1 to F24 counts, so Delete, Enter and the arrow keys
    // stay with the text too.
    const bool couldBeTyped = !(modifiers & FCONTROL) && (key < VK_F1 || key > VK_F24);
    const bool isInRibbon = GetVisibleRibbon() && HasFocusInside(*m_pFrameRibbon);
    return (couldBeTyped && (isInRibbon || IsTypingOnToolBar())) ||
           IsKeyForControl({::GetFocus(), WM_KEYDOWN, key, 0, 0, {}});
}

// True only if the bar was really brought up. bShownByAlt marks it as shown for the moment, and
// ProcessClickForMenuBar asks it to hide again when the user clicks elsewhere.
bool CZavuFrameImpl::ShowMenuBarByAlt(CZavuMenuBar& bar) {
    if (!bar.IsHiddenUntilAlt() || IsFullScreen() || IsPrintPreview()) {
        return false;
    }
    bar.ShowControlBar(TRUE, FALSE, TRUE);
    bar.SetFocus();
    bar.bShownByAlt = TRUE;
    return true;
}

BOOL CZavuFrameImpl::ProcessMenuActivationKey(WPARAM key, LPARAM) {
    if (CZavuFrameRibbon* const ribbon = GetRibbon(); ribbon && ribbon->TranslateFrameKeyUp(m_pOwnerFrame, key)) {
        return TRUE;
    }
    CZavuMenuBar* const bar = m_pFrameMenuBar;
    // Alt counts with or without other keys, F10 only without Ctrl and Shift. The release of any
    // other key is taken only while a menu is open.
    if (!bar || (key != VK_MENU && (key != VK_F10 || IsDown(VK_CONTROL) || IsDown(VK_SHIFT)))) {
        return CZavuPopupMenu::GetActiveMenu() != nullptr;
    }
    // Alt works as a toggle: the first release gives the bar the focus, the next one takes it
    // away. The key is taken even if ShowMenuBarByAlt refuses, as it does in full screen.
    if (!bar->IsVisible()) {
        ShowMenuBarByAlt(*bar);
    } else if (::GetFocus() == bar->m_hWnd) {
        bar->Deactivate();
    } else {
        bar->SetFocus();
    }
    return TRUE;
}

BOOL CZavuFrameImpl::OnMenuChar(UINT character) {
    if (CZavuFrameRibbon* const ribbon = GetVisibleRibbon(); ribbon && ribbon->TranslateMnemonic(character)) {
        return TRUE;
    }
    if (CZavuMenuBar* const bar = IsPrintPreview() ? nullptr : GetMenuBar()) {
        // A hidden bar is shown first, or its menu would open under nothing.
        const bool isShownForIt = !bar->IsVisible() && bar->HasMnemonic(character) && ShowMenuBarByAlt(*bar);
        // Visibility is asked again, since the line above may just have changed it.
        if (bar->IsVisible() && bar->TranslateChar(character)) {
            return TRUE;
        }
        // The bar was shown for this character but did not take it, so it gives up the focus
        // before the toolbars are tried.
        if (isShownForIt) {
            bar->Deactivate();
        }
    }
    // A print preview leaves no toolbar visible but its own.
    return std::ranges::any_of(GetOwnToolBars(), [&](CZavuToolBar* bar) {
        // The menu bar has had its turn above and must not be asked twice.
        return bar != GetMenuBar() && bar->IsWindowVisible() && bar->TranslateChar(character);
    });
}

// ---- clicks ----

bool CZavuFrameImpl::ProcessClickForRibbon(CPoint screen, HWND target) {
    if (CZavuFrameRibbon* const ribbon = GetVisibleRibbon()) {
        // Any click does this, wherever it lands; the rest concerns only clicks on the ribbon
        // while the backstage view is open.
        ribbon->LeaveKeyTips();
    }
    if (!m_pOpenBackstage || !GetRibbon() || target != m_pFrameRibbon->m_hWnd) {
        return false;
    }
    using Element = CZavuFrameRibbon::Element;
    // Found before the view is closed, because closing it can change what lies under the point.
    const Element element = GetRibbon()->GetElementKindAt(screen);
    if (element != Element::None && element != Element::CaptionButton) {
        m_pOpenBackstage->SendMessage(WM_CLOSE);
    }
    // The click on the backstage button is used up by closing the view. Passed on, it would reach
    // the button and could open the view again.
    return element == Element::BackstageButton;
}

void CZavuFrameImpl::ProcessClickForMenuBar(UINT message, HWND target) {
    CZavuMenuBar* const bar = m_pFrameMenuBar;
    if (!bar) {
        return;
    }
    // The user leaves the bar by clicking outside it, but not while one of its menus is down: that
    // click may be meant for the menu.
    const bool isLeft = target != bar->m_hWnd && !bar->GetDroppedDownMenu();
    if (bar->IsHiddenUntilAlt() && (isLeft || message == WM_NCLBUTTONDOWN)) {
        bar->HideIfShownByAlt();
    }
    if (isLeft && ::GetFocus() == bar->m_hWnd && !CZavuToolBar::bCustomizeMode) {
        bar->Deactivate();
    }
}

bool CZavuFrameImpl::PassClickToToolBar(CPoint screen, HWND target) {
    for (CZavuToolBar* const bar : CZavuToolBar::GetAllToolbars()) {
        if (!bar->m_hWnd || !bar->IsWindowVisible()) {
            continue;
        }
        CPoint point = screen;
        bar->ScreenToClient(&point);
        const CZavuToolbarButton* const button = bar->GetButton(bar->HitTest(point));
        // `target` must be the button's own control window. A button that is merely drawn has none
        // and gets its clicks from the toolbar anyway.
        if (button && button->GetHwnd() && button->GetHwnd() == target && button->rect.PtInRect(point)) {
            // The toolbar gets the click in its own client coordinates, as if the control did not
            // cover the button.
            bar->SendMessage(WM_LBUTTONDOWN, 0,
                             MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y)));
            return true;
        }
    }
    return false;
}

BOOL CZavuFrameImpl::ProcessMouseClick(UINT message, int x, int y, HWND target) {
    const CPoint screen(x, y);
    // The ribbon can end the matter here; the menu bar only tidies up and never takes the click.
    // Open menus come last.
    if (ProcessClickForRibbon(screen, target)) {
        return TRUE;
    }
    ProcessClickForMenuBar(message, target);
    // So that a combo box or an edit box of a toolbar can be dragged like any button.
    if (message == WM_LBUTTONDOWN && (CZavuToolBar::bCustomizeMode || IsDown(VK_MENU)) &&
        PassClickToToolBar(screen, target)) {
        return TRUE;
    }
    return CZavuPopupMenus::ProcessClick(screen, message);
}

// ---- moves and the wheel ----

BOOL CZavuFrameImpl::ProcessMouseMove(int x, int y) {
    return CZavuPopupMenus::ProcessMouseMove(CPoint(x, y));
}

BOOL CZavuFrameImpl::ProcessMouseWheel(WPARAM wParam, LPARAM lParam) {
    // Asked before the frame's enabled state, so a menu can still be scrolled over a disabled
    // frame.
    if (CZavuPopupMenus::GetActiveMenu()) {
        return CZavuPopupMenus::ProcessMouseWheel(wParam, lParam);
    }
    if (!m_pOwnerFrame->IsWindowEnabled()) {
        return FALSE;
    }
    if (const CZavuAppWorkspace* const workspace = GetAppWorkspace();
        workspace && workspace->m_bMouseWheelInInactiveWindow && CZavuGlobalUtils::ProcessMouseWheel(wParam, lParam)) {
        return TRUE;
    }
    // The open backstage view goes before the ribbon. With neither, the wheel is left untaken;
    // otherwise a nonzero answer from the window means that it used it.
    const CWnd* const target = m_pOpenBackstage     ? m_pOpenBackstage.Get()
                               : GetVisibleRibbon() ? m_pFrameRibbon.Get()
                                                    : nullptr;
    return target && target->SendMessage(WM_MOUSEWHEEL, wParam, lParam) != 0;
}
