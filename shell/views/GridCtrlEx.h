#pragma once

#include "uilib/grid/report/ReportCtrl.h"

/// The list in the report pane.
class CZavuGridCtrlEx : public CZavuReportCtrl {};
