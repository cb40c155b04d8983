#pragma once

#include <concepts>
#include <map>
#include <unordered_set>

#include "platform/base/objects/Object.h"
#include "platform/base/text/String.h"
#include "uilib/grid/GridTypes.h"

/// The texts that one column lets through.
struct ZAVU_FILTER_COLUMN_INFO {
    /// Lets a text be looked up without making a string of it.
    struct ByText {
        using is_transparent = void;
        static std::u16string_view ViewOf(const std::same_as<CString> auto& text) { return text.View(); }
        static std::u16string_view ViewOf(std::u16string_view text) { return text; }
        std::size_t operator()(const auto& text) const { return std::hash<std::u16string_view>()(ViewOf(text)); }
        bool operator()(const auto& first, const auto& second) const { return ViewOf(first) == ViewOf(second); }
    };

    void Clear() { *this = {}; }
    bool operator==(const ZAVU_FILTER_COLUMN_INFO&) const = default;

    int nColumn = -1;
    CString strText;
    BOOL bAll = TRUE;  ///< every text passes
    std::unordered_set<CString, ByText, ByText> values;
};

/// For each column, the texts that a row may show there to stay in view.
class CZavuGridFilter : public CObject {
    DECLARE_DYNAMIC(CZavuGridFilter)

public:
    /// Makes the record when there is none. It stays in its place until it is dropped.
    virtual ZAVU_FILTER_COLUMN_INFO* GetColumnFilter(int column);
    void SetColumnFilter(int column, ZAVU_FILTER_COLUMN_INFO record);
    void RemoveAll() { m_Columns.clear(); }
    /// A new record drops all others.
    bool m_bSingleColumn = false;

    /// Groups always stay, and so do rows without an item in the column.
    virtual BOOL IsRowFilteredOut(const CZavuGridRow* row, const ZAVU_FILTER_COLUMN_INFO& record) const;
    bool IsRowFilteredOutByAny(const CZavuGridRow* row) const;
    /// Some texts of the column do not pass.
    bool IsActive(int column) const { return m_Columns.contains(column) && !m_Columns.at(column).bAll; }
    /// -1 when everything passes.
    int GetFirstActiveColumn() const;
    /// Other texts pass than at the last call. Programs also change the records themselves.
    bool TakeChange();
    void OnColumnInserted(int column);

private:
    std::map<int, ZAVU_FILTER_COLUMN_INFO> m_Columns;
    std::map<int, ZAVU_FILTER_COLUMN_INFO> m_Former;  ///< those that were active at the last `TakeChange`
    mutable CString m_strRoom;
};
