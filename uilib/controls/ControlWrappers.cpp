#include "uilib/controls/ControlWrappers.h"

#include <algorithm>

#include "uilib/controls/WindowClass.h"

std::vector<ControlWrapper>& ControlWrappers() {
    static std::vector<ControlWrapper> wrappers;
    return wrappers;
}

void WrapControl(HWND control) {
    if (CWnd::FromHandlePermanent(control)) {
        return;
    }
    const CString windowClass = WindowClassOf(control);
    const auto style = static_cast<DWORD>(::GetWindowLong(control, GWL_STYLE));
    const auto wrapper = std::ranges::find_if(ControlWrappers(), [&](const ControlWrapper& entry) {
        return windowClass == entry.windowClass && (!entry.fits || entry.fits(style));
    });
    if (wrapper != ControlWrappers().end()) {
        wrapper->make()->SubclassWindow(control);
    }
}
