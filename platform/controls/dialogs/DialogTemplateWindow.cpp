// From a template to the dialog's window and controls.

#include <algorithm>

#include "platform/base/Geometry.h"
#include "platform/controls/StandardControls.h"
#include "platform/controls/dialogs/DialogData.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/WindowPlatform.h"
#include "platform/windows/input/KeptFocus.h"
#include "platform/windows/menus/Menu.h"

using controls::DialogData;

namespace {

HFONT MakeFont(const DialogTemplate& dialog, int resolution) {
    constexpr int kPointsPerInch = 72;
    constexpr WORD kUsualSize = 8;
    const WORD size = dialog.fontPointSize ? dialog.fontPointSize : kUsualSize;
    const CString face = dialog.fontName.IsEmpty() ? CString(u"MS Shell Dlg") : dialog.fontName;
    return ::CreateFont(-::MulDiv(size, resolution, kPointsPerInch), 0, 0, 0,
                        dialog.fontWeight ? dialog.fontWeight : FW_NORMAL, dialog.fontItalic, FALSE, FALSE,
                        DEFAULT_CHARSET, OUT_DEFAULT_PRECIS, CLIP_DEFAULT_PRECIS, DEFAULT_QUALITY, DEFAULT_PITCH,
                        face.GetString());
}

DWORD ExtendedStyle(const DialogTemplate& dialog) {
    DWORD style = dialog.extendedStyle;
    if (dialog.style & DS_MODALFRAME) {
        style |= WS_EX_DLGMODALFRAME;
    }
    if (dialog.style & DS_CONTROL) {
        style |= WS_EX_CONTROLPARENT;
    }
    if (dialog.style & DS_CONTEXTHELP) {
        style |= WS_EX_CONTEXTHELP;
    }
    return style;
}

RECT WorkAreaOf(HWND parent) {
    MONITORINFO monitor{};
    monitor.cbSize = sizeof monitor;
    ::GetMonitorInfo(::MonitorFromWindow(parent, MONITOR_DEFAULTTOPRIMARY), &monitor);
    return monitor.rcWork;
}

/// The template gives the client area.
SIZE WindowSize(const DialogTemplate& dialog, const DialogUnits& units, DWORD exStyle) {
    RECT rect = {0, 0, units.ToPixelsX(dialog.width), units.ToPixelsY(dialog.height)};
    ::AdjustWindowRectEx(&rect, dialog.style, FALSE, exStyle);
    return {rect.right - rect.left, rect.bottom - rect.top};
}

/// Chooses font and units. A dialog that is too large for its screen gets smaller letters, and is smaller as a whole:
/// so all of it can be seen and reached.
void ChooseSize(const DialogTemplate& dialog, DWORD exStyle, HWND parent, DialogData& data) {
    constexpr int kSmallestLegible = 72;
    constexpr int kStep = 4;
    const RECT work = WorkAreaOf(parent);
    // A page has the letters of the dialog around it.
    data.resolution = (dialog.style & WS_CHILD) ? controls::ResolutionIn(parent) : ::GetScreenResolution();
    for (;; data.resolution -= kStep) {
        data.font = MakeFont(dialog, data.resolution);
        data.units = DialogUnits::Of(data.font);
        const SIZE size = WindowSize(dialog, data.units, exStyle);
        const bool fits = size.cx + dialog.addedWidth <= work.right - work.left &&
                          size.cy + dialog.addedHeight <= work.bottom - work.top;
        if (fits || (dialog.style & WS_CHILD) || data.resolution - kStep < kSmallestLegible) {
            return;
        }
        ::DeleteObject(data.font);
    }
}

/// The window's rectangle, counted from the parent's client area.
RECT Placement(const DialogTemplate& dialog, const DialogUnits& units, DWORD exStyle, HWND parent) {
    const SIZE size = WindowSize(dialog, units, exStyle);
    POINT corner = {units.ToPixelsX(dialog.x), units.ToPixelsY(dialog.y)};
    if (dialog.style & WS_CHILD) {
        return {corner.x, corner.y, corner.x + size.cx, corner.y + size.cy};
    }

    const RECT work = WorkAreaOf(parent);
    const bool isPlaced = dialog.x || dialog.y || (dialog.style & DS_ABSALIGN);
    if (!isPlaced || (dialog.style & DS_CENTER)) {
        // Most templates name no place: people look for a dialog where they work.
        const HWND owner = (dialog.style & DS_CENTER) ? nullptr : ::GetAncestor(parent, GA_ROOT);
        RECT around = work;
        if (::IsWindowVisible(owner) && !::IsIconic(owner)) {
            ::GetWindowRect(owner, &around);
        }
        corner = {(around.left + around.right - size.cx) / 2, (around.top + around.bottom - size.cy) / 2};
    } else if (parent && !(dialog.style & DS_ABSALIGN)) {
        ::ClientToScreen(parent, &corner);
    }
    corner.x = std::max(work.left, std::min(corner.x, work.right - size.cx));
    corner.y = std::max(work.top, std::min(corner.y, work.bottom - size.cy));
    return {corner.x, corner.y, corner.x + size.cx, corner.y + size.cy};
}

bool MakeControls(HINSTANCE module, const DialogTemplate& dialog, HWND window, const DialogData& data) {
    for (const DialogControl& control : dialog.controls) {
        const HWND made = ::CreateWindowEx(
            control.extendedStyle | WS_EX_NOPARENTNOTIFY, control.className.GetString(), control.text.Get(),
            control.style | WS_CHILD, data.units.ToPixelsX(control.x), data.units.ToPixelsY(control.y),
            data.units.ToPixelsX(control.width), data.units.ToPixelsY(control.height), window,
            reinterpret_cast<HMENU>(static_cast<UINT_PTR>(control.id)), module, nullptr);
        if (!made) {
            if (dialog.style & DS_NOFAILCREATE) {
                continue;
            }
            return false;
        }
        ::SendMessage(made, WM_SETFONT, reinterpret_cast<WPARAM>(data.font), FALSE);
        if (::SendMessage(made, WM_GETDLGCODE, 0, 0) & DLGC_DEFPUSHBUTTON) {
            controls::GetDialogData(window)->defaultId = static_cast<WORD>(control.id);
        }
    }
    return true;
}

}  // namespace

HWND CreateDialogIndirectParam(HINSTANCE module, const DialogTemplate& dialog, HWND parent, DLGPROC procedure,
                               LPARAM parameter) {
    controls::RegisterStandardControls();
    DialogData data;
    const DWORD exStyle = ExtendedStyle(dialog);
    ChooseSize(dialog, exStyle, parent, data);
    const RECT place = Placement(dialog, data.units, exStyle, parent);
    const HMENU menu =
        dialog.menu.number || !dialog.menu.text.IsEmpty() ? ::LoadMenu(module, dialog.menu.Get()) : nullptr;

    const HWND window =
        ::CreateWindowEx(exStyle, dialog.className.IsEmpty() ? WC_DIALOG : dialog.className.GetString(),
                         dialog.title.GetString(), dialog.style & ~WS_VISIBLE, place.left, place.top,
                         place.right - place.left, place.bottom - place.top, parent, menu, module, nullptr);
    if (!window) {
        ::DeleteObject(data.font);
        return nullptr;
    }
    *controls::GetDialogData(window) = data;
    ::SetWindowLongPtr(window, DWLP_DLGPROC, reinterpret_cast<LONG_PTR>(procedure));
    ::SendMessage(window, WM_SETFONT, reinterpret_cast<WPARAM>(data.font), FALSE);
    if (!MakeControls(module, dialog, window, data)) {
        ::DestroyWindow(window);
        return nullptr;
    }

    const HWND first = ::GetNextDlgTabItem(window, nullptr, FALSE);
    const bool takesFocus = ::SendMessage(window, WM_INITDIALOG, reinterpret_cast<WPARAM>(first), parameter) &&
                            !(dialog.style & DS_CONTROL);
    if (!::IsWindow(window)) {
        return nullptr;
    }
    if (takesFocus) {
        // The first control may be another one by now, or switched off.
        controls::ExpectFocus(::GetNextDlgTabItem(window, nullptr, FALSE));
    }
    if ((dialog.style & WS_VISIBLE) && !controls::GetDialogData(window)->hasEnded) {
        ::ShowWindow(window, SW_SHOWNORMAL);
    }
    return window;
}
