/*
 * Returns the stored menu border size for whatever popup is passed.
 */
#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/VisualManager.h"

int CZavuVisualManager::GetRibbonPopupBorderSize(CZavuPopupMenu*) {
    return m_nMenuBorderSize;
}
