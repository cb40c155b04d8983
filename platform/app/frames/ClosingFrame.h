#pragma once

#include <vector>

#include "platform/app/frames/FrameWnd.h"

/// Floating panes, for example. They go with the frame.
std::vector<HWND> WindowsOwnedBy(const CFrameWnd& frame);

/// Asks for each document that would go with the frame, but for one that was asked for before.
bool MayClose(CFrameWnd& frame, const CDocument* asked = nullptr);

/// Whether the view lies in the frame's main place: then the frame goes with its document. From a pane beside that,
/// only the view goes.
bool IsInMainPlace(const CFrameWnd& frame, const CView& view);
