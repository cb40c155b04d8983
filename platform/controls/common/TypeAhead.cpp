#include "platform/controls/common/TypeAhead.h"

#include "platform/base/text/Characters.h"
#include "platform/base/time/Clock.h"
#include "platform/windows/input/VirtualKeys.h"

namespace controls {

namespace {

constexpr DWORD kPause = 1000;

}  // namespace

bool TypeAhead::IsGoingOn() const {
    return !text_.empty() && ::GetTickCount() - lastTime_ < kPause;
}

void TypeAhead::NoteKey(WPARAM key) {
    if (key >= VK_PRIOR && key <= VK_DOWN) {
        text_.clear();
    }
}

TypeAhead::Query TypeAhead::Add(char16_t character) {
    if (!IsGoingOn()) {
        text_.clear();
    }
    lastTime_ = ::GetTickCount();
    text_ += ToLowerCase(character);
    const std::u16string_view text = text_;
    const bool isRepeated = text.find_first_not_of(text.front()) == text.npos;
    return {isRepeated ? text.substr(0, 1) : text, isRepeated};
}

}  // namespace controls
