#pragma once

#include <gtest/gtest.h>

#include <ostream>

#include "platform/app/core/Wnd.h"
#include "platform/base/text/HostText.h"
#include "platform/windows/accessibility/Accessible.h"
#include "tests/platform/base/UserLocale.h"
#include "uilib/planner/calendar/Dates.h"

inline void PrintTo(const COleDateTime& date, std::ostream* out) {
    *out << ToUtf8(date.Format(u"%Y-%m-%d %H:%M:%S").View());
}

inline COleDateTime Date(int year, int month, int day, int hour = 0, int minute = 0, int second = 0) {
    return {year, month, day, hour, minute, second};
}

/// Of March 2025, which begins on a Saturday.
inline COleDateTime March(int day, int hour = 0, int minute = 0, int second = 0) {
    return Date(2025, 3, day, hour, minute, second);
}

/// What the window tells screen readers; 0 is itself.
inline CString AskAccessible(const CWnd& window, LONG child, HRESULT (IAccessible::*question)(VARIANT, BSTR*),
                             LONG objectId = OBJID_CLIENT) {
    IAccessible* object = nullptr;
    EXPECT_EQ(::AccessibleObjectFromWindow(window.m_hWnd, objectId, &object), S_OK);
    BSTR text = nullptr;
    (object->*question)(_variant_t(child), &text);
    const CString answer(text);
    ::SysFreeString(text);
    object->Release();
    return answer;
}

/// While it lives it is Wednesday, 12 March 2025, 10:20, in America.
class FixedWorld {
public:
    FixedWorld() {
        const SYSTEMTIME now{2025, 3, 3, 12, 10, 20, 0, 0};
        SetFixedLocalTime(&now);
    }
    ~FixedWorld() { SetFixedLocalTime(nullptr); }

private:
    const UserLocale american_;
};
