#pragma once

#include "platform/base/Geometry.h"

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

/// That of the nearest of its run-time classes that has one. Some of these classes are a program's own to supply, so
/// they are known by their names. The window may be null.
BarKind KindOfBar(const CWnd* window);

inline bool IsToolBar(BarKind kind) {
    return kind >= BarKind::ToolBar;
}

inline bool IsPopupBar(BarKind kind) {
    return kind >= BarKind::PopupMenuBar;
}

/// A rebar, or a bar that lies on one.
bool IsReBarOrOnOne(const CWnd* window);

/// What looks ask of a status bar, which derives from this beside its window class.
class CZavuStatusBarState {
public:
    /// The part at the right end that has a ground of its own, in client coordinates. FALSE: there is none.
    virtual BOOL GetExtendedArea(CRect& /*area*/) const { return FALSE; }
    /// It takes the place of the frame's lower border.
    virtual BOOL IsBottomFrame() const { return FALSE; }
    /// The pane that stretches has no line at its end.
    virtual BOOL IsStretchPaneOpen() const { return FALSE; }

    // Styles of panes.
    static constexpr unsigned kNoBorders = 0x100;
    static constexpr unsigned kPopOut = 0x200;
    static constexpr unsigned kDisabled = 0x04000000;
    static constexpr unsigned kStretch = 0x08000000;

    /// The usual answers for a window that has none of its own.
    static const CZavuStatusBarState& Of(const CWnd* bar);

protected:
    ~CZavuStatusBarState() = default;
};
