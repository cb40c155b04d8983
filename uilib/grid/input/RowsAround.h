#pragma once

#include <algorithm>
#include <functional>
#include <optional>
#include <span>
#include <vector>

#include "platform/base/text/String.h"

/// How a record is known again when its program has answered a change, and has brought all rows anew: by its own texts,
/// and by what stands around it.
namespace grid_rows_around {

struct Cell {
    CString text;
    bool isAwaited = false;  ///< the program may answer the user's change here: it corrects that, or completes the row
};
using Row = std::vector<Cell>;  ///< empty: not known

/// A record, and what stood around it.
struct Place {
    static constexpr int kRowsAround = 10;

    int row;    ///< as the program counts them
    int count;  ///< of all
    std::vector<Row> rows;

    int GetFirst() const { return std::max(row - kRowsAround, 0); }
    int GetIndex() const { return row - GetFirst(); }  ///< among `rows`
    const Row& GetRow() const { return rows[GetIndex()]; }
};

/// Which part of the longer text is in both, where the program may have corrected one into the other, as "ofice" into
/// "Office", or "12,5" into "12.50". Otherwise 0.
double GetSameLetters(const CString& typed, const CString& text);

/// Whether most of what stood around the record is still there. Otherwise the program has loaded something else. `now`:
/// what stands in the places of `rows`.
bool IsSameTable(const Place& place, std::span<const Row> now);

/// Where the record stands among now `count` rows. None: it is gone, or nothing tells. `read` gives those that aren't
/// in `now`; without it, they aren't known.
std::optional<int> FindRow(const Place& place, std::span<const Row> now, int count,
                           const std::function<Row(int)>& read);

}  // namespace grid_rows_around
