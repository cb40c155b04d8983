#include "platform/desktop/qt/DisplayWindow.h"

#include <QGuiApplication>
#include <QInputMethod>
#include <QPainter>

#include "platform/desktop/qt/KeyMap.h"

namespace desktop {

namespace {

Qt::WindowFlags flagsFor(const WindowOptions& options) {
    Qt::WindowFlags flags;
    switch (options.kind) {
        case WindowKind::Normal:
            flags = Qt::Window;
            break;
        case WindowKind::Dialog:
            flags = Qt::Dialog;
            break;
        case WindowKind::Tool:
            flags = Qt::Tool;
            break;
        case WindowKind::Popup:
            return Qt::Popup | Qt::FramelessWindowHint | Qt::BypassWindowManagerHint;
    }
    flags.setFlag(Qt::FramelessWindowHint, !options.decorated);
    flags.setFlag(Qt::WindowStaysOnTopHint, options.topmost);
    flags.setFlag(Qt::WindowDoesNotAcceptFocus, !options.activated);
    return flags;
}

ShowState showState(Qt::WindowStates states) {
    if (states.testFlag(Qt::WindowMinimized)) {
        return ShowState::Minimized;
    }
    if (states.testFlag(Qt::WindowFullScreen)) {
        return ShowState::FullScreen;
    }
    return states.testFlag(Qt::WindowMaximized) ? ShowState::Maximized : ShowState::Normal;
}

MouseButton translate(Qt::MouseButton button) {
    switch (button) {
        case Qt::LeftButton:
            return MouseButton::Left;
        case Qt::RightButton:
            return MouseButton::Right;
        case Qt::MiddleButton:
            return MouseButton::Middle;
        case Qt::XButton1:
            return MouseButton::X1;
        case Qt::XButton2:
            return MouseButton::X2;
        default:
            return MouseButton::None;
    }
}

/// The desktop's own time where it runs on the steady clock, so that a busy program still tells a double click.
DWORD timeOf(const QInputEvent& event) {
    constexpr DWORD believable = 60'000;
    const DWORD now = EventQueue::now();
    const auto stamp = static_cast<DWORD>(event.timestamp());
    return now - stamp < believable ? stamp : now;
}

}  // namespace

QImage wrap(const Pixels& pixels, QImage::Format format) {
    return {reinterpret_cast<const uchar*>(pixels.data), pixels.width, pixels.height,
            static_cast<qsizetype>(pixels.stride) * static_cast<qsizetype>(sizeof(DWORD)), format};
}

DisplayWindow::DisplayWindow(HWND newHandle, const WindowOptions& options, EventQueue& events)
    : handle(newHandle), queue(events), layered(options.layered) {
    setSurfaceType(QSurface::RasterSurface);
    QSurfaceFormat format;
    format.setAlphaBufferSize(layered ? 8 : 0);
    setFormat(format);
    setFlags(flagsFor(options));
}

void DisplayWindow::end() {
    store.reset();
    surface = {};
    destroy();
}

void DisplayWindow::present(std::span<const RECT> dirty) {
    QRegion region;
    for (const RECT& part : dirty) {
        region += toQRect(part);
    }
    flush(region);
}

void DisplayWindow::flush(QRegion region) {
    if (!isExposed() || surface.data == nullptr) {
        return;
    }
    const QSize size = this->size();
    if (!store) {
        store = std::make_unique<QBackingStore>(this);
    }
    if (store->size() != size) {
        // A resized store has lost its contents.
        store->resize(size);
        region = QRect({}, size);
    }
    region &= QRect(0, 0, std::min(size.width(), surface.width), std::min(size.height(), surface.height));
    if (region.isEmpty()) {
        return;
    }
    store->beginPaint(region);
    {
        const QImage picture = wrap(surface, layered ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
        QPainter painter(store->paintDevice());
        painter.setCompositionMode(QPainter::CompositionMode_Source);
        for (const QRect& part : region) {
            painter.drawImage(part.topLeft(), picture, part);
        }
    }
    store->endPaint();
    store->flush(region);
}

void DisplayWindow::setTextCaret(const std::optional<RECT>& newCaret) {
    const bool wasEnabled = caret.has_value();
    caret = newCaret;
    if (QGuiApplication::focusWindow() == this) {
        QGuiApplication::inputMethod()->update(wasEnabled == caret.has_value() ? Qt::ImCursorRectangle
                                                                               : Qt::ImQueryInput | Qt::ImEnabled);
    }
}

bool DisplayWindow::event(QEvent* event) {
    switch (event->type()) {
        case QEvent::Expose:
            flush(QRect({}, size()));
            return true;
        case QEvent::Move:
        case QEvent::Resize:
            queue.push(handle, GeometryChanged{toRect(geometry())});
            return true;
        case QEvent::WindowStateChange:
            queue.push(handle, StateChanged{showState(windowStates())});
            return true;
        case QEvent::FocusIn:
            queue.push(handle, FocusChanged{true});
            return true;
        case QEvent::FocusOut:
            queue.releaseKeys();
            queue.push(handle, FocusChanged{false});
            return true;
        case QEvent::Close:
            event->ignore();
            if (type() == Qt::Popup) {
                queue.push(handle, PopupDismissed{});
            } else {
                queue.push(handle, CloseRequested{});
            }
            return true;
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonRelease:
        case QEvent::MouseMove:
            reportMouse(*static_cast<QMouseEvent*>(event));
            return true;
        case QEvent::Enter:
            queue.push(handle, MouseInput{toPoint(static_cast<QEnterEvent*>(event)->globalPosition()),
                                          MouseButton::None, false});
            return true;
        case QEvent::Leave:
            queue.push(handle, MouseLeft{});
            return true;
        case QEvent::Wheel:
            reportWheel(*static_cast<QWheelEvent*>(event));
            return true;
        case QEvent::KeyPress:
        case QEvent::KeyRelease: {
            const auto& key = *static_cast<QKeyEvent*>(event);
            // A held key repeats its press only; the desktop repeats both.
            if (event->type() == QEvent::KeyPress || !key.isAutoRepeat()) {
                queue.push(handle, translateKey(key), timeOf(key));
            }
            return true;
        }
        case QEvent::InputMethodQuery:
            answerInputMethod(*static_cast<QInputMethodQueryEvent*>(event));
            return true;
        case QEvent::InputMethod: {
            const QString text = static_cast<QInputMethodEvent*>(event)->commitString();
            if (!text.isEmpty()) {
                queue.push(handle, TextCommitted{text.toStdU16String()});
            }
            return true;
        }
        default:
            return QWindow::event(event);
    }
}

void DisplayWindow::reportMouse(const QMouseEvent& event) {
    const MouseButton button = event.type() == QEvent::MouseMove ? MouseButton::None : translate(event.button());
    queue.push(handle, MouseInput{toPoint(event.globalPosition()), button, event.type() == QEvent::MouseButtonPress},
               timeOf(event));
}

void DisplayWindow::reportWheel(const QWheelEvent& event) {
    const POINT global = toPoint(event.globalPosition());
    const QPoint turn = event.angleDelta();
    if (turn.y() != 0) {
        queue.push(handle, WheelInput{global, turn.y(), false}, timeOf(event));
    }
    if (turn.x() != 0) {
        queue.push(handle, WheelInput{global, -turn.x(), true}, timeOf(event));
    }
}

void DisplayWindow::answerInputMethod(QInputMethodQueryEvent& event) const {
    if (event.queries().testFlag(Qt::ImEnabled)) {
        event.setValue(Qt::ImEnabled, caret.has_value());
    }
    if (event.queries().testFlag(Qt::ImCursorRectangle) && caret) {
        event.setValue(Qt::ImCursorRectangle, toQRect(*caret));
    }
    event.accept();
}

}  // namespace desktop
