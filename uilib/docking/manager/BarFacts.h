#pragma once

#include <array>
#include <vector>

class CZavuDockManager;

namespace docking {

/// One thing that the user arranges. It means the same in a frame of another size, and where others have arranged
/// something else since: there it can be done again.
struct BarFact {
    /// Those of panes come in the order in which they are done. A toolbar has one only.
    enum Kind : int { Room, Order, Neighbour, Sizes, Visible, ToolBar };

    Kind kind = Room;
    int barId = 0;
    std::array<int, 6> values{};

    auto operator<=>(const BarFact&) const = default;
};
/// Sorted.
using BarFacts = std::vector<BarFact>;

BarFacts DescribePanes(const CZavuDockManager& manager);
BarFacts DescribeToolBars(const CZavuDockManager& manager);
/// What was done with panes.
BarFacts GetChanges(const BarFacts& before, const BarFacts& now);
/// For a fact of a pane. What can't be done, as others have moved or removed its neighbour, is left out.
void Arrange(CZavuDockManager& manager, const BarFact& wanted);

}  // namespace docking
