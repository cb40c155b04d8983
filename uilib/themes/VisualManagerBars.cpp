#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/VisualManager.h"

CBrush* CZavuVisualManager::GetBarSeparatorBrush(CWnd*, COLORREF* lineColor) {
    if (lineColor) {
        *lineColor = GlobalData().clrBarDkShadow;
    }
    return &m_brBarShadow;
}
