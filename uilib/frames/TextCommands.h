#pragma once

#include "platform/app/frames/FrameWnd.h"

/// Commands such as Cut and Paste are the document's. But while the user works on a text beside it, in a pane or a
/// toolbar, they mean that text. As `OnCmdMsg`; FALSE: there is none.
BOOL RunTextCommand(CFrameWnd& frame, UINT id, int code, void* extra, const AFX_CMDHANDLERINFO* info);
