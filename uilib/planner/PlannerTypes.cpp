/*
 * Turns time scale codes into minutes, finds where a week starts and rounds doubles.
 */
#include "uilib/planner/PlannerTypes.h"

#include <cmath>

#include "uilib/planner/calendar/Dates.h"

int GetTimeScaleMinutes(int timeScale) {
    static constexpr int kMinutes[] = {60, 30, 20, 15, 10, 6, 5, 4, 3, 2, 1};
    return kMinutes[timeScale >= 0 && timeScale < std::ssize(kMinutes) ? timeScale : 0];
}

COleDateTime GetWeekStart(const COleDateTime& date, int firstDay) {
    // `firstDay` counts from 1, so Monday, 2, is passed on as 1.
    return dates::AddDays(date, -dates::Column(dates::Day(date), firstDay - 1));
}

int RoundToInt(double value) {
    return static_cast<int>(std::lround(value));
}
