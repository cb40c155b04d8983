/*
 * Runs the main window of an MDI program, and joins the platform's MDI frame to the library's
 * bars, ribbon, tabs and dockable panes. Layout and most messages go on to the base classes, with
 * steps added before or after for the client area, which holds the child windows and their tabs. A
 * pane can move into a child window of its own and back again; a weak pointer guards each move,
 * because messages sent on the way may destroy the window. The Window menu handle that the
 * platform looks up is kept, and later feeds the list of open windows into popup menus.
 */
#include "uilib/frames/mdi/MDIFrameWnd.h"

#include "platform/app/core/WinApp.h"
#include "platform/app/frames/DocTemplate.h"
#include "platform/app/frames/Document.h"
#include "platform/app/frames/FindDocument.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/docking/res/resource.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/frames/LibraryFrameMembers.h"
#include "uilib/frames/mdi/Taskbar.h"

template class CZavuDockingFrame<CMDIFrameWnd>;
template class CZavuLibraryFrame<CMDIFrameWnd>;

// The runtime class names `CMDIFrameWnd` as its base, so the template classes between them do not
// appear in the runtime class chain.
IMPLEMENT_DYNCREATE(CZavuMDIFrameWnd, CMDIFrameWnd)

BEGIN_MESSAGE_MAP(CZavuMDIFrameWnd, CZavuLibraryFrame<CMDIFrameWnd>)
ON_WM_SIZE()
ON_WM_WINDOWPOSCHANGED()
ON_WM_CONTEXTMENU()
ON_COMMAND(ID_WINDOW_NEW, OnWindowNew)
ON_COMMAND(ID_CONTEXT_HELP, OnContextHelp)
ON_REGISTERED_MESSAGE(ROVA_POSTSETPREVIEWFRAME, OnPostSetPreviewFrame)
ON_REGISTERED_MESSAGE(ROVA_ON_AFTER_TASKBAR_ACTIVATE, OnAfterTaskbarActivate)
END_MESSAGE_MAP()

namespace {

// The item just past the listed children. Ids from AFX_IDM_FIRST_MDICHILD up to, but not
// including, this one stand for child windows.
constexpr UINT kMoreWindows = AFX_IDM_FIRST_MDICHILD + kListedMdiChildren;
constexpr auto kTabbedDocumentCommand = static_cast<UINT>(-106);

// An item that opens a submenu has the id (UINT)-1 and so falls outside the range. An invalid menu
// has a count of -1, so the loop never runs and the answer is false.
bool HasWindowCommand(HMENU menu) {
    for (int item = 0; item < ::GetMenuItemCount(menu); ++item) {
        if (const UINT id = ::GetMenuItemID(menu, item); id >= AFX_IDM_WINDOW_FIRST && id <= AFX_IDM_WINDOW_LAST) {
            return true;
        }
    }
    return false;
}

}  // namespace

// ---- life ----

BOOL CZavuMDIFrameWnd::LoadFrame(UINT id, DWORD style, CWnd* parent, CCreateContext* context) {
    if (!CZavuLibraryFrame::LoadFrame(id, style, parent, context)) {
        return FALSE;
    }
    // The platform falls back on `m_hMenuDefault` when no child is active, so it has to be the
    // menu that the menu bar shows.
    if (GetMenuBar()) {
        m_hMenuDefault = m_FrameImpl.m_hFrameMenu;
    }
    return TRUE;
}

// If subclassing is switched off, `m_wndClientArea` stays without a window, and `AdjustClientArea`
// then leaves the layout to the base class. If subclassing is wanted but fails, creation of the
// frame fails too.
BOOL CZavuMDIFrameWnd::OnCreateClient(LPCREATESTRUCT create, CCreateContext* context) {
    return CMDIFrameWnd::OnCreateClient(create, context) &&
           (!m_bSubclassMDIClient || m_wndClientArea.SubclassWindow(m_hWndMDIClient));
}

BOOL CZavuMDIFrameWnd::AreMDITabs(int* kind) const {
    // Plain tabs are asked for first, so `TabGroups` is reported only when `HasMDITabs` says no.
    const int now = m_wndClientArea.HasMDITabs() ? SingleTabs : m_wndClientArea.HasTabGroups() ? TabGroups : NoTabs;
    if (kind) {
        *kind = now;
    }
    return now != NoTabs;
}

// ---- layout ----

void CZavuMDIFrameWnd::AdjustClientArea() {
    // A print preview in the frame itself takes the place of all documents.
    if (!m_wndClientArea.m_hWnd || GetActiveView()) {
        CZavuLibraryFrame::AdjustClientArea();
        return;
    }
    CRect rect = GetRoomBetweenBars();
    m_wndClientArea.CalcWindowRect(&rect);
    // The ground of an embedded object's bars stays under the documents.
    if (m_pNotifyHook) {
        FromHandle(m_pNotifyHook->GetWindow())
            ->SetWindowPos(&wndBottom, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    }
}

void CZavuMDIFrameWnd::OnSize(UINT kind, int width, int height) {
    // While the frame is closing, the library's part of the work is skipped and only the platform
    // hears of the size.
    if (IsClosing()) {
        CMDIFrameWnd::OnSize(kind, width, height);
    } else {
        CZavuLibraryFrame::OnSize(kind, width, height);
    }
}

void CZavuMDIFrameWnd::OnWindowPosChanged(WINDOWPOS* position) {
    CZavuLibraryFrame::OnWindowPosChanged(position);
    // Read after the base class has handled the move. Without an active child this stays FALSE and
    // `child` is null, which tells the bar and the ribbon to drop the buttons of a maximized
    // child.
    BOOL isMaximized = FALSE;
    CMDIChildWnd* const child = MDIGetActive(&isMaximized);
    if (CZavuMenuBar* const bar = GetMenuBar()) {
        bar->SetMaximizeMode(isMaximized, child, TRUE);
    }
    if (CZavuFrameRibbon* const ribbon = m_FrameImpl.GetRibbon()) {
        ribbon->SetMaximizeMode(isMaximized, child);
    }
}

void CZavuMDIFrameWnd::OnSetPreviewMode(BOOL preview, CPrintPreviewState* state) {
    m_wndClientArea.ShowMDITabs(!preview);
    CZavuLibraryFrame::OnSetPreviewMode(preview, state);
}

// ---- keys and commands ----

BOOL CZavuMDIFrameWnd::PreTranslateMessage(MSG* message) {
    // Ctrl+F4 closes the active child, so a drag that still holds the mouse is cancelled first.
    // The key itself is not used up and goes on to the base class.
    if (CWnd* const holder = GetCapture();
        holder && message->message == WM_KEYDOWN && message->wParam == VK_F4 && ::GetKeyState(VK_CONTROL) < 0) {
        CancelCapture(holder);
    }
    return CZavuLibraryFrame::PreTranslateMessage(message);
}

void CZavuMDIFrameWnd::OnWindowNew() {
    CMDIChildWnd* const former = MDIGetActive();
    if (!former) {
        return;
    }
    const bool wasMaximized = former->IsZoomed();
    // The former child is restored before the new one is made, and the new one is maximized
    // afterwards. Whichever child is active by then gets maximized, so if no new window came
    // about, the former one returns to its old state.
    if (wasMaximized) {
        former->ShowWindow(SW_RESTORE);
    }
    CMDIFrameWnd::OnWindowNew();
    former->RedrawWindow(nullptr, nullptr, RDW_FRAME | RDW_INVALIDATE);
    if (CMDIChildWnd* const child = wasMaximized ? MDIGetActive() : nullptr) {
        child->ShowWindow(SW_MAXIMIZE);
    }
}

BOOL CZavuMDIFrameWnd::CloseBackstageView() {
    // The close is only posted: TRUE means that it is on its way, and the view still exists when
    // this returns.
    return m_FrameImpl.m_pOpenBackstage && m_FrameImpl.m_pOpenBackstage->PostMessage(WM_CLOSE);
}

// ---- the menu bar ----

HMENU CZavuMDIFrameWnd::GetWindowMenuPopup(HMENU menuBar) {
    // `ShowPopupMenu` and `AppendWindowList` read the handle kept here. While it is null, no popup
    // gets the window list.
    return m_hWindowMenu = CMDIFrameWnd::GetWindowMenuPopup(menuBar);
}

void CZavuMDIFrameWnd::OnUpdateFrameMenu(HMENU alternate) {
    CMDIFrameWnd::OnUpdateFrameMenu(alternate);
    // The base class has just put a platform menu on the frame. Where a menu bar or ribbon is
    // visible that would be a second menu, so it is taken off again, except during in-place
    // activation, when the alternate menu is set.
    if (const CZavuMenuBar* const bar = GetMenuBar(); (bar && bar->IsVisible()) || m_FrameImpl.GetVisibleRibbon()) {
        ::SetMenu(m_hWnd, m_FrameImpl.m_bInPlaceActive ? alternate : nullptr);
    }
}

void CZavuMDIFrameWnd::OnDefaultMenuReplaced(HMENU menu) {
    CZavuLibraryFrame::OnDefaultMenuReplaced(menu);
    m_hMenuDefault = menu;
}

BOOL CZavuMDIFrameWnd::OnSetMenu(HMENU menu) {
    // In full screen the ribbon counts even while it is hidden; otherwise it must be visible.
    CZavuFrameRibbon* const ribbon = IsFullScreen() ? m_FrameImpl.GetRibbon() : m_FrameImpl.GetVisibleRibbon();
    CZavuMenuBar* const bar = GetMenuBar();
    // FALSE leaves the menu to the platform.
    if (GetInPlaceActiveItem() || (!ribbon && !bar)) {
        return FALSE;
    }
    if (::GetMenu(m_hWnd)) {
        SetMenu(nullptr);
    }
    // Null stands for the frame's own menu.
    menu = menu ? menu : m_FrameImpl.m_hFrameMenu;
    if (ribbon) {
        ribbon->UpdateCaptionButtonsWindow(MDIGetActive());
    } else if (menu != bar->hMenu || bar->bChildMaximized) {
        // The buttons of a maximized child are made anew with it, for the one that is active now.
        bar->CreateFromMenu(menu);
    }
    return TRUE;
}

// ---- the Window menu ----

void CZavuMDIFrameWnd::EnableWindowsDialog(UINT command, LPCTSTR text, BOOL always) {
    // A command of 0 turns the dialog item off. Without `always`, the item appears only when the
    // platform's list has more windows than it shows.
    m_nWindowsDialogCommand = command;
    m_strWindowsDialogText = text;
    m_bWindowsDialogAlways = always;
}

BOOL CZavuMDIFrameWnd::GetWindowsDialogCommand(UINT& command, CString& text) const {
    command = m_nWindowsDialogCommand;
    text = m_strWindowsDialogText;
    // Both outputs are filled even when the answer is FALSE, which is also the answer for a
    // command that is offered only on overflow.
    return command != 0 && m_bWindowsDialogAlways;
}

BOOL CZavuMDIFrameWnd::ShowPopupMenu(CZavuPopupMenu* popup) {
    if (!m_FrameImpl.OnShowPopupMenu(popup)) {
        return FALSE;
    }
    // A menu that is shown already only becomes the active one again.
    if (popup && popup->bFrameDrawn) {
        return TRUE;
    }
    // The list is added before `OnShowPopupMenu`, so that handler already sees the complete menu.
    if (popup && !CZavuToolBar::bCustomizeMode && m_hWindowMenu && HasWindowCommand(popup->hMenu)) {
        AppendWindowList(*popup);
    }
    return OnShowPopupMenu(popup);
}

void CZavuMDIFrameWnd::AppendWindowList(CZavuPopupMenu& popup) {
    // A popup that has the first child's item was filled before; a second pass would double the
    // list.
    if (popup.GetMenuBar()->CommandToIndex(AFX_IDM_FIRST_MDICHILD) >= 0) {
        return;
    }
    ::SendMessage(m_hWndMDIClient, WM_MDIREFRESHMENU, 0, 0);
    const CMenu* const list = CMenu::FromHandle(m_hWindowMenu);
    bool needsDialog = m_bWindowsDialogAlways;
    bool isFirst = true;
    for (int place = 0; place < ::GetMenuItemCount(m_hWindowMenu); ++place) {
        const UINT id = list->GetMenuItemID(place);
        // Separators (id 0), submenus (id (UINT)-1) and ordinary commands fall outside the range,
        // so only the window items are copied.
        if (id < AFX_IDM_FIRST_MDICHILD || id > kMoreWindows) {
            continue;
        }
        // The separator waits for the first window item, so a frame without children adds none.
        if (std::exchange(isFirst, false)) {
            popup.InsertSeparator();
        }
        // The program's own dialog command replaces the platform's item for further windows. With
        // no such command, the item is copied like the others.
        if (id == kMoreWindows && m_nWindowsDialogCommand != 0) {
            needsDialog = true;
            continue;
        }
        CString text;
        list->GetMenuString(place, text, MF_BYPOSITION);
        CZavuToolbarMenuButton item(id, nullptr, -1, text);
        if (list->GetMenuState(place, MF_BYPOSITION) & MF_CHECKED) {
            item.nStyle |= TBBS_CHECKED;
        }
        popup.InsertItem(item);
    }
    if (needsDialog && m_nWindowsDialogCommand != 0 &&
        popup.GetMenuBar()->CommandToIndex(m_nWindowsDialogCommand) < 0) {
        // Marked as basic, the item is not hidden among the rarely used commands.
        if (CZavuMenuBar::IsHidingRareCommands()) {
            CZavuToolBar::AddBasicCommand(m_nWindowsDialogCommand);
        }
        popup.InsertItem(CZavuToolbarMenuButton(m_nWindowsDialogCommand, nullptr, -1, m_strWindowsDialogText));
    }
}

// ---- context menus ----

void CZavuMDIFrameWnd::OnContextMenu(CWnd* window, CPoint screen) {
    CZavuTabWnd& strip = m_wndClientArea.GetMDITabs();
    // With tabs present, the request is dropped while another popup is open or the left button is
    // down, as it is during a drag.
    if (strip.m_hWnd && (CZavuPopupMenu::GetActiveMenu() || ::GetAsyncKeyState(VK_LBUTTON) < 0)) {
        return;
    }
    CWnd* const under = WindowFromPoint(screen);
    if (strip.m_hWnd && (under == &strip || m_wndClientArea.IsMDITabGroup(under))) {
        // The cast holds because `under` is either the strip itself or a window that the client
        // area knows as a tab group.
        ShowTabMenuAt(*static_cast<CZavuTabWnd*>(under), screen);
    } else if (!strip.m_hWnd || window != &m_wndClientArea) {
        CMDIFrameWnd::OnContextMenu(window, screen);
    } else if (SendMessage(DOVAVUDAVE_POPUPMENU, reinterpret_cast<WPARAM>(m_hWnd), MAKELPARAM(screen.x, screen.y))) {
        // Reached only if the message sent to the frame came back nonzero; an answer of zero
        // suppresses this menu.
        m_FrameDockMgr.ShowControlBarMenu(screen);
    }
}

void CZavuMDIFrameWnd::ShowTabMenuAt(CZavuTabWnd& tabs, CPoint screen) {
    CPoint point = screen;
    tabs.ScreenToClient(&point);
    const int tab = tabs.GetTabFromPoint(point);
    const CWnd* const child = tabs.GetTabWnd(tab);
    if (!child) {
        return;
    }
    // The menu's command works on the active child, so the clicked tab must become active before
    // the menu opens.
    m_wndClientArea.ActivateChildTab(child->m_hWnd);
    // A click on the close button of the tab still activates it, but shows no menu.
    if (CRect close; !tabs.GetTabCloseButton(tab, close) || !close.PtInRect(point)) {
        ShowMDITabContextMenu(screen, m_wndClientArea.GetTabMenuAllowedCommands(), FALSE);
    }
}

// TRUE means that the menu was shown, whether or not anything was chosen from it.
BOOL CZavuMDIFrameWnd::ShowMDITabContextMenu(CPoint screen, DWORD allowed, BOOL isDrop) {
    // A drop has something else to do. For a pane this menu is the only way back.
    if (!(allowed & CZavuMainClientAreaWnd::CanBeDocked) || (isDrop && !CZavuPopupMenus::HasContextMenuManager())) {
        return FALSE;
    }
    CMenu menu;
    menu.CreatePopupMenu();
    // The tick says that the window is a tabbed document now; choosing the item takes that state
    // away and makes it a pane again.
    menu.AppendMenu(MF_STRING | MF_CHECKED, kTabbedDocumentCommand, LibraryString(IDS_ZAVU_MENU_TABBED_DOCUMENT));
    if (CZavuPopupMenus::TrackMenu(menu.m_hMenu, screen.x, screen.y, this) == kTabbedDocumentCommand) {
        TabbedDocumentToControlBar(dynamic_cast<CZavuMDIChildWnd*>(MDIGetActive()));
    }
    return TRUE;
}

// ---- panes as documents ----

CZavuMDIChildWnd* CZavuMDIFrameWnd::ControlBarToTabbedDocument(CZavuDockingControlBar* pane) {
    // A pane that is already a document gets no second window: its holder is activated and
    // returned.
    if (auto* const holder = dynamic_cast<CZavuMDIChildWnd*>(pane->GetParent());
        holder && holder->GetTabbedControlBar() == pane) {
        holder->ActivateFrame();
        return holder;
    }
    const CString text = docking::TextOf(pane);
    const CString className =
        AfxRegisterWndClass(CS_DBLCLKS, nullptr, ::GetSysColorBrush(COLOR_BTNFACE), pane->GetIcon(FALSE));
    // It deletes itself with its window, also when that cannot be made.
    auto* const child = new CZavuMDIChildWnd;
    if (!child->Create(className, text, WS_CHILD | WS_VISIBLE | WS_OVERLAPPEDWINDOW | FWS_ADDTOTITLE, rectDefault,
                       this)) {
        return nullptr;
    }
    const CZavuWeakPtr alive(child);
    child->SetTitle(text);
    child->SetWindowText(text);
    // Whoever hears of the new document may close it.
    if (!alive) {
        return nullptr;
    }
    child->AdoptControlBar(pane);
    RecalcLayout();
    // Adopting the pane and the new layout can also close the child, in which case the weak
    // pointer yields null here.
    return alive;
}

BOOL CZavuMDIFrameWnd::TabbedDocumentToControlBar(CZavuMDIChildWnd* child) {
    const CZavuWeakPtr<CZavuDockingControlBar> pane = child ? child->GetTabbedControlBar() : nullptr;
    if (!pane) {
        return FALSE;
    }
    pane->ShowWindow(SW_HIDE);
    // The pane must leave the child before that closes, since destroying a window destroys its
    // child windows as well.
    pane->SetParent(this);
    pane->m_bTabbedDocument = false;
    pane->Reframe();
    // Sent, not posted, so the child has dealt with the close before the pane is docked. Handlers
    // that run meanwhile may destroy the pane, which is why it is tested again after each step.
    child->SendMessage(WM_CLOSE);
    // The second test of `pane` covers its loss during the docking attempt. A pane that survives
    // but finds no place to dock is floated instead.
    if (pane && !pane->DockToRecentContainer() && pane) {
        pane->FloatAfterRefusal();
    }
    if (pane) {
        pane->ShowControlBar(TRUE, FALSE, TRUE);
    }
    return TRUE;
}

BOOL CZavuMDIFrameWnd::TabbedDocumentToControlBar(CZavuDockingControlBar* pane) {
    return TabbedDocumentToControlBar(dynamic_cast<CZavuMDIChildWnd*>(pane->GetParent()));
}

CZavuBaseControlBar* CZavuMDIFrameWnd::GetControlBar(UINT id) {
    // Panes shown as documents have left the bars that the base class searches, so they are looked
    // up separately by control id.
    if (CZavuBaseControlBar* const bar = CZavuLibraryFrame::GetControlBar(id)) {
        return bar;
    }
    CZavuPaneList panes;
    GetTabbedDocumentPanes(panes);
    return panes.FindIf([id](const CWnd* pane) { return static_cast<UINT>(pane->GetDlgCtrlID()) == id; });
}

void CZavuMDIFrameWnd::GetTabbedDocumentPanes(CZavuPaneList& panes) const {
    for (const CZavuMDIChildWnd* const child : m_wndClientArea.GetChildren()) {
        if (CZavuDockingControlBar* const pane = child->GetTabbedControlBar()) {
            // Panes are appended; what the list held before stays in it.
            panes.AddTail(pane);
        }
    }
}

// ---- the open documents ----

BOOL CZavuMDIFrameWnd::SaveMDIState(LPCTSTR profile) {
    return m_wndClientArea.SaveState(profile, m_nMDIStateId);
}

BOOL CZavuMDIFrameWnd::LoadMDIState(LPCTSTR profile) {
    return m_wndClientArea.LoadState(profile, m_nMDIStateId);
}

CZavuMDIChildWnd* CZavuMDIFrameWnd::CreateFirstDocumentWindow(LPCTSTR name, CObject*) {
    // The object is ignored: the name alone decides which document is opened.
    return OpenWindowOf(name);
}

CZavuMDIChildWnd* CZavuMDIFrameWnd::CreateDocumentWindow(LPCTSTR name, CObject*) {
    return OpenWindowOf(name);
}

CZavuMDIChildWnd* CZavuMDIFrameWnd::OpenWindowOf(LPCTSTR name) {
    // It may have a window here already, or show in a pane or another main window.
    if (CDocument* const open = FindDocument(name)) {
        CDocTemplate* const kind = open->GetDocTemplate();
        // Opening the file again would only activate the window it has, so a further frame is made
        // from the document's template, with this frame as its parent.
        CFrameWnd* const frame = kind->CreateNewFrame(open, this);
        if (frame) {
            kind->InitialUpdateFrame(frame, open);
        }
        return dynamic_cast<CZavuMDIChildWnd*>(frame);
    }
    const CDocument* const document = AfxGetApp() ? AfxGetApp()->OpenDocumentFile(name) : nullptr;
    POSITION first = document ? document->GetFirstViewPosition() : nullptr;
    // Null if the file did not open, if the document has no view, or if the view's frame is not a
    // `CZavuMDIChildWnd`.
    return first ? dynamic_cast<CZavuMDIChildWnd*>(document->GetNextView(first)->GetParentFrame()) : nullptr;
}

// ---- the task bar ----

int CZavuMDIFrameWnd::GetRegisteredWithTaskbarChildCount() const {
    // Counts the children whose proxy window exists, without asking whether they may show on the
    // task bar at present.
    return m_wndClientArea.GetChildren().CountIf(
        [](const CZavuMDIChildWnd* child) { return child->IsRegisteredWithTaskbarTabs(); });
}

LRESULT CZavuMDIFrameWnd::OnAfterTaskbarActivate(WPARAM wasMinimized, LPARAM) {
    if (!CZavuTaskbar::Get()) {
        return 0;
    }
    // A new layout is needed only on return from the minimized state; the frame and its contents
    // are repainted in either case.
    if (wasMinimized) {
        RecalcLayout(TRUE);
    }
    SetWindowPos(nullptr, 0, 0, 0, 0, kReframeOnly);
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_UPDATENOW | RDW_ALLCHILDREN);
    // Floating mini frames are not child windows of this one, so the redraw above does not reach
    // them.
    m_FrameDockMgr.RedrawAllMiniFrames();
    return 0;
}
