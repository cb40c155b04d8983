#pragma once

#include "platform/app/core/Wnd.h"

/// Shows where a dragged slider will land.
class CZavuTrackingWnd : public CWnd {
public:
    using CWnd::Create;
    /// At a rectangle of the screen, and shown. Without a slider the main window owns it.
    BOOL Create(const CRect& rect, CWnd* slider);

protected:
    void OnPaint();
    DECLARE_MESSAGE_MAP()
};
