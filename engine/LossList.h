#pragma once

#include <cstdint>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "engine/Database.h"
#include "engine/pages/PageId.h"

namespace engine {

/// Counts what can't be read, each page and record once for its table, however often it is met. Thread-safe.
class LossList {
public:
    void addPage(ObjectId table, PageId page, const char* why);
    void addRecord(ObjectId table, RecordId record, const char* why);

    std::vector<Loss> all() const;

private:
    bool isNew(ObjectId table, RecordId place);
    Loss& entry(ObjectId table, const char* why);

    mutable std::mutex mutex_;
    std::set<std::pair<ObjectId, std::uint64_t>> seen_;
    std::vector<Loss> losses_;
};

}  // namespace engine
