// Somebody picks the toolbars and panes to be seen, in the menu that lists them: these are there, and no others.

#include <map>
#include <span>
#include <sstream>

#include "platform/app/core/Handlers.h"
#include "platform/controls/StandardControls.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/frames/ProgramRun.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/bars/DockBar.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/tabs/BaseTabWnd.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/PopupMenu.h"

using namespace docking;

namespace {

constexpr UINT kFrameResource = 101;
/// The only command of the menu "More".
constexpr UINT kBarList = 51;
// The ampersand in "R&D" is there on purpose: in a menu text a single one marks the next letter as
// its key, so a literal one has to be written twice. See Plain.
constexpr LPCTSTR kToolBars[] = {u"Standard", u"Drawing", u"R&D"};
constexpr LPCTSTR kPanes[] = {u"Files", u"Output", u"Watch"};

// A frame that owns its menu bar, toolbars and panes as members and docks them while it is being
// created. The toolbars get the ids 300 to 302, the panes 100 to 102.
class BarFrame : public CZavuFrameWnd {
public:
    // Static because it is needed in PreCreateWindow, before a caller can reach the finished
    // frame. It must be set before the frame is created and holds for later frames until it is
    // changed.
    static inline DWORD exStyle = 0;

    // A frame window of MFC deletes itself here. The empty body leaves the life of this one to
    // whoever made it.
    void PostNcDestroy() override {}

    CZavuMenuBar menuBar;
    std::array<CZavuToolBar, std::size(kToolBars)> toolBars;
    std::array<CZavuDockingControlBar, std::size(kPanes)> panes;

protected:
    BOOL PreCreateWindow(CREATESTRUCT& create) override {
        create.dwExStyle |= exStyle;
        return CZavuFrameWnd::PreCreateWindow(create);
    }
    // Docking is enabled for the frame first, then for each bar before that bar is docked.
    // Returning -1 makes the creation of the window fail.
    int OnCreate(LPCREATESTRUCT create) {
        if (CZavuFrameWnd::OnCreate(create) == -1) {
            return -1;
        }
        EnableDocking(CBRS_ALIGN_ANY);
        EnableAutoHideBars(CBRS_ALIGN_ANY);
        GetDockManager()->EnableControlBarMenu(TRUE);
        SetBarListCommand(kBarList);
        menuBar.Create(this);
        menuBar.EnableDocking(CBRS_ALIGN_ANY);
        DockControlBar(&menuBar);
        for (UINT number = 0; CZavuToolBar & bar : toolBars) {
            bar.Create(this, WS_CHILD | WS_VISIBLE | CBRS_GRIPPER | CBRS_TOP, 300 + number);
            // The number is raised here, after the id above has used it, so name and id belong to
            // the same bar.
            bar.SetWindowText(kToolBars[number++]);
            bar.InsertButtonCopy(CZavuToolbarButton(1, -1, u"Some text"));
            bar.EnableDocking(CBRS_ALIGN_ANY);
            DockControlBar(&bar);
        }
        for (UINT number = 0; CZavuDockingControlBar & pane : panes) {
            // Only "Files" goes to the left; the other two share the bottom. The number is used
            // three times here and is therefore raised afterwards.
            pane.CreateWithSize(kPanes[number], this, CSize(150, 120), TRUE, 100 + number,
                                WS_CHILD | WS_VISIBLE | CBRS_FLOAT_MULTI | (number == 0 ? CBRS_LEFT : CBRS_BOTTOM));
            ++number;
            pane.EnableDocking(CBRS_ALIGN_ANY);
            DockControlBar(&pane);
        }
        return 0;
    }
    DECLARE_MESSAGE_MAP()
};
BEGIN_MESSAGE_MAP(BarFrame, CZavuFrameWnd)
ON_WM_CREATE()
END_MESSAGE_MAP()

/// By name: whether it is there.
using Bars = std::map<CString, bool>;

// The map is sorted by name, so equal states give equal texts. A hidden bar gets a minus: "Drawing
// Files- " has the first shown and the second hidden.
std::string Tell(const Bars& bars) {
    std::ostringstream text;
    for (const auto& [name, isThere] : bars) {
        text << ToUtf8(name) << (isThere ? " " : "- ");
    }
    return text.str();
}

// Acts on the bars as a user would and tells which are there. It holds only references, so the
// wish and the frame must outlive it. Rearrange must leave the result of There as it was, while
// Toggle is meant to change it, except for a pane at the edge.
class Choosing {
public:
    Choosing(user::Wish& wish, BarFrame& frame) : wish(wish), frame(frame) {}

    Bars There() {
        Bars bars;
        for (const CZavuToolBar& bar : frame.toolBars) {
            bars[TextOf(&bar)] = bar.IsWindowVisible() != FALSE;
        }
        // Visibility is not enough for a pane: one behind another tab or hidden at the edge still
        // counts as there.
        for (CZavuDockingControlBar& pane : frame.panes) {
            bars[TextOf(&pane)] = IsThere(pane);
        }
        return bars;
    }
    /// What a user may do to them besides.
    void Rearrange() {
        // All choices are drawn before the switch, whichever case then uses them. Where the
        // condition of a case does not hold, that step changes nothing.
        CZavuToolBar& bar = wish.Pick(std::span(frame.toolBars));
        CZavuDockingControlBar& pane = wish.Pick(std::span(frame.panes));
        CZavuDockingControlBar& other = wish.Pick(std::span(frame.panes));
        const CRect place(CPoint(wish.Number(100, 500), wish.Number(150, 400)), CSize(200, 150));
        switch (wish.Number(1, 5)) {
            case 1:
                if (bar.IsWindowVisible()) {
                    wish.Note("lets float", TextOf(&bar));
                    bar.FloatControlBar(place);
                }
                break;
            case 2:
                if (IsThere(pane) && !pane.IsAutoHideMode()) {
                    wish.Note("lets float", TextOf(&pane));
                    pane.FloatControlBar(place);
                }
                break;
            case 3:
                // Panes with the same holder are already tabs of one group, or are the same pane
                // picked twice, so there is nothing to lay together.
                if (&HolderOf(pane) != &HolderOf(other) && IsThere(pane) && !pane.IsAutoHideMode() &&
                    other.IsWindowVisible() && !other.IsAutoHideMode()) {
                    wish.Note("lays onto " + ToUtf8(TextOf(&other)), TextOf(&pane));
                    pane.DockToPane(&HolderOf(other), kDockByCommand);
                }
                break;
            case 4:
                if (pane.IsAutoHideMode() || (pane.IsWindowVisible() && HolderOf(pane).CanAutoHide())) {
                    wish.Note("pins or unpins", TextOf(&pane));
                    // The holder is toggled, so the panes that share its tabs go to the edge or
                    // come back together.
                    HolderOf(pane).ToggleAutoHide();
                }
                break;
            default:
                wish.LookElsewhere();
        }
        user::Pump();
    }
    /// One that shows only its name there until it is wanted.
    CZavuDockingControlBar* PaneAtEdge(const CString& name) {
        const auto pane = std::ranges::find_if(
            frame.panes, [&](auto& each) { return TextOf(&each) == name && each.IsAutoHideMode(); });
        return pane == frame.panes.end() ? nullptr : &*pane;
    }
    /// Before the tabs that it shares its place with.
    bool IsInFront(const CString& name) const {
        const auto isMeant = [&](const auto& each) { return TextOf(&each) == name && each.IsWindowVisible(); };
        return std::ranges::any_of(frame.toolBars, isMeant) || std::ranges::any_of(frame.panes, isMeant);
    }
    // Opens the list, checks the tick of the entry, then picks it with the mouse or the keyboard.
    // A failed assertion leaves only this method, so the caller goes on until it looks at
    // HasFailure.
    void Toggle(const CString& name) {
        wish.Note("shows or hides", name);
        OpenMenu();
        CZavuPopupMenu* const menu = CZavuPopupMenu::GetActiveMenu();
        ASSERT_NE(menu, nullptr);
        CZavuPopupMenuBar& items = *menu->GetMenuBar();
        const auto isMeant = [&](const auto& item) { return item->strText == name || Plain(item->strText) == name; };
        const auto found = std::ranges::find_if(items.buttons, isMeant);
        ASSERT_NE(found, items.buttons.end());
        const auto index = static_cast<int>(found - items.buttons.begin());
        // A pane at the edge counts as there but has no tick, since choosing it brings it out
        // rather than hiding it.
        EXPECT_EQ(((*found)->nStyle & TBBS_CHECKED) != 0, There()[name] && !PaneAtEdge(name)) << "the tick";
        if (wish.Maybe()) {
            wish.Press(items, (*found)->rect.CenterPoint(), "its entry");
            return;
        }
        // The highlight moves one key at a time towards the entry. The limit of 20 ends the loop
        // if it never arrives.
        for (int steps = 0; items.iHighlighted != index && steps < 20; ++steps) {
            user::Keys({items.iHighlighted < index ? VK_DOWN : VK_UP});
        }
        wish.Keys({VK_RETURN});
    }

private:
    static CString Plain(CString text) {
        // Turns "R&&D" from the menu back into "R&D".
        text.Replace(u"&&", u"&");
        return text;
    }
    // What has to be moved or pinned for a pane: the tabbed bar around it, or the pane itself if
    // it stands alone.
    static CZavuDockingControlBar& HolderOf(CZavuDockingControlBar& pane) {
        return pane.GetParentTabbedBar() ? *pane.GetParentTabbedBar() : pane;
    }
    /// Itself, its tab or its name at the edge.
    static bool IsThere(CZavuDockingControlBar& pane) {
        if (pane.IsWindowVisible() || pane.IsAutoHideMode()) {
            return true;
        }
        // An invisible pane is there only as a tab: its group must be visible and its own tab must
        // not be hidden. Without a group it is closed.
        CZavuBaseTabbedBar* const group = pane.GetParentTabbedBar();
        if (group && !group->GetTabWnd()->IsTabVisible(group->GetTabWnd()->GetTabFromHwnd(pane))) {
            return false;
        }
        return group && group->IsWindowVisible();
    }

    /// What floats may lie over it.
    static bool IsFree(const CWnd& bar, CPoint point) {
        // The topmost window at the point must be the bar or a window inside it, otherwise a click
        // would land on something else.
        const HWND there = ::WindowFromPoint(point);
        return there == bar.m_hWnd || ::IsChild(bar, there);
    }
    void OpenMenu() {
        CPoint title = frame.menuBar.GetButton(0)->rect.CenterPoint();
        // The screen point serves the question whether the title is covered; the click below takes
        // the client point.
        frame.menuBar.ClientToScreen(&title);
        if (wish.Maybe(3)) {
            if (IsFree(frame.menuBar, title)) {
                wish.Note("opens the first menu");
                user::Click(frame.menuBar, frame.menuBar.GetButton(0)->rect.CenterPoint());
            } else {
                wish.Keys({VK_MENU, 'F'});
            }
            return wish.Keys({'M'});
        }
        for (const CZavuToolBar& bar : frame.toolBars) {
            const CPoint grip = ScreenRectOf(&bar).CenterPoint();
            // The chance is drawn last, and only for a bar that could be clicked. If none is
            // taken, the menu bar is next.
            if (bar.IsWindowVisible() && IsFree(bar, grip) && wish.Maybe()) {
                wish.Note("right-clicks on", TextOf(&bar));
                return user::Click(nullptr, grip, desktop::MouseButton::Right);
            }
        }
        const CPoint behind = ScreenRectOf(&frame.menuBar).CenterPoint();
        if (IsFree(frame.menuBar, behind)) {
            wish.Note("right-clicks on the menu bar");
            return user::Click(nullptr, behind, desktop::MouseButton::Right);
        }
        // With the places for a click covered, the keyboard still reaches the list through the
        // first menu.
        wish.Keys({VK_MENU, 'F'});
        wish.Keys({'M'});
    }

    user::Wish& wish;
    BarFrame& frame;
};

TEST(BarWishes, TheBarsAreSeenThatWereWanted) {
    controls::RegisterStandardControls();
    int users = 0;
    user::TryWishes(
        [&](user::Wish& wish) {
            // A new name for each try, "Bars 1", then "Bars 2", keeps what one try stored away
            // from the next. The starts within a try share the name.
            const CString user = u"Bars " + CString(std::to_string(++users).c_str());
            BarFrame::exStyle = wish.ExStyle();
            // Lives across the starts and is filled at the first one only. Later starts must
            // therefore bring back what was there when the program was left.
            Bars wanted;
            for (int start = wish.Number(1, 3); start > 0 && !testing::Test::HasFailure(); --start) {
                ProgramRun<BarFrame> run(user, kFrameResource);
                Choosing choosing(wish, run.frame);
                if (wanted.empty()) {
                    wanted = choosing.There();
                }
                EXPECT_EQ(Tell(choosing.There()), Tell(wanted)) << "after the start";
                for (int steps = wish.Number(1, 8); steps > 0 && !testing::Test::HasFailure(); --steps) {
                    if (wish.Maybe()) {
                        choosing.Rearrange();
                    } else {
                        const auto bar = std::next(wanted.begin(), wish.Number(0, static_cast<int>(wanted.size()) - 1));
                        // Asked before Toggle, which may bring the pane out from the edge. Such a
                        // pane becomes visible but was already there, so the wanted state stays as
                        // it is.
                        CZavuDockingControlBar* const atEdge = choosing.PaneAtEdge(bar->first);
                        choosing.Toggle(bar->first);
                        if (atEdge) {
                            EXPECT_TRUE(user::WaitFor([&] { return atEdge->IsWindowVisible() != FALSE; }));
                        } else {
                            bar->second = !bar->second;
                            EXPECT_EQ(choosing.IsInFront(bar->first), bar->second);
                        }
                    }
                    // Compares all bars, not just the one that was chosen, so a side effect on
                    // another is noticed at the step that caused it.
                    EXPECT_EQ(Tell(choosing.There()), Tell(wanted));
                }
                wish.Note("leaves the program");
            }
        },
        60);
}

}  // namespace
