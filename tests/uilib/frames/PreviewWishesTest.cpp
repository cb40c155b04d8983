// Also in the preview of the library's frames, people see the pages and the spots on them that they want to see.

#include <cstdlib>

#include "platform/app/core/WinApp.h"
#include "platform/controls/StandardControls.h"
#include "tests/hands/PreviewHands.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/frames/preview/PrintPreviewView.h"

namespace {

class Atlas : public CView {
    DECLARE_DYNCREATE(Atlas)

public:
    static inline int pages = 1;

protected:
    void OnDraw(CDC*) override {}
    void OnBeginPrinting(CDC*, CPrintInfo* info) override { info->SetMaxPage(static_cast<UINT>(pages)); }
    void OnPrint(CDC* dc, CPrintInfo* info) override { user::PaintCells(dc, *info); }
};
IMPLEMENT_DYNCREATE(Atlas, CView)

class Frame : public CZavuFrameWnd {
public:
    explicit Frame(DWORD exStyle) {
        CCreateContext context;
        context.m_pNewViewClass = RUNTIME_CLASS(Atlas);
        Create(nullptr, u"Atlas", WS_OVERLAPPEDWINDOW, CRect(20, 20, 700, 500), nullptr, nullptr, exStyle, &context);
        status.Create(u"Static", u"", 0, CRect(), this, 1);
        InitialUpdateFrame(nullptr, TRUE);
        SetActiveWindow();
        user::Pump();
    }
    ~Frame() override { DestroyWindow(); }
    CWnd* GetMessageBar() override { return &status; }

    CWnd status;

private:
    void PostNcDestroy() override {}
};

TEST(LibraryPreviewWishes, ThePagesAndSpotsAreSeenThatWereWanted) {
    // No server answers there, whatever printers the machine has.
    ::setenv("CUPS_SERVER", "/nonexistent/socket", 1);
    controls::RegisterStandardControls();
    const CWinApp program(u"Previews");
    const auto fulfil = [](user::Wish& wish) {
        Atlas::pages = wish.Number(1, user::kMostPages);
        Frame frame(wish.ExStyle());
        CZavuPrintPreviewView::Show(frame.GetActiveView());
        auto& bar = dynamic_cast<CZavuToolBar&>(*frame.GetDlgItem(AFX_IDW_PREVIEW_BAR)->GetDlgItem(AFX_IDW_TOOLBAR));
        const auto buttonOf = [&bar](UINT command) { return bar.GetButton(bar.CommandToIndex(command)); };
        user::PreviewHands hands(
            wish,
            {.frame = frame,
             .preview = dynamic_cast<CPreviewView&>(*frame.GetActiveView()),
             .status = frame.status,
             .buttonOf = [&](UINT command) { return std::pair(bar.m_hWnd, buttonOf(command)->rect.CenterPoint()); },
             .isEnabled = [&](UINT command) { return !buttonOf(command)->IsDisabled(); },
             .hasLetters = false},
            Atlas::pages);
        hands.SeeWhatIsWished();
    };
    user::TryWishes(fulfil);
}

}  // namespace
