#include "engine/records/LateChanges.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <string>

#include "engine/pages/UnlistedPages.h"
#include "engine/records/TableCursor.h"

namespace engine {

namespace {

/// Beyond this many the memory (128 MB) is worth more than the last word on a table of which is told that rows may come
/// twice.
constexpr std::size_t mostRows = 4 << 20;

}  // namespace

RowKey RowKey::of(std::string_view values) {
    const std::hash<std::string_view> hash;
    return {hash(values), hash(std::string(values) + '\1')};
}

LateChanges LateChanges::of(const PageStore& store, const TableSource& table, const TurnAdvanced& turnAdvanced,
                            Progress* progress) {
    LateChanges changes;
    Pulse pulse(progress);
    bool hasLateRows = false;
    for (const Rowset& rowset : *table.rowsets) {
        std::vector<PageId>& unlisted = changes.unlistedPages.emplace_back();
        if (!rowset.isReachable() || !rowset.rows.firstIam) {
            continue;
        }
        UnlistedPages pages(store, rowset.rows);
        pages.followAll(pulse);
        unlisted = pages.found();
        hasLateRows = hasLateRows || (pages.isAnyLate() && std::ranges::any_of(rowset.columns, &StoredColumn::isKey));
    }
    if (hasLateRows) {
        static const std::vector<Column> noColumns;  // no value is taken apart
        LossList toldLater;
        const std::shared_ptr<const LateChanges> soFar(std::shared_ptr<void>(), &changes);  // owns nothing
        TableCursor rows(store, toldLater, turnAdvanced, {table.id, table.rowsets, &noColumns, soFar}, 0, 0, progress,
                         nullptr);
        changes.addRows(rows);
    }
    return changes;
}

void LateChanges::addRows(TableCursor& rows) {
    std::vector<Row> found;
    while (found.size() < mostRows && rows.nextLate()) {
        const PageId page = RecordId::unpacked(rows.position()).page;
        if (pages_.empty() || pages_.back().id != page) {
            pages_.push_back({page, rows.lastChange()});
        }
        found.push_back({rows.key(), static_cast<std::uint32_t>(pages_.size() - 1)});
    }
    std::ranges::sort(found, [this](const Row& row, const Row& other) {
        return row.key != other.key ? row.key < other.key : pages_[row.page].change > pages_[other.page].change;
    });
    const auto hasSameKey = [](const Row& row, const Row& other) { return row.key == other.key; };
    found.erase(std::unique(found.begin(), found.end(), hasSameKey), found.end());
    rows_ = std::move(found);
}

bool LateChanges::isOutdated(const RowKey& key, PageId page) const {
    const auto row = std::ranges::lower_bound(rows_, key, {}, &Row::key);
    return row != rows_.end() && row->key == key && pages_[row->page].id != page;
}

}  // namespace engine
