#pragma once

#include <array>
#include <vector>

class CZavuControlBar;
class CZavuDockManager;
class CZavuSavedScale;

namespace docking {

/// One thing that the user arranges. It means the same in a frame of another size, and where others have arranged
/// something else since: there it can be done again. Only how panes lie beside each other takes a whole layout.
struct BarFact {
    /// Those of panes come in the order in which they are done. A toolbar has one only.
    enum Kind : int { Room, Sizes, Visible, Front, Beside, ToolBar };

    Kind kind = Room;
    int barId = 0;
    std::array<int, 6> values{};

    auto operator<=>(const BarFact&) const = default;
};
/// Sorted.
using BarFacts = std::vector<BarFact>;

BarFacts DescribePanes(const CZavuDockManager& manager);
BarFacts DescribeToolBars(const CZavuDockManager& manager);
BarFact DescribeToolBar(CZavuControlBar& bar);
/// What was done with panes.
BarFacts GetChanges(const BarFacts& before, const BarFacts& now);
bool CanBeDoneAgain(const BarFacts& changes);
/// What others have done with panes, as far as it can be done again where `own` was done.
BarFacts GetAddedChanges(const BarFacts& others, const BarFacts& own);
/// What is in both is as in `changes`.
BarFacts Add(BarFacts facts, const BarFacts& changes);
BarFact Convert(BarFact fact, const CZavuSavedScale& scale);
/// For a fact of a pane.
void Arrange(CZavuDockManager& manager, const BarFact& wanted);

}  // namespace docking
