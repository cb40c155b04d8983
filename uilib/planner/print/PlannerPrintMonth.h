#pragma once

#include "uilib/planner/print/PlannerPrint.h"

/// The weeks of the month view as a grid, under the names of the weekdays.
class CZavuPlannerPrintMonth : public CZavuPlannerPrint {
    DECLARE_DYNCREATE(CZavuPlannerPrintMonth)

public:
    CZavuPlannerPrintMonth() = default;

    /// `firstDay` counts from 1 for Sunday, which with a compressed weekend is taken as Monday.
    COleDateTime GetWeekStart(const COleDateTime& date, int firstDay) const;

    void SetCompressWeekend(BOOL compress) override { m_bCompressWeekend = compress; }
    BOOL IsCompressWeekend() const override { return m_bCompressWeekend; }
    void SetDrawTimeFinish(BOOL draw) override { m_bDrawTimeFinish = draw; }
    BOOL IsDrawTimeFinish() const override { return m_bDrawTimeFinish; }
    void OnPrint(CDC* dc, CPrintInfo* info) override;
    void AdjustAppointments() override { PlaceInCells(); }

protected:
    /// From a view of less than two weeks, five weeks from the first of the month.
    void CalculateDates(const COleDateTime& date) override;
    CString GetPageHeaderText() const override;
    void GetCaptionFormatStrings(CStringArray& formats) const override;
    void AdjustLayoutRect(CDC* dc, const CRect& rect) override;
    void AdjustRects() override;
    void OnDrawClient(CDC* dc) override;
    virtual void OnDrawWeekDayCaptions(CDC* dc, const CRect& rect);
    virtual void OnDrawWeekBar(CDC* dc, const CRect& rect);

    int m_nHeaderHeight = 0;
    int m_nWeekBarWidth = 0;
    BOOL m_bDrawTimeFinish = TRUE;
    BOOL m_bCompressWeekend = TRUE;

private:
    bool HalvesWeekend() const;
};
