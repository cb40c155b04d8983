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

/// The order in which this value makes sense. Unknown where it does in both, or in none.
ValueOrder orderOf(const StoredColumn& column, std::string_view compact);

/// Appends the bytes that an ordinary record holds. Answers false when the value can't come in this order.
bool expandInOrder(std::string& out, const StoredColumn& column, std::string_view compact, ValueOrder order);

/// Most significant byte first, its top bit inverted so that values sort by their bytes: integers and money.
bool expandNumber(std::string& out, const StoredColumn& column, std::string_view compact);

}  // namespace engine
