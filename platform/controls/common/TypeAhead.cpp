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
    if (!hasFocus) {
        ::DestroyCaret();
        return;
    }
    ::CreateCaret(list, nullptr, 1, 1);
    if (!windows::IsFocusOnlyLent(list)) {
        type_ahead::Forget();
    }
}

namespace type_ahead {

namespace {

std::u16string text;
DWORD lastTime = 0;
bool hasFound = false;  // the text

}  // namespace

bool IsGoingOn() {
    return !text.empty() && !windows::IsAfterPause(lastTime, windows::TypingTime());
}

void Forget() {
    text.clear();
}

void NoteKey(WPARAM key) {
    const bool isNavigation = key >= VK_PRIOR && key <= VK_DELETE;
    const bool isFunction = key >= VK_F1 && key <= VK_F24;
    if (isNavigation || isFunction || key == VK_TAB || key == VK_RETURN || key == VK_ESCAPE || key == VK_BACK) {
        Forget();
    }
}

bool IsSought(char16_t sign, const FindRow& find) {
    return IsGoingOn() && ::GetKeyState(VK_CONTROL) >= 0 && (!hasFound || find(-1, text + sign, false) >= 0);
}

int Type(char16_t character, int current, const FindRow& find) {
    if (character < u' ') {
        return -1;
    }
    if (character == u' ' && !IsSought(character, find)) {
        Forget();  // it has done its work, and that was the end of the search
        return -1;
    }
    if (!IsGoingOn()) {
        Forget();
    }
    lastTime = windows::TypingTime();
    text += ToLowerCase(character);
    const int after = text.size() == 1 ? current : std::max(current, 0) - 1;
    // Of "New York" and "New", the second is meant by its whole name.
    int found = find(after, text, true);
    if (found < 0) {
        found = find(after, text, false);
    }
    const bool isRepeated = text.find_first_not_of(text.front()) == text.npos;
    if (found < 0 && isRepeated) {
        found = find(current, text.substr(0, 1), false);
    }
    hasFound = found >= 0;
    return found;
}

}  // namespace type_ahead

}  // namespace controls
