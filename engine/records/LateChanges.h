#pragma once

#include <cstdint>
#include <vector>

#include "engine/Pulse.h"
#include "engine/pages/ExtentPages.h"
#include "engine/pages/PageStore.h"
#include "engine/records/RowKeys.h"

namespace engine {

/// What is known of a table that the server went on changing while the backup ran: its pages were copied one after the
/// other, and rows moved between them.
class LateChanges {
public:
    /// As many rows are known at once: 100 MB. Beyond them rows may come twice.
    static constexpr std::size_t mostRows = 4 << 20;

    /// Looks at the rows of all pages that were changed late: these are among `latePages`, which must last as long.
    /// Looks at the whole table where that is nullptr. Where so many rows were changed late that they don't find room,
    /// it looks again, and keeps those alone that stand on several pages. Throws `Contradiction` or `Stopped`.
    static LateChanges of(const PageStore& store, const std::vector<Rowset>& table,
                          const std::vector<ExtentPages>* latePages, Progress* progress, std::size_t room = mostRows);

    /// By rowset: pages that its lists don't have yet.
    std::vector<std::vector<PageId>> unlistedPages;
    /// One that was changed late, or none.
    PageId anyPage;

    /// Whether the server may have changed the page after the checkpoint, before it was copied or later.
    bool mayConcern(PageId page) const;
    bool hasRows() const { return !rows_.empty(); }
    /// Whether a newer copy of the row stands on another page.
    bool isOutdated(const RowKey& key, PageId page) const;

private:
    /// False where they don't find room.
    bool addRows(const std::vector<RowKey>& keys, PageId id, const char* page, std::size_t room);
    void finish();

    struct Page {
        PageId id;
        LogPosition change;
    };
    struct Row {
        RowKey key;
        std::uint32_t page = 0;  // its place among the pages
    };

    const std::vector<ExtentPages>* latePages_ = nullptr;
    std::vector<Page> pages_;
    std::vector<Row> rows_;  // by key; of several copies the newest
};

}  // namespace engine
