#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "engine/container/BackupFile.h"
#include "engine/container/ExtentMap.h"
#include "engine/container/InputFile.h"

/// What page data tells about itself where the blocks that describe it are destroyed.
namespace engine {

/// What a piece of page data is to a backup set whose pages stand before it.
enum class Sequel : std::uint8_t {
    GoesOn,   // has further extents
    Repeats,  // has some once more, as the server changed them while the backup ran: these copies count
    Strays,   // has some from elsewhere in this backup, or in another
    Another,  // is another backup's
};

/// Of all pages that the set's configuration tells of; 0 where it is lost.
std::uint64_t announcedBytes(const BackupSet& set);

std::uint64_t bytesOf(std::span<const PageRun> pieces);

/// The offset behind which no page of the set can lie, except the repeated ones: neither missing nor destroyed bytes
/// move pages farther away. Where the set's configuration doesn't tell how many there are, the end of those found.
std::uint64_t endOfPages(const BackupSet& set);

/// Within a set whose blocks are whole, nothing else follows than its own pages.
Sequel sequelWithin(const InputFile& file, const BackupSet& set, const PageRun& next);

/// The same behind damage, where one set may have ended and another begun unseen.
Sequel sequelBehindDamage(const InputFile& file, const BackupSet& set, const PageRun& next);

/// How many extents are left out between the end of one of the set's last pieces and `next`, if these are so few that
/// it belongs to them, whatever came in between.
std::optional<std::uint32_t> distanceBehind(const InputFile& file, const BackupSet& set, const PageRun& next);

/// Whether most of these pages were changed later than the set tells. Then it doesn't tell the truth.
bool areLater(const InputFile& file, const PageRun& pages, LogPosition lastChange);

/// Whether some extents stand there a second time, as after a download that was resumed at the wrong place. What newer
/// servers repeat doesn't count.
bool hasExtentsTwice(const InputFile& file, const BackupSet& set);

/// Where the blocks of a set have lost them, the database itself tells its name and its last checkpoint; and whether
/// those that are left are another's.
void readBootPage(const InputFile& file, BackupSet& set);

/// The last checkpoint as the database itself tells it; empty where its page is lost.
LogPosition lastCheckpointOf(const ExtentMap& map);

/// Whether pages lie where their numbers say, as in a database file and never in a backup.
bool liesAsInDatabaseFile(const InputFile& file, const PageRun& pages);

/// Whether the last pages lie where they should as the first ones do. Else bytes are missing between them.
bool endsInLine(const InputFile& file, const PageRun& pages);

/// Whether extents that are in use were left out when this was written: it is a differential backup, or one file of a
/// striped one. Destroyed extents still take their room and don't count.
bool leavesOutExtents(const InputFile& file, const PageRun& pages);

}  // namespace engine
