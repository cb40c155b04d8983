#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace data {

/// Settings of a connection as one text: "Data Source=…;User ID=…". A value in double quotes can hold anything, with
/// inner quotes doubled.
class ConnectionString {
public:
    explicit ConnectionString(std::u16string_view text);

    /// The value of a setting by any of its names, whatever their case; the last one counts.
    std::optional<std::u16string> find(std::initializer_list<std::u16string_view> names) const;

    /// For messages and logs: the same text with "***" in place of the password.
    std::u16string withoutPassword() const;

    /// A value as it can stand in such a text: plain ones as they are, others in quotes.
    static std::u16string quoted(std::u16string_view value);

private:
    struct Setting {
        std::u16string name;
        std::u16string value;
        std::size_t valueStart = 0;
        std::size_t valueEnd = 0;
    };

    std::u16string text_;
    std::vector<Setting> settings_;
};

/// Where to connect to, and as whom.
struct ServerAccess {
    std::u16string server;
    std::u16string database;
    bool isIntegrated = false;  // as the account that runs the program
    std::u16string user;
    std::u16string password;
};

std::u16string connectionString(const ServerAccess& access);

}  // namespace data
