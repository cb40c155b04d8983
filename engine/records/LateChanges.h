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
    /// Looks at the rows of all pages that were changed late: these are among `latePages`, which must last as long.
    /// Looks at the whole table where that is nullptr. Throws `Contradiction` or `Stopped`.
    static LateChanges of(const PageStore& store, const std::vector<Rowset>& table,
                          const std::vector<ExtentPages>* latePages, Progress* progress);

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
    void addRows(const std::vector<RowKey>& keys, PageId id, const char* page);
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
