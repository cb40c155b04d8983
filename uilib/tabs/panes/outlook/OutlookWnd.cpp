// The Outlook window's layout, and how its pages change.

#include "uilib/tabs/panes/outlook/OutlookWnd.h"

#include "platform/app/core/Handlers.h"
#include "platform/base/time/Clock.h"
#include "platform/windows/input/DoubleClick.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/tabs/panes/PaneParts.h"
#include "uilib/tabs/panes/outlook/OutlookBar.h"
#include "uilib/tabs/panes/outlook/OutlookBarPane.h"
#include "uilib/tabs/panes/outlook/OutlookButton.h"
#include "uilib/tabs/panes/outlook/OutlookOptionsDlg.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/buttons/CustomizeButton.h"

IMPLEMENT_DYNCREATE(CZavuOutlookWnd, CZavuBaseTabWnd)

BEGIN_MESSAGE_MAP(CZavuOutlookWnd, CZavuBaseTabWnd)
ON_WM_CREATE()
ON_WM_SIZE()
ON_WM_PAINT()
ON_MESSAGE(WM_PRINTCLIENT, OnPrintClient)
ON_WM_ERASEBKGND()
ON_WM_SETCURSOR()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONUP()
ON_WM_MOUSEMOVE()
ON_WM_CANCELMODE()
ON_COMMAND_RANGE(kShowMoreCommand, kLastCommand, OnToolBarCommand)
ON_UPDATE_COMMAND_UI_RANGE(kShowMoreCommand, kLastCommand, OnUpdateToolBarCommand)
END_MESSAGE_MAP()

namespace {

constexpr int kScrollRepeatPeriod = 100;
// Pixels per frame and milliseconds between frames: for a page 300 high the slide takes 10 steps,
// with 100 ms of pauses.
constexpr int kSlideStep = 30;
constexpr DWORD kSlidePause = 10;

void SetScrollButtonState(CZavuButton& button, int glyph, bool shown, bool enabled) {
    button.ShowWindow(shown ? SW_SHOWNOACTIVATE : SW_HIDE);
    button.EnableWindow(enabled);
    button.SetStdImage(glyph, enabled ? CZavuMenuImages::kBlack : CZavuMenuImages::kGray);
    button.Invalidate();
}

}  // namespace

CZavuOutlookWnd::CZavuOutlookWnd() {
    m_bActivateOnMouseUp = true;
    m_bTabSwap = false;
}

CZavuOutlookWnd::~CZavuOutlookWnd() {
    // Done here, while the toolbar, the scroll buttons and this class's message handlers still
    // exist. In a base destructor they would be gone.
    DestroyWindow();
}

BOOL CZavuOutlookWnd::Create(const CRect& rect, CWnd* parent, UINT id) {
    if (!CWnd::Create(nullptr, u"", WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN, rect, parent, id)) {
        return FALSE;
    }
    // RecalcLayout returns at once while m_nTabsHeight is 0, so nothing can be laid out before
    // this.
    SetTabsHeight();
    m_bHotTabHighlight = true;
    return TRUE;
}

int CZavuOutlookWnd::OnCreate(LPCREATESTRUCT create) {
    if (CZavuBaseTabWnd::OnCreate(create) == -1) {
        return -1;
    }
    // Both start hidden and without a size: EnableScrollButtons shows them and LayOutStack places
    // them. They share one id, so OnCommand tells them apart by window handle.
    for (CZavuButton* button : {&m_btnUp, &m_btnDown}) {
        button->Create(u"", WS_CHILD, CRect(), this, kNoBarId);
        button->SetAutorepeatMode(kScrollRepeatPeriod);
    }
    m_btnUp.SetStdImage(CZavuMenuImages::kLargeArrowUp);
    m_btnDown.SetStdImage(CZavuMenuImages::kLargeArrowDown);

    if (!m_wndToolBar.CreateEx(this, TBSTYLE_FLAT, CZavuToolBar::kDefaultStyle, CRect(), AFX_IDW_TOOLBAR)) {
        return -1;
    }
    // The commands of the toolbar's menu are to arrive here, at OnToolBarCommand, and not at a
    // frame window.
    m_wndToolBar.SetOwner(this);
    m_wndToolBar.bRouteCommandsViaFrame = FALSE;
    m_wndToolBar.bDrawButtonBorders = FALSE;
    m_wndToolBar.SetBarStyle(m_wndToolBar.GetBarStyle() & ~(CBRS_GRIPPER | CBRS_BORDER_ANY));
    return 0;
}

// Null before the window exists and whenever the parent is some other kind of window, so callers
// check the result.
CZavuOutlookBar* CZavuOutlookWnd::GetBar() const {
    return m_hWnd ? dynamic_cast<CZavuOutlookBar*>(GetParent()) : nullptr;
}

bool CZavuOutlookWnd::IsNavigationPane() const {
    return GetBar() && GetBar()->IsNavigationPaneMode();
}

// ---- layout ----

void CZavuOutlookWnd::OnSize(UINT, int, int) {
    Default();
    RecalcLayout();
}

// Gives the whole client area to the page and empties the rectangles of all tabs; the layout for
// the mode then carves the buttons out of it. A tab whose rectangle stays empty has no large
// button, and GetSmallButtons and GetTabArea rely on that. If a stack shows no buttons, the page
// keeps all the room. A stack without visible pages hides the window, while a navigation pane
// stays.
void CZavuOutlookWnd::RecalcLayout() {
    if (!m_wndToolBar.m_hWnd || m_nTabsHeight == 0) {
        return;
    }
    CRect area;
    GetClientRect(&area);
    area.DeflateRect(m_nOuterBorder + 1, m_nOuterBorder + 1);
    m_rectPage = area;
    m_rectCaption.SetRectEmpty();
    m_rectSplitter.SetRectEmpty();
    for (const auto& tab : m_Tabs) {
        tab->m_rect.SetRectEmpty();
    }
    // Ends a press in progress before the button is moved or covered.
    m_btnUp.SendMessage(WM_CANCELMODE);
    m_btnDown.SendMessage(WM_CANCELMODE);

    const bool isNavigationPane = IsNavigationPane();
    if (isNavigationPane) {
        LayOutNavigationPane(area);
    } else if (ShowsButtons()) {
        LayOutStack(area);
    }
    m_wndToolBar.ShowWindow(isNavigationPane ? SW_SHOWNOACTIVATE : SW_HIDE);
    PlacePages();
    ShowWindow(isNavigationPane || GetVisibleTabCount() > 0 ? SW_SHOWNOACTIVATE : SW_HIDE);
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_FRAME);
}

// PlacePages passes the flag on to each pane for the time of its resize. The scoped value resets
// it even when RecalcLayout returns early.
void CZavuOutlookWnd::RecalcLayoutOfPagesOnly() {
    const CZavuScopedValue onlyPlace(m_bOnlyPlacePages, true);
    RecalcLayout();
}

// Stacks the buttons from the top down to the active one, leaves the page its room, and puts the
// others below. With area from 1 to 301, buttons 20 high, three visible pages and the second open,
// the first two buttons take 1 to 21 and 21 to 41. One button follows, so the page ends at 301 -
// 20 = 281, and the last button takes 282 to 302.
void CZavuOutlookWnd::LayOutStack(const CRect& area) {
    const int height = m_nTabsHeight;
    const auto placeScrollButton = [&](CZavuButton& button, int top) {
        button.SetWindowPos(nullptr, area.right + 1 - height, top, height, height, kPlaceOnly);
    };
    m_rectPage.DeflateRect(0, 1);
    int y = area.top;
    int following = GetVisibleTabCount();
    bool followsPage = false;
    for (int tab = 0; tab < GetTabCount(); ++tab) {
        if (!IsTabVisible(tab)) {
            continue;
        }
        --following;
        const bool isActive = tab == m_nActiveTab;
        // The up button lies at the end of the open page's button, the down button at the end of
        // the next visible one. Those two are shortened by the square that the scroll button
        // takes.
        const bool hasScrollButton = m_bScrollButtons && (isActive || followsPage);
        InfoOf(tab)->m_rect.SetRect(area.left, y, area.right + 1 - (hasScrollButton ? height : 0), y + height);
        if (hasScrollButton) {
            placeScrollButton(isActive ? m_btnUp : m_btnDown, y);
        }
        y += height;
        if (isActive) {
            m_rectPage.top = y;
            m_rectPage.bottom = area.bottom - height * following;
            y = m_rectPage.bottom + 1;
        }
        followsPage = isActive;
    }
    // Under the last page the scroll button has a row of its own.
    if (m_bScrollButtons && followsPage) {
        m_rectPage.bottom -= height;
        placeScrollButton(m_btnDown, m_rectPage.bottom + 1);
    }
}

// Works from the bottom up: toolbar, large buttons, splitter, page. A wish of -1, or for more than
// there are, becomes the number of visible pages. In an area 400 high, with buttons and toolbar 30
// high each, (400 - 30 - 30) / 60 = 5 large buttons fit, so they take about half the height at
// most. Of 8 visible pages the other 3 go to the toolbar. With the area ending at 401, the buttons
// start at 401 - 30 - 150 = 221.
void CZavuOutlookWnd::LayOutNavigationPane(const CRect& area) {
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    const int height = m_nTabsHeight;
    const int visible = GetVisibleTabCount();
    const int toolBarHeight = CZavuOutlookBarToolBar::GetHeightFor(GetToolBarImageSize());
    if (m_nLargeButtons == -1 || m_nLargeButtons > visible) {
        m_nLargeButtons = visible;
    }
    m_nLargeButtonsThatFit = std::clamp((area.Height() - height - toolBarHeight) / (2 * height), 0, visible);
    // The user's wish in m_nLargeButtons is kept when there is too little room, so the buttons
    // return once the window grows.
    int large = std::min(m_nLargeButtonsThatFit, m_nLargeButtons);

    m_rectPage.top += look.IsOutlookBarSplitterVisible(this) ? GlobalData().Scale(3) : 0;
    if (m_bShowCaption) {
        const int text = look.IsLargeCaptionFont() ? GlobalData().nTextHeightLarge : GlobalData().nTextHeightHorz;
        m_rectCaption.SetRect(area.left, m_rectPage.top, area.right,
                              area.top + text + 2 * GlobalData().Scale(kTextMargin));
        m_rectPage.top = m_rectCaption.bottom;
    }
    int y = area.bottom - toolBarHeight - height * large;
    m_rectSplitter.SetRect(area.left, y - GlobalData().Scale(look.GetOutlookBarSplitterSize()), area.right, y);
    m_rectPage.bottom = m_rectSplitter.top;
    for (const auto& tab : m_Tabs) {
        // Visibility is tested first, so that a hidden page uses up none of the large buttons.
        // Pages after the count runs out keep an empty rectangle and become small buttons.
        if (tab->m_bVisible && large-- > 0 && ShowsButtons()) {
            tab->m_rect.SetRect(area.left, y, area.right + 1, y + height);
            y += height;
        }
    }

    m_wndToolBar.SetBarRect(CRect(area.left, area.bottom - toolBarHeight, area.right, area.bottom));
    // A click on a small button ends here, and that button should outlive it.
    if (m_wndToolBar.GetCount() == 0 || GetSmallButtons() != m_SmallButtons) {
        RebuildToolBar();
    }
}

// Places the windows of all visible pages, not just the open one. In a window too small for its
// buttons the page shrinks to nothing instead of getting a negative size.
void CZavuOutlookWnd::PlacePages() {
    m_rectPage.bottom = std::max(m_rectPage.bottom, m_rectPage.top);
    m_rectPage.right = std::max(m_rectPage.right, m_rectPage.left);
    for (int tab = 0; tab < GetTabCount(); ++tab) {
        CWnd* const window = IsTabVisible(tab) ? GetTabWnd(tab) : nullptr;
        if (!window || !window->m_hWnd) {
            continue;
        }
        // A page may sit in a wrapper. The wrapper is what moves, but the settings belong to the
        // pane inside and must be there before the resize reaches it.
        auto* const page = dynamic_cast<CZavuOutlookBarPane*>(GetTabWndNoWrapper(tab));
        if (page) {
            page->nMaxStretchLength = m_rectPage.Height();
            page->m_bOnlyPlaceOnSize = m_bOnlyPlacePages;
        }
        window->SetWindowPos(nullptr, m_rectPage.left, m_rectPage.top, m_rectPage.Width(), m_rectPage.Height(),
                             kPlaceOnly);
        if (page) {
            page->m_bOnlyPlaceOnSize = false;
        }
    }
}

// Buttons that touch one another from the first one on form the top area; those beyond the gap
// that the page leaves form the bottom one. Buttons at 1 to 21, 21 to 41 and 282 to 302 give 1 to
// 41 and 282 to 302. In a navigation pane they all touch, so the bottom area is empty. The results
// are in screen coordinates.
void CZavuOutlookWnd::GetTabArea(CRect& top, CRect& bottom) const {
    top.SetRectEmpty();
    bottom.SetRectEmpty();
    for (const auto& tab : m_Tabs) {
        if (!tab->m_rect.IsRectEmpty()) {
            CRect& area = top.IsRectEmpty() || tab->m_rect.top == top.bottom ? top : bottom;
            area |= tab->m_rect;
        }
    }
    ClientToScreen(&top);
    ClientToScreen(&bottom);
}

BOOL CZavuOutlookWnd::IsPtInTabArea(CPoint point) const {
    CRect top;
    CRect bottom;
    GetTabArea(top, bottom);
    ScreenToClient(&top);
    ScreenToClient(&bottom);
    return top.PtInRect(point) || bottom.PtInRect(point);
}

void CZavuOutlookWnd::EnableScrollButtons(BOOL enable, BOOL up, BOOL down) {
    const bool isEnabled = enable && !IsNavigationPane();
    // The flag is kept even before the window exists. Later only a change of it needs a new
    // layout, since the arrows can turn gray without anything moving.
    const bool changes = std::exchange(m_bScrollButtons, isEnabled) != isEnabled;
    if (!m_btnDown.m_hWnd) {
        return;
    }
    SetScrollButtonState(m_btnUp, CZavuMenuImages::kLargeArrowUp, isEnabled, up);
    SetScrollButtonState(m_btnDown, CZavuMenuImages::kLargeArrowDown, isEnabled, down);
    if (changes) {
        RecalcLayout();
    }
}

// ---- the toolbar ----

BOOL CZavuOutlookWnd::SetToolBarImageList(const CImageList& images) {
    const BOOL copied = CopyImageList(images, m_ToolBarImages);
    // SmallButton compares image indices, not the lists they point into, so new images alone would
    // go unnoticed. An empty toolbar makes the layout rebuild it.
    m_wndToolBar.RemoveAllButtons();
    RecalcLayout();
    return copied;
}

// The toolbar's own images decide, then those of the large buttons; without a height from either
// it is 16 by 16, scaled.
CSize CZavuOutlookWnd::GetToolBarImageSize() const {
    const CSize size = m_ToolBarImages.GetSafeHandle() ? ImageSizeOf(m_ToolBarImages) : GetImageSize();
    return size.cy > 0 ? size : CSize(GlobalData().Scale(16), GlobalData().Scale(16));
}

// Depends on the rectangles of the last layout: a visible page with an empty one needs a small
// button.
std::vector<CZavuOutlookWnd::SmallButton> CZavuOutlookWnd::GetSmallButtons() const {
    std::vector<SmallButton> buttons;
    for (int tab = 0; tab < GetTabCount(); ++tab) {
        if (IsTabVisible(tab) && InfoOf(tab)->m_rect.IsRectEmpty()) {
            buttons.push_back({tab, InfoOf(tab)->GetLabel(), GetTabIcon(tab), GetTabHicon(tab)});
        }
    }
    return buttons;
}

void CZavuOutlookWnd::RebuildToolBar() {
    if (!IsNavigationPane()) {
        return;
    }
    // Kept for LayOutNavigationPane, which rebuilds the toolbar only when a new list differs from
    // this one.
    m_SmallButtons = GetSmallButtons();
    m_wndToolBar.Reset(GetToolBarImageSize());
    for (const SmallButton& button : m_SmallButtons) {
        AddSmallButton(button);
    }
    m_wndToolBar.AdjustLocations();
    m_wndToolBar.Invalidate();
}

// The toolbar's own images come first, then the page's icon, then the images of the large buttons.
// If the chosen list yields no icon, the page's icon is used after all. An extracted icon belongs
// to this method and is destroyed at the end, so the toolbar must not depend on that handle.
void CZavuOutlookWnd::AddSmallButton(const SmallButton& button) {
    CImageList* const images = m_ToolBarImages.GetSafeHandle() ? &m_ToolBarImages
                               : button.icon                   ? nullptr
                                                               : GetImageList();
    const HICON extracted = images && button.image >= 0 ? images->ExtractIcon(button.image) : nullptr;
    m_wndToolBar.AddPageButton(button.tab, button.label, extracted ? extracted : button.icon, m_bToolBarAlphaIcons);
    if (extracted) {
        ::DestroyIcon(extracted);
    }
}

void CZavuOutlookWnd::SetLargeButtonCount(int count) {
    // Anything below -1 also means all. Too high a count is cut to the number of visible pages by
    // the layout.
    m_nLargeButtons = std::max(count, -1);
    RecalcLayoutOfPagesOnly();
}

void CZavuOutlookWnd::ShowOptionsDialog() {
    if (CZavuOutlookOptionsDlg(this).DoModal() == IDOK) {
        RecalcLayoutOfPagesOnly();
    }
}

void CZavuOutlookWnd::OnToolBarCommand(UINT command) {
    if (command == kShowMoreCommand) {
        ShowMoreButtons();
    } else if (command == kShowFewerCommand) {
        ShowFewerButtons();
    } else if (command == kOptionsCommand) {
        ShowOptionsDialog();
    }
}

void CZavuOutlookWnd::OnUpdateToolBarCommand(CCmdUI* ui) {
    if (ui->m_nID == kShowMoreCommand) {
        ui->Enable(CanShowMoreButtons());
    } else if (ui->m_nID == kShowFewerCommand) {
        ui->Enable(CanShowFewerButtons());
    }
}

BOOL CZavuOutlookWnd::OnCommand(WPARAM wParam, LPARAM lParam) {
    const auto sender = reinterpret_cast<HWND>(lParam);
    if (!GetBar() || !sender || (sender != m_btnUp.m_hWnd && sender != m_btnDown.m_hWnd)) {
        return CZavuBaseTabWnd::OnCommand(wParam, lParam);
    }
    // Scrolling runs the bar's code, which may destroy this window. If it disables the pressed
    // button because the end is reached, the keyboard must move here, or it would stay with a
    // disabled window.
    const CZavuWeakPtr alive(this);
    GetBar()->OnScroll(sender == m_btnDown.m_hWnd);
    if (alive && !::IsWindowEnabled(sender)) {
        SetFocus();
    }
    return TRUE;
}

// ---- changing the page ----

BOOL CZavuOutlookWnd::SetActiveTab(int tab) {
    if (!InfoOf(tab) || tab == m_nActiveTab) {
        return InfoOf(tab) != nullptr;
    }
    const CZavuWeakPtr alive(this);
    if (FireChangingActiveTab(tab) || !alive || !InfoOf(tab)) {
        return FALSE;
    }
    CWnd* const former = GetActiveWnd();
    const bool slides = former && WantsAnimation(tab);
    // For a slide the former page has to stay visible until it is pushed shut, so it is hidden
    // only afterwards.
    if (!slides) {
        HideWindowsBeside(tab);
    }
    const int formerTab = std::exchange(m_nActiveTab, tab);
    const CZavuWeakPtr<CWnd> page = GetActiveWnd();
    if (!page) {
        return FALSE;
    }
    if (slides) {
        SlideToPage(formerTab, *former);
        former->ShowWindow(SW_HIDE);
    }
    RecalcLayout();
    if (slides && GetBar()) {
        GetBar()->OnAfterAnimation(tab);
    }
    if (alive && page) {
        ShowPage(*page);
    }
    // The first page to open takes the keyboard only if this window has it, so that filling the
    // window does not draw the focus away from elsewhere.
    if (alive && page && (formerTab != -1 || GetFocus() == this)) {
        PassActivationTo(page);
    }
    return TRUE;
}

bool CZavuOutlookWnd::WantsAnimation(int tab) {
    // A button that is pressed and hot, or was just released so, is a click.
    const bool isClick = m_nHighlightedTab == tab && (m_nPressedTab == tab || IsUserActivation());
    // The bar comes last, so it is asked only about a slide that nothing else prevents.
    return isClick && m_bAnimation && !IsNavigationPane() && !GlobalData().bIsRemoteSession &&
           (!GetBar() || GetBar()->OnBeforeAnimation(tab));
}

void CZavuOutlookWnd::ShowPage(CWnd& page) {
    page.ShowWindow(SW_SHOW);
    page.BringWindowToTop();
    {
        // A change of size makes the page lay itself out, now that it is seen.
        const CZavuScopedValue suspended(CZavuDockManager::bDisableRecalcLayout, TRUE);
        // PlacePages has already given the page its size, and setting the same size again would
        // bring no WM_SIZE. One pixel wider and back makes two real changes.
        page.SetWindowPos(nullptr, 0, 0, m_rectPage.Width() + 1, m_rectPage.Height(), kSizeOnly);
        page.SetWindowPos(nullptr, 0, 0, m_rectPage.Width(), m_rectPage.Height(), kSizeOnly);
    }
    if (GetBar()) {
        GetBar()->OnActiveTabLabel(InfoOf(m_nActiveTab)->GetLabel(), true);
    }
    RedrawNow();
}

// Expects m_nActiveTab to be the new page already, while the rectangles are still those of the
// former layout. From page 1 back to page 0, with the page from 41 to 281, 240 / 30 = 8 steps move
// its top down to 281 and the button of page 1 from 21 to 261. Towards a later page the bottom
// edge moves up instead. A remainder below 30 pixels is left to the RecalcLayout that follows.
void CZavuOutlookWnd::SlideToPage(int formerTab, CWnd& former) {
    const bool hadScrollButtons = std::exchange(m_bScrollButtons, false);
    m_btnUp.ShowWindow(SW_HIDE);
    m_btnDown.ShowWindow(SW_HIDE);
    for (const auto& tab : m_Tabs) {
        // With the scroll buttons gone, the page buttons reach over their place; empty rectangles
        // must stay empty.
        tab->m_rect.right = tab->m_rect.IsRectEmpty() ? tab->m_rect.right : m_rectPage.right + 1;
    }

    // The buttons between the two pages push the former one shut.
    const CZavuScopedValue suspended(CZavuDockManager::bDisableRecalcLayout, TRUE);
    const int step = m_nActiveTab < formerTab ? kSlideStep : -kSlideStep;
    for (int steps = m_rectPage.Height() / kSlideStep; steps > 0; --steps) {
        (step > 0 ? m_rectPage.top : m_rectPage.bottom) += step;
        for (int tab = std::min(formerTab, m_nActiveTab) + 1; tab <= std::max(formerTab, m_nActiveTab); ++tab) {
            InfoOf(tab)->m_rect.OffsetRect(0, step);
        }
        former.SetWindowPos(nullptr, m_rectPage.left, m_rectPage.top, m_rectPage.Width(), m_rectPage.Height(),
                            kPlaceOnly);
        // No messages are handled during the loop, so each frame has to be painted at once.
        RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ALLCHILDREN | RDW_UPDATENOW);
        ::Sleep(kSlidePause);
    }
    EnableScrollButtons(hadScrollButtons, m_btnUp.IsWindowEnabled(), m_btnDown.IsWindowEnabled());
}

bool CZavuOutlookWnd::OpenOptionsMenu() {
    return IsNavigationPane() && m_wndToolBar.pChevron && m_wndToolBar.DropDownMenu(m_wndToolBar.pChevron);
}

BOOL CZavuOutlookWnd::PreTranslateMessage(MSG* message) {
    // IsLatePress comes first because it also records the presses that it lets through.
    return IsLatePress(*message) || TranslatePageKey(*message) || CZavuBaseTabWnd::PreTranslateMessage(message);
}

bool CZavuOutlookWnd::IsLatePress(const MSG& message) {
    if (windows::PressOf(message.message) != WM_LBUTTONDOWN) {
        return false;
    }
    // If the first press on a page's button opens a page under the cursor, a quick second one
    // lands on that page and is late. The record then keeps the second one's time and place, so a
    // third is measured from there.
    const MSG former = std::exchange(m_LastPress, message);
    const bool isLate = former.hwnd == m_hWnd && message.hwnd != m_hWnd &&
                        windows::AreDoubleClick(former.time, former.pt, message.time, message.pt);
    if (isLate) {
        m_LastPress.hwnd = m_hWnd;  // a third one was meant for the same button
    }
    return isLate;
}

bool CZavuOutlookWnd::TranslatePageKey(const MSG& message) {
    if (message.message != WM_KEYDOWN || (message.wParam != VK_PRIOR && message.wParam != VK_NEXT) ||
        ::GetKeyState(VK_CONTROL) >= 0) {
        return false;
    }
    const int step = message.wParam == VK_PRIOR ? -1 : 1;
    int tab = m_nActiveTab + step;
    // Skips hidden pages: from page 1 with page 2 hidden, Page Down goes to 3. Beyond either end
    // InfoOf gives null and the search stops, so it does not wrap around, but the key counts as
    // handled.
    while (InfoOf(tab) && !IsTabVisible(tab)) {
        tab += step;
    }
    if (ActivateForUser(tab)) {
        FireChangeActiveTab(tab);
    }
    return true;
}

DWORD CZavuOutlookWnd::OnDragOver(COleDataObject* data, DWORD keys, CPoint point) {
    const int tab = GetTabFromPoint(point);
    if (tab < 0 || !dynamic_cast<CZavuOutlookButton*>(CZavuToolbarButton::CreateFromOleData(data).get())) {
        return DROPEFFECT_NONE;
    }
    // Repeated moves over the same button cost little, as SetActiveTab returns early for the open
    // page.
    SetActiveTab(tab);
    return keys & MK_CONTROL ? DROPEFFECT_COPY : DROPEFFECT_MOVE;
}

// ---- the splitter ----

BOOL CZavuOutlookWnd::OnSetCursor(CWnd* window, UINT hitCode, UINT message) {
    const CPoint point = CursorIn(*this);
    if (m_rectSplitter.PtInRect(point)) {
        ::SetCursor(::LoadCursor(nullptr, IDC_SIZENS));
    } else if (GetTabFromPoint(point) >= 0 && !HasLoneTab()) {
        ::SetCursor(GlobalData().GetHandCursor());
    } else {
        return CZavuBaseTabWnd::OnSetCursor(window, hitCode, message);
    }
    return TRUE;
}

void CZavuOutlookWnd::OnLButtonDown(UINT keys, CPoint point) {
    if (m_rectSplitter.PtInRect(point)) {
        m_bDraggingSplitter = true;
        m_press.Begin(*this);
    } else {
        CZavuBaseTabWnd::OnLButtonDown(keys, point);
    }
}

void CZavuOutlookWnd::OnMouseMove(UINT keys, CPoint point) {
    if (!m_bDraggingSplitter) {
        CZavuBaseTabWnd::OnMouseMove(keys, point);
        return;
    }
    // Whole rows only, since the division drops the rest. With the splitter at 221, rows of 30 and
    // 5 large buttons, dragging down to 255 gives -34 / 30 = -1 and leaves 4; a move of 29 pixels
    // changes nothing.
    const int rows = m_nTabsHeight > 0 && m_nLargeButtons >= 0 ? (m_rectSplitter.top - point.y) / m_nTabsHeight : 0;
    const int count = std::clamp(GetShownLargeButtonCount() + rows, 0, m_nLargeButtonsThatFit);
    if (rows != 0 && count != GetShownLargeButtonCount()) {
        SetLargeButtonCount(count);
        // The layout has moved the splitter by a full row, so the cursor is put back on its middle
        // and the next move is measured from there.
        point.y = m_rectSplitter.CenterPoint().y;
        ClientToScreen(&point);
        ::SetCursorPos(point.x, point.y);
    }
}

void CZavuOutlookWnd::OnLButtonUp(UINT keys, CPoint point) {
    m_bDraggingSplitter = false;
    CZavuBaseTabWnd::OnLButtonUp(keys, point);
}

void CZavuOutlookWnd::OnCancelMode() {
    // A drag can also end without a button release, and a flag left set would make later mouse
    // moves go on resizing.
    m_bDraggingSplitter = false;
    CZavuBaseTabWnd::OnCancelMode();
}
