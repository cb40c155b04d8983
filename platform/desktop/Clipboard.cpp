#include "platform/desktop/Clipboard.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QPointer>
#include <optional>

#include "platform/desktop/Display.h"
#include "platform/desktop/qt/EventQueue.h"
#include "platform/desktop/qt/MimeOffer.h"
#include "platform/desktop/qt/X11.h"

namespace desktop {

namespace {

/// What the contents can be read as. Asked for once after each change: menus and toolbars want to know it all the time.
std::optional<std::vector<std::string>> knownTypes;

QClipboard& Shared() {
    Display::Instance();
    QClipboard& clipboard = *QGuiApplication::clipboard();
    [[maybe_unused]] static const QMetaObject::Connection follows =
        QObject::connect(&clipboard, &QClipboard::dataChanged, [] { knownTypes.reset(); });
    return clipboard;
}

class SharedOffer : public MimeOffer {
public:
    using MimeOffer::MimeOffer;

    std::vector<std::string> Types() const override {
        if (!knownTypes) {
            knownTypes = MimeOffer::Types();
        }
        return *knownTypes;
    }
};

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

void Clipboard::HandOver() {
    constexpr DWORD kPatience = 3000;
    constexpr int kStep = 50;
    if (lastNumber == 0 || !Holds(lastNumber) || !x11::IsRunning() || !x11::AskClipboardKeeper()) {
        return;
    }
    // The keeper fetches it meanwhile.
    Display& display = Display::Instance();
    for (const DWORD start = EventQueue::Now(); !x11::HasKeeperAnswered() && EventQueue::Now() - start < kPatience;) {
        while (display.TakeEvent()) {
        }
        display.WaitForEvents(kStep);
    }
}

std::unique_ptr<Offer> Clipboard::Contents() {
    return std::make_unique<SharedOffer>(Shared().mimeData());
}

}  // namespace desktop
