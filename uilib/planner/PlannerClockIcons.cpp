#include "uilib/planner/PlannerClockIcons.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/planner/calendar/Dates.h"

namespace {

constexpr int kSize = 15;
constexpr int kMinutesPerStep = 5;
constexpr int kHoursPerTurn = 12;
constexpr COLORREF kLight = RGB(255, 255, 255);
constexpr COLORREF kDark = RGB(48, 60, 84);

/// A line from the centre.
struct Hand {
    Hand(double turn, double length)
        : x(length * std::sin(2 * std::numbers::pi * turn)), y(-length * std::cos(2 * std::numbers::pi * turn)) {}

    double DistanceTo(double pointX, double pointY) const {
        const double along = std::clamp((pointX * x + pointY * y) / (x * x + y * y), 0.0, 1.0);
        return std::hypot(pointX - along * x, pointY - along * y);
    }

    double x;
    double y;
};

}  // namespace

IMPLEMENT_DYNCREATE(CZavuPlannerClockIcons, CObject)

BOOL CZavuPlannerClockIcons::Initialize() {
    if (!m_bInitialized) {
        m_nImageWidth = m_nImageHeight = GlobalData().Scale(kSize);
        m_bInitialized = TRUE;
    }
    return m_bInitialized;
}

CSize CZavuPlannerClockIcons::GetImageSize() {
    Initialize();
    return {m_nImageWidth, m_nImageHeight};
}

void CZavuPlannerClockIcons::DrawIcon(CDC* dc, const CPoint& point, const COleDateTime& time) {
    DrawIcon(dc, point, time.GetHour(), time.GetMinute());
}

void CZavuPlannerClockIcons::DrawIcon(CDC* dc, const CPoint& point, int hour, int minute) {
    if (!Initialize() || !dc || !dc->m_hDC || hour < 0 || hour >= dates::kHoursPerDay || minute < 0 ||
        minute >= dates::kMinutesPerHour) {
        return;
    }
    const CRect face(point, CSize(m_nImageWidth, m_nImageHeight));
    const double radius = face.Width() / 2.0;
    const double turn = static_cast<double>(minute - minute % kMinutesPerStep) / dates::kMinutesPerHour;
    const Hand minuteHand(turn, radius * 0.7);
    const Hand hourHand((hour + turn) / kHoursPerTurn, radius * 0.45);
    const double halfWidth = radius / kSize + 0.5;
    const bool isMorning = hour < kHoursPerTurn;

    CZavuDrawManager draw(*dc);
    draw.DrawEllipse(face, isMorning ? kLight : kDark, kDark);
    draw.DrawMask(face, isMorning ? kDark : kLight, [&](int x, int y) {
        const double fromCenterX = x + 0.5 - radius;
        const double fromCenterY = y + 0.5 - radius;
        const double distance =
            std::min(minuteHand.DistanceTo(fromCenterX, fromCenterY), hourHand.DistanceTo(fromCenterX, fromCenterY));
        return std::clamp(halfWidth - distance, 0.0, 1.0);
    });
}
