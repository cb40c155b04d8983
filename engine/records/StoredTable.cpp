/*
 * Answers questions about a table from its catalogue entries: where fixed columns end, how many
 * partitions are missing, and how many rows there are.
 */
#include "engine/records/StoredTable.h"

#include <algorithm>

#include "engine/values/Value.h"

namespace engine {

std::size_t Rowset::fixedEnd(std::size_t columnCount) const {
    constexpr std::size_t recordHead = 4;
    std::size_t end = recordHead;
    for (const StoredColumn& column : columns) {
        // Columns added after the record was written have higher null bits and are passed over.
        // Those with null bit 0 are always counted.
        if (column.offset > 0 && column.nullBit <= columnCount) {
            const std::size_t size = static_cast<TypeId>(column.typeId) == TypeId::Bit ? 1 : column.length;
            end = std::max(end, static_cast<std::size_t>(column.offset) + size);
        }
    }
    return end;
}

std::size_t unknownPartitions(const std::vector<Rowset>& table) {
    constexpr std::int32_t mostPartitions = 15000;
    const std::int32_t last = table.empty() ? 0 : std::ranges::max_element(table, {}, &Rowset::partition)->partition;
    const auto known = static_cast<std::int32_t>(table.size());
    // Partitions 1, 2 and 5 give 5 - 3 = 2. If no number is known, the highest is 0 and so is the
    // result.
    return last > known && last <= mostPartitions ? static_cast<std::size_t>(last - known) : 0;
}

std::optional<std::uint64_t> rowCountOf(const std::vector<Rowset>& table) {
    if (table.empty() || unknownPartitions(table) != 0 ||
        !std::ranges::all_of(table, [](const Rowset& one) { return one.rowCount.has_value(); })) {
        // A sum over only some partitions would pass for the whole count.
        return std::nullopt;
    }
    std::uint64_t sum = 0;
    for (const Rowset& rowset : table) {
        sum += *rowset.rowCount;
    }
    return sum;
}

}  // namespace engine
