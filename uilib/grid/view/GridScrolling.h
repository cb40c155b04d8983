#pragma once

#include "uilib/controls/ranges/ScrollBar.h"
#include "uilib/grid/GridTypes.h"

/// The part of a grid that scrolls its rows area, by pixels, with two scroll bars that are children of the grid.
class CZavuGridScrolling {
public:
    LONGLONG GetVertScrollPos() const { return m_Vert.position; }
    int GetHorzScrollPos() const { return static_cast<int>(m_Horz.position); }
    /// How much of the rows is seen at a time; 0 when all are.
    int GetVertPage() const { return m_Vert.page; }
    /// One of `CZavuScrollBar::VisualStyle`.
    void SetScrollBarsStyle(int style);
    int GetScrollBarsStyle() const { return m_nStyle; }

    /// Also brings the item at the selection's moving end into view sideways.
    virtual void EnsureVisible(CZavuGridRow* row, BOOL expandParents = FALSE);
    void EnsureColumnVisible(int column);
    /// As the bars do, with SB_LINEUP and the like.
    void ScrollVert(UINT code);
    void ScrollHorz(UINT code);
    void ScrollVertTo(LONGLONG position);
    void ScrollHorzTo(int position);

    virtual void OnBeforeVertScroll(LONGLONG position, LONGLONG former);
    virtual void OnBeforeHorzScroll(int position, int former);
    virtual void OnAfterVertScroll(LONGLONG position, LONGLONG former);
    virtual void OnAfterHorzScroll(int position, int former);

    // ---- among the parts of the grid ----

    void RecalcScrollBars();
    /// The width of the vertical bar and the height of the horizontal one; 0 for one that is not needed.
    CSize GetShownScrollBarSizes() const;
    void PlaceScrollBars(const CRect& vertical, const CRect& horizontal);
    void ScaleScrollPositions(double across, double down, CPoint anchor);
    /// Of the corner between the bars; CLR_NONE unless they have colours of their own.
    COLORREF GetScrollBarsFaceColor() const;

protected:
    explicit CZavuGridScrolling(CZavuGridCtrl& grid) : m_Grid(grid) {}
    ~CZavuGridScrolling() = default;

    void CreateScrollBars();
    /// Null while it has no window.
    CScrollBar* GetOwnScrollBar(int bar) const;
    void ResetScrolling();
    BOOL ScrollByWheel(UINT keys, int delta, CPoint screen);

private:
    struct Axis {
        /// So many pixels make one step of the bar, whose numbers have 32 bits.
        LONGLONG Unit() const { return total / (1 << 30) + 1; }
        LONGLONG Clamped(LONGLONG wanted, int step) const;
        LONGLONG PositionFor(UINT code, int line, int step);
        void UpdateBar();

        mutable CZavuScrollBar bar;
        LONGLONG position = 0;
        LONGLONG total = 0;
        int page = 0;
    };

    CSize GetAllowedBarSizes() const;
    int GetVertStep() const;
    LONGLONG FitVertPosition(LONGLONG position) const;
    void ShowSideways(const CRect& rect, int column);
    void RepaintFocusRect();

    CZavuGridCtrl& m_Grid;
    Axis m_Vert;
    Axis m_Horz;
    int m_nStyle = CZavuScrollBar::StyleSystem;
    double m_dblWheelFraction = 0;
};
