/*
 * Drives a calendar control by mouse, keyboard, timer and accessibility requests, and checks its
 * selection, its painting and what its parent is told. The fixture shows March 2025 as a child of
 * CalendarParent, which counts the change messages. The same parent can also drop down popup
 * calendars, and records the dates they end with. CellOf turns a day into a point to click, and
 * Selected turns the selection back into numbers. Two tests without the fixture check date
 * arithmetic and color shades.
 */
#include "uilib/planner/calendar/Calendar.h"

#include <gmock/gmock.h>

#include <clocale>

#include "platform/windows/accessibility/ReaderRequests.h"
#include "tests/uilib/controls/Host.h"
#include "tests/uilib/planner/FixedWorld.h"
#include "uilib/planner/calendar/LocaleSwitcher.h"
#include "uilib/themes/ColorShades.h"
#include "uilib/themes/looks/2003/VisualManager2003.h"

namespace {

using testing::ElementsAre;

class CalendarParent : public Host, public CZavuCalendarOwner {
public:
    void CloseCalendarPopup(const COleDateTime& date) override {
        outcomes.push_back(date);
        ::SendMessage(popup, WM_CLOSE, 0, 0);
    }
    CZavuCalendar& DropDown() {
        auto* const calendar = new CZavuCalendar;
        calendar->SetDate(March(10));
        calendar->EnableTodayButton();
        calendar->Create(WS_POPUP | WS_VISIBLE, CRect(), this, 0);
        // The handle, unlike the object, can still be asked about with IsWindow once the window is
        // gone. It is that of the latest popup only.
        popup = calendar->m_hWnd;
        return *calendar;
    }

    int changes = 0;
    HWND popup = nullptr;
    std::vector<COleDateTime> outcomes;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        changes += message == ROVA_CALENDAR_ON_SELCHANGED;
        return Host::WindowProc(message, wParam, lParam);
    }
};

/// Days before the first and after the last are those of the neighbouring months.
CPoint CellOf(const CZavuCalendar& calendar, int day, int month = 3) {
    CRect cell;
    EXPECT_TRUE(calendar.GetDayRect(2025, month, day, cell));
    return cell.CenterPoint();
}

class Calendar : public testing::Test {
protected:
    Calendar() {
        calendar.Create(WS_CHILD | WS_VISIBLE, CRect(), &parent, 1);
        Show(1, 1);
    }
    void Show(int columns, int rows) {
        const CSize month = calendar.CalcWindowSize();
        calendar.MoveWindow(0, 0, columns * month.cx, rows * month.cy);
    }
    std::vector<int> Selected() const {
        CList<DATE> days;
        calendar.GetSelectedDates(days);
        std::vector<int> numbers;
        for (const COleDateTime day : days) {
            numbers.push_back(day.GetMonth() * 100 + day.GetDay());
        }
        return numbers;
    }
    // Presses without releasing: the list stays open and holds the mouse capture, which is how it
    // is found. ChooseRow ends this with the release.
    CWnd& OpenMonthList(int index) {
        CRect month;
        calendar.GetMonthRect(index, month);
        user::Press(calendar, {month.CenterPoint().x, month.top + 4});
        return *CWnd::GetCapture();
    }
    static void ChooseRow(CWnd& list, int row) {
        CRect client;
        list.GetClientRect(&client);
        // The list has seven rows, with the month it was opened on in row 3. The point lies two
        // pixels into the chosen row.
        const CPoint point(10, 2 + row * (client.Height() / 7));
        user::Release(list, point);
    }

    FixedWorld world;
    CalendarParent parent;
    CZavuCalendar calendar;
};

TEST(Dates, AgreeWithThePlatformOnEveryKindOfDay) {
    // 97 leaves 6 when divided by 7, so the steps pass through every weekday. 45'296 seconds are
    // 12:34:56, as 12 * 3600 + 34 * 60 + 56.
    for (int day = dates::kFirstDay; day <= dates::kLastDay; day += 97) {
        const COleDateTime date = dates::At(day, 45'296);
        const int month = dates::MonthOf(day);
        ASSERT_EQ(date, Date(dates::YearOf(month), dates::MonthOfYear(month), dates::DayOfMonth(day), 12, 34, 56));
        ASSERT_EQ(date.GetDayOfWeek(), dates::Weekday(day) + 1);
        ASSERT_EQ(dates::Day(date), day);
    }
    EXPECT_FALSE(dates::IsValid(dates::At(dates::kLastDay + 1)));
    EXPECT_EQ(CZavuCalendar::GetMaxMonthDay(2, 1900), 28);
    EXPECT_EQ(CZavuCalendar::GetMaxMonthDay(2, 2000), 29);
}

TEST_F(Calendar, TheLineInsideItsBorderHasTheColorOfTheLook) {
    CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(CZavuVisualManager2003));
    calendar.ModifyStyle(0, WS_BORDER, SWP_FRAMECHANGED);
    user::Pump();
    const CWindowDC dc(&calendar);
    // A window DC starts at the border, so (0, 0) is the border and (1, 1) the first pixel inside
    // it.
    const COLORREF before = dc.GetPixel(1, 1);
    calendar.EnableVisualManagerStyle();
    user::Pump();
    EXPECT_NE(dc.GetPixel(1, 1), before);
    EXPECT_EQ(dc.GetPixel(1, 1), dc.GetPixel(2, 2));
    CZavuVisualManager::SetManagerClass(nullptr);
}

TEST_F(Calendar, MonthsFillTheWindowAndOnlyTheOuterOnesShowNeighbours) {
    Show(3, 2);
    ASSERT_EQ(calendar.GetMonthCount(), 6);
    EXPECT_EQ(calendar.GetLastShownDate(), Date(2025, 8, 31, 23, 59, 59));
    CRect third;
    calendar.GetMonthRect(2, third);
    EXPECT_EQ(calendar.GetNextArrowRect().right, third.right);

    int neighbour = 0;
    EXPECT_EQ(calendar.HitTestDay(CellOf(calendar, 0), neighbour), Date(2025, 2, 28));
    EXPECT_EQ(neighbour, -1);
    EXPECT_EQ(calendar.HitTestDay(CellOf(calendar, 32, 8), neighbour), Date(2025, 9, 1));
    EXPECT_EQ(neighbour, 1);
    CRect cell;
    // April 1 has its cell in April's own month here, so March gets no grey one for it.
    calendar.GetDayRect(2025, 3, 32, cell);
    EXPECT_TRUE(cell.IsRectEmpty());
}

TEST_F(Calendar, AClickSelectsAndTellsOnce) {
    user::Click(calendar, CellOf(calendar, 10));
    user::Click(calendar, CellOf(calendar, 10));
    EXPECT_EQ(calendar.GetDate(), March(10));
    EXPECT_EQ(parent.changes, 1);

    // Day 33 of March is April 2; choosing a grey day also moves the calendar to its month.
    user::Click(calendar, CellOf(calendar, 33));
    EXPECT_EQ(calendar.GetDate(), Date(2025, 4, 2));
    EXPECT_EQ(calendar.GetMonthDate(0), Date(2025, 4, 1));
}

TEST_F(Calendar, ADayIsUnselectedAloneAndItsMonthIsFound) {
    calendar.EnableMultipleSelection();
    calendar.SelectDate(March(10));
    calendar.SelectDate(March(12), TRUE);
    const int told = parent.changes;
    // The second time there is nothing left to unselect, and so nothing to tell.
    for (int time = 0; time < 2; ++time) {
        calendar.UnselectDate(CZavuCalendar::GetDateOnly(March(10, 15)));
    }
    EXPECT_THAT(Selected(), ElementsAre(312));
    EXPECT_EQ(parent.changes, told + 1);

    Show(2, 1);
    CRect april, second;
    EXPECT_EQ(calendar.GetMonthRectByMonth(2025, 4, april), 1);
    EXPECT_TRUE(calendar.GetMonthRect(1, second));
    EXPECT_EQ(april, second);
    EXPECT_EQ(calendar.GetMonthRectByMonth(2025, 5, april), -1);
    EXPECT_EQ(calendar.GetWeekStart(March(12)), March(9));
}

TEST_F(Calendar, ASelectedDayIsBroughtIntoViewToo) {
    Show(2, 1);
    calendar.SetDate(March(12));
    const COleDateTime later = Date(2025, 4, 12);
    calendar.SelectDate(later);
    // One column leaves March alone in view, while April 12 stays selected. Selecting it again
    // must scroll to it but is no change to tell.
    Show(1, 1);
    CRect cell;
    ASSERT_FALSE(calendar.GetDayRect(2025, 4, 12, cell));
    parent.changes = 0;
    calendar.SelectDate(later);
    EXPECT_TRUE(calendar.GetDayRect(2025, 4, 12, cell));
    EXPECT_EQ(parent.changes, 0);
}

TEST_F(Calendar, WithoutRoomForTodaysButtonItsLowestDaysAreStillPainted) {
    calendar.EnableMultipleSelection();
    calendar.EnableTodayButton();
    // March 31 is in the sixth and lowest row. The window was sized for the month alone before the
    // button was enabled, so the button has no place of its own.
    user::Click(calendar, CellOf(calendar, 31));
    ASSERT_THAT(Selected(), ElementsAre(331));
    const std::vector<COLORREF> afterTheClick = PaintedOf(calendar);
    EXPECT_EQ(SeenOf(calendar), afterTheClick);
}

TEST_F(Calendar, TheFrameAroundTodayFollowsTheClock) {
    calendar.SetDate(March(1));
    const auto yesterday = SeenOf(calendar);
    const SYSTEMTIME midnight{2025, 3, 4, 13, 0, 0, 0, 0};
    SetFixedLocalTime(&midnight);
    EXPECT_EQ(PaintedOf(calendar), yesterday);
    // The new time alone changes nothing on the screen; the tick of the clock timer makes the
    // calendar look at it.
    calendar.SendMessage(WM_TIMER, CZavuCalendar::kClockTimer);
    const auto today = PaintedOf(calendar);
    EXPECT_NE(today, yesterday);
    EXPECT_EQ(SeenOf(calendar), today);
    // KillTimer succeeds only for a timer that exists, so this proves that it was still set.
    EXPECT_TRUE(calendar.KillTimer(CZavuCalendar::kClockTimer)) << "the clock stands still";
}

TEST_F(Calendar, DragsSelectRangesAndWeeks) {
    calendar.EnableMultipleSelection();
    user::Drag(calendar, CellOf(calendar, 8), CellOf(calendar, 3));
    {
        const user::HeldKey control(VK_CONTROL);
        // With Control held, a drag over selected days takes them out: from 3 to 8, the days 5 to
        // 7 go, and 3, 4 and 8 remain.
        user::Drag(calendar, CellOf(calendar, 5), CellOf(calendar, 7));
    }
    EXPECT_THAT(Selected(), ElementsAre(303, 304, 308));
    EXPECT_EQ(parent.changes, 2);

    calendar.EnableMultipleSelection(TRUE, -1, TRUE);
    // Whole weeks are selected now: the 5th lies in March 2 to 8 and the 13th in March 9 to 15, 14
    // days in all.
    user::Drag(calendar, CellOf(calendar, 5), CellOf(calendar, 13));
    EXPECT_EQ(Selected().size(), 14U);
    EXPECT_EQ(calendar.GetDate(), March(2));

    calendar.EnableWeekNumbers();
    CRect month;
    calendar.GetMonthRect(0, month);
    user::Click(calendar, {month.left + 2, CellOf(calendar, 12).y});
    EXPECT_THAT(Selected(), ElementsAre(309, 310, 311, 312, 313, 314, 315));
    calendar.GoToNextMonth();
    EXPECT_EQ(calendar.GetDate(), Date(2025, 4, 13)) << "the third row, as before";
}

TEST_F(Calendar, JanuaryBeginsWithTheFirstWeekAndDecemberEndsWithThe53rd) {
    calendar.EnableWeekNumbers();
    const auto numberBeside = [&](int year, int month, int day) {
        calendar.SetDate(Date(year, month, 15));
        CRect cell;
        EXPECT_TRUE(calendar.GetDayRect(year, month, day, cell));
        CRect client;
        calendar.GetClientRect(&client);
        Canvas canvas(client.Width(), client.Height());
        calendar.SendMessage(WM_PRINTCLIENT, reinterpret_cast<WPARAM>(canvas.m_hDC), PRF_CLIENT);
        // Only the strip left of the row's first day is taken, so that the pictures differ by the
        // week number and not by the days.
        return canvas.Pixels(CRect(2, cell.top + 1, cell.left - 3, cell.bottom - 1));
    };
    for (const int monday : {0, 1}) {
        calendar.SetFirstDayOfWeek(monday);
        // The week from December 27, 2026 is looked at on two pages: in January 2027 it bears the
        // same number as the first row of January 2026, but in December another one. Counted from
        // January 1, 2027, December 27 is day -4, and December 34 is January 3. With Monday first,
        // the rows begin a day later.
        const auto first = numberBeside(2027, 1, -4 + monday);
        EXPECT_EQ(numberBeside(2026, 1, -3 + monday), first);
        EXPECT_NE(numberBeside(2026, 12, 27 + monday), first);
        EXPECT_EQ(numberBeside(2026, 12, 34 + monday), first) << "the week after it";
    }
}

TEST_F(Calendar, ACancelledDragLeavesTheFormerSelection) {
    calendar.EnableMultipleSelection();
    user::Drag(calendar, CellOf(calendar, 5), CellOf(calendar, 7));
    const auto before = PixelsOf(calendar);
    for (const bool isStolen : {false, true}) {
        user::Press(calendar, CellOf(calendar, 3));
        user::Mouse(calendar, CellOf(calendar, 20));
        EXPECT_NE(PixelsOf(calendar), before);
        isStolen ? static_cast<void>(parent.SetCapture()) : static_cast<void>(calendar.SendMessage(WM_CANCELMODE));
        EXPECT_EQ(PixelsOf(calendar), before);
        // The late release must not select anything, and the parent's capture has to end before
        // the next round.
        user::Release(calendar, CellOf(calendar, 20));
        ::ReleaseCapture();
        EXPECT_THAT(Selected(), ElementsAre(305, 306, 307));
    }
    EXPECT_EQ(parent.changes, 1);
}

TEST_F(Calendar, TheSelectionFollowsNavigationWithinTheLimits) {
    calendar.SetDate(March(31));
    user::Wheel(calendar, CellOf(calendar, 10), 1);
    EXPECT_EQ(calendar.GetDate(), Date(2025, 2, 28));

    calendar.SetMaxDate(March(15));
    user::Click(calendar, calendar.GetNextArrowRect().CenterPoint());
    user::Click(calendar, calendar.GetNextArrowRect().CenterPoint());
    EXPECT_EQ(calendar.GetMonthDate(0), March(1));
    // A limit at midnight leaves its own day out, so the 14th is the last one allowed.
    EXPECT_EQ(calendar.GetDate(), March(14));
    calendar.SetDate(March(15));
    EXPECT_EQ(calendar.GetDate(), March(14));
}

TEST_F(Calendar, ALimitWithATimeOfDayAllowsItsDay) {
    calendar.SetMinDate(March(12, 10, 30));
    calendar.SetMaxDate(March(20, 10, 30));
    for (const int day : {20, 12}) {
        user::Click(calendar, CellOf(calendar, day));
        EXPECT_EQ(calendar.GetDate(), March(day));
    }
    calendar.SetDate(March(11));
    EXPECT_EQ(calendar.GetDate(), March(12));
}

TEST_F(Calendar, ASelectedWeekStaysInViewInEveryMonth) {
    calendar.EnableMultipleSelection(TRUE, -1, TRUE);
    for (const int direction : {1, -1}) {
        for (int week = 0; week < 53; ++week) {
            // Week 0 starts on Sunday, December 29, 2024, and week 52 on December 28, 2025. The
            // month to begin with is 1 + week * 12 / 53, from 1 for week 0 to 12 for week 52, as
            // 624 / 53 is 11.
            const int first = dates::WeekStart(dates::Day(Date(2025, 1, 1)), 0) + week * 7;
            CList<DATE> days;
            for (int day = first; day < first + 7; ++day) {
                days.AddTail(dates::At(day).m_dt);
            }
            calendar.GoToMonth(2025, 1 + week * 12 / 53);
            calendar.SetSelectedDates(days, FALSE, TRUE);
            direction > 0 ? calendar.GoToNextMonth() : calendar.GoToPrevMonth();
            const int month = dates::MonthOf(calendar.GetMonthDate(0));
            const int selected = dates::Day(calendar.GetDate());
            // A week over the turn of a month counts as in view if either its first or its last
            // day is in the month shown.
            EXPECT_TRUE(dates::MonthOf(selected) == month || dates::MonthOf(selected + 6) == month)
                << week << " " << direction;
        }
    }
}

TEST_F(Calendar, AHeldArrowRepeatsWhileTheMouseIsOnIt) {
    const CPoint point = calendar.GetNextArrowRect().CenterPoint();
    user::Press(calendar, point);
    // The press moves from March to April, the tick on the arrow to May, and the tick away from it
    // moves nothing. The ticks are sent by hand, and the control's own timer is stopped so that no
    // other comes in between.
    calendar.SendMessage(WM_TIMER, 1);
    calendar.KillTimer(1);
    user::Mouse(calendar, point + CSize(0, 100));
    calendar.SendMessage(WM_TIMER, 1);
    user::Release(calendar, point + CSize(0, 100));
    EXPECT_EQ(calendar.GetMonthDate(0), Date(2025, 5, 1));
}

TEST_F(Calendar, TheMonthListMovesAllMonthsAndOffersNoneOutsideTheLimits) {
    Show(2, 1);
    // The second month shown is April, in row 3, so row 0 is January.
    ChooseRow(OpenMonthList(1), 0);
    EXPECT_EQ(calendar.GetMonthDate(1), Date(2025, 1, 1));

    calendar.SetMaxDate(Date(2025, 2, 20));
    // January is now in row 3 and row 6 is April, beyond the limit, so nothing moves.
    ChooseRow(OpenMonthList(1), 6);
    EXPECT_EQ(calendar.GetMonthDate(1), Date(2025, 1, 1));
    EXPECT_EQ(CWnd::GetCapture(), nullptr);

    const HWND list = OpenMonthList(0);
    parent.EnableWindow(FALSE);  // as when a message box comes up
    ::SendMessage(list, WM_CANCELMODE, 0, 0);
    EXPECT_FALSE(::IsWindow(list));
}

TEST_F(Calendar, TheMonthListScrollsWhileTheMouseIsBeyondIt) {
    parent.SetWindowPos(nullptr, 100, 300, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
    user::Pump();  // the desktop first tells where its own pointer is
    CWnd& list = OpenMonthList(0);
    CRect place;
    list.GetWindowRect(&place);
    // The list shows March in the middle, and so February in its third row. The timer is the test's.
    for (const int below : {place.Height() + 20, place.Height() + 20, place.Height() + 20, -20}) {
        // Three ticks below the list and one above it move it down by two, so the third row goes
        // from February to April.
        user::Mouse(list, CPoint(10, below));
        list.SendMessage(WM_TIMER, 1);
        list.KillTimer(1);
    }
    ChooseRow(list, 2);
    EXPECT_EQ(calendar.GetMonthDate(0), Date(2025, 4, 1));
}

TEST_F(Calendar, APopupTellsItsOwnerOnceHoweverItEnds) {
    CZavuCalendar* popup = &parent.DropDown();
    user::Click(*popup, CellOf(*popup, 10));
    parent.DropDown();
    user::Keys({VK_ESCAPE});
    parent.DropDown().SendMessage(WM_COMMAND, CZavuCalendar::kTodayButtonId);
    parent.DropDown();
    parent.SetFocus();
    // In order: a day clicked, Escape, the button for today, and the focus lost to the parent.
    EXPECT_THAT(parent.outcomes, ElementsAre(March(10), COleDateTime(), March(12), COleDateTime()));
    EXPECT_FALSE(::IsWindow(parent.popup));

    // Neither a grey day nor the month list closes it.
    popup = &parent.DropDown();
    user::Click(*popup, CellOf(*popup, 33));
    // April 2 is a Wednesday, the middle one of seven columns, so its x falls in the middle of the
    // header. Row 3 of the list is April and row 4 May, and the 2nd is kept.
    user::Press(*popup, {CellOf(*popup, 2, 4).x, 4});
    ChooseRow(*CWnd::GetCapture(), 4);
    ASSERT_TRUE(::IsWindow(parent.popup));
    EXPECT_EQ(popup->GetDate(), Date(2025, 5, 2));
    popup->DestroyWindow();
}

TEST_F(Calendar, OnlyShownDaysAreMarked) {
    const auto plain = PixelsOf(calendar);
    CArray<DATE> days;
    days.Add(March(4, 9).m_dt);
    // April 4 stands in the last row of March as a grey day, and is not marked there.
    days.Add(Date(2025, 4, 4).m_dt);
    calendar.SetMarkedDates(days);
    EXPECT_TRUE(calendar.IsDateMarked(2025, 3, 4));
    EXPECT_FALSE(calendar.IsDateMarked(2025, 4, 4));
    EXPECT_NE(PixelsOf(calendar), plain);
}

TEST_F(Calendar, PrintsItsBorderAndItsDays) {
    // No pixel may keep this color, so border and client area together must cover the whole
    // canvas.
    constexpr COLORREF kEmpty = RGB(255, 0, 255);
    calendar.ModifyStyle(0, WS_BORDER, SWP_FRAMECHANGED);
    CRect window;
    calendar.GetWindowRect(&window);
    Canvas canvas(window.Width(), window.Height(), kEmpty);
    calendar.SendMessage(WM_PRINT, reinterpret_cast<WPARAM>(canvas.m_hDC), PRF_CLIENT | PRF_NONCLIENT);
    EXPECT_EQ(std::ranges::count(canvas.Pixels(CRect(CPoint(), window.Size())), kEmpty), 0);
}

TEST_F(Calendar, ScreenReadersAreToldItsNameAndItsDate) {
    const auto told = [&] {
        return std::pair(AskAccessible(calendar, CHILDID_SELF, &IAccessible::get_accName),
                         AskAccessible(calendar, CHILDID_SELF, &IAccessible::get_accValue));
    };
    EXPECT_EQ(told(), std::pair(CString(u"Calendar"), CString()));
    calendar.SetDate(March(10));
    calendar.SetWindowText(u"Delivery");
    EXPECT_EQ(told(), std::pair(CString(u"Delivery"), CString(u"Monday, March 10, 2025")));
}

TEST_F(Calendar, ScreenReadersFindAndChooseItsDays) {
    calendar.SetDate(March(10));
    calendar.SetMaxDate(March(20));
    IAccessible* object = nullptr;
    ASSERT_EQ(::AccessibleObjectFromWindow(calendar, OBJID_ALLITEMS, &object), S_OK);
    const auto childOf = [&](const COleDateTime& date) {
        return static_cast<LONG>(dates::Day(date) - dates::Day(calendar.GetFirstShownDate()) + 1);
    };
    const LONG day = childOf(March(14));
    EXPECT_EQ(AskAccessible(calendar, day, &IAccessible::get_accName, OBJID_ALLITEMS), u"Friday, March 14, 2025");
    CRect told;
    // accLocation gives a width and a height in the last two places, so of this rectangle only the
    // top left corner is usable, in screen coordinates.
    object->accLocation(&told.left, &told.top, &told.right, &told.bottom, _variant_t(day));
    CPoint place = told.TopLeft();
    calendar.ScreenToClient(&place);
    EXPECT_EQ(calendar.HitTestMonthDay(place), March(14));
    EXPECT_EQ(object->accDoDefaultAction(_variant_t(day)), S_OK);
    EXPECT_EQ(calendar.GetDate(), March(14));
    object->accDoDefaultAction(_variant_t(childOf(March(25))));
    EXPECT_EQ(calendar.GetDate(), March(14)) << "it is beyond the last one allowed";
    // AccessibleObjectFromWindow handed over a reference that is ours to give back.
    object->Release();
}

TEST_F(Calendar, NamesAreTheUsersWhileTheSwitcherLives) {
    LocaleSettings german;
    german.language = u"German";
    german.monthNames[2] = u"März";
    SetUserLocale(german);
    {
        const CZavuLocaleSwitcher user(FALSE);
        EXPECT_EQ(March(1).Format(u"%B"), u"März");
    }
    // With TRUE the month names stay English, although the user's locale is still German.
    const CZavuLocaleSwitcher kept(TRUE);
    EXPECT_EQ(March(1).Format(u"%B"), u"March");
}

TEST(ColorShades, ADarkBaseIsLiftedAndFourEntriesStay) {
    ZAVU_GRID_COLOR_THEME theme;
    // Every entry starts as 7, so those the calculation leaves alone can be counted afterwards.
    std::ranges::fill(theme.colors, 7);
    CalculateColorShades(RGB(40, 40, 40), theme);
    EXPECT_NEAR(GetRValue(theme.colors[1]), 0.85 * 255, 1);
    EXPECT_NEAR(GetGValue(theme.colors[3]), 0.35 * 255, 1);
    EXPECT_EQ(std::ranges::count(theme.colors, 7), 4);
}

}  // namespace
