// Where everything in a tasks pane lies, and its painting.

#include <algorithm>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/tabs/panes/tasks/TasksPane.h"
#include "uilib/themes/VisualManager.h"

namespace {

constexpr int kLeastSeparatorHeight = 10;
constexpr int kToolBoxCaptionHeight = 18;
constexpr int kToolBoxCaptionOffset = 5;

// Both AdjustScroll, which sets room aside, and PlaceScrollButtons, which fills it, take the
// height from here, so the two agree.
int ScrollButtonHeight() {
    return CZavuMenuImages::Size().cy + 2;
}

/// Narrows the place of a window that has a width of its own.
void AlignWindow(CZavuTasksPaneTask& task) {
    CRect& rect = task.m_rect;
    if (task.m_nWindowAlignment == CZavuTasksPaneTask::AlignFill || task.m_nWindowWidth <= 0) {
        return;
    }
    // With a place 100 wide and a window width of 60, 40 are spare: right alignment moves the left
    // edge by 40, centring by 20. A window wider than its place gets the place's width, and
    // nothing moves.
    const int width = std::min(rect.Width(), task.m_nWindowWidth);
    const int spare = rect.Width() - width;
    rect.left += task.m_nWindowAlignment == CZavuTasksPaneTask::AlignRight    ? spare
                 : task.m_nWindowAlignment == CZavuTasksPaneTask::AlignCenter ? spare / 2
                                                                              : 0;
    rect.right = rect.left + width;
}

}  // namespace

/// One walk down the groups of the active page. While it only measures, it changes no rectangle.
class CZavuTasksPane::Placer {
public:
    // ReposTasks raises the pane's m_nPlacings before it builds a placing walk, and the walk keeps
    // that number to notice a later one. Even a measuring walk sets the pane's row height and
    // resets its clipped height.
    Placer(CZavuTasksPane& pane, bool measuresOnly)
        : m_pane(pane),
          m_bPlaces(!measuresOnly),
          m_nPlacing(pane.m_nPlacings),
          m_dc(&pane),
          m_saved(&m_dc),
          m_area(pane.m_rectTasks) {
        m_area.DeflateRect(pane.GetMetric(HorzMargin), pane.GetMetric(VertMargin));
        m_dc.SelectObject(&pane.m_fontBold);
        TEXTMETRIC text{};
        m_dc.GetTextMetrics(&text);
        // The taller of bold text and icon makes a row: text of 13 and icons of 16 give 16. The
        // scroll offset counts such rows, so this must be set before Scrolled() is used below.
        pane.m_nRowHeight = std::max<int>(text.tmHeight, pane.m_sizeIcon.cy);
        pane.m_nClippedHeight = 0;
        // The walk starts above the area by what is scrolled away. At offset 3 with rows of 16 it
        // starts 48 pixels higher.
        m_y = m_area.top - Scrolled();
    }

    int Run() {
        const auto groups = m_pane.GetShownGroups();
        for (CZavuTasksPaneGroup* group : groups) {
            PlaceCaption(*group);
            // A group that is just closing still shows its tasks while they are placed, but is
            // measured as closed already. The scroll range therefore fits the end of the
            // animation.
            if (m_bPlaces ? m_pane.LooksClosed(*group) : m_pane.IsClosed(*group)) {
                Close(*group);
            } else {
                PlaceTasks(*group);
                // The newer walk has placed everything, so this one gives up at once and uses
                // neither its groups nor its position any further.
                if (IsOvertaken()) {
                    return 0;
                }
            }
            m_y += m_pane.GetMetric(GroupSpacing);
        }
        if (m_bPlaces && !groups.empty()) {
            // Sinking comes before the windows are moved, so that they go straight to their final
            // rectangles.
            SinkToBottom(*groups.back());
            std::ranges::for_each(groups, [this](const CZavuTasksPaneGroup* group) { MoveWindows(*group); });
        }
        // Adding Scrolled() back makes the result independent of the scroll offset. It counts from
        // the client's top: with the tasks area at 20, margins of 10 and one group 100 high, it is
        // 20 + 10 + 100 + 10 = 140. The spacing after the last group is taken off again.
        return Scrolled() + m_y - m_pane.GetMetric(GroupSpacing) + m_pane.GetMetric(VertMargin);
    }

private:
    /// Whoever was told a window's place has changed the tasks, and a later walk has placed them.
    bool IsOvertaken() const { return m_nPlacing != m_pane.m_nPlacings; }

    int Scrolled() const { return m_pane.m_nScrollOffset * m_pane.m_nRowHeight; }

    void Place(CRect& rect, const CRect& place) const {
        if (m_bPlaces) {
            rect = place;
        }
    }

    // A group without a caption takes no height here. Otherwise the text height plus the offset
    // counts, but no less than the least height: with 25 as the least and an offset of 7, text of
    // 13 gives 25 and text of 20 gives 27.
    int MeasureCaption(const CZavuTasksPaneGroup& group) {
        if (!group.HasCaption()) {
            return 0;
        }
        int offset = m_pane.GetMetric(CaptionVertOffset);
        int least = m_pane.GetMetric(CaptionHeight);
        if (m_pane.IsToolBox()) {
            offset = std::max(offset, GlobalData().Scale(kToolBoxCaptionOffset));
            // An entry of -1 in the pane's own metrics makes a toolbox use its own caption height
            // instead of what GetMetric returns.
            least = m_pane.m_Metrics[CaptionHeight] == -1 ? GlobalData().Scale(kToolBoxCaptionHeight) : least;
        }
        // PlaceText leaves the underlined font in the DC, so the bold one is selected again for
        // each caption.
        m_dc.SelectObject(&GlobalData().fontBold);
        return std::max<int>(least, m_dc.GetTextExtent(group.m_strName).cy + offset);
    }

    void PlaceCaption(CZavuTasksPaneGroup& group) {
        const int height = MeasureCaption(group);
        // A tall icon stands out above its caption.
        if (group.m_hIcon && group.m_sizeIcon.cx < m_area.Width() - height) {
            // An icon 32 high over a caption of 25 pushes the caption down by 7. A pane too narrow
            // for icon and caption gets no such extra room.
            m_y += std::max<int>(group.m_sizeIcon.cy - height, 0);
        }
        Place(group.m_rectCaption, {m_area.left, m_y, m_area.right, m_y + height});
        // The position moves on in a measuring walk too, since the measured height comes from it.
        m_y += height;
    }

    // A text task leaves TaskSpacing below itself, and a visible window leaves windowGap.
    // followsText tells whether the last visible task was text, so that the next one doesn't add a
    // second gap above itself.
    void PlaceTasks(CZavuTasksPaneGroup& group) {
        const int top = m_y;
        const int windowGap =
            m_pane.m_bWindowOffsets ? m_pane.GetMetric(TaskSpacing) : m_pane.GetWindowTaskMargins().cy;
        bool followsText = false;
        for (const auto& task : group.m_Tasks) {
            if (task->m_hWindow) {
                m_y += task->m_bVisible && !followsText ? windowGap : 0;
                PlaceWindow(*task);
                // PlaceWindow calls OnPlaceTaskWindow, which may lead to another walk. The loop
                // must then stop before it touches the task or the list again.
                if (IsOvertaken()) {
                    return;
                }
                // The full window height counts here, not the part that fits into the view, so
                // that scrolling doesn't change the height of the content.
                m_y += task->m_bVisible ? task->m_nWindowHeight + windowGap : 0;
                followsText = followsText && !task->m_bVisible;
            } else if (task->m_bVisible) {
                m_y += followsText ? 0 : m_pane.GetMetric(TasksOffset) + m_pane.GetMetric(TaskSpacing);
                PlaceText(*task);
                followsText = true;
            } else {
                Place(task->m_rect, {});
            }
            m_y += m_pane.GetMetric(TasksOffset);
            // In an animated group each task is cut at the height reached so far. StepAnimation
            // may take that height below zero before it ends the animation, hence the lower bound
            // of 0.
            if (m_bPlaces && m_pane.IsAnimated(group)) {
                CutOff(*task, top + std::max(m_pane.m_nAnimationHeight, 0));
            }
        }
        Place(group.m_rectArea, {m_area.left, top, m_area.right, m_y});
    }

    void PlaceText(CZavuTasksPaneTask& task) {
        const int left = m_area.left + m_pane.GetMetric(TaskHorzOffset);
        // In a very narrow pane the right edge stays at the left one, so the task gets no negative
        // width.
        const int right = std::max<int>(m_area.right - m_pane.GetMetric(TaskHorzOffset), left);
        m_dc.SelectObject(&GlobalData().fontUnderline);
        // The rectangle gives DrawText the width to wrap at, beside the icon. With DT_CALCRECT it
        // draws nothing and returns the height needed.
        CRect text(left + m_pane.m_sizeIcon.cx + m_pane.GetMetric(IconGap), m_y, right, m_y);
        const int textHeight = m_pane.WrapsText(task) ? m_dc.DrawText(task.m_strName, &text, DT_CALCRECT | DT_WORDBREAK)
                                                      : m_dc.GetTextExtent(task.m_strName).cy;
        // The tallest part decides: two lines of text making 26, an icon of 16 and a TaskHeight of
        // 18 give 26. The scaled separator height counts for separators alone.
        const int height = std::max<int>({textHeight, m_pane.m_sizeIcon.cy, m_pane.GetMetric(TaskHeight),
                                          task.m_bSeparator ? GlobalData().Scale(kLeastSeparatorHeight) : 0});
        Place(task.m_rect, {left, m_y, right, m_y + height});
        m_y += height + m_pane.GetMetric(TaskSpacing);
    }

    /// Windows are not clipped to the tasks area, so they are made no larger than their part in it.
    CRect GetWindowPlace(const CZavuTasksPaneTask& task) const {
        const CRect& view = m_pane.m_rectTasks;
        // In a view from 0 to 100, a window 80 high at -30 gets 1 to 50. One at -90 would get 1 to
        // -10, which counts as an empty rectangle. A hidden window has no height, so its place is
        // empty too.
        CRect place(m_area.left, std::max<int>(m_y, view.top + 1), m_area.right,
                    std::min<int>(m_y + (task.m_bVisible ? task.m_nWindowHeight : 0), view.bottom));
        place.DeflateRect(m_pane.m_bWindowOffsets ? m_pane.GetMetric(TaskHorzOffset) : m_pane.GetWindowTaskMargins().cx,
                          0);
        return place;
    }

    // A measuring walk does nothing here, so it neither changes the window's rectangle nor calls
    // OnPlaceTaskWindow.
    void PlaceWindow(CZavuTasksPaneTask& task) {
        if (m_bPlaces) {
            task.m_rect = GetWindowPlace(task);
            AlignWindow(task);
            // This is how much of the window lies above the part shown: a window at -30 whose
            // place starts at 1 has 31 cut off. For an empty place OnPlaceTaskWindow is given 0.
            task.m_nCutAbove = task.m_rect.top - m_y;
            m_pane.OnPlaceTaskWindow(task.m_hWindow, task.m_rect.IsRectEmpty() ? 0 : task.m_nCutAbove);
        }
    }

    // With the limit at 50 and the walk at 70, the task ends at 49 at most, 20 is added to the
    // clipped height and the walk goes back to 50. Later tasks are cut in the same way, so the
    // clipped height adds up to what the group still hides.
    void CutOff(CZavuTasksPaneTask& task, int bottom) {
        if (bottom < m_y) {
            // A task that begins below the limit keeps its top and becomes empty rather than
            // turning upside down.
            task.m_rect.bottom = std::max<int>(std::min<int>(task.m_rect.bottom, bottom - 1), task.m_rect.top);
            m_pane.m_nClippedHeight += m_y - bottom;
            m_y = bottom;
        }
    }

    // The area shrinks to a line without height at the caption's lower edge, and the position
    // stays as it is. Windows get a new place just in a toolbox, because there MoveWindow moves
    // even those it hides.
    void Close(CZavuTasksPaneGroup& group) {
        Place(group.m_rectArea, {m_area.left, m_y - 1, m_area.right, m_y - 1});
        for (const auto& task : group.m_Tasks) {
            if (!task->m_hWindow) {
                Place(task->m_rect, {});
            } else if (m_pane.IsToolBox()) {
                Place(task->m_rect, GetWindowPlace(*task));
            }
        }
    }

    // The last shown group goes to the bottom if it asks for that, has a visible task and the pane
    // doesn't scroll. With the area ending at 300 and the group at 220, caption, area and visible
    // tasks move down by 80.
    void SinkToBottom(CZavuTasksPaneGroup& group) const {
        const int distance = m_area.bottom - group.m_rectArea.bottom;
        const auto isVisible = [](const auto& task) { return task->m_bVisible; };
        if (!group.m_bBottom || m_pane.m_nScrollTotal != 0 || distance <= 0 ||
            std::ranges::none_of(group.m_Tasks, isVisible)) {
            return;
        }
        for (const auto& task : group.m_Tasks) {
            task->m_rect.OffsetRect(0, task->m_bVisible ? distance : 0);
        }
        group.m_rectCaption.OffsetRect(0, distance);
        group.m_rectArea.OffsetRect(0, distance);
    }

    void MoveWindows(const CZavuTasksPaneGroup& group) const {
        for (const CZavuTasksPaneTask* const task : PointersTo(group.m_Tasks)) {
            if (task->m_hWindow && !IsOvertaken()) {
                MoveWindow(*task, m_pane.LooksClosed(group));
            }
        }
    }

    // Moving or showing a window sends messages, and their handlers may start another walk. That
    // is why the number of the walk is compared again after each of these calls.
    void MoveWindow(const CZavuTasksPaneTask& task, bool isInClosedGroup) const {
        const CRect& rect = task.m_rect;
        // Hidden, it would lose the keyboard. Where the user only scrolls about, it keeps that, without any height.
        const bool hasKeyboard = ::GetFocus() == task.m_hWindow || ::IsChild(task.m_hWindow, ::GetFocus());
        const bool isShown = !isInClosedGroup && task.m_bVisible && (!rect.IsRectEmpty() || hasKeyboard);
        if (isShown || m_pane.IsToolBox()) {
            ::SetWindowPos(task.m_hWindow, nullptr, rect.left, rect.top, rect.Width(), rect.Height(), kPlaceOnly);
        }
        if (!IsOvertaken()) {
            ::ShowWindow(task.m_hWindow, isShown ? SW_SHOWNOACTIVATE : SW_HIDE);
        }
        // The window that was being moved or shown meanwhile has still followed this walk.
        if (IsOvertaken() && task.m_life.IsGone()) {
            ::ShowWindow(task.m_hWindow, SW_HIDE);
        } else if (IsOvertaken()) {
            // This window may now lie where the older walk wanted it, so the tasks are placed once
            // more. That raises the number again, and MoveWindows skips the rest of this walk.
            m_pane.ReposTasks();
        }
    }

    CZavuTasksPane& m_pane;
    const bool m_bPlaces;
    const unsigned m_nPlacing;
    CClientDC m_dc;
    // Declared after m_dc, it is constructed once the DC exists and destroyed before the DC is.
    const CZavuSavedDC m_saved;
    CRect m_area;
    // The client coordinate where the next thing goes, with scrolling already taken off. It is
    // negative for what lies above the client's top.
    int m_y = 0;
};

// Without a caption a group counts as open, even with its collapsed flag set.
bool CZavuTasksPane::IsClosed(const CZavuTasksPaneGroup& group) const {
    return m_bCollapsible && group.m_bCollapsed && group.HasCaption();
}

// A closing group keeps the look of an open one until its animated height has come down to 0.
bool CZavuTasksPane::LooksClosed(const CZavuTasksPaneGroup& group) const {
    return IsClosed(group) && !(IsAnimated(group) && m_nAnimationHeight > 0);
}

// With heightOnly it measures and returns the height of the content, moving nothing. It returns 0
// if there is no window, no group or no usable area.
int CZavuTasksPane::ReposTasks(BOOL heightOnly) {
    FinishLayout();
    m_bAnimation = m_bAnimation && !GlobalData().bIsRemoteSession;
    // Measuring doesn't count as a placing. The number rises before the Placer copies it, and also
    // if the call returns early below, so a walk under way notices either case.
    m_nPlacings += !heightOnly;
    if (!m_hWnd || m_Groups.empty() || m_rectTasks.IsRectEmpty() || m_rectTasks.left < 0 || m_rectTasks.top < 0) {
        return 0;
    }
    return Placer(*this, heightOnly).Run();
}

void CZavuTasksPane::RecalcLayout(BOOL redraw) {
    if (!m_hWnd || m_bInLayout) {
        return;
    }
    // Cleared first, because ReposTasks calls FinishLayout, which would otherwise start the layout
    // over again from within.
    m_bLayoutDue = false;
    // Where the row height is still 0, AdjustScroll measures nothing and finds nothing to scroll.
    // ReposTasks then sets a height, and the second round below works out a real range.
    const int formerRowHeight = m_nRowHeight;
    // Mostly they keep their width, and are laid out once.
    FitWindowHeights();
    AdjustLayout();
    ReposTasks();
    // The scroll range is counted in rows, whose height only the tasks' layout finds.
    if (m_nRowHeight != formerRowHeight) {
        AdjustLayout();
        ReposTasks();
    }
    // With another height, the scroll bar may come or go, and with it some of their width.
    for (int times = 0; times < 2 && FitWindowHeights(); ++times) {
        // Two rounds are the limit, so a scroll bar that comes and goes by turns can't keep this
        // going.
        AdjustLayout();
        ReposTasks();
    }
    if (redraw) {
        RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW);
    }
}

// A layout marked as due is made up here, when someone needs its results. Const methods such as
// GetScrollBarCtrl need it too, hence the const_cast. While AdjustLayout runs, nothing happens.
void CZavuTasksPane::FinishLayout() const {
    if (m_bLayoutDue && !m_bInLayout) {
        const_cast<CZavuTasksPane*>(this)->RecalcLayout(FALSE);
    }
}

void CZavuTasksPane::Update() {
    UpdateCaption();
    RecalcLayout(TRUE);
}

void CZavuTasksPane::OnSize(UINT kind, int width, int height) {
    CZavuDockingControlBar::OnSize(kind, width, height);
    RecalcLayout(TRUE);
}

void CZavuTasksPane::OnSettingChange(UINT flags, LPCTSTR section) {
    CZavuDockingControlBar::OnSettingChange(flags, section);
    RecalcLayout(FALSE);
}

// ---- around the tasks ----

CRect CZavuTasksPane::GetInnerRect() const {
    CRect client;
    GetClientRect(&client);
    // One pixel on each side is left for the frame that DoPaint draws around a toolbox.
    if (IsToolBox()) {
        client.DeflateRect(1, 1);
    }
    return client;
}

bool CZavuTasksPane::ShowsToolBar() const {
    return m_wndToolBar.m_hWnd && GetPageCount() > 1 && (m_bToolBarEnabled || IsNavigationToolbarNeeded());
}

// The parts are cut from the client in turn: the toolbar above, the scroll bar at the right, then
// the scroll buttons. What is left becomes m_rectTasks. The tasks themselves don't move until
// ReposTasks follows.
void CZavuTasksPane::AdjustLayout() {
    // The toolbar asks for a layout when it is resized.
    if (!m_hWnd || m_bInLayout) {
        return;
    }
    // While this is set, RecalcLayout and FinishLayout return at once, so the calls made below
    // can't start a layout within this one.
    const CZavuScopedValue inLayout(m_bInLayout, true);
    const std::array before{m_rectToolBar, m_rectScrollUp, m_rectScrollDown};
    CRect client = GetInnerRect();
    PlaceToolBar(client);
    m_rectTasks = client;
    // The first AdjustScroll may clamp the offset to a range that is too short. If 12 became 10 at
    // full width, the longer content beside the bar may allow 12 again, so the former offset is
    // tried anew.
    const int scrolled = m_nScrollOffset;
    AdjustScroll();
    PlaceScrollBar(client);
    if (client.Width() < m_rectTasks.Width()) {
        // Beside the bar wrapped tasks need more rows.
        m_rectTasks = client;
        m_nScrollOffset = scrolled;
        AdjustScroll();
    }
    PlaceScrollButtons(client);
    m_rectTasks = client;
    if (before != std::array{m_rectToolBar, m_rectScrollUp, m_rectScrollDown}) {
        Invalidate();
    }
}

void CZavuTasksPane::PlaceToolBar(CRect& client) {
    m_rectToolBar.SetRectEmpty();
    if (ShowsToolBar()) {
        m_rectToolBar = client;
        // A bar 26 high in a client starting at 0 takes 0 to 26, and the client then starts at 26.
        client.top = m_rectToolBar.bottom = client.top + m_wndToolBar.CalcFixedLayout(FALSE, TRUE).cy;
        m_wndToolBar.SetBarRect(m_rectToolBar);
    }
    if (m_wndToolBar.m_hWnd) {
        m_wndToolBar.ShowWindow(ShowsToolBar() ? SW_SHOWNOACTIVATE : SW_HIDE);
    }
}

void CZavuTasksPane::PlaceScrollBar(CRect& client) {
    if (!m_wndScrollBar.m_hWnd) {
        return;
    }
    m_wndScrollBar.EnableWindow(!m_bScrollButtons);
    if (m_bScrollButtons || m_nScrollTotal <= 0) {
        m_wndScrollBar.ShowWindow(SW_HIDE);
        return;
    }
    const int width = ::GetSystemMetrics(SM_CXVSCROLL);
    // The narrower client is also how AdjustLayout sees that the bar is shown and that it must
    // measure again.
    client.right -= width;
    m_wndScrollBar.SetWindowPos(nullptr, client.right, client.top, width, client.Height(), kPlaceOnly | SWP_SHOWWINDOW);
}

// An empty rectangle stands for a button that isn't there, both in painting and in hit tests, so
// both are emptied first. With buttons 11 high in a client from 0 to 200, the upper one takes 1 to
// 12 and the lower one 189 to 200, leaving 12 to 188 for the tasks.
void CZavuTasksPane::PlaceScrollButtons(CRect& client) {
    m_rectScrollUp.SetRectEmpty();
    m_rectScrollDown.SetRectEmpty();
    if (m_bScrollButtons && m_nScrollOffset > 0) {
        m_rectScrollUp.SetRect(client.left, client.top + 1, client.right, client.top + 1 + ScrollButtonHeight());
        client.top = m_rectScrollUp.bottom;
    }
    if (m_bScrollButtons && HasScrollDownButton()) {
        m_rectScrollDown.SetRect(client.left, client.bottom - ScrollButtonHeight(), client.right, client.bottom);
        client.bottom = m_rectScrollDown.top - 1;
    }
}

// The total is the number of the last row, counted from 0. A total of 24 and a page of 11 allow
// offsets up to 24 - 11 + 1 = 14, and without anything to scroll the offset is 0.
int CZavuTasksPane::ClampScrollOffset(int offset) const {
    return m_nScrollTotal > 0 ? std::max(std::min(offset, m_nScrollTotal - m_nScrollPage + 1), 0) : 0;
}

void CZavuTasksPane::AdjustScroll() {
    if (!m_wndScrollBar.m_hWnd) {
        return;
    }
    m_nScrollTotal = m_nScrollPage = 0;
    // The content is measured from the client's top, above the toolbar.
    const int room = m_rectTasks.Height() - (m_bScrollButtons ? ScrollButtonHeight() + 1 : 0) + m_rectToolBar.Height();
    const int content = m_nRowHeight > 0 ? ReposTasks(TRUE) : 0;
    if (content > 0 && content > room) {
        // With rows of 16, room for 200 and content of 400, the page is 12 - 1 = 11 and the total
        // 25 - 1 = 24.
        m_nScrollPage = room / m_nRowHeight - 1;
        m_nScrollTotal = content / m_nRowHeight - 1;
    }
    m_nScrollOffset = ClampScrollOffset(m_nScrollOffset);
    if (!m_bScrollButtons) {
        SCROLLINFO info{};
        info.cbSize = sizeof info;
        info.fMask = SIF_RANGE | SIF_PAGE | SIF_POS;
        info.nMax = m_nScrollTotal;
        // With room for less than one row the page is -1, which would become a huge number as a
        // UINT.
        info.nPage = static_cast<UINT>(std::max(m_nScrollPage, 0));
        info.nPos = m_nScrollOffset;
        // MFC asks GetScrollBarCtrl for the bar to use, so these values reach m_wndScrollBar.
        SetScrollInfo(SB_VERT, &info);
    }
    m_wndScrollBar.EnableScrollBar(!m_bScrollButtons && m_nScrollTotal > 0 ? ESB_ENABLE_BOTH : ESB_DISABLE_BOTH);
}

CScrollBar* CZavuTasksPane::GetScrollBarCtrl(int bar) const {
    FinishLayout();
    return bar != SB_HORZ && m_wndScrollBar.m_hWnd ? const_cast<CZavuScrollBar*>(&m_wndScrollBar) : nullptr;
}

// ---- painting ----

void CZavuTasksPane::OnPaint() {
    // Painting uses the rectangles as they are, so a layout that is due has to come first.
    FinishLayout();
    CPaintDC dc(this);
    DoPaint(&dc);
}

void CZavuTasksPane::DoPaint(CDC* dc) {
    CZavuMemDC buffer(*dc, this);
    CRect client;
    GetClientRect(&client);
    // What the scroll buttons leave beside them.
    buffer.GetDC().FillRect(&client, &GlobalData().brBarFace);
    OnDrawTasks(&buffer.GetDC(), GetInnerRect());
    if (IsToolBox()) {
        CZavuVisualManager::GetInstance()->OnDrawTasksPaneFrame(&buffer.GetDC(), client);
    }
}

void CZavuTasksPane::OnDrawTasks(CDC* dc, CRect) {
    {
        // The clipping keeps groups that are partly scrolled away off the toolbar and the scroll
        // buttons. It is confined to this block because the buttons lie outside m_rectTasks.
        const CZavuSavedDC saved(dc);
        dc->IntersectClipRect(&m_rectTasks);
        CRect ground = m_rectTasks;
        // The background starts as far above the view as the tasks are scrolled, so it moves along
        // with them.
        ground.top -= m_nScrollOffset * m_nRowHeight;
        OnFillBackground(dc, ground);
        for (CZavuTasksPaneGroup* group : GetShownGroups()) {
            DrawGroup(dc, group);
        }
    }
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    if (!m_rectScrollUp.IsRectEmpty()) {
        look.OnDrawTasksPaneScrollButton(dc, m_rectScrollUp, 1, CZavuMenuImages::kArrowUp, m_nScrollDirection < 0);
    }
    if (!m_rectScrollDown.IsRectEmpty()) {
        look.OnDrawTasksPaneScrollButton(dc, m_rectScrollDown, 1, CZavuMenuImages::kArrowDown, m_nScrollDirection > 0);
    }
    if (ShowsToolBar()) {
        m_wndToolBar.Invalidate();
    }
}

// The interior is filled first and the focus drawn last, so that caption, border and tasks lie
// between them.
void CZavuTasksPane::DrawGroup(CDC* dc, CZavuTasksPaneGroup* group) {
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    const bool showsTasks = !LooksClosed(*group) && !group->m_rectArea.IsRectEmpty();
    if (showsTasks) {
        OnFillGroupInterior(dc, group);
    }
    if (!group->m_rectCaption.IsRectEmpty()) {
        look.OnDrawTasksGroupCaption(dc, group, group == m_Hot.group, FALSE, m_bCollapsible);
    }
    if (showsTasks && GetWindowTaskMargins() != CSize(0, 0)) {
        look.OnDrawTasksGroupAreaBorder(dc, group->m_rectArea, group->m_bSpecial, !group->HasCaption());
    }
    for (const auto& task : group->m_Tasks) {
        // Tasks with a window of their own are left to that window, and those outside the clipping
        // are skipped.
        if (!showsTasks || !task->m_bVisible || task->m_hWindow || !dc->RectVisible(&task->m_rect)) {
            continue;
        }
        const CZavuSavedDC saved(dc);
        dc->IntersectClipRect(&task->m_rect);
        const bool hasFocus = IsActive() && task.get() == m_Selected.task;
        look.OnDrawTask(dc, task.get(), &m_TaskImages, task.get() == m_Hot.task, hasFocus);
        if (hasFocus) {
            OnDrawTaskFocus(dc, task.get());
        }
    }
    if (IsActive() && group == m_Selected.group) {
        OnDrawGroupFocus(dc, group);
    }
}

void CZavuTasksPane::OnFillBackground(CDC* dc, CRect rect) {
    CZavuVisualManager::GetInstance()->OnFillTasksPaneBackground(dc, rect);
}

void CZavuTasksPane::OnFillGroupInterior(CDC* dc, CZavuTasksPaneGroup* group) {
    CZavuVisualManager::GetInstance()->OnFillTasksGroupInterior(dc, group->m_rectArea, FALSE);
}

void CZavuTasksPane::OnDrawTaskFocus(CDC* dc, CZavuTasksPaneTask* task) {
    CZavuVisualManager::GetInstance()->OnDrawTasksPaneFocusRect(dc, task->m_rect);
}

void CZavuTasksPane::OnDrawGroupFocus(CDC* dc, CZavuTasksPaneGroup* group) {
    CZavuVisualManager::GetInstance()->OnDrawTasksPaneFocusRect(dc, group->m_rectCaption);
}
