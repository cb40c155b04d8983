#pragma once

#include "platform/base/Geometry.h"
#include "platform/windows/WindowPlatform.h"

/// For what opens a menu when it is clicked, and waits until the user is done: a second click there is to close it
/// only. The menu's loop leaves the press that ends it to the window below, which would open the menu again. `opener`
/// is on the screen.
inline void ForgetClosingPress(const CRect& opener) {
    for (const UINT kind : {WM_LBUTTONDOWN, WM_LBUTTONDBLCLK, WM_NCLBUTTONDOWN, WM_NCLBUTTONDBLCLK}) {
        MSG press;
        if (::PeekMessage(&press, nullptr, kind, kind, PM_NOREMOVE) && opener.PtInRect(press.pt)) {
            ::PeekMessage(&press, nullptr, kind, kind, PM_REMOVE);
        }
    }
}
