#include "platform/desktop/qt/EventQueue.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "platform/desktop/qt/KeyMap.h"
#include "platform/desktop/qt/X11.h"

namespace desktop {

namespace {

/// True when the older event says nothing once the newer one is there.
bool Replaces(const EventDetail& newer, const EventDetail& older) {
    if (newer.index() != older.index()) {
        return false;
    }
    if (const auto* mouse = std::get_if<MouseInput>(&newer)) {
        return mouse->button == MouseButton::None && std::get<MouseInput>(older).button == MouseButton::None;
    }
    return std::holds_alternative<GeometryChanged>(newer) || std::holds_alternative<ScreensChanged>(newer);
}

/// Of a key that comes again, with this pause, before it was let go. Who takes the keyboard for a moment, like a menu
/// of the desktop, may have kept the release, or nobody had it while a dialog closed: then it was pressed anew.
bool IsHeldOn(DWORD pause, bool hasRepeated) {
    constexpr DWORD kUsualPause = 1000;
    const DWORD delay = x11::IsRunning() ? x11::RepeatDelay() : 0;
    const bool isTooEarly = !hasRepeated && pause < delay * 3 / 4;
    // Twice as long as it should be: the server may be busy.
    return !isTooEarly && pause < std::max(kUsualPause, 2 * delay);
}

}  // namespace

DWORD EventQueue::Now() {
    using namespace std::chrono;
    return static_cast<DWORD>(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}

void EventQueue::Push(HWND window, EventDetail detail, DWORD time) {
    if (auto* const key = std::get_if<KeyInput>(&detail)) {
        KeepMeaning(window, *key, time);
    }
    Follow(window, detail);
    if (!events_.empty() && events_.back().window == window && Replaces(detail, events_.back().detail)) {
        events_.pop_back();
    }
    events_.push_back({window, time, std::move(detail)});
}

std::optional<Event> EventQueue::Take() {
    if (events_.empty()) {
        return std::nullopt;
    }
    Event event = std::move(events_.front());
    events_.pop_front();
    return event;
}

void EventQueue::Forget(HWND window) {
    std::erase_if(events_, [window](const Event& event) {
        const auto* mouse = std::get_if<MouseInput>(&event.detail);
        const bool counts =
            std::holds_alternative<KeyInput>(event.detail) || (mouse != nullptr && mouse->button != MouseButton::None);
        return event.window == window && !counts;
    });
}

bool EventQueue::IsKeyDown(int virtualKey) const {
    return downKeys_[static_cast<BYTE>(virtualKey)];
}

bool EventQueue::IsKeyLocked(int virtualKey) const {
    return lockedKeys_[static_cast<BYTE>(virtualKey)];
}

void EventQueue::KeepMeaning(HWND window, KeyInput& key, DWORD time) {
    if (key.scanCode == 0) {
        return;  // made up, or typed by a program
    }
    constexpr std::size_t kExtended = 0x80;
    const std::size_t place = key.scanCode | (key.extended ? kExtended : 0);
    std::optional<HeldKey>& held = heldKeys_[place];
    if (!key.pressed) {
        key.virtualKey = held ? held->meaning : key.virtualKey;
        held.reset();
        return;
    }
    if (held && held->meaning != key.virtualKey) {
        // Held on, it repeats what it means by now.
        Push(window, KeyInput{held->meaning, key.scanCode, key.extended, false, false, {}}, time);
    }
    const bool mayRepeat = held && place == lastPressed_;
    key.repeated = key.repeated || (mayRepeat && IsHeldOn(time - held->lastHeard, held->hasRepeated));
    held = {key.virtualKey, time, key.repeated};
    if (constexpr int kModifiers[] = {key::Shift, key::Control, key::Alt, key::Desktop};
        std::ranges::find(kModifiers, key.virtualKey) == std::end(kModifiers)) {
        lastPressed_ = place;
    }
}

void EventQueue::Follow(HWND window, const EventDetail& detail) {
    if (const auto* mouse = std::get_if<MouseInput>(&detail)) {
        lastPointer_ = mouse->global;
        pointerWindow_ = window;
        if (mouse->button != MouseButton::None) {
            downKeys_[VirtualKeyOf(mouse->button)] = mouse->pressed;
        }
    } else if (std::holds_alternative<MouseLeft>(detail)) {
        LosePointerOf(window);
    } else if (const auto* key = std::get_if<KeyInput>(&detail)) {
        const auto number = static_cast<BYTE>(key->virtualKey);
        if (key->pressed && !downKeys_[number]) {
            lockedKeys_[number] = !lockedKeys_[number];
        }
        downKeys_[number] = key->pressed;
    }
}

}  // namespace desktop
