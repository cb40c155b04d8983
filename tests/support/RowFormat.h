#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "tests/support/Page.h"
#include "tests/support/SqlType.h"

namespace support {

/// Where one stored column of a table lies in its rows.
struct StoredColumn {
    SqlType type;
    std::int32_t id = 0;      // column id of the catalogue; 0 = uniquifier
    std::int32_t order = 0;   // position in the layout, from 1
    std::int16_t offset = 0;  // > 0 in the fixed part, < 0 number of the variable column
    std::uint8_t bit = 0;
    std::int16_t nullBit = 0;
    std::int16_t keyPosition = 0;  // in the clustered index
    bool isNullable = true;
    bool isDropped = false;
    bool isShortDecimal = false;  // kept in as few bytes as its digits need
    bool isSparse = false;        // kept with all others of its kind, and only where it is not NULL
    std::size_t cell = 0;         // which cell of the given row it takes
    std::uint64_t addedAtRow = 0;
};

enum class RecordKind : std::uint8_t { Row = 0, Forwarded = 1, Stub = 2, GhostRow = 6 };

/// Puts a value outside its row and gives what stands in the row for it.
using LargeValueStore = std::function<std::string(const SqlType&, const Cell&)>;

/// How the rows of one table lie in their records.
class RowFormat {
public:
    /// `columns` in the order of the layout: the clustered key first where the version has it so.
    explicit RowFormat(std::vector<StoredColumn> columns);

    const std::vector<StoredColumn>& columns() const { return columns_; }
    std::uint16_t fixedEnd() const { return fixedEnd_; }

    struct Options {
        RecordKind kind = RecordKind::Row;
        RowId stub{};  // of a forwarded row
        bool hasVersionTag = false;
        std::uint64_t rowIndex = 0;
    };

    /// The record of a row; valid until the next call.
    const std::string& build(const Row& row, const Options& options, const LargeValueStore& large);

    static std::string stub(RowId target);

private:
    void addVariable(const StoredColumn& column, const Cell& cell, const LargeValueStore& large);
    void moveOut(std::size_t recordSize, const LargeValueStore& large);

    struct Variable {
        std::string bytes{};
        bool isOutside = false;
        const StoredColumn* column = nullptr;
    };

    std::vector<StoredColumn> columns_;
    std::uint16_t fixedEnd_ = 4;
    std::size_t variableCount_ = 0;
    std::string record_;
    std::vector<Variable> variables_;
};

}  // namespace support
