#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/pages/DataPages.h"
#include "engine/records/RowKeys.h"

namespace engine {

/// Finds the rows of a clustered table that the backup has on two pages, from the later one of these alone.
///
/// A full page is split: the server moves rows from it to a new one behind it, and copies both for the backup, one
/// perhaps before and one after. Where the copies agree that they are neighbours they share no row. Otherwise the one
/// in front was made before the split, and has the rows of the other one too. Belongs to one thread.
class OlderCopies {
public:
    /// The rowset must last as long.
    OlderCopies(const PageStore& store, const Rowset& rowset)
        : store_(store), owner_(ownerOf(rowset.rows.id)), rowKeys_(rowset) {}

    /// Looks at the pages in front of the current one, which was changed while the backup ran.
    void enter(DataPages& pages);
    /// Whether rows of that page may stand on another one.
    bool areThere() const { return !keys_.empty(); }
    bool have(const RowKey& key) const;

private:
    /// Whether it is another leaf of the table. `page_` then has it.
    bool read(PageId id);
    void addRows(PageId id, DataPages& pages);

    const PageStore& store_;
    const UnitId owner_;
    RowKeys rowKeys_;
    std::vector<RowKey> keys_;  // of the older pages' rows, ascending
    std::array<char, pageSize> page_{};
};

}  // namespace engine
