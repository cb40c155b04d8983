/*
 * Keeps one table of timers, the program's and the layer's own, and hands the program's ticks out
 * as WM_TIMER messages. Nothing here fires by itself: MillisecondsToNextTimer tells how long may
 * be waited, and TakeTimer then looks at what is due, calling the layer's work directly. An entry
 * with work set is the layer's, and the calls that set, find, take or remove a program's timer
 * pass over it. The table has no lock: SetTimer and KillTimer go through AskForWindow when another
 * thread calls them.
 */
#include "platform/windows/queue/Timer.h"

#include <algorithm>
#include <limits>
#include <vector>

#include "platform/base/time/Clock.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/queue/OtherThreads.h"
#include "platform/windows/queue/TimerTable.h"
#include "platform/windows/tree/Window.h"

namespace windows {

namespace {

struct Timer {
    HWND window = nullptr;
    UINT_PTR id = 0;
    UINT period = 0;
    TIMERPROC procedure = nullptr;
    void (*work)() = nullptr;  ///< the layer's own
    ULONGLONG due = 0;
    ULONGLONG set = 0;  ///< when the program did so last
};

std::vector<Timer>& Timers() {
    static std::vector<Timer> timers;
    return timers;
}

/// Late ticks are dropped, but the beat is kept as long as the program keeps up.
void SetNextTime(Timer& timer, ULONGLONG now) {
    // With a period of 100 and due at 1000, a tick taken at 1030 is next due at 1100. Taken at
    // 1250 it would be due in the past, so the beat starts afresh with 1350.
    timer.due += timer.period;
    if (timer.due <= now) {
        timer.due = now + timer.period;
    }
}

void RunOwnWork(ULONGLONG now) {
    for (std::size_t i = 0; i < Timers().size(); ++i) {
        if (Timer& timer = Timers()[i]; timer.work && timer.due <= now) {
            // Set before the call: the work may itself use RunRegularly or SetTimer, which change
            // the vector and can leave this reference dangling. The loop goes by index for the
            // same reason.
            SetNextTime(timer, now);
            timer.work();
        }
    }
}

}  // namespace

void RunRegularly(void (*work)(), UINT milliseconds) {
    auto& timers = Timers();
    std::erase_if(timers, [&](const Timer& timer) { return timer.work == work; });
    if (milliseconds > 0) {
        timers.push_back({.period = milliseconds, .work = work, .due = GetTickCount64() + milliseconds});
    }
}

bool TakeTimer(HWND window, MSG& message, bool remove) {
    if (Timers().empty()) {
        return false;
    }
    const ULONGLONG now = GetTickCount64();
    RunOwnWork(now);
    Timer* next = nullptr;
    for (Timer& timer : Timers()) {
        const bool wanted =
            !timer.work && timer.due <= now && (!window || timer.window == window || IsChild(window, timer.window));
        if (wanted && (!next || timer.due < next->due)) {
            next = &timer;
        }
    }
    if (!next) {
        return false;
    }
    message = {
        next->window, WM_TIMER, next->id, reinterpret_cast<LPARAM>(next->procedure), static_cast<DWORD>(now), {}};
    // Without `remove` the due time stays, and the next call finds the same tick again.
    if (remove) {
        SetNextTime(*next, now);
    }
    return true;
}

ULONGLONG TimeOfSetting(const MSG& message) {
    const auto timer = std::ranges::find_if(Timers(), [&](const Timer& each) {
        return !each.work && each.window == message.hwnd && each.id == message.wParam;
    });
    return timer == Timers().end() ? 0 : timer->set;
}

int MillisecondsToNextTimer() {
    // The layer's own work counts too, so that a wait ends in time for it.
    const auto next = std::ranges::min_element(Timers(), {}, &Timer::due);
    if (next == Timers().end()) {
        return -1;
    }
    const ULONGLONG now = GetTickCount64();
    constexpr ULONGLONG kLongest = std::numeric_limits<int>::max();
    return next->due <= now ? 0 : static_cast<int>(std::min(next->due - now, kLongest));
}

void ForgetTimers(HWND window) {
    // The layer's entries have a null window, so without the second condition a null argument
    // would remove them.
    std::erase_if(Timers(), [&](const Timer& timer) { return timer.window == window && !timer.work; });
}

std::size_t TimerCount() {
    return Timers().size();
}

}  // namespace windows

using namespace windows;

UINT_PTR SetTimer(HWND window, UINT_PTR id, UINT milliseconds, TIMERPROC procedure) {
    static UINT_PTR lastId = 0;
    if (!IsWindowThread()) {
        // One without a window would be the thread's own, and that has no message loop.
        return static_cast<UINT_PTR>(
            AskForWindow(window, [=] { return static_cast<LRESULT>(SetTimer(window, id, milliseconds, procedure)); }));
    }
    if (window && !IsWindow(window)) {
        return 0;
    }
    auto& timers = Timers();
    auto timer = std::ranges::find_if(
        timers, [&](const Timer& each) { return !each.work && each.window == window && each.id == id; });
    if (timer == timers.end()) {
        // Without a window the ids are the system's.
        timers.push_back({.window = window, .id = window ? id : ++lastId});
        // push_back may have moved the entries, so the iterator is taken anew.
        timer = timers.end() - 1;
    }
    timer->period = std::clamp(milliseconds, USER_TIMER_MINIMUM, USER_TIMER_MAXIMUM);
    timer->procedure = procedure;
    timer->set = GetTickCount64();
    timer->due = timer->set + timer->period;
    // 0 means failure, so a window's timer with the id 0 answers 1. It is still stored under 0,
    // and KillTimer needs 0 to find it.
    return window && !id ? 1 : timer->id;
}

BOOL KillTimer(HWND window, UINT_PTR id) {
    if (!IsWindowThread()) {
        return AskForWindow(window, [=] { return LRESULT{KillTimer(window, id)}; }) != 0;
    }
    return std::erase_if(Timers(), [&](const Timer& timer) {
               return !timer.work && timer.window == window && timer.id == id;
           }) > 0;
}
