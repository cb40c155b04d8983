#include "platform/windows/input/KeptFocus.h"

#include <algorithm>
#include <functional>
#include <ranges>

#include "platform/windows/input/CaretPainting.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/queue/MessageLoop.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/tree/WindowData.h"

namespace windows {

namespace {

std::vector<HWND> lenders;  // who waits for the keyboard, the last one behind
BorrowerRule borrowerRule = nullptr;

bool IsBorrowed(HWND holder) {
    return holder && borrowerRule && borrowerRule(holder);
}

bool IsIn(HWND window, HWND other) {
    return other && (other == window || IsChild(window, other));
}

/// A popup belongs to the window that it lies over.
const Window* Around(const Window& window) {
    return !window.IsTopLevel() ? window.parent : IsBorrowed(window.handle) ? window.owner : nullptr;
}

/// The window or document in which the user works when he works in `handle`.
const Window* PlaceAround(HWND handle) {
    const Window* place = Find(handle);
    while (place && !(place->exStyle & WS_EX_MDICHILD) && Around(*place)) {
        place = Around(*place);
    }
    return place;
}

/// Whether the user who goes from the one to the other stays in that place, and borrows no keyboard from there.
bool IsBeside(HWND holder, HWND taker) {
    const bool borrows =
        IsBorrowed(taker) && !(IsBorrowed(holder) && GetAncestor(holder, GA_ROOT) == GetAncestor(taker, GA_ROOT));
    const Window* const place = PlaceAround(holder);
    const Window* around = borrows ? nullptr : Find(taker);
    while (around && around != place) {
        around = Around(*around);
    }
    return around != nullptr;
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

void DisappointBeside(HWND taker) {
    Disappoint(taker, [taker](HWND lender) { return IsBeside(lender, taker); });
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

HWND GetKeyboardOwner() {
    const HWND focus = GetFocus();
    const auto owner = std::ranges::find_if_not(lenders | std::views::reverse, IsBorrowed);
    return (focus && !IsBorrowed(focus)) || owner == lenders.rend() ? focus : *owner;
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
    Disappoint(control, [control](HWND lender) { return !IsIn(control, lender) && IsBeside(lender, control); });
}

void SetBorrowerRule(BorrowerRule rule) {
    borrowerRule = rule;
}

void NoteFocusLeaves(HWND handle, HWND next) {
    std::erase(lenders, handle);
    for (Window* window = Find(handle); window; window = window->parent) {
        // Who takes it from a window within hands it on.
        window->keptFocus = IsIn(window->handle, next) && window->handle != next ? nullptr : handle;
    }
    const Window* const place = PlaceAround(handle);
    const bool isOpen = place && !place->destroying && ((place->style & WS_VISIBLE) || place->hiddenByOwner);
    if (isOpen && !IsBeside(handle, next)) {
        lenders.push_back(handle);
    }
}

void NoteFocusArrived(HWND handle) {
    std::erase(lenders, handle);
    DisappointBeside(handle);
}

void NoteFocusIsGone(HWND handle) {
    const Window* const window = Find(handle);
    if (window && (window->destroying || !((window->style & WS_VISIBLE) || window->hiddenByOwner))) {
        Disappoint(nullptr, [handle](HWND lender) { return IsIn(handle, lender); });
    }
}

}  // namespace windows
