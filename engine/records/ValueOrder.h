#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/records/StoredTable.h"

namespace engine {

/// Which end of a compressed value comes first.
///
/// For dates, times and floating-point numbers the descriptions of the format leave that open. But in the wrong order
/// hardly one makes sense: it would be a day in a far century, a time after midnight, a number without measure.
enum class ValueOrder : std::uint8_t {
    Unknown,
    HighFirst,  // as all other numbers
    AsInRows,   // as in a table that is not compressed
};

/// Whether values of the column may come in either order.
bool hasUncertainOrder(const StoredColumn& column);

/// What the values of one type say about their common order. A single one may deceive: a day long ago can look like one
/// of today in the other order.
class OrderVotes {
public:
    void add(const StoredColumn& column, std::string_view compact);
    bool areNone() const { return all_ == 0; }
    /// The order in which more of them make sense. Unknown where these are few.
    ValueOrder order() const;

private:
    int all_ = 0;  // without those that say the same in both
    int highFirst_ = 0;
    int asInRows_ = 0;
};

/// Appends the bytes that an ordinary record holds. Answers false when the value can't come in this order, or differs
/// by an unknown one.
bool expandInOrder(std::string& out, const StoredColumn& column, std::string_view compact, ValueOrder order);

/// Most significant byte first, its top bit inverted so that values sort by their bytes: integers and money.
bool expandNumber(std::string& out, const StoredColumn& column, std::string_view compact);

}  // namespace engine
