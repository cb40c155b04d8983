#pragma once

#include "platform/windows/queue/Messages.h"

// How views, dialogs and the engine's faces talk to the main frame, and the frame to its two panes. All are sent, on
// the one thread with windows. Who has no pointer to the frame sends to the program's main window.

/// To the tree view: its tree control.
inline constexpr UINT UWM_GET_TREE_CTRL = WM_USER + 100;
/// To the frame: show the tree item in wParam; with lParam, select it first.
inline constexpr UINT UWM_SHOW_TREE_ITEM = WM_USER + 101;
/// To the list view: its record list.
inline constexpr UINT UWM_GET_LIST_CTRL = WM_USER + 102;
/// To the frame: the user wants the running work to stop, or the disk is full.
inline constexpr UINT UWM_ABORT_PROCESS = WM_USER + 103;
/// To the frame: the characters of the work folder of the set at work, to be copied at once.
inline constexpr UINT UWM_GET_TEMP_FOLDER = WM_USER + 104;
/// To the frame: start with choosing a backup. lParam: the path that is offered, or null.
inline constexpr UINT UWM_OPEN_BACKUP = WM_USER + 105;
inline constexpr UINT UWM_SHOW_TREE_ITEM2 = WM_USER + 106;
inline constexpr UINT UWM_SHOW_HELP_TOPIC = WM_USER + 110;
/// To the list view: its script box.
inline constexpr UINT UWM_GET_SCRIPT_CTRL = WM_USER + 111;
/// To the list view: count the records anew; with wParam 1, say nothing. lParam: the name of the table that has them.
inline constexpr UINT UWM_UPDATE_RECORD_COUNT = WM_USER + 112;
/// To the frame: the next phase of reading begins, with a progress range from wParam to lParam.
inline constexpr UINT UWM_PROGRESS_TEXT = WM_USER + 113;
inline constexpr UINT UWM_PROGRESS_STEP = WM_USER + 114;
// To the frame, from the pager.
inline constexpr UINT UWM_NEXT_PAGE = WM_USER + 115;
inline constexpr UINT UWM_PREV_PAGE = WM_USER + 116;
/// To the list view: the page that is shown, 0 for none; lParam tells whether another follows.
inline constexpr UINT UWM_SET_PAGE = WM_USER + 117;
inline constexpr UINT UWM_ENABLE_PAGER = WM_USER + 118;
inline constexpr UINT UWM_RELOAD_PAGE = WM_USER + 119;
/// To the frame: connect with the server of the Saving Mode dialog. Answers whether it worked.
inline constexpr UINT UWM_CONNECT_SERVER = WM_USER + 120;

/// To the frame, posted: what ran beside the windows has ended.
inline constexpr UINT UWM_WORK_ENDED = WM_USER + 122;

/// Long work calls this between its steps, with 0 and the context it was given. True: the user wants to stop.
using AbortCallback = bool (*)(int reserved, void* context);
/// To the right pane. lParam: what to say about the shown table's lost or doubtful rows; an empty text for nothing.
inline constexpr UINT UWM_SHOW_LOSS = WM_USER + 121;
