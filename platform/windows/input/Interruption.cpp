#include "platform/windows/input/Interruption.h"

#include <algorithm>
#include <utility>

#include "platform/base/Geometry.h"
#include "platform/base/time/Clock.h"
#include "platform/desktop/Display.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/input/KeyInput.h"
#include "platform/windows/input/TypingTime.h"
#include "platform/windows/input/VirtualKeys.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/queue/PostedInput.h"

namespace windows {

namespace {

Interruption* current = nullptr;  // the latest one

/// What was typed meanwhile is for the window that was active, and for no other dialog that comes before it.
struct {
    std::uint64_t last = 0;
    HWND window = nullptr;
} returned;

/// They do nothing by themselves, and go on to count for other keys.
bool IsModifier(const desktop::KeyInput& key) {
    return key.virtualKey == VK_SHIFT || key.virtualKey == VK_CONTROL || key.virtualKey == VK_MENU;
}

bool IsCharacter(const desktop::KeyInput& key) {
    return !key.text.empty() && key.text.front() >= u' ' && !IsHeld(VK_CONTROL) && !IsHeld(VK_MENU);
}

/// Enter or Escape alone was an answer that came too soon. Before a word they belong to the text.
bool IsText(const Input& input) {
    const std::u16string& text = std::get<desktop::KeyInput>(input.event.detail).text;
    return !text.empty() && text.front() >= u' ';
}

LRESULT CodeOfFocus() {
    return SendMessage(GetFocus(), WM_GETDLGCODE, 0, 0);
}

}  // namespace

Interruption::Interruption() : outer_(std::exchange(current, this)), typedInto_(GetFocus()) {}

Interruption::~Interruption() {
    current = outer_;
    if (character_ != 0 && IsKeyHandled()) {
        // It has closed the dialog.
        std::erase_if(typed_, [this](const Input& input) {
            return input.number >= character_ && !IsModifier(std::get<desktop::KeyInput>(input.event.detail));
        });
    }
    if (std::ranges::none_of(typed_, IsText)) {
        typed_.clear();
    }
    // A document's window may say nothing of what it takes. A button does.
    const LRESULT code = CodeOfFocus();
    if (typedInto_ && typedInto_ == GetFocus() && (code == 0 || (code & DLGC_WANTCHARS))) {
        returned = {typed_.empty() ? 0 : typed_.back().number, GetActiveWindow()};
        ReturnInput(typed_);
    }
}

void Interruption::Begin(DWORD milliseconds) {
    current->lastBefore_ = CountInput();
    current->end_ = GetTickCount() + milliseconds;
    current->milliseconds_ = milliseconds;
    current->pointer_ = desktop::Display::Instance().LastPointer();
    current->hasBegun_ = true;
}

bool Interruption::Ignores(const Input& input) {
    /// Long for somebody who types, and short for somebody who reads.
    constexpr int kPause = 500;
    static std::uint64_t lastAsked = 0;
    static DWORD lastPress = 0;
    if (const auto* const mouse = std::get_if<desktop::MouseInput>(&input.event.detail)) {
        return mouse->pressed && current && current->hasBegun_ && current->IgnoresMouse(input, *mouse);
    }
    const auto* const key = std::get_if<desktop::KeyInput>(&input.event.detail);
    if (key && input.number <= returned.last && GetActiveWindow() != returned.window) {
        if (current) {
            current->typed_.push_back(input);
        }
        return true;
    }
    if (!key || input.number <= lastAsked) {
        return false;  // somebody has only looked at it before
    }
    lastAsked = input.number;
    const bool isPress = key->pressed && !IsModifier(*key);
    const DWORD former = isPress ? std::exchange(lastPress, input.event.time) : lastPress;
    const bool isAfterPause = static_cast<int>(input.event.time - former) >= kPause;
    return current && current->hasBegun_ && current->IgnoresKey(input, *key, isAfterPause) && isPress;
}

bool Interruption::IgnoresKey(const Input& input, const desktop::KeyInput& key, bool isAfterPause) {
    const bool isCharacter = key.pressed && IsCharacter(key);
    const bool isForDialog = isAnswering_ || (isAfterPause && !key.repeated && input.number > lastBefore_);
    if (isForDialog && key.pressed && !IsModifier(key)) {
        // A single character may be the first one of a word.
        isAnswering_ = isAnswering_ || !isCharacter || (CodeOfFocus() & DLGC_HASSETSEL);
        character_ = isAnswering_ ? 0 : input.number;
    }
    if (((key.pressed && !key.repeated) || !typed_.empty()) && (!isAnswering_ || IsModifier(key))) {
        typed_.push_back(input);
    }
    return !isForDialog;
}

bool Interruption::IgnoresMouse(const Input& input, const desktop::MouseInput& mouse) {
    const DWORD left = end_ - input.event.time;
    const bool isSoon = left > 0 && left <= milliseconds_;
    const bool hasMoved = CPoint(mouse.global) != pointer_;
    isAnswering_ = isAnswering_ || (input.number > lastBefore_ && (hasMoved || !isSoon));
    return !isAnswering_;
}

}  // namespace windows
