// Where the parts of the date field lie, and how they are drawn.

#include <algorithm>
#include <ranges>

#include "platform/app/drawing/PaintDc.h"
#include "uilib/controls/SelectedFont.h"
#include "uilib/controls/edits/Edit.h"
#include "uilib/controls/pickers/dates/DateTimeCtrl.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/planner/calendar/Calendar.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/calendar/LocaleSwitcher.h"
#include "uilib/themes/Borders.h"
#include "uilib/themes/VisualManager.h"

namespace {

constexpr UINT kLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;

/// The look draws a line around the field, and another in the colour of its ground.
int BorderWidth() {
    return 2 * LineWidth();
}

int SpinWidth(int height) {
    return height - GlobalData().Scale(4);
}

int DropButtonWidth(int height) {
    return height - GlobalData().Scale(2);
}

}  // namespace

// ---- places ----

void CZavuDateTimeCtrl::OnNcCalcSize(BOOL, LPNCCALCSIZE_PARAMS sizes) {
    Default();
    if (GetStyle() & WS_BORDER) {
        const int more = BorderWidth() - ::GetSystemMetrics(SM_CXBORDER);
        ::InflateRect(&sizes->rgrc[0], -more, -more);
    }
}

void CZavuDateTimeCtrl::OnSize(UINT, int, int) {
    Default();
    ResetLayout();
}

void CZavuDateTimeCtrl::ResetLayout() {
    if (!m_hWnd || m_bInLayout) {
        return;
    }
    const CZavuScopedValue inLayout(m_bInLayout, true);
    CRect client;
    GetClientRect(&client);
    AdjustControl(client);
    Invalidate();
}

void CZavuDateTimeCtrl::AdjustControl(const CRect& area) {
    const CZavuLocaleSwitcher locale(m_bKeepLocale);
    CClientDC dc(this);
    const CZavuSelectedFont font(&dc, *this);
    m_editor.BuildPartsFromLocale();
    TEXTMETRIC metrics{};
    dc.GetTextMetrics(&metrics);
    const int height = m_bAutoResize ? metrics.tmHeight + GlobalData().Scale(6) : area.Height();

    m_partRects.clear();
    m_rectText.SetRect(GlobalData().Scale(2), 0, area.right, height);
    if (m_editor.HasCheckBox()) {
        m_partRects.emplace_back(1, 1, height - 1, height - 1);
        m_rectText.left = m_partRects.front().right + GlobalData().Scale(2);
    }
    MeasureParts(dc);

    int width = area.Width();
    if (m_bAutoResize) {
        width = m_rectText.right + (m_bSpin ? SpinWidth(height) : 0) + (HasDropButton() ? DropButtonWidth(height) : 0);
        const int frame = GetStyle() & WS_BORDER ? 2 * BorderWidth() : 0;
        SetWindowPos(nullptr, 0, 0, width + frame, height + frame, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    }
    PlaceButtons(width, height);
}

/// A date whose parts are as wide as any.
COleDateTime CZavuDateTimeCtrl::BuildMeasureSample(CDC& dc) const {
    const auto sample = [](int month) { return COleDateTime(2000, month, 20, 0, 0, 0); };
    const auto width = [&](int month) {
        return dc.GetTextExtent(m_editor.GetPartText(Part::Month, sample(month), m_nMonthFormat)).cx;
    };
    return sample(std::ranges::max(std::views::iota(1, dates::kMonthsPerYear + 1), {}, width));
}

void CZavuDateTimeCtrl::MeasureParts(CDC& dc) {
    const COleDateTime morning = BuildMeasureSample(dc);
    const COleDateTime evening = dates::AddSeconds(morning, dates::kSecondsPerDay / 2);
    const std::vector<Part>& parts = m_editor.Parts();
    int x = m_rectText.left;
    for (std::size_t index = m_partRects.size(); index < parts.size(); ++index) {
        const auto widthAt = [&](const COleDateTime& date) {
            return dc.GetTextExtent(m_editor.GetPartText(parts[index], date, m_nMonthFormat)).cx;
        };
        m_partRects.emplace_back(x, m_rectText.top, x + std::max(widthAt(morning), widthAt(evening)),
                                 m_rectText.bottom);
        x = m_partRects.back().right + dc.GetTextExtent(m_editor.SeparatorBehind(static_cast<int>(index))).cx;
    }
    m_rectText.right = x + GlobalData().Scale(2);
}

CRect CZavuDateTimeCtrl::GetPartRect(int index) const {
    const CRect& rect = m_partRects[static_cast<std::size_t>(index)];
    const int firstText = m_editor.HasCheckBox();
    if (index < firstText || !(GetExStyle() & WS_EX_LAYOUTRTL)) {
        return rect;
    }
    // Where there is too little room, it is the end that is cut.
    const int ends =
        m_partRects[static_cast<std::size_t>(firstText)].left + std::min(m_partRects.back().right, m_nTextEnd);
    return {ends - rect.right, rect.top, ends - rect.left, rect.bottom};
}

void CZavuDateTimeCtrl::PlaceButtons(int width, int height) {
    const int spinWidth = m_bSpin ? std::max(SpinWidth(height), 0) : 0;
    m_nTextEnd = width - spinWidth;
    m_rectDropButton.SetRectEmpty();
    if (HasDropButton()) {
        m_rectDropButton.SetRect(m_nTextEnd - DropButtonWidth(height), 0, m_nTextEnd, height);
        m_nTextEnd = m_rectDropButton.left;
    }
    if (m_spinButton.m_hWnd) {
        m_spinButton.SetWindowPos(nullptr, width - spinWidth, 0, spinWidth, m_bSpin ? height : 0,
                                  SWP_NOZORDER | SWP_NOACTIVATE | (m_bSpin ? SWP_SHOWWINDOW : SWP_HIDEWINDOW));
        EnableSpin();
    }
}

// ---- picture ----

void CZavuDateTimeCtrl::OnNcPaint() {
    if (GetStyle() & WS_BORDER) {
        CZavuVisualManager::GetInstance()->OnDrawControlBorderNC(this);
    }
}

COLORREF CZavuDateTimeCtrl::FillBackground(CDC& dc, const CRect& rect, bool isEnabled) {
    if (m_clrBackground != CLR_NONE) {
        dc.FillSolidRect(&rect, m_clrBackground);
    } else if (!m_bVisualManagerStyle) {
        dc.FillRect(&rect, isEnabled ? &GlobalData().brWindow : &GlobalData().brBtnFace);
    } else {
        CZavuEdit edit;
        CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
        ::FillRect(dc, &rect, look.GetEditCtrlBackgroundBrush(&edit));
        return look.GetEditCtrlTextColor(&edit);
    }
    return GlobalData().clrWindowText;
}

void CZavuDateTimeCtrl::DrawItem(LPDRAWITEMSTRUCT item) {
    const CZavuLocaleSwitcher locale(m_bKeepLocale);
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    CDC& dc = *CDC::FromHandle(item->hDC);
    const bool isEnabled = !(item->itemState & ODS_DISABLED);
    const bool isLive = isEnabled && m_bTicked;
    const COLORREF usual = FillBackground(dc, item->rcItem, isEnabled);
    const CZavuSelectedFont font(&dc, *this);
    dc.SetBkMode(TRANSPARENT);

    if (m_editor.HasCheckBox()) {
        const bool isCurrent = GetFocus() == this && m_editor.CurrentIndex() == 0;
        const CRect& place = m_partRects.front();
        const CSize size = look.GetCheckRadioDefaultSize();
        look.OnDrawCheckBox(&dc, CRect(place.CenterPoint() - CSize(size.cx / 2, size.cy / 2), size),
                            isCurrent || m_bCheckHot, m_bTicked, isEnabled);
        if (isCurrent) {
            dc.DrawFocusRect(&place);
        }
    }
    const int saved = dc.SaveDC();
    dc.IntersectClipRect(m_rectText.left, item->rcItem.top, m_nTextEnd, item->rcItem.bottom);
    // Grey, too, is the day at which editing would begin, and what is no date yet.
    const COLORREF color = !isLive || IsUnset() || IsRefused() ? GlobalData().clrGrayedText
                           : m_clrText != CLR_NONE             ? m_clrText
                                                               : usual;
    for (int index = m_editor.HasCheckBox(); index < ItemCount(); ++index) {
        DrawPart(dc, index, color);
    }
    dc.RestoreDC(saved);
    if (!m_rectDropButton.IsRectEmpty()) {
        look.OnDrawDateTimeDropButton(&dc, m_rectDropButton, !isLive, isLive && m_pPopup, isLive && m_bDropHot, this);
    }
}

void CZavuDateTimeCtrl::DrawPart(CDC& dc, int index, COLORREF color) {
    CRect rect = GetPartRect(index);
    dc.SetTextColor(color);
    if (index + 1 < ItemCount()) {
        const CRect next = GetPartRect(index + 1);
        CRect gap(std::min(rect.right, next.right), rect.top, std::max(rect.left, next.left), rect.bottom);
        dc.DrawText(m_editor.SeparatorBehind(index), &gap, kLine);
    }
    const Part part = m_editor.Parts()[static_cast<std::size_t>(index)];
    const CString text = GetShownText(part);
    if (index == m_editor.CurrentIndex() && m_bTicked && GetFocus() == this) {
        ZAVU_CALENDAR_COLORS colors;
        if (m_bVisualManagerStyle) {
            CZavuCalendar calendar;
            CZavuVisualManager::GetInstance()->GetCalendarColors(&calendar, colors);
        }
        const CSize size = dc.GetTextExtent(text);
        const CPoint corner(rect.left + (rect.Width() - size.cx) / 2, rect.top + (rect.Height() - size.cy) / 2);
        dc.FillSolidRect(CRect(corner, size),
                         colors.clrSelected != CLR_NONE ? colors.clrSelected : GlobalData().clrHilite);
        dc.SetTextColor(colors.clrSelectedText != CLR_NONE ? colors.clrSelectedText : GlobalData().clrTextHilite);
    }
    dc.DrawText(text, &rect, kLine | DT_CENTER | DT_NOCLIP);
}
