#include "platform/desktop/Clipboard.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QPointer>

#include "platform/desktop/Display.h"
#include "platform/desktop/qt/MimeOffer.h"

namespace desktop {

namespace {

QClipboard& Shared() {
    Display::Instance();
    return *QGuiApplication::clipboard();
}

int lastNumber = 0;

/// Belongs to the clipboard, which ends it when another program has taken over.
QPointer<QMimeData>& OwnData() {
    static QPointer<QMimeData> data;
    return data;
}

}  // namespace

int Clipboard::Set(std::unique_ptr<Offer> contents) {
    OwnData() = ToMimeData(std::move(contents)).release();
    Shared().setMimeData(OwnData());
    return ++lastNumber;
}

bool Clipboard::Holds(int number) {
    return number == lastNumber && OwnData() != nullptr && Shared().mimeData() == OwnData();
}

std::unique_ptr<Offer> Clipboard::Contents() {
    return std::make_unique<MimeOffer>(Shared().mimeData());
}

}  // namespace desktop
