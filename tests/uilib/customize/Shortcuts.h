#pragma once

#include <memory>
#include <vector>

#include "tests/hands/Wishes.h"

// Shortcuts that somebody wants, and presses.

inline constexpr int kKeys[] = {'A',          'K',          'Y',           'Z',     '1',     '7',    VK_OEM_PLUS,
                                VK_OEM_MINUS, VK_OEM_COMMA, VK_OEM_PERIOD, VK_F2,   VK_F5,   VK_F12, VK_HOME,
                                VK_DELETE,    VK_INSERT,    VK_LEFT,       VK_NEXT, VK_SPACE};

struct Shortcut {
    std::vector<int> modifiers;
    int key;
    bool operator==(const Shortcut&) const = default;
};

inline Shortcut NewShortcut(user::Wish& wish) {
    Shortcut shortcut;
    for (const int modifier : {VK_CONTROL, VK_SHIFT, VK_MENU}) {
        if (wish.Maybe()) {
            shortcut.modifiers.push_back(modifier);
        }
    }
    shortcut.key = wish.Pick(kKeys);
    return shortcut;
}

/// Holds the modifiers, in whatever order, while the other keys are struck.
inline void Press(user::Wish& wish, Shortcut shortcut, bool slips) {
    std::vector<int>& modifiers = shortcut.modifiers;
    if (modifiers.size() > 1 && wish.Maybe()) {
        std::swap(modifiers.front(), modifiers.back());
    }
    std::vector<std::unique_ptr<user::HeldKey>> held;
    for (const int modifier : modifiers) {
        held.push_back(std::make_unique<user::HeldKey>(modifier));
    }
    wish.Note("holds " + std::to_string(modifiers.size()) + " keys");
    if (slips) {
        wish.Keys({wish.Pick(kKeys)});
    }
    wish.Keys({shortcut.key});
    while (!held.empty()) {
        held.pop_back();
    }
}
