#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/data/DatabaseError.h"

namespace data {

/// One connection to a database server through Debian's ODBC driver for it, which needs no configuration.
class OdbcConnection {
public:
    /// Runs every few milliseconds while the server is at work. Answers false to give up waiting.
    using KeepWaiting = std::function<bool()>;

    OdbcConnection();
    ~OdbcConnection();

    /// Takes a text as `connectionString` makes it. Closes an open connection first. Answers false when waiting was
    /// given up. Throws `DatabaseError`, whose text names the server; `Unprotected` before anything is sent that others
    /// on the way may not read.
    bool open(std::u16string_view connectionString, Protection protection, std::chrono::seconds timeout,
              const KeepWaiting& keepWaiting = {});
    /// Once more as the last time, after the connection was lost.
    bool reopen(const KeepWaiting& keepWaiting = {});
    void close();
    bool isOpen() const { return session_ != nullptr; }

    /// Runs a batch to its end. Answers false when waiting was given up: the server is told to stop, and when it does
    /// not listen the connection is left behind closed. Throws `DatabaseError`.
    bool execute(std::u16string_view batch, const KeepWaiting& keepWaiting = {});

    /// Everything about an error in the form that logs have it: number, text, and the connection's settings with
    /// "***" in place of the password.
    std::string report(const DatabaseError& error) const;

private:
    class Session;

    template <class Work>
    bool await(Work work, const KeepWaiting& keepWaiting);

    std::shared_ptr<Session> session_;
    std::u16string settings_;
    Protection protection_ = Protection::Certified;
    std::chrono::seconds timeout_{};
    std::u16string shownString_;
};

}  // namespace data
