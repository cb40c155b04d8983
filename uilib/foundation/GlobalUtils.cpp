/*
 * Helpers around windows and values: icons, shadows, border sizes, placing rectangles on a
 * monitor, passing on the mouse wheel and converting currency and decimals to and from text. The
 * conversions all go through ToText and FromText, which leave the work to VariantChangeType.
 * AdjustRectToWorkArea finds its monitor by way of GetWorkArea, and bUseCursorMonitor decides
 * whether the cursor or the rectangle itself picks that monitor.
 */
#include "uilib/foundation/GlobalUtils.h"

#include <algorithm>

#include "platform/base/variants/Variant.h"
#include "platform/windows/display/Metrics.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/input/Wheel.h"
#include "uilib/foundation/images/Pixels.h"

namespace {

BOOL ToText(const _variant_t& value, CString& text) {
    _variant_t converted;
    // A negative result means failure, and the caller's text is then left as it was.
    if (::VariantChangeType(&converted, &value, 0, VT_BSTR) < 0) {
        return FALSE;
    }
    text = converted.bstrVal;
    return TRUE;
}

/// An empty text is 0.
BOOL FromText(LPCTSTR text, VARTYPE type, _variant_t& value) {
    // Null counts as empty too.
    const _variant_t source(text && *text ? text : u"0");
    return ::VariantChangeType(&value, &source, 0, type) >= 0;
}

/// The box itself, or its edit.
bool IsInComboBox(HWND window) {
    // Without a focus both candidates are null, no class name is filled in and the answer is
    // false.
    return std::ranges::any_of(std::initializer_list<HWND>{window, ::GetParent(window)}, [](HWND candidate) {
        constexpr int kRoom = 32;
        WCHAR name[kRoom] = {};
        ::GetClassName(candidate, name, kRoom);
        // Window class names do not depend on case.
        return CString(name).CompareNoCase(u"ComboBox") == 0;
    });
}

}  // namespace

HICON CZavuGlobalUtils::GetWndIcon(CWnd* window, BOOL* destroy, BOOL large) {
    if (destroy) {
        *destroy = FALSE;
    }
    if (!window || !window->GetSafeHwnd()) {
        return nullptr;
    }
    // The window's own icon goes before those of its class. In either case the icon is only
    // borrowed, hence FALSE in destroy.
    if (const HICON icon = window->GetIcon(large)) {
        return icon;
    }
    // Icons of the other size serve too: they are drawn in any size.
    for (const int which : {large ? GCLP_HICON : GCLP_HICONSM, large ? GCLP_HICONSM : GCLP_HICON}) {
        if (const auto icon = reinterpret_cast<HICON>(::GetClassLongPtr(window->m_hWnd, which))) {
            return icon;
        }
    }
    return nullptr;
}

HICON CZavuGlobalUtils::GrayIcon(HICON icon) {
    CZavuPixels pixels = CZavuPixels::FromIcon(icon);
    pixels.ChangeColors([](COLORREF color) {
        const int gray = CZavuPixels::GrayOf(color);
        // The same number in all three channels leaves no hue.
        return RGB(gray, gray, gray);
    });
    return pixels.ToIcon();
}

void CZavuGlobalUtils::EnableWindowShadow(CWnd* window, BOOL enable) {
    if (!window || !window->GetSafeHwnd()) {
        return;
    }
    // The style belongs to the window class, so the change reaches every window of that class, not
    // just this one.
    const ULONG_PTR former = ::GetClassLongPtr(window->m_hWnd, GCL_STYLE);
    const ULONG_PTR style = enable ? former | CS_DROPSHADOW : former & ~ULONG_PTR{CS_DROPSHADOW};
    if (style != former) {
        ::SetClassLongPtr(window->m_hWnd, GCL_STYLE, static_cast<LONG_PTR>(style));
        // Nothing moves, resizes or is activated; the call only makes the system work out the
        // frame again.
        window->SetWindowPos(nullptr, 0, 0, 0, 0,
                             SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
    }
}

CSize CZavuGlobalUtils::GetSystemBorders(CWnd* window) {
    return window && window->GetSafeHwnd() ? GetSystemBordersByStyle(window->GetStyle()) : CSize(0, 0);
}

CSize CZavuGlobalUtils::GetSystemBordersByStyle(DWORD style) {
    const auto sizeOf = [](int width, int height) {
        return CSize(::GetSystemMetrics(width), ::GetSystemMetrics(height));
    };
    // The order of the tests matters: a window with a caption has both WS_DLGFRAME and WS_BORDER
    // set, and may have a thick frame besides, so the widest frame is tested first.
    if ((style & WS_THICKFRAME) != 0) {
        // The padding is a metric of its own: a frame of 4 with a padding of 4 takes 8 pixels on
        // each side.
        const int padding = ::GetSystemMetrics(SM_CXPADDEDBORDER);
        return sizeOf(SM_CXSIZEFRAME, SM_CYSIZEFRAME) + CSize(padding, padding);
    }
    if ((style & WS_DLGFRAME) != 0) {
        return sizeOf(SM_CXFIXEDFRAME, SM_CYFIXEDFRAME);
    }
    return (style & WS_BORDER) != 0 ? sizeOf(SM_CXBORDER, SM_CYBORDER) : CSize(0, 0);
}

CRect CZavuGlobalUtils::GetWorkArea(CPoint point) {
    // A point outside all monitors still gets the nearest one.
    return GetWorkArea(::MonitorFromPoint(point, MONITOR_DEFAULTTONEAREST));
}

CRect CZavuGlobalUtils::GetWorkArea(HMONITOR monitor) {
    // Zeroed, so an invalid monitor gives an empty rectangle.
    MONITORINFO info{};
    info.cbSize = sizeof info;
    ::GetMonitorInfo(monitor, &info);
    return info.rcWork;
}

void CZavuGlobalUtils::AdjustRectToWorkArea(CRect& rect, const CRect* margins) {
    CPoint point = rect.TopLeft();
    if (bUseCursorMonitor) {
        ::GetCursorPos(&point);
    }
    const CRect area = GetWorkArea(point);
    // How much must stay visible at each side; by default the whole rectangle. A right margin of
    // 20 lets all but the leftmost 20 pixels pass the right edge. With the default, a width of 300
    // at 1800 moves to 1620 in an area ending at 1920.
    const CRect kept = margins ? *margins : CRect(rect.Width(), rect.Height(), rect.Width(), rect.Height());
    // What is too large keeps its upper left corner in.
    const LONG left =
        std::max<LONG>(std::min(rect.left, area.right - kept.right), area.left + kept.left - rect.Width());
    // The upper edge is never let out of the area, so the top margin is not used.
    const LONG top = std::max(std::min(rect.top, area.bottom - kept.bottom), area.top);
    rect.OffsetRect(left - rect.left, top - rect.top);
}

void CZavuGlobalUtils::RotateRectSides(CRect& sides, int angle) {
    constexpr int kQuarter = 90;
    // Negative angles become the matching positive turns: -90 gives -1, then 3. What is left over
    // from a quarter is dropped, so 100 counts as 90.
    for (int turns = (angle / kQuarter % 4 + 4) % 4; turns > 0; --turns) {
        // One quarter clockwise: sides of 1, 2, 3, 4 become 4, 1, 2, 3.
        sides = CRect(sides.bottom, sides.left, sides.top, sides.right);
    }
}

BOOL CZavuGlobalUtils::ProcessMouseWheel(WPARAM wParam, LPARAM lParam) {
    const HWND focus = ::GetFocus();
    // The wheel message carries screen coordinates, which may be negative.
    const CPoint point(lParam);
    const HWND target = windows::WheelReceiver(::WindowFromPoint(point), point);
    // FALSE leaves the message to the caller: when the focus is already the receiver, or while a
    // combo box or its edit holds the focus.
    if (!target || target == focus || !::IsWindowEnabled(target) || IsInComboBox(focus)) {
        return FALSE;
    }
    ::SendMessage(target, WM_MOUSEWHEEL, wParam, lParam);
    return TRUE;
}

BOOL CZavuGlobalUtils::CurrencyToString(const CY& value, CString& text) {
    return ToText(value, text);
}

BOOL CZavuGlobalUtils::StringToCurrency(CY& value, LPCTSTR text) {
    _variant_t converted;
    // On failure the caller's value stays untouched.
    if (!FromText(text, VT_CY, converted)) {
        return FALSE;
    }
    value = converted.cyVal;
    return TRUE;
}

BOOL CZavuGlobalUtils::DecimalToString(const DECIMAL& value, CString& text) {
    return ToText(value, text);
}

BOOL CZavuGlobalUtils::StringToDecimal(DECIMAL& value, LPCTSTR text) {
    _variant_t converted;
    if (!FromText(text, VT_DECIMAL, converted)) {
        return FALSE;
    }
    // In a VARIANT the first two bytes of a DECIMAL are the type field, so a plain copy of the
    // member would carry the type along.
    value = converted.GetDecimal();
    return TRUE;
}

CWnd* GetParentFrameOfWnd(CWnd* window) {
    // The window itself counts if it is a frame. The walk ends with null when the parents run out
    // before one is found.
    while (window && window->GetSafeHwnd() && !window->IsFrameWnd()) {
        window = window->GetParent();
    }
    return window && window->GetSafeHwnd() ? window : nullptr;
}

void TrackMouseLeave(CWnd* window, bool isNonClient) {
    // A request serves once: after the leave message has come it has to be made again. The window
    // must exist, as its handle is read unchecked.
    TRACKMOUSEEVENT request{sizeof request, TME_LEAVE | (isNonClient ? TME_NONCLIENT : 0), window->m_hWnd, 0};
    ::TrackMouseEvent(&request);
}
