/*
 * Works out the late changes of a table and keeps the answer by table ID. Small tables are looked
 * through whole, large ones only at the pages the log names, if it is whole. The mutex is held to
 * look up and to store but not during the work between, so two threads may do the same work, and
 * the result stored first is the one both get.
 */
#include "engine/records/ChangedTables.h"

#include <bit>
#include <utility>

#include "engine/pages/DataPages.h"
#include "engine/pages/LoggedPages.h"
#include "engine/pages/UnitPages.h"

namespace engine {

namespace {

constexpr std::size_t pagesOfSmallTable = 1024;  // 8 MB

}  // namespace

ChangedTables::ChangedTables(const PageStore& store, const InputFile& file, const BackupSet& set, LossList& losses)
    : store_(store), file_(file), set_(set), losses_(losses) {}

std::shared_ptr<const LateChanges> ChangedTables::changesOf(ObjectId table, const std::vector<Rowset>& rowsets,
                                                            Database::Look look, Progress* progress) {
    {
        const std::lock_guard lock(mutex_);
        const auto known = changes_.find(table);
        if (known != changes_.end()) {
            return known->second;
        }
    }
    std::shared_ptr<const LateChanges> changes;
    // The pages of a small table tell also what is wrong in damaged lists.
    const bool isSmallTable = isSmall(rowsets);
    if (isSmallTable || store_.mayHaveLate()) {
        const std::vector<ExtentPages>* const latePages = isSmallTable ? nullptr : loggedPages(progress);
        // Returns without storing anything, so that a later call with more time still works it
        // out.
        if (latePages == nullptr && !isSmallTable && look == Database::Look::Brief) {
            return nullptr;
        }
        if (latePages == nullptr || !latePages->empty()) {
            changes = std::make_shared<const LateChanges>(LateChanges::of(store_, rowsets, latePages, progress));
        }
    }
    if (changes && changes->anyPage) {
        losses_.addPage(table, changes->anyPage, DataPages::changedLate, Loss::Kind::Late);
    }
    const std::lock_guard lock(mutex_);
    // A count of 1 means that only the map holds the changes. This must come before the new entry
    // is stored, which at first has no other holder either and would be dropped at once.
    std::erase_if(withRows_, [this](ObjectId id) {
        const auto known = changes_.find(id);
        const bool isUnused = known->second.use_count() == 1;
        if (isUnused) {
            changes_.erase(known);
        }
        return isUnused;
    });
    const auto [known, isNew] = changes_.try_emplace(table, std::move(changes));
    // An ID enters withRows_ only together with a new entry in changes_, so the lookup above finds
    // each one.
    if (isNew && known->second && known->second->hasRows()) {
        withRows_.push_back(table);
    }
    return known->second;
}

bool ChangedTables::isSmall(const std::vector<Rowset>& table) const {
    std::size_t pages = 0;
    for (const Rowset& rowset : table) {
        if (!rowset.isReachable()) {
            continue;
        }
        UnitPages unit(store_, rowset.rows);
        while (const auto extent = unit.next()) {
            pages += static_cast<std::size_t>(std::popcount(extent->pages));
            // Exactly 1024 pages still make a small table; counting stops at the first extent that
            // goes beyond.
            if (pages > pagesOfSmallTable) {
                return false;
            }
        }
    }
    return true;
}

/// Several threads may come here at once. None waits for another one, which would keep it from hearing of a stop.
const std::vector<ExtentPages>* ChangedTables::loggedPages(Progress* progress) {
    // The pointer stays valid without the lock, since loggedPages_ is set once at most.
    const auto known = [this] { return loggedPages_ ? &*loggedPages_ : nullptr; };
    {
        const std::lock_guard lock(mutex_);
        // A separate flag, because an empty loggedPages_ is also the lasting answer for a log that
        // isn't whole.
        if (isLogRead_) {
            return known();
        }
    }
    Pulse pulse(progress);
    auto pages = engine::loggedPages(file_, set_, pulse);
    const std::lock_guard lock(mutex_);
    if (!std::exchange(isLogRead_, true)) {
        loggedPages_ = std::move(pages);
    }
    return known();
}

}  // namespace engine
