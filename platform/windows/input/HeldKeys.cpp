#include "platform/windows/input/HeldKeys.h"

#include <algorithm>
#include <array>
#include <optional>

#include "platform/windows/input/KeyInput.h"
#include "platform/windows/input/VirtualKeys.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/tree/Window.h"

namespace windows {

namespace {

struct Press {
    HWND aim;
    KeyStage stage = KeyStage::Menus;  ///< how far it got
};

/// By key. One that went down in another program isn't there.
std::array<std::optional<Press>, 256> presses{};

std::optional<Press>& Last(WPARAM key) {
    return presses[key & 0xFF];
}

bool IsKeyDown(const MSG& message) {
    return message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN;
}

/// To the next field, row, page or window. Who holds such a key wants to get there, whatever lies between. With Alt it
/// opens or closes something.
bool LeadsOn(WPARAM key, bool isAltDown) {
    constexpr int kKeys[] = {VK_TAB, VK_LEFT, VK_RIGHT, VK_UP, VK_DOWN, VK_HOME, VK_END, VK_PRIOR, VK_NEXT, VK_F6};
    return !isAltDown && std::ranges::find(kKeys, static_cast<int>(key)) != std::end(kKeys);
}

/// What takes text may have opened an editor for it, as the cell of a table does.
bool IsEditorOf(HWND window, HWND editor) {
    return IsChild(window, editor) && (SendMessage(window, WM_GETDLGCODE, 0, 0) & DLGC_WANTCHARS) != 0;
}

/// Controls use these keys once for what they are: to tick something, to choose it, to leave.
bool WantsMoreOf(WPARAM key, HWND window) {
    const bool isForOnce = key == VK_SPACE || key == VK_RETURN || key == VK_ESCAPE;
    const LRESULT code = isForOnce ? SendMessage(window, WM_GETDLGCODE, 0, 0) : 0;
    return code == 0 || (code & (DLGC_HASSETSEL | DLGC_WANTALLKEYS)) != 0;
}

}  // namespace

bool IsSpent(WPARAM key, UINT flags) {
    return (flags & KF_REPEAT) != 0 && !LeadsOn(key, (flags & KF_ALTDOWN) != 0);
}

void NoteAim(const desktop::KeyInput& input, HWND window) {
    std::optional<Press>& press = Last(static_cast<WPARAM>(input.virtualKey));
    if (!input.pressed) {
        press.reset();
    } else if (!input.repeated) {
        press = {window};
    }
}

void NoteStage(const MSG& message, KeyStage stage) {
    if (std::optional<Press>& press = Last(message.wParam); press && IsKeyDown(message) && !IsSpent(message)) {
        press->stage = std::max(press->stage, stage);
    }
}

bool MayReach(const MSG& message, KeyStage stage) {
    const std::optional<Press>& press = Last(message.wParam);
    return !IsKeyDown(message) || !IsSpent(message) || !press || press->stage >= stage;
}

void ForgetPresses() {
    presses.fill(std::nullopt);
}

bool MayRepeatFor(const desktop::KeyInput& input, HWND window) {
    const auto key = static_cast<WPARAM>(input.virtualKey);
    std::optional<Press>& press = Last(key);
    if (!input.repeated || LeadsOn(key, IsHeld(VK_MENU))) {
        return true;
    }
    if (!press || press->aim == window) {
        return WantsMoreOf(key, window);
    }
    const bool isText = !input.text.empty() && input.text.front() >= u' ';
    if (!isText || press->stage < KeyStage::Window || !IsEditorOf(press->aim, window)) {
        return false;
    }
    press->aim = window;
    return true;
}

}  // namespace windows
