#include "platform/desktop/qt/EventQueue.h"

#include <algorithm>
#include <chrono>

#include "platform/desktop/qt/KeyMap.h"

namespace desktop {

namespace {

int virtualKeyOf(MouseButton button) {
    switch (button) {
        case MouseButton::Left:
            return key::LeftButton;
        case MouseButton::Right:
            return key::RightButton;
        case MouseButton::Middle:
            return key::MiddleButton;
        case MouseButton::X1:
            return key::X1Button;
        case MouseButton::X2:
            return key::X2Button;
        case MouseButton::None:
            break;
    }
    return 0;
}

/// True when the older event says nothing once the newer one is there.
bool replaces(const EventDetail& newer, const EventDetail& older) {
    if (newer.index() != older.index()) {
        return false;
    }
    if (const auto* mouse = std::get_if<MouseInput>(&newer)) {
        return mouse->button == MouseButton::None && std::get<MouseInput>(older).button == MouseButton::None;
    }
    return std::holds_alternative<GeometryChanged>(newer) || std::holds_alternative<ScreensChanged>(newer) ||
           std::holds_alternative<ThemeChanged>(newer) || std::holds_alternative<ClipboardChanged>(newer);
}

}  // namespace

DWORD EventQueue::now() {
    using namespace std::chrono;
    return static_cast<DWORD>(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}

void EventQueue::push(HWND window, EventDetail detail, DWORD time) {
    follow(detail);
    if (!events.empty() && events.back().window == window && replaces(detail, events.back().detail)) {
        events.pop_back();
    }
    events.push_back({window, time, std::move(detail)});
}

std::optional<Event> EventQueue::take() {
    if (events.empty()) {
        return std::nullopt;
    }
    Event event = std::move(events.front());
    events.pop_front();
    return event;
}

void EventQueue::forget(HWND window) {
    std::erase_if(events, [window](const Event& event) { return event.window == window; });
}

bool EventQueue::isKeyDown(int virtualKey) const {
    return downKeys[static_cast<BYTE>(virtualKey)];
}

bool EventQueue::isKeyLocked(int virtualKey) const {
    return lockedKeys[static_cast<BYTE>(virtualKey)];
}

void EventQueue::follow(const EventDetail& detail) {
    if (const auto* mouse = std::get_if<MouseInput>(&detail)) {
        lastPointer = mouse->global;
        if (mouse->button != MouseButton::None) {
            downKeys[virtualKeyOf(mouse->button)] = mouse->pressed;
        }
    } else if (const auto* key = std::get_if<KeyInput>(&detail)) {
        const auto number = static_cast<BYTE>(key->virtualKey);
        if (key->pressed && !downKeys[number]) {
            lockedKeys[number] = !lockedKeys[number];
        }
        downKeys[number] = key->pressed;
    }
}

}  // namespace desktop
