#include "engine/LossList.h"

#include <algorithm>

namespace engine {

namespace {

constexpr std::uint16_t wholePage = 0xffff;  // no page has room for as many slots
/// Beyond this many the memory is worth more than never counting a loss again.
constexpr std::size_t rememberedLosses = 1 << 20;

}  // namespace

Loss& LossList::entry(ObjectId table, const char* why, Loss::Kind kind) {
    std::vector<Loss>& ofTable = losses_[table];
    const auto known =
        std::ranges::find_if(ofTable, [&](const Loss& loss) { return loss.kind == kind && loss.why == why; });
    return known != ofTable.end() ? *known : ofTable.emplace_back(Loss{table, kind, 0, 0, why});
}

bool LossList::isNew(ObjectId table, RecordId place, Loss::Kind kind) {
    const std::tuple key(table, place.packed(), kind);
    return seen_.size() < rememberedLosses ? seen_.insert(key).second : !seen_.contains(key);
}

void LossList::addPage(ObjectId table, PageId page, const char* why, Loss::Kind kind) {
    const std::lock_guard lock(mutex_);
    if (isNew(table, RecordId{page, wholePage}, kind)) {
        ++entry(table, why, kind).pages;
    }
}

void LossList::addRecord(ObjectId table, RecordId record, const char* why, Loss::Kind kind) {
    const std::lock_guard lock(mutex_);
    if (isNew(table, record, kind)) {
        ++entry(table, why, kind).records;
    }
}

std::vector<Loss> LossList::all() const {
    const std::lock_guard lock(mutex_);
    std::vector<Loss> all;
    for (const auto& [table, ofTable] : losses_) {
        all.insert(all.end(), ofTable.begin(), ofTable.end());
    }
    return all;
}

std::vector<Loss> LossList::of(ObjectId table) const {
    const std::lock_guard lock(mutex_);
    const auto found = losses_.find(table);
    return found != losses_.end() ? found->second : std::vector<Loss>();
}

}  // namespace engine
