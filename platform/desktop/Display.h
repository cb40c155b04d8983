#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "platform/base/Types.h"
#include "platform/desktop/Events.h"

namespace desktop {

/// 32-bit pixels 0xAARRGGBB, rows from the top, not owned.
struct Pixels {
    const DWORD* data;
    int width;
    int height;
    int stride;  ///< in pixels
};

enum class WindowKind {
    Normal,
    Dialog,    ///< stays above its owner
    Tool,      ///< as Dialog, not in the task bar
    Floating,  ///< as Tool, but a click does not take the keyboard from its owner
    Popup      ///< above everything, not known to the window manager, never takes the keyboard by itself
};

struct WindowOptions {
    WindowKind kind = WindowKind::Normal;
    HWND owner = nullptr;
    bool decorated = false;  ///< the window manager draws caption and borders
    bool canMinimize = true;
    bool canMaximize = true;
    bool layered = false;  ///< the surface's alpha counts, colours premultiplied
    bool topmost = false;
    bool activated = true;     ///< may take the keyboard
    bool takesPointer = true;  ///< else presses go to what is below
};

enum class CursorShape {
    Arrow,
    Text,
    Wait,
    AppStarting,
    Cross,
    UpArrow,
    SizeNWSE,
    SizeNESW,
    SizeWE,
    SizeNS,
    SizeAll,
    No,
    Hand,
    Help,
    Hidden
};

enum class WindowEdge { Left, Right, Top, TopLeft, TopRight, Bottom, BottomLeft, BottomRight };

inline constexpr LONG kNoLimit = 0x7FFF;

struct Monitor {
    RECT bounds;
    RECT workArea;
    int dotsPerInch;
    bool primary;
};

/// The program's connection to the desktop: real windows, input, waiting. Windows are known by the layer's own
/// handles. Nothing here ever calls back into the layer's message handlers: what happens goes to a queue that
/// TakeEvent() empties, so any call may be made from any handler, at any depth of nested loops.
///
/// For the user-interface thread, except WakeUp().
class Display {
public:
    /// Connects on first use; the environment's QT_QPA_PLATFORM=offscreen gives a display without a screen.
    static Display& Instance();

    // Windows. All calls ignore a handle without a display window.

    void CreateWindow(HWND window, const WindowOptions& options, const RECT& rectangle);
    void DestroyWindow(HWND window);
    bool HasWindow(HWND window) const;
    /// Also for a live window; its surface stays.
    void SetOwner(HWND window, HWND owner);
    void SetRectangle(HWND window, const RECT& rectangle);
    /// The largest width and height may each be kNoLimit.
    void SetSizeLimits(HWND window, SIZE smallest, SIZE largest);
    /// Whether the window manager draws caption and borders; the window itself stays.
    void SetDecorated(HWND window, const WindowOptions& options);
    /// `quietly`: the keyboard stays where it is.
    void Show(HWND window, ShowState state, bool quietly = false);
    /// For a window that the layer never took for minimized.
    void Unminimize(HWND window);
    void SetTitle(HWND window, std::u16string_view title);
    void SetIcon(HWND window, std::span<const Pixels> sizes);
    void SetTopmost(HWND window, bool topmost);
    void SetOpacity(HWND window, BYTE opacity);
    /// Only the given parts, in window coordinates, are seen and take the pointer; none: the whole window.
    void SetShape(HWND window, std::span<const RECT> parts);
    /// Whether the desktop itself brings owned windows to the front with their owner. Plain window managers don't.
    bool RaisesOwned() const;
    void Raise(HWND window);
    void Lower(HWND window);
    void PutBehind(HWND window, HWND other);
    void PutBefore(HWND window, HWND other);
    /// Asks for the keyboard; granted when FocusChanged arrives.
    void Activate(HWND window);
    /// Shows in the task bar that the window has something to say.
    void AskForAttention(HWND window);
    /// Asks the desktop whether the user works in another program. False where it keeps that to itself.
    bool IsOtherProgramActive() const;
    /// Hands a press in a caption or border over to the window manager. False: the layer has to follow the mouse.
    bool StartMove(HWND window);
    bool StartResize(HWND window, WindowEdge edge);
    /// Whether there is a window manager to hand it to.
    bool MovesWindows() const;

    // Pixels.

    /// The window's lasting surface. It must live until the next call or the window's end. The desktop shows it again
    /// by itself when the window is uncovered.
    void SetSurface(HWND window, const Pixels& surface);
    /// Brings changed parts of the surface to the screen.
    void Present(HWND window, std::span<const RECT> dirty);
    /// What the screen shows there, other programs included, as opaque rows from the top; empty where the desktop
    /// doesn't tell.
    std::vector<DWORD> ReadScreen(const RECT& area) const;

    // Pointer and keyboard.

    void SetCursor(HWND window, CursorShape shape);
    void SetCursor(HWND window, const Pixels& picture, POINT hotSpot);
    /// Keeps the pointer with the program while a popup is open, so that clicks outside of it arrive.
    void GrabPointer(HWND window);
    void ReleasePointer();
    /// Costs a question to the display only while the pointer is over other programs.
    POINT PointerPosition();
    /// False while it is over other programs, or where one of this program's windows was before it was minimized or
    /// went with its workspace.
    bool IsPointerHere() const;
    /// Where the latest of the desktop's events had the pointer.
    POINT LastPointer() const;
    void SetPointerPosition(POINT global);
    /// Now, not at the time of the last event taken. Takes VK_LBUTTON and the other buttons too.
    bool IsKeyDown(int virtualKey);
    /// Caps Lock, Num Lock, Scroll Lock.
    bool IsKeyLocked(int virtualKey) const;
    /// Where typed text goes, so that an input method can place its window; none switches input methods off. Those that
    /// learn words or suggest some leave a secret text alone.
    void SetTextCaret(HWND window, const std::optional<RECT>& caret, bool isSecret);
    /// Has the input method finish now. Its text is the answer, and doesn't come as an event.
    std::u16string FinishText();

    // Screens and the user's wishes.

    std::vector<Monitor> Monitors() const;
    /// Whether translucent windows show what is below them.
    bool MixesWindows() const;
    /// Whether programs say where their windows are, and know it. Only there can they reserve edges.
    bool PlacesWindows() const;
    /// Keeps other windows off a strip at an edge of the desktop while this one is shown; an empty strip gives the room
    /// back.
    void ReserveEdge(HWND window, WindowEdge edge, const RECT& strip);
    int DoubleClickTime() const;
    int CaretBlinkTime() const;
    void Beep();

    /// To SessionEnding: whether nothing speaks against it.
    void AnswerSessionEnd(bool agrees);

    // Events.

    /// The oldest event; none when there is nothing new.
    std::optional<Event> TakeEvent();
    /// Fetches what the desktop has sent, without waiting.
    void ProcessPending();
    /// Sleeps until the desktop has sent something, WakeUp() was called or the time is over; negative: no limit.
    void WaitForEvents(int milliseconds);
    /// Ends the current or next WaitForEvents(). From any thread.
    void WakeUp();
    /// Puts input into the queue as if it came from the desktop; pointer and key state follow.
    void Simulate(const Event& event);
    /// For a program that plays its own user: `act` is called instead of sleeping, with the time that the program would
    /// sleep at most (negative: no limit), and with 0 when it has asked for events many times without ever sleeping.
    void SimulateUser(std::function<void(int milliseconds)> act);

private:
    Display();
    ~Display();

    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace desktop
