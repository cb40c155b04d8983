/*
 * Hosts a planner control inside a document view and connects it with the framework. Size, focus,
 * time changes, printing and the edit commands are passed down to the control, with HasPlanner
 * guarding against its absence. In the other direction the control's registered messages arrive in
 * OnWndMsg, which tries AnswerPlanner for questions whose reply the planner uses and then
 * ListenToPlanner for plain news. Both unpack the parameters and call one handler method for each
 * message.
 */
#include "uilib/planner/PlannerManagerView.h"

#include "platform/app/core/Ids.h"

IMPLEMENT_DYNCREATE(CZavuPlannerManagerView, CView)

BEGIN_MESSAGE_MAP(CZavuPlannerManagerView, CView)
ON_WM_CREATE()
ON_WM_ERASEBKGND()
ON_WM_SIZE()
ON_WM_SETFOCUS()
ON_WM_TIMECHANGE()
ON_COMMAND_RANGE(ID_EDIT_COPY, ID_EDIT_CUT, OnEditCommand)
ON_COMMAND_RANGE(ID_EDIT_PASTE, ID_EDIT_PASTE, OnEditCommand)
ON_UPDATE_COMMAND_UI_RANGE(ID_EDIT_COPY, ID_EDIT_CUT, OnUpdateEditCommand)
ON_UPDATE_COMMAND_UI(ID_EDIT_PASTE, OnUpdateEditCommand)
END_MESSAGE_MAP()

int CZavuPlannerManagerView::OnCreate(LPCREATESTRUCT create) {
    // A result of -1 makes the creation of the window fail, here and in the cases below.
    if (CView::OnCreate(create) == -1) {
        return -1;
    }
    // A control class is optional. The test makes the cast below valid; a class that isn't derived
    // from the planner control is ignored, and GetPlanner is used without a control created here.
    if (m_pCtrlClass && m_pCtrlClass->IsDerivedFrom(RUNTIME_CLASS(CZavuPlannerManagerCtrl))) {
        m_pCreatedCtrl.reset(static_cast<CZavuPlannerManagerCtrl*>(m_pCtrlClass->CreateObject()));
        if (!m_pCreatedCtrl) {
            return -1;
        }
    }
    // Created with an empty rectangle; OnSize gives it the whole client area.
    return GetPlanner().Create(WS_CHILD | WS_VISIBLE, CRect(), this, 0) ? 0 : -1;
}

void CZavuPlannerManagerView::OnSize(UINT type, int width, int height) {
    CView::OnSize(type, width, height);
    if (HasPlanner()) {
        GetPlanner().MoveWindow(0, 0, width, height);
    }
}

void CZavuPlannerManagerView::OnSetFocus(CWnd* former) {
    CView::OnSetFocus(former);
    if (HasPlanner()) {
        // The view keeps no focus for itself, so that keys reach the planner.
        GetPlanner().SetFocus();
    }
}

void CZavuPlannerManagerView::OnTimeChange() {
    if (HasPlanner()) {
        // Windows sends this message to top-level windows, not to their children, so it has to be
        // handed down.
        GetPlanner().SendMessage(WM_TIMECHANGE);
    }
}

int CZavuPlannerManagerView::HitTest(CPoint point) {
    return HasPlanner() ? GetPlanner().HitTest(point) : ZAVU_PLANNER_HT_NOWHERE;
}

// ---- the clipboard ----

bool CZavuPlannerManagerView::CanRun(UINT command) {
    const CZavuPlannerManagerCtrl& planner = GetPlanner();
    // Any command other than copy and cut is taken for paste, which holds for the IDs in the
    // message map.
    return HasPlanner() && (command == ID_EDIT_COPY  ? planner.IsEditCopyEnabled()
                            : command == ID_EDIT_CUT ? planner.IsEditCutEnabled()
                                                     : planner.IsEditPasteEnabled());
}

void CZavuPlannerManagerView::OnEditCommand(UINT id) {
    // Asked again when the command runs, because the selection or the clipboard may have changed
    // since the menu was updated.
    if (CanRun(id)) {
        id == ID_EDIT_COPY  ? GetPlanner().EditCopy()
        : id == ID_EDIT_CUT ? GetPlanner().EditCut()
                            : GetPlanner().EditPaste();
    }
}

void CZavuPlannerManagerView::OnUpdateEditCommand(CCmdUI* ui) {
    ui->Enable(CanRun(ui->m_nID));
}

// ---- the planner's messages ----

LRESULT CZavuPlannerManagerView::OnAddAppointment(CZavuAppointment* appointment) {
    OnAppointmentAdded(appointment);
    return 0;
}

/// The questions; nothing for another message.
std::optional<LRESULT> CZavuPlannerManagerView::AnswerPlanner(UINT message, WPARAM wParam, LPARAM lParam) {
    // Both parameters are converted before the message is known; a branch uses only the form that
    // fits its message.
    auto* const appointment = reinterpret_cast<CZavuAppointment*>(lParam);
    const auto number = static_cast<int>(wParam);
    if (message == ZAVU_PLANNER_ADD_APPOINTMENT) {
        return OnAddAppointment(appointment);
    }
    if (message == ZAVU_PLANNER_BEFORE_UPDATE_APPOINTMENT) {
        return OnBeforeUpdateAppointment(appointment);
    }
    if (message == ZAVU_PLANNER_REMOVE_APPOINTMENT) {
        return OnRemoveAppointment(appointment);
    }
    if (message == ZAVU_PLANNER_BEFORE_SELECT_APPOINTMENT) {
        // Consent becomes 0 and refusal -1, matching the planner, which goes on with an operation
        // only if the answer is 0. The click messages further down use 1 for true instead.
        return OnBeforeSelectAppointment(appointment, number) ? 0 : -1;
    }
    if (message == ZAVU_PLANNER_BEGIN_CHANGE_OPERATION) {
        return OnBeginChangeOperation(number) ? 0 : -1;
    }
    if (message == ZAVU_PLANNER_ICONUPDOWN_CLICK) {
        return OnPlannerIconUpDownClick(number == ZAVU_PLANNER_HT_ICON_UP) ? 1 : 0;
    }
    if (message == ZAVU_PLANNER_DAYCAPTION_CLICK) {
        return OnPlannerDayCaptionClick() ? 1 : 0;
    }
    if (message == ZAVU_PLANNER_WEEKCAPTION_CLICK) {
        return OnPlannerWeekCaptionClick() ? 1 : 0;
    }
    // Empty is not the same as 0, which is a real answer and ends the search.
    return {};
}

/// The news; false for another message.
bool CZavuPlannerManagerView::ListenToPlanner(UINT message, WPARAM wParam, LPARAM lParam) {
    auto* const appointment = reinterpret_cast<CZavuAppointment*>(lParam);
    const auto number = static_cast<int>(wParam);
    if (message == ZAVU_PLANNER_UPDATE_APPOINTMENT) {
        OnUpdateAppointment(appointment);
    } else if (message == ZAVU_PLANNER_UPDATED_ALL_APPOINTMENTS) {
        OnUpdateAllAppointments();
    } else if (message == ZAVU_PLANNER_REMOVE_ALL_APPOINTMENTS) {
        OnRemoveAllAppointments();
    } else if (message == ZAVU_PLANNER_SELECT_APPOINTMENT) {
        OnSelectAppointment(appointment, number);
    } else if (message == ZAVU_PLANNER_TYPE_CHANGED) {
        OnPlannerTypeChanged(number, static_cast<int>(lParam));
    } else if (message == ZAVU_PLANNER_DATE_CHANGED) {
        OnPlannerDateChanged();
    } else if (message == ZAVU_PLANNER_RESOURCEID_CHANGED) {
        OnPlannerResourceIDChanged();
    } else if (message == ZAVU_PLANNER_LBUTTONDBLCLK) {
        // These macros keep the sign: a low word of 0xFFFF becomes -1, where LOWORD would give
        // 65535.
        OnPlannerLButtonDblClk(static_cast<UINT>(wParam), GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam));
    } else if (message == ZAVU_PLANNER_KEYDOWN) {
        OnPlannerKeyDown(static_cast<UINT>(wParam), LOWORD(lParam), HIWORD(lParam));
    } else if (message == ZAVU_PLANNER_DROP_APPOINTMENTS) {
        OnDropAppointments();
    } else if (message == ZAVU_PLANNER_DRAG_APPOINTMENTS) {
        OnDragAppointments(static_cast<DROPEFFECT>(wParam));
    } else if (message == ZAVU_PLANNER_END_CHANGE_OPERATION) {
        OnEndChangeOperation(number, static_cast<BOOL>(lParam));
    } else {
        return false;
    }
    return true;
}

/// A derived view's own map comes first.
BOOL CZavuPlannerManagerView::OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) {
    // RegisterWindowMessage hands out numbers from 0xC000 up. They are known only at run time, so
    // the messages are compared one by one and can't be case labels.
    constexpr UINT kFirstRegistered = 0xC000;
    // If a message map handles the message, its result stands and the handlers below aren't
    // called.
    const BOOL isHandled = CView::OnWndMsg(message, wParam, lParam, result);
    if (isHandled || message < kFirstRegistered) {
        return isHandled;
    }
    const std::optional<LRESULT> answer = AnswerPlanner(message, wParam, lParam);
    *result = answer.value_or(0);
    // Tests whether there is an answer, not its value, so an answer of 0 still counts as handled.
    // News leaves the result at 0.
    return answer || ListenToPlanner(message, wParam, lParam);
}

// ---- printing ----

BOOL CZavuPlannerManagerView::OnPreparePrinting(CPrintInfo* info) {
    // The planner prepares first, and if it declines, the print dialog isn't opened.
    return (!HasPlanner() || GetPlanner().OnPreparePrinting(info)) && DoPreparePrinting(info);
}

void CZavuPlannerManagerView::OnBeginPrinting(CDC* dc, CPrintInfo* info) {
    if (HasPlanner()) {
        GetPlanner().OnBeginPrinting(dc, info);
    }
}

// The framework calls this once for each page, between one OnBeginPrinting and one OnEndPrinting.
void CZavuPlannerManagerView::OnPrint(CDC* dc, CPrintInfo* info) {
    if (HasPlanner()) {
        GetPlanner().OnPrint(dc, info);
    }
}

void CZavuPlannerManagerView::OnEndPrinting(CDC* dc, CPrintInfo* info) {
    if (HasPlanner()) {
        GetPlanner().OnEndPrinting(dc, info);
    }
}
