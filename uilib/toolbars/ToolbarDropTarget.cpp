#include "uilib/toolbars/ToolbarDropTarget.h"

#include "platform/app/transfer/OleDataObject.h"
#include "uilib/toolbars/ToolBar.h"

namespace {

bool IsWelcome(const COleDataObject* data) {
    return CZavuToolBar::bCustomizeMode &&
           data->IsDataAvailable(static_cast<CLIPFORMAT>(CZavuToolbarButton::GetClipboardFormat()));
}

}  // namespace

BOOL CZavuToolbarDropTarget::Register(CZavuToolBar* owner) {
    m_pOwner = owner;
    return COleDropTarget::Register(owner);
}

DROPEFFECT CZavuToolbarDropTarget::OnDragEnter(CWnd*, COleDataObject* data, DWORD keys, CPoint point) {
    return IsWelcome(data) ? m_pOwner->OnDragEnter(data, keys, point) : DROPEFFECT_NONE;
}

DROPEFFECT CZavuToolbarDropTarget::OnDragOver(CWnd*, COleDataObject* data, DWORD keys, CPoint point) {
    return IsWelcome(data) ? m_pOwner->OnDragOver(data, keys, point) : DROPEFFECT_NONE;
}

void CZavuToolbarDropTarget::OnDragLeave(CWnd*) {
    m_pOwner->OnDragLeave();
}

BOOL CZavuToolbarDropTarget::OnDrop(CWnd*, COleDataObject* data, DROPEFFECT effect, CPoint point) {
    return IsWelcome(data) && m_pOwner->OnDrop(data, effect, point);
}
