// Shows what the engine finds in backup files, as JSON.

#include <algorithm>
#include <cstdio>
#include <exception>
#include <stdexcept>
#include <string>
#include <string_view>

#include "tools/Usage.h"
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
    {"pieces",
     "pieces FILE...                   what is whole in the file, line by line, and to which set it was counted",
     printPieces},
    {"expect", "expect FILE...                   sets, tables with checksums of their rows, keys, texts",
     printExpected},
    {"rows", "rows FILE... -t SCHEMA.TABLE     the rows of one table, one object a line", printRows, true},
    {"save",
     "save FOLDER FILE...              script files of everything in the last set, in a new folder below FOLDER,\n"
     "                                           whose name it prints",
     saveScripts, false, 2},
};

int explain(int count, char** values) {
    std::string usage = "usage:\n";
    for (const Command& command : commands) {
        usage += std::string("  bakdump ") + command.usage + "\n";
    }
    usage += "  --advanced, anywhere: search a damaged file for its sets, and read every page\n";
    return TellUsage(count, values, usage.c_str());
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
                return explain(count, values);
            }
        } else {
            arguments.files.emplace_back(value);
        }
    }
    if (command == nullptr || arguments.files.size() < command->fewestFiles ||
        command->needsTable != !arguments.table.empty()) {
        return explain(count, values);
    }
    try {
        const int status = command->run(arguments);
        if (std::fflush(stdout) != 0 || std::ferror(stdout) != 0) {
            throw std::runtime_error("The output is not whole: what takes it is full or gone.");
        }
        return status;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "bakdump: %s\n", error.what());
        return 1;
    }
}
