/*
 * Converts between the host's clock, file times and calendar fields. File times are reckoned with
 * as a signed count of ticks from 1601, which `Pack` and `Unpack` split and join; the C library
 * knows the time zones. `fixedTime` is the only state that changes: while it is set,
 * `GetLocalTime` answers it instead of the clock.
 */
#include "platform/base/time/SystemTime.h"

#include <ctime>
#include <optional>

#include "platform/base/system/LastError.h"

namespace {

using FileTicks = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
// Lies 134774 days before 1970, so its time since the epoch is negative: subtracting that leads to
// the count from 1601, adding it leads back.
constexpr std::chrono::sys_days kFileTimeStart = std::chrono::year(1601) / std::chrono::January / 1;

std::optional<SYSTEMTIME> fixedTime;

FILETIME Pack(FileTicks ticks) {
    const auto number = static_cast<std::uint64_t>(ticks.count());
    return {static_cast<DWORD>(number), static_cast<DWORD>(number >> 32)};
}

FileTicks Unpack(const FILETIME& time) {
    // Widened before the shift, as 32 bits can't be shifted by 32. With the top bit set the count
    // is negative, which `FileTimeToSystemTime` refuses.
    return FileTicks(static_cast<std::int64_t>(std::uint64_t{time.dwHighDateTime} << 32 | time.dwLowDateTime));
}

SYSTEMTIME ToFields(const std::tm& time, int milliseconds) {
    // The C library counts years from 1900 and months from 0. The weekday stands before the day,
    // as in `SYSTEMTIME`.
    return {static_cast<WORD>(time.tm_year + 1900), static_cast<WORD>(time.tm_mon + 1), static_cast<WORD>(time.tm_wday),
            static_cast<WORD>(time.tm_mday),        static_cast<WORD>(time.tm_hour),    static_cast<WORD>(time.tm_min),
            static_cast<WORD>(time.tm_sec),         static_cast<WORD>(milliseconds)};
}

}  // namespace

FILETIME ToFileTime(std::chrono::system_clock::time_point time) {
    // In two steps: the clock's own nanoseconds do not reach back to 1601.
    return Pack(std::chrono::duration_cast<FileTicks>(time.time_since_epoch()) - kFileTimeStart.time_since_epoch());
}

BOOL FileTimeToSystemTime(const FILETIME* fileTime, SYSTEMTIME* systemTime) {
    const FileTicks ticks = Unpack(*fileTime);
    if (ticks.count() < 0) {
        return Fail(ERROR_INVALID_PARAMETER);
    }
    // What is left beside the whole days is the time of day. A day has 864,000,000,000 ticks, so
    // that count gives 2 January 1601, 0:00.
    const auto days = std::chrono::floor<std::chrono::days>(ticks);
    const std::chrono::year_month_day date(kFileTimeStart + days);
    const std::chrono::hh_mm_ss time(std::chrono::floor<std::chrono::milliseconds>(ticks - days));
    *systemTime = {static_cast<WORD>(static_cast<int>(date.year())),
                   static_cast<WORD>(static_cast<unsigned>(date.month())),
                   static_cast<WORD>(std::chrono::weekday(kFileTimeStart + days).c_encoding()),
                   static_cast<WORD>(static_cast<unsigned>(date.day())),
                   static_cast<WORD>(time.hours().count()),
                   static_cast<WORD>(time.minutes().count()),
                   static_cast<WORD>(time.seconds().count()),
                   static_cast<WORD>(time.subseconds().count())};
    return TRUE;
}

BOOL FileTimeToLocalFileTime(const FILETIME* fileTime, FILETIME* localTime) {
    const FileTicks ticks = Unpack(*fileTime);
    const std::time_t seconds =
        std::chrono::floor<std::chrono::seconds>(ticks + kFileTimeStart.time_since_epoch()).count();
    // Its offset is the one at that moment, not today's, so summer time counts as it did then. It
    // is added to the ticks, which keep their fraction of a second.
    std::tm local;
    if (!localtime_r(&seconds, &local)) {
        return Fail(ERROR_INVALID_PARAMETER);
    }
    *localTime = Pack(ticks + std::chrono::seconds(local.tm_gmtoff));
    return TRUE;
}

void GetLocalTime(SYSTEMTIME* time) {
    if (fixedTime) {
        *time = *fixedTime;
        return;
    }
    // Seconds and milliseconds come from one reading, as two could fall on either side of a full
    // second.
    const auto now = std::chrono::system_clock::now();
    const auto milliseconds = std::chrono::floor<std::chrono::milliseconds>(now.time_since_epoch()).count();
    *time = ToLocalTime(std::chrono::system_clock::to_time_t(now));
    time->wMilliseconds = static_cast<WORD>(milliseconds % 1000);
}

void SetFixedLocalTime(const SYSTEMTIME* time) {
    fixedTime = time ? std::optional(*time) : std::nullopt;
}

SYSTEMTIME ToLocalTime(std::time_t time) {
    std::tm local{};
    localtime_r(&time, &local);
    return ToFields(local, 0);
}
