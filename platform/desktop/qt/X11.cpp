#include "platform/desktop/qt/X11.h"

#include <QGuiApplication>

// After Qt: these headers define plain words as macros.
#include <X11/XKBlib.h>

namespace desktop::x11 {

namespace {

::Display* connection() {
    const auto* application = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
    return application != nullptr ? application->display() : nullptr;
}

}  // namespace

bool isRunning() {
    return connection() != nullptr;
}

unsigned keyboardLamps() {
    unsigned lamps = 0;
    XkbGetIndicatorState(connection(), XkbUseCoreKbd, &lamps);
    return lamps;
}

void ringBell() {
    XBell(connection(), 0);
    XFlush(connection());
}

}  // namespace desktop::x11
