#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <string_view>

namespace data {

/// Where a server is, from what people write for it.
struct ServerAddress {
    std::string host;
    std::string instance;  ///< empty when the port says it all
    int port = 1433;

    /// Takes "(local)", "server\instance", "server,port" and "server:port", in UTF-8. Throws `DatabaseError` for what
    /// is no address.
    static ServerAddress parse(std::string_view text);

    /// Asks whether the server offers encryption. Tells it nothing about the user; empty when it doesn't answer.
    std::optional<bool> offersEncryption(std::chrono::seconds timeout) const;
};

}  // namespace data
