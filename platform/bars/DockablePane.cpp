/*
 * Supplies the run-time type information that the pane's class declares.
 */
#include "platform/bars/DockablePane.h"

IMPLEMENT_DYNAMIC(CDockablePane, CWnd)
