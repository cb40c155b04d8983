#pragma once

#include "uilib/planner/views/PlannerViewWeeks.h"

/// Two to six whole weeks in a grid, under the names of the weekdays and, if the drawing flags say so, beside a bar
/// with the weeks' dates.
class CZavuPlannerViewMonth : public CZavuPlannerViewWeeks {
    DECLARE_DYNCREATE(CZavuPlannerViewMonth)

public:
    CZavuPlannerViewMonth();

    /// `firstDay` counts from 1 for Sunday, which with a compressed weekend is taken as Monday.
    COleDateTime GetWeekStart(const COleDateTime& date, int firstDay) const;

    /// Five weeks from the first of the month.
    void OnActivate(CZavuPlannerManagerCtrl* planner, const CZavuPlannerView* former) override;
    COleDateTime CalculateDateStart(const COleDateTime& date) const override;
    /// A date that is not shown comes into the first row.
    void SetDate(const COleDateTime& date) override;
    void SetDateInterval(const COleDateTime& start, const COleDateTime& end) override;
    /// Saturday over Sunday, in one column.
    void SetCompressWeekend(BOOL compress) override;
    BOOL IsCompressWeekend() const override { return m_bCompressWeekend; }

    int HitTestArea(const CPoint& point) const override;
    int GetWeekFromPoint(const CPoint& point) const override;
    void OnPaint(CDC* dc, const CRect& client) override;
    CString GetAccName() const override { return u"Month View"; }

protected:
    int FirstWeekday() const override;
    int NeighbourOf(int day, UINT arrow) const override;
    CZavuAppointments Listed() const override;
    void AdjustLayoutRect(CDC* dc, const CRect& client) override;
    void AdjustRects() override;
    void GetCaptionFormatStrings(CStringArray& formats) const override;
    void OnDrawClient(CDC* dc, const CRect& rect) override;
    void OnDrawHeader(CDC* dc, const CRect& rect, int cellWidth) override;
    virtual void OnDrawWeekDays(CDC* dc, const CRect& rect);
    virtual void OnDrawWeekBar(CDC* dc, const CRect& rect);

    int m_nHeaderHeight = 0;
    int m_nWeekBarWidth = 0;
    BOOL m_bCompressWeekend = TRUE;
    std::vector<CRect> m_arWeekRects;

private:
    /// From the week of that day on.
    void SetWeeks(int day, int days);
};
