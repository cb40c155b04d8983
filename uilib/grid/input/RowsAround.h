#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "platform/base/text/String.h"

/// How a record is known again when its program has answered a change, and has brought its row anew: by what the
/// program has noted with the row, or by the record's own texts and what stands around it.
namespace grid_rows_around {

struct Cell {
    CString text;
    bool isAwaited = false;  ///< the program may answer the user's change here: it corrects that, or completes the row
};

struct Row {
    std::vector<Cell> cells;  ///< empty: not known
    std::uintptr_t mark = 0;  ///< what the program has noted with it
    bool isNew = true;        ///< else it was there before, too, and is another record

    bool HasTextsOf(const Row& other) const;
};

/// A record, and what stood around it.
struct Place {
    static constexpr int kRowsAround = 10;

    int row;    ///< as the program counts them
    int count;  ///< of all
    std::vector<Row> rows;
    bool mayBeRenamed = false;  ///< a form beside the table may change any of its texts

    int GetFirst() const { return std::max(row - kRowsAround, 0); }
    int GetIndex() const { return row - GetFirst(); }  ///< among `rows`
    const Row& GetRow() const { return rows[GetIndex()]; }
    bool IsChanged() const { return std::ranges::any_of(GetRow().cells, &Cell::isAwaited); }
    /// Of any of its texts.
    void ExpectChange() {
        std::ranges::for_each(rows[GetIndex()].cells, [](Cell& cell) { cell.isAwaited = true; });
    }
};

/// The table now.
struct Table {
    int count;
    std::vector<Row> around;       ///< what stands in the places of `Place::rows`
    std::function<Row(int)> read;  ///< any other row; null: they aren't known
    int marked = -1;               ///< the only new row with the record's mark; negative: none, or several
};

/// Which part of the longer text is in both, where the program may have corrected one into the other, as "ofice" into
/// "Office", or "12,5" into "12.50". Otherwise 0.
double GetSameLetters(const CString& typed, const CString& text);

/// Whether most of what stood around the record is still there. Otherwise the program has loaded something else. `now`:
/// as `Table::around`.
bool IsSameTable(const Place& place, const std::vector<Row>& now);

/// Where the record stands now. None: it is gone, or nothing tells.
std::optional<int> FindRow(const Place& place, const Table& now);

}  // namespace grid_rows_around
