// How an item is drawn and printed.

#include <algorithm>

#include "platform/app/drawing/ImageList.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/images/Pixels.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/view/DrawingScopes.h"
#include "uilib/themes/VisualManager.h"

namespace {

constexpr int kWhole = 100;
constexpr int kHalf = 50;
constexpr int kTextInset = 2;

// For a grid that is not drawn through the look.
constexpr COLORREF kScaleLow = RGB(250, 150, 150);
constexpr COLORREF kScaleMiddle = RGB(255, 235, 132);
constexpr COLORREF kScaleHigh = RGB(99, 190, 123);
constexpr COLORREF kBarFill = RGB(205, 220, 249);
constexpr COLORREF kBarFrame = RGB(156, 186, 243);

bool IsPercent(int value) {
    return value >= 0 && value <= kWhole;
}

}  // namespace

void CZavuGridItem::Redraw() {
    if (CZavuGridCtrl* grid = GetOwnerGrid(); grid && grid->m_hWnd) {
        grid->InvalidateArea(GetCellRect());
        grid->UpdateUnlessDeferred();
    }
}

UINT CZavuGridItem::GetTextFormat() const {
    const int align = GetAlign();
    UINT format = DT_END_ELLIPSIS | DT_NOPREFIX | (align == HDF_CENTER ? DT_CENTER : align == HDF_RIGHT ? DT_RIGHT : 0);
    if (!(m_wFlags & AlignTop)) {
        format |= (m_wFlags & AlignBottom) ? DT_BOTTOM : DT_VCENTER;
    }
    if (!(m_wFlags & MultiLine)) {
        return format | DT_SINGLELINE;
    }
    return (m_wFlags & WordWrap) ? format | DT_WORDBREAK : format;
}

int CZavuGridItem::GetTextMargin() {
    return GlobalData().Scale(3);
}

void CZavuGridItem::OnDrawValue(CDC* dc, CRect rect) {
    const CZavuTextColorScope color(dc, OnFillBackground(dc, rect));
    if (!m_bEditing) {
        OnDrawColorScale(dc, rect);
        OnDrawDataBar(dc, rect);
        if (GlobalData().IsHighContrast() && GetSettings().colorScale >= 0) {
            constexpr int kMiddle = 128;
            dc->SetTextColor(CZavuPixels::GrayOf(GetScaleColor()) >= kMiddle ? RGB(0, 0, 0) : RGB(255, 255, 255));
        }
    }
    OnDrawIcon(dc, rect);
    rect.DeflateRect(GetTextMargin(), GlobalData().Scale(kTextInset));
    CZavuGridItem& shown = GetShownItem();
    m_bTextClipped = GetOwnerGrid()->DoDrawText(dc, shown.GetLabel(), rect, shown.GetTextFormat()) != FALSE;
}

// ---- the background ----

bool CZavuGridItem::IsActive() const {
    CZavuGridCtrl* grid = GetOwnerGrid();
    if (const int id = m_pRow->GetCurrentId(); id != grid->GetCurSelItemID().m_nRow && id != 0 && !m_pDetails) {
        return false;
    }
    const CZavuGridItem* current = grid->GetKnownCurrentItem();
    return current && (current == this || (IsMerged() && current->GetMerged() == GetMerged())) && grid->IsEditable();
}

COLORREF CZavuGridItem::OnFillBackground(CDC* dc, CRect rect) {
    CZavuGridCtrl* grid = GetOwnerGrid();
    const CZavuGridOptions& options = grid->m_Options;
    const CZavuGridItemSettings& settings = GetSettings();
    const ZAVU_GRID_COLOR_DATA& colors = grid->GetColors();
    const COLORREF textColor = FirstColor(settings.textColor, colors.clrText);
    const bool selected =
        IsSelectable() && (options.singleSelection && options.wholeRowSelection ? m_pRow->IsSelected() : IsSelected());
    ++rect.top;

    if (!options.highlightCurrentItem && IsActive()) {
        return FillActive(dc, rect, selected, textColor);
    }
    if (selected && m_pRow->HasValueField() && !m_bEditing) {
        rect.right += grid->HasFocus() && options.wholeRowSelection;
        const COLORREF selectedText = grid->OnFillItemBackground(dc, rect);
        const bool isOnLight = settings.colorScale >= 0 && CZavuDrawManager::IsLightColor(GetScaleColor());
        const bool keepsText = (isOnLight || IsPercent(settings.dataBar)) && !GlobalData().IsHighContrast();
        return keepsText ? GlobalData().clrBtnText : selectedText;
    }
    if (settings.background != CLR_NONE) {
        dc->FillSolidRect(&rect, settings.background);
        return textColor;
    }
    if (const CZavuGridItemID id = GetGridItemID(); !id.IsNull()) {
        const auto& stripe = grid->IsOddRow(id) ? colors.evenRows : colors.oddRows;
        if (stripe.Draw(dc, rect)) {
            return FirstColor(settings.textColor, FirstColor(stripe.clrText, textColor));
        }
    }
    const BOOL sorted = grid->IsMarkSortedColumn() && grid->GetColumnsInfo().GetColumnState(m_nColumn) != 0;
    return FirstColor(textColor, CZavuVisualManager::GetInstance()->OnFillGridItem(
                                     grid, dc, rect, selected && !m_bEditing, FALSE, sorted));
}

COLORREF CZavuGridItem::FillActive(CDC* dc, CRect rect, bool selected, COLORREF textColor) {
    CZavuGridCtrl* grid = GetOwnerGrid();
    if (const CRect button = GetButtonRect(); !button.IsRectEmpty()) {
        rect.right = button.left;
    }
    const bool framed = grid->IsSelectionFrameEnabled() ? grid->GetSelectionCount() > 1 || grid->IsGroupedByColumns()
                                                        : grid->m_Options.frameCurrentItem;
    if (framed) {
        dc->FillRect(&rect, &GlobalData().brBtnDkShadow);
        rect.DeflateRect(1, 1);
    }
    if (CBrush* brush = grid->GetBackgroundBrush()) {
        dc->FillRect(&rect, brush);
        return textColor;
    }
    return FirstColor(textColor,
                      CZavuVisualManager::GetInstance()->OnFillGridItem(grid, dc, rect, selected, TRUE, FALSE));
}

// ---- data states ----

COLORREF CZavuGridItem::GetScaleColor() const {
    CZavuGridCtrl* grid = GetOwnerGrid();
    const ZAVU_GRID_COLOR_DATA& colors = grid->GetColors();
    COLORREF low = colors.clrScaleLow;
    COLORREF middle = colors.clrScaleMiddle;
    COLORREF high = colors.clrScaleHigh;
    if (low == CLR_NONE || high == CLR_NONE) {
        low = kScaleLow;
        middle = kScaleMiddle;
        high = kScaleHigh;
        if (grid->IsVisualManagerStyle()) {
            CZavuVisualManager::GetInstance()->GetGridColorScaleColors(grid, low, middle, high);
        }
    }
    middle = FirstColor(middle, CZavuDrawManager::InterpolateColor(low, high, 0.5));
    const int value = std::min(GetSettings().colorScale, kWhole);
    COLORREF color = value == kHalf    ? middle
                     : value == 0      ? low
                     : value == kWhole ? high
                     : value > kHalf   ? CZavuDrawManager::MixColorsHSV(high, middle, 1, value - kHalf, kWhole - value)
                                       : CZavuDrawManager::MixColorsHSV(low, middle, 1, kHalf - value, value);
    if (GlobalData().IsHighContrast() && !grid->IsVisualManagerStyle()) {
        color = CZavuDrawManager::MakeColorDarker(color, 0.5);
    }
    return IsSelected() ? CZavuDrawManager::MakeColorDarker(color, 0.1) : color;
}

void CZavuGridItem::OnDrawColorScale(CDC* dc, CRect rect) {
    if (GetSettings().colorScale >= 0) {
        // The top line is the border of the row above.
        rect.top += GetOwnerGrid()->m_Options.gridLines;
        dc->FillSolidRect(&rect, GetScaleColor());
    }
}

void CZavuGridItem::OnDrawDataBar(CDC* dc, CRect rect) {
    const int value = GetSettings().dataBar;
    if (!IsPercent(value)) {
        return;
    }
    const int inset = GlobalData().Scale(1);
    rect.DeflateRect(inset, inset + 1, inset, inset);
    rect.right = rect.left + std::max(1, rect.Width() * value / kWhole);
    CZavuGridCtrl* grid = GetOwnerGrid();
    if (grid->GetColumnsInfo().GetDataBarColors(m_nColumn).Draw(dc, rect) || grid->GetColors().dataBar.Draw(dc, rect)) {
        return;
    }
    if (grid->IsVisualManagerStyle() || GlobalData().bIsBlackHighContrast) {
        CZavuVisualManager::GetInstance()->OnDrawGridDataBar(grid, dc, rect);
    } else {
        CZavuDrawManager(*dc).DrawRect(rect, kBarFill, kBarFrame);
    }
}

void CZavuGridItem::OnDrawIcon(CDC* dc, CRect& rect) {
    const CZavuGridItemSettings& settings = GetSettings();
    if (IsPercent(settings.iconSet) && !m_bEditing) {
        OnDrawDataStateIcon(dc, rect);
    }
    CImageList* images = settings.image >= 0 ? GetOwnerGrid()->m_Options.itemImages : nullptr;
    if (!images || rect.Width() < images->GetImageSize().cx) {
        return;
    }
    const CSize size = images->GetImageSize();
    images->Draw(dc, settings.image, CPoint(rect.left + 1, (rect.top + rect.bottom - size.cy + 1) / 2), ILD_NORMAL);
    rect.left += size.cx;
}

void CZavuGridItem::OnDrawDataStateIcon(CDC* dc, CRect& rect) {
    CZavuGridCtrl* grid = GetOwnerGrid();
    const CZavuGridDataStateIconSet& set = grid->GetIconSet(m_nColumn);
    const int count = set.m_Images.GetCount();
    if (count == 0) {
        return;
    }
    const int step = std::clamp(count * GetSettings().iconSet / kWhole, 0, count - 1);
    const int image = set.m_bReverseOrder ? count - step - 1 : step;
    const CSize size(grid->Zoomed(set.m_Images.GetImageSize().cx), grid->Zoomed(set.m_Images.GetImageSize().cy));
    const int margin = grid->Zoomed(GetTextMargin());
    const int inset = grid->GetScale() == 1.0 && rect.Width() - 2 * margin >= size.cx ? margin : 0;
    const CPoint corner(set.m_bAlignRight ? rect.right - inset - size.cx : rect.left + inset,
                        (rect.top + 1 + rect.bottom - size.cy) / 2);
    constexpr auto kStretch = CZavuToolBarImages::Align::Stretch;
    set.m_Images.DrawInRect(dc, CRect(corner, size), image, kStretch, kStretch);
    if (set.m_bAlignRight) {
        rect.right -= size.cx + margin;
    } else {
        rect.left += size.cx + margin;
    }
}

// ---- button and borders ----

void CZavuGridItem::OnDrawButton(CDC* dc, CRect rect) {
    CZavuVisualManager* look = CZavuVisualManager::GetInstance();
    dc->FillRect(&rect, GetOwnerGrid()->UsesBarColors() ? &GlobalData().brBarFace : &GlobalData().brBtnFace);
    if (m_wFlags & HasList) {
        look->OnDrawComboDropButton(dc, rect, !m_bEnabled, m_bButtonPressed, m_bButtonPressed, nullptr);
        return;
    }
    const CZavuTextColorScope color(dc, GlobalData().clrBtnText);
    dc->DrawText(CString(u"..."), &rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
    look->OnDrawButtonBorder(dc, nullptr, rect,
                             m_bButtonPressed ? CZavuVisualManager::kStatePressed : CZavuVisualManager::kStateNormal);
}

void CZavuGridItem::GetBorders(BOOL& top, BOOL& bottom, BOOL& left, BOOL& right) const {
    top = left = FALSE;
    bottom = right = TRUE;
}

void CZavuGridItem::GetBordersRect(CRect& borders) const {
    BOOL top, bottom, left, right;
    GetBorders(top, bottom, left, right);
    borders.SetRect(left != FALSE, top != FALSE, right != FALSE, bottom != FALSE);
}

void CZavuGridItem::OnDrawBorders(CDC* dc, CRect rect) {
    const CZavuGridCtrl* grid = GetOwnerGrid();
    if (!grid || !grid->m_hWnd || !grid->m_Options.gridLines) {
        return;
    }
    BOOL top, bottom, left, right;
    GetBorders(top, bottom, left, right);
    if (bottom) {
        dc->FillSolidRect(rect.left, rect.bottom, rect.Width() + 1, 1, grid->GetHorizontalLineColor());
    }
    if (top || (bottom && rect.left < grid->GetOpenLineRight())) {
        dc->FillSolidRect(rect.left, rect.top, rect.Width() + 1, 1, grid->GetHorizontalLineColor());
    }
    if (left) {
        dc->FillSolidRect(rect.left - 1, rect.top, 1, rect.Height(), grid->GetVerticalLineColor());
    }
    if (right) {
        dc->FillSolidRect(rect.right, rect.top, 1, rect.Height(), grid->GetVerticalLineColor());
    }
}

// ---- printing ----

void CZavuGridItem::OnPrintValue(CDC* dc, CRect rect) {
    CZavuGridCtrl* grid = GetOwnerGrid();
    const CZavuTextColorScope color(dc, grid->m_PrintColors.text);
    rect.DeflateRect(grid->ToDeviceX(GetTextMargin()), 0);
    const CRect clip = rect & grid->GetPrintClipRect();
    if (!clip.IsRectEmpty()) {
        CZavuGridItem& shown = GetShownItem();
        grid->DoDrawText(dc, shown.GetLabel(), rect, shown.GetTextFormat(), &clip);
    }
}

void CZavuGridItem::OnPrintBorders(CDC* dc, CRect rect) {
    const CZavuGridCtrl* grid = GetOwnerGrid();
    const CRect page = grid->GetPrintClipRect();
    const CRect cut = rect & page;
    if (grid->IsReport() || cut.IsRectEmpty()) {
        return;
    }
    for (const int y : {rect.top, rect.bottom}) {
        if (y >= page.top && y <= page.bottom) {
            DrawLine(dc, cut.left, y, cut.right, y);
        }
    }
    for (const int x : {rect.left, rect.right}) {
        if (x >= page.left && x <= page.right) {
            DrawLine(dc, x, cut.top, x, cut.bottom);
        }
    }
}

// ---- the tooltip ----

CString CZavuGridItem::GetValueTooltip() {
    return m_bTextClipped ? FormatItem() : CString();
}

CRect CZavuGridItem::GetValueTooltipRect() {
    return GetRect();
}
