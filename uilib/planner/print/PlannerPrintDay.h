#pragma once

#include "uilib/planner/PlannerTypes.h"
#include "uilib/planner/print/PlannerPrint.h"

/// The current day as rows of hours, under a band for long appointments. A derived layout may choose several days.
class CZavuPlannerPrintDay : public CZavuPlannerPrint {
    DECLARE_DYNCREATE(CZavuPlannerPrintDay)

public:
    CZavuPlannerPrintDay() = default;

    int GetViewHours() const { return m_nLastHour - m_nFirstHour + 1; }
    /// Counted from midnight.
    int GetFirstViewRow() const { return m_nFirstHour * RowsPerHour(); }

    void OnPrint(CDC* dc, CPrintInfo* info) override;
    void AdjustAppointments() override;
    void OnDrawAppointment(CDC* dc, CZavuAppointment* appointment, CZavuAppointmentDrawStruct* piece) override;

protected:
    void CalculateDates(const COleDateTime& date) override;
    CString GetPageHeaderText() const override;
    void GetCaptionFormatStrings(CStringArray& formats) const override;
    void AdjustLayoutRect(CDC* dc, const CRect& rect) override;
    void AdjustRects() override;
    void CheckVisibleAppointments(const COleDateTime& date, const CRect& area, BOOL fullVisible) override;
    void OnDrawPageHeader(CDC* dc) override;
    void OnDrawClient(CDC* dc) override;
    virtual void OnDrawDayCaptions(CDC* dc, const CRect& rect);
    virtual void OnDrawAllDayArea(CDC* dc, const CRect& rect);
    virtual void OnDrawTimeBar(CDC* dc, const CRect& rect);
    virtual void OnDrawDurationBars(CDC* dc);

    CRect m_rectTimeBar;
    int m_nHeaderHeight = 0;  ///< only several days have captions
    int m_nAllDayHeight = 0;
    int m_nTimeScale = ZAVU_PLANNER_TIME_SCALE_60;

private:
    int MinutesPerRow() const { return GetTimeScaleMinutes(m_nTimeScale); }
    int RowsPerHour() const;
    CRect FromMidnight(CRect day) const;
    CRect BandAbove(const CRect& rect) const { return {rect.left, rect.top - m_nAllDayHeight, rect.right, rect.top}; }
    void DrawBoxText(CDC* dc, const CZavuAppointment& appointment, CRect rest) const;
};
