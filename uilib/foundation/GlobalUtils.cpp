#include "uilib/foundation/GlobalUtils.h"

#include "platform/base/variants/Variant.h"
#include "platform/windows/display/Metrics.h"
#include "platform/windows/input/Input.h"

namespace {

BOOL ToText(const _variant_t& value, CString& text) {
    _variant_t converted;
    if (::VariantChangeType(&converted, &value, 0, VT_BSTR) < 0) {
        return FALSE;
    }
    text = converted.bstrVal;
    return TRUE;
}

/// An empty text is 0.
BOOL FromText(LPCTSTR text, VARTYPE type, _variant_t& value) {
    const _variant_t source(text && *text ? text : u"0");
    return ::VariantChangeType(&value, &source, 0, type) >= 0;
}

}  // namespace

HICON CZavuGlobalUtils::GetWndIcon(CWnd* window, BOOL* destroy, BOOL large) {
    if (destroy) {
        *destroy = FALSE;
    }
    if (!window || !window->GetSafeHwnd()) {
        return nullptr;
    }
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

CSize CZavuGlobalUtils::GetSystemBorders(CWnd* window) {
    return window && window->GetSafeHwnd() ? GetSystemBordersByStyle(window->GetStyle()) : CSize(0, 0);
}

CSize CZavuGlobalUtils::GetSystemBordersByStyle(DWORD style) {
    const auto sizeOf = [](int width, int height) {
        return CSize(::GetSystemMetrics(width), ::GetSystemMetrics(height));
    };
    if ((style & WS_THICKFRAME) != 0) {
        const int padding = ::GetSystemMetrics(SM_CXPADDEDBORDER);
        return sizeOf(SM_CXSIZEFRAME, SM_CYSIZEFRAME) + CSize(padding, padding);
    }
    if ((style & WS_DLGFRAME) != 0) {
        return sizeOf(SM_CXFIXEDFRAME, SM_CYFIXEDFRAME);
    }
    return (style & WS_BORDER) != 0 ? sizeOf(SM_CXBORDER, SM_CYBORDER) : CSize(0, 0);
}

CRect CZavuGlobalUtils::GetWorkArea(CPoint point) {
    return GetWorkArea(::MonitorFromPoint(point, MONITOR_DEFAULTTONEAREST));
}

CRect CZavuGlobalUtils::GetWorkArea(HMONITOR monitor) {
    MONITORINFO info{};
    info.cbSize = sizeof info;
    ::GetMonitorInfo(monitor, &info);
    return info.rcWork;
}

BOOL CZavuGlobalUtils::CurrencyToString(const CY& value, CString& text) {
    return ToText(value, text);
}

BOOL CZavuGlobalUtils::StringToCurrency(CY& value, LPCTSTR text) {
    _variant_t converted;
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
    value = converted.decVal;
    return TRUE;
}

CWnd* GetParentFrameOfWnd(CWnd* window) {
    while (window && window->GetSafeHwnd() && !window->IsFrameWnd()) {
        window = window->GetParent();
    }
    return window && window->GetSafeHwnd() ? window : nullptr;
}

void TrackMouseLeave(CWnd* window) {
    TRACKMOUSEEVENT request{sizeof request, TME_LEAVE, window->m_hWnd, 0};
    ::TrackMouseEvent(&request);
}
