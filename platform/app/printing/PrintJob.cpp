/*
 * Leads a view through one job. `Begin` prepares the job and gets the printer's context,
 * `PreparePage` and `DrawPage` then take turns for each page, and `End` closes what was begun. The
 * view's own code runs in between and may change `info` and `dc`, or even end the view.
 */
#include "platform/app/printing/PrintJob.h"

#include "platform/app/dialogs/MessageBox.h"
#include "platform/app/frames/FinishTyping.h"

bool PrintJob::Begin() {
    CPrintDialog& dialog = *info.m_pPD;
    // The paper would lack what is still being typed.
    if (!FinishTyping(FALSE, {window_}) || !HasView() || !view_.OnPreparePrinting(&info) || !HasView()) {
        ::DeleteDC(dialog.GetPrinterDC());
        return false;
    }
    // A context that the dialog already holds is used first; otherwise one is made now.
    if (!dc.Attach(dialog.GetPrinterDC() ? dialog.GetPrinterDC() : dialog.CreatePrinterDC())) {
        AfxMessageBox(::GetLastPrintError(), MB_OK | MB_ICONEXCLAMATION);
        return false;
    }
    dc.m_bPrinting = TRUE;
    MeasurePage();
    hasBegun_ = true;
    view_.OnBeginPrinting(&dc, &info);
    return true;
}

void PrintJob::MeasurePage() {
    info.m_rectDraw.SetRect(0, 0, dc.GetDeviceCaps(HORZRES), dc.GetDeviceCaps(VERTRES));
    dc.DPtoLP(&info.m_rectDraw);
}

bool PrintJob::PreparePage(UINT page) {
    if (!HasView() || !info.HasPage(page)) {
        return false;
    }
    info.m_nCurPage = page;
    info.m_bContinuePrinting = TRUE;
    view_.OnPrepareDC(&dc, &info);
    return info.m_bContinuePrinting;
}

void PrintJob::DrawPage() {
    // `OnPrepareDC` may have changed the mapping since `Begin`, so the logical rectangle is worked
    // out anew.
    MeasurePage();
    view_.OnPrint(&dc, &info);
    // A clip region left by the view would cut off the next page.
    dc.SelectClipRgn(nullptr);
}

void PrintJob::End() {
    // The exchange lets the destructor call this again without a second `OnEndPrinting`.
    if (std::exchange(hasBegun_, false) && HasView()) {
        view_.OnEndPrinting(&dc, &info);
    }
}
