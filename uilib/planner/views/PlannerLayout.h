#pragma once

#include <span>
#include <vector>

#include "uilib/planner/model/Appointment.h"

using CZavuAppointments = std::vector<CZavuAppointment*>;

/// Weekdays count from 0 for Sunday.
inline constexpr int kSaturday = 6;

/// The geometry that the screen and paper share: where days lie, and appointments in them. Days are numbers as in
/// Dates.h, weekdays count from 0 for Sunday. What it places never overlaps, in whatever order it comes.
class CZavuPlannerLayout {
public:
    /// `unit` is one pixel of the screen in the medium's own.
    CZavuPlannerLayout(ZavuMedium medium, int rowHeight, CSize unit = {1, 1})
        : m_Medium(medium), m_nRowHeight(rowHeight), m_Unit(unit) {}

    /// From one row of appointments to the next.
    int RowStep() const { return m_nRowHeight + 2 * m_Unit.cy; }

    // ---- days ----

    /// Side by side; the last takes what rounding leaves.
    static std::vector<CRect> Columns(const CRect& area, int count);
    /// A week as in a diary: two columns of three boxes, one of them halved for the weekend. Not from Sunday.
    std::vector<CRect> DiaryBoxes(const CRect& area, int firstWeekday) const;
    /// With `halveWeekend`, which is not for weeks from Sunday, Saturday lies over Sunday in one column.
    std::vector<CRect> MonthCells(const CRect& area, int weeks, int firstWeekday, bool halveWeekend) const;
    /// The lines between such boxes or cells.
    std::vector<CRect> LinesBetween(std::span<const CRect> cells, const CRect& area) const;
    /// The whole height of a week's row among such cells.
    static CRect WeekRow(std::span<const CRect> cells, int week);

    /// Heights for a time grid.
    struct TimeGrid {
        int rowHeight;
        int headerHeight;
        int stripHeight;  ///< for all-day appointments; it also takes what the rows leave
        int visibleStripRows;
    };
    /// Rows grow to fill the height. With `limitStrip`, the strip gets half of it at most.
    TimeGrid FitTimeGrid(int height, int headerRows, int stripRows, int timeRows, bool limitStrip) const;

    // ---- appointments ----

    /// One below the other in the cells of consecutive days. A long one keeps its place along a row, as one bar.
    /// Answers the part of each cell that shows them. Where not all fit, the lowest leave the lower right corner free
    /// for a sign of that size.
    std::vector<CRect> PlaceInCells(const CZavuAppointments& appointments, int firstDay, std::span<const CRect> cells,
                                    CSize sign) const;
    /// Those of the day that are not long, side by side where their rows meet. The lane's top is at midnight.
    void PlaceInColumns(const CZavuAppointments& appointments, int day, const CRect& lane, int minutesPerRow) const;
    /// The long ones as bars over the lanes of consecutive days, each in the first row that is free, from `top` down.
    void PlaceInStrip(const CZavuAppointments& appointments, int firstDay, std::span<const CRect> lanes, int top,
                      bool joinDays) const;
    /// How many rows that takes.
    static int CountStripRows(const CZavuAppointments& appointments, int firstDay, int days);
    /// Marks the appointment's piece of that date as visible if it is in the area, `wholly` or in part.
    void CheckVisible(CZavuAppointment& appointment, const COleDateTime& date, const CRect& area, bool wholly) const;

    /// The part of a lane's left strip that a long appointment takes on that day; the lane's top is at midnight.
    CRect DurationStrip(const CZavuAppointment& appointment, int day, const CRect& lane, int minutesPerRow) const;

    /// A piece's times; one of an appointment that runs over midnight ends or begins there.
    static std::pair<COleDateTime, COleDateTime> TimesOf(const CZavuAppointment& appointment,
                                                         const CZavuAppointmentDrawStruct& piece);
    /// Start and finish lie in the same minute.
    static bool IsPointInTime(const CZavuAppointment& appointment);
    /// Start or finish lies inside a row, so that the grid does not tell it.
    static bool IsOffGrid(const CZavuAppointment& appointment, int minutesPerRow);
    /// The piece's rectangle, which covers whole rows, cut to its exact times.
    static CRect ExactSpan(const CZavuAppointment& appointment, const CZavuAppointmentDrawStruct& piece,
                           int minutesPerRow);

private:
    /// What a cell's caption leaves for appointments.
    CRect ListArea(CRect cell) const;
    CRect RowIn(const CRect& area, int row) const;
    int Distance(int pixels) const;

    ZavuMedium m_Medium;
    int m_nRowHeight;
    CSize m_Unit;
};
