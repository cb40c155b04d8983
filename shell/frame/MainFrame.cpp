#include "shell/frame/MainFrame.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/bars/WinAppEx.h"
#include "platform/base/files/FileSystem.h"
#include "platform/base/files/Path.h"
#include "platform/base/resources/Resource.h"
#include "platform/data/AdoDatabase.h"
#include "platform/windows/input/HeldKeys.h"
#include "res/resource.h"
#include "shell/HelpFiles.h"
#include "shell/ProductLinks.h"
#include "shell/frame/ChilyZAVUVisualManager2007.h"
#include "shell/frame/WorkState.h"
#include "shell/views/MorlithLeftTreeView.h"
#include "shell/views/MorlithRightListView.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"

IMPLEMENT_DYNCREATE(CMainFrame, CFrameWndEx)

namespace {

constexpr LPCTSTR kLookEntry = u"ApplicationLook";
constexpr UINT kMenuBarId = 59398;
constexpr UINT kToolBarId = 59392;
constexpr UINT kStatusBarId = 59393;
/// In pixels at every scale: what the panes need grows with it, and may be more.
constexpr SIZE kSmallestFrame = {950, 400};
constexpr int kRoomForTree = 100;
constexpr int kRoomForBars = 250;  ///< and a few rows
constexpr int kTreeWidth = 200;
constexpr UINT kIndicators[] = {ID_SEPARATOR, ID_INDICATOR_CAPS, ID_INDICATOR_NUM, ID_INDICATOR_SCRL};

/// Pictures in front of menu items, in the order of the image list.
constexpr struct {
    UINT command;
    UINT icon;
} kMenuPictures[] = {
    {ID_FILE_ADD, IDI_MENU_ADD}, {ID_HELP_TOPICS, IDI_MENU_HELP}, {ID_FILE_SAVE_OBJECTS, IDI_MENU_SAVE}};

CString CustomizeLabel() {
    CString label;
    label.LoadString(IDS_TOOLBAR_CUSTOMIZE);
    return label;
}

void AddCustomizeButton(CMFCToolBar* bar) {
    if (bar) {
        bar->EnableCustomizeButton(TRUE, ID_VIEW_CUSTOMIZE, CustomizeLabel());
    }
}

}  // namespace

BEGIN_MESSAGE_MAP(CMainFrame, CFrameWndEx)
ON_WM_CREATE()
ON_WM_CLOSE()
ON_WM_QUERYENDSESSION()
ON_WM_ENDSESSION()
ON_WM_SYSCOMMAND()
ON_WM_GETMINMAXINFO()
ON_WM_ACTIVATE()
ON_REGISTERED_MESSAGE(AFX_WM_CREATETOOLBAR, OnToolbarCreateNew)
ON_COMMAND_RANGE(ID_APPLOOK_FIRST, ID_APPLOOK_OFF_2007_AQUA, OnApplicationLook)
ON_UPDATE_COMMAND_UI_RANGE(ID_APPLOOK_FIRST, ID_APPLOOK_OFF_2007_AQUA, OnUpdateApplicationLook)

ON_COMMAND(ID_HELP_MANUAL, OnHelpManual)
ON_COMMAND(ID_HELP_TOPICS, OnHelpManual)
ON_COMMAND(ID_HOME_PAGE, OnHomePage)
ON_MESSAGE(WM_HELP, OnHelp)
ON_MESSAGE(UWM_SHOW_HELP_TOPIC, OnShowHelpTopic)

ON_MESSAGE(UWM_ABORT_PROCESS, OnAbortProcess)
ON_MESSAGE(UWM_WORK_ENDED, OnWorkEnded)
ON_MESSAGE(UWM_GET_TEMP_FOLDER, OnGetTempFolder)
ON_MESSAGE(UWM_PROGRESS_TEXT, OnProgressText)
ON_MESSAGE(UWM_PROGRESS_STEP, OnProgressStep)

ON_COMMAND(ID_FILE_OPEN, OnFileOpen)
ON_COMMAND(ID_FILE_ADD, OnFileOpen)
ON_MESSAGE(UWM_OPEN_BACKUP, OnOpenBackup)

ON_MESSAGE(UWM_SHOW_TREE_ITEM, OnShowTreeItem)
ON_MESSAGE(UWM_SHOW_TREE_ITEM2, OnShowTreeItem)
ON_MESSAGE(UWM_NEXT_PAGE, OnNextPage)
ON_MESSAGE(UWM_PREV_PAGE, OnPrevPage)
ON_MESSAGE(UWM_RELOAD_PAGE, OnReloadPage)
ON_COMMAND(ID_TOOLS_OPTIONS, OnOptions)

ON_COMMAND(ID_SAVE_OBJECTS, OnSave)
ON_COMMAND(ID_FILE_SAVE_OBJECTS, OnSave)
ON_MESSAGE(UWM_CONNECT_SERVER, OnConnectServer)

ON_UPDATE_COMMAND_UI(ID_FILE_OPEN, OnUpdateIdleCommand)
ON_UPDATE_COMMAND_UI(ID_FILE_ADD, OnUpdateIdleCommand)
ON_UPDATE_COMMAND_UI(ID_SAVE_OBJECTS, OnUpdateIdleCommand)
ON_UPDATE_COMMAND_UI(ID_FILE_SAVE_OBJECTS, OnUpdateIdleCommand)
ON_UPDATE_COMMAND_UI(ID_TOOLS_OPTIONS, OnUpdateIdleCommand)
ON_UPDATE_COMMAND_UI(ID_HELP_MANUAL, OnUpdateIdleCommand)
END_MESSAGE_MAP()

CMainFrame::CMainFrame() : m_nAppLook(AfxGetApp()->GetProfileInt(u"", kLookEntry, ID_APPLOOK_OFF_2007_BLUE)) {}

CMainFrame::~CMainFrame() = default;

// ---- creation ----

BOOL CMainFrame::PreCreateWindow(CREATESTRUCT& create) {
    if (!CFrameWndEx::PreCreateWindow(create)) {
        return FALSE;
    }
    create.style &= ~static_cast<LONG>(FWS_ADDTOTITLE);
    create.style |= WS_CLIPCHILDREN | WS_CLIPSIBLINGS;
    SetTitle(kProductName);
    create.lpszName = kProductName;
    return TRUE;
}

int CMainFrame::OnCreate(LPCREATESTRUCT create) {
    if (CFrameWndEx::OnCreate(create) == -1) {
        return -1;
    }
    OnApplicationLook(m_nAppLook);
    if (!CreateBars() || !CreateWorkDialogs()) {
        return -1;
    }

    CString folder;
    ::GetCurrentDirectory(MAX_PATH, folder.GetBuffer(MAX_PATH));
    folder.ReleaseBuffer();
    g_strAppFolder = folder.IsEmpty() || !IsPathSeparator(folder[folder.GetLength() - 1]) ? folder + u'/' : folder;

    const int size = ::GetSystemMetrics(SM_CXSMICON);
    m_imageListMenu.Create(size, size, ILC_COLOR32 | ILC_MASK, 0, 1);
    for (const auto& picture : kMenuPictures) {
        const auto icon = static_cast<HICON>(::LoadImage(AfxGetResourceHandle(), MAKEINTRESOURCE(picture.icon),
                                                         IMAGE_ICON, size, size, LR_DEFAULTCOLOR));
        m_imageListMenu.Add(icon);
        ::DestroyIcon(icon);
    }
    return 0;
}

bool CMainFrame::CreateBars() {
    constexpr DWORD kMoving = CBRS_SIZE_DYNAMIC | CBRS_TOOLTIPS | CBRS_FLYBY;
    if (!m_wndMenuBar.Create(this, WS_CHILD | WS_VISIBLE | CBRS_TOP, kMenuBarId) ||
        !m_wndToolBar.CreateEx(this, TBSTYLE_FLAT, WS_CHILD | WS_VISIBLE | CBRS_TOP | kMoving, CRect(1, 1, 1, 1),
                               kToolBarId) ||
        !m_wndToolBar.LoadToolBar(IDR_TOOLBAR, 0, 0, FALSE, 0, 0, IDR_TOOLBAR_HOT) ||
        !m_wndStatusBar.Create(this, WS_CHILD | WS_VISIBLE | CBRS_BOTTOM, kStatusBarId)) {
        return false;
    }
    m_wndMenuBar.SetPaneStyle(m_wndMenuBar.GetPaneStyle() | kMoving);
    CMFCToolBar::SetMenuSizes(CSize(24, 24), CSize(18, 18));
    CString title;
    title.LoadString(IDS_TOOLBAR_STANDARD);
    m_wndToolBar.SetWindowText(title.GetString());

    m_wndStatusBar.SetIndicators(kIndicators, static_cast<int>(std::size(kIndicators)));
    DockPane(&m_wndMenuBar);
    DockPane(&m_wndToolBar);
    CDockingManager::SetDockingMode(DT_SMART);
    EnableAutoHidePanes(CBRS_ALIGN_ANY);
    EnablePaneMenu(TRUE, ID_VIEW_CUSTOMIZE, CustomizeLabel());
    CMFCToolBar::EnableQuickCustomization();
    CChilyZAVUVisualManager2007::SetBars(&m_wndMenuBar, &m_wndToolBar, &m_wndStatusBar);
    return true;
}

BOOL CMainFrame::LoadFrame(UINT id, DWORD style, CWnd* parent, CCreateContext* context) {
    if (!CFrameWndEx::LoadFrame(id, style, parent, context)) {
        return FALSE;
    }
    for (int index = 0; index < kMostUserToolBars; ++index) {
        AddCustomizeButton(GetUserToolBarByIndex(index));
    }
    return TRUE;
}

LRESULT CMainFrame::OnToolbarCreateNew(WPARAM wParam, LPARAM name) {
    const LRESULT bar = CFrameWndEx::OnToolbarCreateNew(wParam, name);
    AddCustomizeButton(reinterpret_cast<CMFCToolBar*>(bar));
    return bar;
}

bool CMainFrame::CreateWorkDialogs() {
    // Made now and only shown later: while work runs there is no time for it.
    return m_dlgProgress.Create(IDD_PROGRESS, this) && m_dlgListFillProgress.Create(IDD_LIST_FILL_PROGRESS, this) &&
           m_dlgTempClean.Create(IDD_TEMP_CLEAN, this);
}

BOOL CMainFrame::OnCreateClient(LPCREATESTRUCT, CCreateContext* context) {
    const CSize size(GlobalData().Scale(kTreeWidth), 0);
    m_wndSplitter.CreateStatic(this, 1, 2, WS_CHILD | WS_VISIBLE, AFX_IDW_PANE_FIRST);
    m_wndSplitter.CreateView(0, 0, RUNTIME_CLASS(CMorlithLeftTreeView), size, context);
    m_wndSplitter.CreateView(0, 1, RUNTIME_CLASS(CMorlithRightListView), size, context);
    m_wndSplitter.SetColumnInfo(1, size.cx, CMorlithRightListView::SmallestWidth());
    SetActiveView(static_cast<CView*>(m_wndSplitter.GetPane(0, 0)), FALSE);
    return TRUE;
}

// ---- look ----

void CMainFrame::OnApplicationLook(UINT) {
    // There is one look; whatever is asked for, it is this one.
    const CWaitCursor wait;
    m_nAppLook = ID_APPLOOK_OFF_2007_BLUE;
    CMFCVisualManagerOffice2007::SetStyle(CMFCVisualManagerOffice2007::Office2007_LunaBlue);
    CMFCVisualManager::SetDefaultManager(RUNTIME_CLASS(CChilyZAVUVisualManager2007));
    CDockingManager::SetDockingMode(DT_SMART);
    RedrawWindow(nullptr, nullptr, RDW_ALLCHILDREN | RDW_INVALIDATE | RDW_UPDATENOW | RDW_FRAME | RDW_ERASE);
    AfxGetApp()->WriteProfileInt(u"", kLookEntry, static_cast<int>(m_nAppLook));
}

void CMainFrame::OnUpdateApplicationLook(CCmdUI* ui) {
    ui->SetRadio(ui->m_nID == m_nAppLook);
}

BOOL CMainFrame::OnDrawMenuImage(CDC* dc, const CMFCToolBarMenuButton* item, const CRect& rect) {
    int index = 0;
    for (const auto& picture : kMenuPictures) {
        if (picture.command == item->m_nID) {
            const CSize room = rect.Size() - m_imageListMenu.GetImageSize();
            return m_imageListMenu.Draw(dc, index, rect.TopLeft() + CSize(room.cx / 2, room.cy / 2), ILD_TRANSPARENT);
        }
        ++index;
    }
    return CFrameWndEx::OnDrawMenuImage(dc, item, rect);
}

void CMainFrame::OnGetMinMaxInfo(MINMAXINFO* info) {
    const CRect screen = CZavuGlobalUtils::GetWorkArea(::MonitorFromWindow(m_hWnd, MONITOR_DEFAULTTONEAREST));
    const int width = CMorlithRightListView::SmallestWidth() + GlobalData().Scale(kRoomForTree);
    const int height = GlobalData().Scale(kRoomForBars);
    info->ptMinTrackSize = {std::min<LONG>(std::max<LONG>(kSmallestFrame.cx, width), screen.Width()),
                            std::min<LONG>(std::max<LONG>(kSmallestFrame.cy, height), screen.Height())};
    CFrameWndEx::OnGetMinMaxInfo(info);
}

// ---- keys and the logo ----

BOOL CMainFrame::PreTranslateMessage(MSG* message) {
    FollowFocus();
    return HandleShortcut(*message) || HandleLogo(*message) || CFrameWndEx::PreTranslateMessage(message) ||
           HandleTab(*message);
}

void CMainFrame::FollowFocus() {
    const HWND focus = ::GetFocus();
    auto* const view = dynamic_cast<CView*>(FromHandlePermanent(::GetParent(focus)));
    if (view && m_wndSplitter.IsChildPane(view)) {
        SetActiveView(view, FALSE);
    }
}

void CMainFrame::OnActivate(UINT state, CWnd* other, BOOL minimized) {
    FollowFocus();
    CFrameWndEx::OnActivate(state, other, minimized);
}

BOOL CMainFrame::HandleTab(const MSG& message) {
    if (message.message != WM_KEYDOWN || message.wParam != VK_TAB || ::GetAncestor(message.hwnd, GA_ROOT) != m_hWnd) {
        return FALSE;
    }
    std::vector<CWnd*> stops = static_cast<CMorlithRightListView*>(m_wndSplitter.GetPane(0, 1))->TabStops();
    stops.insert(stops.begin(), &Tree());
    if (::GetKeyState(VK_SHIFT) < 0) {
        std::ranges::reverse(stops);
    }
    if (const auto current = std::ranges::find(stops, GetFocus()); current != stops.end()) {
        std::ranges::rotate(stops, current + 1);
    }
    if (const auto next = std::ranges::find_if(stops, &CWnd::IsWindowEnabled); next != stops.end()) {
        (*next)->SetFocus();
    }
    return TRUE;
}

BOOL CMainFrame::HandleShortcut(const MSG& message) {
    // Keys typed in a dialog are not for the window behind it.
    if (message.message != WM_KEYDOWN || ::GetKeyState(VK_CONTROL) >= 0 || !IsWindowEnabled()) {
        return FALSE;
    }
    static constexpr struct {
        WPARAM key;
        void (CMainFrame::*command)();
    } kShortcuts[] = {{'S', &CMainFrame::OnSave},
                      {'H', &CMainFrame::OnHelpManual},
                      {'W', &CMainFrame::OnHomePage},
                      {'O', &CMainFrame::OnFileOpen}};
    for (const auto& shortcut : kShortcuts) {
        if (shortcut.key == message.wParam) {
            if (!windows::IsSpent(message)) {
                m_wndMenuBar.RestoreOriginalState();
                (this->*shortcut.command)();
            }
            return TRUE;
        }
    }
    return FALSE;
}

BOOL CMainFrame::HandleLogo(const MSG& message) {
    const bool isMove = message.message == WM_MOUSEMOVE;
    const bool isHere = message.hwnd == m_hWnd || message.hwnd == m_wndToolBar.m_hWnd;
    if (!isHere || (!isMove && message.message != WM_LBUTTONDOWN)) {
        return FALSE;
    }
    CPoint point(GET_X_LPARAM(message.lParam), GET_Y_LPARAM(message.lParam));
    ::ClientToScreen(message.hwnd, &point);
    CRect frame;
    GetWindowRect(&frame);
    const int below = point.y - frame.top;
    if (point.x - frame.left <= GlobalData().Scale(660) || below <= GlobalData().Scale(50) ||
        below >= GlobalData().Scale(120)) {
        return FALSE;
    }
    if (isMove) {
        ::SetCursor(::LoadCursor(nullptr, IDC_HAND));
    } else {
        OpenWithViewer(kHomePage);
    }
    return FALSE;
}

// ---- help ----

void CMainFrame::OnHelpManual() {
    OpenManual();
}

void CMainFrame::OnHomePage() {
    OpenWithViewer(kHomePage);
}

LRESULT CMainFrame::OnHelp(WPARAM, LPARAM) {
    OnHelpManual();
    return TRUE;
}

LRESULT CMainFrame::OnShowHelpTopic(WPARAM, LPARAM) {
    CheckManual();
    return 1;
}
