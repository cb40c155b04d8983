#pragma once

#include "uilib/planner/views/PlannerViewDay.h"

/// Days of which each is split into a column for every resource of the planner's storage. The selection belongs to the
/// current resource.
class CZavuPlannerViewMulti : public CZavuPlannerViewDay {
    DECLARE_DYNCREATE(CZavuPlannerViewMulti)

public:
    CZavuPlannerViewMulti() = default;

    UINT GetCurrentResourceID() const override { return m_nCurrentResourceID; }
    BOOL SetCurrentResourceID(UINT id, BOOL redraw = TRUE, BOOL notify = FALSE) override;
    BOOL UpdateResources() override;
    /// -1 for one that is not shown.
    int GetResourceIndex(UINT id) const;

    /// In the current resource's column.
    CRect GetDayRect(const COleDateTime& date) const override;
    int HitTestArea(const CPoint& point) const override;
    /// On the captions of the days, the current one.
    UINT GetResourceFromPoint(const CPoint& point) const override;
    void AddToolTips() override;
    CString GetToolTipText(const CPoint& point) const override;
    CString GetAccName() const override;
    CString GetAccValueOf(const CZavuAppointment& appointment) const override;
    /// Left and Right go from column to column, and on to the next day.
    BOOL OnKeyDown(UINT key, UINT repeats, UINT flags) override;

protected:
    struct XResource {
        UINT nResourceID = 0;
        CString strDescription;
        COleDateTime dtWorkStart;
        COleDateTime dtWorkEnd;

        bool operator==(const XResource&) const = default;
    };

    std::vector<Lane> GetLanes() const override;
    int HeaderRows() const override { return 2; }
    void AdjustLayoutRect(CDC* dc, const CRect& client) override;
    void AdjustCaptionFormat(CDC* dc) override;
    void DrawCaptions(CDC* dc, const CRect& rect) override;
    virtual void OnDrawResourceCaptions(CDC* dc, const CRect& rect);

    UINT m_nCurrentResourceID = 0;
    std::vector<XResource> m_arResources;

private:
    /// Empty for one that is not shown.
    CString DescriptionOf(UINT id) const;
    CString BehindDescription(UINT resource, const CString& text) const;
    bool IsCaptionCut(UINT id) const;

    std::vector<UINT> m_CutCaptions;
};
