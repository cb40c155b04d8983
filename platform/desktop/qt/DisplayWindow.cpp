#include "platform/desktop/qt/DisplayWindow.h"

#include <QGuiApplication>
#include <QInputMethod>
#include <QPaintEvent>
#include <QPainter>
#include <QPointer>
#include <QTimer>

#include "platform/base/system/LargeMemory.h"
#include "platform/desktop/qt/AccessibleItem.h"
#include "platform/desktop/qt/DropEvents.h"
#include "platform/desktop/qt/KeyMap.h"
#include "platform/desktop/qt/Scale.h"
#include "platform/desktop/qt/X11.h"

/// Declared here, since its header comes with the toolkit's own sources only.
class QWindowSystemInterface {
public:
    /// Hands out what has come from the display and still waits for its turn.
    static bool sendWindowSystemEvents(QEventLoop::ProcessEventsFlags flags);
};

namespace desktop {

namespace {

QPointer<QWindow> lastPressed;

/// What the latest call of CommitText() has typed. Some input methods hear of that call only by being reset, and then
/// send their text once more, to whichever window has the keyboard by now.
struct Echo {
    QString text;
    DWORD time = 0;

    bool Is(const QString& committed) const {
        constexpr DWORD kLatest = 500;
        return !text.isEmpty() && committed == text && EventQueue::Now() - time < kLatest;
    }
};
Echo echo;

/// Where typed text goes. That may be in a popup, whose owner has the desktop's keyboard and is asked by input methods.
struct TextCaret {
    HWND window = nullptr;
    RECT place{};
    bool isSecret = false;  ///< the text around it
};
std::optional<TextCaret> textCaret;

/// Those of programs come and go in any order, and the owner keeps the keyboard, as with a tooltip. What the toolkit
/// calls a popup gets the keyboard and is closed by it, as soon as another window becomes active; and Wayland lets such
/// open only above each other and close in that order, or ends the program.
constexpr Qt::WindowType kPopup = Qt::ToolTip;

/// The kind of a window as an X desktop is told it. The toolkit looks here whenever it tells that, which may be long
/// after the property was set.
constexpr const char* kDesktopType = "_q_xcb_wm_window_type";
constexpr int kNormalType = 1;
constexpr int kDockType = 4;

Qt::WindowFlags FlagsFor(const WindowOptions& options) {
    Qt::WindowFlags flags;
    switch (options.kind) {
        case WindowKind::Normal:
            flags = Qt::Window;
            break;
        case WindowKind::Dialog:
            flags = Qt::Dialog;
            break;
        case WindowKind::Tool:
        case WindowKind::Floating:
            flags = Qt::Tool;
            break;
        case WindowKind::Popup:
            flags = kPopup | Qt::FramelessWindowHint | Qt::BypassWindowManagerHint;
            return flags.setFlag(Qt::WindowTransparentForInput, !options.takesPointer);
    }
    flags.setFlag(Qt::WindowTransparentForInput, !options.takesPointer);
    flags.setFlag(Qt::FramelessWindowHint, !options.decorated);
    if (options.decorated) {
        flags |= Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowSystemMenuHint | Qt::WindowCloseButtonHint;
        flags.setFlag(Qt::WindowMinimizeButtonHint, options.canMinimize);
        flags.setFlag(Qt::WindowMaximizeButtonHint, options.canMaximize);
    }
    flags.setFlag(Qt::WindowStaysOnTopHint, options.topmost);
    flags.setFlag(Qt::WindowDoesNotAcceptFocus, !options.activated);
    return flags;
}

ShowState StateOf(Qt::WindowStates states) {
    if (states.testFlag(Qt::WindowMinimized)) {
        return ShowState::Minimized;
    }
    if (states.testFlag(Qt::WindowFullScreen)) {
        return ShowState::FullScreen;
    }
    return states.testFlag(Qt::WindowMaximized) ? ShowState::Maximized : ShowState::Normal;
}

MouseButton Translate(Qt::MouseButton button) {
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
DWORD TimeOf(const QInputEvent& event) {
    constexpr DWORD believable = 60'000;
    const DWORD now = EventQueue::Now();
    const auto stamp = static_cast<DWORD>(event.timestamp());
    return now - stamp < believable ? stamp : now;
}

/// The user may have switched to another one since the last key.
void FollowLayout(const QKeyEvent& event) {
    constexpr int kBitsBeforeGroup = 13;
    constexpr quint32 kGroups = 3;
    if (x11::IsRunning()) {
        UseLayout(x11::PlainCharacters(event.nativeModifiers() >> kBitsBeforeGroup & kGroups));
    }
}

}  // namespace

bool IsOffscreen() {
    return QGuiApplication::platformName() == u"offscreen";
}

QImage Wrap(const Pixels& pixels, QImage::Format format) {
    return {reinterpret_cast<const uchar*>(pixels.data), pixels.width, pixels.height,
            static_cast<qsizetype>(pixels.stride) * static_cast<qsizetype>(sizeof(DWORD)), format};
}

DisplayWindow::DisplayWindow(HWND handle, const WindowOptions& options, EventQueue& queue)
    : handle_(handle),
      queue_(queue),
      layered_(options.layered),
      takesFocus_(options.activated && options.kind != WindowKind::Popup) {
    setSurfaceType(QSurface::RasterSurface);
    QSurfaceFormat format;
    format.setAlphaBufferSize(layered_ ? 8 : 0);
    setFormat(format);
    setFlags(FlagsFor(options));
    if (options.kind == WindowKind::Popup) {
        // Some desktops let the window below shine through a tooltip.
        setProperty(kDesktopType, kNormalType);
    }
}

DisplayWindow* DisplayWindow::Find(HWND handle) {
    for (QWindow* window : QGuiApplication::allWindows()) {
        auto* candidate = dynamic_cast<DisplayWindow*>(window);
        if (candidate != nullptr && candidate->handle_ == handle) {
            return candidate;
        }
    }
    return nullptr;
}

const QWindow* DisplayWindow::LastPressed() {
    return lastPressed.data();
}

void DisplayWindow::End() {
    store_.reset();
    surface_ = {};
    destroy();
}

void DisplayWindow::SetOptions(const WindowOptions& options) {
    setFlags(FlagsFor(options));
}

void DisplayWindow::Appear(bool quietly) {
    if (!isVisible()) {
        if (type() == Qt::Tool && x11::IsRunning()) {
            x11::LeaveTaskBar(winId());
        }
        if (type() != kPopup && x11::IsRunning()) {
            x11::WatchHeldKeys(winId());
        }
        isFresh_ = type() == kPopup || type() == Qt::Tool;
        setProperty("_q_showWithoutActivating", quietly);
        // The display of the tests focuses whatever is shown, and nobody clicks there.
        if (quietly && IsOffscreen()) {
            takesFocus_ = false;
        }
    }
    setVisible(true);
}

void DisplayWindow::SetDesktopBar(bool isBar) {
    setProperty(kDesktopType, isBar ? QVariant(kDockType) : QVariant());
    x11::SetDesktopBar(winId(), isBar);
}

void DisplayWindow::Activate() {
    takesFocus_ = true;
    requestActivate();
}

void DisplayWindow::Present(std::span<const RECT> dirty) {
    QRegion region;
    for (const RECT& part : dirty) {
        region += ToUnits(part);
    }
    Flush(region);
}

void DisplayWindow::Flush(QRegion region) {
    if (!isExposed() || surface_.data == nullptr) {
        return;
    }
    const QSize size = this->size();
    if (!store_) {
        store_ = std::make_unique<QBackingStore>(this);
    }
    const bool isNew = store_->size() != size;
    if (isNew) {
        // A resized store_ has lost its contents.
        store_->resize(size);
        region = QRect({}, size);
    }
    region &= QRect({}, size) & ToUnits(RECT{0, 0, surface_.width, surface_.height});
    if (region.isEmpty()) {
        return;
    }
    store_->beginPaint(region);
    if (auto* const memory = isNew ? dynamic_cast<QImage*>(store_->paintDevice()) : nullptr) {
        TakeAtOnce(memory->bits(), static_cast<std::size_t>(memory->sizeInBytes()));
    }
    {
        const QImage picture = Wrap(surface_, layered_ ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
        QPainter painter(store_->paintDevice());
        painter.setCompositionMode(QPainter::CompositionMode_Source);
        painter.scale(1 / PixelsPerUnit(), 1 / PixelsPerUnit());
        for (const QRect& part : region) {
            const QRect pixels = ToQRect(ToPixels(part));
            painter.drawImage(pixels.topLeft(), picture, pixels);
        }
    }
    store_->endPaint();
    store_->flush(region);
}

void DisplayWindow::SetTextCaret(HWND window, const std::optional<RECT>& place, bool isSecret) {
    const auto former = std::exchange(
        textCaret, place ? std::optional(TextCaret{window, *place, isSecret}) : std::optional<TextCaret>());
    const bool isSameText = former && textCaret ? former->isSecret == isSecret : !former && !textCaret;
    if (dynamic_cast<const DisplayWindow*>(QGuiApplication::focusWindow())) {
        QGuiApplication::inputMethod()->update(isSameText ? Qt::ImCursorRectangle
                                                          : Qt::ImQueryInput | Qt::ImEnabled | Qt::ImHints);
    }
}

QAccessibleInterface* DisplayWindow::accessibleRoot() const {
    return QAccessible::queryAccessibleInterface(const_cast<DisplayWindow*>(this));
}

bool DisplayWindow::event(QEvent* event) {
    switch (event->type()) {
        case QEvent::Paint: {
            // Only what was uncovered: over a slow line a whole window for each closed menu would take seconds.
            const QRegion& uncovered = static_cast<QPaintEvent*>(event)->region();
            Flush(uncovered.isEmpty() ? QRect({}, size()) : uncovered);
            JoinBusAfterFirstFrame();
            return true;
        }
        case QEvent::Move:
        case QEvent::Resize:
            queue_.Push(handle_, GeometryChanged{ToPixels(geometry())});
            return true;
        case QEvent::WindowStateChange: {
            const ShowState state = StateOf(windowStates());
            queue_.Push(handle_, StateChanged{state});
            // Back from the task bar it fills the screen as before. That is no news to the desktop, but to the layer.
            const Qt::WindowStates before = static_cast<const QWindowStateChangeEvent*>(event)->oldState();
            if (before.testFlag(Qt::WindowMinimized) &&
                (state == ShowState::Maximized || state == ShowState::FullScreen)) {
                queue_.Push(handle_, GeometryChanged{ToPixels(geometry())});
            }
            return true;
        }
        case QEvent::Expose:
            // A busy program finds its window as it was, and hears nothing else of the user who has minimized and
            // restored it meanwhile.
            if (isVisible() && QGuiApplication::focusWindow() == this) {
                emit qGuiApp->focusWindowChanged(isExposed() ? this : nullptr);
            }
            return QWindow::event(event);
        case QEvent::Close:
            event->ignore();
            if (type() == kPopup) {
                queue_.Push(handle_, PopupDismissed{});
            } else {
                queue_.Push(handle_, CloseRequested{});
            }
            return true;
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonRelease:
        case QEvent::MouseMove:
            ReportMouse(*static_cast<QMouseEvent*>(event));
            return true;
        case QEvent::Enter:
            queue_.Push(handle_, MouseInput{ToPixels(static_cast<QEnterEvent*>(event)->globalPosition()),
                                            MouseButton::None, false});
            return true;
        case QEvent::Leave:
            queue_.Push(handle_, MouseLeft{});
            return true;
        case QEvent::Wheel:
            ReportWheel(*static_cast<QWheelEvent*>(event));
            return true;
        case QEvent::TouchBegin:
        case QEvent::TouchUpdate:
        case QEvent::TouchEnd:
        case QEvent::TouchCancel:
            ReportTouch(*static_cast<QTouchEvent*>(event));
            event->accept();
            return true;
        case QEvent::KeyPress:
        case QEvent::KeyRelease: {
            const auto& key = *static_cast<QKeyEvent*>(event);
            // A held key repeats its press only; the desktop repeats both.
            if (event->type() == QEvent::KeyPress || !key.isAutoRepeat()) {
                FollowLayout(key);
                KeyInput input = TranslateKey(key);
                if (input.pressed) {
                    MakeUpReleases(key.modifiers());
                    MakeUpPresses(key.modifiers(), input.virtualKey);
                }
                queue_.Push(handle_, std::move(input), TimeOf(key));
            }
            return true;
        }
        case QEvent::InputMethodQuery:
            AnswerInputMethod(*static_cast<QInputMethodQueryEvent*>(event));
            return true;
        case QEvent::InputMethod:
            if (!isCommitting_) {
                // Text comes at once, and would overtake the keys that were pressed before it.
                QWindowSystemInterface::sendWindowSystemEvents(QEventLoop::AllEvents);
            }
            TakeText(*static_cast<QInputMethodEvent*>(event));
            return true;
        case QEvent::FocusAboutToChange:
            CommitText();
            return true;
        default:
            return HandleDropEvent(handle_, ToPixels(QPointF(position())), *event) || QWindow::event(event);
    }
}

void DisplayWindow::JoinBusAfterFirstFrame() {
    static bool joined = false;
    if (!joined && isExposed()) {
        joined = true;
        QTimer::singleShot(0, this, [this] { JoinAccessibilityBus(this); });
    }
}

void DisplayWindow::MakeUpPresses(Qt::KeyboardModifiers held, int pressedKey) {
    for (const auto& [modifier, virtualKey] :
         {std::pair(Qt::ShiftModifier, key::Shift), {Qt::ControlModifier, key::Control}, {Qt::AltModifier, key::Alt}}) {
        // The toolkit counts a pressed Ctrl as held already.
        if (held.testFlag(modifier) && virtualKey != pressedKey && !queue_.IsKeyDown(virtualKey)) {
            queue_.Push(handle_, KeyInput{virtualKey, 0, false, true, false, {}});
        }
    }
}

void DisplayWindow::MakeUpReleases(Qt::KeyboardModifiers held) {
    // Some keyboards have Alt under the name of Meta.
    static const std::pair<Qt::KeyboardModifiers, int> modifiers[] = {{Qt::ShiftModifier, key::Shift},
                                                                      {Qt::ControlModifier, key::Control},
                                                                      {Qt::AltModifier | Qt::MetaModifier, key::Alt},
                                                                      {Qt::MetaModifier, key::Desktop}};
    for (const auto& [names, virtualKey] : modifiers) {
        if (!(held & names) && queue_.IsKeyDown(virtualKey)) {
            queue_.Push(handle_, KeyInput{virtualKey, 0, false, false, false, {}});
        }
    }
}

void DisplayWindow::ReportMouse(const QMouseEvent& event) {
    const POINT global = ToPixels(event.globalPosition());
    MakeUpReleases(event.modifiers());
    if (event.type() != QEvent::MouseMove) {
        const bool pressed = event.type() == QEvent::MouseButtonPress;
        if (pressed) {
            lastPressed = this;
            CommitText();
            // Alt would open the menu when it is released, as no key follows.
            MakeUpPresses(event.modifiers() & ~Qt::AltModifier);
        }
        queue_.Push(handle_, MouseInput{global, Translate(event.button()), pressed}, TimeOf(event));
        return;
    }
    for (const Qt::MouseButton button : {Qt::LeftButton, Qt::RightButton, Qt::MiddleButton}) {
        if (!event.buttons().testFlag(button) && queue_.IsKeyDown(VirtualKeyOf(Translate(button)))) {
            queue_.Push(handle_, MouseInput{global, Translate(button), false});
        }
    }
    queue_.Push(handle_, MouseInput{global, MouseButton::None, false}, TimeOf(event));
}

void DisplayWindow::ReportWheel(const QWheelEvent& event) {
    const POINT global = ToPixels(event.globalPosition());
    const QPoint turn = event.angleDelta();
    MakeUpReleases(event.modifiers());
    if (turn.y() != 0) {
        queue_.Push(handle_, WheelInput{global, turn.y(), false}, TimeOf(event));
    }
    if (turn.x() != 0) {
        queue_.Push(handle_, WheelInput{global, -turn.x(), true}, TimeOf(event));
    }
}

void DisplayWindow::ReportTouch(const QTouchEvent& event) {
    TouchInput touch;
    for (const QEventPoint& point : event.points()) {
        if (point.state() != QEventPoint::Released && event.type() != QEvent::TouchCancel) {
            touch.points.push_back(ToPixels(point.globalPosition()));
        }
    }
    queue_.Push(handle_, std::move(touch), TimeOf(event));
}

void DisplayWindow::TakeText(const QInputMethodEvent& event) {
    const QString& unfinished = event.preeditString();
    const bool isEcho = !isCommitting_ && echo.Is(event.commitString());
    // Some keep what the user has called off, and hand it out when they are asked for text.
    const bool isCalledOff = isCommitting_ && !isComposing_;
    if (isEcho || !unfinished.isEmpty()) {
        echo = {};
    }
    if (!isComposing_ && !unfinished.isEmpty()) {
        // They forget the place of a caret that was there before they knew of the window.
        QGuiApplication::inputMethod()->update(Qt::ImCursorRectangle);
    }
    const std::u16string text = isEcho || isCalledOff ? std::u16string() : event.commitString().toStdU16String();
    if (isCommitting_ && !event.commitString().isEmpty()) {
        echo = {event.commitString(), EventQueue::Now()};
    }
    if (finished_ != nullptr) {
        *finished_ += text;
    } else if (!text.empty()) {
        queue_.Push(handle_, TextCommitted{text});
    }
    if (isComposing_ || !unfinished.isEmpty()) {
        int caret = static_cast<int>(unfinished.size());
        for (const QInputMethodEvent::Attribute& attribute : event.attributes()) {
            caret = attribute.type == QInputMethodEvent::Cursor ? attribute.start : caret;
        }
        queue_.Push(handle_, TextComposed{unfinished.toStdU16String(), caret});
    }
    isComposing_ = !unfinished.isEmpty();
}

void DisplayWindow::CommitText() {
    // The text may be typed into a popup, but it comes to the window with the keyboard.
    auto* const typedInto = dynamic_cast<DisplayWindow*>(QGuiApplication::focusWindow());
    // Also while nothing shows: an input method can be in a choice of its own, and would keep the keys for that.
    if (typedInto && (typedInto->isComposing_ || textCaret)) {
        typedInto->isCommitting_ = true;
        QGuiApplication::inputMethod()->commit();
        typedInto->isCommitting_ = false;
    }
}

std::u16string DisplayWindow::FinishText() {
    std::u16string text;
    // Else the input method may have the first letters of the next text already, and would forget them.
    if (isComposing_) {
        finished_ = &text;
        CommitText();
        finished_ = nullptr;
    }
    return text;
}

void DisplayWindow::AnswerInputMethod(QInputMethodQueryEvent& event) const {
    if (event.queries().testFlag(Qt::ImEnabled)) {
        event.setValue(Qt::ImEnabled, textCaret.has_value());
    }
    if (event.queries().testFlag(Qt::ImHints)) {
        // Not as a hidden text: ibus would leave it alone altogether, and accents typed by dead keys would be lost.
        constexpr int kSecret = Qt::ImhSensitiveData | Qt::ImhNoPredictiveText;
        event.setValue(Qt::ImHints, textCaret && textCaret->isSecret ? kSecret : int{Qt::ImhNone});
    }
    const DisplayWindow* const holder = textCaret ? Find(textCaret->window) : nullptr;
    if (event.queries().testFlag(Qt::ImCursorRectangle) && holder) {
        QRect place = ToUnits(textCaret->place);
        place.moveTopLeft(mapFromGlobal(holder->mapToGlobal(place.topLeft())));
        event.setValue(Qt::ImCursorRectangle, place);
    }
    event.accept();
}

}  // namespace desktop
