// The library's frame for several documents, a document that is edited inside another, and a bar at the screen's edge.

#include "tools/gallery/exhibits/frames/workspace.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/app/frames/MultiDocTemplate.h"
#include "platform/app/inplace/OleServerDoc.h"
#include "platform/app/printing/PrintInfo.h"
#include "platform/base/Exception.h"
#include "platform/base/files/MemoryFile.h"
#include "platform/base/objects/Archive.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Hebrew.h"
#include "tools/gallery/Page.h"
#include "tools/gallery/exhibits/docking/ListPane.h"
#include "uilib/docking/Places.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/frames/appbar/AppBarWnd.h"
#include "uilib/frames/inplace/OleIPFrameWnd.h"
#include "uilib/frames/mdi/MDIFrameWnd.h"
#include "uilib/frames/preview/PrintPreviewView.h"
#include "uilib/toolbars/menus/MenuBar.h"

namespace gallery {

namespace {

using namespace docking;

/// Its path is only its name.
class Report : public CDocument {
    DECLARE_DYNCREATE(Report)

public:
    // Nothing is read from disk; TRUE lets the template take any name as an opened document.
    BOOL OnOpenDocument(LPCTSTR) override { return TRUE; }
    // FALSE keeps these names, which belong to no file, out of the list of recent files.
    void SetPathName(LPCTSTR path, BOOL) override { CDocument::SetPathName(path, FALSE); }
};
IMPLEMENT_DYNCREATE(Report, CDocument)

class ReportView : public CView {
    DECLARE_DYNCREATE(ReportView)

public:
    /// A chart whose bars follow from the document's name.
    void OnDraw(CDC* dc) override {
        // All measures are fractions of an inch on the device at hand, so the same code serves the
        // screen, the preview and the printer.
        const int inch = dc->GetDeviceCaps(LOGPIXELSY);
        if (!dc->IsPrinting()) {
            dc->FillSolidRect(ClientRectOf(this), RGB(255, 255, 255));
        }
        // The last character of the title is the seed, and 1 stands in for an empty title. "Report
        // 3" gives '3' = 51, so red is 40 + 3570 % 160 = 90 and blue is 210 - 2550 % 130 = 130.
        int seed = GetDocument()->GetTitle().IsEmpty() ? 1 : GetDocument()->GetTitle().Right(1)[0];
        const COLORREF color = RGB(40 + seed * 70 % 160, 110, 210 - seed * 50 % 130);
        for (int row = 1; row <= 12; ++row) {
            // Each bar's length follows from the one before. A seed of 51 becomes 1898 % 100 = 98,
            // which at 96 dots per inch makes a bar of 32 + 188 = 220 pixels. The seed stays
            // within 0 to 99, so a bar is at most about 2.3 inches long.
            seed = (seed * 37 + 11) % 100;
            dc->FillSolidRect(inch / 4, row * inch / 4, inch / 3 + seed * inch / 50, inch / 6, color);
        }
    }
    BOOL OnPreparePrinting(CPrintInfo* info) override {
        // The page count has to be known before DoPreparePrinting, which offers it in the print
        // dialog. OnDraw does not look at the page number, so the three pages are alike.
        info->SetMaxPage(3);
        return DoPreparePrinting(info);
    }

protected:
    void OnPreview() { CZavuPrintPreviewView::Show(this); }
    DECLARE_MESSAGE_MAP()
};
IMPLEMENT_DYNCREATE(ReportView, CView)

BEGIN_MESSAGE_MAP(ReportView, CView)
ON_COMMAND(ID_FILE_PRINT_PREVIEW, OnPreview)
END_MESSAGE_MAP()

class GuestFrame : public CZavuOleIPFrameWnd {
    DECLARE_DYNCREATE(GuestFrame)

public:
    // Puts a bar of the guest into the frame of its host, as editing in place asks for: the bar's
    // window is a child of the host, while the object stays a member here.
    BOOL OnCreateControlBars(CWnd* frame, CWnd* document) override {
        CZavuOleIPFrameWnd::OnCreateControlBars(frame, document);
        CZavuOleCntrFrameWnd* const host = GetContainerFrame();
        m_bar.Create(host);
        m_bar.InsertButton(std::make_unique<CZavuToolbarButton>(ID_WORKSPACE_GUEST, -1, u"Done"));
        m_bar.SetToolBarBtnText(0, u"Done", TRUE, FALSE);
        m_bar.EnableDocking(CBRS_ALIGN_ANY);
        // Both the bar and the frame must allow docking before DockControlBar is called.
        host->EnableDocking(CBRS_ALIGN_ANY);
        host->DockControlBar(&m_bar);
        return TRUE;
    }

protected:
    // Posted and not sent, because the workspace answers by ending the guest's session, and this
    // handler should have returned by then.
    void OnDone() { GetTopLevelFrame()->PostMessage(WM_COMMAND, ID_WORKSPACE_GUEST); }
    DECLARE_MESSAGE_MAP()

private:
    CZavuToolBar m_bar;
};
IMPLEMENT_DYNCREATE(GuestFrame, CZavuOleIPFrameWnd)

BEGIN_MESSAGE_MAP(GuestFrame, CZavuOleIPFrameWnd)
ON_COMMAND(ID_WORKSPACE_GUEST, OnDone)
END_MESSAGE_MAP()

class Workspace : public CZavuMDIFrameWnd {
public:
    static Workspace& Open(UINT mode, DWORD exStyle = 0) {
        auto* const frame = new Workspace;  // deletes itself
        // Must be set before LoadFrame, during which PreCreateWindow and OnCreate read it.
        frame->m_exStyle = exStyle;
        frame->LoadFrame(IDR_WORKSPACE_FRAME);
        frame->MoveWindow(40, 40, Page::Scaled(820), Page::Scaled(520));
        frame->ShowWindow(SW_SHOW);
        // The mode is chosen before the first document exists, so the four reports open straight
        // into windows, tabs or groups.
        frame->OnMode(mode);
        for (int count = 0; count < 4; ++count) {
            frame->OnNew();
        }
        Invariant(*frame, "each document of a group covers its page, and one group is active", [frame] {
            const CZavuMainClientAreaWnd& client = frame->GetClientArea();
            // Compares only the top left corners: the active window of a group has to begin where
            // the group's page begins. A group without an active window fails.
            const auto isInPlace = [](const CZavuTabWnd* group) {
                const CWnd* const child = group->GetActiveWnd();
                return child && ScreenRectOf(child).TopLeft() == ToScreen(group, group->GetWndArea()).TopLeft();
            };
            // Without groups there is nothing to check; the other two modes pass here.
            return !client.HasTabGroups() || client.GetGroups().empty() ||
                   (std::ranges::all_of(client.GetGroups(), isInPlace) &&
                    std::ranges::count_if(client.GetGroups(), &CZavuTabWnd::IsActiveInMDITabGroup) == 1);
        });
        return *frame;
    }

    BOOL PreCreateWindow(CREATESTRUCT& create) override {
        create.dwExStyle |= m_exStyle;
        return CZavuMDIFrameWnd::PreCreateWindow(create);
    }
    // The gallery's program knows nothing of reports.
    CZavuMDIChildWnd* CreateFirstDocumentWindow(LPCTSTR name, CObject* object) override {
        return CreateDocumentWindow(name, object);
    }
    // A count that has grown shows that the template did make a window, and the new one is then
    // the active child. Otherwise the base class decides what to return.
    CZavuMDIChildWnd* CreateDocumentWindow(LPCTSTR name, CObject* object) override {
        const int before = GetClientArea().GetChildren().GetCount();
        m_reports.OpenDocumentFile(name);
        return GetClientArea().GetChildren().GetCount() > before ? dynamic_cast<CZavuMDIChildWnd*>(MDIGetActive())
                                                                 : CZavuMDIFrameWnd::CreateDocumentWindow(name, object);
    }

protected:
    int OnCreate(LPCREATESTRUCT create) {
        // Both the frame's own menu and the one that the reports share are translated before the
        // base class and the menu bar are set up. A plain workspace has no extra style and skips
        // this.
        if (m_exStyle != 0) {
            TranslateMenu(::GetMenu(m_hWnd));
            TranslateMenu(m_reports.m_hMenuShared);
        }
        // The tests run in order and stop at the first failure; -1 then makes the creation of the
        // whole frame fail. The outline must have its window before Fill puts the list into it.
        if (CZavuMDIFrameWnd::OnCreate(create) == -1 || !m_menuBar.Create(this) ||
            !m_outline.CreatePane(TextFor(*this, u"Outline"), this, CRect(0, 0, Page::Scaled(140), Page::Scaled(200)),
                                  TRUE, 1, WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | CBRS_LEFT | CBRS_FLOAT_MULTI)) {
            return -1;
        }
        SetTitle(TextFor(*this, GetTitle()));
        constexpr LPCTSTR kChapters[] = {u"Summary", u"Turnover", u"Towns", u"Complaints"};
        m_outline.Fill(kChapters);
        EnableDocking(CBRS_ALIGN_ANY);
        // The list is typed by the common base class, since the two bars are of different classes.
        // The menu bar is docked first and the outline after it.
        for (CZavuControlBar* const bar : std::initializer_list<CZavuControlBar*>{&m_menuBar, &m_outline}) {
            bar->EnableDocking(CBRS_ALIGN_ANY);
            DockControlBar(bar);
        }
        return 0;
    }
    void OnNew() {
        CString name;
        // The number is raised before use, so the first name is "Report 1". "Report 11" ends in
        // the same digit and therefore gets the same chart.
        name.Format(TextFor(*this, u"Report %d"), ++m_nReports);
        m_reports.OpenDocumentFile(name);
    }
    // Serves the menu range as well as Open, so the mode is the command's id itself.
    void OnMode(UINT mode) {
        CZavuMDITabOptions options;
        options.bActiveTabClose = mode == ID_WORKSPACE_GROUPS;
        if (mode == ID_WORKSPACE_GROUPS) {
            GetClientArea().SwitchMDITabGroups(TRUE, options);
        } else {
            // TRUE only for the tabs; for ID_WORKSPACE_WINDOWS the same call turns them off.
            GetClientArea().SwitchMDITabs(mode == ID_WORKSPACE_TABS, options);
        }
    }
    void OnUpdateMode(CCmdUI* ui) {
        int kind = NoTabs;
        AreMDITabs(&kind);
        // The kind is added to the first id of the range, so the three mode commands must have
        // consecutive ids in the order of the kinds that AreMDITabs reports. NoTabs has to match
        // ID_WORKSPACE_WINDOWS.
        ui->SetRadio(ui->m_nID == static_cast<UINT>(ID_WORKSPACE_WINDOWS + kind));
    }
    void OnSplit() {
        CZavuMainClientAreaWnd& client = GetClientArea();
        // A further split keeps to the direction in use: the flag is false only where the groups
        // are already stacked.
        client.SplitGroup(client.GetActiveGroup(), client.GetGroupAlign() != CZavuMainClientAreaWnd::AlignStacked);
    }
    void OnMaximize() {
        if (CMDIChildWnd* const child = MDIGetActive()) {
            child->ActivateFrame(SW_SHOWMAXIMIZED);
        }
    }
    void OnPane() {
        // Works as a toggle: the first call fails when the outline is not a tabbed document, and
        // then it is made one.
        if (!TabbedDocumentToControlBar(&m_outline)) {
            m_outline.ConvertToTabbedDocument();
        }
    }
    void OnSave() {
        // Emptying the file first keeps the end of a longer, older layout from staying behind the
        // new one.
        m_saved.SetLength(0);
        CArchive archive(&m_saved, CArchive::store);
        GetClientArea().Serialize(archive);
        // Closing writes out what the archive still holds in its buffer.
        archive.Close();
    }
    void OnLoad() {
        m_saved.SeekToBegin();
        CArchive archive(&m_saved, CArchive::load);
        GetClientArea().Serialize(archive);
    }
    // Reading from an empty file would throw, so the command stays disabled until a layout has
    // been saved.
    void OnUpdateLoad(CCmdUI* ui) { ui->Enable(m_saved.GetLength() > 0); }
    // Starts the guest or ends it; both the workspace's own command and the guest's "Done" button
    // come here. Nothing happens if the active view is not a ReportView.
    void OnGuest() {
        if (m_guest.IsInPlaceActive()) {
            m_guest.DeactivateInPlace();
        } else if (auto* const view = dynamic_cast<ReportView*>(GetActiveFrame()->GetActiveView())) {
            m_guest.ActivateInPlace(
                view, CRect(CPoint(Page::Scaled(260), Page::Scaled(30)), CSize(Page::Scaled(260), Page::Scaled(200))),
                0, RUNTIME_CLASS(GuestFrame), RUNTIME_CLASS(ReportView));
        }
    }
    DECLARE_MESSAGE_MAP()

private:
    CMultiDocTemplate m_reports{IDR_WORKSPACE_REPORT, RUNTIME_CLASS(Report), RUNTIME_CLASS(CZavuMDIChildWnd),
                                RUNTIME_CLASS(ReportView)};
    CZavuMenuBar m_menuBar;
    ListPane m_outline;
    // One guest serves the whole workspace, so the command ends a running session even when
    // another report is active by then.
    COleServerDoc m_guest;
    CMemFile m_saved;
    DWORD m_exStyle = 0;
    int m_nReports = 0;
};

BEGIN_MESSAGE_MAP(Workspace, CZavuMDIFrameWnd)
ON_WM_CREATE()
ON_COMMAND(ID_FILE_NEW, OnNew)
ON_COMMAND_RANGE(ID_WORKSPACE_WINDOWS, ID_WORKSPACE_GROUPS, OnMode)
ON_UPDATE_COMMAND_UI_RANGE(ID_WORKSPACE_WINDOWS, ID_WORKSPACE_GROUPS, OnUpdateMode)
ON_COMMAND(ID_WORKSPACE_SPLIT, OnSplit)
ON_COMMAND(ID_WORKSPACE_MAXIMIZE, OnMaximize)
ON_COMMAND(ID_WORKSPACE_PANE, OnPane)
ON_COMMAND(ID_WORKSPACE_SAVE, OnSave)
ON_COMMAND(ID_WORKSPACE_LOAD, OnLoad)
ON_UPDATE_COMMAND_UI(ID_WORKSPACE_LOAD, OnUpdateLoad)
ON_COMMAND(ID_WORKSPACE_GUEST, OnGuest)
END_MESSAGE_MAP()

/// Gives the commands one after the other, a picture for each.
template <UINT... kCommands>
bool Command(HWND window) {
    // Each list of commands has a counter of its own, but equal lists share one: the groups and
    // the mirrored window both use it for ID_WORKSPACE_PANE. It is back at 0 once a sequence has
    // run to its end.
    static std::size_t step = 0;
    const UINT commands[] = {kCommands...};
    // With two commands the step goes 1, 2, 0: the first two calls post a command each, and the
    // third returns false and leaves the counter ready for a new start.
    step = (step + 1) % (std::size(commands) + 1);
    return step > 0 && ::PostMessage(window, WM_COMMAND, commands[step - 1], 0);
}

const ShownWindow windows(
    u"Workspace: windows and tabs", [](CWnd&) { Workspace::Open(ID_WORKSPACE_WINDOWS); },
    Command<ID_WORKSPACE_TABS, ID_WORKSPACE_MAXIMIZE>);

// The split is sent, so it is complete before the window is handed over; the pane command comes
// later through Command.
const ShownWindow groups(
    u"Workspace: tab groups",
    [](CWnd&) { Workspace::Open(ID_WORKSPACE_GROUPS).SendMessage(WM_COMMAND, ID_WORKSPACE_SPLIT); },
    Command<ID_WORKSPACE_PANE>);

// The mirrored style is also what makes OnCreate translate the menus.
const ShownWindow mirrored(
    u"Workspace: mirrored",
    [](CWnd&) { Workspace::Open(ID_WORKSPACE_GROUPS, WS_EX_LAYOUTRTL).SendMessage(WM_COMMAND, ID_WORKSPACE_SPLIT); },
    Command<ID_WORKSPACE_PANE>);

// The frame passes the command on to the active ReportView, whose OnPreview opens the preview. The
// command that follows switches between one and two pages.
const ShownWindow preview(
    u"Workspace: print preview",
    [](CWnd&) { Workspace::Open(ID_WORKSPACE_GROUPS).SendMessage(WM_COMMAND, ID_FILE_PRINT_PREVIEW); },
    Command<AFX_ID_PREVIEW_NUMPAGE>);

const ShownWindow inPlace(u"Workspace: editing in place", [](CWnd&) {
    Workspace::Open(ID_WORKSPACE_GROUPS).SendMessage(WM_COMMAND, ID_WORKSPACE_GUEST);
});

/// A right click lets it hide itself, or stay; Alt+F4 closes it.
class SideBar : public CZavuAppBarWnd {
protected:
    // Nobody keeps the pointer from new, so the object goes with its window.
    void PostNcDestroy() override { delete this; }
    void OnPaint() {
        constexpr std::pair<LPCTSTR, LPCTSTR> kBackups[] = {
            {u"Shop", u"02:00"}, {u"Warehouse", u"02:15"}, {u"Payroll", u"03:30"}, {u"Archive", u"Sunday"}};
        CPaintDC dc(this);
        dc.FillSolidRect(ClientRectOf(this), GlobalData().clrBarFace);
        dc.SetBkMode(TRANSPARENT);
        dc.SetTextColor(GlobalData().clrBarText);
        CFont* const former = dc.SelectObject(&GlobalData().fontBold);
        // The line is 104 wide because the docked bar is 120 wide and leaves 8 on either side.
        CRect line(CPoint(Page::Scaled(8), Page::Scaled(8)), CSize(Page::Scaled(104), Page::Scaled(20)));
        dc.DrawText(u"Last backups", &line, DT_SINGLELINE);
        dc.SelectObject(&GlobalData().fontRegular);
        for (const auto& [name, time] : kBackups) {
            // Moved before drawing, so that the heading keeps the first line: unscaled, the tops
            // are 8 for the heading, then 28, 48, 68 and 88.
            line.OffsetRect(0, line.Height());
            dc.DrawText(name, &line, DT_SINGLELINE);
            // The name and the time share one rectangle, the time at its right edge.
            dc.DrawText(time, &line, DT_SINGLELINE | DT_RIGHT);
        }
        // The shared fonts must not stay selected in a device context that is about to end.
        dc.SelectObject(former);
    }
    void OnRButtonUp(UINT, CPoint) { SetAutoHide(!IsAutoHide()); }
    DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(SideBar, CZavuAppBarWnd)
ON_WM_PAINT()
ON_WM_RBUTTONUP()
END_MESSAGE_MAP()

const ShownWindow sideBar(u"Workspace: bar at the screen's edge", [](CWnd&) {
    auto* const bar = new SideBar;
    // The sizes are set before SetSide, which docks the bar.
    bar->m_dockedSizes = {Page::Scaled(120), Page::Scaled(60), Page::Scaled(120), Page::Scaled(60)};
    // The size of one pixel is only a start; SetSide or Float gives the real place before the
    // window is shown.
    bar->CreateEx(WS_EX_TOOLWINDOW,
                  AfxRegisterWndClass(0, ::LoadCursor(nullptr, IDC_ARROW), ::GetSysColorBrush(COLOR_WINDOW)),
                  u"Side bar", WS_POPUP | WS_SYSMENU, CRect(0, 0, 1, 1), nullptr, 0);
    // If the edge cannot be had, the bar floats instead.
    if (!bar->SetSide(ABE_RIGHT)) {
        bar->Float();
    }
    bar->ShowWindow(SW_SHOW);
});

}  // namespace

}  // namespace gallery
