/*
 * Measures, places and paints a button whose image stands above the label on an upright bar and to
 * the left of it on a horizontal one. OnCalculateSize needs m_sizeImage to be set, and leaves in
 * m_bTextFits how DrawLabel has to align the text. OnDraw lets PlaceImage divide the rectangle,
 * then paints background, image, border and label in that order. The page found in
 * OnChangeParentWnd supplies the text colour, the kind of background and a chance to draw the icon
 * itself; without a page the visual manager decides.
 */
#include "uilib/tabs/panes/outlook/OutlookButton.h"

#include <algorithm>

#include "platform/base/objects/Archive.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/tabs/panes/outlook/OutlookBarPane.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_SERIAL(CZavuOutlookButton, CZavuToolbarButton, 1)

namespace {

/// Around an image and between it and the label.
int OutlookImageMargin() {
    return GlobalData().Scale(5);
}

/// Between an image and its frame.
int OutlookImageBorder() {
    return GlobalData().Scale(2);
}

constexpr int kHighlightPercent = 85;
// Measuring breaks lines as DrawLabel does; otherwise the measured height would not match the
// drawn text.
constexpr UINT kMeasure = DT_CALCRECT | DT_WORDBREAK;

}  // namespace

BOOL CZavuOutlookButton::CanBeDropped(CZavuToolBar* bar) {
    return dynamic_cast<CZavuOutlookBarPane*>(bar) != nullptr;
}

void CZavuOutlookButton::OnChangeParentWnd(CWnd* parent) {
    CZavuToolbarButton::OnChangeParentWnd(parent);
    // Becomes null for any parent that is not such a page, which is why the drawing code tests it.
    m_pPage = dynamic_cast<CZavuOutlookBarPane*>(parent);
}

CSize CZavuOutlookButton::OnCalculateSize(CDC* dc, const CSize& defaultSize, BOOL horizontal) {
    m_bTextFits = true;
    CRect text;
    if (horizontal) {
        if (ShowsLabel()) {
            // The narrowest shape in which the label is not too high.
            const CSize line = dc->GetTextExtent(strText);
            int width = 0;
            // DT_CALCRECT widens the rectangle to the longest word, so the result can be wider
            // than the width tried. Take two words of 30, a line of 64 and a line height of 16: a
            // limit of 32 is met at the first try with a text 30 wide, while a limit of 20 is met
            // only at 64, on one line. Stopping at the line's full width ends the loop even if a
            // single line is too high.
            do {
                text.SetRect(0, 0, ++width, defaultSize.cy);
                dc->DrawText(strText, &text, kMeasure);
            } while (text.Height() > defaultSize.cy && width < line.cx);
        }
        return {defaultSize.cx + 2 * OutlookImageMargin() + text.Width(),
                std::max<int>(std::min<int>(defaultSize.cy, text.Height()), m_sizeImage.cy)};
    }
    // Wrapping at three spaces less than the width leaves some air at the sides. With a width of
    // 80 and spaces of 12, lines break at 68; a single word of 75 still fits, but one of 90 widens
    // the rectangle beyond 80 and clears m_bTextFits.
    text.SetRect(0, 0, defaultSize.cx - dc->GetTextExtent(CString(u"   ")).cx, 1);
    const int textHeight = ShowsLabel() ? dc->DrawText(strText, &text, kMeasure) : 0;
    m_bTextFits = text.Width() <= defaultSize.cx;
    return {std::max<int>(std::min<int>(defaultSize.cx, text.Width()), m_sizeImage.cx + 2 * OutlookImageBorder()),
            defaultSize.cy + 2 * OutlookImageMargin() + textHeight};
}

CRect CZavuOutlookButton::PlaceImage(CDC* dc, const CRect& inner, CRect& text, BOOL horizontal) const {
    if (!horizontal) {
        // With a scale of 1, a width of 80 and an image of 32 by 32, the image lies at 24, 5 and
        // ends at 37. The label starts at 39, just below the image's frame.
        text.top += OutlookImageMargin() + OutlookImageBorder() + m_sizeImage.cy;
        return {CPoint(inner.left + (inner.Width() - m_sizeImage.cx) / 2, inner.top + OutlookImageMargin()),
                m_sizeImage};
    }
    text.left += 2 * OutlookImageMargin() + m_sizeImage.cx;
    text.top += OutlookImageMargin();
    // DT_CALCRECT changes the rectangle it is given, so a copy is measured and the label's own one
    // only moves down to be centred.
    CRect measured = text;
    text.top += (text.Height() - dc->DrawText(strText, &measured, kMeasure)) / 2;
    return {CPoint(inner.left + OutlookImageMargin(), inner.top + (inner.Height() - m_sizeImage.cy) / 2), m_sizeImage};
}

void CZavuOutlookButton::OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal,
                                BOOL customizing, BOOL highlighted, BOOL, BOOL) {
    const bool isHot = highlighted && !customizing;
    const bool isOnPicture = m_pPage && m_pPage->HasHighColorBackground();
    const CSize extra = bExtraBorder ? CZavuVisualManager::GetInstance()->GetButtonExtraBorder() : CSize();
    CRect frame = place;
    CRect text = place;
    if (extra != CSize()) {
        frame.DeflateRect(extra.cx / 2 + 1, extra.cy / 2 + 1);
        text.OffsetRect(horizontal ? CSize(extra.cx, 0) : CSize(0, extra.cy));
    }

    const bool hasImage = images && GetImage() >= 0;
    CRect image;
    if (hasImage) {
        // From here the frame hugs the image, so highlight, fill and border leave the label out.
        // Without an image it stays around the whole button.
        frame = image = PlaceImage(dc, frame, text, horizontal);
        frame.InflateRect(OutlookImageBorder(), OutlookImageBorder());
    } else {
        text.top += OutlookImageMargin();
    }
    // On a high colour background nothing is filled, so that the picture stays visible; a hot
    // button only has it highlighted.
    if (isOnPicture && isHot) {
        CZavuDrawManager(*dc).HighlightRect(frame, kHighlightPercent);
    } else if (!isOnPicture && hasImage) {
        if (extra != CSize()) {
            frame.InflateRect(extra.cx / 2 - 1, extra.cy / 2 - 1);
        }
        FillInterior(dc, frame, highlighted);
    }
    // The page is asked first, and the strip's image is drawn only if it declines.
    if (hasImage && !(m_pPage && m_pPage->OnDrawButtonIcon(dc, this, images, GetImage(), image))) {
        // The image shifts by one pixel while the button is pressed under the mouse.
        const int push = isHot && (nStyle & TBBS_PRESSED) ? 1 : 0;
        images->Draw(dc, image.left + push, image.top + push, GetImage(), FALSE, IsDisabled());
    }

    if (isHot || IsDown()) {
        // A pressed button looks pushed only while it is highlighted, but a checked one keeps that
        // look.
        const bool isPushed = ((nStyle & TBBS_PRESSED) && highlighted) || (nStyle & TBBS_CHECKED);
        CZavuVisualManager::GetInstance()->OnDrawButtonBorder(dc, this, frame, isPushed ? kPressed : kHighlighted);
    }
    if (ShowsLabel()) {
        DrawLabel(dc, text);
    }
}

void CZavuOutlookButton::DrawLabel(CDC* dc, CRect text) {
    // The page's own colour holds for enabled buttons only. A disabled one falls through to the
    // grey of the system if there is a back image, or else to the visual manager's colour.
    COLORREF color = m_pPage && !IsDisabled() ? m_pPage->m_clrText : CLR_NONE;
    if (color == CLR_NONE && m_pPage && m_pPage->HasBackImage()) {
        color = IsDisabled() ? GlobalData().clrGrayedText : GlobalData().clrWindowText;
    } else if (color == CLR_NONE) {
        // Only the picture is lit; the label lies on the page.
        color = CZavuVisualManager::GetInstance()->GetToolbarButtonTextColor(this, kNormal);
    }
    dc->SetTextColor(color);
    // A label with a word too wide for the button is aligned left, so that its beginning stays
    // readable.
    dc->DrawText(strText, &text, DT_WORDBREAK | (m_bTextFits ? DT_CENTER : DT_END_ELLIPSIS));
}
