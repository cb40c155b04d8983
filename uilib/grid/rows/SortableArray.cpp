#include "uilib/grid/rows/SortableArray.h"

#include <algorithm>
#include <array>
#include <bit>
#include <memory>
#include <numeric>

#include "platform/base/text/TextOrder.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/items/GridValueText.h"
#include "uilib/grid/rows/RowPrefetch.h"

namespace {

constexpr std::uint64_t kTopBit = std::uint64_t{1} << 63;

std::uint64_t RankOfSigned(std::int64_t number) {
    return static_cast<std::uint64_t>(number) ^ kTopBit;
}

std::uint64_t RankOfReal(double number) {
    // Adding 0 makes the two zeros one.
    const auto bits = std::bit_cast<std::uint64_t>(number + 0.0);
    return (bits & kTopBit) ? ~bits : bits | kTopBit;
}

/// Unlike the standard sorts it stays within its bounds when the comparison is no order, as with mixed types.
template <class Value, class Less>
void MergeSort(std::vector<Value>& values, Less less) {
    std::vector<Value> merged(values.size());
    const std::size_t size = values.size();
    for (std::size_t run = 1; run < size; run *= 2) {
        for (std::size_t start = 0; start < size; start += 2 * run) {
            const auto middle = values.begin() + std::min(start + run, size);
            std::merge(values.begin() + start, middle, middle, values.begin() + std::min(start + 2 * run, size),
                       merged.begin() + start, less);
        }
        values.swap(merged);
    }
}

struct Ranked {
    std::uint64_t rank;
    std::uint32_t row;
};

/// Digit by digit from the lowest; digits in which all agree cost nothing.
void RadixSort(std::vector<Ranked>& values) {
    constexpr int kDigitBits = 11;
    constexpr std::size_t kDigits = 1 << kDigitBits;
    std::uint64_t differing = 0;
    for (const Ranked& value : values) {
        differing |= value.rank ^ values.front().rank;
    }
    std::vector<Ranked> moved(values.size());
    for (int shift = 0; shift < 64; shift += kDigitBits) {
        if ((differing >> shift) % kDigits == 0) {
            continue;
        }
        std::array<std::uint32_t, kDigits> places{};
        for (const Ranked& value : values) {
            ++places[(value.rank >> shift) % kDigits];
        }
        std::exclusive_scan(places.begin(), places.end(), places.begin(), 0u);
        for (const Ranked& value : values) {
            moved[places[(value.rank >> shift) % kDigits]++] = value;
        }
        values.swap(moved);
    }
}

}  // namespace

std::optional<std::uint64_t> CZavuSortableArray::RankOf(const VARIANT& value) {
    switch (value.vt) {
        case VT_I2:
            return RankOfSigned(value.iVal);
        case VT_I4:
        case VT_INT:
            return RankOfSigned(value.lVal);
        case VT_I8:
            return RankOfSigned(value.llVal);
        case VT_CY:
            return RankOfSigned(value.cyVal.int64);
        case VT_BOOL:
            return value.boolVal != VARIANT_FALSE;
        case VT_UI1:
            return value.bVal;
        case VT_UI2:
            return value.uiVal;
        case VT_UI4:
        case VT_UINT:
            return value.ulVal;
        case VT_UI8:
            return value.ullVal;
        case VT_R4:
            return RankOfReal(value.fltVal);
        case VT_R8:
        case VT_DATE:
            return RankOfReal(value.dblVal);
        default:
            return std::nullopt;
    }
}

void CZavuSortableArray::Sort(const std::vector<int>& keys) {
    if (m_Rows.size() < 2) {
        return;
    }
    Order order(m_Rows.size());
    std::iota(order.begin(), order.end(), 0u);
    const bool isSorted =
        std::all_of(keys.rbegin(), keys.rend(), [&](int column) { return SortByValues(order, column); });
    if (!isSorted || (!m_Grid.IsLibraryClass() && !IsInOrder(order))) {
        return SortByComparison();
    }
    CZavuGridRowList sorted(m_Rows.size());
    std::ranges::transform(order, sorted.begin(), [this](std::uint32_t row) { return m_Rows[row]; });
    m_Rows.swap(sorted);
}

/// That of the first which has a value; VT_EMPTY: none has.
VARTYPE CZavuSortableArray::FindType(int column) const {
    for (const CZavuGridRow* row : m_Rows) {
        const CZavuGridItem* item = row->GetItem(column);
        if (item && item->GetValue().vt != VT_EMPTY) {
            return item->GetValue().vt;
        }
    }
    return VT_EMPTY;
}

/// False when the column's values are not of one type that has an order of its own. Cells without a value come before
/// all others, and among texts they are empty ones.
bool CZavuSortableArray::SortByValues(Order& order, int column) const {
    const VARTYPE type = FindType(column);
    const std::unique_ptr<SortableTexts> texts = type == VT_BSTR ? GetTextOrder().MakeSortable() : nullptr;
    std::vector<std::uint64_t> ranks;
    std::vector<bool> areEmpty;
    for (std::size_t index = 0; index < m_Rows.size(); ++index) {
        PrefetchItemsAhead(m_Rows, index, column);
        const CZavuGridItem* item = m_Rows[index]->GetItem(column);
        if (!item || !m_Rows[index]->HasValueField()) {
            return false;
        }
        const VARIANT& value = item->GetValue();
        const bool isEmpty = value.vt == VT_EMPTY;
        // Empty cells that have images are compared by these.
        if (isEmpty ? item->GetSettings().image >= 0 : value.vt != type) {
            return false;
        }
        if (texts) {
            texts->Add(isEmpty ? u"" : CZavuGridValueText::ViewOf(value.bstrVal));
            continue;
        }
        const auto rank = RankOf(value);
        if (!isEmpty && !rank) {
            return false;
        }
        ranks.push_back(rank.value_or(0));
        areEmpty.push_back(isEmpty);
    }
    const bool isDescending = m_Grid.GetColumnsInfoConst().GetColumnState(column) < 0;
    if (texts) {
        MergeSort(order, [&](std::uint32_t left, std::uint32_t right) {
            const int result = texts->Compare(left, right);
            return isDescending ? result > 0 : result < 0;
        });
        return true;
    }
    std::vector<Ranked> ranked;
    ranked.reserve(order.size());
    Order empty;
    for (const std::uint32_t row : order) {
        if (areEmpty[row]) {
            empty.push_back(row);
        } else {
            ranked.push_back({isDescending ? ~ranks[row] : ranks[row], row});
        }
    }
    RadixSort(ranked);
    std::ranges::transform(ranked, isDescending ? order.begin() : order.begin() + std::ssize(empty), &Ranked::row);
    std::ranges::copy(empty, isDescending ? order.begin() + std::ssize(ranked) : order.begin());
    return true;
}

bool CZavuSortableArray::IsInOrder(const Order& order) const {
    return std::ranges::adjacent_find(order, [this](std::uint32_t first, std::uint32_t second) {
               const int result = m_Grid.CompareRowsBySortKeys(m_Rows[first], m_Rows[second]);
               return result > 0 || (result == 0 && first > second);
           }) == order.end();
}

void CZavuSortableArray::SortByComparison() {
    // A row without values is equal to any other, which would keep the rows on its two sides apart.
    const auto withValues = std::ranges::stable_partition(m_Rows, [](auto* row) { return !row->HasValueField(); });
    CZavuGridRowList rows(withValues.begin(), withValues.end());
    MergeSort(rows, [this](auto* first, auto* second) { return m_Grid.CompareRowsBySortKeys(first, second) < 0; });
    std::ranges::copy(rows, withValues.begin());
}
