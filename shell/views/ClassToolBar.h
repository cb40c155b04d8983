#pragma once

#include "platform/bars/ToolBar.h"

/// A toolbar whose commands are those of the pane that it lies in, not the frame's.
class CClassToolBar : public CMFCToolBar {
public:
    void OnUpdateCmdUI(CFrameWnd*, BOOL disableIfNoHandler) override { UpdateButtons(GetOwner(), disableIfNoHandler); }
};
