// The ways in which a menu ends: what its frame hears, in which order, and who has the keyboard then.

#include "platform/app/controls/Button.h"
#include "platform/app/controls/Edit.h"
#include "platform/app/core/WinApp.h"
#include "platform/base/text/HostText.h"
#include "tests/hands/User.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

using namespace user;

// New is in the outer menu and Save in the nested one, so the text that is heard tells from which
// level a command came.
constexpr UINT kNew = 2000;
constexpr UINT kSave = 2001;

/// The openers that lead to it, as "File/More"; "?" for a menu without one, or whose opener has let go of it.
std::string PathOf(const CZavuPopupMenu* popup) {
    if (!popup) {
        // A null popup is a case of its own, since the frame is also told that no menu is active
        // any more; that is heard as "active none".
        return "none";
    }
    // The path grows from the outside in: for the inner menu the parent answers "File", then "/"
    // and its own opener's text follow, which gives "File/More". A menu that has lost its parent
    // as well as its opener is a plain "?".
    const CZavuPopupMenu* const parent = popup->GetParentPopupMenu();
    return (parent ? PathOf(parent) + "/" : "") + (popup->pParentBtn ? ToUtf8(popup->pParentBtn->strText) : "?");
}

/// Writes down what a program's frame and dialogs can hear of menus.
class HearingFrame : public CZavuFrameWnd, public CZavuPopupMenuHost {
public:
    BOOL ShowPopupMenu(CZavuPopupMenu* popup) override {
        // Written down before the base class acts, so whatever that call sets off is heard after
        // it and the order in the text is the order of the calls.
        Hear("active " + PathOf(popup));
        return CZavuFrameWnd::ShowPopupMenu(popup);
    }
    void OnClosePopupMenu(CZavuPopupMenu* popup) override {
        // The path is read before the base class deals with the closing, while the links to parent
        // and opener are as the caller left them.
        Hear("closed " + PathOf(popup));
        CZavuFrameWnd::OnClosePopupMenu(popup);
    }
    void SetActiveMenu(CWnd* menu) override { Hear(menu ? "host has one" : "host has none"); }
    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override {
        // Other commands take the frame's usual route; just the two of these menus are answered
        // here.
        if (id != kNew && id != kSave) {
            return CZavuFrameWnd::OnCmdMsg(id, code, extra, info);
        }
        // With `info` the caller merely asks who would handle the command, and other codes, such
        // as the one for updating an item, do not carry it out. Neither is written down, but both
        // get TRUE, so the items count as handled and are not greyed for want of a handler.
        if (code == CN_COMMAND && !info) {
            Hear(id == kNew ? "New" : "Save");
        }
        return TRUE;
    }
    // The MFC default deletes the frame object here. This one is a member of `Scene`, which
    // destroys it itself.
    void PostNcDestroy() override {}

    std::string heard;

private:
    void Hear(const std::string& what) { heard += (heard.empty() ? "" : ", ") + what; }
};

HMENU NewMenu() {
    // "More" is added last, which `Scene` relies on when it reaches it with End. Once appended as
    // a popup it belongs to the outer menu and goes with it.
    const HMENU more = ::CreatePopupMenu();
    ::AppendMenu(more, MF_STRING, kSave, u"Save");
    const HMENU menu = ::CreatePopupMenu();
    ::AppendMenu(menu, MF_STRING, kNew, u"New");
    ::AppendMenu(menu, MF_POPUP, reinterpret_cast<UINT_PTR>(more), u"More");
    return menu;
}

/// A text has the keyboard, and two menus are open: that of the title "File", and "More" in it.
struct Scene {
    Scene() {
        frame.Create(nullptr, u"Frame", WS_OVERLAPPEDWINDOW, CRect(20, 20, 620, 420));
        frame.EnableDocking(CBRS_ALIGN_ANY);
        const HMENU titles = ::CreateMenu();
        ::AppendMenu(titles, MF_POPUP, reinterpret_cast<UINT_PTR>(NewMenu()), u"File");
        ::AppendMenu(titles, MF_POPUP, reinterpret_cast<UINT_PTR>(NewMenu()), u"Edit");
        bar.Create(&frame);
        bar.EnableDocking(CBRS_ALIGN_ANY);
        frame.DockControlBar(&bar);
        bar.CreateFromMenu(titles, TRUE);
        text.Create(WS_CHILD | WS_VISIBLE, CRect(300, 250, 500, 300), &frame, 400);
        frame.ShowWindow(SW_SHOW);
        frame.RecalcLayout();
        frame.SetActiveWindow();
        // The text must have the keyboard before the menu opens: it is the one that should get it
        // back when the menus are gone.
        text.SetFocus();
        // The click opens "File", End goes to its last item, "More", and Right opens that.
        Click(bar, bar.GetButton(0)->rect.CenterPoint());
        Keys({VK_END});
        Keys({VK_RIGHT});
        // Each case starts from this state, so it is checked here; what was heard while opening is
        // then dropped, and the expected texts begin with the ending.
        EXPECT_EQ(PathOf(Inner()), "File/More");
        frame.heard.clear();
    }
    ~Scene() {
        // The windows go while the C++ objects for the bar and the text still exist, and the pump
        // deals with what was posted meanwhile before the members are destroyed.
        frame.DestroyWindow();
        Pump();
    }

    static CZavuPopupMenu* Inner() { return CZavuPopupMenu::GetActiveMenu(); }
    // Needs an open menu, and the parent is null unless that menu is a nested one.
    static CZavuPopupMenu* Outer() { return Inner()->GetParentPopupMenu(); }
    std::string KeyboardHolder() {
        const HWND holder = ::GetFocus();
        // Nobody is asked for first: once the frame is closed, the handles of text and bar are
        // null too and would equal a null focus.
        return !holder ? "nobody" : holder == text.m_hWnd ? "text" : holder == bar.m_hWnd ? "bar" : "another";
    }

    CWinApp program{u"Menus"};
    HearingFrame frame;
    CEdit text;
    CZavuMenuBar bar;
};

/// The inner menu goes first.
constexpr const char* kBothGo = "host has none, closed File/More, host has none, closed File";
/// Control is given back before the window goes.
constexpr const char* kBackToOuter = "active File, host has one, closed File/More";
/// The title has let go of both when their windows go.
constexpr const char* kNextTitle =
    "active File, host has one, active none, host has none, active Edit, host has one, closed ?, closed ?";

TEST(MenuEndTest, WhatIsHeardOfItAndWhoHasTheKeyboardThen) {
    const struct {
        // The name of the case, shown by the trace when it fails.
        const char* way;
        void (*end)(Scene&);
        std::string heard;
        const char* holder;
    } ends[] = {
        {"a command", [](Scene&) { Keys({VK_RETURN}); }, kBothGo + std::string(", Save"), "text"},
        {"a command of the outer menu",
         [](Scene& scene) {
             // The bar is fetched while both menus are open. The click makes "File" active first,
             // so "More" has lost its opener by the time it closes and is heard as "closed ?".
             const CZavuPopupMenuBar& items = *scene.Outer()->GetMenuBar();
             Click(items, items.GetButton(0)->rect.CenterPoint());
         },
         "active File, host has one, closed ?, host has none, closed File, New", "text"},
        {"Escape", [](Scene&) { Keys({VK_ESCAPE}); }, kBackToOuter, "bar"},
        {"Escape three times",
         [](Scene&) {
             // The first Escape leads from "More" back to "File", as in the case above. After the
             // third both menus are gone, and the keyboard has left the bar for the text.
             for (int level = 0; level < 3; ++level) {
                 Keys({VK_ESCAPE});
             }
         },
         kBackToOuter + std::string(", active none, host has none, host has none, closed File"), "text"},
        {"Left", [](Scene&) { Keys({VK_LEFT}); }, kBackToOuter, "bar"},
        {"Right", [](Scene&) { Keys({VK_RIGHT}); }, kNextTitle, "bar"},
        {"the mouse over the next title",
         [](Scene& scene) { Mouse(scene.bar, scene.bar.GetButton(1)->rect.CenterPoint()); }, kNextTitle, "bar"},
        {"Alt", [](Scene&) { Keys({VK_MENU}); }, kBothGo, "text"},
        {"a click elsewhere", [](Scene& scene) { Click(scene.text); }, kBothGo, "text"},
        {"another program",
         [](Scene&) {
             // The window is told that the focus has gone, as when the user turns to another
             // program; so nobody here has the keyboard afterwards.
             Send(::GetActiveWindow(), desktop::FocusChanged{false, false});
         },
         kBothGo, "nobody"},
        {"a question",
         [](Scene& scene) {
             // A modal question disables its owner in this way. The pump runs while the frame is
             // still disabled, and enabling it again must not bring the menus back.
             scene.frame.EnableWindow(FALSE);
             Pump();
             scene.frame.EnableWindow(TRUE);
         },
         kBothGo, "text"},
        {"another menu", [](Scene& scene) { CZavuPopupMenus::OpenMenu(NewMenu(), 300, 300, &scene.frame); },
         kBothGo + std::string(", active ?, host has one"), "bar"},
        {"the frame is closed", [](Scene& scene) { scene.frame.SendMessage(WM_CLOSE); }, kBothGo, "nobody"},
        {"the program closes the inner one", [](Scene& scene) { scene.Inner()->CloseMenu(); }, kBackToOuter, "bar"},
        {"the program closes the outer one", [](Scene& scene) { scene.Outer()->CloseMenu(); },
         "active none, closed File, host has none, host has none, closed ?", "bar"},
        {"the program destroys the inner one alone",
         [](Scene& scene) {
             // Without this flag the parent is not closed along with the inner menu, so "File"
             // becomes active again instead of following as in `kBothGo`.
             scene.Inner()->bAutoCloseParent = FALSE;
             scene.Inner()->SendMessage(WM_CLOSE);
         },
         "host has none, closed File/More, active File, host has one", "bar"},
        {"the title is removed", [](Scene& scene) { scene.bar.RemoveButton(0); },
         "active File, host has one, active none, host has none, host has none, closed ?, host has none, closed ?",
         "bar"},
    };
    for (const auto& [way, end, heard, holder] : ends) {
        SCOPED_TRACE(way);
        // A new scene for each way, since nearly every ending leaves other windows open or another
        // holder of the keyboard.
        Scene scene;
        end(scene);
        // Some of the closing may still be waiting in the queue; both checks are about the state
        // after it.
        Pump();
        EXPECT_EQ(scene.frame.heard, heard);
        EXPECT_EQ(scene.KeyboardHolder(), holder);
    }
}

TEST(MenuEndTest, AfterACommandWhoeverWorksInAFloatingPaneGoesOnThere) {
    Scene scene;
    // The scene opens with two menus, and Alt ends both, as the table above shows.
    Keys({VK_MENU});
    CZavuDockingControlBar pane;
    pane.CreateWithSize(u"Pane", &scene.frame, CSize(150, 120), TRUE, 500,
                        WS_CHILD | WS_VISIBLE | CBRS_LEFT | CBRS_FLOAT_MULTI);
    pane.EnableDocking(CBRS_ALIGN_ANY);
    scene.frame.DockControlBar(&pane);
    // Floating puts the pane into a frame window of its own, so the keyboard has to return to a
    // different top-level window than the one with the menu bar.
    pane.FloatControlBar(CRect(300, 200, 500, 400));
    CEdit text;
    text.Create(WS_CHILD | WS_VISIBLE, CRect(10, 10, 100, 40), &pane, 1);
    CButton button;
    button.Create(u"Button", WS_CHILD | WS_VISIBLE, CRect(10, 50, 100, 80), &pane, 2);
    // A text and a button, so that the result does not hang on one kind of control.
    for (CWnd* const field : std::initializer_list<CWnd*>{&text, &button}) {
        field->SetFocus();
        scene.frame.heard.clear();
        Click(scene.bar, scene.bar.GetButton(0)->rect.CenterPoint());
        // Down chooses the first item, New, and Return carries it out.
        Keys({VK_DOWN, VK_RETURN});
        // The last word is enough here: of a text that ends in "closed File, New" this takes what
        // follows the last space, "New".
        EXPECT_EQ(scene.frame.heard.substr(scene.frame.heard.rfind(' ') + 1), "New");
        EXPECT_EQ(::GetFocus(), field->m_hWnd);
    }
}

}  // namespace
