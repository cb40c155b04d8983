// How views and the program print.

#include <optional>

#include "platform/app/core/WinApp.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/app/frames/Document.h"
#include "platform/app/printing/PreviewView.h"
#include "platform/app/printing/PrintJob.h"
#include "platform/app/printing/PrintProgress.h"

namespace {

/// What the user chose last, for as long as the program runs.
std::optional<PrinterSettings>& ChosenSettings() {
    // Empty until the user first confirms a dialog; `AskForSettings` writes through the reference.
    static std::optional<PrinterSettings> settings;
    return settings;
}

PrinterSettings UsualSettings() {
    // A copy, so a job can set its own file name without changing what is remembered.
    return ChosenSettings() ? *ChosenSettings() : ::GetDefaultPrinterSettings();
}

bool AskForSettings(CPrintDialog& dialog) {
    // Cancelling leaves the former choice as it was.
    if (dialog.DoModal() != IDOK) {
        return false;
    }
    // Only the remembered settings go back to one copy; the dialog keeps the number that was asked
    // for in this job.
    ChosenSettings() = dialog.m_pd.settings;
    // The next job is another one.
    ChosenSettings()->copies = 1;
    return true;
}

// A view without a document, or with an untitled one, goes by the text of its owner window.
CString TitleOf(const CView& view) {
    CString title = view.GetDocument() ? view.GetDocument()->GetTitle() : CString();
    if (title.IsEmpty()) {
        view.GetParentOwner()->GetWindowText(title);
    }
    return title;
}

/// Answers what the user has to be told; nothing when all was printed.
CString PrintPages(PrintJob& job, CWnd* owner, const CString& title) {
    if (job.dc.StartDoc(title) <= 0) {
        return ::GetLastPrintError();
    }
    PrintProgress progress(owner, title);
    const CPrintDialog& chosen = *job.info.m_pPD;
    // Without a range only `HasPage` and `PreparePage` end the loop. `HasPage` is asked anew each
    // round, so a last page that the view sets on the way counts at once.
    const UINT last = chosen.PrintRange() ? chosen.m_pd.nToPage : UINT_MAX;
    // The view may learn only on the way how many pages there are.
    for (UINT page = job.info.GetFromPage(); page <= last && job.info.HasPage(page); ++page) {
        // `GoesOnWith` dispatches messages, so the view may be destroyed in there; that counts as
        // cancelling.
        if (!progress.GoesOnWith(page) || !job.HasView()) {
            job.dc.AbortDoc();
            return u"Printing was cancelled.";
        }
        // No such page is a normal end: the loop stops before `StartPage`, and `EndDoc` still
        // delivers the pages drawn so far.
        if (!job.PreparePage(page)) {
            break;
        }
        job.dc.StartPage();
        job.DrawPage();
        if (job.dc.EndPage() <= 0) {
            return ::GetLastPrintError();
        }
    }
    return job.dc.EndDoc() > 0 ? CString() : ::GetLastPrintError();
}

}  // namespace

// ---- the program ----

BOOL CWinApp::GetPrinterDeviceDefaults(PRINTDLG* dialog) {
    dialog->settings = UsualSettings();
    return TRUE;
}

BOOL CWinApp::CreatePrinterDC(CDC& dc) {
    dc.m_bPrinting = TRUE;
    return dc.Attach(::CreatePrinterDC(UsualSettings()));
}

void CWinApp::OnFilePrintSetup() {
    CPrintDialog dialog(TRUE);
    GetPrinterDeviceDefaults(&dialog.m_pd);
    // The answer doesn't matter here: OK has stored the choice, and Cancel has changed nothing.
    AskForSettings(dialog);
}

// ---- views ----

void CView::OnPrepareDC(CDC*, CPrintInfo* info) {
    if (info) {
        // With an unknown last page this prints page 1 and stops at page 2. A view that finds its
        // end on the way has to override this and set the flag itself.
        info->m_bContinuePrinting = info->GetMaxPage() != CPrintInfo::kUnknownPage || info->m_nCurPage == 1;
    }
}

BOOL CView::OnPreparePrinting(CPrintInfo* info) {
    return DoPreparePrinting(info);
}

BOOL CView::DoPreparePrinting(CPrintInfo* info) {
    CPrintDialog& dialog = *info->m_pPD;
    PRINTDLG& job = dialog.m_pd;
    dialog.OpenOver(GetTopLevelParent());
    // Keeps the range from running backwards: a view that sets 0 pages with a minimum of 1 gets a
    // maximum of 1.
    job.nMaxPage = std::max(job.nMaxPage, job.nMinPage);
    job.nFromPage = job.nMinPage;
    job.nToPage = job.nMaxPage;
    job.settings = UsualSettings();
    // A preview needs only the settings for its context, so nobody is asked.
    if (info->m_bPreview) {
        return TRUE;
    }
    // In the folder of the last file, under this document's name.
    const CString last = job.settings.file;
    CString name = TitleOf(*this);
    name.Replace(u'/', u'-');
    // A title "A/B" after a last file "/x/old.pdf" gives "/x/A-B.pdf". Without a slash in the last
    // file `ReverseFind` answers -1, `Left(0)` is empty, and the bare name remains.
    job.settings.file = last.Left(last.ReverseFind(u'/') + 1) + name + u".pdf";
    // Direct printing goes ahead when a printer is named; with an empty name a file has to be
    // chosen first. A file chosen that way is not remembered for later jobs.
    return info->m_bDirect ? !job.settings.printer.IsEmpty() || dialog.ChooseFile(GetTopLevelParent())
                           : AskForSettings(dialog);
}

void CView::OnFilePrint() {
    const MSG* const command = GetCurrentMessage();
    CString failure;
    {
        // The inner block ends the job, with `OnEndPrinting`, before a message box can appear.
        PrintJob job(*this);
        job.info.m_bDirect = command->message == WM_COMMAND && LOWORD(command->wParam) == ID_FILE_PRINT_DIRECT;
        if (job.Begin()) {
            failure = PrintPages(job, GetParentOwner(), TitleOf(*this));
        }
    }
    // Also empty when `Begin` has failed, as the user has been told by then.
    if (!failure.IsEmpty()) {
        AfxMessageBox(failure + u"\r\n\r\nNothing was printed.", MB_OK | MB_ICONEXCLAMATION | MB_UNASKED);
    }
}

void CView::OnFilePrintPreview() {
    // The state stays owned here until the preview has opened; after a failure it is freed on
    // return.
    auto state = std::make_unique<CPrintPreviewState>();
    if (DoPrintPreview(AFX_IDD_PREVIEW_TOOLBAR, this, RUNTIME_CLASS(CPreviewView), state.get())) {
        static_cast<void>(state.release());
    }
}

BOOL CView::DoPrintPreview(UINT barId, CView* printView, CRuntimeClass* previewClass, CPrintPreviewState* state) {
    CFrameWnd* const frame = GetParentFrame();
    // A frame that already has a close procedure is refused, before a preview view is created.
    if (!frame || frame->m_lpfnCloseProc) {
        return FALSE;
    }
    // Like any view, it deletes itself when its window can't be made.
    return static_cast<CPreviewView*>(previewClass->CreateObject())->Open(*frame, *this, *printView, barId, state);
}

void CView::OnEndPrintPreview(CDC*, CPrintInfo*, POINT, CPreviewView* preview) {
    preview->Close();
}
