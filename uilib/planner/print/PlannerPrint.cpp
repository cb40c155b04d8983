/*
 * Prints a planner's appointments on one page, in steps that share the state of a job.
 * OnBeginPrinting takes over dates, flags and appointments from the planner and makes the scale
 * and the fonts for the paper. The first OnPrint then runs AdjustLayout, which divides the page
 * among header, footer and appointments; OnPrint itself draws just the two bands. DrawCells paints
 * the grid, the appointments and the counts of hidden ones, using m_arDayRects. The place of an
 * appointment on paper is kept in the appointment, so it is reset before a new placement and when
 * the printer is destroyed.
 */
#include "uilib/planner/print/PlannerPrint.h"

#include <algorithm>

#include "platform/app/printing/PrintInfo.h"
#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/model/PlannerText.h"
#include "uilib/planner/views/PlannerCaptions.h"

namespace {

// Both distances are multiplied by m_szScale where they are used.
constexpr int kBandGap = 6;
constexpr int kRowPadding = 4;
// DT_VCENTER works only together with DT_SINGLELINE. DT_NOPREFIX keeps an ampersand in a text from
// becoming an underline.
constexpr UINT kOneLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;

}  // namespace

IMPLEMENT_DYNCREATE(CZavuPlannerPrint, CObject)

CZavuPlannerPrint::~CZavuPlannerPrint() {
    ResetAppointments();
}

// ---- a job ----

void CZavuPlannerPrint::OnPreparePrinting(CPrintInfo* info) {
    if (info) {
        info->SetMinPage(1);
        info->SetMaxPage(1);
        // There is just one page, so the dialog's choices of a selection and of page numbers are
        // switched off.
        info->m_pPD->m_pd.Flags |= PD_NOSELECTION | PD_NOPAGENUMS;
    }
}

// Without a planner window, an info and a usable device context, the state stays as it was and no
// new layout is asked for.
void CZavuPlannerPrint::OnBeginPrinting(CDC* dc, CPrintInfo* info, CZavuPlannerManagerCtrl* planner) {
    if (!planner || !planner->m_hWnd || !info || !dc || !dc->m_hDC) {
        return;
    }
    m_dwDrawFlags = planner->GetDrawFlags();
    m_dtDate = planner->GetDate();
    m_dtDateStart = planner->GetDateStart();
    m_dtDateEnd = planner->GetDateEnd();
    m_nFirstHour = planner->GetFirstPrintHour();
    m_nLastHour = planner->GetLastPrintHour();
    SetCompressWeekend(planner->IsCompressWeekend());
    CalculateDates(m_dtDate);
    // The query reads the range, so it has to come after CalculateDates.
    m_arQueryApps.Refill(
        [&](CZavuAppointmentArray& found) { planner->QueryAppointments(found, m_dtDateStart, m_dtDateEnd); });

    const CClientDC screen(planner);
    // Font sizes are in pixels of the screen. A height of -12 at 96 dots per inch becomes -75 at
    // 600, which is the same size on paper.
    const auto toPaper = [&](int size, int axis) {
        return ::MulDiv(size, dc->GetDeviceCaps(axis), screen.GetDeviceCaps(axis));
    };
    // Lines and distances on paper don't depend on how fine the screen is.
    constexpr int kUsualResolution = 96;
    // The scale is a whole number: 600 / 96 gives 6. A device coarser than 96 would give 0 and
    // lose its lines and distances, hence the lower bound of 1.
    m_szScale.SetSize(std::max(dc->GetDeviceCaps(LOGPIXELSX) / kUsualResolution, 1),
                      std::max(dc->GetDeviceCaps(LOGPIXELSY) / kUsualResolution, 1));
    LOGFONT font{};
    planner->GetFont()->GetLogFont(&font);
    font.lfWidth = toPaper(font.lfWidth, LOGPIXELSX);
    font.lfHeight = toPaper(font.lfHeight, LOGPIXELSY);
    m_fontRegular.DeleteObject();
    m_fontRegular.CreateFontIndirect(&font);
    // Both fonts are made from m_fontRegular, which has to exist by now. The 900 is in tenths of a
    // degree and turns the text a quarter circle.
    DeriveFont(m_fontBold, 3, FW_BOLD);
    DeriveFont(m_fontVertical, 3, font.lfWeight, 900);

    // AdjustLayout takes a band that is not empty for one in use, so a rectangle left from an
    // earlier job would keep its room even after the band was switched off.
    m_rectApps = m_rectPageHeader = m_rectPageFooter = CRect();
    m_dtPrintTime = COleDateTime::GetCurrentTime();
    m_nCurrentPage = 0;
    // The layout waits for the first OnPrint because it starts from the drawing area in
    // m_rectDraw.
    m_bAdjustLayout = TRUE;
}

void CZavuPlannerPrint::OnPrint(CDC* dc, CPrintInfo* info) {
    // The layout is made once for a job; later calls find the flag cleared and use the same
    // rectangles.
    if (std::exchange(m_bAdjustLayout, FALSE)) {
        AdjustLayout(dc, info);
    }
    m_nCurrentPage = static_cast<int>(info->m_nCurPage);
    dc->SetBkMode(TRANSPARENT);
    dc->SetTextColor(m_clrText);
    OnDrawPageHeader(dc);
    OnDrawPageFooter(dc);
}

int CZavuPlannerPrint::GetViewDuration() const {
    // Both ends count: a Monday and the Sunday after it are 6 days apart but make 7 days.
    return dates::WholeDays(m_dtDateStart, m_dtDateEnd) + 1;
}

int CZavuPlannerPrint::FirstDay() const {
    return dates::Day(m_dtDateStart);
}

void CZavuPlannerPrint::SetRange(int firstDay, int days) {
    m_dtDateStart = dates::At(firstDay);
    // The first day is itself one of the days, so a range of 1 day begins and ends on the same
    // day.
    m_dtDateEnd = dates::EndOf(firstDay + days - 1);
}

// ---- the layout ----

void CZavuPlannerPrint::DeriveFont(CFont& font, int thirds, int weight, int escapement) const {
    // The size is given in thirds of the regular font: 3 keeps it, 9 makes it three times as
    // large. A width of 0, which leaves the choice to GDI, stays 0.
    LOGFONT shape{};
    m_fontRegular.GetLogFont(&shape);
    shape.lfHeight = ::MulDiv(shape.lfHeight, thirds, 3);
    shape.lfWidth = ::MulDiv(shape.lfWidth, thirds, 3);
    shape.lfWeight = weight;
    // In its usual graphics mode GDI expects both angles to be equal.
    shape.lfEscapement = shape.lfOrientation = escapement;
    font.DeleteObject();
    font.CreateFontIndirect(&shape);
}

int CZavuPlannerPrint::LineHeight(CDC* dc, const CFont& font) {
    const CZavuViewFont selected(dc, font);
    TEXTMETRIC metrics{};
    dc->GetTextMetrics(&metrics);
    return metrics.tmHeight;
}

CRect CZavuPlannerPrint::Deflated(CRect rect, int x, int y) const {
    // x and y are in units of m_szScale: at a scale of 6, an x of 2 takes 12 device units off the
    // left and off the right.
    rect.DeflateRect(x * m_szScale.cx, y * m_szScale.cy);
    return rect;
}

void CZavuPlannerPrint::AdjustLayout(CDC* dc, CPrintInfo* info) {
    m_rectApps = info->m_rectDraw;
    if (m_bDrawPageHeader) {
        CalculatePageHeader(dc);
    }
    // The rectangle decides here, not the flag, so a header that came out empty takes no gap
    // either.
    if (!m_rectPageHeader.IsRectEmpty()) {
        m_rectApps.top = m_rectPageHeader.bottom + kBandGap * m_szScale.cy;
    }
    if (m_bDrawPageFooter) {
        CalculatePageFooter(dc);
    }
    if (!m_rectPageFooter.IsRectEmpty()) {
        m_rectApps.bottom = m_rectPageFooter.top - kBandGap * m_szScale.cy;
    }
    m_nRowHeight = LineHeight(dc, m_fontBold) + kRowPadding * m_szScale.cy;
    m_rectApps = Deflated(m_rectApps, 1, 1);

    // Bold stays selected for the steps below that measure with dc. The caption format is chosen
    // against m_arDayRects and so has to follow AdjustRects; the appointments come last, when rows
    // and days are settled.
    const CZavuViewFont bold(dc, m_fontBold);
    AdjustLayoutRect(dc, CRect(m_rectApps));
    m_arDayRects.clear();
    AdjustRects();
    AdjustCaptionFormat(dc);
    AdjustAppointments();
}

/// Two lines, three times the usual size.
void CZavuPlannerPrint::CalculatePageHeader(CDC* dc) {
    DeriveFont(m_fontPageHeader, 9, FW_BOLD);
    m_rectPageHeader = m_rectApps;
    m_rectPageHeader.bottom = m_rectApps.top + 2 * LineHeight(dc, m_fontPageHeader) + kRowPadding * m_szScale.cy;
}

void CZavuPlannerPrint::CalculatePageFooter(CDC* dc) {
    DeriveFont(m_fontPageFooter, 3, FW_NORMAL);
    m_rectPageFooter = m_rectApps;
    m_rectPageFooter.top = m_rectApps.bottom - LineHeight(dc, m_fontPageFooter) - kRowPadding * m_szScale.cy;
}

void CZavuPlannerPrint::AdjustCaptionFormat(CDC* dc) {
    CStringArray formats;
    GetCaptionFormatStrings(formats);
    m_strCaptionFormat =
        captions::ChooseFormat(*dc, formats, m_strCaptionFormat, FirstDay(), m_arDayRects, std::less_equal<>());
}

CZavuAppointments CZavuPlannerPrint::ResetAppointments() {
    for (CZavuAppointment* const appointment : m_arQueryApps) {
        appointment->ResetPrint();
    }
    // The answer is a list of its own, so changing its order does not disturb m_arQueryApps.
    return {m_arQueryApps.begin(), m_arQueryApps.end()};
}

void CZavuPlannerPrint::PlaceInCells() {
    if (!HasDayRects()) {
        return;
    }
    // Room for the label that DrawHiddenCount puts into the corner of a cell.
    const CSize hiddenCount(2 * m_nRowHeight, m_nRowHeight);
    int day = FirstDay();
    // The areas are taken as one for each day from the first on, so day has to advance with every
    // one of them.
    for (const CRect& area : Layout().PlaceInCells(ResetAppointments(), day, m_arDayRects, hiddenCount)) {
        CheckVisibleAppointments(dates::At(day++), area, TRUE);
    }
}

void CZavuPlannerPrint::CheckVisibleAppointments(const COleDateTime& date, const CRect& area, BOOL fullVisible) {
    for (CZavuAppointment* const appointment : m_arQueryApps) {
        Layout().CheckVisible(*appointment, date, area, fullVisible);
    }
}

// ---- lines ----

void CZavuPlannerPrint::DrawRule(CDC* dc, int left, int right, int y) const {
    // A filled rectangle has exactly the thickness of LineSize and grows downwards from y. To keep
    // a line inside a bottom edge, the caller subtracts the thickness first, as DrawFrame does.
    dc->FillSolidRect(left, y, right - left, LineSize().cy, m_clrPen);
}

void CZavuPlannerPrint::DrawUpright(CDC* dc, int x, int top, int bottom) const {
    dc->FillSolidRect(x, top, LineSize().cx, bottom - top, m_clrPen);
}

void CZavuPlannerPrint::DrawFrame(CDC* dc, const CRect& rect, DWORD ends) const {
    DrawRule(dc, rect.left, rect.right, rect.top);
    DrawRule(dc, rect.left, rect.right, rect.bottom - LineSize().cy);
    // The sides are drawn only where asked for, so a bar that is cut into pieces can stay open at
    // the cut.
    if (ends & CZavuAppointmentDrawStruct::kLeading) {
        DrawUpright(dc, rect.left, rect.top, rect.bottom);
    }
    if (ends & CZavuAppointmentDrawStruct::kTrailing) {
        DrawUpright(dc, rect.right - LineSize().cx, rect.top, rect.bottom);
    }
}

// ---- header, footer and captions ----

void CZavuPlannerPrint::OnDrawPageHeader(CDC* dc) {
    if (m_rectPageHeader.IsRectEmpty()) {
        return;
    }
    dc->FillRect(&m_rectPageHeader, &m_brGray);
    DrawFrame(dc, m_rectPageHeader);
    const CZavuViewFont font(dc, m_fontPageHeader);
    // Without DT_SINGLELINE, a line break in the text begins the second line.
    dc->DrawText(GetPageHeaderText(), Deflated(m_rectPageHeader, kTextIndent, 1), DT_NOPREFIX);
}

void CZavuPlannerPrint::OnDrawPageFooter(CDC* dc) {
    if (m_rectPageFooter.IsRectEmpty()) {
        return;
    }
    const CZavuViewFont font(dc, m_fontPageFooter);
    const SYSTEMTIME time = dates::Fields(m_dtPrintTime);
    CString page;
    page.Format(u"%d", m_nCurrentPage);
    // Both texts share this rectangle: the time stands at the right and the page number in the
    // middle.
    CRect rect = Deflated(m_rectPageFooter, 0, 1);
    dc->DrawText(FormatDate(time, DATE_SHORTDATE) + u" " + FormatTime(time, TIME_NOSECONDS), &rect,
                 kOneLine | DT_RIGHT);
    dc->DrawText(page, &rect, kOneLine | DT_CENTER);
}

void CZavuPlannerPrint::OnDrawHeader(CDC* dc, const CRect& rect, int) {
    dc->FillRect(&rect, &m_brGray);
}

void CZavuPlannerPrint::OnDrawCaptionDate(CDC* dc, const CRect& rect, const COleDateTime& date, BOOL center,
                                          BOOL underline, CBrush* brush) {
    OnDrawCaptionText(dc, rect, FormatPlannerDate(date, m_strCaptionFormat), center, underline, brush);
}

void CZavuPlannerPrint::OnDrawCaptionText(CDC* dc, const CRect& rect, const CString& text, BOOL center, BOOL underline,
                                          CBrush* brush) {
    if (brush) {
        dc->FillRect(&rect, brush);
    }
    CRect inner = Deflated(rect, 2, 0);
    const COLORREF former = dc->SetTextColor(m_clrText);
    const int split = text.Find(u'\n');
    // Without the split flag, center chooses between the middle and the right. With it, center has
    // no effect: a text without a line break stands at the left, otherwise the part before the
    // break goes left and the rest to the middle of the same rectangle.
    if ((m_dwDrawFlags & ZAVU_PLANNER_DRAW_SPLIT_CAPTIONS) == 0) {
        dc->DrawText(text, &inner, kOneLine | (center ? DT_CENTER : DT_RIGHT));
    } else if (split < 0) {
        dc->DrawText(text, &inner, kOneLine);
    } else {
        dc->DrawText(text.Left(split), &inner, kOneLine);
        dc->DrawText(text.Mid(split + 1), &inner, kOneLine | DT_CENTER);
    }
    dc->SetTextColor(former);
    if (underline) {
        // The rule lies just below the rectangle, not inside it.
        DrawRule(dc, rect.left, rect.right, rect.bottom);
    }
}

// ---- appointments ----

void CZavuPlannerPrint::DrawCells(CDC* dc) {
    if (!HasDayRects()) {
        return;
    }
    const CZavuViewFont font(dc, m_fontRegular);
    // Later steps paint over earlier ones, so the background comes first and the hidden counts
    // come last, where no appointment can cover them.
    OnDrawClient(dc);
    for (const CRect& line : Layout().LinesBetween(m_arDayRects, m_rectApps)) {
        line.Height() > m_szScale.cy ? DrawUpright(dc, line.left, line.top - m_szScale.cy, line.bottom + m_szScale.cy)
                                     : DrawRule(dc, line.left - m_szScale.cx, line.right, line.top);
    }
    OnDrawAppointments(dc, {}, {});
    int day = FirstDay();
    for (const CRect& cell : m_arDayRects) {
        DrawHiddenCount(dc, cell, day++);
    }
}

// With a date, only the appointments of that day are looked at, and those without a visible place
// are reported as bits instead of being drawn. Without a date every appointment is printed and the
// answer is 0.
BYTE CZavuPlannerPrint::OnDrawAppointments(CDC* dc, const CRect& area, const COleDateTime& date) {
    const bool isOneDay = dates::IsSet(date);
    BYTE hidden = 0;
    for (CZavuAppointment* const appointment : m_arQueryApps) {
        if (isOneDay && !IsAppointmentInDate(appointment, date)) {
            continue;
        }
        if (isOneDay && !appointment->IsVisiblePrint(date)) {
            // With the area's top at 500, a hidden appointment that ends at 480 counts as above
            // and one that ends at 900 as below. With a null area all of them count as above.
            const bool isBelow = !area.IsRectNull() && area.top < appointment->GetPrintRect(date).bottom;
            hidden |= isBelow ? ZAVU_PLANNER_HIDDEN_BELOW : ZAVU_PLANNER_HIDDEN_ABOVE;
            continue;
        }
        // The printer is set for the length of the call only, so that no appointment keeps a
        // pointer to this object.
        appointment->SetPrinter(this);
        appointment->OnPrint(dc, m_clrPen, m_clrText, &m_szScale, 0);
        appointment->SetPrinter(nullptr);
    }
    return hidden;
}

void CZavuPlannerPrint::DrawHiddenCount(CDC* dc, const CRect& rect, int day, bool (*counts)(const CZavuAppointment&)) {
    const COleDateTime date = dates::At(day);
    // Takes the day's appointments that have no visible place; a function in counts narrows them
    // further, and null lets all of them through.
    const auto hidden = std::ranges::count_if(m_arQueryApps, [&](const CZavuAppointment* appointment) {
        return IsAppointmentInDate(appointment, date) && !appointment->IsVisiblePrint(date) &&
               (!counts || counts(*appointment));
    });
    if (hidden == 0) {
        return;
    }
    CString text;
    text.Format(u"+%d", static_cast<int>(hidden));
    const CZavuViewFont font(dc, m_fontBold);
    const CPoint corner = Deflated(rect, 1, 1).BottomRight();
    // The label grows up and to the left from the corner and is wider than its text by the indent.
    // The bold font has to be selected before the text is measured.
    CRect label(corner - dc->GetTextExtent(text) - CSize(kTextIndent * m_szScale.cx, 0), corner);
    dc->FillRect(&label, &m_brGray);
    dc->SetTextColor(m_clrText);
    dc->DrawText(text, &label, kOneLine | DT_CENTER);
}

COLORREF CZavuPlannerPrint::TextColorOf(const CZavuAppointment& appointment) const {
    return appointment.GetForegroundColor() == CLR_DEFAULT ? m_clrText : appointment.GetForegroundColor();
}

void CZavuPlannerPrint::DrawBar(CDC* dc, const CZavuAppointment& appointment, const CZavuAppointmentDrawStruct& piece,
                                int inset) const {
    const CRect rect = Deflated(piece.GetRect(), inset, 0);
    dc->FillSolidRect(&rect,
                      appointment.GetBackgroundColor() == CLR_DEFAULT ? kPaper : appointment.GetBackgroundColor());
    DrawFrame(dc, rect, piece.GetBorder());
    CRect text = Deflated(rect, kTextIndent, 0);
    // A text that fits is centred. A longer one starts at the left and ends in an ellipsis, so
    // that its beginning stays readable.
    const bool fits = dc->GetTextExtent(appointment.GetDescription()).cx < text.Width();
    const COLORREF former = dc->SetTextColor(TextColorOf(appointment));
    dc->DrawText(appointment.GetDescription(), &text, kOneLine | (fits ? DT_CENTER : DT_END_ELLIPSIS));
    dc->SetTextColor(former);
}

void CZavuPlannerPrint::OnDrawAppointment(CDC* dc, CZavuAppointment* appointment, CZavuAppointmentDrawStruct* piece) {
    if (!dc || !dc->m_hDC || !appointment || !piece) {
        return;
    }
    if (appointment->IsLong()) {
        DrawBar(dc, *appointment, *piece, 3);
        return;
    }
    CRect rest = Deflated(piece->GetRect(), 5, 0);
    if (appointment->GetBackgroundColor() != CLR_DEFAULT) {
        dc->FillSolidRect(&rest, appointment->GetBackgroundColor());
    }
    rest = Deflated(rest, 3, 0);
    const COLORREF former = dc->SetTextColor(TextColorOf(*appointment));
    // One sample time sets the width of both time columns, so that the times of different rows
    // line up. Its day has no bearing on the width.
    const int width = dc->GetTextExtent(FormatAppointmentTime(COleDateTime(2005, 1, 1, 22, 59, 0))).cx;
    const auto drawTime = [&](const CString& text) {
        dc->DrawText(text, CRect(rest.left, rest.top, rest.left + width, rest.bottom), kOneLine | DT_RIGHT);
        rest.left += width + dc->GetTextExtent(u"0").cx;
    };
    const auto [start, finish] = CZavuPlannerLayout::TimesOf(*appointment, *piece);
    if (rest.Width() >= 2 * width) {
        drawTime(FormatAppointmentTime(start));
    }
    // drawTime has already narrowed rest by the first column. With a width of 100 and a gap of 12,
    // the start needs 200 at first, and the finish needs 300 of what is left, so 412 in all.
    if (rest.Width() >= 3 * width && IsDrawTimeFinish()) {
        // An appointment without length gets an empty text, but the column still takes its room
        // and the descriptions stay aligned.
        drawTime(appointment->GetStart() == appointment->GetFinish() ? CString() : FormatAppointmentTime(finish));
    }
    rest.DeflateRect(kTextIndent * m_szScale.cx, 0, m_szScale.cx, 0);
    dc->DrawText(appointment->GetDescription(), &rest, kOneLine | DT_END_ELLIPSIS);
    dc->SetTextColor(former);
}
