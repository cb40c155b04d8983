#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// A word in dates and times, with all that it may mean.
struct DateWord {
    std::u16string text{};       ///< as `ToDateText` writes it
    std::uint32_t months = 0;    ///< bit 0 is January
    std::uint32_t weekdays = 0;  ///< bit 0 is Sunday
    std::uint32_t hours = 0;     ///< of the day: "AM" stands for the first twelve
    /// That it stands for: ' ' is "de" in "5 de mayo", ':' is "h" in "17h04", '@' is "at" in "at 9:30". What only
    /// stands behind the number of one part has its letter: y is the Japanese "year".
    char16_t sign = 0;
    bool IsSignOnly() const { return !months && !weekdays && !hours; }
};

inline constexpr std::uint32_t kMorningHours = 0x000FFF;
inline constexpr std::uint32_t kAfternoonHours = 0xFFF000;

/// How a language writes dates and times.
struct DateLanguage {
    std::vector<DateWord> words{};      ///< each text once, the longest first
    std::u16string order{};             ///< "dMy": day, month, year
    std::u16string otherOrder{};        ///< that the host's other programs have
    std::u16string orderWithWeekday{};  ///< a few languages have another one there
    std::u16string orderWithName{};     ///< where the month has its name
    std::u16string orderWithoutYear{};  ///< between strokes: "25/4" is in April also where the year comes first
    bool hasDotInTime = false;          ///< "17.04"
    std::vector<int> yearsNow{};        ///< this one in the calendars that the country has: 2026 and 2569

    /// Words of the same text become one.
    void Add(const DateWord& word);
    /// As `Add`, for what has `name`, and as people shorten that: "p. m.", "p.m.", "pm".
    void AddName(std::u16string_view name, DateWord meaning);
    /// The words and letters between the numbers of a picture (see `LocaleSettings`). Answers their order.
    std::u16string AddPicture(std::u16string_view picture);
    /// The longest with which the text begins. One that ends among more letters, as before an ending, counts only where
    /// none explains all of the first `letters`. "12" is no month 1 with a 2 behind it.
    const DateWord* FindWord(std::u16string_view text, std::size_t letters) const;
    /// All that any name beginning so may mean.
    DateWord Beginning(std::u16string_view text) const;
};

/// The user's, and English names, which programs and letters from abroad have. Stays until that language is forgotten.
const DateLanguage& GetDateLanguage();
/// The user has another one.
void ForgetDateLanguage();

/// Small letters without accents, and plain digits, blanks and signs: as all dates are compared. Marks that are letters
/// stay, such as vowels in India.
std::u16string ToDateText(std::u16string_view text);

/// In such a text. What isn't ASCII is no sign there.
constexpr bool IsDateLetter(char16_t character) {
    return character >= 0x80 || (character >= u'a' && character <= u'z');
}
