#include "platform/desktop/qt/X11.h"

#include <QGuiApplication>
#include <string>

// After Qt: these headers define plain words as macros.
#include <X11/XKBlib.h>
#include <X11/Xatom.h>

namespace desktop::x11 {

namespace {

::Display* Connection() {
    const auto* application = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
    return application != nullptr ? application->display() : nullptr;
}

/// The window manager's frame around a window, or the window itself.
Window Outermost(Window window) {
    Window root = 0;
    Window parent = 0;
    Window* children = nullptr;
    unsigned count = 0;
    while (XQueryTree(Connection(), window, &root, &parent, &children, &count) != 0) {
        XFree(children);
        if (parent == root || parent == 0) {
            break;
        }
        window = parent;
    }
    return window;
}

}  // namespace

bool IsRunning() {
    return Connection() != nullptr;
}

unsigned KeyboardLamps() {
    unsigned lamps = 0;
    XkbGetIndicatorState(Connection(), XkbUseCoreKbd, &lamps);
    return lamps;
}

void RepeatFocus(unsigned long window) {
    ::Window focused = None;
    int revertsTo = 0;
    XGetInputFocus(Connection(), &focused, &revertsTo);
    if (focused != window) {
        return;
    }
    XEvent event{};
    event.xfocus.type = FocusIn;
    event.xfocus.window = window;
    event.xfocus.mode = NotifyNormal;
    event.xfocus.detail = NotifyNonlinear;
    XSendEvent(Connection(), window, False, FocusChangeMask, &event);
    XFlush(Connection());
}

void RingBell() {
    XBell(Connection(), 0);
    XFlush(Connection());
}

bool HasCompositor() {
    const std::string selection = "_NET_WM_CM_S" + std::to_string(DefaultScreen(Connection()));
    return XGetSelectionOwner(Connection(), XInternAtom(Connection(), selection.c_str(), False)) != None;
}

bool IsAnyButtonDown() {
    Window window = 0;
    int position = 0;
    unsigned state = 0;
    XQueryPointer(Connection(), DefaultRootWindow(Connection()), &window, &window, &position, &position, &position,
                  &position, &state);
    return (state & (Button1Mask | Button2Mask | Button3Mask)) != 0;
}

void SetOwner(WindowId window, WindowId owner) {
    XSetTransientForHint(Connection(), window, owner);
    XFlush(Connection());
}

void PutBehind(WindowId window, bool isManaged, WindowId front) {
    XWindowChanges changes{};
    changes.stack_mode = Below;
    changes.sibling = isManaged ? front : Outermost(front);
    XReconfigureWMWindow(Connection(), window, DefaultScreen(Connection()), CWSibling | CWStackMode, &changes);
    XFlush(Connection());
}

void SetStrut(WindowId window, const std::array<long, 12>& strut) {
    XChangeProperty(Connection(), window, XInternAtom(Connection(), "_NET_WM_STRUT_PARTIAL", False), XA_CARDINAL, 32,
                    PropModeReplace, reinterpret_cast<const unsigned char*>(strut.data()),
                    static_cast<int>(strut.size()));
    XFlush(Connection());
}

}  // namespace desktop::x11
