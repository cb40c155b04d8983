#pragma once

#include "platform/app/core/Wnd.h"

class CZavuControlBar;

/// Measures and paints the non-client area of a bar: border lines, margins and the gripper.
class CZavuControlBarImpl {
public:
    explicit CZavuControlBarImpl(CZavuControlBar* bar) : m_pBar(bar) {}
    virtual ~CZavuControlBarImpl() = default;

    void CalcNcSize(NCCALCSIZE_PARAMS* parameters) const;
    /// On the window's own context, or on the one given.
    void DrawNcArea(CDC* dc = nullptr) const;
    /// Empty unless the bar is on a dock bar. In client coordinates, or counted from the window's corner.
    void GetGripperRect(CRect& rect, BOOL clientCoordinates = FALSE) const;

private:
    CZavuControlBar* m_pBar;
};
