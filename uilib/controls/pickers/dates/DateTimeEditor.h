#pragma once

#include <optional>
#include <span>
#include <string>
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
    int CurrentIndex() const { return m_typing.part; }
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
    bool IsShownRefused() const { return m_typing.wished && !IsDateInRange(FitHiddenParts(m_typing.wished->Date())); }
    bool SpinPart(int delta);
    bool SetPartLimit(bool first);
    /// How typed digits become a year: two of them, in the hundred years up to `windowEnd`, and four where they begin
    /// with 19 or 20; or always four, one over the other.
    struct YearEntry {
        bool hasTwoDigits;
        int windowEnd;
    };
    /// Goes on to the next part when this one is complete. The parts count together: each may come before the others
    /// that make it possible.
    bool TypeDigit(int digit, YearEntry entry);
    /// A sign between two parts ends the one that was begun. False: it doesn't follow what was typed.
    bool TypeSeparator();
    /// Comes before each sign that is typed, so that it can be taken back: also one without an effect.
    void NoteStep(WCHAR sign);
    bool EraseTyped(YearEntry entry);
    /// What is typed from now on has nothing to do with what was typed before.
    void EndTyping();
    /// What is being typed began over a part of the date.
    bool IsDateChosen() const;
    /// A month's name may be typed over another part: "June 15" over the day. The letter was noted; the numbers before
    /// it become the parts before the month. False: there aren't as many, and nothing holds any more.
    bool GoToMonth(YearEntry entry);
    /// From the numbers of the time, of which the last may be left out: "3 PM". False: there is no such part.
    bool GoToHalfOfDay();
    /// Whether the current part has a name that goes on with the letter, or begins with it.
    bool HasName(WCHAR letter) const;
    /// Whether the name that is being spelled goes on with the sign, which may be a blank or a digit: "tháng 5".
    bool IsInName(WCHAR sign) const;
    /// The number in the current part could have more digits.
    bool IsNumberBegun() const { return m_typing.digits > 0; }
    /// Letters that follow each other spell a name; any other one chooses the next name that begins with it.
    bool SelectMonthByLetter(WCHAR letter);
    bool SelectAmPmByLetter(WCHAR letter);
    bool SwitchHalfOfDay();

private:
    /// A date taken apart. It may be impossible.
    struct Fields {
        explicit Fields(const COleDateTime& date);
        int DaysInMonth() const;
        /// The last day of a month stays the last, unless it was typed.
        void SetMonth(int other);
        /// The nearest day that the month has.
        COleDateTime Date() const;

        int year, month, day, hour, minute, second;
        bool isDayTyped = false;
    };
    struct Typing {
        int part = 0;
        int number = 0;  ///< what was typed into this part
        int digits = 0;
        bool hasGoneOn = false;          ///< the last digit has led here from the part before
        std::u16string letters{};        ///< of a name that was typed into this part
        std::u16string slip{};           ///< the last letter, if the name doesn't go on with it
        DWORD lastLetter = 0;            ///< when that was
        std::optional<Fields> wished{};  ///< all that was typed, whether the value could take it or not
    };
    struct Step {
        COleDateTime value;
        Typing typing;
        WCHAR sign;
    };

    using Numbers = std::vector<std::u16string>;

    /// People click anywhere and type all of a date or time: "6/15/1985" over the day, or over the hour. Answers the
    /// part that what was typed begins with, or else the chosen one.
    int FindMeantPart() const;
    /// Those of the date, or of the time.
    std::span<const Part> PartsOf(bool (*isKind)(Part)) const;
    /// What was typed between the signs, where all of them may be in a date, or time, with these parts.
    Numbers ReadNumbers(std::span<const Part> parts) const;
    /// "06151985", or "061585".
    bool IsDateWithoutSigns(std::span<const Part> parts, const Numbers& numbers) const;
    /// All that was typed counts again, from another part on.
    bool TypeAgainFrom(int part, YearEntry entry, bool isTurned = false);
    bool EnterDigit(int digit, YearEntry entry);
    /// A date may be typed without its year. Then a number behind a blank seems to begin that, until a sign follows it
    /// that only a time has: "6/15 3:35", "6/15 3 PM".
    void TakeHourFromYear();
    /// Seconds that nobody sees belong to the former time.
    void SetMinute(Fields& fields, int minute) const;
    Fields GetWished() const { return m_typing.wished ? *m_typing.wished : Fields(GetShown()); }
    /// The first and the last day allowed can be entered whatever time is kept behind them, and so with seconds.
    COleDateTime FitHiddenParts(const COleDateTime& date) const;
    bool TakeIfOther(const COleDateTime& date);
    bool TakeWished(const Fields& wished);
    /// After a pause, a letter begins another name.
    bool IsSpelling() const;
    /// The month or half of the day, from 0 on, that is meant with this letter; -1: none. `letters`: those of its name.
    int FindNamed(WCHAR letter, std::u16string& letters) const;
    int FindMonth(int after, std::u16string_view text, bool isWhole) const;
    int FindHalfOfDay(int after, std::u16string_view text, bool isWhole) const;
    /// The same, and the letter is typed.
    int TypeLetter(WCHAR letter);
    void GoOn();

    std::vector<Part> m_parts;
    Typing m_typing;
    std::vector<Step> m_steps;  ///< before each sign that was typed
    int m_chosenPart = 0;       ///< where the first of them was typed
    bool m_isClicked = false;
    bool m_isTurned = false;  ///< day and month are typed the other way round: "15 June" in America
    CString m_strDateSeparator;
    CString m_strTimeSeparator;
    CString m_strAM;
    CString m_strPM;
};
