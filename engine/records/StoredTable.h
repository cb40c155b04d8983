#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/pages/PageId.h"

namespace engine {

/// The number that pages carry as their owner: index id << 48 | object id << 16. For servers before 2005 it is made
/// the same way from the table's object id (index id 0).
using UnitId = std::uint64_t;

constexpr UnitId unitId(std::uint32_t object, std::uint16_t index = 0) {
    return static_cast<UnitId>(index) << 48 | static_cast<UnitId>(object) << 16;
}

/// The id by which pages are told apart. Tables that come from old servers keep index id 0 on their pages where their
/// unit says 1.
constexpr UnitId ownerOf(UnitId id) {
    return id & ~(UnitId{1} << 48);
}

/// A set of pages with one owner. Where a pointer is unknown it stays empty; the id alone is enough for the advanced
/// scan.
struct Unit {
    UnitId id = 0;
    PageId firstIam;   // start of the allocation chain
    PageId firstPage;  // of pages linked one to the next; used when there is no `firstIam`
    /// Whether the server's own list names the unit. One that it names without a page is empty.
    bool isListed = false;
};

/// Where a column lies in the records of one rowset.
struct StoredColumn {
    std::int32_t id = 0;           // column id of the catalogue
    std::int32_t order = 0;        // place in compressed records, ascending
    std::int16_t offset = 0;       // > 0: fixed, from the record's start; < 0: variable column number -offset
    std::uint16_t length = 0;      // in bytes; of a variable column the most it may have, 0 = max
    std::uint16_t nullBit = 0;     // from 1; 0 = has none
    std::uint8_t bitPosition = 0;  // of a bit column
    std::uint8_t typeId = 0;       // `TypeId` as the layout tells it; compressed records need it for dropped ones too
    std::uint8_t precision = 0;    // of decimal columns
    std::uint8_t scale = 0;        // of decimal and time columns
    std::uint32_t collation = 0;   // of text columns
    bool isDropped = false;
    bool isKey = false;  // of the clustered index
};

enum class Compression : std::uint8_t { None, Row, Page, Columnstore, ColumnstoreArchive };

/// What the columns of a row can take, large values aside.
constexpr std::size_t largestRow = 8060;

/// A heap or clustered index; a partitioned table has several.
struct Rowset {
    std::uint64_t id = 0;
    Unit rows;  // the unit of its in-row data; large values are reached through their pointers
    Compression compression = Compression::None;
    std::vector<StoredColumn> columns;      // all that records have, dropped ones and the uniquifier included
    std::size_t emptyPlaces = 0;            // places that old versions keep in each record for computed columns
    std::optional<std::uint64_t> rowCount;  // as the server last counted them
    std::int32_t partition = 0;             // from 1; 0 = not known
    bool isInternal = false;                // the server works with them, and shows them to nobody
    /// Nothing tells any more whose rows these are, or where their columns lie: their form has to.
    bool isGuessed = false;
    /// Some of what tells that comes from damaged pages.
    bool isDoubtful = false;
    /// By column id: what rows have that are older than a column which was added with a default.
    std::map<std::int32_t, std::string> laterValues;

    bool hasRecords() const { return compression < Compression::Columnstore; }
    bool isKnownEmpty() const { return rowCount == 0; }
    /// Servers before 2005 sometimes miscounted. What comes from there keeps its count, and its number, which is
    /// smaller than any that newer ones give.
    bool mayBeMiscounted() const { return id < std::uint64_t{1} << 56; }
    /// Whether it is known where its rows lie and how they are kept.
    bool isReachable() const { return ownerOf(rows.id) != 0 && !columns.empty(); }
    /// Where the fixed part ends in a record that has this many columns.
    std::size_t fixedEnd(std::size_t columnCount) const;
};

/// Of all rowsets of one table: how many partitions the catalogue has lost. They are numbered from 1 without a gap.
std::size_t unknownPartitions(const std::vector<Rowset>& table);
/// The server's count for the whole table, if it is known of each partition.
std::optional<std::uint64_t> rowCountOf(const std::vector<Rowset>& table);

}  // namespace engine
