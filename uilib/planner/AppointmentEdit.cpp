#include "uilib/planner/AppointmentEdit.h"

#include "platform/controls/edit/TypingInPlace.h"
#include "uilib/planner/PlannerManagerCtrl.h"

BEGIN_MESSAGE_MAP(CZavuAppointmentEdit, CEdit)
ON_CONTROL_REFLECT(EN_KILLFOCUS, OnFocusLost)
END_MESSAGE_MAP()

BOOL CZavuAppointmentEdit::PreTranslateMessage(MSG* message) {
    if (CEdit::PreTranslateMessage(message)) {
        return TRUE;
    }
    // Not the release of a key: that of the Enter which opened the box would close it again.
    const WPARAM key = message->wParam;
    if (message->message != WM_KEYDOWN || (key != VK_RETURN && key != VK_TAB && key != VK_ESCAPE)) {
        return FALSE;
    }
    m_pAppointment->OnEndEdit(key == VK_ESCAPE);
    return TRUE;
}

void CZavuAppointmentEdit::OnFocusLost() {
    if (GetKeyboardOwner() != m_hWnd) {
        m_pAppointment->OnEndEdit(FALSE);
    }
}

void CZavuAppointmentEdit::ShowText(const CString& text) {
    SetWindowText(text);
    GetWindowText(m_strShown);
    SetSel(m_strShown.GetLength(), m_strShown.GetLength());
}

bool CZavuAppointmentEdit::IsChanged() const {
    CString text;
    GetWindowText(text);
    return text != m_strShown;
}

// ---- the appointment's side ----

BOOL CZavuAppointment::OnEdit(CWnd* owner) {
    if (!owner || !m_bSelected || m_pWndInPlace) {
        return FALSE;
    }
    if (m_rectEdit.IsRectEmpty()) {
        AdjustEditRect(GetVisibleDrawRect().CenterPoint());
    }
    m_pWndInPlace = CreateEditCtrl(owner);
    if (!m_pWndInPlace) {
        return FALSE;
    }
    m_pWndInPlace->ShowText(m_strDescription);
    return TRUE;
}

CZavuAppointmentEdit* CZavuAppointment::CreateEditCtrl(CWnd* owner) {
    if (m_pWndInPlace || !owner) {
        return nullptr;
    }
    const auto* const planner = dynamic_cast<const CZavuPlannerManagerCtrl*>(owner);
    const bool isTall = planner && planner->GetCurrentView()->GetRowHeight() < m_rectEdit.Height();
    auto editor = std::make_unique<CZavuAppointmentEdit>(this);
    // A box for a single line would drop the others.
    const bool hasLines = isTall || m_strDescription.FindOneOf(u"\r\n") >= 0;
    const DWORD style = WS_CHILD | WS_VISIBLE | (hasLines ? ES_MULTILINE | ES_AUTOVSCROLL : ES_AUTOHSCROLL);
    if (!editor->Create(style, m_rectEdit, owner, kEditorId)) {
        return nullptr;
    }
    editor->SendMessage(WM_SETFONT, static_cast<WPARAM>(owner->SendMessage(WM_GETFONT)), TRUE);
    typing_in_place::Begin(*editor);
    editor->SetFocus();
    return editor.release();
}

BOOL CZavuAppointment::OnEndEdit(BOOL cancel) {
    if (!m_pWndInPlace) {
        return FALSE;
    }
    CString text;
    m_pWndInPlace->GetWindowText(text);
    const bool isChanged = m_pWndInPlace->IsChanged();
    const CZavuWeakPtr<CWnd> parent = m_pWndInPlace->GetParent();
    const bool hadFocus = ::GetFocus() == m_pWndInPlace->m_hWnd;
    // The box goes first: the planner's owner may do anything while it is asked.
    DestroyEditCtrl();
    if (hadFocus && parent) {
        parent->SetFocus();
    }

    if (!cancel && isChanged) {
        const CString formerText = std::exchange(m_strDescription, text);
        const BOOL wasException = m_bRecurrenceException;
        SetRecurrenceException(TRUE);
        auto* const planner = dynamic_cast<CZavuPlannerManagerCtrl*>(parent.Get());
        if (planner && !planner->UpdateAppointment(this, m_dtStart, FALSE, FALSE)) {
            m_strDescription = formerText;
            m_bRecurrenceException = wasException;
        }
    }
    if (parent) {
        parent->RedrawWindow();
    }
    return TRUE;
}

void CZavuAppointment::DestroyEditCtrl() {
    // Destruction takes the focus away; the notice of that must find no editor.
    if (const std::unique_ptr<CZavuAppointmentEdit> editor{std::exchange(m_pWndInPlace, nullptr)}) {
        editor->DestroyWindow();
    }
}
