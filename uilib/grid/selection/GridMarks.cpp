#include "uilib/grid/selection/GridMarks.h"

#include <algorithm>
#include <utility>

bool AppendRest(std::vector<CZavuGridRange>& pieces, const CZavuGridRange& range, const CZavuGridRange& hole) {
    const int top = std::max(range.m_nTop, hole.m_nTop);
    const int bottom = std::min(range.m_nBottom, hole.m_nBottom);
    if (top > bottom || range.m_nLeft > hole.m_nRight || hole.m_nLeft > range.m_nRight) {
        return false;
    }
    for (const CZavuGridRange& piece : {CZavuGridRange(range.m_nLeft, range.m_nTop, range.m_nRight, top - 1),
                                        CZavuGridRange(range.m_nLeft, top, hole.m_nLeft - 1, bottom),
                                        CZavuGridRange(hole.m_nRight + 1, top, range.m_nRight, bottom),
                                        CZavuGridRange(range.m_nLeft, bottom + 1, range.m_nRight, range.m_nBottom)}) {
        if (piece.m_nLeft <= piece.m_nRight && piece.m_nTop <= piece.m_nBottom) {
            pieces.push_back(piece);
        }
    }
    return true;
}

void CZavuGridMarks::Clear() {
    m_Ranges.clear();
    m_nOrdered = 0;
    m_nMostRows = 0;
}

void CZavuGridMarks::Add(const CZavuGridRange& range) {
    m_Ranges.push_back(range);
}

void CZavuGridMarks::Cut(const CZavuGridRange& hole) {
    const std::vector<CZavuGridRange> former = std::exchange(m_Ranges, {});
    Clear();
    for (const CZavuGridRange& range : former) {
        if (!AppendRest(m_Ranges, range, hole)) {
            m_Ranges.push_back(range);
        }
    }
}

void CZavuGridMarks::Order() const {
    if (m_nOrdered == m_Ranges.size()) {
        return;
    }
    const auto added = m_Ranges.begin() + static_cast<std::ptrdiff_t>(std::exchange(m_nOrdered, m_Ranges.size()));
    for (auto range = added; range != m_Ranges.end(); ++range) {
        m_nMostRows = std::max(m_nMostRows, range->m_nBottom - range->m_nTop + 1);
    }
    std::ranges::sort(added, m_Ranges.end(), {}, &CZavuGridRange::m_nTop);
    std::ranges::inplace_merge(m_Ranges, added, {}, &CZavuGridRange::m_nTop);
}

template <class Test>
bool CZavuGridMarks::AnyAt(int row, Test test) const {
    Order();
    auto range = std::ranges::lower_bound(m_Ranges, row - m_nMostRows + 1, {}, &CZavuGridRange::m_nTop);
    for (; range != m_Ranges.end() && range->m_nTop <= row; ++range) {
        if (range->m_nBottom >= row && test(*range)) {
            return true;
        }
    }
    return false;
}

bool CZavuGridMarks::HasRow(int row) const {
    return AnyAt(row, [](const CZavuGridRange&) { return true; });
}

bool CZavuGridMarks::HasItem(int row, int position) const {
    return AnyAt(row, [position](const CZavuGridRange& range) { return range.HasColumn(position); });
}

void CZavuGridMarks::OnRowsInserted(int id, int count) {
    for (CZavuGridRange& range : m_Ranges) {
        FollowInsertion(range.m_nTop, range.m_nBottom, id, count);
    }
    m_nOrdered = 0;
}

void CZavuGridMarks::OnRowsRemoving(const std::vector<int>& ids) {
    for (CZavuGridRange& range : m_Ranges) {
        FollowRemoval(range.m_nTop, range.m_nBottom, ids);
    }
    std::erase_if(m_Ranges, [](const CZavuGridRange& range) { return range.m_nBottom < range.m_nTop; });
    m_nOrdered = 0;
}
