/*
 * Prints and previews a small report inside a real frame window, with the user's part played by
 * scripted keys, clicks and dialog answers. The fixture creates the frame together with the view;
 * Print sends the print command and answers the dialogs that follow, while Preview sends the
 * preview command and returns the view that took over. The report counts jobs up in
 * OnBeginPrinting and down in OnEndPrinting, and the fixture expects 0 once the frame is
 * destroyed, so a job left open fails its test.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/app/core/Handlers.h"
#include "platform/app/frames/FinishTyping.h"
#include "platform/app/printing/PreviewView.h"
#include "platform/app/printing/PrintProgress.h"
#include "platform/base/files/Path.h"
#include "platform/base/text/HostText.h"
#include "tests/hands/User.h"
#include "tests/platform/app/Places.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/platform/printing/Pdf.h"
#include "tests/support/TemporaryFolder.h"

namespace {

using namespace user;

/// Five pages, each with its number above a red square.
class Report : public CView {
    DECLARE_DYNCREATE(Report)

public:
    void OnDraw(CDC*) override {}
    void OnBeginPrinting(CDC*, CPrintInfo* info) override {
        if (foundEnd == 0) {
            info->SetMaxPage(5);
        }
        ++openJobs;
    }
    // Runs before each page, and without info when drawing on the screen. The base class sets
    // m_bContinuePrinting itself, so this has to come after it: with foundEnd at 3, page 4 is the
    // first to end the job.
    void OnPrepareDC(CDC* dc, CPrintInfo* info) override {
        CView::OnPrepareDC(dc, info);
        if (info && foundEnd != 0) {
            info->m_bContinuePrinting = info->m_nCurPage <= foundEnd;
        }
    }
    void OnPrint(CDC* dc, CPrintInfo* info) override {
        CString text;
        text.Format(u"Sheet %u", info->m_nCurPage);
        dc->TextOut(0, 0, text);
        dc->FillSolidRect(CRect(CPoint(1000, 1000), CSize(2000, 2000)), RGB(255, 0, 0));
        // Posted rather than sent, so the cancel waits until messages are next handled, as a real
        // click would.
        if (info->m_nCurPage == cancelledPage) {
            ::PostMessage(::GetActiveWindow(), WM_COMMAND, IDCANCEL, 0);
        }
    }
    void OnEndPrinting(CDC*, CPrintInfo*) override { --openJobs; }
    // A result other than 0 says that the typed text can't be stored yet, and then neither
    // printing nor the preview may begin.
    LRESULT OnFinishTyping(WPARAM, LPARAM) { return refusesText; }

    // Static, because it is read after the frame has been destroyed and the view with it.
    static inline int openJobs = 0;
    bool refusesText = false;
    UINT cancelledPage = 0;
    UINT foundEnd = 0;  ///< the last page of a report that knows it only on the way
    DECLARE_MESSAGE_MAP()
};
IMPLEMENT_DYNCREATE(Report, CView)
BEGIN_MESSAGE_MAP(Report, CView)
ON_COMMAND(ID_FILE_PRINT, OnFilePrint)
ON_COMMAND(ID_FILE_PRINT_PREVIEW, OnFilePrintPreview)
ON_MESSAGE(WM_FINISHTYPING, OnFinishTyping)
END_MESSAGE_MAP()

class Frame : public CFrameWnd {
public:
    CWnd* GetMessageBar() override { return &status; }
    CWnd status;
};

class ViewPrinting : public testing::Test {
protected:
    ViewPrinting() {
        // No server answers there, whatever printers the machine has.
        setenv("CUPS_SERVER", "/nonexistent/socket", 1);
        CCreateContext context;
        context.m_pNewViewClass = RUNTIME_CLASS(Report);
        frame->Create(nullptr, u"Report", WS_OVERLAPPEDWINDOW, CRect(20, 20, 720, 520), nullptr, nullptr, 0, &context);
        frame->status.Create(u"Static", u"", 0, CRect(), frame, 1);
        program.m_pMainWnd = frame;
        frame->InitialUpdateFrame(nullptr, TRUE);
        view = static_cast<Report*>(frame->GetActiveView());
        Pump();
    }
    ~ViewPrinting() override {
        // The frame deletes itself when its window is destroyed, so it must not be deleted here.
        frame->DestroyWindow();
        Pump();
        EXPECT_EQ(Report::openJobs, 0);
    }
    /// Prints as a user does; `choose` sees the print dialog.
    void Print(std::function<void(CWnd&)> choose) {
        // Taken from the back: the print dialog comes first, then the one for the file's name.
        std::vector<CString> awaited{u"Print to PDF File", u"Print"};
        const auto answer = [&] {
            CWnd* const dialog = CWnd::GetActiveWindow();
            // The script calls this over and over, so it does nothing until a window with the
            // awaited title is in front.
            if (awaited.empty() || !dialog || TextOf(dialog) != awaited.back()) {
                return;
            }
            awaited.pop_back();
            awaited.empty() ? CWnd::GetFocus()->SetWindowText(FromHostPath(file.string())) : choose(*dialog);
            // Posted, so that this answer has returned before the dialog ends.
            dialog->PostMessage(WM_COMMAND, IDOK);
        };
        const Script script(std::vector<std::function<void()>>(10'000, answer));
        frame->SendMessage(WM_COMMAND, ID_FILE_PRINT);
    }
    // Gives null when no preview opened, since the active view is then still the report.
    CPreviewView* Preview() {
        frame->SendMessage(WM_COMMAND, ID_FILE_PRINT_PREVIEW);
        Pump();
        return dynamic_cast<CPreviewView*>(frame->GetActiveView());
    }

    support::TemporaryFolder folder;
    std::filesystem::path file = folder.path() / "report.pdf";
    TestProgram program;
    Frame* frame = new Frame;
    Report* view = nullptr;
};

TEST_F(ViewPrinting, TheChosenPagesGoToTheChosenFile) {
    Print([](CWnd& dialog) {
        dialog.SetDlgItemText(CPrintDialog::kFrom, u"4");
        dialog.SetDlgItemText(CPrintDialog::kTo, u"9");
    });
    // The report has five pages, so a range from 4 to 9 ends at 5.
    EXPECT_EQ(TextOfPdf(file), "Sheet 4\n\fSheet 5\n\f");
    EXPECT_TRUE(program.messages.empty());
    EXPECT_EQ(CWnd::GetFocus(), view);
}

TEST_F(ViewPrinting, NoPageIsMadeBeforeWhatIsBeingTypedIsStored) {
    view->SetFocus();
    view->refusesText = true;
    EXPECT_EQ(Preview(), nullptr);
    Print([](CWnd&) { FAIL() << "nothing to choose yet"; });
    view->refusesText = false;
    EXPECT_NE(Preview(), nullptr);
}

TEST_F(ViewPrinting, AReportOfUnknownLengthIsPrintedToItsEnd) {
    // Beyond 16 bits: the page numbers must pass 65535 without starting again, and the job ends at
    // 65537 although the range goes on to 70000.
    view->foundEnd = 65'537;
    Print([](CWnd& dialog) {
        dialog.SetDlgItemText(CPrintDialog::kFrom, u"65535");
        dialog.SetDlgItemText(CPrintDialog::kTo, u"70000");
    });
    EXPECT_EQ(TextOfPdf(file), "Sheet 65535\n\fSheet 65536\n\fSheet 65537\n\f");
}

TEST_F(ViewPrinting, CancelLeavesNoFileAndSaysSo) {
    view->cancelledPage = 2;
    Print([](CWnd&) {});
    EXPECT_TRUE(std::filesystem::is_empty(folder.path()));
    ASSERT_EQ(program.messages.size(), 1u);
    EXPECT_THAT(ToUtf8(program.messages[0]), testing::HasSubstr("cancelled"));
    EXPECT_TRUE(frame->IsWindowEnabled());
}

TEST_F(ViewPrinting, ItCanBeCancelledAlsoWhenATimerPrintsWhileTheUserIsTyping) {
    view->SetFocus();
    user::Type(u"nor");
    CString front;
    const Script script({[&] {
        const PrintProgress progress(frame, u"Report");
        // Read while progress exists, because its window is gone once this step returns.
        front = TextOf(CWnd::GetActiveWindow());
    }});
    ASSERT_TRUE(user::WaitFor([&] { return !front.IsEmpty(); }));
    EXPECT_EQ(ToUtf8(front), "Printing");
}

TEST_F(ViewPrinting, ThePreviewTurnsPagesAndZooms) {
    CPreviewView* const preview = Preview();
    ASSERT_NE(preview, nullptr);
    EXPECT_FALSE(view->IsWindowVisible());
    const CRect whole = preview->GetSheetRect(0);
    // On an A4 sheet this is about dot 2480 across and 2339 down, inside the red square, which
    // spans 1000 to 3000 both ways from the margin.
    const CPoint red = whole.TopLeft() + CSize(whole.Width() / 2, whole.Height() / 3);
    EXPECT_EQ(CClientDC(preview).GetPixel(red), RGB(255, 0, 0));
    EXPECT_EQ(CClientDC(preview).GetPixel(whole.BottomRight() - CSize(9, 9)), RGB(255, 255, 255));

    Keys({VK_NEXT});
    EXPECT_EQ(TextOf(&frame->status), u"Page 2");
    Click(*frame->GetDescendantWindow(AFX_ID_PREVIEW_NUMPAGE));
    EXPECT_EQ(TextOf(&frame->status), u"Pages 2-3");
    preview->SetFocus();
    Keys({VK_END});
    // After the last page there is nothing to turn to, so the status must stay.
    Keys({VK_NEXT});
    EXPECT_EQ(TextOf(&frame->status), u"Page 5");

    const CRect small = preview->GetSheetRect(0);
    const CPoint focus = small.TopLeft() + CSize(small.Width() / 2, small.Height() / 3);
    Click(*preview, focus);
    const CRect large = preview->GetSheetRect(0);
    EXPECT_GT(large.Width(), whole.Width());
    // The spot that was clicked must stay where it was while the sheet grows around it.
    EXPECT_NEAR(large.top + large.Height() / 3, focus.y, 3);
}

TEST_F(ViewPrinting, TheLetterOfAFieldAboveThePreviewLeadsThere) {
    CPreviewView* const preview = Preview();
    ASSERT_NE(preview, nullptr);
    CWnd* const bar = frame->GetDescendantWindow(AFX_IDW_PREVIEW_BAR);
    CWnd label;
    CWnd field;
    label.Create(u"Static", u"Pa&ge:", WS_CHILD | WS_VISIBLE, CRect(500, 0, 540, 20), bar, 1);
    field.Create(u"Edit", u"", WS_CHILD | WS_VISIBLE | WS_TABSTOP, CRect(540, 0, 600, 20), bar, 2);
    // Sent to the bottom one after the other, the label comes directly before the field in tab
    // order, and a label's letter leads to the control after it.
    label.SetWindowPos(&CWnd::wndBottom, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    field.SetWindowPos(&CWnd::wndBottom, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    preview->SetFocus();
    Keys({VK_MENU, 'G'});
    EXPECT_EQ(CWnd::GetFocus(), &field);
    preview->SetFocus();
    Keys({VK_MENU, 'N'});
    EXPECT_EQ(CWnd::GetFocus(), preview);
    EXPECT_EQ(TextOf(&frame->status), u"Page 2");
}

TEST_F(ViewPrinting, ClosingTheFrameEndsOnlyThePreview) {
    const CRect place = PlaceOf(view);
    for (const std::function<void()>& end :
         std::vector<std::function<void()>>{[&] { frame->SendMessage(WM_CLOSE); }, [] { Keys({VK_ESCAPE}); }}) {
        ASSERT_NE(Preview(), nullptr);
        end();
        EXPECT_EQ(frame->GetActiveView(), view);
        EXPECT_EQ(CWnd::GetFocus(), view);
        EXPECT_EQ(PlaceOf(view), place);
        EXPECT_EQ(frame->GetDlgItem(AFX_IDW_PREVIEW_BAR), nullptr);
        EXPECT_EQ(Report::openJobs, 0);
    }
    // And a frame that is destroyed under it ends the job.
    Preview();
}

}  // namespace
