#pragma once

#include "uilib/planner/print/PlannerPrintDay.h"
#include "uilib/planner/print/PlannerPrintWeek.h"

/// The current day in the left half of the page and its week in the right, each under its own header, over one footer.
class CZavuPlannerPrintDual : public CZavuPlannerPrint {
    DECLARE_DYNCREATE(CZavuPlannerPrintDual)

public:
    CZavuPlannerPrintDual() = default;

    void SetDrawTimeFinish(BOOL draw) override { m_pPrintWeek->SetDrawTimeFinish(draw); }
    BOOL IsDrawTimeFinish() const override { return m_pPrintWeek->IsDrawTimeFinish(); }
    void SetDrawPageHeader(BOOL draw) override;
    void OnBeginPrinting(CDC* dc, CPrintInfo* info, CZavuPlannerManagerCtrl* planner) override;
    void OnPrint(CDC* dc, CPrintInfo* info) override;

protected:
    void CalculatePageHeader(CDC*) override { m_rectPageHeader.SetRectEmpty(); }

    std::unique_ptr<CZavuPlannerPrintDay> m_pPrintDay = std::make_unique<CZavuPlannerPrintDay>();
    std::unique_ptr<CZavuPlannerPrintWeek> m_pPrintWeek = std::make_unique<CZavuPlannerPrintWeek>();

private:
    std::array<CZavuPlannerPrint*, 2> Halves() const { return {m_pPrintDay.get(), m_pPrintWeek.get()}; }
};
