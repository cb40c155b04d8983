#pragma once

#include <cstddef>
#include <cstdint>

#include "engine/records/Record.h"

namespace engine {

/// The values of a row's sparse columns. Those that are not NULL are packed together, as the last variable column of
/// the record: their column ids, where each ends, and the values.
class SparseValues {
public:
    explicit SparseValues(const Record& record);

    /// Whether this variable column is the one that holds them.
    static bool areIn(const Record::Variable& variable);

    /// Whether ids and ends agree with the bytes. Nothing may be asked of broken ones.
    bool isSound() const { return isSound_; }

    /// How many are there: none for NULL.
    std::size_t count() const { return count_; }
    std::int32_t columnOf(std::size_t index) const;
    Record::Variable value(std::size_t index) const;

private:
    std::size_t endAt(std::size_t index) const;

    std::string_view bytes_;
    std::size_t count_ = 0;
    std::size_t endsFrom_ = 0;  // what the ends count from: the start of all this, or the first value
    bool isSound_ = true;
};

}  // namespace engine
