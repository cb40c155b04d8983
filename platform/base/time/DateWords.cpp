/*
 * Collects the words that the user's language has for parts of a date or time, with what each can
 * mean, and finds them in text. Collect merges names, the texts inside the user's pictures and
 * English words into one DateLanguage, where a word occurs once with the meanings of all its
 * sources. Names and picture texts are stored in the plain form that ToDateText makes, so text to
 * be searched needs the same form. GetDateLanguage builds the result once and keeps it until
 * ForgetDateLanguage.
 */
#include "platform/base/time/DateWords.h"

#include <algorithm>
#include <mutex>
#include <optional>
#include <utility>

#include "platform/base/text/Characters.h"
#include "platform/base/text/PlainKeys.h"
#include "platform/base/text/TextOrder.h"
#include "platform/base/time/Locale.h"
#include "platform/base/time/Picture.h"

namespace {

/// Some letters have two small forms.
char16_t ToDateLetter(char16_t character) {
    constexpr char16_t kDotlessI = 0x131;
    constexpr char16_t kLastSigma = 0x3C2;
    const char16_t letter = WithoutAccent(ToLowerCase(character));
    // The dotless i becomes "i" and the sigma at a word's end the common one, 0x3C3, so both
    // spellings compare equal.
    return letter == kDotlessI ? u'i' : letter == kLastSigma ? char16_t{kLastSigma + 1} : letter;
}

void AddNames(DateLanguage& language, const LocaleSettings& settings) {
    for (std::size_t month = 0; month < settings.monthNames.size(); ++month) {
        for (const CString& name :
             {settings.monthNames[month], settings.MonthAlone(month), settings.shortMonthNames[month]}) {
            // Bit 0 is the first name in the list. Add joins the bits of equal words, so one word
            // can mean both a month and a weekday.
            language.AddName(name.View(), {.months = 1U << month});
        }
    }
    for (std::size_t day = 0; day < settings.dayNames.size(); ++day) {
        language.AddName(settings.dayNames[day].View(), {.weekdays = 1U << day});
        language.AddName(settings.shortDayNames[day].View(), {.weekdays = 1U << day});
    }
    language.AddName(settings.morning.View(), {.hours = kMorningHours});
    language.AddName(settings.afternoon.View(), {.hours = kAfternoonHours});
}

DateLanguage Collect(const LocaleSettings& settings) {
    DateLanguage language = settings.dateLanguage ? settings.dateLanguage() : DateLanguage();
    AddNames(language, settings);
    language.AddPicture(settings.time.View());
    language.order = language.AddPicture(settings.shortDate.View());
    language.orderWithName = language.AddPicture(settings.longDate.View());
    // Nothing tells "9/5/2026" from "5/9/2026" but how this program itself writes them.
    if (language.otherOrder.find(u'y') == language.order.find(u'y')) {
        language.otherOrder = language.order;
    }
    if (language.orderWithoutYear.empty()) {
        language.orderWithoutYear = language.order;
    }
    DateLanguage english;
    AddNames(english, {});
    english.AddName(u"a.m.", {.hours = kMorningHours});
    english.AddName(u"p.m.", {.hours = kAfternoonHours});
    english.Add({.text = u"at", .sign = u'@'});
    // The last two stand before a date in Sweden and France.
    for (const LPCWSTR sign : {u"of", u"the", u"t", u"den", u"le"}) {
        english.Add({.text = sign, .sign = u' '});
    }
    // In the south of Europe people write "1\u00BA", with whichever of the two signs their keyboard has.
    for (const LPCWSTR ending : {u"st", u"nd", u"rd", u"th", u"\u00BA", u"\u00B0"}) {
        english.Add({.text = ending, .sign = u'd'});
    }
    english.Add({.text = u"r", .sign = u'y'});  // "5 grudnia 2019 r." in Poland
    for (DateWord& word : english.words) {
        // "Mar" is November in Finland, too: who could tell which of them was meant?
        word.months |= word.months ? language.Beginning(word.text).months : 0;
        language.Add(word);
    }
    // FindWord relies on the longest coming first, so this has to follow the last word added.
    std::ranges::stable_sort(language.words, std::greater(), [](const DateWord& word) { return word.text.size(); });
    return language;
}

}  // namespace

std::u16string ToDateText(std::u16string_view text) {
    std::u16string result;
    for (const char16_t character : OnPlainKeys(text)) {
        const bool isAccent = character >= 0x0300 && character < 0x0370;  // many people leave them out
        if (!isAccent) {
            result += IsCharSpace(character) ? u' ' : ToDateLetter(character);
        }
    }
    return result;
}

void DateLanguage::Add(const DateWord& word) {
    // FindWord looks at the last character of each word, so none may be empty.
    if (word.text.empty()) {
        return;
    }
    const auto known = std::ranges::find(words, word.text, &DateWord::text);
    if (known == words.end()) {
        words.push_back(word);
        return;
    }
    known->months |= word.months;
    known->weekdays |= word.weekdays;
    known->hours |= word.hours;
    // One that also stands elsewhere tells of no part.
    const bool isInTime = known->sign == u':' || word.sign == u':';
    const bool isElsewhere = known->sign && word.sign && word.sign != known->sign;
    // Time outweighs the rest. Otherwise "d" and "y" together give a blank, while "d" and none
    // stay "d".
    known->sign = isInTime ? u':' : isElsewhere ? u' ' : known->sign ? known->sign : word.sign;
}

void DateLanguage::AddName(std::u16string_view name, DateWord meaning) {
    std::u16string text = ToDateText(name);
    // "Sept." is kept as "sept"; a name of nothing but dots and blanks becomes empty and is
    // dropped below.
    text.erase(text.find_last_not_of(u". ") + 1);
    if (std::ranges::none_of(text, IsDateLetter)) {
        return;  // a number, as any month has
    }
    for (const std::u16string_view leftOut : {u"", u" ", u" ."}) {
        meaning.text = text;
        // Only names for hours get shorter forms: "p. m." is entered as "p. m", "p.m" and "pm".
        // Other names come through unchanged three times, which Add merges.
        std::erase_if(meaning.text, [&](char16_t sign) { return meaning.hours && leftOut.find(sign) != leftOut.npos; });
        Add(meaning);
    }
}

std::u16string DateLanguage::AddPicture(std::u16string_view picture) {
    constexpr std::u16string_view kOfTime = u"hHkKms";
    const auto isOfTime = [&](char16_t part) { return part && kOfTime.find(part) != kOfTime.npos; };
    std::u16string order;
    std::u16string between;
    char16_t former = 0;
    while (!picture.empty()) {
        const PicturePiece piece = TakePiece(picture, u"GyMLdEcabBhHkKmstz");
        between += piece.text;
        // Text is gathered up to the next field or the picture's end, because its meaning depends
        // on the fields on both sides.
        if (!piece.letter && !picture.empty()) {
            continue;
        }
        const bool isInTime = isOfTime(former) && (!piece.letter || isOfTime(piece.letter));
        hasDotInTime |= isInTime && piece.letter && between == u".";
        const bool isDatePart = former && kDateLetters.find(former) != kDateLetters.npos;
        // The added blank closes the last word in the loop below and gives text[0] something to
        // read.
        const std::u16string text = ToDateText(between) + u' ';
        // The Japanese "day" stands right behind its number, "at" behind a blank.
        const bool isAt = isOfTime(piece.letter) && !(isDatePart && IsDateLetter(text[0]));
        const char16_t sign = isInTime ? u':' : isAt ? u'@' : isDatePart ? former : u' ';
        std::u16string word;
        for (const char16_t character : text) {
            if (IsDateLetter(character)) {
                word += character;
            } else {
                Add({.text = std::exchange(word, std::u16string()), .sign = sign});
            }
        }
        between.clear();
        const bool isWeekday = piece.letter == u'd' && piece.count > 2;
        // "ddd" and "dddd" are weekdays and must not take the day's place in the order.
        former = piece.letter == u'L' ? u'M' : isWeekday ? u'E' : piece.letter;
        if (former && kDateLetters.find(former) != kDateLetters.npos && order.find(former) == order.npos) {
            order += former;
        }
    }
    // Each part counts where it first appears: "dd.MM.yyyy" gives "dMy". A picture lacking one,
    // such as "MMMM yyyy", falls back to "Mdy".
    return order.size() == kDateLetters.size() ? order : u"Mdy";
}

// Null if no word fits. The pointer leads into words and holds only until they change.
const DateWord* DateLanguage::FindWord(std::u16string_view text, std::size_t letters) const {
    const DateWord* joined = nullptr;
    for (const DateWord& word : words) {
        const std::size_t size = word.text.size();
        const char16_t last = word.text.back();
        const char16_t next = text.size() > size ? text[size] : u' ';
        // A number must not be cut short: "thang 1" isn't found in "thang 12".
        if (text.starts_with(word.text) && !(IsCharDigit(last) && IsCharDigit(next))) {
            if (size > letters || !IsDateLetter(last) || !IsDateLetter(next)) {
                return &word;
            }
            // This word runs on into more letters, so it is only the second choice, returned if no
            // other ends properly.
            joined = joined ? joined : &word;
        }
    }
    return joined;
}

DateWord DateLanguage::Beginning(std::u16string_view text) const {
    DateWord all{.text = std::u16string(text)};
    for (const DateWord& word : words) {
        if (word.text.starts_with(text)) {
            all.months |= word.months;
            // One or two letters can tell a month but no weekday.
            all.weekdays |= text.size() > 2 ? word.weekdays : 0;
            all.hours |= word.hours == kMorningHours || word.hours == kAfternoonHours ? word.hours : 0;
        }
    }
    return all;
}

namespace {

std::mutex languageMutex;
std::optional<DateLanguage> userLanguage;

}  // namespace

const DateLanguage& GetDateLanguage() {
    // Collect runs under this lock, so nothing it calls may come back here or to
    // ForgetDateLanguage.
    const std::lock_guard lock(languageMutex);
    if (!userLanguage) {
        userLanguage = Collect(GetUserLocale());
    }
    return *userLanguage;
}

// Ends the life of what GetDateLanguage has handed out, so no reference to it may be used
// afterwards. The next call there collects anew from the user's settings of that time.
void ForgetDateLanguage() {
    const std::lock_guard lock(languageMutex);
    userLanguage.reset();
}
