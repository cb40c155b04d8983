#include "shell/wizard/HistoryCombo.h"

#include "platform/app/core/Handlers.h"
#include "platform/base/objects/Archive.h"

IMPLEMENT_SERIAL(CHistoryCombo, CComboBox, 0)

BEGIN_MESSAGE_MAP(CHistoryCombo, CComboBox)
ON_CONTROL_REFLECT(CBN_EDITUPDATE, OnEditUpdate)
END_MESSAGE_MAP()

BOOL CHistoryCombo::PreCreateWindow(CREATESTRUCT& create) {
    if (!m_bAllowSorted) {
        create.style &= ~static_cast<LONG>(CBS_SORT);
    }
    return CComboBox::PreCreateWindow(create);
}

int CHistoryCombo::AddToHistory(CString text) {
    text.Trim(u' ');
    const int place = InsertString(0, text.GetString());
    const int older = FindStringExact(0, text.GetString());
    if (older > 0) {
        DeleteString(static_cast<UINT>(older));
    }
    while (GetCount() > m_nMaxItems) {
        DeleteString(static_cast<UINT>(m_nMaxItems));
    }
    SetCurSel(0);
    return place;
}

int CHistoryCombo::SaveHistoryText() {
    CString text;
    GetWindowText(text);
    return text.IsEmpty() ? CB_ERR : AddToHistory(text);
}

void CHistoryCombo::Serialize(CArchive& archive) {
    CString text;
    if (archive.IsStoring()) {
        SaveHistoryText();
        const auto count = static_cast<WORD>(GetCount());
        archive << count;
        for (int item = 0; item < count; ++item) {
            GetLBText(item, text);
            archive << text;
        }
        GetWindowText(text);
        archive << text;
        return;
    }
    ResetContent();
    WORD count = 0;
    archive >> count;
    for (; count > 0; --count) {
        archive >> text;
        InsertString(-1, text.GetString());
    }
    archive >> text;
    const int item = FindStringExact(-1, text.GetString());
    if (item != CB_ERR) {
        SetCurSel(item);
    } else if (GetStyle() & CBS_DROPDOWN) {
        SetWindowText(text.GetString());
    } else {
        SetCurSel(-1);
    }
}

// ---- completing what is typed ----

BOOL CHistoryCombo::PreTranslateMessage(MSG* message) {
    if (message->message == WM_KEYDOWN) {
        m_bCompleteThisKey = message->wParam != VK_DELETE && message->wParam != VK_BACK;
    }
    return CComboBox::PreTranslateMessage(message);
}

void CHistoryCombo::OnEditUpdate() {
    if (!m_bAutoComplete || !m_bCompleteThisKey) {
        return;
    }
    CString typed;
    GetWindowText(typed);
    const int length = typed.GetLength();
    const DWORD selection = GetEditSel();
    const bool isKnown = selection != static_cast<DWORD>(CB_ERR);
    if (SelectString(-1, typed.GetString()) == CB_ERR) {
        SetWindowText(typed.GetString());
        if (isKnown) {
            SetEditSel(LOWORD(selection), HIWORD(selection));
        }
        return;
    }
    if (!isKnown || HIWORD(selection) >= length) {
        SetEditSel(length, -1);
    } else {
        SetEditSel(LOWORD(selection), HIWORD(selection));
    }
}
