#include "uilib/tabs/panes/toolbox/ToolBoxButton.h"

#include "uilib/foundation/GlobalData.h"
#include "uilib/tabs/panes/toolbox/ToolBoxPage.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/buttons/ToolbarButton.h"

void CZavuToolBoxButton::OnDraw(CDC* dc) {
    if (m_rect.IsRectEmpty()) {
        return;
    }
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    CZavuToolbarButton face;
    face.nStyle = m_bSelected ? TBBS_CHECKED : 0;
    face.rect = m_rect;
    const int state = m_bSelected ? face.kPressed : m_bHot ? face.kHighlighted : face.kNormal;
    if (state != face.kNormal) {
        face.FillInterior(dc, m_rect, m_bHot);
        look.OnDrawButtonBorder(dc, &face, m_rect, state);
    }

    const int margin = GlobalData().Scale(4);
    const CSize image = m_page.GetDrawnImageSize();
    const int left = m_rect.left + (m_page.IsGrid() ? (m_rect.Width() - image.cx) / 2 : margin);
    m_page.GetImages().Draw(dc, left, m_rect.top + (m_rect.Height() - image.cy) / 2, m_nImage, m_bHot || m_bSelected);
    if (!m_page.IsGrid()) {
        CRect text(left + image.cx + margin, m_rect.top, m_rect.right - margin, m_rect.bottom);
        dc->SetTextColor(look.GetToolbarButtonTextColor(&face, state));
        dc->DrawText(m_strLabel, &text, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_NOPREFIX);
    }
}
