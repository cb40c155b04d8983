#include "platform/app/controls/Edit.h"
#include "platform/app/core/Handlers.h"
#include "tests/uilib/frames/Workspace.h"
#include "uilib/frames/FrameWnd.h"

namespace {

/// Cuts something out of its document.
class CuttingView : public LetterView {
    DECLARE_DYNCREATE(CuttingView)

public:
    static inline int cuts = 0;

protected:
    void OnCut() { ++cuts; }
    DECLARE_MESSAGE_MAP()
};

IMPLEMENT_DYNCREATE(CuttingView, LetterView)

BEGIN_MESSAGE_MAP(CuttingView, LetterView)
ON_COMMAND(ID_EDIT_CUT, OnCut)
END_MESSAGE_MAP()

/// Has a text of its own, and no document.
class Editor : public CZavuFrameWnd {
public:
    int cuts = 0;

protected:
    void OnCut() { ++cuts; }
    DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(Editor, CZavuFrameWnd)
ON_COMMAND(ID_EDIT_CUT, OnCut)
END_MESSAGE_MAP()

struct MenuItem : CCmdUI {
    void Enable(BOOL on) override {
        isEnabled = on != 0;
        m_bEnableChanged = TRUE;
    }
    bool isEnabled = false;
};

TEST_F(Workspace, ACommandForTheClipboardMeansTheTextThatTheUserWorksOn) {
    CMultiDocTemplate lists(0, RUNTIME_CLASS(Letter), RUNTIME_CLASS(CZavuMDIChildWnd), RUNTIME_CLASS(CuttingView));
    lists.OpenDocumentFile(nullptr);
    CEdit beside;
    CEdit within;
    beside.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 100, 20), frame, 7);
    within.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 100, 20), frame->MDIGetActive()->GetActiveView(), 7);
    CZavuToolBar bar;
    bar.Create(frame);
    const auto isCutEnabled = [this] {
        MenuItem item;
        item.m_nID = ID_EDIT_CUT;
        item.DoUpdate(frame, TRUE);
        return item.isEnabled;
    };
    for (CEdit* const text : {&beside, &within}) {
        text->SetWindowText(u"text");
        text->SetFocus();
        text->SetSel(0, -1);
        EXPECT_TRUE(isCutEnabled());
        frame->SendMessage(WM_COMMAND, ID_EDIT_CUT);
        EXPECT_EQ(text->GetWindowTextLength(), text == &beside ? 0 : 4);
        EXPECT_EQ(CuttingView::cuts, text == &beside ? 0 : 1);
        // The document doesn't know this one, wherever the text is.
        text->SetWindowText(u"text");
        text->SetSel(0, -1);
        frame->SendMessage(WM_COMMAND, ID_EDIT_CLEAR);
        EXPECT_EQ(text->GetWindowTextLength(), 0);
        // A menu that is opened now takes the keyboard, and still is about that text.
        bar.SetFocus();
        EXPECT_EQ(isCutEnabled(), text == &within);
    }
    // Who clicks in the document works on that again.
    beside.SetFocus();
    CView* const view = frame->MDIGetActive()->GetActiveView();
    user::Click(*view, {150, 50});
    EXPECT_EQ(CWnd::GetFocus(), view);
    frame->MDIGetActive()->DestroyWindow();
}

TEST(TextCommandsTest, AFrameMayHandleTheCommandsOfItsText) {
    const CWinApp program(u"Editor");
    controls::RegisterStandardControls();
    auto* const frame = new Editor;
    frame->Create(nullptr, u"Editor", WS_OVERLAPPEDWINDOW | WS_VISIBLE, CRect(20, 20, 620, 420));
    CEdit text;
    text.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 100, 20), frame, 7);
    text.SetFocus();
    frame->SendMessage(WM_COMMAND, ID_EDIT_CUT);
    EXPECT_EQ(frame->cuts, 1);
    frame->DestroyWindow();
}

}  // namespace
