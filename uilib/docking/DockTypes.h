#pragma once

#include "platform/app/frames/BarStyles.h"
#include "platform/windows/queue/MessageLoop.h"
#include "platform/windows/tree/Placement.h"

// ---- what a bar may do: its control-bar style ----

inline constexpr DWORD kBarFloat = 0x01;
inline constexpr DWORD kBarAutoHide = 0x02;
inline constexpr DWORD kBarDockable = 0x04;
inline constexpr DWORD kBarClose = 0x08;
inline constexpr DWORD kBarRollUp = 0x10;  ///< its floating frame shrinks to the caption while the mouse is away
inline constexpr DWORD kBarStyleOfPanes = kBarFloat | kBarAutoHide | kBarDockable | kBarClose;

// ---- what a pane becomes when another one is dropped on it ----

inline constexpr DWORD kRegularTabs = 0x20;
inline constexpr DWORD kOutlookTabs = 0x40;

// ---- docking modes: how a drag looks ----

inline constexpr int kDockImmediate = 0x01;  ///< the window itself follows the mouse
inline constexpr int kDockStandard = 0x02;   ///< a rectangle does
inline constexpr int kDockSmart = 0x80;      ///< the window follows, and markers show where it may go

// ---- docking methods: why a bar docks or floats ----

inline constexpr int kDockByCommand = 0;
inline constexpr int kDockByMouse = 1;  ///< the drag goes on in the new place
inline constexpr int kDockToRecent = 2;
inline constexpr int kDockByShow = 3;
inline constexpr int kDockToRect = 4;
inline constexpr int kDockByDrop = 5;

// ---- docking status: what a drop at the cursor would do ----

inline constexpr int kStatusNone = 0;
inline constexpr int kStatusDockBar = 1;  ///< the bar would go onto a dock bar, or leave the one that it is on
inline constexpr int kStatusBeside = 2;   ///< beside a pane, or at the frame's edge
inline constexpr int kStatusAsTab = 3;

/// A length that no row limits.
inline constexpr int kUnlimitedLength = 32767;
/// In place of a number in the operations that save and load: the bar's control id, or no second number.
inline constexpr UINT kNoBarId = static_cast<UINT>(-1);

// Flags of `SetWindowPos` for what is done to bars all the time.
inline constexpr UINT kPlaceOnly = SWP_NOZORDER | SWP_NOACTIVATE;
inline constexpr UINT kMoveOnly = kPlaceOnly | SWP_NOSIZE;
inline constexpr UINT kSizeOnly = kPlaceOnly | SWP_NOMOVE;
inline constexpr UINT kReframeOnly = kMoveOnly | SWP_NOMOVE | SWP_FRAMECHANGED;

/// To a frame, before the menu of its bars opens. wParam: the bar's window, lParam: the point. 0 forbids the menu.
inline const UINT DOVAVUDAVE_POPUPMENU = ::RegisterWindowMessage(u"DOVAVUDAVE_POPUPMENU");
/// To a frame, before a pane closes by its button. lParam: the pane. An answer other than 0: the frame has seen to it.
inline const UINT ROVA_ON_PRESS_CLOSE_BUTTON = ::RegisterWindowMessage(u"ROVA_ON_PRESS_CLOSE_BUTTON");
/// To a floating frame that may have lost its last bar.
inline const UINT ZAVUMSG_CHECKEMPTYMINIFRAME = ::RegisterWindowMessage(u"ZAVUMSG_CHECKEMPTYMINIFRAME");
