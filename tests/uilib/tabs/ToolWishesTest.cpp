// Of the tools in a toolbox the one is in use that its user has chosen, whatever page it lies on.

#include <memory>

#include "platform/app/core/Ids.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/tabs/PaneFrame.h"
#include "uilib/controls/buttons/Button.h"
#include "uilib/tabs/panes/outlook/OutlookWnd.h"
#include "uilib/tabs/panes/toolbox/ToolBox.h"
#include "uilib/tabs/panes/toolbox/ToolBoxEx.h"
#include "uilib/tabs/panes/toolbox/ToolBoxPage.h"

namespace {

// Chooses tools at random in a toolbox and checks that the frame hears of each choice once and
// that the right tool stays selected. Box hides the two kinds of toolbox: Stack shows one page at
// a time, Column has pages that open and close one below the other. Choosing acts as the user's
// hands and knows only Box, whose Scroll must return false at the end or the searching loops would
// not stop. The test counts the expected choices itself and compares after each turn.
constexpr UINT kPaneId = 500;

class Frame : public PaneFrame {
public:
    using PaneFrame::PaneFrame;
    void Dock(CZavuDockingControlBar& pane) {
        pane.CreatePane(u"Tools", this, CRect(0, 0, 200, 300), TRUE, kPaneId, WS_CHILD | WS_VISIBLE | CBRS_LEFT);
        pane.EnableDocking(CBRS_ALIGN_ANY);
        DockControlBar(&pane);
    }

    int choices = 0;  ///< how often the frame was told of one

private:
    BOOL OnCmdMsg(UINT id, int code, void*, AFX_CMDHANDLERINFO* info) override {
        // Adds 1 or 0. A call with info only looks for a handler and is not a choice.
        choices += id == kPaneId && code == CN_COMMAND && !info;
        return TRUE;
    }
};

/// What somebody sees of a toolbox of either kind.
class Box {
public:
    // The test owns the toolbox through a pointer to this class, so the destructor has to be
    // virtual.
    virtual ~Box() = default;
    virtual CZavuToolBoxPage* AddPage(LPCTSTR name) = 0;
    virtual CZavuToolBoxPage* GetPage(int page) const = 0;
    virtual void Open(user::Wish& wish, int page) = 0;
    /// By one row or notch. False: there is no way on.
    virtual bool Scroll(bool isDown) = 0;
    virtual void GoToPageByKeys(user::Wish& wish, int page) = 0;
};

class Stack : public Box {
public:
    explicit Stack(Frame& frame) { frame.Dock(box_); }
    CZavuToolBoxPage* AddPage(LPCTSTR name) override { return box_.AddPage(name); }
    CZavuToolBoxPage* GetPage(int page) const override { return box_.GetPage(page); }
    void Open(user::Wish& wish, int page) override {
        CRect button;
        Pages().GetTabRect(page, button);
        if (wish.Maybe(4)) {
            wish.Note("double-clicks on page " + std::to_string(page));
            user::DoubleClick(Pages(), button.CenterPoint());
        } else {
            wish.Press(Pages(), button.CenterPoint(), "page " + std::to_string(page));
        }
        // Holds for the double click as well: its second press must not lead away from the page.
        EXPECT_EQ(box_.GetActivePage(), page);
    }
    bool Scroll(bool isDown) override {
        const CWnd* wanted = nullptr;
        CRect place;
        for (CWnd* child = Pages().GetTopWindow(); child; child = child->GetNextWindow()) {
            CRect rect;
            child->GetWindowRect(&rect);
            // Of the visible buttons the lowest wins for down and the highest for up: with tops at
            // 40 and 280, down takes 280 and up takes 40.
            const bool isFurther = !wanted || (rect.top > place.top) == isDown;
            if (dynamic_cast<CZavuButton*>(child) && child->IsWindowVisible() && isFurther) {
                wanted = child;
                place = rect;
            }
        }
        // No button, or one that is disabled, means there is nothing further that way.
        if (!wanted || !wanted->IsWindowEnabled()) {
            return false;
        }
        user::Click(*wanted);
        return true;
    }
    void GoToPageByKeys(user::Wish& wish, int page) override {
        if (!::IsChild(box_, ::GetFocus())) {
            wish.Note("goes to the toolbox");
            box_.SetFocus();
        }
        for (int steps = 0; box_.GetActivePage() != page && steps < 9; ++steps) {
            wish.Keys({VK_CONTROL, box_.GetActivePage() < page ? VK_NEXT : VK_PRIOR});
        }
        EXPECT_EQ(box_.GetActivePage(), page);
    }

private:
    CZavuOutlookWnd& Pages() const { return *box_.GetOutlookWnd(); }

    CZavuToolBox box_;
};

class Column : public Box {
public:
    explicit Column(Frame& frame) {
        frame.Dock(box_);
        // The state and place of a group are read straight after a press, and nothing here waits
        // for a movement to end.
        box_.EnableAnimation(FALSE);
    }
    CZavuToolBoxPage* AddPage(LPCTSTR name) override { return box_.AddPage(name); }
    CZavuToolBoxPage* GetPage(int page) const override { return box_.GetPage(page); }
    void Open(user::Wish& wish, int page) override {
        // Now and then a caption is pressed first, perhaps that of the wanted page. The state is
        // looked at only afterwards, so the page ends up open either way.
        if (wish.Maybe(6)) {
            ClickCaption(wish, wish.Number(0, box_.GetPageCount() - 1));
        }
        if (box_.GetGroup(page)->m_bCollapsed) {
            ClickCaption(wish, page);
        }
    }
    bool Scroll(bool isDown) override {
        const int former = box_.GetScrollOffset();
        user::Wheel(box_, box_.GetTasksArea().CenterPoint(), isDown ? -1 : 1);
        // An offset that stays the same tells the caller that the end is reached.
        return box_.GetScrollOffset() != former;
    }
    void GoToPageByKeys(user::Wish& wish, int page) override {
        if (!::IsChild(box_, ::GetFocus())) {
            wish.Note("goes to the toolbox");
            box_.SetFocus();
        }
        for (int steps = 0; ::GetFocus() != GetPage(page)->m_hWnd && steps < 9; ++steps) {
            wish.Keys({VK_TAB});
        }
        EXPECT_EQ(::GetFocus(), GetPage(page)->m_hWnd);
    }

private:
    void ClickCaption(user::Wish& wish, int page) {
        const CZavuTasksPaneGroup& group = *box_.GetGroup(page);
        const bool wasClosed = group.m_bCollapsed;
        for (const bool isDown : {true, false}) {
            // The group is held by reference, so its caption is measured anew after each notch.
            // The loop stops when the caption is wholly in view or the column goes no further.
            while ((group.m_rectCaption & box_.GetTasksArea()) != group.m_rectCaption && Scroll(isDown)) {
            }
        }
        wish.Press(box_, group.m_rectCaption.CenterPoint(), "the caption of page " + std::to_string(page));
        EXPECT_NE(group.m_bCollapsed, wasClosed);
    }

    CZavuToolBoxEx box_;
};

class Choosing {
public:
    Choosing(user::Wish& wish, Frame& frame, Box& box) : wish_(wish), frame_(frame), box_(box) {}

    void Click(int number, int tool) {
        box_.Open(wish_, number);
        CZavuToolBoxPage& page = *box_.GetPage(number);
        const auto seen = [&] {
            CRect client;
            page.GetClientRect(&client);
            return page.GetTool(tool)->m_rect & client;
        };
        // Six rows of pixels are enough for a press, which goes to the middle of the visible part.
        const auto isSeen = [&] { return page.IsWindowVisible() && seen().Height() >= 6; };
        for (const bool isDown : {true, false}) {
            while (!isSeen() && box_.Scroll(isDown)) {
            }
        }
        ASSERT_TRUE(isSeen());
        wish_.Press(page, seen().CenterPoint(), "the tool");
    }

    void Walk(int number, int tool) {
        box_.GoToPageByKeys(wish_, number);
        CZavuToolBoxPage& page = *box_.GetPage(number);
        const bool isThere = page.GetSelectedTool() == tool;
        // No page has more than 30 tools, so 60 steps suffice.
        for (int steps = 0; page.GetSelectedTool() != tool && steps < 60; ++steps) {
            // The direction is chosen anew at each step. With nothing selected the index is -1,
            // which is less than that of any tool, so the walk begins ahead.
            user::Keys({ArrowIn(page, page.GetSelectedTool() < tool)});
        }
        wish_.Note("walks to it");
        // A tool that was selected beforehand may have been scrolled away, so its place is tested
        // only after a walk.
        EXPECT_TRUE(isThere || !page.GetTool(tool)->m_rect.IsRectEmpty()) << "it can be seen";
        wish_.Keys({wish_.Pick({VK_RETURN, VK_SPACE})});
    }

    /// The one behind the tool that was just chosen.
    void GoOn(int number, int tool) {
        const CZavuToolBoxPage& page = *box_.GetPage(number);
        if (wish_.Maybe()) {
            wish_.Note("scrolls about");
            const bool isDown = wish_.Maybe();
            for (int rows = wish_.Number(1, 30); rows > 0 && box_.Scroll(isDown); --rows) {
            }
        }
        // Needs a tool behind the present one, which the test makes sure of. Scrolling must have
        // left both selection and keyboard alone, or the arrow would start from elsewhere.
        wish_.Keys({ArrowIn(page, true)});
        EXPECT_FALSE(page.GetTool(tool + 1)->m_rect.IsRectEmpty()) << "it can be seen";
        wish_.Keys({VK_RETURN});
    }

    void Resize() {
        const CSize size(wish_.Number(300, 700), wish_.Number(300, 600));
        wish_.Note("makes the window " + std::to_string(size.cx) + " by " + std::to_string(size.cy));
        frame_.SetWindowPos(nullptr, 0, 0, size.cx, size.cy, SWP_NOMOVE | SWP_NOZORDER);
        user::Pump();
    }

private:
    int ArrowIn(const CZavuToolBoxPage& page, bool isAhead) const {
        // Lists go up and down, grids sideways. Ahead is Right where one reads from the left;
        // where one reads from the right, true != true makes it Left.
        return !page.IsGrid()                          ? (isAhead ? VK_DOWN : VK_UP)
               : isAhead != wish_.Who().readsFromRight ? VK_RIGHT
                                                       : VK_LEFT;
    }

    user::Wish& wish_;
    Frame& frame_;
    Box& box_;
};

TEST(ToolWishes, TheToolIsInUseThatWasChosen) {
    user::TryWishes([](user::Wish& wish) {
        // Declared before the toolbox and so destroyed after it, since the toolbox is a child of
        // this window.
        Frame frame(wish.ExStyle());
        const bool isStack = wish.Maybe();
        const std::unique_ptr<Box> box =
            isStack ? std::unique_ptr<Box>(std::make_unique<Stack>(frame)) : std::make_unique<Column>(frame);
        const int pages = wish.Number(1, 4);
        for (int page = 0; page < pages; ++page) {
            CZavuToolBoxPage& added = *box->AddPage(u"Page " + CString(std::to_string(page).c_str()));
            added.SetMode(wish.Number(CZavuToolBoxPage::ModeList, CZavuToolBoxPage::ModeGrid));
            for (int tools = wish.Number(1, 30); tools > 0; --tools) {
                added.AddTool(u"Tool", -1);
            }
        }
        wish.Note(isStack ? "has a stack of pages" : "has a column of pages");
        Choosing hands(wish, frame, *box);
        hands.Resize();
        int choices = 0;
        for (int times = wish.Number(1, 5); times > 0; --times) {
            const int page = wish.Number(0, pages - 1);
            int tool = wish.Number(0, box->GetPage(page)->GetToolCount() - 1);
            wish.Note("wants tool " + std::to_string(tool) + " of page " + std::to_string(page));
            wish.Maybe() ? hands.Click(page, tool) : hands.Walk(page, tool);
            if (tool + 1 < box->GetPage(page)->GetToolCount() && wish.Maybe(3)) {
                // GoOn gets the old index, and tool then names the next one, which the checks
                // below expect. This is a second choice in the same turn, hence the extra count.
                hands.GoOn(page, tool++);
                ++choices;
            }
            if (wish.Maybe(4)) {
                hands.Resize();
            }
            if (wish.Maybe(4)) {
                wish.LookElsewhere();
            }
            // Choosing the tool that is already in use counts too, so the number rises in each
            // turn.
            EXPECT_EQ(frame.choices, ++choices);
            EXPECT_EQ(box->GetPage(page)->GetSelectedTool(), tool);
            // In a column one selection holds for the whole toolbox, so the other pages must show
            // none. Stacks are left out of this.
            for (int other = 0; other < pages && !isStack; ++other) {
                EXPECT_TRUE(other == page || box->GetPage(other)->GetSelectedTool() == -1) << other;
            }
        }
    });
}

}  // namespace
