#pragma once

// The texts over days, weeks and hours, on the screen and on paper. Days are numbers as in Dates.h; `flags` are the
// planner's drawing flags.

#include <functional>
#include <span>
#include <vector>

#include "platform/app/drawing/Dc.h"
#include "platform/base/objects/Array.h"

namespace captions {

inline constexpr int kNoon = 12;

// Date pictures, the longest first; they replace what the array holds.
void GetDayColumnFormats(CStringArray& formats, DWORD flags);
void GetDiaryFormats(CStringArray& formats, DWORD flags);
void GetWeekdayFormats(CStringArray& formats);

/// The first picture that `fits(width of the text, width of the box)` for all days; else the last one, or `former`.
CString ChooseFormat(const CDC& dc, const CStringArray& formats, const CString& former, int firstDay,
                     std::span<const CRect> boxes, const std::function<bool(int, int)>& fits);

/// The day's number; on the first of a month and in the first cell with as much of the month as fits the width.
CString ForMonthCell(const CDC& dc, int day, bool isFirstCell, int width, DWORD flags);
/// One for each column of a month.
std::vector<CString> ForWeekdays(int firstDay, const CString& picture, bool halveWeekend);
/// Such as "Mar 3 - 9"; in digits where the length has no room for names. Measured in the selected font.
CString ForWeek(const CDC& dc, int firstDay, int length);
/// Centred, running upwards; the selected font is a turned one.
void DrawUpwards(CDC& dc, const CString& text, const CRect& rect);

/// 0 to 23 as the user's clock shows it.
int ClockHour(int hour);
/// Such as " 9:00" or "12 PM".
CString ForHour(int hour);

}  // namespace captions
