// A panel as a menu and as the drop-down of a gallery, and how panels are drawn.

#include <algorithm>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/ribbon/elements/RibbonButtonsGroup.h"
#include "uilib/ribbon/elements/RibbonLabel.h"
#include "uilib/ribbon/elements/RibbonSeparator.h"
#include "uilib/ribbon/galleries/RibbonPaletteIcon.h"
#include "uilib/ribbon/galleries/RibbonUndoButton.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"

namespace {

constexpr CRect kEmpty(0, 0, 0, 0);
constexpr CSize kNoSize(0, 0);

bool IsIcon(const CZavuBaseRibbonElement* element) {
    return dynamic_cast<const CZavuRibbonPaletteIcon*>(element) != nullptr;
}

/// In the drop-down of a gallery, what is neither an item nor a caption.
bool IsMenuItem(const CZavuBaseRibbonElement* element) {
    return !IsIcon(element) && !dynamic_cast<const CZavuRibbonLabel*>(element);
}

/// Fills a part of a popup like an ordinary menu, with a column for the images.
void FillAsMenu(CDC* dc, CZavuRibbonPanelMenuBar& bar, const CRect& area) {
    const CZavuScopedValue withColumn(bar.bPaletteItems, FALSE);
    Look()->OnFillBarBackground(dc, &bar, area, area, FALSE);
}

/// Of a panel that shows its elements.
void DrawElements(CZavuRibbonPanel& panel, CDC* dc, COLORREF textColor) {
    if (panel.bImageColumn && panel.pParentMenuBar) {
        FillAsMenu(dc, *panel.pParentMenuBar, panel.rect);
    }
    const bool hasSeparators = Look()->IsRibbonGroupSeparatorDrawn() != FALSE;
    CRect separator = kEmpty;
    int separatorRow = -1;
    for (const auto& element : panel.arElements) {
        if (!separator.IsRectEmpty() && element->nLayoutIndex == separatorRow) {
            Look()->OnDrawRibbonGroupSeparator(dc, separator);
        }
        if (element->rect.IsRectEmpty() || !dc->RectVisible(&element->rect)) {
            continue;
        }
        dc->SetTextColor(textColor);
        const bool looksHot = panel.bMenuMode && !panel.GetHighlighted() && element->IsDroppedDown();
        const CZavuScopedValue highlighted(element->bHighlighted, looksHot ? TRUE : element->bHighlighted);
        element->OnDraw(dc);
        separator = kEmpty;
        const bool isGroup = hasSeparators && dynamic_cast<CZavuRibbonButtonsGroup*>(element.get());
        if (isGroup && element->IsTrailingItemPlain()) {
            separator = CRect(element->rect.right, element->rect.top,
                              element->rect.right + GlobalData().ScaleRounded(Look()->GetRibbonGroupExtraSpacing()),
                              element->rect.bottom);
            separatorRow = element->nLayoutIndex;
        }
    }
}

/// Menu items above, captions and items, menu items below. What does not fit is scrolled in the middle.
class PaletteLayout {
public:
    PaletteLayout(CZavuRibbonPanel& panel, CDC* dc, CRect place)
        : m_panel(panel),
          m_dc(dc),
          m_isOpen(place.bottom < 1),
          m_place(place),
          m_iconsRight(place.right - (m_isOpen ? 0 : ::GetSystemMetrics(SM_CXVSCROLL))) {
        if (m_isOpen) {
            m_place.bottom = m_place.top + kOpenHeight;
        }
    }

    void Run() {
        MeasureMenuItems();
        m_panel.rectTopArea = PlaceMenuItems(true, m_place.top);
        const int top = m_panel.rectTopArea.IsRectEmpty() ? m_place.top : m_panel.rectTopArea.bottom + kLine;
        const int contentBottom = PlaceIcons(top);
        const int below = CountMenuItems(false) * m_itemHeight;
        const int gap = below > 0 ? GlobalData().Scale(kGap) : 0;
        const int bottom = std::max(std::min<int>(contentBottom, m_place.bottom - below - gap), top);
        m_panel.rectBottomArea = PlaceMenuItems(false, bottom + gap);
        m_panel.rect = CRect(m_place.left, m_place.top, m_place.right,
                             m_panel.rectBottomArea.IsRectEmpty() ? bottom : m_panel.rectBottomArea.bottom);
        MarkOpenSides();
        if (!m_isOpen && m_panel.pScrollBarVert && m_panel.pScrollBarVert->m_hWnd) {
            PlaceScrollBar(top, bottom, contentBottom);
        }
    }

private:
    static constexpr int kOpenHeight = 32676;
    static constexpr int kGap = 4;
    static constexpr int kLine = 1;  ///< between menu items and icons

    bool IsPlaced(const CZavuBaseRibbonElement& element, bool above) const {
        return IsMenuItem(&element) && (element.bGalleryItem != FALSE) == above;
    }

    void MeasureMenuItems() {
        for (const auto& element : m_panel.arElements) {
            if (!IsMenuItem(element.get())) {
                continue;
            }
            element->OnCalcTextSize(m_dc);
            element->StepSizeMode(TRUE);
            if (element->GetImageSize(CZavuBaseRibbonElement::LargeImage) == kNoSize) {
                element->StepSizeMode(FALSE);
            }
            element->SetLayoutFlag(TRUE);
            m_itemHeight = std::max<int>(m_itemHeight, element->GetSize(m_dc).cy);
            m_imageWidth = std::max<int>(m_imageWidth, element->GetImageSize(CZavuBaseRibbonElement::SmallImage).cx);
        }
        if (m_imageWidth == 0 && !dynamic_cast<CZavuRibbonUndoButton*>(m_panel.pPaletteButton.Get())) {
            const CZavuRibbonCategory* const category = m_panel.pParentCategory;
            m_imageWidth = category ? category->GetImageSize(FALSE).cx
                                    : CZavuToolBar::GetMenuImageSize().cx + 2 * Look()->GetMenuImageMargin();
        }
    }

    int CountMenuItems(bool above) const {
        return static_cast<int>(std::ranges::count_if(m_panel.arElements, [&](const auto& element) {
            return IsPlaced(*element, above) && element->GetSize(m_dc) != kNoSize;
        }));
    }

    /// Answers the area that they cover.
    CRect PlaceMenuItems(bool above, int top) {
        CRect area(m_place.left, top, m_place.right, top);
        for (const auto& element : m_panel.arElements) {
            if (!IsPlaced(*element, above)) {
                continue;
            }
            if (element->GetSize(m_dc) == kNoSize) {
                element->rect = kEmpty;
                continue;
            }
            element->nTextOffsetX = m_imageWidth;
            element->rect = CRect(area.left, area.bottom, area.right, area.bottom + m_itemHeight);
            area.bottom = element->rect.bottom;
        }
        return area.IsRectEmpty() ? kEmpty : area;
    }

    /// Answers where they end.
    int PlaceIcons(int top) {
        const bool isColorGallery = m_panel.pPaletteButton->IsColorButton() != FALSE;
        CPoint next(m_place.left, top);
        int rowBottom = top;
        for (const auto& element : m_panel.arElements) {
            if (IsIcon(element.get())) {
                element->StepSizeMode(FALSE);
                const CSize size = element->GetSize(m_dc);
                if (next.x > m_place.left && next.x + size.cx > m_iconsRight) {
                    next = CPoint(m_place.left, next.y + size.cy);
                }
                element->rect = CRect(next, size);
                next.x += size.cx;
                rowBottom = std::max<int>(rowBottom, element->rect.bottom);
            } else if (!IsMenuItem(element.get())) {
                const bool isFirst = rowBottom == top;
                next = CPoint(m_place.left, isFirst ? top : rowBottom + 1);
                element->OnCalcTextSize(m_dc);
                const int extra = isColorGallery ? 1 : 0;
                if (element->strText.IsEmpty()) {
                    element->rect = kEmpty;
                    next.y += isFirst ? 0 : extra;
                } else {
                    element->rect = CRect(next, CSize(m_iconsRight - m_place.left, element->GetSize(m_dc).cy));
                    next.y = element->rect.bottom + extra;
                }
                rowBottom = next.y;
            }
        }
        return rowBottom;
    }

    /// There the looks draw the outer edges of the icons.
    void MarkOpenSides() {
        constexpr int kBeside = 2;  // the next icon begins at once
        const auto isOpen = [this](int x, int y) { return !IsIcon(m_panel.HitTest(CPoint(x, y))); };
        for (const auto& element : m_panel.arElements) {
            if (auto* const icon = dynamic_cast<CZavuRibbonPaletteIcon*>(element.get())) {
                const CRect& place = icon->rect;
                const CPoint middle = place.CenterPoint();
                icon->bFirstColumn = isOpen(place.left - kBeside, middle.y);
                icon->bLastColumn = isOpen(place.right + kBeside, middle.y);
                icon->bFirstRow = isOpen(middle.x, place.top - kBeside);
                icon->bLastRow = isOpen(middle.x, place.bottom + kBeside);
            }
        }
    }

    void PlaceScrollBar(int top, int bottom, int contentBottom) {
        CZavuScrollBar& bar = *m_panel.pScrollBarVert;
        const int width = m_place.right - m_iconsRight;
        bar.SetWindowPos(nullptr, m_iconsRight, top, width, bottom - top, SWP_NOZORDER | SWP_NOACTIVATE);
        const bool isScrolling = contentBottom > bottom;
        SCROLLINFO info{};
        info.cbSize = sizeof info;
        info.fMask = SIF_ALL;
        info.nMax = isScrolling ? contentBottom - top - 1 : 0;
        info.nPage = isScrolling ? static_cast<UINT>(bottom - top) : 0;
        bar.SetScrollInfo(&info);
        bar.EnableScrollBar(isScrolling ? ESB_ENABLE_BOTH : ESB_DISABLE_BOTH);
        bar.EnableWindow(isScrolling);
    }

    CZavuRibbonPanel& m_panel;
    CDC* m_dc;
    const bool m_isOpen;  ///< the popup is as high as the content needs
    CRect m_place;
    const int m_iconsRight;
    int m_itemHeight = 0;
    int m_imageWidth = 0;
};

}  // namespace

// ---- as a menu ----

void CZavuRibbonPanel::RepositionMenu(CDC* dc, const CRect& place) {
    bMoreBelow = FALSE;
    nHorzMargin = nVertMargin = 0;
    const bool isMeasured = place.IsRectEmpty();
    const int largeImageWidth = pParentCategory ? pParentCategory->GetImageSize(TRUE).cx : 0;
    const int imageColumn = bImageColumn ? CZavuToolBar::GetMenuImageSize().cx : 0;
    int y = 0;
    int widest = 0;
    int scrolledAway = 0;
    for (int index = 0; index < GetCount(); ++index) {
        CZavuBaseRibbonElement& element = *arElements[static_cast<std::size_t>(index)];
        if (index == nScrollOffsetVert) {
            scrolledAway = y;
        }
        element.OnCalcTextSize(dc);
        element.StepSizeMode(FALSE);
        element.SetLayoutFlag(TRUE);
        CSize size = element.GetSize(dc);
        if (size == kNoSize) {
            element.rect = kEmpty;
            continue;
        }
        if (!isMeasured) {
            size.cx = place.Width();
        }
        element.nTextOffsetX = imageColumn;
        element.rect = CRect(CPoint(place.left, place.top + y), size);
        widest = std::max<int>(widest, size.cx);
        y += size.cy;
    }
    for (const auto& element : arElements) {
        if (!element->rect.IsRectEmpty()) {
            element->rect.OffsetRect(0, -scrolledAway);
            bMoreBelow = bMoreBelow || element->rect.bottom > place.bottom;
        }
    }
    if (bImageColumn) {
        widest += imageColumn + 2 * Look()->GetMenuImageMargin();
    }
    nContentWidth = widest;
    for (const auto& element : arElements) {
        if (isMeasured && !element->rect.IsRectEmpty()) {
            element->rect.right = element->rect.left + widest;
            if (largeImageWidth > 0 && dynamic_cast<CZavuRibbonSeparator*>(element.get())) {
                element->rect.left += largeImageWidth + nHorzMargin;
            }
        }
        // Edits move their windows along.
        element->OnAfterChangeRect(dc);
    }
    rect = CRect(place.left, place.top, place.left + nContentWidth, place.top + y);
}

// ---- as the drop-down of a gallery ----

void CZavuRibbonPanel::RepositionPalette(CDC* dc, const CRect& place) {
    if (place == kEmpty || !pPaletteButton) {
        return;
    }
    nScrollOffsetVert = 0;
    nHorzMargin = nVertMargin = 0;
    PaletteLayout(*this, dc, place).Run();
    nContentWidth = rect.Width();
}

CSize CZavuRibbonPanel::GetPaletteMenuSize() {
    CZavuRibbonPaletteButton* const gallery = pPaletteButton;
    CWnd* const window = gallery ? gallery->GetParentWnd() : nullptr;
    if (!window || !window->m_hWnd) {
        return {-1, -1};
    }
    constexpr int kBesideImage = 12;
    const bool isUndo = dynamic_cast<CZavuRibbonUndoButton*>(gallery) != nullptr;
    const int imageColumn = isUndo ? 0
                                   : CZavuToolBar::GetMenuImageSize().cx + GlobalData().Scale(kBesideImage) +
                                         2 * Look()->GetMenuImageMargin();
    CClientDC dc(window);
    const CZavuSavedDC saved(&dc);
    CFont* const font = window->GetFont();
    dc.SelectObject(font ? font : &GlobalData().fontRegular);
    CSize labels(0, 0);
    CSize items(0, 0);
    for (const auto& element : arElements) {
        element->SetInitialMode(FALSE);
        element->OnCalcTextSize(&dc);
        const CSize size = element->GetSize(&dc);
        if (IsMenuItem(element.get())) {
            items = CSize(std::max<int>(items.cx, size.cx + imageColumn), items.cy + size.cy);
        } else if (!IsIcon(element.get())) {
            labels = CSize(std::max(labels.cx, size.cx),
                           std::max<int>(labels.cy, size.cy + (gallery->IsColorButton() ? 1 : 0)));
        }
    }
    const CSize item = gallery->GetItemSize();
    return {std::max<int>(items.cx, std::max(labels.cx, item.cx) + ::GetSystemMetrics(SM_CXVSCROLL)),
            item.cy + items.cy + labels.cy};
}

CRect CZavuRibbonPanel::GetPaletteRect() const {
    CRect area = rect;
    if (!rectTopArea.IsRectEmpty()) {
        area.top = rectTopArea.bottom;
    }
    if (!rectBottomArea.IsRectEmpty()) {
        area.bottom = rectBottomArea.top;
    }
    return area;
}

void CZavuRibbonPanel::ScrollPalette(int value, BOOL relative) {
    const int step = relative ? value : nScrollOffsetVert - value;
    if (step == 0) {
        return;
    }
    nScrollOffsetVert -= step;
    for (const auto& element : arElements) {
        if (IsMenuItem(element.get())) {
            continue;
        }
        if (!element->rect.IsRectEmpty()) {
            element->rect.OffsetRect(0, step);
        }
        if (auto* const icon = dynamic_cast<CZavuRibbonPaletteIcon*>(element.get())) {
            icon->UpdateCheckRect();
        }
    }
}

void CZavuRibbonPanel::MakePaletteItemVisible(CZavuBaseRibbonElement* element, BOOL updateScrollBar) {
    if (!IsIcon(element) || element->rect.IsRectEmpty()) {
        return;
    }
    const CRect area = GetPaletteRect();
    const int former = nScrollOffsetVert;
    if (element == GetFirstTabStop()) {
        ScrollPalette(0);
    } else if (element->rect.top < area.top) {
        ScrollPalette(area.top - element->rect.top, TRUE);
    } else if (element->rect.bottom > area.bottom) {
        ScrollPalette(area.bottom - element->rect.bottom, TRUE);
    }
    if (nScrollOffsetVert == former) {
        return;
    }
    if (CWnd* const window = GetParentWnd()) {
        window->RedrawWindow(&area);
    }
    if (updateScrollBar && pScrollBarVert && pScrollBarVert->m_hWnd) {
        pScrollBarVert->SetScrollPos(nScrollOffsetVert);
    }
}

// ---- drawing ----

void CZavuRibbonPanel::DoPaint(CDC* dc) {
    if (rect.IsRectEmpty() || !dc->RectVisible(&rect)) {
        return;
    }
    const CZavuSavedDC saved(dc);
    const COLORREF lookColor =
        pParentCategory && !pPaletteButton ? Look()->OnDrawRibbonPanel(dc, this, rect, rectCaption) : CLR_NONE;
    const COLORREF textColor = lookColor == CLR_NONE ? GlobalData().clrBarText : lookColor;
    if (!rectCaption.IsRectEmpty() && dc->RectVisible(&rectCaption)) {
        Look()->OnDrawRibbonPanelCaption(dc, this, rectCaption);
    }
    if (dc->RectVisible(&launchButton.rect)) {
        launchButton.OnDraw(dc);
    }
    dc->SetTextColor(textColor);
    if (IsCollapsed()) {
        if (dc->RectVisible(&collapsedButton.rect)) {
            collapsedButton.OnDraw(dc);
        }
    } else if (pPaletteButton) {
        DoPaintPalette(dc);
    } else {
        DrawElements(*this, dc, textColor);
    }
}

void CZavuRibbonPanel::DoPaintPalette(CDC* dc) {
    CZavuRibbonPaletteButton& gallery = *pPaletteButton;
    const bool isUndo = dynamic_cast<CZavuRibbonUndoButton*>(&gallery) != nullptr;
    CRect icons = rect;
    CRect lines[] = {kEmpty, kEmpty};
    if (!rectTopArea.IsRectEmpty()) {
        if (pParentMenuBar) {
            FillAsMenu(dc, *pParentMenuBar, rectTopArea);
        }
        lines[0] = CRect(rectTopArea.left, rectTopArea.bottom, rectTopArea.right, rectTopArea.bottom + 1);
        icons.top = lines[0].bottom;
    }
    if (!rectBottomArea.IsRectEmpty()) {
        if (pParentMenuBar && !isUndo) {
            FillAsMenu(dc, *pParentMenuBar, rectBottomArea);
        }
        lines[1] = CRect(rectBottomArea.left, rectBottomArea.top - 1, rectBottomArea.right, rectBottomArea.top);
        icons.bottom = lines[1].top;
    }
    if (gallery.imagesItems.GetCount() > 0) {
        gallery.imagesItems.PrepareDrawImage(gallery.GetIconSize());
    }
    {
        const CZavuSavedDC clipped(dc);
        dc->IntersectClipRect(&icons);
        for (const auto& element : arElements) {
            if (!IsMenuItem(element.get()) && dc->RectVisible(&element->rect)) {
                element->OnDraw(dc);
            }
        }
    }
    for (const auto& element : arElements) {
        if (IsMenuItem(element.get())) {
            element->bMenuItemLook = TRUE;
            element->OnDraw(dc);
        }
    }
    for (const CRect& line : lines) {
        if (!line.IsRectEmpty()) {
            Look()->OnDrawSeparator(dc, pParentMenuBar, line, FALSE);
        }
    }
    gallery.imagesItems.EndDrawImage();
}
