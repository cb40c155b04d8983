#pragma once

#include <optional>
#include <vector>

#include "uilib/controls/pickers/dates/DateReading.h"

/// A date and time as a row of parts, and what keys do to the current one. It never holds an impossible date, or one
/// that the user has taken beyond the limits. Operations that edit answer whether the owner is to be told.
class CZavuDateTimeEditor {
public:
    using Part = DatePart;
    enum MonthFormat { kShortName, kLongName, kNumber };
    struct Shown {
        bool checkBox = true;
        bool date = true;
        bool time = true;
        bool seconds = false;
        bool is24Hours = false;
        bool isClockByLocale = true;
    };

    static constexpr int kFirstYear = DateFields::kFirstYear;
    static constexpr int kLastYear = DateFields::kLastYear;

    COleDateTime m_value = COleDateTime::GetCurrentTime();
    COleDateTime m_minimum{kFirstYear, 1, 1, 0, 0, 0};  ///< 0.0: none, as for the next
    COleDateTime m_maximum{kLastYear, 12, 31, 23, 59, 59};
    Shown m_shown;

    /// Lines the parts up as the user's locale writes them; the first behind the check box becomes the current one.
    void BuildPartsFromLocale();
    const std::vector<Part>& Parts() const { return m_parts; }
    bool HasCheckBox() const { return !m_parts.empty() && m_parts.front() == Part::CheckBox; }
    int CurrentIndex() const { return m_part; }
    Part CurrentPart() const;
    /// Goes round at both ends. A click may be meant for all of the date; who comes by keys wants just this part.
    void SelectPart(int index, bool isClicked = false);

    /// Names are in the run-time locale.
    CString GetPartText(Part part, const COleDateTime& date, int monthFormat) const;
    /// What stands behind a part: a blank behind the last.
    CString SeparatorBehind(int index) const;

    bool IsDateInRange(const COleDateTime& date) const;
    /// Nobody has set the date yet. Where there is only a time, 0.0 is midnight.
    bool IsUnset() const { return m_value.m_dt == 0 && m_shown.date; }
    /// Where editing begins while no date is set: now, or the limit that is nearest to it.
    COleDateTime GetFirstValue() const;
    /// What the user sees: the value, or what is being typed, which may still lie beyond the limits.
    COleDateTime GetShown() const;
    /// What is shown lies beyond the limits, so that the value is still another.
    bool IsShownRefused() const { return m_wished && !IsDateInRange(FitHiddenParts(m_wished->Date())); }
    bool SpinPart(int delta);
    bool SetPartLimit(bool first);
    /// All that was typed since a part was chosen is read anew with each sign, and so it counts as it is written: a
    /// part after the other, or all of a date, also over another part and in another order than the field's. What is
    /// longer than any date begins anew.
    bool Type(const TypedSign& sign, const DateEntry& entry);
    /// Takes the last sign back, also one without an effect.
    bool EraseTyped(const DateEntry& entry);
    /// What is typed from now on has nothing to do with what was typed before.
    void EndTyping();

private:
    /// Answers whether the value has taken what was typed.
    bool ReadTyped(const DateEntry& entry);
    DateNotation GetNotation() const;
    /// The first and the last day allowed can be entered whatever time is kept behind them, and so with seconds.
    COleDateTime FitHiddenParts(const COleDateTime& date) const;
    bool TakeIfOther(const COleDateTime& date);

    /// Where typing began.
    struct Start {
        int part = 0;
        COleDateTime value{};
        std::optional<DateFields> wished{};
    };

    std::vector<Part> m_parts;
    int m_part = 0;
    bool m_isClicked = false;
    std::optional<DateFields> m_wished;  ///< all that was typed, whether the value could take it or not
    std::vector<TypedSign> m_signs;      ///< since the part was chosen
    Start m_start;
    CString m_strDateSeparator;
    CString m_strTimeSeparator;
    CString m_strAM;
    CString m_strPM;
};
