#pragma once

// What a grid tells its owner window. Where nothing else is said, wParam is the grid's control id.

#include "platform/base/variants/Variant.h"
#include "platform/graphics/gdi/GdiTypes.h"
#include "platform/windows/queue/MessageLoop.h"
#include "uilib/grid/GridTypes.h"

/// Comes as lParam with the messages about one item.
struct ZAVU_GRID_ITEM_INFO {
    CZavuGridItem* pItem = nullptr;
    int nRow = -1;
    int nColumn = -1;
    DWORD_PTR dwValue = 0;  ///< the reason of an edit's begin or end, or the text that was looked for
};

/// Whole rows that the user moves or pastes are told item by item: those that have come, and those that are about to go
/// to another window.
inline const UINT ROVA_GRID_ITEM_CHANGED = ::RegisterWindowMessage(u"ROVA_GRID_ITEM_CHANGED");
inline const UINT ROVA_GRID_ITEM_BEGININPLACEEDIT = ::RegisterWindowMessage(u"ROVA_GRID_ITEM_BEGININPLACEEDIT");
/// Posted. The record's item is null when it was deleted meanwhile.
inline const UINT ROVA_GRID_ITEM_ENDINPLACEEDIT = ::RegisterWindowMessage(u"ROVA_GRID_ITEM_ENDINPLACEEDIT");
/// The record's row and column are -1 when nothing was found.
inline const UINT ROVA_GRID_FIND_RESULT = ::RegisterWindowMessage(u"ROVA_GRID_FIND_RESULT");
/// wParam: 0, lParam: the grid.
inline const UINT ROVA_GRID_SEL_CHANGED = ::RegisterWindowMessage(u"ROVA_GRID_SEL_CHANGED");
inline const UINT ROVA_GRID_SCALE_CHANGED = ::RegisterWindowMessage(u"ROVA_GRID_SCALE_CHANGED");
/// wParam: 0, lParam: the item, or null. An answer other than 0 keeps the item from handling it.
inline const UINT ROVA_GRID_ITEM_DBLCLICK = ::RegisterWindowMessage(u"ROVA_GRID_ITEM_DBLCLICK");
/// Both parameters are 0.
inline const UINT ROVA_GRID_ON_HIDE_COLUMNCHOOSER = ::RegisterWindowMessage(u"ROVA_GRID_ON_HIDE_COLUMNCHOOSER");
/// lParam: the point. With an answer other than 0 the owner runs the drag itself.
inline const UINT ROVA_GRID_BEGINDRAG = ::RegisterWindowMessage(u"ROVA_GRID_BEGINDRAG");
/// lParam: the column.
inline const UINT ROVA_GRID_COLUMN_CLICK = ::RegisterWindowMessage(u"ROVA_GRID_COLUMN_CLICK");
inline const UINT ROVA_GRID_COLUMN_BTN_CLICK = ::RegisterWindowMessage(u"ROVA_GRID_COLUMN_BTN_CLICK");
/// Posted by the grid to itself, so that many changes of rows cost one layout.
inline const UINT ROVA_GRID_ADJUST_LAYOUT = ::RegisterWindowMessage(u"ROVA_GRID_ADJUST_LAYOUT");

// Codes of WM_NOTIFY.

/// Before and after a range is marked or cleared; with `ZAVU_GRID_RANGE_NOTIFY`. Each change of the selection tells of
/// all selected ranges, in their order.
inline constexpr UINT ZAVU_GN_BEGINSELECTION = static_cast<UINT>(-100);
inline constexpr UINT ZAVU_GN_ENDSELECTION = static_cast<UINT>(-101);
/// With `ZAVU_GRID_VIRTUAL_DATA`; an answer other than 0 says that it was filled.
inline constexpr UINT ZAVU_GN_GETVIRTUALDATA = static_cast<UINT>(-177);

struct ZAVU_GRID_RANGE_NOTIFY {
    NMHDR hdr;
    int nTop;
    int nLeft;
    int nBottom;
    int nRight;
    BOOL bSelect;
};

/// A question for one row, or for one of its items, in virtual mode.
struct ZAVU_GRID_VIRTUAL_DATA {
    NMHDR hdr{};
    int nRow = 0;
    int nColumn = -1;  ///< -1: the row itself
    _variant_t varValue;
    int iImage = -1;
    DWORD_PTR dwData = 0;
    COLORREF clrBackground = CLR_NONE;
    COLORREF clrText = CLR_NONE;
    LOGFONT lfFont{};
};
