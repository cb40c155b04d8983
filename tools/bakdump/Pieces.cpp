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
    const Origin& origin = piece.origin;
    const Extents& extents = piece.extents;
    const DateTime& date = origin.date;
    text += " at " + std::to_string(piece.offset) + ", " + std::to_string(piece.length) + " bytes";
    text += piece.isParted ? ", behind damage" : "";
    add(date.year != 0, "date",
        std::to_string(date.year) + '-' + std::to_string(date.month) + '-' + std::to_string(date.day) + ' ' +
            std::to_string(date.hour) + ':' + std::to_string(date.minute) + ':' + std::to_string(date.second));
    add(origin.number != 0, "number", std::to_string(origin.number));
    add(!origin.database.empty(), "database", toUtf8(origin.database));
    add(!origin.ownName.empty(), "calls itself", toUtf8(origin.ownName));
    add(origin.version != 0, "version", std::to_string(origin.version));
    add(origin.room != 0, "has room for", std::to_string(origin.room));
    add(bool(origin.firstCheckpoint), "since", textOf(origin.firstCheckpoint));
    add(bool(origin.lastCheckpoint), "checkpoint", textOf(origin.lastCheckpoint));
    add(bool(origin.lastChange), "until", textOf(origin.lastChange));
    add(bool(origin.ownCheckpoint), "own checkpoint", textOf(origin.ownCheckpoint));
    add(extents.first.has_value(), "extents", textOf(extents.first.value_or(ExtentId{})));
    add(extents.last.has_value(), "to", textOf(extents.last.value_or(ExtentId{})));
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
