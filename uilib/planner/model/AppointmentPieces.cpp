// Where an appointment lies on the screen and on paper.

#include "uilib/foundation/GlobalData.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/model/Appointment.h"
#include "uilib/planner/print/PlannerPrint.h"
#include "uilib/planner/views/PlannerView.h"

namespace {

using Piece = CZavuAppointmentDrawStruct;
using DrawnPiece = CZavuAppointmentDrawStructEx;

int EdgeWidth() {
    return GlobalData().Scale(4);
}

}  // namespace

void CZavuAppointment::SetRectOn(ZavuMedium medium, const CRect& rect, const COleDateTime& date, bool mayJoin) {
    const bool isScreen = medium == ZavuMedium::Screen;
    if (!dates::IsSet(date) || IsSameDay(m_dtStart, m_dtFinish)) {
        (isScreen ? m_rectDraw : m_rectPrint) = rect;
        return;
    }
    CZavuAppointmentDSMap& pieces = isScreen ? m_DSDraw : m_DSPrint;
    pieces.SetMerging(mayJoin);
    const bool isFirst = pieces.IsEmpty();
    const int daysLeft = dates::Day(m_dtFinish) - dates::Day(date);
    // The day that begins with the finish shows nothing: the piece before stands for it.
    const bool endsAtMidnight = !m_bAllDay && dates::MinuteOfDay(m_dtFinish) == 0 && (daysLeft == 0 || daysLeft == 1);

    Piece* piece = nullptr;
    if (endsAtMidnight && !isFirst && daysLeft == 0) {
        piece = pieces.ExtendToNextDay(dates::AddDays(date, -1));
    } else {
        pieces.Add(date, rect);
        piece = endsAtMidnight && !isFirst ? pieces.ExtendToNextDay(date) : pieces.Find(date);
    }
    if (!piece) {
        return;
    }
    const bool showsStart = isFirst ? IsSameDay(date, m_dtStart) : piece->ShowsStart();
    const bool showsFinish = endsAtMidnight || daysLeft == 0;
    piece->SetBorder((showsStart ? Piece::kLeading : 0) | (showsFinish ? Piece::kTrailing : 0));
}

Piece* CZavuAppointment::PieceOf(ZavuMedium medium, const COleDateTime& date) const {
    const CZavuAppointmentDSMap& pieces = medium == ZavuMedium::Screen ? m_DSDraw : m_DSPrint;
    return !pieces.IsEmpty() && dates::IsSet(date) ? pieces.Find(date) : nullptr;
}

CRect CZavuAppointment::GetRectOn(ZavuMedium medium, const COleDateTime& date) const {
    const Piece* const piece = PieceOf(medium, date);
    return piece ? piece->GetRect() : medium == ZavuMedium::Screen ? m_rectDraw : m_rectPrint;
}

void CZavuAppointment::SetVisibleOn(ZavuMedium medium, BOOL visible, const COleDateTime& date) {
    const bool isScreen = medium == ZavuMedium::Screen;
    if (Piece* const piece = PieceOf(medium, date)) {
        piece->SetVisible(visible);
    } else if (!dates::IsSet(date) || (isScreen ? m_DSDraw.IsEmpty() : m_DSPrint.IsEmpty())) {
        (isScreen ? m_bVisibleDraw : m_bVisiblePrint) = visible;
    }
}

BOOL CZavuAppointment::IsVisibleOn(ZavuMedium medium, const COleDateTime& date) const {
    const Piece* const piece = PieceOf(medium, date);
    return piece ? piece->IsVisible() : medium == ZavuMedium::Screen ? m_bVisibleDraw : m_bVisiblePrint;
}

void CZavuAppointment::ResetOn(ZavuMedium medium) {
    if (medium == ZavuMedium::Screen) {
        m_rectDraw = m_rectEdit = m_rectText = CRect();
        m_bVisibleDraw = m_bToolTipNeeded = FALSE;
        m_DSDraw.RemoveAll();
    } else {
        m_rectPrint.SetRectEmpty();
        m_bVisiblePrint = FALSE;
        m_DSPrint.RemoveAll();
    }
}

/// Without a piece for the date, one that stands for the single rectangle.
DrawnPiece CZavuAppointment::DrawPieceOf(const COleDateTime& date) const {
    if (const Piece* const piece = PieceOf(ZavuMedium::Screen, date)) {
        return static_cast<const DrawnPiece&>(*piece);
    }
    DrawnPiece whole;
    whole.SetRect(m_rectDraw);
    whole.SetBorder(Piece::kBothEnds);
    whole.SetVisible(m_bVisibleDraw);
    whole.SetToolTipNeeded(m_bToolTipNeeded);
    whole.SetEditRect(m_rectEdit);
    whole.SetTextRect(m_rectText);
    return whole;
}

std::vector<DrawnPiece> CZavuAppointment::GetDrawPieces() const {
    std::vector<DrawnPiece> pieces;
    for (const auto& interval : m_DSDraw.GetIntervals()) {
        pieces.push_back(static_cast<const DrawnPiece&>(*interval.piece));
    }
    if (pieces.empty() && !m_rectDraw.IsRectNull()) {
        pieces.push_back(DrawPieceOf({}));
    }
    return pieces;
}

CRect CZavuAppointment::GetVisibleDrawRect(BOOL first) const {
    const CRect rect = m_DSDraw.GetVisibleRect(first);
    return rect.IsRectEmpty() && m_bVisibleDraw ? m_rectDraw : rect;
}

void CZavuAppointment::AdjustToolTipRect(CRect& rect, BOOL verticalView) const {
    if (IsLong()) {
        rect.DeflateRect(EdgeWidth(), 0);
    } else if (verticalView) {
        rect.DeflateRect(0, EdgeWidth());
    }
}

void CZavuAppointment::AdjustEditRect(CPoint point) {
    if (const Piece* const piece = m_DSDraw.FindByPoint(point)) {
        m_rectEdit = static_cast<const DrawnPiece*>(piece)->GetEditRect();
    }
}

// ---- hits ----

BOOL CZavuAppointment::PointInDrawRect(CPoint point) const {
    return m_DSDraw.IsEmpty() ? m_bVisibleDraw && m_rectDraw.PtInRect(point) : m_DSDraw.FindByPoint(point) != nullptr;
}

BOOL CZavuAppointment::PointInTextRect(CPoint point) const {
    return m_DSDraw.IsEmpty() ? m_bVisibleDraw && m_rectText.PtInRect(point) : m_DSDraw.PointInTextRect(point);
}

int CZavuAppointment::HitTest(CPoint point) const {
    if (!PointInDrawRect(point)) {
        return ZAVU_APPOINTMENT_HT_NOWHERE;
    }
    const bool isWhole = m_DSDraw.IsEmpty();
    const DrawnPiece piece = isWhole ? DrawPieceOf({}) : static_cast<const DrawnPiece&>(*m_DSDraw.FindByPoint(point));
    const CRect& rect = piece.GetRect();
    const bool isHorizontal = IsLong();
    const int left = piece.GetEditRect().IsRectNull() ? rect.left : piece.GetEditRect().left;
    const int fromStart = isHorizontal ? point.x - left : point.y - rect.top;
    const int toFinish = isHorizontal ? rect.right - point.x : rect.bottom - point.y;
    const bool isOnStart = piece.ShowsStart() && fromStart >= 0 && fromStart <= EdgeWidth();
    const bool isOnFinish = piece.ShowsFinish() && toFinish <= EdgeWidth();
    if (isOnStart && (isWhole || !isOnFinish)) {
        return isHorizontal ? ZAVU_APPOINTMENT_HT_LEFT : ZAVU_APPOINTMENT_HT_TOP;
    }
    if (isOnFinish) {
        return isHorizontal ? ZAVU_APPOINTMENT_HT_RIGHT : ZAVU_APPOINTMENT_HT_BOTTOM;
    }
    return point.x < piece.GetTextRect().left ? ZAVU_APPOINTMENT_HT_LEADING : ZAVU_APPOINTMENT_HT_BODY;
}

// ---- drawing and printing ----

void CZavuAppointment::OnDraw(CDC* dc, CZavuPlannerView* view, const COleDateTime& date) {
    if (m_DSDraw.IsEmpty() || !dates::IsSet(date)) {
        OnDraw(dc, view);
    } else if (Piece* const piece = m_DSDraw.Find(date); piece && piece->IsVisible() && dc && dc->m_hDC && view) {
        view->OnDrawAppointment(dc, this, static_cast<DrawnPiece*>(piece));
    }
}

void CZavuAppointment::OnDraw(CDC* dc, CZavuPlannerView* view) {
    if (!dc || !dc->m_hDC || !view) {
        return;
    }
    for (const auto& interval : m_DSDraw.GetIntervals()) {
        if (interval.piece->IsVisible()) {
            view->OnDrawAppointment(dc, this, static_cast<DrawnPiece*>(interval.piece.get()));
        }
    }
    if (m_DSDraw.IsEmpty() && m_bVisibleDraw && !m_rectDraw.IsRectEmpty()) {
        DrawnPiece whole = DrawPieceOf({});
        view->OnDrawAppointment(dc, this, &whole);
        m_bToolTipNeeded = whole.IsToolTipNeeded();
        m_rectEdit = whole.GetEditRect();
        m_rectText = whole.GetTextRect();
    }
}

void CZavuAppointment::OnPrint(CDC* dc, COLORREF, COLORREF, const CSize*, DWORD) {
    if (!dc || !dc->m_hDC || !m_pPrinter) {
        return;
    }
    for (const auto& interval : m_DSPrint.GetIntervals()) {
        if (interval.piece->IsVisible()) {
            m_pPrinter->OnDrawAppointment(dc, this, interval.piece.get());
        }
    }
    if (m_DSPrint.IsEmpty() && m_bVisiblePrint && !m_rectPrint.IsRectEmpty()) {
        Piece whole;
        whole.SetRect(m_rectPrint);
        whole.SetBorder(Piece::kBothEnds);
        m_pPrinter->OnDrawAppointment(dc, this, &whole);
    }
}
