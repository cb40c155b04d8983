#pragma once

#include <limits>
#include <span>
#include <vector>

#include "engine/container/Pieces.h"

namespace engine {

/// Which pieces make a backup set.
struct Group {
    std::vector<std::size_t> pieces;  // ascending
    Piece told;                       // what the first of them that knows it tells; the length is that of all pages
    bool isDoubted = false;           // some may be another backup's
    /// The last of its pages that came to it only because it lacks them.
    std::size_t lastGiven = std::numeric_limits<std::size_t>::max();
};

/// Decides whose each piece is, by nothing but what the pieces tell. Each is in one group, and these stand in the order
/// of their first pieces.
std::vector<Group> groupsOf(std::span<const Piece> pieces);

}  // namespace engine
