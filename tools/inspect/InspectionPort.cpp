/*
 * Answers questions about the program's windows over a Unix socket, from within its own message
 * loop. OpenIfAsked makes a port only if the environment names a path; its Listener binds the
 * socket and starts a timer. On each tick Poll accepts at most one client, checks its user, and
 * Serve reads one question and sends one answer. All this happens on the thread of the windows, so
 * they can be described without locks, but a slow client holds them up.
 */
#include "tools/inspect/InspectionPort.h"

#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <sstream>
#include <string>
#include <string_view>

#include "platform/windows/input/Input.h"
#include "platform/windows/queue/Timer.h"
#include "tools/inspect/WindowReport.h"

namespace inspect {

namespace {

constexpr const char* kVariable = "ZEDADUVO_INSPECT";
constexpr UINT kPollMilliseconds = 30;

/// "tree", or "picture" with a window's handle; without one, the active window.
std::string Answer(std::string_view question) {
    std::istringstream words{std::string(question)};
    std::string verb;
    UINT_PTR number = 0;
    // The handle is read as hexadecimal, so "tree 1f" asks for 0x1f. Without one the number is 0.
    words >> verb >> std::hex >> number;
    if (verb == "tree") {
        return DescribeWindows(reinterpret_cast<HWND>(number));
    }
    if (verb == "picture") {
        const std::vector<BYTE> file = PictureOf(number ? reinterpret_cast<HWND>(number) : GetActiveWindow());
        return {file.begin(), file.end()};
    }
    return "tree [HANDLE] | picture [HANDLE]\n";
}

// The kernel supplies the peer's user, so the client cannot state it itself.
bool IsSameUser(int client) {
    ucred peer{};
    socklen_t size = sizeof peer;
    return getsockopt(client, SOL_SOCKET, SO_PEERCRED, &peer, &size) == 0 && peer.uid == getuid();
}

void Serve(int client) {
    // A client that keeps its question to itself must not hold up the windows.
    constexpr timeval patience{1, 0};
    setsockopt(client, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    setsockopt(client, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
    char question[256];
    const ssize_t length = recv(client, question, sizeof question, 0);
    if (length <= 0) {
        return;
    }
    const std::string answer = Answer({question, static_cast<std::size_t>(length)});
    // A stream may take only part of a long answer, such as a picture, at a time.
    for (std::size_t sent = 0; sent < answer.size();) {
        const ssize_t step = send(client, answer.data() + sent, answer.size() - sent, MSG_NOSIGNAL);
        if (step <= 0) {
            return;
        }
        sent += static_cast<std::size_t>(step);
    }
}

}  // namespace

struct InspectionPort::Listener {
    explicit Listener(const char* socketPath) : path(socketPath) {
        sockaddr_un address{};
        address.sun_family = AF_UNIX;
        path.copy(address.sun_path, sizeof address.sun_path - 1);
        handle = socket(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
        const auto* place = reinterpret_cast<const sockaddr*>(&address);
        // A refused connection means that the file exists but nobody listens. If another program
        // does answer, its file stays, bind fails and no timer is started.
        if (connect(handle, place, sizeof address) != 0 && errno == ECONNREFUSED) {
            unlink(address.sun_path);  // left behind by a program that was killed
        }
        // The socket file gets 0777 without 0177, that is 0600: only its owner can connect.
        const mode_t before = umask(0177);
        const bool bound = bind(handle, place, sizeof address) == 0;
        umask(before);
        if (bound && listen(handle, 1) == 0) {
            timer = SetTimer(nullptr, 0, kPollMilliseconds, [](HWND, UINT, UINT_PTR, DWORD) { Poll(); });
            current = this;
        }
    }
    ~Listener() {
        KillTimer(nullptr, timer);
        close(handle);
        // Only the listener that bound the path may remove it.
        if (current == this) {
            unlink(path.c_str());
            current = nullptr;
        }
    }
    static void Poll() {
        // The listening socket does not block, so a tick without a client ends at once.
        const int client = accept4(current->handle, nullptr, nullptr, SOCK_CLOEXEC);
        if (client < 0) {
            return;
        }
        if (IsSameUser(client)) {
            Serve(client);
        }
        close(client);
    }

    // The timer's callback carries no object, so Poll finds the listener here.
    static inline Listener* current = nullptr;
    std::string path;
    int handle = -1;
    UINT_PTR timer = 0;
};

InspectionPort::InspectionPort() : listener_(std::make_unique<Listener>(std::getenv(kVariable))) {}

InspectionPort::~InspectionPort() = default;

std::unique_ptr<InspectionPort> InspectionPort::OpenIfAsked() {
    const char* path = std::getenv(kVariable);
    return path && *path ? std::unique_ptr<InspectionPort>(new InspectionPort()) : nullptr;
}

}  // namespace inspect
