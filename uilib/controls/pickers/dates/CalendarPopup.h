#pragma once

#include "uilib/controls/pickers/dates/CalendarBar.h"
#include "uilib/controls/pickers/popups/PickerPopup.h"

/// A popup with a calendar bar. It shows the month of the date, with no day selected.
class CCalendarPopup : public CZavuPickerPopup {
    DECLARE_DYNAMIC(CCalendarPopup)

public:
    CCalendarPopup(const COleDateTime& date, UINT command) : m_wndCalendarBar(date, command) {}

    /// It is always locked.
    BOOL Create(CWnd* parent, int x, int y, HMENU menu, BOOL = FALSE, BOOL ownMessage = FALSE) override {
        return CZavuPickerPopup::Create(parent, x, y, menu, TRUE, ownMessage);
    }
    CZavuCalendarBar* GetMenuBar() override { return &m_wndCalendarBar; }

protected:
    CZavuToolBar* CreateTearOffBar(CWnd* frame, UINT id, LPCTSTR name) override;

    int OnCreate(LPCREATESTRUCT create);
    DECLARE_MESSAGE_MAP()

private:
    CZavuCalendarBar m_wndCalendarBar;
};
