#include "platform/windows/input/Wheel.h"

#include "platform/base/Geometry.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/input/KeyInput.h"
#include "platform/windows/input/Pointer.h"
#include "platform/windows/queue/Hook.h"
#include "platform/windows/queue/HookChain.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/tree/Window.h"

namespace windows {

namespace {

HWND ValueFocus(HWND window) {
    return reinterpret_cast<HWND>(SendMessage(window, WM_GETWHEELFOCUS, 0, 0));
}

/// The turn before. While mouse and keyboard stay where they are, the next one goes on with its work.
struct Turn {
    POINT point{};
    HWND focus = nullptr;
    bool hasScrolled = false;
};
Turn lastTurn;

bool GoesOnScrolling(POINT point) {
    return lastTurn.hasScrolled && lastTurn.focus == GetFocus() && CPoint(lastTurn.point) == point;
}

/// The window, or one that it is a part of, is the value that the user is at.
bool IsPartOfValue(HWND window) {
    const HWND focus = GetFocus();
    while (window && !(focus && ValueFocus(window) == focus)) {
        window = GetParent(window);
    }
    return window != nullptr;
}

}  // namespace

HWND WheelReceiver(HWND window, POINT point) {
    const auto mayUse = [point](const HWND needed) {
        return !needed || (needed == GetFocus() && !GoesOnScrolling(point));
    };
    while (window && !mayUse(ValueFocus(window))) {
        window = GetParent(window);
    }
    return window;
}

bool Aim(const desktop::WheelInput& input, MSG& message) {
    const HWND capture = GetCapture();
    const PointerTarget target = capture ? PointerTarget{capture, HTCLIENT} : FindTarget(input.global);
    message.hwnd = capture ? capture : WheelReceiver(target.window ? target.window : GetFocus(), input.global);
    if (!message.hwnd || target.hitCode == HTERROR) {
        return false;
    }
    message.message = input.horizontal ? WM_MOUSEHWHEEL : WM_MOUSEWHEEL;
    message.wParam = MAKEWPARAM(HeldButtons(), static_cast<DWORD_PTR>(input.delta));
    message.lParam = PackPoint(input.global);
    message.pt = input.global;
    return true;
}

bool Deliver(const desktop::WheelInput&, const MSG& message) {
    NoteUseOfAlt();
    lastTurn = {message.pt, GetFocus(), GoesOnScrolling(message.pt) || !IsPartOfValue(message.hwnd)};
    MOUSEHOOKSTRUCT hooked{message.pt, message.hwnd, HTCLIENT, 0};
    return RunHooks(WH_MOUSE, HC_ACTION, message.message, reinterpret_cast<LPARAM>(&hooked)) == 0 &&
           IsWindow(message.hwnd);
}

}  // namespace windows
