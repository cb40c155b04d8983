#include "platform/desktop/DateLanguage.h"

#define U_SHOW_CPLUSPLUS_API 0
#define U_SHOW_CPLUSPLUS_HEADER_API 0
#include <unicode/ucal.h>
#include <unicode/udat.h>
#include <unicode/udatpg.h>
#include <unicode/uenum.h>
#include <unicode/unorm2.h>
#include <unicode/unum.h>

#include <algorithm>
#include <map>
#include <memory>

#include "platform/base/text/Characters.h"

namespace desktop {

namespace {

using FormatHandle = std::unique_ptr<UDateFormat, decltype(&udat_close)>;

/// Calls a function of ICU that fills a buffer, and answers what it has written; nothing where it fails.
template <class Fill>
std::u16string TextOf(Fill fill) {
    char16_t buffer[256];
    UErrorCode status = U_ZERO_ERROR;
    const int length = fill(buffer, static_cast<int>(std::size(buffer)), &status);
    return U_SUCCESS(status) ? std::u16string(buffer, static_cast<std::size_t>(length)) : std::u16string();
}

class LanguageReader {
public:
    explicit LanguageReader(const std::string& name) : name_(name + "@calendar=gregorian;numbers=latn") {}

    DateLanguage Run() {
        ReadPictures();
        ReadNames();
        ReadOrdinals();
        ReadCalendars();
        return std::move(language_);
    }

private:
    FormatHandle Open(UDateFormatStyle time, UDateFormatStyle date, std::u16string_view pattern = {}) const {
        UErrorCode status = U_ZERO_ERROR;
        return FormatHandle(
            udat_open(time, date, name_.c_str(), u"GMT", -1, pattern.data(), static_cast<int>(pattern.size()), &status),
            &udat_close);
    }

    void ReadPictures() {
        for (const UDateFormatStyle date : {UDAT_SHORT, UDAT_MEDIUM, UDAT_LONG, UDAT_FULL}) {
            for (const UDateFormatStyle time : {UDAT_NONE, UDAT_SHORT, UDAT_MEDIUM, UDAT_FULL}) {
                if (const FormatHandle format = Open(time, date)) {
                    const std::u16string order =
                        language_.AddPicture(TextOf([&](char16_t* buffer, int size, UErrorCode* status) {
                            return udat_toPattern(format.get(), false, buffer, size, status);
                        }));
                    language_.otherOrder = date == UDAT_SHORT ? order : language_.otherOrder;
                }
            }
        }
        UErrorCode status = U_ZERO_ERROR;
        const std::unique_ptr<UDateTimePatternGenerator, decltype(&udatpg_close)> patterns(
            udatpg_open(name_.c_str(), &status), &udatpg_close);
        for (const std::u16string_view parts : {u"yMEd", u"yMMMEd", u"Md", u"H"}) {
            const std::u16string picture = TextOf([&](char16_t* buffer, int size, UErrorCode* failure) {
                return udatpg_getBestPattern(patterns.get(), parts.data(), static_cast<int>(parts.size()), buffer, size,
                                             failure);
            });
            // The order has all parts.
            const std::u16string order = language_.AddPicture(parts == u"Md" ? picture + u" y" : picture);
            language_.orderWithWeekday = parts == u"yMEd" ? order : language_.orderWithWeekday;
            language_.orderWithoutYear = parts == u"Md" ? order : language_.orderWithoutYear;
        }
    }

    /// Whatever ICU writes at that moment, in milliseconds since 1970.
    std::u16string Write(std::u16string_view pattern, double moment) const {
        const FormatHandle format = Open(UDAT_PATTERN, UDAT_PATTERN, pattern);
        return TextOf([&](char16_t* buffer, int size, UErrorCode* status) {
            return udat_format(format.get(), moment, buffer, size, nullptr, status);
        });
    }

    /// Also "in the evening": that stands for the hours which are written with it.
    void ReadNames() {
        constexpr double kHour = 3'600'000;
        constexpr double kDay = 24 * kHour;
        constexpr double kMonth = 30.4 * kDay;
        constexpr double kSunday = 3 * kDay;
        constexpr struct {
            std::uint32_t DateWord::*meaning;
            double first, step;
            int count;
            std::u16string_view patterns[4];
        } kNames[] = {{&DateWord::months, kMonth / 2, kMonth, 12, {u"MMMM", u"MMM", u"LLLL", u"LLL"}},
                      {&DateWord::weekdays, kSunday, kDay, 7, {u"EEEE", u"EEE", u"cccc", u"ccc"}},
                      {&DateWord::hours, 0, kHour, 24, {u"a", u"b", u"B", u"B"}}};
        for (const auto& [meaning, first, step, count, patterns] : kNames) {
            for (const std::u16string_view pattern : patterns) {
                for (int index = 0; index < count; ++index) {
                    DateWord word;
                    word.*meaning = 1U << index;
                    Add(Write(pattern, first + index * step), word);
                }
            }
        }
        for (const std::u16string_view era : {u"G", u"GGGG"}) {
            Add(Write(era, 0), {.sign = u' '});
        }
    }

    /// "2nd", "8:e"
    void ReadOrdinals() {
        UErrorCode status = U_ZERO_ERROR;
        const std::unique_ptr<UNumberFormat, decltype(&unum_close)> ordinals(
            unum_open(UNUM_ORDINAL, nullptr, 0, name_.c_str(), nullptr, &status), &unum_close);
        for (int day = 1; U_SUCCESS(status) && day <= 31; ++day) {
            std::u16string ending = ToDateText(TextOf([&](char16_t* buffer, int size, UErrorCode* failure) {
                return unum_format(ordinals.get(), day, buffer, size, nullptr, failure);
            }));
            std::erase_if(ending, IsCharDigit);
            if (std::ranges::any_of(ending, IsDateLetter)) {
                language_.Add({.text = ending, .sign = u' '});
            }
        }
    }

    /// The usual one comes first.
    void ReadCalendars() {
        UErrorCode status = U_ZERO_ERROR;
        const std::unique_ptr<UEnumeration, decltype(&uenum_close)> calendars(
            ucal_getKeywordValuesForLocale("calendar", name_.c_str(), true, &status), &uenum_close);
        while (const char* const name = uenum_next(calendars.get(), nullptr, &status)) {
            const std::unique_ptr<UCalendar, decltype(&ucal_close)> calendar(
                ucal_open(nullptr, 0, ("@calendar=" + std::string(name)).c_str(), UCAL_DEFAULT, &status), &ucal_close);
            language_.yearsNow.push_back(ucal_get(calendar.get(), UCAL_YEAR, &status));
        }
    }

    /// As it is written, and without any accent: beyond the Latin letters only ICU knows these.
    void Add(const std::u16string& name, const DateWord& word) {
        UErrorCode status = U_ZERO_ERROR;
        const UNormalizer2* const decomposer = unorm2_getNFDInstance(&status);
        language_.AddName(name, word);
        language_.AddName(TextOf([&](char16_t* buffer, int size, UErrorCode* failure) {
                              return unorm2_normalize(decomposer, name.data(), static_cast<int>(name.size()), buffer,
                                                      size, failure);
                          }),
                          word);
    }

    std::string name_;
    DateLanguage language_;
};

}  // namespace

const DateLanguage& GetDateLanguageOf(const std::string& name) {
    static std::map<std::string, DateLanguage> known;
    const auto [language, isNew] = known.try_emplace(name);
    if (isNew) {
        language->second = LanguageReader(name).Run();
    }
    return language->second;
}

}  // namespace desktop
