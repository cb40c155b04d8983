#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/windows/input/TypingTime.h"
#include "uilib/controls/pickers/dates/DateParts.h"

/// A key that was typed, or a sign from an input method, with all that it may mean.
struct TypedSign {
    WCHAR sign = 0;
    int digit = -1;            ///< -1: none
    std::u16string letters{};  ///< in a name. French and Czech keyboards have some on the keys of the digits
    DWORD time = 0;

    /// Between the parts of a date or time, whichever the locale shows.
    bool IsSeparator() const { return sign && std::u16string_view(u"/.-:, ").find(sign) != std::u16string_view::npos; }
};

/// "061519853:35" or "June15853:35": until the first sign, one part was typed after the other.
bool BeginsWithSeveralNumbers(std::span<const TypedSign> signs);

/// How a field takes dates.
struct DateEntry {
    bool hasMonthNames;  ///< otherwise, months are numbers, and no single letter chooses one
    /// Two digits are a year in the hundred years up to `lastShortYear`, and four are one where they begin with 19 or
    /// 20; or it takes always four, one over the other.
    bool hasShortYears;
    int lastShortYear;
};

/// How the field writes them, in the language of its user.
struct DateNotation {
    std::span<const DatePart> shown;
    bool is24Hours;
    /// Each in all its forms, the plain one first.
    std::array<std::vector<CString>, dates::kMonthsPerYear> months{};
    std::array<std::vector<CString>, 2> halves{};  ///< AM and PM
};

/// What somebody has typed, read as the parts of a date and time in a certain order. The fewer signs are in doubt then,
/// the more likely that order was meant.
class CZavuDateReading {
public:
    /// What isn't typed is as `before`. An order with a time ends with all its parts, shown or not.
    CZavuDateReading(std::vector<DatePart> order, const DateEntry& entry, const DateNotation& notation,
                     const DateFields& before, std::span<const TypedSign> signs);

    int Doubts() const;
    /// Nothing, unless a part was typed.
    const std::optional<DateFields>& Typed() const { return m_typed; }
    /// Where the next sign goes; one that is shown.
    DatePart NextPart() const;

private:
    /// Letters that follow each other spell a name; any other one chooses the next name that begins with it.
    struct Spelling {
        std::u16string letters{};
        WCHAR slip = 0;  ///< the last letter, if the name doesn't go on with it
        DWORD time = 0;  ///< of the last letter

        /// After a pause, a letter begins another name.
        bool GoesOnAt(DWORD now) const { return !letters.empty() && !windows::IsAfterPause(time, now); }
    };
    struct Name {
        int number = -1;  ///< of the month or half of the day, from 0 on; -1: none
        std::u16string letters{};
    };

    /// "15 June" and "06-12" rather lack their year. But "16-09" has one, as no month is the 16th, and so has
    /// "June/15".
    bool MayYearBeDay() const;
    void Read(const TypedSign& sign);
    /// False: it goes on with no name, and begins none.
    bool ReadName(const TypedSign& sign);
    void ReadSeparator(const TypedSign& sign);
    void ReadDigit(int digit);
    void EnterNumber(int digit);

    DatePart Part(std::size_t place) const { return m_order[place]; }
    bool IsShown(DatePart part) const { return std::ranges::find(m_notation->shown, part) != m_notation->shown.end(); }
    bool IsBegun() const { return m_digits > 0 || !m_spelling.letters.empty(); }
    /// Another sign than one of the same number or name belongs to the next part.
    bool IsOver() const { return m_isComplete || !m_separators.empty(); }
    /// The last part has none behind it, and is typed anew.
    std::size_t NextPlace() const;
    /// Where a letter belongs: "1May" goes on to the month, and "9 PM" leaves out the minutes.
    std::size_t PlaceForName() const;
    void GoTo(std::size_t place);
    Name FindName(DatePart part, const Spelling& spelling, WCHAR letter, DWORD time) const;
    int FindMonth(int after, std::u16string_view text, bool isWhole) const;
    int FindHalfOfDay(int after, std::u16string_view text, bool isWhole) const;
    /// Where months are numbers, a name takes three letters.
    bool IsNameUnclear() const;
    /// On a key that has a digit, too.
    bool IsRatherLetter() const;
    /// "21:30" is a time also on a clock of 12 hours, though 2 is an hour.
    bool BeginsLongHour(int digit) const;

    std::span<const TypedSign> m_ahead;  ///< from the one on that is being read
    std::vector<DatePart> m_order;
    const DateEntry* m_entry;
    const DateNotation* m_notation;
    DateFields m_fields;
    std::optional<DateFields> m_typed;

    std::size_t m_place = 0;
    int m_number = 0;  ///< what was typed into this part
    int m_digits = 0;
    bool m_isComplete = false;  ///< no other digit can follow
    Spelling m_spelling;
    std::u16string m_separators;  ///< behind what was typed into this part

    const bool m_beginsWithSeveral;
    int m_doubts = 0;
    int m_joints = 0;  ///< numbers without a sign between them, though others have one
    bool m_hasSeparators = false;
    bool m_hasSigns = false;  ///< separators without a blank
    bool m_hasMonthName = false;
    std::optional<int> m_shortYear;  ///< its one or two digits, unless they are "00"
};
