#include "uilib/toolbars/ToolbarDropSource.h"

#include "platform/graphics/images/Icons.h"
#include "platform/windows/input/Input.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/toolbars/res/resource.h"

BOOL CZavuToolbarDropSource::OnBeginDrag(CWnd* window) {
    if (!m_hcurDelete) {
        m_hcurDelete = ::LoadCursor(ZavuModule(), MAKEINTRESOURCE(IDC_ZAVU_BUTTON_DELETE));
        m_hcurMove = ::LoadCursor(ZavuModule(), MAKEINTRESOURCE(IDC_ZAVU_BUTTON_MOVE));
        m_hcurCopy = ::LoadCursor(ZavuModule(), MAKEINTRESOURCE(IDC_ZAVU_BUTTON_COPY));
    }
    m_bHasBegun = TRUE;
    return COleDropSource::OnBeginDrag(window);
}

HRESULT CZavuToolbarDropSource::QueryContinueDrag(BOOL escapePressed, DWORD keys) {
    if (m_bDeleteMode && m_hcurDelete) {
        ::SetCursor(m_hcurDelete);
    }
    const HRESULT answer = COleDropSource::QueryContinueDrag(escapePressed, keys);
    // The other mouse button cancels too, and that must delete no button either.
    m_bEscapePressed = escapePressed || answer == DRAGDROP_S_CANCEL;
    return answer;
}

HRESULT CZavuToolbarDropSource::GiveFeedback(DROPEFFECT effect) {
    const HCURSOR cursor = effect == DROPEFFECT_COPY   ? m_hcurCopy
                           : effect == DROPEFFECT_MOVE ? m_hcurMove
                                                       : m_hcurDelete;
    if (!cursor) {
        return COleDropSource::GiveFeedback(effect);
    }
    ::SetCursor(cursor);
    return S_OK;
}
