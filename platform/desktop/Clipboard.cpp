#include "platform/desktop/Clipboard.h"

#include <QClipboard>
#include <QGuiApplication>

#include "platform/desktop/Display.h"
#include "platform/desktop/qt/MimeOffer.h"

namespace desktop {

namespace {

QClipboard& Shared() {
    Display::Instance();
    return *QGuiApplication::clipboard();
}

}  // namespace

void Clipboard::Set(const Transfer& contents) {
    Shared().setMimeData(ToMimeData(contents).release());
}

bool Clipboard::IsOwn() {
    return Shared().ownsClipboard();
}

std::unique_ptr<Offer> Clipboard::Contents() {
    return std::make_unique<MimeOffer>(Shared().mimeData());
}

}  // namespace desktop
