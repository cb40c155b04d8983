#pragma once

#include "platform/app/drawing/Dc.h"
#include "uilib/grid/GridTypes.h"
#include "uilib/grid/columns/GridColumnsItem.h"

/// The part of a grid that keeps its colours and paints its rows, through one buffer and only where it is needed.
class CZavuGridPainting {
public:
    // ---- colours ----

    const ZAVU_GRID_COLOR_DATA& GetColors() const { return m_Colors; }
    void SetColors(const ZAVU_GRID_COLOR_DATA& colors, BOOL redraw = TRUE);
    /// Makes the brushes of the colours that are set.
    virtual void InitColors();
    virtual void CleanUpColors();
    // Null for a colour that is left to the look.
    CBrush* GetBackgroundBrush() { return m_brBackground.m_hObject ? &m_brBackground : nullptr; }
    CBrush* GetGroupBrush() { return m_brGroup.m_hObject ? &m_brGroup : nullptr; }
    COLORREF GetHorizontalLineColor() const { return FirstColor(m_Colors.clrHorizontalLine, m_clrLines); }
    COLORREF GetVerticalLineColor() const { return FirstColor(m_Colors.clrVerticalLine, m_clrLines); }
    COLORREF GetSortedColumnColor() const { return m_clrSorted; }
    COLORREF GetGroupTextColor() const;
    COLORREF GetPreviewTextColor(BOOL selected) const { return selected ? CLR_NONE : m_Colors.clrPreviewText; }
    /// The column's own if it has pictures, else the library's.
    const CZavuGridDataStateIconSet& GetIconSet(int column) const;

    // ---- painting ----

    virtual void OnDraw(CDC* dc);
    virtual void OnFillBackground(CDC* dc, CRect rect);
    virtual void OnDrawList(CDC* dc);
    /// FALSE: the row lies below what is being painted.
    virtual BOOL OnDrawRow(CDC* dc, CZavuGridRow* row);
    virtual void OnFillLeftOffset(CDC* dc, CRect rect, BOOL drawBorder);
    /// Of a selected item; answers the colour of its text.
    virtual COLORREF OnFillItemBackground(CDC* dc, CRect rect);
    /// TRUE for the first row, the third and so on.
    virtual BOOL IsOddRow(CZavuGridItemID id) const { return id.m_nRow % 2 == 0; }
    virtual void OnDrawSelectionFrame(CDC* dc);
    virtual void OnFillTopArea(CDC* dc);
    virtual void OnFillBottomArea(CDC* dc);
    virtual BOOL IsPreviewRowEnabled() const { return FALSE; }
    virtual CRect GetPreviewTextMargins(const CZavuGridRow* row) const;

    /// Like `DrawText`, but shows whole lines only and keeps the start of a long text in view. TRUE: the text was cut.
    BOOL DoDrawText(CDC* dc, const CString& text, CRect rect, UINT format, const CRect* clip = nullptr,
                    BOOL measureOnly = FALSE) const;

    // ---- among the parts of the grid ----

    /// Value, borders and button, clipped to the item.
    void DrawItem(CDC* dc, CZavuGridItem& item, const CRect& rect, const CRect& clip) const;
    /// The part of the rows area that is being painted.
    const CRect& GetPaintedArea() const { return m_rectPainted; }
    bool NeedsPainting(const CRect& rect) const;
    /// The row above has no line under it left of this.
    int GetOpenLineRight() const { return m_nOpenLineRight; }

    /// With the lines around it.
    void InvalidateArea(CRect rect);
    /// From the row header to the right edge.
    void InvalidateRowArea(const CRect& rect);
    void UpdateUnlessDeferred();
    /// Set while input is handled that changes several things: they are painted together afterwards.
    bool m_bUpdateDeferred = false;

protected:
    explicit CZavuGridPainting(CZavuGridCtrl& grid) : m_Grid(grid) {}
    ~CZavuGridPainting() = default;

    void LoadDefaultIconSet();
    void SetGroupFillColor(COLORREF color) { m_Colors.groupRows.clrFill = color; }

private:
    void FillCorner(CDC* dc) const;
    void DrawRowsArea(CDC* dc);
    void DrawColumnLines(CDC* dc) const;
    void FillNameBand(CDC* dc, const CZavuGridRow& row, const CRect& band, bool underlined);
    void DrawRowLines(CDC* dc, const CRect& rect, int left) const;
    bool HasRowMarker(const CZavuGridRow& row) const;
    /// Where the row's line along its bottom begins; left of everything when no other row has to continue it.
    int GetLineStart(const CZavuGridRow* row) const;

    CZavuGridCtrl& m_Grid;
    ZAVU_GRID_COLOR_DATA m_Colors;
    CBrush m_brBackground;
    CBrush m_brGroup;
    COLORREF m_clrLines = CLR_NONE;
    COLORREF m_clrSorted = CLR_NONE;
    COLORREF m_clrLeftOffset = CLR_NONE;
    CZavuGridDataStateIconSet m_DefaultIconSet;

    const CDC* m_pTargetDC = nullptr;  ///< while painting: what the buffer is copied to
    CRect m_rectPainted;
    int m_nOpenLineRight = 0;
};
