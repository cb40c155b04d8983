#pragma once

#include "platform/app/core/Wnd.h"

/// A pane that could be docked. Frames keep such objects; their windows are never made.
class CDockablePane : public CWnd {
    DECLARE_DYNAMIC(CDockablePane)
};
