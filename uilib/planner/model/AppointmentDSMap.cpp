#include "uilib/planner/model/AppointmentDSMap.h"

#include <algorithm>

#include "uilib/planner/calendar/Dates.h"

namespace {

using Piece = CZavuAppointmentDrawStruct;

template <class Intervals>
auto* IntervalOf(Intervals& intervals, const COleDateTime& date) {
    const auto found = std::ranges::find_if(
        intervals, [&](const auto& interval) { return interval.first <= date && date <= interval.last; });
    return found == intervals.end() ? nullptr : &*found;
}

}  // namespace

void CZavuAppointmentDSMap::Add(const COleDateTime& date, const CRect& rect) {
    if (Piece* const known = Find(date)) {
        known->SetRect(rect);
        return;
    }
    if (!m_Intervals.empty()) {
        XDateInterval& last = m_Intervals.back();
        Piece& piece = *last.piece;
        if (m_bMerging && last.last < date && dates::WholeDays(last.last, date) <= 1 &&
            piece.GetRect().top == rect.top && piece.GetRect().bottom == rect.bottom) {
            piece.SetRect(piece.GetRect() | rect);
            piece.SetBorder(piece.GetBorder() | Piece::kTrailing);
            last.last = date;
            return;
        }
        piece.SetBorder(piece.GetBorder() & ~Piece::kTrailing);
    }
    std::unique_ptr<Piece> piece(CreateDrawStruct());
    piece->SetRect(rect);
    piece->SetBorder(m_Intervals.empty() ? Piece::kLeading : Piece::kTrailing);
    m_Intervals.push_back({date, date, std::move(piece)});
}

Piece* CZavuAppointmentDSMap::ExtendToNextDay(const COleDateTime& date) {
    XDateInterval* const interval = IntervalOf(m_Intervals, date);
    if (!interval) {
        return nullptr;
    }
    interval->last = std::max(interval->last, dates::AddDays(date, 1));
    return interval->piece.get();
}

Piece* CZavuAppointmentDSMap::Find(const COleDateTime& date) const {
    const XDateInterval* const interval = IntervalOf(m_Intervals, date);
    return interval ? interval->piece.get() : nullptr;
}

Piece* CZavuAppointmentDSMap::FindByPoint(CPoint point) const {
    for (const XDateInterval& interval : m_Intervals) {
        if (interval.piece->IsVisible() && interval.piece->GetRect().PtInRect(point)) {
            return interval.piece.get();
        }
    }
    return nullptr;
}

CRect CZavuAppointmentDSMap::GetVisibleRect(BOOL first) const {
    CRect rect;
    for (const XDateInterval& interval : m_Intervals) {
        if (interval.piece->IsVisible() && (!first || rect.IsRectNull())) {
            rect = interval.piece->GetRect();
        }
    }
    return rect;
}

BOOL CZavuAppointmentDSMap::PointInTextRect(CPoint point) const {
    return std::ranges::any_of(m_Intervals, [&](const XDateInterval& interval) {
        const auto* const piece = dynamic_cast<const CZavuAppointmentDrawStructEx*>(interval.piece.get());
        return piece && piece->IsVisible() && piece->GetTextRect().PtInRect(point);
    });
}
