// The pane's life, its options, and its groups and tasks.

#include "uilib/tabs/panes/tasks/TasksPane.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/RecentFileList.h"
#include "platform/base/objects/Archive.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "uilib/docking/floating/MultiMiniFrameWnd.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/gestures/GestureManager.h"
#include "uilib/tabs/panes/PaneParts.h"
#include "uilib/tabs/panes/res/resource.h"
#include "uilib/tabs/panes/tasks/TaskPaneMiniFrameWnd.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_SERIAL(CZavuTasksPane, CZavuDockingControlBar, VERSIONABLE_SCHEMA | 1)

BEGIN_MESSAGE_MAP(CZavuTasksPane, CZavuDockingControlBar)
ON_WM_CREATE()
ON_WM_DESTROY()
ON_WM_SIZE()
ON_WM_PAINT()
ON_WM_SETTINGCHANGE()
ON_MESSAGE(WM_SETFONT, OnSetFont)
ON_MESSAGE(WM_GETFONT, OnGetFont)
ON_MESSAGE(WM_SETTEXT, OnSetText)
ON_WM_SETCURSOR()
ON_WM_MOUSEMOVE()
ON_WM_MOUSELEAVE()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONDBLCLK()
ON_WM_LBUTTONUP()
ON_WM_CANCELMODE()
ON_WM_VSCROLL()
ON_WM_MOUSEWHEEL()
ON_WM_TIMER()
ON_WM_SETFOCUS()
ON_WM_KILLFOCUS()
ON_NOTIFY_EX_RANGE(TTN_NEEDTEXT, 0, 0xFFFF, OnNeedTipText)
ON_COMMAND(IDOK, OnOK)
ON_COMMAND(IDCANCEL, OnCancel)
ON_COMMAND(ID_ZAVU_NAVIGATE_BACK, OnBack)
ON_COMMAND(ID_ZAVU_NAVIGATE_FORWARD, OnForward)
ON_COMMAND(ID_ZAVU_NAVIGATE_HOME, OnHome)
ON_COMMAND(ID_ZAVU_NAVIGATE_CLOSE, OnClose)
ON_COMMAND(ID_ZAVU_NAVIGATE_OTHER, OnOther)
ON_UPDATE_COMMAND_UI(ID_ZAVU_NAVIGATE_BACK, OnUpdateBack)
ON_UPDATE_COMMAND_UI(ID_ZAVU_NAVIGATE_FORWARD, OnUpdateForward)
ON_UPDATE_COMMAND_UI(ID_ZAVU_NAVIGATE_CLOSE, OnUpdateClose)
END_MESSAGE_MAP()

namespace {

constexpr UINT kScrollBarId = 1;

/// In the order of the pane's metrics.
constexpr int CZavuVisualManager::*kMetricsOfLook[CZavuTasksPane::kMetricCount] = {
    &CZavuVisualManager::m_nTasksPaneVertMargin,
    &CZavuVisualManager::m_nTasksPaneHorzMargin,
    &CZavuVisualManager::m_nTasksGroupVertOffset,
    &CZavuVisualManager::m_nTasksGroupCaptionHeight,
    &CZavuVisualManager::m_nTasksGroupCaptionHorzOffset,
    &CZavuVisualManager::m_nTasksGroupCaptionVertOffset,
    &CZavuVisualManager::m_nTasksSpacing,
    &CZavuVisualManager::m_nTasksGroupPadding,
    &CZavuVisualManager::m_nTasksHorzOffset,
    &CZavuVisualManager::m_nTasksIconHorzOffset,
    &CZavuVisualManager::m_nTasksIconVertOffset};

}  // namespace

CZavuTasksPane::CZavuTasksPane() : m_bAnimation(!GlobalData().bIsRemoteSession) {
    m_Metrics.fill(-1);
    m_wndScrollBar.SetVisualStyle(CZavuScrollBar::StyleLook, FALSE);
}

CZavuTasksPane::~CZavuTasksPane() {
    DestroyOwnWindow();
}

BOOL CZavuTasksPane::CreatePaneEx(DWORD exStyle, LPCTSTR caption, CWnd* parent, const RECT& rect, BOOL hasCaption,
                                  UINT id, DWORD style, DWORD tabbedStyle, DWORD controlBarStyle,
                                  CCreateContext* context) {
    m_strCaption = caption;
    // The base would put an empty caption in the place of the usual one.
    return CZavuDockingControlBar::CreatePaneEx(exStyle, nullptr, parent, rect, hasCaption, id, style, tabbedStyle,
                                                controlBarStyle, context);
}

int CZavuTasksPane::OnCreate(LPCREATESTRUCT create) {
    if (CZavuDockingControlBar::OnCreate(create) == -1) {
        return -1;
    }
    const CString caption = m_strCaption.IsEmpty() ? LibraryString(IDS_ZAVU_TASKS_PANE) : m_strCaption;
    AddPage(caption);
    SetCaption(caption);
    if (!CreateNavigationToolbar()) {
        return 0;
    }
    CreateFonts();
    m_wndScrollBar.Create(WS_CHILD | WS_VISIBLE | SBS_VERT, CRect(), this, kScrollBarId);
    RegisterPanGesture();
    return 0;
}

void CZavuTasksPane::OnDestroy() {
    m_Press.End();
    m_Hot = m_Selected = {};
    m_pAnimatedGroup = m_pLastAnimatedGroup = nullptr;
    m_Groups.clear();
    ++m_nPlacings;
    CZavuDockingControlBar::OnDestroy();
}

CZavuMiniFrameWnd* CZavuTasksPane::CreateDefaultMiniFrame(CRect rect) {
    const bool floatsWithOthers = ((GetStyle() | GetBarStyle()) & CBRS_FLOAT_MULTI) != 0;
    pMiniFrameClass =
        floatsWithOthers ? RUNTIME_CLASS(CZavuMultiMiniFrameWnd) : RUNTIME_CLASS(CZavuTaskPaneMiniFrameWnd);
    return CZavuDockingControlBar::CreateDefaultMiniFrame(rect);
}

// ---- fonts ----

HFONT CZavuTasksPane::GetPaneFont() const {
    return m_hFont ? m_hFont : static_cast<HFONT>(::GetStockObject(DEFAULT_GUI_FONT));
}

void CZavuTasksPane::SelectPaneFont(CDC* dc) const {
    ::SelectObject(dc->m_hDC, GetPaneFont());
}

void CZavuTasksPane::CreateFonts() {
    LOGFONT description{};
    ::GetObject(GetPaneFont(), sizeof description, &description);
    const auto make = [&](CFont& font, LONG weight, bool underlined) {
        description.lfWeight = weight;
        description.lfUnderline = underlined;
        font.DeleteObject();
        font.CreateFontIndirect(&description);
    };
    make(m_fontBold, FW_BOLD, false);
    make(m_fontBoldUnderline, FW_BOLD, true);
    make(m_fontUnderline, FW_NORMAL, true);
}

LRESULT CZavuTasksPane::OnSetFont(WPARAM font, LPARAM redraw) {
    m_hFont = reinterpret_cast<HFONT>(font);
    CreateFonts();
    RecalcLayout(redraw != 0);
    return 0;
}

// ---- options ----

void CZavuTasksPane::ChangeOption(bool& option, BOOL value) {
    option = value;
    RecalcLayout(TRUE);
}

void CZavuTasksPane::SetMetric(Metric metric, int value) {
    m_Metrics[metric] = value;
    RecalcLayout(TRUE);
}

int CZavuTasksPane::GetMetric(Metric metric) const {
    return m_Metrics[metric] != -1 ? m_Metrics[metric]
                                   : GlobalData().Scale(CZavuVisualManager::GetInstance()->*kMetricsOfLook[metric]);
}

BOOL CZavuTasksPane::SetTaskImages(const CImageList& images) {
    const BOOL copied = CopyImageList(images, m_TaskImages);
    m_sizeIcon = ImageSizeOf(m_TaskImages);
    RecalcLayout(TRUE);
    return copied;
}

void CZavuTasksPane::EnableScrollButtons(BOOL enable) {
    m_bScrollButtons = enable;
    if (m_hWnd) {
        RegisterPanGesture();
        RecalcLayout(TRUE);
    }
}

void CZavuTasksPane::RegisterPanGesture() {
    EnableVerticalPan(m_hWnd, m_bScrollButtons);
}

void CZavuTasksPane::GetRecentFileTitle(const CRecentFileList& files, int index, CString& title) const {
    if (index < 0 || index >= files.GetSize()) {
        throw CInvalidArgException();
    }
    const CString& path = files[index];
    const CString name = path.Mid(std::max(path.ReverseFind(u'/'), path.ReverseFind(u'\\')) + 1);
    if (!name.IsEmpty()) {
        title = name;
    }
}

// ---- groups ----

int CZavuTasksPane::AddGroup(int page, LPCTSTR name, BOOL bottom, BOOL special, HICON icon) {
    CZavuTasksPanePage* const owner = ItemOf(m_Pages, page);
    if (!owner) {
        return -1;
    }
    CZavuTasksPaneGroup& group = *m_Groups.emplace_back(std::make_unique<CZavuTasksPaneGroup>(owner, name));
    group.m_bBottom = bottom;
    group.m_bSpecial = special;
    group.m_hIcon = icon;
    group.m_sizeIcon = IconSizeOf(icon);
    RecalcLayout(TRUE);
    return IndexOf(m_Groups, &group);
}

CZavuTasksPaneGroup* CZavuTasksPane::GetGroup(int group) const {
    FinishLayout();
    return ItemOf(m_Groups, group);
}

std::vector<CZavuTasksPaneGroup*> CZavuTasksPane::GetGroupsOf(int page) const {
    FinishLayout();
    std::vector<CZavuTasksPaneGroup*> groups;
    for (const auto& group : m_Groups) {
        if (group->m_pPage == ItemOf(m_Pages, page)) {
            groups.push_back(group.get());
        }
    }
    return groups;
}

BOOL CZavuTasksPane::RemoveGroup(int group) {
    CZavuTasksPaneGroup* const removed = GetGroup(group);
    if (!removed) {
        return FALSE;
    }
    m_Groups.erase(m_Groups.begin() + group);
    for (const auto& task : removed->m_Tasks) {
        Forget({.task = task.get()});
    }
    Forget({.group = removed});
    RecalcLayout(TRUE);
    return TRUE;
}

void CZavuTasksPane::Forget(const Item& item) {
    if (m_Hot == item || m_Press.IsOn(item)) {
        DropHotItem();
    }
    if (m_Selected == item) {
        m_Selected = {};
    }
    if (item.group && item.group == m_pLastAnimatedGroup) {
        m_pAnimatedGroup = m_pLastAnimatedGroup = nullptr;
    }
    if (item.task && item.task->m_hWindow) {
        ::ShowWindow(item.task->m_hWindow, SW_HIDE);
    }
}

// ---- tasks ----

int CZavuTasksPane::AppendTask(std::unique_ptr<CZavuTasksPaneTask> task) {
    if (!task->m_pGroup) {
        return -1;
    }
    if (task->m_hWindow) {
        // The layout shows those of the active page.
        ::ShowWindow(task->m_hWindow, SW_HIDE);
    }
    const CZavuTasksPaneTask* const added = task.get();
    auto& tasks = task->m_pGroup->m_Tasks;
    tasks.push_back(std::move(task));
    if (added->m_hWindow) {
        RecalcLayout(TRUE);
        return IndexOf(tasks, added);
    }
    if (m_hWnd) {
        m_bLayoutDue = true;
        ++m_nPlacings;  // a walk that is under way must not go on in a list that has grown
        Invalidate();
    }
    return static_cast<int>(tasks.size()) - 1;
}

int CZavuTasksPane::AddTask(int group, LPCTSTR name, int icon, UINT command, DWORD_PTR userData) {
    auto task = std::make_unique<CZavuTasksPaneTask>(ItemOf(m_Groups, group));
    task->m_strName = name;
    task->m_nIcon = icon;
    task->m_nCommand = command;
    task->m_dwUserData = userData;
    return AppendTask(std::move(task));
}

int CZavuTasksPane::AddLabel(int group, LPCTSTR text, int icon, BOOL bold) {
    auto task = std::make_unique<CZavuTasksPaneTask>(ItemOf(m_Groups, group));
    task->m_strName = text;
    task->m_nIcon = icon;
    task->m_bBold = bold;
    return AppendTask(std::move(task));
}

int CZavuTasksPane::AddSeparator(int group) {
    auto task = std::make_unique<CZavuTasksPaneTask>(ItemOf(m_Groups, group));
    task->m_bSeparator = true;
    return AppendTask(std::move(task));
}

int CZavuTasksPane::AddWindow(int group, HWND window, int height, int width, int alignment) {
    auto task = std::make_unique<CZavuTasksPaneTask>(GetGroup(group));
    task->m_hWindow = window;
    task->m_nWindowHeight = height;
    task->m_nWindowWidth = width;
    task->m_nWindowAlignment = alignment;
    return window ? AppendTask(std::move(task)) : -1;
}

CZavuTasksPaneTask* CZavuTasksPane::GetTask(int group, int task) const {
    return GetGroup(group) ? ItemOf(GetGroup(group)->m_Tasks, task) : nullptr;
}

BOOL CZavuTasksPane::RemoveTask(int group, int task) {
    CZavuTasksPaneTask* const removed = GetTask(group, task);
    if (!removed) {
        return FALSE;
    }
    auto& tasks = removed->m_pGroup->m_Tasks;
    tasks.erase(tasks.begin() + task);
    Forget({.task = removed});
    RecalcLayout(TRUE);
    return TRUE;
}

BOOL CZavuTasksPane::ShowTask(int group, int task, BOOL show) {
    if (!GetTask(group, task)) {
        return FALSE;
    }
    ChangeOption(GetTask(group, task)->m_bVisible, show);
    return TRUE;
}

BOOL CZavuTasksPane::FindTaskByWindow(HWND window, int& group, int& task) const {
    for (group = 0; window && group < GetGroupCount(); ++group) {
        for (task = 0; GetTask(group, task); ++task) {
            const HWND own = GetTask(group, task)->m_hWindow;
            if (own && (own == window || ::IsChild(own, window))) {
                return TRUE;
            }
        }
    }
    group = task = -1;
    return FALSE;
}

void CZavuTasksPane::ClickTask(CZavuTasksPaneTask* task) {
    if (task && task->m_pGroup) {
        OnClickTask(IndexOf(m_Groups, task->m_pGroup), IndexOf(task->m_pGroup->m_Tasks, task), task->m_nCommand,
                    task->m_dwUserData);
    }
}

void CZavuTasksPane::OnClickTask(int, int, UINT command, DWORD_PTR) {
    if (command != 0 && GetOwner()) {
        GetOwner()->PostMessage(WM_COMMAND, command);
    }
}

void CZavuTasksPane::ShowCommandMessageString(UINT command) {
    if (GetOwner()) {
        GetOwner()->SendMessage(WM_SETMESSAGESTRING, command == static_cast<UINT>(-1) ? AFX_IDS_IDLEMESSAGE : command);
    }
}
