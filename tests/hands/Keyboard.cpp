/*
 * Turns virtual keys and text into the events that Qt would deliver, by looking up recorded
 * strokes and passing them through `desktop::TranslateKey`. `KeyAt` finds a key by its place,
 * `KeyOf` by its virtual key and `FindLetter` by its text; `Arrive` then builds the event. The
 * layout is a global that `Switch` sets, while held modifiers and Num Lock are read from the
 * display. So an event has to be delivered before the next one that depends on it is built.
 */
#include "tests/hands/Keyboard.h"

#include <QGuiApplication>
#include <QInputMethodQueryEvent>
#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <stdexcept>
#include <tuple>

#include "platform/desktop/Display.h"
#include "platform/desktop/qt/KeyMap.h"

namespace hands {

namespace {

constexpr RecordedKey kKeys[] = {
#include "tests/hands/Keys.inc"
};

constexpr RecordedAccent kAccents[] = {
#include "tests/hands/Accents.inc"
};

// Change it through `Switch` only, which also passes the new characters to `desktop::UseLayout`.
Layout layout = Layout::English;

bool IsHeld(int virtualKey) {
    return desktop::Display::Instance().IsKeyDown(virtualKey);
}

State HeldNow() {
    const bool shift = IsHeld(desktop::key::Shift);
    // AltGr is asked for first, so it wins over Ctrl and Alt. Shift is lost when Ctrl and Alt are
    // both held: the three together give `ControlAlt`.
    if (IsHeld(desktop::key::RightAlt)) {
        return shift ? State::AltGrShift : State::AltGr;
    }
    if (IsHeld(desktop::key::Control)) {
        return IsHeld(desktop::key::Alt) ? State::ControlAlt : shift ? State::ControlShift : State::Control;
    }
    if (IsHeld(desktop::key::Alt)) {
        return shift ? State::AltShift : State::Alt;
    }
    return shift ? State::Shift : State::Plain;
}

Qt::KeyboardModifiers ModifiersOf(State state, const RecordedKey& key) {
    // Indexed by `State`, so the rows have to stay in the order of that enum.
    static constexpr Qt::KeyboardModifiers kModifiers[kStates] = {
        Qt::NoModifier,
        Qt::ShiftModifier,
        Qt::ControlModifier,
        Qt::ControlModifier | Qt::ShiftModifier,
        Qt::AltModifier,
        Qt::AltModifier | Qt::ShiftModifier,
        Qt::ControlModifier | Qt::AltModifier,
        Qt::GroupSwitchModifier,
        Qt::GroupSwitchModifier | Qt::ShiftModifier,
    };
    return kModifiers[static_cast<std::size_t>(state)] | (key.isInNumberBlock ? Qt::KeypadModifier : Qt::NoModifier);
}

const Stroke& StrokeOf(const RecordedKey& key, State state) {
    const Stroke& stroke = key.strokes[static_cast<std::size_t>(state)];
    // A Qt key of 0 marks a state without a stroke of its own; the first stroke stands in for it.
    return stroke.qtKey != 0 ? stroke : key.strokes.front();
}

desktop::KeyInput Arrive(const RecordedKey& key, State state, QEvent::Type type, bool isRepeated = false) {
    const Stroke& stroke = StrokeOf(key, state);
    // The place goes in as the native scan code. The native virtual key and modifiers stay 0, so
    // the translation can't lean on them.
    return desktop::TranslateKey(QKeyEvent(type, stroke.qtKey, ModifiersOf(state, key), static_cast<quint32>(key.code),
                                           0, 0, QString::fromUtf16(stroke.text.data(), std::ssize(stroke.text)),
                                           isRepeated));
}

/// By layout, Num Lock and code; null where the layout has no row of its own.
using Rows = std::array<std::array<std::array<const RecordedKey*, 256>, 2>, kLayouts>;

/// The key of this place in the current layout.
const RecordedKey& KeyAt(int code) {
    // Built on the first call, with pointers into `kKeys`, which lives as long as the program.
    // Codes are used as indexes unchecked, so they have to be within 0 to 255.
    static const Rows kRows = [] {
        Rows rows{};
        for (const RecordedKey& key : kKeys) {
            rows[static_cast<std::size_t>(key.layout)][key.isNumLocked][static_cast<std::size_t>(key.code)] = &key;
        }
        return rows;
    }();
    const bool isNumLocked = desktop::Display::Instance().IsKeyLocked(desktop::key::NumLock);
    // With Num Lock on, the order is: locked row of this layout, locked English row, then the
    // unlocked rows of both. A key thus needs a record for Num Lock or for a layout only where it
    // differs.
    for (const bool numLocked : {isNumLocked, false}) {
        for (const Layout wanted : {layout, Layout::English}) {
            if (const auto* const key =
                    kRows[static_cast<std::size_t>(wanted)][numLocked][static_cast<std::size_t>(code)]) {
                return *key;
            }
        }
    }
    throw std::out_of_range("no such place on the keyboard");
}

/// The display tells of another layout.
void Switch(Layout wanted) {
    // Has to come first, as `KeyAt` below reads it.
    layout = wanted;
    desktop::PlainCharacters characters{};
    for (const RecordedKey& english : kKeys) {
        // The English records have to stand first in `kKeys`, since the loop ends at the first
        // other one. `KeyOf` and `FindLetter` count on this too.
        if (english.layout != Layout::English) {
            break;
        }
        const std::u16string_view text = KeyAt(english.code).strokes.front().text;
        // Only a single UTF-16 unit above the space counts: "a" is kept, while a space, a control
        // character or an empty text becomes 0.
        characters[static_cast<std::size_t>(english.code)] = text.size() == 1 && text > u" " ? text.front() : u'\0';
    }
    desktop::UseLayout(characters);
}

/// The number block has many keys once more; users rather take the others.
const RecordedKey& KeyOf(int virtualKey) {
    const bool isNumLocked = desktop::Display::Instance().IsKeyLocked(desktop::key::NumLock);
    static std::map<std::tuple<Layout, bool, int>, const RecordedKey*> known;
    // A reference into the map, so setting `found` fills the cache. For a key that isn't found it
    // stays null, and the next call searches and throws again.
    const RecordedKey*& found = known[{layout, isNumLocked, virtualKey}];
    if (found) {
        return *found;
    }
    for (const RecordedKey& english : kKeys) {
        if (english.layout != Layout::English) {
            break;
        }
        const RecordedKey& key = KeyAt(english.code);
        // The virtual key is learnt by translating a plain press. A match in the number block
        // gives way to the first one outside it, which then stays.
        if (Arrive(key, State::Plain, QEvent::KeyPress).virtualKey == virtualKey &&
            (!found || (found->isInNumberBlock && !key.isInNumberBlock))) {
            found = &key;
        }
    }
    return found ? *found : throw std::out_of_range("the keyboard has no such key");
}

/// As the toolkit decides it: only where a text can be typed does an accent wait for its letter.
bool IsInputMethodAtWork() {
    QInputMethodQueryEvent query(Qt::ImEnabled);
    QObject* const target = QGuiApplication::focusObject();
    // `sendEvent` returns only after the focused object has handled the query, so the answer can
    // be read at once. Without a focused object it is false.
    return target && QCoreApplication::sendEvent(target, &query) && query.value(Qt::ImEnabled).toBool();
}

/// The keys to hold for it.
std::vector<int> ModifiersFor(State state) {
    switch (state) {
        case State::Shift:
            return {desktop::key::Shift};
        case State::AltGr:
            return {desktop::key::RightAlt};
        case State::AltGrShift:
            return {desktop::key::RightAlt, desktop::key::Shift};
        default:
            // The states with Ctrl or Alt end here too, with nothing to hold; `FindLetter` yields
            // none of them.
            return {};
    }
}

struct Placed {
    const RecordedKey* key;
    State state;
};

std::optional<Placed> FindLetter(std::u16string_view letter) {
    // States are the outer loop, so a plain key anywhere wins over one that needs modifiers. It
    // also means that a plain text standing in for a missing stroke was already found in the first
    // round.
    for (const State state : {State::Plain, State::Shift, State::AltGr, State::AltGrShift}) {
        for (const RecordedKey& english : kKeys) {
            if (english.layout != Layout::English) {
                break;
            }
            const RecordedKey& key = KeyAt(english.code);
            if (!key.isInNumberBlock && StrokeOf(key, state).text == letter) {
                return Placed{&key, state};
            }
        }
    }
    return std::nullopt;
}

/// `isTaken`: by an input method, which leaves the release only.
void Strike(const RecordedKey& key, State state, const Sender& send, bool isTaken = false,
            std::u16string_view text = {}) {
    const std::vector<int> modifiers = ModifiersFor(state);
    // `KeyDown` reads what is held, so each modifier is built after the one before was sent. For
    // `AltGrShift`: AltGr down, Shift down, the key, Shift up, AltGr up.
    for (const int modifier : modifiers) {
        send(KeyDown(modifier));
    }
    // When taken, the press is left out, and a text, if there is one, is committed in its place.
    if (!isTaken) {
        send(Arrive(key, state, QEvent::KeyPress));
    } else if (!text.empty()) {
        send(desktop::TextCommitted{std::u16string(text)});
    }
    send(Arrive(key, state, QEvent::KeyRelease));
    for (auto modifier = modifiers.rbegin(); modifier != modifiers.rend(); ++modifier) {
        send(KeyUp(*modifier));
    }
}

}  // namespace

LayoutInUse::LayoutInUse(Layout wanted) {
    Switch(wanted);
}

LayoutInUse::~LayoutInUse() {
    // Returns to English and not to the layout before, so these objects must not be nested.
    Switch(Layout::English);
}

desktop::KeyInput KeyDown(int virtualKey, bool isRepeated) {
    return Arrive(KeyOf(virtualKey), HeldNow(), QEvent::KeyPress, isRepeated);
}

desktop::KeyInput KeyUp(int virtualKey) {
    // Built while the key still counts as held: Shift released on its own arrives with the Shift
    // modifier.
    return Arrive(KeyOf(virtualKey), HeldNow(), QEvent::KeyRelease);
}

void Type(std::u16string_view text, const Sender& send) {
    for (std::size_t index = 0; index < text.size();) {
        // U+1F600 is D83D DE00, and D83D & FC00 is D800, so both units are taken together. A high
        // half at the very end comes alone, as `substr` stops there.
        const bool isPair = (text[index] & 0xFC00) == 0xD800;  // such as an emoji, which comes as a whole
        const std::u16string_view letter = text.substr(index, isPair ? 2 : 1);
        index += letter.size();
        if (const auto placed = FindLetter(letter)) {
            Strike(*placed->key, placed->state, send);
            continue;
        }
        const auto* const accented = std::ranges::find_if(kAccents, [letter](const RecordedAccent& accent) {
            return accent.layout == layout && accent.text == letter;
        });
        if (accented == std::end(kAccents)) {
            send(desktop::TextCommitted{std::u16string(letter)});
            continue;
        }
        // Asked once, so that both strokes go the same way. For an é made of an accent and e, an
        // input method leaves the accent's release, the committed é and the release of e;
        // otherwise both presses arrive as keys.
        const bool isTaken = IsInputMethodAtWork();
        Strike(KeyAt(accented->accent.code), accented->accent.state, send, isTaken);
        Strike(KeyAt(accented->letter.code), accented->letter.state, send, isTaken, letter);
    }
}

}  // namespace hands
