#include "uilib/planner/PlannerDropSource.h"

#include "platform/app/core/Wnd.h"

HRESULT CZavuPlannerDropSource::QueryContinueDrag(BOOL escapePressed, DWORD keyState) {
    m_bEscapePressed = escapePressed;
    return COleDropSource::QueryContinueDrag(escapePressed, keyState);
}

HRESULT CZavuPlannerDropSource::GiveFeedback(DROPEFFECT effect) {
    const HCURSOR cursor = effect == DROPEFFECT_COPY ? m_hcurCopy : effect == DROPEFFECT_MOVE ? m_hcurMove : nullptr;
    if (!cursor) {
        return COleDropSource::GiveFeedback(effect);
    }
    ::SetCursor(cursor);
    return S_OK;
}

BOOL CZavuPlannerDropSource::OnBeginDrag(CWnd* window) {
    m_bDragStarted = COleDropSource::OnBeginDrag(window);
    return m_bDragStarted;
}

void CZavuPlannerDropSource::Empty() {
    m_bEscapePressed = m_bDragStarted = FALSE;
    for (HCURSOR* const cursor : {&m_hcurMove, &m_hcurCopy}) {
        if (*cursor) {
            ::DestroyCursor(std::exchange(*cursor, nullptr));
        }
    }
}
