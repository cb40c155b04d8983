#pragma once

#include "uilib/planner/views/PlannerView.h"

/// What the views of a week and of a month share: whole days in cells that list their appointments, and a scroll bar
/// that steps through the weeks.
class CZavuPlannerViewWeeks : public CZavuPlannerView {
public:
    /// Always whole days.
    void SetSelection(const COleDateTime& anchor, const COleDateTime& end, BOOL redraw = TRUE) override;
    void SetDrawTimeFinish(BOOL draw) override;
    BOOL IsDrawTimeFinish() const override { return m_bDrawTimeFinish; }
    void SetDrawTimeAsIcons(BOOL draw) override;
    BOOL IsDrawTimeAsIcons() const override { return m_bDrawTimeAsIcons; }

    void AdjustAppointments() override;
    int HitTestArea(const CPoint& point) const override;
    /// Only at the left and the right, by whole days.
    BOOL CanCaptureAppointment(int hitTest) const override;
    BOOL OnVScroll(UINT code, UINT position, CScrollBar* bar) override;
    BOOL OnScroll(UINT, UINT, BOOL) override { return FALSE; }
    BOOL OnKeyDown(UINT key, UINT repeats, UINT flags) override;

protected:
    /// `weeksPerPage`: how far a page of the scroll bar goes.
    explicit CZavuPlannerViewWeeks(int weeksPerPage) : m_nWeeksPerPage(weeksPerPage) {}

    /// The weekday on which rows begin, from 0 for Sunday.
    virtual int FirstWeekday() const = 0;
    /// The day to which an arrow key leads from this one.
    virtual int NeighbourOf(int day, UINT arrow) const = 0;
    /// In the order in which they fill the cells.
    virtual CZavuAppointments Listed() const = 0;

    /// The rest of `OnActivate`, once the range is set.
    void ActivateWithSelection(CZavuPlannerManagerCtrl* planner, const CZavuPlannerView* former);
    void AdjustScrollSizes() override;
    /// One icon, in the cell's lower right corner.
    void AddUpDownRect(BYTE hidden, const CRect& box) override;
    void DrawLinesBetweenDays(CDC* dc);

    BOOL m_bDrawTimeFinish = TRUE;
    BOOL m_bDrawTimeAsIcons = FALSE;

private:
    void MoveSelection(int day, bool extend);

    int m_nWeeksPerPage;
};
