// How a row is drawn and printed.

#include <algorithm>
#include <cmath>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/items/GridMergedCells.h"
#include "uilib/grid/view/DrawingScopes.h"
#include "uilib/themes/VisualManager.h"

namespace {

constexpr int kSignSize = 9;

CRect SquareIn(const CRect& rect, int side) {
    // Not by the centre, which is rounded the other way left of the window.
    return {rect.TopLeft() + CSize(rect.Width() / 2 - side / 2, rect.Height() / 2 - side / 2), CSize(side, side)};
}

int ScaledSignSize() {
    return static_cast<int>(std::lround(kSignSize * GlobalData().GetDPIScale()));
}

int ScreenSignSize(const CRect& rect) {
    return std::min(ScaledSignSize(), rect.Width());
}

}  // namespace

void CZavuGridRow::Redraw() {
    if (!m_pGrid || !m_pGrid->m_hWnd) {
        return;
    }
    CRect rect = GetRect();
    if (!m_SubRows.empty()) {
        rect |= m_SubRows.back()->GetRect();
    }
    m_pGrid->InvalidateRowArea(rect);
    for (const auto& item : m_Items) {
        if (item && item->IsMerged()) {
            m_pGrid->InvalidateArea(item->GetMergedRect());
        }
    }
    m_pGrid->UpdateUnlessDeferred();
}

// ---- the name ----

CRect CZavuGridRow::DrawName(CDC* dc, const CString& name, CRect rect) {
    rect.DeflateRect(CZavuGridItem::GetTextMargin(), 0);
    dc->DrawText(name, &rect, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
    const CSize size = dc->GetTextExtent(name);
    m_bNameTruncated = size.cx > rect.Width();
    return {CPoint(rect.left, rect.CenterPoint().y - size.cy / 2),
            CSize(std::min<int>(size.cx, rect.Width()), size.cy)};
}

COLORREF CZavuGridRow::FillSelectedName(CDC* dc, CRect rect) {
    rect.DeflateRect(0, 1, 0, IsLeftOutOfOrder() ? 1 : 0);
    const ZAVU_GRID_COLOR_DATA& colors = m_pGrid->GetColors();
    const COLORREF usual = m_pGrid->HasFocus() ? GlobalData().clrTextHilite : GlobalData().clrHotLight;
    if (!m_pGrid->HasFocus() && colors.inactiveSelection.Draw(dc, rect)) {
        return FirstColor(colors.inactiveSelection.clrText, usual);
    }
    const auto& entry =
        m_bGroup && colors.selectedGroupRows.clrFill != CLR_NONE ? colors.selectedGroupRows : colors.selection;
    const COLORREF filled = entry.Draw(dc, rect)
                                ? usual
                                : CZavuVisualManager::GetInstance()->OnFillGridRowBackground(m_pGrid, dc, rect, TRUE);
    return FirstColor(entry.clrText, filled);
}

void CZavuGridRow::OnDrawName(CDC* dc, CRect rect) {
    if (HasValueField() && !IsAutoGroup()) {
        if (m_pGrid->IsPreviewRowEnabled()) {
            OnDrawPreview(dc, rect);
        }
        return;
    }
    const bool isFlat = m_pGrid->m_Options.flatGroupRows;
    const bool selected = IsSelected();
    const CZavuTextColorScope color(dc,
                                    selected && !isFlat ? FillSelectedName(dc, rect) : m_pGrid->GetGroupTextColor());
    CRect text = DrawName(dc, GetName(), rect);
    if (selected && isFlat) {
        text.InflateRect(GlobalData().Scale(2), GlobalData().Scale(2));
        dc->Draw3dRect(&text, m_pGrid->GetGroupTextColor(), m_pGrid->GetGroupTextColor());
    }
}

void CZavuGridRow::OnDrawPreview(CDC*, CRect) {}

CString CZavuGridRow::GetNameTooltip() {
    return m_bNameTruncated ? GetName() : CString();
}

CRect CZavuGridRow::GetNameTooltipRect() {
    CRect rect = GetRect();
    if (IsExpandable() && !m_SubRows.empty()) {
        rect.left = m_pGrid->GetTreeLeft(*this) + m_pGrid->GetTreeIndent(*this) +
                    std::max(m_pGrid->GetButtonWidth(), m_pGrid->GetHierarchyLevelOffset());
    }
    return rect.IsRectEmpty() ? CRect() : rect;
}

// ---- signs ----

void CZavuGridRow::OnDrawExpandBox(CDC* dc, CRect rect) {
    const bool isOpen = m_bExpanded && !m_SubRows.empty();
    if (m_pGrid->IsPrinting()) {
        return PrintExpandBox(dc, rect, isOpen);
    }
    const CRect box = SquareIn(rect, ScreenSignSize(rect));
    const auto& group = m_pGrid->GetColors().groupRows;
    const COLORREF color = FirstColor(group.clrFill != CLR_NONE ? group.clrText : CLR_NONE, GlobalData().clrBtnText);
    if (m_pGrid->IsVisualManagerStyle()) {
        CZavuVisualManager::GetInstance()->OnDrawGridExpandingBox(dc, box, isOpen, color);
    } else {
        CZavuVisualManager::GetInstance()->OnDrawGridExpandBox(dc, box, isOpen, color);
    }
}

void CZavuGridRow::PrintExpandBox(CDC* dc, const CRect& rect, bool isOpen) const {
    const int unit = std::max(1, m_pGrid->ToDeviceX(ScaledSignSize()) / kSignSize);
    const CRect box = SquareIn(rect, std::min({kSignSize, rect.Width() / unit, rect.Height() / unit}) * unit);
    const CPoint center = box.CenterPoint();
    const CPen pen(PS_SOLID, unit, m_pGrid->m_PrintColors.text);
    const CZavuObjectScope selected(dc, pen);
    DrawOutline(dc, box);
    DrawLine(dc, box.left + 2 * unit, center.y, box.right - 2 * unit, center.y);
    if (!isOpen) {
        DrawLine(dc, center.x, box.top + 2 * unit, center.x, box.bottom - 2 * unit);
    }
}

void CZavuGridRow::OnDrawRowMarker(CDC* dc, CRect rect) {
    if (m_pGrid->IsPrinting()) {
        return;
    }
    const CRect sign = SquareIn(rect, ScreenSignSize(rect));
    const bool isMirrored = (m_pGrid->GetExStyle() & WS_EX_LAYOUTRTL) != 0;
    const COLORREF ground = FirstColor(m_pGrid->GetColors().header.clrFill, GlobalData().clrWindow);
    CZavuMenuImages::Draw(dc, isMirrored ? CZavuMenuImages::kMarkerLeft : CZavuMenuImages::kMarkerRight, sign.TopLeft(),
                          CZavuMenuImages::GetSetForBackground(ground), sign.Size());
}

// ---- items ----

void CZavuGridRow::OnDrawItems(CDC* dc, CRect clip) {
    const CRect base = GetBaseRect();
    for (const auto& item : m_Items) {
        CRect rect = item ? m_pGrid->GetItemRectIn(base, *this, item->GetColumn()) : CRect();
        if (rect.IsRectEmpty()) {
            continue;
        }
        OnAdjustItemRect(rect, item.get());
        if (item->IsMerged()) {
            m_pGrid->QueueMergedItem(item.get());
        } else {
            m_pGrid->DrawItem(dc, *item, rect, clip);
        }
    }
}

// ---- printing ----

void CZavuGridRow::PrintName(CDC* dc, const CString& name, CRect rect) const {
    rect.DeflateRect(m_pGrid->ToDeviceX(CZavuGridItem::GetTextMargin()), 0);
    const CZavuTextColorScope color(dc, m_pGrid->m_PrintColors.text);
    CZavuGridPrinting::PrintCentered(dc, name, rect, rect & m_pGrid->GetPrintClipRect());
}

void CZavuGridRow::OnPrintName(CDC* dc, CRect rect) {
    if (!HasValueField() || IsAutoGroup()) {
        PrintName(dc, GetName(), rect);
    }
}

void CZavuGridRow::OnPrintItems(CDC* dc, CRect) {
    const CZavuGridPage& page = m_pGrid->GetPrintInfo().page;
    for (int position = page.m_nFirstColumn; position <= page.m_nLastColumn; ++position) {
        CZavuGridItem* item = GetItem(m_pGrid->GetColumnsInfoConst().OrderToIndex(position));
        const CRect rect = item ? item->GetRect() : CRect();
        if (rect.IsRectEmpty()) {
            continue;
        }
        if (item->IsMerged()) {
            m_pGrid->QueueMergedItem(item);
        } else {
            m_pGrid->PrintItem(dc, *item, rect);
        }
    }
}
