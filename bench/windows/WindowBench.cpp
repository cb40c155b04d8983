// What windows and messages cost. Each figure stands beside a yardstick taken in the same run; a plain virtual call
// through a queue of the standard library for messages, an empty program for the first frame.

#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <deque>
#include <functional>
#include <mutex>

#include "platform/windows/WindowPlatform.h"

namespace {

using Clock = std::chrono::steady_clock;

constexpr int kRounds = 1'000'000;

double Seconds(Clock::duration duration) {
    return std::chrono::duration<double>(duration).count();
}

double NanosecondsEach(int rounds, const std::function<void()>& work) {
    const auto start = Clock::now();
    work();
    return Seconds(Clock::now() - start) * 1e9 / rounds;
}

double ProcessorSeconds() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    const auto seconds = [](const timeval& time) {
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) * 1e-6;
    };
    return seconds(usage.ru_utime) + seconds(usage.ru_stime);
}

int handled = 0;

LRESULT Count(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_USER) {
        return ++handled;
    }
    return DefWindowProc(window, message, wParam, lParam);
}

HWND CreateMain() {
    WNDCLASS kind{};
    kind.lpfnWndProc = Count;
    kind.lpszClassName = u"Bench";
    RegisterClass(&kind);
    return CreateWindow(u"Bench", u"Bench", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 50, 50, 800, 600, nullptr, nullptr,
                        nullptr, nullptr);
}

void Messages(HWND window) {
    const double posted = NanosecondsEach(kRounds, [&] {
        MSG message;
        for (int i = 0; i < kRounds; ++i) {
            PostMessage(window, WM_USER, 0, 0);
            GetMessage(&message, nullptr, 0, 0);
            DispatchMessage(&message);
        }
    });
    const double sent = NanosecondsEach(kRounds, [&] {
        for (int i = 0; i < kRounds; ++i) {
            SendMessage(window, WM_USER, 0, 0);
        }
    });
    const double yardstick = NanosecondsEach(kRounds, [&] {
        std::deque<MSG> queue;
        std::mutex mutex;
        const std::function<void(const MSG&)> handler = [](const MSG&) { ++handled; };
        for (int i = 0; i < kRounds; ++i) {
            {
                const std::scoped_lock lock(mutex);
                queue.push_back(
                    {window, WM_USER, 0, 0, static_cast<DWORD>(Clock::now().time_since_epoch().count()), {}});
            }
            const std::scoped_lock lock(mutex);
            handler(queue.front());
            queue.pop_front();
        }
    });
    std::printf("post, take, dispatch  %7.0f ns   (queue with a lock: %.0f ns)\n", posted, yardstick);
    std::printf("send                  %7.0f ns\n", sent);
}

void Windows(HWND window) {
    constexpr int kWindows = 10'000;
    const double made = NanosecondsEach(kWindows, [&] {
        for (int i = 0; i < kWindows; ++i) {
            DestroyWindow(
                CreateWindow(u"Bench", u"", WS_CHILD | WS_VISIBLE, 0, 0, 20, 20, window, nullptr, nullptr, nullptr));
        }
    });
    std::printf("create, destroy child %7.0f ns\n", made);
}

void RunUntilTimer(UINT milliseconds) {
    const UINT_PTR timer = SetTimer(nullptr, 0, milliseconds, nullptr);
    MSG message;
    do {
        GetMessage(&message, nullptr, 0, 0);
        DispatchMessage(&message);
    } while (message.message != WM_TIMER);
    KillTimer(nullptr, timer);
}

void Idle() {
    RunUntilTimer(10);
    const double before = ProcessorSeconds();
    RunUntilTimer(1000);
    std::printf("idle for a second     %7.2f ms of processor time\n", (ProcessorSeconds() - before) * 1e3);
}

/// Starts this program again and waits for the byte that it writes when it is ready.
double StartUntilReady(const char* program, const char* argument) {
    int ends[2];
    if (pipe(ends) != 0) {
        return 0;
    }
    const auto start = Clock::now();
    const pid_t child = fork();
    if (child == 0) {
        dup2(ends[1], STDOUT_FILENO);
        execl(program, program, argument, nullptr);
        _exit(1);
    }
    char ready;
    const bool answered = read(ends[0], &ready, 1) == 1;
    const double seconds = Seconds(Clock::now() - start);
    waitpid(child, nullptr, 0);
    close(ends[0]);
    close(ends[1]);
    return answered ? seconds : 0;
}

}  // namespace

int main(int argumentCount, char** arguments) {
    const char* argument = argumentCount > 1 ? arguments[1] : "";
    if (std::strcmp(argument, "empty") == 0) {
        return write(STDOUT_FILENO, "x", 1) == 1 ? 0 : 1;
    }
    const HWND window = CreateMain();
    UpdateWindow(window);
    // The picture goes to the screen before the program waits for the first time.
    RunUntilTimer(USER_TIMER_MINIMUM);
    if (std::strcmp(argument, "frame") == 0) {
        return write(STDOUT_FILENO, "x", 1) == 1 ? 0 : 1;
    }
    Messages(window);
    Windows(window);
    Idle();
    double frame = 1;
    double empty = 1;
    for (int i = 0; i < 10; ++i) {
        frame = std::min(frame, StartUntilReady(arguments[0], "frame"));
        empty = std::min(empty, StartUntilReady(arguments[0], "empty"));
    }
    std::printf("start to first frame  %7.0f ms   (an empty program: %.0f ms)\n", frame * 1e3 - USER_TIMER_MINIMUM,
                empty * 1e3);
}
