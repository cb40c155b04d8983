#pragma once

#include <cstdint>
#include <optional>

#include "platform/base/variants/Variant.h"
#include "uilib/grid/GridTypes.h"

/// Sorts rows by their grid's `CompareRowsBySortKeys`, keeping equal ones in their order.
///
/// Following three pointers for each of millions of comparisons is slow. So where a column holds values of one type,
/// they are taken out once and sorted side by side; some may be missing. A derived grid may compare otherwise: for it
/// the result is checked with one comparison a row, and made again the slow way if it does not hold.
class CZavuSortableArray {
public:
    CZavuSortableArray(const CZavuGridCtrl& grid, CZavuGridRowList rows) : m_Grid(grid), m_Rows(std::move(rows)) {}
    virtual ~CZavuSortableArray() = default;

    /// `keys`: the columns, the most important first.
    void Sort(const std::vector<int>& keys);
    const CZavuGridRowList& GetRows() const { return m_Rows; }

    /// A number that orders values of one type as they are ordered themselves. None for texts and decimals.
    static std::optional<std::uint64_t> RankOf(const VARIANT& value);

private:
    using Order = std::vector<std::uint32_t>;

    VARTYPE FindType(int column) const;
    bool SortByValues(Order& order, int column) const;
    bool IsInOrder(const Order& order) const;
    void SortByComparison();

    const CZavuGridCtrl& m_Grid;
    CZavuGridRowList m_Rows;
};
