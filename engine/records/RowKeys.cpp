/*
 * Reduces the key columns of a row to two hashes, so that rows can be compared without keeping
 * their values. Both forms of of() pass these columns in rowset order to add(), which gathers them
 * in values_; finish() hashes that text and empties it for the next row. Keys compare only within
 * one run of the program, as std::hash may differ in another.
 */
#include "engine/records/RowKeys.h"

#include <algorithm>
#include <functional>

#include "engine/pages/PageSlots.h"
#include "engine/values/Value.h"

namespace engine {

RowKey RowKeys::of(const Record& record) {
    constexpr std::string_view bitValues("\0\1", 2);
    for (const StoredColumn& column : rowset_.columns) {
        if (!column.isKey) {
            continue;
        }
        if (record.isNull(column.nullBit)) {
            add(true, {});
        } else if (static_cast<TypeId>(column.typeId) == TypeId::Bit) {
            // Bit columns can share a byte, and the whole of it would bring the others into the
            // key. From binary 101, position 2 gives 1.
            const auto bits = record.fixed<std::uint8_t>(static_cast<std::size_t>(column.offset));
            add(false, bitValues.substr(bits >> column.bitPosition & 1, 1));
        } else if (column.offset > 0) {
            add(false, record.fixedBytes(static_cast<std::size_t>(column.offset), column.length));
        } else {
            add(false, record.variable(static_cast<std::size_t>(-column.offset)).bytes);
        }
    }
    return finish();
}

std::optional<RowKey> RowKeys::of(std::span<const StoredField> fields) {
    for (std::size_t i = 0; i < rowset_.columns.size(); ++i) {
        if (!rowset_.columns[i].isKey) {
            continue;
        }
        if (fields[i].state == StoredField::State::Broken) {
            // What was gathered so far would otherwise begin the next key.
            values_.clear();
            return std::nullopt;
        }
        add(fields[i].state == StoredField::State::Null, fields[i].bytes);
    }
    return finish();
}

std::vector<RowKey> RowKeys::all(const char* page) {
    std::vector<RowKey> keys;
    if (std::ranges::none_of(rowset_.columns, &StoredColumn::isKey)) {
        return keys;
    }
    PageSlots slots;
    slots.enter(page);
    const bool isCompressed = rowset_.compression != Compression::None;
    if (isCompressed && !compressed_) {
        // Made at the first compressed page and kept for later ones. fields_ needs a place for
        // each column, because of() uses one index for both.
        compressed_ = compressedRecords(rowset_);
        fields_.resize(rowset_.columns.size());
    }
    if (isCompressed && !compressed_->enter({page, pageSize})) {
        return keys;
    }
    keys.reserve(slots.count());
    for (std::uint16_t slot = 0; slot < slots.count(); ++slot) {
        const std::string_view bytes = slots.record(slot);
        if (isCompressed) {
            const bool isRow = !bytes.empty() && compressed_->read(bytes, fields_) == CompressedRecords::Result::Row;
            if (const auto key = isRow ? of(fields_) : std::nullopt) {
                keys.push_back(*key);
            }
        } else if (const Record record(bytes); record.isSound() && record.isLive()) {
            // An empty slot is not sound, so isLive(), which reads the first byte, isn't reached
            // for it. Stubs are sound but not live.
            keys.push_back(of(record));
        }
    }
    return keys;
}

void RowKeys::add(bool isNull, std::string_view value) {
    // The length in front keeps neighbours apart: "a" and "bc" give "2 a3 bc", but "ab" and "c"
    // give "3 ab2 c". NULL gives "0 " and an empty value "1 ", so these differ too.
    values_ += std::to_string(isNull ? 0 : value.size() + 1) + ' ';
    values_ += value;
}

/// Each partition numbers rows of equal values anew, so one may have the keys of another.
RowKey RowKeys::finish() {
    const std::hash<std::string_view> hash;
    RowKey key{.one = hash(values_) ^ rowset_.id};
    values_ += '\1';
    key.other = hash(values_);
    values_.clear();
    return key;
}

}  // namespace engine
