/*
 * Computes rectangles for days and for the appointments in them, in units of the medium, and
 * stores the latter in the appointments. Day boxes come first; the placing methods then take those
 * boxes in day order, so a box's index is its distance from the first day. Overlaps are avoided by
 * handing out rows or columns: Tracks does so for strips and time columns, while PlaceInCells
 * keeps its own rows from cell to cell. CheckVisible reads the stored rectangles and so has to
 * come after placing.
 */
#include "uilib/planner/views/PlannerLayout.h"

#include <algorithm>

#include "uilib/foundation/GlobalData.h"
#include "uilib/planner/PlannerTypes.h"
#include "uilib/planner/calendar/Dates.h"

namespace {

using dates::kDaysPerWeek;

// One below the first row, so that `row + 1` counts no rows for an entry without one.
constexpr int kNoRow = -1;

/// Consecutive days or rows.
struct Run {
    // Both ends belong to the run, so one day has `first == last`, and clipping to a range that it
    // misses leaves `last < first`.
    int first;
    int last;

    bool IsEmpty() const { return last < first; }
    bool Holds(int place) const { return first <= place && place <= last; }
    bool Meets(const Run& other) const { return first <= other.last && other.first <= last; }
};

Run DaysOf(const CZavuAppointment& appointment) {
    const auto [first, last] = GetDaysOf(appointment);
    return {first, last};
}

/// Tracks that are filled with runs, of which those on one track never meet.
class Tracks {
public:
    /// Answers the first track that had room.
    int Add(const Run& run) {
        // The first track without a clash wins, so tracks are used again: runs 0-2, 1-3 and 3-4 go
        // to tracks 0, 1 and 0. If all are taken, `track` equals the count and the resize below
        // adds one.
        int track = 0;
        while (track < Count() && IsTaken(track, run)) {
            ++track;
        }
        m_Runs.resize(std::max(Count(), track + 1));
        m_Runs[track].push_back(run);
        return track;
    }
    // The track must exist already; callers compare it with Count() first.
    bool IsTaken(int track, const Run& run) const {
        return std::ranges::any_of(m_Runs[track], [&](const Run& other) { return other.Meets(run); });
    }
    int Count() const { return static_cast<int>(m_Runs.size()); }

private:
    std::vector<std::vector<Run>> m_Runs;
};

/// Calls `place(appointment, days, row)` for each long one in the days; answers the number of rows.
template <class Place>
int StackBars(const CZavuAppointments& appointments, int firstDay, int count, Place place) {
    Tracks rows;
    for (CZavuAppointment* const appointment : appointments) {
        const Run all = DaysOf(*appointment);
        // Clipping comes before stacking, so that appointments which meet only outside the shown
        // days can still share a row.
        const Run days{std::max(all.first, firstDay), std::min(all.last, firstDay + count - 1)};
        if (!days.IsEmpty() && appointment->IsLong()) {
            place(*appointment, days, rows.Add(days));
        }
    }
    return rows.Count();
}

/// The minutes of the day that the appointment takes.
std::pair<int, int> MinutesOn(const CZavuAppointment& appointment, int day) {
    const COleDateTime& start = appointment.GetStart();
    const COleDateTime& finish = appointment.GetFinish();
    // On a day in the middle this is 0 to 1440. An appointment from 22:00 to 2:00 gives 1320 to
    // 1440 on its first day and 0 to 120 on the next. The day must be one that the appointment
    // touches.
    return {dates::Day(start) < day ? 0 : dates::MinuteOfDay(start),
            dates::Day(finish) > day ? dates::kMinutesPerDay : dates::MinuteOfDay(finish)};
}

/// At least one.
Run RowsOf(std::pair<int, int> minutes, int minutesPerRow) {
    const int first = minutes.first / minutesPerRow;
    // The finish is exclusive, hence the minus one: with rows of 30 minutes, 9:00 to 10:00 takes
    // rows 18 and 19, not 20. An appointment without length would end a row before it starts; the
    // maximum gives it its first row.
    return {first, std::max(first, (minutes.second - 1) / minutesPerRow)};
}

}  // namespace

// ---- days ----

std::vector<CRect> CZavuPlannerLayout::Columns(const CRect& area, int count) {
    std::vector<CRect> columns;
    const int width = count > 0 ? RoundToInt(static_cast<double>(area.Width()) / count) : 0;
    const auto edge = [&](int index) {
        // Rounding up may push an edge past the area, so it is held at the right. An area 100 wide
        // gives seven columns six of 14 and a last one of 16.
        return index == count ? area.right : std::min(area.left + index * width, area.right);
    };
    for (int index = 0; index < count; ++index) {
        columns.emplace_back(edge(index), area.top, edge(index + 1), area.bottom);
    }
    return columns;
}

std::vector<CRect> CZavuPlannerLayout::DiaryBoxes(const CRect& area, int firstWeekday) const {
    constexpr int kRows = 3;
    const int middle = area.left + area.Width() / 2;
    const int height = area.Height() / kRows;
    std::vector<CRect> boxes;
    // The left column is filled from top to bottom before the right one, which keeps the boxes in
    // day order.
    for (int index = 0; index < 2 * kRows; ++index) {
        const int row = index % kRows;
        const int top = area.top + row * (height + m_Unit.cy);
        CRect box(index < kRows ? area.left : middle + m_Unit.cx, top, index < kRows ? middle : area.right,
                  row == kRows - 1 ? area.bottom : top + height);
        // The loop has six turns for seven days: Saturday takes the upper half of its box, and the
        // rest is pushed below as Sunday's.
        if (firstWeekday + index == kSaturday) {
            boxes.emplace_back(box.left, top, box.right, top + box.Height() / 2);
            box.top = boxes.back().bottom + m_Unit.cy;
        }
        boxes.push_back(box);
    }
    return boxes;
}

std::vector<CRect> CZavuPlannerLayout::MonthCells(const CRect& area, int weeks, int firstWeekday,
                                                  bool halveWeekend) const {
    const int columns = halveWeekend ? kDaysPerWeek - 1 : kDaysPerWeek;
    const CSize step(RoundToInt(static_cast<double>(area.Width()) / columns),
                     RoundToInt(static_cast<double>(area.Height()) / std::max(weeks, 1)));
    std::vector<CRect> cells;
    for (int week = 0; week < weeks; ++week) {
        for (int column = 0; column < columns; ++column) {
            // Each cell is one unit smaller than its step, which leaves room at the right and
            // below for the lines from LinesBetween.
            CRect cell(area.TopLeft() + CSize(column * step.cx, week * step.cy), step - m_Unit);
            const int middle = cell.top + cell.Height() / 2;
            cell.right = column == columns - 1 ? area.right : cell.right;
            cell.bottom = week == weeks - 1 ? area.bottom : cell.bottom;
            // Halving a cell still yields seven entries a week in day order, which WeekRow and
            // PlaceInCells count on.
            if (halveWeekend && firstWeekday + column == kSaturday) {
                cells.emplace_back(cell.left, cell.top, cell.right, middle);
                cell.top = middle + m_Unit.cy;
            }
            cells.push_back(cell);
        }
    }
    return cells;
}

std::vector<CRect> CZavuPlannerLayout::LinesBetween(std::span<const CRect> cells, const CRect& area) const {
    std::vector<CRect> lines;
    for (const CRect& cell : cells) {
        // The horizontal line runs on under the vertical one to fill the corner where they cross.
        // Edges on the area's border get no line.
        const int right = std::min(cell.right + m_Unit.cx, area.right);
        if (cell.right < area.right) {
            lines.emplace_back(cell.right, cell.top, right, cell.bottom);
        }
        if (cell.bottom < area.bottom) {
            lines.emplace_back(cell.left, cell.bottom, right, cell.bottom + m_Unit.cy);
        }
    }
    return lines;
}

CRect CZavuPlannerLayout::WeekRow(std::span<const CRect> cells, int week) {
    const CRect& first = cells[week * kDaysPerWeek];
    // The last cell of the week gives the bottom. Where it is the lower half of a weekend, the row
    // still covers both halves.
    const CRect& last = cells[(week + 1) * kDaysPerWeek - 1];
    return {first.TopLeft(), last.BottomRight()};
}

CZavuPlannerLayout::TimeGrid CZavuPlannerLayout::FitTimeGrid(int height, int headerRows, int stripRows, int timeRows,
                                                             bool limitStrip) const {
    // A first guess shares the height among all rows. With 500 pixels, a least height of 18 and 1
    // + 2 + 20 rows it is 21. The header then takes 21 and leaves 479, two strip rows of 23 leave
    // 433, and 433 / 20 keeps the rows at 21. The strip ends up with 479 - 420 = 59. `timeRows`
    // must not be zero.
    TimeGrid grid{std::max(m_nRowHeight, height / (timeRows + headerRows + stripRows)), 0, 0, stripRows};
    const int stripStep = grid.rowHeight + 2 * m_Unit.cy;
    grid.headerHeight = headerRows * grid.rowHeight;
    const int below = std::max(height - grid.headerHeight, 0);
    if (limitStrip && below / 2 < stripRows * stripStep) {
        // One row of the strip stays even where it takes more than half of the height.
        grid.visibleStripRows = std::max(below / (2 * stripStep), 1);
    }
    const int rest = std::max(below - grid.visibleStripRows * stripStep, 0);
    // The rows of the strip are as high as those of the time, and must not outgrow it.
    grid.rowHeight = std::clamp(rest / timeRows, m_nRowHeight, grid.rowHeight);
    // Only whole time rows are taken off, so the strip absorbs the remainder and the grid ends
    // flush with the bottom.
    grid.stripHeight = below - std::min(rest / grid.rowHeight, timeRows) * grid.rowHeight;
    return grid;
}

// ---- appointments ----

CRect CZavuPlannerLayout::ListArea(CRect cell) const {
    cell.DeflateRect(m_Unit.cx, m_nRowHeight + (m_Medium == ZavuMedium::Paper ? 2 : 1) * m_Unit.cy, m_Unit.cx, 0);
    return cell;
}

CRect CZavuPlannerLayout::RowIn(const CRect& area, int row) const {
    return {CPoint(area.left, area.top + row * RowStep()), CSize(area.Width(), m_nRowHeight)};
}

std::vector<CRect> CZavuPlannerLayout::PlaceInCells(const CZavuAppointments& appointments, int firstDay,
                                                    std::span<const CRect> cells, CSize sign) const {
    struct Entry {
        CZavuAppointment* appointment;
        Run days;
        bool isLong;
        int row = kNoRow;
        bool goesOn = false;  ///< forms one piece with the entry of the cell before
    };
    std::vector<Entry> entries;
    for (CZavuAppointment* const appointment : appointments) {
        entries.push_back({appointment, DaysOf(*appointment), appointment->IsLong()});
    }

    std::vector<CRect> areas;
    std::vector<int> kept;
    for (int index = 0; index < std::ssize(cells); ++index) {
        const int day = firstDay + index;
        // Cells are in one row if their tops agree. Bars therefore start afresh in a new week, and
        // also in the lower half of a divided weekend.
        const bool continuesRow = index > 0 && cells[index].top == cells[index - 1].top;
        kept.clear();
        for (Entry& entry : entries) {
            // Rows of bars that go on are collected before new rows are given out. Otherwise an
            // entry that comes earlier in the list could take the row of a bar still running.
            if (continuesRow && entry.isLong && entry.days.Holds(day) && entry.row != kNoRow) {
                kept.push_back(entry.row);
            } else {
                entry.row = kNoRow;
                entry.goesOn = false;
            }
        }
        int nextRow = 0;
        int rows = 0;
        for (Entry& entry : entries) {
            while (entry.row == kNoRow && entry.days.Holds(day)) {
                // A row in use is skipped and the loop tries the next: if a bar keeps row 1, two
                // new entries get rows 0 and 2.
                entry.row = std::ranges::find(kept, nextRow) == kept.end() ? nextRow : kNoRow;
                ++nextRow;
            }
            rows = std::max(rows, entry.row + 1);
        }

        const CRect& area = areas.emplace_back(ListArea(cells[index]));
        // A sign is needed as soon as the lowest row reaches the bottom of the area, which is the
        // same limit that hides an entry below.
        const bool hasSign = rows > 0 && RowIn(area, rows - 1).bottom >= area.bottom;
        // It may lie on the edge of a row's box, but not on its text.
        const int signTop = cells[index].bottom - sign.cy + m_nRowHeight / 8;
        for (Entry& entry : entries) {
            if (entry.row != kNoRow) {
                CRect rect = RowIn(area, entry.row);
                const bool isShown = rect.bottom < area.bottom;
                const bool isBesideSign = hasSign && isShown && rect.bottom >= signTop;
                rect.right = std::max(isBesideSign ? rect.right - sign.cx : rect.right, rect.left);
                // A piece is visible or hidden as a whole, so it ends where the next cell hides it.
                entry.appointment->SetRectOn(m_Medium, rect, dates::At(day), entry.goesOn && isShown);
                // Set only after this cell's rectangle is stored, because it speaks about the next
                // cell. A piece shortened for the sign is not joined to the one that follows.
                entry.goesOn = isShown && !isBesideSign;
            }
        }
    }
    return areas;
}

int CZavuPlannerLayout::Distance(int pixels) const {
    // On paper one unit stands for one screen pixel; on the screen the distance is scaled instead.
    return m_Medium == ZavuMedium::Screen ? GlobalData().Scale(pixels) : pixels * m_Unit.cx;
}

void CZavuPlannerLayout::PlaceInColumns(const CZavuAppointments& appointments, int day, const CRect& lane,
                                        int minutesPerRow) const {
    constexpr int kFreeAtRight = 6;
    constexpr int kGap = 3;
    struct Entry {
        CZavuAppointment* appointment;
        Run rows;
        int column;
    };
    // Two passes are needed, since the width of a column depends on how many there are in the end.
    std::vector<Entry> entries;
    Tracks columns;
    for (CZavuAppointment* const appointment : appointments) {
        if (DaysOf(*appointment).Holds(day) && !appointment->IsLong()) {
            const Run rows = RowsOf(MinutesOn(*appointment, day), minutesPerRow);
            entries.push_back({appointment, rows, columns.Add(rows)});
        }
    }

    const int width = lane.Width() / std::max(columns.Count(), 1);
    // Rectangles start one unit above their row, over the line that ends the row before.
    const int top = lane.top - m_Unit.cy;
    for (const Entry& entry : entries) {
        int blocking = entry.column + 1;
        // An entry spreads to the right over columns that are free during its rows. In a lane of
        // 300 with three columns, one in column 1 that meets nothing in column 2 runs from 100 to
        // the right edge, less the free margin.
        while (blocking < columns.Count() && !columns.IsTaken(blocking, entry.rows)) {
            ++blocking;
        }
        const int right = blocking < columns.Count() ? lane.left + blocking * width - Distance(kGap)
                                                     : lane.right - Distance(kFreeAtRight);
        const CRect rect(lane.left + entry.column * width, top + entry.rows.first * m_nRowHeight, right,
                         top + (entry.rows.last + 1) * m_nRowHeight);
        entry.appointment->SetRectOn(m_Medium, rect, dates::At(day), false);
    }
}

void CZavuPlannerLayout::PlaceInStrip(const CZavuAppointments& appointments, int firstDay, std::span<const CRect> lanes,
                                      int top, bool joinDays) const {
    StackBars(appointments, firstDay, static_cast<int>(lanes.size()),
              [&](CZavuAppointment& appointment, Run days, int row) {
                  for (int day = days.first; day <= days.last; ++day) {
                      // Each day gets a rectangle of its own, all in the same row, so the bar
                      // looks continuous across the lanes.
                      const CRect& lane = lanes[day - firstDay];
                      const CRect rect(CPoint(lane.left, top + row * RowStep()), CSize(lane.Width(), m_nRowHeight));
                      appointment.SetRectOn(m_Medium, rect, dates::At(day), joinDays);
                  }
              });
}

int CZavuPlannerLayout::CountStripRows(const CZavuAppointments& appointments, int firstDay, int days) {
    // The same stacking with nothing to place, so that the count agrees with what PlaceInStrip
    // uses.
    return StackBars(appointments, firstDay, days, [](CZavuAppointment&, Run, int) {});
}

void CZavuPlannerLayout::CheckVisible(CZavuAppointment& appointment, const COleDateTime& date, const CRect& area,
                                      bool wholly) const {
    // With a date, appointments of other days keep the mark they have. Without one, the check is
    // made for whatever day.
    if (dates::IsSet(date) && !IsAppointmentInDate(&appointment, date)) {
        return;
    }
    const CRect rect = appointment.GetRectOn(m_Medium, date);
    const CRect inside = rect & area;
    // Only heights are compared, so a piece cut at its side still counts as whole. In part, more
    // than one unit must show, because a piece in the row just below the area already begins one
    // unit inside it.
    const bool isWhole = !inside.IsRectEmpty() && inside.Height() == rect.Height() && inside.bottom < area.bottom;
    appointment.SetVisibleOn(m_Medium, wholly ? isWhole : inside.Height() > m_Unit.cy, date);
}

CRect CZavuPlannerLayout::DurationStrip(const CZavuAppointment& appointment, int day, const CRect& lane,
                                        int minutesPerRow) const {
    constexpr int kWidth = 6;
    if (!appointment.IsLong() || appointment.GetDurationColor() == CLR_DEFAULT || !DaysOf(appointment).Holds(day)) {
        return {};
    }
    const auto [first, last] =
        appointment.IsAllDay() ? std::pair(0, dates::kMinutesPerDay) : MinutesOn(appointment, day);
    // Multiplying before dividing keeps minutes inside a row: with rows 20 high for 30 minutes,
    // 9:15 is minute 555 and lies 370 below the start.
    const auto y = [&](int minute) { return lane.top - m_Unit.cy + ::MulDiv(m_nRowHeight, minute, minutesPerRow); };
    return {lane.left, y(first), lane.left + Distance(kWidth), y(last)};
}

// ---- the times of a piece ----

std::pair<COleDateTime, COleDateTime> CZavuPlannerLayout::TimesOf(const CZavuAppointment& appointment,
                                                                  const CZavuAppointmentDrawStruct& piece) {
    // The midnight at which the finish's day begins serves as the end of the piece before it and
    // as the start of the piece after it: Monday 22:00 to Tuesday 2:00 splits at Tuesday 0:00.
    const COleDateTime midnight = dates::Midnight(appointment.GetFinish());
    return {piece.ShowsStart() ? appointment.GetStart() : midnight,
            piece.ShowsFinish() ? appointment.GetFinish() : midnight};
}

bool CZavuPlannerLayout::IsPointInTime(const CZavuAppointment& appointment) {
    // Seconds are dropped before comparing, so 9:00:10 to 9:00:50 counts. So does a finish before
    // the start.
    return !appointment.IsAllDay() &&
           dates::FloorDivide(dates::Seconds(appointment.GetFinish()), dates::kSecondsPerMinute) <=
               dates::FloorDivide(dates::Seconds(appointment.GetStart()), dates::kSecondsPerMinute);
}

bool CZavuPlannerLayout::IsOffGrid(const CZavuAppointment& appointment, int minutesPerRow) {
    return dates::MinuteOfDay(appointment.GetStart()) % minutesPerRow != 0 ||
           dates::MinuteOfDay(appointment.GetFinish()) % minutesPerRow != 0;
}

CRect CZavuPlannerLayout::ExactSpan(const CZavuAppointment& appointment, const CZavuAppointmentDrawStruct& piece,
                                    int minutesPerRow) {
    // The day is that of the piece's own start, so that the second piece of an appointment over
    // midnight is measured on the second day.
    const auto minutes = MinutesOn(appointment, dates::Day(TimesOf(appointment, piece).first));
    const Run rows = RowsOf(minutes, minutesPerRow);
    const int covered = (rows.last - rows.first + 1) * minutesPerRow;
    CRect rect = piece.GetRect();
    const int height = rect.Height();
    // 9:10 to 9:50 in rows of 30 minutes covers 9:00 to 10:00. If that is 40 high, 10 * 40 / 60 =
    // 6 goes off at the top and again at the bottom. RowsOf gives at least one row, so `covered`
    // is not zero.
    rect.top += (minutes.first - rows.first * minutesPerRow) * height / covered;
    rect.bottom -= ((rows.last + 1) * minutesPerRow - minutes.second) * height / covered;
    return rect;
}
