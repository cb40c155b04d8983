#include <algorithm>
#include <vector>

#include "platform/base/text/Characters.h"
#include "platform/base/time/DateTime.h"

namespace {

/// A date or time in pieces: numbers, words, and what stands between them.
class DateTimeParser {
public:
    explicit DateTimeParser(std::u16string_view text) : rest_(text) {}

    bool Run() {
        while (SkipSpace(), !rest_.empty()) {
            if (!(IsCharDigit(rest_[0]) ? TakeNumber() : IsCharAlpha(rest_[0]) ? TakeWord() : TakeSeparator())) {
                return false;
            }
        }
        const bool hasTime = !time_.empty();
        return (HasDate() ? OrderDate() : hasTime) && OrderTime();
    }

    bool HasDate() const { return !date_.empty() || namedMonth_; }
    int year = 0, month = 0, day = 0;
    int hour = 0, minute = 0, second = 0;

private:
    void SkipSpace() {
        while (!rest_.empty() && IsCharSpace(rest_[0])) {
            rest_.remove_prefix(1);
        }
    }

    /// Behind or before a colon it is part of the time.
    bool TakeNumber() {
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
        const bool isTime = afterColon_ || rest_.starts_with(u':') ||
                            (!rest_.empty() && IsSignIn(GetUserLocale().time, rest_.substr(0, 1)));
        if (!isTime) {
            yearIsFirst_ |= date_.empty() && digits == kMostDigits;
        }
        (isTime ? time_ : date_).push_back(number);
        afterColon_ = false;
        return true;
    }

    /// Whether the user's own format has this behind a number, as in "2024年2月29日". Its letters stand for numbers.
    static bool IsSignIn(const CString& picture, std::u16string_view word) {
        constexpr WCHAR kLastLetter = u'z';
        return word[0] > kLastLetter && picture.View().find(word) != std::u16string_view::npos;
    }

    bool TakeWord() {
        const auto end = std::ranges::find_if_not(rest_, IsCharAlpha);
        const std::u16string_view word = rest_.substr(0, static_cast<std::size_t>(end - rest_.begin()));
        rest_.remove_prefix(word.size());
        const LocaleSettings& settings = GetUserLocale();
        if (IsSignIn(settings.shortDate, word) || IsSignIn(settings.time, word)) {
            return true;
        }
        const auto is = [&](const CString& name) {
            return !name.IsEmpty() && CompareWithoutCase(name.View(), word) == 0;
        };
        if (is(settings.morning) || is(settings.afternoon)) {
            marker_ = is(settings.morning) ? Marker::Morning : Marker::Afternoon;
            if (time_.empty() && !date_.empty()) {  // "5 PM"
                time_.push_back(date_.back());
                date_.pop_back();
            }
            return !time_.empty();
        }
        for (const auto* names : {&settings.monthNames, &settings.shortMonthNames}) {
            if (const auto found = std::ranges::find_if(*names, is); found != names->end()) {
                namedMonth_ = static_cast<int>(found - names->begin()) + 1;
                return true;
            }
        }
        return std::ranges::any_of(settings.dayNames, is) || std::ranges::any_of(settings.shortDayNames, is);
    }

    bool TakeSeparator() {
        afterColon_ = rest_[0] == u':';
        const bool isKnown = std::u16string_view(u":/-.,").find(rest_[0]) != std::u16string_view::npos ||
                             GetLocaleText(LOCALE_SDATE).Find(rest_[0]) >= 0;
        rest_.remove_prefix(1);
        return isKnown;
    }

    bool OrderDate() {
        constexpr int kFirstOfCentury = 30;  // two digits: 1930 to 2029
        const CString order = yearIsFirst_ ? CString(u"2") : GetLocaleText(LOCALE_IDATE);
        if (namedMonth_) {
            date_.insert(date_.begin() + (order == u"0" ? 0 : 1), namedMonth_);
        }
        if (date_.size() == 2) {  // this year
            date_.insert(order == u"2" ? date_.begin() : date_.end(), COleDateTime::GetCurrentTime().GetYear());
        }
        if (date_.size() != 3) {
            return false;
        }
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
        time_.resize(3);
        hour = time_[0];
        minute = time_[1];
        second = time_[2];
        if (marker_ != Marker::None) {
            if (hour < 1 || hour > 12) {
                return false;
            }
            hour = hour % 12 + (marker_ == Marker::Afternoon ? 12 : 0);
        }
        return true;
    }

    enum class Marker { None, Morning, Afternoon };

    std::u16string_view rest_;
    std::vector<int> date_;
    std::vector<int> time_;
    int namedMonth_ = 0;
    bool yearIsFirst_ = false;
    bool afterColon_ = false;
    Marker marker_ = Marker::None;
};

}  // namespace

BOOL COleDateTime::ParseDateTime(LPCWSTR text) {
    DateTimeParser parser(text);
    m_status = invalid;
    m_dt = 0;
    if (parser.Run()) {
        parser.HasDate() ? SetDateTime(parser.year, parser.month, parser.day, parser.hour, parser.minute, parser.second)
                         : SetTime(parser.hour, parser.minute, parser.second);
    }
    return m_status == valid;
}
