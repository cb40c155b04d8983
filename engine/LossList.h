#pragma once

#include <cstdint>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <tuple>
#include <vector>

#include "engine/Loss.h"
#include "engine/pages/PageId.h"

namespace engine {

/// Counts what can't be read, each page and record once for its table, however often it is met. Thread-safe.
class LossList {
public:
    void addPage(ObjectId table, PageId page, const char* why, Loss::Kind kind = Loss::Kind::Missing);
    void addRecord(ObjectId table, RecordId record, const char* why, Loss::Kind kind = Loss::Kind::Missing);

    /// By table, and in the order in which they were met.
    std::vector<Loss> all() const;
    std::vector<Loss> of(ObjectId table) const;

private:
    bool isNew(ObjectId table, RecordId place, Loss::Kind kind);
    Loss& entry(ObjectId table, const char* why, Loss::Kind kind);

    mutable std::mutex mutex_;
    std::set<std::tuple<ObjectId, std::uint64_t, Loss::Kind>> seen_;
    std::map<ObjectId, std::vector<Loss>> losses_;
};

}  // namespace engine
