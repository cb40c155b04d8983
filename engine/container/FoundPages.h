#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "engine/container/BackupFile.h"
#include "engine/container/ExtentMap.h"
#include "engine/container/InputFile.h"

/// What page data tells about itself where the blocks that describe it are destroyed.
namespace engine {

/// Newer servers write the first two extents once more, behind all others. Whether this is such a piece.
bool repeatsFirstExtents(const PageRun& piece, ExtentId first);

/// How many extents are left out between the end of one of the last pieces and `next`, if these are so few that it
/// belongs to them, whatever came in between.
std::optional<std::uint32_t> distanceBehind(const InputFile& file, std::span<const PageRun> before,
                                            const PageRun& next);

/// Whether `next` can't be more of the set that has `before`, since it begins with lower pages again.
bool beginsAnotherSet(const InputFile& file, std::span<const PageRun> before, const PageRun& next);

/// Whether pages lie where their numbers say, as in a database file and never in a backup.
bool liesAsInDatabaseFile(const InputFile& file, const PageRun& pages);

/// Whether extents that are in use were left out when this was written: it is a differential backup, or one file of a
/// striped one. Destroyed extents still take their room and don't count.
bool leavesOutExtents(const InputFile& file, const PageRun& pages);

}  // namespace engine
