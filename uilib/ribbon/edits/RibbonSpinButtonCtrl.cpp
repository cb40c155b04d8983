/*
 * Turns a click on the spin buttons into a new number for the ribbon edit and a command with the
 * reason NotifySpin. It counts from the text in the buddy, so that a number just typed is taken
 * into account.
 */
#include "uilib/ribbon/edits/RibbonSpinButtonCtrl.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/base/text/UserNumber.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/edits/RibbonEditCtrl.h"

IMPLEMENT_DYNAMIC(CZavuRibbonSpinButtonCtrl, CZavuSpinButtonCtrl)

BEGIN_MESSAGE_MAP(CZavuRibbonSpinButtonCtrl, CZavuSpinButtonCtrl)
ON_NOTIFY_REFLECT_EX(UDN_DELTAPOS, OnDeltaPos)
ON_WM_MOUSELEAVE()
END_MESSAGE_MAP()

CZavuRibbonSpinButtonCtrl::CZavuRibbonSpinButtonCtrl(CZavuRibbonEdit* edit) : pEdit(edit) {}

BOOL CZavuRibbonSpinButtonCtrl::PreTranslateMessage(MSG* message) {
    if (message->message == WM_LBUTTONDOWN) {
        // What another edit was being given comes first.
        auto* const edited = dynamic_cast<CZavuRibbonEditCtrl*>(CWnd::GetFocus());
        // The buddy's own editing goes on, as its buttons belong to it.
        if (edited && edited != GetBuddy()) {
            edited->EndEditing(GetBuddy());
        }
    }
    return m_hWnd && CZavuSpinButtonCtrl::PreTranslateMessage(message);
}

/// Counts by itself: the control would write to the first of all windows with the command's number.
BOOL CZavuRibbonSpinButtonCtrl::OnDeltaPos(NMHDR* header, LRESULT* result) {
    *result = TRUE;
    CZavuRibbonEdit* const edit = pEdit;
    if (!edit || !GetBuddy()) {
        return TRUE;
    }
    int first = 0;
    int last = 0;
    GetRange32(first, last);
    const auto& step = *reinterpret_cast<const NMUPDOWN*>(header);
    CString text = windows::TextOf(*GetBuddy());
    const std::optional<LONGLONG> shown = NumberToCountFrom(text.View(), GetPos32());
    // A text that is no number to count from stays as it is, and no command is sent.
    if (!shown) {
        ::MessageBeep(0);
        return TRUE;
    }
    // Added as LONGLONG, so that a step past the int range is clamped and does not wrap. The range
    // may be given upside down: from 10 to 0, with 9 shown and a step of 3, 12 becomes 10.
    const int next =
        static_cast<int>(std::clamp<LONGLONG>(*shown + step.iDelta, std::min(first, last), std::max(first, last)));
    SetPos32(next);
    text.Format(u"%d", next);
    edit->nNotifyReason = CZavuRibbonEdit::NotifySpin;
    edit->SetEditText(text);
    edit->NotifyCommand(TRUE);
    return TRUE;
}

void CZavuRibbonSpinButtonCtrl::OnMouseLeave() {
    CZavuSpinButtonCtrl::OnMouseLeave();
    CZavuRibbonEdit::PassMouseLeave(GetParent());
}
