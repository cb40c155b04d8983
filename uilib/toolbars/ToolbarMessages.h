#pragma once

#include "platform/windows/queue/MessageLoop.h"
#include "uilib/docking/DockTypes.h"  // DOVAVUDAVE_POPUPMENU

// What toolbars, their frames and the customization sheet tell each other. The messages are registered by name.

/// wParam: customizing begins, or ends.
inline const UINT DOVAVUDAVE_CUSTOMIZE = ::RegisterWindowMessage(u"DOVAVUDAVE_CUSTOMIZE");
/// To a frame: make a toolbar of the user's. lParam: its name. The answer is the toolbar.
inline const UINT DOVAVUDAVE_CREATE = ::RegisterWindowMessage(u"DOVAVUDAVE_CREATE");
/// To a frame: delete a toolbar of the user's. lParam: the toolbar.
inline const UINT DOVAVUDAVE_DELETE = ::RegisterWindowMessage(u"DOVAVUDAVE_DELETE");
inline const UINT DOVAVUDAVE_CUSTOMIZEHELP = ::RegisterWindowMessage(u"DOVAVUDAVE_CUSTOMIZEHELP");
/// A toolbar has the plain buttons of its resource again: time to put special ones in. wParam: the resource.
inline const UINT DOVAVUDAVE_RESETTOOLBAR = ::RegisterWindowMessage(u"DOVAVUDAVE_RESETTOOLBAR");
/// The same for the menu bar. wParam: the menu's resource.
inline const UINT DOVAVUDAVE_RESETMENU = ::RegisterWindowMessage(u"DOVAVUDAVE_RESETMENU");
inline const UINT DOVAVUDAVE_SHOWREGULARMENU = ::RegisterWindowMessage(u"DOVAVUDAVE_SHOWREGULARMENU");
inline const UINT DOVAVUDAVE_RESETCONTEXTMENU = ::RegisterWindowMessage(u"DOVAVUDAVE_RESETCONTEXTMENU");
inline const UINT DOVAVUDAVE_RESETKEYBAORD = ::RegisterWindowMessage(u"DOVAVUDAVE_RESETKEYBAORD");
/// To a toolbar: ask the user whether to reset it.
inline const UINT DOVAVUDAVE_RESETRPROMPT = ::RegisterWindowMessage(u"DOVAVUDAVE_RESETRPROMPT");

inline const UINT& ROVA_RESETMENU = DOVAVUDAVE_RESETMENU;
