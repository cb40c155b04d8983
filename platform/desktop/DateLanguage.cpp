/*
 * Collects from ICU how one language writes dates: its patterns, the names of months, weekdays,
 * parts of the day and the era, the endings of ordinal numbers, and the present year in the
 * calendars in common use. A reader made for a single call fills one DateLanguage step by step and
 * then moves it out, so it can run only once. Names are found by formatting sample moments and
 * noting which month, weekday or hour each text came from.
 */
#include "platform/desktop/DateLanguage.h"

#include <unicode/dtptngen.h>
#include <unicode/normalizer2.h>
#include <unicode/rbnf.h>
#include <unicode/smpdtfmt.h>

#include <algorithm>
#include <memory>

#include "platform/base/text/Characters.h"

namespace desktop {

namespace {

std::u16string TextOf(const icu::UnicodeString& text) {
    return {text.getBuffer(), static_cast<std::size_t>(text.length())};
}

class LanguageReader {
public:
    // "sv" becomes "sv@calendar=gregorian;numbers=latn". Otherwise a language with another usual
    // calendar or other digits would give patterns and names that don't fit the sample moments
    // below.
    explicit LanguageReader(const std::string& name) : locale_((name + "@calendar=gregorian;numbers=latn").c_str()) {}

    DateLanguage Run() {
        ReadPictures();
        ReadNames();
        ReadOrdinals();
        ReadCalendars();
        return std::move(language_);
    }

private:
    void ReadPictures() {
        using Format = icu::DateFormat;
        for (const Format::EStyle date : {Format::kShort, Format::kMedium, Format::kLong, Format::kFull}) {
            for (const Format::EStyle time : {Format::kNone, Format::kShort, Format::kMedium, Format::kFull}) {
                const std::unique_ptr<Format> format(Format::createDateTimeInstance(date, time, locale_));
                icu::UnicodeString picture;
                dynamic_cast<const icu::SimpleDateFormat&>(*format).toPattern(picture);
                const std::u16string order = language_.AddPicture(TextOf(picture));
                // Each short date overwrites this, so the order that stays is that of the short
                // date with the full time. The longer dates leave it alone.
                language_.otherOrder = date == Format::kShort ? order : language_.otherOrder;
            }
        }
        const std::unique_ptr<icu::DateTimePatternGenerator> patterns(
            icu::DateTimePatternGenerator::createInstance(locale_, Status()));
        for (const std::u16string_view parts : {u"yMEd", u"yMMMEd", u"Md", u"H"}) {
            const std::u16string picture = TextOf(patterns->getBestPattern(parts.data(), Status()));
            // The order has all parts.
            const std::u16string order = language_.AddPicture(parts == u"Md" ? picture + u" y" : picture);
            // Only "yMEd" and "Md" set an order here. The other two are added just for their
            // pictures.
            language_.orderWithWeekday = parts == u"yMEd" ? order : language_.orderWithWeekday;
            language_.orderWithoutYear = parts == u"Md" ? order : language_.orderWithoutYear;
        }
    }

    /// Also "in the evening": that stands for the hours which are written with it.
    void ReadNames() {
        // In milliseconds since 1970.
        constexpr double kHour = 3'600'000;
        constexpr double kDay = 24 * kHour;
        constexpr double kMonth = 30.4 * kDay;
        // 1 January 1970 was a Thursday, so day 3 is a Sunday and bit 0 of the weekdays means
        // Sunday. Months are sampled near their middle, where steps of 30.4 days can't miss one:
        // index 1 falls on day 45.6, in mid-February.
        constexpr double kSunday = 3 * kDay;
        constexpr struct {
            std::uint32_t DateWord::*meaning;
            double first, step;
            int count;
            const char16_t* patterns[4];
        } kNames[] = {{&DateWord::months, kMonth / 2, kMonth, 12, {u"MMMM", u"MMM", u"LLLL", u"LLL"}},
                      {&DateWord::weekdays, kSunday, kDay, 7, {u"EEEE", u"EEE", u"cccc", u"ccc"}},
                      {&DateWord::hours, 0, kHour, 24, {u"a", u"b", u"B", u"B"}},
                      {nullptr, 0, 0, 1, {u"G", u"GGGG", u"G", u"G"}}};
        for (const auto& [meaning, first, step, count, patterns] : kNames) {
            for (const char16_t* const pattern : patterns) {
                icu::SimpleDateFormat format(pattern, locale_, Status());
                // The samples count from midnight GMT. In a local zone the hours would shift
                // against their bits, and a Sunday could come out as Saturday.
                format.setTimeZone(*icu::TimeZone::getGMT());
                for (int index = 0; index < count; ++index) {
                    DateWord word{.sign = meaning ? u'\0' : u' '};
                    if (meaning) {
                        // A name that covers several samples is added once for each: English "AM"
                        // comes with bits 0 to 11, one at a time. The era has no bits and is told
                        // by its sign instead.
                        word.*meaning = 1U << index;
                    }
                    // ICU appends to this text, so each sample needs a fresh one.
                    icu::UnicodeString name;
                    AddName(format.format(first + index * step, name), word);
                }
            }
        }
    }

    /// "2nd", "8:e"
    void ReadOrdinals() {
        const icu::RuleBasedNumberFormat ordinals(icu::URBNF_ORDINAL, locale_, Status());
        for (int day = 1; day <= 31; ++day) {
            icu::UnicodeString text;
            std::u16string ending = ToDateText(TextOf(ordinals.format(day, text)));
            // "2nd" leaves "nd". Where the ordinal is only a number with a point, no letter is
            // left and nothing is added. All 31 days are tried because endings vary, as in "1st",
            // "3rd" and "4th".
            std::erase_if(ending, IsCharDigit);
            if (std::ranges::any_of(ending, IsDateLetter)) {
                language_.Add({.text = ending, .sign = u'd'});
            }
        }
    }

    /// The usual one comes first.
    void ReadCalendars() {
        const std::unique_ptr<icu::StringEnumeration> calendars(
            icu::Calendar::getKeywordValuesForLocale("calendar", locale_, true, Status()));
        while (const char* const name = calendars->next(nullptr, Status())) {
            // Only the calendar is named here, as locale_ is fixed to the Gregorian one. A new
            // calendar stands at the present moment, so these years are those at the time of the
            // call.
            const icu::Locale locale(("@calendar=" + std::string(name)).c_str());
            const std::unique_ptr<icu::Calendar> calendar(icu::Calendar::createInstance(locale, Status()));
            language_.yearsNow.push_back(calendar->get(UCAL_YEAR, Status()));
        }
    }

    /// As it is written, and without any accent: beyond the Latin letters only ICU knows these.
    void AddName(const icu::UnicodeString& name, const DateWord& word) {
        language_.AddName(TextOf(name), word);
        // NFD splits "é" into "e" and a separate accent mark.
        language_.AddName(TextOf(icu::Normalizer2::getNFDInstance(Status())->normalize(name, Status())), word);
    }

    /// Of a single call. A failure is passed over.
    UErrorCode& Status() { return status_ = U_ZERO_ERROR; }

    icu::Locale locale_;
    // ICU functions do nothing when handed a status that already holds a failure, so it is reset
    // before each call. Otherwise one failure would silence all later ones.
    UErrorCode status_ = U_ZERO_ERROR;
    DateLanguage language_;
};

}  // namespace

DateLanguage ReadDateLanguage(const std::string& name) {
    return LanguageReader(name).Run();
}

}  // namespace desktop
