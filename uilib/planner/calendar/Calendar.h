#pragma once

#include <array>
#include <optional>

#include "platform/app/core/WndItems.h"
#include "platform/base/objects/Array.h"
#include "platform/base/objects/Map.h"
#include "platform/controls/common/Scrolling.h"
#include "platform/windows/input/MousePress.h"
#include "uilib/controls/buttons/Button.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/Wnd.h"
#include "uilib/planner/calendar/CalendarOwner.h"
#include "uilib/themes/LookRecords.h"

/// To the calendar's owner. lParam: the window of the calendar, or of the bar that holds it.
inline const UINT ROVA_CALENDAR_ON_SELCHANGED = ::RegisterWindowMessage(u"ROVA_CALENDAR_ON_SELCHANGED");

/// Shows as many whole months as fit, and lets the user pick a day, or with multiple selection days, ranges and weeks.
/// A date of 0.0 stands for none. Everything may be set before the window is there.
class CZavuCalendar : public CWnd, public CZavuWindowAnswers, public CZavuStyleSource, private WndItems {
    DECLARE_DYNAMIC(CZavuCalendar)

public:
    static constexpr int kCells = 42;
    static constexpr UINT kTodayButtonId = 101;
    static constexpr UINT_PTR kClockTimer = 2;

    CZavuCalendar();
    ~CZavuCalendar() override;
    void OnGone() override;

    /// With WS_POPUP the calendar sizes itself, takes the focus and deletes its object with its window; a `parent` that
    /// is a CZavuCalendarOwner gets it placed below, and is told the outcome.
    virtual BOOL Create(DWORD style, const RECT& rect, CWnd* parent, UINT id);

    // ---- options ----

    void EnableTodayButton(BOOL enable = TRUE);
    void EnableWeekNumbers(BOOL enable = TRUE);
    BOOL IsWeekNumbers() const { return m_bWeekNumbers; }
    /// `maxSelected` is kept for the program and limits nothing. With `wholeWeeks`, drags over more than a week snap.
    void EnableMultipleSelection(BOOL enable = TRUE, int maxSelected = -1, BOOL wholeWeeks = FALSE);
    BOOL IsMultipleSelection() const { return m_bMultipleSelection; }
    int GetMaxSelectedDates() const { return m_nMaxSelected; }
    /// 0 is Sunday.
    void SetFirstDayOfWeek(int weekday);
    int GetFirstDayOfWeek() const { return m_nFirstWeekday; }
    void SetMinDate(const COleDateTime& date);
    /// A date without a time excludes that day.
    void SetMaxDate(const COleDateTime& date);
    COleDateTime GetMinDate() const { return m_dtMin; }
    COleDateTime GetMaxDate() const { return m_dtMax; }
    /// One month, stretched over the window.
    void EnableFillMode(BOOL enable = TRUE);
    void EnableGradientCaption(BOOL enable = TRUE);
    void EnableVisualManagerStyle(BOOL enable = TRUE);
    BOOL IsVisualManagerStyle() const override { return m_bVisualManagerStyle; }
    /// Months and days are named in the run-time locale as the program has set it, not in the user's.
    BOOL m_bKeepLocale = FALSE;

    /// These days are bold; those that are not shown now are dropped.
    void SetMarkedDates(const CArray<DATE>& days, BOOL redraw = TRUE);
    BOOL IsDateMarked(int year, int month, int day) const;
    /// CLR_NONE is the usual colour.
    void SetDateColor(const COleDateTime& date, COLORREF color);
    COLORREF GetDateColor(const COleDateTime& date) const;

    // ---- the selection ----

    /// Brings the day into view. Days outside the limits are ignored.
    void SelectDate(const COleDateTime& date, BOOL add = FALSE, BOOL notify = TRUE, BOOL redraw = TRUE);
    void SetDate(const COleDateTime& date) { SelectDate(date); }
    /// Of several, the one selected first.
    COleDateTime GetDate() const;
    void UnselectDate(const COleDateTime& date, BOOL notify = TRUE, BOOL redraw = TRUE);
    void ClearSelectedDates(BOOL notify = TRUE, BOOL redraw = TRUE);
    /// Only with multiple selection. Brings the first into view.
    void SetSelectedDates(const CList<DATE>& days, BOOL notify = TRUE, BOOL redraw = TRUE);
    /// Appends to the list.
    void GetSelectedDates(CList<DATE>& days) const;
    BOOL IsDateSelected(const COleDateTime& date) const;
    /// Days that would pass a limit stop at it.
    void ShiftSelection(const COleDateTimeSpan& span);
    void RedrawDate(const COleDateTime& date);

    // ---- navigation; the selection comes along ----

    void GoToPrevMonth();
    void GoToNextMonth();
    /// Positive steps go back, as the wheel does.
    void ScrollMonths(int steps);
    /// Makes it the first month shown, as far as the limits allow.
    void GoToMonth(int year, int month);
    COleDateTime GetFirstShownDate() const { return m_dtFirstShown; }
    COleDateTime GetLastShownDate() const { return m_dtLastShown; }

    // ---- places; months are counted from the first one shown ----

    void RecalcLayout(BOOL redraw = TRUE);
    /// Of a window that shows one month, with its button.
    CSize CalcWindowSize();
    int GetMonthCount() const { return m_nMonths; }
    COleDateTime GetMonthDate(int index) const;
    /// -1 when it is not shown.
    int GetMonthIndex(int year, int month) const;
    BOOL GetMonthRect(int index, CRect& rect) const;
    /// Answers the month's index.
    int GetMonthRectByMonth(int year, int month, CRect& rect) const;
    /// Cells that show no day are empty. `prevMonthDays`: the length of the month before the first one shown, else 0.
    void GetDayRects(int index, CRect rects[kCells], int& firstColumn, int& prevMonthDays) const;
    BOOL GetDayRect(int year, int month, int day, CRect& rect) const;
    CRect GetPrevArrowRect() const { return m_rectPrev; }
    CRect GetNextArrowRect() const { return m_rectNext; }

    /// `neighbour` becomes -1 or 1 for a grey day of the month before or after, else 0.
    COleDateTime HitTestDay(CPoint point, int& neighbour, CRect* cell = nullptr) const;
    /// Grey days do not count.
    COleDateTime HitTestMonthDay(CPoint point) const;
    /// The first day of the row.
    COleDateTime HitTestWeek(CPoint point, BOOL numberOnly) const;
    /// The month whose title, without the arrows, is there; or -1.
    int HitTestMonthCaption(CPoint point, CRect& rect) const;

    COleDateTime GetWeekStart(const COleDateTime& date) const;
    static int GetMaxMonthDay(int month, int year);
    static COleDateTime GetDateOnly(const COleDateTime& date);

    // ---- drawing ----

    /// Answers the former font.
    CFont* SelectFont(CDC* dc, BOOL bold = FALSE);
    virtual void OnDraw(CDC* dc);
    virtual void OnDrawMonth(CDC* dc, const CRect& rect, int index);

    // ---- a planner; `CZavuPlannerManagerCtrl::SetCalendar` makes the link ----

    /// The client before is told that it is unlinked.
    void SetClient(CZavuCalendarClient* client);
    virtual DROPEFFECT OnDragEnter(COleDataObject* data, DWORD keyState, CPoint point);
    virtual DROPEFFECT OnDragOver(COleDataObject* data, DWORD keyState, CPoint point);
    virtual void OnDragLeave();
    virtual BOOL OnDrop(COleDataObject* data, DROPEFFECT effect, CPoint point);

    // ---- screen readers: its value is its date ----

    HRESULT get_accName(VARIANT child, BSTR* name) override;
    HRESULT get_accValue(VARIANT child, BSTR* value) override;

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    virtual void OnSelectionChanged();
    void PostNcDestroy() override;

    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnNcCalcSize(BOOL validRects, NCCALCSIZE_PARAMS* params);
    void OnNcPaint();
    void OnSize(UINT type, int width, int height);
    void OnEnable(BOOL enable);
    LRESULT OnSetFont(WPARAM font, LPARAM redraw);
    LRESULT OnGetFont(WPARAM, LPARAM);
    LRESULT OnSetVisualManagerMode(WPARAM enable, LPARAM);
    /// Controls in it take their ground from here.
    BOOL OnEraseBkgnd(CDC* dc);
    void OnPaint();
    LRESULT OnPrintClient(WPARAM dc, LPARAM flags);
    LRESULT OnPrint(WPARAM dc, LPARAM flags);
    BOOL OnSetCursor(CWnd* window, UINT hitTest, UINT message);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    void OnTimer(UINT_PTR id);
    void OnTimeChange();
    BOOL OnMouseWheel(UINT flags, short delta, CPoint point);
    void OnCancelMode();
    void OnCaptureChanged(CWnd* next);
    void OnKillFocus(CWnd* next);
    void OnToday();
    LRESULT OnGetObject(WPARAM, LPARAM objectId);
    DECLARE_MESSAGE_MAP()

private:
    using CWnd::Create;
    HWND GetAnsweringWindow() const override { return m_hWnd; }

    // Screen readers find all days of the months that are shown.
    int ItemCount() const override;
    controls::AccessibleItem DescribeItem(int item) override;
    void FocusItem(int item) override { SelectDate(DateOfItem(item)); }
    void ActOnItem(int item) override;
    COleDateTime DateOfItem(int item) const;

    /// Between a month and the edge, in fill mode and in a pop-up.
    static int GetGap() { return GlobalData().Scale(2); }

    // Days and months below are numbers as in Dates.h.
    struct DayRange {
        int first;
        int last;
    };
    struct Drag {
        int anchor;
        int end;
        bool byWeeks;
        std::vector<DATE> former;  ///< the days that its press has unselected
    };
    struct HeldArrow {
        int direction;
        int steps = 0;
    };

    int PlaceTodayButton(CDC& dc, const CRect& client);
    void MeasureMonth(CDC& dc, const CRect& client);
    void NameDays();
    void PlacePopup();
    bool IsShown(const COleDateTime& date) const { return date >= m_dtFirstShown && date <= m_dtLastShown; }
    bool IsWithinLimits(int month) const;
    /// The limits may have a time of day; their days are allowed all the same.
    bool IsAllowed(const COleDateTime& day) const;
    int CaptionHeight() const { return m_sizeCell.cy + m_sizeMargin.cy; }
    CRect RectOfMonth(int month) const;
    int FirstWeekNumber(int month) const;
    void RedrawNow(const CRect* rect = nullptr);

    void ReadColors();
    int DrawCaption(CDC* dc, const CRect& rect, int month) const;
    int DrawDays(CDC* dc, int index);
    void DrawWeekNumbers(CDC* dc, CRect row, int month, int rows) const;
    UINT DayFormat() const;
    void ShowDropFrame(const CRect& cell);

    void Navigate(int month);
    void MoveSelectionIntoView();
    void PressArrow(int direction);
    void PressDay(UINT flags, CPoint point);
    /// Not set: none that this drag could take.
    COleDateTime DayUnder(CPoint point, const Drag& drag) const;
    DayRange DraggedDays(const Drag& drag) const;
    void CommitDrag(const Drag& drag, bool toggle);
    /// A single day was chosen. The calendar may be gone afterwards.
    void TellChosen(const COleDateTime& day);
    void EndTracking();
    void CancelTracking();
    void CloseAsPopup(const COleDateTime& date);
    bool TakePopupKey(WPARAM key);

    // Options.
    bool m_bTodayButton = false;
    bool m_bWeekNumbers = false;
    bool m_bMultipleSelection = false;
    bool m_bWeekSelection = false;
    bool m_bFillMode = false;
    bool m_bGradientCaption = false;
    bool m_bVisualManagerStyle = false;
    bool m_bAutoDelete = false;
    int m_nMaxSelected = -1;
    int m_nFirstWeekday = 0;
    COleDateTime m_dtMin;
    COleDateTime m_dtMax;

    // What is shown.
    CMap<DATE, DATE, bool, bool> m_Selected;
    CMap<int, int, bool, bool> m_Marked;
    CMap<int, int, COLORREF, COLORREF> m_DayColors;
    int m_nToday;
    void ShowMonthOf(const COleDateTime& date);
    int m_nFirstMonth;
    COleDateTime m_dtFirstShown;
    COleDateTime m_dtLastShown;
    std::array<CString, 7> m_DayNames;
    ZAVU_CALENDAR_COLORS m_Colors;
    HFONT m_hFont = nullptr;
    CFont m_fontBold;
    CZavuButton m_btnToday;

    // The layout.
    CSize m_sizeMargin;
    CSize m_sizeCell;
    CSize m_sizeMonth;
    int m_nWeekColumnWidth = 0;
    int m_nRightMargin = 0;
    int m_nColumns = 0;
    int m_nMonths = 0;
    CRect m_rectMonths;
    CRect m_rectPrev;
    CRect m_rectNext;

    // Input.
    std::optional<Drag> m_Drag;
    MousePress<int> m_press;
    std::optional<HeldArrow> m_HeldArrow;
    controls::WheelSteps m_Wheel;
    bool m_bSelectionChanged = false;
    HWND m_hwndPopupOwner = nullptr;
    CZavuWeakPtr<CWnd> m_pMonthList;  ///< deletes itself
    bool m_bOpeningMonthList = false;
    CZavuCalendarClient* m_pClient = nullptr;
    CRect m_rectDropFrame;
};
