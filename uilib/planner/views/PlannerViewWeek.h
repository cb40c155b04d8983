#pragma once

#include "uilib/planner/views/PlannerViewWeeks.h"

/// A week as in a diary: two columns of three boxes, with the weekend sharing one. It therefore never begins on Sunday.
class CZavuPlannerViewWeek : public CZavuPlannerViewWeeks {
    DECLARE_DYNCREATE(CZavuPlannerViewWeek)

public:
    CZavuPlannerViewWeek();

    /// `firstDay` counts from 1 for Sunday, which is taken as Monday.
    static COleDateTime GetWeekStart(const COleDateTime& date, int firstDay);

    void OnActivate(CZavuPlannerManagerCtrl* planner, const CZavuPlannerView* former) override;
    COleDateTime CalculateDateStart(const COleDateTime& date) const override;
    void SetDate(const COleDateTime& date) override;
    void OnPaint(CDC* dc, const CRect& client) override;
    CString GetAccName() const override { return u"Week View"; }

protected:
    int FirstWeekday() const override;
    int NeighbourOf(int day, UINT arrow) const override;
    CZavuAppointments Listed() const override;
    void AdjustLayoutRect(CDC*, const CRect&) override { AdjustScrollSizes(); }
    void AdjustRects() override;
    void GetCaptionFormatStrings(CStringArray& formats) const override;
    void OnDrawClient(CDC* dc, const CRect& rect) override;
};
