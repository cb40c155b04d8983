// Looks into a running program that was started with ZEDADUVO_INSPECT=SOCKET:
//
//   windowview SOCKET tree [HANDLE]                  the window tree as text
//   windowview SOCKET picture [HANDLE] > window.png  a window as it looks now

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <cstdio>
#include <string>

#include "tools/Usage.h"

int main(int argumentCount, char** arguments) {
    if (argumentCount < 3) {
        return TellUsage(argumentCount, arguments,
                         "usage:\n"
                         "  windowview SOCKET tree [HANDLE]                  the window tree as text\n"
                         "  windowview SOCKET picture [HANDLE] > window.png  a window as it looks now\n"
                         "SOCKET is what the program was started with: ZEDADUVO_INSPECT=SOCKET PROGRAM\n");
    }
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    std::string(arguments[1]).copy(address.sun_path, sizeof address.sun_path - 1);
    const int connection = socket(AF_UNIX, SOCK_STREAM, 0);
    if (connect(connection, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0) {
        std::perror(arguments[1]);
        return 1;
    }
    std::string question = arguments[2];
    if (argumentCount > 3) {
        question += std::string(" ") + arguments[3];
    }
    send(connection, question.data(), question.size(), MSG_NOSIGNAL);
    char part[1 << 16];
    bool answered = false;
    for (ssize_t length; (length = recv(connection, part, sizeof part, 0)) > 0; answered = true) {
        std::fwrite(part, 1, static_cast<std::size_t>(length), stdout);
    }
    close(connection);
    return answered ? 0 : 1;
}
