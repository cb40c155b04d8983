#pragma once

// Appointments by day, week and month, and the calendar beside them.

#include "uilib/all/Windows.h"
#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/PlannerManagerView.h"
#include "uilib/planner/calendar/Calendar.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/model/Appointment.h"
#include "uilib/planner/model/AppointmentMultiStorage.h"
#include "uilib/planner/model/AppointmentProperty.h"
#include "uilib/planner/model/AppointmentPropertyList.h"
#include "uilib/planner/model/AppointmentStorage.h"
#include "uilib/planner/model/Recurrence.h"
#include "uilib/planner/model/RecurrenceRules.h"
#include "uilib/planner/schedule/GanttItem.h"
#include "uilib/planner/schedule/GanttItemStorageBase.h"
