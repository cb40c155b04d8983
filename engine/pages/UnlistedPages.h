#pragma once

#include <set>
#include <vector>

#include "engine/Pulse.h"
#include "engine/pages/PageStore.h"
#include "engine/pages/UnitPages.h"

namespace engine {

/// Finds pages with rows of a unit that its lists don't have: the server took them while the backup ran, and the lists
/// were copied before. Other pages of the unit lead to them.
class UnlistedPages {
public:
    /// Throws `Contradiction`, as `followAll` does, when the lists themselves make no sense.
    UnlistedPages(const PageStore& store, const Unit& unit);

    /// Looks at all pages that the lists have. Throws `Stopped`, too.
    void followAll(Pulse& pulse);

    std::vector<PageId> found() const { return {found_.begin(), found_.end()}; }
    /// Whether any of the pages that hold rows was changed while the backup ran.
    bool isAnyLate() const { return isAnyLate_; }
    /// A page to which a late one leads, but of which the backup has no copy, or one that is too old; or none.
    PageId lost() const { return lost_; }

private:
    void follow(PageId id, const char* page, Pulse& pulse);
    void followChain(PageId id, PageHeader header, bool isLate, Pulse& pulse);
    void followMovedRows(const char* page, const PageHeader& header, Pulse& pulse);
    /// Whether it has rows of the unit, and is whole. `extent` then has it.
    bool isOwn(PageId id, char* extent) const;
    bool isListed(PageId id);

    const PageStore& store_;
    const UnitId owner_;
    UnitPages pages_;
    UnitPages lists_;  // to look up single pages
    std::set<PageId> found_;
    bool isAnyLate_ = false;
    PageId lost_;
};

}  // namespace engine
