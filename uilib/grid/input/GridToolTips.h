#pragma once

#include "uilib/controls/tips/InplaceToolTipCtrl.h"
#include "uilib/grid/GridTypes.h"

class CToolTipCtrl;

/// The part of a grid that shows texts which are cut: those of items in their place, those of the header in a tooltip.
class CZavuGridToolTips {
public:
    /// Shows, moves or hides the tip for what lies at the point.
    virtual void TrackInplaceToolTip(CPoint point);
    virtual void GetColumnHeaderToolTip(int column, CPoint point, CString& text) const;
    /// Of a column's filter button; none here.
    virtual void GetHeaderItemToolTip(int column, CString& text) const;
    bool IsInplaceToolTipShown() const { return m_InplaceTip.m_hWnd && m_InplaceTip.IsWindowVisible(); }

    // ---- among the parts of the grid ----

    void HideInplaceToolTip();
    /// The mouse has left the grid, or the tip, which may reach beyond it.
    void LeaveInplaceToolTip();
    void PopHeaderToolTip();
    void UpdateHeaderToolRect();

protected:
    explicit CZavuGridToolTips(CZavuGridCtrl& grid) : m_Grid(grid) {}
    ~CZavuGridToolTips() = default;

    /// Of the kinds of the library's tooltips, that of grids.
    static constexpr UINT kToolTipType = 0x2000;

    void CreateHeaderToolTip();
    void CreateInplaceToolTip();
    void DestroyToolTips();
    /// For every message from the queue.
    void RelayToToolTips(MSG* message);
    BOOL AnswerTipText(NMHDR* header) const;

private:
    CZavuGridCtrl& m_Grid;
    CToolTipCtrl* m_pHeaderTip = nullptr;
    CZavuInplaceToolTipCtrl m_InplaceTip;
};
