#pragma once

// The numbers and messages that a planner, its views and its owner share.

#include "platform/base/time/DateTime.h"
#include "platform/graphics/gdi/GdiTypes.h"
#include "platform/windows/queue/MessageLoop.h"

class CZavuPlannerView;

enum ZAVU_PLANNER_TYPE : int {
    ZAVU_PLANNER_TYPE_DAY,
    ZAVU_PLANNER_TYPE_WORK_WEEK,
    ZAVU_PLANNER_TYPE_WEEK,
    ZAVU_PLANNER_TYPE_MONTH,
    ZAVU_PLANNER_TYPE_MULTI  ///< days, split by resource
};

/// The view has rows of time under a strip for whole days.
constexpr bool IsDayLike(ZAVU_PLANNER_TYPE type) {
    return type == ZAVU_PLANNER_TYPE_DAY || type == ZAVU_PLANNER_TYPE_WORK_WEEK || type == ZAVU_PLANNER_TYPE_MULTI;
}

enum ZAVU_PLANNER_CHANGE_OPERATION : int {
    ZAVU_PLANNER_CHANGE_OPERATION_NONE,
    ZAVU_PLANNER_CHANGE_OPERATION_CUT,
    ZAVU_PLANNER_CHANGE_OPERATION_PASTE,
    ZAVU_PLANNER_CHANGE_OPERATION_DRAG,
    ZAVU_PLANNER_CHANGE_OPERATION_DROP
};

/// Minutes in a row of time.
enum : int {
    ZAVU_PLANNER_TIME_SCALE_60,
    ZAVU_PLANNER_TIME_SCALE_30,
    ZAVU_PLANNER_TIME_SCALE_20,
    ZAVU_PLANNER_TIME_SCALE_15,
    ZAVU_PLANNER_TIME_SCALE_10,
    ZAVU_PLANNER_TIME_SCALE_6,
    ZAVU_PLANNER_TIME_SCALE_5,
    ZAVU_PLANNER_TIME_SCALE_4,
    ZAVU_PLANNER_TIME_SCALE_3,
    ZAVU_PLANNER_TIME_SCALE_2,
    ZAVU_PLANNER_TIME_SCALE_1
};

/// What lies at a point.
enum : int {
    ZAVU_PLANNER_HT_NOWHERE,
    ZAVU_PLANNER_HT_TIME_BAR,
    ZAVU_PLANNER_HT_WEEK_BAR,
    ZAVU_PLANNER_HT_HEADER,
    ZAVU_PLANNER_HT_ALL_DAY,
    ZAVU_PLANNER_HT_RESOURCE_CAPTION,
    ZAVU_PLANNER_HT_CLIENT,
    ZAVU_PLANNER_HT_DAY_CAPTION,
    ZAVU_PLANNER_HT_WEEK_CAPTION,
    ZAVU_PLANNER_HT_ICON_UP,
    ZAVU_PLANNER_HT_ICON_DOWN,
    // In the order of the appointment's own codes.
    ZAVU_PLANNER_HT_APPOINTMENT,
    ZAVU_PLANNER_HT_APPOINTMENT_MOVE,
    ZAVU_PLANNER_HT_APPOINTMENT_TOP,
    ZAVU_PLANNER_HT_APPOINTMENT_BOTTOM,
    ZAVU_PLANNER_HT_APPOINTMENT_LEFT,
    ZAVU_PLANNER_HT_APPOINTMENT_RIGHT
};

/// Drawing flags, of the look or the planner's own.
enum : DWORD {
    ZAVU_PLANNER_DRAW_GRADIENT = 0x0001,
    ZAVU_PLANNER_DRAW_ROUNDED = 0x0002,
    ZAVU_PLANNER_DRAW_SELECTION_OUTLINE = 0x0004,  ///< a selected appointment keeps its size and colours
    ZAVU_PLANNER_DRAW_LONG_TIMES_AS_TEXT = 0x0008,
    ZAVU_PLANNER_DRAW_TIME_BAR_IN_SHAPE = 0x0010,
    ZAVU_PLANNER_DRAW_NO_TIME_BAR = 0x0020,
    ZAVU_PLANNER_DRAW_NO_IMAGES = 0x0040,
    ZAVU_PLANNER_DRAW_NO_RECURRENCE_IMAGE = 0x0080,
    ZAVU_PLANNER_DRAW_NO_DURATION_STRIP = 0x0100,
    ZAVU_PLANNER_DRAW_WEEK_BAR = 0x0200,
    ZAVU_PLANNER_DRAW_BOLD_CAPTIONS = 0x0400,
    ZAVU_PLANNER_DRAW_SPLIT_CAPTIONS = 0x0800,  ///< the day's number at the left, its name in the middle
    ZAVU_PLANNER_DRAW_NO_UP_DOWN = 0x1000,
    ZAVU_PLANNER_DRAW_UP_DOWN_IN_DAYS = 0x2000,  ///< else one pair, on the ruler
    ZAVU_PLANNER_DRAW_UP_DOWN_CENTERED = 0x4000
};

/// Where appointments are out of sight.
enum : BYTE { ZAVU_PLANNER_HIDDEN_ABOVE = 1, ZAVU_PLANNER_HIDDEN_BELOW = 2 };

/// What a program answers when it is asked about an interval of time.
enum : int {
    ZAVU_PLANNER_INTERVAL_UNKNOWN,  ///< for a whole day: ask again for each row; for a row: the usual week
    ZAVU_PLANNER_INTERVAL_FREE,
    ZAVU_PLANNER_INTERVAL_WORKING,
    ZAVU_PLANNER_INTERVAL_WORK_DAY  ///< with the usual hours, even on a weekend
};

/// With its answer the program may set colours; CLR_DEFAULT leaves them to the look.
struct ZAVU_PLANNER_INTERVAL_COLORS {
    CZavuPlannerView* pView = nullptr;
    COLORREF clrWorking = CLR_DEFAULT;
    COLORREF clrNonWorking = CLR_DEFAULT;
};

// Messages to the planner's owner. Where an appointment is meant, it is in lParam.

/// Before it is stored. -1 refuses.
inline const UINT ZAVU_PLANNER_ADD_APPOINTMENT = ::RegisterWindowMessage(u"ZAVU_PLANNER_ADD_APPOINTMENT");
/// It has its new values already. -1 refuses.
inline const UINT ZAVU_PLANNER_BEFORE_UPDATE_APPOINTMENT =
    ::RegisterWindowMessage(u"ZAVU_PLANNER_BEFORE_UPDATE_APPOINTMENT");
/// Null for an occurrence that is about to be made anew.
inline const UINT ZAVU_PLANNER_UPDATE_APPOINTMENT = ::RegisterWindowMessage(u"ZAVU_PLANNER_UPDATE_APPOINTMENT");
/// Posted, after updates, drags and drops.
inline const UINT ZAVU_PLANNER_UPDATED_ALL_APPOINTMENTS =
    ::RegisterWindowMessage(u"ZAVU_PLANNER_UPDATED_ALL_APPOINTMENTS");
/// -1 keeps it; for an occurrence, 1 removes the whole series.
inline const UINT ZAVU_PLANNER_REMOVE_APPOINTMENT = ::RegisterWindowMessage(u"ZAVU_PLANNER_REMOVE_APPOINTMENT");
inline const UINT ZAVU_PLANNER_REMOVE_ALL_APPOINTMENTS =
    ::RegisterWindowMessage(u"ZAVU_PLANNER_REMOVE_ALL_APPOINTMENTS");
/// wParam: select or unselect. Anything but 0 refuses.
inline const UINT ZAVU_PLANNER_BEFORE_SELECT_APPOINTMENT =
    ::RegisterWindowMessage(u"ZAVU_PLANNER_BEFORE_SELECT_APPOINTMENT");
/// wParam: it is selected now.
inline const UINT ZAVU_PLANNER_SELECT_APPOINTMENT = ::RegisterWindowMessage(u"ZAVU_PLANNER_SELECT_APPOINTMENT");
/// wParam: the old type, lParam: the new one.
inline const UINT ZAVU_PLANNER_TYPE_CHANGED = ::RegisterWindowMessage(u"ZAVU_PLANNER_TYPE_CHANGED");
inline const UINT ZAVU_PLANNER_DATE_CHANGED = ::RegisterWindowMessage(u"ZAVU_PLANNER_DATE_CHANGED");
inline const UINT ZAVU_PLANNER_RESOURCEID_CHANGED = ::RegisterWindowMessage(u"ZAVU_PLANNER_RESOURCEID_CHANGED");
/// These two have the parameters of the window's own message.
inline const UINT ZAVU_PLANNER_LBUTTONDBLCLK = ::RegisterWindowMessage(u"ZAVU_PLANNER_LBUTTONDBLCLK");
inline const UINT ZAVU_PLANNER_KEYDOWN = ::RegisterWindowMessage(u"ZAVU_PLANNER_KEYDOWN");
/// To these three, anything but 0 ends the click. wParam of the first: the hit code.
inline const UINT ZAVU_PLANNER_ICONUPDOWN_CLICK = ::RegisterWindowMessage(u"ZAVU_PLANNER_ICONUPDOWN_CLICK");
inline const UINT ZAVU_PLANNER_DAYCAPTION_CLICK = ::RegisterWindowMessage(u"ZAVU_PLANNER_DAYCAPTION_CLICK");
inline const UINT ZAVU_PLANNER_WEEKCAPTION_CLICK = ::RegisterWindowMessage(u"ZAVU_PLANNER_WEEKCAPTION_CLICK");
inline const UINT ZAVU_PLANNER_DROP_APPOINTMENTS = ::RegisterWindowMessage(u"ZAVU_PLANNER_DROP_APPOINTMENTS");
/// What was dragged from here has been dropped. wParam: the effect.
inline const UINT ZAVU_PLANNER_DRAG_APPOINTMENTS = ::RegisterWindowMessage(u"ZAVU_PLANNER_DRAG_APPOINTMENTS");
/// wParam: the operation. Anything but 0 refuses.
inline const UINT ZAVU_PLANNER_BEGIN_CHANGE_OPERATION = ::RegisterWindowMessage(u"ZAVU_PLANNER_BEGIN_CHANGE_OPERATION");
/// Posted. wParam: the operation, lParam: whether it changed anything.
inline const UINT ZAVU_PLANNER_END_CHANGE_OPERATION = ::RegisterWindowMessage(u"ZAVU_PLANNER_END_CHANGE_OPERATION");

/// 60 for a code that there is not.
int GetTimeScaleMinutes(int timeScale);
/// `firstDay` counts as in COleDateTime, from 1 for Sunday. The time of day stays.
COleDateTime GetWeekStart(const COleDateTime& date, int firstDay);
/// Halves go away from zero.
int RoundToInt(double value);
