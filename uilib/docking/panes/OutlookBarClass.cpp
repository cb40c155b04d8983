#include "uilib/docking/panes/TabbedControlBar.h"

// TODO(tabs): define this with the Outlook bar, and delete this file.
CRuntimeClass* OutlookBarClass() {
    return RUNTIME_CLASS(CZavuTabbedControlBar);
}
