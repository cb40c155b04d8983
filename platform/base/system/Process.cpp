#include "platform/base/system/Process.h"

#include <fcntl.h>
#include <poll.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>

#include "platform/base/system/LastError.h"

namespace {

/// In the place of the host's number of an error.
constexpr int kEndedBadly = -1;

/// Safe after fork.
bool FailsWithin(pid_t program, int milliseconds) {
    constexpr int kPause = 10;
    for (; milliseconds > 0; milliseconds -= kPause) {
        poll(nullptr, 0, kPause);
        int status = 0;
        if (waitpid(program, &status, WNOHANG) != 0) {
            return !WIFEXITED(status) || WEXITSTATUS(status) != 0;
        }
    }
    return false;
}

/// What this program has open must not stay so for as long as somebody else waits: locks, files on a stick that is
/// about to be pulled out.
void CloseAllBut(int file) {
    constexpr int kFirst = STDERR_FILENO + 1;
    if (file > kFirst) {
        close_range(kFirst, file - 1, 0);
    }
    close_range(file + 1, ~0U, 0);
}

void Report(int pipe, int error) {
    [[maybe_unused]] const ssize_t told = write(pipe, &error, sizeof error);
}

}  // namespace

DWORD StartProgram(const std::vector<std::string>& arguments, const std::string& folder, int patience) {
    std::vector<char*> pointers;
    for (const std::string& argument : arguments) {
        pointers.push_back(const_cast<char*>(argument.c_str()));
    }
    pointers.push_back(nullptr);

    int report[2];
    if (pipe2(report, O_CLOEXEC) != 0) {
        return ErrorFromHost(errno);
    }
    const pid_t child = fork();
    if (child == 0) {
        // Only calls that are safe after fork from here on. The grandchild belongs to nobody, so nobody has to wait for
        // its end.
        setsid();
        CloseAllBut(report[1]);
        const pid_t program = fork();
        if (program == 0) {
            if (folder.empty() || chdir(folder.c_str()) == 0) {
                execvp(pointers[0], pointers.data());
            }
        }
        if (program <= 0) {
            Report(report[1], errno);
        } else if (FailsWithin(program, patience)) {
            Report(report[1], kEndedBadly);
        }
        _exit(0);
    }
    close(report[1]);
    int error = child < 0 ? errno : 0;
    if (child > 0) {
        while (waitpid(child, nullptr, 0) < 0 && errno == EINTR) {
        }
        // The pipe closes without a word when the program runs.
        int told = 0;
        if (read(report[0], &told, sizeof told) == sizeof told) {
            error = told;
        }
    }
    close(report[0]);
    return error == 0 ? ERROR_SUCCESS : error == kEndedBadly ? ERROR_NO_ASSOCIATION : ErrorFromHost(error);
}

std::vector<std::string> SplitParameters(std::string_view line) {
    std::vector<std::string> parameters;
    bool isOpen = false;
    bool isQuoted = false;
    for (std::size_t place = 0; place < line.size(); ++place) {
        const char sign = line[place];
        if (!isQuoted && (sign == ' ' || sign == '\t')) {
            isOpen = false;
            continue;
        }
        if (!isOpen) {
            parameters.emplace_back();
            isOpen = true;
        }
        if (sign == '\\' && place + 1 < line.size() && line[place + 1] == '"') {
            parameters.back() += '"';
            ++place;
        } else if (sign == '"') {
            isQuoted = !isQuoted;
        } else {
            parameters.back() += sign;
        }
    }
    return parameters;
}
