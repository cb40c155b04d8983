#include "platform/windows/input/Interruption.h"

#include <algorithm>
#include <utility>

#include "platform/base/Geometry.h"
#include "platform/base/time/Clock.h"
#include "platform/desktop/Display.h"
#include "platform/windows/input/CaretPainting.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/input/KeyInput.h"
#include "platform/windows/input/TypingTime.h"
#include "platform/windows/input/VirtualKeys.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/queue/PostedInput.h"
#include "platform/windows/tree/Window.h"

namespace windows {

namespace {

Interruption* current = nullptr;         // the latest one
std::map<std::uint64_t, Input> waiting;  // what was typed for windows that aren't active yet

/// Long for somebody who types, and short for somebody who reads.
constexpr int kPause = 500;

const desktop::KeyInput* KeyOf(const Input& input) {
    return std::get_if<desktop::KeyInput>(&input.event.detail);
}

/// They do nothing by themselves, and go on to count for other keys.
bool IsModifier(const desktop::KeyInput& key) {
    constexpr int kModifiers[] = {VK_SHIFT, VK_CONTROL, VK_MENU, VK_RMENU, VK_CAPITAL};
    return std::ranges::find(kModifiers, key.virtualKey) != std::end(kModifiers);
}

/// A letter or the like, also one that an input method has made, as from an accent.
bool IsText(const Input& input) {
    const desktop::KeyInput* const key = KeyOf(input);
    return key ? !key->text.empty() && key->text.front() >= u' '
               : std::holds_alternative<desktop::TextCommitted>(input.event.detail);
}

/// For what the user sees, as a click and a menu's key are. What he types then isn't for the former text any more.
bool LeadsElsewhere(const Input& input) {
    const desktop::KeyInput* const key = KeyOf(input);
    const bool isCommand = key && (key->virtualKey == VK_ESCAPE || std::ranges::count(input.modifiers, VK_MENU) != 0);
    return key ? key->pressed && isCommand : !IsText(input);
}

/// As it was pressed: Shift+Tab leads back.
void GiveBack(const Input& input) {
    const auto giveModifiers = [&input](bool pressed) {
        for (const int key : input.modifiers) {
            const desktop::KeyInput modifier{key, 0, false, pressed, false, {}};
            ReturnInput({input.number, {input.event.window, input.event.time, modifier}});
        }
    };
    // Each comes before the one that has the same number.
    giveModifiers(false);
    ReturnInput(input);
    giveModifiers(true);
}

/// One Enter ends what was typed. Who presses it again and again has seen the dialog.
void DropAnswers(std::map<std::uint64_t, Input>& typed) {
    int count = 0;
    auto first = typed.end();
    for (auto place = typed.end(); place != typed.begin();) {
        const desktop::KeyInput* const key = KeyOf((--place)->second);
        if (!key || (key->pressed && key->virtualKey != VK_RETURN)) {
            break;
        }
        count += key->pressed;
        first = key->pressed ? place : first;
    }
    if (count > 1) {
        typed.erase(first, typed.end());
    }
}

LRESULT CodeOfFocus() {
    return SendMessage(GetFocus(), WM_GETDLGCODE, 0, 0);
}

/// A document's window may say nothing of what it takes. A button does.
bool IsInText() {
    const LRESULT code = CodeOfFocus();
    return code == 0 || (code & DLGC_WANTCHARS);
}

/// A window that comes soon after it may be the answer.
bool IsCommand(const MSG& message) {
    const WPARAM key = message.wParam;
    const bool isClick = (message.message > WM_MOUSEMOVE && message.message <= WM_MOUSELAST) ||
                         (message.message > WM_NCMOUSEMOVE && message.message <= WM_NCXBUTTONDBLCLK);
    return isClick || message.message == WM_SYSKEYDOWN ||
           (message.message == WM_KEYDOWN &&
            (key == VK_RETURN || key == VK_ESCAPE || IsHeld(VK_CONTROL) || (key >= VK_F1 && key <= VK_F24)));
}

/// Until then the user is taken to be typing. 0: he isn't.
ULONGLONG endOfTyping = 0;

}  // namespace

bool EndsPause(const desktop::Event& event) {
    static DWORD lastTime = 0;
    const auto* const key = std::get_if<desktop::KeyInput>(&event.detail);
    // An input method may leave no more of a key than its release.
    const bool isTyping = key ? !IsModifier(*key) : std::holds_alternative<desktop::TextCommitted>(event.detail);
    return isTyping && static_cast<int>(event.time - std::exchange(lastTime, event.time)) >= kPause &&
           !(key && (key->repeated || !key->pressed));
}

void NoteTyping(const MSG& message) {
    const ULONGLONG now = GetTickCount64();
    const bool isForMenu = GetCapture() != nullptr;
    if (message.message == WM_CHAR && message.wParam >= u' ' && !isForMenu) {
        endOfTyping = now + kPause;
    } else if (IsCommand(message) || (message.message == WM_TIMER && now >= endOfTyping)) {
        endOfTyping = 0;
    }
}

bool IsTypingInterrupted() {
    return IsInTimer() && endOfTyping != 0 && IsInText();
}

Interruption::Interruption(DWORD milliseconds)
    : milliseconds_(static_cast<int>(milliseconds)), typedInto_(GetFocus()) {}

Interruption::~Interruption() {
    current = current == this ? outer_ : current;
    ShowCaretToInputMethod();
    if (lastAnswer_ != 0 && IsKeyHandled()) {
        // It has closed the dialog, perhaps with Alt, which is still down then.
        typed_.erase(typed_.lower_bound(lastAnswer_), typed_.end());
        NoteHeld(VK_MENU, false);
    }
    if (current && !current->isAnswering_) {
        current->typed_.merge(typed_);  // the user hasn't seen that one either
    }
    const auto leadsElsewhere = [](const auto& typed) { return LeadsElsewhere(typed.second); };
    typed_.erase(std::ranges::find_if(typed_, leadsElsewhere), typed_.end());
    DropAnswers(typed_);
    if (typedInto_ && typedInto_ == GetFocus() && IsInText()) {
        for (auto& [number, input] : typed_) {
            input.window = GetActiveWindow();
            waiting.emplace(number, input);
        }
    }
}

void Interruption::Begin(HWND dialog) {
    if (current != this) {
        outer_ = std::exchange(current, this);
    }
    dialog_ = dialog;
    lastBefore_ = CountInput();
    time_ = GetTickCount();
    pointer_ = desktop::Display::Instance().LastPointer();
    ShowCaretToInputMethod();
}

bool Interruption::IsTypedOn() {
    return current && !current->isAnswering_;
}

bool Interruption::IsAnswer(const Input& input) const {
    const auto* const mouse = std::get_if<desktop::MouseInput>(&input.event.detail);
    const bool isMeant =
        mouse ? CPoint(mouse->global) != pointer_ || static_cast<int>(input.event.time - time_) >= milliseconds_
              : input.endsPause;
    return isAnswering_ || (isMeant && input.number > lastBefore_);
}

void Interruption::ReturnTyped() {
    std::erase_if(waiting, [](const auto& typed) {
        const Input& input = typed.second;
        const bool isBack = input.window == GetActiveWindow();
        if (isBack) {
            GiveBack(input);
        }
        return isBack || !IsWindow(input.window);
    });
}

bool Interruption::Withhold(const Input& input) {
    const desktop::KeyInput* const key = KeyOf(input);
    const auto* const mouse = std::get_if<desktop::MouseInput>(&input.event.detail);
    const bool isPress = key ? key->pressed && !IsModifier(*key) : mouse ? mouse->pressed : IsText(input);
    if (!current || current->dialog_ != GetActiveWindow()) {
        const bool isForOther = input.window && input.window != GetActiveWindow();
        if (isForOther) {
            waiting.emplace(input.number, input);  // another dialog has come since
        }
        return isForOther;
    }
    const bool isAnswer = current->IsAnswer(input);
    if (isPress && isAnswer && (!mouse || input.event.window == GetActiveWindow())) {
        // A single character may be the first one of a word.
        current->isAnswering_ |= !IsText(input) || (CodeOfFocus() & DLGC_HASSETSEL);
        current->lastAnswer_ = input.number;
    }
    if (!current->isAnswering_ && (isPress || (key && !IsModifier(*key)))) {
        Input& typed = current->typed_.try_emplace(input.number, input).first->second;
        typed.modifiers.clear();
        for (const int modifier : {VK_SHIFT, VK_CONTROL, VK_MENU}) {
            if (isPress && IsHeld(modifier)) {
                typed.modifiers.push_back(modifier);
            }
        }
    }
    return isPress && !isAnswer;
}

}  // namespace windows
