// Also in the preview of the library's frames, people see the pages and the spots on them that they want to see.

#include <cstdlib>

#include "platform/app/core/WinApp.h"
#include "platform/controls/StandardControls.h"
#include "tests/hands/PreviewHands.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/frames/preview/PrintPreviewView.h"

namespace {

TEST(LibraryPreviewWishes, ThePagesAndSpotsAreSeenThatWereWanted) {
    // No server answers there, whatever printers the machine has.
    ::setenv("CUPS_SERVER", "/nonexistent/socket", 1);
    controls::RegisterStandardControls();
    const CWinApp program(u"Previews");
    const auto fulfil = [](user::Wish& wish) {
        const int pages = wish.Number(1, user::kMostPages);
        user::AtlasFrame<CZavuFrameWnd> frame(pages, wish.ExStyle());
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
            pages);
        hands.SeeWhatIsWished();
    };
    user::TryWishes(fulfil);
}

}  // namespace
