#include "platform/windows/input/UsedPresses.h"

#include "platform/base/Geometry.h"
#include "platform/base/time/Clock.h"
#include "platform/desktop/Display.h"
#include "platform/windows/input/KeyInput.h"
#include "platform/windows/input/VirtualKeys.h"

namespace windows {

namespace {

/// They do nothing by themselves, and go on to count for other keys.
bool IsModifier(int virtualKey) {
    return virtualKey == VK_SHIFT || virtualKey == VK_CONTROL || virtualKey == VK_MENU;
}

}  // namespace

void UsedPresses::Add(std::uint64_t lastInput, DWORD milliseconds) {
    lastInput_ = lastInput;
    end_ = GetTickCount() + milliseconds;
    milliseconds_ = milliseconds;
    pointer_ = desktop::Display::Instance().LastPointer();
    for (std::size_t key = 0; key < heldKeys_.size(); ++key) {
        heldKeys_[key] = IsHeld(static_cast<int>(key));
    }
}

bool UsedPresses::Contains(std::uint64_t number, const desktop::Event& event) {
    const bool isEarlier = number <= lastInput_;
    if (const auto* mouse = std::get_if<desktop::MouseInput>(&event.detail)) {
        const DWORD left = end_ - event.time;
        const bool isSoon = left > 0 && left <= milliseconds_;
        const bool hasMoved = CPoint(mouse->global) != pointer_;
        return mouse->pressed && (isEarlier || (isSoon && !hasMoved));
    }
    const auto* const key = std::get_if<desktop::KeyInput>(&event.detail);
    if (!key || !key->pressed || IsModifier(key->virtualKey)) {
        return false;
    }
    const auto place = static_cast<BYTE>(key->virtualKey);
    heldKeys_[place] = isEarlier || (key->repeated && heldKeys_[place]);
    return heldKeys_[place];
}

}  // namespace windows
