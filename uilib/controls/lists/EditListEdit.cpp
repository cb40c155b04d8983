#include "uilib/controls/lists/EditListEdit.h"

#include "platform/app/core/Handlers.h"
#include "uilib/controls/lists/EditListBase.h"

BEGIN_MESSAGE_MAP(CZavuEditListEdit, CZavuEdit)
ON_WM_WINDOWPOSCHANGING()
END_MESSAGE_MAP()

void CZavuEditListEdit::SetParentList(CZavuEditListBase* list, BOOL inPlace) {
    m_pOwnerList = list;
    m_bInPlace = inPlace;
}

void CZavuEditListEdit::OnBrowse() {
    if (!m_pOwnerList) {
        return;
    }
    const CZavuWeakPtr list(m_pOwnerList);
    list->OnBrowse();
    if (list) {
        list->SetFocus();
    }
}

void CZavuEditListEdit::OnWindowPosChanging(LPWINDOWPOS position) {
    if (m_bInPlace) {
        position->flags = (position->flags | SWP_NOSIZE) & ~SWP_FRAMECHANGED;
    }
    Default();
}
