#pragma once

#include <exception>
#include <new>
#include <stdexcept>
#include <string>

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

/// What went wrong, for the user, in UTF-8.
inline std::string sentenceOf(const std::exception& error) {
    return dynamic_cast<const std::bad_alloc*>(&error) != nullptr ? "There is not enough memory for this."
                                                                  : error.what();
}

}  // namespace engine
