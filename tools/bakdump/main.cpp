// Shows what the engine finds in backup files, as JSON.

#include <algorithm>
#include <cstdio>
#include <exception>
#include <string_view>

#include "tools/bakdump/Commands.h"

namespace {

struct Command {
    std::string_view name;
    const char* usage;
    int (*run)(const Arguments& arguments);
    bool needsTable = false;
    std::size_t fewestFiles = 1;
};

constexpr Command commands[] = {
    {"sets", "sets FILE...                     the backup sets", printSets},
    {"expect", "expect FILE...                   sets, tables with checksums of their rows, keys, texts",
     printExpected},
    {"rows", "rows FILE... -t SCHEMA.TABLE     the rows of one table, one object a line", printRows, true},
    {"save", "save FOLDER FILE...              script files of everything in the last set", saveScripts, false, 2},
};

int explain() {
    std::fputs("usage:\n", stderr);
    for (const Command& command : commands) {
        std::fprintf(stderr, "  bakdump %s\n", command.usage);
    }
    std::fputs("  --advanced, anywhere: search a damaged file for its sets, and read every page\n", stderr);
    return 2;
}

}  // namespace

int main(int count, char** values) {
    const Command* command = nullptr;
    Arguments arguments;
    for (int index = 1; index < count; ++index) {
        const std::string_view value = values[index];
        if (value == "--advanced") {
            arguments.isAdvanced = true;
        } else if (value == "-t" && index + 1 < count) {
            arguments.table = values[++index];
        } else if (command == nullptr) {
            command = std::find_if(std::begin(commands), std::end(commands),
                                   [&](const Command& one) { return one.name == value; });
            if (command == std::end(commands)) {
                return explain();
            }
        } else {
            arguments.files.emplace_back(value);
        }
    }
    if (command == nullptr || arguments.files.size() < command->fewestFiles ||
        command->needsTable != !arguments.table.empty()) {
        return explain();
    }
    try {
        return command->run(arguments);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "bakdump: %s\n", error.what());
        return 1;
    }
}
