/*
 * Measures and draws a text that cannot be clicked, in one of three looks: a single line, a
 * wrapped text or a bold menu caption. GetIntermediateSize chooses the margins and calls
 * OnCalcTextSize, whose sizeText OnDraw needs later to center a wrapped text. The caption look
 * wins over wrapping.
 */
#include "uilib/ribbon/elements/RibbonLabel.h"

#include <algorithm>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/Selected.h"

IMPLEMENT_DYNCREATE(CZavuRibbonLabel, CZavuRibbonButton)

CZavuRibbonLabel::CZavuRibbonLabel(LPCTSTR text, BOOL multiLine) {
    CZavuRibbonButton::SetText(text);
    // The button's flag for a large look is reused here as the mark of a wrapping text.
    bAlwaysLarge = multiLine;
}

BOOL CZavuRibbonLabel::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    CZavuBaseRibbonElement::SetACCData(parent, data);
    data.name = strText.IsEmpty() ? strToolTip : strText;
    data.role = ROLE_SYSTEM_STATICTEXT;
    data.state = STATE_SYSTEM_NORMAL;
    data.defaultAction.Empty();
    return TRUE;
}

CSize CZavuRibbonLabel::GetIntermediateSize(CDC* dc) {
    szMargin = HasCaptionLook() ? CSize(Scaled(3), Scaled(3)) : CSize(Scaled(2), Scaled(4));
    OnCalcTextSize(dc);
    return {sizeText.cx + 2 * szMargin.cx, sizeText.cy + 2 * szMargin.cy + sizeExtra.cy};
}

void CZavuRibbonLabel::CopyFrom(const CZavuBaseRibbonElement& source) {
    CZavuBaseRibbonElement::CopyFrom(source);
    CleanUpSizes();
    const auto* const label = dynamic_cast<const CZavuRibbonLabel*>(&source);
    bMenuCaption = label && label->bMenuCaption;
}

void CZavuRibbonLabel::OnCalcTextSize(CDC* dc) {
    if (!IsMultiLine()) {
        // A caption is measured in the bold font because OnDraw writes it in bold; the plain font
        // would give too small a width.
        const CZavuSelected font(dc, HasCaptionLook() ? GlobalData().fontBold.m_hObject : nullptr);
        CZavuRibbonButton::OnCalcTextSize(dc);
        sizeText.cx = dc->GetTextExtent(strText).cx;
        return;
    }
    const int image = pParentCategory ? pParentCategory->GetImageSize(TRUE).cy : 0;
    // A size that is already there is kept, so a wrapped text is measured again only after
    // sizeText is back at zero. Without an image height there is no limit to wrap to.
    if (image == 0 || sizeText != CSize(0, 0)) {
        return;
    }
    constexpr int kStep = 10;
    constexpr int kWidest = 200;
    CRect text(0, 0, 0, 0);
    // Tries widths from 10 upwards and stops at the first that is low enough and no higher than
    // wide. With images of 32 the limit is 64: five lines of 13 make 65 and fail, four make 52 and
    // pass if they are at least 52 wide. If none passes, the last try stands.
    for (int width = kStep; width < Scaled(kWidest); width += kStep) {
        // DT_CALCRECT overwrites the rectangle, so it has to be set anew for each width.
        text.SetRect(0, 0, width, 10000);
        dc->DrawText(strText, &text, DT_CALCRECT | DT_WORDBREAK | DT_NOPREFIX);
        if (text.Height() <= 2 * image && text.Width() >= text.Height()) {
            break;
        }
    }
    sizeText = text.Size();
}

void CZavuRibbonLabel::OnDraw(CDC* dc) {
    if (rect.IsRectEmpty()) {
        return;
    }
    const CZavuSavedDC saved(dc);
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    CRect text = rect;
    text.DeflateRect(szMargin.cx, 0);
    if (HasCaptionLook()) {
        text.bottom -= Scaled(2);
        if (const COLORREF color = look->OnDrawMenuLabel(dc, rect); color != CLR_NONE) {
            dc->SetTextColor(color);
        }
        dc->SelectObject(&GlobalData().fontBold);
    } else {
        look->OnDrawRibbonLabel(dc, this, rect);
    }
    UINT format = DT_NOPREFIX | DT_SINGLELINE | DT_VCENTER;
    if (IsMultiLine()) {
        // DT_VCENTER works only for a single line, so a wrapped text is centered by hand: 52 in a
        // height of 66 leaves 7 above and below. The lower bound of 0 keeps a text that is too
        // high from enlarging the rectangle.
        text.DeflateRect(0, std::max<int>(0, (rect.Height() - sizeText.cy) / 2));
        format = DT_NOPREFIX | DT_WORDBREAK;
    }
    DoDrawText(dc, strText, text, format);
}
