#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/Pulse.h"
#include "engine/container/InputFile.h"
#include "engine/pages/PageId.h"

namespace engine {

/// A place behind damage at which reading can go on.
struct Landmark {
    enum class Kind : std::uint8_t { Block, Stream, Pages };

    Kind kind = Kind::Block;
    std::uint64_t offset = 0;
    std::uint64_t length = 0;  // of pages
};

/// Looks through a backup file for what has survived: headers of blocks and streams, and pages whose stream has lost
/// its header. Reads no byte more than a few times, and of a page only its header.
class LandmarkSearch {
public:
    LandmarkSearch(const InputFile& file, Pulse& pulse) : file_(file), pulse_(pulse) {}

    /// The first one at or behind `offset`; nothing when the file, or what is to be searched of it, ends before. Throws
    /// `Stopped`.
    std::optional<Landmark> from(std::uint64_t offset, std::uint64_t end = -1);

    /// What begins with the last of these pages once more, before that one ends: a download was cut within it, and
    /// resumed a little too early. Nothing where the page has a checksum, which tells by itself that it is torn.
    std::optional<Landmark> resumedWithinLast(const Landmark& pages);

private:
    /// The first one that begins in these bytes; pages without their length.
    std::optional<Landmark> within(std::uint64_t begin, std::size_t length);
    bool beginsPages(std::uint64_t offset) const;
    bool isGuarded(std::uint64_t offset, PageId id) const;
    Landmark followPages(std::uint64_t begin);

    const InputFile& file_;
    Pulse& pulse_;
    std::string buffer_;
};

}  // namespace engine
