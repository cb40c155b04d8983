#include "uilib/themes/looks/TaskGroups.h"

#include <algorithm>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/tabs/panes/tasks/TasksPane.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Fills.h"

TaskGroupCaption::TaskGroupCaption(CZavuVisualManager& look, CDC* dc, CZavuTasksPaneGroup& group, BOOL highlighted,
                                   BOOL pressed, BOOL canCollapse)
    : m_look(look),
      m_pDC(dc),
      m_group(group),
      m_bHighlighted(highlighted),
      m_bPressed(pressed),
      m_bCanCollapse(canCollapse),
      m_rect(group.m_rectCaption) {}

bool TaskGroupCaption::IsInToolBox() const {
    return m_group.GetPane().IsToolBox();
}

void TaskGroupCaption::FillToolBoxBand(COLORREF base) const {
    const auto [left, top, right, bottom] = static_cast<RECT>(m_group.m_rectCaption);
    FillUpwards(m_pDC, CRect(left + 1, top + 1, right - 1, bottom - 2), Scaled(base, 105), Scaled(base, 120));
    FillSolid(m_pDC, CRect(left + 1, bottom - 1, right - 1, bottom), Scaled(base, 120));
}

void TaskGroupCaption::DrawExpandBox(COLORREF ground) {
    if (!m_bCanCollapse) {
        return;
    }
    const int margin = GlobalData().Scale(6);
    const int side = GlobalData().ScaleRounded(9);
    const CRect box(CPoint(m_rect.left + 1 + margin, m_rect.CenterPoint().y - side / 2), CSize(side, side));
    FillSolid(m_pDC, box, ground);
    m_look.OnDrawGridExpandBox(m_pDC, box, !m_group.m_bCollapsed, GlobalData().clrBarText);
    constexpr int kTextsOfEntries = 24;  // behind their images
    m_rect.left += GlobalData().Scale(kTextsOfEntries);
    m_bCanCollapse = FALSE;
}

COLORREF TaskGroupCaption::TextColor(COLORREF normal, COLORREF hot) const {
    return m_bHighlighted && m_bCanCollapse ? ColorOr(m_group.m_clrTextHot, hot) : ColorOr(m_group.m_clrText, normal);
}

void TaskGroupCaption::DrawLabel(COLORREF color, UINT ellipsis, int indent) const {
    const int iconMargin = GlobalData().Scale(5);
    const CZavuTasksPane& pane = m_group.GetPane();
    if (m_group.ShowsIcon()) {
        m_look.OnDrawTasksGroupIcon(m_pDC, &m_group, iconMargin, m_bHighlighted, m_bPressed, m_bCanCollapse);
    }
    const int margin = pane.GetMetric(CZavuTasksPane::CaptionHorzOffset);
    CRect label = m_rect;
    label.left += GlobalData().Scale(indent) + (m_group.ShowsIcon() ? m_group.m_sizeIcon.cx + iconMargin : margin);
    label.top += pane.GetMetric(CZavuTasksPane::CaptionVertOffset);
    label.right = std::max<int>(label.left, m_rect.right - (m_bCanCollapse ? m_rect.Height() : margin));
    const CZavuSavedDC saved(m_pDC);
    m_pDC->SelectObject(&GlobalData().fontBold);
    m_pDC->SetBkMode(TRANSPARENT);
    DrawColoredText(m_pDC, m_group.m_strName, label, DT_SINGLELINE | DT_VCENTER | ellipsis, color);
}

bool TaskGroupCaption::HasArrow() const {
    return m_bCanCollapse && m_group.HasCaption() && !IsInToolBox();
}

int TaskGroupCaption::ArrowGlyph() const {
    return m_group.m_bCollapsed ? CZavuMenuImages::kArrowDown : CZavuMenuImages::kArrowUp;
}

void TaskGroupCaption::DrawArrow(COLORREF label) const {
    const CSize size = CZavuMenuImages::Size();
    const int half = (m_rect.Height() + 1) / 2;
    const CPoint at(std::max<int>(m_rect.left, m_rect.right - half - (size.cx + 1) / 2),
                    std::max<int>(m_rect.top, m_rect.bottom - half - (size.cy + 1) / 2));
    CRect arrow(at, size);
    if (!HasArrow() || arrow.right > m_rect.right || arrow.bottom > m_rect.bottom) {
        return;
    }
    if (m_bHighlighted) {
        DrawFrame(m_pDC, arrow, GlobalData().clrWindow, GlobalData().clrBarShadow);
    }
    const int colorSet =
        GlobalData().IsHighContrast() ? CZavuMenuImages::GetSetForBackground(label, FALSE) : CZavuMenuImages::kBlack;
    CZavuMenuImages::Draw(m_pDC, ArrowGlyph(), at, colorSet);
}
