#pragma once

#include "platform/app/frames/FrameWnd.h"

/// Commands such as Cut and Paste go to the document first. But while the user works on a text beside it, in a pane or
/// a toolbar, they mean that text. As `OnCmdMsg`; FALSE: there is none, or the document doesn't know the command.
BOOL RunTextCommand(CFrameWnd& frame, UINT id, int code, void* extra, const AFX_CMDHANDLERINFO* info);
