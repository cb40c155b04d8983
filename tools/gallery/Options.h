#pragma once

#include <optional>
#include <span>
#include <string>

namespace gallery {

/// What the command line asks for.
struct Options {
    enum class Task { Look, List, Pictures, ChangeLooks, Monkey };

    static constexpr const char* kUsage =
        R"(usage: gallery [TASK] [--show EXHIBIT] [--look LOOK] [--scale PERCENT] [--colors MODE]
MODE is black or white for high contrast on such a ground, or 256 for a screen of so many colours.
Without a task it is there to look at and try. Tasks, all without a screen:
    --list               the names of the exhibits and looks
    --pictures FOLDER    saves pictures of each exhibit
    --change-looks FOLDER
                         changes the look of each exhibit to and fro, and saves pictures of what comes back changed
    --monkey SEED STEPS  plays so many random steps on each exhibit, and tells those that led to a fault
)";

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
