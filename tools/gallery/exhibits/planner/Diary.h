#pragma once

#include "uilib/planner/PlannerManagerCtrl.h"

namespace gallery {

/// The weeks around today in the life of somebody in an office.
void FillDiary(CZavuPlannerManagerCtrl& planner);
/// Scroll bars in the colours of the look, as grids have them, and hours softer than the plain looks' yellow.
void Dress(CZavuPlannerManagerCtrl& planner);
/// Gives the planner three resources: that diary, a colleague's, and a room's.
void FillTeamDiaries(CZavuPlannerManagerCtrl& planner);

/// Does for a planner what its program would. A double click, F2 or Enter makes an appointment or edits the selected
/// one, typing makes one, Delete removes, Ctrl with + or - makes it longer or shorter, Ctrl with X, C or V uses the
/// clipboard, and the planner follows its calendar.
class Secretary : public CWnd {
public:
    /// In `report` it shows what it was asked last, and how it answered.
    explicit Secretary(CZavuPlannerManagerCtrl& planner, CWnd* report = nullptr);
    ~Secretary() override;

    void Link(CZavuCalendar& calendar);
    /// Nothing may be added, changed or removed.
    void Refuse(bool refuses) { refuses_ = refuses; }
    /// Makes an appointment of the selected time, unless one is selected, and lets the user type its text.
    void AddOrEdit();

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    LRESULT Answer(UINT question, const CZavuAppointment& appointment);
    void OnKey(WPARAM key);
    /// Sees the planner's messages before it does: it tells its owner of keys, but not of the letters that an accent or
    /// an input method makes.
    static LRESULT PlannerProcedure(HWND planner, UINT message, WPARAM wParam, LPARAM lParam);
    /// Where an input method shows what will begin an appointment.
    void PlaceCaret();
    void AddTyped(WPARAM character);
    /// By a row of time, or a day.
    void Lengthen(int steps);
    void FollowCalendar();

    CZavuPlannerManagerCtrl& planner_;
    CWnd* report_;
    HWND window_;  ///< the planner's, which may end before this does
    WNDPROC plannersOwn_;
    bool refuses_ = false;
};

}  // namespace gallery
