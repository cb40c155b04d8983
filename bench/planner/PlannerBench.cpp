// Processor time of three things: a month of old series against libical, the calendar's next month against Qt's
// calendar widget, and a full month view on a large storage.

#include <libical/ical.h>

#include <QApplication>
#include <QCalendarWidget>
#include <algorithm>
#include <cstdio>
#include <string>
#include <vector>

#include "bench/ProcessorTime.h"
#include "platform/app/core/WinApp.h"
#include "platform/base/text/HostText.h"
#include "platform/controls/StandardControls.h"
#include "platform/windows/queue/Life.h"
#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/calendar/Calendar.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/model/AppointmentStorage.h"
#include "uilib/planner/model/Recurrence.h"
#include "uilib/planner/model/RecurrenceRules.h"

namespace {

/// The median, in milliseconds.
template <class Work>
double Measure(int rounds, Work work) {
    std::vector<double> times;
    for (int round = 0; round < rounds; ++round) {
        times.push_back(ProcessorTime(work));
    }
    return Median(std::move(times));
}

void Report(const char* work, double peer, double ours) {
    std::printf("%-28s peer %8.3f ms  ours %7.3f ms  %6.1f times as fast\n", work, peer, ours, peer / ours);
}

// ---- series ----

/// The four patterns in turn; answers what iCalendar calls it.
std::string MakeRule(int number, std::unique_ptr<CZavuRecurrenceBaseRule>& rule) {
    const int variant = number / 4;
    const std::string interval = std::to_string(1 + variant % 3);
    if (number % 4 == 0) {
        auto daily = std::make_unique<CZavuRecurrenceRuleDaily>();
        daily->SetInterval(1 + variant % 3);
        rule = std::move(daily);
        return "FREQ=DAILY;INTERVAL=" + interval;
    }
    if (number % 4 == 1) {
        auto weekly = std::make_unique<CZavuRecurrenceRuleWeekly>();
        weekly->SetInterval(1 + variant % 3);
        weekly->SetDays(CZavuRecurrenceRuleWeekly::kMonday | CZavuRecurrenceRuleWeekly::kThursday);
        rule = std::move(weekly);
        return "FREQ=WEEKLY;WKST=MO;BYDAY=MO,TH;INTERVAL=" + interval;
    }
    if (number % 4 == 2) {
        auto monthly = std::make_unique<CZavuRecurrenceRuleMonthly>();
        monthly->SetKind(CZavuRecurrenceRuleMonthly::kByOrdinal);
        monthly->SetOrdinal(CZavuRecurrenceRuleMonthly::kSecond);
        monthly->SetDayKind(CZavuRecurrenceRuleMonthly::kFriday);
        rule = std::move(monthly);
        return "FREQ=MONTHLY;BYDAY=2FR";
    }
    auto yearly = std::make_unique<CZavuRecurrenceRuleYearly>();
    yearly->SetMonth(CZavuRecurrenceRuleYearly::kByNumber, 1 + variant % 12);
    yearly->SetDay(15);
    rule = std::move(yearly);
    return "FREQ=YEARLY;BYMONTHDAY=15;BYMONTH=" + std::to_string(1 + variant % 12);
}

icaltimetype PeerDate(const COleDateTime& date) {
    return icaltime_from_string(ToUtf8(date.Format(u"%Y%m%d").View()).c_str());
}

/// libical only has to find the days, and may jump to the month; we make whole appointments, and sort them.
bool CompareSeries() {
    const COleDateTime first(2025, 3, 1, 0, 0, 0);
    const COleDateTime last(2025, 3, 31, 23, 59, 59);
    CZavuAppointmentStorage storage;
    std::vector<std::pair<icalrecurrencetype, icaltimetype>> peerRules;
    for (int number = 0; number < 1000; ++number) {
        std::unique_ptr<CZavuRecurrenceBaseRule> rule;
        const std::string text = MakeRule(number, rule);
        rule->SetStartDate(dates::AddDays(COleDateTime(2015, 3, 1, 0, 0, 0), -(number % 50)));
        rule->SetTimeStart(COleDateTimeSpan(0, 8 + number % 9, 0, 0));
        rule->SetTimeFinish(COleDateTimeSpan(0, 9 + number % 9, 0, 0));
        rule->CorrectStart();
        peerRules.emplace_back(icalrecurrencetype_from_string(text.c_str()), PeerDate(rule->GetStartDate()));
        auto* const master = new CZavuAppointment;
        master->SetDescription(u"A series");
        master->SetRecurrence(new CZavuRecurrence(rule.get()));
        storage.Add(master);
    }

    INT_PTR peerCount = 0;
    const icaltimetype begin = PeerDate(first);
    const icaltimetype end = PeerDate(last);
    const double peer = Measure(15, [&] {
        peerCount = 0;
        for (const auto& [rule, start] : peerRules) {
            icalrecur_iterator* const walk = icalrecur_iterator_new(rule, start);
            icalrecur_iterator_set_start(walk, begin);
            for (icaltimetype day;
                 !icaltime_is_null_time(day = icalrecur_iterator_next(walk)) && icaltime_compare(day, end) <= 0;) {
                ++peerCount;
            }
            icalrecur_iterator_free(walk);
        }
    });
    CZavuQueriedAppointments found;
    const double ours = Measure(15, [&] {
        found.Refill([&](CZavuAppointmentArray& array) { storage.Query(array, first, last); });
        // As the message loop does before it looks for the next message.
        windows::EndWhoIsGone();
    });
    Report("a month of 1,000 series", peer, ours);
    std::printf("%-28s peer %8ld     ours %7ld\n", "  their occurrences", static_cast<long>(peerCount),
                static_cast<long>(found.GetSize()));
    return peerCount == found.GetSize();
}

// ---- windows ----

constexpr int kMonthsTurned = 300;
constexpr CSize kCalendarSize(260, 200);

double MeasurePeerCalendar(int argumentCount, char** arguments) {
    QApplication application(argumentCount, arguments);
    QApplication::setStyle("Fusion");
    QCalendarWidget calendar;
    calendar.setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
    calendar.resize(kCalendarSize.cx, kCalendarSize.cy);
    calendar.show();
    return Measure(kMonthsTurned, [&] {
        calendar.showNextMonth();
        QApplication::processEvents();
    });
}

void Paint() {
    for (MSG message; ::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE);) {
        ::DispatchMessage(&message);
    }
}

class Frame : public CWnd {
public:
    explicit Frame(const CRect& rect) {
        CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE | WS_CLIPCHILDREN, rect, nullptr, 0);
    }
};

double MeasureCalendar() {
    const CRect whole(CPoint(), kCalendarSize);
    Frame frame(whole);
    CZavuCalendar calendar;
    calendar.EnableFillMode();
    calendar.Create(WS_CHILD | WS_VISIBLE, whole, &frame, 1);
    const double time = Measure(kMonthsTurned, [&] {
        calendar.GoToNextMonth();
        Paint();
    });
    frame.DestroyWindow();
    return time;
}

/// Every view is given 200 appointments to show, among 100,000.
void MeasureViews() {
    const CRect whole(0, 0, 1280, 900);
    const int monday = dates::Day(COleDateTime(2025, 3, 3, 0, 0, 0));
    for (const auto& [name, type, days] :
         {std::tuple("work week", ZAVU_PLANNER_TYPE_WORK_WEEK, 5), std::tuple("week", ZAVU_PLANNER_TYPE_WEEK, 7),
          std::tuple("month", ZAVU_PLANNER_TYPE_MONTH, 35)}) {
        Frame frame(whole);
        CZavuPlannerManagerCtrl planner;
        planner.Create(WS_CHILD | WS_VISIBLE, whole, &frame, 1);
        planner.SetType(type);
        planner.SetTimeScale(ZAVU_PLANNER_TIME_SCALE_30);
        planner.SetDate(dates::At(monday));
        const int firstDay = dates::Day(planner.GetDateStart());
        for (int number = 0; number < 100'000; ++number) {
            const int day = firstDay + (number / 200 - 250) * 35 + number % 200 % days;
            const COleDateTime start = dates::At(day, number % 200 * 7 % 44 * 1800);
            CString text;
            text.Format(u"Meeting number %d", number);
            planner.AddAppointment(new CZavuAppointment(start, dates::AddSeconds(start, dates::kSecondsPerHour), text),
                                   FALSE, FALSE);
        }
        const double time = Measure(41, [&] {
            planner.QueryAppointments();
            planner.AdjustLayout();
            Paint();
        });
        std::printf("%-9s %3d of 100,000 queried, laid out and painted in %6.2f ms\n", name,
                    planner.GetQueryAppointmentsCount(), time);
        frame.DestroyWindow();
    }
}

}  // namespace

int main(int argumentCount, char** arguments) {
    setenv("QT_QPA_PLATFORM", "offscreen", 0);
    const bool agree = CompareSeries();
    // One after the other: a process has one application object at a time.
    const double peer = MeasurePeerCalendar(argumentCount, arguments);
    CWinApp program(u"Planner benchmark");
    controls::RegisterStandardControls();
    Report("the calendar's next month", peer, MeasureCalendar());
    MeasureViews();
    return agree ? 0 : 1;
}
