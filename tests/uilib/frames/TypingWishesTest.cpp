// Whatever somebody has done with documents, what they type goes into the one that they see in front.

#include <map>

#include "platform/app/controls/Edit.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/core/Ids.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/frames/Workspace.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/frames/preview/PrintPreviewView.h"

using namespace docking;

namespace {

/// Takes what is typed into its document.
class PageView : public LetterView {
    DECLARE_DYNCREATE(PageView)

public:
    // Keyed by title, so that a comparison shows what has arrived and also where. Static, because
    // the template creates the views.
    inline static std::map<CString, CString> typed;  ///< by the documents' titles

protected:
    // A title that isn't in the map yet starts with an empty text, to which the character is
    // added.
    void OnChar(UINT character, UINT, UINT) { typed[GetDocument()->GetTitle()] += static_cast<WCHAR>(character); }
    DECLARE_MESSAGE_MAP()
};
IMPLEMENT_DYNCREATE(PageView, LetterView)
BEGIN_MESSAGE_MAP(PageView, LetterView)
ON_WM_CHAR()
END_MESSAGE_MAP()

class TypingWishes : public Workspace {
protected:
    // Workspace has already made and shown the frame when this runs. The pane with its text field
    // is docked beside the documents, as a place that can take the keyboard away from them.
    TypingWishes() {
        program.AddDocTemplate(pages);
        notes.CreatePane(u"Notes", frame, CRect(0, 0, 150, 150), TRUE, 77, WS_CHILD | CBRS_LEFT);
        notes.EnableDocking(CBRS_ALIGN_ANY);
        frame->DockControlBar(&notes);
        field.Create(WS_CHILD | WS_VISIBLE | ES_MULTILINE, CRect(5, 40, 100, 100), &notes, 1);
    }

    /// Notes something down beside the documents, and closes the pane.
    void WriteNote(user::Wish& wish) {
        // The note before has closed the pane, so it is shown again first.
        notes.ShowControlBar(TRUE, FALSE, wish.Maybe());
        user::Pump();
        // Emptied, so that a leftover "n" can't stand for the one that is typed now.
        field.SetWindowText(u"");
        wish.Click(field, CPoint(5, 5), "the notes");
        wish.Type(u"n");
        EXPECT_EQ(TextOf(&field), u"n");
        if (wish.Maybe()) {
            // The button's place counts from the corner of the pane's window, so adding that
            // corner gives a place on the screen.
            const CPoint button = notes.FindButtonByHitCode(CZavuDockingControlBar::kHitClose)->GetRect().CenterPoint();
            wish.Click(nullptr, ScreenRectOf(&notes).TopLeft() + button, "their close button");
        } else {
            wish.Note("closes them by a command");
            notes.ShowControlBar(FALSE);
        }
        user::Pump();
        EXPECT_FALSE(notes.IsWindowVisible());
    }
    /// Into a group of its own at an edge, or to a place among the tabs of any group.
    void DragTab(user::Wish& wish, CZavuMDIChildWnd& child) {
        // Without groups, the one row of tabs stands in as the only group.
        const std::vector<CZavuTabWnd*> groups =
            client.HasTabGroups() ? client.GetGroups() : std::vector{&client.GetMDITabs()};
        const auto holder =
            std::ranges::find_if(groups, [&](const CZavuTabWnd* tabs) { return tabs->GetTabFromHwnd(child) >= 0; });
        // Nothing can be dragged if no group has a tab for this window, or if its tabs are hidden.
        if (holder == groups.end() || !(*holder)->IsWindowVisible()) {
            return;
        }
        const auto middleOfTab = [](const CZavuTabWnd& tabs, int tab) {
            CRect place;
            tabs.GetTabRect(tab, place);
            return ToScreen(&tabs, place).CenterPoint();
        };
        // This may also be the group that the tab is already in.
        const CZavuTabWnd& target = *wish.Pick(groups);
        const CRect all = ScreenRectOf(&target);
        // Either the middle of one of the target's tabs, or a point 10 pixels inside its right or
        // bottom edge. For a target from (100, 100) to (500, 400) these edge points are (490, 250)
        // and (300, 390).
        const CPoint end = wish.Maybe() ? middleOfTab(target, wish.Number(0, target.GetTabCount() - 1))
                                        : wish.Pick({CPoint(all.right - 10, all.CenterPoint().y),
                                                     CPoint(all.CenterPoint().x, all.bottom - 10)});
        wish.Note("drags to " + std::to_string(end.x) + ", " + std::to_string(end.y) + " the tab of", TextOf(&child));
        user::Press(nullptr, middleOfTab(**holder, (*holder)->GetTabFromHwnd(child)));
        // The mouse moves twice, first to one pixel beside the end and then to the end itself, so
        // a movement has arrived there before the button is released.
        user::Mouse(nullptr, end + CSize(1, 0));
        user::Mouse(nullptr, end);
        user::Release(nullptr, end);
    }
    /// A preview takes nothing.
    void TryTyping(user::Wish& wish) {
        const CMDIChildWnd* const child = frame->MDIGetActive();
        // While a preview is shown, the active view is of another class, so the cast gives null
        // and nothing is typed.
        if (!child || !dynamic_cast<PageView*>(child->GetActiveView())) {
            return;
        }
        const CString title = TextOf(child);
        const CPoint middle = ScreenRectOf(child).CenterPoint();
        // The typing goes to the focus, but the user goes by sight, so the window in front must
        // also be the one seen in its middle.
        EXPECT_TRUE(child->IsChild(CWnd::WindowFromPoint(middle))) << "another one covers it";
        // From here the map holds just this one character. If "b" is in front, {b: "7"} is
        // expected; a character that went to "a" as well, or instead, makes the maps differ.
        PageView::typed.clear();
        wish.Type(u"7");
        EXPECT_EQ(PageView::typed, (std::map<CString, CString>{{title, u"7"}})) << ToUtf8(title);
    }

    // The field lies in the pane and is declared after it, so it is destroyed first. Both go
    // before Workspace destroys the frame.
    CZavuDockingControlBar notes;
    CEdit field;

    // The constructor hands it to the program, which keeps it, so it isn't deleted here.
    CMultiDocTemplate* const pages =
        new CMultiDocTemplate(0, RUNTIME_CLASS(Letter), RUNTIME_CLASS(CZavuMDIChildWnd), RUNTIME_CLASS(PageView));
};

TEST_F(TypingWishes, WhatIsTypedGoesIntoTheDocumentInFront) {
    // The frame and the pane outlast a round, so a round forgets what was typed before and closes
    // its documents at the end.
    user::TryWishes([this](user::Wish& wish) {
        PageView::typed.clear();
        const int mode = wish.Number(0, 2);
        // 0 stands for groups of tabs, 1 for a single row of tabs, and 2 for windows without tabs.
        mode == 0 ? client.SwitchMDITabGroups(TRUE, options) : client.SwitchMDITabs(mode == 1, options);
        int opened = 0;
        const auto open = [&] {
            // The counter doesn't go back when a document closes, so no title comes twice in a
            // round. With at most 4 documents at first and one more in each of 9 steps, the names
            // run from "a" to "m" at most.
            const CString name(static_cast<WCHAR>(u'a' + opened++));
            wish.Note("opens", name);
            CDocument* const document = pages->OpenDocumentFile(nullptr);
            document->SetTitle(name);
            user::Pump();
        };
        for (int count = wish.Number(2, 4); count > 0; --count) {
            open();
        }
        for (int step = wish.Number(1, 9); step > 0; --step) {
            // Read anew in each step, because the step before may have opened, closed or moved
            // windows.
            const CZavuWindowList<CZavuMDIChildWnd> children = client.GetChildren();
            std::vector<CZavuMDIChildWnd*> all;
            for (CZavuMDIChildWnd* const child : children) {
                all.push_back(child);
            }
            // The code below relies on an active window, so a step that finds none only opens a
            // document.
            if (all.empty()) {
                open();
                continue;
            }
            CZavuMDIChildWnd& child = *wish.Pick(all);
            CZavuMDIChildWnd& front = *static_cast<CZavuMDIChildWnd*>(frame->MDIGetActive());
            CView* const view = front.GetActiveView();
            // Previews and dragging have two numbers each and so come up more often; 13 opens
            // another document.
            switch (wish.Number(1, 13)) {
                case 1:
                    wish.Note("chooses from the list of windows", TextOf(&child));
                    child.MDIActivate();
                    break;
                case 2: {
                    const CPoint middle = ScreenRectOf(&child).CenterPoint();
                    // Another window may cover this one, and then a click there would mean the
                    // other.
                    if (child.IsChild(CWnd::WindowFromPoint(middle))) {
                        wish.Click(nullptr, middle, ToUtf8(TextOf(&child)));
                    }
                    break;
                }
                case 3:
                    wish.Note("goes to the next one");
                    frame->MDINext();
                    break;
                case 4:
                case 5:
                    // If the preview is already shown, the view in front isn't a PageView and the
                    // step does nothing.
                    if (auto* const printed = dynamic_cast<PageView*>(view)) {
                        wish.Note("looks at the preview of", TextOf(&front));
                        CZavuPrintPreviewView::Show(printed);
                    }
                    break;
                case 6:
                    wish.Note("ends the preview, if there is one");
                    front.ClosePrintPreview();
                    break;
                case 7:
                    wish.Note("closes", TextOf(&child));
                    // The letters are never marked as modified here, so SaveModified lets them
                    // close.
                    child.SendMessage(WM_CLOSE);
                    break;
                case 8:
                    wish.Note("has another window for a moment");
                    frame->ShowWindow(SW_MINIMIZE);
                    frame->ShowWindow(SW_RESTORE);
                    break;
                case 9:
                    wish.Keys({VK_CONTROL, VK_TAB});
                    break;
                case 10:
                    WriteNote(wish);
                    break;
                case 11:
                case 12:
                    DragTab(wish, child);
                    break;
                default:
                    open();
            }
            user::Pump();
            // Checked only now and then, so that the effects of several steps can also add up
            // before the next typing.
            if (wish.Maybe()) {
                TryTyping(wish);
            }
        }
        auto* const child = static_cast<CZavuMDIChildWnd*>(frame->MDIGetActive());
        if (child) {
            // With the preview gone, the page is the active view again, and the last check can't
            // be skipped because of it.
            child->ClosePrintPreview();
            user::Pump();
            TryTyping(wish);
        }
        client.CloseAllChildren();
        user::Pump();
    });
}

}  // namespace
