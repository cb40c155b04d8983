#include "platform/windows/tree/Window.h"

#include <algorithm>
#include <cstring>

#include "platform/windows/accessibility/AccessibleWindows.h"
#include "platform/windows/display/DisplayLink.h"
#include "platform/windows/display/Metrics.h"
#include "platform/windows/frames/NonClientArea.h"
#include "platform/windows/input/Activation.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/input/Pointer.h"
#include "platform/windows/menus/MenuData.h"
#include "platform/windows/painting/Contexts.h"
#include "platform/windows/painting/PaintState.h"
#include "platform/windows/queue/Hook.h"
#include "platform/windows/queue/HookChain.h"
#include "platform/windows/queue/MessageData.h"
#include "platform/windows/queue/MessageLoop.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/queue/TimerTable.h"
#include "platform/windows/transfer/DropTargets.h"
#include "platform/windows/tree/ClassTable.h"
#include "platform/windows/tree/Placement.h"
#include "platform/windows/tree/Positions.h"
#include "platform/windows/tree/WindowData.h"

namespace windows {

namespace {

/// The platform completes some styles: a plain top-level window always has a caption.
void CompleteStyles(CREATESTRUCT& create) {
    DWORD style = static_cast<DWORD>(create.style);
    if (!(style & (WS_CHILD | WS_POPUP))) {
        style |= WS_CAPTION;
    }
    if (!(style & WS_CHILD) || (style & WS_POPUP)) {
        style |= WS_CLIPSIBLINGS;
    }
    if (!(create.dwExStyle & WS_EX_STATICEDGE) && (style & (WS_DLGFRAME | WS_THICKFRAME))) {
        create.dwExStyle |= WS_EX_WINDOWEDGE;
    }
    create.style = static_cast<LONG>(style);
}

/// Windows that leave their place to the system come one below the other.
void ChoosePlace(CREATESTRUCT& create) {
    constexpr int kSteps = 8;
    static int step = 0;
    const bool overlapped = !(static_cast<DWORD>(create.style) & (WS_CHILD | WS_POPUP));
    if (create.x == CW_USEDEFAULT || create.cx == CW_USEDEFAULT) {
        RECT work{};
        SystemParametersInfo(SPI_GETWORKAREA, 0, &work, 0);
        const int offset = (step + 1) * (GetSystemMetrics(SM_CYCAPTION) + GetSystemMetrics(SM_CYFRAME));
        if (create.cx == CW_USEDEFAULT) {
            create.cx = overlapped ? (work.right - work.left) * 3 / 4 : 0;
            create.cy = overlapped ? (work.bottom - work.top) * 3 / 4 : 0;
        }
        if (create.x == CW_USEDEFAULT) {
            // As far as the window stays on the screen.
            const auto within = [offset](int room) { return std::min(offset, std::max(room, 0)); };
            create.x = overlapped ? work.left + within(work.right - work.left - create.cx) : 0;
            create.y = overlapped ? work.top + within(work.bottom - work.top - create.cy) : 0;
            step = (step + 1) % kSteps;
        }
    }
    create.cx = std::max(create.cx, 0);
    create.cy = std::max(create.cy, 0);
}

/// Sends the messages of a birth. False when a handler refused or destroyed the window.
bool SendCreation(HWND handle, CREATESTRUCT& create) {
    const auto record = reinterpret_cast<LPARAM>(&create);
    CBT_CREATEWND hooked{&create, HWND_TOP};
    if (RunHooks(WH_CBT, HCBT_CREATEWND, reinterpret_cast<WPARAM>(handle), reinterpret_cast<LPARAM>(&hooked)) != 0 ||
        !IsWindow(handle)) {
        return false;
    }
    if (!(static_cast<DWORD>(create.style) & (WS_CHILD | WS_POPUP)) ||
        (static_cast<DWORD>(create.style) & WS_THICKFRAME)) {
        const MINMAXINFO limits = AskSizeLimits(handle);
        create.cx = std::min<int>(create.cx, limits.ptMaxTrackSize.x);
        create.cy = std::min<int>(create.cy, limits.ptMaxTrackSize.y);
    }
    Window* window = Find(handle);
    if (!window) {
        return false;
    }
    window->rect = window->normalRect = {create.x, create.y, create.x + create.cx, create.y + create.cy};
    window->client = {0, 0, create.cx, create.cy};
    if (!SendMessage(handle, WM_NCCREATE, 0, record) || !IsWindow(handle)) {
        return false;
    }
    CalculateClient(handle);
    return SendMessage(handle, WM_CREATE, 0, record) != -1 && IsWindow(handle);
}

void SendDestroy(HWND handle) {
    Find(handle)->destroying = true;
    SendMessage(handle, WM_DESTROY, 0, 0);
    const Window* window = Find(handle);
    if (!window) {
        return;
    }
    for (const HWND child : ChildrenOf(*window)) {
        // The handlers may have moved it to another parent, which saves it.
        const Window* data = Find(child);
        if (data && !data->destroying && data->parent && data->parent->handle == handle) {
            SendDestroy(child);
        }
    }
}

void FreeChildren(HWND handle);

/// Children first, so that WM_NCDESTROY of the window is the last message of all.
void Free(HWND handle) {
    Window* window = Find(handle);
    if (!window) {
        return;
    }
    if (std::exchange(window->freeing, true)) {
        // A handler of its last messages destroys its parent: the call further up completes the work.
        Unlink(*window);
        return;
    }
    FreeChildren(handle);
    ReleaseInput(handle);
    SendMessage(handle, WM_NCDESTROY, 0, 0);
    FreeChildren(handle);
    window = Find(handle);
    ForgetContexts(*window);
    ForgetTimers(handle);
    ForgetDropTarget(handle);
    ForgetAccessibility(handle);
    if (!window->IsChild()) {
        DestroyMenusOf(handle);
    }
    if (window->top) {
        DestroyOnDisplay(*window);
    }
    while (!window->owned.empty()) {
        SetOwner(*window->owned.back(), nullptr);
    }
    SetOwner(*window, nullptr);
    Unlink(*window);
    --window->kind->windowCount;
    ForgetWindow(handle);
}

void FreeChildren(HWND handle) {
    while (const Window* child = Find(handle)->firstChild) {
        const HWND next = child->handle;
        if (!child->destroying) {
            SendDestroy(next);  // came into the family during the destruction
        }
        Free(next);
    }
}

void DestroyOwned(HWND handle) {
    std::vector<HWND> owned;
    if (const Window* window = Find(handle)) {
        for (const Window* popup : window->owned) {
            owned.push_back(popup->handle);
        }
    }
    for (const HWND popup : owned) {
        DestroyWindow(popup);
    }
}

HWND HandleOf(const Window* window) {
    return window ? window->handle : nullptr;
}

}  // namespace

}  // namespace windows

using namespace windows;

HWND CreateWindowEx(DWORD exStyle, LPCTSTR className, LPCTSTR text, DWORD style, int x, int y, int width, int height,
                    HWND parentOrOwner, HMENU menuOrId, HINSTANCE instance, LPVOID parameter) {
    const std::shared_ptr<ClassData> kind = FindClass(instance, className);
    Window* relative = Find(parentOrOwner);
    const bool child = (style & (WS_CHILD | WS_POPUP)) == WS_CHILD;
    if (!kind || (child && !relative) || (parentOrOwner && !relative)) {
        return nullptr;
    }
    CREATESTRUCT create{parameter, instance,  menuOrId, parentOrOwner, height, width, y, x, static_cast<LONG>(style),
                        text,      className, exStyle};
    CompleteStyles(create);
    if (child && relative->IsMirrored() && !(relative->exStyle & WS_EX_NOINHERITLAYOUT)) {
        create.dwExStyle |= WS_EX_LAYOUTRTL;
    }
    ChoosePlace(create);

    auto made = std::make_unique<Window>();
    Window& window = *made;
    window.kind = kind;
    window.procedure = kind->values.lpfnWndProc;
    window.instance = instance;
    window.style = static_cast<DWORD>(create.style) & ~WS_VISIBLE;
    window.exStyle = create.dwExStyle;
    window.idOrMenu = reinterpret_cast<LONG_PTR>(menuOrId);
    window.extraBytes.resize(static_cast<std::size_t>(std::max(kind->values.cbWndExtra, 0)));
    window.sizeUntold = !(static_cast<DWORD>(create.style) & (WS_CHILD | WS_POPUP));
    ++kind->windowCount;
    const HWND handle = AddWindow(std::move(made));
    Window& desktop = Desktop();
    if (child && relative != &desktop) {
        // New children go below their siblings: the order of creation is the order of the Tab key.
        Link(window, *relative, relative->lastChild);
    } else {
        window.top = std::make_unique<TopLevelData>();
        Link(window, desktop, nullptr);
        SetOwner(window, relative && relative != &desktop ? RootOf(*relative) : nullptr);
    }

    if (!SendCreation(handle, create)) {
        if (IsWindow(handle) && !window.destroying) {
            window.destroying = true;
            Free(handle);
        }
        return nullptr;
    }
    if (!window.sizeUntold) {
        TellSize(handle);
        TellPlace(handle);
    }
    if (IsWindow(handle) && (style & (WS_MAXIMIZE | WS_MINIMIZE))) {
        window.style &= ~(WS_MAXIMIZE | WS_MINIMIZE);
        const int state = (style & WS_MAXIMIZE) ? SW_SHOWMAXIMIZED : SW_SHOWMINIMIZED;
        if (style & WS_VISIBLE) {
            ShowWindow(handle, state);
        } else {
            ChangeState(handle, state);
        }
    } else if (IsWindow(handle) && (style & WS_VISIBLE)) {
        ShowWindow(handle, child ? SW_SHOWNA : SW_SHOW);
    }
    return IsWindow(handle) ? handle : nullptr;
}

BOOL DestroyWindow(HWND handle) {
    Window* window = Find(handle);
    if (!window || window->destroying || window == &Desktop()) {
        return FALSE;
    }
    if (RunHooks(WH_CBT, HCBT_DESTROYWND, reinterpret_cast<WPARAM>(handle), 0) != 0 || !(window = Find(handle))) {
        return FALSE;
    }
    window->destroying = true;
    if (window->style & WS_VISIBLE) {
        SetWindowPos(handle, nullptr, 0, 0, 0, 0,
                     SWP_HIDEWINDOW | SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    }
    ReleaseInput(handle);
    DestroyOwned(handle);
    if (IsWindow(handle)) {
        SendDestroy(handle);
    }
    Free(handle);
    return TRUE;
}

BOOL IsWindow(HWND window) {
    return Find(window) != nullptr;
}

// ---- the tree ----

HWND GetParent(HWND handle) {
    const Window* window = Find(handle);
    if (!window) {
        return nullptr;
    }
    if (window->style & WS_POPUP) {
        return HandleOf(window->owner);
    }
    return window->IsTopLevel() ? nullptr : HandleOf(window->parent);
}

HWND SetParent(HWND handle, HWND parentHandle) {
    Window* window = Find(handle);
    Window* parent = parentHandle ? Find(parentHandle) : &Desktop();
    if (!window || !parent || !window->parent || window->destroying || parent == window ||
        IsAncestor(*window, *parent)) {
        return nullptr;
    }
    const HWND before = window->IsTopLevel() ? Desktop().handle : window->parent->handle;
    const bool shown = (window->style & WS_VISIBLE) != 0;
    if (shown) {
        SetWindowPos(handle, nullptr, 0, 0, 0, 0,
                     SWP_HIDEWINDOW | SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE | kKeepInput);
    }
    if (!(window = Find(handle)) || !(parent = parentHandle ? Find(parentHandle) : &Desktop())) {
        return before;
    }
    // Rectangles count from the parent; the numbers stay, so the window appears at the same place in its new parent.
    if (window->top) {
        DestroyOnDisplay(*window);
        window->top.reset();
    }
    Unlink(*window);
    if (parent == &Desktop()) {
        window->top = std::make_unique<TopLevelData>();
    } else {
        SetOwner(*window, nullptr);
    }
    Link(*window, *parent, nullptr);
    ChangedLayout();
    if (shown) {
        SetWindowPos(handle, nullptr, 0, 0, 0, 0,
                     SWP_SHOWWINDOW | SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    }
    return before;
}

HWND GetDesktopWindow() {
    return Desktop().handle;
}

HWND GetAncestor(HWND handle, UINT which) {
    Window* window = Find(handle);
    if (!window || !window->parent) {
        return nullptr;
    }
    if (which == GA_PARENT) {
        return window->parent->handle;
    }
    Window* root = RootOf(*window);
    if (which == GA_ROOTOWNER) {
        while (root->owner) {
            root = RootOf(*root->owner);
        }
    }
    return root->handle;
}

HWND GetWindow(HWND handle, UINT relation) {
    const Window* window = Find(handle);
    if (!window) {
        return nullptr;
    }
    switch (relation) {
        case GW_HWNDFIRST:
            return window->parent ? HandleOf(window->parent->firstChild) : nullptr;
        case GW_HWNDLAST:
            return window->parent ? HandleOf(window->parent->lastChild) : nullptr;
        case GW_HWNDNEXT:
            return HandleOf(window->next);
        case GW_HWNDPREV:
            return HandleOf(window->previous);
        case GW_OWNER:
            return HandleOf(window->owner);
        case GW_CHILD:
            return HandleOf(window->firstChild);
        case GW_ENABLEDPOPUP:
            return EnabledPopup(*window);
        default:
            return nullptr;
    }
}

HWND GetTopWindow(HWND window) {
    return GetWindow(window ? window : GetDesktopWindow(), GW_CHILD);
}

BOOL IsChild(HWND parent, HWND handle) {
    const Window* ancestor = Find(parent);
    const Window* window = Find(handle);
    return ancestor && window && !window->IsTopLevel() && IsAncestor(*ancestor, *window);
}

BOOL EnumWindows(WNDENUMPROC callback, LPARAM parameter) {
    for (const HWND window : ChildrenOf(Desktop())) {
        if (IsWindow(window) && !callback(window, parameter)) {
            return FALSE;
        }
    }
    return TRUE;
}

BOOL EnumChildWindows(HWND parent, WNDENUMPROC callback, LPARAM parameter) {
    const Window* window = parent ? Find(parent) : &Desktop();
    if (!window) {
        return FALSE;
    }
    for (const HWND child : ChildrenOf(*window)) {
        if (IsWindow(child) && (!callback(child, parameter) || !EnumChildWindows(child, callback, parameter))) {
            return FALSE;
        }
    }
    return TRUE;
}

HWND FindWindowEx(HWND parent, HWND after, LPCTSTR className, LPCTSTR text) {
    const Window* window = parent ? Find(parent) : &Desktop();
    if (!window) {
        return nullptr;
    }
    const Window* previous = Find(after);
    for (const Window* child = previous ? previous->next : window->firstChild; child; child = child->next) {
        const bool named =
            !className || (IS_INTRESOURCE(className) ? child->kind->atom == reinterpret_cast<UINT_PTR>(className)
                                                     : child->kind->name.CompareNoCase(className) == 0);
        if (named && (!text || child->text.CompareNoCase(text) == 0)) {
            return child->handle;
        }
    }
    return nullptr;
}

HWND FindWindow(LPCTSTR className, LPCTSTR text) {
    return FindWindowEx(nullptr, nullptr, className, text);
}

HWND GetDlgItem(HWND parent, int id) {
    const Window* window = Find(parent);
    for (const Window* child = window ? window->firstChild : nullptr; child; child = child->next) {
        if (static_cast<int>(child->idOrMenu) == id) {
            return child->handle;
        }
    }
    return nullptr;
}

int GetDlgCtrlID(HWND handle) {
    const Window* window = Find(handle);
    return window ? static_cast<int>(window->idOrMenu) : 0;
}

// ---- values ----

namespace {

/// WM_STYLECHANGING may change the new style before it takes effect.
LONG_PTR ChangeStyle(HWND handle, int index, DWORD wanted) {
    Window* window = Find(handle);
    const bool extended = index == GWL_EXSTYLE;
    const DWORD before = extended ? window->exStyle : window->style;
    STYLESTRUCT styles{before, wanted};
    SendMessage(handle, WM_STYLECHANGING, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(&styles));
    if (!(window = Find(handle))) {
        return before;
    }
    if (extended) {
        // The place among the topmost windows belongs to SetWindowPos.
        window->exStyle = (styles.styleNew & ~WS_EX_TOPMOST) | (window->exStyle & WS_EX_TOPMOST);
    } else {
        window->style = styles.styleNew;
    }
    ChangedLayout();
    SendMessage(handle, WM_STYLECHANGED, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(&styles));
    if ((window = Find(handle)) && window->top) {
        RefreshOnDisplay(*window);
    }
    return before;
}

/// The bytes that the class asked for; null outside of them.
BYTE* ExtraBytes(Window& window, int index, std::size_t size) {
    const auto offset = static_cast<std::size_t>(index);
    return index >= 0 && offset + size <= window.extraBytes.size() ? window.extraBytes.data() + offset : nullptr;
}

template <class Value>
Value GetExtra(Window& window, int index) {
    Value value = 0;
    if (const BYTE* bytes = ExtraBytes(window, index, sizeof value)) {
        std::memcpy(&value, bytes, sizeof value);
    }
    return value;
}

template <class Value>
Value SetExtra(Window& window, int index, Value value) {
    const auto before = GetExtra<Value>(window, index);
    if (BYTE* bytes = ExtraBytes(window, index, sizeof value)) {
        std::memcpy(bytes, &value, sizeof value);
    }
    return before;
}

}  // namespace

LONG_PTR GetWindowLongPtr(HWND handle, int index) {
    Window* window = Find(handle);
    if (!window) {
        return 0;
    }
    switch (index) {
        case GWLP_WNDPROC:
            return reinterpret_cast<LONG_PTR>(window->procedure);
        case GWLP_HINSTANCE:
            return reinterpret_cast<LONG_PTR>(window->instance);
        case GWLP_HWNDPARENT:
            return reinterpret_cast<LONG_PTR>(HandleOf(window->IsTopLevel() ? window->owner : window->parent));
        case GWLP_ID:
            return window->idOrMenu;
        case GWL_STYLE:
            return static_cast<LONG>(window->style);
        case GWL_EXSTYLE:
            return static_cast<LONG>(window->exStyle);
        case GWLP_USERDATA:
            return window->userData;
        default:
            return GetExtra<LONG_PTR>(*window, index);
    }
}

LONG_PTR SetWindowLongPtr(HWND handle, int index, LONG_PTR value) {
    Window* window = Find(handle);
    if (!window) {
        return 0;
    }
    const LONG_PTR before = GetWindowLongPtr(handle, index);
    switch (index) {
        case GWLP_WNDPROC:
            window->procedure = reinterpret_cast<WNDPROC>(value);
            return before;
        case GWLP_HINSTANCE:
            window->instance = reinterpret_cast<HINSTANCE>(value);
            return before;
        case GWLP_HWNDPARENT:
            if (window->IsTopLevel()) {
                Window* owner = Find(reinterpret_cast<HWND>(value));
                SetOwner(*window, owner ? RootOf(*owner) : nullptr);
                RefreshOnDisplay(*window);
            }
            return before;
        case GWLP_ID:
            window->idOrMenu = value;
            return before;
        case GWL_STYLE:
        case GWL_EXSTYLE:
            return ChangeStyle(handle, index, static_cast<DWORD>(value));
        case GWLP_USERDATA:
            window->userData = value;
            return before;
        default:
            return SetExtra(*window, index, value);
    }
}

LONG GetWindowLong(HWND handle, int index) {
    Window* window = Find(handle);
    return window && index >= 0 ? GetExtra<LONG>(*window, index) : static_cast<LONG>(GetWindowLongPtr(handle, index));
}

LONG SetWindowLong(HWND handle, int index, LONG value) {
    Window* window = Find(handle);
    return window && index >= 0 ? SetExtra(*window, index, value)
                                : static_cast<LONG>(SetWindowLongPtr(handle, index, value));
}

BOOL SetProp(HWND handle, LPCTSTR name, HANDLE value) {
    Window* window = Find(handle);
    if (!window) {
        return FALSE;
    }
    RemoveProp(handle, name);
    window->properties.emplace_back(name, value);
    return TRUE;
}

HANDLE GetProp(HWND handle, LPCTSTR name) {
    const Window* window = Find(handle);
    if (!window) {
        return nullptr;
    }
    const auto found =
        std::ranges::find_if(window->properties, [&](const auto& property) { return property.first == name; });
    return found != window->properties.end() ? found->second : nullptr;
}

HANDLE RemoveProp(HWND handle, LPCTSTR name) {
    const HANDLE value = GetProp(handle, name);
    if (Window* window = Find(handle)) {
        std::erase_if(window->properties, [&](const auto& property) { return property.first == name; });
    }
    return value;
}

// ---- text ----

BOOL SetWindowText(HWND window, LPCTSTR text) {
    return IsWindow(window) && SendMessage(window, WM_SETTEXT, 0, reinterpret_cast<LPARAM>(text ? text : u""));
}

int GetWindowText(HWND window, LPTSTR buffer, int room) {
    if (!buffer || room <= 0) {
        return 0;
    }
    *buffer = 0;
    return static_cast<int>(
        SendMessage(window, WM_GETTEXT, static_cast<WPARAM>(room), reinterpret_cast<LPARAM>(buffer)));
}

int GetWindowTextLength(HWND window) {
    return static_cast<int>(SendMessage(window, WM_GETTEXTLENGTH, 0, 0));
}

// ---- state ----

BOOL IsWindowVisible(HWND handle) {
    const Window* window = Find(handle);
    return window && IsShown(*window);
}

BOOL IsWindowEnabled(HWND handle) {
    const Window* window = Find(handle);
    return window && !(window->style & WS_DISABLED);
}

BOOL EnableWindow(HWND handle, BOOL enable) {
    Window* window = Find(handle);
    if (!window) {
        return FALSE;
    }
    const bool wasDisabled = (window->style & WS_DISABLED) != 0;
    NoteLayoutChange();  // what is under the pointer may be another window now, or blocked
    if (enable && wasDisabled) {
        window->style &= ~WS_DISABLED;
        SendMessage(handle, WM_ENABLE, TRUE, 0);
    } else if (!enable && !wasDisabled) {
        SendMessage(handle, WM_CANCELMODE, 0, 0);
        if (!(window = Find(handle))) {
            return FALSE;
        }
        window->style |= WS_DISABLED;
        // Its children keep the focus: a dialog that blocks its owner gives it back to them.
        if (GetFocus() == handle) {
            // A frame or dialog knows who comes next; without a focus, its keys would lead nowhere.
            const Window* const root = RootOf(*window);
            SetFocus(root == window || (root->style & WS_DISABLED) ? nullptr : root->handle);
        }
        ReleaseCaptureOf(handle);
        SendMessage(handle, WM_ENABLE, FALSE, 0);
    }
    return wasDisabled;
}

BOOL IsIconic(HWND handle) {
    const Window* window = Find(handle);
    return window && (window->style & WS_MINIMIZE);
}

BOOL IsZoomed(HWND handle) {
    const Window* window = Find(handle);
    return window && (window->style & WS_MAXIMIZE);
}
