// Where the strip, its buttons, the tabs and their windows go.

#include <algorithm>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/tabs/TabWnd.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"

namespace {

int ResizeBarWidth() {
    return GlobalData().Scale(5);
}

int ButtonGap() {
    return GlobalData().Scale(3);
}

/// Tabs are this much lower than the strip.
int TabInset() {
    return GlobalData().Scale(2);
}

int TabCloseSize() {
    // Images 16 high on an unscaled display make a button of 22.
    return CZavuMenuImages::Size().cy + GlobalData().Scale(6);
}

/// A slanted tab begins this much less than its height inside the one before it.
constexpr int kSlantGap = 5;
// Plays the same part for rounded tabs, but GetOverlap takes it from the full height of the strip.
constexpr int kRoundedGap = 9;

}  // namespace

// ---- the height of the strip ----

void CZavuTabWnd::CreateFlatFonts() {
    LOGFONT regular{};
    GlobalData().fontRegular.GetLogFont(&regular);
    LOGFONT font{};
    font.lfHeight = regular.lfHeight;
    font.lfCharSet = regular.lfCharSet;
    font.lfQuality = CLEARTYPE_QUALITY;
    std::ranges::copy(u"Arial", font.lfFaceName);

    CClientDC dc(m_hWnd ? this : nullptr);
    // Looks for the largest size, from that of the regular font downwards, whose text and inset
    // fit into the strip. The height moves towards 0 from either sign, so -12 is followed by -11
    // and 12 by 11. Reaching 0 ends the search even if nothing fits.
    for (;; font.lfHeight += font.lfHeight < 0 ? 1 : -1) {
        m_fontFlat.DeleteObject();
        m_fontFlat.CreateFontIndirect(&font);
        CFont* const former = dc.SelectObject(&m_fontFlat);
        TEXTMETRIC metrics{};
        dc.GetTextMetrics(&metrics);
        // The font has to leave the DC before the next round deletes it.
        dc.SelectObject(former);
        if (metrics.tmHeight + TabInset() <= m_nTabsHeight || font.lfHeight == 0) {
            break;
        }
    }
    // The bold font takes over the height that was found and is not measured again.
    font.lfWeight = FW_BOLD;
    m_fontFlatBold.DeleteObject();
    m_fontFlatBold.CreateFontIndirect(&font);
}

void CZavuTabWnd::SetTabsHeight() {
    const int extra = GlobalData().Scale(Look()->GetTabExtraHeight(this));
    if (IsFlatTab() && !GetCustomFont()) {
        // Flat strips are as high as a horizontal scroll bar plus the inset, since they may share
        // their room with one. The height must be set before CreateFlatFonts, which fits the fonts
        // to it.
        m_nTabsHeight = TabInset() + ::GetSystemMetrics(SM_CYHSCROLL) + extra;
        CreateFlatFonts();
    } else if (IsSlantStyle() || IsLabelOnlyStyle()) {
        int margin = 0;
        const int text = GetTabTextHeight(margin);
        m_nTabsHeight = std::max(GetHeightForImages(), text - margin + GlobalData().Scale(6) + extra);
    } else {
        CZavuBaseTabWnd::SetTabsHeight();
        m_nTabsHeight += extra;
    }
}

bool CZavuTabWnd::IsStripHidden() const {
    return (m_bHideSingleTab && GetVisibleTabCount() < 2) || (m_bHideNoTabs && GetVisibleTabCount() == 0);
}

int CZavuTabWnd::GetTabsHeight() const {
    // With a shared scroll bar the strip keeps its height when its tabs are hidden, because the
    // bar then fills it.
    return !m_bSharedScrollBar && IsStripHidden() ? 0 : m_nTabsHeight;
}

int CZavuTabWnd::GetMarkerAreaHeight() {
    int margin = 0;
    return IsLabelOnlyStyle() ? GetTabTextHeight(margin) : 0;
}

void CZavuTabWnd::GetTabArea(CRect& top, CRect& bottom) const {
    // One of the two results is always empty, depending on the side the strip is on.
    top = IsAtTop() ? m_rectTabArea : CRect();
    bottom = IsAtTop() ? CRect() : m_rectTabArea;
}

// ---- the parts of the window ----

CRect CZavuTabWnd::CutOffResizeBar() {
    CRect client;
    GetClientRect(&client);
    m_rectResizeBar = m_nResizeMode == ResizeNone ? CRect() : client;
    if (m_nResizeMode == ResizeRightEdge) {
        // One more pixel than the bar is taken from the client area, as a gap. Of a width of 200,
        // a bar of 5 takes 195 to 200 and the rest ends at 194.
        m_rectResizeBar.left = client.right - ResizeBarWidth();
        client.right -= ResizeBarWidth() + 1;
    } else if (m_nResizeMode == ResizeBottomEdge) {
        m_rectResizeBar.top = client.bottom - ResizeBarWidth();
        client.bottom -= ResizeBarWidth() + 1;
    }
    return client;
}

int CZavuTabWnd::GetButtonWidth() const {
    const int width = CZavuMenuImages::Size().cx + GlobalData().Scale(4) + Look()->GetButtonExtraBorder().cx;
    // Buttons beside other than flat tabs may not be higher than the strip allows, and their width
    // is also their height. The outer limit keeps the result from turning negative when the strip
    // has no height.
    return IsFlatTab() ? width
                       : std::max(0, std::min(GetTabsHeight() - GlobalData().Scale(4), width + GlobalData().Scale(2)));
}

bool CZavuTabWnd::IsButtonShown(const CZavuTabButton* button) const {
    // The strip's close button gives way when the tabs carry their own.
    if (button == &m_btnClose) {
        return m_bShowButtons && m_bCloseButton && !IsTabCloseButton();
    }
    // With the menu enabled, tabs that do not fit are reached through it, so the button at the
    // front of the list is not needed.
    return m_bShowButtons && !(m_bActiveTabsMenu && button == m_Buttons.front());
}

int CZavuTabWnd::GetButtonsWidth() const {
    const auto count = std::ranges::count_if(m_Buttons, [this](const auto* button) { return IsButtonShown(button); });
    return IsStripHidden() ? 0 : (GetButtonWidth() + ButtonGap()) * static_cast<int>(count);
}

void CZavuTabWnd::PlaceStrip(const CRect& client) {
    CRect& area = m_rectTabArea;
    // RecalcLayout has already set the left and right ends of the area; here it gets its height
    // and gives up the room of the buttons.
    if (IsAtTop()) {
        area.bottom = client.top + GetTabsHeight();
    } else {
        area.top = client.bottom - GetTabsHeight();
    }
    if (!m_bScrollButtons) {
        return;
    }
    const int width = GetButtonWidth();
    area.right -= GetButtonsWidth();
    if (ScrollsByTab() && !m_bActiveTabsMenu && m_bShowButtons) {
        // The room for all buttons was taken from the right, but one of them stands to the left of
        // the tabs, so the area moves over by its width. With three buttons of 20 and gaps of 3,
        // an area of 0 to 400 becomes 0 to 331 and then 20 to 351.
        area.OffsetRect(width, 0);
    }
    RepositionButtons(area.right + 1, area.CenterPoint().y - width / 2, width, width, IsStripHidden(), ButtonGap());
}

void CZavuTabWnd::PlaceFlatStrip(const CRect& client) {
    CRect& area = m_rectTabArea;
    const int border = GetTabBorderSize();
    const int inset = std::max(0, border - 1);
    area.top = IsAtTop() ? client.top + inset : client.bottom - inset - GetTabsHeight();
    area.bottom = area.top + GetTabsHeight();
    // Flat strips have their buttons on the left, so the tabs begin after them.
    area.DeflateRect(GetButtonsWidth() + 1, 0, 1, 0);
    // If the buttons leave nothing for the tabs, the area is reset to the client's width without
    // regard to them.
    if (area.right < area.left) {
        const int margin = border < 1 ? 0 : border + 1;
        area.left = client.left + margin;
        area.right = client.right - margin;
    }
    const int width = GetButtonWidth();
    // A window too low for the strip gets a tab area without width and buttons without height.
    const bool isTooLow = client.Height() < area.Height() + border;
    if (isTooLow) {
        area.left = area.right = 0;
    }
    RepositionButtons(client.left + border + 1, area.top + std::max(0, (area.Height() - width) / 2), width,
                      isTooLow ? 0 : width, IsStripHidden(), ButtonGap());
}

void CZavuTabWnd::RepositionButtons(int x, int y, int width, int height, BOOL hide, int gap) {
    for (CZavuTabButton* const button : m_Buttons) {
        CRect place;
        if (!hide && IsButtonShown(button)) {
            // This button goes directly before the tab area and does not move the others along.
            // The area must therefore have its final left end before this is called.
            const bool isBeforeTabs = ScrollsByTab() && button == m_Buttons.front();
            place = CRect(CPoint(isBeforeTabs ? m_rectTabArea.left - width - 1 : x, y), CSize(width, height));
            x += isBeforeTabs ? 0 : width + gap;
        }
        // A button that is not shown is given an empty rectangle, which also overwrites its former
        // place.
        button->Place(place);
    }
}

void CZavuTabWnd::PlaceWindowArea(const CRect& client) {
    const int border = GetTabBorderSize();
    // Starts from the whole client area. The edge next to the strip is then set from
    // m_rectTabArea, so the strip has to be placed first.
    CRect& area = m_rectWndArea = client;
    if (border > 0) {
        area.DeflateRect(border + 1, border + 1);
    } else if (IsFlatTab()) {
        area.DeflateRect(1, 1, 0, 1);
    }
    const int gap = border + GetMarkerAreaHeight();
    if (IsAtTop()) {
        area.top = m_rectTabArea.bottom + gap;
    } else {
        area.bottom = m_rectTabArea.top - (IsFlatTab() ? 0 : gap);
    }
}

void CZavuTabWnd::PlaceWindows() {
    // A copy, because sizing a window can lead back here and change the member during the loop.
    const CRect area = m_rectWndArea;
    // By index: a window that is sized may change the tabs.
    for (int index = 0; InfoOf(index); ++index) {
        CZavuTabInfo& tab = *InfoOf(index);
        // A hidden window that somebody else has moved is put back when its tab is activated.
        const bool isPlaced = tab.m_rectWindow == area && index != m_nActiveTab && m_bManageVisibility;
        // Windows that already have this rectangle are passed over, except for the active one,
        // which is always placed again. If this class does not manage visibility, all of them are.
        if (tab.m_bVisible && !isPlaced && tab.HasWindow()) {
            // Recorded before the window is sized, so a nested call sees it as placed.
            tab.m_rectWindow = area;
            tab.m_pWnd->SetWindowPos(nullptr, area.left, area.top, area.Width(), area.Height(),
                                     SWP_NOZORDER | SWP_NOACTIVATE);
        }
    }
}

void CZavuTabWnd::RecalcLayout() {
    if (!m_hWnd) {
        return;
    }
    // Each step uses what the one before has left: the resize bar is cut off, the strip is placed,
    // the windows get the rest, and the tabs are lined up last.
    const CRect client = CutOffResizeBar();
    m_rectTabArea = client;
    m_rectTabArea.DeflateRect(GlobalData().Scale(Look()->GetTabsAreaIndent(this)), 0);
    if (IsFlatTab()) {
        PlaceFlatStrip(client);
    } else {
        PlaceStrip(client);
    }
    // Taken while the tab area still has its full width, because RepositionScrollBar below
    // shortens the area to make room for the bar.
    m_nScrollBarRight = m_rectTabArea.right - ::GetSystemMetrics(SM_CXVSCROLL);
    PlaceWindowArea(client);
    if (m_bAutoSize) {
        PlaceWindows();
    }
    RepositionScrollBar();
    AdjustTabs();
    // An order of display is only needed while some tabs do not fit. Once all do, it is dropped
    // and the tabs are lined up again in their own order.
    if (!m_bTabsHidden && !m_DisplayOrder.empty()) {
        m_DisplayOrder.clear();
        AdjustTabs();
    }
    // Needs the total width that AdjustTabs has just worked out.
    AdjustTabsScroll();
    // Painting is left to the message loop, so that a hundred insertions are painted once.
    Invalidate();
}

void CZavuTabWnd::OnSize(UINT kind, int width, int height) {
    CZavuBaseTabWnd::OnSize(kind, width, height);
    const int smallest = 2 * ::GetSystemMetrics(SM_CXHSCROLL);
    const int available = width - 4 * ::GetSystemMetrics(SM_CXVSCROLL) - 2 * GetTabBorderSize();
    // The shared bar gets half of the room if that is more than the smallest bar, otherwise all of
    // it if that is, otherwise nothing. With a smallest bar of 34, 100 gives 50, 60 gives 60 and
    // 30 gives 0.
    m_nScrollBarWidth = available / 2 > smallest ? available / 2 : available > smallest ? available : 0;
    if (ScrollsByTab()) {
        // The first displayed tab was chosen for the old width. EnsureVisible below scrolls again
        // if the active tab needs it.
        ResetScrolling();
    }
    RecalcLayout();
    EnsureVisible(m_nActiveTab);
    SynchronizeScrollBar();
}

// ---- the tabs ----

int CZavuTabWnd::GetEffectiveCloseMode() const {
    const bool followsMouse = m_nCloseButtonMode == CloseButtonHot || m_nCloseButtonMode == CloseButtonHotWithRoom;
    // In flat strips the button does not follow the mouse but stays on the active tab. Layout code
    // should ask this method and not the member, or flat tabs would be measured for one mode and
    // drawn for another.
    return IsFlatTab() && followsMouse ? CloseButtonActive : m_nCloseButtonMode;
}

int CZavuTabWnd::GetOverlap() const {
    // How far a tab reaches into the one before it. Only rounded tabs and strips that scroll by
    // tab overlap in this sense; flat tabs are widened separately in LineUpTabs.
    return IsRoundedStyle() ? m_nTabsHeight - GlobalData().Scale(kRoundedGap)
           : ScrollsByTab() ? m_rectTabArea.Height() - GlobalData().Scale(kSlantGap)
                            : 0;
}

CRect CZavuTabWnd::GetTabBand() const {
    const int inset = TabInset();
    // Only the top and bottom of the result mean anything. The inset lies on the side away from
    // the windows.
    return {CPoint(0, m_rectTabArea.top + (IsAtTop() ? inset : 0)), CSize(0, m_rectTabArea.Height() - inset)};
}

int CZavuTabWnd::GetSlopesWidth() const {
    const int height = m_rectTabArea.Height();
    // A slanted tab has one slope of its own, and half of its neighbour's reaches over it.
    return IsSlantOverlapStyle() || IsSlantStyle() ? height + height / 2 : IsRoundedStyle() ? height : 0;
}

int CZavuTabWnd::GetNewTabWidth() const {
    // The labels of flat tabs have enough room of their own.
    const int slopes = IsFlatTab() ? m_nTabsHeight / 2 : GetSlopesWidth();
    // Zero without a tab for new ones, so callers can subtract the result unconditionally.
    return m_bNewTab ? m_rectTabArea.Height() - GlobalData().Scale(8) + slopes : 0;
}

// Sets m_nFullWidth, the width at which nothing of a tab is cut off. LineUpTabs and NarrowTabs
// start from it, and NeedsToolTip compares the final rectangle with it.
void CZavuTabWnd::MeasureTabs() {
    const int height = m_rectTabArea.Height();
    const int slopes = GetSlopesWidth();
    const int closeMode = GetEffectiveCloseMode();
    const bool isUpperCase = IsUpperCaseLabels();
    // Flat tabs are measured in bold, so that each can become the active one without moving the others.
    CFont* const regular = IsFlatTab() && !GetCustomFont() && m_fontFlatBold.m_hObject ? &m_fontFlatBold : GetTabFont();
    CFont* const active = UsesBoldFont() ? &GlobalData().fontBold : regular;
    // In slanted strips inactive tabs are measured in the active tab's font too, so activating one
    // does not change its width through the font.
    CFont* const inactive = IsSlantOverlapStyle() || IsSlantStyle() ? active : regular;
    const int margins = GlobalData().Scale(kImageMargin) + 2 * GlobalData().Scale(kTextMargin);

    CClientDC dc(this);
    for (int index = 0; CZavuTabInfo* const tab = InfoOf(index); ++index) {
        // What is visible but not selectable here is measured as the tab for new ones; a hidden
        // tab gets no width.
        if (!tab->IsSelectable()) {
            tab->m_nFullWidth = tab->m_bVisible ? GetNewTabWidth() : 0;
            continue;
        }
        const bool isActive = index == m_nActiveTab;
        const int text = tab->m_bIconOnly ? 0 : tab->GetLabelWidth(dc, isActive ? active : inactive, isUpperCase);
        // Relies on the order of the modes: from CloseButtonHotWithRoom upwards every tab keeps
        // room for a button. In the other modes only the active tab does, so it grows when it is
        // activated.
        const bool hasCloseRoom = closeMode >= CloseButtonHotWithRoom || (isActive && closeMode != CloseButtonNone);
        tab->m_nFullWidth = GetImageWidth(*tab) + text + margins + slopes + (hasCloseRoom ? height - 2 : 0);
        if (hasCloseRoom) {
            // The button stays in the tab's second half.
            const int reach = GetTabBand().Height() / 2 + GetTabCloseInset() + TabCloseSize() / 2;
            // With a band 20 high, no inset and a button of 22, the reach is 10 + 11 = 21, so the
            // tab is at least 46 wide. CalcTabCloseButtonRect gives no button to a tab whose
            // middle it would touch.
            tab->m_nFullWidth = std::max(tab->m_nFullWidth, 2 * (reach + 2));
        }
    }
}

int CZavuTabWnd::LineUpTabs() {
    // Places the tabs side by side at their full widths and returns where the next one would
    // begin. AdjustTabs compares that with the end of the area to learn whether they have to be
    // narrowed.
    const int overlap = GetOverlap();
    const int lastRight = m_rectTabArea.right - GetNewTabWidth();
    const int flatOverlap = IsFlatTab() ? m_nTabsHeight / 2 : 0;
    const int textMargins = 2 * GlobalData().Scale(kTextMargin);
    const bool isCapped = m_bScrollButtons && m_nMaxTabWidth > 0;
    const CRect band = GetTabBand();
    // A scrolled strip begins to the left of its area, so rectangles of tabs can lie partly or
    // wholly outside it.
    int x = m_rectTabArea.left - m_nScrollOffset;
    m_nTotalWidth = 0;
    for (int position = 0; position < std::ssize(m_Tabs); ++position) {
        const int index = GetTabAtPosition(position);
        CZavuTabInfo& tab = *m_Tabs[index];
        const int width = isCapped ? std::min(tab.m_nFullWidth, m_nMaxTabWidth) : tab.m_nFullWidth;
        CRect& rect = tab.m_rect = CRect(x, band.top, x + width, band.bottom);
        if (!tab.m_bVisible) {
            continue;
        }
        // With the menu enabled, a tab that would pass the end is left out instead of being
        // scrolled to. It does not move x, so a shorter one after it may still fit.
        if (m_bActiveTabsMenu && !tab.m_bNewTab && rect.right > lastRight) {
            // The active tab in first place is kept and cut off at the end of the area, as long as
            // there is room for more than its overlap and margins. Otherwise a narrow strip would
            // show no tab at all.
            if (index != m_nActiveTab || position != 0 || m_rectTabArea.right - x < overlap + textMargins) {
                tab.m_nFullWidth = 0;
                rect.SetRectEmpty();
                m_bTabsHidden = true;
                continue;
            }
            rect.right = std::min(rect.right, m_rectTabArea.right);
        }
        // A tab 80 wide with an overlap of 15 puts the next one 66 further on. In the total the
        // first tab counts without an overlap, as there is nothing before it.
        x += rect.Width() + 1 - overlap;
        m_nTotalWidth += rect.Width() + 1 - (position == 0 ? 0 : overlap);
        // Done after x has moved on, so a flat tab reaches over its neighbour without pushing it
        // away.
        rect.right += flatOverlap;
    }
    return x;
}

void CZavuTabWnd::NarrowTabs() {
    // The tab for new ones is not counted, since its width is fixed and is taken off the available
    // room beforehand. Without other tabs the division below would be by zero.
    const int count = GetVisibleTabCount() - HasNewTab();
    if (count == 0) {
        return;
    }
    const int rounding = IsRoundedStyle() ? m_nTabsHeight / 2 : 0;
    const int newTabWidth = std::max(0, GetNewTabWidth() - rounding);
    // However many there are, all of them stay within the strip, and so does the tab for new ones.
    const int available = m_rectTabArea.Width() - newTabWidth - (IsRoundedStyle() ? m_nTabsHeight / 3 : 0);
    // With 300 available for three tabs the limit is 99. If one of them needs only 60, its spare
    // 39 is divided between the other two, which raises their limit by 19 to 118.
    int limit = std::max(0, available / count - (IsRoundedStyle() ? 0 : 1));
    // What short tabs leave of their share goes to the long ones.
    int spare = 0;
    int wideTabs = count;
    for (const auto& tab : m_Tabs) {
        if (tab->IsSelectable() && tab->m_nFullWidth < limit) {
            spare += limit - tab->m_nFullWidth;
            --wideTabs;
        }
    }
    // No tab is longer than its share, so the rectangles from LineUpTabs stay.
    if (wideTabs == 0) {
        return;
    }
    limit += spare / wideTabs;

    const int imageMargin = GlobalData().Scale(kImageMargin);
    const int textMargins = 2 * GlobalData().Scale(kTextMargin);
    const CRect band = GetTabBand();
    int x = m_rectTabArea.left;
    for (int position = 0; position < std::ssize(m_Tabs); ++position) {
        CZavuTabInfo& tab = *m_Tabs[GetTabAtPosition(position)];
        if (!tab.m_bVisible) {
            continue;
        }
        int width = std::min(tab.m_nFullWidth, limit);
        if (tab.m_bNewTab) {
            width = newTabWidth;
        } else if (limit < GetImageWidth(tab) + imageMargin) {
            width = (available + 2 * m_nBorderSize) / count;
        } else if (tab.m_bIconOnly || tab.GetLabel().IsEmpty()) {
            width = GetImageWidth(tab) + textMargins;
        }
        // Rounded tabs are widened by nearly half the strip's height, and the next one starts that
        // much earlier, so neighbours overlap while the sum stays within the area.
        width += IsRoundedStyle() ? rounding - 1 : 0;
        tab.m_rect.SetRect(x, band.top, x + width, band.bottom);
        x += width - rounding + (spare > 0 ? 1 : 0);
    }
}

void CZavuTabWnd::AdjustTabs() {
    // Cleared for each run; LineUpTabs sets it again when it has to leave out a tab.
    m_bTabsHidden = false;
    const bool hasTabs = GetVisibleTabCount() > 0 && !IsStripHidden();
    if (hasTabs) {
        MeasureTabs();
        // Strips with scroll buttons keep the full widths and scroll. Only those without are
        // narrowed, and only if the tabs pass the end of the area.
        if (LineUpTabs() >= m_rectTabArea.right && !m_bScrollButtons) {
            NarrowTabs();
        } else {
            // Lets the strip scroll a little past the last tab, by half its height.
            m_nTotalWidth += m_nTabsHeight / 2;
        }
    }
    const int closeMode = GetEffectiveCloseMode();
    for (int index = 0; CZavuTabInfo* const tab = InfoOf(index); ++index) {
        tab->m_rectClose.SetRectEmpty();
        if (!hasTabs || !tab->m_bVisible) {
            tab->m_rect.SetRectEmpty();
        }
        // Buttons that follow the mouse are not placed here except on the active tab;
        // OnChangeHighlightedTab adds them. Either branch ends in UpdateTabToolRects, so the tools
        // match the new rectangles.
        if (closeMode == CloseButtonAll || (closeMode != CloseButtonNone && index == m_nActiveTab)) {
            CalcTabCloseButtonRect(tab, index);
        } else {
            UpdateTabToolRects(tab, NeedsToolTip(*tab));
        }
    }
}

int CZavuTabWnd::GetTabCloseInset() {
    // The slope of the next tab reaches into the corner of the square.
    const int slope = IsFlatTab() || IsRoundedStyle()           ? m_nTabsHeight / 2
                      : IsSlantOverlapStyle() || IsSlantStyle() ? TabCloseSize() / 2
                                                                : 0;
    // Moves the button away from the right edge of the tab. MeasureTabs counts the same inset, so
    // that the reserved width and the button's place agree.
    return Look()->GetTabStripStartOffset(this) + slope;
}

void CZavuTabWnd::CalcTabCloseButtonRect(CZavuTabInfo* tab, int index) {
    CRect square = tab->m_rect;
    tab->m_rectClose.SetRectEmpty();
    // A tab must be at least one and a half times as wide as it is high: 30 for a height of 20.
    // Narrower ones, and the tab for new ones, have no button.
    if (!square.IsRectEmpty() && 2 * square.Width() >= 3 * square.Height() && !tab->m_bNewTab) {
        const int size = TabCloseSize();
        int room = square.Height() - 2;
        if (IsFlatTab() && !IsAtTop()) {
            --square.top;
        }
        // The button is centred in a square at the right end of the tab and then moved left by the
        // inset.
        square.left = square.right - square.Height();
        if (Look()->IsColoredTab(this, index)) {
            square.top += IsAtTop() ? std::max(GlobalData().Scale(3), square.Height() / 6) : 0;
            room = size;
        }
        // In a tab 30 high the room is 28, and a button of 22 begins 3 below the top: half of 28 -
        // 22 + 2, less 1.
        const CRect button(CPoint(square.CenterPoint().x - GetTabCloseInset() - size / 2,
                                  square.top - 1 + std::max(0, (room - size + 2) / 2)),
                           CSize(size, size));
        // Who clicks on the middle of a tab means the tab.
        if (button.right <= m_rectTabArea.right && button.left > tab->m_rect.CenterPoint().x) {
            tab->m_rectClose = button;
        }
    }
    // Reached without a button as well, so that a tool from an earlier layout does not stay
    // behind.
    UpdateTabToolRects(tab, NeedsToolTip(*tab));
}

bool CZavuTabWnd::NeedsToolTip(const CZavuTabInfo& tab) const {
    const CRect& rect = tab.m_rect;
    // Round tabs that have been narrowed reach into their neighbours.
    const bool isRoundCut = IsRoundedStyle() && !m_bScrollButtons && rect.Width() > tab.m_nFullWidth &&
                            rect.Width() < tab.m_nFullWidth + m_nTabsHeight / 2 - 1;
    // Besides the tabs that always want a tooltip, those get one whose label may be cut: they are
    // narrower than their full width or reach out of the area on either side.
    return tab.m_bAlwaysToolTip || m_bCustomToolTips || isRoundCut || rect.Width() < tab.m_nFullWidth ||
           rect.left < m_rectTabArea.left || rect.right > m_rectTabArea.right;
}

void CZavuTabWnd::UpdateTabToolRects(CZavuTabInfo* tab, BOOL show) {
    CRect label;
    // Tabs that are scrolled out altogether keep their empty tools, so scrolling tells the tooltip of a few tabs only.
    if (show && tab->m_rect.left < m_rectTabArea.right && tab->m_rect.right > m_rectTabArea.left) {
        label = tab->m_rect;
        // The label's tool ends before the close button, so that the two never overlap and each
        // can show its own text.
        if (!tab->m_rectClose.IsRectEmpty()) {
            label.right = tab->m_rectClose.left - 1;
        }
        if (ScrollsByTab() && m_nCloseButtonMode >= CloseButtonHot) {
            // Leaves out the slope at the left, which lies over the tab before.
            label.left += label.Height();
        }
    }
    // A close button that has been scrolled out at the left gets an empty tool.
    SetToolRects(*tab, label, tab->m_rectClose.right > m_rectTabArea.left ? tab->m_rectClose : CRect());
}

// ---- scrolling ----

int CZavuTabWnd::GetFirstDisplayedTab() const {
    // With an order of display the first tab in it is meant, which need not be the one that
    // scrolling has reached.
    return !m_Tabs.empty() && HasDisplayOrder() ? m_DisplayOrder.front() : m_nFirstDisplayedTab;
}

void CZavuTabWnd::AdjustTabsScroll() {
    if (!m_bScrollButtons || m_Tabs.empty()) {
        m_nMaxScrollOffset = 0;
        ResetScrolling();
        UpdateScrollButtonsState();
        return;
    }
    // Zero when all tabs fit, which the check below takes as a reason to go back to the start.
    m_nMaxScrollOffset = std::max(0, m_nTotalWidth - m_rectTabArea.Width());
    // Removals can leave a strip scrolled past its last tab, or scrolled although all tabs fit.
    const bool isScrolledOut = m_nFirstDisplayedTab >= GetTabCount() || m_nMaxScrollOffset == 0;
    if (isScrolledOut) {
        m_nFirstDisplayedTab = 0;
    }
    // The old offset is passed through ScrollTo once more, to be limited by the new maximum and to
    // update the scroll buttons.
    ScrollTo(isScrolledOut ? 0 : m_nScrollOffset);
}

void CZavuTabWnd::ScrollTo(int offset) {
    // Strips that scroll by tab are not held to the maximum, because they stop at the edges of
    // tabs and may have to go past it.
    offset = std::max(0, ScrollsByTab() ? offset : std::min(offset, m_nMaxScrollOffset));
    // The tabs are lined up again only if the offset has changed. The member must have its new
    // value by then, as LineUpTabs reads it.
    if (std::exchange(m_nScrollOffset, offset) != offset) {
        AdjustTabs();
        Invalidate();
    }
    UpdateScrollButtonsState();
}

int CZavuTabWnd::GetScrollStep(int tab) const {
    const CRect& rect = m_Tabs[tab]->m_rect;
    // A tab 100 wide in an area 22 high counts 83 on an unscaled display, because 17 of it are
    // overlap. Hidden tabs count nothing. The index is not checked here and has to be valid.
    return rect.IsRectEmpty() ? 0 : rect.Width() - (m_rectTabArea.Height() - GlobalData().Scale(kSlantGap));
}

void CZavuTabWnd::ScrollToShow(int tab) {
    const int width = m_rectTabArea.Width();
    int total = 0;
    for (int before = 0; before <= tab; ++before) {
        total += GetScrollStep(before);
    }
    int offset = 0;
    // Drops tabs from the left until the rest, up to and including the wanted one, fits into the
    // area or the wanted one is itself the first.
    for (m_nFirstDisplayedTab = 0; m_nFirstDisplayedTab < tab && width < total - offset; ++m_nFirstDisplayedTab) {
        offset += GetScrollStep(m_nFirstDisplayedTab);
    }
    // Steps are a little shorter than what tabs take, which adds up in a long strip.
    const CRect unscrolled = m_Tabs[tab]->m_rect + CSize(m_nScrollOffset - m_rectTabArea.left, 0);
    while (m_nFirstDisplayedTab < tab && unscrolled.right - offset > width) {
        offset += GetScrollStep(m_nFirstDisplayedTab++);
    }
    // At least far enough to show the right end of the tab, but not past its left one if it is
    // wider than the area. For a tab from 500 to 600 in an area of 300, an offset of 290 is raised
    // to 300.
    ScrollTo(std::max<int>(offset, std::min<int>(unscrolled.right - width, unscrolled.left)));
}

// The result tells whether the tab exists, not whether it is in view: a hidden strip or tab
// returns true without any change.
BOOL CZavuTabWnd::EnsureVisible(int tab) {
    const CZavuTabInfo* const info = InfoOf(tab);
    const CRect& area = m_rectTabArea;
    if (!info || !info->m_bVisible || area.Width() <= 0 || IsStripHidden()) {
        return info != nullptr;
    }
    const CRect rect = info->m_rect;
    if (m_bActiveTabsMenu) {
        // With the menu enabled there is no scrolling; a tab that was left out or cut off is moved
        // to the first place, where LineUpTabs can keep it even if it is too wide.
        if (rect.IsRectEmpty() || rect.left + info->m_nFullWidth > area.right) {
            CZavuBaseTabWnd::MoveTab(tab, 0);
        }
    } else if (!m_bScrollButtons || (rect.left >= area.left && rect.right <= area.right)) {
        return TRUE;
    } else if (ScrollsByTab()) {
        ScrollToShow(tab);
    } else if (rect.left < area.left) {
        // With the area starting at 10 and the tab at -30, the offset goes down by 40, which puts
        // the tab at the left end.
        ScrollTo(m_nScrollOffset - (area.left - rect.left));
    } else if (rect.Width() <= area.Width()) {
        // Brings the right end of the tab to the end of the area. A tab wider than the area is not
        // moved once its beginning is in view, since that would push the beginning out.
        ScrollTo(m_nScrollOffset + rect.right - area.right);
    }
    return TRUE;
}
