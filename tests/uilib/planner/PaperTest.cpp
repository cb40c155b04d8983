#include <regex>

#include "platform/app/core/Ids.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/app/printing/PrintInfo.h"
#include "platform/base/files/Path.h"
#include "platform/graphics/printing/Printing.h"
#include "tests/platform/printing/Pdf.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/uilib/planner/Planner.h"
#include "uilib/planner/PlannerManagerView.h"

namespace {

class PlannerOnPaper : public PlannerFixture {
protected:
    std::string PrintedText() {
        const auto file = folder.path() / "planner.pdf";
        PrinterSettings settings;
        settings.file = FromHostPath(file.string());
        CDC dc;
        dc.Attach(::CreatePrinterDC(settings));
        CPrintInfo info;
        info.m_rectDraw.SetRect(0, 0, dc.GetDeviceCaps(HORZRES), dc.GetDeviceCaps(VERTRES));
        EXPECT_TRUE(planner.OnPreparePrinting(&info));
        planner.OnBeginPrinting(&dc, &info);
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
        Pump();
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

}  // namespace
