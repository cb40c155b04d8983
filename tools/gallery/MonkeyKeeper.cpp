/*
 * Plays each exhibit in a forked child and judges from the parent how it ended. The child works in
 * a temporary directory and hands back only its step log there and its exit status. The parent
 * keeps a table of running children by process id, reaps whichever ends first, prints the verdict,
 * and removes the directory once the log has been read.
 */
#include "tools/gallery/MonkeyKeeper.h"

#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <system_error>
#include <thread>

#include "platform/base/text/HostText.h"

namespace gallery {

namespace {

namespace fs = std::filesystem;

constexpr const char* kSteps = ".steps";

struct Cage {
    std::u16string exhibit;
    fs::path home;
};

fs::path MakeHome() {
    std::string pattern = (fs::temp_directory_path() / "gallery-monkey-XXXXXX").string();
    // mkdtemp replaces the six X in place, so `pattern` is the real path afterwards.
    if (!::mkdtemp(pattern.data())) {
        throw std::system_error(errno, std::generic_category(), pattern);
    }
    return pattern;
}

/// The monkey finds no setting of the user's, no program to start and no printer.
[[noreturn]] void PlayIn(const Cage& cage, const MonkeyRun& run) {
    for (const char* const name : {"HOME", "XDG_CONFIG_HOME", "XDG_RUNTIME_DIR", "TMPDIR", "PATH"}) {
        ::setenv(name, cage.home.c_str(), 1);
    }
    ::setenv("CUPS_SERVER", (cage.home / "no-printers").c_str(), 1);
    fs::current_path(cage.home);
    // Opened by its bare name after the change of directory, so it lands where TellFault looks.
    // With unitbuf each output is flushed at once, so the steps before a crash are in the file.
    std::ofstream log(kSteps);
    log << std::unitbuf;
    std::exit(run(cage.exhibit, log));
}

void TellFault(const Cage& cage, int status) {
    const std::string name = ToUtf8(cage.exhibit);
    std::ifstream steps(cage.home / kSteps);
    for (std::string line; std::getline(steps, line);) {
        std::cout << "    " << line << '\n';
    }
    std::cout << name << ": FAILED after these steps";
    if (WIFSIGNALED(status)) {
        const bool hangs = WTERMSIG(status) == SIGPROF || WTERMSIG(status) == SIGALRM;
        std::cout << ", " << (hangs ? "the last of which does not end" : ::strsignal(WTERMSIG(status)));
    }
    std::cout << std::endl;
}

bool WaitForOne(std::map<pid_t, Cage>& running) {
    int status = 0;
    rusage usage{};
    // `running` must hold every child of this process, for the id from wait4 is looked up without
    // a check.
    const Cage cage = std::move(running.extract(::wait4(-1, &status, 0, &usage)).mapped());
    const bool isWell = WIFEXITED(status) && WEXITSTATUS(status) == EXIT_SUCCESS;
    if (isWell) {
        // User CPU time, not elapsed time: 1 s and 250000 µs give 1250.
        const auto milliseconds = usage.ru_utime.tv_sec * 1000 + usage.ru_utime.tv_usec / 1000;
        std::cout << ToUtf8(cage.exhibit) << ": well, " << milliseconds << " ms" << std::endl;
    } else {
        TellFault(cage, status);
    }
    fs::remove_all(cage.home);
    return isWell;
}

}  // namespace

bool KeepMonkeys(const std::vector<std::u16string>& exhibits, const MonkeyRun& run) {
    std::map<pid_t, Cage> running;
    bool areWell = true;
    for (const std::u16string& exhibit : exhibits) {
        if (running.size() >= std::max(1U, std::thread::hardware_concurrency())) {
            // WaitForOne stands on the left: behind a false `areWell`, && would skip it and no
            // place would come free.
            areWell = WaitForOne(running) && areWell;
        }
        const Cage cage{exhibit, MakeHome()};
        const pid_t process = ::fork();
        if (process < 0) {
            throw std::system_error(errno, std::generic_category(), "fork");
        }
        if (process == 0) {
            PlayIn(cage, run);
        }
        running.emplace(process, cage);
    }
    while (!running.empty()) {
        areWell = WaitForOne(running) && areWell;
    }
    return areWell;
}

}  // namespace gallery
