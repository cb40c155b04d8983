/*
 * Turns what people type for a server into host, instance and port, and asks that server whether
 * it offers encryption. Parsing works on the text alone, without the network. The question needs a
 * port first: a named instance has it looked up with a datagram, then a TCP connection sends one
 * greeting and reads one reply. Both go through the same short-lived socket, whose failures become
 * an empty answer and so an empty result.
 */
#include "platform/data/ServerAddress.h"

#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <memory>

#include "platform/data/DatabaseError.h"

namespace data {

namespace {

constexpr int largestPort = 65535;

// The whole text must be a number from 1 to 65535. "1433x" leaves a sign unread, "99999" is above
// the limit, and an empty text or one too large for an int makes from_chars fail.
std::optional<int> portOf(std::string_view text) {
    int port = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), port);
    const bool isPort = error == std::errc() && end == text.data() + text.size() && port > 0 && port <= largestPort;
    return isPort ? std::optional(port) : std::nullopt;
}

/// A connection that closes itself, and never waits longer than it was told.
class Socket {
public:
    Socket(const std::string& host, const std::string& service, int kind, std::chrono::seconds timeout) {
        addrinfo wanted{};
        wanted.ai_socktype = kind;
        addrinfo* found = nullptr;
        if (::getaddrinfo(host.c_str(), service.c_str(), &wanted, &found) != 0) {
            return;
        }
        const std::unique_ptr<addrinfo, decltype(&::freeaddrinfo)> all(found, &::freeaddrinfo);
        const timeval longest{static_cast<time_t>(timeout.count()), 0};
        // The host's addresses are tried in turn until one connects. When none does, number_ stays
        // -1 and `ask` answers with an empty text.
        for (const addrinfo* one = found; one != nullptr && number_ < 0; one = one->ai_next) {
            number_ = ::socket(one->ai_family, one->ai_socktype | SOCK_CLOEXEC, one->ai_protocol);
            ::setsockopt(number_, SOL_SOCKET, SO_RCVTIMEO, &longest, sizeof longest);
            ::setsockopt(number_, SOL_SOCKET, SO_SNDTIMEO, &longest, sizeof longest);
            // Linux applies the send limit to connecting as well, so it has to be set before this.
            // With a datagram socket this only fixes the peer, and nothing is sent yet.
            if (number_ >= 0 && ::connect(number_, one->ai_addr, one->ai_addrlen) != 0) {
                ::close(number_);
                number_ = -1;
            }
        }
    }
    ~Socket() {
        if (number_ >= 0) {
            ::close(number_);
        }
    }
    Socket(const Socket&) = delete;
    Socket& operator=(const Socket&) = delete;

    /// What comes back first; empty when nothing does.
    std::string ask(std::string_view question) const {
        std::string answer(4096, '\0');
        // Without MSG_NOSIGNAL, a peer that has closed the connection would end the program with
        // SIGPIPE.
        if (number_ < 0 || ::send(number_, question.data(), question.size(), MSG_NOSIGNAL) < 0) {
            return {};
        }
        const ssize_t size = ::recv(number_, answer.data(), answer.size(), 0);
        answer.resize(size > 0 ? static_cast<std::size_t>(size) : 0);
        return answer;
    }

private:
    int number_ = -1;
};

/// The servers of one machine tell each other's ports: "ServerName;SHOP;…;tcp;50123;;".
std::optional<int> portOfInstance(const std::string& host, const std::string& instance, std::chrono::seconds timeout) {
    constexpr std::string_view mark = ";tcp;";
    const std::string answer = Socket(host, "1434", SOCK_DGRAM, timeout).ask('\x04' + instance + '\0');
    const std::size_t place = answer.find(mark);
    if (place == std::string::npos) {
        return std::nullopt;
    }
    // For the sample above, rest is "50123;;", and what stands before its first ";" gives port
    // 50123.
    const std::string_view rest = std::string_view(answer).substr(place + mark.size());
    return portOf(rest.substr(0, rest.find(';')));
}

}  // namespace

ServerAddress ServerAddress::parse(std::string_view text) {
    const auto refuse = [] {
        throw DatabaseError("This is no name of a server. Examples: SERVER, SERVER\\INSTANCE, SERVER,1433.", 0, false);
    };
    // The driver gets the name in a line of a file, where some signs mean something else.
    constexpr std::size_t longest = 200;
    // Bytes beyond ASCII are refused too: where char is signed they are negative and fail the
    // first test, elsewhere the second. A line break would start another line in that file.
    if (text.size() > longest || std::ranges::any_of(text, [](char sign) {
            return sign <= ' ' || sign > '~' || sign == '#' || sign == ';' || sign == '=';
        })) {
        refuse();
    }
    std::string server(text);
    // This goes first, or the colon in "tcp:SERVER" would be taken for the one before a port.
    if (server.starts_with("tcp:")) {
        server.erase(0, 4);
    }
    ServerAddress address;
    std::size_t separator = server.find(',');
    if (separator == std::string::npos && std::ranges::count(server, ':') == 1) {
        separator = server.find(':');  // more of them belong to an address of numbers
    }
    if (separator != std::string::npos) {
        const std::optional<int> port = portOf(std::string_view(server).substr(separator + 1));
        if (!port) {
            refuse();
        }
        address.port = *port;
        server.resize(separator);
    }
    if (const std::size_t instance = server.find('\\'); instance != std::string::npos) {
        // A written port wins: "SERVER\SHOP,1433" keeps SERVER and 1433 and drops SHOP.
        // "SERVER\SHOP" keeps SHOP, and the port stays at a default that is not used while there
        // is an instance.
        if (separator == std::string::npos) {
            address.instance = server.substr(instance + 1);
        }
        server.resize(instance);
    }
    address.host = server == "(local)" || server == "." || server.empty() ? "localhost" : server;
    return address;
}

std::optional<bool> ServerAddress::offersEncryption(std::chrono::seconds timeout) const {
    const std::optional<int> place = instance.empty() ? port : portOfInstance(host, instance, timeout);
    if (!place) {
        return std::nullopt;
    }
    // A packet with a header, a table of what is in it, and then that: a version, and the wish for encryption.
    constexpr std::string_view greeting(
        "\x12\x01\x00\x1A\x00\x00\x00\x00"
        "\x00\x00\x0B\x00\x06"
        "\x01\x00\x11\x00\x01"
        "\xFF"
        "\x09\x00\x00\x00\x00\x00"
        "\x01",
        26);
    constexpr std::size_t headerSize = 8;
    constexpr std::size_t entrySize = 5;
    constexpr char encryption = 1;
    constexpr char notSupported = 2;
    const std::string answer = Socket(host, std::to_string(*place), SOCK_STREAM, timeout).ask(greeting);
    const auto byte = [&](std::size_t at) { return static_cast<unsigned char>(answer[at]); };
    for (std::size_t at = headerSize; at + entrySize <= answer.size() && byte(at) != 0xFF; at += entrySize) {
        // Offsets in the reply's table count from the end of the header, high byte first: the
        // entry 01 00 11 00 01 points to 8 + 17 = 25.
        const std::size_t value = headerSize + (byte(at + 1) << 8 | byte(at + 2));
        if (answer[at] == encryption && value < answer.size()) {
            return answer[value] != notSupported;
        }
    }
    return std::nullopt;
}

}  // namespace data
