// The user changes a program's windows, leaves it and starts it again: everything is where it was, and what floats
// still knows its way home. The tests run once more with a second screen beside the first.
//
// Whatever else a program keeps of its user's changes, such as menus, shortcuts or options, takes part as one more
// `Belonging`.

#include <algorithm>
#include <random>
#include <span>
#include <sstream>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinApp.h"
#include "platform/controls/StandardControls.h"
#include "platform/windows/display/Metrics.h"
#include "tests/hands/User.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/bars/DockBar.h"
#include "uilib/docking/floating/MultiMiniFrameWnd.h"
#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/settings/AppWorkspace.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/tabs/BaseTabWnd.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/commands/KeyboardManager.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/PopupMenu.h"

#include <gtest/gtest.h>

namespace {

using namespace docking;

#ifdef __SANITIZE_ADDRESS__
// The address sanitizer slows everything down, so there are fewer rounds: 12 starts are four users
// with three starts each.
constexpr int kRestarts = 12;
#else
// Twenty users with three starts each.
constexpr int kRestarts = 60;
#endif
// The first start of a user finds no settings; the other two are compared with what was left
// before them.
constexpr int kStartsOfAUser = 3;
constexpr int kChangesBetween = 10;
/// The frame's menu and shortcuts.
constexpr UINT kFrameResource = 101;
// Indexed by chance and by the number of a pane, so the order decides where each pane starts.
constexpr DWORD kSides[] = {CBRS_ALIGN_LEFT, CBRS_ALIGN_RIGHT, CBRS_ALIGN_TOP, CBRS_ALIGN_BOTTOM};

/// The same sequence everywhere, unlike the standard distributions.
class Chance {
public:
    // The standard fixes the output of this engine for a given seed, so a failure comes again with
    // the same changes.
    explicit Chance(unsigned seed) : m_engine(seed) {}
    /// From 0 to below `count`.
    int operator()(int count) { return static_cast<int>(m_engine() % static_cast<unsigned>(count)); }
    // Keeps 300 pixels free to the right and below, and 100 above: on a single screen of 1920 by
    // 1080, x is from 0 to 1619 and y from 100 to 779. The braces also fix that x is drawn before
    // y, which the same sequence everywhere needs.
    CPoint OnScreen() {
        return {::GetSystemMetrics(SM_XVIRTUALSCREEN) + (*this)(::GetSystemMetrics(SM_CXVIRTUALSCREEN) - 300),
                ::GetSystemMetrics(SM_YVIRTUALSCREEN) + 100 + (*this)(::GetSystemMetrics(SM_CYVIRTUALSCREEN) - 400)};
    }

private:
    std::mt19937 m_engine;
};

/// Something that the user of a program changes, and the program keeps.
class Belonging {
public:
    virtual ~Belonging() = default;
    /// While the frame is created, as a program does it: before the saved state is loaded.
    virtual void Create(CZavuFrameWnd& frame) = 0;
    /// Something that a user may do.
    virtual void Change(Chance& chance) = 0;
    /// All that has to be the same after a restart.
    virtual std::string Describe() = 0;
};

std::string Place(const CWnd& window) {
    // Screen coordinates, so that a bar in the wrong window or on the wrong screen shows up as
    // well as one in the wrong row.
    const CRect rect = ScreenRectOf(&window);
    std::ostringstream text;
    text << '(' << rect.left << ' ' << rect.top << ' ' << rect.right << ' ' << rect.bottom << ')';
    return text.str();
}

void DoubleClickCaption(const CWnd& window) {
    // A point 20 to the right of and 10 below the window's corner, which is on its caption.
    // `DoubleClick` wants it relative to the client area, where it may well be negative.
    const CPoint caption = ToClient(&window, CRect(ScreenRectOf(&window).TopLeft() + CSize(20, 10), CSize())).TopLeft();
    user::DoubleClick(window, caption);
}

/// What docks, by its double click on the caption of its floating frame.
void SendHome(CZavuBaseControlBar& bar) {
    // A bar that is docked has no such frame, and a hidden frame has no caption to click on; both
    // are left as they are.
    if (CZavuMiniFrameWnd* const frame = bar.GetParentMiniFrame(); frame && frame->IsWindowVisible()) {
        // Another floating window may lie over the caption and would get the click instead.
        frame->BringWindowToTop();
        DoubleClickCaption(*frame);
    }
}

// Five toolbars with the ids 300 to 304, which the user docks, floats, lines up and hides. Their
// text holds whether they float, whether they are visible and, if so, where they are.
class ToolBars : public Belonging {
public:
    void Create(CZavuFrameWnd& frame) override {
        m_pFrame = &frame;
        for (UINT number = 0; number < std::size(m_bars); ++number) {
            CZavuToolBar& bar = m_bars[number];
            bar.Create(&frame, WS_CHILD | WS_VISIBLE | CBRS_GRIPPER | CBRS_TOP, 300 + number);
            // The first bar gets one button and the last five, so their lengths differ and a swap
            // of two bars changes the text.
            for (UINT button = 0; button <= number; ++button) {
                bar.InsertButtonCopy(CZavuToolbarButton(1 + button, -1, u"Button"));
                bar.SetToolBarBtnText(static_cast<int>(button), u"Button", TRUE, FALSE);
            }
            bar.EnableDocking(CBRS_ALIGN_ANY);
            frame.DockControlBar(&bar);
        }
    }
    void Change(Chance& chance) override {
        CZavuToolBar& bar = m_bars[chance(std::size(m_bars))];
        CZavuToolBar& other = m_bars[chance(std::size(m_bars))];
        // Kinds 4 and 5 float the bar, and so does kind 2 when the other bar is not at a dock bar
        // to be lined up with.
        const int kind = chance(6);
        if (kind == 0) {
            bar.ShowControlBar(!bar.IsVisible(), FALSE, FALSE);
        } else if (kind == 1) {
            SendHome(bar);
        } else if (kind == 2 && other.GetParentDockBar()) {
            m_pFrame->GetDockManager()->DockControlBarLeftOf(&bar, &other);
        } else if (kind == 3) {
            // The lookup gives a const pointer, while docking changes the dock bar, hence the cast
            // below.
            const CZavuDockBar* const target = m_pFrame->GetDockManager()->FindDockBar(kSides[chance(4)]);
            const CRect place(CPoint(chance(400), chance(400)), CSize(100, 20));
            bar.DockToSite(const_cast<CZavuDockBar*>(target), place, kDockToRect);
        } else {
            bar.FloatControlBar(CRect(chance.OnScreen(), CSize(200, 60)));
        }
    }
    std::string Describe() override {
        std::string text;
        for (CZavuToolBar& bar : m_bars) {
            text += TextOfBar(bar);
        }
        return text;
    }
    void SendAllHome() {
        for (CZavuToolBar& bar : m_bars) {
            SendHome(bar);
        }
    }

private:
    static std::string TextOfBar(CZavuToolBar& bar) {
        // A hidden bar has no place in the text, but whether it floats is still compared. A
        // visible docked one reads like "toolbar 300 (20 60 90 84)".
        return "toolbar " + std::to_string(bar.GetDlgCtrlID()) + (bar.GetParentMiniFrame() ? " floats" : "") +
               (bar.IsVisible() ? ' ' + Place(bar) : " hidden") + '\n';
    }

    CZavuFrameWnd* m_pFrame = nullptr;
    CZavuToolBar m_bars[5];
};

// Seven panes with the ids 100 to 106, which can dock, float, become tabs of a group, go to the
// edge or be hidden. Many changes act on the holder, which is the tabbed group if the pane is in
// one and otherwise the pane itself.
class Panes : public Belonging {
public:
    using Pane = CZavuDockingControlBar;

    void Create(CZavuFrameWnd& frame) override {
        for (UINT number = 0; number < std::size(m_panes); ++number) {
            Pane& pane = m_panes[number];
            // The sides go round: panes 0 to 3 start at the left, right, top and bottom, and pane
            // 4 is at the left again.
            pane.CreateWithSize(u"Pane", &frame, CSize(150, 120), TRUE, 100 + number,
                                WS_CHILD | WS_VISIBLE | CBRS_FLOAT_MULTI | kSides[number % 4]);
            pane.EnableDocking(CBRS_ALIGN_ANY);
            frame.DockControlBar(&pane);
        }
    }
    void Change(Chance& chance) override {
        Pane& chosen = m_panes[chance(std::size(m_panes))];
        // In one case of three the whole group is moved, otherwise the pane alone is taken out of
        // it.
        Pane& pane = chance(3) == 0 ? HolderOf(chosen) : chosen;
        // A pane in a group is no target by itself; what docks there goes beside or into the whole
        // group.
        Pane& target = HolderOf(m_panes[chance(std::size(m_panes))]);
        // Null when the target is docked, or floats in a frame that takes no panes side by side.
        // Kind 1 then docks next to the target instead.
        auto* const frame = dynamic_cast<CZavuMultiMiniFrameWnd*>(target.GetParentMiniFrame());
        const DWORD side = kSides[chance(4)];
        // Kinds 7 and 8 float the pane. So do kind 6 for a pane outside a group and kind 4 for one
        // at the edge, as neither has anything else to do then.
        const int kind = chance(9);
        if (kind == 0) {
            pane.DockToFrameWindow(side, CRect(0, 0, 140, 110), 1, nullptr, -1, chance(2) == 0);
        } else if (kind == 1 && frame) {
            frame->InsertBeside(&pane, &target, side);
        } else if (kind == 1) {
            pane.DockNextToBar(&target, side);
        } else if (kind == 2) {
            // Makes the pane a tab together with the target.
            pane.DockToPane(&target, kDockByCommand);
        } else if ((kind == 3 || kind == 4) && m_bKeepsTabsTogether && chosen.GetParentTabbedBar()) {
            CZavuBaseTabWnd& tabs = *chosen.GetParentTabbedBar()->GetTabWnd();
            // The count includes hidden tabs, which cannot be made active; if one is drawn, this
            // change does nothing.
            if (const int tab = chance(tabs.GetTabCount()); tabs.IsTabVisible(tab)) {
                tabs.SetActiveTab(tab);
            }
        } else if (kind == 3) {
            // The holder, so that a group goes to the edge, and comes back, as a whole.
            HolderOf(chosen).ToggleAutoHide();
        } else if (kind == 4 && !chosen.IsAutoHideMode()) {
            chosen.ShowControlBar(!chosen.IsVisible(), FALSE, TRUE);
        } else if (kind == 5) {
            SendHome(chosen);
        } else if (kind == 6 && chosen.GetParentTabbedBar()) {
            chosen.GetParentTabbedBar()->DetachControlBar(&chosen);
        } else {
            pane.FloatControlBar(CRect(chance.OnScreen(), CSize(220, 180)));
        }
    }
    std::string Describe() override {
        std::string text;
        for (Pane& pane : m_panes) {
            // The last tab of a group looks like a pane.
            const CZavuBaseTabbedBar* const group = pane.GetParentTabbedBar();
            // A group of three tabs with two of them hidden has one visible tab, so its pane is
            // not described as a tab.
            const bool isTab = group && group->GetVisibleTabsNum() > 1;
            text += "pane " + std::to_string(pane.GetDlgCtrlID()) + (pane.GetParentMiniFrame() ? " floats" : "") +
                    (isTab ? " as a tab" : "") + (pane.IsAutoHideMode() ? " at the edge" : "") +
                    (pane.IsVisible() ? "" : " hidden") +
                    (pane.IsWindowVisible() && !pane.IsAutoHideMode() ? ' ' + Place(HolderOf(pane)) : "") + '\n';
        }
        return text;
    }
    void SendAllHome() {
        for (Pane& pane : m_panes) {
            SendHome(pane);
        }
    }

    /// In a frame that is too small for its panes, some have no size, and a pixel more or less is left to chance.
    bool HaveRoom() const {
        // Below this width or height a pane counts as squeezed, and `LeaveAndStartAgain` then does
        // not compare the next start.
        constexpr int kLeast = 12;
        return std::ranges::all_of(m_panes, [](const Pane& pane) {
            const CSize size = ScreenRectOf(pane.GetParentTabbedBar() ? pane.GetParentTabbedBar() : &pane).Size();
            // A pane that is out of sight or at the edge takes no room in the layout, so it does
            // not count.
            return !pane.IsWindowVisible() || pane.IsAutoHideMode() || std::min(size.cx, size.cy) >= kLeast;
        });
    }
    /// No tab of a group is hidden by itself, nor the group at the edge.
    bool m_bKeepsTabsTogether = false;

private:
    static Pane& HolderOf(Pane& pane) { return pane.GetParentTabbedBar() ? *pane.GetParentTabbedBar() : pane; }

    Pane m_panes[7];
};

// The frame itself, moved about on the screens; its text is its rectangle.
class MainWindow : public Belonging {
public:
    void Create(CZavuFrameWnd& frame) override { m_pFrame = &frame; }
    void Change(Chance& chance) override {
        // `OnScreen` leaves 100 pixels above for captions of floating bars. Taking 90 off lets the
        // frame itself come within 10 of the top.
        const CPoint corner = chance.OnScreen() - CSize(0, 90);
        const CSize room = CZavuGlobalUtils::GetWorkArea(corner).Size();
        // From 600 to 899 wide and from 500 to 699 high, but no larger than the work area at that
        // corner, because a larger window would be opened smaller after a restart.
        CRect place(corner,
                    CSize(std::min<int>(600 + chance(300), room.cx), std::min<int>(500 + chance(200), room.cy)));
        // A frame that reaches over the edge would be pushed in at the next start and so be
        // described differently. It is pushed in now instead.
        CZavuGlobalUtils::AdjustRectToWorkArea(place);
        m_pFrame->MoveWindow(place);
    }
    std::string Describe() override { return "frame " + Place(*m_pFrame) + '\n'; }

private:
    CZavuFrameWnd* m_pFrame = nullptr;
};

/// The menu bar, as its titles and menus are changed while customizing.
class Menus : public Belonging {
public:
    void Create(CZavuFrameWnd& frame) override {
        m_bar.Create(&frame);
        m_bar.EnableDocking(CBRS_ALIGN_ANY);
        frame.DockControlBar(&m_bar, AFX_IDW_DOCKBAR_TOP);
    }
    void Change(Chance& chance) override {
        // There is at least one title at any time, since the last one is not removed below;
        // `chance` could not choose from none.
        const int title = chance(m_bar.GetCount());
        // A reference cast, which throws if a title were not a menu button.
        auto& menu = dynamic_cast<CZavuToolbarMenuButton&>(*m_bar.GetButton(title));
        const int kind = chance(5);
        if (kind == 0 && m_bar.GetCount() > 1) {
            m_bar.RemoveButton(title);
        } else if (kind == 1) {
            // One more place than there are titles, so the copy can also go to the end.
            m_bar.InsertButtonCopy(menu, chance(m_bar.GetCount() + 1));
        } else if (kind == 2 && !menu.subItems.empty()) {
            menu.subItems.erase(menu.subItems.begin() + chance(static_cast<int>(menu.subItems.size())));
        } else if (kind == 3) {
            const auto command = static_cast<UINT>(50 + chance(20));
            // Commands from 50 to 69, appended to the menu as if dragged there.
            menu.subItems.push_back(std::make_unique<CZavuToolbarMenuButton>(command, nullptr, -1, u"&Dragged"));
        } else {
            // Also what happens when there is nothing to remove: the last title and an empty menu
            // are renamed around instead.
            menu.strText.Format(u"Title &%d", chance(10));
        }
        // The titles may have become wider, narrower, more or fewer, and the place of the bar is
        // part of the text.
        m_bar.RecalcLayout();
    }
    std::string Describe() override {
        std::string text = "menu bar " + Place(m_bar);
        for (const auto& title : m_bar.buttons) {
            text += Describe(dynamic_cast<const CZavuToolbarMenuButton&>(*title));
        }
        return text + '\n';
    }

private:
    // Goes down through the submenus: a dragged item with command 55 becomes " &Dragged 55 ()",
    // and the items of a menu stand between its brackets. So a wrong order or level is noticed as
    // well as a lost item.
    static std::string Describe(const CZavuToolbarMenuButton& item) {
        const CString& label = item.strText;
        std::string text = ' ' + std::string(label.GetString(), label.GetString() + label.GetLength()) + ' ' +
                           std::to_string(item.nCommandId) + " (";
        for (const auto& subItem : item.subItems) {
            text += Describe(*subItem);
        }
        return text + ')';
    }

    CZavuMenuBar m_bar;
};

class Shortcuts : public Belonging {
public:
    void Create(CZavuFrameWnd& frame) override { m_pFrame = &frame; }
    void Change(Chance& chance) override {
        // A table cannot be changed in place, so it is read into a list, changed there and set as
        // a new one.
        std::vector<ACCEL> entries = Read();
        // One change in three removes an entry, if there is one; the others add one, so the table
        // tends to grow.
        if (chance(3) == 0 && !entries.empty()) {
            entries.erase(entries.begin() + chance(static_cast<int>(entries.size())));
        } else {
            // Ctrl with a letter for a command from 0 to 8. The same key may be added twice, and
            // both entries have to come back.
            entries.push_back({FVIRTKEY | FCONTROL, static_cast<WORD>('A' + chance(26)), static_cast<WORD>(chance(9))});
        }
        SetAcceleratorTableCopy(nullptr, entries.data(), static_cast<int>(entries.size()), m_pFrame);
    }
    std::string Describe() override {
        std::string text = "shortcuts";
        // In the order of the table, so that counts too.
        for (const ACCEL& entry : Read()) {
            text += std::string(" ") + static_cast<char>(entry.key) + std::to_string(entry.cmd);
        }
        return text + '\n';
    }

private:
    std::vector<ACCEL> Read() const {
        const HACCEL table = m_pFrame->m_hAccelTable;
        // Without a buffer the call answers how many entries there are; the second call fills the
        // list, which must have that size by then.
        std::vector<ACCEL> entries(static_cast<std::size_t>(::CopyAcceleratorTable(table, nullptr, 0)));
        ::CopyAcceleratorTable(table, entries.data(), static_cast<int>(entries.size()));
        return entries;
    }

    CZavuKeyboardManager m_manager;
    CZavuFrameWnd* m_pFrame = nullptr;
};

/// What the page "Options" offers.
class Options : public Belonging {
public:
    /// As they are in a program that has just started.
    Options() {
        // These settings are static and outlive a session in this process. Without going back to
        // the usual values, the next session would find the last one's still set, and the test
        // would pass although nothing had been loaded.
        for (const auto& [option, usual] : m_options) {
            option = usual;
        }
        CZavuToolBar::ApplyGlobalSizes(FALSE);
        CZavuVisualManager::GetInstance()->SetBarLookFlag(FALSE);
        CZavuToolBar::commandUsage.ClearCounts();
    }
    void Create(CZavuFrameWnd&) override {}
    void Change(Chance& chance) override {
        // Three changes that need a call of their own, then one for each option in the table: with
        // six options, kinds 0 to 8.
        const int kind = chance(static_cast<int>(std::size(m_options)) + 3);
        if (kind == 0) {
            CZavuToolBar::ApplyGlobalSizes(!CZavuToolBar::bLargeIcons);
        } else if (kind == 1) {
            CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
            look.SetBarLookFlag(!look.m_bBarLook);
        } else if (kind == 2) {
            // Counts one more use of command 50, whose count is part of the text.
            CZavuToolBar::AddCommandUsage(50);
        } else {
            // Kind 3 is the first option of the table and kind 8 the last.
            BOOL& option = m_options[kind - 3].option;
            option = !option;
        }
    }
    std::string Describe() override {
        std::string text = "options " + std::to_string(CZavuToolBar::bLargeIcons) +
                           std::to_string(CZavuVisualManager::GetInstance()->m_bBarLook);
        for (const auto& each : m_options) {
            text += std::to_string(each.option);
        }
        return text + " used " + std::to_string(CZavuToolBar::commandUsage.GetCommandCount(50)) + '\n';
    }

private:
    // Each entry refers to the library's own variable, so writing to it changes the setting itself
    // although the table is const.
    static inline const struct {
        BOOL& option;
        // For the shortcut keys it is whatever value the library had when this table was
        // initialised, before a session could change it.
        BOOL usual;
    } m_options[] = {{CZavuToolBar::bShowTooltips, TRUE},
                     {CZavuToolBar::bShowShortcutKeys, CZavuToolBar::bShowShortcutKeys},
                     {CZavuMenuBar::bRecentlyUsedMenus, TRUE},
                     {CZavuMenuBar::bShowAllMenusDelay, TRUE},
                     {CZavuPopupMenu::animationType, CZavuPopupMenu::animNone},
                     {CZavuPopupMenu::bMenuShadows, TRUE}};
};

/// From a program's start to its end.
class Session {
public:
    /// Each user has settings of his own, none at the first start.
    explicit Session(int user) {
        // The test's name and the user's number make the key, so neither tests nor users find each
        // other's settings.
        const std::string test = testing::UnitTest::GetInstance()->current_test_info()->name();
        CString key;
        key.Format(u"%s %d", CString(test.c_str()).GetString(), user);
        m_program.SetRegistryKey(key);
        m_program.m_pMainWnd = &m_frame;
        // Creates the window, and with it, in `OnCreate`, the belongings. They have to exist by
        // the time the saved state is loaded into them.
        m_frame.LoadFrame(kFrameResource);
        m_frame.ShowWindow(m_program.m_nCmdShow);
        user::Pump();
    }
    /// The user closes the frame.
    ~Session() {
        // Sent, not posted: the frame has saved its state and lost its window when this returns,
        // while the members are still there.
        m_frame.SendMessage(WM_CLOSE);
        user::Pump();
    }

    CZavuFrameWnd& GetFrame() { return m_frame; }
    // Does what closing does for the settings, but the window stays, so a test can go on from the
    // state that it has saved.
    void Save() { m_frame.GetFrameImpl().OnCloseFrame(); }
    /// Nothing is saved any more.
    void Abort() { m_frame.DestroyWindow(); }

    enum class Part { Places, All };

    void Change(Chance& chance, Part part) {
        const std::span all(m_belongings);
        // Relies on the order of `m_belongings`: window, toolbars and panes come first.
        const auto changed = part == Part::Places ? all.first(3) : all;
        changed[static_cast<std::size_t>(chance(static_cast<int>(changed.size())))]->Change(chance);
        user::Pump();
    }
    std::string Describe() {
        std::string text;
        for (Belonging* const belonging : m_belongings) {
            text += belonging->Describe();
        }
        return text;
    }

    // Toolbars first, then panes. The order affects where things end up, so both sessions that are
    // compared must go through here.
    void SendAllHome() {
        toolBars.SendAllHome();
        panes.SendAllHome();
        user::Pump();
    }

    MainWindow window;
    ToolBars toolBars;
    Panes panes;

private:
    Menus m_menus;
    Shortcuts m_shortcuts;
    Options m_options;
    // Pointers to the members above, created, changed and described in this order. A session can
    // therefore not be copied or moved.
    Belonging* const m_belongings[6] = {&window, &toolBars, &panes, &m_menus, &m_shortcuts, &m_options};

    class Frame : public CZavuFrameWnd {
    public:
        explicit Frame(Session& session) : m_session(session) {}
        // The frame is a member of the session, so it must not delete itself as the MFC default
        // does.
        void PostNcDestroy() override {}

    protected:
        int OnCreate(LPCREATESTRUCT create) {
            // Nothing can dock unless the window exists; -1 makes the creation fail.
            if (CZavuFrameWnd::OnCreate(create) == -1) {
                return -1;
            }
            // Docking at the sides and hiding at the edges have to be enabled before the
            // belongings create their bars and dock them.
            EnableDocking(CBRS_ALIGN_ANY);
            EnableAutoHideBars(CBRS_ALIGN_ANY);
            for (Belonging* const belonging : m_session.m_belongings) {
                belonging->Create(*this);
            }
            return 0;
        }
        DECLARE_MESSAGE_MAP()

    private:
        Session& m_session;
    };

    // Declared before the frame, so program and workspace are there when it is constructed and
    // until it is destroyed.
    CWinApp m_program{u"Restart"};
    CZavuAppWorkspace m_workspace;
    // The last member, so it is destroyed first, while the belongings it points to still exist.
    Frame m_frame{*this};
};

BEGIN_MESSAGE_MAP(Session::Frame, CZavuFrameWnd)
ON_WM_CREATE()
END_MESSAGE_MAP()

class RestartTest : public testing::Test {
protected:
    RestartTest() {
        controls::RegisterStandardControls();
        // A pane that still slides would be described somewhere on its way.
        Panes::Pane::m_bDisableAnimation = true;
    }
    void Change(Session& session, Session::Part part) {
        for (int change = 0; change < kChangesBetween; ++change) {
            session.Change(chance, part);
        }
    }
    void LeaveAndStartAgain(Session::Part part) {
        std::string left;
        for (int start = 0; start < kRestarts; ++start) {
            // Starts 0, 1 and 2 are those of user 0, and start 3 is the first of user 1.
            Session session(start / kStartsOfAUser);
            // The first start of a user has nothing to be compared with, and neither has one after
            // a frame without enough room, for which `left` is empty.
            if (start % kStartsOfAUser > 0 && !left.empty()) {
                ASSERT_EQ(session.Describe(), left) << "start " << start;
            }
            Change(session, part);
            // Taken last, just before the session ends and the frame saves its state on closing.
            left = session.panes.HaveRoom() ? session.Describe() : "";
        }
    }

    // A fixed seed, and one sequence for the whole test: each start goes on where the last one
    // stopped.
    Chance chance{1};
};

TEST_F(RestartTest, BarsPanesAndTabsAreWhereTheyWere) {
    // Draws from window, toolbars and panes alone, so that all the changes go into places; the
    // text still covers everything.
    LeaveAndStartAgain(Session::Part::Places);
}

TEST_F(RestartTest, WithMenusShortcutsAndOptionsEverythingIsAsItWas) {
    // Changes may now meet any of the six belongings, so each has fewer of them, but they act
    // together.
    LeaveAndStartAgain(Session::Part::All);
}

TEST_F(RestartTest, AMaximizedWindowKeepsItsNormalSize) {
    constexpr CRect kNormal(60, 70, 660, 570);
    for (int start = 0; start < 3; ++start) {
        Session session(-1);
        CZavuFrameWnd& frame = session.GetFrame();
        // The first start has no settings and opens normally; the two after it must open
        // maximized, as the window was left.
        EXPECT_EQ(frame.IsZoomed() != FALSE, start > 0);
        frame.ShowWindow(SW_RESTORE);
        user::Pump();
        if (start > 0) {
            // On the first start the normal place has not been set yet, so there is nothing to
            // compare.
            EXPECT_EQ(ScreenRectOf(&frame), kNormal);
        }
        frame.MoveWindow(kNormal);
        // Maximized after the move, so the session ends with a normal rectangle that differs from
        // the one on the screen.
        frame.ShowWindow(SW_SHOWMAXIMIZED);
        user::Pump();
    }
}

TEST_F(RestartTest, WhatFloatsGoesHomeAsWithoutARestart) {
    // Few, so that the frame keeps enough room for its panes; here `HaveRoom` is not asked.
    constexpr int kFewChanges = 4;
    for (int user = 0; user < kRestarts / 2; ++user) {
        std::string home;
        {
            Session session(user);
            // The same place and size for each user, and the window is not moved afterwards, so
            // what differs comes from the bars and panes.
            session.GetFrame().MoveWindow(5, 30, 790, 740);
            // Must be set before the changes: kinds 3 and 4 then choose a tab of a group instead
            // of hiding or moving it.
            session.panes.m_bKeepsTabsTogether = true;
            for (int change = 0; change < kFewChanges; ++change) {
                // Called on the two directly rather than through the session, which would also
                // move the window.
                session.toolBars.Change(chance);
                session.panes.Change(chance);
                user::Pump();
            }
            // Saved while things still float; what follows is the reference and must not get into
            // the settings.
            session.Save();
            session.SendAllHome();
            home = session.Describe();
            // Closing would save again and overwrite the floating state with the one where all are
            // home.
            session.Abort();
        }
        // The same user again, who finds what was saved before the way home. The first session has
        // ended by now, as two programs cannot run at once in this process.
        Session session(user);
        // The state before the way home, shown on failure: it tells whether loading went wrong or
        // the docking after it.
        const std::string before = session.Describe();
        session.SendAllHome();
        ASSERT_EQ(session.Describe(), home) << "user " << user << '\n' << before;
    }
}

}  // namespace
