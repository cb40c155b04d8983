#pragma once

#include <optional>
#include <span>
#include <vector>

#include "platform/base/text/String.h"

/// How a record is known again by what stands around it, where its own texts no longer tell it: the program has
/// answered a change, and has brought all rows anew.
namespace grid_rows_around {

struct Cell {
    CString text;
    bool isAwaited = false;  ///< the program may answer the user's change here: it corrects that, or completes the row
};
using Row = std::vector<Cell>;  ///< empty: not known

/// Whether most of what stood around the row at `place` is still there. Otherwise the program has loaded something
/// else.
bool IsSameTable(std::span<const Row> before, int place, std::span<const Row> now);

/// Where that row stands now. None: it is gone, or nothing tells.
std::optional<int> FindPlace(std::span<const Row> before, int place, std::span<const Row> now);

}  // namespace grid_rows_around
