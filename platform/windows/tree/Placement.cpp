/*
 * Moves, sizes, reorders, shows and hides windows, maps points between them and gives them shapes.
 * A position request becomes a Move, and Perform takes its list of moves through three rounds:
 * Announce lets the window object and settles its rectangles, CarryOut writes them into the window
 * tree, and Conclude changes activation and reports the result. The flags of the WINDOWPOS carry
 * the state between the rounds: each bit that turns out idle is settled in the first one and read
 * by the others. Message handlers may destroy windows, so the rounds keep handles and look the
 * window up again.
 */
#include "platform/windows/tree/Placement.h"

#include <algorithm>
#include <vector>

#include "platform/base/Geometry.h"
#include "platform/base/system/HandleTable.h"
#include "platform/graphics/DeviceContext.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/display/DisplayLink.h"
#include "platform/windows/input/Activation.h"
#include "platform/windows/painting/PaintState.h"
#include "platform/windows/queue/MessageLoop.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/tree/Positions.h"
#include "platform/windows/tree/WindowData.h"

namespace windows {

namespace {

constexpr int kLargestSize = 32767;
/// Nothing happened that anybody has to hear of.
constexpr UINT kUnchanged = SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | kNoClientSize | kNoClientMove;
constexpr UINT kChanges = SWP_SHOWWINDOW | SWP_HIDEWINDOW | SWP_FRAMECHANGED | kStateChanged;

// All five bits must be set. A client area that changes inside an unmoved frame leaves one of the
// client bits clear and so still counts as a change.
bool ChangesNothing(UINT flags) {
    return (flags & kUnchanged) == kUnchanged && !(flags & kChanges);
}

/// One window on its way to another place.
struct Move {
    // Handlers get the address of this member and may rewrite it, so Announce reads it again after
    // the message.
    WINDOWPOS position;
    RECT rect{};
    // Counts from the window's own corner, unlike rect, which is in the same coordinates as
    // Window::rect.
    RECT client{};
    bool activates = false;
    bool alive = true;
};

bool IsSibling(const Window& window, HWND other) {
    const Window* sibling = Find(other);
    return sibling && sibling != &window && sibling->parent == window.parent;
}

/// Drops from the flags what would change nothing.
void DropIdleFlags(const Window& window, WINDOWPOS& position) {
    UINT& flags = position.flags;
    // Clamping comes before the comparison: asking for a width of 40000 gives 32767, which is no
    // change for a window already that wide. Negative sizes become 0.
    position.cx = std::clamp(position.cx, 0, kLargestSize);
    position.cy = std::clamp(position.cy, 0, kLargestSize);
    if (position.x == window.rect.left && position.y == window.rect.top) {
        flags |= SWP_NOMOVE;
    }
    if (position.cx == window.Width() && position.cy == window.Height()) {
        flags |= SWP_NOSIZE;
    }
    // A visible window can't be shown again nor a hidden one hidden, so of the two bits just the
    // one that would change the style survives.
    flags &= ~((window.style & WS_VISIBLE) ? SWP_SHOWWINDOW : SWP_HIDEWINDOW);
    if (flags & SWP_NOZORDER) {
        return;
    }
    const HWND after = position.hwndInsertAfter;
    const bool topmost = (window.exStyle & WS_EX_TOPMOST) != 0;
    // A display shows new windows in front of all others, whatever the order here.
    const bool appears = window.IsTopLevel() && (flags & SWP_SHOWWINDOW);
    // True when the window already stands where it is asked to go. A topmost window at the very
    // bottom still has to lose its style, so HWND_BOTTOM is not idle for it. Child windows ignore
    // HWND_TOPMOST, and a handle that names no sibling drops the order request, which keeps
    // ChangeOrder from linking next to a window of another parent.
    const bool stays = after == HWND_TOP       ? !window.previous
                       : after == HWND_BOTTOM  ? !window.next && !topmost
                       : after == HWND_TOPMOST ? !window.IsTopLevel() || (topmost && !window.previous)
                       : after == HWND_NOTOPMOST
                           ? !topmost
                           : !IsSibling(window, after) || (Find(after)->next == &window && !appears);
    if (stays) {
        flags |= SWP_NOZORDER;
    }
}

/// The messages before the move. They may change the place, and destroy windows.
void Announce(Move& move) {
    WINDOWPOS& position = move.position;
    const HWND handle = position.hwnd;
    if (!(position.flags & SWP_NOSENDCHANGING)) {
        SendMessage(handle, WM_WINDOWPOSCHANGING, 0, reinterpret_cast<LPARAM>(&position));
    }
    const Window* window = Find(handle);
    if (!window) {
        move.alive = false;
        return;
    }
    UINT& flags = position.flags;
    // Must be worked out before DropIdleFlags: a window already in front gets SWP_NOZORDER there,
    // yet BringWindowToTop still has to activate it. A plain move or resize, with neither an order
    // nor a show request, activates nothing.
    move.activates = !(flags & SWP_NOACTIVATE) && (!(flags & SWP_NOZORDER) || (flags & SWP_SHOWWINDOW));
    DropIdleFlags(*window, position);
    const int x = (flags & SWP_NOMOVE) ? window->rect.left : position.x;
    const int y = (flags & SWP_NOMOVE) ? window->rect.top : position.y;
    move.rect = {x, y, x + ((flags & SWP_NOSIZE) ? window->Width() : position.cx),
                 y + ((flags & SWP_NOSIZE) ? window->Height() : position.cy)};
    move.client = window->client;
    if (!(flags & SWP_NOSIZE) || (flags & SWP_FRAMECHANGED)) {
        // The handler gets the new window rectangle, the old one and the old client area, all in
        // the parent's coordinates, and leaves the new client area in the first.
        NCCALCSIZE_PARAMS parameters{{move.rect, window->rect, CRect(window->client) + CRect(window->rect).TopLeft()},
                                     &position};
        SendMessage(handle, WM_NCCALCSIZE, TRUE, reinterpret_cast<LPARAM>(&parameters));
        const RECT& client = parameters.rgrc[0];
        // Back to counting from the window's corner: with the window at 10, 20, a client area of
        // 13, 40, 107, 77 is stored as 3, 20, 97, 57. A right or bottom edge before its opposite
        // gives size 0, not a negative one.
        move.client = {client.left - x, client.top - y, std::max(client.right, client.left) - x,
                       std::max(client.bottom, client.top) - y};
        if (!(window = Find(handle))) {
            move.alive = false;
            return;
        }
    }
    const CRect before = window->client;
    const CRect after = move.client;
    if (before.Size() == after.Size()) {
        flags |= kNoClientSize;
    }
    // Compares the client corners with the window corners added. A window that goes 2 to the left
    // while its left border grows by 2 has not moved its client area.
    if (before.TopLeft() + CRect(window->rect).TopLeft() == after.TopLeft() + CRect(move.rect).TopLeft()) {
        flags |= kNoClientMove;
    }
}

/// Puts a top-level window's owned ones that fell behind it in front of it again, in their order.
void RaiseOwned(Window& owner) {
    // Collected before anything is relinked, because relinking changes the next pointers this loop
    // follows.
    std::vector<Window*> behind;
    for (Window* window = owner.next; window; window = window->next) {
        if (window->owner == &owner) {
            behind.push_back(window);
        }
    }
    for (Window* popup : behind) {
        Unlink(*popup);
        // Each goes directly in front of the owner, behind those raised before it: A and then B
        // end up as A, B, owner. The recursion then does the same for windows owned by the raised
        // one.
        Link(*popup, Desktop(), owner.previous);
        popup->top->behind = nullptr;
        RaiseOwned(*popup);
    }
}

void ChangeOrder(Window& window, const WINDOWPOS& position) {
    Window& parent = *window.parent;
    // Null puts the window in front of its siblings, which is what HWND_TOP, HWND_TOPMOST and
    // HWND_NOTOPMOST come to.
    Window* above = nullptr;
    if (position.hwndInsertAfter == HWND_TOPMOST) {
        window.exStyle |= WS_EX_TOPMOST;
    } else if (position.hwndInsertAfter == HWND_BOTTOM) {
        window.exStyle &= ~WS_EX_TOPMOST;
        // The last child can't be linked behind itself, so its predecessor takes that role. This
        // happens when a topmost window already at the bottom loses its style.
        above = parent.lastChild == &window ? window.previous : parent.lastChild;
    } else if (position.hwndInsertAfter == HWND_NOTOPMOST) {
        window.exStyle &= ~WS_EX_TOPMOST;
    } else if (position.hwndInsertAfter != HWND_TOP) {
        above = Find(position.hwndInsertAfter);
    }
    Unlink(window);
    Link(window, parent, above);
    if (window.IsTopLevel()) {
        if (!(position.flags & SWP_NOOWNERZORDER)) {
            RaiseOwned(window);
        }
        const bool toBottom = position.hwndInsertAfter == HWND_BOTTOM;
        window.top->behind = above && !toBottom ? above->handle : nullptr;
        // A change that came from the display is not sent back to it.
        if (!(position.flags & kFromDisplay)) {
            OrderOnDisplay(window, toBottom && above);
        }
    }
}

/// The move itself: nothing here sends a message.
void CarryOut(Move& move, MovedWindows& moved) {
    // Looked up anew, since announcing a later move of the batch may have destroyed this window.
    Window* window = move.alive ? Find(move.position.hwnd) : nullptr;
    if (!window) {
        move.alive = false;
        return;
    }
    const UINT flags = move.position.flags;
    // SWP_NOCOPYBITS alone keeps a child going, so that it still reaches moved. Top-level windows
    // go on to UpdateOnDisplay even without a change.
    if (ChangesNothing(flags) && !(flags & SWP_NOCOPYBITS) && !window->IsTopLevel()) {
        return;
    }
    // Has to be taken before order, place or style change, as moved gets it as the state from
    // before.
    const Exposure before = Look(*window);
    if (!(flags & SWP_NOZORDER)) {
        ChangeOrder(*window, move.position);
    }
    window->rect = move.rect;
    window->client = move.client;
    // While minimized or maximized, the window keeps the rectangle it had before that state.
    if (!(window->style & (WS_MINIMIZE | WS_MAXIMIZE))) {
        window->normalRect = window->rect;
    }
    if (flags & SWP_SHOWWINDOW) {
        window->style |= WS_VISIBLE;
    } else if (flags & SWP_HIDEWINDOW) {
        window->style &= ~WS_VISIBLE;
    }
    if (window->IsTopLevel()) {
        UpdateOnDisplay(*window, flags);
    }
    ChangedLayout();
    if (!(flags & SWP_NOREDRAW)) {
        moved.Add(*window, before, flags);
    }
}

void ChangeActivation(const Move& move) {
    const HWND handle = move.position.hwnd;
    const UINT flags = move.position.flags;
    const Window* window = Find(handle);
    // With kKeepInput a hidden window keeps its input, and nothing is activated either.
    if (!window || (flags & kKeepInput)) {
        return;
    }
    if (flags & SWP_HIDEWINDOW) {
        ReleaseInput(handle);
    } else if (move.activates && (window->style & WS_VISIBLE)) {
        // Among child windows, only MDI children hear of activation.
        if (window->IsTopLevel()) {
            Activate(handle, ActivationCause::Program);
        } else if (window->exStyle & WS_EX_MDICHILD) {
            SendMessage(handle, WM_CHILDACTIVATE, 0, 0);
        }
    }
}

void Conclude(Move& move) {
    if (!move.alive) {
        return;
    }
    const HWND handle = move.position.hwnd;
    // Comes before the idle check, because a request that changes nothing else may still activate.
    ChangeActivation(move);
    const UINT flags = move.position.flags;
    if (ChangesNothing(flags)) {
        return;
    }
    // Handlers get the real place and size, even where the caller passed zeros along with
    // SWP_NOMOVE and SWP_NOSIZE.
    move.position.x = move.rect.left;
    move.position.y = move.rect.top;
    move.position.cx = move.rect.right - move.rect.left;
    move.position.cy = move.rect.bottom - move.rect.top;
    SendMessage(handle, WM_WINDOWPOSCHANGED, 0, reinterpret_cast<LPARAM>(&move.position));
}

/// All windows of a batch stand at their new places before the first one hears of it.
void Perform(std::vector<Move> moves) {
    for (Move& move : moves) {
        Announce(move);
    }
    {
        // The block ends the life of moved after the last window is in place and before the first
        // Conclude sends a message.
        MovedWindows moved;
        for (Move& move : moves) {
            CarryOut(move, moved);
        }
    }
    for (Move& move : moves) {
        Conclude(move);
    }
}

/// One entry that does what the two would do one after the other.
void Merge(WINDOWPOS& earlier, const WINDOWPOS& later) {
    if (!(later.flags & SWP_NOMOVE)) {
        earlier.x = later.x;
        earlier.y = later.y;
    }
    if (!(later.flags & SWP_NOSIZE)) {
        earlier.cx = later.cx;
        earlier.cy = later.cy;
    }
    if (!(later.flags & SWP_NOZORDER)) {
        earlier.hwndInsertAfter = later.hwndInsertAfter;
    }
    constexpr UINT kVisibility = SWP_SHOWWINDOW | SWP_HIDEWINDOW;
    constexpr UINT kRequests = kVisibility | SWP_FRAMECHANGED | SWP_NOCOPYBITS;
    // The later wish about visibility replaces the earlier one. Show with SWP_NOMOVE, then hide
    // with SWP_NOMOVE and SWP_NOSIZE, gives hide with SWP_NOMOVE: the first entry's size still
    // counts.
    const UINT before = later.flags & kVisibility ? earlier.flags & ~kVisibility : earlier.flags;
    // What is to be left undone must be so in both.
    earlier.flags = ((before | later.flags) & kRequests) | (before & later.flags & ~kRequests);
}

HandleTable<std::vector<Move>, HDWP>& Batches() {
    static HandleTable<std::vector<Move>, HDWP> batches;
    return batches;
}

// A window without a parent has no siblings to be ordered among, and ChangeOrder follows the
// parent pointer unchecked.
bool CanMove(HWND handle) {
    const Window* window = Find(handle);
    return window && window->parent;
}

}  // namespace

// The handle must name a living window, as the first lookup is not checked. With FALSE the message
// carries a single rectangle: the window's on the way in, the client area on the way out.
void CalculateClient(HWND handle) {
    Window* window = Find(handle);
    const POINT corner = CRect(window->rect).TopLeft();
    RECT client = window->rect;
    SendMessage(handle, WM_NCCALCSIZE, FALSE, reinterpret_cast<LPARAM>(&client));
    if ((window = Find(handle))) {
        window->client = CRect(client) - corner;
        window->client.right = std::max(window->client.right, window->client.left);
        window->client.bottom = std::max(window->client.bottom, window->client.top);
    }
}

}  // namespace windows

using namespace windows;

BOOL SetWindowPos(HWND handle, HWND insertAfter, int x, int y, int width, int height, UINT flags) {
    if (!CanMove(handle)) {
        return FALSE;
    }
    // TRUE says that the request was taken up, even if a handler destroys the window on the way.
    Perform({Move{{handle, insertAfter, x, y, width, height, flags}}});
    return TRUE;
}

BOOL MoveWindow(HWND window, int x, int y, int width, int height, BOOL repaint) {
    return SetWindowPos(window, nullptr, x, y, width, height,
                        SWP_NOZORDER | SWP_NOACTIVATE | (repaint ? 0 : SWP_NOREDRAW));
}

BOOL BringWindowToTop(HWND window) {
    return SetWindowPos(window, HWND_TOP, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE);
}

HDWP BeginDeferWindowPos(int) {
    return Batches().Add({});
}

HDWP DeferWindowPos(HDWP batch, HWND window, HWND insertAfter, int x, int y, int width, int height, UINT flags) {
    std::vector<Move>* moves = Batches().Find(batch);
    if (!moves) {
        return nullptr;
    }
    // A window that is gone is left out: callers keep the answer as their batch, and would lose the other moves.
    if (!CanMove(window)) {
        return batch;
    }
    const WINDOWPOS position{window, insertAfter, x, y, width, height, flags};
    // A window has one entry per batch. All entries are announced before any is carried out, so
    // two would both be measured against the old place: after a move from x 10 to 50, a second
    // entry with SWP_NOMOVE would put the window back at 10.
    const auto earlier = std::ranges::find(*moves, window, [](const Move& move) { return move.position.hwnd; });
    if (earlier == moves->end()) {
        moves->push_back({position});
    } else {
        Merge(earlier->position, position);
    }
    return batch;
}

BOOL EndDeferWindowPos(HDWP batch) {
    // Taken out of the table before any message goes out, so nothing a handler defers can alter
    // the moves under way.
    auto moves = Batches().Remove(batch);
    if (!moves) {
        return FALSE;
    }
    Perform(std::move(*moves));
    return TRUE;
}

BOOL GetWindowRect(HWND handle, RECT* rect) {
    const Window* window = Find(handle);
    if (!window) {
        return FALSE;
    }
    *rect = CRect(WindowOrigin(*window), CSize(window->Width(), window->Height()));
    return TRUE;
}

BOOL GetClientRect(HWND handle, RECT* rect) {
    const Window* window = Find(handle);
    if (!window) {
        return FALSE;
    }
    *rect = {0, 0, window->ClientWidth(), window->ClientHeight()};
    return TRUE;
}

int MapWindowPoints(HWND from, HWND to, POINT* points, UINT count) {
    const Window* source = Find(from);
    const Window* target = Find(to);
    // Null is the screen, but a handle that finds no window fails and leaves the points alone. The
    // answer 0 can also mean that both origins coincide.
    if ((from && !source) || (to && !target)) {
        return 0;
    }
    const CPoint start = source ? ClientOrigin(*source) : POINT{};
    const CSize shift = start - (target ? ClientOrigin(*target) : POINT{});
    const bool fromRight = source && source->IsMirrored();
    const bool toRight = target && target->IsMirrored();
    for (UINT i = 0; i < count; ++i) {
        const int fromLeft = fromRight ? source->ClientWidth() - points[i].x : points[i].x;
        // Mirrored windows count x from their right edge. Screen x 130, in a mirrored client area
        // 200 wide that begins at 100, has a shift of -100 and becomes 200 - 130 + 100 = 170.
        points[i].x = toRight ? target->ClientWidth() - fromLeft - shift.cx : fromLeft + shift.cx;
        points[i].y += shift.cy;
    }
    // Mirroring on one side alone reverses left and right: 10 and 30 in a width of 100 become 90
    // and 70, and are swapped to 70 and 90. Mirroring on both sides cancels out.
    if (count == 2 && fromRight != toRight) {
        std::swap(points[0].x, points[1].x);  // two points are the corners of a rectangle
    }
    return MAKELONG(static_cast<DWORD_PTR>(shift.cx), static_cast<DWORD_PTR>(shift.cy));
}

BOOL ScreenToClient(HWND window, POINT* point) {
    // Checked here because MapWindowPoints would take null for the screen, and its 0 doesn't tell
    // failure from no shift.
    if (!IsWindow(window)) {
        return FALSE;
    }
    MapWindowPoints(nullptr, window, point, 1);
    return TRUE;
}

BOOL ClientToScreen(HWND window, POINT* point) {
    if (!IsWindow(window)) {
        return FALSE;
    }
    MapWindowPoints(window, nullptr, point, 1);
    return TRUE;
}

int SetWindowRgn(HWND handle, HRGN region, BOOL redraw) {
    Window* window = Find(handle);
    if (!window || !window->parent) {
        return 0;
    }
    const Exposure before = Look(*window);
    const graphics::Region* given = region ? graphics::FindRegion(region) : nullptr;
    // Kept apart from the shape itself, so that an empty region, which leaves nothing of the
    // window, differs from having none.
    window->shaped = given != nullptr;
    window->shape = given ? *given : graphics::Region();
    // The window has its own copy by now, and the caller's handle ends here.
    if (region) {
        DeleteObject(region);
    }
    ShowShape(*window);
    CutPopups();
    ChangedLayout();
    if (redraw) {
        MovedWindows().Add(*window, before, 0);
    }
    return TRUE;
}

int GetWindowRgn(HWND handle, HRGN region) {
    const Window* window = Find(handle);
    // The caller keeps its region and gets the shape put into it. A window without a shape answers
    // ERROR, not NULLREGION, which stands for an empty shape.
    if (!window || !window->shaped || !graphics::ReplaceRegion(region, window->shape)) {
        return ERROR;
    }
    return window->shape.IsEmpty() ? NULLREGION : window->shape.IsRect() ? SIMPLEREGION : COMPLEXREGION;
}
