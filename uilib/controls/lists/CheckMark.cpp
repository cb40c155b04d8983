#include "uilib/controls/lists/CheckMark.h"

#include <algorithm>

#include "uilib/themes/VisualManager.h"

CRect lists::DrawCheck(CDC* dc, const CRect& place, int check, bool isHot, bool isEnabled) {
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const CSize size = look->GetCheckRadioDefaultSize();
    const CRect box(CPoint(place.left + std::max<int>(0, (place.Width() - size.cx) / 2),
                           place.top + std::max<int>(0, (place.Height() - size.cy) / 2)),
                    size);
    const COLORREF text = dc->GetTextColor();
    look->OnDrawCheckBoxEx(dc, box, check, isHot, FALSE, isEnabled);
    dc->SetTextColor(text);
    return box;
}
