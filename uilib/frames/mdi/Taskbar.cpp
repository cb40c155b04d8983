#include "uilib/frames/mdi/Taskbar.h"

#include "uilib/foundation/settings/AppWorkspace.h"

CZavuTaskbar* CZavuTaskbar::Get() {
    const CZavuAppWorkspace* const workspace = GetAppWorkspace();
    return !workspace || workspace->m_bTaskBarInteraction ? m_pInstance : nullptr;
}
