#include "uilib/controls/lists/EditListBox.h"

#include <cstdlib>

#include "platform/app/core/Handlers.h"

namespace {

constexpr UINT kListId = 1;
constexpr UINT kChosen = LVIS_SELECTED | LVIS_FOCUSED;

}  // namespace

IMPLEMENT_DYNAMIC(CZavuEditListBox, CZavuEditListBase)

BEGIN_MESSAGE_MAP(CZavuEditListBox, CZavuEditListBase)
ON_NOTIFY(LVN_GETDISPINFO, kListId, OnGetDisplayInfo)
ON_NOTIFY(LVN_ENDLABELEDIT, kListId, OnEndLabelEdit)
ON_NOTIFY(LVN_KEYDOWN, kListId, OnListKeyDown)
ON_NOTIFY(LVN_ITEMCHANGED, kListId, OnItemChanged)
ON_NOTIFY(NM_DBLCLK, kListId, OnDoubleClick)
END_MESSAGE_MAP()

CWnd* CZavuEditListBox::CreateList() {
    if (!m_hWnd || GetListHwnd()) {
        return nullptr;
    }
    constexpr DWORD kStyle =
        WS_CHILD | WS_VISIBLE | LVS_REPORT | LVS_SINGLESEL | LVS_SHOWSELALWAYS | LVS_EDITLABELS | LVS_NOCOLUMNHEADER;
    CString caption;
    GetWindowText(caption);
    m_pList = std::make_unique<CZavuListCtrl>();
    m_pList->m_bLookStyle = m_bLookStyle;
    if (!m_pList->CreateEx(WS_EX_CLIENTEDGE, WC_LISTVIEW, caption, kStyle, CRect(), this, kListId)) {
        return nullptr;
    }
    m_pList->SetExtendedStyle(LVS_EX_FULLROWSELECT);
    m_pList->InsertColumn(0, u"");
    return m_pList.get();
}

void CZavuEditListBox::AdjustColumnWidth() {
    if (GetListHwnd()) {
        CRect client;
        m_pList->GetClientRect(&client);
        m_pList->SetColumnWidth(0, client.Width());
    }
}

// ---- items ----

int CZavuEditListBox::AddItem(const CString& text, DWORD_PTR data, int index) {
    if (!GetListHwnd()) {
        return -1;
    }
    const int row = m_pList->InsertItem(LVIF_TEXT | LVIF_IMAGE | LVIF_PARAM, index < 0 ? GetCount() : index, text, 0, 0,
                                        I_IMAGECALLBACK, static_cast<LPARAM>(data));
    AdjustColumnWidth();
    if (row == 0) {
        SelectItem(row);
    }
    return row;
}

BOOL CZavuEditListBox::RemoveItem(int index) {
    const bool wasSelected = index == GetSelItem();
    if (!GetListHwnd() || !m_pList->DeleteItem(index)) {
        return FALSE;
    }
    AdjustColumnWidth();
    if (wasSelected && GetCount() > 0) {
        SelectItem(std::min(index, GetCount() - 1));
    } else if (wasSelected) {
        OnSelectionChanged();  // a row that goes does not tell that it was selected
    }
    return TRUE;
}

BOOL CZavuEditListBox::SelectItem(int index) {
    if (index < 0 || index >= GetCount()) {
        return FALSE;
    }
    m_pList->EnsureVisible(index, FALSE);
    return m_pList->SetItemState(index, kChosen, kChosen);
}

CString CZavuEditListBox::GetItemText(int index) const {
    return GetListHwnd() ? m_pList->GetItemText(index, 0) : CString();
}

void CZavuEditListBox::SetItemText(int index, const CString& text) {
    if (GetListHwnd()) {
        m_pList->SetItemText(index, 0, text);
    }
}

void CZavuEditListBox::SetItemData(int index, DWORD_PTR data) {
    if (GetListHwnd()) {
        m_pList->SetItemData(index, data);
    }
}

BOOL CZavuEditListBox::EditItem(int index) {
    m_editor.SetParentList(nullptr, FALSE);
    const auto editor =
        reinterpret_cast<HWND>(::SendMessage(GetListHwnd(), LVM_EDITLABEL, static_cast<WPARAM>(index), 0));
    if (!editor || !m_editor.SubclassWindow(editor)) {
        return FALSE;
    }
    m_editor.EnableBrowseButton(m_bEditorBrowse, u"...");
    m_editor.SendMessage(ROVA_ONSETCONTROLVMMODE, static_cast<WPARAM>(m_bLookStyle));
    CRect label;
    CRect place;
    m_pList->GetItemRect(index, &label, LVIR_LABEL);
    m_editor.GetWindowRect(&place);
    m_editor.SetWindowPos(nullptr, 0, 0, label.Width(), place.Height(), SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    m_editor.SetParentList(this, TRUE);
    EnableButtons(false);
    return TRUE;
}

// ---- what the list tells ----

void CZavuEditListBox::OnGetDisplayInfo(NMHDR* header, LRESULT* result) {
    LVITEM& item = reinterpret_cast<NMLVDISPINFO*>(header)->item;
    if (item.mask & LVIF_IMAGE) {
        item.iImage = OnGetImage(&item);
    }
    *result = 0;
}

void CZavuEditListBox::OnEndLabelEdit(NMHDR* header, LRESULT* result) {
    *result = 0;
    const LVITEM& item = reinterpret_cast<const NMLVDISPINFO*>(header)->item;
    EndEditing(item.iItem, item.pszText);
}

void CZavuEditListBox::OnListKeyDown(NMHDR* header, LRESULT* result) {
    *result = 0;
    HandleKey(reinterpret_cast<const NMLVKEYDOWN*>(header)->wVKey);
}

void CZavuEditListBox::OnItemChanged(NMHDR* header, LRESULT* result) {
    *result = 0;
    const auto& change = *reinterpret_cast<const NMLISTVIEW*>(header);
    if ((change.uChanged & LVIF_STATE) && ((change.uOldState ^ change.uNewState) & LVIS_SELECTED)) {
        OnSelectionChanged();
    }
}

void CZavuEditListBox::OnDoubleClick(NMHDR*, LRESULT* result) {
    *result = 0;
    if (GetSelItem() >= 0) {
        EditItem(GetSelItem());
    } else if (m_standardButtons & kButtonNew) {
        CreateNewItem();
    }
}

// ---- a click on the selected row ----

BOOL CZavuEditListBox::PreTranslateMessage(MSG* message) {
    CPoint point = message->pt;
    ::ScreenToClient(GetListHwnd(), &point);
    if (message->message == WM_LBUTTONDOWN && message->hwnd == GetListHwnd() && BeginLabelClick(point)) {
        return TRUE;
    }
    if (message->message == WM_LBUTTONUP && m_labelPress) {
        EndLabelClick(point);
        return TRUE;
    }
    return CZavuEditListBase::PreTranslateMessage(message);
}

bool CZavuEditListBox::BeginLabelClick(CPoint point) {
    UINT part = 0;
    const int row = m_pList->HitTest(point, &part);
    if (::GetFocus() != GetListHwnd() || m_editor.m_hWnd || row < 0 || !(part & LVHT_ONITEMLABEL) ||
        m_pList->GetItemState(row, kChosen) != kChosen) {
        return false;
    }
    m_labelPress.Begin(m_hWnd, point);
    return true;
}

void CZavuEditListBox::EndLabelClick(CPoint point) {
    const CSize moved = point - m_labelPress.GetPart();
    m_labelPress.End();
    const int row = m_pList->HitTest(point);
    if (row >= 0 && std::abs(moved.cx) < ::GetSystemMetrics(SM_CXDRAG) &&
        std::abs(moved.cy) < ::GetSystemMetrics(SM_CYDRAG)) {
        EditItem(row);
    }
}
