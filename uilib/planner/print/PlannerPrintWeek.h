#pragma once

#include "uilib/planner/print/PlannerPrint.h"

/// The week of the current day as in a diary: two columns of three boxes, with the weekend sharing one.
class CZavuPlannerPrintWeek : public CZavuPlannerPrint {
    DECLARE_DYNCREATE(CZavuPlannerPrintWeek)

public:
    CZavuPlannerPrintWeek() = default;

    void SetDrawTimeFinish(BOOL draw) override { m_bDrawTimeFinish = draw; }
    BOOL IsDrawTimeFinish() const override { return m_bDrawTimeFinish; }
    void OnPrint(CDC* dc, CPrintInfo* info) override;
    void AdjustAppointments() override { PlaceInCells(); }

protected:
    void CalculateDates(const COleDateTime& date) override;
    CString GetPageHeaderText() const override;
    void GetCaptionFormatStrings(CStringArray& formats) const override;
    void AdjustRects() override;
    void OnDrawClient(CDC* dc) override;

    BOOL m_bDrawTimeFinish = TRUE;
};
