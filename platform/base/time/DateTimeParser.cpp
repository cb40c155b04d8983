/*
 * Turns text into a moment in two tries. ParseDateTime first asks WrittenMoment, which follows the
 * user's date and time pictures piece by piece and accepts only a text used up to its end. If none
 * fits, DateTimeParser goes through the text from left to right, sorts numbers into a date list
 * and a time list, and orders them once all is read. Both deliver a Moment, whose hasDate decides
 * between SetDateTime and SetTime; the status these leave is the answer. Both read through views,
 * so the trimmed string has to outlive them.
 */
#include <algorithm>
#include <array>
#include <optional>
#include <utility>
#include <vector>

#include "platform/base/text/Characters.h"
#include "platform/base/time/DateTime.h"
#include "platform/base/time/Picture.h"

namespace {

// Parts as they were read, not yet known to exist: 31 February can pass through here and is left
// to SetDateTime.
struct Moment {
    int year = 0, month = 0, day = 0;
    int hour = 0, minute = 0, second = 0;
    bool hasDate = false;
};

/// Whether the text begins so; the case doesn't count.
bool BeginsWith(std::u16string_view text, const CString& word) {
    const std::u16string_view wanted = word.View();
    return text.size() >= wanted.size() && CompareWithoutCase(text.substr(0, wanted.size()), wanted) == 0;
}

/// Reads by the user's own pictures what was written by them. In many languages nothing else could tell a date from a
/// time, or a word of the picture from a name.
class WrittenMoment {
public:
    // The first of nine pairs of pictures that uses up the text wins: no date, the short or the
    // long one, each with the full time, the time without seconds or none.
    static std::optional<Moment> Read(std::u16string_view text) {
        const LocaleSettings& user = GetUserLocale();
        const CString none;
        for (const CString* date : {&none, &user.shortDate, &user.longDate}) {
            for (const CString& time : {user.time, LeaveOut(user.time.View(), TIME_NOSECONDS), none}) {
                const bool hasBoth = !date->IsEmpty() && !time.IsEmpty();
                // Begun anew for each pair, so that a failed try leaves neither fields nor a
                // shortened rest behind.
                WrittenMoment written(text);
                if (written.Take(date->View(), kDateLetters) && written.TakeText(hasBoth ? u" " : u"") &&
                    written.Take(time.View(), kTimeLetters) && written.rest_.empty() && text.size() != 0) {
                    return written.Finish(!date->IsEmpty());
                }
            }
        }
        return std::nullopt;
    }

private:
    explicit WrittenMoment(std::u16string_view text) : rest_(text) {}

    // An empty picture takes nothing and succeeds. A failure may leave rest_ partly used, so the
    // reader can't go on after it.
    bool Take(std::u16string_view picture, std::u16string_view letters) {
        while (!picture.empty()) {
            const PicturePiece piece = TakePiece(picture, letters);
            if (!(piece.letter ? TakeField(piece) : TakeText(CString(piece.text)))) {
                return false;
            }
        }
        return true;
    }

    bool TakeText(const CString& text) {
        const bool isNext = BeginsWith(rest_, text);
        rest_.remove_prefix(isNext ? static_cast<std::size_t>(text.GetLength()) : 0);
        return isNext;
    }

    // False ends the try with this picture. Names of days are taken but not compared with the
    // date, and days and months in numbers get no range check here.
    bool TakeField(const PicturePiece& piece) {
        constexpr int kShortName = 3;
        const LocaleSettings& user = GetUserLocale();
        const bool isShort = piece.count == kShortName;
        int ignored = 0;
        switch (piece.letter) {
            case u'd':
                return piece.count < kShortName ? TakeNumber(piece.count, moment_.day)
                                                : TakeName(isShort ? user.shortDayNames : user.dayNames, ignored);
            case u'M':
                return piece.count < kShortName
                           ? TakeNumber(piece.count, moment_.month)
                           : TakeName(isShort ? user.shortMonthNames : user.monthNames, moment_.month);
            case u'y':
                return TakeNumber(piece.count, moment_.year);
            case u'm':
                return TakeNumber(piece.count, moment_.minute) && moment_.minute < 60;
            case u's':
                return TakeNumber(piece.count, moment_.second) && moment_.second < 60;
            case u'h':
                // Kept apart from the hour, because the marker may come before or after it; Finish
                // joins the two.
                return TakeNumber(piece.count, clockHour_) && clockHour_ >= 1 && clockHour_ <= kNoon;
            case u't':
                return TakeName(std::array{user.morning, user.afternoon}, marker_);
            default:
                return TakeNumber(piece.count, moment_.hour) && moment_.hour < 24;
        }
    }

    /// As many digits as the picture has letters; one stands for one or two.
    bool TakeNumber(int letters, int& number) {
        // "d" takes "5" or "15", "dd" needs two digits, and "yyyy" takes just four even if more
        // follow.
        const auto digits =
            std::min(static_cast<std::size_t>(std::ranges::find_if_not(rest_, IsCharDigit) - rest_.begin()),
                     static_cast<std::size_t>(std::max(letters, 2)));
        if (std::cmp_less(digits, letters)) {
            return false;
        }
        number = 0;
        for (const WCHAR digit : rest_.substr(0, digits)) {
            number = number * 10 + (digit - u'0');
        }
        rest_.remove_prefix(digits);
        return true;
    }

    /// The longest, since one may begin like another. `number` counts from 1.
    template <std::size_t count>
    bool TakeName(const std::array<CString, count>& names, int& number) {
        // Below zero at first, so that even an empty name fits and takes nothing. With the names
        // "červen" and "červenec", the text "červenec" gives the second, 8 letters against 6; of
        // equally long names the first stays.
        int length = -1;
        for (std::size_t i = 0; i < count; ++i) {
            if (names[i].GetLength() > length && BeginsWith(rest_, names[i])) {
                length = names[i].GetLength();
                number = static_cast<int>(i) + 1;
            }
        }
        rest_.remove_prefix(static_cast<std::size_t>(std::max(length, 0)));
        return length >= 0;
    }

    Moment Finish(bool hasDate) {
        // 12 in the morning is 12 % 12 = 0, 5 in the afternoon 5 + 12 = 17. If clockHour_ is still
        // 0, the picture had no "h" and the hour stands as read.
        if (clockHour_) {
            moment_.hour = clockHour_ % kNoon + (marker_ == 2 ? kNoon : 0);
        }
        moment_.hasDate = hasDate;
        return moment_;
    }

    static constexpr int kNoon = 12;

    std::u16string_view rest_;
    Moment moment_;
    int clockHour_ = 0;  ///< 1 to 12
    int marker_ = 0;     ///< 1 morning, 2 afternoon
};

/// What people type: numbers, words, and what stands between them.
class DateTimeParser {
public:
    explicit DateTimeParser(std::u16string_view text) : rest_(text) {}

    // Each of the three takes at least one character or fails, so the loop ends. The order of the
    // numbers is settled only afterwards, since a later word or marker can still change it.
    bool Run() {
        while (SkipSpace(), !rest_.empty()) {
            if (!(IsCharDigit(rest_[0]) ? TakeNumber() : IsCharAlpha(rest_[0]) ? TakeWord() : TakeSeparator())) {
                return false;
            }
        }
        const bool hasTime = !time_.empty();
        moment.hasDate = !date_.empty() || namedMonth_;
        return (moment.hasDate ? OrderDate() : hasTime) && OrderTime();
    }

    Moment moment;

private:
    enum class Marker { None, Morning, Afternoon };
    static constexpr int kSeveral = -1;

    void SkipSpace() {
        while (!rest_.empty() && IsCharSpace(rest_[0])) {
            rest_.remove_prefix(1);
            isBehindSign_ = false;
        }
    }

    bool IsDateWhole() const { return date_.size() + (namedMonth_ ? 1 : 0) == 3; }

    /// Behind a whole date, a time may have the same sign as the date: "5.9.2026 17.04".
    bool IsTimeBehindDate() const {
        // The number is already taken off rest_, so this looks at what follows it. In the example,
        // 17 stands behind a blank and before a full stop and opens the time; 04, directly behind
        // that sign, continues it.
        const bool isBeforeSign = rest_.starts_with(u'.') || BeginsWith(rest_, GetLocaleText(LOCALE_STIME));
        return IsDateWhole() && (time_.empty() ? !isBehindSign_ && isBeforeSign : isBehindSign_);
    }

    /// Behind or before a colon it is part of the time.
    bool TakeNumber() {
        // No number exceeds 9999, so the sum below can't overflow; a run such as "20260905" is
        // refused.
        constexpr std::size_t kMostDigits = 4;
        const std::size_t digits = std::min(
            static_cast<std::size_t>(std::ranges::find_if_not(rest_, IsCharDigit) - rest_.begin()), rest_.size());
        if (digits > kMostDigits) {
            return false;
        }
        int number = 0;
        for (const WCHAR digit : rest_.substr(0, digits)) {
            number = number * 10 + (digit - u'0');
        }
        rest_.remove_prefix(digits);
        const bool isTime = afterColon_ || IsTimeBehindDate() || rest_.starts_with(u':') ||
                            (!rest_.empty() && IsSignIn(GetUserLocale().time, rest_.substr(0, 1)));
        if (!isTime) {
            // Has to come before the number is added, while date_ still shows whether it is the
            // first.
            yearIsFirst_ |= date_.empty() && digits == kMostDigits;
        }
        (isTime ? time_ : date_).push_back(number);
        afterColon_ = false;
        isLastApart_ = !std::exchange(hasSign_, false);
        isBehindSign_ = false;
        return true;
    }

    /// Whether the user's own format has this behind a number, as in "2024年2月29日". Its letters stand for numbers.
    static bool IsSignIn(const CString& picture, std::u16string_view word) {
        // Letters up to "z" are ruled out, since "d" or "h" in a picture is a field and not a
        // text. The word must not be empty.
        constexpr WCHAR kLastLetter = u'z';
        return word[0] > kLastLetter && picture.View().find(word) != std::u16string_view::npos;
    }

    /// As it is written, or by its letters alone: "p. m." and "pm".
    bool TakeMarker(const CString& marker) {
        CString letters = marker;
        letters.Remove(u'.');
        letters.Remove(u' ');
        for (const CString& form : {marker, letters}) {
            const auto length = static_cast<std::size_t>(form.GetLength());
            // The marker has to end where the letters end, or "am" would be cut from the front of
            // a longer word. An empty marker would fit everywhere and is passed over.
            if (length != 0 && BeginsWith(rest_, form) && (rest_.size() == length || !IsCharAlpha(rest_[length]))) {
                rest_.remove_prefix(length);
                return true;
            }
        }
        return false;
    }

    bool NoteMarker(Marker marker) {
        marker_ = marker;
        // "5 PM", also behind a day without its year: "9/5 5 PM", but not "9/5/2026 PM".
        if (time_.empty() && !date_.empty() && (!IsDateWhole() || isLastApart_)) {
            // In "9/5 5 PM" date_ holds 9, 5, 5, and the last has no sign before it, so it becomes
            // the hour.
            time_.push_back(date_.back());
            date_.pop_back();
        }
        // A marker before any number is refused, as there is no hour yet that it could belong to.
        return !time_.empty();
    }

    /// Such as "de" in "5 de mayo de 2026".
    static bool IsPartOfLongDate(std::u16string_view word) {
        for (std::u16string_view picture = GetUserLocale().longDate.View(); !picture.empty();) {
            const PicturePiece piece = TakePiece(picture, kDateLetters);
            if (!piece.letter && CompareWithoutCase(CString(piece.text).Trim().View(), word) == 0) {
                return true;
            }
        }
        return false;
    }

    /// From 1 on; 0 for none. People cut names short in their own ways: "Sep", "Sept."
    static int MonthNamed(std::u16string_view word, bool mayBeShort) {
        constexpr std::size_t kShortest = 3;
        const LocaleSettings& settings = GetUserLocale();
        // A whole name wins at once. A beginning counts if just one month has it: "Sept" gives 9,
        // while the French "jui" fits juin and juillet and gives 0.
        int found = 0;
        for (int month = 1; month <= 12; ++month) {
            const auto place = static_cast<std::size_t>(month - 1);
            CString shortName = settings.shortMonthNames[place];
            for (const CString& name :
                 {settings.monthNames[place], settings.MonthAlone(place), shortName.TrimRight(u'.')}) {
                if (CompareWithoutCase(name.View(), word) == 0) {
                    return month;
                }
                if (mayBeShort && word.size() >= kShortest && BeginsWith(name.View(), CString(word)) &&
                    found != month) {
                    found = found == 0 ? month : kSeveral;
                }
            }
        }
        return found == kSeveral ? 0 : found;
    }

    bool TakeWord() {
        const LocaleSettings& settings = GetUserLocale();
        // Markers go first, since one like "p. m." has a full stop and a blank, at which a plain
        // word would end.
        if (TakeMarker(settings.morning)) {
            return NoteMarker(Marker::Morning);
        }
        if (TakeMarker(settings.afternoon)) {
            return NoteMarker(Marker::Afternoon);
        }
        const auto end = std::ranges::find_if_not(rest_, IsCharAlpha);
        const std::u16string_view word = rest_.substr(0, static_cast<std::size_t>(end - rest_.begin()));
        rest_.remove_prefix(word.size());
        if (IsSignIn(settings.shortDate, word) || IsSignIn(settings.time, word) || IsPartOfLongDate(word)) {
            hasSign_ = true;
            return true;
        }
        const auto is = [&word](CString name) { return CompareWithoutCase(name.TrimRight(u'.').View(), word) == 0; };
        const bool isDay =
            std::ranges::any_of(settings.dayNames, is) || std::ranges::any_of(settings.shortDayNames, is);
        // A French Tuesday is "mar.", and no short March.
        const int month = MonthNamed(word, !isDay);
        // The last month named counts.
        namedMonth_ = month ? month : namedMonth_;
        return isDay || month;
    }

    bool TakeSeparator() {
        // Blanks don't clear this, so in "17: 04" the 04 still belongs to the time.
        afterColon_ = rest_[0] == u':';
        isBehindSign_ = true;
        // A comma leaves the next number apart, so "9/5, 5 PM" has 5 as its hour.
        hasSign_ |= rest_[0] != u',';
        const bool isKnown = std::u16string_view(u":/-.,").find(rest_[0]) != std::u16string_view::npos ||
                             GetLocaleText(LOCALE_SDATE).Find(rest_[0]) >= 0;
        rest_.remove_prefix(1);
        return isKnown;
    }

    bool OrderDate() {
        constexpr int kFirstOfCentury = 30;  // two digits: 1930 to 2029
        // "0" is month, day, year, "1" is day, month, year and "2" is year, month, day: the rows
        // of parts below. A year written first outweighs the user's setting.
        const CString order = yearIsFirst_ ? CString(u"2") : GetLocaleText(LOCALE_IDATE);
        if (namedMonth_) {
            // Beside a name, what can't be a day is the year, in whatever order the language has its numbers.
            constexpr int kLastDay = 31;
            // With the order "2", "5 September 2026" has 5, 2026 in date_; 2026 can't be a day, so
            // the two change places and the year leads.
            if (date_.size() == 2 && (order == u"2" ? date_[1] : date_[0]) > kLastDay) {
                std::swap(date_[0], date_[1]);
            }
            // Puts the month where the order has it: 5, 2026 becomes 9, 5, 2026 for "0" and 5, 9,
            // 2026 for "1".
            date_.insert(date_.begin() + (order == u"0" || date_.empty() ? 0 : 1), namedMonth_);
        }
        if (date_.size() == 2) {  // this year
            date_.insert(order == u"2" ? date_.begin() : date_.end(), COleDateTime::GetCurrentTime().GetYear());
        }
        if (date_.size() != 3) {
            return false;
        }
        auto& [year, month, day, hour, minute, second, hasDate] = moment;
        int* const parts[][3] = {{&month, &day, &year}, {&day, &month, &year}, {&year, &month, &day}};
        for (std::size_t i = 0; i < date_.size(); ++i) {
            *parts[order[0] - u'0'][i] = date_[i];
        }
        if (year < 100) {
            year += year < kFirstOfCentury ? 2000 : 1900;
        }
        return true;
    }

    bool OrderTime() {
        if (time_.size() > 3) {
            return false;
        }
        // Parts that were not written become 0, also all three behind a bare date: "5 PM" has 5,
        // 0, 0.
        time_.resize(3);
        int& hour = moment.hour;
        hour = time_[0];
        moment.minute = time_[1];
        moment.second = time_[2];
        if (marker_ != Marker::None) {
            // With a marker, "17:04 PM" is refused. Without one, the hour passes unchecked, as
            // minutes and seconds do in either case, and is left to SetDateTime or SetTime.
            if (hour < 1 || hour > 12) {
                return false;
            }
            hour = hour % 12 + (marker_ == Marker::Afternoon ? 12 : 0);
        }
        return true;
    }

    std::u16string_view rest_;
    std::vector<int> date_;
    std::vector<int> time_;
    int namedMonth_ = 0;
    bool yearIsFirst_ = false;
    bool afterColon_ = false;
    bool isBehindSign_ = false;  ///< directly: no blank between
    bool hasSign_ = false;       ///< since the last number, other than a comma
    bool isLastApart_ = false;   ///< the last number had none before it
    Marker marker_ = Marker::None;
};

}  // namespace

BOOL COleDateTime::ParseDateTime(LPCWSTR text) {
    const CString trimmed = CString(text).Trim();
    std::optional<Moment> moment = WrittenMoment::Read(trimmed.View());
    if (DateTimeParser parser(trimmed.View()); !moment && parser.Run()) {
        moment = parser.moment;
    }
    // Set beforehand, so that a text that neither reader takes leaves an invalid moment with the
    // value 0; otherwise SetDateTime or SetTime decides the status.
    m_status = invalid;
    m_dt = 0;
    if (moment) {
        const auto& [year, month, day, hour, minute, second, hasDate] = *moment;
        hasDate ? SetDateTime(year, month, day, hour, minute, second) : SetTime(hour, minute, second);
    }
    return m_status == valid;
}
