#pragma once

// What both hosts of toolbox pages do alike.

#include "platform/app/core/Wnd.h"
#include "platform/windows/accessibility/Accessible.h"

/// Posts WM_COMMAND with the host's id and window to its owner.
void PostToolCommand(const CWnd& host);
bool IsInClientArea(const CWnd& window, CPoint screen);

// For screen readers.
/// The window that lies at the point: the host itself, or the object of one in it.
HRESULT AnswerWindowAt(const CWnd& host, CPoint screen, VARIANT* child);
