/*
 * Finds the rows on pages that were changed late and remembers, for each key, the page with its
 * newest copy. of() walks the reachable rowsets, collects keys through addRows() and lets finish()
 * sort them and drop older copies. If the keys exceed the room, it walks twice more: once over all
 * pages to learn which keys repeat, and once over the late ones to collect just those.
 * isOutdated() searches the sorted rows, so it is right only after finish().
 */
#include "engine/records/LateChanges.h"

#include <algorithm>
#include <functional>

#include "engine/pages/UnlistedPages.h"
#include "engine/records/RepeatedKeys.h"

namespace engine {

namespace {

using Visit = std::function<void(RowKeys& keys, PageId id, const char* page)>;

}  // namespace

LateChanges LateChanges::of(const PageStore& store, const std::vector<Rowset>& table,
                            const std::vector<ExtentPages>* latePages, Progress* progress, std::size_t room) {
    LateChanges changes;
    changes.latePages_ = latePages;
    Pulse pulse(progress);
    const auto look = [&](UnlistedPages::Wanted wanted, const Visit& visit) {
        // Each walk finds the unlisted pages anew, so the lists of an earlier one must go.
        changes.unlistedPages.assign(table.size(), {});
        for (std::size_t i = 0; i < table.size(); ++i) {
            const Unit& unit = table[i].rows;
            if (!table[i].isReachable() || (!unit.firstIam && store.filing() == nullptr)) {
                continue;
            }
            RowKeys keys(table[i]);
            UnlistedPages pages(
                store, unit, [&](PageId id, const char* page) { visit(keys, id, page); }, wanted);
            if (latePages != nullptr) {
                pages.followLate(*latePages, pulse);
            } else {
                pages.followAll(pulse);
            }
            changes.unlistedPages[i] = pages.found();
        }
    };
    bool haveRoom = true;
    look(UnlistedPages::Wanted::Late, [&](RowKeys& keys, PageId id, const char* page) {
        changes.anyPage = id;
        // Once a page has found no room, no more rows are added, but the walk goes on.
        haveRoom = haveRoom && changes.addRows(keys.all(page), id, page, room);
    });
    if (!haveRoom) {
        // Nearly all of them stand on one page alone, and needn't be known.
        RepeatedKeys repeated;
        look(UnlistedPages::Wanted::All, [&](RowKeys& keys, PageId, const char* page) {
            for (const RowKey& key : keys.all(page)) {
                repeated.add(key);
            }
        });
        // Both go together, since rows refer to pages by their place in pages_.
        changes.pages_.clear();
        changes.rows_.clear();
        look(UnlistedPages::Wanted::Late, [&](RowKeys& keys, PageId id, const char* page) {
            std::vector<RowKey> some = keys.all(page);
            // A row that stands on one page alone can't be outdated, and isOutdated() says the
            // same of a key it doesn't know.
            std::erase_if(some, [&](const RowKey& key) { return !repeated.mayHave(key); });
            // Pages whose rows still don't fit are passed over, and their rows count as current
            // unless another page has the key.
            changes.addRows(some, id, page, room);
        });
    }
    changes.finish();
    return changes;
}

// Takes all rows of a page or none: with room for 10 and 8 taken, a page of 3 is refused.
bool LateChanges::addRows(const std::vector<RowKey>& keys, PageId id, const char* page, std::size_t room) {
    if (rows_.size() + keys.size() > room) {
        return false;
    }
    if (!keys.empty()) {
        for (const RowKey& key : keys) {
            rows_.push_back({key, static_cast<std::uint32_t>(pages_.size())});
        }
        pages_.push_back({id, lastChangeOf(page)});
    }
    return true;
}

void LateChanges::finish() {
    std::ranges::sort(rows_, [this](const Row& row, const Row& other) {
        // Newest first within a key, because unique() keeps the first of equals. With copies
        // changed at 5 and 9, the one at 9 stays, and isOutdated() is true for the other's page.
        return row.key != other.key ? row.key < other.key : pages_[row.page].change > pages_[other.page].change;
    });
    const auto hasSameKey = [](const Row& row, const Row& other) { return row.key == other.key; };
    rows_.erase(std::unique(rows_.begin(), rows_.end(), hasSameKey), rows_.end());
}

// The search needs the late pages in order of their extents.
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
