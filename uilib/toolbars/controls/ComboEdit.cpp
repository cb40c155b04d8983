#include "uilib/toolbars/controls/ComboEdit.h"

#include "platform/app/core/Handlers.h"
#include "platform/windows/input/HeldKeys.h"
#include "platform/windows/input/KeptFocus.h"
#include "uilib/toolbars/controls/ToolbarComboBoxButton.h"

BEGIN_MESSAGE_MAP(CZavuComboEdit, CZavuHostedEdit)
ON_WM_SETFOCUS()
ON_WM_KILLFOCUS()
ON_CONTROL_REFLECT_EX(EN_CHANGE, OnChange)
END_MESSAGE_MAP()

CZavuComboEdit::CZavuComboEdit(CZavuToolbarComboBoxButton& button) : CZavuHostedEdit(button), m_combo(button) {}

void CZavuComboEdit::OnSetFocus(CWnd* former) {
    CZavuHostedEdit::OnSetFocus(former);
    m_combo.NotifyCommand(CBN_SETFOCUS);
}

void CZavuComboEdit::OnKillFocus(CWnd* next) {
    CZavuHostedEdit::OnKillFocus(next);
    // The hidden box never had the keyboard, and would not notice that it has gone.
    if (m_combo.IsListOpen() && !m_combo.IsOwnerOf(next ? next->m_hWnd : nullptr)) {
        m_combo.GetComboBox()->ShowDropDown(FALSE);
    }
    m_combo.NotifyCommand(CBN_KILLFOCUS);
}

BOOL CZavuComboEdit::OnChange() {
    m_combo.NotifyCommand(CBN_EDITCHANGE);
    return CZavuHostedEdit::OnChange();
}

BOOL CZavuComboEdit::PreTranslateMessage(MSG* message) {
    if (message->message == WM_MOUSEWHEEL && m_combo.IsListOpen()) {
        ::SendMessage(m_combo.GetHwnd(), WM_MOUSEWHEEL, message->wParam, message->lParam);
        return TRUE;
    }
    const bool isPlainKey =
        message->message == WM_KEYDOWN && ::GetKeyState(VK_MENU) >= 0 && ::GetKeyState(VK_CONTROL) >= 0;
    const bool isAltArrow =
        message->message == WM_SYSKEYDOWN && (message->wParam == VK_DOWN || message->wParam == VK_UP);
    return ((isPlainKey || isAltArrow) && m_combo.GetHwnd() && TakeKey(*message)) ||
           CZavuHostedEdit::PreTranslateMessage(message);
}

bool CZavuComboEdit::TakeKey(const MSG& message) {
    const WPARAM key = message.wParam;
    const bool isArrow = key == VK_UP || key == VK_DOWN;
    const bool opensAndCloses = key == VK_F4 || (isArrow && message.message == WM_SYSKEYDOWN);
    const bool isLeap = key == VK_PRIOR || key == VK_NEXT || key == VK_HOME || key == VK_END;
    CComboBox* const box = m_combo.GetComboBox();
    if (opensAndCloses && windows::IsSpent(message)) {
        return true;
    }
    if (m_combo.IsListOpen() && opensAndCloses) {
        box->SendMessage(message.message, key, message.lParam);
    } else if (m_combo.IsListOpen() && (isArrow || isLeap || key == VK_RETURN || key == VK_ESCAPE)) {
        box->SendMessage(WM_KEYDOWN, key, message.lParam);
    } else if (isArrow || opensAndCloses) {
        m_combo.OpenList();
    } else if (key == VK_RETURN && GetOwner()) {
        m_combo.TakeTyped();
        GetOwner()->PostMessage(WM_COMMAND, m_combo.nCommandId, reinterpret_cast<LPARAM>(box->m_hWnd));
        windows::ReturnKeyboard();
    } else {
        return false;
    }
    return true;
}
