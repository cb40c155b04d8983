#pragma once

#include <compare>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/records/CompressedRecord.h"
#include "engine/records/Record.h"
#include "engine/records/StoredTable.h"

namespace engine {

/// What tells one row of a clustered table from all others, in a few bytes.
struct RowKey {
    std::uint64_t one = 0;
    std::uint64_t other = 0;

    auto operator<=>(const RowKey&) const = default;
};

/// Takes the keys of the rows of one rowset, and nothing else of them. Belongs to one thread.
class RowKeys {
public:
    /// The rowset must last as long.
    explicit RowKeys(const Rowset& rowset) : rowset_(rowset) {}

    RowKey of(const Record& record);
    /// Nothing where a part of the key can't be read: rows with the same rest are not one.
    std::optional<RowKey> of(std::span<const StoredField> fields);

    /// Of all rows on a page, which must be whole. None for a heap.
    std::vector<RowKey> all(const char* page);

private:
    void add(bool isNull, std::string_view value);
    RowKey finish();

    const Rowset& rowset_;
    std::string values_;  // of one key
    std::unique_ptr<CompressedRecords> compressed_;
    std::vector<StoredField> fields_;
};

}  // namespace engine
