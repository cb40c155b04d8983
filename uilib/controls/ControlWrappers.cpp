/*
 * Chooses a library class for a standard control by its window class and style, and attaches a new
 * object of it to the existing window. The choice comes from one table shared by the whole
 * program, which callers can change through the reference they get.
 */
#include "uilib/controls/ControlWrappers.h"

#include <algorithm>

#include "uilib/controls/Button.h"
#include "uilib/controls/ComboBox.h"
#include "uilib/controls/Edit.h"
#include "uilib/controls/Group.h"
#include "uilib/controls/ProgressCtrl.h"
#include "uilib/controls/ScrollBar.h"
#include "uilib/controls/SliderCtrl.h"
#include "uilib/controls/SpinButtonCtrl.h"
#include "uilib/controls/Static.h"
#include "uilib/controls/WindowClass.h"

// The first fitting entry wins, so the group box has to stand before the general Button entry: a
// style ending in 7 gives CZavuGroup, one ending in 3, an automatic check box, CZavuButton.
std::vector<ControlWrapper>& ControlWrappers() {
    static std::vector<ControlWrapper> wrappers = {
        {u"Static", nullptr, MakeWrapper<CZavuStatic>},
        {u"Button", [](DWORD style) { return (style & BS_TYPEMASK) == BS_GROUPBOX; }, MakeWrapper<CZavuGroup>},
        {u"Button", nullptr, MakeWrapper<CZavuButton>},
        {u"Edit", nullptr, MakeWrapper<CZavuEdit>},
        {u"ComboBox", nullptr, MakeWrapper<CZavuComboBox>},
        {u"ScrollBar", nullptr, MakeWrapper<CZavuScrollBar>},
        {UPDOWN_CLASS, nullptr, MakeWrapper<CZavuSpinButtonCtrl>},
        {TRACKBAR_CLASS, nullptr, MakeWrapper<CZavuSliderCtrl>},
        {PROGRESS_CLASS, nullptr, MakeWrapper<CZavuProgressCtrl>},
    };
    return wrappers;
}

// A control that already has a lasting CWnd keeps it, so repeated calls do no harm. One that fits
// no entry stays as it is.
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
