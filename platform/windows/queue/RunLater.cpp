#include "platform/windows/queue/RunLater.h"

#include <map>

#include "platform/base/time/Clock.h"
#include "platform/windows/queue/Exceptions.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/queue/Timer.h"

namespace windows {

namespace {

std::map<UINT_PTR, std::function<void()>>& Tasks() {
    static std::map<UINT_PTR, std::function<void()>> tasks;
    return tasks;
}

void Run(HWND, UINT, UINT_PTR number, DWORD) {
    const auto task = Tasks().extract(number);
    try {
        task.mapped()();
    } catch (const std::exception&) {
        TellException({nullptr, WM_NULL, 0, 0, GetTickCount(), {}});
    }
}

}  // namespace

void RunLater(std::function<void()> task) {
    static UINT_PTR lastNumber = 0;
    Tasks().emplace(++lastNumber, std::move(task));
    // Every loop calls the procedure in a timer's message. A timer itself would wait until there is no input left.
    PostMessage(nullptr, WM_TIMER, lastNumber, reinterpret_cast<LPARAM>(&Run));
}

}  // namespace windows
