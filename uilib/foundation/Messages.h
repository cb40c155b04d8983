#pragma once

#include "platform/windows/queue/MessageLoop.h"

// Messages by which the library's windows tell each other of changes. They are registered by name.

/// The look was replaced; both parameters are 0. Sent to top-level windows, which pass it on.
inline const UINT ROVA_CHANGEVISUALMANAGER = ::RegisterWindowMessage(u"ROVA_CHANGEVISUALMANAGER");
/// wParam: draw through the current look, or as the system does.
inline const UINT ROVA_ONSETCONTROLVMMODE = ::RegisterWindowMessage(u"ROVA_ONSETCONTROLVMMODE");
/// The control is part of a backstage page.
inline const UINT ROVA_ONSETCONTROBACKSTAGEMMODE = ::RegisterWindowMessage(u"ROVA_ONSETCONTROBACKSTAGEMMODE");
/// wParam: mask of the kinds of tooltips to build anew, 0xFFFF for all.
inline const UINT ROVA_UPDATETOOLTIPS = ::RegisterWindowMessage(u"ROVA_UPDATETOOLTIPS");
/// To the owner of a scroll bar whose parts it draws. wParam: the bar's number, lParam: `ZAVU_SCROLLBAR_DRAW_DATA*`.
inline const UINT ROVA_ON_DRAW_SCROLLBAR = ::RegisterWindowMessage(u"ROVA_ON_DRAW_SCROLLBAR");
/// To the owner of an edit box, for what its text could become. wParam: its number, lParam: an empty `CStringList*`.
inline const UINT ROVA_EDIT_ON_FILL_AUTOCOMPLETE_LIST = ::RegisterWindowMessage(u"ROVA_EDIT_ON_FILL_AUTOCOMPLETE_LIST");
/// To a window whose caption the look draws: its buttons were placed anew, or have other states.
inline const UINT ROVA_ONAFTERUPDATECAPTION = ::RegisterWindowMessage(u"ROVA_ONAFTERUPDATECAPTION");
