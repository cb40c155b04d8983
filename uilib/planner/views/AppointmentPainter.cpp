/*
 * Paints an appointment's piece as a bar, a line or a box, and leaves the text rectangle, the edit
 * rectangle and the need for a tooltip in the piece. The constructor settles flags and colours,
 * which the drawing methods then only read. Times, images and text share one rectangle: what is
 * drawn first moves its edge, and the rest gets what is left. `m_bCut` and `m_bRoomForText`
 * collect on the way what did not fit. They are not reset, and the clip region stays narrowed, so
 * a painter is good for one drawing call.
 */
#include "uilib/planner/views/AppointmentPainter.h"

#include <algorithm>

#include "platform/base/text/Characters.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/PenSelector.h"
#include "uilib/planner/PlannerImages.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/model/PlannerText.h"
#include "uilib/themes/VisualManager.h"

namespace {

// These sizes are pixels before scaling, and go through `Scaled` where they are used.
constexpr int kCorner = 5;
constexpr int kTimeBarWidth = 6;
constexpr int kHandleHeight = 5;
constexpr int kShadowDepth = 5;
constexpr int kTextIndent = 4;
constexpr int kTextMargin = 3;
constexpr int kClockGap = 3;
constexpr int kTimeMargin = 3;
constexpr UINT kOneLine = DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX;

int Scaled(int pixels) {
    return GlobalData().Scale(pixels);
}

/// As wide as a letter, so that two times can't be read as one.
int GapAfterTime(const CDC& dc) {
    return dc.GetTextExtent(u"0").cx;
}

CRect Inflated(CRect rect, int x, int y) {
    rect.InflateRect(x, y);
    return rect;
}

// GDI leaves the right and bottom edges out of a round region, hence the added pixel. The corner
// size is the whole width of the ellipse, so the curve's radius is half of it.
void MakeRounded(CRgn& shape, const CRect& rect) {
    shape.CreateRoundRectRgn(rect.left, rect.top, rect.right + 1, rect.bottom + 1, Scaled(kCorner), Scaled(kCorner));
}

void AddTo(CRgn& shape, const CRect& rect) {
    CRgn more;
    more.CreateRectRgnIndirect(&rect);
    shape.CombineRgn(&shape, &more, RGN_OR);
}

/// The mark of an appointment without length, in the upper left corner of its box.
void MakeTriangle(CRgn& shape, CPoint corner, int size) {
    // The slanted side runs down to the right: a corner at (10, 20) and a size of 6 give (10, 20),
    // (16, 20) and (16, 26). `DrawTimeBar` draws its line along the same side.
    const POINT points[] = {corner, {corner.x + size, corner.y}, {corner.x + size, corner.y + size}};
    shape.CreatePolygonRgn(points, std::ssize(points), WINDING);
}

/// By its first letter.
bool ReadsFromRight(const CString& text) {
    const std::u16string_view view = text.View();
    // Digits, blanks and signs before the first letter are skipped. A text without letters counts
    // as one that reads from the left, and the test for the end must come before `letter` is read.
    const auto letter = std::ranges::find_if(view, [](WCHAR character) { return IsCharAlpha(character) != FALSE; });
    const auto isWithin = [&](WCHAR first, WCHAR last) { return *letter >= first && *letter <= last; };
    return letter != view.end() && (isWithin(0x0590, 0x08FF) || isWithin(0xFB1D, 0xFDFF) || isWithin(0xFE70, 0xFEFF));
}

COLORREF OrWindow(COLORREF color) {
    return color == CLR_DEFAULT ? GlobalData().clrWindow : color;
}

}  // namespace

CZavuAppointmentPainter::CZavuAppointmentPainter(CDC& dc, CZavuPlannerView& view, const CZavuAppointment& appointment,
                                                 CZavuAppointmentDrawStructEx& piece)
    : m_dc(dc),
      m_View(view),
      m_Appointment(appointment),
      m_Piece(piece),
      m_Saved(&dc),
      m_dwFlags(view.GetDrawFlags()),
      m_bSelected(appointment.IsSelected()),
      m_bRounded(Has(ZAVU_PLANNER_DRAW_ROUNDED)) {
    Colors& colors = m_Colors;
    // These are the values that the visual manager starts from. The time colour is settled after
    // its call, because it falls back to the final text colour.
    colors.fill = colors.fill2 = appointment.GetBackgroundColor();
    colors.frame = colors.outline = GlobalData().clrWindowFrame;
    colors.text = appointment.GetForegroundColor();
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    const BOOL isTimed = !appointment.IsLong();
    look.GetAppointmentColors(&view, m_bSelected, isTimed, m_dwFlags, colors.fill, colors.fill2, colors.frame,
                              colors.outline, colors.text);
    colors.time = look.GetAppointmentDefaultColor(&view, m_bSelected, isTimed, m_dwFlags);
    colors.time = colors.time == CLR_DEFAULT ? colors.text : colors.time;
    dc.SetBkMode(TRANSPARENT);
}

// ---- what all shapes share ----

void CZavuAppointmentPainter::Fill(const CRect& rect, bool isFlat) const {
    // Without a fill colour the background stays as it is. A gradient needs a second colour as
    // well, or else the fill is plain.
    if (m_Colors.fill == CLR_DEFAULT) {
        return;
    }
    if (Has(ZAVU_PLANNER_DRAW_GRADIENT) && !isFlat && m_Colors.fill2 != CLR_DEFAULT) {
        CZavuDrawManager(m_dc).FillGradient(rect, m_Colors.fill, m_Colors.fill2, TRUE);
    } else {
        m_dc.FillSolidRect(&rect, m_Colors.fill);
    }
}

void CZavuAppointmentPainter::FrameShape(CRgn& shape, int width) const {
    CBrush brush(m_Colors.outline);
    // The border lies inside the region, so a clip set to the same shape does not cut it away.
    m_dc.FrameRgn(&shape, &brush, width, width);
}

void CZavuAppointmentPainter::Finish(const CRect& text, const CRect& edit) {
    m_Piece.SetTextRect(text);
    m_Piece.SetEditRect(edit);
    // Whatever can set `m_bCut` has to run before this.
    m_Piece.SetToolTipNeeded(m_bCut);
}

std::vector<int> CZavuAppointmentPainter::ChooseImages(int width) {
    std::vector<int> images;
    const bool isSeries = m_Appointment.IsRecurrence() && !Has(ZAVU_PLANNER_DRAW_NO_RECURRENCE_IMAGE);
    const bool hasOwn = !m_Appointment.GetImages().IsEmpty() && !Has(ZAVU_PLANNER_DRAW_NO_IMAGES);
    const int each = isSeries || hasOwn ? GetPlannerImageSize().cx : 0;
    if (each == 0) {
        return images;
    }
    // The mark of a series needs one and a half times its own width: at 16 pixels, 48 must be less
    // than twice the width, so it appears from 25 on.
    if (isSeries && 3 * each < 2 * width) {
        images.push_back(m_Appointment.IsRecurrenceException() ? ZAVU_PLANNER_IMAGE_EXCEPTION
                                                               : ZAVU_PLANNER_IMAGE_OCCURRENCE);
    }
    if (!hasOwn) {
        return images;
    }
    for (const int image : m_Appointment.GetImages()) {
        // The mark of the series counts here too. With images of 16 pixels and a width of 50,
        // three fit, as 48 is below 50; a fourth would need 64, so it is left out and the text
        // with it.
        if ((std::ssize(images) + 1) * each >= width) {
            m_bRoomForText = false;
            m_bCut = true;
            break;
        }
        images.push_back(image);
    }
    return images;
}

void CZavuAppointmentPainter::DrawImages(const std::vector<int>& images, CRect& rest, int top) const {
    for (const int image : images) {
        DrawPlannerImage(&m_dc, {rest.left + 1, top}, image);
        // The caller's rectangle shrinks, so that what follows begins after the images.
        rest.left += GetPlannerImageSize().cx;
    }
}

/// The times of an appointment that is not long, as icons. False: they are to be written.
bool CZavuAppointmentPainter::DrawClocks(CRect& rest, int top) {
    const int width = m_View.IsDrawTimeAsIcons() ? m_View.GetClockIconSize().cx : 0;
    if (width == 0) {
        return false;
    }
    const auto [start, finish] = CZavuPlannerLayout::TimesOf(m_Appointment, m_Piece);
    // With icons of 16 pixels and a gap of 3, the start needs 48 and the finish another 64 after
    // it. A width of 80 leaves 61 behind the first icon, so only the start is shown.
    if (rest.Width() >= 3 * width) {
        m_View.DrawClockIcon(&m_dc, {rest.left + 1, top}, start);
        rest.left += width + Scaled(kClockGap);
        if (rest.Width() >= 4 * width && m_View.IsDrawTimeFinish()) {
            m_View.DrawClockIcon(&m_dc, {rest.left + 1, top}, finish);
            rest.left += width + Scaled(kClockGap);
        }
    }
    // Icons count as cut even when both were drawn, so the piece asks for its tooltip. The answer
    // is also true when there was no room for them, and the times are then not written instead.
    m_bCut = true;
    return true;
}

void CZavuAppointmentPainter::DrawTime(const CString& text, CRect rect) const {
    --rect.bottom;
    m_dc.SetTextColor(m_Colors.time);
    // Set to the right, times of different lengths end in the same column.
    m_dc.DrawText(text, &rect, DT_RIGHT | kOneLine);
}

void CZavuAppointmentPainter::DrawLabel(CRect rest, bool isCentered) {
    const CString& text = m_Appointment.GetDescription();
    // This comes before the text is measured, because it may clear `m_bRoomForText`, and the text
    // then takes no width.
    const std::vector<int> images = ChooseImages(rest.Width() - 1);
    const CSize imageSize = images.empty() ? CSize() : GetPlannerImageSize();
    const int textWidth = m_bRoomForText ? m_dc.GetTextExtent(text).cx : 0;
    const int indent = Scaled(images.empty() ? kTextIndent : 2);
    if (isCentered) {
        // In a width of 200, two images of 16, a text of 80 and an indent of 2 on both sides use
        // 116, so the label moves in by 42. One that is too wide stays at the left.
        const int used = static_cast<int>(images.size()) * imageSize.cx + textWidth + 2 * indent;
        rest.left += std::max((rest.Width() - used) / 2, 0);
    }
    DrawImages(images, rest, rest.top + (rest.Height() - imageSize.cy) / 2);
    rest.DeflateRect(indent, 0, 1, 1);
    m_bCut = m_bCut || (!text.IsEmpty() && rest.Width() < textWidth);
    if (m_bRoomForText && rest.Width() > 0) {
        DrawFromStart(text, m_Colors.text, rest, kOneLine | DT_END_ELLIPSIS);
    }
}

void CZavuAppointmentPainter::DrawFromStart(const CString& text, COLORREF color, CRect rect, UINT format) const {
    // A mirrored view sets text against the right edge, where a long one that reads from the left would lose its start.
    if (CZavuDrawManager::IsMirrored(m_dc) && !ReadsFromRight(text)) {
        CRect needed = rect;
        // Measured without the ellipsis, to get the width of the uncut text. In a mirrored DC
        // `DT_RIGHT` means the left edge of the screen, where a text that is too wide then begins;
        // `DT_LEFT` is zero and changes nothing.
        m_dc.DrawText(text, &needed, (format & ~DT_END_ELLIPSIS) | DT_CALCRECT);
        format |= needed.Width() > rect.Width() ? DT_RIGHT : DT_LEFT;
    }
    m_dc.SetTextColor(color);
    m_dc.DrawText(text, &rect, format);
}

// ---- a bar ----

void CZavuAppointmentPainter::DrawBar(int inset) {
    // An end that goes on elsewhere is open; a rounded bar then reaches the edge of its day, and is square there.
    const bool isOpenLeft = !m_Piece.ShowsStart();
    const bool isOpenRight = !m_Piece.ShowsFinish();
    CRect rect = m_Piece.GetRect();
    rect.DeflateRect(m_bRounded && isOpenLeft ? 0 : inset, 0, m_bRounded && isOpenRight ? 0 : inset, 0);
    // The frame of a selected bar is two pixels thick, and the second one lies outside the bar,
    // above and below it.
    const CRect outer = Inflated(rect, 0, m_bSelected ? 1 : 0);
    CRgn shape;
    if (m_bRounded) {
        MakeRounded(shape, outer);
        const int corner = Scaled(kCorner);
        // A strip over the rounded corners makes an open end square.
        if (isOpenLeft) {
            AddTo(shape, {outer.left, outer.top, outer.left + corner, outer.bottom});
        }
        if (isOpenRight) {
            AddTo(shape, {outer.right - corner, outer.top, outer.right, outer.bottom});
        }
        // The clip has to be set before the fill, which paints a plain rectangle and would cover
        // the corners.
        m_dc.SelectClipRgn(&shape, RGN_AND);
    }
    Fill(rect, m_bSelected && !Has(ZAVU_PLANNER_DRAW_SELECTION_OUTLINE));
    m_bRounded ? FrameShape(shape, m_bSelected ? 2 : 1) : FrameSquareBar(rect);

    CRect rest = Inflated(rect, -1, 0);
    if (!m_Appointment.IsAllDay()) {
        DrawBarTimes(rest);
    }
    DrawLabel(rest, true);
    // `DrawLabel` worked on a copy, so the text rectangle still includes the images, but not the
    // times. Editing gets nearly the whole bar.
    Finish(Inflated(rest, 0, -1), Inflated(rect, -1, m_bRounded ? -1 : 0));
}

void CZavuAppointmentPainter::FrameSquareBar(const CRect& rect) const {
    const auto line = [&](int x, int y, int width, int height) {
        m_dc.FillSolidRect(x, y, width, height, m_Colors.outline);
    };
    const int thickness = m_bSelected ? 2 : 1;
    // For a selected bar from 10 to 30 this paints rows 9 and 10, and the next line rows 29 and
    // 30. An end that goes on elsewhere gets no upright line.
    line(rect.left, rect.top + 1 - thickness, rect.Width(), thickness);
    line(rect.left, rect.bottom - 1, rect.Width(), thickness);
    if (m_Piece.ShowsStart()) {
        line(rect.left, rect.top, 1, rect.Height());
    }
    if (m_Piece.ShowsFinish()) {
        line(rect.right - 1, rect.top, 1, rect.Height());
    }
}

/// At its two ends, unless they are at midnight.
void CZavuAppointmentPainter::DrawBarTimes(CRect& rest) {
    const bool hasStart = m_Piece.ShowsStart() && dates::SecondOfDay(m_Appointment.GetStart()) != 0;
    const bool hasFinish = m_Piece.ShowsFinish() && dates::SecondOfDay(m_Appointment.GetFinish()) != 0;
    const CSize clock = m_View.GetClockIconSize();
    // Long appointments show icons even in a view that writes its times, unless the flag asks for
    // text. Without a clock size it is text in any case.
    const bool isIcons = clock.cx > 0 && (m_View.IsDrawTimeAsIcons() || !Has(ZAVU_PLANNER_DRAW_LONG_TIMES_AS_TEXT));
    const int width = isIcons ? clock.cx : m_View.GetTimeWidth();
    const int taken = width + (isIcons ? Scaled(kClockGap) : Scaled(kTimeMargin) + GapAfterTime(m_dc));
    // Room for both ends is asked for even if only one has a time. Icons of 16 with a gap of 3
    // take 19 each, so the bar must have 38; written times need three times their share, which
    // leaves some for the label.
    if (rest.Width() < (isIcons ? 2 : 3) * taken) {
        m_bCut = true;
        return;
    }
    const auto draw = [&](int left, const COleDateTime& time, const CString& text) {
        if (isIcons) {
            m_View.DrawClockIcon(&m_dc, {left, rest.top + (rest.Height() - clock.cy) / 2}, time);
        } else {
            DrawTime(text, {left, rest.top, left + width, rest.bottom});
        }
    };
    if (hasStart) {
        draw(rest.left + Scaled(isIcons ? 2 : kTimeMargin), m_Appointment.GetStart(), m_Appointment.GetStartText());
        rest.left += taken;
    }
    if (hasFinish) {
        draw(rest.right - Scaled(isIcons ? 2 : kTimeMargin) - width, m_Appointment.GetFinish(),
             m_Appointment.GetFinishText());
        // Both ends have now given up their share, so the label is centred between the times.
        rest.right -= taken;
    }
}

// ---- a line in a list ----

void CZavuAppointmentPainter::DrawRow() {
    m_Appointment.IsLong() ? DrawBar(Scaled(3)) : DrawLine();
}

void CZavuAppointmentPainter::DrawLine() {
    const bool hasOutlineStyle = Has(ZAVU_PLANNER_DRAW_SELECTION_OUTLINE);
    const bool isOutlined = m_bSelected && hasOutlineStyle;
    const bool isHighlighted = m_bSelected && !hasOutlineStyle;
    // The inset depends on the style and not on the selection, so the text does not move when a
    // line is selected. Only the highlight spreads over the whole piece.
    const CRect inner = Inflated(m_Piece.GetRect(), -Scaled(m_bRounded || hasOutlineStyle ? 3 : 5), 0);
    const CRect body = isHighlighted ? m_Piece.GetRect() : inner;
    // The shadow reaches beyond the body, so it is drawn before the clip is set.
    if (m_View.IsDrawAppointmentShadow() && !m_bSelected) {
        CZavuDrawManager(m_dc).DrawShadow(body, Scaled(kShadowDepth), 100, 75);
    }
    CRgn shape;
    if (m_bRounded) {
        MakeRounded(shape, Inflated(body, 0, isOutlined ? 1 : 0));
        m_dc.SelectClipRgn(&shape, RGN_AND);
    }
    // The test is on the appointment's own colour, not on the one from the visual manager. Without
    // any of these the background of the list shows through.
    if (isHighlighted || Has(ZAVU_PLANNER_DRAW_GRADIENT) || m_Appointment.GetBackgroundColor() != CLR_DEFAULT) {
        Fill(body, isHighlighted);
    }
    if (isOutlined && m_bRounded) {
        FrameShape(shape, 2);
    } else if (isOutlined) {
        // The first rectangle is narrower by a pixel on each side and the second taller by one, so
        // together they make a frame two pixels thick.
        m_dc.Draw3dRect(Inflated(body, -1, 0), m_Colors.outline, m_Colors.outline);
        m_dc.Draw3dRect(Inflated(body, 0, 1), m_Colors.outline, m_Colors.outline);
    }

    CRect rest = Inflated(inner, -Scaled(kTimeMargin), 0);
    if (!DrawClocks(rest, rest.top + (rest.Height() - m_View.GetClockIconSize().cy) / 2)) {
        DrawLineTimes(rest);
    }
    DrawLabel(rest, false);
    // The reported rectangle begins after the times and runs on to the end of the piece, past the
    // inset of the drawn text.
    rest.right = m_Piece.GetRect().right - (hasOutlineStyle ? Scaled(4) : 0);
    rest.DeflateRect(1, 1);
    Finish(rest, rest);
}

void CZavuAppointmentPainter::DrawLineTimes(CRect& rest) {
    const int width = m_View.GetTimeWidth();
    const int taken = width + GapAfterTime(m_dc);
    const auto draw = [&](bool isOwn, const CString& own) {
        // An end that lies outside this piece gets a fixed time in place of its own.
        DrawTime(isOwn ? own : FormatAppointmentTime(dates::At(1)),
                 {rest.left, rest.top, rest.left + width, rest.bottom});
    };
    // With times 40 wide and a gap of 7, the start needs 94. The finish then needs another 120, so
    // that the description keeps some room.
    if (rest.Width() < 2 * taken) {
        m_bCut = true;
        return;
    }
    draw(m_Piece.ShowsStart(), m_Appointment.GetStartText());
    rest.left += taken;
    if (!m_View.IsDrawTimeFinish() || rest.Width() < 3 * width) {
        m_bCut = true;
        return;
    }
    if (m_Appointment.GetStart() != m_Appointment.GetFinish()) {
        draw(m_Piece.ShowsFinish(), m_Appointment.GetFinishText());
    }
    // The column is taken even when start and finish are equal and the second time is left out, so
    // the descriptions of such lines stay aligned with the others.
    rest.left += taken;
}

// ---- a box in a grid of time ----

void CZavuAppointmentPainter::DrawBox(int minutesPerRow) {
    if (m_Appointment.IsLong()) {
        DrawBar(Scaled(4));
        return;
    }
    const CRect box = m_Piece.GetRect();
    const bool hasTimeBar = !Has(ZAVU_PLANNER_DRAW_NO_TIME_BAR);
    const bool isBarInShape = hasTimeBar && Has(ZAVU_PLANNER_DRAW_TIME_BAR_IN_SHAPE);
    // A selection shows either as handles above and below the box or as a thicker outline.
    const bool hasHandles = m_bSelected && !isBarInShape && !Has(ZAVU_PLANNER_DRAW_SELECTION_OUTLINE);
    const bool isShaped = m_bRounded || isBarInShape;
    const bool isPoint = CZavuPlannerLayout::IsPointInTime(m_Appointment);
    CRect timeBar = isPoint ? box : CZavuPlannerLayout::ExactSpan(m_Appointment, m_Piece, minutesPerRow);
    timeBar.right = std::min(box.left + Scaled(kTimeBarWidth), box.right);

    CRgn shape;
    if (isShaped) {
        const int handle = hasHandles ? Scaled(kHandleHeight) : 0;
        CRect outer = box;
        // The shape must take in the handles, or its clip would cut them off. An end that goes on
        // elsewhere has none.
        outer.InflateRect(0, m_Piece.ShowsStart() ? handle : 0, 0, m_Piece.ShowsFinish() ? handle : 0);
        MakeBoxShape(shape, outer, timeBar, isBarInShape && (isPoint || timeBar.Height() < box.Height()));
    }
    if (m_View.IsDrawAppointmentShadow() && !hasHandles) {
        // The clip for the shadow is meant for this block alone; the box needs its own, at another
        // place.
        const CZavuSavedDC unshadowed(&m_dc);
        if (isShaped) {
            shape.OffsetRgn(Scaled(kShadowDepth), Scaled(kShadowDepth));
            m_dc.SelectClipRgn(&shape, RGN_AND);
            // The region is moved back, because the same one serves as the clip and the frame of
            // the box.
            shape.OffsetRgn(-Scaled(kShadowDepth), -Scaled(kShadowDepth));
        }
        DrawBoxShadow(box, isShaped);
    }
    if (isShaped) {
        m_dc.SelectClipRgn(&shape, RGN_AND);
    }
    Fill(box, false);
    CRect rest = box;
    if (hasTimeBar) {
        DrawTimeBar(box, timeBar, isBarInShape);
        // The column at `timeBar.right` belongs to the line between bar and content, so the
        // content begins one pixel after it.
        rest.left = timeBar.right + 1;
    }
    DrawBoxContent(rest, CZavuPlannerLayout::IsOffGrid(m_Appointment, minutesPerRow));
    if (!isShaped || hasHandles) {
        FrameBox(box, hasHandles);
    }
    if (isShaped) {
        // The frame comes last, so that neither the fill nor the time bar covers it.
        FrameShape(shape, m_bSelected && !hasHandles ? 2 : 1);
    }

    rest.DeflateRect(hasTimeBar ? 1 : 2, 1, 1, 1);
    if (m_bSelected && !hasHandles) {
        rest.DeflateRect(0, 1, 1, 1);
    }
    // A box may reach beyond the view, but its text and edit rectangles must not.
    rest &= m_View.GetViewRect();
    Finish(rest, rest);
}

/// A notched box has the time bar sticking out at its left.
void CZavuAppointmentPainter::MakeBoxShape(CRgn& shape, const CRect& box, const CRect& timeBar, bool isNotched) const {
    constexpr int kLeastBarHeight = 3;
    const CRect body(isNotched ? timeBar.right : box.left, box.top, box.right, box.bottom);
    // Bar and mark are made wider by this amount, so that they reach under the body's rounded
    // corner and join it without a gap.
    const int corner = m_bRounded ? Scaled(kCorner) - 1 : 1;
    if (m_bRounded) {
        MakeRounded(shape, body);
    } else {
        shape.CreateRectRgnIndirect(&body);
    }
    if (!m_Piece.ShowsStart()) {
        AddTo(shape, {body.left, body.top, body.right, body.top + corner});
    }
    if (!m_Piece.ShowsFinish()) {
        AddTo(shape, {body.left, body.bottom - corner, body.right, body.bottom});
    }
    if (isNotched && CZavuPlannerLayout::IsPointInTime(m_Appointment)) {
        CRgn mark;
        MakeTriangle(mark, timeBar.TopLeft(), timeBar.Width() + corner);
        shape.CombineRgn(&shape, &mark, RGN_OR);
    } else if (isNotched) {
        // A very short time still gets three pixels: in a box that ends at 100, a bar from 99 to
        // 100 becomes one from 97 to 100.
        const int top = std::min(timeBar.top, box.bottom - kLeastBarHeight);
        AddTo(shape, {timeBar.left, top, timeBar.right + corner, std::max(timeBar.bottom, top + kLeastBarHeight)});
    }
}

/// That of a shape begins under it, so that it fills the corners.
void CZavuAppointmentPainter::DrawBoxShadow(CRect box, bool isShaped) const {
    const int under = isShaped ? 3 : 0;
    box.OffsetRect(-under, -under);
    CZavuDrawManager(m_dc).DrawShadow(box, Scaled(kShadowDepth) + under, 100, isShaped ? 50 : 70);
}

void CZavuAppointmentPainter::DrawTimeBar(const CRect& box, const CRect& timeBar, bool isInShape) const {
    const COLORREF color = m_Appointment.GetDurationColor();
    const CRect wide(timeBar.left, timeBar.top, timeBar.right + 1, timeBar.bottom);
    if (isInShape) {
        // Without a colour of its own the bar keeps the fill of the box, and only the notch in the
        // shape tells the time.
        if (color != CLR_DEFAULT) {
            m_dc.FillSolidRect(&wide, color);
        }
        return;
    }
    // The strip is cleared over the whole height first, so the parts of the box outside the exact
    // times stay empty beside the bar.
    m_dc.FillSolidRect(box.left, box.top, timeBar.Width(), box.Height(), GlobalData().clrWindow);
    if (CZavuPlannerLayout::IsPointInTime(m_Appointment)) {
        CRgn mark;
        MakeTriangle(mark, box.TopLeft(), timeBar.Width());
        CBrush brush(OrWindow(color));
        m_dc.FillRgn(&mark, &brush);
        const CZavuPenSelector pen(m_dc, m_Colors.frame);
        m_dc.MoveTo(box.TopLeft());
        m_dc.LineTo(timeBar.right, box.top + timeBar.Width());
    } else {
        m_dc.FillSolidRect(&timeBar, OrWindow(color));
        m_dc.Draw3dRect(&wide, m_Colors.frame, m_Colors.frame);
    }
    m_dc.FillSolidRect(timeBar.right, box.top, 1, box.Height(), m_Colors.frame);
}

void CZavuAppointmentPainter::FrameBox(CRect box, bool hasHandles) const {
    // With handles the box keeps its plain frame, and the outline goes around box and handles
    // together.
    const COLORREF color = m_bSelected && !hasHandles ? m_Colors.outline : m_Colors.frame;
    m_dc.Draw3dRect(&box, color, color);
    if (!m_bSelected) {
        return;
    }
    const int handle = Scaled(kHandleHeight);
    const COLORREF fill = OrWindow(m_Appointment.GetDurationColor());
    if (hasHandles && m_Piece.ShowsStart()) {
        // The box grows with each handle. From 50 to 90 with handles of 5, they fill 45 to 50 and
        // 90 to 95, and the outline runs from 45 to 95.
        box.top -= handle;
        m_dc.FillSolidRect(box.left, box.top, box.Width(), handle, fill);
    }
    if (hasHandles && m_Piece.ShowsFinish()) {
        m_dc.FillSolidRect(box.left, box.bottom, box.Width(), handle, fill);
        box.bottom += handle;
    }
    // Without handles this second rectangle lies inside the first and makes the frame two pixels
    // thick.
    m_dc.Draw3dRect(hasHandles ? box : Inflated(box, -1, -1), m_Colors.outline, m_Colors.outline);
}

void CZavuAppointmentPainter::DrawBoxContent(CRect rest, bool isOffGrid) {
    // What begins above the view has its text where it comes into it.
    rest.top = std::max(rest.top, m_View.GetViewRect().top - 1);
    rest = m_View.GetRoomForText(rest);
    // Kept from before images and times move the edge, for a description that gets a line of its
    // own.
    const int left = rest.left;
    const int indent = Scaled(kTextIndent);
    const std::vector<int> images = ChooseImages(rest.Width() - indent);
    DrawImages(images, rest, rest.top + 1);
    if (!m_bRoomForText) {
        return;
    }
    // Worked out anew at each call, because `rest` changes between the uses.
    const auto textRect = [&] {
        return CRect(rest.left + indent, rest.top + Scaled(2), rest.right - Scaled(kTextMargin), rest.bottom - 1);
    };
    // Times are written only if they do not match the rows of the grid, which otherwise show them
    // already.
    if (!DrawClocks(rest, rest.top + 1) && isOffGrid) {
        CString times = m_Appointment.GetStartText();
        if (!CZavuPlannerLayout::IsPointInTime(m_Appointment)) {
            times += u"-" + m_Appointment.GetFinishText();
        }
        if (const CRect rect = textRect(); !rect.IsRectEmpty()) {
            DrawFromStart(times, m_Colors.time, rect, DT_NOPREFIX);
        }
        rest.left += m_dc.GetTextExtent(times).cx + GapAfterTime(m_dc);
    }

    const CString& text = m_Appointment.GetDescription();
    const CSize size = m_dc.GetTextExtent(text);
    // An empty text has nothing to draw, and a height of zero would break the division below.
    if (text.IsEmpty() || size.cy <= 0) {
        return;
    }
    // A description too wide to stand beside the times goes below them if two lines fit, and
    // starts at the left edge again.
    if (isOffGrid && textRect().Width() < size.cx && textRect().Height() >= 2 * size.cy) {
        rest.SetRect(left, rest.top + size.cy, rest.right, rest.bottom);
    }
    CRect rect = textRect();
    const int lines = rect.Height() / size.cy;
    const bool isWrapped = rect.Width() < size.cx && lines > 1;
    // This compares with a single line, so a text that wraps asks for the tooltip even if all its
    // lines fit.
    m_bCut = m_bCut || rect.Width() < size.cx;
    // Only whole lines are shown: a height of 50 with lines of 16 gives three, and the rectangle
    // ends after 48.
    rect.bottom = isWrapped ? rect.top + lines * size.cy : rect.bottom;
    if (!rect.IsRectEmpty()) {
        DrawFromStart(text, m_Colors.text, rect,
                      DT_NOPREFIX | DT_END_ELLIPSIS | (isWrapped ? DT_WORDBREAK | DT_WORD_ELLIPSIS : 0));
    }
}
