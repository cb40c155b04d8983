#include "platform/desktop/Display.h"

#include <QGuiApplication>

namespace desktop {

struct Display::State {
    int argumentCount = 1;
    char name[9] = "zedaduvo";
    char* arguments[2] = {name, nullptr};
    std::unique_ptr<QGuiApplication> application;
};

Display& Display::instance() {
    static Display display;
    return display;
}

Display::Display() : state(std::make_unique<State>()) {
    // Programs count device pixels and are told the true resolution.
    qputenv("QT_ENABLE_HIGHDPI_SCALING", "0");
    state->application = std::make_unique<QGuiApplication>(state->argumentCount, state->arguments);
    QGuiApplication::setQuitOnLastWindowClosed(false);
}

Display::~Display() = default;

}  // namespace desktop
