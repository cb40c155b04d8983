#pragma once

// Tables and trees that the user sorts, groups, filters and edits.

#include "uilib/all/Windows.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/GridView.h"
#include "uilib/grid/exchange/GridSerializeManager.h"
#include "uilib/grid/filter/GridFilter.h"
#include "uilib/grid/filter/GridFilterPopupMenu.h"
#include "uilib/grid/items/GridCheckItem.h"
#include "uilib/grid/items/GridColorItem.h"
#include "uilib/grid/items/GridDateTimeItem.h"
#include "uilib/grid/items/GridItem.h"
#include "uilib/grid/report/ReportCtrl.h"
#include "uilib/grid/report/ReportRow.h"
