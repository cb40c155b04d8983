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

const desktop::KeyInput* KeyOf(const Input& input) {
    return std::get_if<desktop::KeyInput>(&input.event.detail);
}

/// They do nothing by themselves, and go on to count for other keys.
bool IsModifier(const desktop::KeyInput& key) {
    constexpr int kModifiers[] = {VK_SHIFT, VK_CONTROL, VK_MENU, VK_RMENU, VK_CAPITAL};
    return std::ranges::find(kModifiers, key.virtualKey) != std::end(kModifiers);
}

bool IsCharacter(const desktop::KeyInput& key) {
    return !key.text.empty() && key.text.front() >= u' ';
}

LRESULT CodeOfFocus() {
    return SendMessage(GetFocus(), WM_GETDLGCODE, 0, 0);
}

}  // namespace

bool EndsPause(const desktop::Event& event) {
    /// Long for somebody who types, and short for somebody who reads.
    constexpr int kPause = 500;
    static DWORD lastPress = 0;
    const auto* const key = std::get_if<desktop::KeyInput>(&event.detail);
    const bool isPress = key && key->pressed && !IsModifier(*key);
    return isPress && static_cast<int>(event.time - std::exchange(lastPress, event.time)) >= kPause && !key->repeated;
}

Interruption::Interruption(DWORD milliseconds) : milliseconds_(milliseconds), typedInto_(GetFocus()) {}

Interruption::~Interruption() {
    current = current == this ? outer_ : current;
    if (lastAnswer_ != 0 && IsKeyHandled()) {
        // It has closed the dialog, perhaps with Alt, which is still down then.
        std::erase_if(typed_, [this, withAlt = IsHeld(VK_MENU)](const auto& typed) {
            const desktop::KeyInput& key = *KeyOf(typed.second);
            return IsModifier(key) ? withAlt && key.virtualKey == VK_MENU : typed.first >= lastAnswer_;
        });
        NoteHeld(VK_MENU, false);
    }
    if (current && !current->isAnswering_) {
        current->typed_.merge(typed_);  // the user hasn't seen that one either
    }
    // Enter or Escape alone was an answer that came too soon. Before a word they belong to the text.
    const auto isText = [](const auto& typed) { return IsCharacter(*KeyOf(typed.second)); };
    // A document's window may say nothing of what it takes. A button does.
    const LRESULT code = CodeOfFocus();
    if (typedInto_ && typedInto_ == GetFocus() && (code == 0 || (code & DLGC_WANTCHARS)) &&
        std::ranges::any_of(typed_, isText)) {
        for (auto& [number, input] : typed_) {
            input.window = GetActiveWindow();
            ReturnInput(input);
        }
    }
}

void Interruption::Begin() {
    outer_ = std::exchange(current, this);
    lastBefore_ = CountInput();
    time_ = GetTickCount();
    pointer_ = desktop::Display::Instance().LastPointer();
}

bool Interruption::IsAnswer(const Input& input) const {
    const auto* const mouse = std::get_if<desktop::MouseInput>(&input.event.detail);
    const bool isMeant =
        mouse ? CPoint(mouse->global) != pointer_ || input.event.time - time_ >= milliseconds_ : input.endsPause;
    return isAnswering_ || (isMeant && input.number > lastBefore_);
}

bool Interruption::Withhold(const Input& input) {
    const desktop::KeyInput* const key = KeyOf(input);
    const auto* const mouse = std::get_if<desktop::MouseInput>(&input.event.detail);
    const bool isPress = key ? key->pressed && !IsModifier(*key) : mouse && mouse->pressed;
    if (!current) {
        return isPress && input.window && input.window != GetActiveWindow();
    }
    const bool isAnswer = current->IsAnswer(input);
    if (isPress && isAnswer) {
        // A single character may be the first one of a word.
        current->isAnswering_ |= !key || !IsCharacter(*key) || (CodeOfFocus() & DLGC_HASSETSEL);
        current->lastAnswer_ = input.number;
    }
    if (key && (!current->isAnswering_ || IsModifier(*key))) {
        current->typed_.try_emplace(input.number, input);
    }
    return isPress && !isAnswer;
}

}  // namespace windows
