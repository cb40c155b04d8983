/*
 * Plays a database server on a loopback port and speaks enough of the TDS protocol for a client to
 * log in and send batches. One thread accepts clients, and each client gets a thread that runs
 * Connection::serve() until the client leaves, its login fails or an answer cuts it off. The
 * function given to respondWith() decides what a batch gets back. Logins and accepted batches are
 * recorded under mutex_, so a test can read them from its own thread while clients are being
 * served.
 */
#include "tests/support/server/DatabaseServer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstring>
#include <optional>
#include <stdexcept>

namespace support {

namespace {

/// Kinds of packets. A message is one or more packets of a kind, the last one marked.
enum Packet : std::uint8_t { Batch = 0x01, Response = 0x04, Attention = 0x06, Login7 = 0x10, PreLogin = 0x12 };
// A bit in the second byte of the header: read() joins packets until it sees it, and send() sets
// it on the final one.
constexpr std::uint8_t lastPacket = 1;
constexpr std::size_t headerSize = 8;
constexpr std::size_t largestPacket = 4096;

enum Token : std::uint8_t { Error = 0xAA, LoginAck = 0xAD, EnvironmentChange = 0xE3, Done = 0xFD };
constexpr std::uint16_t doneWithError = 0x0002;
constexpr std::uint16_t doneAfterAttention = 0x0020;

// Copies the bytes, because they may not be aligned for char16_t. The protocol sends UTF-16 with
// the low byte first, so this relies on a machine that does the same. An odd byte at the end is
// dropped.
std::u16string toText(std::string_view bytes) {
    std::u16string text(bytes.size() / 2, u'\0');
    std::memcpy(text.data(), bytes.data(), text.size() * 2);
    return text;
}

// Writes the number in the machine's byte order. Packet lengths need the high byte first, which is
// why send() writes them byte by byte.
template <class Number>
void put(std::string& out, Number number) {
    out.append(reinterpret_cast<const char*>(&number), sizeof number);
}

// The length counts UTF-16 units, not bytes: "master" gives a 6 and then 12 bytes. Length sets the
// width of that count and must be named by the caller, since the protocol uses one byte in some
// places and two in others.
template <class Length>
void putText(std::string& out, std::u16string_view text) {
    put(out, static_cast<Length>(text.size()));
    out.append(reinterpret_cast<const char*>(text.data()), text.size() * 2);
}

/// A token whose content has its length in front.
void putToken(std::string& out, Token token, const std::string& content) {
    put<std::uint8_t>(out, token);
    put(out, static_cast<std::uint16_t>(content.size()));
    out += content;
}

// This token has a fixed size of 1 + 2 + 2 + 8 = 13 bytes and so, unlike those of putToken(),
// carries no length.
void putDone(std::string& out, std::uint16_t status) {
    put<std::uint8_t>(out, Done);
    put(out, status);
    put<std::uint16_t>(out, 0);
    put<std::uint64_t>(out, 0);
}

// The client reads these fields by position, so their order and widths must stay as they are: the
// message has a length of two bytes, the names after it one of a single byte.
void putError(std::string& out, int number, std::u16string_view text) {
    std::string content;
    put<std::int32_t>(content, number);
    put<std::uint8_t>(content, 1);
    put<std::uint8_t>(content, 16);
    putText<std::uint16_t>(content, text);
    putText<std::uint8_t>(content, u"TESTSERVER");
    putText<std::uint8_t>(content, u"");
    put<std::uint32_t>(content, 1);
    putToken(out, Error, content);
}

}  // namespace

/// One client, from its first word to its last.
class DatabaseServer::Connection {
public:
    Connection(DatabaseServer& server, int socket) : server_(server), socket_(socket) {}

    void serve() {
        while (const std::optional<Message> message = read()) {
            switch (message->kind) {
                case PreLogin:
                    send(preLoginAnswer());
                    break;
                case Login7:
                    if (!logIn(message->bytes)) {
                        return;
                    }
                    break;
                case Batch:
                    if (!runBatch(message->bytes)) {
                        return;
                    }
                    break;
                // Can follow a batch that was answered with Hang: nothing was sent, but the loop
                // went on reading and so sees the client cancel.
                case Attention:
                    finishAttention();
                    break;
                default:
                    return;
            }
        }
    }

private:
    struct Message {
        std::uint8_t kind = 0;
        std::string bytes;
    };

    // recv() may return fewer bytes than asked for, so it is called until all are there. False
    // means that the connection ended or failed first.
    bool readExactly(char* to, std::size_t size) {
        while (size != 0) {
            const ssize_t got = ::recv(socket_, to, size, 0);
            if (got <= 0) {
                return false;
            }
            to += got;
            size -= static_cast<std::size_t>(got);
        }
        return true;
    }

    std::optional<Message> read() {
        Message message;
        for (;;) {
            unsigned char header[headerSize];
            if (!readExactly(reinterpret_cast<char*>(header), headerSize)) {
                return std::nullopt;
            }
            // The length has its high byte first and includes the header: the bytes 0x01 0x08 mean
            // 264, which leaves 256 bytes of content.
            const std::size_t size = (header[2] << 8 | header[3]) - headerSize;
            const std::size_t start = message.bytes.size();
            message.kind = header[0];
            message.bytes.resize(start + size);
            if (!readExactly(message.bytes.data() + start, size)) {
                return std::nullopt;
            }
            if (header[1] & lastPacket) {
                return message;
            }
        }
    }

    void send(const std::string& bytes) {
        for (std::size_t at = 0; at == 0 || at < bytes.size();) {
            // Content is cut so that a packet with its header stays within 4096 bytes: 5000 bytes
            // go out as 4088 and 912.
            const std::size_t size = std::min(bytes.size() - at, largestPacket - headerSize);
            const std::size_t whole = size + headerSize;
            std::string packet;
            put<std::uint8_t>(packet, Response);
            put<std::uint8_t>(packet, at + size == bytes.size() ? lastPacket : 0);
            put<std::uint8_t>(packet, static_cast<std::uint8_t>(whole >> 8));
            put<std::uint8_t>(packet, static_cast<std::uint8_t>(whole));
            packet += std::string(4, '\0');
            packet += bytes.substr(at, size);
            ::send(socket_, packet.data(), packet.size(), MSG_NOSIGNAL);
            at += size;
        }
    }

    /// Version 10.50 of the server, and no encryption.
    static std::string preLoginAnswer() {
        // The size is given because the text has zero bytes in it and would otherwise end at the
        // first.
        constexpr std::string_view answer(
            "\x00\x00\x0B\x00\x06"
            "\x01\x00\x11\x00\x01"
            "\xFF"
            "\x0A\x32\x06\x40\x00\x00"
            "\x02",
            18);
        return std::string(answer);
    }

    // An entry is a pair of two-byte numbers, the offset of the text from the start of the message
    // and its length in UTF-16 units, hence the doubling.
    static std::u16string loginField(const std::string& login, std::size_t entry, bool isHidden = false) {
        std::uint16_t offset = 0;
        std::uint16_t length = 0;
        std::memcpy(&offset, login.data() + entry, 2);
        std::memcpy(&length, login.data() + entry + 2, 2);
        std::string bytes = login.substr(offset, length * 2u);
        if (isHidden) {
            for (char& byte : bytes) {
                // The client swaps the halves of each byte and then applies the XOR, so this goes
                // backwards: 'a' is 0x61, arrives as 0xB3, becomes 0x16 and then 0x61 again.
                const auto plain = static_cast<unsigned char>(byte ^ '\xA5');
                byte = static_cast<char>(plain << 4 | plain >> 4);
            }
        }
        return toText(bytes);
    }

    bool logIn(const std::string& bytes) {
        constexpr std::size_t user = 40;
        constexpr std::size_t password = 44;
        constexpr std::size_t database = 68;
        const Login login{loginField(bytes, user), loginField(bytes, password, true), loginField(bytes, database)};
        {
            // Recorded before the check, so logins() also shows attempts that were refused.
            const std::lock_guard lock(server_.mutex_);
            server_.logins_.push_back(login);
        }
        std::string out;
        if (login.user != server_.user_ || login.password != server_.password_) {
            putError(out, 18456, u"Login failed for user '" + login.user + u"'.");
            putDone(out, doneWithError);
            send(out);
            return false;
        }
        std::string change;
        // Tells the client which database it is in now, with the new name first and the old one
        // after it.
        put<std::uint8_t>(change, 1);
        putText<std::uint8_t>(change, login.database);
        putText<std::uint8_t>(change, u"master");
        putToken(out, EnvironmentChange, change);
        std::string acknowledgement("\x01\x73\x0B\x00\x03", 5);
        putText<std::uint8_t>(acknowledgement, u"Test Server");
        acknowledgement += std::string("\x0A\x32\x06\x40", 4);
        putToken(out, LoginAck, acknowledgement);
        putDone(out, 0);
        send(out);
        return true;
    }

    bool runBatch(const std::string& bytes) {
        // The message starts with the size of its headers, which includes these four bytes, so the
        // text begins at exactly that offset.
        std::uint32_t headers = 0;
        std::memcpy(&headers, bytes.data(), sizeof headers);
        const std::u16string text = toText(std::string_view(bytes).substr(headers));
        Answer answer;
        Respond respond;
        {
            // The function is copied under the lock but called without it. A slow answer thus
            // holds up no other connection, and the function may itself call respondWith() or
            // batches().
            const std::lock_guard lock(server_.mutex_);
            respond = server_.respond_;
        }
        if (respond) {
            answer = respond(text);
        }
        std::string out;
        switch (answer.kind) {
            // The braces end the lock before anything is sent. The batch is recorded first, so a
            // client that has its answer can count on finding it in batches().
            case Answer::Kind::Accept: {
                const std::lock_guard lock(server_.mutex_);
                server_.batches_.push_back(text);
            }
                putDone(out, 0);
                break;
            case Answer::Kind::Refuse:
                putError(out, answer.number, answer.text);
                putDone(out, doneWithError);
                break;
            case Answer::Kind::Cut:
                return false;
            case Answer::Kind::Hang:
                return true;
            // Reads and drops whatever comes, cancelling included, until the client leaves or the
            // destructor shuts the socket down.
            case Answer::Kind::Ignore:
                while (read()) {
                }
                return false;
        }
        send(out);
        return true;
    }

    void finishAttention() {
        std::string out;
        // The client waits for this bit before it takes its cancelling as confirmed.
        putDone(out, doneAfterAttention);
        send(out);
    }

    DatabaseServer& server_;
    const int socket_;
};

DatabaseServer::DatabaseServer(std::u16string user, std::u16string password)
    : user_(std::move(user)), password_(std::move(password)), listener_(::socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    // The port in the address is still 0, so the system picks a free one, and getsockname() then
    // fills in which.
    if (::bind(listener_, reinterpret_cast<sockaddr*>(&address), size) != 0 || ::listen(listener_, 8) != 0 ||
        ::getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size) != 0) {
        throw std::runtime_error("no port for the test server");
    }
    port_ = ntohs(address.sin_port);
    acceptor_ = std::thread([this] { acceptAll(); });
}

// The order matters. Shutting down the listener makes accept() fail, which ends the acceptor; once
// it is joined, nothing adds to sockets_ or threads_ and they can be read without the lock.
// Shutting down the clients' sockets wakes threads that wait in recv(). The sockets are closed
// only after the joins, so that no thread uses a number that the system has given out again.
DatabaseServer::~DatabaseServer() {
    ::shutdown(listener_, SHUT_RDWR);
    acceptor_.join();
    ::close(listener_);
    for (const int socket : sockets_) {
        ::shutdown(socket, SHUT_RDWR);
    }
    for (std::thread& thread : threads_) {
        thread.join();
    }
    for (const int socket : sockets_) {
        ::close(socket);
    }
}

void DatabaseServer::acceptAll() {
    for (;;) {
        const int socket = ::accept(listener_, nullptr, nullptr);
        if (socket == -1) {
            return;
        }
        const std::lock_guard lock(mutex_);
        sockets_.push_back(socket);
        // The thread shuts its socket down but doesn't close it, because the number stays in
        // sockets_ for the destructor.
        threads_.emplace_back([this, socket] {
            Connection(*this, socket).serve();
            ::shutdown(socket, SHUT_RDWR);
        });
    }
}

std::u16string DatabaseServer::address() const {
    const std::string text = "127.0.0.1," + std::to_string(port_);
    // Widening character by character is enough, since the text is plain ASCII.
    return std::u16string(text.begin(), text.end());
}

// Holds from the next batch on; one that is being answered keeps the function it copied.
void DatabaseServer::respondWith(Respond respond) {
    const std::lock_guard lock(mutex_);
    respond_ = std::move(respond);
}

// Returns a copy, so the caller can go through it while connections add more.
std::vector<std::u16string> DatabaseServer::batches() const {
    const std::lock_guard lock(mutex_);
    return batches_;
}

std::vector<DatabaseServer::Login> DatabaseServer::logins() const {
    const std::lock_guard lock(mutex_);
    return logins_;
}

}  // namespace support
