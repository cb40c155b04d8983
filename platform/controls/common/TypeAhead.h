#pragma once

#include <string>

#include "platform/base/Types.h"

namespace controls {

/// What the user types to reach a row by its first letters. A pause starts anew; the same letter again and again goes
/// through all rows that begin with it.
class TypeAhead {
public:
    struct Query {
        std::u16string_view prefix;
        /// The search begins after the current row, not with it.
        bool isNext;
    };
    Query Add(char16_t character);
    /// Keys that move the selection end the search.
    void NoteKey(WPARAM key);
    /// A blank belongs to the search only while one is going on; else it checks or selects.
    bool IsGoingOn() const;

private:
    std::u16string text_;
    DWORD lastTime_ = 0;
};

}  // namespace controls
