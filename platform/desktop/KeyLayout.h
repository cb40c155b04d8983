#pragma once

#include <vector>

#include "platform/base/Types.h"

namespace desktop {

/// A key that types a sign, and the sign itself.
struct CharacterKey {
    int virtualKey;
    BYTE scanCode;
    char16_t character;  ///< without Shift; 0: unknown
};

/// All of them, but for the number block's, as the layout has them in which the user writes now.
const std::vector<CharacterKey>& CharacterKeys();

}  // namespace desktop
