#include "uilib/controls/ranges/SliderCtrl.h"

#include <algorithm>
#include <utility>

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/themes/Borders.h"
#include "uilib/themes/VisualManager.h"

namespace {

constexpr int kTickGap = 1;

/// Where the marks beside a thumb lie: above it, or below.
struct TickBand {
    int top;
    int bottom;
};

int TickLength(const CRect& thumb) {
    constexpr int kShortest = 3;
    return std::max(thumb.Width() / 3, GlobalData().Scale(kShortest));
}

TickBand BandOf(const CRect& thumb, bool topLeft) {
    const int length = TickLength(thumb);
    return topLeft
               ? TickBand{thumb.top - GlobalData().Scale(kTickGap) - length, thumb.top - GlobalData().Scale(kTickGap)}
               : TickBand{thumb.bottom + GlobalData().Scale(kTickGap),
                          thumb.bottom + GlobalData().Scale(kTickGap) + length};
}

}  // namespace

IMPLEMENT_DYNAMIC(CZavuSliderCtrl, CSliderCtrl)

BEGIN_MESSAGE_MAP(CZavuSliderCtrl, CSliderCtrl)
ON_WM_MOUSEMOVE()
ON_WM_MOUSELEAVE()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONUP()
ON_WM_CANCELMODE()
END_MESSAGE_MAP()

// ---- input: the control moves the thumb, this only follows its state ----

bool CZavuSliderCtrl::IsOnThumb(CPoint point) const {
    CRect thumb;
    GetThumbRect(&thumb);
    return HasThumb() && thumb.PtInRect(point);
}

void CZavuSliderCtrl::OnMouseMove(UINT keys, CPoint point) {
    const BOOL former = std::exchange(m_bIsThumbHighlighted, IsOnThumb(point));
    TrackMouseLeave(this);
    if (former != m_bIsThumbHighlighted) {
        RedrawNow();
    }
    // Last, here and below: it tells the parent, which may do away with the slider.
    CSliderCtrl::OnMouseMove(keys, point);
}

void CZavuSliderCtrl::OnMouseLeave() {
    CSliderCtrl::OnMouseLeave();
    if (std::exchange(m_bIsThumbHighlighted, FALSE)) {
        RedrawNow();
    }
}

void CZavuSliderCtrl::OnLButtonDown(UINT keys, CPoint point) {
    m_bIsThumbPressed = IsOnThumb(point);
    if (m_bIsThumbPressed) {
        RedrawNow();
    }
    CSliderCtrl::OnLButtonDown(keys, point);
}

void CZavuSliderCtrl::OnLButtonUp(UINT keys, CPoint point) {
    if (std::exchange(m_bIsThumbPressed, FALSE)) {
        RedrawNow();
    }
    CSliderCtrl::OnLButtonUp(keys, point);
}

void CZavuSliderCtrl::OnCancelMode() {
    m_bIsThumbHighlighted = m_bIsThumbPressed = false;
    RedrawNow();
    CSliderCtrl::OnCancelMode();
}

// ---- places ----

CRect CZavuSliderCtrl::Turned(CRect lying) const {
    return IsVertical() ? CRect(lying.top, lying.left, lying.bottom, lying.right) : lying;
}

CRect CZavuSliderCtrl::LyingChannel() const {
    CRect channel;
    GetChannelRect(&channel);
    return channel;
}

CRect CZavuSliderCtrl::LyingThumb() const {
    CRect thumb;
    GetThumbRect(&thumb);
    return Turned(thumb);
}

std::vector<int> CZavuSliderCtrl::InnerTicks() const {
    // The control counts the ticks at both ends, but only tells where the others are.
    std::vector<int> places;
    for (int index = 0; index < static_cast<int>(GetNumTics()) - 2; ++index) {
        if (const int place = GetTicPos(index); place >= 0) {
            places.push_back(place);
        }
    }
    return places;
}

CRect CZavuSliderCtrl::GetSelectionRect() {
    int minimum = 0;
    int maximum = 0;
    GetRange(minimum, maximum);
    if (!HasStyle(TBS_ENABLESELRANGE) || minimum >= maximum) {
        return {0, 0, 0, 0};
    }
    int first = 0;
    int last = 0;
    GetSelection(first, last);
    first = std::clamp(first, minimum, maximum);
    last = std::clamp(last, minimum, maximum);
    if (first >= last) {
        return {0, 0, 0, 0};
    }

    CRect selection = LyingChannel();
    const int origin = selection.left;
    const int halfThumb = HasThumb() ? LyingThumb().Width() / 2 : 0;
    const double scale = (selection.Width() - halfThumb) / (static_cast<double>(maximum) - minimum);
    const auto placeOf = [&](int value, int offset) {
        return origin + static_cast<int>((static_cast<double>(value) - minimum) * scale + 0.5 + offset);
    };
    int start = placeOf(first, halfThumb);
    int end = placeOf(last, 0);

    // Both ends go to the ticks around the range.
    const std::vector<int> ticks = InnerTicks();
    const auto behindStart = std::ranges::lower_bound(ticks, start);
    if (behindStart != ticks.begin() && behindStart != ticks.end() && *behindStart != start) {
        start = *std::prev(behindStart) + 1;
    }
    const auto behindEnd = std::ranges::upper_bound(ticks, end);
    if (behindEnd != ticks.end()) {
        end = *behindEnd;
    }
    selection.DeflateRect(0, 1);
    selection.left = start;
    selection.right = end;
    return Turned(selection);
}

// ---- painting ----

void CZavuSliderCtrl::OnDraw(CDC* dc) {
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    if (!look->OnFillControlParentBackground(this, dc, nullptr)) {
        GlobalData().DrawParentBackground(this, dc, nullptr);
    }
    look->OnDrawSliderCtrlChannel(dc, this, IsVertical(), Turned(LyingChannel()), FALSE);
    DrawTicks(dc);
    DrawSelectionMarks(dc);

    const bool isFocused = ::GetFocus() == m_hWnd;
    if (HasThumb()) {
        look->OnDrawSliderCtrlThumb(dc, this, Turned(LyingThumb()), m_bIsThumbHighlighted || isFocused,
                                    m_bIsThumbPressed, !IsWindowEnabled(), IsVertical(), HasTicksTopLeft(),
                                    HasTicksBottomRight(), FALSE);
    }
    if (isFocused && m_bDrawFocus) {
        CRect rect;
        GetClientRect(&rect);
        dc->DrawFocusRect(&rect);
    }
}

void CZavuSliderCtrl::DrawTicks(CDC* dc) {
    if (GetNumTics() == 0) {
        return;
    }
    const CRect channel = LyingChannel();
    const CRect thumb = LyingThumb();
    std::vector<int> places = InnerTicks();
    places.push_back(channel.left + thumb.Width() / 2);
    places.push_back(channel.right - thumb.Width() / 2 - LineWidth());
    for (const bool topLeft : {true, false}) {
        if (topLeft ? !HasTicksTopLeft() : !HasTicksBottomRight()) {
            continue;
        }
        const TickBand band = BandOf(thumb, topLeft);
        for (const int place : places) {
            CZavuVisualManager::GetInstance()->OnDrawSliderCtrlTicks(
                dc, this, Turned(CRect(place, band.top, place + LineWidth(), band.bottom)), IsVertical(), topLeft,
                FALSE);
        }
    }
}

void CZavuSliderCtrl::DrawSelectionMarks(CDC* dc) {
    const CRect selection = GetSelectionRect();
    if (selection.IsRectEmpty() || GetNumTics() < 2) {
        return;
    }
    const CRect lying = Turned(selection);
    const CRect thumb = LyingThumb();
    const int length = TickLength(thumb);
    for (const bool isStart : {true, false}) {
        const int place = isStart ? lying.left : lying.right + length;
        const int from = place - length / 2 - 2;
        const int to = place - 1 + length / 2;
        for (const bool topLeft : {true, false}) {
            if (topLeft ? !HasTicksTopLeft() : !HasTicksBottomRight()) {
                continue;
            }
            const TickBand band = BandOf(thumb, topLeft);
            CZavuVisualManager::GetInstance()->OnDrawSliderCtrlArrowThumb(
                dc, this, Turned(CRect(from, band.top, to, band.bottom)), isStart, IsVertical(), topLeft, FALSE);
        }
    }
}
