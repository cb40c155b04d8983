#include "uilib/planner/PlannerDropTarget.h"

#include "platform/base/time/Clock.h"
#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/calendar/Calendar.h"

BOOL CZavuPlannerDropTarget::Register(CZavuPlannerManagerCtrl* planner) {
    m_pPlanner = planner;
    m_pCalendar = nullptr;
    return COleDropTarget::Register(planner);
}

BOOL CZavuPlannerDropTarget::Register(CZavuCalendar* calendar) {
    m_pPlanner = nullptr;
    m_pCalendar = calendar;
    return COleDropTarget::Register(calendar);
}

DROPEFFECT CZavuPlannerDropTarget::OnDragEnter(CWnd*, COleDataObject* data, DWORD keyState, CPoint point) {
    if (!CZavuPlannerManagerCtrl::IsPlannerDataAvailable(data) || (!m_pPlanner && !m_pCalendar)) {
        return DROPEFFECT_NONE;
    }
    return m_pPlanner ? m_pPlanner->OnDragEnter(data, keyState, point)
                      : m_pCalendar->OnDragEnter(data, keyState, point);
}

DROPEFFECT CZavuPlannerDropTarget::OnDragOver(CWnd*, COleDataObject* data, DWORD keyState, CPoint point) {
    if (!CZavuPlannerManagerCtrl::IsPlannerDataAvailable(data) || (!m_pPlanner && !m_pCalendar)) {
        return DROPEFFECT_NONE;
    }
    return m_pPlanner ? m_pPlanner->OnDragOver(data, keyState, point) : m_pCalendar->OnDragOver(data, keyState, point);
}

BOOL CZavuPlannerDropTarget::OnDrop(CWnd*, COleDataObject* data, DROPEFFECT effect, CPoint point) {
    if (!CZavuPlannerManagerCtrl::IsPlannerDataAvailable(data) || (!m_pPlanner && !m_pCalendar)) {
        return FALSE;
    }
    return m_pPlanner ? m_pPlanner->OnDrop(data, effect, point) : m_pCalendar->OnDrop(data, effect, point);
}

void CZavuPlannerDropTarget::OnDragLeave(CWnd*) {
    if (m_pPlanner) {
        m_pPlanner->OnDragLeave();
    } else if (m_pCalendar) {
        m_pCalendar->OnDragLeave();
    }
}

UINT CZavuPlannerDropTarget::ScrollCodesAt(CPoint point) const {
    const CRect area = m_pPlanner->GetAppointmentsRect();
    const auto codeFor = [](int position, int low, int high) -> BYTE {
        return position < low + nScrollInset     ? SB_LINEUP
               : position >= high - nScrollInset ? SB_LINEDOWN
                                                 : LOBYTE(kNotScrolling);
    };
    const UINT codes = MAKEWORD(codeFor(point.x, area.left, area.right), codeFor(point.y, area.top, area.bottom));
    return area.PtInRect(point) && m_pPlanner->OnScroll(codes, 0, FALSE) ? codes : kNotScrolling;
}

DROPEFFECT CZavuPlannerDropTarget::OnDragScroll(CWnd* window, DWORD keyState, CPoint point) {
    COleDataObject data(m_lpDataObject);
    const bool isWanted = m_pPlanner && CZavuPlannerManagerCtrl::IsPlannerDataAvailable(&data);
    if (const DROPEFFECT own = isWanted ? m_pPlanner->OnDragScroll(keyState, point) : DROPEFFECT_NONE;
        own != DROPEFFECT_SCROLL) {
        return own;
    }
    const UINT codes = ScrollCodesAt(point);
    const DWORD now = ::GetTickCount();
    if (std::exchange(m_nTimerID, codes) != codes) {
        m_dwLastTick = now;
        m_nScrollDelay = nScrollDelay;
    }
    if (codes == kNotScrolling) {
        return DROPEFFECT_NONE;
    }
    // While it scrolls, nobody else tells the planner where the drag is.
    const DROPEFFECT effect = OnDragOver(window, &data, keyState, point);
    if (now - m_dwLastTick > m_nScrollDelay) {
        m_pPlanner->OnScroll(codes, 0, TRUE);
        m_dwLastTick = now;
        m_nScrollDelay = nScrollInterval;
    }
    return DROPEFFECT_SCROLL | effect;
}
