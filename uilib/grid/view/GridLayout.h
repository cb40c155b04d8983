#pragma once

#include "platform/base/Geometry.h"
#include "uilib/grid/GridTypes.h"

/// The part of a grid that divides its window, or a page, into bands: group-by box, header, filter bar, row header and
/// the rows area. While the grid prints, its rectangles and device heights are the page's.
class CZavuGridLayout {
public:
    /// Filters, measures and places everything, and paints it. The rows are sorted and grouped if that is pending.
    virtual void AdjustLayout();
    /// Soon, and once for any number of calls.
    void PostAdjustLayout();
    /// One that was only posted, at once: before what needs the rows in their places, and the user in his.
    void FinishLayout();
    /// After a change that cannot have changed what the filters say.
    void AdjustLayoutKeepingFilter();
    void AdjustLayoutAfterExpanding();
    bool IsLayoutRunning() const { return m_bRunning; }
    virtual void OnUpdateHeader() {}
    virtual void OnPosSizeChanged() {}

    // ---- heights and offsets, in pixels of the screen ----

    virtual void SetRowHeight();
    virtual int GetRowHeight() const { return m_Screen.rowHeight; }
    /// The height of one line, which is also the least width of a column.
    virtual int GetBaseRowHeight(int column = -1) const;
    /// The indent of a level of groups.
    virtual int GetLargeRowHeight() const { return m_Screen.rowHeight; }
    /// The room left of the tree column's items for the expand box or the marker of the current row.
    virtual int GetHierarchyLevelOffset() const;
    /// The room for the indents of groups.
    virtual int GetExtraHierarchyOffset() const;
    int GetHierarchyOffset() const { return GetExtraHierarchyOffset() + GetHierarchyLevelOffset(); }
    virtual int CalcRowHeaderWidth();
    BOOL HasExtraRowLines() const;

    // ---- the same on the device ----

    int GetDeviceRowHeight() const { return Current().rowHeight; }
    /// Of rows that allow sub-rows.
    int GetDeviceLargeRowHeight() const { return Current().largeRowHeight; }
    int GetButtonWidth() const { return Current().rowHeight; }
    int GetGroupByBoxHeight() const { return Current().groupByBoxHeight; }

    const CRect& GetHeaderRect() const { return Current().header; }
    const CRect& GetFilterBarRect() const { return Current().filterBar; }
    const CRect& GetRowHeaderRect() const { return Current().rowHeader; }
    const CRect& GetSelectAllAreaRect() const { return Current().selectAll; }
    const CRect& GetListRect() const { return Current().list; }
    CRect GetGroupByBoxRect() const;
    CRect GetTopAreaRect() const;
    CRect GetBottomAreaRect() const;

    // Each finds its band in the area, from the bands before it. `dc` is the printer's, or null.
    virtual CRect OnGetGroupByBoxRect(CDC* dc, const CRect& area);
    virtual CRect OnGetHeaderRect(CDC* dc, const CRect& area);
    virtual CRect OnGetFilterBarRect(CDC* dc, const CRect& area);
    virtual CRect OnGetRowHeaderRect(CDC* dc, const CRect& area);
    virtual CRect OnGetSelectAllAreaRect(CDC* dc, const CRect& area);
    virtual CRect OnGetListRect(CDC* dc, const CRect& area);

    // ---- among the parts of the grid ----

    void DivideArea(CDC* dc, const CRect& area);
    void UsePageLayout(bool use) { m_pCurrent = use ? &m_Page : &m_Screen; }
    void ResetPageLayout() { m_Page = {}; }

protected:
    explicit CZavuGridLayout(CZavuGridCtrl& grid) : m_Grid(grid) {}
    ~CZavuGridLayout() = default;

    void SetDeviceLargeRowHeight(int height) { m_pCurrent->largeRowHeight = height; }
    void ResetLayout();
    void RunPostedLayout();

private:
    struct Bands {
        int rowHeight = 0;
        int largeRowHeight = 0;
        int groupByBoxHeight = 0;
        CRect header;
        CRect filterBar;
        CRect rowHeader;
        CRect selectAll;
        CRect list;
    };

    void LayOut();
    const Bands& Current() const { return *m_pCurrent; }
    int GetRowHeaderWidth() const;
    /// Everything below the header and the filter bar.
    CRect GetRowsBand(const CRect& area) const;
    void MakeRoomForScrollBars(const CRect& client);

    CZavuGridCtrl& m_Grid;
    Bands m_Screen;
    Bands m_Page;
    Bands* m_pCurrent = &m_Screen;
    bool m_bRunning = false;
    bool m_bPosted = false;
    bool m_bKeepFilter = false;
    bool m_bExpanding = false;
};
