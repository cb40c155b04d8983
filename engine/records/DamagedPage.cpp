#include "engine/records/DamagedPage.h"

#include "engine/pages/PageStore.h"
#include "engine/records/SparseValues.h"

namespace engine {

namespace {

constexpr std::size_t usedEndOffset = 30;       // in the page's header
constexpr std::size_t mostColumns = 1024 + 16;  // with those that the server adds for itself

/// A row of nothing but sparse columns has so little shape that all of it must be there.
bool isOfSparseColumns(const Record& record) {
    constexpr std::size_t recordHead = 4;
    const bool hasOnlySparse = record.variableCount() == 1 && SparseValues::areIn(record.variable(1));
    return record.columnCount() == 0 && record.fixedEnd() == recordHead &&
           (record.variableCount() == 0 || (hasOnlySparse && SparseValues(record).isSound()));
}

}  // namespace

bool DamagedPage::hasOwnRecord(std::uint16_t slot) const {
    const std::string_view record = recordAt(page_, slot);
    return record.size() > 1 && record.data() - page_ < numberAt<std::uint16_t>({page_, pageSize}, usedEndOffset) &&
           !slots_.isRepeated(slot);
}

bool DamagedPage::endsAtNeighbour(std::string_view record) const {
    constexpr std::size_t versionTag = 14;
    const auto end = static_cast<std::size_t>(record.data() + record.size() - page_);
    const std::size_t usedEnd = numberAt<std::uint16_t>({page_, pageSize}, usedEndOffset);
    return slots_.isStart(end) || slots_.isStart(end + versionTag) || usedEnd == end || usedEnd == end + versionTag;
}

bool DamagedPage::hasShapeOfRow(const Record& record, const Rowset* rowset) const {
    if (record.columnCount() == 0 || record.columnCount() > mostColumns) {
        return isOfSparseColumns(record);
    }
    return record.fixedEnd() == PageHeader(page_).fixedEnd ||
           (rowset != nullptr && record.fixedEnd() == rowset->fixedEnd(record.columnCount()));
}

}  // namespace engine
