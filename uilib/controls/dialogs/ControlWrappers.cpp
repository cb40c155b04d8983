/*
 * Replaces plain system controls by the library's own: the window class and style of a control
 * pick an entry from a table, and the object it makes subclasses the window.
 */
#include "uilib/controls/dialogs/ControlWrappers.h"

#include <algorithm>

#include "uilib/controls/WindowClass.h"
#include "uilib/controls/buttons/Button.h"
#include "uilib/controls/edits/ComboBox.h"
#include "uilib/controls/edits/Edit.h"
#include "uilib/controls/labels/Group.h"
#include "uilib/controls/labels/Static.h"
#include "uilib/controls/ranges/ProgressCtrl.h"
#include "uilib/controls/ranges/ScrollBar.h"
#include "uilib/controls/ranges/SliderCtrl.h"
#include "uilib/controls/ranges/SpinButtonCtrl.h"

// The first entry that fits wins, so the group box has to stand before the general "Button". The
// list is made on first use and handed out by reference, so changes to it last.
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

void WrapControl(HWND control) {
    // A window that already has a permanent object keeps it; subclassing it again would attach a
    // second one.
    if (CWnd::FromHandlePermanent(control)) {
        return;
    }
    const CString windowClass = WindowClassOf(control);
    const auto style = static_cast<DWORD>(::GetWindowLong(control, GWL_STYLE));
    const auto wrapper = std::ranges::find_if(ControlWrappers(), [&](const ControlWrapper& entry) {
        return windowClass == entry.windowClass && (!entry.fits || entry.fits(style));
    });
    // Controls of a class that is not listed stay as they are.
    if (wrapper != ControlWrappers().end()) {
        wrapper->make()->SubclassWindow(control);
    }
}
