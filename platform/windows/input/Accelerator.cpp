#include "platform/windows/input/Accelerator.h"

#include <algorithm>
#include <vector>

#include "platform/base/system/HandleTable.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/menus/Menu.h"
#include "platform/windows/queue/Messages.h"

namespace {

struct AcceleratorTable {
    std::vector<ACCEL> entries;
    int holders = 1;
};

HandleTable<AcceleratorTable, HACCEL>& Table() {
    static auto& table = *new HandleTable<AcceleratorTable, HACCEL>;  // outlives static objects
    return table;
}

bool IsDown(int key) {
    return GetKeyState(key) < 0;
}

bool Matches(const ACCEL& entry, const MSG& message) {
    if (entry.key != message.wParam) {
        return false;
    }
    if (!(entry.fVirt & FVIRTKEY)) {
        // Characters carry Shift and Ctrl in themselves.
        return message.message == (entry.fVirt & FALT ? WM_SYSCHAR : WM_CHAR);
    }
    const bool isKey = message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN;
    return isKey && IsDown(VK_SHIFT) == ((entry.fVirt & FSHIFT) != 0) &&
           IsDown(VK_CONTROL) == ((entry.fVirt & FCONTROL) != 0) && IsDown(VK_MENU) == ((entry.fVirt & FALT) != 0);
}

constexpr UINT kMissing = static_cast<UINT>(-1);

/// Programs grey their items when a menu opens: a shortcut has to find them as they would be now.
void UpdateMenuWith(HWND window, WORD command) {
    const HMENU menu = GetMenu(window);
    for (int position = 0; position < GetMenuItemCount(menu); ++position) {
        const HMENU popup = GetSubMenu(menu, position);
        if (popup && GetMenuState(popup, command, MF_BYCOMMAND) != kMissing) {
            SendMessage(window, WM_INITMENU, reinterpret_cast<WPARAM>(menu), 0);
            SendMessage(window, WM_INITMENUPOPUP, reinterpret_cast<WPARAM>(popup), position);
            return;
        }
    }
}

void SendCommand(HWND window, WORD command) {
    constexpr WORD fromAccelerator = 1;
    UpdateMenuWith(window, command);
    const HMENU systemMenu = GetSystemMenu(window, FALSE);
    const UINT systemState = GetMenuState(systemMenu, command, MF_BYCOMMAND);
    const UINT state = systemState != kMissing ? systemState : GetMenuState(GetMenu(window), command, MF_BYCOMMAND);
    if (state != kMissing && (state & (MF_GRAYED | MF_DISABLED))) {
        return;
    }
    if (systemState != kMissing) {
        SendMessage(window, WM_SYSCOMMAND, command, MAKELPARAM(0, fromAccelerator));
    } else {
        SendMessage(window, WM_COMMAND, MAKEWPARAM(command, fromAccelerator), 0);
    }
}

}  // namespace

HACCEL CreateAcceleratorTable(const ACCEL* entries, int count) {
    return count > 0 ? Table().Add({{entries, entries + count}}) : nullptr;
}

BOOL HoldAcceleratorTable(HACCEL table) {
    AcceleratorTable* const found = Table().Find(table);
    return found && ++found->holders > 0;
}

BOOL DestroyAcceleratorTable(HACCEL table) {
    AcceleratorTable* const found = Table().Find(table);
    return found && --found->holders == 0 && Table().Remove(table).has_value();
}

int CopyAcceleratorTable(HACCEL table, ACCEL* entries, int room) {
    const AcceleratorTable* const found = Table().Find(table);
    if (!found) {
        return 0;
    }
    const int count = static_cast<int>(found->entries.size());
    if (!entries) {
        return count;
    }
    const int copied = std::clamp(room, 0, count);
    std::copy_n(found->entries.begin(), copied, entries);
    return copied;
}

int TranslateAccelerator(HWND window, HACCEL table, MSG* message) {
    const AcceleratorTable* const found = Table().Find(table);
    if (!found || message->message < WM_KEYFIRST || message->message > WM_KEYLAST) {
        return FALSE;
    }
    const auto entry = std::ranges::find_if(found->entries, [message](const ACCEL& e) { return Matches(e, *message); });
    if (entry == found->entries.end()) {
        return FALSE;
    }
    SendCommand(window, entry->cmd);
    return TRUE;
}
