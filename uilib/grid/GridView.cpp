#include "uilib/grid/GridView.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/printing/PrintInfo.h"
#include "uilib/grid/GridCtrl.h"

IMPLEMENT_DYNCREATE(CZavuGridView, CView)

BEGIN_MESSAGE_MAP(CZavuGridView, CView)
ON_WM_CREATE()
ON_WM_SIZE()
ON_WM_SETFOCUS()
ON_WM_DESTROY()
END_MESSAGE_MAP()

CZavuGridView::CZavuGridView() = default;

CZavuGridView::~CZavuGridView() = default;

CZavuGridCtrl* CZavuGridView::CreateGrid() {
    return new CZavuGridCtrl;
}

int CZavuGridView::OnCreate(LPCREATESTRUCT create) {
    constexpr UINT kGridId = 1;
    if (CView::OnCreate(create) == -1) {
        return -1;
    }
    m_pGrid.reset(CreateGrid());
    return m_pGrid && m_pGrid->Create(WS_CHILD | WS_VISIBLE, CRect(), this, kGridId) ? 0 : -1;
}

void CZavuGridView::OnSize(UINT kind, int width, int height) {
    CView::OnSize(kind, width, height);
    if (m_pGrid && m_pGrid->m_hWnd) {
        m_pGrid->SetWindowPos(nullptr, 0, 0, width, height, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    }
}

void CZavuGridView::OnSetFocus(CWnd* former) {
    CView::OnSetFocus(former);
    if (m_pGrid) {
        m_pGrid->SetFocus();
    }
}

void CZavuGridView::OnDestroy() {
    if (const auto grid = std::move(m_pGrid)) {
        grid->DestroyWindow();
    }
    CView::OnDestroy();
}

// ---- printing ----

void CZavuGridView::PrepareGrid(CPrintInfo* job) {
    // Groups that are still to be made count as rows.
    if (m_pGrid->IsRebuildPending()) {
        m_pGrid->AdjustLayout();
    }
    m_pGrid->OnPreparePrinting(job, 0, std::max(m_pGrid->CountShownRows() - 1, 0));
}

void CZavuGridView::OnPrepareDC(CDC* dc, CPrintInfo* job) {
    CView::OnPrepareDC(dc, job);
    if (job && m_pGrid && m_pGrid->IsPrinting()) {
        // Also where the number of pages happens to be the one that stands for an unknown number.
        job->m_bContinuePrinting = job->m_nCurPage <= job->GetMaxPage();
    }
}

BOOL CZavuGridView::OnPreparePrinting(CPrintInfo* job) {
    if (m_pGrid) {
        PrepareGrid(job);
    }
    return DoPreparePrinting(job);
}

void CZavuGridView::OnBeginPrinting(CDC* dc, CPrintInfo* job) {
    if (!m_pGrid) {
        return;
    }
    PrepareGrid(job);
    m_pGrid->SetPrinterDC(dc);
    m_pGrid->OnBeginPrinting(dc, job);
    job->m_rectDraw.SetRect(0, 0, dc->GetDeviceCaps(HORZRES), dc->GetDeviceCaps(VERTRES));
    job->m_rectDraw.DeflateRect(m_pGrid->GetPrintMargins(dc));
    job->SetMaxPage(static_cast<UINT>(m_pGrid->CalcPrintPages(dc, job)));
}

void CZavuGridView::OnPrint(CDC* dc, CPrintInfo* job) {
    if (m_pGrid && m_pGrid->IsPrinting()) {
        job->m_rectDraw.DeflateRect(m_pGrid->GetPrintMargins(dc));
        m_pGrid->OnPrint(dc, job);
    }
}

void CZavuGridView::OnEndPrinting(CDC* dc, CPrintInfo* job) {
    if (m_pGrid) {
        m_pGrid->OnEndPrinting(dc, job);
        m_pGrid->SetPrinterDC(nullptr);
        m_pGrid->AdjustLayout();
    }
}
