#pragma once

#include "uilib/themes/StatusBarState.h"

class CWnd;

/// The bars that looks draw in ways of their own.
enum class BarKind {
    Other,
    ReBar,
    DockBar,
    AutoHideDockBar,
    AutoHideToolBar,
    DockingPane,
    StatusBar,
    RibbonBar,
    RibbonStatusBar,
    CaptionBar,
    ToolBox,
    // Toolbars.
    ToolBar,
    DropDownToolBar,
    MenuBar,
    OutlookPane,
    OutlookToolBar,
    // Those that lie in popup menus.
    PopupMenuBar,
    ColorBar,
    Calculator,
    CalendarBar,
    RibbonPopupBar,
};

/// That of the nearest of its run-time classes that has one. The window may be null.
BarKind KindOfBar(const CWnd* window);

inline bool IsToolBar(BarKind kind) {
    return kind >= BarKind::ToolBar;
}

inline bool IsPopupBar(BarKind kind) {
    return kind >= BarKind::PopupMenuBar;
}

/// A rebar, or a bar that lies on one.
bool IsReBarOrOnOne(const CWnd* window);
