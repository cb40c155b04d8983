#pragma once

#include <algorithm>
#include <vector>

#include "platform/base/Types.h"

class CDC;
class CZavuGridCtrl;
class CZavuGridItem;
class CZavuGridRow;

using CZavuGridRowList = std::vector<CZavuGridRow*>;

/// Names an item by its row's id, which is the row's place in the shown order, and its column's index. With -1 in one
/// part it names a whole row or a whole column, with -1 in both nothing.
struct CZavuGridItemID {
    constexpr CZavuGridItemID() = default;
    constexpr explicit CZavuGridItemID(int row, int column = -1) : m_nRow(row), m_nColumn(column) {}
    static constexpr CZavuGridItemID All() { return CZavuGridItemID(-2, -2); }

    bool IsAll() const { return *this == All(); }
    bool IsNull() const { return !IsAll() && m_nRow < 0 && m_nColumn < 0; }
    bool IsRow() const { return m_nRow >= 0 && m_nColumn < 0; }
    bool IsColumn() const { return m_nRow < 0 && m_nColumn >= 0; }
    bool operator==(const CZavuGridItemID&) const = default;

    int m_nRow = -1;
    int m_nColumn = -1;
};

/// A block of items, edges included. Left and right are the indexes of its two outer columns: it covers the columns
/// that are shown between them.
struct CZavuGridRange {
    constexpr CZavuGridRange() = default;
    constexpr CZavuGridRange(int left, int top, int right, int bottom)
        : m_nLeft(left), m_nTop(top), m_nRight(right), m_nBottom(bottom) {}

    bool IsValid() const { return m_nLeft >= 0 && m_nTop >= 0 && m_nRight >= 0 && m_nBottom >= 0; }
    bool HasRow(int row) const { return row >= m_nTop && row <= m_nBottom; }
    bool HasColumn(int column) const { return column >= m_nLeft && column <= m_nRight; }
    /// With the smaller numbers first.
    CZavuGridRange Normalized() const {
        return {std::min(m_nLeft, m_nRight), std::min(m_nTop, m_nBottom), std::max(m_nLeft, m_nRight),
                std::max(m_nTop, m_nBottom)};
    }
    bool operator==(const CZavuGridRange&) const = default;

    int m_nLeft = -1;
    int m_nTop = -1;
    int m_nRight = -1;
    int m_nBottom = -1;
};

// A stretch of a list, from its first to its last place, follows what it covers.

/// `count` entries came before the place `at`; inside the stretch, it covers them too. True: it has changed.
inline bool FollowInsertion(int& first, int& last, int at, int count) {
    const bool hasMoved = last >= at;
    first += first >= at ? count : 0;
    last += hasMoved ? count : 0;
    return hasMoved;
}

/// The entries at the places `gone`, which rise, were removed. True: the stretch has changed; when nothing is left of
/// it, it ends before it begins.
inline bool FollowRemoval(int& first, int& last, const std::vector<int>& gone) {
    const auto goneBefore = [&gone](int place) {
        return static_cast<int>(std::ranges::lower_bound(gone, place) - gone.begin());
    };
    const int shrunk = goneBefore(last + 1);
    first -= goneBefore(first);
    last -= shrunk;
    return shrunk > 0;
}

/// Which part of a row a point lies on.
enum class GridRowArea { ExpandBox, Name, Item };

/// Which part of a column's header a point lies on.
enum class GridHeaderArea { Caption, Edge, Button };

/// How `SetCurSel` changes the selection.
struct GridSelect {
    enum : DWORD {
        None = 0,
        All = 0x001,
        WholeRows = 0x002,
        WholeColumns = 0x004,
        ByKeyboard = 0x008,
        MoveOnly = 0x010,  ///< another current item within what is selected
        ByMouse = 0x020,
        Drag = 0x040,
        // These take `ByKeyboard` or `ByMouse`.
        Replace = 0x080,
        Extend = 0x100,
        Add = 0x200,
        Toggle = 0x400,
    };
};

/// Why an edit began, as the owner is told.
struct GridBeginEdit {
    enum : DWORD {
        Enter = 0x10,
        Right = 0x80,
        Down = 0x200,
        F2 = 0x400,
        F4 = 0x800,
        ValueSet = 0x4000,
        Click = 0x8000,
        DoubleClick = 0x18000,
        Character = 0x20000,
        ListOpened = 0x40000,
        ListClosed = 0x80000,
    };
};

/// Why an edit ended, as the owner is told.
struct GridEndEdit {
    enum : DWORD {
        // By a key: one of the first two, and the key.
        Accepted = 0x1,
        Cancelled = 0x2,
        Enter = 0x10,
        Tab = 0x20,
        Left = 0x40,
        Right = 0x80,
        Up = 0x100,
        Down = 0x200,
        Escape = 0x400,
        Home = 0x4000,
        End = 0x8000,
        // By anything else.
        FocusLost = 0x10004,
        SelectionChanged = 0x20002,
        ClickOutside = 0x20004,
        LayoutChanged = 0x40002,
        Scrolled = 0x40004,
    };
};

/// Added to the reasons of both kinds.
inline constexpr DWORD kGridEditWithShift = 0x1000;
inline constexpr DWORD kGridEditWithCtrl = 0x2000;
