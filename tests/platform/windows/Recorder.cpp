/*
 * Creates real windows for tests and logs the messages they receive. Window procedures are plain
 * functions, so the constructor stores the live recorder in a file-level pointer, through which
 * Procedure finds its names, filter, handlers and log. Create puts a name aside, the first message
 * of the new window claims it, and WM_NCDESTROY drops it again. The free functions inject desktop
 * input with the current tick count; tests then call Pump to have it dispatched, and Take to read
 * the log.
 */
#include "tests/platform/windows/Recorder.h"

#include <algorithm>
#include <utility>

#include "platform/base/time/Clock.h"
#include "tests/hands/Keyboard.h"

namespace {

// One recorder at a time: a second one alive would take over the messages of the first one's
// windows. While this is null, recorded windows fall back to DefWindowProc.
Recorder* current = nullptr;

struct MessageName {
    UINT message;
    const char* name;
};
// The # operator takes the argument before macro expansion, so WM_SIZE yields the text "WM_SIZE"
// and not its number.
#define NAMED(message) \
    { message, #message }
// This table also decides what can be logged at all. WM_NCHITTEST is not in it, so that message
// can be handled but never shows up in Take.
constexpr MessageName kNames[] = {
    NAMED(WM_NCCREATE),
    NAMED(WM_CREATE),
    NAMED(WM_NCCALCSIZE),
    NAMED(WM_SIZE),
    NAMED(WM_MOVE),
    NAMED(WM_SHOWWINDOW),
    NAMED(WM_WINDOWPOSCHANGING),
    NAMED(WM_WINDOWPOSCHANGED),
    NAMED(WM_ACTIVATEAPP),
    NAMED(WM_NCACTIVATE),
    NAMED(WM_ACTIVATE),
    NAMED(WM_SETFOCUS),
    NAMED(WM_KILLFOCUS),
    NAMED(WM_NCPAINT),
    NAMED(WM_ERASEBKGND),
    NAMED(WM_PAINT),
    NAMED(WM_DESTROY),
    NAMED(WM_NCDESTROY),
    NAMED(WM_STYLECHANGING),
    NAMED(WM_STYLECHANGED),
    NAMED(WM_ENABLE),
    NAMED(WM_CLOSE),
    NAMED(WM_CANCELMODE),
    NAMED(WM_CAPTURECHANGED),
    NAMED(WM_MOUSEACTIVATE),
    NAMED(WM_SETCURSOR),
    NAMED(WM_MOUSEMOVE),
    NAMED(WM_LBUTTONDOWN),
    NAMED(WM_LBUTTONUP),
    NAMED(WM_LBUTTONDBLCLK),
    NAMED(WM_MOUSELEAVE),
    NAMED(WM_NCMOUSEMOVE),
    NAMED(WM_NCLBUTTONDOWN),
    NAMED(WM_NCLBUTTONUP),
    NAMED(WM_SYSCOMMAND),
    NAMED(WM_ENTERSIZEMOVE),
    NAMED(WM_EXITSIZEMOVE),
    NAMED(WM_MOVING),
    NAMED(WM_SIZING),
    NAMED(WM_KEYDOWN),
    NAMED(WM_KEYUP),
    NAMED(WM_CHAR),
    NAMED(WM_SYSKEYDOWN),
    NAMED(WM_SYSKEYUP),
    NAMED(WM_SYSCHAR),
    NAMED(WM_CONTEXTMENU),
    NAMED(WM_HELP),
    NAMED(WM_TIMER),
    NAMED(WM_MOUSEWHEEL),
    NAMED(WM_RBUTTONDOWN),
    NAMED(WM_RBUTTONUP),
    NAMED(WM_VSCROLL),
    NAMED(WM_QUERYENDSESSION),
    NAMED(WM_ENDSESSION),
};
#undef NAMED

const char* NameOf(UINT message) {
    const MessageName* found = std::ranges::find(kNames, message, &MessageName::message);
    return found == std::end(kNames) ? nullptr : found->name;
}

void Simulate(desktop::EventDetail detail) {
    desktop::Display::Instance().Simulate({nullptr, GetTickCount(), std::move(detail)});
}

}  // namespace

Recorder::Recorder() {
    current = this;
}

Recorder::~Recorder() {
    // Iterates over a copy, because DestroyWindow leads to WM_NCDESTROY, where Procedure erases
    // from names_. Children that went with their parent are still in the copy; destroying them
    // again merely fails.
    for (const auto& [window, name] : std::map(names_)) {
        DestroyWindow(window);
    }
    // Cleared after the loop, so handlers still run while the windows are destroyed, but nothing
    // reaches this object afterwards.
    current = nullptr;
    Simulate(desktop::MouseLeft{});
    // After each test the user lets go of the keys.
    for (int key = VK_BACK; key <= VK_F24; ++key) {
        // Starting at VK_BACK leaves out the mouse button codes, which lie below it.
        if (desktop::Display::Instance().IsKeyDown(key)) {
            ReleaseKey(key);
        }
    }
    // Drops what is still queued without dispatching it, so the next test does not start with this
    // one's messages.
    MSG message;
    while (PeekMessage(&message, nullptr, 0, 0, PM_REMOVE)) {
    }
}

HWND Recorder::Create(const std::string& name, const Options& options) {
    // One class per style, since the style belongs to the class: style 0 gives "RecordedA",
    // CS_DBLCLKS (8) gives "RecordedI". Registering the same name again fails, which does no harm
    // as the existing class has the same style and procedure.
    const std::u16string className = u"Recorded" + std::u16string(1, static_cast<char16_t>('A' + options.classStyle));
    WNDCLASS recorded{};
    recorded.style = options.classStyle;
    recorded.lpfnWndProc = Procedure;
    recorded.lpszClassName = className.c_str();
    recorded.hbrBackground = reinterpret_cast<HBRUSH>(UINT_PTR{COLOR_WINDOW + 1});
    RegisterClass(&recorded);
    // Must be set before CreateWindowEx, which sends the first messages before it returns the
    // handle.
    creating_ = name;
    const RECT& place = options.place;
    return CreateWindowEx(options.exStyle, className.c_str(), u"", options.style, place.left, place.top,
                          place.right - place.left, place.bottom - place.top, options.parent,
                          reinterpret_cast<HMENU>(static_cast<INT_PTR>(options.id)), nullptr, nullptr);
}

HWND Recorder::CreateChild(const std::string& name, HWND parent, const RECT& place, DWORD moreStyle) {
    return Create(name, {.style = WS_CHILD | WS_VISIBLE | moreStyle, .place = place, .parent = parent});
}

void Recorder::Handle(const std::string& name, UINT message, Handler handler) {
    handlers_[{name, message}] = std::move(handler);
}

std::vector<std::string> Recorder::Take() {
    return std::exchange(log_, {});
}

void Recorder::Pump() {
    MSG message;
    while (PeekMessage(&message, nullptr, 0, 0, PM_REMOVE)) {
        TranslateMessage(&message);
        DispatchMessage(&message);
    }
}

LRESULT Recorder::Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    Recorder* recorder = current;
    if (!recorder) {
        return DefWindowProc(window, message, wParam, lParam);
    }
    // try_emplace uses creating_ just for a handle not seen before. The name is copied, as the
    // handler may destroy the window and thereby erase the entry.
    const std::string name = recorder->names_.try_emplace(window, recorder->creating_).first->second;
    // The filter concerns the log alone; handlers run for unwanted messages too.
    const bool wanted = recorder->only_.empty() || std::ranges::count(recorder->only_, message) > 0;
    if (const char* text = NameOf(message); text && wanted) {
        recorder->log_.push_back(name + ": " + text);
    }
    if (message == WM_NCDESTROY) {
        recorder->names_.erase(window);
    }
    const auto handler = recorder->handlers_.find({name, message});
    // Calls a copy of the handler, so it may be replaced through Handle while it runs.
    return handler != recorder->handlers_.end() ? Handler(handler->second)(window, wParam, lParam)
                                                : DefWindowProc(window, message, wParam, lParam);
}

void MovePointer(int x, int y) {
    Simulate(desktop::MouseInput{{x, y}, desktop::MouseButton::None, false});
}

void PressButton(int x, int y, desktop::MouseButton button) {
    Simulate(desktop::MouseInput{{x, y}, button, true});
}

void ReleaseButton(int x, int y, desktop::MouseButton button) {
    Simulate(desktop::MouseInput{{x, y}, button, false});
}

void PressKey(int key, bool repeated) {
    Simulate(hands::KeyDown(key, repeated));
}

void ReleaseKey(int key) {
    Simulate(hands::KeyUp(key));
}

COLORREF PixelAt(HWND window, int x, int y) {
    const HDC context = GetDCEx(window, nullptr, 0);  // children included
    const COLORREF color = GetPixel(context, x, y);
    ReleaseDC(window, context);
    return color;
}
