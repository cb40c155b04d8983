#pragma once

#include <functional>
#include <string_view>

#include "platform/desktop/Events.h"
#include "tests/hands/Recording.h"

/// The hands of a user: what they do arrives as a real desktop sends it.
namespace hands {

/// Takes what the desktop would send next, and hands it to the program before it returns.
using Sender = std::function<void(desktop::EventDetail)>;

/// The keyboard has this layout while the object lives, and an English one otherwise.
class LayoutInUse {
public:
    explicit LayoutInUse(Layout layout);
    ~LayoutInUse();
    LayoutInUse(const LayoutInUse&) = delete;
    LayoutInUse& operator=(const LayoutInUse&) = delete;
};

/// What arrives when this key goes down now. Its text depends on the layout and on the keys that the program was told
/// of: Shift, Ctrl, Alt, AltGr and Num Lock. Throws std::out_of_range for a key that the keyboard hasn't got.
desktop::KeyInput KeyDown(int virtualKey, bool isRepeated = false);
desktop::KeyInput KeyUp(int virtualKey);
inline desktop::KeyInput Key(int virtualKey, bool isPressed) {
    return isPressed ? KeyDown(virtualKey) : KeyUp(virtualKey);
}

/// Types with whatever keys the layout has the text on, accents included. What it hasn't comes as from an input method.
void Type(std::u16string_view text, const Sender& send);

}  // namespace hands
