#pragma once

#include <cstdint>
#include <vector>

#include "engine/catalogue/Catalogue.h"
#include "engine/records/StoredTable.h"

namespace engine {

/// The clustered index of a table, or none for a heap.
struct ClusteredKey {
    std::vector<std::int32_t> columns;
    bool isUnique = true;
};

/// Where the server puts the columns of a new table: those of the clustered index first, then the others in their own
/// order. For tables whose layout is lost; a table that was altered may differ, so compare with its rows.
std::vector<StoredColumn> usualLayout(const std::vector<Column>& columns, const ClusteredKey& key);

}  // namespace engine
