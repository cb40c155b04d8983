#pragma once

#include <array>
#include <functional>
#include <memory>
#include <vector>

#include "engine/Database.h"
#include "engine/Pulse.h"
#include "engine/pages/PageStore.h"
#include "engine/pages/UnitPages.h"

namespace engine {

/// Reads the data pages of one unit in ascending order, an extent at a time.
///
/// Pages that the server took while the backup ran may be missing in the unit's lists. A page that was changed late
/// leads to them, and then they come right behind it.
class DataPages {
public:
    static constexpr const char* changedLate = "it was changed while the backup ran";

    /// Hears of pages that the unit should have but that are destroyed, not there, or perhaps out of date.
    using Lost = std::function<void(PageId page, const char* why, Loss::Kind kind)>;

    /// Throws `Contradiction`, as `next` does, when allocation makes no sense and no pass over everything was made.
    /// `unlisted`: pages that the lists lack, as far as they are known. These come in their own places.
    DataPages(const PageStore& store, const Unit& unit, Lost lost, Pulse& pulse,
              const std::vector<PageId>& unlisted = {});

    /// Steps to the next page. False at the end. Throws `Stopped`.
    bool next();

    /// `next` will answer the first page from here on.
    void seek(PageId page);
    /// `next` will answer this page, which was unlisted when it came. Where it has a place of its own by now, since
    /// more is known, nothing behind the page that led there is left out, though pages may come again.
    void seekUnlisted(PageId page);

    /// What comes behind this page's extent is not wanted, and not read either.
    void endAt(PageId page) { end_ = page; }

    PageId id() const { return id_; }
    /// The page itself, or the one that led to it where the lists lack it.
    PageId listedId() const { return listedId_; }
    bool isUnlisted() const { return id_ != listedId_; }
    /// Valid until `next`.
    const char* page() const { return page_; }
    /// The page is not whole, and is given since the user asked for that: see `DamagedPage`.
    bool isDamaged() const { return isDamaged_; }
    /// It has no checksum that would tell, but contradicts itself: its records may be wrong.
    bool isDoubtful() const { return isDoubtful_; }
    /// The server changed it while the backup ran.
    bool isLate() const { return age_ == PageAge::Late; }

    /// Whether `next` lacks a page to which a late one leads: nobody gives its rows if the caller doesn't. True also
    /// where the lists are damaged: a row that comes twice is better than none.
    bool misses(PageId page);

private:
    bool readExtent();
    bool takePage(unsigned place);
    bool takeUnlisted();
    /// Gives the page in a buffer that lasts until the next one is read so.
    const char* readLeaf(PageId page);
    /// The listed page that leads to an unlisted one, perhaps with others between, or none.
    PageId leaderOf(PageId unlisted);
    bool isListed(PageId page);
    void judge();
    void tellIfFreed();
    void tellOfLateChange(PageId page);

    const PageStore& store_;
    UnitId owner_;
    Lost lost_;
    Pulse& pulse_;
    const Unit source_;
    UnitPages unit_;
    std::unique_ptr<UnitPages> lists_;  // to look up single pages
    std::unique_ptr<std::array<char, pageSize>> unlistedPage_;
    UnitExtent extent_;  // with the pages that are still to come
    std::unique_ptr<char[]> buffer_;
    PageId from_;
    PageId end_;
    PageId id_;
    PageId listedId_;
    const char* page_ = nullptr;
    bool isDamaged_ = false;
    bool isDoubtful_ = false;
    PageAge age_ = PageAge::Settled;
    bool hasToldOfLateChange_ = false;
    bool hasToldOfFreed_ = false;
};

}  // namespace engine
