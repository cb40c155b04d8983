#pragma once

#include <stdexcept>
#include <string>

namespace data {

/// The server's or the driver's own words. Never holds a password.
class DatabaseError : public std::runtime_error {
public:
    DatabaseError(const std::string& text, int code, bool isConnectionLost)
        : std::runtime_error(text), code_(code), isConnectionLost_(isConnectionLost) {}

    /// The server's number of the error; 0 when it is the driver's.
    int code() const { return code_; }
    bool isConnectionLost() const { return isConnectionLost_; }

private:
    int code_;
    bool isConnectionLost_;
};

/// What a connection must be before the login and the first row cross the network.
enum class Protection {
    Certified,  ///< encrypted, and this machine trusts the server's certificate for the server's name
    Encrypted,  ///< encrypted, whoever the server is
    None,       ///< whatever the server offers
};

/// The server can't be had with the wanted protection. Nothing was sent to it yet.
class Unprotected : public DatabaseError {
public:
    Unprotected(const std::string& text, Protection best) : DatabaseError(text, 0, false), best_(best) {}

    /// What is still to be had.
    Protection best() const { return best_; }

private:
    Protection best_;
};

}  // namespace data
