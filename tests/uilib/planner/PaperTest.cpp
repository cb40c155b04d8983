#include <regex>

#include "platform/app/core/Ids.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/app/printing/PrintInfo.h"
#include "platform/base/files/Path.h"
#include "platform/graphics/printing/Printing.h"
#include "tests/platform/printing/Pdf.h"
#include "tests/support/Command.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/uilib/planner/Planner.h"
#include "uilib/planner/PlannerManagerView.h"
#include "uilib/planner/print/PlannerPrintDay.h"
#include "uilib/planner/print/PlannerPrintMonth.h"

namespace {

using testing::ElementsAre;

class PlannerOnPaper : public PlannerFixture {
protected:
    std::string PrintedText(const std::function<void(CZavuPlannerPrint&)>& prepare = {},
                            CRuntimeClass* layout = nullptr) {
        const auto file = folder.path() / "planner.pdf";
        PrinterSettings settings;
        settings.file = FromHostPath(file.string());
        CDC dc;
        dc.Attach(::CreatePrinterDC(settings));
        CPrintInfo info;
        info.m_rectDraw.SetRect(0, 0, dc.GetDeviceCaps(HORZRES), dc.GetDeviceCaps(VERTRES));
        EXPECT_TRUE(planner.OnPreparePrinting(&info, layout));
        planner.OnBeginPrinting(&dc, &info);
        if (prepare) {
            prepare(*planner.GetPrinter());
        }
        dc.StartDoc(u"Planner");
        dc.StartPage();
        planner.OnPrint(&dc, &info);
        dc.EndPage();
        dc.EndDoc();
        planner.OnEndPrinting(&dc, &info);
        return TextOfPdf(file);
    }
    /// Those that are named, and those that a "+n" stands for.
    static std::pair<int, int> Count(const std::string& text) {
        const std::regex mark(R"(Z\d\d|\+(\d+))");
        std::pair<int, int> counts;
        for (auto found = std::sregex_iterator(text.begin(), text.end(), mark); found != std::sregex_iterator();
             ++found) {
            (*found)[1].matched ? counts.second += std::stoi((*found)[1]) : ++counts.first;
        }
        return counts;
    }
    void AddMany(int count, int day, bool isAllDay) {
        for (int index = 0; index < count; ++index) {
            CString text;
            text.Format(u"Z%02d", added++);
            auto* const appointment = new CZavuAppointment(March(day, index % 24), March(day, index % 24, 30), text);
            appointment->SetAllDay(isAllDay);
            planner.Add(appointment);
        }
    }

    support::TemporaryFolder folder;
    int added = 0;
};

TEST_F(PlannerOnPaper, EveryAppointmentIsThereOrCounted) {
    struct Layout {
        COleDateTime first;
        COleDateTime last;
        const char* title;
        int times;  ///< that Wednesday is on the page
    };
    const Layout layouts[] = {{March(12), March(12), "March 12 2025", 1},
                              {March(12), March(13), "March 16 2025", 2},
                              {March(9), March(15), "March 10 2025", 1},
                              {March(3), March(30), "March 2025", 1}};
    for (const bool isCrowded : {false, true}) {
        AddMany(isCrowded ? 46 : 2, 12, false);
        AddMany(isCrowded ? 20 : 1, 12, true);
        planner.SetPrintHours(0, isCrowded ? 18 : 23);
        for (const Layout& layout : layouts) {
            planner.SetDateInterval(layout.first, layout.last);
            planner.GetCurrentView()->SetCurrentDay(March(12));
            const std::string text = PrintedText();
            const auto [named, counted] = Count(text);
            EXPECT_THAT(text, testing::HasSubstr(layout.title));
            EXPECT_EQ(named + counted, added * layout.times) << text;
            EXPECT_EQ(counted > 0, isCrowded) << text;
        }
    }
}

TEST_F(PlannerOnPaper, DaysOfTwoWeeksAreAllThere) {
    for (const int day : {14, 15, 16, 17, 31}) {
        AddMany(1, day, false);
    }
    planner.SetDateInterval(March(14), March(17));
    EXPECT_EQ(Count(PrintedText()), std::pair(4, 0));
    // Also beyond the month.
    planner.SetDateInterval(March(28), Date(2025, 4, 1));
    EXPECT_EQ(Count(PrintedText()), std::pair(1, 0));
}

TEST_F(PlannerOnPaper, DaysGoTheSameWayAsOnTheScreen) {
    planner.SetType(ZAVU_PLANNER_TYPE_MONTH);
    for (const bool isMirrored : {false, true}) {
        planner.ModifyStyleEx(WS_EX_LAYOUTRTL, isMirrored ? WS_EX_LAYOUTRTL : 0);
        PrintedText();
        const std::string text = support::OutputOf({"pdftotext", "-layout", folder.path() / "planner.pdf", "-"});
        EXPECT_EQ(text.find("Tuesday") < text.find("Monday"), isMirrored) << text;
    }
}

TEST_F(PlannerOnPaper, ASubjectThatIsCutSaysSo) {
    planner.SetType(ZAVU_PLANNER_TYPE_MONTH);
    planner.Add(March(12, 9), March(12, 10), u"Rehearse the rather long speech about everything that has ever been");
    const std::string text = PrintedText();
    EXPECT_EQ(text.find("speech"), std::string::npos) << text;
    EXPECT_NE(text.find("..."), std::string::npos) << text;
}

TEST_F(PlannerOnPaper, AWordThatIsWiderThanItsBoxSaysThatItIsCut) {
    planner.SetType(ZAVU_PLANNER_TYPE_DAY);
    planner.SetDateInterval(March(12), March(12));
    const std::u16string wide(400, u'w');
    planner.Add(March(12, 9), March(12, 14), (wide + u" today").c_str());
    const std::string text = PrintedText();
    EXPECT_NE(text.find("w..."), std::string::npos) << text;
    EXPECT_NE(text.find("today"), std::string::npos) << text;
}

TEST_F(PlannerOnPaper, TitleFooterAndFinishTimesMayBeLeftOut) {
    planner.Add(March(12, 9, 10), March(12, 11, 40), u"A");
    planner.SetDateInterval(March(9), March(15));
    for (const bool isWhole : {true, false}) {
        const std::string text = PrintedText([isWhole](CZavuPlannerPrint& printer) {
            printer.SetDrawPageHeader(isWhole);
            printer.SetDrawPageFooter(isWhole);
            printer.SetDrawTimeFinish(isWhole);
        });
        for (const char* const part : {"March 16 2025", "10:20", "11:40"}) {
            EXPECT_EQ(text.find(part) != std::string::npos, isWhole) << part << " in " << text;
        }
    }
}

TEST_F(PlannerOnPaper, ADayBesideItsWeekLosesItsTitlesWithIt) {
    planner.SetDateInterval(March(12), March(13));
    for (const bool isWhole : {true, false}) {
        const std::string text = PrintedText([=](CZavuPlannerPrint& printer) { printer.SetDrawPageHeader(isWhole); });
        EXPECT_EQ(text.find("March 12 2025") != std::string::npos, isWhole) << text;
        EXPECT_EQ(text.find("March 16 2025") != std::string::npos, isWhole) << text;
    }
}

class TwoDaysOnPaper : public CZavuPlannerPrintDay {
    DECLARE_DYNCREATE(TwoDaysOnPaper)
    void CalculateDates(const COleDateTime& date) override { SetRange(dates::Day(date), 2); }
};
IMPLEMENT_DYNCREATE(TwoDaysOnPaper, CZavuPlannerPrintDay)

TEST_F(PlannerOnPaper, AProgramMayChooseTheLayoutWhateverIsShown) {
    planner.Add(March(12, 9), March(12, 10), u"Today");
    planner.Add(March(13, 9), March(13, 10), u"Tomorrow");
    planner.Add(March(28, 9), March(28, 10), u"Later");
    planner.Add(March(31, 9), March(31, 10), u"Last");
    const auto printed = [&](CRuntimeClass* layout) {
        std::string text = PrintedText({}, layout);
        Lines parts;
        for (const char* const part : {"March 2025", "Thursday", "Today", "Tomorrow", "Later", "Last"}) {
            if (text.find(part) != std::string::npos) {
                parts.push_back(part);
            }
        }
        return parts;
    };
    EXPECT_THAT(printed(nullptr), ElementsAre("Today"));
    EXPECT_THAT(printed(RUNTIME_CLASS(TwoDaysOnPaper)), ElementsAre("Thursday", "Today", "Tomorrow"));
    EXPECT_THAT(printed(RUNTIME_CLASS(CZavuPlannerPrintMonth)),
                ElementsAre("March 2025", "Thursday", "Today", "Tomorrow", "Later", "Last"));
}

TEST_F(PlannerOnPaper, ResourcesSideBySideCannotBePrinted) {
    planner.UseTeam();
    planner.SetType(ZAVU_PLANNER_TYPE_MULTI);
    CPrintInfo info;
    EXPECT_FALSE(planner.OnPreparePrinting(&info));
}

// ---- in a document's view ----

class CarefulView : public CZavuPlannerManagerView {
public:
    LRESULT OnRemoveAppointment(CZavuAppointment*) override { return keeps ? -1 : 0; }
    void OnAppointmentAdded(CZavuAppointment*) override { ++added; }
    BOOL OnBeginChangeOperation(int operation) override { return operation != refused; }
    int OnGetIntervalColors(UINT, const COleDateTime& start, const COleDateTime&,
                            ZAVU_PLANNER_INTERVAL_COLORS& colors) override {
        colors.clrWorking = RGB(1, 200, 3);
        return start.GetHour() == 3 ? ZAVU_PLANNER_INTERVAL_WORKING : ZAVU_PLANNER_INTERVAL_UNKNOWN;
    }

    bool keeps = true;
    int added = 0;
    int refused = ZAVU_PLANNER_CHANGE_OPERATION_PASTE;
};

TEST(PlannerManagerView, PassesCommandsOnAndAnswersForItsPlanner) {
    const FixedWorld world;
    Owner frame;
    auto* const view = new CarefulView;  // deletes itself
    ASSERT_TRUE(view->Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(0, 0, 500, 700), &frame, 1));
    CZavuPlannerManagerCtrl& planner = view->GetPlanner();
    planner.AddAppointment(new CZavuAppointment(March(12, 12), March(12, 13), u"A"));
    const auto run = [&](UINT command) {
        planner.SelectAppointment(planner.GetQueryAppointments()[0]);
        view->SendMessage(WM_COMMAND, command);
        user::Pump();
        return planner.GetQueryAppointmentsCount();
    };
    EXPECT_EQ(run(ID_EDIT_CUT), 1);
    EXPECT_EQ(run(ID_EDIT_PASTE), 1);
    view->refused = ZAVU_PLANNER_CHANGE_OPERATION_NONE;
    EXPECT_EQ(run(ID_EDIT_PASTE), 2);
    EXPECT_EQ(view->added, 2);
    view->keeps = false;
    EXPECT_EQ(run(ID_EDIT_CUT), 1);
    EXPECT_EQ(CClientDC(&planner).GetPixel(planner.GetCurrentView()->GetDayRect(March(12, 3)).CenterPoint()),
              RGB(1, 200, 3));
}

/// Writes down what it is told.
class Secretary : public CZavuPlannerManagerView {
public:
    CPoint menuPlace;
    LRESULT OnBeforeUpdateAppointment(CZavuAppointment*) override { return Note("may change?"); }
    void OnUpdateAppointment(CZavuAppointment*) override { Note("changed"); }
    LRESULT OnRemoveAppointment(CZavuAppointment*) override { return Note("may go?"); }
    void OnDragAppointments(DROPEFFECT) override { Note("dragged"); }
    void OnDropAppointments() override { Note("dropped"); }
    void OnSelectTimeInterval(COleDateTime from, COleDateTime to) override {
        Note(ToUtf8(from.Format(u"%d %H:%M-") + to.Format(u"%d %H:%M")));
    }
    BOOL OnPlannerWeekCaptionClick() override { return !Note("week"); }
    BOOL OnPlannerIconUpDownClick(BOOL up) override { return !Note(up ? "more above" : "more below"); }
    void OnPlannerResourceIDChanged() override { Note("resource"); }
    std::vector<std::string> Heard() {
        user::Pump();
        return std::exchange(heard, {});
    }

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message == WM_CONTEXTMENU) {
            menuPlace = CPoint(GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam));
            return 0;
        }
        return CZavuPlannerManagerView::WindowProc(message, wParam, lParam);
    }

private:
    LRESULT Note(std::string what) {
        heard.push_back(std::move(what));
        return 0;
    }
    std::vector<std::string> heard;
};

TEST(PlannerManagerView, HearsWhatTheUserDoes) {
    const FixedWorld world;
    Owner frame;
    auto* const view = new Secretary;  // deletes itself
    ASSERT_TRUE(view->Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(0, 0, 500, 700), &frame, 1));
    CZavuPlannerManagerCtrl& planner = view->GetPlanner();
    planner.AddAppointment(new CZavuAppointment(March(12, 12), March(12, 13), u"A"));
    const auto pointOf = [&](int hour) { return planner.GetCurrentView()->GetDayRect(March(12, hour)).CenterPoint(); };
    const auto clickOn = [&](int hit) {
        for (CPoint point(2, 2); point.y < 700; ++point.x) {
            if (view->HitTest(point) == hit) {
                user::Click(planner, point);
                return view->Heard();
            }
            if (point.x == 500) {
                point = CPoint(1, point.y + 3);
            }
        }
        return std::vector<std::string>();
    };
    view->Heard();
    DragMouse(planner, pointOf(14), pointOf(16), planner);
    EXPECT_THAT(view->Heard(), ElementsAre("12 14:00-12 17:00"));
    planner.SetType(ZAVU_PLANNER_TYPE_WORK_WEEK);
    const auto stripOf = [&](int day) {
        const CZavuPlannerView& week = *planner.GetCurrentView();
        return CPoint(week.GetDayRect(March(day, 14)).CenterPoint().x, week.GetViewRect().top - 4);
    };
    DragMouse(planner, stripOf(11), stripOf(13), planner);
    EXPECT_THAT(view->Heard(), ElementsAre("11 00:00-14 00:00"));
    planner.SetType(ZAVU_PLANNER_TYPE_DAY);
    planner.SetDate(March(12));
    DragMouse(planner, pointOf(12), pointOf(9), planner);
    EXPECT_THAT(view->Heard(), ElementsAre("may change?", "changed", "dropped", "dragged"));
    CZavuAppointment* const moved = planner.GetQueryAppointments()[0];
    DragMouse(planner, BottomEdgeOf(moved), pointOf(11), planner);
    EXPECT_THAT(view->Heard(), ElementsAre("may change?", "changed"));
    view->SendMessage(WM_TIMECHANGE);
    planner.SetImages(0);
    planner.SetTimeScale(ZAVU_PLANNER_TIME_SCALE_10);
    planner.AddAppointment(new CZavuAppointment(March(12, 1), March(12, 2), u"Early"));
    planner.AddAppointment(new CZavuAppointment(March(12, 22), March(12, 23), u"Late"));
    planner.SendMessage(WM_VSCROLL, SB_PAGEDOWN);
    EXPECT_THAT(clickOn(ZAVU_PLANNER_HT_ICON_UP), ElementsAre("more above"));
    EXPECT_THAT(clickOn(ZAVU_PLANNER_HT_ICON_DOWN), ElementsAre("more below"));
    planner.SetType(ZAVU_PLANNER_TYPE_MONTH);
    planner.SetDrawFlags(ZAVU_PLANNER_DRAW_WEEK_BAR);
    EXPECT_THAT(clickOn(ZAVU_PLANNER_HT_WEEK_CAPTION), ElementsAre("week"));
}

TEST(PlannerManagerView, TheMenuKeyAsksForAMenuAtTheSelection) {
    const FixedWorld world;
    Owner frame;
    auto* const view = new Secretary;  // deletes itself
    ASSERT_TRUE(view->Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(0, 0, 500, 700), &frame, 1));
    CZavuPlannerManagerCtrl& planner = view->GetPlanner();
    frame.SetActiveWindow();
    view->SetFocus();
    const auto place = [&] {
        user::Keys({VK_SHIFT, VK_F10});
        CPoint point = view->menuPlace;
        planner.ScreenToClient(&point);
        return point;
    };
    EXPECT_EQ(place(), planner.GetCurrentView()->GetDayRect(planner.GetSelectionStart()).TopLeft());
    auto* const tea = new CZavuAppointment(March(12, 12), March(12, 13), u"Tea");
    planner.AddAppointment(tea);
    user::Keys({VK_TAB});
    EXPECT_EQ(place(), tea->GetVisibleDrawRect().TopLeft());
    user::Keys({VK_TAB});
    // Out of sight, the hour leaves it to the view's edge.
    planner.SetTimeScale(ZAVU_PLANNER_TIME_SCALE_5);
    for (const int hour : {1, 23}) {
        planner.GetCurrentView()->SetSelection(March(12, hour), March(12, hour));
        EXPECT_TRUE(planner.GetCurrentView()->GetViewRect().PtInRect(place())) << hour;
    }
}

}  // namespace
