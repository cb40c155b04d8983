#pragma once

#include <QBackingStore>
#include <QInputMethodQueryEvent>
#include <QRegion>
#include <QWindow>
#include <memory>
#include <optional>
#include <span>

#include "platform/desktop/Display.h"
#include "platform/desktop/qt/EventQueue.h"

namespace desktop {

inline QRect toQRect(const RECT& rectangle) {
    return {rectangle.left, rectangle.top, rectangle.right - rectangle.left, rectangle.bottom - rectangle.top};
}
inline RECT toRect(const QRect& rectangle) {
    return {rectangle.x(), rectangle.y(), rectangle.x() + rectangle.width(), rectangle.y() + rectangle.height()};
}
inline POINT toPoint(const QPointF& point) {
    const QPoint rounded = point.toPoint();
    return {rounded.x(), rounded.y()};
}

/// The pixels where they lie, not copied. Never keep or pass on the picture: a copy that is painted on goes its own
/// way.
QImage wrap(const Pixels& pixels, QImage::Format format);

/// One window on the desktop. Its event handler only translates into the queue.
class DisplayWindow : public QWindow {
public:
    DisplayWindow(HWND handle, const WindowOptions& options, EventQueue& queue);

    HWND layerHandle() const { return handle; }
    /// Takes it off the desktop. The object itself may still be needed by the event that led here.
    void end();
    void setSurface(const Pixels& newSurface) { surface = newSurface; }
    void present(std::span<const RECT> dirty);
    void setTextCaret(const std::optional<RECT>& newCaret);

protected:
    bool event(QEvent* event) override;

private:
    void flush(QRegion region);
    void reportMouse(const QMouseEvent& event);
    void reportWheel(const QWheelEvent& event);
    void answerInputMethod(QInputMethodQueryEvent& event) const;

    HWND handle;
    EventQueue& queue;
    bool layered;
    Pixels surface{};
    std::unique_ptr<QBackingStore> store;
    std::optional<RECT> caret;
};

}  // namespace desktop
