/*
 * Drives an MDI frame through its modes (free windows, one strip of tabs, groups of tabs) and
 * checks what the user then sees: tabs, window places and the keyboard focus. Tests open documents
 * by letter, send input or window messages, and let Pump handle what is pending. Tabs() sums up
 * the result: brackets mark the active tab of a strip, a bar separates groups and a star follows
 * the active group, so "b[c]|[a]*" is two groups with a in the active one. Other tests turn
 * docking panes into documents and back, reload saved layouts or put their own taskbar in place.
 */
#include <array>
#include <functional>
#include <random>

#include "platform/app/controls/Edit.h"
#include "tests/hands/Keyboard.h"
#include "tests/uilib/foundation/Records.h"
#include "tests/uilib/frames/Workspace.h"
#include "tools/gallery/AllLooks.h"
#include "uilib/controls/tips/InplaceToolTipCtrl.h"
#include "uilib/docking/autohide/AutoHideToolBar.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/markers/SmartDockingManager.h"
#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/frames/mdi/Taskbar.h"
#include "uilib/frames/preview/PrintPreviewView.h"
#include "uilib/toolbars/buttons/ToolbarSystemMenuButton.h"
#include "uilib/toolbars/menus/ContextMenuManager.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

using namespace docking;
using namespace user;
using MDITest = Workspace;

// The rectangle is in the tab window's own coordinates, so the result suits input sent to that
// same window. For screen input it has to be converted first.
CPoint MiddleOfTab(const CZavuTabWnd& tabs, int tab) {
    CRect rect;
    tabs.GetTabRect(tab, rect);
    return rect.CenterPoint();
}

/// Both points are the window's.
void Drag(const CWnd& window, CPoint from, CPoint to) {
    Press(window, from);
    // There are two moves with different points, so a drag that begins only with the first move
    // still gets one at the exact target before the release.
    Mouse(window, to + CSize(1, 0));
    Mouse(window, to);
    Release(window, to);
}

/// "P", at the frame's left edge.
void DockPane(CZavuMDIFrameWnd& frame, CZavuDockingControlBar& pane, DWORD controlBarStyle = kBarStyleOfPanes) {
    // Every pane made here gets the control ID 77. A test that puts two of them into one frame
    // must give the second another ID, because the frame looks its panes up by it.
    pane.CreatePane(u"P", &frame, CRect(0, 0, 150, 150), TRUE, 77, WS_CHILD | WS_VISIBLE | CBRS_LEFT, kRegularTabs,
                    controlBarStyle);
    pane.EnableDocking(CBRS_ALIGN_ANY);
    frame.DockControlBar(&pane);
}

TEST_F(MDITest, TabsFollowTheirDocumentsInBothModes) {
    for (const bool groups : {false, true}) {
        // One expectation serves both modes: the star marks the active group, so with plain tabs
        // it is an empty string.
        const std::string star = groups ? "*" : "";
        // The second round goes straight from tabs to groups. It starts without children, since
        // the first round ends by closing them all.
        groups ? client.SwitchMDITabGroups(TRUE, options) : client.SwitchMDITabs(TRUE, options);
        Open(u"abcd");
        EXPECT_EQ(Tabs(), "abc[d]" + star);
        CZavuTabWnd& tabs = groups ? *client.GetGroups().front() : client.GetMDITabs();
        Click(tabs, MiddleOfTab(tabs, 1));
        EXPECT_EQ(Tabs(), "a[b]cd" + star);
        Child(u"a")->SendMessage(WM_CLOSE);
        EXPECT_EQ(Tabs(), "[b]cd" + star);
        // Going backwards from the first tab wraps round to the last: "[b]cd" becomes "bc[d]".
        Keys({VK_CONTROL, VK_SHIFT, VK_F6});
        EXPECT_EQ(Tabs(), "bc[d]" + star);
        Child(u"c")->GetActiveDocument()->SetTitle(u"&");
        // A hidden child has no tab. Shown again, it doesn't return to its old place but is added
        // at the end and becomes active: "&[d]" turns into "&d[b]".
        Child(u"b")->ShowWindow(SW_HIDE);
        Pump();
        EXPECT_EQ(Tabs(), "&[d]" + star);
        Child(u"b")->ShowWindow(SW_SHOW);
        Pump();
        EXPECT_EQ(Tabs(), "&d[b]" + star);
        ::DestroyWindow(*Child(u"b"));
        // The child went without a WM_CLOSE, so this covers destruction alone. The tab has to be
        // gone at once, without a Pump.
        EXPECT_EQ(Tabs(), "&[d]" + star);
        client.CloseAllChildren();
        EXPECT_EQ(Tabs(), "");
    }
}

TEST_F(MDITest, APressOnATipIsOneOnTheDocumentBelow) {
    Open(u"ab");
    CZavuMDIChildWnd* const below = Child(u"a");
    below->MoveWindow(0, 0, 200, 200);
    Child(u"b")->MoveWindow(220, 0, 200, 200);
    CZavuInplaceToolTipCtrl tip;
    tip.Create(below->GetActiveView());
    // The centre is (70, 90) in a, here as a screen point. The press comes 10 pixels further in
    // both directions, inside the tip of 60 by 20 and above the document.
    const CPoint place = ToScreen(below, CRect(40, 80, 100, 100)).CenterPoint();
    const auto press = [&](desktop::MouseButton button) {
        tip.Deactivate();
        tip.Track(CRect(place, CSize(60, 20)), u"A text that is longer than the item");
        // No window is named, only a place on the screen, so the press meets the tip that lies
        // there and not the document directly.
        user::Click(nullptr, place + CSize(10, 10), button);
        EXPECT_FALSE(tip.IsWindowVisible());
    };
    for (const auto button : {desktop::MouseButton::Left, desktop::MouseButton::Right}) {
        frame->MDIActivate(Child(u"b"));
        press(button);
        EXPECT_EQ(ActiveTitle(), u"a");
        EXPECT_TRUE(below->IsChild(CWnd::GetFocus()));
        // A dialog blocks the frame.
        frame->MDIActivate(Child(u"b"));
        frame->EnableWindow(FALSE);
        // The tip has to go even now, but a disabled frame must not change its document: b stays
        // active.
        press(button);
        EXPECT_EQ(ActiveTitle(), u"b");
        frame->EnableWindow(TRUE);
    }
}

/// The program's first page, for example.
class StayingChild : public CZavuMDIChildWnd {
    // The document template creates its child windows from their runtime class, which needs
    // dynamic creation.
    DECLARE_DYNCREATE(StayingChild)

protected:
    // Swallowing WM_CLOSE makes the window outlast every request to close it. DestroyWindow
    // doesn't send that message, so the child still goes when its frame is destroyed.
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        return message == WM_CLOSE ? 0 : CZavuMDIChildWnd::WindowProc(message, wParam, lParam);
    }
};
IMPLEMENT_DYNCREATE(StayingChild, CZavuMDIChildWnd)

TEST_F(MDITest, ADocumentThatClosesBehindAnotherLeavesTheKeyboardWhereItIs) {
    CZavuDockingControlBar pane;
    DockPane(*frame, pane);
    CEdit field;
    field.Create(WS_CHILD | WS_VISIBLE, CRect(0, 30, 90, 50), &pane, 1);
    for (const bool groups : {false, true}) {
        groups ? client.SwitchMDITabGroups(TRUE, options) : client.SwitchMDITabs(TRUE, options);
        // In the second round b is still open from the first. The expectation has room for one b,
        // so opening it again must not add a second tab.
        Open(u"ab");
        // The keyboard is now in the pane, outside both documents, and a is not the active one.
        // Closing a therefore gives no reason to move the focus.
        Click(field);
        Child(u"a")->SendMessage(WM_CLOSE);
        EXPECT_EQ(CWnd::GetFocus(), &field) << groups;
        EXPECT_EQ(Tabs(), groups ? "[b]*" : "[b]");
    }
}

TEST_F(MDITest, WhoComesToADocumentFromAnotherWindowEntersItsFieldOnce) {
    class Field : public CEdit {
    public:
        int timesEntered = 0;

    private:
        LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
            // The comparison counts as 0 or 1, so the sum grows with each WM_SETFOCUS. The message
            // still goes on to the edit control.
            timesEntered += message == WM_SETFOCUS;
            return CEdit::WindowProc(message, wParam, lParam);
        }
    };
    client.SwitchMDITabs(TRUE, options);
    Open(u"ab");
    Field field;
    // The field lies inside a's view, so activating a has to hand the keyboard on to it.
    field.Create(WS_CHILD | WS_VISIBLE | WS_TABSTOP, CRect(0, 0, 90, 20), Child(u"a")->GetActiveView(), 1);
    CWnd other;
    other.CreateEx(0, AfxRegisterWndClass(0), u"Other", WS_POPUP | WS_VISIBLE, CRect(800, 0, 900, 50), nullptr, 0);
    // The counter is not reset between rounds: it must be 1 after the first and 2 after the
    // second. An activation that set the focus twice would already show 2 in the first round.
    for (int times = 1; times < 3; ++times) {
        frame->MDIActivate(Child(u"b"));
        // The keyboard leaves the frame altogether before a is activated, so the activation has to
        // bring it back from a foreign window.
        other.SetActiveWindow();
        frame->MDIActivate(Child(u"a"));
        EXPECT_EQ(CWnd::GetFocus(), &field);
        EXPECT_EQ(field.timesEntered, times);
    }
    other.DestroyWindow();
}

TEST_F(MDITest, ClosingAllLeavesOutWhatNeverClosesAndEndsAtACancel) {
    client.SwitchMDITabs(TRUE, options);
    Open(u"abc");
    // The template belongs to the program once it has been added, so the test doesn't delete it.
    auto* const pages =
        new CMultiDocTemplate(0, RUNTIME_CLASS(Letter), RUNTIME_CLASS(StayingChild), RUNTIME_CLASS(LetterView));
    program.AddDocTemplate(pages);
    pages->OpenDocumentFile(u"S");
    // Unsaved changes make b ask before it closes, and here that ends in a cancel. Closing runs
    // from the last document to the first: S stays, c closes, b refuses and a is not reached,
    // which leaves "ab[S]".
    Child(u"b")->GetActiveDocument()->SetModifiedFlag();
    client.CloseAllChildren();
    EXPECT_EQ(Tabs(), "ab[S]");
    Child(u"b")->GetActiveDocument()->SetModifiedFlag(FALSE);
    client.CloseAllChildren();
    EXPECT_EQ(Tabs(), "[S]");
}

TEST_F(MDITest, ADoubleClickOnTheCloseButtonOfAGroupClosesOneDocument) {
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"abc");
    // TRUE puts the new group beside the old one, FALSE below it. The active tab c moves into the
    // new group.
    ASSERT_TRUE(client.SplitGroup(client.GetActiveGroup(), TRUE));
    Pump();
    ASSERT_EQ(Tabs(), "a[b]|[c]*");
    // The search starts with the rectangle of the whole group, so the first button is measured
    // against the group's right edge.
    CRect button = ScreenRectOf(client.GetGroups().back());
    // The strip's last button. With its group it goes to the place of the next one.
    for (HWND child = ::GetTopWindow(*client.GetGroups().back()); child; child = ::GetWindow(child, GW_HWNDNEXT)) {
        const CWnd& window = *CWnd::FromHandle(child);
        if (dynamic_cast<const CZavuTabButton*>(&window) && window.IsWindowVisible()) {
            // A visible button takes over if it ends no more than 20 pixels left of the best one
            // so far. With a group that ends at 700, a button ending at 660 is passed over and one
            // ending at 690 is taken.
            button = ScreenRectOf(&window).right >= button.right - 20 ? ScreenRectOf(&window) : button;
        }
    }
    CPoint point = button.CenterPoint();
    frame->ScreenToClient(&point);
    // The input goes to the frame because the button doesn't outlast the first click: c closes,
    // and its group ends with it. The second click falls on whatever lies there then and must not
    // close b.
    DoubleClick(*frame, point);
    Pump();
    EXPECT_EQ(Tabs(), "a[b]*");
}

TEST_F(MDITest, WindowsGetFramesAndPlacesBackAfterGroups) {
    Open(u"abc");
    const CRect place = RectInParent(Child(u"b"));
    client.SwitchMDITabGroups(TRUE, options);
    // Free windows get their tabs in the order in which they lie, front first: c was opened last,
    // so it leads.
    EXPECT_EQ(Tabs(), "[c]ba*");
    // In a group the child has no border or caption, so its client area is as large as its window.
    EXPECT_EQ(ClientRectOf(Child(u"b")).Size(), ScreenRectOf(Child(u"b")).Size());
    // Hidden while in groups, a has no tab when the mode ends. It must get its caption back all
    // the same, as is checked below.
    Child(u"a")->ShowWindow(SW_HIDE);
    Pump();
    client.SwitchMDITabGroups(FALSE, options);
    EXPECT_EQ(RectInParent(Child(u"b")), place);
    EXPECT_TRUE(Child(u"a")->GetStyle() & WS_CAPTION);
    Child(u"c")->SendMessage(WM_CLOSE);
    client.SwitchMDITabGroups(TRUE, options);
    // With a hidden and c closed, b is the one child left to get a tab.
    EXPECT_EQ(Tabs(), "[b]*");
}

TEST_F(MDITest, InGroupsNoDocumentCoversItsTabs) {
    Open(u"abc");
    // The order matters: a window that is minimized while maximized goes back to maximized when it
    // is restored. Leaving the minimized state is therefore not enough, and the switch has to end
    // both.
    for (const int command : {SW_MAXIMIZE, SW_MINIMIZE}) {
        Child(u"b")->ShowWindow(command);
    }
    client.SwitchMDITabGroups(TRUE, options);
    EXPECT_FALSE(Child(u"b")->IsZoomed());
    EXPECT_EQ(ClientRectOf(Child(u"b")).Size(), ClientRectOf(Child(u"c")).Size());
}

TEST_F(MDITest, DraggingSplitsResizesAndJoinsGroups) {
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"abc");
    CZavuTabWnd& first = *client.GetGroups().front();
    const CRect all = ClientRectOf(&client);
    // The target lies left of the group, where the drag makes no new one. What remains is the
    // effect of the press: a becomes active.
    Drag(first, MiddleOfTab(first, 0), CPoint(-15, 100));
    EXPECT_EQ(Tabs(), "[a]bc*");
    Press(first, MiddleOfTab(first, 0));
    Mouse(first, CPoint(all.right - 10, 100));
    // Escape ends the drag while the button is still down, so the release that follows must not
    // split anything.
    Keys({VK_ESCAPE});
    Release(first, CPoint(all.right - 10, 100));
    EXPECT_EQ(Tabs(), "[a]bc*") << "the user has thought better of it";
    // The same target without Escape: 10 pixels from the right edge a gets a group of its own
    // there.
    Drag(first, MiddleOfTab(first, 0), CPoint(all.right - 10, 100));
    ASSERT_EQ(Tabs(), "b[c]|[a]*");
    // Now a is alone in the last group. There is nothing to split off and no group after it, which
    // leaves the move to the previous one.
    EXPECT_EQ(client.GetTabMenuAllowedCommands(), CZavuMainClientAreaWnd::CanMoveToPrevious);
    CZavuTabWnd& second = *client.GetGroups().back();
    EXPECT_EQ(ScreenRectOf(&second).Width(), all.Width() / 2);

    // The last 2 pixels at a group's right edge can be pulled to resize it. The target x = 5 is
    // far too narrow, so the group stops near the least size, with 8 pixels of tolerance.
    Drag(first, CPoint(ClientRectOf(&first).right - 2, 100), CPoint(5, 100));
    EXPECT_NEAR(ScreenRectOf(&first).Width(), client.m_nMinGroupSize, 8);
    Drag(first, CPoint(ClientRectOf(&first).right - 2, 100), CPoint(450, 100));
    EXPECT_NEAR(ScreenRectOf(&first).Width(), 450, 8);
    frame->RecalcLayout();
    const CRect settled = RectInParent(&first);
    // A second layout without any change must leave the sizes alone, or they would creep with
    // every pass.
    frame->RecalcLayout();
    EXPECT_EQ(RectInParent(&first), settled);
    EXPECT_EQ(RectInParent(&first) | RectInParent(&second), all);

    Child(u"a")->MDIActivate();
    // From the last group the next document is the first one of the first group, so the order
    // wraps round across groups.
    Keys({VK_CONTROL, VK_F6});
    EXPECT_EQ(Tabs(), "[b]c*|[a]");
    // The points are those of the second group, so x = -150 lies to its left, on the strip of the
    // first group.
    Drag(second, MiddleOfTab(second, 0), CPoint(-150, MiddleOfTab(first, 0).y));
    EXPECT_EQ(Tabs(), "bc[a]*");
    // The second group ended with its last tab, so its reference must not be used from here on.
    EXPECT_EQ(RectInParent(&first), all);
    // A group without neighbours has no edge to pull.
    EXPECT_EQ(first.GetResizeMode(), CZavuTabWnd::ResizeNone);
}

TEST_F(MDITest, ADraggedTabShowsThatItWillJoinAGroupTooNarrowToBeSplit) {
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"abc");
    client.SplitGroup(client.GetActiveGroup(), TRUE);
    Pump();
    const CZavuTabWnd& narrow = *client.GetGroups().front();
    const CZavuTabWnd& other = *client.GetGroups().back();
    Drag(narrow, CPoint(ClientRectOf(&narrow).right - 2, 100), CPoint(5, 100));
    // Below twice the least size there is no room for two groups, so a tab dragged here can only
    // join. The rest of the test depends on it.
    ASSERT_LT(ScreenRectOf(&narrow).Width(), 2 * client.m_nMinGroupSize);

    // One pixel of the narrow group's page, 2 from its left edge and 50 down. It is read from the
    // screen, since a DC without a window covers the whole of it.
    const CPoint edge = ToScreen(&narrow, narrow.GetWndArea()).TopLeft() + CSize(2, 50);
    const auto seen = [edge] { return CClientDC(nullptr).GetPixel(edge); };
    const COLORREF before = seen();
    // The centre of the narrow group's strip in the coordinates of the other group. As the narrow
    // one lies to the left, x is negative; it travels as 16 bits in the message below, where -30
    // is 0xFFE2, and has to be read as a signed number.
    const CPoint strip =
        ToClient(&other, ScreenRectOf(&narrow)).TopLeft() + CSize(ClientRectOf(&narrow).Width() / 2, 8);
    Press(other, MiddleOfTab(other, 0));
    // As the tabs tell it: without a real screen the frame's own window would take the next move.
    client.SendMessage(ROVA_ON_TABGROUPMOUSEMOVE, MK_LBUTTON, MAKELPARAM(strip.x, strip.y));
    EXPECT_NE(seen(), before) << "no frame around the group's page";
    Release(other, strip);
    // The frame around the page must be wiped off again once the tab has been dropped.
    EXPECT_EQ(seen(), before);
    // The dragged tab was the only one of its group, so that group ends as the tab joins the
    // narrow one.
    EXPECT_EQ(client.GetGroups().size(), 1U) << Tabs();
}

TEST_F(MDITest, NoGroupIsSplitWhereTwoDoNotFit) {
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"abc");
    client.SplitGroup(client.GetActiveGroup(), FALSE);
    Pump();
    CZavuTabWnd& upper = *client.GetGroups().front();
    // This makes the upper group 20 pixels too low for two: with a least size of 40 it gets a
    // height of about 60.
    Drag(upper, CPoint(100, ClientRectOf(&upper).bottom - 2), CPoint(100, 2 * client.m_nMinGroupSize - 20));
    const std::string before = Tabs();
    // Two tabs are needed here: a lone one could not be split off anyway, and the check below
    // would then prove nothing.
    ASSERT_EQ(upper.GetTabCount(), 2);
    // Close to the lower edge a drop would add a group below if there were room.
    Drag(upper, MiddleOfTab(upper, 0), CPoint(200, ClientRectOf(&upper).bottom - 5));
    EXPECT_EQ(client.GetGroups().size(), 2U) << Tabs() << " before " << before;
    // The allowed commands are those for the active group, so the upper one is activated first.
    // The menu and SplitGroup must agree with what the drag did.
    client.ActivateChildTab(upper.GetActiveWnd()->m_hWnd);
    EXPECT_FALSE(client.GetTabMenuAllowedCommands() & CZavuMainClientAreaWnd::CanAddGroupBelow);
    EXPECT_FALSE(client.SplitGroup(&upper, FALSE));
}

TEST_F(MDITest, AGroupEndsWithItsLastDocumentUnlessItIsToBeReused) {
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"a");
    // Counts the tab windows that exist below the client area instead of asking GetGroups, so an
    // empty one kept for later is noticed too.
    const auto countGroups = [&] {
        int groups = 0;
        for (const CWnd* child = client.GetWindow(GW_CHILD); child; child = child->GetWindow(GW_HWNDNEXT)) {
            groups += dynamic_cast<const CZavuTabWnd*>(child) != nullptr;
        }
        return groups;
    };
    for (const bool isReused : {false, true}) {
        options.bReuseGroupWnds = isReused;
        // The changed option takes effect when it is handed over again, even though the mode stays
        // the same.
        client.SwitchMDITabGroups(TRUE, options);
        Open(u"b");
        client.SplitGroup(client.GetActiveGroup(), TRUE);
        // The handle is kept, not the object, because without reuse the group is gone by the time
        // of the comparison.
        const HWND group = client.GetGroups().back()->m_hWnd;
        Child(u"b")->SendMessage(WM_CLOSE);
        Pump();
        // The flag counts as 0 or 1: one group window without reuse, and two with it, of which one
        // is empty.
        EXPECT_EQ(countGroups(), 1 + isReused);
        Open(u"b");
        client.SplitGroup(client.GetActiveGroup(), TRUE);
        EXPECT_EQ(client.GetGroups().back()->m_hWnd == group, isReused);
        Child(u"b")->SendMessage(WM_CLOSE);
        Pump();
    }
}

/// Takes room from whatever lies beside its bars.
class TallLook : public CZavuVisualManager {
    DECLARE_DYNCREATE(TallLook)

public:
    CSize GetButtonExtraBorder() override { return {0, 7}; }
    int GetAutoHideButtonMargin() override { return 9; }
};
IMPLEMENT_DYNCREATE(TallLook, CZavuVisualManager)

TEST_F(MDITest, PanesAndGroupsHaveTheirSizesAgainWhenALookComesBack) {
    // Three panes stand in one column at the left, a fourth hides itself at the right, and two
    // groups lie one above the other. Each look may ask for other margins, so all of these places
    // move. Going back to a look must give exactly the places it had before, or rounding losses
    // would add up with each change.
    CZavuToolBar bar;
    bar.Create(frame);
    bar.InsertButtonCopy(CZavuToolbarButton(ID_FILE_NEW, -1, u"New"));
    bar.EnableDocking(CBRS_ALIGN_ANY);
    frame->DockControlBar(&bar);
    std::array<CZavuDockingControlBar, 3> panes;
    for (UINT id = 77; CZavuDockingControlBar & pane : panes) {
        pane.CreatePane(u"P", frame, CRect(0, 0, 150, 90), TRUE, id++, WS_CHILD | WS_VISIBLE | CBRS_LEFT);
        pane.EnableDocking(CBRS_ALIGN_ANY);
    }
    panes[0].DockToFrameWindow(CBRS_ALIGN_LEFT);
    // Each pane docks below the one before, so all three share the height of one column and a
    // change in height reaches every one of them.
    panes[1].DockNextToBar(&panes[0], CBRS_ALIGN_BOTTOM);
    panes[2].DockNextToBar(&panes[1], CBRS_ALIGN_BOTTOM);
    CZavuDockingControlBar hidden;
    hidden.CreatePane(u"Hidden", frame, CRect(0, 0, 150, 90), TRUE, 90, WS_CHILD | WS_VISIBLE | CBRS_RIGHT);
    hidden.EnableDocking(CBRS_ALIGN_ANY);
    hidden.DockToFrameWindow(CBRS_ALIGN_RIGHT);
    // The frame has to allow hiding at that edge before the pane is told to do so.
    frame->EnableAutoHideBars(CBRS_ALIGN_RIGHT);
    hidden.ToggleAutoHide();
    // The pane takes time to slide away. Waiting for both its bar and its disappearance keeps
    // half-finished places out of the comparison.
    ASSERT_TRUE(WaitFor([&] { return hidden.GetAutoHideToolBar() && !IsShown(&hidden); }));
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"ab");
    client.SplitGroup(client.GetActiveGroup(), FALSE);
    Pump();
    CZavuTabWnd& upper = *client.GetGroups().front();
    Drag(upper, CPoint(100, ClientRectOf(&upper).bottom - 2), CPoint(100, 133));

    // Gives the rectangles in a fixed order: the panes, the groups, then the bar of the hidden
    // pane. Pending messages are handled first, so the layout is complete.
    const auto places = [&] {
        Pump();
        std::vector<CRect> rects;
        for (const CZavuDockingControlBar& pane : panes) {
            rects.push_back(RectInParent(&pane));
        }
        for (const CZavuTabWnd* const group : client.GetGroups()) {
            rects.push_back(RectInParent(group));
        }
        rects.push_back(RectInParent(hidden.GetAutoHideToolBar()));
        return rects;
    };
    const auto choose = [](int look) {
        // The number kLooks itself stands for TallLook, one past the looks of the gallery. The
        // cast gives both branches the type void.
        look < kLooks ? static_cast<void>(ChooseLook(look))
                      : CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(TallLook));
    };
    std::vector<std::vector<CRect>> first;
    // The upper bound is included, so that TallLook gets its entry as well.
    for (int look = 0; look <= kLooks; ++look) {
        choose(look);
        first.push_back(places());
    }
    EXPECT_NE(first.front(), first.back());
    // In another order, so that each follows another than before.
    for (int step = 0; step < 2 * kLooks; ++step) {
        // Steps of 7 mix the order. If there were 10 looks in all, it would go 0, 7, 4, 1, 8, 5
        // and so on, and a look would no longer follow its former neighbour.
        const int look = step * 7 % (kLooks + 1);
        choose(look);
        EXPECT_EQ(places(), first[look]) << look;
    }
    // What the user moves meanwhile stays.
    choose(kLooks);
    Drag(upper, CPoint(100, ClientRectOf(&upper).bottom - 2), CPoint(100, 210));
    const auto moved = places();
    choose(0);
    choose(kLooks);
    EXPECT_EQ(places(), moved);
    // Without this the test could pass although the drag had moved nothing.
    EXPECT_NE(moved, first[kLooks]);
    // The look belongs to the whole program and not to this frame. Left as it is, TallLook would
    // stay for the tests that run later.
    CZavuVisualManager::SetManagerClass(nullptr);
    for (CZavuDockingControlBar& pane : panes) {
        pane.DestroyWindow();
    }
    hidden.DestroyWindow();
    bar.DestroyWindow();
}

TEST_F(MDITest, GroupsWithoutSizeShareEqually) {
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"ab");
    client.SplitGroup(client.GetActiveGroup(), FALSE);
    for (CZavuTabWnd* const group : client.GetGroups()) {
        // With every size at zero there is no proportion to keep, so the layout has to fall back
        // on equal shares.
        group->MoveWindow(0, 0, 0, 0);
    }
    frame->RecalcLayout();
    EXPECT_EQ(ScreenRectOf(client.GetGroups()[0]).Height(), ClientRectOf(&client).Height() / 2);
    Child(u"b")->SendMessage(WM_CLOSE);
    EXPECT_EQ(Tabs(), "[a]*");
}

TEST_F(MDITest, DocumentsComeBackInEveryMode) {
    Open(u"ab");
    // Far to the right of the client area, so a is saved at a place where nobody could see it.
    Child(u"a")->MoveWindow(5000, 30, 300, 200);
    Child(u"b")->MoveWindow(40, 30, 300, 200);
    ASSERT_TRUE(frame->SaveMDIState(u"windows"));
    client.SwitchMDITabs(TRUE, options);
    Open(u"c");
    const std::string strip = Tabs();
    const int border = client.GetMDITabs().GetTabBorderSize();
    ASSERT_TRUE(frame->SaveMDIState(u"tabs"));
    // The third layout holds two windows of the same document, divided between two groups.
    client.SwitchMDITabGroups(TRUE, options);
    Child(u"a")->MDIActivate();
    frame->SendMessage(WM_COMMAND, ID_WINDOW_NEW);
    client.SplitGroup(client.GetActiveGroup(), TRUE);
    Child(u"b")->MDIActivate();
    const std::string groups = Tabs();
    ASSERT_TRUE(frame->SaveMDIState(u"groups"));

    EXPECT_FALSE(frame->LoadMDIState(u"never saved"));
    ASSERT_TRUE(frame->LoadMDIState(u"windows"));
    EXPECT_FALSE(frame->AreMDITabs());
    // The layout was saved before c was opened, so loading it has to close c.
    EXPECT_EQ(client.GetChildren().GetCount(), 2);
    EXPECT_EQ(RectInParent(frame->MDIGetActive()), CRect(40, 30, 340, 230));
    // Saved at (5000, 30), a is brought back into the area, to its corner, and keeps its size of
    // 300 by 200.
    EXPECT_EQ(RectInParent(Child(u"a")), CRect(0, 0, 300, 200));
    {
        // Doubles the scale until the end of the block, where the old value returns. Layouts must
        // be stored without the scale: b's rectangle (40, 30, 340, 230) comes back as (80, 60,
        // 680, 460), and the border of the tabs doubles too.
        const CZavuScopedValue twofold(GlobalData().dblDPIScale, 2 * GlobalData().dblDPIScale);
        ASSERT_TRUE(frame->LoadMDIState(u"windows"));
        EXPECT_EQ(RectInParent(frame->MDIGetActive()), CRect(80, 60, 680, 460));
        ASSERT_TRUE(frame->LoadMDIState(u"tabs"));
        EXPECT_EQ(client.GetMDITabs().GetTabBorderSize(), 2 * border);
    }
    ASSERT_TRUE(frame->LoadMDIState(u"groups"));
    Pump();
    EXPECT_EQ(Tabs(), groups);
    // Both windows must share one document again, not hold two with the same title.
    EXPECT_EQ(Child(u"a:1")->GetActiveDocument(), Child(u"a:2")->GetActiveDocument());
    ASSERT_TRUE(frame->LoadMDIState(u"tabs"));
    Pump();
    EXPECT_EQ(Tabs(), strip);
}

TEST_F(MDITest, AnotherLayoutAsksForNoDocumentThatStaysOpenInAPane) {
    Open(u"ab");
    ASSERT_TRUE(frame->SaveMDIState(u"both"));
    CWnd pane;
    pane.CreateEx(0, nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(0, 0, 90, 90), frame, 0);
    CCreateContext context;
    // The context ties the new view to a's document, which is then shown both in its own window
    // and in the pane.
    context.m_pCurrentDoc = Child(u"a")->GetActiveDocument();
    auto* const view = new LetterView;  // deletes itself
    view->Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(0, 0, 90, 90), &pane, 1, &context);
    // The change would lead to a question if the document had to close. Loading replaces the
    // windows, but the view in the pane keeps the document open, so the load must succeed and the
    // change must survive.
    view->GetDocument()->SetModifiedFlag();
    ASSERT_TRUE(frame->LoadMDIState(u"both"));
    Pump();
    EXPECT_TRUE(view->GetDocument()->IsModified());
    EXPECT_EQ(client.GetChildren().GetCount(), 2);
    // Cleared so that the document has nothing to ask about when it closes at the end.
    view->GetDocument()->SetModifiedFlag(FALSE);
}

TEST_F(MDITest, TabsKeepTheBorderThatTheyWereGiven) {
    client.SwitchMDITabs(TRUE, options);
    Open(u"a");
    client.GetMDITabs().SetTabBorderSize(5);
    ASSERT_TRUE(frame->SaveMDIState(u"own"));
    // Back to the default before loading, so that the 5 below can come only from the record.
    client.GetMDITabs().SetTabBorderSize();
    ASSERT_TRUE(frame->LoadMDIState(u"own"));
    EXPECT_EQ(client.GetMDITabs().GetTabBorderSize(), 5);

    // Also those that are yet to come, on a screen with another scale.
    Child(u"a")->SendMessage(WM_CLOSE);
    options.nBorderSize = 3;
    client.SwitchMDITabGroups(TRUE, options);
    // No group exists at this moment, so the record has to carry the border as a setting for later
    // ones. It is saved as 3 and loaded at twice the scale, and the group made for b gets 6.
    ASSERT_TRUE(frame->SaveMDIState(u"none yet"));
    const CZavuScopedValue twofold(GlobalData().dblDPIScale, 2 * GlobalData().dblDPIScale);
    ASSERT_TRUE(frame->LoadMDIState(u"none yet"));
    Open(u"b");
    EXPECT_EQ(client.GetGroups().front()->GetTabBorderSize(), 6);
}

TEST_F(MDITest, ARefusalOrASpoiltRecordClosesNothing) {
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"abc");
    client.SplitGroup(client.GetActiveGroup(), TRUE);
    const std::vector<BYTE> record = RecordOf(client);
    // A changed document makes the load ask, and here it is refused. This has to be found out
    // before any window is closed, or a part of the arrangement would be lost.
    Child(u"a")->GetActiveDocument()->SetModifiedFlag();
    EXPECT_FALSE(Load(client, record));
    EXPECT_EQ(Tabs(), "a[b]|[c]*");
    Child(u"a")->GetActiveDocument()->SetModifiedFlag(FALSE);

    // The seed is the test program's own, so a failure can be repeated by running with the same
    // seed.
    std::mt19937 random(testing::UnitTest::GetInstance()->random_seed());
    // The first half of the rounds cuts the record short, the second half replaces one byte. With
    // a record of 10 bytes, round 3 keeps the first 3, and round 13 puts a random value into byte
    // 3.
    for (std::size_t round = 0; round < 2 * record.size(); ++round) {
        const CZavuWindowList<CZavuMDIChildWnd> before = client.GetChildren();
        const int count = before.GetCount();
        std::vector<BYTE> spoilt = record;
        if (round < record.size()) {
            spoilt.resize(round);
        } else {
            spoilt[round - record.size()] = static_cast<BYTE>(random());
        }
        if (Load(client, spoilt)) {
            // A record that has been cut must not load at any length. One with a changed byte may,
            // since that value can still make sense.
            ASSERT_GE(round, record.size());
        } else {
            ASSERT_EQ(before.GetCount(), count) << round;
        }
    }
}

TEST_F(MDITest, ARecordPushesNoGroupOutOfTheArea) {
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"ab");
    client.SplitGroup(client.GetActiveGroup(), TRUE);
    // Two groups side by side both fit as long as the least size is no more than half the width.
    // If the area were 680 wide, 340 would be accepted from a record and 341 refused.
    const int half = ClientRectOf(&client).Width() / 2;
    for (const auto& [saved, restored] : {std::pair(60, 60), std::pair(half, half), std::pair(half + 1, 40)}) {
        client.m_nMinGroupSize = client.m_nNewGroupZone = saved;
        const std::vector<BYTE> record = RecordOf(client);
        // Set to 40 between saving and loading, so the result tells whether the value was taken: a
        // refused one leaves the 40 in place.
        client.m_nMinGroupSize = client.m_nNewGroupZone = 40;
        ASSERT_TRUE(Load(client, record));
        EXPECT_EQ(client.m_nMinGroupSize, restored);
        EXPECT_EQ(client.m_nNewGroupZone, restored);
    }
}

TEST_F(MDITest, GroupsFillTheAreaAndNoneFallsBelowTheLeastSize) {
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"abcd");
    // Each round takes one document out of the first group, which leaves four groups with one
    // each.
    for (int groups = 1; groups < 4; ++groups) {
        client.SplitGroup(client.GetGroups().front(), TRUE);
    }
    const CRect area = ClientRectOf(&client);
    // Forces the given widths on the groups, lets the frame lay them out and returns what they
    // got. The list needs one number for each group. On the way it checks that every group begins
    // where the one before ends, and that the last one reaches the right edge.
    const auto widthsAfter = [&](std::initializer_list<int> sizes) {
        auto size = sizes.begin();
        for (CZavuTabWnd* const group : client.GetGroups()) {
            group->SetWindowPos(nullptr, 0, 0, *size++, area.Height(), SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
        }
        frame->RecalcLayout();
        std::vector<int> widths;
        int end = 0;
        for (const CZavuTabWnd* const group : client.GetGroups()) {
            EXPECT_EQ(RectInParent(group).left, end);
            end = RectInParent(group).right;
            widths.push_back(RectInParent(group).Width());
        }
        EXPECT_EQ(end, area.right);
        return widths;
    };
    client.m_nMinGroupSize = 100;
    // The one wide group has to give way, wherever it stands, until the others have their 100
    // pixels.
    for (const auto& sizes : {std::initializer_list<int>{900, 10, 10, 10}, {10, 900, 10, 10}, {10, 10, 10, 900}}) {
        EXPECT_EQ(std::ranges::min(widthsAfter(sizes)), 100);
    }
    // Four groups cannot each be as wide as the whole area. The least size gives way then, and
    // they share the width equally.
    client.m_nMinGroupSize = area.Width();
    EXPECT_EQ(std::ranges::min(widthsAfter({900, 10, 10, 10})), area.Width() / 4);
}

TEST_F(MDITest, AMenuBarMadeLateKeepsNoWindowsForGood) {
    const HMENU windows = ::CreatePopupMenu();
    ::AppendMenu(windows, MF_STRING, ID_WINDOW_NEW, u"New");
    // The template gets its menu before any document is opened, while the frame has no menu bar
    // yet. The bar that comes later takes over a menu that has been in use with three windows
    // open.
    letters->m_hMenuShared = ::CreateMenu();
    ::AppendMenu(letters->m_hMenuShared, MF_POPUP, reinterpret_cast<UINT_PTR>(windows), u"&Window");
    Open(u"abc");
    CZavuMenuBar bar;
    bar.Create(frame);
    bar.EnableDocking(CBRS_ALIGN_ANY);
    frame->DockControlBar(&bar);
    bar.CreateFromMenu(letters->m_hMenuShared);
    // b closes after the bar was made, so the list must follow the open windows and not the state
    // at the time the bar was created.
    Child(u"b")->SendMessage(WM_CLOSE);
    CRect title;
    bar.GetItemRect(0, &title);
    Click(bar, title.CenterPoint());
    CZavuPopupMenu* const popup = CZavuPopupMenu::GetActiveMenu();
    ASSERT_NE(popup, nullptr);
    CString labels;
    for (const auto& item : popup->GetMenuBar()->buttons) {
        labels += item->strText + u";";
    }
    // The empty label is the separator. The windows are numbered anew, so c is the second and not
    // the third.
    EXPECT_EQ(labels, u"New;;&1 a;&2 c;");
    Keys({VK_ESCAPE});
    Keys({VK_ESCAPE});
    bar.DestroyWindow();
}

struct ColoredChild : CZavuMDIChildWnd {
    COLORREF GetMDITabBackColor() const override { return color; }
    // CLR_NONE says that the child has no colour for its tab.
    COLORREF color = CLR_NONE;
};

TEST_F(MDITest, ATabLosesOnlyTheColorThatItsChildGaveIt) {
    constexpr COLORREF kRed = RGB(200, 0, 0);
    constexpr COLORREF kGreen = RGB(0, 200, 0);
    client.SwitchMDITabs(TRUE, options);
    // Made with new because a frame window deletes itself when its window is destroyed.
    auto* const child = new ColoredChild;
    ASSERT_TRUE(
        child->Create(nullptr, u"c", WS_CHILD | WS_VISIBLE | WS_OVERLAPPEDWINDOW, CFrameWnd::rectDefault, frame));
    Pump();
    CZavuTabWnd& tabs = client.GetMDITabs();
    const auto colorAfter = [&](COLORREF color) {
        child->color = color;
        client.RefreshMDITabs();
        return tabs.GetTabBkColor(0);
    };
    EXPECT_EQ(colorAfter(kRed), kRed);
    // The red came from the child, so it goes when the child has no colour any more.
    EXPECT_EQ(colorAfter(CLR_NONE), CLR_NONE);
    // This colour is set on the tab directly. A refresh for a child without a colour must leave it
    // there.
    tabs.SetTabBkColor(0, kGreen);
    EXPECT_EQ(colorAfter(CLR_NONE), kGreen);
}

TEST_F(MDITest, TheMenuOfItsTabBringsAPaneBackFromAmongTheDocuments) {
    Open(u"a");
    CZavuDockingControlBar pane;
    DockPane(*frame, pane);
    frame->RecalcLayout();
    const CRect docked = ScreenRectOf(&pane);
    for (const bool hasManager : {false, true}) {
        // Nothing below refers to the manager: its mere existence counts, and the menu has to work
        // with and without one.
        const auto manager = hasManager ? std::make_unique<CZavuContextMenuManager>() : nullptr;
        for (const bool hasGroups : {false, true}) {
            SCOPED_TRACE(testing::Message() << hasManager << ' ' << hasGroups);
            if (hasGroups) {
                client.SwitchMDITabGroups(TRUE, options);
            } else {
                client.SwitchMDITabs(TRUE, options);
            }
            pane.ConvertToTabbedDocument();
            Pump();
            const CZavuTabWnd& tabs = hasGroups ? *client.GetGroups().front() : client.GetMDITabs();
            ASSERT_EQ(tabs.GetTabCount(), 2);
            CPoint tab = MiddleOfTab(tabs, 1);
            tabs.ClientToScreen(&tab);
            for (const bool pressed : {true, false}) {
                // The input is queued and not sent, because an open menu may run a message loop of
                // its own. Everything must be waiting before Pump starts, so that the loop finds
                // the keys that end it.
                Queue(*frame, desktop::MouseInput{tab, desktop::MouseButton::Right, pressed});
            }
            // Down goes to the first item and Enter carries it out. Escape closes a menu that is
            // still open after that, so the test cannot get stuck in it.
            for (const int key : {VK_DOWN, VK_RETURN, VK_ESCAPE}) {
                Queue(*frame, hands::KeyDown(key));
                Queue(*frame, hands::KeyUp(key));
            }
            Pump();
            EXPECT_EQ(tabs.GetTabCount(), 1);
            EXPECT_TRUE(pane.IsWindowVisible());
            // The pane must return to its old place, not merely to the same edge.
            EXPECT_EQ(ScreenRectOf(&pane), docked);
        }
    }
    pane.DestroyWindow();
}

TEST_F(MDITest, APaneBecomesADocumentAndDocksAgain) {
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"a");
    CZavuDockingControlBar pane;
    DockPane(*frame, pane);
    frame->RecalcLayout();
    const CRect docked = ScreenRectOf(&pane);
    pane.ConvertToTabbedDocument();
    Pump();
    ASSERT_EQ(Tabs(), "a[P]*");
    // The pane fills its child window completely.
    EXPECT_EQ(ToScreen(&pane, ClientRectOf(&pane)), ScreenRectOf(Child(u"P")));
    // The documents have taken over the room that the pane left at the edge.
    EXPECT_EQ(ScreenRectOf(&client).left, docked.left);

    ASSERT_TRUE(Load(client, RecordOf(client)));
    EXPECT_EQ(Tabs(), "a[P]*");
    // Closing the child hides the pane but doesn't destroy it. Shown again, it is still a
    // document, at the same place among the tabs.
    Child(u"P")->SendMessage(WM_CLOSE);
    EXPECT_FALSE(pane.IsWindowVisible());
    pane.ShowControlBar(TRUE);
    ASSERT_EQ(Tabs(), "a[P]*");
    EXPECT_TRUE(frame->TabbedDocumentToControlBar(Child(u"P")));
    Pump();
    EXPECT_EQ(Tabs(), "[a]*");
    EXPECT_TRUE(pane.IsWindowVisible());
    EXPECT_EQ(ScreenRectOf(&pane), docked);
    pane.DestroyWindow();
}

TEST_F(MDITest, APaneAmongTheDocumentsIsTypedIntoAndItsCommandHidesIt) {
    CZavuDockingControlBar pane;
    CEdit text;
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"a");
    DockPane(*frame, pane);
    text.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 50, 50), &pane, 1);
    // A y of -8 is above the client area, on the pane's caption. The press there must still lead
    // the keyboard to the field inside.
    user::Click(pane, CPoint(20, -8));
    EXPECT_EQ(CWnd::GetFocus(), &text) << "by its caption";
    pane.ConvertToTabbedDocument();
    Pump();
    // Goes to a and back, so the pane has to give the keyboard to its field when it is chosen by
    // its tab.
    for (const int tab : {0, 1}) {
        user::Click(*client.GetGroups().front(), MiddleOfTab(*client.GetGroups().front(), tab));
        Pump();
    }
    EXPECT_EQ(CWnd::GetFocus(), &text);
    const auto id = static_cast<UINT>(pane.GetDlgCtrlID());
    // The frame must find the pane by its ID although it isn't docked. The command that shows and
    // hides a bar depends on this lookup.
    EXPECT_EQ(frame->GetControlBar(id), &pane);
    frame->ShowControlBar(frame->GetControlBar(id), FALSE);
    Pump();
    EXPECT_EQ(Tabs(), "[a]*");
    frame->ShowControlBar(frame->GetControlBar(id), TRUE);
    Pump();
    EXPECT_EQ(Tabs(), "a[P]*");
    pane.DestroyWindow();
}

TEST_F(MDITest, APaneAmongTheDocumentsGoesBackToItsPlaceAfterARestart) {
    /// As a program makes them whenever it starts: the lower ones stand between the others.
    struct Program {
        explicit Program(CZavuMDIFrameWnd& owner) : frame(owner) {
            constexpr std::pair<LPCTSTR, DWORD> kPanes[] = {
                {u"Left", CBRS_LEFT}, {u"Right", CBRS_RIGHT}, {u"Below", CBRS_BOTTOM}, {u"Beside", CBRS_BOTTOM}};
            // The IDs run from 77 to 80 in every Program, so the layout saved from one frame finds
            // its panes in the next.
            for (UINT number = 0; CZavuDockingControlBar & pane : panes) {
                const auto& [name, side] = kPanes[number];
                pane.CreatePane(name, &frame, CRect(0, 0, 120, 90), TRUE, 77 + number++, WS_CHILD | WS_VISIBLE | side);
                pane.EnableDocking(CBRS_ALIGN_ANY);
                frame.DockControlBar(&pane);
            }
            frame.RecalcLayout();
        }
        // Writes each pane's rectangle and whether it is hidden as text, so that a whole
        // arrangement can be compared at once and a failure shows every place.
        std::string Places() const {
            std::string text;
            for (const CWnd& pane : panes) {
                const CRect rect = RectInParent(&pane);
                text += testing::PrintToString(std::array{rect.left, rect.top, rect.right, rect.bottom}) +
                        (pane.IsWindowVisible() ? "\n" : " hidden\n");
            }
            return text;
        }
        CZavuMDIFrameWnd& frame;
        CZavuDockingControlBar panes[4];
    };
    client.SwitchMDITabGroups(TRUE, options);
    Program before(*frame);
    CZavuDockingControlBar& other = before.panes[3];
    // Three kinds of place that the third pane has to find again: an edge of its own, a row shared
    // with another pane, and a tab together with it. Each arrangement starts from the one before.
    const std::pair<const char*, std::function<void()>> arrangements[] = {
        {"alone at its edge", [&] { other.DockNextToBar(&before.panes[0], CBRS_ALIGN_BOTTOM); }},
        {"beside another", [&] { other.DockNextToBar(&before.panes[2], CBRS_ALIGN_RIGHT); }},
        {"as a tab", [&] { before.panes[2].DockToPane(&other, kDockByCommand); }},
    };
    for (const auto& [name, arrange] : arrangements) {
        SCOPED_TRACE(name);
        arrange();
        Pump();
        const std::string home = before.Places();
        before.panes[2].ConvertToTabbedDocument();
        Pump();
        // Two records belong together: the bar state holds the panes, the MDI state the documents.
        // They are loaded in the same order.
        ASSERT_TRUE(frame->GetFrameImpl().SaveBarState(u"restart") && frame->SaveMDIState(u"restart"));

        // A second frame with fresh panes stands for the restarted program. It is made with new
        // because it deletes itself when its window is destroyed.
        auto* const next = new CZavuMDIFrameWnd;
        next->Create(nullptr, u"Next", WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN, CRect(20, 20, 720, 520));
        next->EnableDocking(CBRS_ALIGN_ANY);
        next->ShowWindow(SW_SHOW);
        Program after(*next);
        ASSERT_TRUE(next->GetFrameImpl().LoadBarState(u"restart") && next->LoadMDIState(u"restart"));
        Pump();
        ASSERT_TRUE(after.panes[2].m_bTabbedDocument);
        EXPECT_TRUE(next->TabbedDocumentToControlBar(&after.panes[2]));
        Pump();
        EXPECT_EQ(after.Places(), home);
        next->DestroyWindow();

        // The pane goes back in the old frame too, which checks the way without a restart and
        // prepares the next arrangement.
        frame->TabbedDocumentToControlBar(&before.panes[2]);
        Pump();
        EXPECT_EQ(before.Places(), home);
    }
}

/// The frame is shown only when all is there.
TEST_F(MDITest, APaneThatWasInFrontOfTheDocumentsIsTypedIntoAfterARestart) {
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"a");
    CZavuDockingControlBar before;
    DockPane(*frame, before);
    before.ConvertToTabbedDocument();
    Pump();
    ASSERT_TRUE(frame->GetFrameImpl().SaveBarState(u"restart") && frame->SaveMDIState(u"restart"));
    // The old frame is out of the way, so it cannot hold the keyboard when the new one appears.
    frame->ShowWindow(SW_HIDE);

    auto* const next = new CZavuMDIFrameWnd;
    next->Create(nullptr, u"Next", WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN, CRect(20, 20, 720, 520));
    next->EnableDocking(CBRS_ALIGN_ANY);
    CZavuDockingControlBar after;
    DockPane(*next, after);
    CEdit text;
    text.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 50, 50), &after, 1);
    ASSERT_TRUE(next->GetFrameImpl().LoadBarState(u"restart") && next->LoadMDIState(u"restart"));
    // The layout was loaded while the frame was hidden, when its field could not be typed into.
    // Showing the frame has to pass the keyboard to the pane in front.
    next->ShowWindow(SW_SHOW);
    Pump();
    EXPECT_TRUE(after.m_bTabbedDocument);
    EXPECT_EQ(CWnd::GetFocus(), &text);
    next->DestroyWindow();
    before.DestroyWindow();
}

TEST_F(MDITest, WhoLoadsAnArrangementWithoutThePaneInWhichHeIsGoesOnInTheDocument) {
    Open(u"a");
    CZavuDockingControlBar panes[2];
    DockPane(*frame, panes[0]);
    DockPane(*frame, panes[1]);
    // DockPane gave both panes the ID 77. They need different ones, or the saved layout could not
    // tell them apart.
    panes[1].SetDlgCtrlID(78);
    CEdit text;
    text.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 50, 50), &panes[0], 1);
    const std::pair<const char*, std::function<void()>> arrangements[] = {
        {"docked", [] {}},
        {"floating", [&] { panes[0].FloatControlBar(CRect(100, 100, 300, 250)); }},
        {"as a tab", [&] { panes[0].DockToPane(&panes[1], kDockByCommand); }},
    };
    for (const auto& [name, arrange] : arrangements) {
        SCOPED_TRACE(name);
        arrange();
        Pump();
        // In the first pass the saved layout shows both panes, in the second neither. Afterwards
        // both are shown again and the keyboard is put into the field, so loading either keeps the
        // pane or takes it away from under the user.
        for (const BOOL isThere : {TRUE, FALSE}) {
            for (CZavuDockingControlBar& pane : panes) {
                frame->ShowControlBar(&pane, isThere, FALSE, FALSE);
            }
            Pump();
            ASSERT_TRUE(frame->GetFrameImpl().SaveBarState(u"other"));
            for (CZavuDockingControlBar& pane : panes) {
                frame->ShowControlBar(&pane, TRUE, FALSE, FALSE);
            }
            // As tabs, only one of the two is in front. The last argument brings the first pane
            // there, since its field could not take the keyboard otherwise.
            frame->ShowControlBar(&panes[0], TRUE, FALSE, TRUE);
            Pump();
            text.SetFocus();
            ASSERT_TRUE(text.IsWindowVisible());
            ASSERT_TRUE(frame->GetFrameImpl().LoadBarState(u"other"));
            Pump();
            // If the pane remains, so does the focus. If it goes, the keyboard must pass to the
            // document's view and not stay in a hidden window.
            EXPECT_EQ(::GetFocus(), isThere ? text.m_hWnd : Child(u"a")->GetActiveView()->m_hWnd) << isThere;
        }
        for (CZavuDockingControlBar& pane : panes) {
            frame->ShowControlBar(&pane, TRUE, FALSE, FALSE);
        }
    }
    for (CZavuDockingControlBar& pane : panes) {
        pane.DestroyWindow();
    }
}

TEST_F(MDITest, APaneThatCannotBeClosedLeavesItsClosedDocumentForItsPlace) {
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"a");
    CZavuDockingControlBar pane;
    // Without the close flag the user cannot close the pane. Closing its document therefore docks
    // it again where it was, while a closable pane would be hidden.
    DockPane(*frame, pane, kBarStyleOfPanes & ~kBarClose);
    frame->RecalcLayout();
    const CRect docked = ScreenRectOf(&pane);
    pane.ConvertToTabbedDocument();
    Pump();
    ASSERT_EQ(Tabs(), "a[P]*");
    Child(u"P")->SendMessage(WM_CLOSE);
    Pump();
    EXPECT_EQ(Tabs(), "[a]*");
    EXPECT_TRUE(pane.IsWindowVisible());
    EXPECT_EQ(ScreenRectOf(&pane), docked);

    // The program may hide it all the same, and its document comes back with the others.
    pane.ConvertToTabbedDocument();
    Pump();
    ASSERT_TRUE(Load(client, RecordOf(client)));
    ASSERT_EQ(Tabs(), "a[P]*");
    pane.ShowControlBar(FALSE);
    EXPECT_EQ(Tabs(), "[a]*");
    EXPECT_FALSE(pane.IsWindowVisible());
    pane.ShowControlBar(TRUE);
    EXPECT_EQ(Tabs(), "a[P]*");
    pane.DestroyWindow();
}

TEST_F(MDITest, APaneStaysWhenADocumentClosesThatAlsoShowsThere) {
    CZavuDockingControlBar pane;
    DockPane(*frame, pane);
    const std::pair<const char*, std::function<void()>> places[] = {
        {"docked", [] {}},
        {"floating", [&] { pane.FloatControlBar(CRect(100, 100, 300, 300)); }},
        {"a document's place", [&] { pane.ConvertToTabbedDocument(); }}};
    for (const auto& [name, go] : places) {
        SCOPED_TRACE(name);
        Open(u"ab");
        CCreateContext context;
        // The view inside the pane shows a's document as well, so closing that document has to
        // remove the view but spare the pane around it.
        context.m_pCurrentDoc = Child(u"a")->GetActiveDocument();
        auto* const view = new LetterView;  // deletes itself
        view->Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(0, 0, 90, 90), &pane, 1, &context);
        // The handle is kept because the view object deletes itself, and its pointer is no longer
        // good for the check.
        const HWND window = view->m_hWnd;
        go();
        Pump();
        // This command closes the document with all its views, not just the one window.
        Child(u"a")->SendMessage(WM_COMMAND, ID_FILE_CLOSE);
        Pump();
        ASSERT_TRUE(::IsWindow(pane));
        EXPECT_FALSE(::IsWindow(window)) << "it would show what isn't there";
        EXPECT_NE(Child(u"b"), nullptr);
        client.CloseAllChildren();
        Pump();
    }
    pane.DestroyWindow();
}

TEST_F(MDITest, APaneInAWindowHasItsMenuAtTheCaption) {
    Open(u"a");
    CZavuDockingControlBar pane;
    DockPane(*frame, pane);
    const auto choose = [&](char16_t item) {
        pane.ConvertToTabbedDocument();
        Pump();
        // The documents are free windows here, so there is no tab to click. This point lies 12
        // pixels down in the caption, 60 from its left end.
        const CPoint caption = ScreenRectOf(Child(u"P")).TopLeft() + CSize(60, 12);
        for (const bool pressed : {true, false}) {
            Queue(*frame, desktop::MouseInput{caption, desktop::MouseButton::Right, pressed});
        }
        for (const bool pressed : {true, false}) {
            // The keys are queued together with the click, as the menu reads them while it is
            // open. The letter picks the item, and the Escape after it closes a menu that might
            // remain.
            Queue(*frame, hands::Key(item, pressed));
        }
        Queue(*frame, hands::KeyDown(VK_ESCAPE));
        Pump();
    };
    for (const bool hasManager : {false, true}) {
        const auto manager = hasManager ? std::make_unique<CZavuContextMenuManager>() : nullptr;
        choose(u'T');
        EXPECT_TRUE(pane.GetDefaultSlider() && pane.IsWindowVisible()) << "\"Tabbed Document\", unticked";
        choose(u'H');
        EXPECT_FALSE(pane.IsWindowVisible()) << "\"Hide\"";
        pane.ShowControlBar(TRUE);
    }
    pane.DestroyWindow();
}

TEST_F(MDITest, AChildHasBarsOfItsOwn) {
    Open(u"a");
    CZavuMDIChildWnd& child = *Child(u"a");
    CZavuToolBar bar;
    bar.Create(&child);
    bar.InsertButton(std::make_unique<CZavuToolbarButton>(100, -1, u"Own"));
    bar.EnableDocking(CBRS_ALIGN_ANY);
    // Both sides have to allow docking, the bar and the child that takes it.
    child.EnableDocking(CBRS_ALIGN_ANY);
    child.DockControlBar(&bar);
    child.RecalcLayout();
    Pump();
    // A function and not a stored rectangle, because the view moves each time the bar is hidden,
    // shown or docked elsewhere.
    const auto view = [&child] { return ScreenRectOf(child.GetActiveView()); };
    const CRect docked = ScreenRectOf(&bar);
    EXPECT_EQ(docked.top, ToScreen(&child, ClientRectOf(&child)).top);
    EXPECT_GE(view().top, docked.bottom);
    bar.ShowControlBar(FALSE);
    // With the bar hidden, the view moves up into its room.
    EXPECT_LT(view().top, docked.bottom);
    bar.ShowControlBar(TRUE);
    child.DockControlBar(&bar, AFX_IDW_DOCKBAR_LEFT);
    child.RecalcLayout();
    EXPECT_TRUE(bar.GetCurrentAlignment() & CBRS_ALIGN_LEFT);
    EXPECT_GE(view().left, ScreenRectOf(&bar).right);
    child.SendMessage(WM_CLOSE);
    // The bar's window is a child of the document window and goes with it, so the test has no need
    // to destroy it.
    EXPECT_FALSE(::IsWindow(bar.m_hWnd));
}

TEST_F(MDITest, ATabShowsTheIconThatItsChildHasNow) {
    options.bTabIcons = TRUE;
    client.SwitchMDITabs(TRUE, options);
    Open(u"a");
    const CZavuTabWnd& tabs = client.GetMDITabs();
    // A tab can have its icon as an index or as a handle. Both are compared, so a change in either
    // is noticed.
    const auto icon = [&tabs] { return std::pair(tabs.GetTabIcon(0), tabs.GetTabHicon(0)); };
    const auto before = icon();
    Child(u"a")->SetIcon(::LoadIcon(nullptr, IDI_WARNING), FALSE);
    EXPECT_NE(icon(), before);
}

TEST_F(MDITest, ThePreviewOfTheFramesOwnViewHidesTheTabs) {
    client.SwitchMDITabs(TRUE, options);
    Open(u"ab");
    CZavuDockingControlBar pane;
    DockPane(*frame, pane);
    // This view lies in a pane of the frame and not in a document window, so its preview takes the
    // frame's area, where the tabs are.
    auto* const view = new LetterView;
    ASSERT_TRUE(view->Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(0, 0, 100, 100), &pane, 5));
    ASSERT_TRUE(CZavuPrintPreviewView::Show(view));
    EXPECT_FALSE(client.GetMDITabs().IsWindowVisible());
    frame->SendMessage(WM_COMMAND, AFX_ID_PREVIEW_CLOSE);
    Pump();
    EXPECT_TRUE(client.GetMDITabs().IsWindowVisible());
    EXPECT_EQ(Tabs(), "a[b]");
    pane.DestroyWindow();
}

TEST_F(MDITest, FloatingPanesAreDroppedAmongTheDocuments) {
    // The docking mode holds for the whole program, so it is set back at the end of the test.
    CZavuDockManager::SetDockingMode(kDockSmart);
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"a");
    CZavuDockingControlBar panes[2];
    for (UINT id = 77; CZavuDockingControlBar & pane : panes) {
        pane.CreatePane(id == 77 ? u"P" : u"Q", frame, CRect(0, 0, 150, 150), TRUE, id,
                        WS_CHILD | WS_VISIBLE | CBRS_LEFT);
        pane.EnableDocking(CBRS_ALIGN_ANY);
        frame->DockControlBar(&pane);
        ++id;
    }
    panes[1].DockToPane(&panes[0], kDockByCommand);
    // Floats the tabbed bar that holds both panes, so they are dragged together in one mini frame.
    panes[0].GetParentTabbedBar()->FloatControlBar(CRect(500, 400, 700, 550));
    Pump();
    CZavuMiniFrameWnd& floating = *panes[0].GetParentMiniFrame();
    // The mini frame moves along with the drag. Each screen point is therefore converted just
    // before it is used, as one converted earlier would be off by the distance moved since.
    const auto at = [&](CPoint screen) {
        floating.ScreenToClient(&screen);
        return screen;
    };
    const CPoint middle = ScreenRectOf(&client).CenterPoint();
    Press(floating, at(ScreenRectOf(&floating).TopLeft() + CSize(30, 10)));
    Mouse(floating, at(middle + CSize(3, 3)));
    Mouse(floating, at(middle));
    // The markers exist while a drag is going on, so they can be asked for only after the first
    // moves.
    const CZavuSmartDockingManager* const markers = frame->GetDockManager()->GetStartedSmartDocking();
    ASSERT_TRUE(markers);
    const CPoint marker = markers->GetMarker(CZavuSmartDockingMarker::Centre)->GetRect().CenterPoint();
    Mouse(floating, at(marker));
    Release(floating, at(marker));
    Pump();
    EXPECT_EQ(Tabs(), "aP[Q]*");
    for (CZavuDockingControlBar& pane : panes) {
        EXPECT_TRUE(frame->TabbedDocumentToControlBar(Child(TextOf(&pane))));
        EXPECT_TRUE(pane.IsWindowVisible());
    }
    CZavuDockManager::SetDockingMode(kDockStandard);
    for (CWnd& pane : panes) {
        pane.DestroyWindow();
    }
}

TEST_F(MDITest, APaneHidesByTheMenuOfBarsButNotWhenItTellsSomething) {
    CZavuDockingControlBar pane;
    DockPane(*frame, pane);
    CMenu menu;
    menu.CreatePopupMenu();
    frame->GetDockManager()->BuildControlBarsMenu(menu, FALSE);
    // With a window handle in lParam the message is a notification from that control. It carries
    // the same number as the command that hides the pane, and must not be taken for it.
    frame->SendMessage(WM_COMMAND, 77, reinterpret_cast<LPARAM>(pane.m_hWnd));
    EXPECT_TRUE(pane.IsVisible());
    // Without a handle it is the command of a menu, which hides the visible pane.
    frame->SendMessage(WM_COMMAND, 77);
    EXPECT_FALSE(pane.IsVisible());
}

TEST_F(MDITest, TheMenuBarShowsTheChildsMenuWithTheListOfWindows) {
    const HMENU windows = ::CreatePopupMenu();
    ::AppendMenu(windows, MF_STRING, ID_WINDOW_NEW, u"New");
    letters->m_hMenuShared = ::CreateMenu();
    ::AppendMenu(letters->m_hMenuShared, MF_POPUP, reinterpret_cast<UINT_PTR>(windows), u"&Window");
    CZavuMenuBar bar;
    bar.Create(frame);
    bar.EnableDocking(CBRS_ALIGN_ANY);
    frame->DockControlBar(&bar);
    Open(u"ab");
    ASSERT_EQ(bar.GetButtonText(0), u"&Window");
    // The bar takes the place of the frame's own menu, which must not show as well.
    EXPECT_EQ(frame->GetMenu(), nullptr);

    CRect title;
    bar.GetItemRect(0, &title);
    Click(bar, title.CenterPoint());
    CZavuPopupMenu* const popup = CZavuPopupMenu::GetActiveMenu();
    ASSERT_NE(popup, nullptr);
    // The four are "New", the separator, a and b. The last one, at index 3, is active and so it is
    // checked.
    ASSERT_EQ(popup->GetMenuItemCount(), 4);
    EXPECT_TRUE(popup->GetMenuItem(3)->nStyle & TBBS_CHECKED);
    Keys({'1'});
    EXPECT_EQ(ActiveTitle(), u"a");

    frame->EnableWindowsDialog(ID_WINDOW_TILE_HORZ, u"&Windows...", TRUE);
    Click(bar, title.CenterPoint());
    ASSERT_NE(CZavuPopupMenu::GetActiveMenu(), nullptr);
    ASSERT_EQ(CZavuPopupMenu::GetActiveMenu()->GetMenuItemCount(), 5);
    EXPECT_EQ(CZavuPopupMenu::GetActiveMenu()->GetMenuItem(4)->nCommandId, ID_WINDOW_TILE_HORZ);
    Keys({VK_ESCAPE});
    Keys({VK_ESCAPE});

    frame->MDIGetActive()->MDIMaximize();
    // A maximized child lends the bar its buttons to minimize, restore and close. They stand at
    // the end in this order, so 1 from the end closes and 2 restores.
    EXPECT_EQ(bar.nSysButtons, 3);
    frame->SendMessage(WM_COMMAND, ID_WINDOW_NEW);
    EXPECT_TRUE(Child(u"a:2")->IsZoomed());
    // Counts from 1 at the last button. The place is asked for each time, since the bar changes
    // with its child.
    const auto fromTheEnd = [&bar](int button) {
        CRect place;
        bar.GetItemRect(bar.GetCount() - button, &place);
        return place.CenterPoint();
    };
    // The first click closes a:2, and the next maximized child gets the same buttons at the same
    // place. The second click must not reach them.
    DoubleClick(bar, fromTheEnd(1));
    EXPECT_FALSE(Child(u"a:2"));
    EXPECT_EQ(bar.nSysButtons, 3) << "the next document is not closed as well";
    Click(bar, fromTheEnd(2));
    EXPECT_FALSE(frame->MDIGetActive()->IsZoomed());
    // Restoring takes away the buttons and the child's icon, which leaves the single title
    // "Window".
    EXPECT_EQ(bar.GetCount(), 1);
    // The child's icon has the menu of its window.
    frame->MDIGetActive()->MDIMaximize();
    const auto icon = [&bar] {
        CRect place;
        bar.GetItemRect(0, &place);
        return place.CenterPoint();
    };
    // A copy has a handle of its own, so the comparison below cannot be met by an icon that was
    // there before.
    const HICON changed = ::CopyIcon(::LoadIcon(nullptr, IDI_EXCLAMATION));
    frame->MDIGetActive()->SetIcon(changed, FALSE);
    user::Pump();
    EXPECT_EQ(bar.GetSystemMenuButton()->hChildIcon, changed);
    Click(bar, icon());
    ASSERT_TRUE(CZavuPopupMenu::GetActiveMenu());
    EXPECT_TRUE(CZavuPopupMenu::GetActiveMenu()->GetMenuItem(0)->nCommandId == SC_RESTORE);
    Keys({'R'});
    EXPECT_FALSE(frame->MDIGetActive()->IsZoomed());
    frame->MDIGetActive()->MDIMaximize();
    // A double click on the icon closes the child, as it does on the system menu of any window.
    DoubleClick(bar, icon());
    EXPECT_FALSE(Child(u"a"));
    frame->MDIGetActive()->MDIMaximize();
    client.CloseAllChildren();
    EXPECT_EQ(bar.nSysButtons, 0);
    bar.DestroyWindow();
}

TEST_F(MDITest, ThePreviewClosesInsteadOfTheFrameAndWithAnotherDocument) {
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"ab");
    CZavuMDIChildWnd& child = *Child(u"b");
    CView* const view = child.GetActiveView();
    ASSERT_TRUE(CZavuPrintPreviewView::Show(view));
    auto* const bar = dynamic_cast<CZavuToolBar*>(child.GetDescendantWindow(AFX_IDW_TOOLBAR));
    ASSERT_NE(bar, nullptr);
    EXPECT_EQ(ScreenRectOf(bar).top, ScreenRectOf(&child).top);
    EXPECT_EQ(ScreenRectOf(bar).bottom, ScreenRectOf(child.GetActiveView()).top);
    const int pages = bar->CommandToIndex(AFX_ID_PREVIEW_NUMPAGE);
    // Buttons are updated when the program is idle. Nothing here waits for that, so the message is
    // sent by hand before the image is read, and again after the click.
    frame->SendMessageToDescendants(WM_IDLEUPDATECMDUI, TRUE, 0, TRUE, TRUE);
    const int image = bar->GetButton(pages)->GetImage();
    CRect button;
    bar->GetItemRect(pages, &button);
    EXPECT_TRUE(WaitForTip(*bar, button.CenterPoint(), u"Toggle One/Two Pages display"));
    Click(*bar, button.CenterPoint());
    frame->SendMessageToDescendants(WM_IDLEUPDATECMDUI, TRUE, 0, TRUE, TRUE);
    EXPECT_NE(bar->GetButton(pages)->GetImage(), image);

    // While a preview is open, closing the frame ends the preview and nothing else. The former
    // view is back and fills the whole child, without the toolbar.
    frame->SendMessage(WM_CLOSE);
    EXPECT_EQ(child.GetActiveView(), view);
    EXPECT_EQ(ScreenRectOf(view), ScreenRectOf(&child));
    CZavuPrintPreviewView::Show(view);
    // Going to another document ends the preview of the one left behind.
    Child(u"a")->MDIActivate();
    Pump();
    EXPECT_EQ(child.GetActiveView(), view);
    EXPECT_EQ(Tabs(), "[a]b*");
}

TEST_F(MDITest, OnlyTheActiveDocumentIsTypedInto) {
    // Side by side, so that each can be clicked.
    Open(u"ab");
    frame->MDITile(MDITILE_VERTICAL);
    // For both documents it compares who has the focus and what the view was told with which one
    // is in front. Exactly the named one may have either.
    const auto check = [&](LPCTSTR title, const char* when) {
        Pump();
        EXPECT_EQ(ActiveTitle(), title) << when;
        for (const LPCTSTR each : {u"a", u"b"}) {
            CView* const view = Child(each)->GetActiveView();
            const bool isFront = CString(each) == title;
            EXPECT_EQ(Child(each)->IsChild(CWnd::GetFocus()) != FALSE, isFront) << when;
            EXPECT_EQ(static_cast<LetterView*>(view)->isActive, isFront) << when;
        }
    };
    Click(*Child(u"a"));
    check(u"a", "clicked");
    ASSERT_TRUE(CZavuPrintPreviewView::Show(Child(u"a")->GetActiveView()));
    Pump();
    Click(*Child(u"b"));
    check(u"b", "after the preview of the other one");
    // What a program does with a document behind it doesn't take the keyboard there either.
    CView* const behind = Child(u"a")->GetActiveView();
    // Taking the view out and putting it back is a change that would activate it if its window
    // were in front.
    Child(u"a")->SetActiveView(nullptr);
    Child(u"a")->SetActiveView(behind);
    check(u"b", "while the program changes the other one");
    // The view is told directly that it is active although its window is behind. It must not take
    // the keyboard because of that.
    static_cast<LetterView*>(behind)->OnActivateView(TRUE, behind, behind);
    EXPECT_TRUE(Child(u"b")->IsChild(CWnd::GetFocus())) << "whatever its view is told";
    Click(*Child(u"a"));
    check(u"a", "clicked again");
}

TEST_F(MDITest, TheActiveDocumentIsOnTopWhenTheGroupsEnd) {
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"abc");
    client.SplitGroup(client.GetActiveGroup(), FALSE);
    for (const LPCTSTR title : {u"a", u"c"}) {
        client.SwitchMDITabGroups(TRUE, options);
        Child(title)->MDIActivate();
        Pump();
        // Changing the frame's size arranges the groups anew, which may move windows in front of
        // each other. The active one must still be on top when the groups end.
        frame->MoveWindow(20, 20, 760, 560);
        frame->MoveWindow(20, 20, 700, 500);
        client.SwitchMDITabGroups(FALSE, options);
        Pump();
        EXPECT_EQ(ActiveTitle(), title);
        // The head of the list is the child that lies in front.
        EXPECT_EQ(TextOf(client.GetChildren().GetHead()), title);
    }
}

// Stands in for the system's taskbar: it keeps the order of the tabs and the latest picture in
// memory, so the tests can look at them. Registering and ordering share one path, and so do the
// two kinds of picture.
struct Taskbar : CZavuTaskbar {
    BOOL TaskbarRegisterTab(HWND tab, HWND) override { return TaskbarSetTabOrder(tab, nullptr); }
    void TaskbarUnregisterTab(HWND tab) override { std::erase(tabs, tab); }
    BOOL TaskbarSetTabOrder(HWND tab, HWND before) override {
        // Erased first, so a tab that is already there moves and isn't doubled. In [a, b, c],
        // putting c before a gives [c, a, b]. If "before" is not found, as with the null of a new
        // tab, the place is the end.
        std::erase(tabs, tab);
        tabs.insert(std::ranges::find(tabs, before), tab);
        return TRUE;
    }
    void TaskbarSetTabActive(HWND tab, HWND) override { active = tab; }
    void TaskbarSetTabProperties(HWND, DWORD) override {}
    void TaskbarSetThumbnailClip(HWND, const RECT*) override {}
    void DwmInvalidateIconicBitmaps(HWND) override {}
    void DwmSetIconicThumbnail(HWND, HBITMAP picture) override {
        ::GetObject(picture, sizeof format, &format);
        // The pixel is copied at once, because the picture belongs to the caller and may be gone
        // later. This needs a bitmap whose bits lie in memory.
        pixel = *static_cast<DWORD*>(format.bmBits);
    }
    void DwmSetIconicLivePreviewBitmap(HWND tab, HBITMAP picture, POINT) override {
        DwmSetIconicThumbnail(tab, picture);
    }

    std::vector<HWND> tabs;
    HWND active = nullptr;
    BITMAP format{};
    DWORD pixel = 0;
};

TEST_F(MDITest, TabbedDocumentsServeATaskbarWhereThereIsOne) {
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"x");
    // This child was opened before there was a taskbar, so it has nothing to register with.
    EXPECT_FALSE(Child(u"x")->IsRegisteredWithTaskbarTabs());
    client.CloseAllChildren();
    // It is never handed to anything: from here on its existence is enough for new documents to
    // register.
    Taskbar taskbar;
    Open(u"abc");
    ASSERT_EQ(taskbar.tabs.size(), 3u);
    const HWND first = taskbar.tabs.front();
    EXPECT_EQ(TextOf(CWnd::FromHandle(first)), u"a");

    const CSize view = ScreenRectOf(Child(u"a")).Size();
    ::SendMessage(first, WM_DWMSENDICONICTHUMBNAIL, 0, MAKELPARAM(200, 100));
    // In this message the high word is the greatest width and the low word the greatest height, so
    // the picture may be 100 wide and 200 high. The width decides: a view of 680 by 440 would give
    // 100 by 64.
    EXPECT_EQ(CSize(taskbar.format.bmWidth, taskbar.format.bmHeight), CSize(100, view.cy * 100 / view.cx));
    EXPECT_EQ(taskbar.pixel, 0xFFC81E5A);
    ::SendMessage(first, WM_DWMSENDICONICLIVEPREVIEWBITMAP, 0, 0);
    // The live preview is not scaled down: it is as wide as the view.
    EXPECT_EQ(taskbar.format.bmWidth, view.cx);

    ::SendMessage(first, WM_ACTIVATE, WA_ACTIVE, 0);
    // The taskbar talks to a window that stands for the document. Activating it must reach the
    // document, and closing it below must close that document, after which the handle is no longer
    // valid.
    EXPECT_EQ(taskbar.active, first);
    ::SendMessage(first, WM_CLOSE, 0, 0);
    Pump();
    EXPECT_EQ(Tabs(), "b[c]*");
    client.SwitchMDITabGroups(FALSE, options);
    // Free windows have no place in the taskbar, so leaving the groups takes every tab out.
    EXPECT_TRUE(taskbar.tabs.empty());
}

}  // namespace
