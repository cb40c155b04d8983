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

    /// One anchored control.
    struct XWndItem {
        HWND window = nullptr;
        // The control's place in an area without any size.
        double baseX = 0;
        double baseY = 0;
        double baseWidth = 0;
        double baseHeight = 0;
        int moveType = None;
        int sizeType = None;
        CSize moveRatio = kWhole;
        CSize sizeRatio = kWhole;
    };

    /// FALSE: there is no such control, it has its anchor already, or the window has no size yet to go by.
    BOOL AddAnchor(UINT id, int moveType, int sizeType, CSize moveRatio = kWhole, CSize sizeRatio = kWhole);
    BOOL AddAnchorByHandle(HWND control, int moveType, int sizeType, CSize moveRatio = kWhole,
                           CSize sizeRatio = kWhole);
    BOOL FindAnchor(HWND control, XWndItem& item) const;

    void AdjustLayout() override;

protected:
    BOOL AddAnchorItem(XWndItem item);
    /// Takes from the wish what the control cannot do.
    virtual void AdjustAnchorForControl(XWndItem& item) const;
    /// FALSE while the area has no size.
    virtual BOOL ComputeAnchorBase(XWndItem& item) const;
    /// In the coordinates in which the control is moved.
    virtual void GetControlRect(CRect& rect, HWND control) const;
    /// Answers SWP_NOMOVE and SWP_NOSIZE for what need not change.
    virtual UINT CalcAnchoredRect(const XWndItem& item, CRect& rect) const;

private:
    std::vector<XWndItem> m_anchors;
};
