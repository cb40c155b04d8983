#include "uilib/tabs/TabDropTarget.h"

#include "uilib/controls/PopupMenus.h"
#include "uilib/tabs/BaseTabWnd.h"

BOOL CZavuTabDropTarget::Register(CZavuBaseTabWnd* owner) {
    m_pOwner = owner;
    return COleDropTarget::Register(owner);
}

DROPEFFECT CZavuTabDropTarget::OnDragEnter(CWnd*, COleDataObject* data, DWORD keys, CPoint point) {
    return CZavuPopupMenus::IsButtonDrag(data) ? m_pOwner->OnDragEnter(data, keys, point) : DROPEFFECT_NONE;
}

DROPEFFECT CZavuTabDropTarget::OnDragOver(CWnd*, COleDataObject* data, DWORD keys, CPoint point) {
    if (CZavuPopupMenus::IsButtonDrag(data)) {
        return m_pOwner->OnDragOver(data, keys, point);
    }
    const int tab = m_pOwner->GetTabFromPoint(point);
    if (tab >= 0 && tab != m_pOwner->GetActiveTab()) {
        m_pOwner->SetActiveTab(tab);
    }
    return DROPEFFECT_NONE;
}

void CZavuTabDropTarget::OnDragLeave(CWnd*) {
    m_pOwner->OnDragLeave();
}

DROPEFFECT CZavuTabDropTarget::OnDropEx(CWnd*, COleDataObject* data, DROPEFFECT effect, DROPEFFECT, CPoint point) {
    return CZavuPopupMenus::IsButtonDrag(data) && m_pOwner->OnDrop(data, effect, point) ? effect : DROPEFFECT_NONE;
}
