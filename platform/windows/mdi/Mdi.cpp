#include "platform/windows/mdi/Mdi.h"

#include "platform/base/Geometry.h"
#include "platform/windows/WindowPlatform.h"
#include "platform/windows/input/Activation.h"
#include "platform/windows/mdi/MdiClient.h"
#include "platform/windows/tree/Positions.h"

using windows::MdiClient;

namespace {

constexpr WPARAM kCommandBits = 0xFFF0;

/// A maximized child's client area fills the client window; its caption and borders lie outside.
void AnswerMaximizedPlace(HWND child, MINMAXINFO& limits) {
    CRect place;
    GetClientRect(GetParent(child), &place);
    AdjustWindowRectEx(&place, static_cast<DWORD>(GetWindowLong(child, GWL_STYLE)), FALSE,
                       static_cast<DWORD>(GetWindowLong(child, GWL_EXSTYLE)));
    limits.ptMaxPosition = place.TopLeft();
    limits.ptMaxSize = {place.Width(), place.Height()};
}

void FollowChange(MdiClient& client, HWND child, UINT flags) {
    if ((flags & SWP_HIDEWINDOW) || ((flags & windows::kStateChanged) && IsIconic(child))) {
        client.ActivateAnother(child);
    } else if ((flags & windows::kStateChanged) && child == client.Active() && GetFocus() == GetParent(child)) {
        client.GiveFocusToActive();
    }
    if (flags & (SWP_SHOWWINDOW | SWP_HIDEWINDOW)) {
        client.RefreshList();
    }
    client.TellFrameOfMaximizing();
}

}  // namespace

LRESULT DefFrameProc(HWND frame, HWND clientWindow, UINT message, WPARAM wParam, LPARAM lParam) {
    const std::shared_ptr<MdiClient> client = MdiClient::Of(clientWindow);
    if (client && message == WM_SETFOCUS) {
        if (!windows::ReturnToField(frame)) {
            client->GiveFocusToActive();
        }
    } else if (client && message == WM_NCACTIVATE) {
        SendMessage(client->Active(), WM_NCACTIVATE, wParam, 0);
    } else if (const HWND child = client && message == WM_COMMAND ? client->ChildOfCommand(LOWORD(wParam)) : nullptr) {
        SendMessage(clientWindow, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(child), 0);
        if (IsIconic(child)) {
            ShowWindow(child, SW_RESTORE);
        }
    }
    return DefWindowProc(frame, message, wParam, lParam);
}

LRESULT DefMDIChildProc(HWND child, UINT message, WPARAM wParam, LPARAM lParam) {
    const HWND clientWindow = GetParent(child);
    const std::shared_ptr<MdiClient> client = MdiClient::Of(clientWindow);
    switch (client ? message : WM_NULL) {
        case WM_NCCREATE:
            client->Add(child);
            break;
        case WM_DESTROY:
        case WM_NCDESTROY:
            client->Remove(child);
            break;
        case WM_CLOSE:
            return SendMessage(clientWindow, WM_MDIDESTROY, reinterpret_cast<WPARAM>(child), 0);
        case WM_CHILDACTIVATE:
        case WM_MOUSEACTIVATE:
        case WM_SETFOCUS:
            client->Activate(child);
            break;
        case WM_GETMINMAXINFO:
            AnswerMaximizedPlace(child, *reinterpret_cast<MINMAXINFO*>(lParam));
            break;
        case WM_WINDOWPOSCHANGED:
            DefWindowProc(child, message, wParam, lParam);
            FollowChange(*client, child, reinterpret_cast<WINDOWPOS*>(lParam)->flags);
            return 0;
        case WM_SETTEXT:
            DefWindowProc(child, message, wParam, lParam);
            client->RefreshList();
            return TRUE;
        case WM_SYSCOMMAND:
            if (const WPARAM command = wParam & kCommandBits; command == SC_NEXTWINDOW || command == SC_PREVWINDOW) {
                return SendMessage(clientWindow, WM_MDINEXT, reinterpret_cast<WPARAM>(child), command == SC_PREVWINDOW);
            }
            break;
        default:
            break;
    }
    return DefWindowProc(child, message, wParam, lParam);
}

BOOL TranslateMDISysAccel(HWND clientWindow, const MSG* message) {
    const std::shared_ptr<MdiClient> client = MdiClient::Of(clientWindow);
    const HWND child = client ? client->Active() : nullptr;
    if (!IsWindowEnabled(child)) {
        return FALSE;
    }
    if (message->message == WM_SYSCHAR && message->wParam == u'-') {
        SendMessage(child, WM_SYSCOMMAND, SC_KEYMENU, u' ');
        return TRUE;
    }
    if (message->message != WM_KEYDOWN || GetKeyState(VK_CONTROL) >= 0 || GetKeyState(VK_MENU) < 0) {
        return FALSE;
    }
    const WPARAM key = message->wParam;
    if (key != VK_F4 && key != VK_F6 && key != VK_TAB) {
        return FALSE;
    }
    const UINT turn = GetKeyState(VK_SHIFT) < 0 ? SC_PREVWINDOW : SC_NEXTWINDOW;
    SendMessage(child, WM_SYSCOMMAND, key == VK_F4 ? SC_CLOSE : turn, 0);
    return TRUE;
}

RECT NextMdiChildPlace(HWND clientWindow) {
    const std::shared_ptr<MdiClient> client = MdiClient::Of(clientWindow);
    return client ? client->NextPlace() : RECT{};
}
