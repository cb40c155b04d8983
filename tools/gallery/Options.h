#pragma once

#include <optional>
#include <span>
#include <string>

namespace gallery {

/// What the command line asks for.
struct Options {
    enum class Task { Look, List, Pictures, ChangeLooks, Monkey };

    /// None, with the reason and the usage on the error stream, when the words make no sense.
    static std::optional<Options> Read(std::span<char* const> words);

    Task task = Task::Look;
    std::u16string exhibit;  ///< empty: all
    std::u16string look;     ///< empty: the first
    std::string scale;       ///< percent; empty: the screen's
    std::string colors;      ///< black, white, 256; empty: the usual ones
    std::string folder;      ///< for the pictures
    unsigned seed = 0;
    unsigned steps = 0;
};

}  // namespace gallery
