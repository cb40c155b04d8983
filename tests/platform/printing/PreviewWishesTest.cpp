// Before they print, people see the pages and the spots on them that they want to see.

#include <cstdlib>

#include "platform/app/core/Handlers.h"
#include "tests/hands/PreviewHands.h"
#include "tests/platform/app/TestProgram.h"

namespace {

class Atlas : public CView {
    DECLARE_DYNCREATE(Atlas)

public:
    static inline int pages = 1;

protected:
    void OnDraw(CDC*) override {}
    void OnBeginPrinting(CDC*, CPrintInfo* info) override { info->SetMaxPage(static_cast<UINT>(pages)); }
    void OnPrint(CDC* dc, CPrintInfo* info) override { user::PaintCells(dc, *info); }
    DECLARE_MESSAGE_MAP()
};
IMPLEMENT_DYNCREATE(Atlas, CView)
BEGIN_MESSAGE_MAP(Atlas, CView)
ON_COMMAND(ID_FILE_PRINT_PREVIEW, OnFilePrintPreview)
END_MESSAGE_MAP()

class Frame : public CFrameWnd {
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

TEST(PreviewWishes, ThePagesAndSpotsAreSeenThatWereWanted) {
    // No server answers there, whatever printers the machine has.
    ::setenv("CUPS_SERVER", "/nonexistent/socket", 1);
    TestProgram program;
    const auto fulfil = [](user::Wish& wish) {
        Atlas::pages = wish.Number(1, user::kMostPages);
        Frame frame(wish.ExStyle());
        frame.SendMessage(WM_COMMAND, ID_FILE_PRINT_PREVIEW);
        const auto buttonOf = [&frame](UINT command) {
            const HWND button = *frame.GetDescendantWindow(static_cast<int>(command));
            return std::pair(button, user::MiddleOf(button));
        };
        user::PreviewHands hands(
            wish,
            {.frame = frame,
             .preview = dynamic_cast<CPreviewView&>(*frame.GetActiveView()),
             .status = frame.status,
             .buttonOf = buttonOf,
             .isEnabled = [&](UINT command) { return ::IsWindowEnabled(buttonOf(command).first) != 0; },
             .hasLetters = true},
            Atlas::pages);
        hands.SeeWhatIsWished();
    };
    user::TryWishes(fulfil);
}

}  // namespace
