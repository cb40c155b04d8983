#pragma once

#include "platform/bars/DockablePane.h"

/// The report pane. The frame keeps one, whose window is never made.
class CChilyDockView : public CDockablePane {};
