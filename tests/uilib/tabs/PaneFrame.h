#pragma once

#include "uilib/frames/FrameWnd.h"

/// A program's frame, large enough for a pane beside its view.
class PaneFrame : public CZavuFrameWnd {
public:
    explicit PaneFrame(DWORD exStyle) {
        Create(nullptr, u"Frame", WS_OVERLAPPEDWINDOW | WS_VISIBLE, CRect(20, 20, 620, 420), nullptr, nullptr, exStyle);
        m_bAutoMenuEnable = FALSE;
        view.Create(nullptr, u"", WS_CHILD | WS_VISIBLE, CRect(), this, AFX_IDW_PANE_FIRST);
        EnableDocking(CBRS_ALIGN_ANY);
        SetActiveWindow();
    }
    ~PaneFrame() override { DestroyWindow(); }

    CWnd view;

private:
    void PostNcDestroy() override {}
};
