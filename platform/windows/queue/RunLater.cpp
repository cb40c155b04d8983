#include "platform/windows/queue/RunLater.h"

#include <deque>

#include "platform/base/time/Clock.h"
#include "platform/windows/queue/Exceptions.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/queue/Timer.h"

namespace windows {

namespace {

std::deque<std::function<void()>>& Tasks() {
    static std::deque<std::function<void()>> tasks;
    return tasks;
}

}  // namespace

void RunLater(std::function<void()> task) {
    Tasks().push_back(std::move(task));
    SetTimer(nullptr, 0, 0, [](HWND, UINT, UINT_PTR timer, DWORD) {
        KillTimer(nullptr, timer);
        const std::function<void()> next = std::move(Tasks().front());
        Tasks().pop_front();
        try {
            next();
        } catch (const std::exception&) {
            TellException({nullptr, WM_NULL, 0, 0, GetTickCount(), {}});
        }
    });
}

}  // namespace windows
