#include "engine/pages/DataPages.h"

#include <bit>
#include <utility>

#include "engine/records/PageFlaw.h"

namespace engine {

namespace {

constexpr const char* missingPage = "not in the backup";
constexpr const char* damagedPage = "damaged";
constexpr const char* unusedPage = "damaged, or never in use";
constexpr const char* damagedPart = "damaged in part";
constexpr const char* foreignPage = "another table's page is in its place";
constexpr const char* damagedMap = "a list of pages is damaged, so more may be lost than can be counted";
constexpr const char* freedPage = "the list of pages in use is damaged";
constexpr const char* emptiedPage = "records destroyed";
constexpr const char* takenMap = "the list of its pages was given up while the backup ran";
constexpr const char* outdatedPage = "perhaps of another time than the others";

/// Of one that is no leaf: whether a unit has it, for other things than rows. What kinds of them there are is only
/// believed where a checksum guards them.
bool isWithoutRowsIn(UnitId unit, const char* page) {
    const PageHeader header(page);
    const bool isKnownKind = header.type == PageType::Index || header.type == PageType::AllocationMap;
    return header.owner == unit && (isKnownKind || hasChecksum(page));
}

}  // namespace

DataPages::DataPages(const PageStore& store, const Unit& unit, Lost lost, Pulse& pulse,
                     const std::vector<PageId>& unlisted)
    : store_(store),
      owner_(ownerOf(unit.id)),
      lost_(std::move(lost)),
      pulse_(pulse),
      source_(unit),
      unit_(store, unit, unlisted),
      buffer_(std::make_unique_for_overwrite<char[]>(extentSize)) {
    if (unit_.isListLate()) {
        tellOfLateChange(unit.firstIam);
    }
    if (unit_.lostMap() && !unit_.isLostMapLate()) {
        lost_(unit_.lostMap(), damagedMap, Loss::Kind::Unlisted);
    } else if (unit_.lostMap() && !unit_.isFiled()) {
        lost_(unit_.lostMap(), takenMap, Loss::Kind::Salvageable);
    }
}

void DataPages::seek(PageId page) {
    from_ = page;
    extent_ = {};
    age_ = PageAge::Settled;
    unit_.seek(ExtentId::of(page));
}

void DataPages::seekUnlisted(PageId page) {
    const PageId leader = leaderOf(page);
    seek(leader ? PageId{leader.file, leader.page + 1} : page);
    if (!leader || isListed(page)) {
        return;
    }
    // As if the page before had just been given.
    const char* const bytes = readLeaf(page);
    id_ = bytes != nullptr ? PageHeader(bytes).previous : leader;
    page_ = readLeaf(id_);
    listedId_ = leader;
    age_ = page_ != nullptr ? PageAge::Late : PageAge::Settled;
}

bool DataPages::next() {
    if (isLate() && takeUnlisted()) {
        return true;
    }
    for (;;) {
        while (extent_.pages == 0) {
            pulse_.beat();
            const auto extent = unit_.next();
            if (!extent) {
                if (unit_.isListLate()) {
                    tellOfLateChange(id_);
                }
                return false;
            }
            if (end_ && extent->extent > ExtentId::of(end_)) {
                return false;
            }
            extent_ = *extent;
            if (!readExtent()) {
                extent_ = {};
            }
        }
        const auto place = static_cast<unsigned>(std::countr_zero(extent_.pages));
        extent_.pages &= static_cast<std::uint8_t>(extent_.pages - 1);
        id_ = extent_.extent.page(place);
        listedId_ = id_;
        if (id_ >= from_ && takePage(place)) {
            tellIfFreed();
            return true;
        }
    }
}

bool DataPages::readExtent() {
    if (store_.readExtent(extent_.extent, buffer_.get())) {
        return true;
    }
    if (extent_.expected != 0 && unit_.mayBeTooLate() && store_.isSurelyMissing(extent_.extent)) {
        tellOfLateChange(extent_.extent.page(0));
        return false;
    }
    if (!unit_.isFiled() && extent_.expected != 0) {
        throw Contradiction("pages of a table are not where they should be");
    }
    // One beyond the end of its file was made up by a damaged allocation page.
    const unsigned missing = store_.isWithinFile(extent_.extent) ? extent_.expected : 0;
    for (unsigned place = 0; place < pagesPerExtent; ++place) {
        if (missing >> place & 1) {
            lost_(extent_.extent.page(place), missingPage, Loss::Kind::Missing);
        }
    }
    return false;
}

bool DataPages::takePage(unsigned place) {
    char* const page = buffer_.get() + place * pageSize;
    page_ = page;
    // A damaged page may have another copy elsewhere in the backup.
    isDamaged_ = !PageStore::check(page, id_) && store_.read(id_, page) != PageStore::State::Good;
    const bool isExpected = (extent_.expected >> place & 1) != 0;
    age_ = isDamaged_ ? PageAge::Settled : store_.ageOf(id_, page);
    if (isLate() && (isExpected || PageHeader(page).owner == owner_)) {
        tellOfLateChange(id_);
    }
    if (!isDamaged_) {
        if (PageHeader(page).isLeafOf(owner_)) {
            judge();
            return true;
        }
        // The server may have given the page away, or only just got it, while it wrote the lists and the pages.
        const bool isUncertain = isLate() || unit_.mayBeTooLate() || unit_.isFreeSpaceLost();
        if (isExpected && !isUncertain && !isWithoutRowsIn(owner_, page)) {
            lost_(id_, foreignPage, Loss::Kind::Unlisted);
        }
        return false;
    }
    isDoubtful_ = true;
    const bool isHeaderWhole = store_.readDamaged(id_, page);
    const bool isSalvageable = isHeaderWhole && PageHeader(page).isLeafOf(owner_) && PageHeader(page).slots != 0;
    if (isSalvageable && store_.takesDamagedPages()) {
        return true;
    }
    if (isSalvageable) {
        lost_(id_, damagedPart, Loss::Kind::Salvageable);
    } else if (PageHeader(page).isLeafOf(owner_) || (isExpected && !unit_.isFreeSpaceLost())) {
        lost_(id_, damagedPage, Loss::Kind::Missing);
    } else if (isExpected) {
        lost_(id_, unusedPage, Loss::Kind::Unused);
    }
    return false;
}

/// Once, as below.
void DataPages::tellIfFreed() {
    if (unit_.isFreeSpaceLost() && !std::exchange(hasToldOfFreed_, true)) {
        lost_(id_, freedPage, Loss::Kind::Freed);
    }
}

/// Once: how many pages it were says little of the rows.
void DataPages::tellOfLateChange(PageId page) {
    if (!std::exchange(hasToldOfLateChange_, true)) {
        lost_(page, changedLate, Loss::Kind::Late);
    }
}

/// The leaves of a clustered unit name their neighbours. A page has one that it follows, so none comes twice.
bool DataPages::takeUnlisted() {
    const PageId before = id_;
    const PageId next = PageHeader(page_).next;
    if (!next || isListed(next)) {
        return false;
    }
    const char* const page = readLeaf(next);
    if (page == nullptr || PageHeader(page).previous != before) {
        return false;
    }
    id_ = next;
    page_ = page;
    isDamaged_ = false;
    age_ = store_.ageOf(id_, page);
    judge();
    return true;
}

const char* DataPages::readLeaf(PageId page) {
    pulse_.beat();
    if (!unlistedPage_) {
        unlistedPage_ = std::make_unique<std::array<char, pageSize>>();
    }
    char* const bytes = unlistedPage_->data();
    return store_.readIfThere(page, bytes) && PageHeader(bytes).isLeafOf(owner_) ? bytes : nullptr;
}

/// Goes back by the way that `takeUnlisted` comes. As each page has one behind it and one before, a way that leads
/// round comes back to where it began.
PageId DataPages::leaderOf(PageId unlisted) {
    UnitPages lists(store_, source_);
    PageId behind;
    for (PageId page = unlisted; page && (page != unlisted || !behind);) {
        const char* const bytes = readLeaf(page);
        if (bytes == nullptr || (behind && PageHeader(bytes).next != behind)) {
            break;
        }
        if (lists.hasListed(page)) {
            return page;
        }
        behind = std::exchange(page, PageHeader(bytes).previous);
    }
    return {};
}

bool DataPages::isListed(PageId page) {
    if (!lists_) {
        lists_ = std::make_unique<UnitPages>(store_, source_, unit_);
    }
    return lists_->has(page);
}

bool DataPages::misses(PageId page) {
    try {
        return !isListed(page);
    } catch (const Contradiction&) {
        return true;  // `next` will come upon it
    }
}

/// Of a page that is whole.
void DataPages::judge() {
    if (age_ == PageAge::Outdated || age_ == PageAge::Unsure || store_.mayBeNewer(id_, page_)) {
        lost_(id_, outdatedPage, Loss::Kind::Outdated);
    }
    const PageFlaw flaw = flawOf(page_);
    isDoubtful_ = flaw != PageFlaw::None;
    if (flaw == PageFlaw::LostRecords) {
        lost_(id_, emptiedPage, Loss::Kind::Unlisted);
    }
}

}  // namespace engine
