#pragma once

#include <memory>

#include "platform/app/frames/View.h"
#include "uilib/planner/PlannerManagerCtrl.h"

/// A document's view that is filled by a planner. It passes the clipboard commands and printing on to it, and turns
/// its messages into virtual operations, which answer as the messages in PlannerTypes.h say unless noted here.
class CZavuPlannerManagerView : public CView {
    DECLARE_DYNCREATE(CZavuPlannerManagerView)

public:
    CZavuPlannerManagerView() = default;

    CZavuPlannerManagerCtrl& GetPlanner() { return m_pCreatedCtrl ? *m_pCreatedCtrl : m_wndPlannerCtrl; }
    virtual int HitTest(CPoint point);

    virtual void OnAppointmentAdded(CZavuAppointment*) {}
    /// Here, it calls `OnAppointmentAdded` and allows it.
    virtual LRESULT OnAddAppointment(CZavuAppointment* appointment);
    virtual LRESULT OnBeforeUpdateAppointment(CZavuAppointment*) { return 0; }
    virtual void OnUpdateAppointment(CZavuAppointment*) {}
    virtual void OnUpdateAllAppointments() {}
    virtual LRESULT OnRemoveAppointment(CZavuAppointment*) { return 0; }
    virtual void OnRemoveAllAppointments() {}
    /// FALSE refuses.
    virtual BOOL OnBeforeSelectAppointment(CZavuAppointment*, BOOL) { return TRUE; }
    virtual void OnSelectAppointment(CZavuAppointment*, BOOL) {}
    virtual void OnDropAppointments() {}
    virtual void OnDragAppointments(DROPEFFECT) {}
    /// FALSE refuses.
    virtual BOOL OnBeginChangeOperation(int) { return TRUE; }
    virtual void OnEndChangeOperation(int, BOOL) {}
    virtual void OnPlannerLButtonDblClk(UINT, int, int) {}
    virtual void OnPlannerKeyDown(UINT, UINT, UINT) {}
    /// The user has dragged over the time from the first date to the second.
    virtual void OnSelectTimeInterval(COleDateTime, COleDateTime) {}
    // For these three, TRUE ends the click.
    virtual BOOL OnPlannerIconUpDownClick(BOOL) { return FALSE; }
    virtual BOOL OnPlannerDayCaptionClick() { return FALSE; }
    virtual BOOL OnPlannerWeekCaptionClick() { return FALSE; }
    virtual void OnPlannerTypeChanged(int, int) {}
    virtual void OnPlannerDateChanged() {}
    virtual void OnPlannerResourceIDChanged() {}
    /// For a resource and an interval of time, while the planner paints.
    virtual int OnGetIntervalColors(UINT, const COleDateTime&, const COleDateTime&, ZAVU_PLANNER_INTERVAL_COLORS&) {
        return ZAVU_PLANNER_INTERVAL_UNKNOWN;
    }

    void OnDraw(CDC*) override {}
    /// FALSE, before any dialog, for a view that cannot be printed.
    BOOL OnPreparePrinting(CPrintInfo* info) override;
    void OnBeginPrinting(CDC* dc, CPrintInfo* info) override;
    void OnPrint(CDC* dc, CPrintInfo* info) override;
    void OnEndPrinting(CDC* dc, CPrintInfo* info) override;

protected:
    int OnCreate(LPCREATESTRUCT create);
    BOOL OnEraseBkgnd(CDC*) { return TRUE; }
    void OnSize(UINT type, int width, int height);
    void OnSetFocus(CWnd* former);
    void OnTimeChange();
    void OnEditCommand(UINT id);
    void OnUpdateEditCommand(CCmdUI* ui);
    BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override;
    DECLARE_MESSAGE_MAP()

    /// A derived view may name a class of planner here, before its window is made.
    CRuntimeClass* m_pCtrlClass = nullptr;

private:
    bool HasPlanner() { return GetPlanner().m_hWnd != nullptr; }
    bool CanRun(UINT command);
    std::optional<LRESULT> AnswerPlanner(UINT message, WPARAM wParam, LPARAM lParam);
    bool ListenToPlanner(UINT message, WPARAM wParam, LPARAM lParam);

    CZavuPlannerManagerCtrl m_wndPlannerCtrl;
    std::unique_ptr<CZavuPlannerManagerCtrl> m_pCreatedCtrl;
};
