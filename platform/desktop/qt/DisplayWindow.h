#pragma once

#include <QBackingStore>
#include <QInputMethodQueryEvent>
#include <QRegion>
#include <QWindow>
#include <memory>
#include <optional>
#include <span>
#include <utility>

#include "platform/desktop/Display.h"
#include "platform/desktop/qt/EventQueue.h"

namespace desktop {

inline QRect ToQRect(const RECT& rectangle) {
    return {rectangle.left, rectangle.top, rectangle.right - rectangle.left, rectangle.bottom - rectangle.top};
}

/// Tests run on a display without a screen, a pointer or other programs.
bool IsOffscreen();

/// The pixels where they lie, not copied. Never keep or pass on the picture: a copy that is painted on goes its own
/// way.
QImage Wrap(const Pixels& pixels, QImage::Format format);

/// One window on the desktop. Its event handler only translates into the queue.
class DisplayWindow : public QWindow {
public:
    DisplayWindow(HWND handle, const WindowOptions& options, EventQueue& queue);

    static DisplayWindow* Find(HWND handle);
    /// The window that took the latest press; null when it is gone.
    static const QWindow* LastPressed();

    HWND LayerHandle() const { return handle_; }
    /// Takes it off the desktop. The object itself may still be needed by the event that led here.
    void End();
    void Activate();
    void SetOptions(const WindowOptions& options);
    void Appear(bool quietly);
    /// Window managers keep others out of the strip that such a window has reserved, and let it in.
    void SetDesktopBar(bool isBar);
    /// True once after a popup or tool window was shown.
    bool TakeFreshness() { return std::exchange(isFresh_, false); }
    bool TakesFocus() const { return takesFocus_; }
    void SetSurface(const Pixels& surface) { surface_ = surface; }
    void Present(std::span<const RECT> dirty);
    /// All windows tell input methods of it from now on. Its own may be shown only later.
    static void SetTextCaret(HWND window, const std::optional<RECT>& place, bool isSecret);
    /// What an input method was making; empty when it was not.
    std::u16string FinishText();
    /// Somebody else hears of its moves from now on.
    void LosePointer() { queue_.LosePointer(); }

    QAccessibleInterface* accessibleRoot() const override;

protected:
    bool event(QEvent* event) override;

private:
    void Flush(QRegion region);
    void JoinBusAfterFirstFrame();
    /// Keys and buttons are released unseen when their window went meanwhile, as after Alt+F4, or when the desktop took
    /// them. The next event tells what is really held.
    void MakeUpReleases(Qt::KeyboardModifiers held);
    /// Ctrl may have been pressed in another window, or, by programs that type, not at all.
    void MakeUpPresses(Qt::KeyboardModifiers held, int pressedKey = 0);
    void ReportMouse(const QMouseEvent& event);
    void ReportWheel(const QWheelEvent& event);
    void ReportTouch(const QTouchEvent& event);
    void AnswerInputMethod(QInputMethodQueryEvent& event) const;
    void TakeText(const QInputMethodEvent& event);
    /// An input method forgets what it has not finished when the user goes elsewhere.
    static void CommitText();

    HWND handle_;
    EventQueue& queue_;
    bool layered_;
    bool takesFocus_;  ///< by itself, or because the program wanted it
    bool isFresh_ = false;
    Pixels surface_{};
    std::unique_ptr<QBackingStore> store_;
    bool isComposing_ = false;
    bool isCommitting_ = false;
    std::u16string* finished_ = nullptr;  ///< where committed text goes instead of the queue
};

}  // namespace desktop
