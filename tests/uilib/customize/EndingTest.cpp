// The window "Customize" that is closed in the middle of what the program itself has called.

#include "tests/uilib/customize/Sheet.h"
#include "tests/uilib/foundation/RemovingOwner.h"

namespace {

// A frame with a menu bar and one more child window. Its destructor does the checking: whenever
// the sheet was closed, customizing has to be over and the other window usable again.
struct Scene {
    Scene() {
        app.m_pMainWnd = &owner;
        owner.LoadFrame(IDR_MAIN, WS_OVERLAPPEDWINDOW);
        owner.EnableDocking(CBRS_ALIGN_ANY);
        menuBar.Create(&owner);
        menuBar.EnableDocking(CBRS_ALIGN_ANY);
        owner.DockControlBar(&menuBar, AFX_IDW_DOCKBAR_TOP);
        other.Create(u"", WS_CHILD | WS_VISIBLE, CRect(), &owner, 1);
        owner.ShowWindow(SW_SHOW);
        user::Pump();
    }
    ~Scene() {
        // Before the checks, for a sheet that is still open.
        Remove();
        EXPECT_FALSE(CZavuToolBar::bCustomizeMode);
        EXPECT_TRUE(other.IsWindowEnabled());
        app.m_pMainWnd = nullptr;
        owner.DestroyWindow();
        user::Pump();
    }
    void Open() {
        auto sheet = std::make_unique<CZavuToolbarCustomize>(&owner, TRUE);
        // Until Create has succeeded the pointer here owns the sheet; a sheet that fails is
        // deleted at the end of the method.
        if (sheet->Create()) {
            static_cast<void>(sheet.release());
        }
    }
    void Remove() {
        if (g_pActiveCustomizeSheet) {
            g_pActiveCustomizeSheet->DestroyWindow();
        }
    }

    // Declared first, so it exists before the windows and outlives them.
    SilentProgram app;
    Recording<CZavuFrameWnd> owner;
    CZavuMenuBar menuBar;
    CStatic other;  ///< disabled while the sheet is open
};

struct OpenScene : Scene {
    OpenScene() { Open(); }
};

TEST(CustomizeEndingTest, TheFrameMayCloseItWhateverTheProgramCalls) {
    RemoveAtEachMessage<Scene>({
        [](Scene& scene) { scene.Open(); },
    });
    RemoveAtEachMessage<OpenScene>({
        [](OpenScene&) { g_pActiveCustomizeSheet->EnableCustomizeMode(FALSE); },
        [](OpenScene&) { g_pActiveCustomizeSheet->DestroyWindow(); },
    });
}

TEST(CustomizeEndingTest, ItMayCloseItselfInAnswerToItsOwnMessages) {
    const int tried = StopAtEachMessage([](const auto& isTheOne) {
        Scene scene;
        auto sheet = std::make_unique<Listening<CZavuToolbarCustomize>>(&scene.owner, TRUE);
        // Refers to the sheet itself, not to the pointer, which is empty after release.
        sheet->onMessage = [&isTheOne, &own = *sheet](UINT, WPARAM) {
            if (isTheOne()) {
                own.DestroyWindow();
            }
        };
        if (sheet->Create()) {
            static_cast<void>(sheet.release());
        }
    });
    // Without this the test would also pass if the sheet had been closed at hardly any message.
    EXPECT_GT(tried, 1);
}

}  // namespace
