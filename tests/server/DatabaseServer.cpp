#include "tests/server/DatabaseServer.h"

#include <arpa/inet.h>
#include <gnutls/x509.h>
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
constexpr std::uint8_t lastPacket = 1;
constexpr std::size_t headerSize = 8;
constexpr std::size_t largestPacket = 4096;

enum Token : std::uint8_t { Error = 0xAA, LoginAck = 0xAD, EnvironmentChange = 0xE3, Done = 0xFD };
constexpr std::uint16_t doneWithError = 0x0002;
constexpr std::uint16_t doneAfterAttention = 0x0020;

std::u16string toText(std::string_view bytes) {
    std::u16string text(bytes.size() / 2, u'\0');
    std::memcpy(text.data(), bytes.data(), text.size() * 2);
    return text;
}

template <class Number>
void put(std::string& out, Number number) {
    out.append(reinterpret_cast<const char*>(&number), sizeof number);
}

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

void putDone(std::string& out, std::uint16_t status) {
    put<std::uint8_t>(out, Done);
    put(out, status);
    put<std::uint16_t>(out, 0);
    put<std::uint64_t>(out, 0);
}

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

/// A key and the certificate that its owner has signed himself, as a server makes them when nobody gives it better
/// ones.
class DatabaseServer::Certificate {
public:
    Certificate() {
        gnutls_x509_privkey_t key = nullptr;
        gnutls_x509_crt_t certificate = nullptr;
        gnutls_x509_privkey_init(&key);
        gnutls_x509_privkey_generate(key, GNUTLS_PK_ECDSA, GNUTLS_CURVE_TO_BITS(GNUTLS_ECC_CURVE_SECP256R1), 0);
        gnutls_x509_crt_init(&certificate);
        constexpr std::string_view name = "CN=Fallback";
        constexpr unsigned char serial = 1;
        constexpr time_t hour = 3600;
        gnutls_x509_crt_set_dn(certificate, name.data(), nullptr);
        gnutls_x509_crt_set_version(certificate, 3);
        gnutls_x509_crt_set_serial(certificate, &serial, sizeof serial);
        gnutls_x509_crt_set_activation_time(certificate, ::time(nullptr) - hour);
        gnutls_x509_crt_set_expiration_time(certificate, ::time(nullptr) + hour);
        gnutls_x509_crt_set_key(certificate, key);
        gnutls_x509_crt_sign2(certificate, certificate, key, GNUTLS_DIG_SHA256, 0);
        gnutls_certificate_allocate_credentials(&credentials_);
        gnutls_certificate_set_x509_key(credentials_, &certificate, 1, key);
        gnutls_x509_crt_deinit(certificate);
        gnutls_x509_privkey_deinit(key);
    }
    ~Certificate() { gnutls_certificate_free_credentials(credentials_); }
    Certificate(const Certificate&) = delete;
    Certificate& operator=(const Certificate&) = delete;

    gnutls_certificate_credentials_t credentials() const { return credentials_; }

private:
    gnutls_certificate_credentials_t credentials_ = nullptr;
};

/// One client, from its first word to its last.
class DatabaseServer::Connection {
public:
    Connection(DatabaseServer& server, int socket) : server_(server), socket_(socket) {}
    ~Connection() {
        if (secret_ != nullptr) {
            gnutls_deinit(secret_);
        }
    }
    Connection(const Connection&) = delete;
    Connection& operator=(const Connection&) = delete;

    void serve() {
        while (const std::optional<Message> message = read()) {
            switch (message->kind) {
                case PreLogin:
                    if (!agreeOnEncryption(message->bytes)) {
                        return;
                    }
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

    bool readExactly(char* to, std::size_t size) {
        while (size != 0) {
            const ssize_t got = isEncrypted_ ? gnutls_record_recv(secret_, to, size) : ::recv(socket_, to, size, 0);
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

    void send(const std::string& bytes, std::uint8_t kind = Response) {
        for (std::size_t at = 0; at == 0 || at < bytes.size();) {
            const std::size_t size = std::min(bytes.size() - at, largestPacket - headerSize);
            const std::size_t whole = size + headerSize;
            std::string packet;
            put(packet, kind);
            put<std::uint8_t>(packet, at + size == bytes.size() ? lastPacket : 0);
            put<std::uint8_t>(packet, static_cast<std::uint8_t>(whole >> 8));
            put<std::uint8_t>(packet, static_cast<std::uint8_t>(whole));
            packet += std::string(4, '\0');
            packet += bytes.substr(at, size);
            if (isEncrypted_) {
                gnutls_record_send(secret_, packet.data(), packet.size());
            } else {
                ::send(socket_, packet.data(), packet.size(), MSG_NOSIGNAL);
            }
            at += size;
        }
    }

    // ---- encryption ----

    enum Agreement : char { OnlyLogin = 0, Everything = 1, Nothing = 2 };

    /// What the client asks for; everything else in its first word is of no interest.
    static char wishOf(const std::string& bytes) {
        constexpr char encryption = 1;
        constexpr char end = '\xFF';
        constexpr std::size_t optionSize = 5;
        for (std::size_t at = 0; at + optionSize < bytes.size() && bytes[at] != end; at += optionSize) {
            if (bytes[at] == encryption) {
                const auto place = static_cast<std::size_t>(static_cast<unsigned char>(bytes[at + 1]) << 8 |
                                                            static_cast<unsigned char>(bytes[at + 2]));
                return place < bytes.size() ? bytes[place] : static_cast<char>(Nothing);
            }
        }
        return Nothing;
    }

    /// Answers as version 10.50 of the server.
    bool agreeOnEncryption(const std::string& bytes) {
        constexpr std::string_view start(
            "\x00\x00\x0B\x00\x06"
            "\x01\x00\x11\x00\x01"
            "\xFF"
            "\x0A\x32\x06\x40\x00\x00",
            17);
        const char agreement = server_.certificate_ ? wishOf(bytes) : static_cast<char>(Nothing);
        send(std::string(start) + agreement);
        if (agreement == Nothing) {
            return true;
        }
        gnutls_init(&secret_, GNUTLS_SERVER);
        gnutls_priority_set_direct(secret_, "NORMAL:-VERS-TLS1.3", nullptr);
        gnutls_credentials_set(secret_, GNUTLS_CRD_CERTIFICATE, server_.certificate_->credentials());
        gnutls_transport_set_ptr(secret_, this);
        gnutls_transport_set_pull_function(secret_, [](gnutls_transport_ptr_t self, void* to, std::size_t size) {
            return static_cast<Connection*>(self)->pull(static_cast<char*>(to), size);
        });
        gnutls_transport_set_push_function(
            secret_, [](gnutls_transport_ptr_t self, const void* from, std::size_t size) {
                return static_cast<Connection*>(self)->push(static_cast<const char*>(from), size);
            });
        int result = 0;
        do {
            result = gnutls_handshake(secret_);
        } while (result < 0 && gnutls_error_is_fatal(result) == 0);
        isShakingHands_ = false;
        isEncrypted_ = result == 0;
        isOnlyLoginEncrypted_ = agreement == OnlyLogin;
        return isEncrypted_;
    }

    /// While both sides get to know each other, what they say travels inside packets; afterwards it is the other way.
    ssize_t pull(char* to, std::size_t size) {
        if (!isShakingHands_) {
            return ::recv(socket_, to, size, 0);
        }
        if (greeting_.empty()) {
            const std::optional<Message> message = read();
            if (!message) {
                return -1;
            }
            greeting_ = message->bytes;
        }
        size = std::min(size, greeting_.size());
        std::memcpy(to, greeting_.data(), size);
        greeting_.erase(0, size);
        return static_cast<ssize_t>(size);
    }

    ssize_t push(const char* from, std::size_t size) {
        if (!isShakingHands_) {
            return ::send(socket_, from, size, MSG_NOSIGNAL);
        }
        send(std::string(from, size), PreLogin);
        return static_cast<ssize_t>(size);
    }

    // ---- the client's wishes ----

    static std::u16string loginField(const std::string& login, std::size_t entry, bool isHidden = false) {
        std::uint16_t offset = 0;
        std::uint16_t length = 0;
        std::memcpy(&offset, login.data() + entry, 2);
        std::memcpy(&length, login.data() + entry + 2, 2);
        std::string bytes = login.substr(offset, length * 2u);
        if (isHidden) {
            for (char& byte : bytes) {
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
        const Login login{loginField(bytes, user), loginField(bytes, password, true), loginField(bytes, database),
                          isEncrypted_};
        isEncrypted_ = isEncrypted_ && !isOnlyLoginEncrypted_;
        std::u16string refusal;
        {
            const std::lock_guard lock(server_.mutex_);
            server_.logins_.push_back(login);
            refusal = server_.refusal_;
        }
        if (refusal.empty() && (login.user != server_.user_ || login.password != server_.password_)) {
            refusal = u"Login failed for user '" + login.user + u"'.";
        }
        std::string out;
        if (!refusal.empty()) {
            for (std::u16string_view left = refusal; !left.empty();) {
                const std::u16string_view line = left.substr(0, left.find(u'\n'));
                putError(out, 18456, line);
                left.remove_prefix(std::min(line.size() + 1, left.size()));
            }
            putDone(out, doneWithError);
            send(out);
            return false;
        }
        std::string change;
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
        std::uint32_t headers = 0;
        std::memcpy(&headers, bytes.data(), sizeof headers);
        const std::u16string text = toText(std::string_view(bytes).substr(headers));
        Answer answer;
        Respond respond;
        {
            const std::lock_guard lock(server_.mutex_);
            respond = server_.respond_;
        }
        if (respond) {
            answer = respond(text);
        }
        std::string out;
        switch (answer.kind) {
            case Answer::Kind::Accept: {
                const std::lock_guard lock(server_.mutex_);
                server_.batches_.push_back(text);
                server_.plainBatches_ += isEncrypted_ ? 0 : 1;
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
        putDone(out, doneAfterAttention);
        send(out);
    }

    DatabaseServer& server_;
    const int socket_;
    gnutls_session_t secret_ = nullptr;
    bool isShakingHands_ = true;
    bool isEncrypted_ = false;
    bool isOnlyLoginEncrypted_ = false;
    std::string greeting_;  // of the client, as far as it is not read yet
};

DatabaseServer::DatabaseServer(std::u16string user, std::u16string password, Encryption encryption)
    : user_(std::move(user)),
      password_(std::move(password)),
      certificate_(encryption == Encryption::Offered ? std::make_unique<Certificate>() : nullptr),
      listener_(::socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    if (::bind(listener_, reinterpret_cast<sockaddr*>(&address), size) != 0 || ::listen(listener_, 8) != 0 ||
        ::getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size) != 0) {
        throw std::runtime_error("no port for the test server");
    }
    port_ = ntohs(address.sin_port);
    acceptor_ = std::thread([this] { acceptAll(); });
}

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
        ++clients_;
        threads_.emplace_back([this, socket] {
            Connection(*this, socket).serve();
            --clients_;
            ::shutdown(socket, SHUT_RDWR);
        });
    }
}

std::u16string DatabaseServer::address() const {
    const std::string text = "127.0.0.1," + std::to_string(port_);
    return std::u16string(text.begin(), text.end());
}

void DatabaseServer::refuseLogins(std::u16string reason) {
    const std::lock_guard lock(mutex_);
    refusal_ = std::move(reason);
}

void DatabaseServer::respondWith(Respond respond) {
    const std::lock_guard lock(mutex_);
    respond_ = std::move(respond);
}

std::vector<std::u16string> DatabaseServer::batches() const {
    const std::lock_guard lock(mutex_);
    return batches_;
}

std::vector<DatabaseServer::Login> DatabaseServer::logins() const {
    const std::lock_guard lock(mutex_);
    return logins_;
}

std::size_t DatabaseServer::plainBatches() const {
    const std::lock_guard lock(mutex_);
    return plainBatches_;
}

}  // namespace support
