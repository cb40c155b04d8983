#pragma once

#include <array>

#include "platform/app/frames/MiniFrameWnd.h"
#include "platform/windows/input/MousePress.h"

class CZavuCalendar;

/// Seven months in a list that opens when the mouse is pressed on a calendar's caption. It scrolls while the mouse is
/// above or below it; releasing the button chooses. The object is deleted with its window.
class CZavuMonthPickerWnd : public CMiniFrameWnd {
public:
    /// The calendar closes the list before it goes away itself.
    CZavuMonthPickerWnd(CZavuCalendar* calendar, int monthIndex);

    /// Centred on a point of the screen.
    virtual BOOL Create(CPoint center);
    /// With `limit`, not past the calendar's minimum or maximum date.
    void ScrollUp(BOOL limit = TRUE);
    void ScrollDown(BOOL limit = TRUE);

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    int OnCreate(LPCREATESTRUCT create);
    void OnPaint();
    void OnMouseMove(UINT flags, CPoint point);
    void OnTimer(UINT_PTR id);
    void OnLButtonUp(UINT flags, CPoint point);
    void OnCancelMode();
    DECLARE_MESSAGE_MAP()

private:
    using CMiniFrameWnd::Create;

    static constexpr int kRows = 7;

    MousePress<int> m_press;  ///< on the calendar's caption, which goes on here

    bool IsOffered(int row) const;
    void Close();

    CZavuCalendar& m_Calendar;
    int m_nMonthIndex;
    int m_nTopMonth;  ///< a number as in Dates.h
    int m_nHighlight = kRows / 2;
    int m_nRowHeight = 1;
    std::array<CString, 12> m_MonthNames;
};
