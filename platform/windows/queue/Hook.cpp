#include "platform/windows/queue/Hook.h"

#include <vector>

#include "platform/base/system/ScopedValue.h"
#include "platform/windows/queue/HookChain.h"
#include "platform/windows/queue/Life.h"
#include "platform/windows/queue/MessageLoop.h"

namespace windows {

namespace {

struct InstalledHook {
    UINT_PTR number;  // grows with each installation, serves as the handle
    int kind;
    HOOKPROC procedure;
};

/// Oldest first.
std::vector<InstalledHook>& Hooks() {
    static std::vector<InstalledHook> hooks;
    return hooks;
}

/// The hook whose procedure runs now. Kept apart from the list, because a hook may remove itself and then still pass
/// the call on.
InstalledHook running{};

/// Calls the youngest hook of the kind that is older than the given number.
LRESULT CallOlder(int kind, UINT_PTR number, int code, WPARAM wParam, LPARAM lParam) {
    const auto& hooks = Hooks();
    for (auto hook = hooks.rbegin(); hook != hooks.rend(); ++hook) {
        if (hook->kind == kind && hook->number < number) {
            const HandlerScope handler;
            const ScopedValue scope(running, *hook);
            return running.procedure(code, wParam, lParam);
        }
    }
    return 0;
}

}  // namespace

LRESULT RunHooks(int kind, int code, WPARAM wParam, LPARAM lParam) {
    return Hooks().empty() ? 0 : CallOlder(kind, UINTPTR_MAX, code, wParam, lParam);
}

}  // namespace windows

using namespace windows;

HHOOK SetWindowsHookEx(int kind, HOOKPROC procedure, HINSTANCE, DWORD) {
    static UINT_PTR last = 0;
    if (!procedure) {
        return nullptr;
    }
    Hooks().push_back({++last, kind, procedure});
    return reinterpret_cast<HHOOK>(last);
}

BOOL UnhookWindowsHookEx(HHOOK hook) {
    return std::erase_if(Hooks(), [&](const InstalledHook& installed) {
               return installed.number == reinterpret_cast<UINT_PTR>(hook);
           }) > 0;
}

LRESULT CallNextHookEx(HHOOK, int code, WPARAM wParam, LPARAM lParam) {
    return running.procedure ? CallOlder(running.kind, running.number, code, wParam, lParam) : 0;
}

BOOL CallMsgFilter(MSG* message, int code) {
    return RunHooks(WH_MSGFILTER, code, 0, reinterpret_cast<LPARAM>(message)) != 0;
}
