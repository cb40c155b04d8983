// How the month calendar is drawn.

#include <algorithm>

#include "platform/app/drawing/PaintDc.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/foundation/images/Pixels.h"
#include "uilib/planner/calendar/Calendar.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/calendar/LocaleSwitcher.h"
#include "uilib/themes/VisualManager.h"

namespace {

using dates::kDaysPerWeek;

// All three channels must reach 193: (192, 192, 192) does not count as light, nor does pure
// yellow, whose blue is 0.
bool IsLight(COLORREF color) {
    constexpr int kLeast = 193;
    return GetRValue(color) >= kLeast && GetGValue(color) >= kLeast && GetBValue(color) >= kLeast;
}

/// Of the colours, the one that stands out best from both grounds.
COLORREF ClearestOn(COLORREF one, COLORREF other, std::initializer_list<COLORREF> colors) {
    // Rates a colour by its smaller distance in gray to the two grounds and takes the highest
    // rating, the earlier colour on a tie. On grounds of gray 60 and 255, the grays 0, 100 and 160
    // rate 60, 40 and 95, so 160 wins.
    return std::ranges::max(colors, {}, [&](COLORREF color) {
        const int gray = CZavuPixels::GrayOf(color);
        return std::min(std::abs(gray - CZavuPixels::GrayOf(one)), std::abs(gray - CZavuPixels::GrayOf(other)));
    });
}

// Around a selected day the frame lies between the selection's fill and the background and has to
// show against both; otherwise the frame colour is used as it is.
void FrameToday(CDC* dc, CRect cell, const ZAVU_CALENDAR_COLORS& colors, bool isSelected) {
    const COLORREF color = isSelected ? ClearestOn(colors.clrSelected, colors.clrBackground,
                                                   {colors.clrTodayFrame, colors.clrText, colors.clrSelectedText})
                                      : colors.clrTodayFrame;
    // Draw3dRect draws lines one pixel wide, so a thicker frame on a scaled display is built from
    // nested ones. The cell is a copy, and shrinking it does not affect the caller.
    for (int line = GlobalData().Scale(1); line > 0; --line) {
        dc->Draw3dRect(&cell, color, color);
        cell.DeflateRect(1, 1);
    }
}

/// From 1 to 99.
void DrawNumber(CDC* dc, int number, CRect rect, UINT format) {
    // For 7 the array holds "07" and drawing starts at the second character. From 100 on, the
    // first character would no longer be a digit.
    const WCHAR digits[] = {static_cast<WCHAR>(u'0' + number / 10), static_cast<WCHAR>(u'0' + number % 10)};
    const int skipped = number < 10 ? 1 : 0;
    dc->DrawText(digits + skipped, 2 - skipped, &rect, format | DT_NOCLIP);
}

}  // namespace

// Selects the font and answers the one it replaces, which the outermost caller has to put back
// before the device context goes.
CFont* CZavuCalendar::SelectFont(CDC* dc, BOOL bold) {
    // The handle may have ceased to be a font since it was set. The bold font was derived from it
    // and goes too, and the global fonts take over.
    if (m_hFont && ::GetObjectType(m_hFont) != OBJ_FONT) {
        m_hFont = nullptr;
        m_fontBold.DeleteObject();
    }
    if (!m_hFont) {
        return dc->SelectObject(bold ? &GlobalData().fontBold : &GlobalData().fontRegular);
    }
    // The bold variant is made when first needed and kept until the font turns out invalid.
    if (bold && !m_fontBold.m_hObject) {
        LOGFONT font{};
        ::GetObject(m_hFont, sizeof font, &font);
        font.lfWeight = FW_BOLD;
        m_fontBold.CreateFontIndirect(&font);
    }
    return dc->SelectObject(bold ? &m_fontBold : CFont::FromHandle(m_hFont));
}

void CZavuCalendar::OnPaint() {
    CPaintDC dc(this);
    OnDraw(&dc);
}

/// Inside the system's border runs a second line, in the colour of the background.
void CZavuCalendar::OnNcPaint() {
    CWnd::OnNcPaint();
    if ((GetStyle() & WS_BORDER) == 0) {
        return;
    }
    CRect window;
    CRect line;
    GetWindowRect(&window);
    GetClientRect(&line);
    ClientToScreen(&line);
    // Turns screen coordinates into those of the window, as the window's device context needs. For
    // a window at x 100 whose client area starts at 102, the client edge is 2, and inflating puts
    // the line at 1.
    line -= window.TopLeft();
    line.InflateRect(1, 1);
    ReadColors();
    CWindowDC(this).Draw3dRect(&line, m_Colors.clrBackground, m_Colors.clrBackground);
}

// Draws the client area into a foreign device context by the same path as OnPaint.
LRESULT CZavuCalendar::OnPrintClient(WPARAM dc, LPARAM flags) {
    if ((flags & PRF_CLIENT) == 0) {
        return Default();
    }
    OnDraw(CDC::FromHandle(reinterpret_cast<HDC>(dc)));
    return 0;
}

LRESULT CZavuCalendar::OnPrint(WPARAM dc, LPARAM flags) {
    if ((flags & PRF_NONCLIENT) && (GetStyle() & WS_BORDER)) {
        CRect window;
        GetWindowRect(&window);
        // The device context passed in starts at the window's corner, so the rectangle is moved to
        // the origin while keeping its size.
        window.MoveToXY(0, 0);
        CZavuVisualManager::GetInstance()->OnDrawControlBorder(CDC::FromHandle(reinterpret_cast<HDC>(dc)), window, this,
                                                               FALSE);
    }
    return Default();
}

// Lets the visual manager choose first and fills what is still CLR_NONE from the global colours.
// It runs again at each drawing, so a changed theme or system colour is picked up without further
// notice.
void CZavuCalendar::ReadColors() {
    m_Colors = {};
    CZavuVisualManager::GetInstance()->GetCalendarColors(this, m_Colors);
    const CZavuGlobalData& global = GlobalData();
    const std::pair<COLORREF*, COLORREF> defaults[] = {
        {&m_Colors.clrCaption, global.clrBtnFace},   {&m_Colors.clrCaptionText, global.clrBtnText},
        {&m_Colors.clrSelected, global.clrHilite},   {&m_Colors.clrSelectedText, global.clrTextHilite},
        {&m_Colors.clrTodayFrame, global.clrHilite}, {&m_Colors.clrBackground, global.clrWindow},
        {&m_Colors.clrText, global.clrWindowText},   {&m_Colors.clrInactiveText, global.clrGrayedText},
        {&m_Colors.clrLine, global.clrBtnShadow}};
    for (const auto& [color, usual] : defaults) {
        if (*color == CLR_NONE) {
            *color = usual;
        }
    }
}

BOOL CZavuCalendar::OnEraseBkgnd(CDC* dc) {
    ReadColors();
    CRect client;
    GetClientRect(&client);
    dc->FillSolidRect(&client, m_Colors.clrBackground);
    return TRUE;
}

void CZavuCalendar::OnDraw(CDC* target) {
    ReadColors();
    CRect client;
    GetClientRect(&client);
    // Everything is drawn into the buffer first, to avoid flicker.
    CZavuMemDC buffer(*target, this);
    CDC* const dc = &buffer.GetDC();
    dc->FillSolidRect(&client, m_Colors.clrBackground);
    dc->SetBkMode(TRANSPARENT);
    dc->SetTextColor(m_Colors.clrText);
    CFont* const former = SelectFont(dc);

    for (int index = 0; index < m_nMonths; ++index) {
        const CRect rect = RectOfMonth(m_nFirstMonth + index);
        // In fill mode the caption is drawn to the width of m_rectMonths, beyond the month's own
        // rectangle, so that rectangle cannot tell whether the month may be skipped.
        if (m_bFillMode || target->RectVisible(&rect)) {
            OnDrawMonth(dc, rect, index);
        }
    }

    // The arrows follow the caption's text colour, light or dark, and turn gray while the window
    // is disabled.
    const int colorSet = !IsWindowEnabled()                 ? CZavuMenuImages::kLightGray
                         : IsLight(m_Colors.clrCaptionText) ? CZavuMenuImages::kWhite
                                                            : CZavuMenuImages::kBlack;
    int backward = CZavuMenuImages::kLargeArrowLeft;
    int forward = CZavuMenuImages::kLargeArrowRight;
    // In a mirrored window the two sides are exchanged, so the images must be too if the arrows
    // are to point outwards.
    if (GetExStyle() & WS_EX_LAYOUTRTL) {
        std::swap(backward, forward);
    }
    // Drawn after the months, whose captions would otherwise paint over an arrow lying in them.
    CZavuMenuImages::DrawCentered(dc, backward, m_rectPrev, colorSet);
    CZavuMenuImages::DrawCentered(dc, forward, m_rectNext, colorSet);
    dc->SelectObject(former);
}

void CZavuCalendar::OnDrawMonth(CDC* dc, const CRect& rect, int index) {
    const int month = m_nFirstMonth + index;
    // A month outside the limits keeps its place in the layout but stays plain background.
    if (!IsWithinLimits(month)) {
        return;
    }
    const COLORREF formerColor = dc->GetTextColor();
    CFont* const formerFont = SelectFont(dc);

    const int left = rect.left + m_nWeekColumnWidth - 1;
    const int width = kDaysPerWeek * m_sizeCell.cx;
    // DrawCaption is called within this expression: it paints the caption, and its lower edge is
    // where the row of day names begins.
    const CRect names(CPoint(left, DrawCaption(dc, rect, month)), CSize(width, m_sizeCell.cy + 1));
    dc->SetTextColor(m_Colors.clrInactiveText);
    CRect nameCell(names.TopLeft(), CSize(m_sizeCell.cx, names.Height()));
    nameCell.DeflateRect(m_sizeMargin.cx / 2, 0);
    for (const CString& name : m_DayNames) {
        dc->DrawText(name, &nameCell, DayFormat());
        nameCell.OffsetRect(m_sizeCell.cx, 0);
    }
    dc->FillSolidRect(left, names.bottom - 1, width + 2, 1, m_Colors.clrLine);

    const int rows = DrawDays(dc, index);
    const int top = rect.top + 2 * CaptionHeight();
    if (m_bWeekNumbers) {
        DrawWeekNumbers(dc, CRect(rect.left, top, left, top + m_sizeCell.cy), month, rows);
    }
    // The line that sets off the today button lies below the last row that has days, so its height
    // changes with the month.
    if (m_bTodayButton && rows > 0 && (m_bFillMode || (GetStyle() & WS_POPUP))) {
        dc->FillSolidRect(left, top + rows * m_sizeCell.cy + 1, width + 2, 1, m_Colors.clrLine);
    }
    dc->SelectObject(formerFont);
    dc->SetTextColor(formerColor);
}

// Day names, day numbers and week numbers share this format, so that they line up in their
// columns.
UINT CZavuCalendar::DayFormat() const {
    return (m_bFillMode ? DT_CENTER : DT_RIGHT) | DT_VCENTER | DT_SINGLELINE;
}

/// Answers the caption's lower edge.
int CZavuCalendar::DrawCaption(CDC* dc, const CRect& rect, int month) const {
    CRect caption(rect.left + 1, rect.top + 1, rect.right - 1, rect.top + CaptionHeight());
    if (m_bFillMode) {
        const int gap = GetGap();
        caption.SetRect(m_rectMonths.left + gap, rect.top + gap, m_rectMonths.right - gap, caption.bottom);
    }
    const COLORREF fill = m_Colors.clrCaption;
    if (!m_bGradientCaption) {
        dc->FillSolidRect(&caption, fill);
    } else if (IsLight(fill)) {
        CZavuDrawManager(*dc).FillGradient(caption, CZavuDrawManager::ScaleColor(fill, 80), fill, TRUE);
    } else {
        CZavuDrawManager(*dc).FillGradient(caption, fill, CZavuDrawManager::ScaleColor(fill, 120), TRUE);
    }
    // Has to live until the title is formatted, because the month's name depends on the locale.
    const CZavuLocaleSwitcher locale(m_bKeepLocale);
    CString title = dates::At(dates::FirstDayOf(month)).Format(u"%B");
    title.AppendFormat(u" %04d", dates::YearOf(month));
    caption.right -= m_sizeMargin.cy;
    dc->SetTextColor(m_Colors.clrCaptionText);
    dc->DrawText(title, &caption, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
    return caption.bottom;
}

/// Answers how many rows there are, down to the last that has a day.
int CZavuCalendar::DrawDays(CDC* dc, int index) {
    CRect cells[kCells];
    int firstColumn = 0;
    int prevMonthDays = 0;
    GetDayRects(index, cells, firstColumn, prevMonthDays);
    const int firstOfMonth = dates::FirstDayOf(m_nFirstMonth + index);
    const int length = dates::LengthOf(m_nFirstMonth + index);
    const int today = dates::Today();
    // Without a drag the range is 0 to -1, which no day can lie in.
    const DayRange dragged = m_Drag && m_bMultipleSelection ? DraggedDays(*m_Drag) : DayRange{0, -1};
    // Reads the key as it is now, so the preview follows Ctrl during a drag; CommitDrag goes by
    // its state at the release.
    const bool isToggling = m_Drag && ::GetAsyncKeyState(VK_CONTROL) < 0;

    int rows = 0;
    bool isBold = false;
    for (int cell = 0; cell < kCells; ++cell) {
        if (cells[cell].IsRectEmpty()) {
            continue;
        }
        rows = cell / kDaysPerWeek + 1;
        // If the month starts in column 3, cell 0 gets -2 and cell 3 gets 1. After a month of 31
        // days, -2 is shown as 29. In a month of 30 days, cell 34 gets 32 and is shown as 2.
        const int number = cell + 1 - firstColumn;
        const int day = firstOfMonth + number - 1;
        const bool isOwn = number >= 1 && number <= length;
        bool isSelected = isOwn && IsDateSelected(dates::At(day));
        if (isOwn && day >= dragged.first && day <= dragged.last) {
            // Previews what CommitDrag does: a dragged day becomes selected, unless it is selected
            // already and Ctrl is down, which takes it out.
            isSelected = !(isSelected && isToggling);
        }

        COLORREF color = isOwn ? GetDateColor(dates::At(day)) : m_Colors.clrInactiveText;
        if (isSelected) {
            dc->FillSolidRect(&cells[cell], m_Colors.clrSelected);
            color = m_Colors.clrSelectedText;
        }
        dc->SetTextColor(color == CLR_NONE ? m_Colors.clrText : color);
        // Changes the font just where marked and unmarked days meet. That relies on the regular
        // font being selected on entry, as OnDrawMonth does; a bold font left at the end is
        // replaced there too.
        if (const bool isMarked = isOwn && m_Marked.PLookup(day); isMarked != isBold) {
            isBold = isMarked;
            SelectFont(dc, isBold);
        }
        CRect text = cells[cell];
        text.DeflateRect(m_sizeMargin.cx / 2, 0);
        text.OffsetRect(m_bFillMode ? 0 : -1, 0);
        DrawNumber(dc, isOwn ? number : number < 1 ? number + prevMonthDays : number - length, text, DayFormat());
        // The frame comes after the fill and the number, so that neither covers it.
        if (isOwn && day == today) {
            FrameToday(dc, cells[cell], m_Colors, isSelected);
        }
    }
    return rows;
}

// Leaves its own font and text colour selected; OnDrawMonth restores both afterwards.
void CZavuCalendar::DrawWeekNumbers(CDC* dc, CRect row, int month, int rows) const {
    constexpr int kMostWeeks = 53;
    if (!m_bFillMode) {
        const int top = row.top - m_sizeMargin.cy;
        dc->FillSolidRect(row.right - 1, top, 1, row.top + rows * row.Height() - top, m_Colors.clrLine);
        row.right -= GlobalData().Scale(4);
    }
    dc->SelectObject(&GlobalData().fontSmall);
    dc->SetTextColor(m_Colors.clrInactiveText);
    const int first = FirstWeekNumber(month);
    for (int week = first; week < first + rows; ++week) {
        // Counting starts again after 53: from 49 on, six rows show 49 to 53 and then 1.
        DrawNumber(dc, week > kMostWeeks ? week - kMostWeeks : week, row, DayFormat());
        row.OffsetRect(0, row.Height());
    }
}

void CZavuCalendar::RedrawDate(const COleDateTime& date) {
    constexpr int kOverhang = 3;
    CRect cell;
    // Does nothing without a window or if the day has no cell in view. The cell is widened by a
    // few pixels, so that what is drawn around its edge is renewed too.
    if (m_hWnd && GetDayRect(date.GetYear(), date.GetMonth(), date.GetDay(), cell)) {
        cell.InflateRect(kOverhang, kOverhang);
        RedrawNow(&cell);
    }
}

/// An empty rectangle takes the frame away.
void CZavuCalendar::ShowDropFrame(const CRect& cell) {
    const CRect former = std::exchange(m_rectDropFrame, cell);
    // OnDragOver comes again and again while the mouse is over one day. Drawing the same frame
    // twice would invert it away, so an unchanged cell is left alone.
    if (m_hWnd && former != cell) {
        const CSize frame(GlobalData().Scale(2), GlobalData().Scale(2));
        // One call erases the former frame and draws the new one. A null pointer means there is
        // nothing to erase, and a size of zero that nothing new is drawn.
        CClientDC(this).DrawDragRect(&cell, cell.IsRectEmpty() ? CSize() : frame,
                                     former.IsRectEmpty() ? nullptr : &former, frame);
    }
}
