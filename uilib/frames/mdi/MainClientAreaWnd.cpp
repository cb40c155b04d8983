// The client area's modes, its messages, and the tabs that follow the children.

#include "uilib/frames/mdi/MainClientAreaWnd.h"

#include <algorithm>
#include <utility>

#include "platform/app/core/Handlers.h"
#include "platform/app/frames/Document.h"
#include "platform/app/frames/FinishTyping.h"
#include "uilib/docking/Places.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/frames/mdi/MDIChildWnd.h"
#include "uilib/frames/mdi/MDIFrameWnd.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/menus/MenuBar.h"

using namespace docking;

// Runs the MDI client area in one of three modes: plain child windows, one tab window beside the
// area, or tab groups inside it. Changes to children lead to Refresh, which has UpdateTabOf add,
// change or remove tabs, then lays out the frame and activates a new child. The layout comes back
// through CalcWindowRect, which places the tabs together with the area or the groups.
// ActivateChildTab keeps the selected tab and the platform's active child in step. m_bLockUpdates
// and m_bTabsShown hold refresh and activation back, and OnMDIDestroy takes away a tab before its
// window is destroyed.
IMPLEMENT_DYNAMIC(CZavuMainClientAreaWnd, CWnd)

BEGIN_MESSAGE_MAP(CZavuMainClientAreaWnd, CWnd)
ON_WM_DESTROY()
ON_WM_ERASEBKGND()
ON_WM_STYLECHANGING()
ON_MESSAGE(WM_MDISETMENU, OnSetMenu)
ON_MESSAGE(WM_MDIREFRESHMENU, OnRefreshMenu)
ON_MESSAGE(WM_MDIDESTROY, OnMDIDestroy)
ON_MESSAGE(WM_MDINEXT, OnMDINext)
ON_MESSAGE(WM_MDICASCADE, OnArrange)
ON_MESSAGE(WM_MDITILE, OnArrange)
ON_MESSAGE(kRefreshMessage, OnRefresh)
ON_MESSAGE(WM_IDLEUPDATECMDUI, OnIdleUpdate)
ON_REGISTERED_MESSAGE(ROVA_ONCHANGE_ACTIVE_TAB, OnGroupTabActivated)
ON_REGISTERED_MESSAGE(ROVA_GETDRAGBOUNDS, OnGetDragBounds)
ON_REGISTERED_MESSAGE(ROVA_ON_DRAGCOMPLETE, OnDragComplete)
ON_REGISTERED_MESSAGE(ROVA_ON_TABGROUPMOUSEMOVE, OnTabGroupMouseMove)
ON_REGISTERED_MESSAGE(ROVA_ON_CANCELTABMOVE, OnCancelTabMove)
ON_REGISTERED_MESSAGE(ROVA_ON_MOVETABCOMPLETE, OnMoveTabComplete)
END_MESSAGE_MAP()

namespace {

constexpr UINT kRedrawAll = RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_FRAME;

// Null when the tab window has no active window, so callers can compare the result with a handle
// directly.
HWND ActiveWindowOf(const CZavuTabWnd& tabs) {
    const CWnd* const window = tabs.GetActiveWnd();
    return window ? window->m_hWnd : nullptr;
}

}  // namespace

// ---- life ----

CZavuMainClientAreaWnd::CZavuMainClientAreaWnd() = default;

// The window goes while this class's part of the object still exists; from the base destructor,
// OnDestroy of this class would no longer be reached.
CZavuMainClientAreaWnd::~CZavuMainClientAreaWnd() {
    DestroyWindow();
}

// The single tab window is made along with the area, whatever the mode. CreateTabWnd hides it as
// long as m_bTabsShown is off.
void CZavuMainClientAreaWnd::PreSubclassWindow() {
    CWnd::PreSubclassWindow();
    CreateTabWnd(&m_wndMDITabs);
}

void CZavuMainClientAreaWnd::OnDestroy() {
    // The children go next, and none is to be activated on the way.
    m_bLockUpdates = true;
    m_bMDITabs = m_bTabGroups = false;
    CWnd::OnDestroy();
}

// Null when the parent has no permanent object or is another kind of frame, so callers have to
// check.
CZavuMDIFrameWnd* CZavuMainClientAreaWnd::GetFrame() const {
    return dynamic_cast<CZavuMDIFrameWnd*>(FromHandlePermanent(::GetParent(m_hWnd)));
}

HWND CZavuMainClientAreaWnd::GetActiveChild() const {
    return reinterpret_cast<HWND>(SendMessage(WM_MDIGETACTIVE));
}

// Lists the children from the top of the Z order down, and DescribeLayout relies on that order.
// The result is a list of its own, so a caller can close children while it walks through it.
// Windows of other classes are left out.
CZavuWindowList<CZavuMDIChildWnd> CZavuMainClientAreaWnd::GetChildren() const {
    CZavuWindowList<CZavuMDIChildWnd> children;
    for (HWND window = m_hWnd ? ::GetTopWindow(m_hWnd) : nullptr; window; window = ::GetWindow(window, GW_HWNDNEXT)) {
        if (auto* const child = dynamic_cast<CZavuMDIChildWnd*>(FromHandlePermanent(window))) {
            children.AddTail(child);
        }
    }
    return children;
}

void CZavuMainClientAreaWnd::RecalcFrameLayout() {
    if (CFrameWnd* const frame = m_hWnd ? GetParentFrame() : nullptr) {
        frame->RecalcLayout(TRUE);
    }
}

// ---- modes ----

void CZavuMainClientAreaWnd::SwitchMDITabs(BOOL on, const CZavuMDITabOptions& options) {
    if (m_bTabGroups) {
        SwitchMDITabGroups(FALSE, options);
    }
    // Mode and options are kept even without a window, and CreateTabWnd applies them once there is
    // one.
    m_bMDITabs = m_bTabsShown = on;
    m_options = options;
    if (!m_hWnd) {
        return;
    }
    // The refresh below activates the first child that gets a new tab, so the active one is
    // remembered and brought back afterwards.
    const HWND active = GetActiveChild();
    CreateTabWnd(&m_wndMDITabs);
    RefreshMDITabs(FALSE);
    ActivateChildTab(active);
    UpdateClientEdge();
    m_wndMDITabs.ShowWindow(on ? SW_SHOW : SW_HIDE);
    BringWindowToTop();
    RecalcFrameLayout();
    m_wndMDITabs.RedrawWindow(nullptr, nullptr, kRedrawAll);
    RedrawWindow(nullptr, nullptr, kRedrawAll);
}

// Has no effect outside the mode with one tab window. Hiding also clears the flag that Refresh and
// ActivateChildTab test, so the tabs stop following the children meanwhile.
void CZavuMainClientAreaWnd::ShowMDITabs(BOOL show) {
    if (m_bMDITabs) {
        m_bTabsShown = show;
        m_wndMDITabs.ShowWindow(show ? SW_SHOWNOACTIVATE : SW_HIDE);
    }
}

// The sunken edge stays only when the active child has a system menu, and so a frame of its own.
// In groups mode, or without an active child, it goes.
BOOL CZavuMainClientAreaWnd::IsClientEdgeKept() const {
    const HWND active = m_bTabGroups ? nullptr : GetActiveChild();
    return active && (::GetWindowLong(active, GWL_STYLE) & WS_SYSMENU) != 0;
}

void CZavuMainClientAreaWnd::UpdateClientEdge() {
    if (!IsClientEdgeKept()) {
        ModifyStyleEx(WS_EX_CLIENTEDGE, 0, SWP_FRAMECHANGED);
    }
}

void CZavuMainClientAreaWnd::OnStyleChanging(int kind, LPSTYLESTRUCT styles) {
    if (kind == GWL_EXSTYLE && !IsClientEdgeKept()) {
        // The new style is built from the old one, so the whole pending change of extended styles
        // is dropped and not just the edge. This stops the platform from putting the edge back.
        styles->styleNew = styles->styleOld & ~WS_EX_CLIENTEDGE;
    }
    CWnd::OnStyleChanging(kind, styles);
}

// ---- tab windows ----

CZavuTabWnd* CZavuMainClientAreaWnd::MakeGroupObject() {
    // A spare group still has its window, if it had one, so CreateTabWnd then has only to set its
    // parent and options.
    if (m_options.bReuseGroupWnds && m_bTabGroups && !m_lstSpareGroups.empty()) {
        CZavuTabWnd* const spare = m_lstSpareGroups.back();
        m_lstSpareGroups.pop_back();
        return spare;
    }
    CZavuMDIFrameWnd* const frame = GetFrame();
    // m_ownedGroups owns the group objects; m_lstGroups and m_lstSpareGroups hold plain pointers
    // to them. The frame gets the chance to supply a class of its own.
    return m_ownedGroups.emplace_back(frame ? frame->CreateTabGroupWnd() : new CZavuTabWnd).get();
}

// Accepts null, and also the member tab window, which is destroyed as a window but is not among
// the owned objects. The caller has to see to it that m_lstGroups no longer names the group.
void CZavuMainClientAreaWnd::DeleteGroup(CZavuTabWnd* group) {
    if (group) {
        group->DestroyWindow();
        // The images are kept under the object's address, so they have to go before the object
        // does: a later group might get the same address.
        DropImages(*group);
    }
    std::erase_if(m_ownedGroups, [group](const auto& owned) { return owned.get() == group; });
}

CZavuTabWnd* CZavuMainClientAreaWnd::CreateTabWnd(CZavuTabWnd* tabs) {
    // Groups lie inside the client area. The single tab window is a sibling of the area, because
    // it surrounds it.
    CWnd* const parent = m_bTabGroups && tabs != &m_wndMDITabs ? this : GetParent();
    tabs = tabs ? tabs : MakeGroupObject();
    // An existing window is reused and only moved to the right parent; options are applied to it
    // just as to a new one.
    if (tabs && tabs->m_hWnd) {
        if (tabs->GetParent() != parent) {
            tabs->SetParent(parent);
        }
    } else if (tabs && tabs->Create(m_options.nStyle, CRect(0, 0, 0, 0), parent, static_cast<UINT>(-1),
                                    m_options.nLocation, m_options.bStripCloseButton)) {
        tabs->m_bActivatePreviousOnRemove = m_bActivatePrevTab;
    } else {
        // A group that could not be created is not left behind among the owned ones, and the
        // caller gets null.
        DeleteGroup(tabs);
        return nullptr;
    }
    ApplyTabOptions(tabs);
    tabs->SetMDIFocused(m_bMDIFocused);
    if (!m_bTabsShown) {
        tabs->ShowWindow(SW_HIDE);
    }
    return tabs;
}

void CZavuMainClientAreaWnd::ApplyTabOptions(CZavuTabWnd* tabs) {
    // The documents are placed, shown and destroyed from here.
    tabs->m_bManageVisibility = tabs->m_bAutoSize = tabs->m_bAutoDestroy = false;
    tabs->m_bKeepBackground = tabs->m_bMDIFrameLine = tabs->m_bMDITabsMode = true;
    tabs->m_bActivateLastVisibleOnRemove = tabs->m_bActivateOnRightClick = true;
    tabs->m_bTabSwap = m_options.bTabDrag;

    tabs->ModifyTabStyle(m_options.nStyle);
    tabs->SetLocation(m_options.nLocation);
    // A close mode other than 0 takes precedence; bActiveTabClose matters only when the mode is 0.
    const int onActiveTab = m_options.bActiveTabClose ? CZavuTabWnd::CloseButtonActive : CZavuTabWnd::CloseButtonNone;
    tabs->SetTabCloseButtonMode(m_options.nTabCloseMode != 0 ? m_options.nTabCloseMode : onActiveTab);
    tabs->EnableStripCloseButton(m_options.bStripCloseButton);
    tabs->EnableActiveTabsMenu(m_options.bActiveTabsMenu);
    tabs->EnableAutoColor(m_options.bAutoColors);
    tabs->SetTabBorderSize(m_options.nBorderSize);
    tabs->EnableCustomToolTips(m_options.bCustomTooltips);
    tabs->HideNoTabs();
    tabs->SetFrameDrawing(m_options.bDrawFrame);
    tabs->SetDrawNoPrefix(TRUE, FALSE);
    tabs->SetActiveTabBoldFont(m_options.bBoldActiveTab);
    tabs->SetLargeFont(m_options.bLargeFont);
}

// ---- the tabs follow the children ----

void CZavuMainClientAreaWnd::RefreshMDITabs(BOOL showActiveTab) {
    // The handles are collected first, since adding tabs and activating children can change the Z
    // order in the middle of the walk.
    std::vector<HWND> windows;
    for (HWND window = m_hWnd ? ::GetTopWindow(m_hWnd) : nullptr; window; window = ::GetWindow(window, GW_HWNDNEXT)) {
        windows.push_back(window);
    }
    Refresh(windows, showActiveTab);
}

void CZavuMainClientAreaWnd::RefreshTabGroups(BOOL showActiveTab) {
    if (m_bTabGroups) {
        RefreshMDITabs(showActiveTab);
    }
}

void CZavuMainClientAreaWnd::RefreshChildTab(CWnd& child, BOOL showActiveTab) {
    Refresh({child.m_hWnd}, showActiveTab);
}

void CZavuMainClientAreaWnd::RefreshLater() {
    if (m_hWnd && m_bTabsShown && !m_bRefreshPosted) {
        // Requests that arrive before the message is handled share a single refresh. If posting
        // fails the flag stays false, and the next request tries again.
        m_bRefreshPosted = PostMessage(kRefreshMessage);
    }
}

LRESULT CZavuMainClientAreaWnd::OnRefresh(WPARAM, LPARAM) {
    // Cleared before the work, so that a request made during the refresh posts a new message.
    m_bRefreshPosted = false;
    if (!m_options.bReuseGroupWnds) {
        EndSpareGroups();
    }
    RefreshMDITabs(FALSE);
    return 0;
}

void CZavuMainClientAreaWnd::Refresh(const std::vector<HWND>& windows, BOOL showActiveTab) {
    // A new label becomes the child's text, and that would come back here.
    if (m_bLockUpdates || m_bRefreshing || !m_bTabsShown || !m_hWnd || !(m_bTabGroups || m_wndMDITabs.m_hWnd)) {
        return;
    }
    bool isChanged = false;
    HWND added = nullptr;
    {
        const CZavuScopedValue refreshing(m_bRefreshing, true);
        for (const HWND window : windows) {
            // UpdateTabOf stands before the test of added so that it runs for each living window,
            // even after the first new tab has been found. A handle may have died since it was
            // collected.
            if (::IsWindow(window) && UpdateTabOf(*FromHandle(window), isChanged) && !added) {
                added = window;
            }
        }
    }
    if (isChanged) {
        // Laid out before the activation, so that a new document is shown in its final place.
        RecalcFrameLayout();
    }
    if (added) {
        // It may have to wait behind the document in which the user is typing.
        SendMessage(WM_MDIACTIVATE, reinterpret_cast<WPARAM>(added));
        const bool isDocument = dynamic_cast<CZavuMDIChildWnd*>(FromHandlePermanent(added)) != nullptr;
        // The platform may have kept another document active, and then that one's tab is chosen. A
        // window that is no MDI child does not count as the active child, so it is named directly.
        ActivateChildTab(isDocument ? GetActiveChild() : added);
    }
    if (CZavuTabWnd* const tabs = !showActiveTab ? nullptr : m_bTabGroups ? GetActiveGroup() : &m_wndMDITabs) {
        tabs->EnsureVisible(tabs->GetActiveTab());
    }
}

CZavuTabWnd* CZavuMainClientAreaWnd::GetTabsForNewChild() {
    if (!m_bTabGroups) {
        return &m_wndMDITabs;
    }
    // The first group is made on demand. Otherwise a new child joins the active group, or the
    // first one when none is active; null is left for the case that no group could be created.
    if (CZavuTabWnd* const first = m_lstGroups.empty() ? CreateTabWnd(nullptr) : nullptr) {
        m_lstGroups.push_back(first);
        UpdateResizeBars();
    }
    CZavuTabWnd* const active = GetActiveGroup();
    return active || m_lstGroups.empty() ? active : m_lstGroups.front();
}

CZavuTabWnd* CZavuMainClientAreaWnd::UpdateTabOf(CWnd& window, bool& isChanged) {
    auto* const child = dynamic_cast<CZavuMDIChildWnd*>(&window);
    // In groups mode a window that is no MDI child is turned away here, and the lines below rely
    // on that when they use child without a check. A child being removed must not get its tab
    // back.
    if (child ? child->m_bBeingRemoved : m_bTabGroups || dynamic_cast<CZavuTabWnd*>(&window)) {
        return nullptr;
    }
    if (m_bTabGroups) {
        window.ModifyStyle(kFrameStyles | WS_MAXIMIZE, 0, SWP_FRAMECHANGED);
    }
    CZavuTabWnd* tabs = m_bTabGroups ? child->m_pTabGroup.Get() : &m_wndMDITabs;
    const int tab = tabs ? tabs->GetTabFromHwnd(window) : -1;
    // A tab exists only for a window that is shown and allowed on the tabs. RemoveTabOf may remove
    // the whole group, so tabs is not used after it.
    if (!IsShown(&window) || (child && !child->CanShowOnMDITabs())) {
        if (tab >= 0) {
            RemoveTabOf(*tabs, window);
            isChanged = true;
        }
        return nullptr;
    }
    if (tab >= 0) {
        // The call comes first in the expression so that it is made even when an earlier window
        // has already set isChanged.
        isChanged = UpdateTabLooks(*tabs, tab, window) || isChanged;
        return nullptr;
    }
    if (!(tabs = GetTabsForNewChild())) {
        return nullptr;
    }
    // Measured before the tab is added, to find out afterwards whether the strip has taken more or
    // less room.
    const CRect formerArea = tabs->GetWndArea();
    const bool wasEmpty = tabs->GetTabCount() == 0;
    if (m_bTabGroups) {
        child->m_pTabGroup = tabs;
    }
    tabs->AddTab(&window, child ? child->GetFrameText() : TextOf(&window));
    UpdateTabLooks(*tabs, tabs->GetTabFromHwnd(window), window);
    // One more tab seldom changes the room of the others.
    const bool isInPlace =
        m_bTabGroups ? ToScreen(tabs, formerArea) == ScreenRectOf(&window) : (window.GetStyle() & WS_SYSMENU) != 0;
    // A new layout is needed for the first tab, for a strip that changed its size, or for a window
    // that does not yet fill its place. Without groups, a window with a system menu counts as in
    // place, because FitChildrenToClient leaves it alone.
    isChanged = isChanged || wasEmpty || !isInPlace || tabs->GetWndArea() != formerArea;
    return tabs;
}

// Label, icon and colours are written only where they differ, which avoids needless repainting.
// The result tells whether the room for the documents has changed, as it may with a new icon or a
// longer label.
bool CZavuMainClientAreaWnd::UpdateTabLooks(CZavuTabWnd& tabs, int tab, CWnd& window) {
    auto* const child = dynamic_cast<CZavuMDIChildWnd*>(&window);
    const CRect formerArea = tabs.GetWndArea();
    const CString text = child ? child->GetFrameText() : TextOf(&window);
    if (CString label; tabs.GetTabLabel(tab, label) && label != text) {
        tabs.SetTabLabel(tab, text);
        tabs.Invalidate();
    }

    const HICON icon = child ? child->GetFrameIcon() : CZavuGlobalUtils::GetWndIcon(&window, nullptr, FALSE);
    if (child && child->IsRegisteredWithTaskbarTabs()) {
        child->SetTaskbarTabIcon(icon ? icon : CZavuGlobalUtils::GetWndIcon(GetTopLevelFrame(), nullptr, FALSE));
    }
    if (const int image = GetImageOf(tabs, icon); image != tabs.GetTabIcon(tab)) {
        tabs.SetTabIcon(tab, image);
        tabs.RecalcLayout();
        tabs.Invalidate();
    }

    // A tab without a colour of its own may have an automatic or a restored one.
    const COLORREF back = child ? child->GetMDITabBackColor() : CLR_NONE;
    const COLORREF formerBack = child ? std::exchange(child->m_clrTabBack, back) : CLR_NONE;
    // The tab's colour is touched only if it is, or was, the child's. If the child goes from red
    // to none, a tab that is still red is reset; one that has turned blue in the meantime keeps
    // its blue.
    const bool isChilds = back != CLR_NONE || (formerBack != CLR_NONE && formerBack == tabs.GetTabBkColor(tab));
    if (isChilds && back != tabs.GetTabBkColor(tab)) {
        tabs.SetTabBkColor(tab, back);
        tabs.InvalidateTab(tab);
    }
    if (const COLORREF fore = child ? child->GetMDITabTextColor() : CLR_NONE; fore != tabs.GetTabTextColor(tab)) {
        tabs.SetTabTextColor(tab, fore);
        tabs.InvalidateTab(tab);
    }
    return tabs.GetWndArea() != formerArea;
}

// Returns -1 for no image. Each tab window has an image list of its own, and an icon handle that
// is already known there gives its former index instead of being added again.
int CZavuMainClientAreaWnd::GetImageOf(CZavuTabWnd& tabs, HICON icon) {
    if (!m_options.bTabIcons) {
        DropImages(tabs);
    }
    if (!m_options.bTabIcons || !icon) {
        return -1;
    }
    CImageList& images = m_mapGroupImages[&tabs];
    if (!images.GetSafeHandle()) {
        images.Create(GlobalData().cxSmallIcon, GlobalData().cySmallIcon, ILC_COLOR32 | ILC_MASK, 0, 1);
    }
    if (!tabs.GetImageList()) {
        // The tab window gets just the handle; the list itself stays in m_mapGroupImages.
        tabs.SetImageList(images.GetSafeHandle());
    }
    const auto [known, isNew] = tabs.m_mapIconImages.try_emplace(icon);
    if (isNew) {
        known->second = images.Add(icon);
    }
    return known->second;
}

void CZavuMainClientAreaWnd::DropImages(CZavuTabWnd& tabs) {
    if (m_mapGroupImages.contains(&tabs)) {
        // The tab window lets go of the list before the erase destroys it.
        tabs.ResetImageList();
        m_mapGroupImages.erase(&tabs);
    }
}

// The child must have a tab in this window. What was active, in front and in use is read at the
// start, because removing the tab can change all three and may even remove the group.
void CZavuMainClientAreaWnd::RemoveTabOf(CZavuTabWnd& tabs, HWND child) {
    const HWND active = GetActiveChild();
    const HWND inFront = ActiveWindowOf(tabs);
    const bool isInUse = IsInUse(tabs);
    if (auto* const frame = dynamic_cast<CZavuMDIChildWnd*>(FromHandlePermanent(child));
        frame && frame->m_pTabGroup == &tabs) {
        frame->m_pTabGroup = nullptr;
    }
    // The tab window chooses a successor only for its active tab: any other goes without a change of activation.
    tabs.RemoveTab(tabs.GetTabFromHwnd(child), isInUse && inFront == child);
    // If another child was active it stays so; otherwise the successor that the tab window has
    // chosen is taken.
    HWND next = active != child ? active : ActiveWindowOf(tabs);
    if (tabs.GetTabCount() == 0 && &tabs != &m_wndMDITabs) {
        // The neighbour is looked up while the group is still in the list, as its position is lost
        // after RemoveGroup.
        const CZavuTabWnd* const following = GetNextGroup(&tabs);
        RemoveGroup(&tabs);
        if (!next && !m_lstGroups.empty()) {
            next = ActiveWindowOf(following ? *following : *m_lstGroups.front());
        }
    } else if (isInUse && inFront != child) {
        // The tab in front stays the same here, so the strip closes the gap and repaints without a
        // change of activation.
        tabs.RecalcLayout();
        tabs.Invalidate();
    }
    if (isInUse) {
        ActivateChildTab(next);
    }
}

void CZavuMainClientAreaWnd::ForgetChild(CWnd& window) {
    auto* const child = dynamic_cast<CZavuMDIChildWnd*>(&window);
    if (child) {
        // Keeps UpdateTabOf from giving the child a new tab if a refresh runs while it is going.
        child->m_bBeingRemoved = true;
    }
    const HWND handle = window.m_hWnd;
    // The tab window of the other mode may still have a tab of it.
    for (CZavuTabWnd* const tabs : {child ? child->m_pTabGroup.Get() : nullptr, &m_wndMDITabs}) {
        if (!tabs || tabs->GetTabFromHwnd(handle) < 0) {
            continue;
        }
        const int formerHeight = tabs->GetTabsHeight();
        RemoveTabOf(*tabs, handle);
        if (IsInUse(*tabs) && tabs->GetTabsHeight() != formerHeight) {
            RecalcFrameLayout();
        }
    }
}

LRESULT CZavuMainClientAreaWnd::OnMDIDestroy(WPARAM child, LPARAM) {
    const CZavuMDIFrameWnd* const frame = GetFrame();
    const bool holdsPainting = !CZavuMDIChildWnd::m_bRedrawOnActivation && !(frame && frame->IsClosing());
    // Destroying a child can lead to the destruction of the area itself, so painting is switched
    // on again only if this object still exists.
    const CZavuWeakPtr alive(this);
    if (holdsPainting) {
        SetRedraw(FALSE);
    }
    if (const auto handle = reinterpret_cast<HWND>(child); ::IsWindow(handle)) {
        // The tab goes before the platform destroys the window, while its handle and object can
        // still be looked up.
        ForgetChild(*FromHandle(handle));
    }
    const LRESULT answer = Default();
    if (holdsPainting && alive) {
        SetRedraw(TRUE);
        // The parent is repainted as a whole, because the single tab window lies in it and not in
        // the client area.
        GetParent()->RedrawWindow(nullptr, nullptr, kRedrawAll | RDW_UPDATENOW);
    }
    return answer;
}

// Without an argument all children are closed, from the top one down; with a tab window just its
// own, starting from the last tab because each is put at the head.
void CZavuMainClientAreaWnd::CloseAllChildren(CZavuTabWnd* tabs) {
    CZavuWindowList<CZavuMDIChildWnd> children = tabs ? CZavuWindowList<CZavuMDIChildWnd>() : GetChildren();
    for (int tab = 0; tabs && tab < tabs->GetTabCount(); ++tab) {
        children.AddHead(dynamic_cast<CZavuMDIChildWnd*>(tabs->GetTabWnd(tab)));
    }
    std::vector<HWND> handles;
    for (const CZavuMDIChildWnd* const child : children) {
        handles.push_back(*child);
    }
    // None closes while a text in one of them has to be looked after.
    if (!FinishTyping(TRUE, handles)) {
        return;
    }
    // The weak pointer tells after WM_CLOSE whether the child still exists.
    for (const CZavuWeakPtr<CZavuMDIChildWnd> child : children) {
        child->SendMessage(WM_CLOSE);
        // Others may never close, but who keeps this one with its changes has cancelled all of it.
        CDocument* const document = child && child->IsWindowVisible() ? child->GetActiveDocument() : nullptr;
        // A child that stays open without changes does not stop the others. CloseDocuments uses
        // this by clearing the modified flags beforehand.
        if (document && document->IsModified()) {
            return;
        }
    }
}

// ---- activation ----

void CZavuMainClientAreaWnd::ActivateChildTab(HWND child) {
    if (m_bLockUpdates || !m_bTabsShown || !child) {
        return;
    }
    // FindGroupOfWindow reports the index through tab. A value below 0 means that the child has no
    // tab, and the test below then returns before tabs is used.
    int tab = m_bTabGroups ? -1 : m_wndMDITabs.GetTabFromHwnd(child);
    CZavuTabWnd* const tabs = m_bTabGroups ? FindGroupOfWindow(child, tab) : &m_wndMDITabs;
    if (tab < 0) {
        return;
    }
    // A group without any size has not been laid out yet, and its document would appear with no
    // room.
    if (m_bTabGroups && ClientRectOf(tabs).IsRectEmpty()) {
        RecalcFrameLayout();
    }
    if (m_bTabGroups && !tabs->m_bActiveInMDIGroup) {
        for (CZavuTabWnd* const group : m_lstGroups) {
            // The exchange sets the flag for the chosen group and clears it for the others; only
            // groups whose flag changes are repainted.
            if (std::exchange(group->m_bActiveInMDIGroup, group == tabs) != (group == tabs)) {
                group->Invalidate();
            }
        }
    }
    // If the tab window refuses the change, the child is not activated either, so tab and document
    // stay together.
    if (tab != tabs->GetActiveTab() && !tabs->SetActiveTab(tab)) {
        return;
    }
    SendMessage(WM_MDIACTIVATE, reinterpret_cast<WPARAM>(child));
}

LRESULT CZavuMainClientAreaWnd::OnMDINext(WPARAM child, LPARAM backwards) {
    if (!m_bMDITabs && !m_bTabGroups) {
        return Default();
    }
    const CZavuTabWnd* const current = m_bTabGroups ? GetActiveGroup() : &m_wndMDITabs;
    std::vector<HWND> ring;
    // The ring runs through the groups in their order and through the tabs of each, so the step
    // after a group's last tab leads into the next group.
    for (const CZavuTabWnd* const tabs : m_bTabGroups ? m_lstGroups : std::vector{&m_wndMDITabs}) {
        for (int tab = 0; tab < tabs->GetTabCount(); ++tab) {
            if (const CWnd* const window = tabs->GetTabWnd(tab)) {
                ring.push_back(window->m_hWnd);
            }
        }
    }
    if (!current || ring.empty()) {
        return 0;
    }
    const auto place = static_cast<std::size_t>(std::ranges::find(ring, ActiveWindowOf(*current)) - ring.begin());
    // Going back adds the size less one, which avoids a negative index: among three windows, back
    // from 0 gives (0 + 2) % 3 = 2, and forward from 2 gives 3 % 3 = 0.
    const HWND next = ring[(place + (backwards ? ring.size() - 1 : 1)) % ring.size()];
    if (next != reinterpret_cast<HWND>(child)) {
        ActivateChildTab(next);
    }
    return 0;
}

LRESULT CZavuMainClientAreaWnd::OnIdleUpdate(WPARAM, LPARAM) {
    // The focus is looked up at idle time and passed to the tab windows, so no separate focus
    // messages have to be followed.
    m_bMDIFocused = HasFocusInside(this);
    if (m_wndMDITabs.m_hWnd) {
        m_wndMDITabs.SetMDIFocused(m_bMDIFocused);
    }
    for (CZavuTabWnd* const group : m_lstGroups) {
        group->SetMDIFocused(m_bMDIFocused);
    }
    return Default();
}

// ---- layout ----

void CZavuMainClientAreaWnd::CalcWindowRect(RECT* client, UINT adjust) {
    // While updates are locked, the rectangle goes back unchanged and nothing is moved.
    if (m_bLockUpdates) {
        return;
    }
    CRect rect = *client;
    if (m_bTabGroups) {
        LayoutTabGroups(rect, adjust);
    } else {
        LayoutMDITabs(rect);
        // Comes after the area has its new size, since the children are fitted to it.
        FitChildrenToClient();
    }
    *client = rect;
    CWnd::CalcWindowRect(client, adjust);
}

void CZavuMainClientAreaWnd::LayoutMDITabs(CRect& rect) {
    if (m_wndMDITabs.m_hWnd && m_bTabsShown) {
        m_wndMDITabs.SetWindowPos(nullptr, rect.left, rect.top, rect.Width(), rect.Height(),
                                  kPlaceOnly | SWP_SHOWWINDOW);
        // The tab window takes the whole rectangle and the client area what is left inside it.
        // GetWndArea counts from the tab window's corner: with a rectangle from 0,30 to 800,600
        // and an inner area from 0,25 to 800,570, the result is 0,55 to 800,600.
        rect = m_wndMDITabs.GetWndArea() + rect.TopLeft();
    } else if (m_wndMDITabs.m_hWnd) {
        m_wndMDITabs.ShowWindow(SW_HIDE);
    }
    // The platform keeps minimized children at the lower edge.
    const CRect former = RectInParent(this);
    SetWindowPos(nullptr, rect.left, rect.top, rect.Width(), rect.Height(), kPlaceOnly);
    if (CZavuMDIFrameWnd* const frame = GetFrame()) {
        // The frame gets the place before the move and the one after it, so the former one is read
        // ahead of SetWindowPos.
        frame->OnClientAreaMoved(former, rect);
    }
}

void CZavuMainClientAreaWnd::FitChildrenToClient() {
    for (int tab = 0; m_bMDITabs && tab < m_wndMDITabs.GetTabCount(); ++tab) {
        CWnd* const window = m_wndMDITabs.GetTabWnd(tab);
        // A window with a system menu keeps its own size and place; the others cover the area.
        if (!window || (window->GetStyle() & WS_SYSMENU)) {
            continue;
        }
        if (window->IsIconic()) {
            // A minimized window is restored first, so that the size set next applies to the
            // visible window.
            window->ShowWindow(SW_RESTORE);
        }
        CZavuMDIChildWnd::CoverParent(*window);
    }
}

LRESULT CZavuMainClientAreaWnd::OnArrange(WPARAM, LPARAM) {
    // The documents of a group have no places of their own.
    return m_bTabGroups ? FALSE : Default();
}

BOOL CZavuMainClientAreaWnd::OnEraseBkgnd(CDC* dc) {
    // A visible document in a group makes the background needless, and skipping it avoids flicker.
    if (m_bTabGroups && ::IsWindowVisible(GetActiveChild())) {
        return TRUE;
    }
    CZavuMDIFrameWnd* const frame = GetFrame();
    // The frame may paint first, then the visual manager; the platform's own background is the
    // last resort.
    return (frame && frame->PaintClientBackground(dc)) ||
           CZavuVisualManager::GetInstance()->OnEraseMDIClientArea(dc, ClientRectOf(this)) || CWnd::OnEraseBkgnd(dc);
}

// ---- menus ----

LRESULT CZavuMainClientAreaWnd::OnSetMenu(WPARAM frameMenu, LPARAM windowMenu) {
    CZavuMDIFrameWnd* const frame = GetFrame();
    const bool isLeftToPlatform = frame && !frame->OnSetMenu(reinterpret_cast<HMENU>(frameMenu));
    // A frame that handles the menu itself makes this 0, which tells the platform to leave the
    // frame's menu as it is. The window menu is passed on in either case.
    return DefWindowProc(WM_MDISETMENU, isLeftToPlatform ? frameMenu : 0, windowMenu);
}

LRESULT CZavuMainClientAreaWnd::OnRefreshMenu(WPARAM, LPARAM) {
    // The platform refreshes its menu first, and the frame's menu bar is dealt with after that.
    const LRESULT answer = Default();
    if (CZavuMDIFrameWnd* const frame = GetFrame(); frame && frame->GetMenuBar()) {
        frame->GetWindowMenuPopup(frame->GetMenuBar()->hMenu);
    }
    return answer;
}
