#include "platform/windows/input/Pointer.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "platform/base/Geometry.h"
#include "platform/base/system/ScopedValue.h"
#include "platform/desktop/Display.h"
#include "platform/graphics/images/Icons.h"
#include "platform/windows/display/DisplayLink.h"
#include "platform/windows/display/Metrics.h"
#include "platform/windows/input/Activation.h"
#include "platform/windows/input/DoubleClick.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/input/KeptFocus.h"
#include "platform/windows/input/KeyInput.h"
#include "platform/windows/queue/Hook.h"
#include "platform/windows/queue/HookChain.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/tree/Placement.h"
#include "platform/windows/tree/WindowData.h"

namespace windows {

namespace {

HWND captureWindow = nullptr;
HCURSOR currentCursor = nullptr;
/// The top-level window that shows the cursor.
HWND pointerRoot = nullptr;
/// The open menus that keep the pointer with the program; the last one holds it.
std::vector<HWND> pointerKeepers;

/// The window that the desktop has last reported the pointer for; null where places tell who has it.
HWND reportedRoot = nullptr;

/// Where the pointer was seen last; none after it left the program.
struct Seen {
    HWND window = nullptr;
    POINT point{};
    bool blocked = false;  ///< by a dialog
};
Seen lastSeen;
bool layoutChanged = false;
bool isClickedWithoutMouse = false;

struct LeaveWatch {
    HWND window = nullptr;
    bool nonClient = false;
};
LeaveWatch leaveWatch;

/// The press before, which with the next one may make a double click.
struct Press {
    HWND window = nullptr;
    desktop::MouseButton button = desktop::MouseButton::None;
    DWORD time = 0;
    POINT point{};
};
Press lastPress;

struct ButtonNumbers {
    UINT down;  ///< up and double click follow
    int virtualKey;
    WORD extra;
};

ButtonNumbers NumbersOf(desktop::MouseButton button) {
    using desktop::MouseButton;
    switch (button) {
        case MouseButton::Right:
            return {WM_RBUTTONDOWN, VK_RBUTTON, 0};
        case MouseButton::Middle:
            return {WM_MBUTTONDOWN, VK_MBUTTON, 0};
        case MouseButton::X1:
            return {WM_XBUTTONDOWN, VK_XBUTTON1, XBUTTON1};
        case MouseButton::X2:
            return {WM_XBUTTONDOWN, VK_XBUTTON2, XBUTTON2};
        default:
            return {WM_LBUTTONDOWN, VK_LBUTTON, 0};
    }
}

/// Menus have a place beside the frame that they belong to, also where nobody knows how frames lie.
const Window& FrameOf(const Window& top) {
    const bool isMenu = top.owner && top.top->options.kind == desktop::WindowKind::Popup;
    return isMenu ? FrameOf(*top.owner) : top;
}

/// The windows below a point, innermost first. A window that answers "transparent" leaves the point to the next one.
void CollectAt(const Window& window, POINT point, std::vector<HWND>& found) {
    const CRect place = PlaceOf(window);
    const CPoint inside(CPoint(point) - place.TopLeft());
    if (!(window.style & WS_VISIBLE) || !place.PtInRect(point) ||
        (window.shaped && !ShapeOf(window).Contains(inside.x, inside.y))) {
        return;
    }
    if (window.IsTopLevel() ? !TakesPointerAt(window, inside) : (window.style & WS_DISABLED) != 0) {
        return;  // what is below gets the mouse
    }
    if (const CRect clientPlace = ClientPlaceOf(window); clientPlace.PtInRect(inside)) {
        const CPoint client(inside - clientPlace.TopLeft());
        for (const Window* child = window.firstChild; child; child = child->next) {
            CollectAt(*child, client, found);
        }
    }
    found.push_back(window.handle);
}

bool IsDoubleClick(const Press& press) {
    return press.window == lastPress.window && press.button == lastPress.button &&
           AreDoubleClick(lastPress.time, lastPress.point, press.time, press.point);
}

void WatchForLeaving(const PointerTarget& target) {
    if (leaveWatch.window &&
        (leaveWatch.window != target.window || leaveWatch.nonClient != (target.hitCode != HTCLIENT))) {
        const LeaveWatch left = std::exchange(leaveWatch, {});
        PostMessage(left.window, left.nonClient ? WM_NCMOUSELEAVE : WM_MOUSELEAVE, 0, 0);
    }
}

/// Answers whether the press still becomes a message.
bool ActivateByPress(HWND handle, int hitCode, UINT press) {
    // One that answers MA_ACTIVATEANDEAT would never see a press if it were asked while it is active, too.
    if (handle == GetActiveWindow()) {
        return true;
    }
    const HWND root = GetAncestor(handle, GA_ROOT);
    // Children are always asked: views and the frames of documents become active by it.
    const LRESULT answer = SendMessage(handle, WM_MOUSEACTIVATE, reinterpret_cast<WPARAM>(root),
                                       MAKELPARAM(static_cast<DWORD_PTR>(hitCode), press));
    // A bar leaves the keyboard to where the user works, also if that floats over the bar's window.
    const bool isOverBar = IsBorrowed(handle) && KeyboardCarrier(GetActiveWindow()) == root;
    if (answer != MA_NOACTIVATE && answer != MA_NOACTIVATEANDEAT && IsWindow(root) && !isOverBar) {
        Activate(root, ActivationCause::Mouse);
    }
    return answer != MA_ACTIVATEANDEAT && answer != MA_NOACTIVATEANDEAT;
}

desktop::CursorShape ShapeOf(int systemCursor) {
    using desktop::CursorShape;
    static constexpr std::pair<int, CursorShape> kShapes[] = {
        {32512, CursorShape::Arrow},       {32513, CursorShape::Text},    {32514, CursorShape::Wait},
        {32515, CursorShape::Cross},       {32516, CursorShape::UpArrow}, {32642, CursorShape::SizeNWSE},
        {32643, CursorShape::SizeNESW},    {32644, CursorShape::SizeWE},  {32645, CursorShape::SizeNS},
        {32646, CursorShape::SizeAll},     {32648, CursorShape::No},      {32649, CursorShape::Hand},
        {32650, CursorShape::AppStarting}, {32651, CursorShape::Help}};
    const auto* shape = std::ranges::find(kShapes, systemCursor, &std::pair<int, CursorShape>::first);
    return shape == std::end(kShapes) ? CursorShape::Arrow : shape->second;
}

void ShowCursorOnDisplay() {
    desktop::Display& display = desktop::Display::Instance();
    const graphics::CursorPicture picture = graphics::GetCursorPicture(currentCursor);
    if (!currentCursor) {
        display.SetCursor(pointerRoot, desktop::CursorShape::Hidden);
    } else if (picture.systemShape || !picture.pixels) {
        display.SetCursor(pointerRoot, ShapeOf(picture.systemShape));
    } else {
        display.SetCursor(pointerRoot, {picture.pixels, picture.width, picture.height, picture.width},
                          {picture.hotspotX, picture.hotspotY});
    }
}

/// `lost`: the holder did not give it up itself. It then gets WM_CANCELMODE, the only notice that some windows know,
/// and gets it first: many answer by releasing the capture, which must not hit the new holder.
void ChangeCapture(HWND window, bool lost) {
    static HWND beingTold = nullptr;
    if (const HWND holder = GetCapture(); holder && holder != window) {
        ForgetPressIn(holder);
        if (lost && holder != beingTold) {
            const ScopedValue told(beingTold, holder);
            SendMessage(holder, WM_CANCELMODE, 0, 0);
        }
    }
    const HWND before = std::exchange(captureWindow, window);
    if (before && before != window && IsWindow(before)) {
        SendMessage(before, WM_CAPTURECHANGED, 0, reinterpret_cast<LPARAM>(window));
    }
}

/// For a press into a window that the dialog blocks. Whoever is under the pointer need not know of it.
void ShowDialogOver(HWND blocked) {
    MessageBeep(0);
    const HWND dialog = EnabledPopup(*RootOf(*Find(blocked)));
    if (!dialog) {
        return;
    }
    SetForegroundWindow(dialog);
    if (IsIconic(dialog)) {
        ShowWindow(dialog, SW_RESTORE);
    } else {
        // Some window managers let the user minimize what has no button for it.
        desktop::Display::Instance().Unminimize(dialog);
    }
}

/// A press or release that no window of the program gets.
void Miss(const desktop::MouseInput& input) {
    if (input.button == desktop::MouseButton::None) {
        return;
    }
    NoteHeld(NumbersOf(input.button).virtualKey, input.pressed);
    NoteButton(NumbersOf(input.button).virtualKey, input.pressed, nullptr);
    if (input.pressed) {
        ClosePointerKeepers();
    }
}

/// Of a mouse message.
int HitCodeOf(const MSG& message) {
    return message.message < WM_MOUSEFIRST ? static_cast<SHORT>(LOWORD(message.wParam)) : HTCLIENT;
}

}  // namespace

void NotePointerOn(HWND window) {
    // What the program makes up itself names none.
    if (window && !desktop::Display::Instance().PlacesWindows()) {
        reportedRoot = window;
    }
}

PointerTarget FindTarget(POINT screen) {
    std::vector<HWND> candidates;
    const Window* const reported = Find(reportedRoot);
    for (const Window* top = Desktop().firstChild; top; top = top->next) {
        if (!reported || &FrameOf(*top) == &FrameOf(*reported)) {
            CollectAt(*top, screen, candidates);
        }
    }
    for (const HWND candidate : candidates) {
        const Window* window = Find(candidate);
        if (!window) {
            continue;
        }
        if (RootOf(const_cast<Window&>(*window))->style & WS_DISABLED) {
            return {candidate, HTERROR};
        }
        const auto hitCode = static_cast<int>(SendMessage(candidate, WM_NCHITTEST, 0, PackPoint(screen)));
        if (hitCode != HTTRANSPARENT) {
            return {candidate, hitCode};
        }
    }
    return {};
}

bool Aim(const desktop::MouseInput& input, MSG& message) {
    const HWND capture = GetCapture();
    const auto [target, hitCode] = capture ? PointerTarget{capture, HTCLIENT} : FindTarget(input.global);
    message.hwnd = target;
    message.pt = input.global;
    const Window* window = Find(target);
    if (!window) {
        Miss(input);
        return false;
    }
    WORD extra = 0;
    message.message = WM_MOUSEMOVE;
    if (input.button != desktop::MouseButton::None) {
        const ButtonNumbers numbers = NumbersOf(input.button);
        const bool doubles = hitCode != HTCLIENT || (window->kind->values.style & CS_DBLCLKS);
        const bool second =
            input.pressed && doubles && IsDoubleClick({target, input.button, message.time, input.global});
        message.message = numbers.down + (!input.pressed ? 1 : second ? 2 : 0);
        extra = numbers.extra;
    }
    if (hitCode == HTCLIENT) {
        POINT client = input.global;
        ScreenToClient(message.hwnd, &client);
        client.x -= window->IsMirrored();  // a pixel's left edge became its right one
        message.wParam = MAKEWPARAM(HeldButtons(), extra);
        message.lParam = PackPoint(client);
    } else {
        message.message -= WM_MOUSEMOVE - WM_NCMOUSEMOVE;
        message.wParam = MAKEWPARAM(static_cast<DWORD_PTR>(hitCode), extra);
        message.lParam = PackPoint(input.global);
    }
    return true;
}

bool Deliver(const desktop::MouseInput& input, MSG& message) {
    const HWND handle = message.hwnd;
    const bool captured = GetCapture() != nullptr;
    const int hitCode = HitCodeOf(message);
    const bool button = input.button != desktop::MouseButton::None;
    const bool press = button && input.pressed;
    if (button) {
        const int key = NumbersOf(input.button).virtualKey;
        NoteHeld(key, input.pressed);
        if (!NoteButton(key, input.pressed, handle)) {
            return false;
        }
        if (hitCode == HTCLIENT) {
            message.wParam = MAKEWPARAM(HeldButtons(), HIWORD(message.wParam));
        }
    }
    if (press) {
        NoteUser();
        const Press now{handle, input.button, message.time, input.global};
        // After a double click the counting starts anew.
        lastPress = IsDoubleClick(now) ? Press{} : now;
    }
    pointerRoot = GetAncestor(handle, GA_ROOT);
    lastSeen = {handle, input.global, hitCode == HTERROR};
    if (!captured) {
        WatchForLeaving({handle, hitCode});
    }
    MOUSEHOOKSTRUCT hooked{input.global, handle, static_cast<UINT>(hitCode), 0};
    if (RunHooks(WH_MOUSE, HC_ACTION, message.message, reinterpret_cast<LPARAM>(&hooked)) != 0 || !IsWindow(handle)) {
        return false;
    }
    if (captured) {
        return true;
    }
    const bool enabled = hitCode != HTERROR;
    // Whoever is left may ask the user something, and the button has come up meanwhile.
    if (press && enabled &&
        (!ActivateByPress(handle, hitCode, message.message) || !IsHeld(NumbersOf(input.button).virtualKey))) {
        return false;
    }
    if (!button || press) {
        SendMessage(handle, WM_SETCURSOR, reinterpret_cast<WPARAM>(handle),
                    MAKELPARAM(static_cast<DWORD_PTR>(hitCode), message.message));
    }
    if (press && !enabled && IsWindow(handle)) {
        ShowDialogOver(handle);
    }
    return enabled && IsWindow(handle);
}

void FreePointer(HWND popup) {
    if (std::erase(pointerKeepers, popup) == 0) {
        return;
    }
    if (pointerKeepers.empty()) {
        desktop::Display::Instance().ReleasePointer();
    } else {
        desktop::Display::Instance().GrabPointer(pointerKeepers.back());
    }
}

void ClosePointerKeepers() {
    while (!pointerKeepers.empty()) {
        const HWND popup = pointerKeepers.back();
        FreePointer(popup);
        SendMessage(popup, WM_ACTIVATEAPP, FALSE, 0);
    }
}

void NoteLayoutChange() {
    layoutChanged = true;
}

std::optional<desktop::MouseInput> MissedMove() {
    if (!std::exchange(layoutChanged, false) || !lastSeen.window || GetCapture()) {
        return std::nullopt;
    }
    const PointerTarget now = FindTarget(lastSeen.point);
    const bool blocked = now.hitCode == HTERROR;
    if (!now.window || (now.window == lastSeen.window && blocked == lastSeen.blocked)) {
        return std::nullopt;
    }
    return desktop::MouseInput{lastSeen.point, desktop::MouseButton::None, false};
}

void PointerLeft() {
    lastSeen = {};
    if (!GetCapture()) {
        WatchForLeaving({});
    }
}

bool ActivateByClick(HWND window) {
    return IsWindowEnabled(GetAncestor(window, GA_ROOT)) && ActivateByPress(window, HTCLIENT, WM_LBUTTONDOWN) &&
           IsWindow(window);
}

void BeginClick() {
    isClickedWithoutMouse = true;
}

bool IsClickUnderWay() {
    return isClickedWithoutMouse;
}

void EndClick() {
    isClickedWithoutMouse = false;
    if (!GetCapture()) {
        WatchForLeaving(FindTarget(desktop::Display::Instance().PointerPosition()));
    }
}

WPARAM HeldButtons() {
    static constexpr std::pair<int, UINT> kBits[] = {
        {VK_LBUTTON, MK_LBUTTON}, {VK_RBUTTON, MK_RBUTTON},   {VK_MBUTTON, MK_MBUTTON},  {VK_SHIFT, MK_SHIFT},
        {VK_CONTROL, MK_CONTROL}, {VK_XBUTTON1, MK_XBUTTON1}, {VK_XBUTTON2, MK_XBUTTON2}};
    UINT held = 0;
    for (const auto& [key, bit] : kBits) {
        held |= IsHeld(key) ? bit : 0;
    }
    return held;
}

void ReleaseCaptureOf(HWND window) {
    const HWND holder = GetCapture();
    if (holder && (holder == window || IsChild(window, holder))) {
        ChangeCapture(nullptr, true);
    }
}

}  // namespace windows

using namespace windows;

HWND WindowFromPoint(POINT point) {
    return FindTarget(point).window;
}

HWND SetCapture(HWND window) {
    const HWND before = GetCapture();
    if (IsWindow(window)) {
        ChangeCapture(window, true);
    }
    return before;
}

HWND GetCapture() {
    return IsWindow(captureWindow) ? captureWindow : nullptr;
}

BOOL ReleaseCapture() {
    ChangeCapture(nullptr, false);
    return TRUE;
}

void KeepPointer(HWND popup) {
    if (IsWindowVisible(popup)) {
        std::erase(pointerKeepers, popup);
        pointerKeepers.push_back(popup);
        desktop::Display::Instance().GrabPointer(popup);
    }
}

BOOL TrackMouseEvent(TRACKMOUSEEVENT* request) {
    if (!(request->dwFlags & TME_LEAVE) || !IsWindow(request->hwndTrack)) {
        return FALSE;
    }
    leaveWatch = {request->hwndTrack, (request->dwFlags & TME_NONCLIENT) != 0};
    if (!GetCapture() && !isClickedWithoutMouse) {
        // Whoever asks when the pointer has gone already is told at once.
        POINT point;
        GetCursorPos(&point);
        WatchForLeaving(FindTarget(point));
    }
    return TRUE;
}

BOOL GetCursorPos(POINT* point) {
    *point = desktop::Display::Instance().PointerPosition();
    return TRUE;
}

BOOL SetCursorPos(int x, int y) {
    desktop::Display::Instance().SetPointerPosition({x, y});
    return TRUE;
}

HCURSOR SetCursor(HCURSOR cursor) {
    static HWND shownIn = nullptr;
    const HCURSOR before = std::exchange(currentCursor, cursor);
    if (cursor != before || shownIn != pointerRoot) {
        shownIn = pointerRoot;
        ShowCursorOnDisplay();
    }
    return before;
}

UINT GetDoubleClickTime() {
    return static_cast<UINT>(desktop::Display::Instance().DoubleClickTime());
}

BOOL MessageBeep(UINT) {
    desktop::Display::Instance().Beep();
    return TRUE;
}
