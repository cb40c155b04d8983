#pragma once

#include <stdexcept>

namespace engine {

/// The file or the set can't be read at all. The text is one plain sentence for the user: what is wrong and what
/// would help. UTF-8.
class Refused : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// The caller asked to stop. Everything is closed.
class Stopped : public std::exception {
public:
    const char* what() const noexcept override { return "Process aborted."; }
};

}  // namespace engine
