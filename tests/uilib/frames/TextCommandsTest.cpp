/*
 * Checks which text the edit commands reach, and that unfinished text is kept, when the keyboard
 * is in a text control, in a box for editing in place, or has just gone to a toolbar. Commands go
 * to the frame as WM_COMMAND, and the receiver shows by its effect: a text gets shorter, or the
 * counter of a command handler rises. Boxes are put beside or inside the view of an active
 * document, because the place decides whether the document's handler comes before the text.
 * CuttingView counts for all its views together, whereas Editor stands for a frame without a
 * document that handles the command itself.
 */
#include "platform/app/controls/Edit.h"
#include "platform/app/controls/ListCtrl.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/frames/FinishTyping.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/windows/input/KeptFocus.h"
#include "tests/uilib/frames/Workspace.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/tabs/TabWnd.h"

namespace {

/// Cuts something out of its document.
class CuttingView : public LetterView {
    DECLARE_DYNCREATE(CuttingView)

public:
    // Static, because the template makes the view and the tests have no typed pointer to it. The
    // count is carried over from one test to the next.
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
    // Keeps the answer where the test can read it. Setting m_bEnableChanged tells DoUpdate that
    // the state is decided; without it a missing handler would decide.
    void Enable(BOOL on) override {
        isEnabled = on != 0;
        m_bEnableChanged = TRUE;
    }
    bool isEnabled = false;
};

// Beside the document, a cut empties the text. Inside the view, the view's own handler gets it, so
// the text keeps its 4 characters and the counter goes from 0 to 1.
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
    // The order counts: the text beside comes first, while no view has cut anything yet.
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
        // CuttingView has no handler for ID_EDIT_CLEAR, so here both texts lose their selection
        // themselves.
        text->SetSel(0, -1);
        frame->SendMessage(WM_COMMAND, ID_EDIT_CLEAR);
        EXPECT_EQ(text->GetWindowTextLength(), 0);
        // A menu that is opened now takes the keyboard, and still is about that text.
        bar.SetFocus();
        // Both texts are empty by now. The one beside has nothing to cut, while inside the view
        // the handler of the document's view keeps the command enabled.
        EXPECT_EQ(isCutEnabled(), text == &within);
    }
    // Who clicks in the document works on that again.
    beside.SetFocus();
    CView* const view = frame->MDIGetActive()->GetActiveView();
    // The point lies outside the box of 100 by 20, so the click meets the view itself.
    user::Click(*view, {150, 50});
    EXPECT_EQ(CWnd::GetFocus(), view);
    // The document refers to its template, which is a local here, so its window has to go before
    // the test returns.
    frame->MDIGetActive()->DestroyWindow();
}

TEST_F(Workspace, WhatIsTypedInPlaceOutlastsAMenuAndIsMeantByTheCommands) {
    CMultiDocTemplate lists(0, RUNTIME_CLASS(Letter), RUNTIME_CLASS(CZavuMDIChildWnd), RUNTIME_CLASS(CuttingView));
    lists.OpenDocumentFile(nullptr);
    CView* const view = frame->MDIGetActive()->GetActiveView();
    // All four controls share this place and cover one another. That works because editing starts
    // by calls and keys, not by clicks.
    const CRect place(0, 0, 300, 200);
    CZavuGridCtrl grid;
    grid.Create(WS_CHILD | WS_VISIBLE, place, view, 7);
    grid.InsertColumn(0, u"A", 100);
    CZavuGridRow* const row = grid.CreateRow(1);
    row->GetItem(0)->SetValue(_variant_t(u"text"));
    grid.AddRow(row);
    CZavuPlannerManagerCtrl planner;
    planner.Create(WS_CHILD | WS_VISIBLE, place, view, 8);
    const COleDateTime noon(2025, 3, 12, 12, 0, 0);
    planner.SetViewHours(12, 13);
    planner.SetDate(noon);
    // The span counts days, hours, minutes and seconds, so this lasts from 12:00 to 14:00.
    auto* const appointment = new CZavuAppointment(noon, noon + COleDateTimeSpan(0, 2, 0, 0), u"text");
    planner.AddAppointment(appointment);
    CZavuTabWnd tabs;
    tabs.Create(CZavuTabWnd::StyleFlat, place, view, 9);
    tabs.EnableInPlaceEdit(TRUE);
    CEdit page;
    page.Create(WS_CHILD, CRect(), &tabs, 1);
    tabs.AddTab(&page, u"text");
    CListCtrl list;
    list.Create(WS_CHILD | WS_VISIBLE | LVS_REPORT | LVS_EDITLABELS, place, view, 10);
    list.InsertColumn(0, u"A", LVCFMT_LEFT, 100);
    list.InsertItem(0, u"text");
    user::Pump();
    // Each opener must leave the keyboard in its new box, since the loop finds the box by the
    // focus alone.
    const std::pair<const char*, std::function<void()>> openers[] = {
        {"cell",
         [&] {
             grid.SetFocus();
             grid.SetCurSel(CZavuGridItemID(0, 0));
             user::Keys({VK_F2});
         }},
        {"appointment",
         [&] {
             planner.SelectAppointment(appointment);
             planner.GetCurrentView()->EditAppointment(appointment);
         }},
        {"tab", [&] { tabs.StartRenameTab(0); }},
        {"label", [&] { list.EditLabel(0); }}};
    CZavuToolBar bar;
    bar.Create(frame);
    for (const auto& [name, open] : openers) {
        SCOPED_TRACE(name);
        view->SetFocus();
        open();
        const HWND box = ::GetFocus();
        // A window is no child of itself, so this also fails if the focus has stayed on the view.
        ASSERT_TRUE(::IsChild(*view, box));
        ::SendMessage(box, EM_SETSEL, 0, 2);
        // "te" is selected by now: the cut leaves 2 of 4 characters, and undoing it brings back 4.
        bar.SetFocus();
        user::Pump();
        ASSERT_TRUE(::IsWindow(box));
        // Other tests may have raised the shared counter, so only the difference matters.
        const int cuts = CuttingView::cuts;
        frame->SendMessage(WM_COMMAND, ID_EDIT_CUT);
        EXPECT_EQ(CuttingView::cuts, cuts);
        EXPECT_EQ(::GetWindowTextLength(box), 2);
        windows::ReturnKeyboard();
        EXPECT_EQ(::GetFocus(), box);
        frame->SendMessage(WM_COMMAND, ID_EDIT_UNDO);
        EXPECT_EQ(::GetWindowTextLength(box), 4);
        // From the bar the keyboard may also go elsewhere.
        bar.SetFocus();
        // Going on to another window, instead of back to the box, is what ends the editing.
        view->SetFocus();
        user::Pump();
        EXPECT_FALSE(::IsWindow(box));
    }
    frame->MDIGetActive()->DestroyWindow();
}

TEST_F(Workspace, WhatIsTypedInPlaceIsStoredBeforeADocumentIsSavedFromAToolbar) {
    Open(u"a");
    CZavuGridCtrl grid;
    grid.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 300, 200), frame->MDIGetActive()->GetActiveView(), 7);
    grid.InsertColumn(0, u"A", 100);
    CZavuGridRow* const row = grid.CreateRow(1);
    row->GetItem(0)->SetValue(_variant_t(u"old"));
    grid.AddRow(row);
    user::Pump();
    grid.SetFocus();
    grid.SetCurSel(CZavuGridItemID(0, 0));
    user::Type(u"new");
    CZavuToolBar bar;
    bar.Create(frame);
    bar.SetFocus();
    user::Pump();
    // If the text were stored already, the check after FinishTyping would prove nothing.
    ASSERT_NE(grid.GetEditedRow(), nullptr);
    EXPECT_TRUE(FinishTyping());
    EXPECT_EQ(row->GetItem(0)->FormatItem(), u"new");
}

TEST(TextCommandsTest, AFrameMayHandleTheCommandsOfItsText) {
    const CWinApp program(u"Editor");
    controls::RegisterStandardControls();
    // The frame deletes itself once its window is destroyed, so the counter is read before that.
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
