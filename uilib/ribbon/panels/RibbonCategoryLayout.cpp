/*
 * Fits the panels of a category into its `rect` and scrolls the row when even their smallest forms
 * are too wide. RecalcLayout leads: it measures panels that have no widths yet, picks a step for
 * each through `nWidthIndex`, lets ReposPanels turn steps into rects, and then sets the scroll
 * arrows. ReposPanels also records `m_nRowWidth`, from which the arrows and the scroll limit are
 * worked out, so it has to run before UpdateScrollButtons. Scrolling places the panels again but
 * leaves the choice of steps alone. A panel out of view has an empty rect, and the searches rely
 * on that.
 */
#include "platform/app/drawing/Dc.h"
#include "platform/base/text/Ampersands.h"
#include "uilib/controls/SelectedFont.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/OwnedList.h"
#include "uilib/ribbon/Redraw.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/elements/Search.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/themes/VisualManager.h"

namespace {

int Margin() {
    return GlobalData().Scale(4);
}

int GapOf(CZavuRibbonCategory* category) {
    return GlobalData().Scale(CZavuVisualManager::GetInstance()->GetRibbonCategoryPanelGap(category));
}

int ArrowWidth() {
    return GlobalData().Scale(13);
}

// With four widths and index 1 this is 4 - 1 - 1 = 2. An unmeasured panel gives -1, so callers
// compare with 0 instead of testing for equality.
int RemainingSteps(const CZavuRibbonPanel& panel) {
    return static_cast<int>(std::ssize(panel.arWidths)) - panel.nWidthIndex - 1;
}

/// The last step of most panels is their collapsed form.
bool IsAtCollapsedStep(const CZavuRibbonPanel& panel) {
    // A panel with a single width has no smaller form, so being at its last step does not mean
    // collapsed.
    return panel.arWidths.size() > 1 && RemainingSteps(panel) <= 0 && !panel.bNeverCollapse;
}

// Margins count on both sides: a step of 100 with a margin of 3 takes 106. A panel not yet
// measured takes its margins alone.
int PlacedWidth(const CZavuRibbonPanel& panel) {
    const int width = panel.arWidths.empty() ? 0 : panel.arWidths[panel.nWidthIndex];
    return width + 2 * panel.nHorzMargin;
}

}  // namespace

int CZavuRibbonCategory::GetPanelSpacing() {
    return GlobalData().Scale(CZavuVisualManager::GetInstance()->GetRibbonPanelSpacing());
}

// The popup goes first, because `rect` is in its coordinates while it shows the category. Null
// until the window exists, so callers can skip drawing.
CWnd* CZavuRibbonCategory::GetHostWnd() const {
    CWnd* const window = pParentMenuBar ? static_cast<CWnd*>(pParentMenuBar) : pParentRibbonBar;
    return window && window->GetSafeHwnd() ? window : nullptr;
}

void CZavuRibbonCategory::Invalidate() const {
    if (CWnd* const window = GetHostWnd()) {
        window->InvalidateRect(&rect);
    }
}

void CZavuRibbonCategory::RedrawNow(const CRect& place) const {
    if (CWnd* const window = GetHostWnd()) {
        window->RedrawWindow(&place, nullptr, kRedrawNow);
    }
}

bool CZavuRibbonCategory::IsPanelHidden(const CZavuRibbonPanel& panel) const {
    return pParentRibbonBar && pParentRibbonBar->customizeState.IsPanelHidden(&panel);
}

std::vector<CZavuRibbonPanel*> CZavuRibbonCategory::GetPanelsInOrder() const {
    std::vector<CZavuRibbonPanel*> panels;
    for (const auto& panel : arPanels) {
        panels.push_back(panel.get());
    }
    // The user's order applies only with a bar to ask and when the program has not fixed the
    // order. Indexes into `arPanels` therefore need not match what is seen on screen.
    return bFixedPanelOrder || !pParentRibbonBar ? panels : pParentRibbonBar->customizeState.GetPanelsInOrder(panels);
}

// ---- sizes ----

int CZavuRibbonCategory::GetMaxHeight(CDC* dc) {
    int height = 0;
    for (const auto& panel : arPanels) {
        height = std::max(height, panel->GetHeight(dc));
    }
    return height + dc->GetTextExtent(GetDisplayName()).cy + GetPanelSpacing() + Margin();
}

void CZavuRibbonCategory::RecalcPanelWidths(CDC* dc) {
    const auto isUnmeasured = [](const auto& panel) { return panel->arWidths.empty(); };
    // Panels that already have widths keep them; to have one measured again, its widths must be
    // emptied first. The common height comes from all panels, so it is worked out once, before the
    // loop.
    if (std::ranges::any_of(arPanels, isUnmeasured)) {
        const int height = GetMaxHeight(dc);
        for (const auto& panel : arPanels | std::views::filter(isUnmeasured)) {
            panel->RecalcWidths(dc, height);
        }
        // New widths make the chosen steps stale; -1 matches no real width and forces RecalcLayout
        // to choose again.
        nLastLayoutWidth = -1;
    }
    nMinWidth = -1;
}

void CZavuRibbonCategory::CleanUpSizes() {
    for (const auto& panel : arPanels) {
        panel->CleanUpSizes();
        panel->bCollapsedMark = FALSE;
    }
    nLastLayoutWidth = nMinWidth = -1;
}

int CZavuRibbonCategory::GetMinWidth(CDC* dc) {
    int width = 2;  // the lines at both ends
    for (const auto& panel : arPanels) {
        // Panels the user has hidden take no room, nor does their gap.
        if (!IsPanelHidden(*panel)) {
            width += GapOf(this) + panel->GetMinWidth(dc);
        }
    }
    return width;
}

// ---- layout ----

void CZavuRibbonCategory::RecalcLayout(CDC* dc) {
    if (rect.IsRectEmpty()) {
        return;
    }
    // A popup measures afresh at each layout. This also resets `nLastLayoutWidth`, so the row
    // starts unscrolled and the steps are chosen anew.
    if (pParentMenuBar) {
        CleanUpSizes();
    }
    // Must be read before RecalcPanelWidths, which may reset the width compared here, and before
    // ResetPanelsLayout, which sets the offset to 0. The position survives when the width is
    // unchanged; a new width starts from the left.
    const int scrolled = rect.Width() == nLastLayoutWidth ? nScrollOffset : 0;
    RecalcPanelWidths(dc);
    if (arPanels.empty()) {
        return;
    }
    if (bColumnLayout) {
        ReposPanelsVert(dc);
        Invalidate();
        return;
    }
    // A popup still lays its panels out while the bar is hidden, as it shows them itself.
    if (pParentRibbonBar && pParentRibbonBar->IsHidden() && !pParentMenuBar) {
        HidePanels(dc);
        UpdateScrollButtons();
        return;
    }
    nMinWidth = GetMinWidth(dc);
    // With the same width and top the steps and rects stand, and only the arrows are set again.
    const bool isNew = rect.Width() != nLastLayoutWidth || rect.top != nLastLayoutTop;
    if (isNew) {
        nLastLayoutWidth = rect.Width();
        nLastLayoutTop = rect.top;
        ResetPanelsLayout();
        // If even the collapsed panels do not fit, trying steps is pointless: all are collapsed
        // and the row will scroll. Otherwise the program's order is tried first, then one step at
        // a time until the row fits or no steps are left.
        if (const int available = rect.Width() - 2 * Margin(); available > nMinWidth) {
            if (!ReduceInOrder(available)) {
                while (!SetPanelsLayout(available) && ReduceOnce()) {
                }
            }
        } else {
            for (const auto& panel : arPanels) {
                panel->ForceCollapse();
            }
        }
        ReposPanels(dc);
        // Panels may be a pixel wider than their step; many of them need one more reduction.
        while (m_nRowWidth > rect.Width() && ReduceOnce()) {
            ReposPanels(dc);
        }
    }
    UpdateScrollButtons();
    // ScrollHorz limits the old offset to the new row, which may have become shorter.
    if (isNew && scrolled > 0) {
        ScrollHorz(FALSE, scrolled);  // a panel that changes does not lead the user back to the first one
    }
    if (isNew && (!scrollLeft.rect.IsRectEmpty() || !scrollRight.rect.IsRectEmpty())) {
        Invalidate();
    }
}

void CZavuRibbonCategory::HidePanels(CDC* dc) {
    for (auto* const panel : PointersTo(arPanels)) {
        panel->Reposition(dc, CRect());
        panel->OnShow(FALSE);
    }
    m_nRowWidth = 0;
    // Makes the next layout a full one, since the rects are gone; a row width of 0 also takes away
    // both arrows.
    nLastLayoutWidth = nMinWidth = -1;
}

BOOL CZavuRibbonCategory::SetPanelsLayout(int width) {
    int sum = 0;
    for (const auto& panel : arPanels) {
        if (IsPanelHidden(*panel)) {
            continue;
        }
        // The mark is set before the sum is tested, so the panel that goes past the limit has it
        // up to date; those behind it are not reached in this call.
        panel->bCollapsedMark = panel->bAlwaysCollapsed || IsAtCollapsedStep(*panel);
        // The gap is counted behind the last panel too. Panels placed at 120 and 150 with gaps of
        // 4 need 278.
        sum += PlacedWidth(*panel) + GapOf(this);
        if (sum > width) {
            return FALSE;
        }
    }
    return TRUE;
}

/// As the program wants it. False: its order is used up, or wrong, and the panels are at their widest again.
bool CZavuRibbonCategory::ReduceInOrder(int width) {
    constexpr int kCollapseAtOnce = -1;
    if (arCollapseOrder.empty()) {
        return false;
    }
    // The fit is tested before each entry, so no more is reduced than needed. With the order 2, 0,
    // -1, 1, panel 2 takes a step, panel 0 collapses at once, then panel 1 takes a step.
    for (size_t i = 0;; i++) {
        if (SetPanelsLayout(width)) {
            return true;
        }
        // The end of the list is turned into -1, so it leaves the loop the same way as a wrong
        // index.
        const int index = i < arCollapseOrder.size() ? arCollapseOrder[i] : -1;
        if (index < 0 || index >= GetPanelCount()) {
            break;
        }
        CZavuRibbonPanel& panel = *arPanels[index];
        if (i + 1 < arCollapseOrder.size() && arCollapseOrder[i + 1] == kCollapseAtOnce) {
            panel.ForceCollapse();
            // Steps over the -1, which would otherwise be read as the end of the order on the next
            // pass.
            i++;
        } else if (RemainingSteps(panel) > 0) {
            panel.nWidthIndex++;
        }
    }
    // The steps taken so far are undone, so that ReduceOnce starts from the widest forms.
    ResetPanelsLayout();
    return false;
}

/// The panel with the most steps left takes one; of equal ones the last. False: all are at their last.
bool CZavuRibbonCategory::ReduceOnce() {
    CZavuRibbonPanel* chosen = nullptr;
    for (const auto& panel : arPanels) {
        // With 2, 3 and 3 steps left the third panel is chosen. A step uses up one of a finite
        // number, so loops around this method come to an end.
        if (const int steps = RemainingSteps(*panel); steps > 0 && (!chosen || steps >= RemainingSteps(*chosen))) {
            chosen = panel.get();
        }
    }
    if (chosen) {
        chosen->nWidthIndex++;
    }
    return chosen != nullptr;
}

void CZavuRibbonCategory::ResetPanelsLayout() {
    for (const auto& panel : arPanels) {
        panel->nWidthIndex = 0;
        panel->bCollapsedMark = FALSE;
        panel->nScrollOffsetVert = panel->nScrollOffsetHorz = 0;
    }
    // Callers that want to keep the position must save it first, as RecalcLayout does.
    nScrollOffset = 0;
}

void CZavuRibbonCategory::ReposPanels(CDC* dc) {
    CRect area = rect;
    area.DeflateRect(Margin(), GetPanelSpacing(), Margin(), Margin());
    // The reverse of the test in RecalcLayout, repeated because scrolling comes here directly. An
    // unknown minimum of -1 does not collapse the row.
    const bool areAllCollapsed = nMinWidth >= rect.Width() - 2 * Margin();
    const int start = rect.left - nScrollOffset;
    int x = start + Margin();
    m_nRowWidth = 0;
    for (CZavuRibbonPanel* const panel : GetPanelsInOrder()) {
        if (IsPanelHidden(*panel)) {
            panel->Reposition(dc, CRect());
            continue;
        }
        if (const CString label = AsLabel(panel->GetDisplayName()); panel->collapsedButton.strText != label) {
            panel->collapsedButton.SetText(label);
        }
        const bool isCollapsed = areAllCollapsed || panel->bAlwaysCollapsed;
        if (isCollapsed) {
            panel->ForceCollapse();
        } else if (IsAtCollapsedStep(*panel)) {
            panel->bCollapsedMark = TRUE;
        }
        // Placed even if it turns out to be out of view: the right edge that results, not the
        // planned one, gives the row's width and the next panel's start.
        panel->Reposition(dc, CRect(x, area.top, x + PlacedWidth(*panel), area.bottom));
        // Subtracting `start` takes the scrolling out: with `rect.left` 0, an offset of 50 and a
        // right edge at 400, the row is 450 wide.
        m_nRowWidth = panel->rect.right - start;
        x = panel->rect.right + GapOf(this);
        if (panel->rect.right <= area.left + Margin() || panel->rect.left >= area.right - Margin()) {
            panel->Reposition(dc, CRect());
        }
        // A mark set above just for the last step is taken back; the next pass derives it again
        // from the step.
        panel->bCollapsedMark = isCollapsed && !panel->bNeverCollapse;
    }
    // Runs after the loop above, when all panels have their final rects.
    for (auto* const panel : PointersTo(arPanels)) {
        panel->OnAfterChangeRect(dc);
    }
}

void CZavuRibbonCategory::ReposPanelsVert(CDC* dc) {
    const int gap = GlobalData().Scale(8);
    ResetPanelsLayout();
    CRect area = rect;
    area.DeflateRect(Margin(), 2 * GetPanelSpacing(), Margin(), gap);
    int y = area.top;
    for (auto* const panel : PointersTo(arPanels)) {
        // Stops one short of the last step, which is usually the collapsed form: four widths allow
        // indexes up to 2. With a single width the limit is -1 and the loop does not run.
        const int lastExpanded = static_cast<int>(std::ssize(panel->arWidths)) - 2;
        while (PlacedWidth(*panel) > area.Width() && panel->nWidthIndex < lastExpanded) {
            panel->nWidthIndex++;
        }
        const int height = panel->GetHeight(dc) + GlobalData().ScaleRounded(16);
        panel->Reposition(dc, CRect(area.left, y, area.right, y + height));
        // The panel is stretched to the full column, whatever its step is. Its launch button and
        // caption were placed for the former edge and have to follow.
        panel->rect.right = area.right;
        if (CRect& launch = panel->launchButton.rect; !launch.IsRectEmpty()) {
            launch.MoveToX(panel->rect.right - 1 - launch.Width());
        }
        if (!panel->rectCaption.IsRectEmpty()) {
            panel->rectCaption.right = panel->rect.right;
        }
        // Taken before the rect may be emptied, or the panels below would lose their place.
        y = panel->rect.bottom + gap;
        if (panel->rect.bottom <= area.top + 2 * GetPanelSpacing() || panel->rect.top >= area.bottom - gap) {
            panel->Reposition(dc, CRect());
        }
        panel->OnAfterChangeRect(dc);
    }
}

// ---- scrolling ----

CRect CZavuRibbonCategory::GetScrollArea() const {
    // An arrow that is not shown has an empty rect and takes nothing off.
    CRect area = rect;
    area.DeflateRect(scrollLeft.rect.Width(), 0, scrollRight.rect.Width(), 0);
    return area;
}

void CZavuRibbonCategory::UpdateScrollButtons() {
    scrollLeft.Attach({nullptr, this, pParentMenuBar});
    scrollRight.Attach({nullptr, this, pParentMenuBar});
    const int width = ArrowWidth();
    const CRect former = scrollRight.rect;
    const bool isCutOff = m_nRowWidth > rect.Width();
    scrollLeft.rect = scrollRight.rect = rect;
    if (isCutOff && nScrollOffset > 0) {
        scrollLeft.rect.right = rect.left + width;
    } else {
        scrollLeft.rect.SetRectEmpty();
    }
    // Agrees with the limit in ScrollHorz. For a width of 500, a row of 600 and arrows of 13, the
    // furthest offset is 600 - (500 - 26) = 126; there 500 + 126 - 26 is no longer below 600, and
    // the arrow goes.
    if (isCutOff && rect.Width() + nScrollOffset - 2 * width < m_nRowWidth) {
        scrollRight.rect.left = rect.right - width;
    } else {
        scrollRight.rect.SetRectEmpty();
        if (!former.IsRectEmpty()) {
            RedrawNow(former);
        }
    }
}

BOOL CZavuRibbonCategory::ScrollHorz(BOOL left, int step) {
    constexpr int kScrollStep = 50;
    const int distance = step == 0 ? GlobalData().Scale(kScrollStep) : step;
    // Room for both arrows is taken off the view, so the end of the row can be scrolled clear of
    // them. A row that fits cannot be scrolled at all.
    const int furthest = m_nRowWidth > rect.Width() ? m_nRowWidth - (rect.Width() - 2 * ArrowWidth()) : 0;
    const int offset = std::clamp(nScrollOffset + (left ? -distance : distance), 0, furthest);
    CWnd* const window = GetHostWnd();
    // FALSE at either end is what stops the loops that scroll until something comes into view.
    // Without a window the new offset is still stored, but nothing is placed.
    if (std::exchange(nScrollOffset, offset) == offset || !window) {
        return FALSE;
    }
    {
        // The inner scope releases the device context, after the font is deselected, before the
        // window is redrawn.
        CClientDC dc(window);
        const CZavuSelectedFont font(&dc, pParentRibbonBar ? *static_cast<CWnd*>(pParentRibbonBar) : *window);
        ReposPanels(&dc);
    }
    UpdateScrollButtons();
    RedrawNow(rect);
    return TRUE;
}

void CZavuRibbonCategory::EnsureVisible(CZavuBaseRibbonElement* element) {
    if (rect.IsRectEmpty()) {
        return;
    }
    CRect area = GetScrollArea();
    area.DeflateRect(Margin(), GetPanelSpacing(), Margin(), Margin());
    const CRect place = element->rect;
    if (!place.IsRectEmpty()) {
        // Overlaps of up to two scaled pixels are ignored, so that the row does not twitch for a
        // tiny correction.
        const int tolerance = GlobalData().Scale(2);
        if (place.left < area.left - tolerance) {
            ScrollHorz(TRUE, area.left - place.left);
        } else if (place.right > area.right + tolerance) {
            ScrollHorz(FALSE, place.right - area.right);
        }
        return;
    }
    // Its panel is scrolled out of view.
    const CZavuRibbonPanel* const panel = element->GetParentPanel();
    const int index = GetPanelIndex(panel);
    const auto isShown = [](const auto& other) { return !other->rect.IsRectEmpty(); };
    const auto first = std::ranges::find_if(arPanels, isShown);
    if (index < 0 || first == arPanels.end()) {
        return;
    }
    // The panel has no rect to measure from, so the first shown one tells the direction. The usual
    // steps are then repeated until the panel is inside the area or the row is at its end.
    if (index < first - arPanels.begin()) {
        while ((panel->rect.IsRectEmpty() || panel->rect.left < area.left) && ScrollHorz(TRUE)) {
        }
    } else {
        while ((panel->rect.IsRectEmpty() || panel->rect.right > area.right) && ScrollHorz(FALSE)) {
        }
    }
}

CZavuBaseRibbonElement* CZavuRibbonCategory::GetFirstVisibleElement() {
    // Goes back to the start first, as panels scrolled out of view have empty rects.
    if (nScrollOffset > 0) {
        ScrollHorz(TRUE, nScrollOffset);
    }
    return FirstOf(GetPanelsInOrder(), [this](CZavuRibbonPanel& panel) -> CZavuBaseRibbonElement* {
        return IsPanelHidden(panel) ? nullptr : panel.IsCollapsed() ? &panel.collapsedButton : panel.GetFirstTabStop();
    });
}

CZavuBaseRibbonElement* CZavuRibbonCategory::GetLastVisibleElement() {
    // Each step updates the right arrow, which vanishes at the end of the row; a scroll that moves
    // nothing ends the loop too.
    while (!scrollRight.rect.IsRectEmpty() && ScrollHorz(FALSE)) {
    }
    return FirstOf(GetPanelsInOrder() | std::views::reverse,
                   [this](CZavuRibbonPanel& panel) -> CZavuBaseRibbonElement* {
                       // A collapsed panel answers with its single button, since its own elements
                       // are not laid out in the row.
                       return IsPanelHidden(panel)  ? nullptr
                              : panel.IsCollapsed() ? &panel.collapsedButton
                                                    : panel.GetLastTabStop();
                   });
}
