// How long a user waits for the application's first window: from its start until the screen looks as it will. The
// yardstick is an empty window of the bare toolkit, started in turn with it.
//
// Needs a session with a display that nothing else paints on: dbus-run-session -- xvfb-run -a StartBench

#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <thread>
#include <vector>

namespace {

using Clock = std::chrono::steady_clock;
using std::chrono::milliseconds;

/// Some rows of the screen, which is enough to see whether it changes.
using Look = std::vector<unsigned long>;

struct Sample {
    double milliseconds;
    Look look;
};

Look LookAt(Display* display) {
    constexpr int kRows = 24;
    const int screen = DefaultScreen(display);
    const int width = DisplayWidth(display, screen);
    Look look;
    for (int row = 0; row < kRows; ++row) {
        const int y = DisplayHeight(display, screen) * (2 * row + 1) / (2 * kRows);
        XImage* const image = XGetImage(display, DefaultRootWindow(display), 0, y, width, 1, AllPlanes, ZPixmap);
        for (int x = 0; x < width; x += 2) {
            look.push_back(XGetPixel(image, x, 0));
        }
        XDestroyImage(image);
    }
    return look;
}

/// But for a blinking caret.
bool IsSame(const Look& one, const Look& other) {
    std::size_t different = 0;
    for (std::size_t i = 0; i < one.size(); ++i) {
        different += one[i] != other[i] ? 1 : 0;
    }
    return different <= 4;
}

pid_t Start(const std::filesystem::path& program) {
    const pid_t child = ::fork();
    if (child == 0) {
        ::execl(program.c_str(), program.c_str(), nullptr);
        std::_Exit(127);
    }
    return child;
}

/// In milliseconds.
struct Times {
    std::vector<double> untilPainted;
    std::vector<double> ofProcessor;  ///< other programs disturb this less
};

void Measure(Display* display, const std::filesystem::path& program, Times& times) {
    constexpr milliseconds kQuiet(500);
    constexpr milliseconds kPatience(20'000);
    const Look empty = LookAt(display);
    const auto start = Clock::now();
    const pid_t child = Start(program);
    std::vector<Sample> changes;
    auto lastChange = start;
    while (changes.empty() || Clock::now() - lastChange < kQuiet) {
        Look look = LookAt(display);
        const auto now = Clock::now();
        if (now - start > kPatience) {
            std::fprintf(stderr, "%s shows nothing that stays\n", program.c_str());
            std::exit(1);
        }
        if (!IsSame(look, changes.empty() ? empty : changes.back().look)) {
            changes.push_back({std::chrono::duration<double, std::milli>(now - start).count(), std::move(look)});
            lastChange = now;
        }
        std::this_thread::sleep_for(milliseconds(1));
    }
    ::kill(child, SIGKILL);
    rusage usage{};
    ::wait4(child, nullptr, 0, &usage);
    // So that the next one starts on an empty screen.
    while (!IsSame(LookAt(display), empty)) {
        XClearWindow(display, DefaultRootWindow(display));
        std::this_thread::sleep_for(milliseconds(5));
    }
    times.untilPainted.push_back(changes.back().milliseconds);
    const auto inMilliseconds = [](const timeval& time) { return 1e3 * time.tv_sec + 1e-3 * time.tv_usec; };
    times.ofProcessor.push_back(inMilliseconds(usage.ru_utime) + inMilliseconds(usage.ru_stime));
}

double Median(std::vector<double> times) {
    std::ranges::sort(times);
    return times[times.size() / 2];
}

}  // namespace

int main(int, char** arguments) {
    Display* const display = XOpenDisplay(nullptr);
    if (!display) {
        std::fputs("There is no display: dbus-run-session -- xvfb-run -a StartBench\n", stderr);
        return 1;
    }
    const std::filesystem::path folder = std::filesystem::absolute(arguments[0]).parent_path();
    Times bare;
    Times application;
    constexpr int kRuns = 21;
    for (int run = 0; run < kRuns; ++run) {
        Measure(display, folder / "BareWindow", bare);
        Measure(display, folder / "zedaduvo", application);
    }
    const auto compare = [](const char* what, const std::vector<double>& yardstick, const std::vector<double>& own) {
        std::printf("%s %6.0f ms, the empty window %6.0f ms: %.2f times as long\n", what, Median(own),
                    Median(yardstick), Median(own) / Median(yardstick));
    };
    compare("until the wizard is painted", bare.untilPainted, application.untilPainted);
    compare("processor time             ", bare.ofProcessor, application.ofProcessor);
    XCloseDisplay(display);
    return 0;
}
