// Before they print, people see the pages and the spots on them that they want to see.

#include <cstdlib>

#include "tests/hands/PreviewHands.h"
#include "tests/platform/app/TestProgram.h"

namespace {

TEST(PreviewWishes, ThePagesAndSpotsAreSeenThatWereWanted) {
    // No server answers there, whatever printers the machine has.
    ::setenv("CUPS_SERVER", "/nonexistent/socket", 1);
    TestProgram program;
    const auto fulfil = [](user::Wish& wish) {
        const int pages = wish.Number(1, user::kMostPages);
        user::AtlasFrame<CFrameWnd> frame(pages, wish.ExStyle());
        frame.GetActiveView()->OnFilePrintPreview();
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
            pages);
        hands.SeeWhatIsWished();
    };
    user::TryWishes(fulfil);
}

}  // namespace
