#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace support {

/// A database server as drivers see it: it speaks their network protocol on a port of this machine, checks logins and
/// writes down every batch. It understands none of them; what it answers is up to the test.
class DatabaseServer {
public:
    struct Login {
        std::u16string user;
        std::u16string password;
        std::u16string database;
        bool isEncrypted = false;
    };

    struct Answer {
        enum class Kind {
            Accept,
            Refuse,  // with an error of the server
            Cut,     // the connection breaks off
            Hang,    // nothing, until the client asks to stop
            Ignore,  // nothing, not even then
        };

        Kind kind = Kind::Accept;
        int number = 0;
        std::u16string text;
    };
    using Respond = std::function<Answer(const std::u16string& batch)>;

    /// With a certificate that the server has signed itself, and that names no machine.
    enum class Encryption { Offered, None };

    DatabaseServer(std::u16string user, std::u16string password, Encryption encryption = Encryption::Offered);
    ~DatabaseServer();
    DatabaseServer(const DatabaseServer&) = delete;
    DatabaseServer& operator=(const DatabaseServer&) = delete;

    /// "127.0.0.1,50123"
    std::u16string address() const;

    /// Answers each login so, whoever it is. Each line is a message of its own.
    void refuseLogins(std::u16string reason);

    /// Everything is accepted before this is called. Called on the server's threads.
    void respondWith(Respond respond);

    /// Accepted batches in the order of their arrival.
    std::vector<std::u16string> batches() const;
    std::vector<Login> logins() const;
    /// How many clients are connected.
    std::size_t clients() const { return clients_; }
    /// How many of the batches anybody on the way could read.
    std::size_t plainBatches() const;

private:
    class Certificate;
    class Connection;

    void acceptAll();

    const std::u16string user_;
    const std::u16string password_;
    const std::unique_ptr<Certificate> certificate_;
    int listener_ = -1;
    int port_ = 0;
    std::atomic<std::size_t> clients_ = 0;
    std::thread acceptor_;
    std::vector<std::thread> threads_;

    mutable std::mutex mutex_;
    std::vector<int> sockets_;
    std::vector<std::u16string> batches_;
    std::vector<Login> logins_;
    std::u16string refusal_;
    std::size_t plainBatches_ = 0;
    Respond respond_;
};

}  // namespace support
