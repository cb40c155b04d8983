#include "platform/windows/input/KeptFocus.h"

#include <algorithm>
#include <functional>
#include <ranges>
#include <utility>

#include "platform/windows/input/Activation.h"
#include "platform/windows/input/CaretPainting.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/queue/MessageLoop.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/tree/WindowData.h"

namespace windows {

namespace {

std::vector<HWND> lenders;  // who waits for the keyboard, the last one behind
HWND latest = nullptr;      // who has it, or had it last; nobody who hands it on at once

KeyboardUse UseOf(HWND handle) {
    const Window* window = Find(handle);
    while (window && window->keyboardUse == KeyboardUse::Own) {
        window = window->parent;
    }
    return window ? window->keyboardUse : KeyboardUse::Own;
}

/// A bar or a popup itself has the keyboard for its menus only, and a field in it for a text.
bool IsBar(HWND handle) {
    const Window* const window = Find(handle);
    return window && window->keyboardUse == KeyboardUse::Borrowed;
}

/// A popup belongs to the window that it lies over. What covers others is a place of its own.
const Window* Around(const Window& window) {
    return window.keyboardUse == KeyboardUse::Covering ? nullptr
           : !window.IsTopLevel()                      ? window.parent
           : IsBorrowed(window.handle)                 ? window.owner
                                                       : nullptr;
}

/// The window or document in which the user works when he works in `handle`.
const Window* PlaceAround(HWND handle) {
    const Window* place = Find(handle);
    while (place && !(place->exStyle & WS_EX_MDICHILD) && Around(*place)) {
        place = Around(*place);
    }
    return place;
}

/// The top-level window in which the user sees it.
HWND FrameAround(HWND handle) {
    return KeyboardCarrier(GetAncestor(handle, GA_ROOT));
}

/// Another document may have come forward since.
bool IsInFront(HWND holder) {
    const Window* const place = PlaceAround(holder);
    return place && (!(place->exStyle & WS_EX_MDICHILD) || SendMessage(place->parent->handle, WM_MDIGETACTIVE, 0, 0) ==
                                                               reinterpret_cast<LRESULT>(place->handle));
}

/// Whether the user who goes from the one to the other stays in that place, and borrows no keyboard from there.
bool IsBeside(HWND holder, HWND taker) {
    const bool borrows = IsBar(taker) || (IsBorrowed(taker) && !IsBorrowed(holder));
    const Window* const place = PlaceAround(holder);
    const Window* around = borrows ? nullptr : Find(taker);
    while (around && around != place) {
        around = Around(*around);
    }
    return around != nullptr;
}

bool IsOnlyBorrowed() {
    return !GetFocus() || IsBorrowed(GetFocus());
}

/// Who gets it back then. Null: nobody waits for it here, or can take it.
HWND FindWaiting() {
    const auto canTake = [frame = KeyboardCarrier(GetActiveWindow())](HWND lender) {
        return FrameAround(lender) == frame && IsWindowVisible(lender) && IsWindowEnabled(lender) && IsInFront(lender);
    };
    const auto lender = std::ranges::find_if(lenders | std::views::reverse, canTake);
    return lender == lenders.rend() ? nullptr : *lender;
}

/// Those for whom `isLeft` holds don't get it back, and hear so.
template <class Rule>
void Disappoint(HWND taker, Rule isLeft) {
    const auto left = std::ranges::stable_partition(lenders, std::not_fn(isLeft));
    const std::vector<HWND> told(left.begin(), left.end());
    lenders.erase(left.begin(), left.end());
    const CaretKeeper keeper;
    for (const HWND lender : told) {
        SendMessage(lender, WM_KILLFOCUS, reinterpret_cast<WPARAM>(taker), 0);
    }
}

/// It gets the keyboard back just now.
HWND receiver = nullptr;
struct ReceiverScope {
    explicit ReceiverScope(HWND next) : outer(std::exchange(receiver, next)) {}
    ~ReceiverScope() { receiver = outer; }
    const HWND outer;
};

void GiveBack() {
    const HWND waiting = FindWaiting();
    const HWND taker = waiting ? waiting : KeyboardCarrier(GetActiveWindow());
    // The window that it leaves for another one gives it back, too, when it hears of that.
    if (taker != receiver && IsWindowVisible(taker)) {
        const ReceiverScope scope(taker);
        SetFocus(taker);
    }
}

}  // namespace

bool IsFocusOnlyLent(HWND control) {
    return std::ranges::any_of(lenders, [control](HWND lender) { return IsIn(control, lender); });
}

HWND GetKeptFocus(HWND window) {
    const Window* const data = Find(window);
    const HWND kept = data ? data->keptFocus : nullptr;
    // In a dialog that is not shown yet, nothing is visible.
    const bool isSeen = IsWindowVisible(kept) || !IsWindowVisible(window);
    return IsChild(window, kept) && isSeen && IsWindowEnabled(kept) ? kept : nullptr;
}

void ResumeIn(HWND window) {
    if (!IsChild(window, GetFocus())) {
        const HWND kept = GetKeptFocus(window);
        SetFocus(kept ? kept : window);
    }
}

HWND GetWindowOfUser() {
    const HWND waiting = IsBar(GetFocus()) ? FindWaiting() : nullptr;
    return waiting ? GetAncestor(waiting, GA_ROOT) : GetActiveWindow();
}

HWND GetKeyboardOwner() {
    const HWND waiting = IsOnlyBorrowed() ? FindWaiting() : nullptr;
    return waiting ? waiting : GetFocus();
}

std::vector<HWND> GetKeyboardOwners() {
    std::vector<HWND> owners = lenders;
    owners.push_back(GetFocus());
    return owners;
}

void KeepFocusFor(HWND control) {
    for (Window* window = Find(control); window; window = window->parent) {
        window->keptFocus = IsIn(control, window->keptFocus) ? window->keptFocus : control;
    }
    Disappoint(control, [control](HWND lender) {
        return !IsIn(control, lender) && !IsChild(lender, control) && IsBeside(lender, control);
    });
}

void SetKeyboardUse(HWND handle, KeyboardUse use) {
    if (Window* const window = Find(handle)) {
        window->keyboardUse = use;
    }
}

void ReturnKeyboard() {
    if (IsOnlyBorrowed()) {
        GiveBack();
    }
}

void LeaveField() {
    latest = nullptr;
}

bool IsBorrowed(HWND window) {
    return UseOf(window) == KeyboardUse::Borrowed;
}

bool IsIn(HWND window, HWND other) {
    return other && (other == window || IsChild(window, other));
}

void NoteFocusLeaves(HWND handle, HWND next) {
    if (handle == latest) {
        std::erase(lenders, handle);  // else it hands the keyboard on, and goes on waiting
    }
    // A look at the menus changes nothing.
    for (Window* window = IsBar(handle) ? nullptr : Find(handle); window; window = window->parent) {
        // Who takes it from a window within hands it on.
        window->keptFocus = IsChild(window->handle, next) && !IsBar(next) ? nullptr : handle;
    }
    const Window* const place = PlaceAround(handle);
    const bool isOpen = place && !place->destroying && ((place->style & WS_VISIBLE) || place->hiddenByOwner);
    // A window around it may give it back at once.
    if (handle == latest && isOpen && !IsBar(handle) &&
        ((IsChild(next, handle) && IsWindowVisible(handle)) || !IsBeside(handle, next))) {
        lenders.push_back(handle);
    }
}

void NoteFocusArrived(HWND handle) {
    latest = handle;
    std::erase(lenders, handle);
    Disappoint(handle, [handle](HWND lender) { return IsBeside(lender, handle); });
}

void NoteFocusIsGone(HWND handle) {
    if (const Window* const window = Find(handle); window && window->destroying) {
        Disappoint(nullptr, [handle](HWND lender) { return IsIn(handle, lender); });
    }
    const Window* const window = Find(handle);
    if (window && window->keyboardUse != KeyboardUse::Own && IsIn(handle, GetFocus())) {
        GiveBack();
    }
}

}  // namespace windows
