#include "engine/records/LateChanges.h"

#include <algorithm>

#include "engine/pages/UnlistedPages.h"

namespace engine {

namespace {

/// Beyond this many the memory (128 MB) is worth more than the last word on a table of which is told that rows may come
/// twice.
constexpr std::size_t mostRows = 4 << 20;

}  // namespace

LateChanges LateChanges::of(const PageStore& store, const std::vector<Rowset>& table,
                            const std::vector<ExtentPages>* latePages, Progress* progress) {
    LateChanges changes;
    changes.latePages_ = latePages;
    Pulse pulse(progress);
    std::vector<RowKey> keys;
    for (const Rowset& rowset : table) {
        std::vector<PageId>& unlisted = changes.unlistedPages.emplace_back();
        if (!rowset.isReachable() || (!rowset.rows.firstIam && store.filing() == nullptr)) {
            continue;
        }
        RowKeys rowKeys(rowset);
        UnlistedPages pages(store, rowset.rows, [&](PageId id, const char* page) {
            changes.anyPage = id;
            if (rowKeys.areThere()) {
                keys.clear();
                rowKeys.addAll(keys, page);
                changes.addRows(keys, id, page);
            }
        });
        if (latePages != nullptr) {
            pages.followLate(*latePages, pulse);
        } else {
            pages.followAll(pulse);
        }
        unlisted = pages.found();
    }
    changes.finish();
    return changes;
}

void LateChanges::addRows(const std::vector<RowKey>& keys, PageId id, const char* page) {
    if (rows_.size() + keys.size() > mostRows) {
        return;
    }
    for (const RowKey& key : keys) {
        rows_.push_back({key, static_cast<std::uint32_t>(pages_.size())});
    }
    pages_.push_back({id, lastChangeOf(page)});
}

void LateChanges::finish() {
    std::ranges::sort(rows_, [this](const Row& row, const Row& other) {
        return row.key != other.key ? row.key < other.key : pages_[row.page].change > pages_[other.page].change;
    });
    const auto hasSameKey = [](const Row& row, const Row& other) { return row.key == other.key; };
    rows_.erase(std::unique(rows_.begin(), rows_.end(), hasSameKey), rows_.end());
}

bool LateChanges::mayConcern(PageId page) const {
    if (latePages_ == nullptr) {
        return true;
    }
    const auto some = std::ranges::lower_bound(*latePages_, ExtentId::of(page), {}, &ExtentPages::extent);
    return some != latePages_->end() && some->has(page);
}

bool LateChanges::isOutdated(const RowKey& key, PageId page) const {
    const auto row = std::ranges::lower_bound(rows_, key, {}, &Row::key);
    return row != rows_.end() && row->key == key && pages_[row->page].id != page;
}

}  // namespace engine
