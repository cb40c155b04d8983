#include "platform/base/time/DateTime.h"

#include <gtest/gtest.h>

#include <clocale>
#include <cmath>

#include "platform/base/files/MemoryFile.h"
#include "platform/base/objects/Map.h"
#include "platform/base/text/HostText.h"

void PrintTo(const COleDateTime& date, std::ostream* out) {
    *out << date.m_dt << " (status " << date.m_status << ')';
}

namespace {

LocaleSettings German() {
    LocaleSettings settings;
    settings.language = u"German";
    settings.country = u"Austria";
    settings.shortDate = u"dd.MM.yyyy";
    settings.time = u"HH:mm:ss";
    settings.morning = u"";
    settings.afternoon = u"";
    settings.monthNames[4] = u"Mai";
    settings.dayNames[0] = u"Sonntag";
    settings.firstDayOfWeek = 0;
    return settings;
}

class DateTime : public testing::Test {
protected:
    DateTime() { SetUserLocale(LocaleSettings()); }
    ~DateTime() override {
        SetUserLocale(LocaleSettings());
        _wsetlocale(LC_ALL, u"C");
        SetFixedLocalTime(nullptr);
    }
};

}  // namespace

TEST_F(DateTime, CountsDaysAsStoredValuesDo) {
    const struct {
        COleDateTime date;
        DATE value;
        int dayOfWeek;
    } cases[] = {
        {{1899, 12, 30, 0, 0, 0}, 0, 7},
        {{1899, 12, 29, 6, 0, 0}, -1.25, 6},
        {{1900, 1, 1, 12, 0, 0}, 2.5, 2},
        {{2000, 2, 29, 0, 0, 0}, 36585, 3},
        {{9999, 12, 31, 23, 59, 59}, 2958465 + 86399 / 86400.0, 6},
        {{100, 1, 1, 0, 0, 0}, -657434, 6},
    };
    for (const auto& [date, value, dayOfWeek] : cases) {
        EXPECT_EQ(date.GetStatus(), COleDateTime::valid);
        EXPECT_EQ(date.m_dt, value);
        EXPECT_EQ(date.GetDayOfWeek(), dayOfWeek) << value;
        SYSTEMTIME fields;
        ASSERT_TRUE(VariantTimeToSystemTime(value, &fields));
        EXPECT_EQ(COleDateTime(fields), date);
    }
}

TEST_F(DateTime, RefusesWhatDoesNotExist) {
    for (const COleDateTime& date :
         {COleDateTime(2023, 2, 29, 0, 0, 0), COleDateTime(2023, 13, 1, 0, 0, 0), COleDateTime(2023, 257, 1, 0, 0, 0),
          COleDateTime(2023, 1, 1, 24, 0, 0), COleDateTime(2023, 1, 1, 0, 69, 0), COleDateTime(99, 1, 1, 0, 0, 0),
          COleDateTime(2023, 0, 1, 0, 0, 0), COleDateTime(2958466.0), COleDateTime(std::nan(""))}) {
        EXPECT_EQ(date.GetStatus(), COleDateTime::invalid);
        EXPECT_EQ(date.GetYear(), -1);
        EXPECT_FALSE(date == date);
        EXPECT_FALSE(date < COleDateTime(1.0) || date > COleDateTime(1.0));
    }
    COleDateTime null, alsoNull;
    null.SetStatus(COleDateTime::null);
    alsoNull.SetStatus(COleDateTime::null);
    EXPECT_EQ(null, alsoNull);
    EXPECT_NE(null, COleDateTime());
    EXPECT_FALSE(null < COleDateTime());
    EXPECT_EQ((null + COleDateTimeSpan(1, 0, 0, 0)).GetStatus(), COleDateTime::null);
    EXPECT_EQ((COleDateTime(9999, 12, 31, 0, 0, 0) + COleDateTimeSpan(1, 0, 0, 0)).GetStatus(), COleDateTime::invalid);
    EXPECT_EQ(COleDateTimeSpan(3'615'898.0).GetStatus(), COleDateTimeSpan::invalid);
}

TEST_F(DateTime, TheSameMomentReachedInTwoWaysIsEqual) {
    const COleDateTime start(2024, 2, 28, 23, 0, 0);
    COleDateTime moved = start;
    for (int i = 0; i < 1000; ++i) {
        moved += COleDateTimeSpan(0, 0, 7, 1);
    }
    EXPECT_EQ(moved, start + COleDateTimeSpan(0, 0, 7000, 1000));
    EXPECT_EQ(moved, COleDateTime(2024, 3, 4, 19, 56, 40));
    for (int i = 0; i < 1000; ++i) {
        moved -= COleDateTimeSpan(0, 0, 7, 1);
    }
    EXPECT_EQ(moved, start);
    const COleDateTimeSpan back = COleDateTime(1899, 12, 28, 12, 0, 0) - COleDateTime(1900, 1, 1, 0, 0, 0);
    EXPECT_EQ(back.GetTotalDays(), -3.5);
    EXPECT_EQ(back.GetDays(), -3);
    EXPECT_EQ(back.GetHours(), -12);
    EXPECT_LT(COleDateTime(-1.25), COleDateTime(-1.5));

    CMap<COleDateTime, const COleDateTime&, int, int> map;
    map[start] = 5;
    EXPECT_EQ(map[moved], 5);
}

TEST_F(DateTime, FormatsAsTheUserWrites) {
    const SYSTEMTIME time{2024, 5, 0, 5, 13, 7, 9, 0};  // a Sunday, whatever the record says
    EXPECT_EQ(FormatDate(time), u"5/5/2024");
    EXPECT_EQ(FormatDate(time, DATE_LONGDATE), u"Sunday, May 5, 2024");
    EXPECT_EQ(FormatTime(time), u"1:07:09 PM");
    EXPECT_EQ(FormatTime(time, TIME_NOSECONDS), u"1:07 PM");
    EXPECT_EQ(FormatTime(time, TIME_NOMINUTESORSECONDS), u"1 PM");
    EXPECT_EQ(FormatTime(time, TIME_FORCE24HOURFORMAT | TIME_NOSECONDS), u"13:07");
    EXPECT_EQ(FormatDate(time, 0, u"d\ndddd"), u"5\nSunday");
    EXPECT_EQ(FormatDate(time, 0, u"ddd dd'd''d' MMM yy"), u"Sun 05d'd May 24");
    EXPECT_EQ(FormatTime(time, 0, u"hh':'mm'PM'"), u"01:07PM");
    EXPECT_EQ(FormatTime({2024, 1, 0, 1, 0, 0, 0, 0}, 0, u"h H t"), u"12 0 A");
    SetUserLocale(German());
    EXPECT_EQ(FormatDate(time), u"05.05.2024");
    EXPECT_EQ(FormatDate(time, 0, u"dddd, d. MMMM"), u"Sonntag, 5. Mai");
    EXPECT_EQ(FormatTime(time, TIME_NOSECONDS), u"13:07");
    EXPECT_EQ(COleDateTime(time).Format(0, LOCALE_USER_DEFAULT), u"05.05.2024 13:07:09");
    EXPECT_EQ(COleDateTime(2024, 5, 5, 0, 0, 0).Format(), u"05.05.2024");

    WCHAR buffer[11];
    EXPECT_EQ(GetDateFormat(LOCALE_USER_DEFAULT, 0, &time, nullptr, nullptr, 0), 11);
    EXPECT_EQ(GetDateFormat(LOCALE_USER_DEFAULT, 0, &time, nullptr, buffer, 11), 11);
    EXPECT_EQ(GetDateFormat(LOCALE_USER_DEFAULT, 0, &time, nullptr, buffer, 10), 0);
    const SYSTEMTIME impossible{2024, 2, 0, 30, 0, 0, 0, 0};
    EXPECT_EQ(GetDateFormat(LOCALE_USER_DEFAULT, 0, &impossible, nullptr, buffer, 11), 0);
    SetFixedLocalTime(&time);
    EXPECT_EQ(GetDateFormat(LOCALE_USER_DEFAULT, 0, nullptr, nullptr, buffer, 11), 11);
    EXPECT_EQ(CString(buffer), u"05.05.2024");
    EXPECT_EQ(COleDateTime::GetCurrentTime(), COleDateTime(time));
}

TEST_F(DateTime, AnswersWhatProgramsAskOfTheLocale) {
    const struct {
        LCTYPE kind;
        LPCWSTR american, german;
    } cases[] = {
        {LOCALE_IFIRSTDAYOFWEEK, u"6", u"0"},
        {LOCALE_IDATE, u"0", u"1"},
        {LOCALE_IDAYLZERO, u"0", u"1"},
        {LOCALE_SDATE, u"/", u"."},
        {LOCALE_ITIME, u"0", u"1"},
        {LOCALE_ITLZERO, u"0", u"1"},
        {LOCALE_STIME, u":", u":"},
        {LOCALE_S1159, u"AM", u""},
        {LOCALE_SENGCOUNTRY, u"United States", u"Austria"},
        {LOCALE_ITIMEMARKPOSN, u"0", u"0"},
    };
    for (const auto& [kind, american, german] : cases) {
        SetUserLocale(LocaleSettings());
        EXPECT_EQ(GetLocaleText(kind), american) << kind;
        SetUserLocale(German());
        EXPECT_EQ(GetLocaleText(kind), german) << kind;
    }
    // Signs that stand for year, month and day separate nothing else.
    LocaleSettings japanese;
    japanese.shortDate = u"yyyy\u5E74MM\u6708dd\u65E5";
    japanese.time = u"HH\u6642mm\u5206ss\u79D2";
    SetUserLocale(japanese);
    EXPECT_EQ(GetLocaleText(LOCALE_SDATE), u"/");
    EXPECT_EQ(GetLocaleText(LOCALE_STIME), u":");
    COleDateTime parsed;
    EXPECT_TRUE(parsed.ParseDateTime(u"2024\u5E7402\u670829\u65E5 14\u664205\u520630\u79D2"));
    EXPECT_EQ(parsed, COleDateTime(2024, 2, 29, 14, 5, 30));

    WCHAR buffer[4];
    EXPECT_EQ(GetLocaleInfo(LOCALE_USER_DEFAULT, 0x7777, buffer, 4), 0);
}

TEST_F(DateTime, AMonthAloneIsNoDate) {
    for (const LocaleSettings& settings : {LocaleSettings(), German()}) {
        SetUserLocale(settings);
        for (const LPCWSTR text : {u"Mar", u"Jan", u"January"}) {
            EXPECT_FALSE(COleDateTime().ParseDateTime(text)) << ToUtf8(CString(text));
        }
    }
}

TEST_F(DateTime, NamesInFormatFollowTheRuntimeLocaleOnly) {
    const COleDateTime date(2024, 5, 5, 13, 7, 9);
    SetUserLocale(German());
    EXPECT_EQ(date.Format(u"%A, %d %B %Y %H:%M:%S %p %I %j %y%%"), u"Sunday, 05 May 2024 13:07:09 PM 01 126 24%");
    EXPECT_EQ(CString(_wsetlocale(LC_ALL, nullptr)), u"C");
    EXPECT_EQ(_wsetlocale(LC_ALL, u"French_France"), nullptr);
    EXPECT_NE(_wsetlocale(LC_ALL, u"German_Austria"), nullptr);
    EXPECT_EQ(date.Format(u"%A, %d. %B"), u"Sonntag, 05. Mai");
    EXPECT_STREQ(std::setlocale(LC_ALL, nullptr), "C") << "the process's own locale must stay";
}

TEST_F(DateTime, ArchivesKeepValueAndStatus) {
    COleDateTime null(5.0);
    null.SetStatus(COleDateTime::null);
    CMemFile file;
    CArchive writing(&file, CArchive::store);
    writing << COleDateTime(1.5) << null << COleDateTimeSpan(2.5);
    writing.Close();
    EXPECT_EQ(file.GetLength(), 36u);
    file.SeekToBegin();
    CArchive reading(&file, CArchive::load);
    COleDateTime first, second;
    COleDateTimeSpan span;
    reading >> first >> second >> span;
    EXPECT_EQ(first, COleDateTime(1.5));
    EXPECT_EQ(second, null);
    EXPECT_EQ(span, COleDateTimeSpan(2.5));
}
