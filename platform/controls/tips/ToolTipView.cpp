// Size, place and look of tooltips.

#include <algorithm>
#include <utility>

#include "platform/base/Geometry.h"
#include "platform/controls/common/Face.h"
#include "platform/controls/tips/ToolTip.h"

namespace controls {

namespace {

// Lengths before Scale adapts them to the display.
constexpr int kPaddingAcross = 6;
constexpr int kPaddingAlong = 3;
constexpr int kBalloonPadding = 10;
constexpr int kStem = 9;
constexpr int kBelowPointer = 20;

// Any other number gets the information icon; Paint does not ask for TTI_NONE.
LPCTSTR NameOfIcon(int icon) {
    return icon == TTI_ERROR ? IDI_ERROR : icon == TTI_WARNING ? IDI_WARNING : IDI_INFORMATION;
}

RECT WorkAreaAt(POINT point) {
    MONITORINFO monitor{};
    // GetMonitorInfo fails unless the size is filled in.
    monitor.cbSize = sizeof monitor;
    ::GetMonitorInfo(::MonitorFromPoint(point, MONITOR_DEFAULTTONEAREST), &monitor);
    return monitor.rcWork;
}

/// Inside the edges; what is longer begins at the first one.
int Between(int wanted, int length, int first, int last) {
    // With a length of 200 between 0 and 1000, a wanted 900 becomes 800.
    return std::max(first, std::min(wanted, last - length));
}

}  // namespace

LRESULT ToolTip::OnLookMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case TTM_SETMAXTIPWIDTH:
            // A negative width means one line without wrapping. A visible tip keeps its size until
            // it is next measured.
            return std::exchange(maxWidth_, static_cast<int>(lParam));
        case TTM_GETMAXTIPWIDTH:
            return maxWidth_;
        case TTM_SETMARGIN:
            margin_ = *reinterpret_cast<const RECT*>(lParam);
            return 0;
        case TTM_GETMARGIN:
            *reinterpret_cast<RECT*>(lParam) = margin_;
            return 0;
        case TTM_SETTIPBKCOLOR:
            ground_ = static_cast<COLORREF>(wParam);
            Invalidate();
            return 0;
        case TTM_SETTIPTEXTCOLOR:
            text_ = static_cast<COLORREF>(wParam);
            Invalidate();
            return 0;
        case TTM_GETTIPBKCOLOR:
            // The default is resolved at each question rather than stored, so a change of the
            // system colours is followed.
            return static_cast<LRESULT>(ground_ == CLR_DEFAULT ? ::GetSysColor(COLOR_INFOBK) : ground_);
        case TTM_GETTIPTEXTCOLOR:
            return static_cast<LRESULT>(text_ == CLR_DEFAULT ? ::GetSysColor(COLOR_INFOTEXT) : text_);
        case TTM_SETTITLE:
            titleIcon_ = static_cast<int>(wParam);
            title_ = reinterpret_cast<LPCWSTR>(lParam);
            Refresh();
            return TRUE;
        case TTM_UPDATE:
            Refresh();
            return 0;
        default:
            return Default(message, wParam, lParam);
    }
}

HFONT ToolTip::TitleFont() {
    if (!titleFont_) {
        LOGFONT description{};
        ::GetObject(Font(), sizeof description, &description);
        description.lfWeight = FW_BOLD;
        titleFont_ = ::CreateFontIndirect(&description);
    }
    return titleFont_;
}

UINT ToolTip::TextFormat() const {
    const UINT prefix = HasStyle(TTS_NOPREFIX) ? DT_NOPREFIX : DT_HIDEPREFIX;
    // Measure and Paint share this format; if they differed, lines could break elsewhere than
    // measured.
    return prefix | DT_EXPANDTABS | (maxWidth_ >= 0 ? DT_WORDBREAK : DT_SINGLELINE);
}

SIZE ToolTip::Measure() {
    const HDC context = ::GetDC(Window());
    const int across = Scale(IsBalloon() ? kBalloonPadding : kPaddingAcross);
    const int along = Scale(IsBalloon() ? kBalloonPadding : kPaddingAlong);
    const POINT corner = {margin_.left + across, margin_.top + along};

    // Both start empty at the corner, so without a title or icon the maxima below still give the
    // right edge.
    titlePlace_ = iconPlace_ = {corner.x, corner.y, corner.x, corner.y};
    if (!title_.IsEmpty()) {
        if (titleIcon_ != TTI_NONE) {
            iconPlace_.right += ::GetSystemMetrics(SM_CXSMICON);
            iconPlace_.bottom += ::GetSystemMetrics(SM_CYSMICON);
            titlePlace_.left = titlePlace_.right = iconPlace_.right + Scale(6);
        }
        ::SelectObject(context, TitleFont());
        ::DrawText(context, title_, title_.GetLength(), &titlePlace_, DT_SINGLELINE | DT_NOPREFIX | DT_CALCRECT);
        // The lower of the two is centred beside the higher: next to an icon of 16, a title of 13
        // moves down by 1.
        const int height = std::max(iconPlace_.bottom, titlePlace_.bottom) - corner.y;
        ::OffsetRect(&iconPlace_, 0, (height - (iconPlace_.bottom - iconPlace_.top)) / 2);
        ::OffsetRect(&titlePlace_, 0, (height - (titlePlace_.bottom - titlePlace_.top)) / 2);
    }
    const int belowTitle = std::max(iconPlace_.bottom, titlePlace_.bottom) + (title_.IsEmpty() ? 0 : Scale(6));

    UseFont(context);
    const CString text = Text();
    // DrawText widens the rectangle for a single line, so 0 will do as a start; for wrapped text
    // the width given here is where lines break.
    textPlace_ = {corner.x, belowTitle, corner.x + std::max(0, maxWidth_), belowTitle};
    ::DrawText(context, text, text.GetLength(), &textPlace_, TextFormat() | DT_CALCRECT);
    ::ReleaseDC(Window(), context);
    // The right and lower edges already contain the first margin and padding, so only those of the
    // far side are added.
    return {std::max(textPlace_.right, titlePlace_.right) + across + margin_.right,
            textPlace_.bottom + along + margin_.bottom};
}

void ToolTip::Refresh() {
    if (shown_ >= 0) {
        const int index = shown_;
        const CString text = TextOf(index);
        // TextOf may have asked the program, which can have hidden this tip or shown another
        // meanwhile. Unlike Show, a refresh sends no TTN_SHOW.
        if (::IsWindow(Window()) && shown_ == index) {
            ::SetWindowText(Window(), text);
            Place(Measure());
            Invalidate();
        }
    }
}

void ToolTip::Place(SIZE size) {
    if (IsBalloon()) {
        PlaceBalloon(size);
        return;
    }
    // Needs a valid `shown_`; Show and Refresh see to that.
    const Tool& tool = tools_[static_cast<std::size_t>(shown_)];
    POINT place = trackPoint_;
    if (!(tool.info.uFlags & TTF_TRACK)) {
        ::GetCursorPos(&place);
        const RECT area = AreaOf(tool);
        if (tool.info.uFlags & TTF_CENTERTIP) {
            place = {(area.left + area.right - size.cx) / 2, area.bottom + Scale(2)};
        } else {
            place.y += Scale(kBelowPointer);
        }
        const RECT work = WorkAreaAt(place);
        // Goes above rather than being pushed up, which could lay it over the pointer or tool.
        // Unscaled, with the work area ending at 1000, the pointer at 980 and a height of 30, the
        // first place of 1000 does not fit and the tip goes to 980 - 30 - 4 = 946.
        if (place.y + size.cy > work.bottom) {
            POINT pointer;
            ::GetCursorPos(&pointer);
            place.y = (tool.info.uFlags & TTF_CENTERTIP ? area.top : pointer.y) - size.cy - Scale(4);
        }
    }
    if (!(tool.info.uFlags & TTF_ABSOLUTE)) {
        // Asked for again, since the place may have changed. TTF_ABSOLUTE alone lets a tip reach
        // beyond the work area.
        const RECT work = WorkAreaAt(place);
        place = {Between(place.x, size.cx, work.left, work.right), Between(place.y, size.cy, work.top, work.bottom)};
    }
    body_ = {0, 0, size.cx, size.cy};
    ::SetWindowPos(Window(), nullptr, place.x, place.y, size.cx, size.cy, SWP_NOACTIVATE | SWP_NOZORDER);
}

void ToolTip::PlaceBalloon(SIZE size) {
    const Tool& tool = tools_[static_cast<std::size_t>(shown_)];
    const RECT area = AreaOf(tool);
    POINT target = {(area.left + area.right) / 2, area.bottom};
    // The height at which a balloon above the tool ends. For a tracked window tool it is the
    // window's upper edge, so that the window is not covered; for other tracked tools, the target
    // itself.
    int above = area.top;
    if (tool.info.uFlags & TTF_TRACK) {
        target = trackPoint_;
        above = tool.info.uFlags & TTF_IDISHWND ? area.top : target.y;
    }
    const RECT work = WorkAreaAt(target);
    const int stem = Scale(kStem);
    // With a target at 900, a height of 60 and a stem of 9, the balloon ends at 969 and fits above
    // 1000; from 950 it would end at 1019 and goes above instead.
    const bool isBelow = target.y + size.cy + stem <= work.bottom;
    const int left = Between(target.x - 3 * stem, size.cx, work.left, work.right);
    const int top = Between(isBelow ? target.y : above - size.cy - stem, size.cy + stem, work.top, work.bottom);

    body_ = {0, isBelow ? stem : 0, size.cx, size.cy + (isBelow ? stem : 0)};
    // Normally the tip lies three stems from the left. If the edge of the screen has pushed the
    // balloon aside, it follows the target but keeps two stems from either end: for a width of
    // 200, a stem of 9 and a target 190 from the left, it stands at 182.
    const int tip = std::clamp<int>(target.x - left, 2 * stem, size.cx - 2 * stem);
    // One pixel inside the body, so that stem and body overlap and join into one shape.
    const int foot = isBelow ? body_.top + 1 : body_.bottom - 1;
    stem_[0] = {tip, isBelow ? 0 : size.cy + stem};
    stem_[1] = {tip + stem, foot};
    stem_[2] = {tip, foot};
    ::SetWindowPos(Window(), nullptr, left, top, size.cx, size.cy + stem, SWP_NOACTIVATE | SWP_NOZORDER);
    ::SetWindowRgn(Window(), BalloonShape(), TRUE);
}

// The caller owns the result: Paint deletes it, while PlaceBalloon hands it to SetWindowRgn, after
// which it belongs to the system.
HRGN ToolTip::BalloonShape() const {
    const int corner = Scale(8);
    const HRGN shape = ::CreateRoundRectRgn(body_.left, body_.top, body_.right, body_.bottom, corner, corner);
    const HRGN stem = ::CreatePolygonRgn(stem_, 3, WINDING);
    ::CombineRgn(shape, shape, stem, RGN_OR);
    ::DeleteObject(stem);
    return shape;
}

void ToolTip::Paint(HDC context) {
    const RECT client = Client();
    // Asked by message so that the default colours are resolved in one place.
    const auto ground = static_cast<COLORREF>(::SendMessage(Window(), TTM_GETTIPBKCOLOR, 0, 0));
    const auto text = static_cast<COLORREF>(::SendMessage(Window(), TTM_GETTIPTEXTCOLOR, 0, 0));
    const HBRUSH fill = ::CreateSolidBrush(ground);
    const HBRUSH line = ::CreateSolidBrush(Mix(ground, text, 45));
    ::FillRect(context, &client, fill);
    const int thickness = std::max(1, Scale(1));
    if (IsBalloon()) {
        // The same shape as the window's region, so the line runs along its visible edge and
        // around the stem.
        const HRGN shape = BalloonShape();
        ::FrameRgn(context, shape, line, thickness, thickness);
        ::DeleteObject(shape);
    } else {
        ::FrameRect(context, &client, line);
    }
    ::DeleteObject(fill);
    ::DeleteObject(line);

    // Restoring at the end takes the fonts out of the context again; a title font still selected
    // there could not be deleted.
    const int saved = ::SaveDC(context);
    ::SetBkMode(context, TRANSPARENT);
    ::SetTextColor(context, text);
    // Measured places count from the body, which begins below the stem if the balloon hangs under
    // its target.
    const auto inBody = [this](RECT place) {
        ::OffsetRect(&place, body_.left, body_.top);
        return place;
    };
    if (!title_.IsEmpty()) {
        if (titleIcon_ != TTI_NONE) {
            const RECT icon = inBody(iconPlace_);
            ::DrawIconEx(context, icon.left, icon.top, ::LoadIcon(nullptr, NameOfIcon(titleIcon_)),
                         icon.right - icon.left, icon.bottom - icon.top, 0, nullptr, DI_NORMAL);
        }
        RECT title = inBody(titlePlace_);
        ::SelectObject(context, TitleFont());
        ::DrawText(context, title_, title_.GetLength(), &title, DT_SINGLELINE | DT_NOPREFIX);
    }
    UseFont(context);
    const CString label = Text();
    RECT place = inBody(textPlace_);
    ::DrawText(context, label, label.GetLength(), &place, TextFormat());
    ::RestoreDC(context, saved);
}

}  // namespace controls
