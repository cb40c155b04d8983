#include "platform/desktop/qt/X11.h"

#include <QGuiApplication>
#include <string>

// After Qt: these headers define plain words as macros.
#include <X11/XKBlib.h>

namespace desktop::x11 {

namespace {

::Display* Connection() {
    const auto* application = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
    return application != nullptr ? application->display() : nullptr;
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

void RingBell() {
    XBell(Connection(), 0);
    XFlush(Connection());
}

bool HasCompositor() {
    const std::string selection = "_NET_WM_CM_S" + std::to_string(DefaultScreen(Connection()));
    return XGetSelectionOwner(Connection(), XInternAtom(Connection(), selection.c_str(), False)) != None;
}

}  // namespace desktop::x11
