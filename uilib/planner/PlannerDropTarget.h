#pragma once

#include "platform/app/transfer/OleDropTarget.h"

class CZavuCalendar;
class CZavuPlannerManagerCtrl;

/// Passes dragged appointments on to a planner, which it scrolls near its edges, or to a month calendar.
class CZavuPlannerDropTarget : public COleDropTarget {
public:
    BOOL Register(CZavuPlannerManagerCtrl* planner);
    BOOL Register(CZavuCalendar* calendar);

    DROPEFFECT OnDragEnter(CWnd* window, COleDataObject* data, DWORD keyState, CPoint point) override;
    DROPEFFECT OnDragOver(CWnd* window, COleDataObject* data, DWORD keyState, CPoint point) override;
    BOOL OnDrop(CWnd* window, COleDataObject* data, DROPEFFECT effect, CPoint point) override;
    void OnDragLeave(CWnd* window) override;
    DROPEFFECT OnDragScroll(CWnd* window, DWORD keyState, CPoint point) override;

protected:
    CZavuPlannerManagerCtrl* m_pPlanner = nullptr;
    CZavuCalendar* m_pCalendar = nullptr;

private:
    UINT ScrollCodesAt(CPoint point) const;
};
