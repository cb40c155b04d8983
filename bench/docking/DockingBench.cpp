// A frame with 20 panes and 6 toolbars, against Qt's main window: processor time of a resize step and of a restored
// layout, until all is painted. Panes and toolbars are empty on both sides.

#include <array>
#include <cstdio>

#include "bench/docking/PeerPanes.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/base/files/MemoryFile.h"
#include "platform/base/objects/Archive.h"
#include "platform/controls/StandardControls.h"
#include "uilib/docking/DockSite.h"
#include "uilib/docking/bars/BaseToolBar.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/panes/DockingControlBar.h"

namespace {

// Hands every request for a layout to the manager, in place of the layout that CFrameWnd would do.
class Frame : public CFrameWnd, public CZavuDockSite {
public:
    CZavuDockManager* GetDockManager() override { return &manager; }
    void AdjustDockingLayout(HDWP batch = nullptr) override { manager.AdjustDockingLayout(batch); }
    void RecalcLayout(BOOL) override { AdjustDockingLayout(); }
    // CFrameWnd deletes itself here, which must not happen to a frame that lives on the stack.
    void PostNcDestroy() override {}
    CZavuDockManager manager;
};

class ToolBar : public CZavuBaseToolBar {
public:
    // Gives the size passed to Create whatever is asked, so bars without buttons still take up
    // room.
    CSize CalcFixedLayout(BOOL, BOOL) override { return {150, 26}; }
};

// Takes messages until none is left. WM_PAINT comes as long as a window has an invalid part, so
// everything has been painted on return.
void Paint() {
    for (MSG message; ::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE);) {
        ::DispatchMessage(&message);
    }
}

Times MeasureOurs() {
    constexpr DWORD kStyle = WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS;
    CWinApp program(u"Docking benchmark");
    controls::RegisterStandardControls();
    Frame frame;
    frame.manager.Create(&frame);
    frame.Create(nullptr, u"", WS_POPUP | WS_VISIBLE | WS_CLIPCHILDREN, CRect(0, 0, 1400, 900));
    frame.manager.EnableDocking();
    std::array<ToolBar, kToolBars> toolBars;
    for (UINT id = 200; ToolBar & bar : toolBars) {
        bar.Create(nullptr, kStyle | CBRS_TOP, CRect(0, 0, 150, 26), &frame, id++, kBarFloat | kBarDockable);
        bar.EnableDocking(CBRS_ALIGN_ANY);
        // For the first bar the neighbour is the bar itself. Whenever the call gives false, the
        // bar is docked without a neighbour.
        if (!frame.manager.DockControlBarLeftOf(&bar, &toolBars[0])) {
            frame.manager.DockControlBar(&bar);
        }
    }
    std::array<CZavuDockingControlBar, kPanes> panes;
    for (UINT index = 0; index < kPanes; ++index) {
        // The flags for left, top, right and bottom are consecutive bits, so the panes go round
        // the four sides: pane 6 has a shift of 2 and goes to the right.
        const DWORD side = CBRS_ALIGN_LEFT << index % 4;
        panes[index].CreateWithSize(u"Pane", &frame, CSize(160, 120), TRUE, 100 + index, kStyle | side);
        if (index < 4) {
            panes[index].DockToFrameWindow(side);
        } else {
            // Picks a pane of the same side that is docked already: 4 to 11 go beside 0 to 3, and
            // 12 to 19 beside 4 to 7. For pane 14 that is 2 + 10 / 8 * 4 = 6.
            panes[index].DockNextToBar(&panes[index % 4 + (index - 4) / 8 * 4],
                                       index % 2 ? CBRS_ALIGN_RIGHT : CBRS_ALIGN_BOTTOM);
        }
    }
    // The first painting must be over before the clock starts.
    Paint();
    CMemFile state;
    {
        // Its destructor at the end of the block writes out what is still buffered, before the
        // state is read back.
        CArchive archive(&state, CArchive::store);
        frame.manager.Serialize(archive);
    }
    // Values in braces are evaluated from left to right, so all resizing is done before the first
    // restoring.
    const Times times{MeanOf([&](int round) {
                          // Each round differs from the size before it, beginning with the 1400 by
                          // 900 of Create, so there is something to lay out every time; the last
                          // is 1500 by 1000.
                          frame.MoveWindow(0, 0, 1402 + 2 * round, 902 + 2 * round);
                          Paint();
                      }),
                      MeanOf([&](int) {
                          state.SeekToBegin();
                          CArchive archive(&state, CArchive::load);
                          frame.manager.Serialize(archive);
                          frame.manager.SetDockState();
                          // Only marks the whole frame as invalid; the drawing itself happens in
                          // Paint.
                          frame.RedrawWindow(nullptr, nullptr,
                                             RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN);
                          Paint();
                      })};
    frame.DestroyWindow();
    return times;
}

}  // namespace

int main(int argumentCount, char** arguments) {
    // Has to come before MeasurePeer, since QApplication chooses its platform when it is made.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const Times peer = MeasurePeer(argumentCount, arguments);
    const Times ours = MeasureOurs();
    std::printf("resize step      peer %6.2f ms  ours %6.2f ms\n", peer.resize, ours.resize);
    std::printf("restored layout  peer %6.2f ms  ours %6.2f ms\n", peer.restore, ours.restore);
}
