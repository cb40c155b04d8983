#pragma once

// What a month calendar asks of the three kinds of window that it works for.

#include "platform/base/time/DateTime.h"
#include "platform/windows/transfer/DragDrop.h"

class COleDataObject;

/// A window that drops a calendar down: it passes itself as the parent of one made with WS_POPUP.
class CZavuCalendarOwner {
public:
    /// The user picked the date, or with 0.0 gave up. Called once at most; the owner then sends the calendar WM_CLOSE,
    /// which deletes it.
    virtual void CloseCalendarPopup(const COleDateTime& date) = 0;

protected:
    ~CZavuCalendarOwner() = default;
};

/// A parent window that speaks for the calendar in it.
class CZavuCalendarHost {
public:
    /// In place of ROVA_CALENDAR_ON_SELCHANGED.
    virtual void OnSelectionChanged() = 0;
    /// A day was clicked. The calendar may be destroyed meanwhile.
    virtual BOOL OnSendCommand(const COleDateTime& date) = 0;

protected:
    ~CZavuCalendarHost() = default;
};

/// A planner whose dates a calendar chooses, and which takes the calendar's keys and drops.
class CZavuCalendarClient {
public:
    virtual HWND GetKeyWindow() const = 0;
    /// The data holds appointments, and they may be changed.
    virtual bool CanDropOnCalendar(COleDataObject* data) const = 0;
    virtual BOOL OnDropToCalendar(COleDataObject* data, DROPEFFECT effect, const COleDateTime& day) = 0;
    /// The calendar has a window now, on which drops can be taken.
    virtual void OnCalendarCreated() = 0;
    /// It shows other months than before, whose days are to be marked.
    virtual void OnCalendarMonthsChanged() = 0;
    /// The calendar goes away or now serves another; it must not be touched again.
    virtual void OnCalendarUnlinked() = 0;

protected:
    ~CZavuCalendarClient() = default;
};
