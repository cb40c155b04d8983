#pragma once

#include "platform/base/text/String.h"
#include "platform/windows/queue/MessageLoop.h"

class CZavuBaseTabWnd;

// ---- to the parent of a tab window, and then to its top-level frame; lParam is the tab window ----

/// wParam: the tab that is about to become active. An answer other than 0 forbids it.
inline const UINT ROVA_ON_CHANGING_ACTIVE_TAB = ::RegisterWindowMessage(u"ROVA_ON_CHANGING_ACTIVE_TAB");
/// wParam: the active tab, -1 for none.
inline const UINT ROVA_ONCHANGE_ACTIVE_TAB = ::RegisterWindowMessage(u"ROVA_ONCHANGE_ACTIVE_TAB");
/// The new-tab pseudo tab was clicked. The frame is asked only when the parent answers 0.
inline const UINT ROVA_NEW_TAB = ::RegisterWindowMessage(u"ROVA_NEW_TAB");

/// lParam is a `CZavuTabTooltipRequest*` here.
inline const UINT ROVA_ON_GET_TAB_TOOLTIP = ::RegisterWindowMessage(u"ROVA_ON_GET_TAB_TOOLTIP");
struct CZavuTabTooltipRequest {
    CString m_strText;  ///< for the owner to fill; empty: no tooltip
    CZavuBaseTabWnd* m_pTabWnd = nullptr;
    int m_nTabIndex = -1;
};

// ---- to the parent ----

/// The user has dragged a tab. wParam: where it was, lParam: where it is.
inline const UINT ROVA_ON_MOVE_TAB = ::RegisterWindowMessage(u"ROVA_ON_MOVE_TAB");
/// wParam: the tab, lParam: the new label. An answer other than 0 refuses it.
inline const UINT ROVA_ON_RENAME_TAB = ::RegisterWindowMessage(u"ROVA_ON_RENAME_TAB");
/// The resize bar was pressed. wParam: the tab window, lParam: a `RECT*` for where on the screen it may go. The answer
/// 0 forbids resizing.
inline const UINT ROVA_GETDRAGBOUNDS = ::RegisterWindowMessage(u"ROVA_GETDRAGBOUNDS");
/// The resize bar was released. wParam: the tab window, lParam: a `RECT*` with its new place on the screen.
inline const UINT ROVA_ON_DRAGCOMPLETE = ::RegisterWindowMessage(u"ROVA_ON_DRAGCOMPLETE");
/// A document's tab is being dragged. Parameters as in WM_MOUSEMOVE; an answer other than 0 takes the move.
inline const UINT ROVA_ON_TABGROUPMOUSEMOVE = ::RegisterWindowMessage(u"ROVA_ON_TABGROUPMOUSEMOVE");
/// It was released outside the strip. wParam: the tab window, lParam: the point in it.
inline const UINT ROVA_ON_MOVETABCOMPLETE = ::RegisterWindowMessage(u"ROVA_ON_MOVETABCOMPLETE");
inline const UINT ROVA_ON_CANCELTABMOVE = ::RegisterWindowMessage(u"ROVA_ON_CANCELTABMOVE");
/// The shared scroll bar has scrolled the active window. wParam as in WM_HSCROLL.
inline const UINT ROVA_ON_HSCROLL = ::RegisterWindowMessage(u"ROVA_ON_HSCROLL");
