#include "platform/base/time/Clock.h"

#include <atomic>
#include <chrono>
#include <thread>

namespace {

/// Microseconds; 0 while the clock is the real one.
std::atomic<ULONGLONG> simulatedTime = 0;
constexpr ULONGLONG kMicroseconds = 1000;

}  // namespace

ULONGLONG GetTickCount64() {
    // Loops that wait by looking at the clock must end.
    constexpr ULONGLONG kReadingTakes = 2;
    if (simulatedTime.load(std::memory_order_relaxed) != 0) {
        return (simulatedTime += kReadingTakes) / kMicroseconds;
    }
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    return static_cast<ULONGLONG>(std::chrono::duration_cast<std::chrono::milliseconds>(now).count());
}

DWORD GetTickCount() {
    return static_cast<DWORD>(GetTickCount64());
}

void Sleep(DWORD milliseconds) {
    if (simulatedTime != 0) {
        simulatedTime += milliseconds * kMicroseconds;
        return;
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

void SimulateClock() {
    simulatedTime = (GetTickCount64() + 1) * kMicroseconds;
}

bool IsClockSimulated() {
    return simulatedTime != 0;
}
