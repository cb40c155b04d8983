/*
 * Builds the gallery's planner exhibits: a page for each view type with a calendar beside it, a
 * page where two planners exchange appointments, and frames that go straight to print preview.
 * AddPlanner creates a page's planner with its painting held. The page then fills it, gives it a
 * Secretary to answer its notifications, and calls Reveal, without which it would stay unpainted.
 * OpenPreview follows the same order of hold, fill and reveal, but on the planner inside a view,
 * and asks for the preview last.
 */
#include "platform/app/controls/Static.h"
#include "platform/app/frames/FrameWnd.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Hebrew.h"
#include "tools/gallery/Library.h"
#include "tools/gallery/exhibits/planner/Diary.h"
#include "uilib/planner/PlannerManagerView.h"
#include "uilib/planner/calendar/Calendar.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/views/PlannerViewDay.h"

namespace gallery {

namespace {

constexpr DWORD kRoundedFlags = ZAVU_PLANNER_DRAW_GRADIENT | ZAVU_PLANNER_DRAW_ROUNDED |
                                ZAVU_PLANNER_DRAW_SELECTION_OUTLINE | ZAVU_PLANNER_DRAW_LONG_TIMES_AS_TEXT |
                                ZAVU_PLANNER_DRAW_TIME_BAR_IN_SHAPE | ZAVU_PLANNER_DRAW_NO_DURATION_STRIP |
                                ZAVU_PLANNER_DRAW_WEEK_BAR;

/// Half hours, from early in the morning.
void ShowDaytime(CZavuPlannerManagerCtrl& planner) {
    planner.SetTimeScale(ZAVU_PLANNER_TIME_SCALE_30);
    planner.SetViewHours(6, 23);
}

/// Speaks Hebrew when it is mirrored.
class BilingualDays : public CZavuPlannerViewDay {
protected:
    void OnDrawCaptionDate(CDC* dc, const CRect& rect, const COleDateTime& date, COLORREF color, int align,
                           BOOL highlight) override {
        // The style is read at each drawing, so no flag has to be kept in step with it. The
        // exchange page can set WS_EX_LAYOUTRTL after creating the planner and still get Hebrew
        // dates.
        if (m_pPlannerCtrl->GetExStyle() & WS_EX_LAYOUTRTL) {
            OnDrawCaptionText(dc, rect, DateInHebrew(date), color, align, highlight);
        } else {
            CZavuPlannerViewDay::OnDrawCaptionDate(dc, rect, date, color, align, highlight);
        }
    }
};

/// Answers for its hours with colours of its own.
class TintedPlanner : public CZavuPlannerManagerCtrl {
public:
    int GetIntervalColors(UINT, const COleDateTime&, const COleDateTime&,
                          ZAVU_PLANNER_INTERVAL_COLORS& colors) override {
        colors.clrWorking = RGB(255, 255, 255);
        // Read at each call, so a background set later counts too: the exchange page sets it after
        // AddPlanner has returned.
        colors.clrNonWorking = GetBackgroundColor();
        return ZAVU_PLANNER_INTERVAL_WORK_DAY;
    }

protected:
    CZavuPlannerView* CreateView(ZAVU_PLANNER_TYPE type) override {
        // Only the day view is replaced. Other types must go to the base class, or the planner
        // could not switch to them.
        return type == ZAVU_PLANNER_TYPE_DAY ? new BilingualDays : CZavuPlannerManagerCtrl::CreateView(type);
    }
};

/// Each setter of a planner paints at once. So its painting is held until it is filled.
void Reveal(CZavuPlannerManagerCtrl& planner) {
    // Allowing painting again does not draw what changed in the meantime, so the explicit Redraw
    // has to come second.
    planner.SetRedraw();
    planner.Redraw();
}

/// Not painted before `Reveal`.
template <class Planner = CZavuPlannerManagerCtrl>
Planner& AddPlanner(Page& page, int width, int height) {
    auto& planner = AddThemed<Planner>(page, nullptr, width, height, WS_TABSTOP | WS_BORDER);
    // Must precede the first setter. Whoever calls AddPlanner has to end with Reveal.
    planner.SetRedraw(FALSE);
    ShowDaytime(planner);
    Dress(planner);
    // Compares two sources, the marks on the queried appointments and the planner's own count: two
    // marked ones need a count of 2, and an empty query needs 0.
    Invariant(planner, "the selected appointments are those that are marked so", [&planner] {
        return std::ranges::count_if(planner.GetQueryAppointments(), &CZavuAppointment::IsSelected) ==
               planner.GetSelectedAppointmentsCount();
    });
    Invariant(planner, "no appointment ends before it starts", [&planner] {
        return std::ranges::all_of(planner.GetQueryAppointments(), [](const CZavuAppointment* appointment) {
            // Equal times pass, so an appointment of no length is allowed.
            return appointment->GetStart() <= appointment->GetFinish();
        });
    });
    return planner;
}

// An automatic check box changes its state before it reports the click, so the handlers below read
// the new state from GetCheck.
CZavuButton& AddCheckBox(Page& page, LPCTSTR text, int width) {
    return AddThemed<CZavuButton>(page, text, width, 24, WS_TABSTOP | BS_AUTOCHECKBOX);
}

/// A line in which an owner tells what it was asked last.
CWnd* AddReport(Page& page, int width) {
    // SS_NOPREFIX shows an ampersand in a subject as it is, and SS_LEFTNOWORDWRAP cuts a long text
    // off instead of wrapping it out of the single line.
    return &page.Add<CStatic>(u"", width, 18, SS_NOPREFIX | SS_LEFTNOWORDWRAP);
}

// The type is a template argument so that each instance is a plain function of the page, in the
// form ShownPage takes.
template <ZAVU_PLANNER_TYPE kType>
void FillPlannerPage(Page& page) {
    // The order must match the values of ZAVU_PLANNER_TYPE, because a button's index is cast to
    // the type below: "Month", at index 3, asks for the type with value 3.
    constexpr LPCTSTR kViews[] = {u"Day", u"Work week", u"Week", u"Month", u"Team"};
    std::vector<const CWnd*> buttons;
    for (const LPCTSTR view : kViews) {
        buttons.push_back(&AddThemed<CZavuButton>(page, view, 70, 24));
    }
    auto& refusing = AddCheckBox(page, u"The owner refuses", 118);
    auto& rounded = AddCheckBox(page, u"Rounded", 76);
    auto& mirrored = AddCheckBox(page, u"Right to left", 92);
    auto& disabled = AddCheckBox(page, u"Disabled", 76);
    page.NextRow();
    auto& planner = AddPlanner(page, 624, 572);
    auto& calendar = AddThemed<CZavuCalendar>(page, nullptr, 154, 572, WS_TABSTOP | WS_BORDER);
    page.NextRow();
    CWnd* const report = AddReport(page, 786);

    FillTeamDiaries(planner);
    auto& owner = page.Own<Secretary>(planner, report);
    // Monday plus 2 is Wednesday, so the page opens on the same weekday whatever today is.
    planner.SetDate(dates::At(dates::WeekStart(dates::Today(), 1) + 2));
    planner.SetType(kType);
    // 6 * 7 = 42 days, enough for any month in whole weeks: 31 days that begin on the last day of
    // a week touch six of them.
    calendar.EnableMultipleSelection(TRUE, 6 * dates::kDaysPerWeek, TRUE);
    calendar.EnableTodayButton();
    owner.Link(calendar);
    Reveal(planner);

    for (int type = 0; type < std::ssize(buttons); ++type) {
        // The handler runs long after the loop, so it needs its own copy of the index. Planner and
        // controls are captured by reference because they belong to the page.
        page.OnClick(*buttons[type], [&planner, type] { planner.SetType(static_cast<ZAVU_PLANNER_TYPE>(type)); });
    }
    page.OnClick(refusing, [&] { owner.Refuse(refusing.GetCheck()); });
    page.OnClick(rounded,
                 [&] { rounded.GetCheck() ? planner.SetDrawFlags(kRoundedFlags) : planner.UseDefaultDrawFlags(); });
    page.OnClick(mirrored, [&] {
        for (CWnd* const window : {static_cast<CWnd*>(&planner), static_cast<CWnd*>(&calendar)}) {
            // The bit is removed first and added second, so a checked box sets it and a cleared
            // one only removes it. Windows does not repaint for this change, hence Invalidate.
            window->ModifyStyleEx(WS_EX_LAYOUTRTL, mirrored.GetCheck() ? WS_EX_LAYOUTRTL : 0);
            window->Invalidate();
        }
        planner.AdjustLayout();
    });
    page.OnClick(disabled, [&] {
        planner.EnableWindow(!disabled.GetCheck());
        calendar.EnableWindow(!disabled.GetCheck());
    });
}

const ShownPage day(kLibrary, u"Planner: day", FillPlannerPage<ZAVU_PLANNER_TYPE_DAY>);
const ShownPage workWeek(kLibrary, u"Planner: work week", FillPlannerPage<ZAVU_PLANNER_TYPE_WORK_WEEK>);
const ShownPage week(kLibrary, u"Planner: week", FillPlannerPage<ZAVU_PLANNER_TYPE_WEEK>);
const ShownPage month(kLibrary, u"Planner: month", FillPlannerPage<ZAVU_PLANNER_TYPE_MONTH>);
const ShownPage team(kLibrary, u"Planner: team", FillPlannerPage<ZAVU_PLANNER_TYPE_MULTI>);

const ShownPage two(kLibrary, u"Planners: exchange", [](Page& page) {
    page.Heading(u"Drag from one to the other, with Ctrl to copy; or cut, copy and paste");
    // Both planners are created before the loop, so that they share a row and the loop's two
    // reports stand beneath them in the next one.
    CZavuPlannerManagerCtrl* planners[] = {&AddPlanner<TintedPlanner>(page, 388, 576),
                                           &AddPlanner<TintedPlanner>(page, 388, 576)};
    page.NextRow();
    for (const bool isMirrored : {false, true}) {
        CZavuPlannerManagerCtrl& planner = *planners[isMirrored];
        CWnd* const report = AddReport(page, 388);
        planner.ModifyStyleEx(0, isMirrored ? WS_EX_LAYOUTRTL : 0);
        planner.SetDrawFlags(kRoundedFlags);
        planner.SetBackgroundColor(isMirrored ? RGB(214, 232, 208) : RGB(206, 222, 244));
        FillDiary(planner);
        page.Own<Secretary>(planner, report);
        // The interval includes both ends. If Monday is the 10th, the left planner shows the 11th
        // and 12th, and the mirrored one the 13th and 14th, so the two never show the same day.
        const int tuesday = dates::WeekStart(dates::Today(), 1) + (isMirrored ? 3 : 1);
        planner.SetDateInterval(dates::At(tuesday), dates::At(tuesday + 1));
        Reveal(planner);
    }
});

// ---- on paper ----

class PrintedView : public CZavuPlannerManagerView {
    // The frame creates the view from its runtime class, which needs DYNCREATE. The print handlers
    // are inherited, but the commands reach them only through this class's message map.
    DECLARE_DYNCREATE(PrintedView)
    DECLARE_MESSAGE_MAP()
};
IMPLEMENT_DYNCREATE(PrintedView, CZavuPlannerManagerView)

BEGIN_MESSAGE_MAP(PrintedView, CZavuPlannerManagerView)
ON_COMMAND(ID_FILE_PRINT, OnFilePrint)
ON_COMMAND(ID_FILE_PRINT_PREVIEW, OnFilePrintPreview)
END_MESSAGE_MAP()

/// The planner chooses view and layout by the number of days.
void OpenPreview(int first, int days) {
    CCreateContext context;
    context.m_pNewViewClass = RUNTIME_CLASS(PrintedView);
    auto* const frame = new CFrameWnd;  // deletes itself
    frame->Create(nullptr, u"Planner", WS_OVERLAPPEDWINDOW,
                  CRect(CPoint(20, 20), CSize(Page::Scaled(760), Page::Scaled(900))), nullptr, nullptr, 0, &context);
    // Makes the view the active one. Before this call GetActiveView would have nothing to return.
    frame->InitialUpdateFrame(nullptr, TRUE);
    CZavuPlannerManagerCtrl& planner = static_cast<PrintedView*>(frame->GetActiveView())->GetPlanner();
    planner.SetRedraw(FALSE);
    ShowDaytime(planner);
    planner.SetPrintHours(7, 19);
    FillDiary(planner);
    // The last day is included, hence the - 1: three days from Tuesday end on Thursday, and a
    // single day begins and ends on the same date.
    planner.SetDateInterval(dates::At(first), dates::At(first + days - 1));
    if (days == dates::kDaysPerWeek) {
        planner.SetType(ZAVU_PLANNER_TYPE_WEEK);
    }
    Reveal(planner);
    // Sent last and not posted: the preview must find the planner filled, and it is open when this
    // returns.
    frame->SendMessage(WM_COMMAND, ID_FILE_PRINT_PREVIEW);
}

int ThisMonday() {
    return dates::WeekStart(dates::Today(), 1);
}

const ShownWindow printedDay(u"Planner on paper: day", [](CWnd&) { OpenPreview(ThisMonday() + 2, 1); });
const ShownWindow printedDays(u"Planner on paper: days", [](CWnd&) { OpenPreview(ThisMonday() + 1, 3); });
const ShownWindow printedWeek(u"Planner on paper: week", [](CWnd&) { OpenPreview(ThisMonday(), dates::kDaysPerWeek); });
const ShownWindow printedMonth(u"Planner on paper: month", [](CWnd&) {
    const int month = dates::MonthOf(dates::Today());
    OpenPreview(dates::FirstDayOf(month), dates::LengthOf(month));
});

}  // namespace

}  // namespace gallery
