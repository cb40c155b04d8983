// A frame with a ribbon of 6 tabs with 60 buttons each: processor time of a resize step, until all is painted. The
// yardstick is Qt's main window with its panes; the goal is half of that.

#include <cstdio>

#include "bench/docking/PeerPanes.h"
#include "platform/app/core/WinApp.h"
#include "platform/controls/StandardControls.h"
#include "uilib/foundation/images/Pixels.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/elements/RibbonButton.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"

namespace {

constexpr int kTabs = 6;
constexpr int kPanelsOnTab = 10;
constexpr int kButtonsInPanel = 6;

class Frame : public CZavuFrameWnd {
public:
    void PostNcDestroy() override {}
};

void Paint() {
    for (MSG message; ::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE);) {
        ::DispatchMessage(&message);
    }
}

void Fill(CZavuRibbonBar& ribbon) {
    UINT id = 1000;
    for (int tab = 0; tab < kTabs; ++tab) {
        CZavuRibbonCategory& category = *ribbon.AddCategory(u"A category");
        for (const auto& [images, size] :
             {std::pair(&category.imagesSmall, 16), std::pair(&category.imagesLarge, 32)}) {
            CZavuPixels picture({size, size});
            picture.ChangePixels([](DWORD) { return CZavuPixels::kOpaque | 0x3060C0; });
            images->AddPicture(std::move(picture));
        }
        for (int index = 0; index < kPanelsOnTab; ++index) {
            CZavuRibbonPanel& panel = *category.AddPanel(u"A panel");
            for (int button = 0; button < kButtonsInPanel; ++button) {
                CString text;
                text.Format(u"Command %u", ++id);
                panel.AddNew<CZavuRibbonButton>(id, text, 0, 0);
            }
        }
    }
}

/// Steps of 10 pixels down from 1,600, so that panels get smaller all the way.
double MeasureOurs() {
    CWinApp program(u"Ribbon benchmark");
    controls::RegisterStandardControls();
    Frame frame;
    frame.Create(nullptr, u"", WS_POPUP | WS_CLIPCHILDREN, CRect(0, 0, 1600, 900));
    CZavuRibbonBar ribbon(FALSE);
    ribbon.Create(&frame);
    frame.AddControlBar(&ribbon);
    Fill(ribbon);
    frame.RecalcLayout();
    frame.ShowWindow(SW_SHOW);
    Paint();
    const double resize = MeanOf([&](int round) {
        frame.MoveWindow(0, 0, 1590 - 10 * round, 900);
        Paint();
    });
    frame.DestroyWindow();
    return resize;
}

}  // namespace

int main(int argumentCount, char** arguments) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const double peer = MeasurePeer(argumentCount, arguments).resize;
    const double ours = MeasureOurs();
    std::printf("resize step      peer %6.2f ms  ours %6.2f ms\n", peer, ours);
}
