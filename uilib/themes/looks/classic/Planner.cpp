#include <algorithm>

#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/views/PlannerViewDay.h"
#include "uilib/planner/views/PlannerViewMonth.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Fills.h"

namespace {

constexpr COLORREF kWhite = RGB(255, 255, 255);
constexpr COLORREF kBlack = RGB(0, 0, 0);
constexpr COLORREF kToday = RGB(187, 85, 3);

/// What the drawing depends on.
struct ViewState {
    bool isMonth = false;
    bool isDayFamily = false;           ///< the day view, or one derived from it
    bool isDayOrWorkWeek = false;       ///< the type of the control's current view
    COLORREF background = CLR_DEFAULT;  ///< of the control
};

ViewState StateOf(const CZavuPlannerView* view) {
    const CZavuPlannerManagerCtrl* const planner = view ? view->GetPlanner() : nullptr;
    return {dynamic_cast<const CZavuPlannerViewMonth*>(view) != nullptr,
            dynamic_cast<const CZavuPlannerViewDay*>(view) != nullptr,
            planner && planner->GetType() <= ZAVU_PLANNER_TYPE_WORK_WEEK,
            planner ? planner->GetBackgroundColor() : CLR_DEFAULT};
}

}  // namespace

void CZavuVisualManager::GetCalendarColors(CWnd* window, ZAVU_CALENDAR_COLORS& colors) {
    const CZavuGlobalData& data = GlobalData();
    colors.clrCaption = data.clrBtnFace;
    colors.clrCaptionText = data.clrBtnText;
    colors.clrSelected = data.clrHilite;
    colors.clrSelectedText = data.clrTextHilite;
    colors.clrTodayFrame = kToday;
    if (IsDisabledWindow(window)) {
        colors.clrSelected = data.clrBtnFace;
        colors.clrCaptionText = colors.clrSelectedText = colors.clrText = colors.clrTodayFrame = data.clrGrayedText;
        colors.clrLine = data.clrBtnLight;
    }
}

COLORREF CZavuVisualManager::GetPlannerTodayColor() {
    return m_clrPlannerToday;
}

COLORREF CZavuVisualManager::GetPlannerSelectionColor(CZavuPlannerView*) {
    return GlobalData().clrHilite;
}

COLORREF CZavuVisualManager::GetPlannerSeparatorColor(CZavuPlannerView*) {
    return GlobalData().clrWindowFrame;
}

COLORREF CZavuVisualManager::GetPlannerHourLineColor(CZavuPlannerView*, BOOL, BOOL) {
    return m_clrPlannerLine;
}

void CZavuVisualManager::SetPlannerCellFlags(BOOL, BOOL) {
    m_bPlannerCellToday = m_bPlannerCellSelected = FALSE;
}

void CZavuVisualManager::SetPlannerMonthDrawing(BOOL headerRow) {
    m_bPlannerMonthDrawing = headerRow;
}

void CZavuVisualManager::OnDrawPlannerDayCaption(CDC* dc, CZavuPlannerView*, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brBtnFace);
    DrawFrame(dc, rect, GlobalData().clrBtnHilite, GlobalData().clrBtnShadow);
}

void CZavuVisualManager::OnDrawPlannerDayCaptionBorder(CDC* dc, CZavuPlannerView*, CRect rect) {
    DrawFrame(dc, rect, GlobalData().clrBtnShadow, GlobalData().clrBtnHilite);
}

void CZavuVisualManager::OnDrawPlannerCaptionText(CDC* dc, CZavuPlannerView*, CRect rect, const CString& text,
                                                  COLORREF textColor, int align, BOOL highlight) {
    const int margin = GlobalData().Scale(2);
    if (highlight) {
        CRect band = rect;
        band.DeflateRect(1, 1);
        const int width = std::min<int>(band.Width(), dc->GetTextExtent(text).cx + 2 * margin);
        band.left += align == DT_RIGHT ? band.Width() - width : align == DT_CENTER ? (band.Width() - width) / 2 : 0;
        band.right = band.left + width;
        dc->FillRect(&band, &GlobalData().brHilite);
        textColor = GlobalData().clrTextHilite;
    }
    rect.DeflateRect(margin, 0);
    DrawColoredText(dc, text, rect, align | DT_VCENTER | DT_SINGLELINE, textColor);
}

COLORREF CZavuVisualManager::OnDrawAppointmentSelection(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL isToday,
                                                        BOOL selected, BOOL noBottomLine, BOOL) {
    CZavuGlobalData& data = GlobalData();
    if (StateOf(view).isMonth && !isToday && !selected) {
        return data.clrBtnText;
    }
    rect.DeflateRect(1, 1);
    if (isToday) {
        // Strong contrasts have no colour of their own for it, only a line that selected days don't have.
        constexpr int kTint = 25;
        const COLORREF mark = data.IsHighContrast() ? data.clrHilite : kToday;
        const COLORREF fill =
            data.IsHighContrast() ? data.clrBtnFace : CZavuDrawManager::MixColors(mark, data.clrBtnFace, kTint);
        const int line = GlobalData().Scale(2);
        FillSolid(dc, rect, fill);
        FillSolid(dc, CRect(rect.left, rect.bottom + 1 - line, rect.right, rect.bottom + 1), mark);
        return ReadableOn(fill, data.clrBtnText);
    }
    dc->FillRect(&rect, selected ? &data.brHilite : &data.brBtnFace);
    if (!noBottomLine) {
        DrawLine(dc, {rect.left, rect.bottom}, rect.BottomRight(), data.clrBtnShadow);
    }
    return selected ? data.clrTextHilite : data.clrBtnText;
}

void CZavuVisualManager::OnFillPlannerHatchedArea(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL working) {
    CZavuGlobalData& data = GlobalData();
    const ViewState state = StateOf(view);
    const bool isDefault = data.IsHighContrast() || state.background == CLR_DEFAULT;
    if (!state.isDayOrWorkWeek) {
        FillSolid(dc, rect, !working ? data.clrBtnFace : isDefault ? data.clrWindow : state.background);
        return;
    }
    if (!m_brPlannerHatch.GetSafeHandle()) {
        CreateCheckeredBrush(m_brPlannerHatch);
    }
    // Hours off are as dark or as light as the user's own ground, only hatched.
    const bool isStrong = data.IsHighContrast();
    const COLORREF formerText = dc->SetTextColor(isStrong    ? data.clrWindow
                                                 : isDefault ? m_clrPlannerToday
                                                             : state.background);
    const COLORREF formerBack = dc->SetBkColor(isStrong  ? (working ? data.clrWindow : data.clrBtnShadow)
                                               : working ? kWhite
                                                         : RGB(128, 128, 128));
    dc->FillRect(&rect, &m_brPlannerHatch);
    dc->SetBkColor(formerBack);
    dc->SetTextColor(formerText);
}

void CZavuVisualManager::OnFillPlannerMonthCell(CDC* dc, CZavuPlannerView*, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brBtnFace);
}

void CZavuVisualManager::OnFillPlannerAllDayArea(CDC* dc, CZavuPlannerView*, CRect rect) {
    FillSolid(dc, rect, GlobalData().clrBtnShadow);
}

void CZavuVisualManager::OnDrawPlannerAllDayItemArea(CDC* dc, CZavuPlannerView*, CRect rect, BOOL, BOOL selected) {
    if (selected) {
        dc->FillRect(&rect, &GlobalData().brWindow);
    }
}

COLORREF CZavuVisualManager::OnFillPlannerTimeRuler(CDC* dc, CZavuPlannerView*, CRect rect, COLORREF& lineColor) {
    dc->FillRect(&rect, &GlobalData().brBtnFace);
    lineColor = GlobalData().clrBtnShadow;
    return GlobalData().clrBtnText;
}

void CZavuVisualManager::OnDrawPlannerTimeLine(CDC* dc, CZavuPlannerView*, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brActiveCaption);
    DrawLine(dc, {rect.left, rect.bottom}, rect.BottomRight(), GlobalData().clrBarShadow);
}

COLORREF CZavuVisualManager::GetAppointmentDefaultColor(CZavuPlannerView*, BOOL, BOOL, DWORD) {
    return CLR_DEFAULT;
}

void CZavuVisualManager::GetAppointmentColors(CZavuPlannerView* view, BOOL selected, BOOL timed, DWORD drawFlags,
                                              COLORREF& fillColor, COLORREF& fillColor2, COLORREF& frameColor,
                                              COLORREF& frameColor2, COLORREF& textColor) {
    constexpr DWORD kGradient = 0x1;
    constexpr DWORD kSelectionKeepsColors = 0x4;
    const CZavuGlobalData& data = GlobalData();
    const ViewState state = StateOf(view);
    const bool isGradient = (drawFlags & kGradient) != 0 && data.HasFullColors();
    const bool looksSelected = selected && (drawFlags & kSelectionKeepsColors) == 0;
    if (looksSelected && (!state.isDayFamily || !timed)) {
        fillColor = state.isDayFamily ? data.clrBtnFace : data.clrHilite;
        textColor = state.isDayFamily ? data.clrBtnText : data.clrTextHilite;
    }

    const bool hasLooksFill = isGradient && fillColor == CLR_DEFAULT && state.background == CLR_DEFAULT;
    if (fillColor == CLR_DEFAULT) {
        if (isGradient) {
            fillColor = hasLooksFill ? m_clrPlannerToday : state.background;
        } else if (state.isDayFamily || !timed) {
            fillColor = data.clrWindow;
        }
    }
    if (textColor == CLR_DEFAULT) {
        textColor = data.IsHighContrast() && fillColor != CLR_DEFAULT ? ReadableOn(fillColor, data.clrWindowText)
                                                                      : data.clrWindowText;
    }
    fillColor2 = fillColor;
    frameColor = frameColor2 = data.clrWindowFrame;
    if (!isGradient) {
        return;
    }
    if (!looksSelected) {
        fillColor2 = hasLooksFill ? kWhite : CZavuDrawManager::MixColors(fillColor, kWhite, 25);
    }
    frameColor = CZavuDrawManager::MixColors(fillColor, kBlack, 75);
    if (!selected) {
        frameColor2 = frameColor;
    }
}

DWORD CZavuVisualManager::GetPlannerDrawFlags() {
    return 0;
}

int CZavuVisualManager::GetPlannerRowExtraHeight() {
    return 0;
}
