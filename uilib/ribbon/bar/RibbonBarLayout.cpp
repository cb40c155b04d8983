// Where the bar's parts stand: the caption with the quick access toolbar, the row of tabs, the active category.

#include <numeric>

#include "platform/app/controls/ToolTipCtrl.h"
#include "platform/app/drawing/Dc.h"
#include "platform/app/frames/FrameWnd.h"
#include "uilib/controls/SelectedFont.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/OwnedList.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/bar/RibbonMinimizeButton.h"
#include "uilib/ribbon/menu/RibbonCaptionButton.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/themes/VisualManager.h"

namespace {

constexpr int kTabMargin = 12;  ///< on both sides of a tab's text
// PlaceTabs narrows the space beside the texts down to this before it cuts a text.
constexpr int kLeastTabMargin = 4;
constexpr int kLeastTitleWidth = 60;

// The constants here are unscaled pixels, so each passes through this once, where it is used.
int Scale(int pixels) {
    return GlobalData().Scale(pixels);
}

// A height of 0 gives an empty rectangle that still has its edges, so its `bottom` can serve as
// the start of what comes next.
CRect Below(const CRect& above, int height) {
    return {above.left, above.bottom, above.right, above.bottom + height};
}

/// A rectangle of this size in the middle of the height, ending at `right`, which moves to its left edge.
CRect TakeFromRight(const CRect& row, int& right, CSize size) {
    const int top = row.top + (row.Height() - size.cy) / 2;
    const CRect place(right - size.cx, top, right, top + size.cy);
    // The next call begins where this one ended, so repeated calls fill the row from right to
    // left.
    right = place.left;
    return place;
}

/// The width that no tab may pass, so that all together take `available`.
int WidestAllowed(std::vector<int> widths, int available) {
    // Ascending order lets narrow tabs leave what they don't use to the wider ones. Widths 40, 60
    // and 120 in 180: 40 is within 60, leaving 140; 60 is within 70, leaving 80; 120 passes 80, so
    // the answer is 80, and 40 + 60 + 80 fill the 180.
    std::ranges::sort(widths);
    for (size_t i = 0; i < widths.size(); i++) {
        const int share = available / static_cast<int>(widths.size() - i);
        if (widths[i] > share) {
            return share;
        }
        available -= widths[i];
    }
    // Everything fits, so the limit is the widest tab itself and cuts nothing.
    return widths.empty() ? 0 : widths.back();
}

}  // namespace

// ---- heights ----

/// Texts are measured anew after this.
void CZavuRibbonBar::CleanUpSizes() {
    for (const auto& category : arCategories) {
        category->CleanUpSizes();
        category->tab.CleanUpSizes();
    }
    // Either of these may be null.
    for (const auto& category : {pMainCategory.get(), pBackstageCategory.get()}) {
        if (category) {
            category->CleanUpSizes();
        }
    }
    for (const auto& caption : arContextCaptions) {
        caption->CleanUpSizes();
    }
    quickAccessToolbar.CleanUpSizes();
    tabElements.CleanUpSizes();
    // Nothing is laid out here. The first flag makes the next CalcFixedLayout or RecalcLayout
    // measure the heights again.
    bLayoutRequest1 = bLayoutRequest2 = TRUE;
}

// The font of the bar must already be selected into `dc`, because the height of the tabs comes
// from the text extent; both callers see to that.
void CZavuRibbonBar::MeasureHeights(CDC* dc) {
    constexpr int kTabPadding = 5;
    constexpr int kCaptionPadding = 2;
    nTabsHeight = dc->GetTextExtent(u"A").cy + 2 * Scale(kTabPadding) + CZavuRibbonCategory::GetPanelSpacing();
    nFullCategoryHeight = 0;
    // The tallest of all categories counts, not just the active one, so the bar keeps its height
    // when another tab is chosen. Categories without panels add nothing.
    for (const auto& category : arCategories) {
        if (category->GetPanelCount() > 0) {
            nFullCategoryHeight = std::max(nFullCategoryHeight, category->GetMaxHeight(dc));
        }
    }
    nQuickAccessHeight = quickAccessToolbar.GetRegularSize(dc).cy;
    // Stays 0 unless the bar replaces the frame's caption; rectCaption is then empty, and the
    // methods that place things test for that.
    nCaptionHeight = 0;
    if (bReplaceFrameCaption) {
        nCaptionHeight = ::GetSystemMetrics(SM_CYCAPTION);
        if (bQuickAccessToolbarOnTop) {
            // Unscaled, a system caption of 23 and a toolbar of 24 give max(23, 24 + 2 * 2) = 28.
            nCaptionHeight = std::max(nCaptionHeight, nQuickAccessHeight + 2 * Scale(kCaptionPadding));
        }
    }
    bLayoutRequest1 = FALSE;
}

// Both arguments are ignored. Without a window there is no device context to measure with, so the
// heights of the last measurement are used.
CSize CZavuRibbonBar::CalcFixedLayout(BOOL, BOOL) {
    if (GetSafeHwnd() && bLayoutRequest1) {
        CClientDC dc(this);
        const CZavuSelectedFont font(&dc, *this);
        MeasureHeights(&dc);
    }
    int height = nCaptionHeight;
    // In a frame that is too small only the caption remains.
    if (!(dwHideFlags & kFrameTooSmall)) {
        height += nTabsHeight + (IsMinimized() ? 0 : nFullCategoryHeight);
        // Below the category the toolbar has a row of its own; on top it is already counted in the
        // caption height.
        height += IsQuickAccessToolbarOnTop() ? 0 : nQuickAccessHeight;
    }
    return {kUnlimitedLength, height};
}

// ---- layout ----

void CZavuRibbonBar::RecalcLayout() {
    if (!GetSafeHwnd()) {
        return;
    }
    CRect client;
    GetClientRect(&client);
    // Leaves the rectangles and the layout requests as they are, so a later call still does the
    // work.
    if (client.Width() <= 0) {
        return;
    }
    CClientDC dc(this);
    const CZavuSelectedFont font(&dc, *this);
    // The frame may not have asked for the height since the last change, so stale heights are
    // renewed here too.
    if (bLayoutRequest1) {
        MeasureHeights(&dc);
    }

    rectCaption = CRect(client.left, client.top, client.right, client.top + nCaptionHeight);
    const bool isTooSmall = (dwHideFlags & kFrameTooSmall) != 0;
    // An empty row is how the methods below learn that no tabs are to be placed.
    const CRect tabsRow = Below(rectCaption, isTooSmall ? 0 : nTabsHeight);
    nBackstageViewOffset = tabsRow.bottom;
    rectBackstageRedraw = tabsRow;

    // The order matters: PlaceMainButton sets m_nTabsStart for PlaceTabs, the toolbar is limited
    // by the tab rectangles, and the context captions need both those and the m_nTitleStart that
    // the toolbar sets.
    const int captionRight = PlaceCaptionButtons();
    const int captionLeft = PlaceMainButton(&dc, tabsRow);
    PlaceTabs(&dc, tabsRow);
    PlaceQuickAccessToolbar(&dc, client, captionLeft, captionRight);
    PlaceContextCaptions(captionRight);

    nCategoryHeight = IsHidden() || !pActiveCategory ? 0 : nFullCategoryHeight;
    for (auto* const category : PointersTo(arCategories)) {
        if (category != pActiveCategory) {
            // An empty rectangle marks a category that has no place at present.
            category->rect.SetRectEmpty();
            continue;
        }
        // A hidden category gets a place once more, so that it hides what it shows.
        category->rect = Below(tabsRow, std::max(nCategoryHeight, 1));
        category->RecalcLayout(&dc);
        // The one pixel of height served only for the call above and must not remain.
        if (nCategoryHeight == 0) {
            category->rect.SetRectEmpty();
        }
    }
    bLayoutRequest2 = bLayoutRequest3 = FALSE;
    // Comes last, when the elements have their new places.
    if (nKeyTipsLevel >= 0) {
        UpdateKeyTips(TRUE);
    }
}

/// Answers where they begin.
int CZavuRibbonBar::PlaceCaptionButtons() {
    // Without a parent the style is 0, so no button is wanted and each gets an empty rectangle.
    const CWnd* const frame = GetParent();
    const DWORD style = frame ? frame->GetStyle() : 0;
    // The system's size for caption buttons, but never more than the caption's height.
    const CSize size(std::min<int>(nCaptionHeight, ::GetSystemMetrics(SM_CXSIZE)),
                     std::min<int>(nCaptionHeight, ::GetSystemMetrics(SM_CYSIZE)));
    int right = rectCaption.right - 1;
    // The order in arExtraElements decides the places: the first wanted button stands furthest
    // right.
    for (const auto& element : arExtraElements) {
        auto* const button = dynamic_cast<CZavuRibbonCaptionButton*>(element.get());
        if (!button) {
            continue;
        }
        // One button serves both commands and swaps its ID with the frame's state. The test
        // accepts either ID and is made before the swap, so `isWanted` can rely on it.
        const bool isMaximizer = button->nID == SC_MAXIMIZE || button->nID == SC_RESTORE;
        if (isMaximizer) {
            button->SetCommand(frame && frame->IsZoomed() ? SC_RESTORE : SC_MAXIMIZE);
        }
        // A caption button that neither closes nor maximizes nor restores is treated as the
        // minimizing one.
        const bool isWanted = button->nID == SC_CLOSE ? (style & WS_SYSMENU) != 0
                              : isMaximizer           ? (style & WS_MAXIMIZEBOX) != 0
                                                      : (style & WS_MINIMIZEBOX) != 0;
        button->rect = isWanted ? TakeFromRight(rectCaption, right, size) : CRect();
    }
    rectCaptionButtons = CRect(right, rectCaption.top, rectCaption.right, rectCaption.bottom);
    return right;
}

/// Answers where the caption is free behind it.
int CZavuRibbonBar::PlaceMainButton(CDC* dc, const CRect& tabsRow) {
    const int iconWidth = ::GetSystemMetrics(SM_CXSMICON) + Scale(8);
    // Holds where no main button is placed; the branches that place one set it again.
    m_nTabsStart = tabsRow.left + Scale(2);
    if (!pMainButton || (dwHideFlags & kFrameTooSmall)) {
        if (pMainButton) {
            pMainButton->rect.SetRectEmpty();
        }
        // Room for the small icon is kept in a frame that is too small or with the tab style;
        // otherwise a narrow gap is enough.
        return rectCaption.left + ((dwHideFlags & kFrameTooSmall) || IsMainButtonTabStyle() ? iconWidth : Scale(4));
    }
    pMainButton->OnCalcTextSize(dc);
    // In this style the button stands in the row of tabs only, so the caption is free right behind
    // the icon.
    if (IsMainButtonTabStyle()) {
        const int width = pMainButton->GetImageSize(CZavuBaseRibbonElement::SmallImage).cx + 2 * Scale(kTabMargin);
        pMainButton->rect = CRect(tabsRow.left, tabsRow.top, tabsRow.left + width, tabsRow.bottom);
        m_nTabsStart = pMainButton->rect.right + Scale(2);
        return rectCaption.left + iconWidth;
    }
    const CSize size(Scale(sizeMainButton.cx), Scale(sizeMainButton.cy));
    // Centred over caption and tabs together, but not above the caption. With the tabs ending at
    // 54, a height of 38 gives 8 to 46; a height of 60 would begin at -3, so it begins at 0 and is
    // cut at 54 below.
    const int top = std::max<int>(rectCaption.top, (tabsRow.bottom - size.cy) / 2);
    pMainButton->rect = CRect(CPoint(tabsRow.left, top), size);
    pMainButton->rect.bottom = std::min<int>(pMainButton->rect.bottom, tabsRow.bottom);
    m_nTabsStart = pMainButton->rect.right + Scale(4);
    // The button reaches into both rows, so the caption's content and the tabs both begin behind
    // it.
    return pMainButton->rect.right + Scale(4);
}

// What stands at the right end is placed first, and the tabs share what is left between
// m_nTabsStart and `right`.
void CZavuRibbonBar::PlaceTabs(CDC* dc, const CRect& tabsRow) {
    int right = tabsRow.right - Scale(2);
    for (const auto& element : arExtraElements) {
        if (auto* const button = dynamic_cast<CZavuRibbonMinimizeButton*>(element.get())) {
            const bool isWanted = IsMainButtonTabStyle() && !tabsRow.IsRectEmpty() && pActiveCategory;
            button->rect = isWanted ? TakeFromRight(tabsRow, right, button->GetRegularSize(dc)) : CRect();
        }
    }
    const CSize elementsSize =
        tabsRow.IsRectEmpty() || tabElements.arButtons.empty() ? CSize(0, 0) : tabElements.GetRegularSize(dc);
    tabElements.rect = elementsSize.cx > 0 ? TakeFromRight(tabsRow, right, elementsSize) : CRect();
    tabElements.OnAfterChangeRect(dc);

    std::vector<CZavuRibbonTab*> tabs;
    std::vector<int> textWidths;
    for (const auto& category : arCategories) {
        // Every tab is emptied first, so that GetTabsOf later finds only those placed in this
        // pass.
        category->tab.rect.SetRectEmpty();
        if (IsCategoryShown(category.get()) && !tabsRow.IsRectEmpty()) {
            tabs.push_back(&category->tab);
            textWidths.push_back(category->tab.GetTextWidth(dc));
        }
    }
    nTabCompression = 0;
    if (tabs.empty()) {
        return;
    }
    // First the space around the texts shrinks, then the longest texts are cut.
    const int available = std::max<int>(0, right - m_nTabsStart);
    const int count = static_cast<int>(tabs.size());
    const int texts = std::accumulate(textWidths.begin(), textWidths.end(), 0);
    const int wantedMargin = Scale(kTabMargin);
    const int leastMargin = Scale(kLeastTabMargin);
    // Unscaled, texts of 150 in three tabs with 198 available give (198 - 150) / 6 = 8, between
    // the limits 4 and 12. If even the least margin doesn't fit, the clamp holds it at 4 and
    // WidestAllowed cuts the tabs.
    const int margin = std::clamp((available - texts) / (2 * count), leastMargin, wantedMargin);
    std::vector<int> widths;
    for (const int width : textWidths) {
        widths.push_back(width + 2 * margin);
    }
    // Must come before the limit is worked out, since it changes `widths`.
    MakeRoomForCaptions(dc, tabs, widths, available);
    const int widest = WidestAllowed(widths, available);
    // From 0 at the wanted margin to 100 at the least one; a margin of 8 between 12 and 4 gives
    // 50.
    nTabCompression = (wantedMargin - margin) * 100 / (wantedMargin - leastMargin);
    int x = m_nTabsStart;
    for (int i = 0; i < count; i++) {
        const int width = std::min(widths[i], widest);
        tabs[i]->bIsTruncated = width < widths[i];
        tabs[i]->rect = CRect(x, tabsRow.top, x + width, tabsRow.bottom);
        tabs[i]->OnAfterChangeRect(dc);
        x += width;
    }
}

/// The tabs of a context are as wide together as its caption, as long as there is room for that.
void CZavuRibbonBar::MakeRoomForCaptions(CDC* dc, const std::vector<CZavuRibbonTab*>& tabs, std::vector<int>& widths,
                                         int available) const {
    // Negative when the tabs are already too wide; then `missing` is negative as well and nothing
    // is widened.
    int free = available - std::accumulate(widths.begin(), widths.end(), 0);
    for (const auto& caption : arContextCaptions) {
        std::vector<int*> own;
        int missing = rectCaption.IsRectEmpty() ? 0 : caption->GetTextWidth(dc);
        for (size_t i = 0; i < tabs.size(); i++) {
            if (tabs[i]->pParentCategory->nContextID == caption->nContextID) {
                own.push_back(&widths[i]);
                missing -= widths[i];
            }
        }
        // Captions earlier in the list are served first, because `free` shrinks with each share
        // given.
        missing = std::min(missing, free);
        for (size_t i = 0; missing > 0 && i < own.size(); i++) {
            // Dividing by the tabs still to come spreads the remainder of the division: 10 over
            // three tabs gives 3, 3 and 4.
            const int share = missing / static_cast<int>(own.size() - i);
            *own[i] += share;
            missing -= share;
            free -= share;
        }
    }
}

/// Empty: none of them shows.
CRect CZavuRibbonBar::GetTabsOf(const CZavuRibbonContextCaption& caption) const {
    CRect tabs;
    for (const auto& category : arCategories) {
        if (category->nContextID == caption.nContextID) {
            // The union passes over empty rectangles, so tabs that aren't placed don't count.
            tabs |= category->tab.rect;
        }
    }
    return tabs;
}

// Also sets m_nTitleStart, from which the context captions and the title are laid out, so it runs
// before them.
void CZavuRibbonBar::PlaceQuickAccessToolbar(CDC* dc, const CRect& client, int captionLeft, int captionRight) {
    const CSize size = quickAccessToolbar.GetRegularSize(dc);
    CRect place;
    if (dwHideFlags & kFrameTooSmall) {
        m_nTitleStart = captionLeft;
    } else if (IsQuickAccessToolbarOnTop()) {
        // The title and the captions of contexts keep some room, and the customize button is always there.
        int right = captionRight;
        for (const auto& caption : arContextCaptions) {
            const CRect tabs = GetTabsOf(*caption);
            right = tabs.IsRectEmpty() ? right : std::min<int>(right, tabs.right);
        }
        // Unscaled, with the caption free from 50 to 700 and the tabs of a context ending at 400,
        // the toolbar may take 400 - 50 - 60 = 290. The lower limit of 32 holds even where the
        // caption is narrower than that.
        const int widest = std::max<int>(2 * Scale(16), right - captionLeft - Scale(kLeastTitleWidth));
        place = CRect(CPoint(captionLeft, rectCaption.top + (rectCaption.Height() - size.cy) / 2),
                      CSize(std::min<int>(size.cx, widest), size.cy));
        m_nTitleStart = place.right + Scale(8);
    } else {
        place = CRect(client.left, client.bottom - nQuickAccessHeight, client.right, client.bottom);
        m_nTitleStart = captionLeft;
    }
    quickAccessToolbar.rect = place;
    // Needed after each change of `rect`, even to an empty one, so that the toolbar can follow it.
    quickAccessToolbar.OnAfterChangeRect(dc);
}

/// Above the tabs of their contexts, as far as the caption reaches.
void CZavuRibbonBar::PlaceContextCaptions(int captionRight) {
    for (const auto& caption : arContextCaptions) {
        caption->rect.SetRectEmpty();
        caption->nRightTabX = -1;
    }
    // Set before the early return, since GetTitleRect reads it in any case.
    m_nTitleEnd = captionRight;
    if (rectCaption.IsRectEmpty()) {
        return;
    }
    std::vector<CZavuRibbonContextCaption*> captions;
    GetVisibleContextCaptions(captions);
    for (CZavuRibbonContextCaption* const caption : captions) {
        const CRect tabs = GetTabsOf(*caption);
        // The toolbar on one side and the caption buttons on the other may cut the caption short;
        // nRightTabX keeps the uncut edge of the tabs.
        const int left = std::max<int>(tabs.left, m_nTitleStart);
        const int right = std::min<int>(tabs.right, captionRight);
        if (!tabs.IsRectEmpty() && left < right) {
            caption->rect = CRect(left, rectCaption.top, right, rectCaption.bottom);
            caption->nRightTabX = tabs.right;
        }
    }
}

/// The widest piece of the caption that neither the toolbar nor a context has taken.
CRect CZavuRibbonBar::GetTitleRect() const {
    std::vector<std::pair<int, int>> taken;
    for (const auto& caption : arContextCaptions) {
        if (!caption->rect.IsRectEmpty()) {
            taken.emplace_back(caption->rect.left, caption->rect.right);
        }
    }
    std::ranges::sort(taken);
    // An empty piece at the end closes the last gap. With the title from 100 to 700 and a context
    // from 300 to 380, the gaps are 200 and 320, so 380 to 700 wins.
    taken.emplace_back(m_nTitleEnd, m_nTitleEnd);
    CRect widest(m_nTitleStart, rectCaption.top, m_nTitleStart, rectCaption.bottom);
    int start = m_nTitleStart;
    for (const auto& [left, right] : taken) {
        if (left - start > widest.Width()) {
            widest.left = start;
            widest.right = left;
        }
        // Never steps back, even if a piece ends before an earlier one.
        start = std::max(start, right);
    }
    // At most half the width, so that a narrow rectangle isn't turned inside out.
    const int gap = std::min(Scale(6), widest.Width() / 2);
    widest.DeflateRect(gap, 0);
    return widest;
}

void CZavuRibbonBar::ForceRecalcLayout() {
    bLayoutRequest1 = bLayoutRequest2 = TRUE;
    CleanUpSizes();
    GlobalData().UpdateFonts();
    bLayoutRequest3 = TRUE;
    // Done before the layout, which gives a place only to the active category.
    if (pActiveCategory && customizeState.IsCategoryHidden(pActiveCategory)) {
        ActivateFirstShown();
    }
    if (!GetSafeHwnd()) {
        return;
    }
    RecalcLayout();
    if (CFrameWnd* const frame = GetParentFrame()) {
        // The bar's height may have changed, so the frame must arrange its other parts anew too.
        frame->RecalcLayout(TRUE);
        frame->RedrawWindow(nullptr, nullptr, RDW_FRAME | RDW_ALLCHILDREN | RDW_INVALIDATE | RDW_UPDATENOW);
    }
}

void CZavuRibbonBar::OnSize(UINT kind, int width, int height) {
    CZavuControlBar::OnSize(kind, width, height);
    RecalcLayout();
    // The tool covers the whole client area and has to grow with it.
    if (pToolTip && pToolTip->GetSafeHwnd()) {
        const CRect client(0, 0, width, height);
        pToolTip->SetToolRect(this, 1, &client);
    }
    // Nearly everything has moved.
    Invalidate();
}

LRESULT CZavuRibbonBar::OnPostRecalcLayout(WPARAM, LPARAM) {
    // Cleared first, so that a change during the work below can post a new request.
    m_isLayoutPosted = false;
    CRect own;
    GetWindowRect(&own);
    // Only a changed height concerns the frame; otherwise a layout within the bar is enough.
    if (CalcFixedLayout(TRUE, TRUE).cy != own.Height()) {
        LayOutFrame();
        return 0;
    }
    // A text that follows the caret, say, is no matter of the frame's.
    RecalcLayout();
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW);
    return 0;
}

// ---- the font ----

LRESULT CZavuRibbonBar::OnSetFont(WPARAM font, LPARAM redraw) {
    // Only the handle is kept, not a copy of the font, which is why OnGetFont checks it.
    m_hFont = reinterpret_cast<HFONT>(font);
    CleanUpSizes();
    if (redraw) {
        LayOutFrame();
    }
    return 0;
}

LRESULT CZavuRibbonBar::OnGetFont(WPARAM, LPARAM) {
    // GetObjectType gives 0 for a null or deleted handle, and the shared regular font is answered
    // instead.
    const bool isOwn = ::GetObjectType(m_hFont) == OBJ_FONT;
    return reinterpret_cast<LRESULT>(isOwn ? m_hFont : static_cast<HFONT>(GlobalData().fontRegular));
}
