#include "platform/desktop/DragDrop.h"

#include <QDrag>
#include <QDropEvent>
#include <QGuiApplication>
#include <QTimer>

#include "platform/desktop/qt/DisplayWindow.h"
#include "platform/desktop/qt/DropEvents.h"
#include "platform/desktop/qt/MimeOffer.h"
#include "platform/desktop/qt/Scale.h"

namespace desktop {

namespace {

DropHandler* dropHandler = nullptr;

// Qt and the platform number copy, move and link alike.
static_assert(DropCopy == DWORD{Qt::CopyAction} && DropMove == DWORD{Qt::MoveAction} &&
              DropLink == DWORD{Qt::LinkAction});
constexpr DWORD kActions = DropCopy | DropMove | DropLink;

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
    const DWORD allowed = static_cast<DWORD>(drop.possibleActions()) & kActions;
    const MimeOffer offer(drop.mimeData());
    Answer(drop, event.type() == QEvent::Drop ? dropHandler->Drop(window, global, allowed, offer)
                                              : dropHandler->DragOver(window, global, allowed, offer));
    return true;
}

bool CanDragOut() {
    return !IsOffscreen();
}

std::optional<DWORD> DragOut(HWND source, const Transfer& contents, DWORD allowed, void (*serveWindows)()) {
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
    QObject::connect(&timer, &QTimer::timeout, serveWindows);
    timer.start(serveEvery);
    // Qt deletes it when the receiver is done with the data.
    auto* drag = new QDrag(window);
    drag->setMimeData(ToMimeData(std::make_unique<ReadyOffer>(contents)).release());
    const DWORD action = static_cast<DWORD>(drag->exec(static_cast<Qt::DropActions>(allowed & kActions))) & kActions;
    // Qt answers the same when the user has let go where nobody takes the data. Then no button is held any more.
    const bool isCalledOff = action == DropNone && QGuiApplication::mouseButtons() != Qt::NoButton;
    return isCalledOff ? std::nullopt : std::optional(action);
}

}  // namespace desktop
