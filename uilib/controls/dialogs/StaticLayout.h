#pragma once

#include <vector>

#include "uilib/controls/dialogs/ControlsLayout.h"

/// Each control is anchored once: it moves, grows, or both, by a share of what the window grows.
class CZavuStaticLayout : public CZavuControlsLayout {
    DECLARE_DYNCREATE(CZavuStaticLayout)

public:
    /// What a control does in which direction.
    enum Direction { None = 0, Horizontal = 1, Vertical = 2, Both = 3 };
    /// In percent of the window's growth.
    static constexpr CSize kWhole{100, 100};

    /// FALSE: there is no such control, it has its anchor already, or the window has no size yet to go by.
    BOOL AddAnchor(UINT id, int moveType, int sizeType, CSize moveRatio = kWhole, CSize sizeRatio = kWhole);
    BOOL AddAnchorByHandle(HWND control, int moveType, int sizeType, CSize moveRatio = kWhole,
                           CSize sizeRatio = kWhole);

    void AdjustLayout() override;

private:
    struct Anchor {
        HWND window;
        CSize move;
        CSize size;
        /// The control's place in a window without any size, in hundredths of pixels.
        CPoint basePosition;
        CSize baseSize;
    };

    std::vector<Anchor> anchors_;
};
