#include "platform/desktop/Display.h"

#include <QAbstractEventDispatcher>
#include <QCursor>
#include <QGuiApplication>
#include <QPixmap>
#include <QScreen>
#include <QStyleHints>
#include <QTimer>
#include <atomic>
#include <map>

#include "platform/desktop/qt/DisplayWindow.h"
#include "platform/desktop/qt/KeyMap.h"
#include "platform/desktop/qt/X11.h"

namespace desktop {

namespace {

QString toQString(std::u16string_view text) {
    return QString(reinterpret_cast<const QChar*>(text.data()), static_cast<qsizetype>(text.size()));
}

Qt::CursorShape translate(CursorShape shape) {
    switch (shape) {
        case CursorShape::Arrow:
            return Qt::ArrowCursor;
        case CursorShape::Text:
            return Qt::IBeamCursor;
        case CursorShape::Wait:
            return Qt::WaitCursor;
        case CursorShape::AppStarting:
            return Qt::BusyCursor;
        case CursorShape::Cross:
            return Qt::CrossCursor;
        case CursorShape::UpArrow:
            return Qt::UpArrowCursor;
        case CursorShape::SizeNWSE:
            return Qt::SizeFDiagCursor;
        case CursorShape::SizeNESW:
            return Qt::SizeBDiagCursor;
        case CursorShape::SizeWE:
            return Qt::SizeHorCursor;
        case CursorShape::SizeNS:
            return Qt::SizeVerCursor;
        case CursorShape::SizeAll:
            return Qt::SizeAllCursor;
        case CursorShape::No:
            return Qt::ForbiddenCursor;
        case CursorShape::Hand:
            return Qt::PointingHandCursor;
        case CursorShape::Help:
            return Qt::WhatsThisCursor;
        case CursorShape::Hidden:
            return Qt::BlankCursor;
    }
    return Qt::ArrowCursor;
}

Qt::Edges translate(WindowEdge edge) {
    switch (edge) {
        case WindowEdge::Left:
            return Qt::LeftEdge;
        case WindowEdge::Right:
            return Qt::RightEdge;
        case WindowEdge::Top:
            return Qt::TopEdge;
        case WindowEdge::TopLeft:
            return Qt::TopEdge | Qt::LeftEdge;
        case WindowEdge::TopRight:
            return Qt::TopEdge | Qt::RightEdge;
        case WindowEdge::Bottom:
            return Qt::BottomEdge;
        case WindowEdge::BottomLeft:
            return Qt::BottomEdge | Qt::LeftEdge;
        case WindowEdge::BottomRight:
            return Qt::BottomEdge | Qt::RightEdge;
    }
    return {};
}

}  // namespace

struct Display::State {
    State();

    DisplayWindow* find(HWND window) const {
        const auto found = windows.find(window);
        return found != windows.end() ? found->second.get() : nullptr;
    }
    void watch(QScreen* screen);
    void dispatch(QEventLoop::ProcessEventsFlags flags);

    int argumentCount = 1;
    char name[9] = "zedaduvo";
    char* arguments[2] = {name, nullptr};
    std::unique_ptr<QGuiApplication> application;
    QAbstractEventDispatcher* dispatcher = nullptr;
    std::unique_ptr<QTimer> timeout;

    EventQueue queue;
    std::map<HWND, std::unique_ptr<DisplayWindow>> windows;
    /// Ended windows whose own event may still be on the stack.
    std::vector<std::unique_ptr<DisplayWindow>> ended;
    QPointer<QWindow> grabber;
    std::atomic<bool> woken = false;
    int dispatchDepth = 0;
    DWORD lastDispatch = 0;
};

Display::State::State() {
    // Programs count device pixels and are told the true resolution.
    qputenv("QT_ENABLE_HIGHDPI_SCALING", "0");
    // Desktop themes bring a second toolkit into the process, for file dialogs and menus that are not used.
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORMTHEME")) {
        qputenv("QT_QPA_PLATFORMTHEME", "generic");
    }
    application = std::make_unique<QGuiApplication>(argumentCount, arguments);
    QGuiApplication::setQuitOnLastWindowClosed(false);
    dispatcher = QAbstractEventDispatcher::instance();
    timeout = std::make_unique<QTimer>();
    timeout->setSingleShot(true);
    timeout->setTimerType(Qt::PreciseTimer);

    const auto screensChanged = [this] { queue.push(nullptr, ScreensChanged{}); };
    for (QScreen* screen : QGuiApplication::screens()) {
        watch(screen);
    }
    QObject::connect(application.get(), &QGuiApplication::screenAdded, [this, screensChanged](QScreen* screen) {
        watch(screen);
        screensChanged();
    });
    QObject::connect(application.get(), &QGuiApplication::screenRemoved, screensChanged);
    QObject::connect(application.get(), &QGuiApplication::primaryScreenChanged, screensChanged);
}

void Display::State::watch(QScreen* screen) {
    const auto screensChanged = [this] { queue.push(nullptr, ScreensChanged{}); };
    QObject::connect(screen, &QScreen::geometryChanged, screensChanged);
    QObject::connect(screen, &QScreen::availableGeometryChanged, screensChanged);
    QObject::connect(screen, &QScreen::logicalDotsPerInchChanged, screensChanged);
}

void Display::State::dispatch(QEventLoop::ProcessEventsFlags flags) {
    ++dispatchDepth;
    dispatcher->processEvents(flags);
    --dispatchDepth;
    if (dispatchDepth == 0) {
        ended.clear();
    }
    // Without a running event loop nobody else sends these.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    lastDispatch = EventQueue::now();
}

Display& Display::instance() {
    static Display display;
    return display;
}

Display::Display() : state(std::make_unique<State>()) {}

Display::~Display() = default;

void Display::createWindow(HWND window, const WindowOptions& options, const RECT& rectangle) {
    auto created = std::make_unique<DisplayWindow>(window, options, state->queue);
    created->setTransientParent(state->find(options.owner));
    created->setGeometry(toQRect(rectangle));
    state->windows[window] = std::move(created);
}

void Display::destroyWindow(HWND window) {
    const auto found = state->windows.find(window);
    if (found == state->windows.end()) {
        return;
    }
    found->second->end();
    state->ended.push_back(std::move(found->second));
    state->windows.erase(found);
    state->queue.forget(window);
    if (state->dispatchDepth == 0) {
        state->ended.clear();
    }
}

bool Display::hasWindow(HWND window) const {
    return state->find(window) != nullptr;
}

void Display::setOwner(HWND window, HWND owner) {
    if (DisplayWindow* found = state->find(window)) {
        found->setTransientParent(state->find(owner));
    }
}

void Display::setRectangle(HWND window, const RECT& rectangle) {
    if (DisplayWindow* found = state->find(window)) {
        found->setGeometry(toQRect(rectangle));
    }
}

void Display::setSizeLimits(HWND window, SIZE smallest, SIZE largest) {
    if (DisplayWindow* found = state->find(window)) {
        found->setMinimumSize({smallest.cx, smallest.cy});
        found->setMaximumSize({largest.cx, largest.cy});
    }
}

void Display::show(HWND window, ShowState wanted) {
    DisplayWindow* found = state->find(window);
    if (found == nullptr) {
        return;
    }
    switch (wanted) {
        case ShowState::Hidden:
            found->setVisible(false);
            return;
        case ShowState::Normal:
            found->setWindowStates(Qt::WindowNoState);
            break;
        case ShowState::Minimized:
            found->setWindowStates(found->windowStates() | Qt::WindowMinimized);
            break;
        case ShowState::Maximized:
            found->setWindowStates(Qt::WindowMaximized);
            break;
        case ShowState::FullScreen:
            found->setWindowStates(Qt::WindowFullScreen);
            break;
    }
    found->setVisible(true);
}

void Display::setTitle(HWND window, std::u16string_view title) {
    if (DisplayWindow* found = state->find(window)) {
        found->setTitle(toQString(title));
    }
}

void Display::setIcon(HWND window, std::span<const Pixels> sizes) {
    if (DisplayWindow* found = state->find(window)) {
        QIcon icon;
        for (const Pixels& size : sizes) {
            icon.addPixmap(QPixmap::fromImage(wrap(size, QImage::Format_ARGB32_Premultiplied)));
        }
        found->setIcon(icon);
    }
}

void Display::setTopmost(HWND window, bool topmost) {
    if (DisplayWindow* found = state->find(window)) {
        found->setFlag(Qt::WindowStaysOnTopHint, topmost);
    }
}

void Display::setOpacity(HWND window, BYTE opacity) {
    if (DisplayWindow* found = state->find(window)) {
        found->setOpacity(opacity / 255.0);
    }
}

void Display::setShape(HWND window, std::span<const RECT> parts) {
    if (DisplayWindow* found = state->find(window)) {
        QRegion shape;
        for (const RECT& part : parts) {
            shape += toQRect(part);
        }
        found->setMask(shape);
    }
}

void Display::raise(HWND window) {
    if (DisplayWindow* found = state->find(window)) {
        found->raise();
    }
}

void Display::lower(HWND window) {
    if (DisplayWindow* found = state->find(window)) {
        found->lower();
    }
}

void Display::activate(HWND window) {
    if (DisplayWindow* found = state->find(window)) {
        found->requestActivate();
    }
}

void Display::flashTaskbar(HWND window) {
    if (DisplayWindow* found = state->find(window)) {
        found->alert(0);
    }
}

bool Display::startMove(HWND window) {
    DisplayWindow* found = state->find(window);
    return found != nullptr && found->startSystemMove();
}

bool Display::startResize(HWND window, WindowEdge edge) {
    DisplayWindow* found = state->find(window);
    return found != nullptr && found->startSystemResize(translate(edge));
}

void Display::setSurface(HWND window, const Pixels& surface) {
    if (DisplayWindow* found = state->find(window)) {
        found->setSurface(surface);
    }
}

void Display::present(HWND window, std::span<const RECT> dirty) {
    if (DisplayWindow* found = state->find(window)) {
        found->present(dirty);
    }
}

void Display::setCursor(HWND window, CursorShape shape) {
    if (DisplayWindow* found = state->find(window)) {
        found->setCursor(translate(shape));
    }
}

void Display::setCursor(HWND window, const Pixels& picture, POINT hotSpot) {
    if (DisplayWindow* found = state->find(window)) {
        const QPixmap pixmap = QPixmap::fromImage(wrap(picture, QImage::Format_ARGB32_Premultiplied));
        found->setCursor(QCursor(pixmap, hotSpot.x, hotSpot.y));
    }
}

void Display::grabPointer(HWND window) {
    releasePointer();
    if (DisplayWindow* found = state->find(window)) {
        found->setMouseGrabEnabled(true);
        state->grabber = found;
    }
}

void Display::releasePointer() {
    if (state->grabber) {
        state->grabber->setMouseGrabEnabled(false);
        state->grabber = nullptr;
    }
}

POINT Display::pointerPosition() const {
    return x11::isRunning() ? toPoint(QCursor::pos()) : state->queue.pointer();
}

void Display::setPointerPosition(POINT global) {
    if (x11::isRunning()) {
        QCursor::setPos(global.x, global.y);
    }
}

bool Display::isKeyDown(int virtualKey) {
    // Loops ask this instead of taking messages; a release has to reach them all the same.
    constexpr DWORD freshFor = 4;
    if (state->dispatchDepth == 0 && EventQueue::now() - state->lastDispatch >= freshFor) {
        processPending();
    }
    return state->queue.isKeyDown(virtualKey);
}

bool Display::isKeyLocked(int virtualKey) {
    if (!x11::isRunning()) {
        return state->queue.isKeyLocked(virtualKey);
    }
    const unsigned lamps = x11::keyboardLamps();
    return (virtualKey == key::CapsLock && (lamps & x11::CapsLamp) != 0) ||
           (virtualKey == key::NumLock && (lamps & x11::NumLamp) != 0) ||
           (virtualKey == key::ScrollLock && (lamps & x11::ScrollLamp) != 0);
}

void Display::setTextCaret(HWND window, const std::optional<RECT>& caret) {
    if (DisplayWindow* found = state->find(window)) {
        found->setTextCaret(caret);
    }
}

std::vector<Monitor> Display::monitors() const {
    std::vector<Monitor> monitors;
    for (const QScreen* screen : QGuiApplication::screens()) {
        monitors.push_back({toRect(screen->geometry()), toRect(screen->availableGeometry()),
                            qRound(screen->logicalDotsPerInch()), screen == QGuiApplication::primaryScreen()});
    }
    return monitors;
}

int Display::doubleClickTime() const {
    return QGuiApplication::styleHints()->mouseDoubleClickInterval();
}

int Display::caretBlinkTime() const {
    return QGuiApplication::styleHints()->cursorFlashTime() / 2;
}

void Display::beep() {
    if (x11::isRunning()) {
        x11::ringBell();
    }
}

std::optional<Event> Display::takeEvent() {
    return state->queue.take();
}

void Display::processPending() {
    state->dispatch(QEventLoop::AllEvents);
}

void Display::waitForEvents(int milliseconds) {
    if (!state->queue.isEmpty() || milliseconds == 0 || state->woken.exchange(false)) {
        processPending();
        return;
    }
    if (milliseconds > 0) {
        state->timeout->start(milliseconds);
    }
    state->dispatch(QEventLoop::AllEvents | QEventLoop::WaitForMoreEvents);
    state->timeout->stop();
    state->woken = false;
}

void Display::wakeUp() {
    state->woken = true;
    state->dispatcher->wakeUp();
}

void Display::simulate(const Event& event) {
    state->queue.push(event.window, event.detail, event.time);
}

}  // namespace desktop
