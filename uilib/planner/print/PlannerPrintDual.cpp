#include "uilib/planner/print/PlannerPrintDual.h"

#include "platform/app/printing/PrintInfo.h"
#include "uilib/foundation/ScopedValue.h"

IMPLEMENT_DYNCREATE(CZavuPlannerPrintDual, CZavuPlannerPrint)

void CZavuPlannerPrintDual::SetDrawPageHeader(BOOL draw) {
    CZavuPlannerPrint::SetDrawPageHeader(draw);
    for (CZavuPlannerPrint* const half : Halves()) {
        half->SetDrawPageHeader(draw);
    }
}

void CZavuPlannerPrintDual::OnBeginPrinting(CDC* dc, CPrintInfo* info, CZavuPlannerManagerCtrl* planner) {
    CZavuPlannerPrint::OnBeginPrinting(dc, info, planner);
    for (CZavuPlannerPrint* const half : Halves()) {
        half->SetDrawPageFooter(FALSE);
        half->OnBeginPrinting(dc, info, planner);
    }
}

void CZavuPlannerPrintDual::OnPrint(CDC* dc, CPrintInfo* info) {
    CZavuPlannerPrint::OnPrint(dc, info);
    const int gap = 6 * m_szScale.cx;
    CRect rect = m_rectApps;
    rect.right = rect.left + (rect.Width() - gap) / 2;
    for (CZavuPlannerPrint* const half : Halves()) {
        const CZavuScopedValue page(info->m_rectDraw, rect);
        half->AdjustAppointments();  // the two share their appointments, which remember one layout
        half->OnPrint(dc, info);
        rect.SetRect(rect.right + gap, rect.top, m_rectApps.right, rect.bottom);
    }
}
