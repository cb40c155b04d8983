/*
 * Writes a date in a form of a language by means of the ICU library, and lists the languages and
 * forms to try. `WriteDate` first gets a pattern from `PatternOf`, gives up if the pattern is
 * ambiguous, and then formats the moment with it as GMT. Named lengths take the pattern of ICU's
 * own styles, and other names go to its pattern generator as a skeleton. Both lists are built on
 * first use and then shared, so references to them stay valid.
 */
#include "tests/hands/WrittenDates.h"

// Has to stand before the ICU headers, which read it to leave out their C++ classes; the code
// below uses the C functions alone.
#define U_SHOW_CPLUSPLUS_API 0
#define U_SHOW_CPLUSPLUS_HEADER_API 0
#include <unicode/udat.h>
#include <unicode/udatpg.h>
#include <unicode/uloc.h>

#include <cmath>

namespace hands {

namespace {

/// The pattern of a named length, or of the parts that a program asks for.
std::u16string PatternOf(const std::string& locale, const DateForm& form) {
    char16_t buffer[256];
    UErrorCode status = U_ZERO_ERROR;
    int length = 0;
    static const std::pair<const char*, UDateFormatStyle> kLengths[] = {
        {"full", UDAT_FULL}, {"long", UDAT_LONG}, {"medium", UDAT_MEDIUM}, {"short", UDAT_SHORT}};
    for (const auto& [name, style] : kLengths) {
        // A skeleton such as "yMMMd" begins with none of the four names and so drops through to
        // the generator below.
        if (form.name.starts_with(name)) {
            // ICU's medium time has seconds and its short time has none, so the time doesn't
            // follow the length of the date.
            const UDateFormatStyle time = !form.hasTime ? UDAT_NONE : form.hasSeconds ? UDAT_MEDIUM : UDAT_SHORT;
            UDateFormat* const format =
                udat_open(time, form.hasDate ? style : UDAT_NONE, locale.c_str(), u"GMT", -1, nullptr, 0, &status);
            length = udat_toPattern(format, false, buffer, std::size(buffer), &status);
            udat_close(format);
            return {buffer, static_cast<std::size_t>(length)};
        }
    }
    // Skeletons are plain ASCII letters, so that widening them one by one gives correct UTF-16.
    const std::u16string parts(form.name.begin(), form.name.end());
    UDateTimePatternGenerator* const patterns = udatpg_open(locale.c_str(), &status);
    length = udatpg_getBestPattern(patterns, parts.data(), static_cast<int>(parts.size()), buffer, std::size(buffer),
                                   &status);
    udatpg_close(patterns);
    return {buffer, static_cast<std::size_t>(length)};
}

}  // namespace

const std::vector<std::string>& AllLocales() {
    static const std::vector<std::string> locales = [] {
        std::vector<std::string> all;
        for (int index = 0; index < uloc_countAvailable(); ++index) {
            all.emplace_back(uloc_getAvailable(index));
        }
        return all;
    }();
    return locales;
}

const std::vector<DateForm>& AllDateForms() {
    static const std::vector<DateForm> forms = {
        {"full"},
        {"long"},
        {"medium"},
        {"short"},
        {"yMMMd"},
        {"yMEd"},
        {"yMMMEd"},
        {"full", true, true},
        {"long", true, true},
        {"medium", true, true, true},
        {"short", true, true},
        {"yMMMdhm", true, true},
        {"short", false, true},
        {"medium", false, true, true},
        {"Hm", false, true},
        {"hm", false, true},
    };
    return forms;
}

CString WriteDate(const std::string& locale, const DateForm& form, const COleDateTime& date) {
    const std::u16string pattern = PatternOf(locale, form);
    // Some languages lack the half of the day beside an hour of twelve, so that nobody could tell what was meant.
    if (pattern.find_first_of(u"hK") != pattern.npos && pattern.find_first_of(u"abB") == pattern.npos) {
        return {};
    }
    char16_t buffer[256];
    UErrorCode status = U_ZERO_ERROR;
    // The keyword keeps the years Gregorian where a locale has another calendar by default: Thai
    // would otherwise write 2567 for 2024.
    UDateFormat* const format = udat_open(UDAT_PATTERN, UDAT_PATTERN, (locale + "@calendar=gregorian").c_str(), u"GMT",
                                          -1, pattern.data(), static_cast<int>(pattern.size()), &status);
    constexpr double kFirstOf1970 = 25'569;
    constexpr double kSecondsPerDay = 86'400;
    // From days to the milliseconds since 1970 that ICU takes: 25569.5 is half a day, 43200
    // seconds, 43200000 milliseconds. Rounding to whole seconds comes first, because a fraction of
    // a day is seldom exact in binary and could fall just short of its second.
    const double moment = std::round((date.m_dt - kFirstOf1970) * kSecondsPerDay) * 1'000;
    const int length = udat_format(format, moment, buffer, std::size(buffer), nullptr, &status);
    udat_close(format);
    // ICU functions do nothing once the status is a failure, so this one check covers both opening
    // and formatting, and also a text that is too long for the buffer.
    return U_SUCCESS(status) ? CString(std::u16string_view(buffer, static_cast<std::size_t>(length))) : CString();
}

}  // namespace hands
