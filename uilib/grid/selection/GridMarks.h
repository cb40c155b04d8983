#pragma once

#include <vector>

#include "uilib/grid/GridTypes.h"

/// Which items look selected: ranges with the positions of columns in their place. Whoever paints a row finds its
/// ranges without going through all of them.
class CZavuGridMarks {
public:
    bool IsEmpty() const { return m_Ranges.empty(); }
    void Clear();
    void Add(const CZavuGridRange& range);
    void Cut(const CZavuGridRange& hole);

    bool HasRow(int row) const;
    bool HasItem(int row, int position) const;

    // They follow the rows that they cover.
    void OnRowsInserted(int id, int count);
    void OnRowsRemoving(const std::vector<int>& ids);

private:
    void Order() const;
    template <class Test>
    bool AnyAt(int row, Test test) const;

    mutable std::vector<CZavuGridRange> m_Ranges;
    mutable std::size_t m_nOrdered = 0;  ///< so many stand by their tops
    mutable int m_nMostRows = 0;         ///< of those
};

/// Appends what is left of a range without a hole: above, left, right, below. False: it doesn't meet the hole.
bool AppendRest(std::vector<CZavuGridRange>& pieces, const CZavuGridRange& range, const CZavuGridRange& hole);
