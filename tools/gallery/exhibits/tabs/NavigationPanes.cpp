/*
 * Opens sample frames around the library's navigation panes: Outlook bars, tasks panes and
 * toolboxes, each plain and mirrored. Frame::Open builds what they share, the menu bar, the images
 * and the view in the middle, and then has the derived class add its panes through AddPanes.
 * Commands chosen in a pane come back to Frame::OnCmdMsg, which just writes their name in the
 * view. The panes take their window ids from nextId_, while items carry ids from kFirstCommand on,
 * and OnCmdMsg tells the two apart by range.
 */
#include <deque>

#include "platform/app/controls/Edit.h"
#include "platform/app/controls/Static.h"
#include "platform/app/core/Ids.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Hebrew.h"
#include "tools/gallery/OnPaper.h"
#include "tools/gallery/res/resource.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/tabs/panes/TabbedToolbar.h"
#include "uilib/tabs/panes/outlook/OutlookBarPane.h"
#include "uilib/tabs/panes/outlook/OutlookWnd.h"
#include "uilib/tabs/panes/toolbox/ToolBox.h"
#include "uilib/tabs/panes/toolbox/ToolBoxEx.h"
#include "uilib/tabs/panes/toolbox/ToolBoxPage.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/menus/MenuBar.h"

namespace gallery {

namespace {

// Ids from 31000 to 31099 are for windows numbered by nextId_, those from 31100 on for commands.
// The ranges must not overlap, as OnCmdMsg goes by the number alone.
constexpr UINT kFirstBar = 31000;
constexpr UINT kFirstCommand = 31100;
constexpr UINT kLastCommand = 31199;
constexpr DWORD kPaneStyle = WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN;
constexpr LPCTSTR kPages[] = {u"Tables", u"Views", u"Procedures", u"Functions"};
constexpr LPCTSTR kItems[] = {u"Open",    u"Count the rows", u"Export", u"Write a script",
                              u"Compare", u"Check",          u"Repair"};

// Goes round four images, 0, 7, 14 and 21: item 5 gives 7 * (5 % 4) = 7.
int ImageOf(int item) {
    return 7 * (item % 4);
}

/// A frame of the library with a menu bar. Its view tells the last command. F6 leads from pane to pane, and through the
/// view; within a pane the keyboard is the pane's.
class Frame : public CZavuFrameWnd {
public:
    void Open(CWnd& owner, LPCTSTR title, DWORD exStyle = 0) {
        // Has to be set before LoadFrame, which creates the window and on the way calls
        // PreCreateWindow, where the style is read.
        exStyle_ = exStyle;
        if (!LoadFrame(IDR_FRAME, WS_OVERLAPPEDWINDOW, &owner)) {
            return;
        }
        SetWindowText(TextFor(*this, title));
        if (exStyle != 0) {
            TranslateMenu(::GetMenu(m_hWnd));
        }
        SetWindowPos(nullptr, 0, 0, GlobalData().Scale(860), GlobalData().Scale(520), SWP_NOMOVE | SWP_NOZORDER);
        // Loaded before AddPanes, where the derived frames draw on it. Magenta is the colour that
        // becomes transparent.
        images_.Create(IDB_TREE, 16, 0, RGB(255, 0, 255));
        // The id AFX_IDW_PANE_FIRST makes this the window that gets the room left over by the
        // docked bars.
        view_.Create(TextFor(*this, u"No command yet"), WS_CHILD | WS_VISIBLE | SS_CENTER | SS_CENTERIMAGE, CRect(),
                     this, AFX_IDW_PANE_FIRST);
        view_.SetFont(&GlobalData().fontRegular);
        menuBar_.Create(this);
        menuBar_.EnableDocking(CBRS_ALIGN_ANY);
        EnableDocking(CBRS_ALIGN_ANY);
        EnableAutoHideBars(CBRS_ALIGN_ANY);
        DockControlBar(&menuBar_);
        // Comes after docking is enabled for the frame, because the panes are docked as they are
        // added.
        AddPanes();
        // Lays out the bars and the view once, when all of them exist.
        RecalcLayout();
        ShowWindow(SW_SHOW);
    }

protected:
    virtual void AddPanes() = 0;

    static CRect PaneRect() { return {0, 0, GlobalData().Scale(200), GlobalData().Scale(300)}; }
    // Creates a pane with the next free id and docks it; the side is a CBRS_ style that goes into
    // the pane's own style.
    void Dock(CZavuDockingControlBar& pane, LPCTSTR title, DWORD side) {
        pane.CreatePane(TextFor(*this, title), this, PaneRect(), TRUE, nextId_++, kPaneStyle | side);
        pane.EnableDocking(CBRS_ALIGN_ANY);
        DockControlBar(&pane);
    }
    BOOL PreCreateWindow(CREATESTRUCT& create) override {
        create.dwExStyle |= exStyle_;
        return CZavuFrameWnd::PreCreateWindow(create);
    }
    // Catches F6 before the focused control sees it, and passes on everything else. The stops are
    // collected anew at each press, so panes hidden or closed since are left out.
    BOOL PreTranslateMessage(MSG* message) override {
        if (message->message != WM_KEYDOWN || message->wParam != VK_F6) {
            return CZavuFrameWnd::PreTranslateMessage(message);
        }
        // The view is the first stop, so the list is never empty and the remainder below is
        // defined.
        std::vector<CWnd*> stops = {&view_};
        for (CWnd* child = GetTopWindow(); child; child = child->GetNextWindow()) {
            if (dynamic_cast<CZavuDockingControlBar*>(child) && child->IsWindowVisible()) {
                stops.push_back(child);
            }
        }
        // A pane also counts as current when the focus is in one of its children.
        const auto current = std::ranges::find_if(
            stops, [focus = ::GetFocus()](CWnd* stop) { return stop->m_hWnd == focus || ::IsChild(*stop, focus); });
        const std::size_t count = stops.size();
        // Going back is written as going forward by count - 1, which avoids a negative number.
        // With 4 stops, Shift+F6 on stop 1 leads to (1 + 3) % 4 = 0.
        const std::size_t step = ::GetKeyState(VK_SHIFT) < 0 ? count - 1 : 1;
        const bool isOnNone = current == stops.end();
        // If the focus is in none of the stops, the last one gets it, whichever way the key leads.
        stops[isOnNone ? count - 1 : (static_cast<std::size_t>(current - stops.begin()) + step) % count]->SetFocus();
        return TRUE;
    }
    // The framework calls this both to run a command and, with info given, merely to ask whether
    // there is a handler. TRUE without any text is the answer to the question; it keeps the items
    // enabled though they have no message map entry. For a tool the question goes to the base
    // class.
    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override {
        const bool isTool = id >= kFirstBar && id < kFirstCommand;
        const bool isOfMenu = id == ID_FILE_OPEN || id == ID_TOOLS_GRID;
        if (code != CN_COMMAND || (isTool && info) ||
            !(isTool || isOfMenu || (id >= kFirstCommand && id <= kLastCommand))) {
            return CZavuFrameWnd::OnCmdMsg(id, code, extra, info);
        }
        if (!info) {
            // For a command of the menu, index 0 only keeps the lookup within the array; the text
            // shown is then that of CommandTip.
            const LPCTSTR chosen = isTool ? u"A tool was chosen" : kItems[isOfMenu ? 0 : id - kFirstCommand];
            view_.SetWindowText(TextFor(*this, isOfMenu ? CommandTip(id) : CString(chosen)));
        }
        return TRUE;
    }

    CImageList images_;
    UINT nextId_ = kFirstBar;

private:
    DWORD exStyle_ = 0;
    OnPaper<CStatic> view_;
    CZavuMenuBar menuBar_;
};

class OutlookFrame : public Frame {
    void AddPanes() override {
        for (CZavuOutlookBar& bar : bars_) {
            // The first of the two bars goes to the left and works as a navigation pane, the
            // second to the right without that mode.
            const bool isLeft = &bar == bars_;
            bar.SetNavigationPaneMode(isLeft);
            bar.Create(TextFor(*this, u"Shortcuts"), this, PaneRect(), nextId_++,
                       kPaneStyle | (isLeft ? CBRS_LEFT : CBRS_RIGHT));
            CZavuOutlookWnd& tabs = *bar.GetOutlookWnd();
            tabs.SetImageList(images_.m_hImageList);
            for (int page = 0; page < std::ssize(kPages); ++page) {
                tabs.AddTab(&MakePage(tabs), TextFor(*this, kPages[page]), ImageOf(page), FALSE);
            }
            tabs.SetLargeButtonCount(2);
            // A bar whose tabs are all hidden passes, since it has no page to open.
            Invariant(tabs, "the open page is a visible one",
                      [&tabs] { return tabs.GetVisibleTabCount() == 0 || tabs.IsTabVisible(tabs.GetActiveTab()); });
        }
        // The flag belongs to the class, not to one bar, so it holds for all Outlook windows in
        // the program.
        CZavuOutlookWnd::m_bAnimation = true;
    }
    CZavuOutlookBarPane& MakePage(CWnd& parent) {
        // The tabs keep the address of the page, and a deque does not move its elements when it
        // grows at the end.
        CZavuOutlookBarPane& page = pages_.emplace_back();
        page.EnableLocalImages();
        page.Create(&parent, CZavuOutlookBarPane::kPageStyle, nextId_++);
        // The parent is the tab window; with the frame as owner, the buttons' commands reach
        // Frame::OnCmdMsg.
        page.SetOwner(this);
        page.EnableTextLabels();
        for (int item = 0; item < std::ssize(kItems); ++item) {
            const HICON icon = images_.ExtractIcon(ImageOf(item));
            // The command is the item's place in kItems added to kFirstCommand, which OnCmdMsg
            // subtracts again to find the name.
            page.AddButton(icon, TextFor(*this, kItems[item]), kFirstCommand + item);
            ::DestroyIcon(icon);
        }
        Invariant(page, "it is not scrolled beyond its top", [&page] { return page.GetScrollOffset() >= 0; });
        return page;
    }

    CZavuOutlookBar bars_[2];
    std::deque<CZavuOutlookBarPane> pages_;
};

class TasksFrame : public Frame {
    void AddPanes() override {
        Dock(panes_[0], u"Tasks", CBRS_LEFT);
        Dock(panes_[1], u"With a toolbar", CBRS_RIGHT);
        panes_[1].EnableNavigationToolbar();
        panes_[1].EnableHistoryMenus();
        panes_[1].EnableScrollButtons(FALSE);
        for (CZavuTasksPane& pane : panes_) {
            Fill(pane);
            Invariant(pane, "the selected task is on the page that shows", [&pane] {
                const CZavuTasksPaneTask* const task = pane.GetSelectedTask();
                // Fill adds three groups to each page, page after page, so page 2 begins with
                // group 3 * 2 = 6. Another group in Fill would need another factor here.
                return !task || task->m_pGroup->m_pPage == pane.GetGroup(3 * pane.GetActivePage())->m_pPage;
            });
        }
    }
    void Fill(CZavuTasksPane& pane) {
        pane.SetTaskImages(images_);
        pane.EnableWrapLabels();
        const auto say = [this](LPCTSTR text) { return TextFor(*this, text); };
        pane.AddPage(say(kPages[1]));
        pane.AddPage(say(kPages[2]));
        for (int page = 0; page < pane.GetPageCount(); ++page) {
            const int main = pane.AddGroup(page, say(kPages[page]), FALSE, TRUE);
            // Gives 7, 5 and 3 tasks on pages 0, 1 and 2, so that the pages differ in length.
            for (int item = 0; item < std::ssize(kItems) - 2 * page; ++item) {
                pane.AddTask(main, say(kItems[item]), ImageOf(item), kFirstCommand + item);
            }
            const int search = pane.AddGroup(page, say(u"Search"));
            pane.AddLabel(search, say(u"Any part of a name will do, in any case."));
            // The pane is given only the window handle, so the edit control has to live here, in a
            // deque that leaves it in place as more are added.
            CEdit& edit = edits_.emplace_back();
            edit.Create(WS_CHILD | WS_BORDER, CRect(), &pane, nextId_++);
            edit.SetFont(&GlobalData().fontRegular);
            pane.AddWindow(search, edit.m_hWnd, GlobalData().Scale(22));
            const int details = pane.AddGroup(page, say(u"Details"), TRUE);
            pane.AddLabel(details, u"Orders.bak", -1, TRUE);
            pane.AddSeparator(details);
            pane.AddTask(details, say(u"Never allowed"), -1, ID_TOOLS_DENIED);
        }
    }

    CZavuTasksPane panes_[2];
    std::deque<CEdit> edits_;
};

class ToolBoxFrame : public Frame {
    void AddPanes() override {
        // Comes first, because the toolbars below are created as its children.
        tabbed_.CreateTabbedToolbar(this, WS_CHILD | WS_VISIBLE | CBRS_TOP, nextId_++);
        tabbed_.EnableDocking(CBRS_ORIENT_HORZ);
        DockControlBar(&tabbed_);
        for (CZavuToolBar& bar : toolBars_) {
            bar.Create(&tabbed_, CZavuToolBar::kDefaultStyle, nextId_++);
            bar.LoadToolBar(IDR_FRAME, 0, 0, TRUE);
            // The distance from the start of the array is the toolbar's number, 0 or 1, and so
            // picks its title.
            bar.SetWindowText(TextFor(*this, kPages[&bar - toolBars_]));
            tabbed_.AddTab(&bar, TRUE, FALSE, FALSE);
        }
        Dock(toolBox_, u"Toolbox", CBRS_LEFT);
        Dock(toolBoxEx_, u"Toolbox with groups", CBRS_RIGHT);
        for (int page = 0; page < 3; ++page) {
            Fill(*toolBox_.AddPage(TextFor(*this, kPages[page])), page);
            Fill(*toolBoxEx_.AddPage(TextFor(*this, kPages[page])), page);
        }
    }
    void Fill(CZavuToolBoxPage& page, int number) {
        page.SetImages(IDB_TREE, {16, 16});
        // Only the middle page shows its tools as a grid.
        page.SetMode(number == 1 ? CZavuToolBoxPage::ModeGrid : CZavuToolBoxPage::ModeList);
        for (int tool = 0; tool < 14; ++tool) {
            // The 14 tools go through the 7 names twice: tool 9 has the name of item 2.
            page.AddTool(TextFor(*this, kItems[tool % std::size(kItems)]), ImageOf(tool));
        }
        Invariant(page, "it is scrolled no further than its tools reach",
                  [&page] { return page.GetScrollPosition() >= 0 && page.GetScrollPosition() <= page.GetToolCount(); });
    }

    CZavuTabbedToolbar tabbed_;
    CZavuToolBar toolBars_[2];
    CZavuToolBox toolBox_;
    CZavuToolBoxEx toolBoxEx_;
};

// Frames delete themselves.
const ShownWindow outlook(u"Outlook bars", [](CWnd& owner) { (new OutlookFrame)->Open(owner, u"Outlook bars"); });
// The style reaches the window by way of PreCreateWindow. As it is not 0, Open also translates the
// menu.
const ShownWindow mirroredOutlook(u"Outlook bars, mirrored", [](CWnd& owner) {
    (new OutlookFrame)->Open(owner, u"Outlook bars", WS_EX_LAYOUTRTL);
});
const ShownWindow tasks(u"Tasks panes", [](CWnd& owner) { (new TasksFrame)->Open(owner, u"Tasks panes"); });
const ShownWindow mirrored(u"Tasks panes, mirrored",
                           [](CWnd& owner) { (new TasksFrame)->Open(owner, u"Tasks panes", WS_EX_LAYOUTRTL); });
const ShownWindow mirroredToolBoxes(u"Toolboxes, mirrored", [](CWnd& owner) {
    (new ToolBoxFrame)->Open(owner, u"Toolboxes", WS_EX_LAYOUTRTL);
});
const ShownWindow toolBoxes(u"Toolboxes", [](CWnd& owner) { (new ToolBoxFrame)->Open(owner, u"Toolboxes"); });

}  // namespace

}  // namespace gallery
