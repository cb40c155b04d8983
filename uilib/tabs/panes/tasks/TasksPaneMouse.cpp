// The mouse in a tasks pane, its scrolling, and the animation of its groups.

#include <algorithm>

#include "platform/app/controls/ScrollSteps.h"
#include "platform/base/time/Clock.h"
#include "platform/windows/input/MousePress.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/tabs/panes/tasks/TasksPane.h"

namespace {

// Both periods are in milliseconds. The scroll buttons move one row in each of theirs.
constexpr UINT kAnimationPeriod = 30;
constexpr UINT kScrollButtonPeriod = 80;
/// Groups of more rows move faster, so that none takes much longer than so many steps.
constexpr int kAnimationSteps = 9;
// Shown instead of a command's message once no item is hot any more.
constexpr UINT kIdlePrompt = static_cast<UINT>(-1);

// Rounds to the nearest whole number, with halves going up, for values that aren't negative: 40 /
// 30 gives 1, and 45 / 30 gives 2.
int DivideRounded(int value, int divisor) {
    return (2 * value + divisor) / (2 * divisor);
}

}  // namespace

// Hidden tasks and labels are passed over, but a disabled task is returned, so callers check
// m_bEnabled themselves. The area is tested first because rectangles of scrolled tasks may reach
// beyond it.
CZavuTasksPaneTask* CZavuTasksPane::TaskHitTest(CPoint point) const {
    if (!m_rectTasks.PtInRect(point)) {
        return nullptr;
    }
    for (const CZavuTasksPaneGroup* group : GetShownGroups()) {
        for (const auto& task : group->m_Tasks) {
            if (task->m_bVisible && !task->IsLabel() && task->m_rect.PtInRect(point)) {
                return task.get();
            }
        }
    }
    return nullptr;
}

// Captions can be hit just in a collapsible pane, since otherwise a click on them would do
// nothing.
CZavuTasksPaneGroup* CZavuTasksPane::GroupCaptionHitTest(CPoint point) const {
    if (!m_bCollapsible || !m_rectTasks.PtInRect(point)) {
        return nullptr;
    }
    const auto groups = GetShownGroups();
    const auto hit = std::ranges::find_if(groups, [&](auto* group) { return group->m_rectCaption.PtInRect(point); });
    return hit != groups.end() ? *hit : nullptr;
}

// A caption goes before a task, so at most one of the two is set in the result.
CZavuTasksPane::Item CZavuTasksPane::ItemAt(CPoint point) const {
    CZavuTasksPaneGroup* const group = GroupCaptionHitTest(point);
    return {group ? nullptr : TaskHitTest(point), group};
}

CPoint CZavuTasksPane::GetCursorInClient() const {
    return CursorIn(*this);
}

BOOL CZavuTasksPane::OnSetCursor(CWnd* window, UINT hitCode, UINT message) {
    const auto isLive = [](const Item& item) { return item.group || (item.task && item.task->m_bEnabled); };
    // While a group or an enabled task is held pressed, the hand stays even if the mouse has left
    // it.
    if (!(m_Press && isLive(m_Press.GetPart())) && !isLive(ItemAt(GetCursorInClient()))) {
        return CZavuDockingControlBar::OnSetCursor(window, hitCode, message);
    }
    ::SetCursor(GlobalData().GetHandCursor());
    return TRUE;
}

// ---- the hot item and the pressed one ----

void CZavuTasksPane::OnMouseMove(UINT keys, CPoint point) {
    // The base class may destroy the pane in its handler, so this is checked before any member is
    // used.
    const CZavuWeakPtr alive(this);
    CZavuDockingControlBar::OnMouseMove(keys, point);
    if (!alive || TrackScrollButtons(point)) {
        return;
    }
    Item item = ItemAt(point);
    const bool isDisabled = item.task && !item.task->m_bEnabled;
    // A disabled task is treated as no item, so it never gets hot from here.
    if (isDisabled) {
        item = {};
    }
    if (isDisabled || (m_Hot && !item)) {
        ShowCommandMessageString(kIdlePrompt);
    }
    if (item) {
        TrackMouseLeave(this);
    }
    // Somebody else's capture, or that of a drag or a caption button, keeps items from getting hot.
    if (item != m_Hot && (m_Press || !GetCapture())) {
        SetHotItem(item);
    }
}

void CZavuTasksPane::OnMouseLeave() {
    CZavuDockingControlBar::OnMouseLeave();
    // During a press the item stays hot although the mouse has left the window.
    if (m_Hot && !m_Press) {
        ShowCommandMessageString(kIdlePrompt);
        SetHotItem({});
    }
}

// The former item's rectangle is read before m_Hot is replaced, so that both the old and the new
// one are repainted.
void CZavuTasksPane::SetHotItem(const Item& item) {
    for (const CRect& rect : {m_Hot.GetRect(), item.GetRect()}) {
        InvalidateRect(&rect);
    }
    m_Hot = item;
    if (item.group) {
        OnHighlightGroup(item.group);
    } else if (item.task) {
        ShowCommandMessageString(item.task->m_nCommand);
        OnHighlightTask(item.task);
    }
    UpdateWindow();
}

void CZavuTasksPane::DropHotItem() {
    m_Press.End();
    if (m_Hot) {
        SetHotItem({});
    }
}

void CZavuTasksPane::OnLButtonDown(UINT keys, CPoint point) {
    CRect client;
    GetClientRect(&client);
    if (!client.PtInRect(point) || m_rectToolBar.PtInRect(point)) {
        CZavuDockingControlBar::OnLButtonDown(keys, point);
        return;
    }
    if (!windows::FocusByPress(*this, *this)) {
        return;
    }
    // Looked up after the focus has moved, so that the item is no older than whatever that change
    // set off.
    const Item pressed = ItemAt(point);
    if (pressed.task) {
        NotifyFocusOn(kHotItemId);
    }
    if (pressed) {
        m_Press.Begin(*this, pressed);
    }
    // In a toolbox the press has begun, but nothing gets selected.
    if (IsToolBox()) {
        return;
    }
    if (!pressed && m_nScrollOffset == 0) {
        // Scrolled out of view it would take the user back there.
        SelectFirstItem();
    } else if (pressed.group || (pressed.task && pressed.task->IsSelectable())) {
        const CZavuScopedValue inPress(m_bInPress, true);
        SetSelectedItem(pressed.task, pressed.group);
    }
}

// The second press of a double click on an item counts as an ordinary one, so two quick clicks on
// a caption toggle its group twice.
void CZavuTasksPane::OnLButtonDblClk(UINT keys, CPoint point) {
    ItemAt(point) ? OnLButtonDown(keys, point) : CZavuDockingControlBar::OnLButtonDblClk(keys, point);
}

void CZavuTasksPane::OnLButtonUp(UINT keys, CPoint point) {
    CZavuDockingControlBar::OnLButtonUp(keys, point);
    const Item released = ItemAt(point);
    const Item clicked = m_Press.Release(released) ? released : Item();
    // The press and the hot item are dropped before the click is carried out, as that may change
    // the groups and tasks.
    DropHotItem();
    if (clicked.group) {
        ToggleGroup(clicked.group);
        // Toggling may have moved other items under a resting mouse, so a mouse move is sent to
        // find the hot item anew.
        SendMessage(WM_MOUSEMOVE, keys, MAKELPARAM(point.x, point.y));
    } else if (clicked.task && clicked.task->m_bEnabled) {
        ClickTask(clicked.task);
    }
}

void CZavuTasksPane::OnCancelMode() {
    CZavuDockingControlBar::OnCancelMode();
    DropHotItem();
}

// ---- collapsing ----

void CZavuTasksPane::ToggleGroup(CZavuTasksPaneGroup* group, BOOL noAnimation) {
    if (!group) {
        return;
    }
    // The group's height is read below as the start of the animation, so the layout must be up to
    // date.
    FinishLayout();
    group->m_bCollapsed = !group->m_bCollapsed;
    // A selected task would vanish with its closing group, so the selection passes to the group
    // itself.
    if (IsClosed(*group) && m_Selected.task && m_Selected.task->m_pGroup == group) {
        m_Selected = {.group = group};
    }
    if (m_bAnimation && !noAnimation && m_hWnd) {
        m_pAnimatedGroup = m_pLastAnimatedGroup = group;
        // A closing group starts from its present height, and an opening one from the 0 that
        // Placer::Close left. Toggled halfway, it goes on from the height it has reached.
        m_nAnimationHeight = group->m_rectArea.Height();
        m_nLastAnimationStep = ::GetTickCount();
        SetTimer(kAnimationTimer, kAnimationPeriod, nullptr);
    } else if (group == m_pAnimatedGroup) {
        m_pAnimatedGroup = nullptr;
    }
    RecalcLayout(TRUE);
}

void CZavuTasksPane::StepAnimation() {
    // The animation ends in two ticks: one clears m_pAnimatedGroup, and the next comes here, stops
    // the timer and reports the end.
    if (!m_pAnimatedGroup || m_nRowHeight == 0) {
        KillTimer(kAnimationTimer);
        m_pAnimatedGroup = nullptr;
        OnAnimationFinished(std::exchange(m_pLastAnimatedGroup, nullptr));
        return;
    }
    constexpr DWORD kLongestPause = 10000;
    const DWORD now = ::GetTickCount();
    // Late ticks are made up for: 62 milliseconds at a period of 30 count as 2 steps. The unsigned
    // difference stays right when the tick count wraps around.
    int steps = DivideRounded(static_cast<int>(std::min(now - m_nLastAnimationStep, kLongestPause)), kAnimationPeriod);
    m_nLastAnimationStep = now;
    // The shown and the clipped height together make the full height of the group, however far the
    // animation has come. With 288 pixels in rows of 16 that is 18 rows, so one step becomes 1 *
    // 18 / 9 + 1 = 3 rows.
    const int rows = DivideRounded(m_nAnimationHeight + m_nClippedHeight, m_nRowHeight);
    if (rows > kAnimationSteps) {
        steps = steps * rows / kAnimationSteps + 1;
    }
    const CZavuTasksPaneGroup& group = *m_pAnimatedGroup;
    m_nAnimationHeight += (group.m_bCollapsed ? -steps : steps) * m_nRowHeight;
    ReposTasks();
    // An opening group's area is as high as the animation for as long as it is cut off. Once the
    // animated height exceeds the area, nothing is cut any more and the animation is over. This
    // needs the ReposTasks above.
    if (group.m_bCollapsed ? m_nAnimationHeight < 0 : m_nAnimationHeight > group.m_rectArea.Height()) {
        m_pAnimatedGroup = nullptr;
        m_nAnimationHeight = 0;
        ReposTasks();
    }
    RedrawWindow(&m_rectTasks, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW);
}

void CZavuTasksPane::OnTimer(UINT_PTR id) {
    if (id == kAnimationTimer) {
        StepAnimation();
    } else if (id == kScrollButtonTimer) {
        StepScrollButton();
    }
    CZavuDockingControlBar::OnTimer(id);
}

// ---- scrolling ----

bool CZavuTasksPane::TrackScrollButtons(CPoint point) {
    // An absent button has an empty rectangle, which contains no point, so it can't be hit.
    const int direction = m_rectScrollUp.PtInRect(point) ? -1 : m_rectScrollDown.PtInRect(point) ? 1 : 0;
    if (direction != std::exchange(m_nScrollDirection, direction)) {
        InvalidateRect(&m_rectScrollUp);
        InvalidateRect(&m_rectScrollDown);
        if (direction != 0) {
            // The timer isn't stopped here when the mouse leaves, as StepScrollButton does that on
            // its next tick.
            SetTimer(kScrollButtonTimer, kScrollButtonPeriod, nullptr);
        }
    }
    return direction != 0;
}

void CZavuTasksPane::StepScrollButton() {
    const CRect& button = m_nScrollDirection < 0 ? m_rectScrollUp : m_rectScrollDown;
    if (m_nScrollDirection != 0 && button.PtInRect(GetCursorInClient())) {
        // This may go one row too far, but the layout clamps the offset in AdjustScroll. When a
        // button disappears, the next tick finds the cursor outside its empty rectangle and stops
        // the timer.
        m_nScrollOffset += m_nScrollDirection;
        RecalcLayout(FALSE);
    } else {
        KillTimer(kScrollButtonTimer);
        m_nScrollDirection = 0;
    }
    Invalidate();
}

void CZavuTasksPane::OnVScroll(UINT code, UINT position, CScrollBar*) {
    FinishLayout();
    // The total is the number of the last row, so the count of rows is one more.
    const ScrollSteps<> steps{m_nScrollOffset, 1, m_nScrollPage, m_nScrollTotal + 1, static_cast<int>(position)};
    const int offset = ClampScrollOffset(steps.After(code));
    if (offset != std::exchange(m_nScrollOffset, offset)) {
        RecalcLayout(TRUE);
    }
}

BOOL CZavuTasksPane::OnMouseWheel(UINT keys, short delta, CPoint point) {
    if (CZavuPopupMenus::GetActiveMenu()) {
        return TRUE;
    }
    for (int notches = std::abs(m_Wheel.TurnNotches(delta)); notches > 0; --notches) {
        // Each notch scrolls by one row, and its direction comes from the sign of delta.
        OnVScroll(delta < 0 ? SB_LINEDOWN : SB_LINEUP, 0, nullptr);
    }
    return CZavuDockingControlBar::OnMouseWheel(keys, delta, point);
}

BOOL CZavuTasksPane::OnGesturePan(const CPoint& from, const CPoint& to, CSize& overPan) {
    const int distance = to.y - from.y;
    // Whole rows count: with rows of 16, a pan of 40 downwards lowers the offset by 2. A pan of
    // less than a row is reported as not handled.
    const int rows = m_nRowHeight > 0 ? distance / m_nRowHeight : 0;
    if (rows == 0) {
        return FALSE;
    }
    const int former = m_nScrollOffset;
    // The lower bound keeps a negative offset from becoming a huge position as a UINT. The upper
    // end is clamped by OnVScroll.
    OnVScroll(SB_THUMBPOSITION, static_cast<UINT>(std::max(former - rows, 0)), nullptr);
    // An unchanged offset means that the end was already reached, so the whole distance is handed
    // back as overpan.
    if (m_nScrollOffset == former) {
        overPan.cy = distance;
    }
    return TRUE;
}
