// What drops down from the library's edit box: proposals for its text, a calculator, a dialog.

#include <utility>

#include "uilib/controls/SafeHwnd.h"
#include "uilib/controls/edits/Edit.h"

// ---- proposals ----

BOOL CZavuEdit::OnFillAutoCompleteList(const CString&, CStringList& proposals) {
    ::SendMessage(SafeHwnd(GetOwner()), ROVA_EDIT_ON_FILL_AUTOCOMPLETE_LIST, static_cast<WPARAM>(GetDlgCtrlID()),
                  reinterpret_cast<LPARAM>(&proposals));
    return !proposals.IsEmpty();
}

bool CZavuEdit::UpdateProposals() {
    CString text;
    GetWindowText(text);
    CStringList proposals;
    const HWND window = m_hWnd;
    const bool hasProposals = (GetStyle() & ES_MULTILINE) == 0 && OnFillAutoCompleteList(text, proposals);
    if (::IsWindow(window)) {
        hasProposals ? OpenProposalList(proposals) : CloseProposalList();
    }
    return hasProposals;
}

void CZavuEdit::OpenProposalList(const CStringList&) {
    // TODO(toolbars): show them in a CZavuEditDropDownList, unless the open one has the same.
}

void CZavuEdit::CloseProposalList() {
    // TODO(toolbars): destroy the list.
}

void CZavuEdit::OnKeyDown(UINT key, UINT, UINT) {
    // TODO(toolbars): while the list is open, Up and Down are its own.
    const HWND window = m_hWnd;
    if ((key != VK_DOWN || !UpdateProposals()) && ::IsWindow(window)) {
        Default();
    }
}

void CZavuEdit::OnCancelMode() {
    Default();
    CloseProposalList();
}

// ---- calculator and dialog ----

void CZavuEdit::ToggleCalculator() {
    // TODO(pickers): open or close the calculator's popup, and close it when this box is destroyed.
    SetFocus();
}

void CZavuEdit::ToggleDialog() {
    if (SafeHwnd(m_pPopupDlg)) {
        ClosePopup(FALSE, nullptr);
        return;
    }
    // TODO(toolbars): open a CZavuDlgPopupMenu, keep its dialog in m_pPopupDlg and hand that a CZavuParentEditPtr.
}

void CZavuEdit::ClosePopup(BOOL, void*) {
    if (const HWND dialog = SafeHwnd(std::exchange(m_pPopupDlg, nullptr))) {
        ::PostMessage(::GetParent(dialog), WM_CLOSE, 0, 0);
    }
}
