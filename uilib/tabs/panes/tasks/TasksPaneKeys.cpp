// The keyboard in a tasks pane, and what screen readers learn of it.

#include <algorithm>

#include "platform/app/frames/FrameWnd.h"
#include "platform/windows/input/HeldKeys.h"
#include "platform/windows/input/ReadingDirection.h"
#include "uilib/foundation/Answers.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/tabs/panes/tasks/TasksPane.h"

namespace {

/// Null is before the first and after the last.
template <class Element>
Element* NeighbourOf(std::vector<Element*> elements, const Element* element, bool forward) {
    if (!forward) {
        std::ranges::reverse(elements);
    }
    auto next = elements.begin();
    if (element) {
        next = std::ranges::find(elements, element);
        next += next != elements.end();
    }
    return next != elements.end() ? *next : nullptr;
}

}  // namespace

BOOL CZavuTasksPane::PreTranslateMessage(MSG* message) {
    // Of two quick clicks on an item both count; beside all items the second one means nothing.
    if (const CPoint point(message->lParam); message->message == WM_LBUTTONDBLCLK && message->hwnd == m_hWnd &&
                                             GetInnerRect().PtInRect(point) && !ItemAt(point)) {
        return TRUE;
    }
    if (message->message == WM_KEYDOWN || message->message == WM_CHAR) {
        ShowWhatIsTyped(message->hwnd);
    }
    return (message->message == WM_KEYDOWN && TranslateKey(*message)) ||
           CZavuDockingControlBar::PreTranslateMessage(message);
}

void CZavuTasksPane::ShowWhatIsTyped(HWND window) {
    int group = -1;
    int task = -1;
    if (IsToolBox() || !FindTaskByWindow(window, group, task)) {
        return;
    }
    CZavuTasksPaneTask* const typedIn = GetTask(group, task);
    if (typedIn->m_rect.Height() < std::min(typedIn->m_nWindowHeight, GlobalData().nTextHeightHorz)) {
        m_Selected = {.task = typedIn};
        ScrollToSelectedItem();
    }
}

bool CZavuTasksPane::TranslateKey(const MSG& message) {
    const int pages = message.wParam == VK_NEXT ? 1 : message.wParam == VK_PRIOR ? -1 : 0;
    if (pages != 0 && ::GetKeyState(VK_CONTROL) < 0 && GetPageCount() > 1) {
        // As in a tab window, wherever in the pane the keyboard is.
        SetActivePage((GetActivePage() + pages + GetPageCount()) % GetPageCount());
        return true;
    }
    int group = -1;
    int task = -1;
    if (FindTaskByWindow(message.hwnd, group, task)) {
        if (message.wParam != VK_TAB) {
            return false;
        }
        if (!IsToolBox()) {
            // The way goes on from there, whatever was selected before the user clicked into the window.
            m_Selected = {.task = GetTask(group, task)};
        }
    }
    const bool isHeldReturn = message.wParam == VK_RETURN && windows::IsRepeated(message.lParam);
    return isHeldReturn || ProcessNavigationKey(static_cast<UINT>(message.wParam));
}

BOOL CZavuTasksPane::ProcessNavigationKey(UINT key) {
    const auto setCollapsed = [this](bool collapsed) {
        const bool changes = m_bCollapsible && m_Selected.group && m_Selected.group->m_bCollapsed != collapsed;
        if (changes) {
            ToggleGroup(m_Selected.group, TRUE);
        }
        return changes;
    };
    if (key == VK_TAB) {
        key = ::GetKeyState(VK_SHIFT) < 0 ? VK_UP : VK_DOWN;
    }
    switch (InReadingDirection(*this, key)) {
        case VK_UP:
            SelectPrevItem();
            return TRUE;
        case VK_DOWN:
            SelectNextItem();
            return TRUE;
        case VK_RETURN:
            return ActivateSelectedItem();
        case VK_LEFT:
        case VK_SUBTRACT:
            return setCollapsed(true);
        case VK_RIGHT:
        case VK_ADD:
            return setCollapsed(false);
        default:
            return FALSE;
    }
}

// ---- the selection ----

CZavuTasksPaneTask* CZavuTasksPane::GetNextTask(const CZavuTasksPaneGroup* group, const CZavuTasksPaneTask* task,
                                                BOOL forward) const {
    if (!group || IsClosed(*group)) {
        return nullptr;
    }
    std::vector<CZavuTasksPaneTask*> stops;
    for (const auto& each : group->m_Tasks) {
        if (each->IsSelectable()) {
            stops.push_back(each.get());
        }
    }
    return NeighbourOf(std::move(stops), task, forward);
}

CZavuTasksPaneGroup* CZavuTasksPane::GetNextGroup(const CZavuTasksPaneGroup* group, BOOL forward) const {
    return NeighbourOf(GetShownGroups(), group, forward);
}

void CZavuTasksPane::SelectFirstItem() {
    RedrawSelectedItem();
    m_Selected = {};
    SelectNextItem();
}

void CZavuTasksPane::SelectNextItem() {
    CZavuTasksPaneGroup* group = m_Selected.task ? m_Selected.task->m_pGroup : m_Selected.group;
    CZavuTasksPaneTask* task = GetNextTask(group, m_Selected.task, TRUE);
    while (!task && (group = GetNextGroup(group, TRUE)) && !group->HasCaption()) {
        task = GetNextTask(group, nullptr, TRUE);
    }
    SetSelectedItem(task, group);
}

void CZavuTasksPane::SelectPrevItem() {
    CZavuTasksPaneGroup* group = m_Selected.task ? m_Selected.task->m_pGroup : GetNextGroup(m_Selected.group, FALSE);
    CZavuTasksPaneTask* task = GetNextTask(group, m_Selected.task, FALSE);
    while (!task && group && !group->HasCaption()) {
        group = GetNextGroup(group, FALSE);
        task = GetNextTask(group, nullptr, FALSE);
    }
    SetSelectedItem(task, group);
}

BOOL CZavuTasksPane::ActivateSelectedItem() {
    if (m_Selected.group && m_bCollapsible) {
        ToggleGroup(m_Selected.group, TRUE);
        return TRUE;
    }
    // It may have been disabled or hidden since it was selected.
    if (!m_Selected.task || !m_Selected.task->IsSelectable()) {
        return FALSE;
    }
    ClickTask(m_Selected.task);
    return TRUE;
}

void CZavuTasksPane::SetSelectedItem(CZavuTasksPaneTask* task, CZavuTasksPaneGroup* group) {
    if (IsToolBox() || m_Selected == Item{task, group}) {
        return;
    }
    if (task || group) {
        m_Selected = {task, task ? nullptr : group};
    }
    if (!m_hWnd) {
        return;
    }
    if (!m_bInPress) {
        ScrollToSelectedItem();
    }
    if (::GetFocus() == m_hWnd || ::IsChild(m_hWnd, ::GetFocus())) {
        const HWND window = m_Selected.task ? m_Selected.task->m_hWindow : nullptr;
        if (!::IsChild(m_hWnd, window) || !::SetFocus(window)) {
            SetFocus();
        }
    }
    Invalidate();
    if (m_Selected) {
        NotifyAccessibleFocus(FALSE);
    }
}

CRect CZavuTasksPane::Item::GetWholeRect() const {
    CRect rect = GetRect();
    if (task && task->m_hWindow) {
        rect.top -= task->m_nCutAbove;
        rect.bottom = rect.top + task->m_nWindowHeight;
        --rect.top;  // the uppermost line of the view belongs to no window
    }
    return rect;
}

void CZavuTasksPane::ScrollToSelectedItem() {
    FinishLayout();
    const CRect& view = m_rectTasks;
    const int formerTop = view.top;
    if (m_Selected) {
        ScrollTo(m_Selected.GetWholeRect());
    }
    // The upper scroll button has come, and pushed the item down again.
    if (view.top > formerTop && m_Selected.GetWholeRect().bottom > view.bottom) {
        ScrollToSelectedItem();
    }
}

void CZavuTasksPane::ScrollTo(const CRect& place) {
    const int row = m_nRowHeight;
    if (row == 0) {
        return;
    }
    const CRect& view = m_rectTasks;
    const auto rowsFor = [row](int pixels) { return (pixels + row - 1) / row; };
    if (place.bottom > view.bottom && place.top > view.top) {
        const int rows = rowsFor(place.bottom - view.bottom);
        m_nScrollOffset += place.top - rows * row < view.top ? rowsFor(place.top - view.top - place.top % row) : rows;
    } else if (place.top < view.top && place.bottom < view.bottom) {
        const int rows = rowsFor(view.top - place.top);
        m_nScrollOffset -=
            place.bottom + rows * row > view.bottom ? rowsFor(view.top - place.top + place.top % row) : rows;
    }
    RecalcLayout(TRUE);
}

void CZavuTasksPane::RedrawSelectedItem() {
    if (m_hWnd && m_Selected) {
        const CRect rect = m_Selected.GetRect();
        InvalidateRect(&rect);
    }
}

// ---- the focus ----

void CZavuTasksPane::OnSetFocus(CWnd* former) {
    CZavuDockingControlBar::OnSetFocus(former);
    RedrawSelectedItem();
}

void CZavuTasksPane::OnKillFocus(CWnd*) {
    Default();
    RedrawSelectedItem();
}

void CZavuTasksPane::ForwardCommandToFocus() {
    HWND child = ::GetFocus();
    const MSG command = *GetCurrentMessage();
    if (IsToolBox() || !::IsChild(m_hWnd, child)) {
        return;
    }
    while (::GetParent(child) != m_hWnd) {
        child = ::GetParent(child);
    }
    // A button of that number has sent the command itself.
    if (child != reinterpret_cast<HWND>(command.lParam)) {
        ::SendMessage(child, WM_COMMAND, command.wParam, command.lParam);
    }
}

void CZavuTasksPane::OnCancel() {
    if (IsToolBox()) {
        return;
    }
    CWnd* const frame = g_pTopLevelFrame ? g_pTopLevelFrame : GetTopLevelFrame();
    ForwardCommandToFocus();
    if (frame) {
        frame->SetFocus();
    }
}

// ---- screen readers ----

void CZavuTasksPane::NotifyFocusOn(LONG child) {
    if (child != CHILDID_SELF) {
        // Screen readers find an item only by its number among the others.
        child = GetAccessibleId(GetAccessibleItem(child));
    }
    GlobalData().NotifyWinEvent(EVENT_OBJECT_FOCUS, m_hWnd, OBJID_CLIENT, child);
}

void CZavuTasksPane::NotifyAccessibleFocus(BOOL hot) {
    if (!hot) {
        m_bSelectionAnnounced = true;
        NotifyFocusOn(kSelectedItemId);
    } else if (!m_bSelectionAnnounced) {
        NotifyFocusOn(kHotItemId);
    }
}

void CZavuTasksPane::AnnounceHotItem(const CObject* item) {
    if (item) {
        m_bSelectionAnnounced = false;
        NotifyAccessibleFocus(TRUE);
    }
}

void CZavuTasksPane::NotifyTaskFocus(int group, int task) {
    if (GetTask(group, task)) {
        NotifyFocusOn(CHILDID_SELF);
    }
}

std::vector<CZavuTasksPane::Item> CZavuTasksPane::GetAccessibleItems() const {
    std::vector<Item> items;
    for (CZavuTasksPaneGroup* group : GetShownGroups()) {
        if (group->HasCaption()) {
            items.push_back({.group = group});
        }
        for (const auto& task : group->m_Tasks) {
            if (task->m_bVisible && !task->m_hWindow && !IsClosed(*group)) {
                items.push_back({.task = task.get()});
            }
        }
    }
    return items;
}

CZavuTasksPane::Item CZavuTasksPane::GetAccessibleItem(LONG child) const {
    FinishLayout();
    if (child == kHotItemId) {
        return ItemAt(GetCursorInClient());
    }
    if (child == kSelectedItemId) {
        return m_Selected;
    }
    const auto items = GetAccessibleItems();
    return child >= 1 && child <= std::ssize(items) ? items[static_cast<std::size_t>(child - 1)] : Item();
}

LONG CZavuTasksPane::GetAccessibleId(const Item& item) const {
    const auto items = GetAccessibleItems();
    const auto found = std::ranges::find(items, item);
    return found != items.end() ? static_cast<LONG>(found - items.begin()) + 1 : CHILDID_SELF;
}

BOOL CZavuTasksPane::OnSetAccData(LONG child) {
    const Item item = GetAccessibleItem(child);
    const bool isNumbered = child != kHotItemId && child != kSelectedItemId;
    if ((child == kHotItemId && m_bSelectionAnnounced) || (isNumbered && !item) || m_Pages.empty()) {
        return TRUE;
    }
    if (!item) {
        m_Pages[static_cast<std::size_t>(GetActivePage())]->SetACCData(this, m_AccData);
        m_AccData.location = m_rectTasks;
        ClientToScreen(&m_AccData.location);
        return TRUE;
    }
    if (item.task) {
        item.task->SetACCData(this, m_AccData);
    } else {
        item.group->SetACCData(this, m_AccData);
    }
    if (!isNumbered || (item == m_Selected && ::GetFocus() == m_hWnd)) {
        m_AccData.state |= STATE_SYSTEM_FOCUSED;
    }
    if (child == kHotItemId) {
        m_AccData.state |= STATE_SYSTEM_HOTTRACKED;
    }
    return TRUE;
}

HRESULT CZavuTasksPane::get_accChildCount(LONG* count) {
    return AnswerCount(std::ssize(GetAccessibleItems()), count);
}

HRESULT CZavuTasksPane::get_accFocus(VARIANT* child) {
    return ::GetFocus() == m_hWnd ? AnswerNumber(GetAccessibleId(m_Selected), child)
                                  : CZavuDockingControlBar::get_accFocus(child);
}

HRESULT CZavuTasksPane::accHitTest(LONG left, LONG top, VARIANT* child) {
    CPoint point(left, top);
    ScreenToClient(&point);
    return AnswerNumber(GetAccessibleId(ItemAt(point)), child);
}

HRESULT CZavuTasksPane::accDoDefaultAction(VARIANT child) {
    const Item item = child.vt == VT_I4 ? GetAccessibleItem(child.lVal) : Item();
    if (item.group && m_bCollapsible) {
        ToggleGroup(item.group, TRUE);
    } else if (item.task && item.task->IsSelectable()) {
        ClickTask(item.task);
    } else {
        return S_FALSE;
    }
    return S_OK;
}
