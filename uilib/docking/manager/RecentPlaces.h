#pragma once

#include <vector>

#include "platform/base/Geometry.h"
#include "platform/base/objects/Object.h"
#include "uilib/docking/WindowList.h"
#include "uilib/docking/tree/Slider.h"
#include "uilib/docking/tree/SplitGeometry.h"

class CZavuDockManager;

/// Stands beside a saved layout, and tells where the panes that are not docked go back to: to which side of which node
/// in the blocks at the frame's edges. The layout keeps those nodes, and their blocks, although they are empty.
class CZavuRecentPlaces : public CObject {
public:
    using Blocks = CZavuWindowList<CZavuSlider>;

    /// `blocks` are those of the layout, in its order.
    void Record(const Blocks& blocks, const CZavuPaneList& panes);
    /// Once all panes are where the layout has them. A pane that it has docked needs no such memory.
    void Restore(const Blocks& blocks, const CZavuDockManager& manager) const;
    void Serialize(CArchive& archive) override;

    /// Whether a block is shown thinner while the frame has little room, since it was made for smaller letters.
    bool HasLimits() const;
    void RemoveLimits();

private:
    // All that an earlier version wrote in that place.
    static constexpr int kNoTab = 0;
    static constexpr int kLastTab = 1;

    struct Home {
        int paneId = -1;
        int firstTabId = -1;  ///< of a tabbed bar without an id
        int block = 0;
        int node = 0;
        int tabBehind = kNoTab;  ///< the id of the next tab of its group; `kLastTab` when there is none
        BOOL isFirst = TRUE;
        int percent = 0;
        CRect rect;
    };

    /// What the user has given a block and the sides of its nodes; the first one is the root, and has one side only.
    struct Sizes {
        docking::BlockThickness whole;  ///< 0 where an earlier version has stored nothing
        std::vector<docking::SideExtents> nodes;
    };

    std::vector<Home> m_homes;
    std::vector<Sizes> m_sizes;
};
