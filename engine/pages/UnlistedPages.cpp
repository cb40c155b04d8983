/*
 * Follows the links in a unit's leaf pages to leaves of the same owner that its lists lack, and
 * hands the wanted ones to the visitor. followAll and followLate choose extents, followFrom checks
 * the pages in them, and a leaf then leads to its neighbours or, if it has none and is late, to
 * the pages its moved rows name. pages_ does the walk while lists_ answers lookups, so a lookup
 * doesn't move the walk.
 */
#include "engine/pages/UnlistedPages.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "engine/records/Record.h"

namespace engine {

UnlistedPages::UnlistedPages(const PageStore& store, const Unit& unit, Visit visit, Wanted wanted)
    : store_(store),
      owner_(ownerOf(unit.id)),
      visit_(std::move(visit)),
      wanted_(wanted),
      pages_(store, unit),
      lists_(store, unit, pages_),
      buffer_(std::make_unique_for_overwrite<char[]>(extentSize)) {}

void UnlistedPages::followAll(Pulse& pulse) {
    while (const auto extent = pages_.next()) {
        followFrom({extent->extent, extent->pages}, pulse);
    }
}

/// Damage further on is left to those who read so far: they pass over everything, and then have each page that names
/// the unit.
void UnlistedPages::followLate(const std::vector<ExtentPages>& late, Pulse& pulse) {
    // Goes through late and the lists side by side, so late must be ascending by extent. With 5, 9
    // and 20 in late and 12 as the unit's first extent from 5 on, the search below leaves out 9
    // and goes on at 20.
    for (auto some = late.begin(); some != late.end();) {
        pulse.beat();
        // Stays full when the lists break off here, so every page named in late is looked at and
        // its own header decides.
        std::uint8_t listed = 0xff;
        try {
            lists_.seek(some->extent);
            const auto extent = lists_.next();
            if (!extent) {
                return;
            }
            if (extent->extent != some->extent) {
                some = std::ranges::lower_bound(some, late.end(), extent->extent, {}, &ExtentPages::extent);
                continue;
            }
            listed = extent->pages;
        } catch (const Contradiction&) {
        }
        followFrom({some->extent, static_cast<std::uint8_t>(some->pages & listed)}, pulse);
        ++some;
    }
}

bool UnlistedPages::isListed(PageId page) {
    try {
        return lists_.has(page);
    } catch (const Contradiction&) {
        // Where the lists can't tell, the page passes for listed, and the callers neither follow
        // it nor add it to found_.
        return true;
    }
}

void UnlistedPages::followFrom(const ExtentPages& some, Pulse& pulse) {
    pulse.beat();
    if (some.pages == 0 || !store_.readExtent(some.extent, buffer_.get())) {
        return;
    }
    for (unsigned place = 0; place < pagesPerExtent; ++place) {
        char* const page = buffer_.get() + place * pageSize;
        const PageId id = some.extent.page(place);
        if ((some.pages >> place & 1) != 0 && claimedPage(page) == id) {
            followFrom(id, page, pulse);
        }
    }
}

void UnlistedPages::followFrom(PageId id, char* page, Pulse& pulse) {
    const PageHeader header(page);
    if (!header.isLeafOf(owner_)) {
        return;
    }
    // Taken before readOwn may put another copy into page. isWanted is then asked again, as that
    // copy need not be late.
    const bool isLate = store_.isLate(id, page);
    // Another copy may be the one that is whole.
    if (isWanted(id, page) && (PageStore::check(page, id) || (readOwn(id, page) && isWanted(id, page)))) {
        visit_(id, page);
    }
    if (header.next || header.previous) {
        followNeighbours({id, header, isLate}, pulse);
    } else if (isLate) {
        followMovedRows(page, header, pulse);
    }
}

/// The leaves of a clustered unit name the ones in front of them and behind. The former only matters where it was
/// changed late: then a new page came between.
void UnlistedPages::followNeighbours(Leaf leaf, Pulse& pulse) {
    // Works with a stack of its own instead of recursion, so a long chain costs no call depth. It
    // ends because an ID enters found_ before its leaf is stacked, and IDs in found_ are passed
    // over.
    std::unique_ptr<char[]> page;
    std::vector<Leaf> others;
    for (;;) {
        for (const PageId id : {leaf.isLate ? leaf.header.previous : PageId{}, leaf.header.next}) {
            if (!id || found_.contains(id) || isListed(id)) {
                continue;
            }
            pulse.beat();
            if (!page) {
                // Zeroed, because a header is taken from it below even if readOwn fails.
                page = std::make_unique<char[]>(pageSize);
            }
            const bool isOwn = readOwn(id, page.get());
            const Leaf other{id, PageHeader(page.get()), isOwn && store_.isLate(id, page.get())};
            // A copy that is older than the link has what the unit had there long ago.
            const bool isLinked = other.header.previous == leaf.id || other.header.next == leaf.id;
            // Leaf 100 naming 101 as next accepts 101 if that copy names 100 in turn, or if it is
            // late itself.
            if (!isOwn || (!isLinked && !other.isLate)) {
                lost_ = leaf.isLate && id == leaf.header.next ? id : lost_;
                continue;
            }
            found_.insert(id);
            if (isWanted(id, page.get())) {
                visit_(id, page.get());
            }
            others.push_back(other);
        }
        if (others.empty()) {
            return;
        }
        leaf = others.back();
        others.pop_back();
    }
}

/// A row of a heap that outgrew its page leaves a pointer behind.
void UnlistedPages::followMovedRows(const char* page, const PageHeader& header, Pulse& pulse) {
    std::unique_ptr<char[]> other;
    for (std::uint16_t slot = 0; header.fitsSlots() && slot < header.slots; ++slot) {
        const std::string_view record = recordAt(page, slot);
        // The length is checked first, so that the kind and the pointer behind the first byte are
        // there to read.
        if (record.size() < stubLength || Record::kindOf(record) != Record::Kind::Stub) {
            continue;
        }
        const PageId moved = recordIdAt(record, 1).page;
        if (!moved || found_.contains(moved) || isListed(moved)) {
            continue;
        }
        pulse.beat();
        if (!other) {
            other = std::make_unique_for_overwrite<char[]>(pageSize);
        }
        if (readOwn(moved, other.get())) {
            found_.insert(moved);
        }
    }
}

bool UnlistedPages::readOwn(PageId id, char* page) const {
    return store_.readIfThere(id, page) && PageHeader(page).isLeafOf(owner_);
}

// Without a visitor no page is wanted, which spares the checks, but found_ fills all the same.
bool UnlistedPages::isWanted(PageId id, const char* page) const {
    return visit_ && (wanted_ == Wanted::All || store_.isLate(id, page));
}

}  // namespace engine
