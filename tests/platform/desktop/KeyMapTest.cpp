#include "platform/desktop/qt/KeyMap.h"

#include <gtest/gtest.h>

#include <QInputDevice>

namespace desktop {
namespace {

constexpr quint32 kLeftAlt = 64;  // the display's numbers of places on the keyboard
constexpr quint32 kRightAlt = 108;
constexpr quint32 kMenu = 135;

int KeyAt(quint32 place, int qtKey) {
    // Without one of its own, the event makes the toolkit note a keyboard for good.
    const QInputDevice keyboard;
    const QKeyEvent event(QEvent::KeyRelease, qtKey, Qt::NoModifier, place, 0, 0, {}, false, 1, &keyboard);
    return TranslateKey(event).virtualKey;
}

TEST(KeyMap, AKeyThatTheLayoutGivesAnotherWorkIsNotWhatIsPrintedOnIt) {
    EXPECT_EQ(KeyAt(kMenu, Qt::Key_Menu), key::Menu);
    EXPECT_EQ(KeyAt(kLeftAlt, Qt::Key_Alt), key::Alt);

    constexpr int kNextLayout = 0;  // the toolkit has no name for it
    for (const quint32 place : {kLeftAlt, kRightAlt, kMenu}) {
        EXPECT_EQ(KeyAt(place, Qt::Key_Multi_key), 0) << "it begins a composed letter";
        EXPECT_EQ(KeyAt(place, kNextLayout), 0);
    }
}

}  // namespace
}  // namespace desktop
