#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/pages/PageStore.h"

namespace engine {

class TableCursor;
struct TableSource;

/// What tells one row of a clustered table from all others, in a few bytes.
struct RowKey {
    std::uint64_t one = 0;
    std::uint64_t other = 0;

    static RowKey of(std::string_view values);
    auto operator<=>(const RowKey&) const = default;
};

/// What is known of a table that the server went on changing while the backup ran: its pages were copied one after the
/// other, and rows moved between them.
class LateChanges {
public:
    /// Looks at all pages of a table, and at the rows of those that were changed late. Throws `Contradiction` or
    /// `Stopped`.
    static LateChanges of(const PageStore& store, const TableSource& table, const TurnAdvanced& turnAdvanced,
                          Progress* progress);

    /// By rowset: pages that its lists don't have yet.
    std::vector<std::vector<PageId>> unlistedPages;

    bool hasRows() const { return !rows_.empty(); }
    /// Whether a newer copy of the row stands on another page.
    bool isOutdated(const RowKey& key, PageId page) const;

private:
    void addRows(TableCursor& rows);

    struct Page {
        PageId id;
        LogPosition change;
    };
    struct Row {
        RowKey key;
        std::uint32_t page = 0;  // its place among the pages
    };

    std::vector<Page> pages_;
    std::vector<Row> rows_;  // by key; of several copies the newest
};

}  // namespace engine
