#pragma once

#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>

/// A place in a script or a header.
struct Place {
    std::shared_ptr<const std::string> file;
    int line = 0;
};

/// What is wrong with a script, as compilers say it: "file:line: error: ...".
class ScriptError : public std::runtime_error {
public:
    ScriptError(const Place& place, const std::string& message)
        : std::runtime_error((place.file ? *place.file : std::string()) + ':' + std::to_string(place.line) +
                             ": error: " + message) {}
};

struct Token {
    enum class Kind { Name, Number, Text, Symbol, End };

    Kind kind = Kind::End;
    std::string spelling;  ///< of names and symbols
    std::int64_t number = 0;
    std::u16string text;
    Place place;
    bool startsLine = false;
    bool afterSpace = false;

    bool Is(const char* expected) const { return (kind == Kind::Name || kind == Kind::Symbol) && spelling == expected; }
};
