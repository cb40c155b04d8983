#pragma once

#include <algorithm>
#include <functional>
#include <optional>
#include <utility>
#include <vector>

#include "platform/app/core/Wnd.h"
#include "platform/windows/accessibility/Accessible.h"
#include "platform/windows/queue/Hook.h"

// What somebody sees in an open menu, of the program or of its windows.
namespace user {

struct MenuEntry {
    CRect place;  ///< on the screen
    int steps;    ///< from the top by the Down key
};

inline std::optional<MenuEntry> FindInMenu(IAccessible& menu, const CString& name) {
    const auto numbered = [](LONG number) {
        VARIANT child;
        child.vt = VT_I4;
        child.lVal = number;
        return child;
    };
    LONG count = 0;
    menu.get_accChildCount(&count);
    for (LONG number = 1, steps = 0; number <= count; ++number) {
        VARIANT role;
        VARIANT state;
        BSTR text = nullptr;
        menu.get_accRole(numbered(number), &role);
        menu.get_accState(numbered(number), &state);
        menu.get_accName(numbered(number), &text);
        const bool isWanted = text && name == text;
        ::SysFreeString(text);
        steps += role.lVal != ROLE_SYSTEM_SEPARATOR;
        if (isWanted && !(state.lVal & STATE_SYSTEM_UNAVAILABLE)) {
            LONG left = 0;
            LONG top = 0;
            LONG width = 0;
            LONG height = 0;
            menu.accLocation(&left, &top, &width, &height, numbered(number));
            return MenuEntry{CRect(CPoint(left, top), CSize(width, height)), static_cast<int>(steps)};
        }
    }
    return std::nullopt;
}

/// Calls `read` with the first menu that opens while the object lives, once it is on the screen. Menus have a message
/// loop of their own: what is to happen in them has to be queued.
class MenuReader {
public:
    using Read = std::function<void(IAccessible&)>;
    explicit MenuReader(Read read) : read_(std::move(read)), before_(ShownWindows()) {
        current_ = this;
        // Whoever opens the menu queues some input behind that, as the menu's own loop hears of nothing else. Timers
        // stand still in tests that hold the time.
        const auto look = [](int code, WPARAM wParam, LPARAM lParam) {
            current_->Look();
            return ::CallNextHookEx(nullptr, code, wParam, lParam);
        };
        hook_ = ::SetWindowsHookEx(WH_GETMESSAGE, look, nullptr, 0);
    }
    ~MenuReader() { ::UnhookWindowsHookEx(hook_); }
    MenuReader(const MenuReader&) = delete;
    MenuReader& operator=(const MenuReader&) = delete;

private:
    static std::vector<HWND> ShownWindows() {
        std::vector<HWND> shown;
        for (HWND each = ::GetTopWindow(::GetDesktopWindow()); each; each = ::GetWindow(each, GW_HWNDNEXT)) {
            if (::IsWindowVisible(each)) {
                shown.push_back(each);
            }
        }
        return shown;
    }
    void Look() {
        for (const HWND window : ShownWindows()) {
            IAccessible* object = nullptr;
            if (!read_ || std::ranges::count(before_, window) > 0 ||
                ::AccessibleObjectFromWindow(window, OBJID_CLIENT, &object) != S_OK) {
                continue;
            }
            VARIANT self;
            self.vt = VT_I4;
            self.lVal = CHILDID_SELF;
            VARIANT role;
            if (object->get_accRole(self, &role) == S_OK && role.lVal == ROLE_SYSTEM_MENUPOPUP) {
                std::exchange(read_, nullptr)(*object);
            }
            object->Release();
        }
    }

    inline static MenuReader* current_ = nullptr;
    Read read_;
    std::vector<HWND> before_;  ///< those that were there
    HHOOK hook_;
};

}  // namespace user
