/*
 * Runs a row of buttons by mouse, keyboard and screen reader, all of which end in the derived
 * class's PressButton. A button whose number is 0 is a separator and can be neither hit nor
 * pressed. The mouse presses in two steps, down and up over the same item. In keyboard mode the
 * hot item belongs to the keys that come in through HandleKey, and the pointer no longer moves it.
 */
#include "platform/bars/BaseToolBar.h"

#include "platform/app/core/Handlers.h"
#include "platform/base/text/Ampersands.h"
#include "platform/windows/input/HeldKeys.h"
#include "platform/windows/input/KeyInput.h"

IMPLEMENT_DYNAMIC(CMFCBaseToolBar, CBasePane)

BEGIN_MESSAGE_MAP(CMFCBaseToolBar, CBasePane)
ON_WM_MOUSEMOVE()
ON_WM_MOUSELEAVE()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONUP()
ON_WM_CAPTURECHANGED()
ON_WM_MOUSEACTIVATE()
END_MESSAGE_MAP()

int CMFCBaseToolBar::HitTest(CPoint point) const {
    for (int index = 0; index < GetCount(); ++index) {
        if (GetButton(index).m_nID != 0 && GetButton(index).m_rect.PtInRect(point)) {
            return index;
        }
    }
    return -1;
}

int CMFCBaseToolBar::Next(int from, int direction) const {
    const int count = GetCount();
    for (int step = 1; step <= count; ++step) {
        // Adding twice the count keeps the sum from going negative for starts from -1 to count.
        // With 5 items, going back from 0 gives (0 - 1 + 10) % 5 = 4; going forward from -1 gives
        // 0, and back from 5 gives 4. The last step comes back to a start within the row, so a
        // lone usable item finds itself. An empty bar skips the loop and its division.
        const int index = (from + step * direction + count * 2) % count;
        if (GetButton(index).m_nID != 0 && GetButton(index).m_bEnabled) {
            return index;
        }
    }
    return -1;
}

void CMFCBaseToolBar::SetHot(int index) {
    if (index == m_nHot) {
        return;
    }
    m_nHot = index;
    Invalidate();
    OnHotChanged();
    // Children are numbered from 1 for screen readers, as 0 means the bar itself. Only the
    // keyboard's moves are told as focus, not those of the pointer.
    if (m_bKeyboard && index >= 0) {
        ::NotifyWinEvent(EVENT_OBJECT_FOCUS, m_hWnd, OBJID_CLIENT, index + 1);
    }
}

// ---- mouse ----

void CMFCBaseToolBar::OnMouseMove(UINT, CPoint point) {
    const int item = HitTest(point);
    if (!m_bKeyboard) {
        SetHot(item >= 0 && GetButton(item).m_bEnabled ? item : -1);
    }
    // Windows drops the request once the pointer has left, so each move asks again.
    TRACKMOUSEEVENT request = {sizeof request, TME_LEAVE, m_hWnd, 0};
    ::TrackMouseEvent(&request);
}

void CMFCBaseToolBar::OnMouseLeave() {
    if (!m_bKeyboard && m_nPressed < 0) {
        SetHot(-1);
    }
}

void CMFCBaseToolBar::OnLButtonDown(UINT, CPoint point) {
    const int item = HitTest(point);
    if (item >= 0 && GetButton(item).m_bEnabled) {
        m_press.Begin(*this);
        m_nPressed = item;
        Invalidate();
    }
}

void CMFCBaseToolBar::OnLButtonUp(UINT, CPoint point) {
    // OnCaptureChanged sets m_nPressed to -1, so the index is copied before the press ends.
    const int pressed = m_nPressed;
    if (pressed < 0) {
        return;
    }
    m_press.End();
    // Letting go anywhere else calls the press off.
    if (HitTest(point) == pressed) {
        PressButton(pressed);
    }
}

void CMFCBaseToolBar::OnCaptureChanged(CWnd*) {
    m_nPressed = -1;
    Invalidate();
}

int CMFCBaseToolBar::OnMouseActivate(CWnd* desktop, UINT hit, UINT message) {
    CBasePane::OnMouseActivate(desktop, hit, message);
    // The keyboard stays with what the user is working on.
    return MA_ACTIVATE;
}

// ---- keyboard ----

void CMFCBaseToolBar::BeginKeyboard(int index) {
    // SetHot announces the focus only in keyboard mode, so the flag comes first.
    m_bKeyboard = TRUE;
    // An index outside the row or on a separator falls back to the first usable item.
    SetHot(index >= 0 && index < GetCount() && GetButton(index).m_nID != 0 ? index : Next(-1, 1));
    // With nothing to stand on, the mode ends at once; otherwise the frame would go on handing
    // keys to this bar.
    if (m_nHot < 0) {
        EndKeyboard();
    }
}

void CMFCBaseToolBar::EndKeyboard() {
    // Screen readers were told of a focus that Windows itself does not have, so they are led back
    // to the window that really has it. Outside keyboard mode there is nothing to take back.
    if (m_bKeyboard) {
        m_bKeyboard = FALSE;
        SetHot(-1);
        ::NotifyWinEvent(EVENT_OBJECT_FOCUS, ::GetFocus(), OBJID_CLIENT, CHILDID_SELF);
    }
}

int CMFCBaseToolBar::FindByLetter(WCHAR typed) const {
    // An item that fits an earlier letter wins over one that fits a later letter, wherever the two
    // stand in the row.
    for (const WCHAR letter : windows::LettersMeantBy(typed)) {
        for (int index = 0; index < GetCount(); ++index) {
            if (MnemonicOf(GetButton(index).m_strText) == letter) {
                return index;
            }
        }
    }
    return -1;
}

BOOL CMFCBaseToolBar::HandleKey(const MSG& message) {
    // Characters count as taken even when no item fits, so that none ends up in the window that
    // has the focus.
    if (message.message == WM_CHAR || message.message == WM_SYSCHAR) {
        if (const int item = FindByLetter(static_cast<WCHAR>(message.wParam)); item >= 0) {
            PressButton(item);
        }
        return TRUE;
    }
    if (message.message != WM_KEYDOWN && message.message != WM_SYSKEYDOWN) {
        return message.message == WM_KEYUP;
    }
    if (windows::IsSpent(message)) {
        return TRUE;
    }
    switch (message.wParam) {
        case VK_LEFT:
        case VK_RIGHT:
            SetHot(Next(m_nHot, message.wParam == VK_LEFT ? -1 : 1));
            return TRUE;
        case VK_HOME:
            SetHot(Next(-1, 1));
            return TRUE;
        case VK_END:
            SetHot(Next(GetCount(), -1));
            return TRUE;
        case VK_RETURN:
        case VK_SPACE:
        case VK_DOWN:
        case VK_UP: {
            const int pressed = m_nHot;
            PressButton(pressed);
            return TRUE;
        }
        // Alt and F10 arrive as WM_SYSKEYDOWN, which is why that message is let through above.
        case VK_ESCAPE:
        case VK_MENU:
        case VK_F10:
            EndKeyboard();
            return TRUE;
        // A taken message does not get to the program's loop, so it has to be translated here.
        default:
            // A letter comes back as a character.
            ::TranslateMessage(&message);
            return TRUE;
    }
}

// ---- screen readers ----

controls::AccessibleItem CMFCBaseToolBar::DescribeItem(int item) {
    if (item == kSelf) {
        return {};
    }
    const CMFCToolBarButton& button = GetButton(item);
    if (button.m_nID == 0) {
        return {.role = ROLE_SYSTEM_SEPARATOR, .place = button.m_rect};
    }
    LONG state = button.m_bEnabled ? STATE_SYSTEM_FOCUSABLE : STATE_SYSTEM_UNAVAILABLE;
    state |= button.m_bChecked ? STATE_SYSTEM_CHECKED : 0;
    state |= item == m_nHot ? STATE_SYSTEM_HOTTRACKED : 0;
    state |= item == FocusedItem() ? STATE_SYSTEM_FOCUSED : 0;
    return {.role = ROLE_SYSTEM_PUSHBUTTON,
            .state = state,
            .name = WithoutMnemonics(button.m_strText),
            .action = u"Press",
            .place = button.m_rect};
}

void CMFCBaseToolBar::ActOnItem(int item) {
    // A screen reader can name any item, so separators and disabled buttons are turned away here,
    // as the mouse handlers do for clicks.
    if (item != kSelf && GetButton(item).m_nID != 0 && GetButton(item).m_bEnabled) {
        PressButton(item);
    }
}
