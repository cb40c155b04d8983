#pragma once

#include "uilib/planner/views/PlannerView.h"

/// One or several days as columns: their captions, a strip for long appointments, and below it rows of time beside a
/// ruler.
class CZavuPlannerViewDay : public CZavuPlannerView {
    DECLARE_DYNCREATE(CZavuPlannerViewDay)

public:
    CZavuPlannerViewDay() = default;

    /// One day, with its first working row selected.
    void OnActivate(CZavuPlannerManagerCtrl* planner, const CZavuPlannerView* former) override;
    void OnDeactivate(CZavuPlannerManagerCtrl* planner) override;

    // ---- dates ----

    /// One day towards the view's own current date, if that is not shown.
    COleDateTime CalculateDateStart(const COleDateTime& date) const override;
    /// The date becomes the first of as many days as before.
    void SetDate(const COleDateTime& date) override;
    void SetDateInterval(const COleDateTime& start, const COleDateTime& end) override;
    virtual COleDateTime GetNextDateStart() const;
    virtual COleDateTime GetPrevDateStart() const;
    /// Always whole rows: from the first second of one to the last of another.
    void SetSelection(const COleDateTime& anchor, const COleDateTime& end, BOOL redraw = TRUE) override;
    COleDateTimeSpan GetMinimumSpan() const override;

    // ---- the planner's settings, while the view is its current one ----

    int GetTimeScale() const;
    int GetFirstViewHour() const;
    int GetLastViewHour() const;
    int GetViewHours() const { return GetLastViewHour() - GetFirstViewHour() + 1; }
    int GetWorkHourStart(BOOL own = FALSE) const;
    int GetWorkMinuteStart(BOOL own = FALSE) const;
    int GetWorkHourEnd(BOOL own = FALSE) const;
    int GetWorkMinuteEnd(BOOL own = FALSE) const;
    int GetFirstWorkingHour() const;
    int GetFirstWorkingMinute() const;
    int GetLastWorkingHour() const;
    int GetLastWorkingMinute() const;
    BOOL IsDrawAppointmentShadow() const override { return TRUE; }
    BOOL IsHeaderScrollingEnabled() const override { return TRUE; }

    // ---- places ----

    /// It lays all out anew when the strip needs another number of rows.
    void AdjustAppointments() override;
    /// Counted from midnight.
    int GetFirstVisibleRow() const;
    /// The row of the date's time.
    CRect GetDayRect(const COleDateTime& date) const override;
    CRect GetAppointmentsRect() const override;
    BOOL EnsureVisible(const CZavuAppointment* appointment, BOOL partialOK) override;
    int HitTest(const CPoint& point) const override;
    int HitTestArea(const CPoint& point) const override;
    CZavuAppointment* GetAppointmentFromPoint(const CPoint& point) const override;
    /// The time at which the row begins; above the rows, the start of the day.
    COleDateTime GetDateFromPoint(const CPoint& point) const override;

    // ---- drawing and input ----

    void OnPaint(CDC* dc, const CRect& client) override;
    void OnDrawAppointment(CDC* dc, CZavuAppointment* appointment, CZavuAppointmentDrawStructEx* piece) override;
    CString GetAccName() const override { return u"Day View"; }

    BOOL OnLButtonDown(UINT flags, CPoint point) override;
    BOOL OnMouseMove(UINT flags, CPoint point) override;
    BOOL OnKeyDown(UINT key, UINT repeats, UINT flags) override;
    BOOL OnVScroll(UINT code, UINT position, CScrollBar* bar) override;
    DROPEFFECT OnDragScroll(DWORD, CPoint) override { return DROPEFFECT_SCROLL; }
    void EditAppointment(CZavuAppointment* appointment) override;
    void ShowNearestHidden(const CPoint& icon, bool isAbove) override;

    /// The ruler has a mark of the present time.
    BOOL IsCurrentTimeVisible() const;

protected:
    /// A column of the grid: a day, or one resource's part of it.
    struct Lane {
        int day;
        CRect rect;  ///< empty until the days are laid out
        UINT resource;
        bool isShared;  ///< it shows the appointments of all resources
        bool holdsSelection;
        int workStart;  ///< in minutes, as the next
        int workEnd;
    };
    /// From left to right.
    virtual std::vector<Lane> GetLanes() const;
    virtual int HeaderRows() const { return 1; }

    /// The rest of `OnActivate`, once the range is set.
    void ActivateOnWorkingRow(CZavuPlannerManagerCtrl* planner);
    int MinutesPerRow() const { return GetTimeScaleMinutes(GetTimeScale()); }
    CRect StripRect() const;
    /// A lane cut to the row of the date's time.
    CRect RowRect(const CRect& lane, const COleDateTime& date) const;
    bool IsWholeDaySelected(int day) const;

    void AdjustLayoutRect(CDC* dc, const CRect& client) override;
    void AdjustScrollSizes() override;
    void AdjustRects() override;
    void GetCaptionFormatStrings(CStringArray& formats) const override;
    void CheckVisibleAppointments(const COleDateTime& date, const CRect& area, BOOL fullVisible) override;
    void ClearVisibleUpDownIcons() override;
    void CheckVisibleUpDownIcons(BOOL fullVisible) override;
    void AddUpDownRect(BYTE hidden, const CRect& day) override;
    virtual void AddHeaderUpDownRect(BYTE hidden, const CRect& day);

    void OnDrawClient(CDC* dc, const CRect& rect) override;
    /// With an area in the rows the short ones, else the long ones; those that are selected lie on top.
    BYTE OnDrawAppointments(CDC* dc, const CRect& area, const COleDateTime& date) override;
    void OnDrawUpDownIcons(CDC* dc) override;
    /// All rows of captions.
    virtual void DrawCaptions(CDC* dc, const CRect& rect) { OnDrawDayCaptions(dc, rect); }
    virtual void OnDrawDayCaptions(CDC* dc, const CRect& rect);
    virtual void OnDrawAllDayArea(CDC* dc, const CRect& rect);
    virtual void OnDrawTimeLine(CDC* dc, const CRect& rect);
    virtual void OnDrawTimeBar(CDC* dc, const CRect& rect, BOOL drawTimeLine);
    /// At the left of the days, the time that long appointments take.
    virtual void OnDrawAppointmentsDuration(CDC* dc);

    Spot SpotAt(CPoint point) const override;
    void RedrawClock() override;
    /// In the strip it becomes all-day, in the rows short; either way without a length.
    void AdaptDragged(std::span<const std::unique_ptr<CZavuAppointment>> dragged) const override;

    CRect m_rectTimeBar;
    int m_nHeaderHeight = 0;
    int m_nHeaderAllDayHeight = 0;
    std::vector<CRect> m_arHeaderUpRects;
    std::vector<CRect> m_arHeaderDownRects;

private:
    /// The two ends of the selection, each as the start of its row.
    struct Ends {
        COleDateTime anchor;
        COleDateTime moving;
    };

    int RowsPerHour() const;
    int RowCount() const { return GetViewHours() * RowsPerHour(); }
    COleDateTime RowStart(const COleDateTime& date) const;
    /// With its top at midnight, however the rows are scrolled.
    CRect FromMidnight(CRect lane) const;
    static CZavuAppointments InLane(CZavuAppointments appointments, const Lane& lane);
    int CountStripRows() const;
    void AddIcons(BYTE hidden, CRect area, std::vector<CRect>& up, std::vector<CRect>& down) const;

    void DrawRows(CDC* dc, const Lane& lane);
    /// The mark of the present time makes way for the letters: struck through, they could not be read.
    void DrawInRuler(CDC* dc, const CString& text, CRect rect, UINT format);
    void DrawHourLabel(CDC* dc, const CRect& cell, int hour, bool showsMinutes, bool namesHalfOfDay, CFont& largeFont);

    void SelectDays(const COleDateTime& anchor, const COleDateTime& day);
    COleDateTime AfterPageKey(bool isUp, const COleDateTime& from);
    COleDateTime AfterHomeOrEnd(bool isHome, const COleDateTime& day) const;
    Ends AfterSideKey(bool isLeft, bool extend, Ends ends) const;
    Ends AfterVerticalKey(bool isUp, bool extend, Ends ends) const;
    int DaysPerPage(bool isBack) const;
    void ShowMovedSelection(const Ends& ends);
    enum class Edge { Nearest, Top, Bottom };
    /// A row that is out of view comes to the edge.
    void ScrollRowIntoView(const COleDateTime& date, Edge edge = Edge::Nearest);
    /// Of an appointment. TRUE if it is in view already, or was scrolled there.
    BOOL ScrollIntoView(const CRect& piece, bool isInStrip);

    int m_nStripRows = 0;  ///< that the layout has made room for
};
