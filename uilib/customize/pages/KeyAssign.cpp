#include "uilib/customize/pages/KeyAssign.h"

#include <algorithm>
#include <initializer_list>

#include "platform/app/core/Handlers.h"
#include "platform/windows/input/HeldKeys.h"
#include "platform/windows/input/Input.h"
#include "uilib/foundation/KeyHelper.h"

namespace {

/// Keys that are pressed with the desktop's own one never come to a program as a shortcut.
bool IsForDesktop(WPARAM key) {
    return std::ranges::any_of(std::initializer_list<int>{VK_LWIN, VK_RWIN},
                               [key](int own) { return key == static_cast<WPARAM>(own) || ::GetKeyState(own) < 0; });
}

}  // namespace

IMPLEMENT_DYNAMIC(CKeyAssign, CEdit)

BEGIN_MESSAGE_MAP(CKeyAssign, CEdit)
ON_WM_KILLFOCUS()
END_MESSAGE_MAP()

void CKeyAssign::ClearKey() {
    m_key = {};
    m_bIsDefined = FALSE;
    if (m_hWnd) {
        SetWindowText(u"");
    }
}

void CKeyAssign::OnKillFocus(CWnd* next) {
    m_bIsArmed = false;
    CEdit::OnKillFocus(next);
}

BOOL CKeyAssign::PreTranslateMessage(MSG* message) {
    switch (message->message) {
        case WM_LBUTTONDOWN:
        case WM_RBUTTONDOWN:
        case WM_MBUTTONDOWN:
            m_bIsArmed = true;
            SetFocus();
            return TRUE;
        case WM_KEYDOWN:
        case WM_SYSKEYDOWN:
        case WM_KEYUP:
        case WM_SYSKEYUP:
            return TakeKey(*message) || CEdit::PreTranslateMessage(message);
        default:
            return CEdit::PreTranslateMessage(message);
    }
}

bool CKeyAssign::TakeKey(const MSG& message) {
    constexpr BYTE kModifiers = FSHIFT | FCONTROL | FALT;
    const bool isPressed = message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN;
    if (isPressed && IsForDesktop(message.wParam)) {
        return true;  // what is there stays, whatever the user looks up meanwhile
    }
    if (isPressed && m_bIsDefined && !windows::IsRepeated(message.lParam)) {
        ClearKey();
    }
    if (!m_bIsDefined) {
        // What is held counts, also from before another key that was a slip.
        SetModifierFlag(FSHIFT, ::GetKeyState(VK_SHIFT) < 0);
        SetModifierFlag(FCONTROL, ::GetKeyState(VK_CONTROL) < 0);
        SetModifierFlag(FALT, ::GetKeyState(VK_MENU) < 0);
        const WPARAM key = message.wParam;
        if (key != VK_SHIFT && key != VK_CONTROL && key != VK_MENU) {
            // The release of the key that brought the focus here is none of the shortcut, nor is any other.
            if (!std::exchange(m_bIsArmed, true) || !isPressed) {
                return true;
            }
            m_key.key = static_cast<WORD>(key);
            m_key.fVirt |= FVIRTKEY;
            m_bIsDefined = TRUE;
        }
    }
    if ((m_key.fVirt & FVIRTKEY) && !(m_key.fVirt & kModifiers)) {
        if (m_key.key == VK_TAB || m_key.key == VK_ESCAPE) {
            const bool isEscape = m_key.key == VK_ESCAPE;
            ClearKey();
            return isEscape;
        }
    }
    CString name;
    CZavuKeyHelper(&m_key).Format(name);
    SetWindowText(name);
    return true;
}
