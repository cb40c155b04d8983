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

/// What has been asked about the contents since they last changed: menus and toolbars want to know it all the time, and
/// each question waits for the display.
struct Known {
    QPointer<const QMimeData> data;
    std::optional<std::vector<std::string>> types;
};
Known known;

QClipboard& Shared() {
    Display::Instance();
    QClipboard& clipboard = *QGuiApplication::clipboard();
    [[maybe_unused]] static const QMetaObject::Connection follows =
        QObject::connect(&clipboard, &QClipboard::dataChanged, [] { known = {}; });
    return clipboard;
}

const QMimeData* SharedData() {
    QClipboard& clipboard = Shared();
    if (known.data == nullptr) {
        known = {clipboard.mimeData(), {}};
    }
    return known.data;
}

class SharedOffer : public MimeOffer {
public:
    using MimeOffer::MimeOffer;

    std::vector<std::string> Types() const override {
        if (!known.types) {
            known.types = MimeOffer::Types();
        }
        return *known.types;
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
    return number == lastNumber && OwnData() != nullptr && SharedData() == OwnData();
}

void Clipboard::HandOver() {
    if (lastNumber == 0 || !Holds(lastNumber) || !x11::IsRunning() || !x11::AskClipboardKeeper()) {
        return;
    }
    // A keeper that is at work gets the time that it needs; one that has stopped is soon left alone.
    constexpr DWORD kLongestPause = 1500;
    constexpr DWORD kLongest = 30'000;
    constexpr int kStep = 50;
    Display& display = Display::Instance();
    const DWORD start = EventQueue::Now();
    for (DWORD last = start; last - start < kLongest && EventQueue::Now() - last < kLongestPause;) {
        while (display.TakeEvent()) {
        }
        display.WaitForEvents(kStep);
        const x11::KeeperSign sign = x11::TakeKeeperSign();
        if (sign == x11::KeeperSign::Done) {
            return;
        }
        last = sign == x11::KeeperSign::AtWork ? EventQueue::Now() : last;
    }
}

std::unique_ptr<Offer> Clipboard::Contents() {
    return std::make_unique<SharedOffer>(SharedData());
}

}  // namespace desktop
