#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/Pulse.h"
#include "engine/container/BackupFile.h"
#include "engine/container/ExtentMap.h"
#include "engine/container/InputFile.h"

/// The evidence of which backup each part of a file belongs to. Nothing is decided here.
namespace engine {

/// What a part of a file tells of its backup. What it doesn't tell is empty.
struct Origin {
    DateTime date;  // all that describes a backup names the same
    int number = 0;
    std::u16string database;
    std::u16string ownName;  // of the database, as its own pages tell it
    std::uint16_t version = 0;
    std::uint64_t room = 0;       // for all its pages, but for those that newer servers repeat
    LogPosition firstCheckpoint;  // as the copying of pages began, by the description
    LogPosition lastCheckpoint;   // by the summary, as are all that follow
    LogPosition lastChange;
    LogPosition ownCheckpoint;  // by the database's own pages
};

/// What tells whether two extents of one number are the same.
struct ExtentAge {
    LogPosition lastChange;
    /// A number for what each page holds; 0 = it isn't there.
    std::array<std::uint32_t, pagesPerExtent> pages{};
};

/// Pages, and what they tell of their age.
struct Extents {
    std::uint64_t length = 0;
    std::optional<ExtentId> first;  // that is whole
    std::optional<ExtentId> last;
    /// Of some extents: of the same ones everywhere, so that these can be compared.
    std::map<ExtentId, ExtentAge> ages;
    std::size_t twice = 0;  // of these extents, how many stand there once more
};

/// Something whole in a backup file.
struct Piece {
    /// In the order in which a server writes them.
    enum class Kind : std::uint8_t { Start, Description, Pages, Log, Summary, End };

    Kind kind{};
    std::uint64_t offset = 0;
    std::uint64_t length = 0;
    std::uint64_t place = 0;  // how far from the start of its set its block was written
    bool isParted = false;    // no whole header leads here from the piece before
    PageRun family;           // the last stream before it that tells over how many files the set is spread
    Origin origin;
    Extents extents;  // of pages
};

struct Evidence {
    std::vector<Piece> pieces;   // in the order of the file
    std::uint64_t lastMark = 0;  // behind the last file mark that ends a backup
    bool isDamaged = false;      // something that is no whole header stands behind the last piece
};

/// Ends at the first damage, or searches behind it for what has survived.
Evidence listPieces(const InputFile& file, Pulse& pulse, BackupFile::Scan scan);

}  // namespace engine
