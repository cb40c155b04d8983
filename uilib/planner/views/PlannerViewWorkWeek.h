/*
 * Declares a day view whose range follows from one date and a count of working days, so that its
 * start is computed rather than chosen.
 */
#pragma once

#include "uilib/planner/views/PlannerViewDay.h"

/// The working days of a week, always from Monday, side by side.
class CZavuPlannerViewWorkWeek : public CZavuPlannerViewDay {
    DECLARE_DYNCREATE(CZavuPlannerViewWorkWeek)

public:
    CZavuPlannerViewWorkWeek();

    void OnActivate(CZavuPlannerManagerCtrl* planner, const CZavuPlannerView* former) override;
    COleDateTime CalculateDateStart(const COleDateTime& date) const override;
    void SetDate(const COleDateTime& date) override;
    // Ignored, because an arbitrary interval could break the start on Monday.
    void SetDateInterval(const COleDateTime&, const COleDateTime&) override {}
    COleDateTime GetNextDateStart() const override;
    COleDateTime GetPrevDateStart() const override;
    CString GetAccName() const override { return u"Work Week View"; }
};
