// A small program with nearly everything: documents as tabs, panes around them, toolbars that can be customized. It
// remembers how it was left.

#include "tools/gallery/exhibits/workbench/workbench.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/frames/MultiDocTemplate.h"
#include "tools/gallery/Browser.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"
#include "tools/gallery/exhibits/docking/FilledPane.h"
#include "tools/gallery/exhibits/workbench/Documents.h"
#include "tools/gallery/exhibits/workbench/ScrolledText.h"
#include "uilib/customize/ToolbarCustomize.h"
#include "uilib/docking/Places.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/foundation/settings/AppWorkspace.h"
#include "uilib/frames/mdi/MDIFrameWnd.h"
#include "uilib/planner/calendar/Calendar.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/elements/RibbonRadioButton.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/tabs/panes/outlook/OutlookBarPane.h"
#include "uilib/tabs/panes/outlook/OutlookWnd.h"
#include "uilib/tabs/panes/tasks/TasksPane.h"
#include "uilib/tabs/panes/toolbox/ToolBox.h"
#include "uilib/tabs/panes/toolbox/ToolBoxPage.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/menus/MenuBar.h"

namespace gallery {

namespace {

// Open loads and DestroyWindow saves under this name, and m_workspace is made with it too, so a
// change here leaves behind whatever was saved under the old one.
constexpr LPCTSTR kStateProfile = u"Workbench";
constexpr DWORD kPaneStyle = WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | CBRS_FLOAT_MULTI;

/// A click begins a document.
class DocumentBox : public CZavuToolBox {
public:
    // The index of the tool is added to the first command: tool 0 gives ID_WORKBENCH_NEW_ORDERS,
    // tool 1 the number after it, which has to be ID_WORKBENCH_NEW_DIARY. The command numbers must
    // therefore follow the order in which FillPanes adds the tools. It is posted, so the document
    // is made after the click has been handled.
    void OnClickTool(int, int tool) override {
        GetOwner()->PostMessage(WM_COMMAND, ID_WORKBENCH_NEW_ORDERS + static_cast<WPARAM>(tool));
    }
};

/// A kind of documents that the program knows while a window for them is open, so that changes to their menu are kept.
class KindOfDocuments {
public:
    explicit KindOfDocuments(CRuntimeClass* view)
        : m_pTemplate(new CMultiDocTemplate(IDR_WORKBENCH_DOCUMENT, RUNTIME_CLASS(WorkbenchDocument),
                                            RUNTIME_CLASS(CZavuMDIChildWnd), view)) {
        AfxGetApp()->AddDocTemplate(m_pTemplate);
    }
    ~KindOfDocuments() { AfxGetApp()->RemoveDocTemplate(m_pTemplate); }
    KindOfDocuments(const KindOfDocuments&) = delete;
    KindOfDocuments& operator=(const KindOfDocuments&) = delete;

    CMultiDocTemplate* operator->() const { return m_pTemplate; }

private:
    CMultiDocTemplate* const m_pTemplate;
};

// The frame of the exhibit. Open creates the window, and OnCreate builds bars and panes during
// that call; documents come last, because a diary is linked to the calendar in its pane. Every new
// document goes through CreateDocumentWindow, whether a command or the first start asks for it.
class Workbench : public CZavuMDIFrameWnd {
public:
    void Open() {
        if (!LoadFrame(IDR_WORKBENCH_FRAME)) {
            return;
        }
        // Without a saved state, or with one that brought back no document, there are two to begin
        // with. The counter is shared by both kinds, so after a bare start they are called "Diary
        // 1" and "Orders 2".
        if (!LoadMDIState(kStateProfile) || GetClientArea().GetChildren().IsEmpty()) {
            OnNewDiary();
            OnNewOrders();
        }
        ShowWindow(AfxGetApp()->m_nCmdShow);  // as it was left
        Invariant(*this, "every pane is in the frame, in a floating frame, or a document", [this] {
            // A pane whose window does not exist passes; otherwise the frame must find it by its
            // number, or it must have some parent. The numbers from AddPanes must therefore stay
            // distinct.
            return std::ranges::all_of(Panes(), [this](CZavuDockingControlBar* pane) {
                return !pane->m_hWnd || GetControlBar(static_cast<UINT>(pane->GetDlgCtrlID())) || pane->GetParent();
            });
        });
    }

    // They have no files, and their names tell their kind.
    CZavuMDIChildWnd* CreateFirstDocumentWindow(LPCTSTR name, CObject* object) override {
        return CreateDocumentWindow(name, object);
    }
    // The name alone picks the template: "Diary 3" begins with kDiary and goes to m_diaries, while
    // any other name, "Orders 2" as well as an unknown one, goes to m_orders. A new kind of
    // document needs a branch here.
    CZavuMDIChildWnd* CreateDocumentWindow(LPCTSTR name, CObject*) override {
        const int before = GetClientArea().GetChildren().GetCount();
        (CString(name).Find(kDiary) == 0 ? m_diaries : m_orders)->OpenDocumentFile(name);
        auto* const child = dynamic_cast<CZavuMDIChildWnd*>(MDIGetActive());
        // If nothing was opened, the active child is still the one from before. Only the changed
        // count tells that it is the new window, which would otherwise be returned and linked a
        // second time.
        if (!child || GetClientArea().GetChildren().GetCount() == before) {
            return nullptr;
        }
        // Only diaries follow the calendar pane. FillPanes has created m_days by now, since
        // documents are opened after LoadFrame.
        if (auto* const diary = dynamic_cast<DiaryView*>(child->GetActiveView())) {
            diary->Link(m_days);
        }
        return child;
    }

    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override {
        // A command may close this window.
        const HWND window = m_hWnd;
        const BOOL isHandled = CZavuMDIFrameWnd::OnCmdMsg(id, code, extra, info);
        // The handle was copied beforehand because this object may be gone with its window;
        // IsWindow therefore has to come before any member is touched. A call with `info` only
        // looks for a handler, and other codes than CN_COMMAND include the updates of buttons, so
        // neither is logged. Before FillPanes there is no log to write to.
        if (isHandled && code == CN_COMMAND && !info && ::IsWindow(window) && m_logText.m_hWnd) {
            Log(CommandTip(id));
        }
        return isHandled;
    }

protected:
    // The base class comes first, as it makes the client area that is used right after it. AddBars
    // is virtual and runs here rather than in a constructor, so the version of RibbonWorkbench is
    // reached.
    int OnCreate(LPCREATESTRUCT create) {
        if (CZavuMDIFrameWnd::OnCreate(create) == -1) {
            return -1;
        }
        GetClientArea().SwitchMDITabGroups(TRUE, TabOptions());
        // Has to be loaded before AddPanes, because FillPanes hands these pictures to the
        // shortcuts and the tasks.
        m_images.Create(IDR_WORKBENCH_TOOLS, 16, 0, CLR_NONE);
        EnableDocking(CBRS_ALIGN_ANY);
        EnableAutoHideBars(CBRS_ALIGN_ANY);
        InitUserToolbars(ID_WORKBENCH_FIRST_USER_BAR, ID_WORKBENCH_LAST_USER_BAR);
        SetBarListCommand(ID_WORKBENCH_BARS);
        m_FrameDockMgr.EnableControlBarMenu(TRUE, ID_WORKBENCH_CUSTOMIZE, u"Customize...");
        AddBars();
        AddPanes();
        return 0;
    }

    void OnNewOrders() { OpenNew(kOrders); }
    void OnNewDiary() { OpenNew(kDiary); }

    // One handler for three commands: groups are a case of their own, and of the other two
    // ID_WORKBENCH_TABS turns tabs on while ID_WORKBENCH_WINDOWS turns them off.
    void OnMode(UINT mode) {
        if (mode == ID_WORKBENCH_GROUPS) {
            GetClientArea().SwitchMDITabGroups(TRUE, TabOptions());
        } else {
            GetClientArea().SwitchMDITabs(mode == ID_WORKBENCH_TABS, TabOptions());
        }
    }
    // The commands must be numbered in the order of the kinds that AreMDITabs writes, starting
    // with the one for windows, since the kind is simply added to the first command.
    void OnUpdateMode(CCmdUI* ui) {
        int kind = NoTabs;
        AreMDITabs(&kind);
        ui->SetRadio(ui->m_nID == static_cast<UINT>(ID_WORKBENCH_WINDOWS + kind));
    }
    void OnSplit() {
        CZavuMainClientAreaWnd& client = GetClientArea();
        // Groups that are stacked get the new one with FALSE, any other arrangement with TRUE, so
        // a split carries on in the direction that is already there.
        client.SplitGroup(client.GetActiveGroup(), client.GetGroupAlign() != CZavuMainClientAreaWnd::AlignStacked);
    }
    // OnSplit passes the active group on without looking at it, so this condition is what it
    // depends on.
    void OnUpdateSplit(CCmdUI* ui) { ui->Enable(GetClientArea().HasTabGroups() && GetClientArea().GetActiveGroup()); }
    // The looks belong to the gallery's main window, not to this frame. The message map lets no
    // number below ID_WORKBENCH_FIRST_LOOK through, so the subtraction cannot wrap; the range may
    // be longer than the list of looks, hence the comparison with its size.
    void OnLook(UINT command) {
        const std::size_t look = command - ID_WORKBENCH_FIRST_LOOK;
        if (auto* const browser = dynamic_cast<Browser*>(AfxGetMainWnd()); browser && look < Looks().size()) {
            browser->ChooseLook(Looks()[look]);
        }
    }
    void OnUpdateLook(CCmdUI* ui) {
        const std::size_t look = ui->m_nID - ID_WORKBENCH_FIRST_LOOK;
        const auto* const browser = dynamic_cast<Browser*>(AfxGetMainWnd());
        // Compared by address, so ChosenLook has to answer a pointer into the very list that
        // Looks() returns, not to a copy.
        ui->SetRadio(browser && look < Looks().size() && browser->ChosenLook() == &Looks()[look]);
    }
    void OnCustomize() {
        auto sheet = std::make_unique<CZavuToolbarCustomize>(this, TRUE);
        sheet->EnableUserDefinedToolbars();
        // Until the window exists the pointer owns the sheet and deletes it if Create fails.
        if (sheet->Create()) {
            static_cast<void>(sheet.release());  // it deletes itself with its window
        }
    }
    // Posted, so this command is finished and logged before the window begins to close.
    void OnExit() { PostMessage(WM_CLOSE); }

    /// After the documents were asked, so that each has its name.
    BOOL DestroyWindow() override {
        // Saved before the base class destroys the window, while documents and panes are still
        // there to be described.
        SaveMDIState(kStateProfile);
        return CZavuMDIFrameWnd::DestroyWindow();
    }
    DECLARE_MESSAGE_MAP()

    /// The menu bar and the toolbar, or what stands in for them.
    virtual void AddBars() {
        m_menuBar.Create(this);
        m_tools.Create(this, CZavuToolBar::kDefaultStyle | CBRS_TOOLTIPS | CBRS_FLYBY | CBRS_SIZE_DYNAMIC,
                       IDR_WORKBENCH_TOOLS);
        m_tools.LoadToolBar(IDR_WORKBENCH_TOOLS);
        m_tools.SetWindowText(u"Standard");
        m_tools.EnableCustomizeButton(TRUE, ID_WORKBENCH_CUSTOMIZE, u"Customize...");
        // Each bar must allow docking before it is docked. The menu bar goes first, the toolbar
        // after it.
        for (CZavuControlBar* const bar : std::initializer_list<CZavuControlBar*>{&m_menuBar, &m_tools}) {
            bar->EnableDocking(CBRS_ALIGN_ANY);
            DockControlBar(bar, AFX_IDW_DOCKBAR_TOP);
        }
    }

private:
    static constexpr LPCTSTR kOrders = u"Orders";
    static constexpr LPCTSTR kDiary = u"Diary";

    // Both OnCreate and OnMode take their options from here, so the close button on the active tab
    // survives a change of mode.
    static CZavuMDITabOptions TabOptions() {
        CZavuMDITabOptions options;
        options.bActiveTabClose = true;
        return options;
    }

    // AddPanes enables docking by this list and Open checks by it. A new pane has to be added here
    // as well, or it gets neither.
    std::vector<CZavuDockingControlBar*> Panes() {
        return {&m_shortcuts, &m_calendar, &m_tasks, &m_toolBox, &m_log, &m_notes};
    }

    // The numbers are given out in order of creation, from the first for the shortcuts to the
    // first plus 5 for the notes. ID_WORKBENCH_LAST_PANE, which FillPanes uses for a page, has to
    // lie beyond these.
    void AddPanes() {
        UINT id = ID_WORKBENCH_FIRST_PANE;
        const auto size = [](int width, int height) { return CRect(0, 0, Page::Scaled(width), Page::Scaled(height)); };
        m_shortcuts.Create(u"Shortcuts", this, size(170, 260), id++, kPaneStyle | CBRS_LEFT);
        m_calendar.CreatePane(u"Calendar", this, size(170, 190), TRUE, id++, kPaneStyle | CBRS_LEFT);
        m_tasks.CreatePane(u"Tasks", this, size(180, 300), TRUE, id++, kPaneStyle | CBRS_RIGHT);
        m_toolBox.CreatePane(u"Toolbox", this, size(180, 300), TRUE, id++, kPaneStyle | CBRS_RIGHT);
        m_log.CreatePane(u"Log", this, size(300, 90), TRUE, id++, kPaneStyle | CBRS_BOTTOM);
        m_notes.CreatePane(u"Notes", this, size(300, 90), TRUE, id++, kPaneStyle | CBRS_BOTTOM);
        // The contents are children of the panes, so they can only be made once the panes have
        // windows.
        FillPanes();
        for (CZavuDockingControlBar* const pane : Panes()) {
            pane->EnableDocking(CBRS_ALIGN_ANY);
        }
        // A pane that is placed relative to another needs that one docked first: the calendar goes
        // below the shortcuts, and the toolbox joins the tasks. The notes are docked at the bottom
        // before they are set to hide there.
        m_shortcuts.DockToFrameWindow(CBRS_ALIGN_LEFT);
        m_calendar.DockNextToBar(&m_shortcuts, CBRS_ALIGN_BOTTOM);
        m_tasks.DockToFrameWindow(CBRS_ALIGN_RIGHT);
        m_toolBox.DockToPane(&m_tasks, kDockByCommand, FALSE);
        m_log.DockToFrameWindow(CBRS_ALIGN_BOTTOM);
        m_notes.DockToFrameWindow(CBRS_ALIGN_BOTTOM);
        m_notes.SetAutoHideMode(TRUE, CBRS_ALIGN_BOTTOM, nullptr, FALSE);
    }

    void FillPanes() {
        CZavuOutlookWnd& tabs = *m_shortcuts.GetOutlookWnd();
        tabs.SetImageList(m_images.m_hImageList);
        m_page.EnableLocalImages();
        m_page.Create(&tabs, CZavuOutlookBarPane::kPageStyle, ID_WORKBENCH_LAST_PANE);
        // The buttons' commands are meant for the frame, though the page is a child of the tabs.
        m_page.SetOwner(this);
        m_page.EnableTextLabels();
        const std::pair<int, UINT> shortcuts[] = {{0, ID_WORKBENCH_NEW_ORDERS}, {1, ID_WORKBENCH_NEW_DIARY}};
        for (const auto& [image, command] : shortcuts) {
            // ExtractIcon makes a new icon that belongs to the caller, so each round destroys its
            // own.
            const HICON icon = m_images.ExtractIcon(image);
            m_page.AddButton(icon, CommandTip(command), command);
            ::DestroyIcon(icon);
        }
        tabs.AddTab(&m_page, u"Documents", 0, FALSE);

        m_days.Create(WS_CHILD | WS_VISIBLE, CRect(), &m_calendar, 1);
        m_days.EnableVisualManagerStyle();
        m_days.EnableMultipleSelection();

        m_tasks.SetTaskImages(m_images);
        // Workbench has no entry in its message map for the four commands of this group, unlike
        // those of the next one; they depend on being routed to some other handler. The number
        // before each command picks a picture, the same as on the ribbon.
        const int document = m_tasks.AddGroup(0, u"This document", FALSE, TRUE);
        m_tasks.AddTask(document, u"Add an entry", 7, ID_WORKBENCH_ADD);
        m_tasks.AddTask(document, u"Delete the selected", 8, ID_WORKBENCH_DELETE);
        m_tasks.AddTask(document, u"Go to today", 9, ID_WORKBENCH_TODAY);
        m_tasks.AddTask(document, u"Look at the pages", 3, ID_FILE_PRINT_PREVIEW);
        const int more = m_tasks.AddGroup(0, u"More");
        m_tasks.AddTask(more, u"New list of orders", 0, ID_WORKBENCH_NEW_ORDERS);
        m_tasks.AddTask(more, u"New diary", 1, ID_WORKBENCH_NEW_DIARY);

        CZavuToolBoxPage& page = *m_toolBox.AddPage(u"Documents");
        page.SetImages(IDR_WORKBENCH_TOOLS, {16, 16});
        // The order counts: DocumentBox turns the position of a tool into a command.
        page.AddTool(kOrders, 0);
        page.AddTool(kDiary, 1);

        // From here on OnCmdMsg finds a window to log to. The log can only be read, whereas the
        // notes below can be edited.
        m_logText.Create(ES_READONLY, &m_log, 1);
        m_notesText.Create(0, &m_notes, 1);
        m_notesText.SetText(u"Call the harbour master.");
    }

    void OpenNew(LPCTSTR name) {
        CString title;
        // Names that came back with the saved state are skipped, as the counter starts at 0 in
        // each frame. With "Orders 1" open, the first new list tries 1, finds it taken and becomes
        // "Orders 2". The counter never goes back, so the number of a closed document is not given
        // out again by this frame.
        do {
            title.Format(u"%s %d", name, ++m_nDocuments);
        } while (IsOpen(title));
        CreateDocumentWindow(title, nullptr);
    }
    bool IsOpen(const CString& title) {
        for (CZavuMDIChildWnd* const child : GetClientArea().GetChildren()) {
            const CDocument* const document = child->GetActiveDocument();
            if (document && document->GetTitle() == title) {
                return true;
            }
        }
        return false;
    }

    void Log(const CString& text) {
        // A command without a tip would leave an empty line.
        if (!text.IsEmpty()) {
            m_logText.Append(text);
        }
    }

    CZavuAppWorkspace m_workspace{kStateProfile};
    // This setting and the next belong to the whole library, not to this frame; as members, the
    // scoped values last as long as the frame does.
    CZavuScopedValue<BOOL> m_themedDialogs{GlobalData().bStdDialogsUseVisualManager, TRUE};
    CZavuScopedValue<int> m_dockingMode{CZavuDockManager::nDockModeGlobal, kDockSmart | kDockImmediate};
    KindOfDocuments m_orders{RUNTIME_CLASS(OrdersView)};
    KindOfDocuments m_diaries{RUNTIME_CLASS(DiaryView)};
    CImageList m_images;
    CZavuMenuBar m_menuBar;
    CZavuToolBar m_tools;
    CZavuOutlookBar m_shortcuts;
    CZavuOutlookBarPane m_page;
    // Each content is declared before the pane that is given a reference to it, here and for the
    // two texts below. It is thus constructed earlier and destroyed later than its pane.
    CZavuCalendar m_days;
    FilledPane m_calendar{m_days};
    CZavuTasksPane m_tasks;
    DocumentBox m_toolBox;
    ScrolledText m_logText;
    FilledPane m_log{m_logText};
    ScrolledText m_notesText;
    FilledPane m_notes{m_notesText};
    int m_nDocuments = 0;
};

BEGIN_MESSAGE_MAP(Workbench, CZavuMDIFrameWnd)
ON_WM_CREATE()
ON_COMMAND(ID_WORKBENCH_NEW_ORDERS, OnNewOrders)
ON_COMMAND(ID_WORKBENCH_NEW_DIARY, OnNewDiary)
ON_COMMAND_RANGE(ID_WORKBENCH_WINDOWS, ID_WORKBENCH_GROUPS, OnMode)
ON_UPDATE_COMMAND_UI_RANGE(ID_WORKBENCH_WINDOWS, ID_WORKBENCH_GROUPS, OnUpdateMode)
ON_COMMAND(ID_WORKBENCH_SPLIT, OnSplit)
ON_UPDATE_COMMAND_UI(ID_WORKBENCH_SPLIT, OnUpdateSplit)
ON_COMMAND_RANGE(ID_WORKBENCH_FIRST_LOOK, ID_WORKBENCH_LAST_LOOK, OnLook)
ON_UPDATE_COMMAND_UI_RANGE(ID_WORKBENCH_FIRST_LOOK, ID_WORKBENCH_LAST_LOOK, OnUpdateLook)
ON_COMMAND(ID_WORKBENCH_CUSTOMIZE, OnCustomize)
ON_COMMAND(ID_WORKBENCH_EXIT, OnExit)
END_MESSAGE_MAP()

/// The same with a ribbon.
class RibbonWorkbench : public Workbench {
protected:
    // Takes the place of the menu bar and the toolbar, whose members are still there but never get
    // a window.
    void AddBars() override {
        m_ribbon.Create(this);
        struct Item {
            UINT command;
            LPCTSTR text;
            int image;
        };
        // What follows the line break in a text is the key tip. These letters must differ within a
        // category; T can serve both Today and Tabs because they are in different ones.
        const auto add = [](CZavuRibbonPanel& panel, std::initializer_list<Item> items) {
            for (const Item& item : items) {
                panel.Add(std::make_unique<CZavuRibbonButton>(item.command, item.text, item.image));
            }
        };
        CZavuRibbonCategory& home = *m_ribbon.AddCategory(u"&Home", IDR_WORKBENCH_TOOLS);
        add(*home.AddPanel(u"Documents"), {{ID_WORKBENCH_NEW_ORDERS, u"New &orders\nO", 0},
                                           {ID_WORKBENCH_NEW_DIARY, u"New &diary\nD", 1},
                                           {ID_FILE_PRINT_PREVIEW, u"Print pre&view\nR", 3}});
        add(*home.AddPanel(u"Clipboard"),
            {{ID_EDIT_CUT, u"Cu&t\nX", 4}, {ID_EDIT_COPY, u"&Copy\nC", 5}, {ID_EDIT_PASTE, u"&Paste\nV", 6}});
        add(*home.AddPanel(u"Entries"), {{ID_WORKBENCH_ADD, u"&Add\nA", 7},
                                         {ID_WORKBENCH_DELETE, u"De&lete\nL", 8},
                                         {ID_WORKBENCH_TODAY, u"Toda&y\nT", 9}});
        CZavuRibbonCategory& view = *m_ribbon.AddCategory(u"&View", IDR_WORKBENCH_TOOLS);
        CZavuRibbonPanel& documents = *view.AddPanel(u"Documents");
        // The buttons hold no state of their own choice: Workbench::OnUpdateMode marks the one
        // that matches the present mode.
        const std::pair<UINT, LPCTSTR> modes[] = {{ID_WORKBENCH_WINDOWS, u"Windows\nW"},
                                                  {ID_WORKBENCH_TABS, u"Tabs\nT"},
                                                  {ID_WORKBENCH_GROUPS, u"Tab groups\nG"}};
        for (const auto& [command, text] : modes) {
            documents.Add(std::make_unique<CZavuRibbonRadioButton>(command, text));
        }
        add(*view.AddPanel(u"Window"), {{ID_WORKBENCH_SPLIT, u"New &group\nN", -1}});
        add(*view.AddPanel(u"Ribbon"), {{ID_WORKBENCH_GUEST_TAB, u"A tab for &five seconds\nF", -1}});
        m_ribbon.SetQuickAccessCommands({ID_WORKBENCH_NEW_ORDERS, ID_WORKBENCH_NEW_DIARY});
        AddControlBar(&m_ribbon);
    }

    /// It goes whatever the user does with it by then.
    void OnGuestTab() {
        constexpr UINT kStay = 5000;
        // While the tab is there, another click adds no second one but sets the same timer anew.
        // Clicks at 0 and 3 seconds make it go at 8.
        if (!m_guest) {
            m_guest = m_ribbon.AddCategory(u"&Guest", IDR_WORKBENCH_TOOLS);
            CZavuRibbonPanel& panel = *m_guest->AddPanel(u"Documents");
            panel.Add(std::make_unique<CZavuRibbonButton>(ID_WORKBENCH_NEW_DIARY, u"New &diary\nD", 1));
            // Command 0, because this button is only there for the menu below it.
            auto more = std::make_unique<CZavuRibbonButton>(0, u"&More\nM", 0);
            more->AddSubItem(std::make_unique<CZavuRibbonButton>(ID_WORKBENCH_NEW_ORDERS, u"New &orders", 0));
            panel.Add(std::move(more));
        }
        SetTimer(kGuestTimer, kStay, nullptr);
    }
    void OnTimer(UINT_PTR id) {
        if (id != kGuestTimer) {
            Workbench::OnTimer(id);
            return;
        }
        // A window's timer repeats until it is killed, and this one is to fire once.
        KillTimer(id);
        if (m_guest) {
            // The index is looked up only now, since the categories may have changed in the
            // meantime. The weak pointer has to become null with the removed category, or
            // OnGuestTab would not add it again.
            m_ribbon.RemoveCategory(m_ribbon.GetCategoryIndex(m_guest));
        }
    }
    DECLARE_MESSAGE_MAP()

private:
    static constexpr UINT_PTR kGuestTimer = 31500;

    CZavuRibbonBar m_ribbon;
    CZavuWeakPtr<CZavuRibbonCategory> m_guest;
};

BEGIN_MESSAGE_MAP(RibbonWorkbench, Workbench)
ON_WM_TIMER()
ON_COMMAND(ID_WORKBENCH_GUEST_TAB, OnGuestTab)
END_MESSAGE_MAP()

// The frames delete themselves.
const ShownWindow workbench(u"Workbench", [](CWnd&) { (new Workbench)->Open(); });
const ShownWindow ribbonWorkbench(u"Workbench with a ribbon", [](CWnd&) { (new RibbonWorkbench)->Open(); });

}  // namespace

}  // namespace gallery
