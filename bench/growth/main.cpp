// Does the same work on so many things and on twice as many, and prints by how much it takes longer: 2 is as it should
// be, 4 is the square. Compared within one run, so that another program's load counts for both.
//
//   GrowthBench [TEXT]                       only the work that has this in its name
//   beside_reader.py GrowthBench [TEXT]      while a screen reader hears of it

#include <QAccessible>
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <string_view>

#include "bench/growth/Growth.h"
#include "platform/app/core/WinApp.h"
#include "platform/base/time/Clock.h"
#include "platform/controls/StandardControls.h"
#include "tests/support/TemporaryFolder.h"

namespace {

constexpr int kRounds = 5;

/// By turns, the quickest of each: what else runs on the machine only adds.
std::pair<double, double> Measure(const Job& job) {
    double single = 1e9;
    double twice = 1e9;
    for (int round = 0; round < kRounds; ++round) {
        single = std::min(single, job.work(job.size));
        twice = std::min(twice, job.work(2 * job.size));
    }
    return {single, twice};
}

/// It takes a moment until a desktop with screen readers wants to hear.
void AwaitReaders() {
    const DWORD start = ::GetTickCount();
    while (std::getenv("QT_LINUX_ACCESSIBILITY_ALWAYS_ON") && !QAccessible::isActive() &&
           ::GetTickCount() - start < 5000) {
        MSG message;
        ::PeekMessage(&message, nullptr, 0, 0, PM_NOREMOVE);
    }
}

}  // namespace

std::u16string WordsOf(char16_t firstLetter, int letters, int length, unsigned seed) {
    std::mt19937 random(seed);
    std::u16string text;
    while (static_cast<int>(text.size()) < length) {
        for (unsigned letter = 0; letter < 2 + random() % 6; ++letter) {
            text += static_cast<char16_t>(firstLetter + random() % static_cast<unsigned>(letters));
        }
        text += u' ';
    }
    text.resize(static_cast<std::size_t>(length));
    return text;
}

std::u16string Mixed(int length) {
    std::u16string text;
    for (unsigned word = 0; static_cast<int>(text.size()) < length; ++word) {
        text += word % 2 ? WordsOf(u'a', 26, 7, word) : Hebrew(7, word);
    }
    text.resize(static_cast<std::size_t>(length));
    return text;
}

int main(int argumentCount, char** arguments) {
    const support::TemporaryFolder settings;
    setenv("XDG_CONFIG_HOME", settings.path().c_str(), 1);
    setenv("QT_QPA_PLATFORM", "offscreen", 0);
    CWinApp application;
    controls::RegisterStandardControls();
    AwaitReaders();
    const std::string_view wanted = argumentCount > 1 ? arguments[1] : "";
    int steep = 0;
    for (const auto family : {TextJobs, ListJobs, GridJobs, PaneJobs, BackupJobs}) {
        for (const Job& job : family()) {
            if (job.name.find(wanted) == std::string::npos) {
                continue;
            }
            const auto [single, twice] = Measure(job);
            const double growth = twice / single;
            const bool isSteep = growth > job.mostGrowth;
            steep += isSteep;
            std::printf("%-58s %8d %9.2f %s %9.2f %s  x%.2f%s\n", job.name.c_str(), job.size, single, job.unit, twice,
                        job.unit, growth, isSteep ? "  !" : "");
            std::fflush(stdout);
        }
    }
    std::printf("%d of them grow by more than they should.\n", steep);
    return steep > 0;
}
