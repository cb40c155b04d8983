// In a tasks pane the task runs that its user means, groups are open or closed as they are wanted, and a page is in
// front until its user goes on to another.

#include <algorithm>
#include <array>
#include <deque>

#include "platform/app/controls/Button.h"
#include "platform/app/controls/Edit.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/core/Ids.h"
#include "platform/controls/StandardControls.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/frames/ProgramRun.h"
#include "tests/uilib/tabs/PaneFrame.h"
#include "uilib/tabs/panes/tasks/TaskPaneMiniFrameWnd.h"
#include "uilib/tabs/panes/tasks/TasksPane.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

// Plays a user who has chance wishes for a real tasks pane, and keeps a small model of what that
// user should find. The constructor of Pane draws lots for pages, groups and entries and notes
// them in the model. Wish then picks one aim, reaches it by mouse, keys, toolbar or menu, and
// changes the model to match. Check compares pane and model, so the input of a wish must have been
// handled before it is called. The second test starts a program several times for one user and
// looks for the page that was left in front.
constexpr UINT kPaneId = 500;
constexpr UINT kFirstCommand = 1000;

class Frame : public PaneFrame {
public:
    using PaneFrame::PaneFrame;

    // Kept in the order of arrival, as Check compares whole lists: a task that runs twice shows as
    // well as one that does not run.
    std::vector<UINT> commands;

private:
    // TRUE for whatever comes, so no message goes on to another handler. With info set the caller
    // only asks who would handle the command, so just a call without it counts as a run.
    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override {
        if (code == CN_UPDATE_COMMAND_UI) {
            static_cast<CCmdUI*>(extra)->Enable();
        } else if (code == CN_COMMAND && !info && id >= kFirstCommand) {
            commands.push_back(id);
        }
        return TRUE;
    }
};

class WatchedPane : public CZavuTasksPane {
public:
    int movements = 0;  ///< groups that have opened or closed before the user's eyes

private:
    // Toggle waits for this count to rise before it goes on.
    void OnAnimationFinished(CZavuTasksPaneGroup*) override { ++movements; }
};

/// What somebody has made of a group.
struct Group {
    int index = 0;  ///< among those of the pane
    int page = 0;
    // SetOpen passes over a group without a caption, so such a group stays open as it began.
    bool hasCaption = true;
    bool isOpen = true;
    std::vector<int> tasks;  ///< those with a command, by their indexes
    CEdit* field = nullptr;
    CString text;
    CButton* box = nullptr;
    bool isTicked = false;
};

class Pane {
public:
    // Members are set up in the order of their declaration, so the lot for isAnimated_ is drawn
    // before frame_ asks for its style. Moving a member changes the order of the draws.
    explicit Pane(user::Wish& wish) : wish_(wish), frame_(wish.ExStyle()) {
        pane_.CreatePane(u"Pane", &frame_, CRect(0, 0, 200, 300), TRUE, kPaneId,
                         WS_CHILD | WS_VISIBLE | wish.Pick({CBRS_LEFT, CBRS_RIGHT}));
        pane_.EnableDocking(CBRS_ALIGN_ANY);
        frame_.DockControlBar(&pane_);
        pane_.EnableAnimation(isAnimated_);
        pane_.EnableScrollButtons(wish.Maybe());
        pane_.EnableNavigationToolbar(wish.Maybe(4));
        pane_.EnableWrapTasks(wish.Maybe(4));
        // The pane brings one page of its own, so there are one to four, and page_ and trail_ can
        // begin at 0.
        for (int pages = wish.Number(0, 3); pages > 0; --pages) {
            pane_.AddPage(u"Page " + CString(std::to_string(pages).c_str()));
        }
        for (int page = 0; page < pane_.GetPageCount(); ++page) {
            // At least one group on each page, so that Any has something to choose from.
            for (int groups = wish.Number(1, 4); groups > 0; --groups) {
                AddGroup(page);
            }
        }
        PlacePane();
        Resize();
    }

    void Wish() {
        // The numbers 6 to 8 all lead to Run. If the chosen group lacks what is wanted, such as a
        // field, the wish ends without a step and Check must find things as they were.
        switch (wish_.Number(1, 8)) {
            case 1:
                return Resize();
            case 2:
                return wish_.LookElsewhere();
            case 3:
                return SetOpen(Any());
            case 4:
                return Write(Any());
            case 5:
                return Tick(Any());
            default:
                return Run(Any());
        }
    }

    void Check() {
        EXPECT_EQ(frame_.commands, wanted_);
        for (const Group& group : groups_) {
            const bool isShown = group.page == page_ && group.isOpen;
            // Groups on pages behind the front one are compared too, so a change to the wrong
            // group is noticed wherever it lies.
            EXPECT_EQ(!pane_.GetGroup(group.index)->m_bCollapsed, group.isOpen) << "group " << group.index;
            if (group.field) {
                CString text;
                group.field->GetWindowText(text);
                EXPECT_EQ(ToUtf8(text), ToUtf8(group.text)) << "group " << group.index;
                // This goes one way only: a field must be hidden if its group is closed or its
                // page is behind, but an open group does not oblige it to be visible.
                EXPECT_TRUE(isShown || !group.field->IsWindowVisible()) << "group " << group.index;
            }
            if (group.box) {
                EXPECT_EQ(group.box->GetCheck() != 0, group.isTicked) << "group " << group.index;
            }
        }
    }

private:
    void PlacePane() {
        switch (wish_.Number(1, 6)) {
            case 1:
                wish_.Note("has a floating pane");
                pane_.FloatControlBar(CRect(200, 100, 450, 400));
                break;
            case 2:
                wish_.Note("has the pane in a tab");
                neighbour_.CreatePane(u"Neighbour", &frame_, CRect(0, 0, 200, 300), TRUE, kPaneId + 1,
                                      WS_CHILD | WS_VISIBLE | CBRS_LEFT);
                neighbour_.EnableDocking(CBRS_ALIGN_ANY);
                frame_.DockControlBar(&neighbour_);
                pane_.DockToPane(&neighbour_, kDockByCommand);
                break;
            default:
                break;
        }
        user::Pump();
    }
    void AddGroup(int page) {
        Group& group = groups_.emplace_back();
        group.page = page;
        group.hasCaption = !wish_.Maybe(6);
        const CString name = u"Group " + CString(std::to_string(groups_.size()).c_str());
        group.index = pane_.AddGroup(page, group.hasCaption ? name : CString(), wish_.Maybe(8), wish_.Maybe(8));
        for (int tasks = wish_.Number(0, 8); tasks > 0; --tasks) {
            // At most 8 entries are drawn for a group, so steps of 10 keep the ids apart: entry 3
            // of group 2 gets 1000 + 3 + 20 = 1023.
            const UINT command = kFirstCommand + static_cast<UINT>(tasks + 10 * group.index);
            switch (wish_.Number(1, 8)) {
                case 1:
                    pane_.AddLabel(group.index, u"A label");
                    break;
                case 2:
                    pane_.AddSeparator(group.index);
                    break;
                case 3:
                    // Group has room for one field, so a second draw of this case adds nothing.
                    if (!group.field) {
                        group.field = &fields_.emplace_back();
                        group.field->Create(WS_CHILD | WS_BORDER | ES_AUTOHSCROLL, CRect(), &pane_, NextId());
                        pane_.AddWindow(group.index, *group.field, 24);
                    }
                    break;
                case 4:
                    if (!group.box) {
                        group.box = &boxes_.emplace_back();
                        group.box->Create(u"On", WS_CHILD | BS_AUTOCHECKBOX, CRect(), &pane_, NextId());
                        pane_.AddWindow(group.index, *group.box, 20);
                    }
                    break;
                default:
                    group.tasks.push_back(
                        pane_.AddTask(group.index, u"A task with a longer name " + name, -1, command));
                    break;
            }
        }
    }
    // Callers put the new control into its deque before they ask, so the first id is 601 and the
    // next 602.
    UINT NextId() const { return 600 + static_cast<UINT>(fields_.size() + boxes_.size()); }
    Group& Any() { return groups_[static_cast<std::size_t>(wish_.Number(0, static_cast<int>(groups_.size()) - 1))]; }

    // ---- what is wanted ----

    void Run(Group& group) {
        if (group.tasks.empty()) {
            return;
        }
        const int task = wish_.Pick(group.tasks);
        // A reference and not a copy: opening a group or scrolling moves the rectangle, and the
        // steps below need it as it is by then.
        const CZavuTasksPaneTask& wanted = *pane_.GetTask(group.index, task);
        wish_.Note("wants task " + std::to_string(task) + " of group " + std::to_string(group.index) + " on page " +
                   std::to_string(group.page));
        Open(group);
        if (wish_.Maybe()) {
            Click(wanted.m_rect, "the task");
        } else {
            // If the task is selected already, WalkTo may take no step and nothing brings the task
            // into view. Its place is therefore tested only when the selection had to move.
            const bool isThere = pane_.GetSelectedTask() == &wanted;
            WalkTo([&] { return pane_.GetSelectedTask() == &wanted; });
            // The common part equals the rectangle only if the task lies wholly inside. With an
            // area from 0 to 300, a task from 290 to 310 leaves 290 to 300 and fails.
            EXPECT_TRUE(isThere || (wanted.m_rect & pane_.GetTasksArea()) == wanted.m_rect) << "it can be seen";
            wish_.Keys({VK_RETURN});
        }
        wanted_.push_back(wanted.m_nCommand);
    }

    void SetOpen(Group& group) {
        if (!group.hasCaption) {
            return;
        }
        wish_.Note((group.isOpen ? "wants closed group " : "wants open group ") + std::to_string(group.index) +
                   " on page " + std::to_string(group.page));
        // Toggle clicks and walks among what is shown, so the page has to be in front first.
        GoToPage(group.page);
        Toggle(group);
    }
    void Toggle(Group& group) {
        const CZavuTasksPaneGroup& wanted = *pane_.GetGroup(group.index);
        if (wish_.Maybe()) {
            // Read before the click, since the movement may be over by the time the wait begins.
            const int movements = pane_.movements;
            // For screen readers nothing moves.
            Click(wanted.m_rectCaption, "the caption", isAnimated_);
            EXPECT_TRUE(!isAnimated_ || user::WaitFor([&] { return pane_.movements > movements; }));
        } else {
            WalkTo([&] { return pane_.GetSelectedGroup() == &wanted; });
            // Left closes and Right opens where one reads from the left, and the other way round
            // where one reads from the right. An open group there gives true != true, hence Right.
            const int arrow = group.isOpen != wish_.Who().readsFromRight ? VK_LEFT : VK_RIGHT;
            wish_.Keys({wish_.Pick({VK_RETURN, arrow, group.isOpen ? VK_SUBTRACT : VK_ADD})});
        }
        group.isOpen = !group.isOpen;
    }
    void Open(Group& group) {
        GoToPage(group.page);
        // Only Toggle closes groups, and SetOpen keeps those without a caption away from it, so a
        // closed group has a caption to use.
        if (!group.isOpen) {
            Toggle(group);
        }
    }

    void Write(Group& group) {
        if (!group.field) {
            return;
        }
        const CString text = wish_.Pick({u"new", u"two words", u"Größe 12", u""});
        wish_.Note("wants in the field of group " + std::to_string(group.index), text);
        Open(group);
        GoToWindow(*group.field, "the field");
        wish_.Enter(*group.field, text);
        group.text = text;
        if (wish_.Maybe(3)) {
            wish_.Note("scrolls about");
            const bool isDown = wish_.Maybe();
            for (int rows = wish_.Number(1, 20); rows > 0; --rows) {
                Scroll(isDown);
            }
            // Typed without another click: the field must have kept the keyboard, and the caret
            // its place behind the text, while the pane was scrolled.
            wish_.Type(u"+");
            group.text += u"+";
            CRect field;
            group.field->GetClientRect(&field);
            EXPECT_GE(field.Height(), 8) << "what is typed can be seen";
        }
        if (wish_.Maybe()) {
            GoOn(group);
        }
    }
    /// From the field to what stands below it.
    void GoOn(const Group& group) {
        int index = -1;
        int task = -1;
        pane_.FindTaskByWindow(*group.field, index, task);
        const CZavuTasksPaneTask& field = *pane_.GetTask(index, task);
        wish_.Keys({VK_TAB});
        const CZavuTasksPaneTask* const next = pane_.GetSelectedTask();
        if (next == &field) {
            return;  // it is the last
        }
        // Without a selected task the selection is on a caption, and the top of that is compared
        // instead.
        EXPECT_GT((next ? next->m_rect : pane_.GetSelectedGroup()->m_rectCaption).top, field.m_rect.top);
        EXPECT_TRUE(next || pane_.GetSelectedGroup()->m_pPage == field.m_pGroup->m_pPage);
    }
    void Tick(Group& group) {
        if (!group.box) {
            return;
        }
        wish_.Note("wants the other state of the box of group " + std::to_string(group.index));
        Open(group);
        // A click changes the box by itself. Space follows only on the way by keyboard; after a
        // click it would undo the change.
        if (GoToWindow(*group.box, "the box")) {
            wish_.Keys({VK_SPACE});
        }
        group.isTicked = !group.isTicked;
    }

    void Resize() {
        const CSize size(wish_.Number(300, 700), wish_.Number(200, 600));
        wish_.Note("makes the window " + std::to_string(size.cx) + " by " + std::to_string(size.cy));
        // A floating pane sits in a mini frame, and a new size for the main frame would not be one
        // for the pane.
        CWnd* const floating = pane_.GetParentMiniFrame();
        (floating ? *floating : frame_).SetWindowPos(nullptr, 0, 0, size.cx, size.cy, SWP_NOMOVE | SWP_NOZORDER);
        user::Pump();
    }

    void GoToPage(int page) {
        if (page == page_) {
            return;
        }
        // Way 2 works only if the wanted page is next to the present one in the trail; otherwise
        // the menu is used.
        const int way = wish_.Number(1, 3);
        if (way == 1) {
            GiveKeyboard();
            for (int steps = 0; pane_.GetActivePage() != page && steps < 9; ++steps) {
                wish_.Keys({VK_CONTROL, page > pane_.GetActivePage() ? VK_NEXT : VK_PRIOR});
                // Pages passed on the way enter the trail as well: going from 0 to 2 adds 1 and
                // then 2.
                Visit(pane_.GetActivePage());
            }
        } else if (way == 2 && place_ > 0 && trail_[place_ - 1] == page) {
            PressButton(CZavuTasksPane::kHitBack);
            // Only the place moves. The trail keeps its pages, so that Forward can lead back to
            // them.
            --place_;
        } else if (way == 2 && place_ + 1 < trail_.size() && trail_[place_ + 1] == page) {
            PressButton(CZavuTasksPane::kHitForward);
            ++place_;
        } else {
            ChooseFromMenu(page);
            Visit(page);
        }
        EXPECT_EQ(pane_.GetActivePage(), page);
        page_ = page;
    }
    /// As in a browser.
    void Visit(int page) {
        // Cuts off what lay ahead before the new page is added. With the trail 0, 2, 1 and the
        // user on 2, place_ goes from 1 to 2, the trail shrinks to 0, 2, and page 3 makes it 0, 2,
        // 3.
        trail_.resize(++place_);
        trail_.push_back(page);
    }

    CZavuToolBar* ToolBar() {
        auto* const bar = dynamic_cast<CZavuToolBar*>(pane_.GetDlgItem(1));
        return bar && bar->IsWindowVisible() ? bar : nullptr;
    }
    /// In the caption, wherever that is. The press waits in the queue.
    void QueuePress(UINT hitCode) {
        auto* const floating = dynamic_cast<CZavuTaskPaneMiniFrameWnd*>(pane_.GetParentMiniFrame());
        // The caption of a floating pane belongs to its mini frame, so the button and the window
        // it is measured from must both be taken there.
        const CWnd& holder = floating ? static_cast<CWnd&>(*floating) : pane_;
        const CZavuCaptionButton* const button =
            floating ? floating->FindCaptionButton(hitCode) : pane_.FindButtonByHitCode(hitCode);
        ASSERT_TRUE(button && !button->m_bInvisible);
        CRect place;
        holder.GetWindowRect(&place);
        const CPoint middle = button->GetRect().CenterPoint();
        const bool isMirrored = (holder.GetExStyle() & WS_EX_LAYOUTRTL) != 0;
        // In a mirrored window x counts from the right edge, and right itself lies just outside.
        // For a window from 100 to 300 and a middle of 20 this gives 279, otherwise 120.
        CPoint screen(isMirrored ? place.right - 1 - middle.x : place.left + middle.x, place.top + middle.y);
        user::QueueClick(nullptr, screen);
    }
    void PressButton(UINT hitCode) {
        const bool isBack = hitCode == CZavuTasksPane::kHitBack;
        wish_.Note(isBack ? "presses Back" : "presses Forward");
        if (CZavuToolBar* const bar = ToolBar()) {
            user::Click(*bar, bar->GetButton(isBack ? 0 : 1)->rect.CenterPoint());
        } else {
            QueuePress(hitCode);
            user::Pump();
        }
    }
    void ChooseFromMenu(int page) {
        wish_.Note("chooses page " + std::to_string(page) + " from the menu");
        if (CZavuToolBar* const bar = ToolBar()) {
            constexpr int kPagesButton = 4;
            user::Click(*bar, bar->GetButton(kPagesButton)->rect.CenterPoint());
            CZavuPopupMenu* const popup = CZavuPopupMenu::GetActiveMenu();
            ASSERT_NE(popup, nullptr);
            user::Click(*popup->GetMenuBar(), popup->GetMenuItem(page)->rect.CenterPoint());
            return;
        }
        // The menu has a loop of its own.
        QueuePress(CZavuTasksPane::kHitOtherPages);
        // The first Down reaches the first item, so page 2 takes three of them. The keys must be
        // queued before Pump, which does not return while the menu waits for input.
        for (int steps = 0; steps <= page; ++steps) {
            user::QueueKeys({VK_DOWN});
        }
        user::QueueKeys({VK_RETURN});
        user::Pump();
    }

    // ---- the ways ----

    bool HasKeyboard() const { return ::GetFocus() == pane_.m_hWnd; }
    void GiveKeyboard() {
        // A focus in a field or box of the pane does not count as the pane's own, so it is taken
        // from there too.
        if (!HasKeyboard() && wish_.Maybe()) {
            wish_.Note("goes to the pane");
            pane_.SetFocus();
        } else if (!HasKeyboard()) {
            const CRect area = pane_.GetTasksArea();
            const int scrolled = pane_.GetScrollOffset();
            wish_.Click(pane_, {area.left + 2, area.CenterPoint().y}, "the pane, beside the tasks");
            EXPECT_EQ(pane_.GetScrollOffset(), scrolled) << "nothing has moved";
            EXPECT_TRUE(::IsWindowVisible(::GetFocus()));
        }
    }

    template <class Arrived>
    void WalkTo(Arrived arrived) {
        GiveKeyboard();
        // A page has at most 4 groups with a caption and 8 entries each, 36 stops, so 60 steps are
        // enough to cross it.
        constexpr int kFarthest = 60;
        const bool isForward = wish_.Maybe();
        // If the first direction ends without success, the walk turns round, so the start may lie
        // on either side of the goal.
        for (const bool forward : {isForward, !isForward}) {
            for (int steps = 0; !arrived() && steps < kFarthest; ++steps) {
                // Fields need the arrows for themselves.
                if (HasKeyboard() && !wish_.Maybe(4)) {
                    user::Keys({forward ? VK_DOWN : VK_UP});
                } else {
                    user::Keys(forward ? std::vector<int>{VK_TAB} : std::vector<int>{VK_SHIFT, VK_TAB});
                }
            }
        }
        wish_.Note(isForward ? "walks down to it" : "walks up to it");
        EXPECT_TRUE(arrived());
    }

    /// True: by the keyboard.
    bool GoToWindow(CWnd& window, std::string_view what) {
        if (wish_.Maybe()) {
            WalkTo([&] { return ::GetFocus() == window.m_hWnd; });
            return true;
        }
        int group = -1;
        int task = -1;
        pane_.FindTaskByWindow(window, group, task);
        Click(pane_.GetTask(group, task)->m_rect, what);
        return false;
    }

    void Scroll(bool isDown) {
        const CRect area = pane_.GetTasksArea();
        const CWnd& bar = *pane_.GetScrollBarCtrl(SB_VERT);
        // Without a visible bar the wheel is the only way; otherwise either may be used.
        if (!bar.IsWindowVisible() || wish_.Maybe()) {
            return user::Wheel(pane_, area.CenterPoint(), isDown ? -1 : 1);
        }
        CRect client;
        bar.GetClientRect(&client);
        user::Click(bar, {client.CenterPoint().x, isDown ? client.bottom - 5 : 5});
    }

    // The place is taken by reference, so seen measures the rectangle anew after each scroll. A
    // copy would keep the old position and the loops below would miss their goal.
    void Click(const CRect& place, std::string_view what, bool isByMouse = false) {
        const auto seen = [&] { return place & pane_.GetTasksArea(); };
        constexpr int kEnough = 8;
        const auto isSeen = [&] { return seen().Height() >= kEnough; };
        for (const bool isDown : {true, false}) {
            // An offset that no longer changes means the end is reached. Then the other direction
            // has its turn.
            for (int former = -1; !isSeen() && pane_.GetScrollOffset() != former;) {
                former = pane_.GetScrollOffset();
                Scroll(isDown);
            }
        }
        ASSERT_TRUE(isSeen()) << what;
        // Aims at the middle of the visible part: of a task from 290 to 320 in an area that ends
        // at 300, that is 295, while the task's own middle would lie outside.
        isByMouse ? wish_.Click(pane_, seen().CenterPoint(), what) : wish_.Press(pane_, seen().CenterPoint(), what);
    }

    user::Wish& wish_;
    const bool isAnimated_ = wish_.Maybe(40);
    Frame frame_;
    CZavuDockingControlBar neighbour_;
    WatchedPane pane_;
    // Deques, because groups hold pointers to these controls and adding at the end leaves the
    // others where they are. Declared after the pane, the controls are also destroyed before it.
    std::deque<CEdit> fields_;
    std::deque<CButton> boxes_;
    std::deque<Group> groups_;
    int page_ = 0;
    std::vector<int> trail_{0};  ///< the pages in the order of their visits
    std::size_t place_ = 0;      ///< where in the trail the user is
    std::vector<UINT> wanted_;
};

TEST(TaskWishes, TheTaskRunsAndTheGroupOpensThatIsMeant) {
    const auto fulfil = [](user::Wish& wish) {
        Pane pane(wish);
        for (int wishes = wish.Number(1, 6); wishes > 0; --wishes) {
            pane.Wish();
            pane.Check();
        }
    };
    user::TryWishes(fulfil, 150);
}

// ---- the next start ----

class SavedFrame : public CZavuFrameWnd {
public:
    CZavuTasksPane pane;

private:
    // A frame window normally deletes itself here, but this one is a member of ProgramRun and must
    // not.
    void PostNcDestroy() override {}
    int OnCreate(LPCREATESTRUCT create) {
        if (CZavuFrameWnd::OnCreate(create) == -1) {
            return -1;
        }
        EnableDocking(CBRS_ALIGN_ANY);
        pane.CreatePane(u"Tasks", this, CRect(0, 0, 200, 300), TRUE, kPaneId, WS_CHILD | WS_VISIBLE | CBRS_LEFT);
        pane.EnableDocking(CBRS_ALIGN_ANY);
        DockControlBar(&pane);
        // Together with the page the pane already has, these make the four that the test below
        // counts with.
        for (const LPCTSTR name : {u"Second", u"Third", u"Fourth"}) {
            pane.AddTask(pane.AddGroup(pane.AddPage(name), name), name, -1, kFirstCommand);
        }
        return 0;
    }
    DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(SavedFrame, CZavuFrameWnd)
ON_WM_CREATE()
END_MESSAGE_MAP()

TEST(TaskWishes, ThePageThatWasInFrontIsThereAtTheNextStart) {
    controls::RegisterStandardControls();
    int users = 0;
    const auto fulfil = [&](user::Wish& wish) {
        // A name of its own for each try, so that no try finds the page another has left.
        const CString user = u"Tasks " + CString(std::to_string(++users).c_str());
        int wanted = 0;
        for (int start = wish.Number(2, 4); start > 0; --start) {
            constexpr UINT kFrameResource = 101;
            // Ends with the body of the loop, so each turn is a full start and end of the program
            // under the same user name.
            ProgramRun<SavedFrame> run(user, kFrameResource);
            CZavuTasksPane& pane = run.frame.pane;
            EXPECT_EQ(pane.GetActivePage(), wanted);
            pane.SetFocus();
            for (int steps = wish.Number(0, 3); steps > 0; --steps) {
                const bool isForward = wish.Maybe();
                wish.Keys({VK_CONTROL, isForward ? VK_NEXT : VK_PRIOR});
                // The pages go round: back from 0 gives (0 + 3) % 4 = 3, and forward from 3 gives
                // 0.
                wanted = (wanted + (isForward ? 1 : 3)) % 4;
            }
            EXPECT_EQ(pane.GetActivePage(), wanted);
            wish.Note("leaves the program");
        }
    };
    user::TryWishes(fulfil, 20);
}

}  // namespace
