#include "platform/windows/input/Interruption.h"

#include <algorithm>
#include <ranges>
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

Interruption* current = nullptr;  // the latest one

/// Long for somebody who types, and short for somebody who reads.
constexpr int kPause = 500;

const desktop::KeyInput* KeyOf(const Input& input) {
    return std::get_if<desktop::KeyInput>(&input.event.detail);
}

const desktop::MouseInput* MouseOf(const Input& input) {
    return std::get_if<desktop::MouseInput>(&input.event.detail);
}

/// They do nothing by themselves, and go on to count for other keys.
bool IsModifier(const desktop::KeyInput& key) {
    constexpr int kModifiers[] = {VK_SHIFT, VK_CONTROL, VK_MENU, VK_RMENU, VK_CAPITAL};
    return std::ranges::find(kModifiers, key.virtualKey) != std::end(kModifiers);
}

/// A letter or the like, also one that an input method has made, as from an accent. Backspace is for a text, too.
bool IsText(const Input& input) {
    const desktop::KeyInput* const key = KeyOf(input);
    return key ? !key->text.empty() && (key->text.front() >= u' ' || key->virtualKey == VK_BACK)
               : std::holds_alternative<desktop::TextCommitted>(input.event.detail);
}

bool IsPress(const Input& input) {
    const desktop::KeyInput* const key = KeyOf(input);
    return key ? key->pressed && !IsModifier(*key) : MouseOf(input) ? MouseOf(input)->pressed : IsText(input);
}

/// One Enter ends what was typed. Who presses it again and again has seen the dialog.
void DropAnswers(std::vector<Input>& typed) {
    const auto isOther = [](const Input& input) {
        return IsPress(input) && !(KeyOf(input) && KeyOf(input)->virtualKey == VK_RETURN);
    };
    const auto last = std::ranges::find_if(typed | std::views::reverse, isOther).base();
    if (std::count_if(last, typed.end(), IsPress) > 1) {
        typed.erase(std::find_if(last, typed.end(), IsPress), typed.end());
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

/// Enter ends a line, or by what is around the text a cell or a label, and the user types on.
bool IsForText(const MSG& enter) {
    const auto wantsIt = [&enter](HWND window) {
        const auto details = reinterpret_cast<LPARAM>(&enter);
        return (SendMessage(window, WM_GETDLGCODE, enter.wParam, details) & DLGC_WANTMESSAGE) != 0;
    };
    return wantsIt(enter.hwnd) || wantsIt(GetParent(enter.hwnd));
}

/// A window that comes soon after it may be the answer.
bool IsCommand(const MSG& message) {
    const WPARAM key = message.wParam;
    const bool isClick = (message.message > WM_MOUSEMOVE && message.message <= WM_MOUSELAST) ||
                         (message.message > WM_NCMOUSEMOVE && message.message <= WM_NCXBUTTONDBLCLK);
    return isClick || (message.message == WM_KEYDOWN &&
                       (key == VK_ESCAPE || IsHeld(VK_CONTROL) || (key >= VK_F1 && key <= VK_F24) ||
                        (key == VK_RETURN && !IsForText(message))));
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
    if (IsCommand(message) || (message.message == WM_TIMER && now >= endOfTyping)) {
        endOfTyping = 0;
    } else if (message.message == WM_KEYDOWN || (message.message == WM_CHAR && message.wParam >= u' ')) {
        endOfTyping = now + kPause;
    }
}

bool IsTypingInterrupted() {
    return IsInTimer() && endOfTyping != 0 && IsInText();
}

Interruption::Interruption() : typedInto_(GetFocus()), outer_(std::exchange(current, this)) {}

Interruption::~Interruption() {
    current = outer_;
    if (lastAnswer_ != 0 && IsKeyHandled()) {
        // It has closed the dialog, perhaps with Alt, which is still down then.
        std::erase_if(typed_, [this](const Input& input) { return input.number >= lastAnswer_; });
        NoteHeld(VK_MENU, false);
    }
    DropAnswers(typed_);
    if (current && !current->isAnswering_) {
        // The user hasn't seen that one either.
        current->typed_.insert(current->typed_.end(), typed_.begin(), typed_.end());
    } else if (typedInto_ && typedInto_ == GetFocus() && IsInText()) {
        for (Input& input : typed_) {
            input.window = GetActiveWindow();
            ReturnInput(input);
        }
    }
}

void Interruption::Begin(HWND dialog) {
    dialog_ = dialog;
    lastBefore_ = CountInput();
    time_ = GetTickCount();
    pointer_ = desktop::Display::Instance().LastPointer();
    ShowCaretToInputMethod();
}

bool Interruption::IsTypedOn() {
    return current && !current->isAnswering_;
}

bool Interruption::Withhold(const Input& input) {
    return current && current->dialog_ == GetActiveWindow() && IsPress(input) && !current->IsAnswer(input);
}

bool Interruption::IsAnswer(const Input& input) {
    // Many people double-click buttons.
    constexpr int kSecondClick = 250;
    const desktop::MouseInput* const mouse = MouseOf(input);
    const bool isMeant =
        mouse ? CPoint(mouse->global) != pointer_ || static_cast<int>(input.event.time - time_) >= kSecondClick
              : input.endsPause;
    const bool isAnswer = isAnswering_ || (isMeant && input.number > lastBefore_);
    if (isAnswer && (!mouse || input.event.window == dialog_)) {
        // A single character may be the first one of a word.
        isAnswering_ |= !IsText(input) || (CodeOfFocus() & DLGC_HASSETSEL);
        lastAnswer_ = input.number;
    }
    if (!isAnswering_) {
        Keep(input);
    }
    return isAnswer;
}

void Interruption::Keep(const Input& press) {
    const desktop::KeyInput* const key = KeyOf(press);
    // A click and a menu's key are for what the user sees.
    hasLeftText_ |= MouseOf(press) || (key && key->virtualKey == VK_ESCAPE) || IsHeld(VK_MENU);
    if (hasLeftText_ || (!typed_.empty() && typed_.back().number >= press.number)) {
        return;
    }
    const auto keep = [&](const desktop::EventDetail& detail) {
        typed_.push_back({press.number, {press.event.window, press.event.time, detail}});
    };
    const auto keepModifiers = [&](bool pressed) {
        for (const int modifier : {VK_SHIFT, VK_CONTROL}) {
            if (IsHeld(modifier)) {
                keep(desktop::KeyInput{modifier, 0, false, pressed, false, {}});
            }
        }
    };
    // As it was pressed: Shift+Tab leads back.
    keepModifiers(true);
    keep(press.event.detail);
    if (key) {
        keep(desktop::KeyInput{key->virtualKey, key->scanCode, key->extended, false, false, {}});
    }
    keepModifiers(false);
}

}  // namespace windows
