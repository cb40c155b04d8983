// What it costs to paint a window full of controls again: every page of the gallery, with all that is on it. The
// yardstick is a page without controls. Times are processor time.

#include <cstdio>
#include <vector>

#include "bench/ProcessorTime.h"
#include "platform/app/core/WinApp.h"
#include "platform/base/text/HostText.h"
#include "platform/controls/StandardControls.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"

namespace {

CWinApp program(u"Repaint benchmark");

/// The median of many times, in milliseconds.
double Repaint(CWnd& frame, gallery::ShownPage::Fill fill) {
    constexpr int kRuns = 101;
    gallery::Page page;
    page.Create(&frame, CRect(CPoint(0, 0), gallery::Page::kSize), 1);
    fill(page);
    std::vector<double> times;
    for (int run = 0; run < kRuns; ++run) {
        Measure(times, [&page] {
            page.RedrawWindow(nullptr, nullptr,
                              RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN | RDW_UPDATENOW);
        });
    }
    return Median(times);
}

}  // namespace

int main() {
    controls::RegisterStandardControls();
    CWnd frame;
    frame.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE | WS_CLIPCHILDREN,
                   CRect(CPoint(0, 0), gallery::Page::kSize), nullptr, 0);
    std::printf("%-24s %6.2f ms\n", "nothing", Repaint(frame, [](gallery::Page&) {}));
    for (const gallery::ShownPage& page : gallery::Pages()) {
        std::printf("%-24s %6.2f ms\n", ToUtf8(std::u16string_view(page.name)).c_str(), Repaint(frame, page.fill));
    }
}
