// What a step costs in the library's lists and on its colour surfaces. The yardstick for a list of 100,000 rows is the
// same list with 100; for a surface, a repaint of all of it.

#include <cstdio>

#include "bench/controls/Milliseconds.h"
#include "platform/app/core/WinApp.h"
#include "platform/controls/StandardControls.h"
#include "platform/windows/WindowPlatform.h"
#include "uilib/controls/lists/CheckListBox.h"
#include "uilib/controls/lists/ListCtrl.h"
#include "uilib/controls/pickers/colors/ColorPickerCtrl.h"
#include "uilib/foundation/Messages.h"

namespace {

constexpr int kSteps = 200;
constexpr DWORD kChild = WS_CHILD | WS_VISIBLE;
const CRect kPlace(0, 0, 400, 400);

template <class Step>
double PerStep(CWnd& control, Step step) {
    control.UpdateWindow();
    return Milliseconds([&] {
               for (int index = 0; index < kSteps; ++index) {
                   step(index);
                   control.UpdateWindow();
               }
           }) /
           kSteps;
}

template <class List>
double PagingOf(CWnd& host, int rows) {
    constexpr bool kIsView = std::is_base_of_v<CListCtrl, List>;
    List list;
    list.Create(kChild | (kIsView ? LVS_REPORT : WS_VSCROLL | LBS_OWNERDRAWFIXED | LBS_HASSTRINGS), kPlace, &host, 1);
    list.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
    if constexpr (kIsView) {
        list.InsertColumn(0, u"Row", LVCFMT_LEFT, 300);
    }
    for (int row = 0; row < rows; ++row) {
        CString text;
        text.Format(u"Row %d", row);
        if constexpr (kIsView) {
            list.InsertItem(row, text);
        } else {
            list.AddString(text);
        }
    }
    list.SetFocus();
    list.SendMessage(WM_KEYDOWN, VK_END);
    return PerStep(list, [&](int index) { list.SendMessage(WM_KEYDOWN, index % 6 < 3 ? VK_PRIOR : VK_NEXT); });
}

template <class List>
void MeasureList(CWnd& host, const char* name) {
    const double few = PagingOf<List>(host, 100);
    const double many = PagingOf<List>(host, 100'000);
    std::printf("%-14s a page of 100,000 rows: %.2f ms, %.2f times that of 100\n", name, many, many / few);
}

void MeasureSurface(CWnd& host, const char* name, int type) {
    CZavuColorPickerCtrl surface;
    surface.Create(nullptr, kChild, CRect(0, 0, 220, 220), &host, 1);
    surface.SetType(type);
    const double whole = PerStep(surface, [&](int) { surface.Invalidate(); });
    surface.SendMessage(WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(110, 110));
    const double step = PerStep(surface, [&](int index) {
        const auto at = static_cast<DWORD_PTR>(50 + index * 17 % 120);
        surface.SendMessage(WM_MOUSEMOVE, MK_LBUTTON, MAKELPARAM(at, at));
    });
    surface.SendMessage(WM_LBUTTONUP);
    std::printf("%-14s a step of the mouse: %.2f ms, %.2f times a repaint\n", name, step, step / whole);
}

}  // namespace

int main() {
    ::setenv("QT_QPA_PLATFORM", "offscreen", 0);
    controls::RegisterStandardControls();
    const CWinApp program(u"PickersBench");
    CWnd host;
    host.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, kPlace, nullptr, 0);
    MeasureList<CZavuListBox>(host, "list box");
    MeasureList<CZavuCheckListBox>(host, "check list");
    MeasureList<CZavuListCtrl>(host, "list view");
    MeasureSurface(host, "hexagon", CZavuColorPickerCtrl::HEXAGON);
    MeasureSurface(host, "spectrum", CZavuColorPickerCtrl::SPECTRUM);
    MeasureSurface(host, "lightness", CZavuColorPickerCtrl::LUMINANCE_BAR);
    MeasureSurface(host, "hue", CZavuColorPickerCtrl::HUE_STRIP);
    host.DestroyWindow();
}
