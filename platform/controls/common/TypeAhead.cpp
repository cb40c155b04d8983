#include "platform/controls/common/TypeAhead.h"

#include <algorithm>

#include "platform/base/text/Characters.h"
#include "platform/windows/WindowPlatform.h"
#include "platform/windows/input/KeptFocus.h"
#include "platform/windows/input/TypingTime.h"

namespace controls {

bool IsBlankSought(HWND list) {
    return ::SendMessage(list, WM_ISBLANKSOUGHT, 0, 0) != 0;
}

void FollowFocus(HWND list, bool hasFocus) {
    if (hasFocus) {
        ::CreateCaret(list, nullptr, 1, 1);
    } else {
        ::DestroyCaret();
    }
}

bool TypeAhead::IsGoingOn() const {
    return !text_.empty() && !windows::IsAfterPause(lastTime_, windows::TypingTime());
}

void TypeAhead::NoteKey(WPARAM key) {
    const bool isNavigation = key >= VK_PRIOR && key <= VK_DELETE;
    const bool isFunction = key >= VK_F1 && key <= VK_F24;
    if (isNavigation || isFunction || key == VK_RETURN || key == VK_ESCAPE || key == VK_BACK) {
        Forget();
    }
}

void TypeAhead::NoteFocus(HWND list) {
    if (!windows::IsFocusOnlyLent(list)) {
        Forget();
    }
}

bool TypeAhead::IsSought(char16_t sign, const FindRow& find) const {
    return IsGoingOn() && ::GetKeyState(VK_CONTROL) >= 0 && (!hasFound_ || find(-1, text_ + sign, false) >= 0);
}

int TypeAhead::Type(char16_t character, int current, const FindRow& find) {
    if (character == u' ' && !IsSought(character, find)) {
        Forget();  // it has done its work, and that was the end of the search
        return -1;
    }
    if (!IsGoingOn()) {
        Forget();
    }
    lastTime_ = windows::TypingTime();
    text_ += ToLowerCase(character);
    const int after = text_.size() == 1 ? current : std::max(current, 0) - 1;
    // Of "New York" and "New", the second is meant by its whole name.
    int found = find(after, text_, true);
    if (found < 0) {
        found = find(after, text_, false);
    }
    const bool isRepeated = text_.find_first_not_of(text_.front()) == text_.npos;
    if (found < 0 && isRepeated) {
        found = find(current, text_.substr(0, 1), false);
    }
    hasFound_ = found >= 0;
    return found;
}

}  // namespace controls
