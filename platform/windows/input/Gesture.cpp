#include "platform/windows/input/Gesture.h"

#include <cmath>
#include <cstdlib>
#include <map>
#include <optional>

#include "platform/base/Geometry.h"
#include "platform/base/system/ScopedValue.h"
#include "platform/windows/WindowPlatform.h"
#include "platform/windows/input/Pointer.h"

namespace windows {

namespace {

struct Wishes {
    DWORD pan = 0;
    DWORD zoom = 0;
};

std::map<HWND, Wishes>& AllWishes() {
    static std::map<HWND, Wishes> wishes;
    return wishes;
}

/// The gesture whose message is being handled.
const GESTUREINFO* current = nullptr;

/// From the first finger down to the last one up.
class Stroke {
public:
    explicit Stroke(const desktop::TouchInput& touch) : start_(Measure(touch)), last_(start_) {
        for (target_ = WindowFromPoint(start_.middle); target_; target_ = GetAncestor(target_, GA_PARENT)) {
            if (const auto found = AllWishes().find(target_); found != AllWishes().end()) {
                wishes_ = found->second;
                break;
            }
        }
    }

    std::vector<desktop::MouseInput> Follow(const desktop::TouchInput& touch) {
        std::vector<desktop::MouseInput> mouse;
        const Fingers now = touch.points.empty() ? last_ : Measure(touch);
        if (now.count != last_.count && meaning_ != Meaning::Mouse) {
            // The middle jumps when a finger comes or goes: the gesture starts anew.
            EndGesture();
            start_ = now;
        }
        last_ = now;
        if (meaning_ == Meaning::Open) {
            Decide(touch.points.empty(), mouse);
        }
        if (meaning_ == Meaning::Mouse) {
            mouse.push_back(
                {now.first, touch.points.empty() ? desktop::MouseButton::Left : desktop::MouseButton::None, false});
        } else if (touch.points.empty()) {
            EndGesture();
        } else if (meaning_ != Meaning::Open) {
            Send(last_, 0);
        }
        return mouse;
    }

private:
    enum class Meaning { Open, Mouse, Pan, Zoom };
    struct Fingers {
        std::size_t count = 0;
        CPoint first;
        CPoint middle;
        int distance = 0;
    };

    static Fingers Measure(const desktop::TouchInput& touch) {
        const CPoint first = touch.points.front();
        const CPoint second = touch.points[touch.points.size() > 1 ? 1 : 0];
        return {touch.points.size(), first, CPoint((first.x + second.x) / 2, (first.y + second.y) / 2),
                static_cast<int>(std::lround(std::hypot(first.x - second.x, first.y - second.y)))};
    }

    void Decide(bool isOver, std::vector<desktop::MouseInput>& mouse) {
        const CSize moved = last_.middle - start_.middle;
        const int slack = 2 * GetSystemMetrics(SM_CXDRAG);
        const int travel = std::max(std::abs(moved.cx), std::abs(moved.cy));
        const int spread = std::abs(last_.distance - start_.distance);
        isUpright_ = std::abs(moved.cy) >= std::abs(moved.cx);
        const DWORD oneFinger =
            isUpright_ ? GC_PAN_WITH_SINGLE_FINGER_VERTICALLY : GC_PAN_WITH_SINGLE_FINGER_HORIZONTALLY;
        const bool isAlone = last_.count == 1;
        if (!isAlone && wishes_.zoom && spread > slack && spread > travel) {
            meaning_ = Meaning::Zoom;
        } else if (travel > slack && (wishes_.pan & (isAlone ? oneFinger : ~DWORD{}))) {
            meaning_ = Meaning::Pan;
        } else if (isAlone && !hadGesture_ && (isOver || travel > slack || (!wishes_.pan && !wishes_.zoom))) {
            meaning_ = Meaning::Mouse;
            mouse.push_back({start_.first, desktop::MouseButton::None, false});
            mouse.push_back({start_.first, desktop::MouseButton::Left, true});
        }
        hadGesture_ = hadGesture_ || !isAlone;
        if (meaning_ == Meaning::Pan || meaning_ == Meaning::Zoom) {
            hadGesture_ = true;
            Send(start_, GF_BEGIN);
        }
    }

    void EndGesture() {
        if (meaning_ != Meaning::Open) {
            Send(last_, GF_END);
        }
        meaning_ = Meaning::Open;
    }

    void Send(const Fingers& fingers, DWORD flags) const {
        CPoint place = fingers.middle;
        // In the gutter a pan keeps to the direction in which it began, until it strays far.
        const int gutter = 4 * GetSystemMetrics(SM_CXICON) / 3;
        LONG& across = isUpright_ ? place.x : place.y;
        const LONG begun = isUpright_ ? start_.middle.x : start_.middle.y;
        if (meaning_ == Meaning::Pan && (wishes_.pan & GC_PAN_WITH_GUTTER) && std::abs(across - begun) < gutter) {
            across = begun;
        }
        const GESTUREINFO info{sizeof info,
                               flags,
                               meaning_ == Meaning::Pan ? GID_PAN : GID_ZOOM,
                               target_,
                               {static_cast<SHORT>(place.x), static_cast<SHORT>(place.y)},
                               static_cast<ULONGLONG>(fingers.distance)};
        const ScopedValue scope(current, &info);
        SendMessage(target_, WM_GESTURE, info.dwID, reinterpret_cast<LPARAM>(&info));
    }

    Fingers start_;
    Fingers last_;
    HWND target_ = nullptr;
    Wishes wishes_;
    Meaning meaning_ = Meaning::Open;
    bool isUpright_ = true;
    bool hadGesture_ = false;  ///< a finger that is left over from it makes no click
};

}  // namespace

std::vector<desktop::MouseInput> HandleTouch(const desktop::TouchInput& touch) {
    static std::optional<Stroke> stroke;
    if (!stroke && touch.points.empty()) {
        return {};
    }
    // A copy: the handler of a gesture may run a loop in which the next touches come.
    Stroke followed = stroke ? *stroke : Stroke(touch);
    std::vector<desktop::MouseInput> mouse = followed.Follow(touch);
    stroke = touch.points.empty() ? std::nullopt : std::optional(followed);
    return mouse;
}

}  // namespace windows

using namespace windows;

BOOL SetGestureConfig(HWND window, DWORD, UINT count, const GESTURECONFIG* wishes, UINT) {
    if (!IsWindow(window) || !wishes) {
        return FALSE;
    }
    std::erase_if(AllWishes(), [](const auto& entry) { return !IsWindow(entry.first); });
    Wishes& kept = AllWishes()[window];
    for (const GESTURECONFIG* wish = wishes; wish != wishes + count; ++wish) {
        if (wish->dwID == 0 || wish->dwID == GID_PAN) {
            kept.pan = wish->dwBlock & GC_PAN ? 0 : (kept.pan | wish->dwWant) & ~wish->dwBlock;
        }
        if (wish->dwID == 0 || wish->dwID == GID_ZOOM) {
            kept.zoom = (kept.zoom | wish->dwWant) & ~wish->dwBlock;
        }
    }
    return TRUE;
}

BOOL GetGestureInfo(HGESTUREINFO gesture, GESTUREINFO* info) {
    if (!current || reinterpret_cast<const GESTUREINFO*>(gesture) != current || !info) {
        return FALSE;
    }
    *info = *current;
    return TRUE;
}

BOOL CloseGestureInfoHandle(HGESTUREINFO gesture) {
    return gesture && reinterpret_cast<const GESTUREINFO*>(gesture) == current;
}
