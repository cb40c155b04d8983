#pragma once

#include <vector>

#include "platform/base/time/DateTime.h"

/// A date and time as a row of parts, and what keys do to the current one. It never holds an impossible date, or one
/// that the user has taken beyond the limits. Operations that edit answer whether the owner is to be told.
class CZavuDateTimeEditor {
public:
    enum class Part { None, CheckBox, Day, Month, Year, Hour, Minute, Designator, Second };
    enum MonthFormat { kShortName, kLongName, kNumber };
    struct Shown {
        bool checkBox = true;
        bool date = true;
        bool time = true;
        bool seconds = false;
        bool is24Hours = false;
        bool isClockByLocale = true;
    };

    static constexpr int kFirstYear = 100;
    static constexpr int kLastYear = 9998;

    COleDateTime m_value = COleDateTime::GetCurrentTime();
    COleDateTime m_minimum{kFirstYear, 1, 1, 0, 0, 0};  ///< 0.0: none, as for the next
    COleDateTime m_maximum{kLastYear, 12, 31, 23, 59, 59};
    Shown m_shown;

    /// Lines the parts up as the user's locale writes them; the first behind the check box becomes the current one.
    void BuildPartsFromLocale();
    const std::vector<Part>& Parts() const { return m_parts; }
    bool HasCheckBox() const { return !m_parts.empty() && m_parts.front() == Part::CheckBox; }
    int CurrentIndex() const { return m_nCurrent; }
    Part CurrentPart() const;
    /// Goes round at both ends.
    void SelectPart(int index);

    /// Names are in the run-time locale.
    CString GetPartText(Part part, const COleDateTime& date, int monthFormat) const;
    /// What stands behind a part: a blank behind the last.
    CString SeparatorBehind(int index) const;

    bool IsDateInRange(const COleDateTime& date) const;
    /// Where editing begins while no date is set: now, or the limit that is nearest to it.
    COleDateTime GetFirstValue() const;
    bool SpinPart(int delta);
    bool SetPartLimit(bool first);
    /// How typed digits become a year: two of them, in the hundred years up to `windowEnd`; or four, one over the
    /// other.
    struct YearEntry {
        bool hasTwoDigits;
        int windowEnd;
    };
    /// May go on to the next part.
    bool TypeDigit(int digit, int monthFormat, YearEntry entry);
    void ForgetDigit() { m_nPendingDigit = -1; }
    bool SelectMonthByLetter(WCHAR letter);
    bool SelectAmPmByLetter(WCHAR letter);

private:
    struct Fields;

    int TypedYear(int year, int number, int digit, YearEntry entry);
    bool TakeIfOther(const COleDateTime& date);

    std::vector<Part> m_parts;
    int m_nCurrent = 0;
    int m_nPendingDigit = -1;
    int m_nYearDigit = 0;  ///< how many were typed
    CString m_strDateSeparator;
    CString m_strTimeSeparator;
    CString m_strAM;
    CString m_strPM;
};
