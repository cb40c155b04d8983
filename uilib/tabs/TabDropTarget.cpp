#include "uilib/tabs/TabDropTarget.h"

#include <algorithm>
#include <string_view>

#include "platform/windows/transfer/Clipboard.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/tabs/BaseTabWnd.h"

namespace {

/// Toolbars end the name of their format with a number of their own.
bool IsButtonFormat(CLIPFORMAT format) {
    WCHAR name[64] = {};
    ::GetClipboardFormatName(format, name, std::size(name));
    return std::u16string_view(name).starts_with(u"DOVAvudaveButton");
}

bool IsButtonDrag(const COleDataObject* data) {
    return CZavuPopupMenus::IsCustomizing() && data && data->m_lpDataObject &&
           std::ranges::any_of(data->m_lpDataObject->Formats(), IsButtonFormat);
}

}  // namespace

BOOL CZavuTabDropTarget::Register(CZavuBaseTabWnd* owner) {
    m_pOwner = owner;
    return COleDropTarget::Register(owner);
}

DROPEFFECT CZavuTabDropTarget::OnDragEnter(CWnd*, COleDataObject* data, DWORD keys, CPoint point) {
    return IsButtonDrag(data) ? m_pOwner->OnDragEnter(data, keys, point) : DROPEFFECT_NONE;
}

DROPEFFECT CZavuTabDropTarget::OnDragOver(CWnd*, COleDataObject* data, DWORD keys, CPoint point) {
    if (IsButtonDrag(data)) {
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
    return IsButtonDrag(data) && m_pOwner->OnDrop(data, effect, point) ? effect : DROPEFFECT_NONE;
}
