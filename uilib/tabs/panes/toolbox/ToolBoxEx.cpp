/*
 * Runs a toolbox as a tasks pane in which each page is the window of the first task in its own
 * group, so a page's index is its group's number. AddPage makes that pairing, and GetPage and
 * GetPageNumber rely on it. RecalcLayout has the pane lay itself out, FitWindowHeights takes over
 * the heights the pages ask for, and OnPlaceTaskWindow tells a page how much of its top is cut
 * off. A chosen tool travels from its page to OnClickTool, which informs the owner and clears the
 * other pages.
 */
#include "uilib/tabs/panes/toolbox/ToolBoxEx.h"

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/Answers.h"
#include "uilib/tabs/panes/toolbox/ToolBoxHost.h"
#include "uilib/tabs/panes/toolbox/ToolBoxPage.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuToolBoxEx, CZavuTasksPane)

BEGIN_MESSAGE_MAP(CZavuToolBoxEx, CZavuTasksPane)
ON_WM_CREATE()
ON_WM_SIZE()
ON_WM_CONTEXTMENU()
END_MESSAGE_MAP()

namespace {

/// Above those of the pane's own toolbar and scroll bar.
constexpr int kFirstPageId = 100;

}  // namespace

CZavuToolBoxEx::CZavuToolBoxEx() {
    for (const Metric metric : {VertMargin, HorzMargin, GroupSpacing, CaptionHorzOffset, CaptionVertOffset}) {
        SetMetric(metric, 0);
    }
    EnableWindowTaskOffsets(FALSE);
    EnableAnimation(TRUE);
}

int CZavuToolBoxEx::OnCreate(LPCREATESTRUCT create) {
    if (CZavuTasksPane::OnCreate(create) == -1) {
        return -1;
    }
    EnableScrollButtons(FALSE);
    return 0;
}

CZavuToolBoxPage* CZavuToolBoxEx::AddPage(LPCTSTR name) {
    // Ids count up from the first one: the third page gets 102.
    CZavuToolBoxPage* const page =
        m_hWnd ? CZavuToolBoxPage::CreateIn(this, name, static_cast<UINT>(kFirstPageId + GetPageCount())) : nullptr;
    if (page) {
        // Set before the page joins the pane; from here on a change of its tools also lays out the
        // toolbox.
        page->m_pToolBoxEx = this;
        // A page without tools asks for its two margins alone, 8 pixels at 100 %.
        AddWindow(AddGroup(0, name), page->m_hWnd, page->GetRequiredHeight());
    }
    return page;
}

CZavuToolBoxPage* CZavuToolBoxEx::GetPage(int index) const {
    const CZavuTasksPaneTask* const task = GetTask(index, 0);
    return task ? dynamic_cast<CZavuToolBoxPage*>(CWnd::FromHandlePermanent(task->m_hWindow)) : nullptr;
}

int CZavuToolBoxEx::GetPageNumber(const CZavuToolBoxPage* page) const {
    int group = -1;
    int task = -1;
    return page && FindTaskByWindow(page->m_hWnd, group, task) && task == 0 ? group : -1;
}

void CZavuToolBoxEx::ScrollToPart(const CZavuToolBoxPage& page, int top, int height) {
    if (const CZavuTasksPaneGroup* const group = GetGroup(GetPageNumber(&page))) {
        const int pageTop = group->m_rectCaption.bottom;
        // With the caption's bottom at 120, a row at 44 that is 20 high gives the range 164 to
        // 184.
        ScrollTo({0, pageTop + top, 0, pageTop + top + height});
    }
}

void CZavuToolBoxEx::OnClickTool(int page, int) {
    // Posted, not sent: the owner handles it after the loop below has cleared the other pages.
    PostToolCommand(*this);
    for (int other = 0; other < GetPageCount(); ++other) {
        if (other != page && GetPage(other)) {
            GetPage(other)->SetSelectedTool(-1);
            GetPage(other)->HighlightTool(-1);
        }
    }
}

BOOL CZavuToolBoxEx::ProcessNavigationKey(UINT key) {
    if (key != VK_TAB || GetPageCount() == 0) {
        return CZavuTasksPane::ProcessNavigationKey(key);
    }
    const int count = GetPageCount();
    const int current = GetPageNumber(dynamic_cast<CZavuToolBoxPage*>(GetFocus()));
    // With three pages, Tab goes from 2 to 0 and Shift+Tab from 0 to 2. When no page has the
    // focus, `current` is -1: Tab then starts at 0 and Shift+Tab at 2.
    const int next = ::GetKeyState(VK_SHIFT) < 0 ? (std::max(current, 0) + count - 1) % count : (current + 1) % count;
    CZavuTasksPaneGroup* const group = GetGroup(next);
    if (group->m_bCollapsed) {
        ToggleGroup(group, TRUE);
    }
    // A page that is scrolled out of view is hidden, and could not take the focus.
    OnVScroll(SB_TOP, 0, nullptr);
    // Goes down line by line until the group's end fits. It stops earlier when the caption is
    // within its own height of the top, as for a page taller than the pane, or when the offset no
    // longer changes.
    for (int former = -1; group->m_rectArea.bottom > GetTasksArea().bottom &&
                          group->m_rectCaption.top > group->m_rectCaption.Height() && GetScrollOffset() != former;) {
        former = GetScrollOffset();
        OnVScroll(SB_LINEDOWN, 0, nullptr);
    }
    if (GetPage(next)) {
        GetPage(next)->SetFocus();
    }
    return TRUE;
}

bool CZavuToolBoxEx::FitWindowHeights() {
    bool changes = false;
    for (int index = 0; index < GetPageCount(); ++index) {
        if (const CZavuToolBoxPage* const page = GetPage(index)) {
            const int height = page->GetRequiredHeight();
            // The exchange stands left of `|| changes`; the other way round, the first change
            // would keep the later pages from getting their heights.
            changes = std::exchange(GetTask(index, 0)->m_nWindowHeight, height) != height || changes;
        }
    }
    return changes;
}

void CZavuToolBoxEx::RecalcLayout() {
    RecalcLayout(FALSE);
    // Painted when there is time: a program may add thousands of tools.
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN);
}

void CZavuToolBoxEx::OnSize(UINT kind, int width, int height) {
    CZavuTasksPane::OnSize(kind, width, height);
    RecalcLayout();
}

void CZavuToolBoxEx::OnPlaceTaskWindow(HWND window, int clipped) {
    if (auto* const page = dynamic_cast<CZavuToolBoxPage*>(CWnd::FromHandlePermanent(window))) {
        page->SetVertOffset(clipped);
    }
}

void CZavuToolBoxEx::OnFillBackground(CDC* dc, CRect rect) {
    CZavuVisualManager::GetInstance()->OnFillBarBackground(dc, this, rect, rect, FALSE);
}

void CZavuToolBoxEx::OnContextMenu(CWnd* window, CPoint screen) {
    if (!IsInClientArea(*this, screen) || !OnShowToolboxMenu(screen, nullptr, -1)) {
        CZavuDockingControlBar::OnContextMenu(window, screen);
    }
}

HRESULT CZavuToolBoxEx::get_accChildCount(LONG* count) {
    return AnswerCount(GetPageCount(), count);
}

HRESULT CZavuToolBoxEx::get_accChild(VARIANT child, IDispatch** object) {
    // Children count from 1, so child 1 is page 0.
    return AnswerWindow(IsNumbered(child) ? GetPage(child.lVal - 1) : nullptr, OBJID_CLIENT, object);
}

HRESULT CZavuToolBoxEx::accHitTest(LONG left, LONG top, VARIANT* child) {
    return AnswerWindowAt(*this, {left, top}, child);
}
