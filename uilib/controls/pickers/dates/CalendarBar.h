#pragma once

#include "uilib/controls/pickers/popups/PickerBar.h"
#include "uilib/planner/calendar/Calendar.h"

/// A bar that one month calendar fills. A clicked day becomes the date of the calendar buttons of its command, and the
/// command is sent.
class CZavuCalendarBar : public CZavuPickerBar, public CZavuCalendarHost {
    DECLARE_SERIAL(CZavuCalendarBar)

public:
    /// Of the style; other bits are kept, and have no effect.
    static constexpr DWORD kWeekNumbers = 2;
    static constexpr DWORD kMultipleSelection = 4;

    CZavuCalendarBar() : CZavuCalendarBar(COleDateTime(), 0, TRUE) {}
    /// For a popup: its owner does not hear of the selection.
    CZavuCalendarBar(const COleDateTime& date, UINT command) : CZavuCalendarBar(date, command, FALSE) {}
    /// For a bar that is torn off.
    CZavuCalendarBar(const CZavuCalendarBar& source, UINT command, BOOL multipleSelection);
    ~CZavuCalendarBar() override { DestroyWindow(); }

    using CZavuPickerBar::Create;
    virtual BOOL Create(CWnd* parent, DWORD style, UINT id, BOOL multipleSelection);
    /// As a child with a border, whose month is stretched over all of it. The id is its command.
    virtual BOOL CreateControl(CWnd* parent, const CRect& place, UINT id, BOOL multipleSelection = FALSE,
                               DWORD style = WS_CHILD | WS_VISIBLE);

    CZavuCalendar& GetCalendar() { return m_wndCalendar; }
    /// Without multiple selection, nothing is selected afterwards.
    void SetCalendarStyle(DWORD style, DWORD mask = ~DWORD{});
    DWORD GetCalendarStyle() const { return m_dwCalendarStyle; }

    /// The owner gets ROVA_CALENDAR_ON_SELCHANGED, with the bar's window in lParam.
    void OnSelectionChanged() override;
    /// In a popup, the bar is gone afterwards.
    BOOL OnSendCommand(const COleDateTime& date) override;
    CSize CalcSize(BOOL) override { return m_wndCalendar.CalcWindowSize(); }
    void Serialize(CArchive& archive) override;

protected:
    bool HasOwnerControl() const override { return false; }

    int OnCreate(LPCREATESTRUCT create);
    void OnSize(UINT kind, int width, int height);
    DECLARE_MESSAGE_MAP()

    CZavuCalendar m_wndCalendar;
    BOOL m_bNotify;
    DWORD m_dwCalendarStyle = 0x1B;
    bool m_bControlMode = false;

private:
    CZavuCalendarBar(const COleDateTime& date, UINT command, BOOL notify);
    void SetMultipleSelection(BOOL multiple);
    void ApplyStyle();
};
