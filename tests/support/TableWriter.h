#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "tests/support/CompressedFormat.h"
#include "tests/support/LargeValues.h"
#include "tests/support/RowFormat.h"
#include "tests/support/Storage.h"

namespace support {

/// The three units in which the rows of a table lie.
struct TableUnits {
    AllocationUnit rows;
    AllocationUnit large;
    AllocationUnit overflow;

    void rewind();
    void finish();
};

/// For each row, in the order given: the pages without which it can't be read whole.
using RowPlaces = std::vector<std::vector<PageId>>;

/// Writes the rows of one table to pages, the traps that were asked for included.
class TableWriter {
public:
    struct Options {
        Traps traps{};
        Compression compression = Compression::None;
        bool packsUnicode = false;
        bool isClustered = false;
        bool isServer2000 = false;
        RowPlaces* places = nullptr;
    };

    TableWriter(Storage& storage, TableUnits& units, RowFormat& format, const Options& options);

    void add(const Row& row);
    void finish();

    std::uint64_t rows() const { return rows_; }

private:
    RowId put(const std::string& record);
    void addPlain(const Row& row, std::uint64_t index);
    void addCompressed(const Row& row, std::uint64_t index);
    void flushShared();
    RowId putMoved(const std::string& record);
    void closePage(PageId next);
    void setUniquifier(Row& row);
    void writeIndexPage();
    void leaveStalePages();

    Storage& storage_;
    TableUnits& units_;
    RowFormat& format_;
    Options options_;
    CompressedFormat compressed_;
    LargeValues large_;
    LargeValues overflow_;
    LargeValueStore store_;
    std::optional<Page> page_;
    std::optional<Page> moved_;  // takes the rows that have moved
    std::optional<Page> last_;   // a copy of a full page
    PageId previous_{};
    std::vector<PageId> used_;                      // by the large values of the current row
    std::vector<CompressedFormat::Fields> shared_;  // rows for the next page whose common parts are taken out
    std::size_t sharedSize_ = 0;
    std::uint64_t rows_ = 0;
    Row row_;
    std::int32_t uniquifier_ = 0;
    std::string lastKey_;
};

}  // namespace support
