#include "engine/pages/UnlistedPages.h"

#include <memory>

#include "engine/records/Record.h"

namespace engine {

namespace {

bool isLeafOf(const PageHeader& header, UnitId owner) {
    return header.type == PageType::Data && header.level == 0 && header.owner == owner;
}

}  // namespace

UnlistedPages::UnlistedPages(const PageStore& store, const Unit& unit)
    : store_(store), owner_(ownerOf(unit.id)), pages_(store, unit), lists_(store, unit) {}

void UnlistedPages::followAll(Pulse& pulse) {
    const auto buffer = std::make_unique_for_overwrite<char[]>(extentSize);
    while (const auto extent = pages_.next()) {
        pulse.beat();
        if (!store_.readExtent(extent->extent, buffer.get())) {
            continue;
        }
        for (unsigned place = 0; place < pagesPerExtent; ++place) {
            const char* const page = buffer.get() + place * pageSize;
            const PageId id = extent->extent.page(place);
            if ((extent->pages >> place & 1) != 0 && claimedPage(page) == id) {
                follow(id, page, pulse);
            }
        }
    }
}

void UnlistedPages::follow(PageId id, const char* page, Pulse& pulse) {
    const PageHeader header(page);
    if (!isLeafOf(header, owner_)) {
        return;
    }
    const bool isLate = store_.isLate(id, page);
    isAnyLate_ = isAnyLate_ || isLate;
    if (header.next) {
        followChain(id, header, isLate, pulse);
    } else if (!header.previous && isLate) {
        followMovedRows(page, header, pulse);
    }
}

/// The leaves of a clustered unit name their neighbours. A page has one that it follows, so the way ends.
void UnlistedPages::followChain(PageId id, PageHeader header, bool isLate, Pulse& pulse) {
    std::unique_ptr<char[]> extent;
    while (header.next && !isListed(header.next)) {
        if (!extent) {
            extent = std::make_unique_for_overwrite<char[]>(extentSize);
        }
        pulse.beat();
        const PageId next = header.next;
        const char* const page = extent.get() + next.page % pagesPerExtent * pageSize;
        if (!isOwn(next, extent.get()) || PageHeader(page).previous != id) {
            lost_ = isLate ? next : lost_;
            return;
        }
        found_.insert(next);
        header = PageHeader(page);
        isLate = store_.isLate(next, page);
        id = next;
    }
}

/// A row of a heap that outgrew its page leaves a pointer behind.
void UnlistedPages::followMovedRows(const char* page, const PageHeader& header, Pulse& pulse) {
    std::unique_ptr<char[]> extent;
    for (std::uint16_t slot = 0; header.fitsSlots() && slot < header.slots; ++slot) {
        const std::string_view record = recordAt(page, slot);
        if (record.size() < stubLength || Record::kindOf(record) != Record::Kind::Stub) {
            continue;
        }
        const PageId moved = recordIdAt(record, 1).page;
        if (!moved || found_.contains(moved) || isListed(moved)) {
            continue;
        }
        pulse.beat();
        if (!extent) {
            extent = std::make_unique_for_overwrite<char[]>(extentSize);
        }
        if (isOwn(moved, extent.get())) {
            found_.insert(moved);
        }
    }
}

bool UnlistedPages::isOwn(PageId id, char* extent) const {
    if (!store_.readExtent(ExtentId::of(id), extent)) {
        return false;
    }
    char* const page = extent + id.page % pagesPerExtent * pageSize;
    return PageStore::check(page, id) && isLeafOf(PageHeader(page), owner_);
}

bool UnlistedPages::isListed(PageId id) {
    lists_.seek(ExtentId::of(id));
    const auto extent = lists_.next();
    return extent && extent->extent == ExtentId::of(id) && (extent->pages >> id.page % pagesPerExtent & 1) != 0;
}

}  // namespace engine
