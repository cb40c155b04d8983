#include "platform/app/drawing/Dc.h"
#include "platform/app/frames/FrameWnd.h"
#include "uilib/controls/SelectedFont.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/themes/VisualManager.h"

void CZavuRibbonBar::DoPaint(CDC* windowDC) {
    CRect clip;
    windowDC->GetClipBox(&clip);
    CZavuMemDC buffer(*windowDC, clip);
    CDC* const dc = &buffer.GetDC();
    const CZavuSelectedFont font(dc, *this);
    const int formerMode = dc->SetBkMode(TRANSPARENT);
    CRect client;
    GetClientRect(&client);
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    look->OnFillBarBackground(dc, this, client, clip, FALSE);

    const auto draw = [&](CZavuBaseRibbonElement& element) {
        if (CRect shown; shown.IntersectRect(&element.rect, &clip)) {
            element.OnDraw(dc);
        }
    };
    if (CRect shown; shown.IntersectRect(&rectCaption, &clip)) {
        look->OnDrawRibbonCaption(dc, this, rectCaption, GetTitleRect());
    }
    if (bBackstageViewActive) {
        look->OnDrawRibbonBackstageCommand(dc, this, rectBackstageRedraw);
    }
    for (const auto& caption : arContextCaptions) {
        draw(*caption);
    }
    if (pActiveCategory) {
        if (CRect shown; shown.IntersectRect(&pActiveCategory->rect, &clip)) {
            pActiveCategory->OnDraw(dc);
        }
    }
    for (const auto& category : arCategories) {
        draw(category->tab);
    }
    draw(tabElements);
    for (const auto& element : arExtraElements) {
        draw(*element);
    }
    draw(quickAccessToolbar);
    if (pMainButton) {
        if (CRect shown; shown.IntersectRect(&pMainButton->rect, &clip)) {
            DrawApplicationButton(dc);
        }
    }
    dc->SetBkMode(formerMode);
}

void CZavuRibbonBar::DrawApplicationButton(CDC* dc) {
    CZavuVisualManager::GetInstance()->OnDrawRibbonApplicationButton(dc, pMainButton.get());
    const CSize size = pMainButton->GetImageSize(CZavuBaseRibbonElement::LargeImage);
    CRect place = pMainButton->rect;
    if (!IsMainButtonTabStyle()) {
        place = CRect(place.CenterPoint() - CSize(size.cx / 2, size.cy / 2), size);
    }
    pMainButton->DrawImage(dc, CZavuBaseRibbonElement::LargeImage, place);
}

CFont* CZavuRibbonBar::SelectDefaultFont(CDC* dc) {
    return dc->SelectObject(CFont::FromHandle(reinterpret_cast<HFONT>(OnGetFont(0, 0))));
}
