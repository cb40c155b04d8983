// Whoever arranges a program finds it so at its next start, in whichever of its windows that was done, and also when
// the screen is another one by then.

#include <algorithm>
#include <map>
#include <sstream>

#include "platform/app/controls/CheckListBox.h"
#include "platform/app/core/Handlers.h"
#include "platform/controls/StandardControls.h"
#include "platform/windows/display/Metrics.h"
#include "tests/uilib/customize/CustomizedFrame.h"
#include "tests/uilib/customize/Shortcuts.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/docking/markers/SmartDockingManager.h"
#include "uilib/docking/panes/TabbedControlBar.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/tabs/TabWnd.h"
#include "uilib/tabs/panes/outlook/OutlookBar.h"
#include "uilib/tabs/panes/outlook/OutlookBarPane.h"
#include "uilib/tabs/panes/outlook/OutlookWnd.h"

namespace {

using namespace docking;

/// It has something of each kind that a user arranges.
class Workshop : public CustomizedFrame {
public:
    // Static, so it can be set before a frame exists: UseProgram picks it anew at each start and
    // OnCreate gives it to the panes, in the second window as well.
    static inline CString title;  ///< of both panes, in the program's language
    CZavuDockingControlBar panes[2];
    CZavuOutlookBar navigation;
    CZavuOutlookBarPane page;
    CZavuGridCtrl grid;

protected:
    // The panes, the navigation bar and the grid must all exist when the frame has been created,
    // because Expect looks at them right after the start. A failure of the base class is passed on
    // before anything is built.
    int OnCreate(LPCREATESTRUCT create) {
        if (CustomizedFrame::OnCreate(create) == -1) {
            return -1;
        }
        for (CZavuDockingControlBar& pane : panes) {
            // The position in the array gives 500 and 501, so a pane has the same id in each
            // window and at each start.
            const auto id = static_cast<UINT>(500 + (&pane - panes));
            pane.CreateWithSize(title, this, CSize(120, 90), TRUE, id,
                                WS_CHILD | WS_VISIBLE | (&pane == panes ? CBRS_RIGHT : CBRS_BOTTOM));
            pane.EnableDocking(CBRS_ALIGN_ANY);
            GetDockManager()->DockControlBar(&pane);
        }
        navigation.SetNavigationPaneMode();
        navigation.Create(u"Navigation", this, CRect(0, 0, 110, 300), 510, WS_CHILD | WS_VISIBLE | CBRS_LEFT);
        // The page goes into the window that the bar has created inside itself, so the bar has to
        // be created first.
        page.Create(navigation.GetOutlookWnd(), CZavuOutlookBarPane::kPageStyle, 511);
        page.bLocked = FALSE;
        for (UINT command = 0; command < 4; ++command) {
            page.AddButton(nullptr, u"Shortcut", ID_NEW + command);
        }
        navigation.AddTab(&page, TRUE, TRUE, FALSE);
        // The frame's layout gives the window with this id the room that the bars leave over, so
        // the empty rectangle is enough here.
        grid.Create(WS_CHILD | WS_VISIBLE, CRect(), this, AFX_IDW_PANE_FIRST);
        for (const int column : {0, 1, 2}) {
            grid.InsertColumn(column, u"Column", 60);
        }
        // The columns have to be there before their saved state is loaded. The 60 pixels above are
        // what they have when nothing was saved.
        grid.LoadState(u"List");
        return 0;
    }
    void OnDestroy() {
        // It goes before the base class's part, while the grid's window still exists. The name
        // must be the one that OnCreate loads.
        grid.SaveState(u"List");
        CustomizedFrame::OnDestroy();
    }
    DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(Workshop, CustomizedFrame)
ON_WM_CREATE()
ON_WM_DESTROY()
END_MESSAGE_MAP()

struct Arrangement {
    // The text is "floats", "at the edge" or "docked" with the alignment's number, followed by "
    // hidden" for a pane that isn't visible.
    std::string rooms[2];  ///< of the panes: the side of the frame, or the screen
    // One line for each pane with left, top, width and height. The line is empty for a pane that
    // is hidden or at the edge, and the whole text is empty where the places can't be foretold.
    std::string places;    ///< where they are exactly
    std::string columns;
    Commands shortcuts;
};

// Passed expectations add no part to the result, so a grown number means that one has failed since
// the last count. It needs a running test.
int CountParts() {
    return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count();
}

// Lives through several starts of the same program and keeps in wanted what they should bring
// back. Toolbars, keys, pages and names are written down as they are changed, while panes, columns
// and shortcuts are read from the windows before they close. The next start compares both kinds
// with what it finds.
class User {
public:
    User(user::Wish& wish, const CString& name) : wish(wish), name(name) {}

    /// Also when an earlier wish hasn't come true.
    bool IsContent() const { return CountParts() == partsBefore; }

    // The order matters: what the last start left is checked in every window before anything is
    // changed, and the new arrangement is read before the first window closes.
    void UseProgram() {
        Workshop::title = wish.Pick({u"Pane", u"Bereich"});
        wish.Note("starts the program, which says", Workshop::title);
        ProgramRun<Workshop> run(name, IDR_MAIN);
        // The part of the frame that lies in the work area must be the whole frame. This is looked
        // at before the frame is moved, as it concerns the place the program chose by itself,
        // perhaps from a placement stored at the end of the last start.
        const CRect place = ScreenRectOf(&run.frame);
        EXPECT_EQ(place & CZavuGlobalUtils::GetWorkArea(place.CenterPoint()), place) << "it opens beside the screen";
        // Both windows get the same size at each start, otherwise the places of docked panes
        // couldn't be compared from one start to the next.
        run.frame.MoveWindow(10, 10, 700, 520);
        windows = {&run.frame};
        std::unique_ptr<Workshop> second;
        if (wish.Maybe()) {
            wish.Note("opens a second window");
            second = std::make_unique<Workshop>();
            second->LoadFrame(IDR_MAIN, WS_OVERLAPPEDWINDOW);
            second->ShowWindow(SW_SHOW);
            second->MoveWindow(80, 60, 700, 520);
            user::Pump();
            windows.push_back(second.get());
        }
        for (Workshop* const window : windows) {
            Expect(*window);
        }
        // Columns and shortcuts are arranged in one of them, and so is each pane.
        Workshop& arranged = *wish.Pick(windows);
        // The first pane belongs to the arranged window, while the second may belong to either.
        // With one window both entries are the same.
        Workshop* const ofPanes[] = {&arranged, wish.Pick(windows)};
        std::ranges::fill(isMoved, false);
        // Stops at the first failure, so that no further changes build on a state that is already
        // wrong.
        for (int changes = wish.Number(1, 5); changes > 0 && IsContent(); --changes) {
            Change(*wish.Pick(windows), arranged, ofPanes);
        }
        wanted.own = Look(arranged);
        // If the second pane was handled in the other window, that window knows its room. If the
        // first pane was left alone, the other window's picture of both panes is taken as a whole.
        // If both were handled, each room comes from its own window and the places are dropped.
        // Otherwise the look at the arranged window stands as it is.
        if (isMoved[1] && ofPanes[1] != &arranged) {
            const Arrangement other = Look(*ofPanes[1]);
            wanted.own->rooms[1] = other.rooms[1];
            // Where both were moved, nobody has seen them share out the room yet.
            wanted.own->places = isMoved[0] ? std::string() : other.places;
            wanted.own->rooms[0] = isMoved[0] ? wanted.own->rooms[0] : other.rooms[0];
        }
        // Either window may be the last to close, and what is expected of the next start is the
        // same in both cases.
        if (second && wish.Maybe()) {
            wish.Note("closes the first window first");
            Close(run.frame);
            Close(*second);
        } else {
            if (second) {
                Close(*second);
            }
            Close(run.frame);
        }
        wish.Note("leaves the program");
        if (wish.Maybe()) {
            wish.Note("has used it on a larger screen");
            const CSize size(wish.Number(700, 2500), wish.Number(500, 1600));
            // Stored after the windows have closed, so that their closing can't replace it. With
            // the largest numbers it reaches from 1500, 900 to 4000, 2500, and the next start has
            // to bring such a frame back onto the screen.
            GetAppWorkspace()->StoreWindowPlacement(CRect(CPoint(wish.Number(0, 1500), wish.Number(0, 900)), size), 0,
                                                    SW_SHOWNORMAL);
        }
    }

private:
    struct Wanted {
        // By the toolbar's name. The first window of the first start fills it with what the
        // program brings along.
        std::map<std::string, Commands> bars;
        // A shortcut occurs once at most, while a command may have several.
        std::vector<std::pair<Shortcut, UINT>> keys;
        std::map<std::string, Commands> pages;  ///< that the user has made in the navigation pane
        CString names[2];                       ///< that the user has given the panes
        // Missing during the first start, when there is no earlier arrangement to compare with.
        std::optional<Arrangement> own;
    };

    // The message is sent, not posted, so the window has handled it on return. Pumping then deals
    // with what the closing has left in the queue.
    static void Close(CWnd& window) {
        window.SendMessage(WM_CLOSE);
        user::Pump();
    }
    // The library's list holds the toolbars of all frames, so those of another window are sorted
    // out by their top-level frame.
    static std::vector<CZavuToolBar*> BarsOf(const CWnd& window) {
        std::vector<CZavuToolBar*> bars;
        for (CZavuToolBar* const bar : CZavuToolBar::GetAllToolbars()) {
            if (bar->GetTopLevelFrame() == &window && bar->IsShownInToolbarsList()) {
                bars.push_back(bar);
            }
        }
        return bars;
    }
    static std::string NameOf(const CWnd& window) {
        CString text;
        window.GetWindowText(text);
        return ToUtf8(text);
    }
    // A separator has the command id 0, and erasing that value leaves just the real commands in
    // their order.
    static Commands CommandsWithoutLines(const CZavuToolBar& bar) {
        Commands commands = CommandsOf(bar);
        std::erase(commands, 0U);
        return commands;
    }

    // ---- what is there ----

    static Arrangement Look(Workshop& window) {
        Arrangement own;
        for (const CZavuDockingControlBar& pane : window.panes) {
            const bool isFloating = pane.GetParentMiniFrame() != nullptr;
            const CRect place = ScreenRectOf(&pane);
            std::string& room = own.rooms[&pane - window.panes];
            // A pane in a tabbed group is docked by way of the group, so the group's alignment is
            // the one that counts. Floating is asked first, since a group can float too.
            const CZavuDockingControlBar* const group = pane.GetParentTabbedBar();
            room = isFloating              ? "floats"
                   : pane.IsAutoHideMode() ? "at the edge"
                                           : "docked " + std::to_string((group ? group : &pane)->GetCurrentAlignment());
            room += pane.IsVisible() ? "" : " hidden";
            if (pane.IsVisible() && !pane.IsAutoHideMode()) {
                // Docked corners are measured from the frame, because the two windows stand at
                // different places on the screen. For a floating pane only the size counts: one of
                // 120 by 90 gives " 0 0 120 90" wherever it is.
                const CSize corner = isFloating ? CSize() : place.TopLeft() - ScreenRectOf(&window).TopLeft();
                for (const LONG part : {corner.cx, corner.cy, LONG{place.Width()}, LONG{place.Height()}}) {
                    own.places += ' ' + std::to_string(part);
                }
            }
            // Written for a pane without numbers too, so that the first line remains the first
            // pane's.
            own.places += '\n';
        }
        for (const int column : {0, 1, 2}) {
            own.columns += std::to_string(window.grid.GetColumnsInfo().GetColumnWidth(column)) + ' ';
        }
        own.shortcuts = CommandsOf(window.page);
        return own;
    }
    // Leaves out the page that the program makes itself, whose commands are compared as shortcuts,
    // and tabs that hold something else than a page of buttons.
    static std::map<std::string, Commands> OwnPages(const Workshop& window) {
        std::map<std::string, Commands> pages;
        const CZavuOutlookWnd& tabs = *window.navigation.GetOutlookWnd();
        for (int tab = 0; tab < tabs.GetTabCount(); ++tab) {
            CString label;
            tabs.GetTabLabel(tab, label);
            const auto* const page = dynamic_cast<const CZavuOutlookBarPane*>(tabs.GetTabWndNoWrapper(tab));
            if (page && page != &window.page) {
                pages[ToUtf8(label)] = CommandsOf(*page);
            }
        }
        return pages;
    }
    // Holds for each window alike: whatever was changed in one of them at an earlier start is
    // expected in all that are open now.
    void Expect(Workshop& window) {
        std::map<std::string, Commands> bars;
        for (const CZavuToolBar* const bar : BarsOf(window)) {
            // The menu bar isn't compared, and the page, which is a toolbar as well, has its turn
            // with the shortcuts.
            if (bar != &window.menuBar && bar != &window.page) {
                bars[NameOf(*bar)] = CommandsWithoutLines(*bar);
            }
        }
        if (wanted.bars.empty()) {
            wanted.bars = bars;
        }
        EXPECT_EQ(bars, wanted.bars);
        EXPECT_EQ(OwnPages(window), wanted.pages);
        for (const auto& [shortcut, command] : wanted.keys) {
            window.SetActiveWindow();
            // Emptied before each key, so that the comparison sees this key's command alone and
            // notices one that runs twice.
            window.commands.clear();
            Press(wish, shortcut, false);
            EXPECT_EQ(window.commands, Commands{command});
        }
        for (const CZavuDockingControlBar& pane : window.panes) {
            const CString& ownName = wanted.names[&pane - window.panes];
            // A name given by the user outlasts a change of language, but a pane without one
            // follows the title. After "Pane" at the last start and "Bereich" now, it must say
            // "Bereich", while "Mine 4" stays.
            const CString expected = ownName.IsEmpty() ? Workshop::title : ownName;
            EXPECT_EQ(NameOf(pane), ToUtf8(expected));
            // The tab has a label of its own beside the window's text, and both have to agree.
            if (const CZavuBaseTabbedBar* const group = pane.GetParentTabbedBar()) {
                CString label;
                group->GetTabWnd()->GetTabLabel(group->GetTabWnd()->GetTabFromHwnd(pane.m_hWnd), label);
                EXPECT_EQ(ToUtf8(label), ToUtf8(expected));
            }
        }
        if (wanted.own) {
            const Arrangement own = Look(window);
            EXPECT_EQ(own.rooms[0], wanted.own->rooms[0]);
            EXPECT_EQ(own.rooms[1], wanted.own->rooms[1]);
            // Empty after a start in which the panes were moved in different windows. Their rooms
            // are still compared above.
            if (!wanted.own->places.empty()) {
                EXPECT_EQ(own.places, wanted.own->places);
            }
            EXPECT_EQ(own.columns, wanted.own->columns);
            EXPECT_EQ(own.shortcuts, wanted.own->shortcuts);
        }
    }

    // ---- what is changed ----

    void Change(Workshop& window, Workshop& arranged, Workshop* const (&ofPanes)[2]) {
        wish.Note(&window == windows.front() ? "goes to the first window" : "goes to the second window");
        window.SetActiveWindow();
        window.BringWindowToTop();
        user::Pump();
        switch (wish.Number(1, 9)) {
            case 1:
                return OnSheet(window, [&] { MakeBar(window); });
            case 2:
                return OnSheet(window, [&] { DragOff(window); });
            case 3:
                return OnSheet(window, [&] { AssignKey(); });
            case 4:
            case 5:
                return MovePane(ofPanes);
            case 6:
                return OnSheet(arranged, [&] { MoveShortcut(arranged); });
            case 7:
                return MakePage(window);
            case 8:
                return RenamePane(ofPanes);
            default:
                return WidenColumn(arranged);
        }
    }
    // The act runs while the customizing sheet is open. A failed assertion inside it returns from
    // the act alone, so the sheet is closed all the same.
    template <class Act>
    static void OnSheet(Workshop& window, Act act) {
        window.SetActiveWindow();
        window.BringWindowToTop();
        window.OpenSheet();
        act();
        window.CloseSheet();
    }
    void Drag(CPoint from, CPoint to) const {
        const HWND window = ::GetAncestor(::WindowFromPoint(from), GA_ROOT);
        // From 100, 50 to 400, 500 the mouse goes by way of 103, 80 and 399, 500: a clear movement
        // at first, then a last small step onto the target.
        user::DragAlong(window, {from, from + CSize(3, 30), to - CSize(1, 0), to});
    }
    static CPoint Middle(const CZavuToolBar& bar, int index) {
        CPoint point = ::Middle(bar, index);
        bar.ClientToScreen(&point);
        return point;
    }

    void MakeBar(Workshop& window) {
        // One of the expected bars is the program's own, so three of them mean two of the user's.
        // The map must not be empty here, or the unsigned number would wrap; Expect has filled it
        // before any change.
        const std::size_t own = wanted.bars.size() - 1;
        if (own >= CustomizedFrame::kMostUserBars) {
            return;
        }
        CString label;
        // Counts on through all starts, so a new label can't meet an older bar in the map.
        label.Format(u"Own %d", ++barsMade);
        wish.Note("makes the toolbar", label);
        CPropertyPage& page = Page(u"Toolbars");
        // Has to be arranged before the button is pressed, because it answers the dialog which
        // that button opens.
        InNextDialog([&](HWND dialog) {
            wish.Enter(::GetDlgItem(dialog, IDC_ZAVU_TOOLBAR_NAME), label);
            LeaveDialog(wish, dialog, false);
        });
        PressButton(wish, page, IDC_ZAVU_TOOLBAR_NEW);
        const auto bars = BarsOf(window);
        const auto bar = std::ranges::find(bars, ToUtf8(label), [](CZavuToolBar* each) { return NameOf(*each); });
        ASSERT_NE(bar, bars.end());
        // The entry is made even when no command follows, so an empty toolbar is expected to come
        // back as well.
        Commands& commands = wanted.bars[ToUtf8(label)];
        for (int count = wish.Number(0, 2); count > 0; --count) {
            constexpr std::pair<LPCTSTR, UINT> kCommands[] = {{u"New", ID_NEW}, {u"Open", ID_OPEN}};
            const auto& [name, command] = wish.Pick(kCommands);
            const CPoint start = ShowCommand(wish, u"File", name);
            // Read again for every command, as the bar may change its size with each one it gets.
            CRect place;
            (*bar)->GetWindowRect(&place);
            wish.Note("drags onto it", name);
            Drag(start, place.CenterPoint());
            // The place of the drop decides the order, so the list is taken from the bar and then
            // checked to hold the new command.
            commands = CommandsWithoutLines(**bar);
            EXPECT_NE(std::ranges::find(commands, command), commands.end());
        }
    }
    void DragOff(Workshop& window) {
        const auto bars = BarsOf(window);
        CZavuToolBar& bar = *wish.Pick(bars);
        const auto known = wanted.bars.find(NameOf(bar));
        // A bar must have two commands at least, so that one remains on it. Bars that aren't in
        // the map, such as the page, are passed over.
        if (&bar == &window.menuBar || known == wanted.bars.end() || known->second.size() < 2) {
            return;
        }
        const UINT command = wish.Pick(known->second);
        const int index = bar.CommandToIndex(command);
        // A command that is there twice is left alone: the drag would take one button off, but the
        // erasing below would strike out both.
        if (index < 0 || std::ranges::count(known->second, command) != 1 ||
            ::WindowFromPoint(Middle(bar, index)) != bar.m_hWnd) {
            return;  // another window has taken it off, or lies over it
        }
        wish.Note("drags command " + std::to_string(command) + " off " + NameOf(bar));
        CPoint nowhere(350, 500);
        window.ClientToScreen(&nowhere);
        Drag(Middle(bar, index), nowhere);
        EXPECT_LT(bar.CommandToIndex(command), 0);
        std::erase(known->second, command);
    }
    void AssignKey() {
        constexpr std::pair<LPCTSTR, UINT> kCommands[] = {{u"New", ID_NEW}, {u"Open", ID_OPEN}};
        const auto& [command, id] = wish.Pick(kCommands);
        const Shortcut shortcut = NewShortcut(wish);
        // A shortcut that already has a command is skipped, so Expect can rely on one command for
        // each.
        if (std::ranges::find(wanted.keys, shortcut, &std::pair<Shortcut, UINT>::first) != wanted.keys.end()) {
            return;
        }
        CPropertyPage& page = Page(u"Keyboard");
        ChooseRow(wish, Control<CListBox>(page, IDC_ZAVU_KEY_COMMANDS), command);
        // The click puts the focus into the field, which then receives the shortcut pressed next.
        // The command's row has to be chosen before it is assigned.
        wish.Click(*page.GetDlgItem(IDC_ZAVU_NEW_KEY), {10, 5}, "the field");
        Press(wish, shortcut, false);
        PressButton(wish, page, IDC_ZAVU_KEY_ASSIGN);
        wanted.keys.emplace_back(shortcut, id);
    }
    void MovePane(Workshop* const (&ofPanes)[2]) {
        const int index = wish.Number(0, 1);
        Workshop& window = *ofPanes[index];
        // Set before the returns below, so it also counts a try that leaves the pane where it is.
        // UseProgram then takes the pane's room from this window.
        isMoved[index] = true;
        window.SetActiveWindow();
        window.BringWindowToTop();
        user::Pump();
        CZavuDockingControlBar& pane = window.panes[index];
        const std::string name = "pane " + std::to_string(index);
        // A hidden pane can't be dragged, so it is shown instead. A visible one is now and then
        // hidden.
        if (!pane.IsVisible() || wish.Maybe(5)) {
            wish.Note("shows or hides " + name);
            pane.ShowControlBar(!pane.IsVisible(), FALSE, TRUE);
            return user::Pump();
        }
        // Ends as the outermost window around the pane: the mini frame if there is one, else the
        // tabbed group, else the pane. The order in the loop brings this about, since the later
        // one replaces the earlier.
        const CWnd* holder = &pane;
        for (const CWnd* const outer :
             {static_cast<CWnd*>(pane.GetParentTabbedBar()), static_cast<CWnd*>(pane.GetParentMiniFrame())}) {
            holder = outer ? outer : holder;
        }
        const CZavuDockingControlBar& other = window.panes[1 - index];
        if (ofPanes[0] != ofPanes[1] &&
            (holder == other.GetParentTabbedBar() || holder == other.GetParentMiniFrame())) {
            return;  // the other one, which is arranged elsewhere, would come along
        }
        const CRect place = ScreenRectOf(holder);
        // Near the top edge, where the caption is, and a third of the way across: for a holder 120
        // wide that starts at 500, x is 540.
        const CPoint grip(place.left + place.Width() / 3, place.top + wish.Number(6, 12));
        if (pane.IsAutoHideMode() ||
            ::GetAncestor(::WindowFromPoint(grip), GA_ROOT) != ::GetAncestor(*holder, GA_ROOT)) {
            return;  // there is nothing to take hold of
        }
        using Marker = CZavuSmartDockingMarker;
        // With -1 the pane is let go somewhere over the frame, with any other number on the marker
        // of that number.
        const int marker = wish.Pick({-1, int{Marker::Left}, int{Marker::Right}, int{Marker::Top}, int{Marker::Bottom},
                                      int{Marker::CentreLeft}, int{Marker::CentreBottom}, int{Marker::Centre}});
        wish.Note("drags " + name + (marker < 0 ? " anywhere" : " to marker " + std::to_string(marker)));
        user::Press(nullptr, grip);
        const auto move = [](CPoint point) { user::Mouse(nullptr, point, desktop::MouseButton::None, false); };
        // The drag is done in single steps instead of with Drag, because the markers can be asked
        // for their places only once it is under way.
        move(grip + CSize(wish.Number(-30, 30), wish.Number(40, 70)));
        CPoint drop = ScreenRectOf(&window).TopLeft() + CSize(wish.Number(150, 500), wish.Number(150, 400));
        if (marker >= 0) {
            // Held over the other pane, so that the markers which belong to a pane can show as
            // well as those of the frame.
            move(ScreenRectOf(&window.panes[1 - index]).CenterPoint());
            const CZavuSmartDockingManager* const markers = window.GetDockManager()->GetStartedSmartDocking();
            if (!markers) {
                // Without a drag there is no target, but the button still has to be let go before
                // the next change.
                return user::Release(nullptr, grip);  // it was one of the caption's buttons
            }
            drop = markers->GetMarker(marker)->GetRect().CenterPoint();
        }
        move(drop);
        user::Release(nullptr, drop);
    }
    void RenamePane(Workshop* const (&ofPanes)[2]) {
        const int index = wish.Number(0, 1);
        Workshop& window = *ofPanes[index];
        window.SetActiveWindow();
        window.BringWindowToTop();
        user::Pump();
        const CZavuDockingControlBar& pane = window.panes[index];
        const CZavuBaseTabbedBar* const group = pane.GetParentTabbedBar();
        // The name is edited in the tab, so a pane that isn't in a group can't be renamed this
        // way.
        if (!group || !pane.IsVisible()) {
            return;
        }
        CZavuBaseTabWnd& tabs = *group->GetTabWnd();
        tabs.EnableInPlaceEdit(TRUE);
        tabs.SetActiveTab(tabs.GetTabFromHwnd(pane.m_hWnd));
        CRect place;
        CRect strip;
        tabs.GetTabRect(tabs.GetActiveTab(), place);
        tabs.GetTabsRect(strip);
        if (!strip.PtInRect(place.CenterPoint())) {
            return;  // there is no room to show it
        }
        wish.Note("renames pane " + std::to_string(index));
        user::DoubleClick(tabs, place.CenterPoint());
        CString& name = wanted.names[index];
        name.Format(u"Mine %d", wish.Number(1, 9));
        // The double click has opened an edit field which holds the focus, and the name goes
        // there. Return confirms it.
        wish.Enter(::GetFocus(), name);
        wish.Keys({VK_RETURN});
        EXPECT_EQ(NameOf(pane), ToUtf8(name));
    }
    void MoveShortcut(Workshop& window) {
        CZavuOutlookBarPane& page = window.page;
        // With three shortcuts or more, dragging one away leaves at least two.
        if (page.GetCount() < 3) {
            return;
        }
        const int index = wish.Number(0, page.GetCount() - 1);
        wish.Note("drags shortcut " + std::to_string(index) + " away or to the top");
        CPoint nowhere(350, 500);
        window.ClientToScreen(&nowhere);
        // Six pixels above the middle of the first shortcut is the place before it. The outcome
        // isn't noted here, since Look reads the page once all changes are done.
        Drag(Middle(page, index), wish.Maybe() ? nowhere : Middle(page, 0) - CSize(0, 6));
    }
    void MakePage(Workshop& window) {
        CString label;
        label.Format(u"Page %d", ++pagesMade);
        wish.Note("makes the page", label);
        CZavuOutlookBarPane* const page = window.navigation.CreateCustomPage(label);
        ASSERT_NE(page, nullptr);
        // The commands are noted in the order they are added, and the same one may come twice. The
        // page is made in one window but expected in all at the next start.
        Commands& commands = wanted.pages[ToUtf8(label)];
        for (int count = wish.Number(0, 3); count > 0; --count) {
            commands.push_back(ID_NEW + static_cast<UINT>(wish.Number(0, 3)));
            page->AddButton(nullptr, u"Shortcut", commands.back());
        }
        user::Pump();
    }
    void WidenColumn(Workshop& window) {
        CRect header;
        window.grid.GetColumnsInfo().GetColumnRect(wish.Number(0, 2), header);
        wish.Note("drags the edge of a column");
        // One pixel inside the right edge, where a header is taken hold of to change the width: x
        // is 59 for a column that ends at 60. The new width is read later by Look, not worked out
        // from the drag.
        CPoint edge(header.right - 1, header.CenterPoint().y);
        window.grid.ClientToScreen(&edge);
        window.BringWindowToTop();
        Drag(edge, edge + CSize(wish.Number(-30, 60), 0));
    }

    user::Wish& wish;
    // The same at each start, which lets a start find what the one before has saved.
    const CString name;
    // Counted when the user is made, so failures of earlier users in the same test don't matter to
    // IsContent.
    const int partsBefore = CountParts();
    Wanted wanted;
    // Filled anew by each UseProgram and of use only while that call's windows exist.
    std::vector<Workshop*> windows;
    int barsMade = 0;
    int pagesMade = 0;
    bool isMoved[2]{};  ///< each pane, since the program has started
};

TEST(ProgramWishes, AProgramIsAsItWasArrangedInAnyOfItsWindows) {
    controls::RegisterStandardControls();
    // MovePane asks for the markers of smart docking, which this mode provides.
    CZavuDockManager::SetDockingMode(kDockSmart);
    // Applies to every tabbed group made during the test and is put back at its end.
    const CZavuScopedValue renamable(CZavuTabbedControlBar::m_nTabStyle, int{CZavuTabWnd::StyleFlat});
    int users = 0;
    user::TryWishes(
        [&](user::Wish& wish) {
            CustomizedFrame::exStyle = wish.ExStyle();
            // The number goes on over all tries, so each user has a program of a new name and
            // doesn't find what another has saved.
            User somebody(wish, u"Program " + CString(std::to_string(++users).c_str()));
            // Two starts at least, because the first has no saved arrangement to be compared with.
            for (int start = wish.Number(2, 3); start > 0 && somebody.IsContent(); --start) {
                somebody.UseProgram();
            }
        },
        40);
}

}  // namespace
