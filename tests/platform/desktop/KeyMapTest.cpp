/*
 * Checks how key events of Qt become virtual keys and text. The place on the keyboard decides
 * together with what the layout makes of it, so KeyAt builds an event from both and returns the
 * key. UseLayout sets a layout for the whole process, and the test that uses it puts the empty one
 * back at the end.
 */
#include "platform/desktop/qt/KeyMap.h"

#include <gtest/gtest.h>

#include <QInputDevice>
#include <algorithm>
#include <set>

#include "platform/desktop/KeyLayout.h"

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
        // 0 stands for no key. Taken for Alt or Menu, a key that composes letters or changes the
        // layout would open a menu each time.
        EXPECT_EQ(KeyAt(place, Qt::Key_Multi_key), 0) << "it begins a composed letter";
        EXPECT_EQ(KeyAt(place, kNextLayout), 0);
    }
}

TEST(KeyMap, TheSignsOfShortcutsAreWhereTheLayoutHasThem) {
    constexpr int kPlus = 0xBB;
    constexpr int kComma = 0xBC;
    constexpr int kMinus = 0xBD;
    constexpr int kPeriod = 0xBE;
    const struct {
        const char* name;
        std::u16string_view rows[4];  ///< from the places 10, 24, 38 and 52 on
        std::vector<std::pair<quint32, int>> keys;
    } layouts[] = {
        {"English",
         {u"1234567890-=", u"qwertyuiop[]", u"asdfghjkl;'`", u"zxcvbnm,./"},
         {{20, kMinus}, {21, kPlus}, {59, kComma}, {60, kPeriod}}},
        {"German",
         {u"1234567890ß´", u"qwertzuiopü+", u"asdfghjklöä^", u"yxcvbnm,.-"},
         {{61, kMinus}, {35, kPlus}, {59, kComma}, {60, kPeriod}, {29, 'Z'}}},
        {"French",
         {u"&é\"'(-è_çà)=", u"azertyuiop^$", u"qsdfghjklmù²", u"wxcvbn,;:!"},
         {{58, kComma}, {21, kPlus}, {47, 'M'}, {15, '6'}}},
        {"Russian", {u"1234567890-=", u"йцукенгшщзхъ", u"фывапролджэё", u"ячсмитьбю."}, {{59, kComma}, {38, 'A'}}},
    };
    for (const auto& layout : layouts) {
        SCOPED_TRACE(layout.name);
        // Indexed by place, so a row of text can be copied in as it stands.
        PlainCharacters characters{};
        for (std::size_t row = 0; row < 4; ++row) {
            // The rows begin 14 places apart: 10, 24, 38 and 52. The German minus is the tenth
            // sign of the last row and so has the place 52 + 9 = 61.
            std::ranges::copy(layout.rows[row], characters.begin() + 10 + 14 * static_cast<std::ptrdiff_t>(row));
        }
        UseLayout(characters);
        for (const auto& [place, virtualKey] : layout.keys) {
            // Signs of shortcuts follow the layout, but digits keep their row: the French "-" at
            // place 15 is the key 6. Cyrillic letters count as the Latin ones at their place, such
            // as 38 for A.
            EXPECT_EQ(KeyAt(place, characters[place]), virtualKey) << place;
            // With Shift the toolkit may name another sign or none, so the place alone must be
            // enough.
            EXPECT_EQ(KeyAt(place, Qt::Key_unknown), virtualKey) << place << " with Shift";
        }
        std::set<int> all;
        for (const CharacterKey& key : CharacterKeys()) {
            // insert tells whether the number was new. With one number for two keys, a shortcut
            // would answer to both.
            EXPECT_TRUE(all.insert(key.virtualKey).second) << "two keys have the number " << key.virtualKey;
        }
    }
    // Later tests in this process would otherwise run with the Russian layout.
    UseLayout({});
}

TEST(KeyMap, AltIsAltWhileShiftIsHeld) {
    // With Shift held, the toolkit may report this key as Meta; the place shows that it is Alt.
    EXPECT_EQ(KeyAt(kLeftAlt, Qt::Key_Meta), key::Alt);
}

TEST(KeyMap, TabWritesWithShiftWhatItWritesWithout) {
    constexpr quint32 kTab = 23;
    const auto textWith = [](Qt::KeyboardModifiers modifiers) {
        const QInputDevice keyboard;
        // Qt turns Shift+Tab into a key of its own, Backtab, and the event here carries no text,
        // so the tab must come from TranslateKey.
        return TranslateKey(
                   QKeyEvent(QEvent::KeyPress, Qt::Key_Backtab, modifiers, kTab, 0, 0, {}, false, 1, &keyboard))
            .text;
    };
    EXPECT_EQ(textWith(Qt::ShiftModifier), u"\t");
    // With Ctrl or Alt the key is a command, and a tab must not get into the text as well.
    EXPECT_EQ(textWith(Qt::ShiftModifier | Qt::ControlModifier), u"");
    EXPECT_EQ(textWith(Qt::ShiftModifier | Qt::AltModifier), u"");
}

}  // namespace
}  // namespace desktop
