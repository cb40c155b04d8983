#pragma once

#include <functional>
#include <map>

#include "tests/hands/User.h"
#include "tests/uilib/planner/Appointments.h"
#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/model/AppointmentMultiStorage.h"
#include "uilib/planner/model/AppointmentStorage.h"

/// A window that counts the planners' messages, and answers them as a test says.
class Owner : public CWnd {
public:
    using Answer = std::function<LRESULT(CZavuAppointment*)>;

    Owner() { CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 790, 790), nullptr, 0); }
    ~Owner() override { DestroyWindow(); }

    void AnswerWith(UINT message, LRESULT answer) {
        answers[message] = [answer](CZavuAppointment*) { return answer; };
    }

    std::map<UINT, int> heard;
    std::map<UINT, Answer> answers;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        ++heard[message];
        const auto found = answers.find(message);
        return found != answers.end() ? found->second(reinterpret_cast<CZavuAppointment*>(lParam))
                                      : CWnd::WindowProc(message, wParam, lParam);
    }
};

inline void DragMouse(const CWnd& window, CPoint from, CPoint to, const CWnd& target) {
    window.ClientToScreen(&from);
    target.ClientToScreen(&to);
    user::DragAlong(window, {from, from + CSize(8, 0), to});
}

/// With what a test needs to use it as a user does.
class Planner : public CZavuPlannerManagerCtrl {
public:
    Planner(Owner& owner, const CRect& place) {
        Create(WS_CHILD | WS_VISIBLE, place, &owner, 10);
        user::Pump();
    }
    ~Planner() override { DestroyWindow(); }

    CZavuAppointment* Add(CZavuAppointment* appointment) {
        EXPECT_TRUE(AddAppointment(appointment));
        return appointment;
    }
    CZavuAppointment* Add(const COleDateTime& start, const COleDateTime& finish, const CString& text) {
        return Add(new CZavuAppointment(start, finish, text));
    }
    /// Resources 1 and 2.
    CZavuAppointmentBaseMultiStorage& UseTeam() {
        SetStorageRTC(RUNTIME_CLASS(CZavuAppointmentMultiStorage));
        GetMultiStorage()->AddResource(1, new CZavuAppointmentStorage, nullptr);
        GetMultiStorage()->AddResource(2, new CZavuAppointmentStorage, nullptr);
        return *GetMultiStorage();
    }

    Lines Stored() const { return Query(*GetStorage()); }
    CZavuAppointment* Shown(int index) { return GetQueryAppointments()[index]; }
    void SelectAll() {
        for (int index = 0; index < GetQueryAppointmentsCount(); ++index) {
            SelectAppointment(Shown(index));
        }
    }
    CPoint PointOf(const COleDateTime& date) const { return GetCurrentView()->GetDayRect(date).CenterPoint(); }

    void Key(int key) {
        SetFocus();
        user::Keys({key});
    }
    void DragMouse(CPoint from, CPoint to, const CWnd* target = nullptr) {
        ::DragMouse(*this, from, to, target ? *target : *this);
    }
};

inline CPoint MiddleOf(const CZavuAppointment* appointment) {
    return appointment->GetVisibleDrawRect().CenterPoint();
}

inline CPoint BottomEdgeOf(const CZavuAppointment* appointment) {
    return {MiddleOf(appointment).x, appointment->GetVisibleDrawRect().bottom - 1};
}

class PlannerFixture : public testing::Test {
protected:
    FixedWorld world;
    Owner owner;
    Planner planner{owner, CRect(0, 0, 500, 700)};
};
