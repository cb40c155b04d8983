#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "engine/records/StoredTable.h"

namespace engine {

/// One column of a record before large values are fetched.
struct StoredField {
    enum class State : std::uint8_t { Null, AddedLater, Bytes, Outside, Broken };

    State state = State::Null;
    std::string_view bytes;     // Outside: the pointer, as in ordinary records
    const char* why = nullptr;  // of a broken field
};

/// Decodes the records of one row- or page-compressed rowset into the bytes that ordinary records would hold.
///
/// Belongs to one cursor; what it answers is valid until its next call.
class CompressedRecords {
public:
    enum class Result : std::uint8_t { Row, Skip, Broken };

    virtual ~CompressedRecords() = default;

    /// Before the records of a page: finds its anchor row and dictionary. The page stays the caller's, and must last as
    /// long as its records are read. False when they make no sense.
    virtual bool enter(std::string_view page) = 0;

    /// `record` runs from the record's start to the end of the page's record area; `fields` are in the order of
    /// `rowset.columns`. `Skip`: a ghost, a stub or an index entry.
    virtual Result read(std::string_view record, std::span<StoredField> fields) = 0;

    /// Of the record read last: whether it has just the columns of the rowset, and how many bytes they take.
    virtual bool hasAllColumns() const = 0;
    virtual std::size_t size() const = 0;
};

std::unique_ptr<CompressedRecords> compressedRecords(const Rowset& rowset);

}  // namespace engine
