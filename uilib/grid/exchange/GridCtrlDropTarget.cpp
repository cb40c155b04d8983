#include "uilib/grid/exchange/GridCtrlDropTarget.h"

#include "uilib/grid/GridCtrl.h"

DROPEFFECT CZavuGridCtrlDropTarget::OnDragEnter(CWnd*, COleDataObject* data, DWORD keyState, CPoint point) {
    return m_Grid.OnDragEnter(data, keyState, point);
}

DROPEFFECT CZavuGridCtrlDropTarget::OnDragOver(CWnd*, COleDataObject* data, DWORD keyState, CPoint point) {
    return m_Grid.OnDragOver(data, keyState, point);
}

DROPEFFECT CZavuGridCtrlDropTarget::OnDropEx(CWnd*, COleDataObject* data, DROPEFFECT effect, DROPEFFECT, CPoint point) {
    return m_Grid.OnDrop(data, effect, point) ? effect : DROPEFFECT_NONE;
}

void CZavuGridCtrlDropTarget::OnDragLeave(CWnd*) {
    m_Grid.OnDragLeave();
}

DROPEFFECT CZavuGridCtrlDropTarget::OnDragScroll(CWnd*, DWORD keyState, CPoint point) {
    return m_Grid.OnDragScroll(keyState, point);
}
