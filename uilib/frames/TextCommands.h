#pragma once

#include "platform/app/frames/FrameWnd.h"

/// Commands such as Cut and Paste are the document's. But while the user works on a text beside it, in a pane or a
/// toolbar, they mean that text, unless the frame or the program handles them itself. FALSE: they mean no text.
///
/// `code` and `extra` are those of `OnCmdMsg`.
BOOL RunTextCommand(CFrameWnd& frame, UINT id, int code, void* extra);
