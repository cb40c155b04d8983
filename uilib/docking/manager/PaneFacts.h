#pragma once

#include <array>
#include <vector>

class CZavuDockManager;
class CZavuSavedScale;

// Several windows, and running programs, store how their panes are arranged in one place. A layout can only be stored
// as a whole, from one of them; what is done in the others is stored beside it, as facts that are made true again.

namespace docking {

/// One thing that the user arranges. It means the same in a frame of another size.
struct PaneFact {
    /// In the order in which they are made true. The last one only a layout can bring back. They are stored: 4, 5 and 7
    /// have meant something else.
    enum Kind : int { Room, Sizes, Visible, Front, Before = 6 };

    Kind kind = Room;
    int paneId = 0;
    std::array<int, 6> values{};

    auto operator<=>(const PaneFact&) const = default;
};
/// Sorted.
using PaneFacts = std::vector<PaneFact>;

struct StoredPanes {
    int revision = 0;   ///< how often something was done with panes
    PaneFacts all;      ///< as they are when everything is restored
    PaneFacts changes;  ///< those of them that the layout doesn't have yet
};

/// As they were when the window was opened, or has stored its own: in the settings, and here.
struct KnownPanes {
    int revision = 0;
    PaneFacts stored;
    PaneFacts own;
};

struct PanesToStore {
    bool keepsLayout = false;  ///< the one that is stored; else this window's replaces it
    StoredPanes stored;
};

/// Nothing is lost of what others have stored since, but where the same was done here. How panes lie beside each other
/// is as in the window where that was arranged last.
PanesToStore Merge(const KnownPanes& known, const PaneFacts& present, const StoredPanes& stored);

PaneFacts DescribePanes(const CZavuDockManager& manager);
void MakeTrue(CZavuDockManager& manager, const PaneFact& wanted);
PaneFact Convert(PaneFact fact, const CZavuSavedScale& scale);

}  // namespace docking
