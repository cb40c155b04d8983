#pragma once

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
    Piece::Kind kind{};      // the last in a server's order
    bool isDoubted = false;  // some may be another backup's
};

/// Decides whose each piece is, by nothing but what the pieces tell. Each is in one group, and these stand in the order
/// of their first pieces.
std::vector<Group> groupsOf(std::span<const Piece> pieces);

/// Whether these pages begin what newer servers repeat behind all pages, the last of which is `last`.
bool beginRepeats(const Piece& pages, std::optional<ExtentId> last);

}  // namespace engine
