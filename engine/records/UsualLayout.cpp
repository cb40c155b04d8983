#include "engine/records/UsualLayout.h"

#include <algorithm>

namespace engine {

namespace {

constexpr std::int32_t uniquifier = 0;  // tells rows of equal keys apart
constexpr std::int16_t firstOffset = 4;
constexpr std::uint8_t bitsPerByte = 8;

/// Hands out places in the order in which columns come.
class Places {
public:
    void add(StoredColumn column) {
        const auto type = static_cast<TypeId>(column.typeId);
        column.order = static_cast<std::int32_t>(columns_.size() + 1);
        column.nullBit = static_cast<std::uint16_t>(column.order);
        if (type == TypeId::Bit && column.id != uniquifier) {
            if (bits_ % bitsPerByte == 0) {
                bitOffset_ = take(1);
            }
            column.offset = bitOffset_;
            column.bitPosition = bits_++ % bitsPerByte;
        } else if (isFixed(type) && column.id != uniquifier) {
            column.offset = take(column.length);
        } else {
            column.offset = --variable_;
        }
        columns_.push_back(column);
    }

    std::vector<StoredColumn>& columns() { return columns_; }

private:
    static bool isFixed(TypeId type) {
        return type == TypeId::Char || type == TypeId::NChar || type == TypeId::Binary || fixedSize(type, 1, 0) != 0;
    }

    std::int16_t take(int size) {
        const std::int16_t offset = next_;
        next_ = static_cast<std::int16_t>(next_ + size);
        return offset;
    }

    std::vector<StoredColumn> columns_;
    std::int16_t next_ = firstOffset;
    std::int16_t variable_ = 0;
    std::int16_t bitOffset_ = 0;
    std::uint8_t bits_ = 0;
};

StoredColumn storedColumn(const Column& column) {
    StoredColumn stored;
    stored.id = column.id;
    stored.typeId = storedId(column.type.id);
    stored.length = static_cast<std::uint16_t>(std::max(column.type.length, 0));
    stored.precision = column.type.precision;
    stored.scale = column.type.scale;
    stored.collation = column.type.collation.number;
    return stored;
}

}  // namespace

std::vector<StoredColumn> usualLayout(const std::vector<Column>& columns, const ClusteredKey& key) {
    Places places;
    if (!key.isUnique) {
        StoredColumn column;
        column.id = uniquifier;
        column.typeId = static_cast<std::uint8_t>(TypeId::Int);
        column.length = fixedSize(TypeId::Int);
        places.add(column);
    }
    for (const std::int32_t id : key.columns) {
        const auto column =
            std::find_if(columns.begin(), columns.end(), [&](const Column& one) { return one.id == id; });
        if (column != columns.end()) {
            places.add(storedColumn(*column));
        }
    }
    for (const Column& column : columns) {
        const bool isInKey = std::find(key.columns.begin(), key.columns.end(), column.id) != key.columns.end();
        if (!isInKey && !column.isComputed) {
            places.add(storedColumn(column));
        }
    }
    return std::move(places.columns());
}

}  // namespace engine
