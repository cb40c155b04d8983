#include "engine/records/DamagedPage.h"

#include <algorithm>

#include "engine/pages/PageStore.h"

namespace engine {

namespace {

constexpr std::size_t usedEndOffset = 30;       // in the page's header
constexpr std::size_t mostColumns = 1024 + 16;  // with those that the server adds for itself

}  // namespace

bool DamagedPage::hasOwnRecord(std::uint16_t slot) const {
    const std::string_view record = recordAt(page_, slot);
    if (record.size() <= 1 || record.data() - page_ >= numberAt<std::uint16_t>({page_, pageSize}, usedEndOffset)) {
        return false;
    }
    for (std::uint16_t earlier = 0; earlier < slot; ++earlier) {
        if (recordAt(page_, earlier).data() == record.data()) {
            return false;
        }
    }
    return true;
}

bool DamagedPage::endsAtNeighbour(std::string_view record) const {
    constexpr std::ptrdiff_t versionTag = 14;
    const auto isAtEnd = [end = record.data() + record.size()](const char* place) {
        return place != nullptr && (place == end || place - end == versionTag);
    };
    for (std::uint16_t slot = 0; slot < PageHeader(page_).slots; ++slot) {
        if (isAtEnd(recordAt(page_, slot).data())) {
            return true;
        }
    }
    return isAtEnd(page_ + std::min<std::size_t>(numberAt<std::uint16_t>({page_, pageSize}, usedEndOffset), pageSize));
}

bool DamagedPage::hasShapeOfRow(const Record& record, const Rowset* rowset) const {
    if (record.columnCount() == 0 || record.columnCount() > mostColumns) {
        return false;
    }
    return record.fixedEnd() == PageHeader(page_).fixedEnd ||
           (rowset != nullptr && record.fixedEnd() == rowset->fixedEnd(record.columnCount()));
}

}  // namespace engine
