#include <algorithm>
#include <array>
#include <optional>
#include <utility>

#include "platform/base/text/Characters.h"
#include "platform/base/time/Clock.h"
#include "platform/desktop/Display.h"
#include "platform/windows/input/Composition.h"
#include "platform/windows/input/HeldKeys.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/input/KeyInput.h"
#include "platform/windows/input/Pointer.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/queue/PostedInput.h"
#include "platform/windows/tree/WindowData.h"

namespace windows {

namespace {

constexpr BYTE kHeld = 0x80;

std::array<BYTE, 256> keyStates{};
std::array<bool, 256> pressedSinceAsked{};
/// A tap of Alt opens menus; Alt with another key, a button of the mouse or its wheel does not.
bool altAlone = false;

/// What the key message taken last types. That can be nothing: an accent waits for its letter.
struct TypedText {
    MSG message;
    std::u16string text;
};
std::optional<TypedText> typed;

/// Who gets what is typed. A window that is disabled, be it by one around it, keeps the keyboard and is told nothing:
/// what lies around that is, so that Tab and shortcuts lead on.
HWND KeyTarget() {
    const HWND focus = GetFocus();
    HWND target = focus ? focus : GetActiveWindow();
    for (const Window* step = Find(target); step; step = step->parent) {
        if (step->style & WS_DISABLED) {
            target = step->IsTopLevel() ? nullptr : step->parent->handle;
        }
    }
    return target;
}

bool IsSystemKey(const desktop::KeyInput& input) {
    const bool control = IsHeld(VK_CONTROL);
    if (input.virtualKey == VK_MENU) {
        return input.pressed ? !control : altAlone;
    }
    return input.virtualKey == VK_F10 || (IsHeld(VK_MENU) && !control);
}

}  // namespace

bool IsHeld(int virtualKey) {
    return keyStates[static_cast<std::size_t>(virtualKey & 0xFF)] == kHeld;
}

void NoteHeld(int virtualKey, bool held) {
    const auto key = static_cast<std::size_t>(virtualKey & 0xFF);
    keyStates[key] = held ? kHeld : BYTE{0};
    pressedSinceAsked[key] |= held;
    altAlone = altAlone && (!held || virtualKey == VK_MENU);
}

void NoteUseOfAlt() {
    altAlone = false;
}

bool Aim(const desktop::KeyInput& input, MSG& message) {
    message.hwnd = KeyTarget();
    if (!message.hwnd || (input.pressed && !MayRepeatFor(input, message.hwnd))) {
        NoteHeld(input.virtualKey, input.pressed);
        NoteAim(input, nullptr);
        return false;
    }
    message.pt = desktop::Display::Instance().LastPointer();
    const bool system = IsSystemKey(input) || !GetFocus();
    message.message = input.pressed ? (system ? WM_SYSKEYDOWN : WM_KEYDOWN) : (system ? WM_SYSKEYUP : WM_KEYUP);
    message.wParam = static_cast<WPARAM>(input.virtualKey);
    const bool altHeld = input.virtualKey == VK_MENU ? input.pressed : IsHeld(VK_MENU);
    const UINT flags = input.scanCode | (input.extended ? KF_EXTENDED : 0) | (altHeld ? KF_ALTDOWN : 0) |
                       (input.repeated || !input.pressed ? KF_REPEAT : 0) | (input.pressed ? 0 : KF_UP);
    message.lParam = MAKELPARAM(1, flags);
    return true;
}

bool Deliver(const desktop::KeyInput& input, const MSG& message) {
    NoteHeld(input.virtualKey, input.pressed);
    if (input.virtualKey == VK_ESCAPE && input.pressed && CancelPress()) {
        NoteAim(input, nullptr);
        return false;
    }
    NoteAim(input, message.hwnd);
    if (input.virtualKey == VK_MENU) {
        altAlone = input.pressed && HeldButtons() == 0;
    }
    typed.reset();
    if (input.pressed) {
        typed = {message, input.text};
    }
    // The platform itself turns these two keys into messages, whatever the focused window does with the keys.
    if (input.virtualKey == VK_F1 && message.message == WM_KEYDOWN && !input.repeated) {
        PostMessage(message.hwnd, kHelpKeyMessage, 0, 0);
    } else if (input.virtualKey == VK_APPS && message.message == WM_KEYUP) {
        PostMessage(message.hwnd, WM_CONTEXTMENU, reinterpret_cast<WPARAM>(message.hwnd), -1);
    }
    return true;
}

std::u16string LettersMeantBy(WCHAR typedCharacter) {
    constexpr WCHAR kBehindLatin = 0x0370;
    std::u16string letters = CapitalsMeantBy(typedCharacter);
    // Keyboards of other scripts have signs, too, where Latin ones have letters. What Alt Gr types means itself, and
    // what Ctrl types is a command.
    const bool isSign = typedCharacter > u' ' && !IsCharAlpha(typedCharacter);
    const bool isOfOtherScript = typedCharacter >= kBehindLatin || isSign;
    if (IsHeld(VK_RMENU) || !typed || typed->text != std::u16string(1, typedCharacter)) {
        return letters;
    }
    const WPARAM key = typed->message.wParam;
    // French and Czech keyboards have digits only with Shift, and the files of a menu are numbered.
    const bool isDigit = key >= '0' && key <= '9' && key != typedCharacter && !IsHeld(VK_SHIFT);
    if (isDigit || (isOfOtherScript && key >= 'A' && key <= 'Z')) {
        letters += static_cast<WCHAR>(key);
    }
    return letters;
}

WCHAR CharacterTypedBy(UINT virtualKey) {
    return typed && typed->message.wParam == virtualKey && typed->text.size() == 1 ? typed->text.front() : WCHAR{0};
}

std::u16string DeliverCharacter(const std::u16string& text, DWORD time) {
    constexpr char16_t kPairs = 0xD800;
    const std::size_t count = (text.front() & 0xFC00) == kPairs ? 2 : 1;
    NoteFinishedCharacter();
    if (const HWND target = KeyTarget()) {
        for (const char16_t unit : text.substr(0, count)) {
            Post({target, WM_CHAR, unit, 1, time, {}});
        }
    }
    return text.size() > count ? text.substr(count) : std::u16string();
}

bool EditsText(WPARAM key) {
    constexpr int kKeys[] = {VK_LEFT, VK_RIGHT, VK_HOME, VK_END,    'A',       'C',    'V',
                             'X',     'Y',      'Z',     VK_INSERT, VK_DELETE, VK_BACK};
    return std::ranges::find(kKeys, static_cast<int>(key)) != std::end(kKeys);
}

void ReleaseAllKeys() {
    keyStates.fill(0);
    altAlone = false;
    ForgetPresses();
}

}  // namespace windows

using namespace windows;

BOOL TranslateMessage(const MSG* message) {
    if (message->message != WM_KEYDOWN && message->message != WM_SYSKEYDOWN) {
        return message->message == WM_KEYUP || message->message == WM_SYSKEYUP;
    }
    if (!MayReach(*message, KeyStage::Window)) {
        return FALSE;
    }
    std::u16string text;
    DWORD time = GetTickCount();
    if (typed && typed->message.time == message->time && typed->message.wParam == message->wParam &&
        typed->message.lParam == message->lParam) {
        text = typed->text;
        time = message->time;
    } else {
        // Made up by a program.
        std::array<BYTE, 256> keys = keyStates;
        keys[VK_CAPITAL] = static_cast<BYTE>(GetKeyState(VK_CAPITAL) & 1);
        WCHAR buffer[4];
        const int count = ToUnicodeEx(static_cast<UINT>(message->wParam), 0, keys.data(), buffer, 4, 0, nullptr);
        text.assign(buffer, static_cast<std::size_t>(count));
    }
    for (const char16_t unit : text) {
        const UINT character = message->message == WM_KEYDOWN ? WM_CHAR : WM_SYSCHAR;
        Post({message->hwnd, character, unit, message->lParam, time, {}});
    }
    return TRUE;
}

SHORT GetKeyState(int key) {
    return static_cast<SHORT>((IsHeld(key) ? 0xFF80 : 0) | (desktop::Display::Instance().IsKeyLocked(key) ? 1 : 0));
}

SHORT GetAsyncKeyState(int key) {
    const bool pressedBefore = std::exchange(pressedSinceAsked[static_cast<std::size_t>(key & 0xFF)], false);
    return static_cast<SHORT>((desktop::Display::Instance().IsKeyDown(key) ? 0x8000 : 0) | (pressedBefore ? 1 : 0));
}
