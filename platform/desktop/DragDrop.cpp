#include "platform/desktop/DragDrop.h"

#include <QDrag>
#include <QDropEvent>
#include <QGuiApplication>
#include <QTimer>
#include <algorithm>
#include <utility>

#include "platform/desktop/qt/DisplayWindow.h"
#include "platform/desktop/qt/DropEvents.h"
#include "platform/desktop/qt/MimeOffer.h"
#include "platform/desktop/qt/Scale.h"
#include "platform/desktop/qt/X11.h"

namespace desktop {

namespace {

DropHandler* dropHandler = nullptr;
/// What was dragged from here has been dropped here.
bool isDroppedHere = false;

// Qt and the platform number copy, move and link alike.
static_assert(DropCopy == DWORD{Qt::CopyAction} && DropMove == DWORD{Qt::MoveAction} &&
              DropLink == DWORD{Qt::LinkAction});
constexpr DWORD kActions = DropCopy | DropMove | DropLink;

DWORD KeysOf(const QDropEvent& event) {
    DWORD keys = 0;
    for (const auto& [button, key] : {std::pair(Qt::LeftButton, DragLeftButton),
                                      {Qt::RightButton, DragRightButton},
                                      {Qt::MiddleButton, DragMiddleButton}}) {
        keys |= event.buttons().testFlag(button) ? DWORD{key} : 0;
    }
    for (const auto& [modifier, key] :
         {std::pair(Qt::ShiftModifier, DragShift), {Qt::ControlModifier, DragControl}, {Qt::AltModifier, DragAlt}}) {
        keys |= event.modifiers().testFlag(modifier) ? DWORD{key} : 0;
    }
    return keys;
}

/// While the receiver asks its user, the toolkit would take the next drag for this one.
DWORD DropAlone(const DragEvent& event) {
    if (x11::IsRunning()) {
        x11::AllowDragsIn(false);
    }
    const DWORD action = dropHandler->Drop(event);
    if (x11::IsRunning()) {
        x11::AllowDragsIn(true);
    }
    return action;
}

void Answer(QDropEvent& event, DWORD action) {
    event.setDropAction(static_cast<Qt::DropAction>(action & kActions));
    event.setAccepted((action & kActions) != DropNone);
}

}  // namespace

void SetDropHandler(DropHandler* handler) {
    dropHandler = handler;
}

bool HandleDropEvent(HWND window, POINT origin, QEvent& event) {
    if (dropHandler == nullptr) {
        return false;
    }
    if (event.type() == QEvent::DragLeave) {
        dropHandler->DragLeave(window);
        return true;
    }
    if (event.type() != QEvent::DragEnter && event.type() != QEvent::DragMove && event.type() != QEvent::Drop) {
        return false;
    }
    auto& drop = static_cast<QDropEvent&>(event);
    const POINT position = ToPixels(drop.position());
    const POINT global{origin.x + position.x, origin.y + position.y};
    const MimeOffer offer(drop.mimeData());
    // With the drop come only the actions that the last answer named; the user may have pressed Ctrl since.
    static DWORD allowed = DropNone;
    if (event.type() != QEvent::Drop) {
        allowed = static_cast<DWORD>(drop.possibleActions()) & kActions;
    }
    const DragEvent dragged{window, global, KeysOf(drop), allowed, offer};
    isDroppedHere = event.type() == QEvent::Drop;
    Answer(drop, isDroppedHere ? DropAlone(dragged) : dropHandler->DragOver(dragged));
    return true;
}

bool CanDragOut() {
    return !IsOffscreen();
}

bool Surroundings::IsOtherProgramAt(POINT global) {
    if (!x11::IsRunning()) {
        return false;
    }
    const x11::WindowId window = x11::OutermostAt(global.x, global.y);
    if (std::exchange(window_, window) != window) {
        isOther_ = window != 0 && std::ranges::none_of(QGuiApplication::allWindows(), [window](QWindow* own) {
                       return own->handle() != nullptr && own->isVisible() && x11::Outermost(own->winId()) == window;
                   });
    }
    return isOther_;
}

std::optional<DWORD> DragOut(HWND source, const Transfer& contents, DWORD allowed, bool (*serveWindows)()) {
    DisplayWindow* window = DisplayWindow::Find(source);
    if (window == nullptr) {
        return std::nullopt;
    }
    // Whoever is quick has let go already, and Qt would wait for a release that does not come.
    if (QGuiApplication::mouseButtons() == Qt::NoButton) {
        return DropNone;
    }
    window->LosePointer();
    constexpr int serveEvery = 10;
    QTimer timer;
    bool goesOn = true;
    QObject::connect(&timer, &QTimer::timeout, [&] { goesOn = serveWindows() && goesOn; });
    timer.start(serveEvery);
    isDroppedHere = false;
    if (x11::IsRunning()) {
        x11::ExpectReceiver();
    }
    // Qt deletes it when the receiver is done with the data.
    auto* drag = new QDrag(window);
    drag->setMimeData(ToMimeData(std::make_unique<ReadyOffer>(contents)).release());
    const DWORD action = static_cast<DWORD>(drag->exec(static_cast<Qt::DropActions>(allowed & kActions))) & kActions;
    if (action != DropNone && !isDroppedHere && x11::IsRunning()) {
        // That was only what the receiver would do. What others drag here meanwhile would pass for the data from here.
        x11::AllowDragsIn(false);
        x11::AwaitReceiver();
        goesOn = true;
        while (!x11::ReceiversWord() && goesOn) {
            QCoreApplication::processEvents(QEventLoop::AllEvents | QEventLoop::WaitForMoreEvents);
        }
        x11::AllowDragsIn(true);
        const std::optional<Qt::DropAction> word = x11::ReceiversWord();
        if (!word) {
            x11::AbandonReceiver();
        }
        return static_cast<DWORD>(word.value_or(Qt::IgnoreAction)) & allowed;
    }
    // Qt answers the same when the user has let go where nobody takes the data. Then no button is held any more.
    const bool isCalledOff = action == DropNone && QGuiApplication::mouseButtons() != Qt::NoButton;
    return isCalledOff ? std::nullopt : std::optional(action);
}

}  // namespace desktop
