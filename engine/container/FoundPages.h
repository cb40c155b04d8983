#pragma once

#include <cstdint>
#include <string>

#include "engine/container/BackupFile.h"
#include "engine/container/ExtentMap.h"
#include "engine/container/InputFile.h"

/// What page data tells about itself where the blocks that describe it are destroyed.
namespace engine {

/// Of all pages that the set's configuration tells of; 0 where it is lost.
std::uint64_t announcedBytes(const BackupSet& set);

/// What a database tells of itself. Empty where that page is lost.
struct BootPage {
    std::u16string name;
    std::uint16_t version = 0;
    LogPosition checkpoint;  // the last one
};
BootPage bootPageOf(const ExtentMap& map);

/// Whether pages lie where their numbers say, as in a database file and never in a backup.
bool liesAsInDatabaseFile(const InputFile& file, const PageRun& pages);

/// Whether extents that are in use were left out when this was written: it is a differential backup, or one file of a
/// striped one. Destroyed extents still take their room and don't count, nor do some that a copy has lost.
bool leavesOutExtents(const InputFile& file, const PageRun& pages, bool mayBeDifferential);

}  // namespace engine
