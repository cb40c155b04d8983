#pragma once

#include "platform/base/Geometry.h"

class CWnd;

/// What looks ask of a status bar, which derives from this beside its window class.
class CZavuStatusBarState {
public:
    /// The part at the right end that has a ground of its own, in client coordinates. FALSE: there is none.
    virtual BOOL GetExtendedArea(CRect& /*area*/) const { return FALSE; }
    /// It takes the place of the frame's lower border.
    virtual BOOL IsBottomFrame() const { return FALSE; }
    /// The pane that stretches has no line at its end.
    virtual BOOL IsStretchPaneOpen() const { return FALSE; }

    // Styles of panes.
    static constexpr unsigned kNoBorders = 0x100;
    static constexpr unsigned kPopOut = 0x200;
    static constexpr unsigned kDisabled = 0x04000000;
    static constexpr unsigned kStretch = 0x08000000;

    /// The usual answers for a window that has none of its own.
    static const CZavuStatusBarState& Of(const CWnd* bar);

protected:
    ~CZavuStatusBarState() = default;
};
