#include "platform/windows/input/KeptFocus.h"

#include <utility>
#include <vector>

#include "platform/windows/input/Activation.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/queue/MessageLoop.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/tree/WindowData.h"

namespace windows {

namespace {

bool IsIn(HWND window, HWND other) {
    return other && (other == window || IsChild(window, other));
}

/// The window or document in which the user works when he works in `handle`.
Window* PlaceAround(HWND handle) {
    Window* place = Find(handle);
    while (place && !place->IsTopLevel() && !(place->exStyle & WS_EX_MDICHILD)) {
        place = place->parent;
    }
    return place;
}

bool IsOpen(const Window& window) {
    return !window.destroying && ((window.style & WS_VISIBLE) || window.hiddenByOwner);
}

/// Those who have lent the keyboard and don't get it back.
class Disappointed {
public:
    void Forget(Window& window) {
        const KeptFocus kept = std::exchange(window.keptFocus, {});
        if (kept.isLent && PlaceAround(kept.holder) == &window) {
            holders_.push_back(kept.holder);
        }
    }
    void Tell(HWND taker) const {
        for (const HWND holder : holders_) {
            SendMessage(holder, WM_KILLFOCUS, reinterpret_cast<WPARAM>(taker), 0);
        }
    }

private:
    std::vector<HWND> holders_;
};

}  // namespace

HWND GetKeptFocus(HWND window) {
    const Window* const data = Find(window);
    const HWND holder = data ? data->keptFocus.holder : nullptr;
    // In a dialog that is not shown yet, nothing is visible.
    const bool isSeen = IsWindowVisible(holder) || !IsWindowVisible(window);
    return IsChild(window, holder) && isSeen && IsWindowEnabled(holder) ? holder : nullptr;
}

HWND GetFocusOrKept() {
    const HWND focus = GetFocus();
    const Window* const left = Find(GetLastActiveWindow());
    return focus || !left ? focus : left->keptFocus.holder;
}

bool IsFocusOnlyLent(HWND control) {
    const Window* const place = PlaceAround(control);
    return place && place->keptFocus.isLent && IsIn(control, place->keptFocus.holder);
}

void KeepFocusFor(HWND control) {
    Disappointed disappointed;
    for (Window* window = Find(control); window && window->parent; window = window->parent) {
        if (!IsIn(window->handle, GetFocus()) && !IsIn(control, window->keptFocus.holder)) {
            disappointed.Forget(*window);
            window->keptFocus.holder = control;
        }
    }
    disappointed.Tell(nullptr);
}

void NoteFocusLeaves(HWND handle, HWND next) {
    for (Window* window = Find(handle); window && window->parent; window = window->parent) {
        const bool staysInside = IsIn(window->handle, next);
        window->keptFocus = staysInside ? KeptFocus{} : KeptFocus{handle, IsOpen(*window)};
    }
}

void NoteFocusArrived(HWND handle) {
    Disappointed disappointed;
    for (Window* window = Find(handle); window && window->parent; window = window->parent) {
        if (window->keptFocus.holder == handle) {
            window->keptFocus = {};
        } else if (!IsChild(handle, window->keptFocus.holder)) {  // a frame has it on the way to its control
            disappointed.Forget(*window);
        }
    }
    disappointed.Tell(handle);
}

void NoteFocusIsGone(HWND handle) {
    Disappointed disappointed;
    for (Window* window = Find(handle); window && window->parent; window = window->parent) {
        if (IsIn(handle, window->keptFocus.holder) && (window->handle != handle || !IsOpen(*window))) {
            const HWND holder = window->keptFocus.holder;
            disappointed.Forget(*window);
            window->keptFocus.holder = window->handle == handle ? holder : nullptr;
        }
    }
    disappointed.Tell(nullptr);
}

}  // namespace windows
