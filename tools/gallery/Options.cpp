/*
 * Turns the words of the command line into Options, or into a message on the error stream and no
 * value. Read lets TakeOption cut one option after the other off the front until no word is left;
 * a later option overwrites an earlier one of its kind, the task included. Names are looked up
 * only after that, so the order of the options doesn't matter to those checks.
 */
#include "tools/gallery/Options.h"

#include <charconv>
#include <iostream>

#include "platform/base/text/HostText.h"
#include "tools/gallery/Exhibits.h"

namespace gallery {

namespace {

// The whole word must be a number that fits: "12x" stops at the x, and "-1", an empty word or one
// too large gives an error.
bool ReadNumber(std::string_view word, unsigned& number) {
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    return error == std::errc() && end == word.data() + word.size();
}

/// Takes one option with its values off the front. False when it is unknown or lacks a value.
bool TakeOption(std::span<char* const>& words, Options& options) {
    const std::string_view option = words[0];
    // An unknown option counts as having one value: alone it fails the next test, with a word
    // after it the last branch.
    const std::size_t values = option == "--list" ? 0 : option == "--monkey" ? 2 : 1;
    // The option itself counts too: `--monkey 7` is two words, not more than its two values, and
    // fails.
    if (words.size() <= values) {
        return false;
    }
    const std::span<char* const> value = words.subspan(1, values);
    words = words.subspan(1 + values);
    if (option == "--list") {
        options.task = Options::Task::List;
    } else if (option == "--pictures" || option == "--change-looks") {
        options.task = option == "--pictures" ? Options::Task::Pictures : Options::Task::ChangeLooks;
        options.folder = value[0];
    } else if (option == "--monkey") {
        options.task = Options::Task::Monkey;
        return ReadNumber(value[0], options.seed) && ReadNumber(value[1], options.steps);
    } else if (option == "--show") {
        options.exhibit = FromUtf8(value[0]).GetString();
    } else if (option == "--look") {
        options.look = FromUtf8(value[0]).GetString();
    } else if (option == "--scale") {
        options.scale = value[0];
    } else if (option == "--colors") {
        options.colors = value[0];
        return options.colors == "black" || options.colors == "white" || options.colors == "256";
    } else {
        return false;
    }
    return true;
}

}  // namespace

// `words` must begin after the program's name, since its first word is read as an option.
std::optional<Options> Options::Read(std::span<char* const> words) {
    Options options;
    while (!words.empty()) {
        if (!TakeOption(words, options)) {
            std::cerr << kUsage;
            return std::nullopt;
        }
    }
    if (!options.exhibit.empty() && !Named(Pages(), options.exhibit) && !Named(Windows(), options.exhibit)) {
        std::cerr << "gallery: no exhibit has that name; see gallery --list\n";
        return std::nullopt;
    }
    if (!options.look.empty() && !Named(Looks(), options.look)) {
        std::cerr << "gallery: no look has that name; see gallery --list\n";
        return std::nullopt;
    }
    return options;
}

}  // namespace gallery
