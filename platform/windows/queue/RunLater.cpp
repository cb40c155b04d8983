#include "platform/windows/queue/RunLater.h"

#include <map>

#include "platform/base/time/Clock.h"
#include "platform/windows/queue/Exceptions.h"
#include "platform/windows/queue/Life.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/queue/Timer.h"

namespace windows {

namespace {

struct Task {
    std::function<void()> run;
    bool isOfTimer;
};

std::map<UINT_PTR, Task>& Tasks() {
    static std::map<UINT_PTR, Task> tasks;
    return tasks;
}

void Run(HWND, UINT, UINT_PTR number, DWORD) {
    const auto task = Tasks().extract(number);
    const HandlerScope handler(task.mapped().isOfTimer);
    try {
        task.mapped().run();
    } catch (const std::exception&) {
        TellException({nullptr, WM_NULL, 0, 0, GetTickCount(), {}});
    }
}

}  // namespace

void RunLater(std::function<void()> task) {
    static UINT_PTR lastNumber = 0;
    Tasks().insert({++lastNumber, {std::move(task), underWay.isInTimer}});
    // Every loop calls the procedure in a timer's message. A timer itself would wait until there is no input left.
    PostMessage(nullptr, WM_TIMER, lastNumber, reinterpret_cast<LPARAM>(&Run));
}

}  // namespace windows
