/*
 * Asks the C library for a locale's names, signs and time patterns and puts them into
 * `LocaleSettings`. The patterns become pictures on the way, so that the code that formats has to
 * know only one notation. The locale is open just while `ReadHostLocale` runs. What that doesn't
 * fill keeps the defaults of the struct, and the long date is made up from the order of the short
 * one.
 */
#include "platform/base/time/HostLocale.h"

#include <langinfo.h>
#include <locale.h>

#include <memory>
#include <string_view>

#include "platform/base/text/HostText.h"

namespace {

// Owns the locale handle. `IsKnown` has to be asked first, as `nl_langinfo_l` must not get a null
// locale, and what `Get` points to must not be used once this object is gone.
class HostLocale {
public:
    explicit HostLocale(const char* name) : locale_(newlocale(LC_ALL_MASK, name, nullptr), &freelocale) {}

    bool IsKnown() const { return locale_ != nullptr; }
    const char* Get(nl_item item) const { return nl_langinfo_l(item, locale_.get()); }
    CString Text(nl_item item) const { return FromUtf8(Get(item)); }

private:
    std::unique_ptr<__locale_struct, decltype(&freelocale)> locale_;
};

struct Field {
    char letter;
    const char16_t* picture;
};
// Several letters share a picture, and `R`, `T`, `D` and `F` unfold into whole ones. A letter
// without an entry adds nothing.
constexpr Field kFields[] = {
    {'Y', u"yyyy"},  {'y', u"yyyy"},     {'m', u"MM"},         {'d', u"dd"},         {'e', u"d"},  {'b', u"MMM"},
    {'h', u"MMM"},   {'B', u"MMMM"},     {'a', u"ddd"},        {'A', u"dddd"},       {'H', u"HH"}, {'k', u"H"},
    {'I', u"hh"},    {'l', u"h"},        {'M', u"mm"},         {'S', u"ss"},         {'p', u"tt"}, {'P', u"tt"},
    {'R', u"HH:mm"}, {'T', u"HH:mm:ss"}, {'D', u"MM/dd/yyyy"}, {'F', u"yyyy-MM-dd"},
};

/// The host's pattern, such as "%d.%m.%Y", as a picture.
CString ToPicture(const HostLocale& locale, std::string_view pattern) {
    CString picture;
    std::string literal;
    // Waits for the whole run, so that a UTF-8 character isn't converted in halves. Text with
    // Latin letters gets quotes, or the "d" in "de" would be read as a day.
    const auto flush = [&] {
        const CString text = FromUtf8(literal);
        const bool hasLetters =
            literal.find_first_of("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ'") != std::string::npos;
        picture += hasLetters ? u'\'' + text + u'\'' : text;
        literal.clear();
    };
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        if (pattern[i] != '%') {
            literal += pattern[i];
            continue;
        }
        // Skips flags and modifiers up to the letter. A "%" with no letter behind it ends the
        // loop, and the text before it is still written below.
        i = pattern.find_first_not_of("-_0EO", i + 1);
        if (i == std::string_view::npos) {
            break;
        }
        flush();
        if (pattern[i] == 'r') {
            picture += ToPicture(locale, locale.Get(T_FMT_AMPM));
            continue;
        }
        for (const Field& field : kFields) {
            if (field.letter == pattern[i]) {
                picture += field.picture;
            }
        }
    }
    flush();
    return picture.Trim();
}

/// The host has no long date: the short one's order, with names.
CString LongDateLike(const CString& shortDate) {
    switch (shortDate[0]) {
        case u'M':
            return u"dddd, MMMM d, yyyy";
        case u'y':
            return u"yyyy MMMM d, dddd";
        default:
            return u"dddd, d MMMM yyyy";
    }
}

}  // namespace

LocaleSettings ReadHostLocale(const char* name) {
    LocaleSettings settings;
    const HostLocale locale(name);
    if (!locale.IsKnown() || *locale.Get(_NL_IDENTIFICATION_LANGUAGE) == '\0') {
        return settings;  // none, or the one for programs that has no people
    }
    settings.language = locale.Text(_NL_IDENTIFICATION_LANGUAGE);
    settings.country = locale.Text(_NL_IDENTIFICATION_TERRITORY);
    settings.shortDate = ToPicture(locale, locale.Get(D_FMT));
    settings.longDate = LongDateLike(settings.shortDate);
    settings.time = ToPicture(locale, locale.Get(T_FMT));
    settings.morning = locale.Text(AM_STR);
    settings.afternoon = locale.Text(PM_STR);
    for (int day = 0; day < 7; ++day) {
        settings.dayNames[static_cast<std::size_t>(day)] = locale.Text(DAY_1 + day);
        settings.shortDayNames[static_cast<std::size_t>(day)] = locale.Text(ABDAY_1 + day);
    }
    for (int month = 0; month < 12; ++month) {
        settings.monthNames[static_cast<std::size_t>(month)] = locale.Text(MON_1 + month);
        settings.shortMonthNames[static_cast<std::size_t>(month)] = locale.Text(ABMON_1 + month);
    }
    constexpr int kSunday = 1;
    // The host has 1 for Sunday, the settings have 0 for Monday: 1 gives (1 - 1 + 6) % 7 = 6, and
    // 2 gives 7 % 7 = 0.
    settings.firstDayOfWeek = (*locale.Get(_NL_TIME_FIRST_WEEKDAY) - kSunday + 6) % 7;
    settings.decimalSign = locale.Text(RADIXCHAR);
    settings.thousandsSign = locale.Text(THOUSEP);
    return settings;
}
