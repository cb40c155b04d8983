#pragma once

#include <array>
#include <cstddef>
#include <string_view>

namespace hands {

/// Who writes no Latin letters has an English layout beside this one, as usual.
enum class Layout { English, German, French, Spanish, Czech, Russian, Greek, Hebrew, Turkish };
inline constexpr std::size_t kLayouts = 9;

/// What is held while the key goes down.
enum class State { Plain, Shift, Control, ControlShift, Alt, AltShift, ControlAlt, AltGr, AltGrShift };
inline constexpr std::size_t kStates = 9;

/// One press, as the toolkit tells of it.
struct Stroke {
    int qtKey = 0;
    std::u16string_view text{};

    constexpr Stroke() = default;
    template <std::size_t size>
    constexpr Stroke(int key, const char16_t (&types)[size]) : qtKey(key), text(types, size - 1) {}
};

/// What a real X server sends for a key. Layouts have rows for those keys only that differ from the English ones.
struct RecordedKey {
    Layout layout;
    int code;  ///< the server's number of the key's place
    bool isNumLocked;
    bool isInNumberBlock;
    bool repeats;                         ///< while it is held
    std::array<Stroke, kStates> strokes;  ///< by State; those without a key are as the first one
};

/// Two strokes that make one letter where an input method is at work.
struct RecordedAccent {
    struct Place {
        int code;
        State state;
    };
    Layout layout;
    std::u16string_view text;
    Place accent;
    Place letter;
};

}  // namespace hands
