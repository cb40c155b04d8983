#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <unordered_set>
#include <vector>

#include "engine/catalogue/SystemRecords.h"

namespace engine {

/// A rowset that no surviving entry leads to its pages.
struct LostRowset {
    static constexpr std::int64_t unknownCount = -1;

    Rowset* rowset = nullptr;
    std::int64_t rowCount = unknownCount;  // as the server last counted them
};

/// Gives lost rowsets their pages back: those whose rows have the shape of the table and the number that it should
/// have. Where two tables or two units could be meant nothing is assumed. Still it is a guess: the right pages may be
/// destroyed, and those of a dropped table may look alike.
class UnitFinder {
public:
    /// `known`: the units that belong to somebody.
    UnitFinder(const SystemRecords& records, const std::unordered_set<UnitId>& known);

    /// `tell` is called often, and ends the search by what it throws.
    void find(std::span<LostRowset> lost, const std::function<void()>& tell);

    /// Whether the rows in a rowset's own pages are such as its columns say.
    static bool agree(const SystemRecords& records, const Rowset& rowset);

private:
    /// What the records of a unit have in common.
    struct Found {
        UnitId id = 0;
        std::int64_t rows = 0;
        std::size_t fixedEnd = 0;
        std::size_t columns = 0;
        std::size_t variables = 0;
        std::vector<RecordId> samples;
        bool isTaken = false;
    };

    static Found look(const SystemRecords& records, UnitId id);
    static bool fits(const SystemRecords& records, const Found& unit, const Rowset& rowset);

    const SystemRecords& records_;
    std::vector<Found> units_;
};

}  // namespace engine
