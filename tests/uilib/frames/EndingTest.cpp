// Frames that are closed in the middle of what the program itself has called.

#include "tests/uilib/foundation/RemovingOwner.h"
#include "tests/uilib/frames/Workspace.h"

namespace {

/// Hears of whatever a frame and its documents hear.
struct Hearer {
    std::function<void(UINT, WPARAM)> onMessage;
    CWnd* window = nullptr;  ///< which has heard last
};
Hearer* hearer = nullptr;

template <class Base>
class Heard : public Base {
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (hearer && hearer->onMessage) {
            hearer->window = this;
            hearer->onMessage(message, wParam);
        }
        return Base::WindowProc(message, wParam, lParam);
    }
};

class HeardView : public Heard<LetterView> {
    DECLARE_DYNCREATE(HeardView)
};
IMPLEMENT_DYNCREATE(HeardView, LetterView)

struct Scene {
    Scene() {
        controls::RegisterStandardControls();
        hearer = &owner;
        program.AddDocTemplate(letters);
        frame->Create(nullptr, u"Letters", WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN, CRect(20, 20, 720, 520));
        frame->EnableDocking(CBRS_ALIGN_ANY);
        program.m_pMainWnd = frame;
        bar.Create(frame);
        bar.EnableDocking(CBRS_ALIGN_ANY);
        frame->DockControlBar(&bar);
        frame->ShowWindow(SW_SHOW);
        for (const LPCTSTR name : {u"a", u"b"}) {
            program.OpenDocumentFile(name);
        }
        user::Pump();
    }
    ~Scene() {
        Remove();
        user::Pump();
        EXPECT_EQ(letters->GetFirstDocPosition(), nullptr) << "a document without a window can't be opened again";
        hearer = nullptr;
    }
    void Open(LPCTSTR name) {
        const CDocument* const document = program.OpenDocumentFile(name);
        EXPECT_TRUE(!document || !document->GetViews().empty()) << "it has been closed";
    }
    void Remove() {
        if (frame) {
            frame->DestroyWindow();
        }
    }

    Hearer owner;
    CWinApp program{u"Frames"};
    CMultiDocTemplate* letters =
        new CMultiDocTemplate(0, RUNTIME_CLASS(Letter), RUNTIME_CLASS(CZavuMDIChildWnd), RUNTIME_CLASS(HeardView));
    CZavuToolBar bar;
    CZavuWeakPtr<CZavuMDIFrameWnd> frame = new Heard<CZavuMDIFrameWnd>;
};

/// The frame stays, but the document that hears of it is closed, or the one in front.
struct DocumentScene : Scene {
    void Remove() {
        CFrameWnd* const own = owner.window == frame ? nullptr : owner.window->GetParentFrame();
        if (CFrameWnd* const closed = own ? own : frame->MDIGetActive()) {
            closed->DestroyWindow();
        }
    }
};

struct GroupsScene : Scene {
    GroupsScene() {
        client.SwitchMDITabGroups(TRUE, {});
        user::Pump();
    }
    CZavuMainClientAreaWnd& client = frame->GetClientArea();
};

TEST(FrameEndingTest, TheyMayBeClosedWhateverTheProgramCalls) {
    RemoveAtEachMessage<Scene>({
        [](Scene& scene) { scene.frame->MDINext(); },
        [](Scene& scene) { scene.Open(u"a"); },
        [](Scene& scene) { scene.Open(u"c"); },
        [](Scene& scene) { scene.frame->GetClientArea().SwitchMDITabs(TRUE, {}); },
        [](Scene& scene) { scene.frame->GetClientArea().SwitchMDITabGroups(TRUE, {}); },
        [](Scene& scene) { scene.frame->GetClientArea().CloseAllChildren(); },
    });
    RemoveAtEachMessage<DocumentScene>({
        [](DocumentScene& scene) { scene.Open(u"a"); },
        [](DocumentScene& scene) { scene.Open(u"c"); },
        [](DocumentScene& scene) { scene.frame->SendMessage(WM_COMMAND, ID_WINDOW_NEW); },
    });
    RemoveAtEachMessage<GroupsScene>({
        [](GroupsScene& scene) { scene.client.SplitGroup(scene.client.GetGroups()[0], TRUE); },
        [](GroupsScene& scene) { scene.client.CloseAllChildren(); },
        [](GroupsScene& scene) { scene.client.SwitchMDITabGroups(FALSE, {}); },
        [](GroupsScene& scene) { scene.frame->MDINext(); },
    });
}

}  // namespace
