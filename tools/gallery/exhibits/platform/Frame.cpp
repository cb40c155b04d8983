/*
 * Shows a frame window with menu bar, toolbar, status bar and a splitter that holds a tree on the
 * left and a list on the right. Both views derive from Pane, which lets one control fill the view
 * and take its focus. The frame creates the views through their runtime classes, and its grid
 * command reaches into the right one to switch the lines. The last lambda drives the menu by
 * posted messages, so that the frame can also be shown with an open menu.
 */
#include "platform/app/controls/ListCtrl.h"
#include "platform/app/controls/TreeCtrl.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/app/frames/SplitterWnd.h"
#include "platform/bars/FrameWndEx.h"
#include "platform/bars/GlobalData.h"
#include "platform/bars/MenuBar.h"
#include "platform/bars/StatusBar.h"
#include "platform/bars/ToolBar.h"
#include "platform/bars/VisualManagerOffice2007.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"
#include "tools/gallery/res/resource.h"

namespace gallery {

namespace {

/// A view that one control fills.
class Pane : public CView {
protected:
    virtual CWnd& Control() = 0;
    // CView requires an OnDraw, but there is nothing to paint, as the control covers the view.
    void OnDraw(CDC*) override {}
    void OnSize(UINT, int width, int height) { Control().MoveWindow(0, 0, width, height); }
    // Passes the focus on, so that keys reach the control when the frame activates the view.
    void OnSetFocus(CWnd*) { Control().SetFocus(); }
    DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(Pane, CView)
ON_WM_SIZE()
ON_WM_SETFOCUS()
END_MESSAGE_MAP()

class TreePane : public Pane {
    DECLARE_DYNCREATE(TreePane)

    void OnInitialUpdate() override {
        tree_.Create(WS_CHILD | WS_VISIBLE | TVS_HASBUTTONS | TVS_HASLINES | TVS_LINESATROOT | TVS_SHOWSELALWAYS,
                     CRect(), this, 1);
        tree_.SetFont(&GetGlobalData().fontRegular);
        const HTREEITEM tables = tree_.InsertItem(u"Tables");
        for (const LPCTSTR name : {u"Customers", u"Orders", u"Products"}) {
            tree_.InsertItem(name, tables);
        }
        tree_.InsertItem(u"Views");
        tree_.Expand(tables, TVE_EXPAND);
        tree_.SelectItem(tables);
    }
    CWnd& Control() override { return tree_; }

    CTreeCtrl tree_;
};
// Names CView as the base because Pane declares no runtime class of its own.
IMPLEMENT_DYNCREATE(TreePane, CView)

class ListPane : public Pane {
    DECLARE_DYNCREATE(ListPane)

public:
    // SetExtendedStyle replaces the whole set of extended styles, so the row selection has to be
    // repeated each time.
    void ShowGrid(bool isShown) { list_.SetExtendedStyle(LVS_EX_FULLROWSELECT | (isShown ? LVS_EX_GRIDLINES : 0)); }

private:
    void OnInitialUpdate() override {
        list_.Create(WS_CHILD | WS_VISIBLE | LVS_REPORT | LVS_SHOWSELALWAYS, CRect(), this, 1);
        list_.SetFont(&GetGlobalData().fontRegular);
        ShowGrid(true);
        int column = 0;
        for (const LPCTSTR title : {u"Id", u"Customer", u"Placed"}) {
            list_.InsertColumn(column++, title, LVCFMT_LEFT, Page::Scaled(120));
        }
        for (int row = 0; row < 40; ++row) {
            CString text;
            // Row 5 gets the id 10253 and "Alfreds"; row 6, a multiple of 3, gets 10254 and
            // "Berglund".
            text.Format(u"%d", 10248 + row);
            list_.InsertItem(row, text);
            list_.SetItemText(row, 1, row % 3 ? u"Alfreds" : u"Berglund");
            list_.SetItemText(row, 2, u"2024-12-24");
        }
    }
    CWnd& Control() override { return list_; }

    CListCtrl list_;
};
IMPLEMENT_DYNCREATE(ListPane, CView)

class Frame : public CFrameWndEx {
protected:
    int OnCreate(LPCREATESTRUCT create) {
        // The base class has to build its part first; returning -1 makes the creation of the
        // window fail.
        if (CFrameWndEx::OnCreate(create) == -1) {
            return -1;
        }
        menuBar_.Create(this);
        toolBar_.Create(this);
        toolBar_.LoadToolBar(IDR_FRAME);
        statusBar_.Create(this);
        const UINT panes[] = {ID_SEPARATOR, ID_INDICATOR_CAPS, ID_INDICATOR_NUM};
        statusBar_.SetIndicators(panes, std::size(panes));
        // Bars can only be docked once they are created. The menu bar goes first, to stand above
        // the toolbar.
        DockPane(&menuBar_);
        DockPane(&toolBar_);
        return 0;
    }
    // The splitter takes the place of the default view, so the base method is not called.
    // CreateStatic must come first because the views go into its cells, and a failure at any step
    // stops the rest and is returned.
    BOOL OnCreateClient(LPCREATESTRUCT, CCreateContext* context) override {
        return splitter_.CreateStatic(this, 1, 2) &&
               splitter_.CreateView(0, 0, RUNTIME_CLASS(TreePane), CSize(Page::Scaled(160), 0), context) &&
               splitter_.CreateView(0, 1, RUNTIME_CLASS(ListPane), CSize(0, 0), context);
    }
    void OnOpen() { ::MessageBox(m_hWnd, u"Open was chosen.", u"Frame", MB_OK); }
    void OnGrid() {
        hasGrid_ = !hasGrid_;
        // The cast relies on OnCreateClient putting a ListPane into row 0, column 1.
        static_cast<ListPane*>(splitter_.GetPane(0, 1))->ShowGrid(hasGrid_);
    }
    // The framework asks for this state when it updates the item, so OnGrid only has to change the
    // flag.
    void OnUpdateGrid(CCmdUI* ui) { ui->SetCheck(hasGrid_); }
    // The command has a handler, which would otherwise make the framework enable its item.
    void OnUpdateDenied(CCmdUI* ui) { ui->Enable(FALSE); }
    // Posted, so that this handler returns before the window is closed and the frame object
    // deleted.
    void OnExit() { PostMessage(WM_CLOSE); }
    DECLARE_MESSAGE_MAP()

private:
    CMFCMenuBar menuBar_;
    CMFCToolBar toolBar_;
    CMFCStatusBar statusBar_;
    CSplitterWnd splitter_;
    // Has to start out equal to the ShowGrid call in ListPane::OnInitialUpdate, or the check mark
    // and the lines would disagree.
    bool hasGrid_ = true;
};

BEGIN_MESSAGE_MAP(Frame, CFrameWndEx)
ON_WM_CREATE()
ON_COMMAND(ID_FILE_OPEN, OnOpen)
ON_COMMAND(ID_TOOLS_GRID, OnGrid)
ON_UPDATE_COMMAND_UI(ID_TOOLS_GRID, OnUpdateGrid)
ON_COMMAND(ID_TOOLS_DENIED, OnOpen)
ON_UPDATE_COMMAND_UI(ID_TOOLS_DENIED, OnUpdateDenied)
ON_COMMAND(ID_APP_EXIT, OnExit)
END_MESSAGE_MAP()

const ShownWindow frame(
    u"Frame",
    [](CWnd&) {
        // The look is chosen before the frame is made, so that its bars are created with it.
        CMFCVisualManagerOffice2007::SetStyle(CMFCVisualManagerOffice2007::Office2007_LunaBlue);
        CMFCVisualManager::SetDefaultManager(RUNTIME_CLASS(CMFCVisualManagerOffice2007));
        auto* const window = new Frame;  // deletes itself
        window->LoadFrame(IDR_FRAME);
        window->MoveWindow(40, 40, Page::Scaled(700), Page::Scaled(420));
        window->ShowWindow(SW_SHOW);
    },
    // Once more, with an open menu.
    [](HWND window) {
        // Calls alternate: the first posts the keys and returns true, the second only returns
        // false, and a third starts over. The keys are posted because a menu runs its own message
        // loop, in which a sent message would keep this function waiting.
        static bool hasMenu = false;
        hasMenu = !hasMenu;
        if (hasMenu) {
            ::PostMessage(window, WM_SYSCOMMAND, SC_KEYMENU, 0);
            ::PostMessage(window, WM_KEYDOWN, VK_DOWN, 0);
        }
        return hasMenu;
    });

}  // namespace

}  // namespace gallery
