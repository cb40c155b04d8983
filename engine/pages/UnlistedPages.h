#pragma once

#include <cstdint>
#include <functional>
#include <memory>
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
    /// Which of the pages that are looked at a visitor wants to have. Only whole ones with rows come.
    enum class Wanted : std::uint8_t {
        Late,  // changed while the backup ran
        All,
    };
    using Visit = std::function<void(PageId id, const char* page)>;

    /// Throws `Contradiction`, as the walks do, when the lists themselves make no sense.
    UnlistedPages(const PageStore& store, const Unit& unit, Visit visit = {}, Wanted wanted = Wanted::Late);

    /// Looks at every page that the lists have. Finds also what they lack since they are damaged. Throws `Stopped`,
    /// too.
    void followAll(Pulse& pulse);
    /// Looks at those alone that may have been changed late: no others lead to what the server took while the backup
    /// ran.
    void followLate(const std::vector<ExtentPages>& late, Pulse& pulse);

    std::vector<PageId> found() const { return {found_.begin(), found_.end()}; }
    /// A page to which a late one leads, but of which the backup has no copy, or one that is too old; or none.
    PageId lost() const { return lost_; }

private:
    struct Leaf {
        PageId id;
        PageHeader header;
        bool isLate = false;
    };

    void followFrom(const ExtentPages& some, Pulse& pulse);
    void followFrom(PageId id, char* page, Pulse& pulse);
    void followNeighbours(Leaf leaf, Pulse& pulse);
    void followMovedRows(const char* page, const PageHeader& header, Pulse& pulse);
    bool isListed(PageId page);
    /// Whether it has rows of the unit, and is whole.
    bool readOwn(PageId id, char* page) const;
    bool isWanted(PageId id, const char* page) const;

    const PageStore& store_;
    const UnitId owner_;
    const Visit visit_;
    const Wanted wanted_;
    UnitPages pages_;
    UnitPages lists_;  // to look up single pages
    const std::unique_ptr<char[]> buffer_;
    std::set<PageId> found_;
    PageId lost_;
};

}  // namespace engine
