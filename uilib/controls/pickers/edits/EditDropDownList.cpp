#include "uilib/controls/pickers/edits/EditDropDownList.h"

#include "uilib/controls/edits/Edit.h"

IMPLEMENT_DYNAMIC(CZavuEditDropDownList, CZavuDropDownList)

CZavuEditDropDownList::CZavuEditDropDownList(CZavuEdit* edit) : CZavuDropDownList(edit) {}

BOOL CZavuEditDropDownList::HasSameItems(const CStringList& texts) {
    POSITION position = texts.GetHeadPosition();
    for (int index = 0; index < GetCount(); ++index) {
        CString text;
        GetItemText(index, text);
        if (!position || texts.GetNext(position) != text) {
            return FALSE;
        }
    }
    return position == nullptr;
}

void CZavuEditDropDownList::OnChooseItem(UINT command) {
    CString text;
    GetItemText(IndexOf(command), text);
    if (auto* const edit = dynamic_cast<CZavuEdit*>(m_pEdit.Get())) {
        edit->TakeProposal(text);
    }
}
