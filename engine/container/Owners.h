#pragma once

#include <limits>
#include <set>
#include <span>
#include <vector>

#include "engine/container/Pieces.h"

namespace engine {

/// Which pieces make a backup set, and what they tell together.
struct Group {
    std::set<std::size_t> pieces;
    Origin origin;  // by the first piece that knows it
    Extents extents;
    Piece::Kind kind{};       // the last in a server's order
    std::uint64_t place = 0;  // the farthest from the start of the set
    bool isDoubted = false;   // some may be another backup's
    /// The last of its pages that came to it only because it lacks them.
    std::size_t lastGiven = std::numeric_limits<std::size_t>::max();
};

/// Decides whose each piece is, by nothing but what the pieces tell. Each is in one group, and these stand in the order
/// of their first pieces.
std::vector<Group> groupsOf(std::span<const Piece> pieces);

/// Whether these pages begin what newer servers repeat behind all pages, the last of which is `last`.
bool beginRepeats(const Piece& pages, std::optional<ExtentId> last);

}  // namespace engine
