#include "engine/records/StoredTable.h"

#include <algorithm>

#include "engine/values/Value.h"

namespace engine {

std::size_t Rowset::fixedEnd(std::size_t columnCount) const {
    constexpr std::size_t recordHead = 4;
    std::size_t end = recordHead;
    for (const StoredColumn& column : columns) {
        if (column.offset > 0 && column.nullBit <= columnCount) {
            const std::size_t size = static_cast<TypeId>(column.typeId) == TypeId::Bit ? 1 : column.length;
            end = std::max(end, static_cast<std::size_t>(column.offset) + size);
        }
    }
    return end;
}

}  // namespace engine
