// Groups of tabs: how they share the client area, and what the mouse does with them.

#include <algorithm>
#include <numeric>
#include <ranges>

#include "uilib/controls/PopupMenus.h"
#include "uilib/docking/Places.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/frames/mdi/MDIChildWnd.h"
#include "uilib/frames/mdi/MDIFrameWnd.h"
#include "uilib/frames/mdi/MainClientAreaWnd.h"
#include "uilib/frames/res/resource.h"

using namespace docking;

namespace {

constexpr int kWhole = 100;

void Place(CWnd& window, const CRect& rect) {
    window.SetWindowPos(nullptr, rect.left, rect.top, rect.Width(), rect.Height(), kPlaceOnly);
}

/// The side at which a group is split, and at which its resize bar lies.
DWORD EndSide(bool sideBySide) {
    return sideBySide ? CBRS_ALIGN_RIGHT : CBRS_ALIGN_BOTTOM;
}

// For a group 600 wide this is the right-hand 300, the place that a new group beside it would
// take.
CRect LastHalfOf(const CRect& rect, bool sideBySide) {
    return StripAt(rect, EndSide(sideBySide), ThicknessAt(rect, EndSide(sideBySide)) / 2);
}

CRect PageOnScreen(const CZavuTabWnd& group) {
    return ToScreen(&group, group.GetWndArea());
}

CPoint OnScreen(const CWnd& window, LPARAM packed) {
    // The words are signed: with the mouse captured, a point left of or above the window is
    // negative.
    CPoint point(static_cast<short>(LOWORD(packed)), static_cast<short>(HIWORD(packed)));
    window.ClientToScreen(&point);
    return point;
}

CPoint InClient(const CWnd& window, CPoint screen) {
    window.ScreenToClient(&screen);
    return screen;
}

// The handle is kept in the caller's variable, so the cursor is loaded only the first time.
void ShowLibraryCursor(HCURSOR& cursor, UINT id) {
    if (!cursor) {
        cursor = ::LoadCursor(ZavuModule(), MAKEINTRESOURCE(id));
    }
    ::SetCursor(cursor);
}

/// What each group gets of the room, after the sizes that they have now. None falls below the minimum while there is
/// room for all; the later ones make up for that first.
std::vector<int> ShareOut(std::vector<int> sizes, int available, int minimum) {
    // There must be at least one size, as the count is a divisor. The results add up to the
    // available room.
    const int count = static_cast<int>(sizes.size());
    const LONGLONG total = std::accumulate(sizes.begin(), sizes.end(), LONGLONG{0});
    // Sizes that already fill the room are not put through the rounding, so a layout that changes
    // nothing moves no group.
    if (total != available) {
        int rest = available;
        for (int& size : sizes) {
            // In whole percent, rounded up in whole numbers: rounded up from a fraction it would grow each time.
            const LONGLONG percent = total > 0 ? (LONGLONG{size} * kWhole + total - 1) / total : kWhole / count;
            // Three groups of 100 in a room of 500 get 34 percent each, which is 170. That is 10
            // too many, so the rest is -10 and the last group ends with 160. Groups that all have
            // no size yet get equal shares.
            size = static_cast<int>(percent * available / kWhole);
            rest -= size;
        }
        sizes.back() += rest;
    }

    // Where the minimum cannot be had by all, it sinks to an equal share: 200 for three groups
    // with a minimum of 100 makes it 66.
    const int least = std::min(minimum, available / count);
    int missing = 0;
    // Small groups are first raised, and what that costs is then taken back from the end. With a
    // least size of 100, the sizes 20, 180 and 200 become 100, 180 and 200 with 80 missing; the
    // last one can spare it, which leaves 100, 180 and 120.
    for (int& size : sizes) {
        missing += std::max(least - size, 0);
        size = std::max(size, least);
    }
    for (int& size : std::views::reverse(sizes)) {
        const int given = std::min(missing, size - least);
        size -= given;
        missing -= given;
    }
    return sizes;
}

}  // namespace

// Single tabs and groups exclude each other, so the former are ended first. Without a window only
// the state and the options are noted. With one, the groups are shown or hidden, the layout is
// done again, and the child that was active at the start is made active once more.
void CZavuMainClientAreaWnd::SwitchMDITabGroups(BOOL on, const CZavuMDITabOptions& options) {
    if (m_bMDITabs) {
        SwitchMDITabs(FALSE, options);
    }
    const bool wasOn = std::exchange(m_bTabGroups, on != FALSE);
    m_bTabsShown = on;
    if (on) {
        m_options = options;
    }
    if (!m_hWnd) {
        return;
    }
    // Noted before windows are shown, hidden and given tabs, since those steps can change which
    // child is active.
    const HWND active = GetActiveChild();
    m_wndMDITabs.ShowWindow(SW_HIDE);
    for (CZavuTabWnd* const group : m_lstGroups) {
        group->ShowWindow(on ? SW_SHOWNOACTIVATE : SW_HIDE);
        if (on) {
            ApplyTabOptions(group);
        }
    }
    if (on) {
        UpdateClientEdge();
        RefreshTabGroups(TRUE);
        // Goes through a copy, because activating a tab can run code that adds or removes groups.
        for (CZavuTabWnd* const group : std::vector(m_lstGroups)) {
            group->RecalcLayout();
            // A group without an active tab reports a negative index and gets its first tab.
            group->SetActiveTab(std::max(group->GetActiveTab(), 0));
        }
    } else if (wasOn) {
        // Also those without a tab, which would stay without a frame for good.
        const CZavuScopedValue locked(m_bLockUpdates, true);
        // As windows the documents need their frames back. Updates stay locked until this block
        // ends.
        for (CZavuMDIChildWnd* const child : GetChildren()) {
            child->ModifyStyle(0, kFrameStyles, SWP_FRAMECHANGED);
        }
    }
    RecalcFrameLayout();
    ActivateChildTab(active);
    Invalidate();
}

// ---- finding ----

CZavuTabWnd* CZavuMainClientAreaWnd::FindGroupOfWindow(HWND window, int& tab) const {
    // The index goes out through the parameter: the tab's place in the group returned, or -1
    // together with null. A null window matches no tab.
    for (CZavuTabWnd* const group : m_lstGroups) {
        if ((tab = window ? group->GetTabFromHwnd(window) : -1) >= 0) {
            return group;
        }
    }
    tab = -1;
    return nullptr;
}

CZavuTabWnd* CZavuMainClientAreaWnd::FindGroupOfActiveChild() const {
    int tab = -1;
    return FindGroupOfWindow(GetActiveChild(), tab);
}

// Goes by the mark on the group itself, whereas FindGroupOfActiveChild starts from the active
// document.
CZavuTabWnd* CZavuMainClientAreaWnd::GetActiveGroup() const {
    const auto found = std::ranges::find_if(m_lstGroups, &CZavuTabWnd::IsActiveInMDITabGroup);
    return found == m_lstGroups.end() ? nullptr : *found;
}

CZavuTabWnd* CZavuMainClientAreaWnd::GetNextGroup(const CZavuTabWnd* group) const {
    const auto found = std::ranges::find(m_lstGroups, group);
    // One test covers two cases: the distance to the end is 0 for a group that is not in the list
    // and 1 for the last one. Neither has a next.
    return m_lstGroups.end() - found > 1 ? found[1] : nullptr;
}

CZavuTabWnd* CZavuMainClientAreaWnd::GroupFromPoint(int screenX, int screenY) const {
    const auto found = std::ranges::find_if(
        m_lstGroups, [&](const CZavuTabWnd* group) { return ScreenRectOf(group).PtInRect(CPoint(screenX, screenY)); });
    return found == m_lstGroups.end() ? nullptr : *found;
}

// Only addresses are compared and the window is not touched, so the handlers can put a pointer
// from a message to this test before they use it. Null gives FALSE.
BOOL CZavuMainClientAreaWnd::IsMDITabGroup(const CWnd* window) const {
    return m_bTabGroups && std::ranges::any_of(m_lstGroups, [window](const CWnd* group) { return group == window; });
}

DWORD CZavuMainClientAreaWnd::GetTabMenuAllowedCommands() const {
    const CZavuTabWnd* const tabs = m_bTabGroups ? FindGroupOfActiveChild() : m_bMDITabs ? &m_wndMDITabs : nullptr;
    if (!tabs) {
        return 0;
    }
    const auto when = [](bool holds, DWORD command) { return holds ? command : 0; };
    const auto* const child = dynamic_cast<CZavuMDIChildWnd*>(tabs->GetActiveWnd());
    const CZavuMDIFrameWnd* const frame = GetFrame();
    // Docking is offered only for a document that holds a pane, and not in full screen.
    const DWORD docking = when(child && child->GetTabbedControlBar() && frame && !frame->IsFullScreen(), CanBeDocked);
    if (m_bMDITabs) {
        return docking;
    }
    // Groups all lie in one direction, so only a split in that direction is offered. While no
    // direction is set, as with a single group, both are. The first group has none before it and
    // the last none after it.
    return when(m_nGroupAlign != AlignStacked && CanSplitGroup(*tabs, true), CanAddGroupBeside) |
           when(m_nGroupAlign != AlignSideBySide && CanSplitGroup(*tabs, false), CanAddGroupBelow) |
           when(tabs != m_lstGroups.front(), CanMoveToPrevious) | when(tabs != m_lstGroups.back(), CanMoveToNext) |
           docking;
}

// ---- the order in the task bar ----

CZavuMDIChildWnd* CZavuMainClientAreaWnd::FindTaskbarChildInGroup(CZavuTabWnd* group, int firstTab) {
    for (int tab = firstTab; tab < group->GetTabCount(); ++tab) {
        auto* const child = dynamic_cast<CZavuMDIChildWnd*>(group->GetTabWnd(tab));
        if (child && child->IsRegisteredWithTaskbarTabs()) {
            return child;
        }
    }
    return nullptr;
}

CZavuMDIChildWnd* CZavuMainClientAreaWnd::FindNextTaskbarTabChild(CZavuMDIChildWnd* child) const {
    int tab = -1;
    // Looks behind the child in its own group, then from the first tab of each later group, as the
    // index goes back to -1. With the child at tab 2, the search starts at tab 3 there and at tab
    // 0 in the next group.
    for (CZavuTabWnd* group = FindGroupOfWindow(child->m_hWnd, tab); group; group = GetNextGroup(group), tab = -1) {
        if (CZavuMDIChildWnd* const next = FindTaskbarChildInGroup(group, tab + 1)) {
            return next;
        }
    }
    return nullptr;
}

LRESULT CZavuMainClientAreaWnd::OnGroupTabActivated(WPARAM tab, LPARAM group) {
    const auto* const tabs = reinterpret_cast<CZavuBaseTabWnd*>(group);
    auto* const child =
        IsMDITabGroup(tabs) ? dynamic_cast<CZavuMDIChildWnd*>(tabs->GetTabWnd(static_cast<int>(tab))) : nullptr;
    if (!child || !child->IsRegisteredWithTaskbarTabs()) {
        return FALSE;
    }
    // The place in the task bar is given by the registered tab that follows; null says that there
    // is none.
    child->SetTaskbarTabOrder(FindNextTaskbarTabChild(child));
    return TRUE;
}

// ---- layout ----

void CZavuMainClientAreaWnd::LayoutTabGroups(const CRect& client, UINT) {
    // OnDragComplete places its two groups itself, and sharing out the room in between would
    // overwrite the sizes that the user has chosen.
    if (m_bResizingGroups) {
        return;
    }
    SetWindowPos(&wndBottom, client.left, client.top, client.Width(), client.Height(), SWP_NOACTIVATE);
    // No direction counts as side by side, which gives a single group the whole area.
    const bool sideBySide = m_nGroupAlign != AlignStacked;
    const DWORD side = EndSide(sideBySide);
    const std::vector<CZavuTabWnd*> groups = m_lstGroups;
    if (groups.empty()) {
        return;
    }
    std::vector<int> sizes;
    for (const CZavuTabWnd* const group : groups) {
        // Only the extent along the row matters here; across it each group fills the client area.
        sizes.push_back(ThicknessAt(ScreenRectOf(group), side));
    }
    const std::vector<int> wanted = m_groupSizes.Recall(sizes);
    // A client rectangle with a negative extent counts as no room.
    sizes = ShareOut(wanted, std::max(ThicknessAt(client, side), 0), m_nMinGroupSize);
    m_groupSizes.Keep(wanted, sizes);
    int offset = 0;
    for (std::size_t index = 0; index < groups.size(); ++index) {
        CZavuTabWnd* const group = groups[index];
        const int size = sizes[index];
        // The groups follow each other without a gap: sizes of 300 and 500 give 0 to 300 and 300
        // to 800.
        Place(*group, sideBySide ? CRect(offset, 0, offset + size, client.Height())
                                 : CRect(0, offset, client.Width(), offset + size));
        group->ShowWindow(SW_SHOWNOACTIVATE);
        group->Invalidate();
        FitChildrenToGroup(group);
        offset += size;
    }
}

void CZavuMainClientAreaWnd::FitChildrenToGroup(CZavuTabWnd* group) {
    // The documents of a hidden group can wait if they are redrawn on activation anyway.
    if (!IsShown(group) && CZavuMDIChildWnd::m_bRedrawOnActivation) {
        return;
    }
    // The documents are children of the client area and not of the group, so the page is converted
    // to the client area's coordinates.
    const CRect page = ToClient(this, PageOnScreen(*group));
    const CWnd* const inFront = group->GetActiveWnd();
    for (int tab = 0; tab < group->GetTabCount(); ++tab) {
        CWnd* const window = group->GetTabWnd(tab);
        if (!window) {
            continue;
        }
        if (window->IsIconic()) {
            window->ShowWindow(SW_RESTORE);
        }
        // Also one that was maximized before it was minimized: as such it would cover the tabs.
        if (window->IsZoomed()) {
            window->ShowWindow(SW_RESTORE);
        }
        // The document in front is placed even if its rectangle is right already, because the call
        // also raises it above the others. Those are moved only when they are out of place.
        if (window == inFront || RectInParent(window) != page) {
            window->SetWindowPos(&wndTop, page.left, page.top, page.Width(), page.Height(),
                                 window == inFront ? SWP_NOACTIVATE : kPlaceOnly);
        }
        if (auto* const child = dynamic_cast<CZavuMDIChildWnd*>(window);
            child && child->IsRegisteredWithTaskbarTabs()) {
            // The task bar's pictures show the former size and have to be made anew.
            child->InvalidateIconicBitmaps();
            child->SetTaskbarTabOrder(nullptr);
        }
    }
    // Once the documents are windows again, the topmost one is taken for the active one.
    ::SetWindowPos(GetActiveChild(), HWND_TOP, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
}

CRect CZavuMainClientAreaWnd::GetPlaceOfNewTab() const {
    const CZavuTabWnd* const group = GetActiveGroup();
    return group ? ToClient(this, PageOnScreen(*group)) : CRect();
}

void CZavuMainClientAreaWnd::UpdateResizeBars() {
    // A lone group has no direction, so the next split is free to choose either.
    if (m_lstGroups.size() < 2) {
        m_nGroupAlign = AlignNone;
    }
    for (CZavuTabWnd* const group : m_lstGroups) {
        // The bar lies at the end of a group, between it and the next, so the last group has none.
        group->SetResizeMode(group == m_lstGroups.back() ? AlignNone : m_nGroupAlign);
        group->Invalidate();
    }
}

// ---- groups come and go ----

CZavuTabWnd* CZavuMainClientAreaWnd::InsertNewGroup(CZavuTabWnd* after, CRect screen, BOOL sideBySide) {
    // Returns null if the neighbour is not one of the groups or no window can be made;
    // MoveTabToGroup refuses a null target, so callers may pass the result straight on.
    CZavuTabWnd* const group = IsMDITabGroup(after) ? CreateTabWnd(nullptr) : nullptr;
    // Whoever has heard of the new window may have closed the frame.
    if (!group || !IsMDITabGroup(after)) {
        return nullptr;
    }
    m_lstGroups.insert(std::ranges::find(m_lstGroups, after) + 1, group);
    const int align = sideBySide ? AlignSideBySide : AlignStacked;
    // The direction is shared by all groups. If this split turns it, the others still lie the old
    // way, and a full layout has to follow.
    const bool isTurned = m_nGroupAlign != AlignNone && m_nGroupAlign != align;
    m_nGroupAlign = align;
    UpdateResizeBars();
    const CRect both = RectInParent(after);
    const DWORD side = EndSide(sideBySide);
    // Of the given rectangle only the extent along the row is used, held within the neighbour's. A
    // neighbour from 0 to 600 and a rectangle 300 wide leave it 0 to 300 and give the new group
    // 300 to 600.
    const int size = std::clamp(ThicknessAt(screen, side), 0, ThicknessAt(both, side));
    Place(*after, WithoutStrip(both, side, size));
    Place(*group, StripAt(both, side, size));
    group->ShowWindow(SW_SHOWNOACTIVATE);
    // Only the neighbour has documents to fit, as the new group is still empty.
    FitChildrenToGroup(after);
    if (isTurned) {
        RecalcFrameLayout();
    }
    return group;
}

void CZavuMainClientAreaWnd::RemoveGroup(CZavuTabWnd* group, BOOL) {
    const auto found = std::ranges::find(m_lstGroups, group);
    if (found == m_lstGroups.end()) {
        return;
    }
    // The group before inherits the room, or the next one if this was the first. Both are looked
    // up before the erasing, which invalidates the iterator.
    CZavuTabWnd* const heir = found != m_lstGroups.begin() ? found[-1] : GetNextGroup(group);
    m_lstGroups.erase(found);
    // Only set aside: the object lives on until EndSpareGroups, so code further up the call chain
    // can still reach it.
    m_lstSpareGroups.push_back(group);
    group->m_bActiveInMDIGroup = false;
    group->ShowWindow(SW_HIDE);
    DropImages(*group);
    // Documents that a program has left in it join another group.
    for (int tab = 0; tab < group->GetTabCount(); ++tab) {
        if (auto* const child = dynamic_cast<CZavuMDIChildWnd*>(group->GetTabWnd(tab))) {
            // Cleared before the tabs go, so that no document keeps pointing to a group that will
            // be deleted.
            child->m_pTabGroup = nullptr;
        }
    }
    if (group->GetTabCount() > 0) {
        group->RemoveAllTabs();
    }
    UpdateResizeBars();
    if (heir && heir->m_hWnd && group->m_hWnd) {
        // The union closes the gap: an heir from 0 to 300 and a removed group from 300 to 500 make
        // 0 to 500.
        Place(*heir, RectInParent(heir) | RectInParent(group));
        FitChildrenToGroup(heir);
    }
    RefreshLater();
}

void CZavuMainClientAreaWnd::EndSpareGroups() {
    // The list is emptied before the first deletion, so a group set aside meanwhile enters a fresh
    // list and does not disturb this loop.
    for (CZavuTabWnd* const group : std::exchange(m_lstSpareGroups, {})) {
        DeleteGroup(group);
    }
}

BOOL CZavuMainClientAreaWnd::MoveTabToGroup(CZavuTabWnd* source, CZavuTabWnd* target, int tab) {
    if (!IsMDITabGroup(source) || !IsMDITabGroup(target) || source == target) {
        return FALSE;
    }
    tab = source->ResolveTabIndex(tab);
    // Removing and adding a tab can run code that destroys the document. The weak pointer then
    // turns null, which is why it is tested again after these steps.
    const CZavuWeakPtr<CZavuMDIChildWnd> child = dynamic_cast<CZavuMDIChildWnd*>(source->GetTabWnd(tab));
    if (!child) {
        return FALSE;
    }
    // Read now, as the index means nothing in this group once the tab is gone.
    const COLORREF color = source->GetTabBkColor(tab);
    RemoveTabOf(*source, child->m_hWnd);
    if (!child) {
        return FALSE;
    }
    // Set before the tab is added, so that code called from AddTab already finds the new group.
    child->m_pTabGroup = target;
    target->AddTab(child, child->GetFrameText());
    // The target decides where the tab goes, so its index is asked for; -1 means that it was not
    // taken in.
    tab = child ? target->GetTabFromHwnd(child->m_hWnd) : -1;
    if (tab < 0) {
        return FALSE;
    }
    target->SetTabBkColor(tab, color);
    UpdateTabLooks(*target, tab, *child);
    FitChildrenToGroup(source);
    FitChildrenToGroup(target);
    if (!child) {
        return FALSE;
    }
    ActivateChildTab(child->m_hWnd);
    if (const CZavuMDIFrameWnd* const frame = GetFrame()) {
        frame->SendMessage(ROVA_ON_MOVETOTABGROUP, reinterpret_cast<WPARAM>(source->m_hWnd),
                           reinterpret_cast<LPARAM>(target->m_hWnd));
    }
    return TRUE;
}

bool CZavuMainClientAreaWnd::HasRoomForTwo(const CZavuTabWnd& group, bool sideBySide) const {
    // A program may make its groups before the frame is laid out.
    const int room = ThicknessAt(ScreenRectOf(&group), EndSide(sideBySide));
    // A group that has no size yet may be split. Otherwise both halves must reach the minimum:
    // with 100, it takes 200.
    return room == 0 || room >= 2 * m_nMinGroupSize;
}

bool CZavuMainClientAreaWnd::CanSplitGroup(const CZavuTabWnd& group, bool sideBySide) const {
    // One tab has to stay behind, or the split would leave an empty group.
    return group.GetTabCount() > 1 && HasRoomForTwo(group, sideBySide);
}

BOOL CZavuMainClientAreaWnd::SplitGroup(CZavuTabWnd* group, BOOL sideBySide) {
    // The new group is made only after both tests have passed, since the operands run from left to
    // right.
    return IsMDITabGroup(group) && CanSplitGroup(*group, sideBySide) &&
           MoveTabToGroup(group, InsertNewGroup(group, LastHalfOf(PageOnScreen(*group), sideBySide), sideBySide));
}

// ---- dragging a resize bar ----

LRESULT CZavuMainClientAreaWnd::OnGetDragBounds(WPARAM wParam, LPARAM bounds) {
    const auto* const group = reinterpret_cast<CZavuTabWnd*>(wParam);
    const CZavuTabWnd* const next = m_bTabGroups ? GetNextGroup(group) : nullptr;
    // Without a following group there is no bar to drag; that covers the last group and a pointer
    // that is not in the list.
    if (!next) {
        return FALSE;
    }
    CRect both = ScreenRectOf(group) | ScreenRectOf(next);
    // Takes the minimum off both ends, so neither group can be dragged below it: groups from 0 to
    // 300 and 300 to 800 with a minimum of 100 let the bar move between 100 and 700.
    both.DeflateRect(m_nGroupAlign == AlignSideBySide ? CSize(m_nMinGroupSize, 0) : CSize(0, m_nMinGroupSize));
    *reinterpret_cast<RECT*>(bounds) = both;
    return TRUE;
}

LRESULT CZavuMainClientAreaWnd::OnDragComplete(WPARAM wParam, LPARAM place) {
    auto* const group = reinterpret_cast<CZavuTabWnd*>(wParam);
    CZavuTabWnd* const next = m_bTabGroups ? GetNextGroup(group) : nullptr;
    if (!next) {
        return FALSE;
    }
    const CZavuScopedValue resizing(m_bResizingGroups, true);
    // The dragged group lies at the start of the pair, so its strip is cut from the side opposite
    // the bar. With a pair from 0 to 800 and a new extent of 450, it gets 0 to 450 and the next
    // one 450 to 800.
    const DWORD side = OppositeSide(EndSide(m_nGroupAlign == AlignSideBySide));
    const CRect both = RectInParent(group) | RectInParent(next);
    const int size = ThicknessAt(*reinterpret_cast<RECT*>(place), side);
    Place(*group, StripAt(both, side, size));
    Place(*next, WithoutStrip(both, side, size));
    for (CZavuTabWnd* const resized : {group, next}) {
        FitChildrenToGroup(resized);
        resized->RedrawWindow();
    }
    return TRUE;
}

// ---- dragging a tab ----

void CZavuMainClientAreaWnd::DrawDropRect(const RECT* rect, const RECT* former) {
    // An empty rectangle stands in when nothing new is to be shown, so the call only wipes out the
    // former frame.
    const CRect none(0, 0, 0, 0);
    CWindowDC screen(GetDesktopWindow());
    const CSize width(GlobalData().Scale(4), GlobalData().Scale(4));
    screen.DrawDragRect(rect ? rect : &none, width, former, width);
}

void CZavuMainClientAreaWnd::SetDropTarget(const CRect& screen) {
    // The frame is drawn by inverting the screen, so it is touched only on a change, and always
    // with the former one to erase. An empty rectangle takes it away.
    if (const CRect former = std::exchange(m_rectDropTarget, screen); former != screen) {
        DrawDropRect(screen.IsRectEmpty() ? nullptr : &screen, former.IsRectEmpty() ? nullptr : &former);
    }
}

// The answer has three forms: an empty rectangle for no target, half of the group for a split, and
// its whole page for joining it. It also leaves the direction of a split in m_bDropVertical, which
// OnMoveTabComplete uses right afterwards.
CRect CZavuMainClientAreaWnd::FindDropTarget(const CZavuTabWnd& source, const CZavuTabWnd& group, CPoint screen) {
    // In the client area's own layout, so that a mirrored one splits to the left.
    const CRect rect = RectInParent(&group);
    const CPoint point = InClient(*this, screen);
    // Without a direction the nearer edge decides: 40 from the right and 90 from the bottom means
    // side by side. Otherwise the direction of the existing groups holds.
    m_bDropVertical =
        m_nGroupAlign == AlignNone ? rect.right - point.x < rect.bottom - point.y : m_nGroupAlign == AlignSideBySide;
    const bool isAtEnd = StripAt(rect, EndSide(m_bDropVertical), m_nNewGroupZone).PtInRect(point);
    if (isAtEnd && HasRoomForTwo(group, m_bDropVertical)) {
        // Splitting off the only tab of its own group would just leave that group empty, so this
        // is no target.
        const bool wouldEmptyIt = &group == &source && source.GetTabCount() == 1;
        return wouldEmptyIt ? CRect() : ToScreen(this, LastHalfOf(rect, m_bDropVertical));
    }
    // At the end of a group that is too narrow for two the tab joins it.
    const bool joins = &group != &source && (isAtEnd || group.IsPtInTabArea(InClient(group, screen)));
    return joins ? PageOnScreen(group) : CRect();
}

LRESULT CZavuMainClientAreaWnd::OnTabGroupMouseMove(WPARAM, LPARAM point) {
    const auto* const source = dynamic_cast<CZavuTabWnd*>(GetCapture());
    // A single tab in a single group has nowhere to go.
    if (!source || (m_lstGroups.size() == 1 && source->GetTabCount() == 1)) {
        return FALSE;
    }
    const CPoint screen = OnScreen(*source, point);
    // Over its own row of tabs the drag aims at no group, so the frame is taken away.
    if (source->IsPtInTabArea(InClient(*source, screen))) {
        ::SetCursor(::LoadCursor(nullptr, IDC_ARROW));
        SetDropTarget({});
        return FALSE;
    }
    if (!ClientRectOf(this).PtInRect(InClient(*this, screen))) {
        ShowLibraryCursor(GlobalData().hcurNoMoveTab, IDC_ZAVU_NO_MOVE_TAB);
        SetDropTarget({});
        return TRUE;
    }
    ShowLibraryCursor(GlobalData().hcurMoveTab, IDC_ZAVU_MOVE_TAB);
    const CZavuTabWnd* const group = GroupFromPoint(screen.x, screen.y);
    SetDropTarget(group ? FindDropTarget(*source, *group, screen) : CRect());
    return group != nullptr;
}

LRESULT CZavuMainClientAreaWnd::OnCancelTabMove(WPARAM, LPARAM) {
    SetDropTarget({});
    return 0;
}

LRESULT CZavuMainClientAreaWnd::OnMoveTabComplete(WPARAM wParam, LPARAM point) {
    // The frame goes first: it was drawn by inverting, and could not be erased properly once
    // windows have moved beneath it.
    SetDropTarget({});
    auto* const source = reinterpret_cast<CZavuTabWnd*>(wParam);
    // The pointer comes from a message and is looked up among the groups before it is used.
    if (!IsMDITabGroup(source)) {
        return 0;
    }
    const CPoint screen = OnScreen(*source, point);
    CZavuTabWnd* const group = GroupFromPoint(screen.x, screen.y);
    if (!group) {
        return 0;
    }
    // Where the button went up counts, whatever the last move has shown.
    if (const CRect shown = FindDropTarget(*source, *group, screen); !shown.IsRectEmpty()) {
        // The whole page means joining the group; any other rectangle is the place for a new group
        // behind it.
        MoveTabToGroup(source, shown == PageOnScreen(*group) ? group : InsertNewGroup(group, shown, m_bDropVertical));
        return 0;
    }
    const DWORD allowed = GetTabMenuAllowedCommands();
    CZavuMDIFrameWnd* const frame = GetFrame();
    // Without a target the frame may offer a menu instead. The drop ends here if nothing is
    // allowed or the menu was shown.
    if (allowed == 0 || !frame || frame->ShowMDITabContextMenu(CursorPosition(), allowed, TRUE)) {
        return 0;
    }
    if (group != source) {
        MoveTabToGroup(source, group);
    } else {
        // Dropped on its own group, the tab's group is split: below only if the groups are
        // stacked, else beside, also when there is no direction yet. SplitGroup does nothing if
        // the group is too small or has one tab.
        SplitGroup(source, m_nGroupAlign != AlignStacked);
    }
    return 0;
}
