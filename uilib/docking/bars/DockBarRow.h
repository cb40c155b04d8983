#pragma once

#include <memory>

#include "uilib/docking/DockTypes.h"
#include "uilib/docking/WindowList.h"

class CZavuControlBar;
class CZavuDockBar;
class CZavuRowLayout;

/// One row of a dock bar. It keeps its bars in order and apart by moving and shrinking them; it never wraps.
///
/// A length runs along the row, a thickness across it. Only visible bars count, unless `m_bCountHiddenBars` is set.
class CZavuDockBarRow : public CObject, public std::enable_shared_from_this<CZavuDockBarRow> {
    DECLARE_DYNAMIC(CZavuDockBarRow)

public:
    using BarList = CZavuWindowList<CZavuControlBar>;

    CZavuDockBarRow(CZavuDockBar* dockBar, int offset, int thickness);
    ~CZavuDockBarRow() override;
    /// A row that answers FALSE is deleted at once.
    virtual BOOL Create() { return TRUE; }

    // ---- what it is like ----

    int GetOffset() const { return m_nOffset; }
    int GetThickness() const { return m_nThickness; }
    bool IsHorizontal() const { return (m_dwAlignment & CBRS_ORIENT_HORZ) != 0; }
    /// On the screen.
    void GetWindowRect(CRect& rect) const;
    /// In the dock bar's client coordinates, as if it were the first row.
    void GetClientRect(CRect& rect) const;
    const BarList& GetBars() const { return m_bars; }
    virtual BOOL IsEmpty() const { return m_bars.IsEmpty(); }
    virtual BOOL IsVisible() const { return m_bVisible; }
    virtual int GetBarCount() const;
    /// One of its bars wants no neighbours.
    virtual BOOL IsExclusiveRow() const;
    /// Negative when the bars, or the sizes that they ask for, do not fit.
    virtual int GetAvailableLength(BOOL useFixedRects = FALSE) const;
    virtual void GetAvailableSpaceRect(CRect& rect) const;
    /// With the margin.
    int GetMaxBarThickness(BOOL visibleOnly = TRUE) const;
    virtual CSize CalcFixedLayout(BOOL stretch, BOOL horizontal);

    // ---- its bars ----

    /// At a rectangle of the screen; without one at the start, or behind the last bar.
    virtual void AddControlBar(CZavuControlBar* bar, int method, const RECT* rect = nullptr, BOOL afterLast = FALSE);
    /// Takes a bar that comes from another row.
    virtual void MoveControlBar(CZavuControlBar* bar, int method);
    /// Enters the bar by where its window is.
    virtual void InsertControlBar(CZavuControlBar* bar);
    /// FALSE: it is not here. The row is deleted with its last bar.
    virtual BOOL RemoveControlBar(CZavuControlBar* bar);
    virtual BOOL ReplaceControlBar(CZavuControlBar* former, CZavuControlBar* bar);
    /// Appends the bars from the first of the bar's group to its last.
    void GetGroupBars(const CZavuControlBar* bar, BarList& group) const;

    virtual BOOL ShowControlBar(CZavuControlBar* bar, BOOL show, BOOL delay = FALSE);
    virtual void UpdateVisibleState(BOOL delay);
    virtual void ShowDockBarRow(BOOL show, BOOL delay);

    // ---- for the dock bar ----

    /// Answers the change.
    virtual int ChangeThickness(int delta);
    virtual void OffsetRow(int delta);
    /// The dock bar is about to get this client rectangle. `edge` is the WMSZ_ code of the side that moves, or -1.
    virtual void RepositionBars(const CRect& client, int edge, BOOL grows, int amount);
    /// The dock bar keeps its size.
    void RelayoutBars();
    virtual void OnResizeControlBar(CZavuBaseControlBar*) {}

    // ---- moving bars along ----

    /// By a distance on the screen. FALSE: there is no room that way.
    BOOL MoveBarBy(CZavuControlBar* bar, int dx, int dy, BOOL swapAllowed, HDWP& batch);
    /// Resolves overlaps; the given bar keeps its place if it can.
    virtual void ShiftControlBars(CZavuControlBar* bar);
    void ExpandStretchedBars();
    /// With `restore` the bars go back to their preferred places; without, they come to prefer where they are.
    void SyncFixedRects(BOOL restore = FALSE, CZavuControlBar* skipped = nullptr);
    /// Where its bars are now, the user wants them.
    void KeepPlaces();
    void AlignBarToRow(CZavuControlBar* bar, int position);
    /// Bars of one group overlap.
    virtual void ArrangeBarsSideBySide(int start, int gap);
    void RedrawBars();

    /// Between a bar that is added behind the last one and that one.
    static inline int m_nBarGap = 0;

    bool m_bCountHiddenBars = false;
    int m_nMargin = 0;            ///< more thickness for a row that shows something
    bool m_bMarginFirst = false;  ///< the margin lies above, or left of, the bars

private:
    bool Counts(const CZavuControlBar* bar) const;
    std::vector<CZavuControlBar*> GetCountedBars() const;
    int LengthOf(CSize size) const { return IsHorizontal() ? size.cx : size.cy; }
    int ThicknessOf(CSize size) const { return IsHorizontal() ? size.cy : size.cx; }
    int StartOf(const CRect& rect) const { return IsHorizontal() ? rect.left : rect.top; }
    CPoint PointAt(int along, int across) const {
        return IsHorizontal() ? CPoint(along, across) : CPoint(across, along);
    }
    int GetLength() const;
    /// The same place across, at another stretch of the row.
    CRect WithSpan(CRect rect, int start, int length) const;
    /// Lets `change` work on the counted bars as plain spans, then moves the windows that it has changed.
    template <class Change>
    void Rearrange(Change change, const CZavuControlBar* chosen = nullptr, HDWP* batch = nullptr);

    CZavuDockBar* const m_pDockBar;
    const DWORD m_dwAlignment;
    int m_nOffset;
    int m_nThickness;
    bool m_bVisible = true;
    BarList m_bars;
};
