#include <cstdio>

#include "engine/Pulse.h"
#include "engine/container/Owners.h"
#include "engine/values/Unicode.h"
#include "tools/bakdump/Commands.h"

using namespace engine;

namespace {

std::string textOf(const LogPosition& position) {
    return std::to_string(position.part) + ':' + std::to_string(position.block) + ':' + std::to_string(position.record);
}

std::string textOf(const ExtentId& extent) {
    return std::to_string(extent.file) + ':' + std::to_string(extent.number);
}

/// Only what it tells.
std::string textOf(const Piece& piece) {
    constexpr const char* kinds[] = {"start", "description", "pages", "log", "summary", "end"};
    std::string text = kinds[static_cast<std::size_t>(piece.kind)];
    const auto add = [&text](bool isTold, const char* what, const std::string& value) {
        text += isTold ? std::string(", ") + what + ' ' + value : "";
    };
    const DateTime& date = piece.date;
    text += " at " + std::to_string(piece.offset) + ", " + std::to_string(piece.length) + " bytes";
    text += piece.isParted ? ", behind damage" : "";
    add(date.year != 0, "date",
        std::to_string(date.year) + '-' + std::to_string(date.month) + '-' + std::to_string(date.day) + ' ' +
            std::to_string(date.hour) + ':' + std::to_string(date.minute) + ':' + std::to_string(date.second));
    add(piece.number != 0, "number", std::to_string(piece.number));
    add(!piece.database.empty(), "database", toUtf8(piece.database));
    add(!piece.formerName.empty(), "calls itself", toUtf8(piece.formerName));
    add(piece.version != 0, "version", std::to_string(piece.version));
    add(piece.setStart.has_value(), "of a set at", std::to_string(piece.setStart.value_or(0)));
    add(piece.room != 0, "has room for", std::to_string(piece.room));
    add(bool(piece.firstCheckpoint), "since", textOf(piece.firstCheckpoint));
    add(bool(piece.lastCheckpoint), "checkpoint", textOf(piece.lastCheckpoint));
    add(bool(piece.lastChange), "until", textOf(piece.lastChange));
    add(bool(piece.ownCheckpoint), "own checkpoint", textOf(piece.ownCheckpoint));
    add(piece.first.has_value(), "extents", textOf(piece.first.value_or(ExtentId{})));
    add(piece.last.has_value(), "to", textOf(piece.last.value_or(ExtentId{})));
    return text;
}

}  // namespace

int printPieces(const Arguments& arguments) {
    for (const std::filesystem::path& path : arguments.files) {
        const InputFile file(path);
        Pulse pulse(nullptr);
        const std::vector<Piece> pieces = listPieces(file, pulse, scanFor(arguments.isAdvanced)).pieces;
        std::vector<std::string> owners(pieces.size());
        const std::vector<Group> groups = groupsOf(pieces);
        for (std::size_t group = 0; group < groups.size(); ++group) {
            for (const std::size_t piece : groups[group].pieces) {
                owners[piece] = std::to_string(group + 1) + (groups[group].isDoubted ? "?" : "");
            }
        }
        for (std::size_t piece = 0; piece < pieces.size(); ++piece) {
            std::printf("%s\t%s\n", owners[piece].c_str(), textOf(pieces[piece]).c_str());
        }
    }
    return 0;
}
