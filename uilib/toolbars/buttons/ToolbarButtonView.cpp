// How a plain button measures and draws itself.

#include <algorithm>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/ImagePass.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/commands/UserTool.h"

namespace {

/// Around texts and images.
int Margin() {
    return GlobalData().Scale(3);
}

int FontHeight(CDC* dc) {
    TEXTMETRIC metrics{};
    dc->GetTextMetrics(&metrics);
    return metrics.tmHeight;
}

}  // namespace

/// Where image and text go. The offsets count from the corner of the inner rectangle.
struct CZavuToolbarButton::Face {
    CRect inner;
    CSize imageSize;
    CPoint imageOffset;
    CPoint textOffset{Margin(), Margin()};
    CSize textSize;
    bool hasTextBelow = false;
    bool hasTextBeside = false;

    /// What the text keeps free for the image along the bar.
    int ImageRoom(int length) const { return length + (CZavuToolBar::bLargeIcons ? 2 * Margin() : 0); }
};

CSize CZavuToolbarButton::GetExtraBorder() const {
    return IsExtraSizeAvailable() ? Look()->GetButtonExtraBorder() : CSize(0, 0);
}

CSize CZavuToolbarButton::OnCalculateSize(CDC* dc, const CSize& defaultSize, BOOL horizontal) {
    if (!bVisible) {
        return {0, 0};
    }
    CSize size = defaultSize;
    LONG& length = horizontal ? size.cx : size.cy;
    if (IsSeparator()) {
        constexpr int kSeparatorLength = 8;
        length = GlobalData().Scale(horizontal && iImage > 0 ? iImage : kSeparatorLength);
        return size;
    }
    if (!HasImage()) {
        length = horizontal ? GetExtraBorder().cx : GetExtraBorder().cy;
    }
    sizeText = CSize(0, 0);
    if (strText.IsEmpty()) {
        return size;
    }
    if (bTextBelow && horizontal) {
        CRect label(0, 0, 3 * defaultSize.cx, defaultSize.cy);
        dc->DrawText(GetDisplayText(), &label, DT_CENTER | DT_WORDBREAK | DT_CALCRECT);
        sizeText = label.Size() + CSize(2 * Margin(), 0);
        size.cx = std::max(size.cx, sizeText.cx) + 4 * Margin();
        size.cy += sizeText.cy + 1;
    } else if (bShowText) {
        length += dc->GetTextExtent(WithoutMnemonics(GetDisplayText())).cx + (HasImage() ? 2 : 3) * Margin();
    }
    return size;
}

CZavuToolbarButton::Face CZavuToolbarButton::PlaceFace(CDC* dc, const CRect& place, CSize imageSize,
                                                       BOOL customizing) const {
    Face face;
    face.inner = place;
    face.inner.DeflateRect(GetExtraBorder().cx / 2, GetExtraBorder().cy / 2);
    face.imageSize = imageSize;
    face.hasTextBelow = bTextBelow && bHorizontal;
    face.hasTextBeside = !face.hasTextBelow && bShowText && !strText.IsEmpty();

    CSize imageArea = face.inner.Size();
    if (face.hasTextBelow) {
        imageArea.cy = imageSize.cy + 2 * Margin();
    } else if (face.hasTextBeside) {
        face.textSize = dc->GetTextExtent(WithoutMnemonics(GetDisplayText()));
        (bHorizontal ? imageArea.cx : imageArea.cy) -= face.textSize.cx + (HasImage() ? 0 : Margin());
    }
    face.imageOffset = CPoint((imageArea.cx - imageSize.cx) / 2, (imageArea.cy - imageSize.cy) / 2);
    if (face.hasTextBeside && bHorizontal) {
        face.imageOffset.x -= Margin();
        face.textOffset.y = (imageArea.cy - FontHeight(dc) - 1) / 2;
    } else if (face.hasTextBeside) {
        face.imageOffset.y -= Margin();
        face.textOffset.x = (imageArea.cx - FontHeight(dc) + 1) / 2;
    }
    if (IsDown() && !customizing && !Look()->m_bHotImageShadow && Look()->IsOffsetPressedButton()) {
        face.imageOffset.Offset(1, 1);
        face.textOffset.Offset(bHorizontal ? 1 : -1, 1);
    }
    return face;
}

bool CZavuToolbarButton::HasHotImageShadow() {
    return Look()->m_bHotImageShadow && !GlobalData().IsHighContrast();
}

void CZavuToolbarButton::DrawImage(CDC* dc, CZavuToolBarImages& images, CPoint at, bool raised, bool gray,
                                   bool highlighted) {
    rectImageDrawn = CRect(at, images.GetDrawSize());
    if (raised) {
        images.Draw(dc, at.x + 1, at.y + 1, GetImage(), FALSE, FALSE, FALSE, TRUE);
        at.Offset(-1, -1);
    }
    const bool isFaded = !highlighted && Look()->m_bFadedInactiveImages;
    images.Draw(dc, at.x, at.y, GetImage(), highlighted, gray, FALSE, FALSE, isFaded);
}

void CZavuToolbarButton::OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal,
                                BOOL customizing, BOOL highlighted, BOOL drawBorder, BOOL grayDisabled) {
    bHorizontal = horizontal;
    FillInterior(dc, place, highlighted);
    const Face face = PlaceFace(dc, place, images ? images->GetDrawSize() : CSize(0, 0), customizing);

    if (HasImage() && images) {
        const CPoint at = face.inner.TopLeft() + CSize(face.imageOffset);
        if (CZavuUserTool* const tool = FindTool()) {
            tool->DrawToolIcon(dc, CRect(at, face.imageSize));
        } else {
            const bool isRaised =
                highlighted && !customizing && !IsDroppedDown() && !IsDown() && !IsDisabled() && HasHotImageShadow();
            const bool isGray = IsDisabled() && !(nStyle & TBBS_PRESSED) && !customizing && grayDisabled;
            DrawImage(dc, *images, at, isRaised, isGray, highlighted);
        }
    }
    if (face.hasTextBelow || face.hasTextBeside) {
        const int state = DrawState(highlighted);
        const COLORREF color = Look()->GetToolbarButtonTextColor(this, state);
        dc->SetTextColor(color);
        if (horizontal) {
            DrawHorizontalText(dc, face, color, state);
        } else {
            DrawVerticalText(dc, place, face);
        }
    }
    if (!customizing && drawBorder && HasHotBorder() && (IsDown() || ShowsHotBorder(highlighted))) {
        Look()->OnDrawButtonBorder(dc, this, place, IsDown() ? kPressed : kHighlighted);
    }
}

CString CZavuToolbarButton::WithCuesAsWanted(const CString& label) {
    return GlobalData().bShowKeyboardCues || CZavuToolBar::bCustomizeMode ? label : WithoutCues(label);
}

void CZavuToolbarButton::DrawHorizontalText(CDC* dc, const Face& face, COLORREF color, int state) {
    CRect label = face.inner;
    label.top += face.textOffset.y;
    if (face.hasTextBelow) {
        const int middle = face.inner.left + face.inner.right;
        label.top += face.imageSize.cy + Margin();
        label.left = (middle - sizeText.cx) / 2 + face.textOffset.x;
        label.right = (middle + sizeText.cx) / 2;
        label.OffsetRect(0, GetExtraBorder().cy / 2);
    } else {
        label.left += HasImage() ? face.textOffset.x + face.ImageRoom(face.imageSize.cx) + Margin() : Margin() + 1;
    }
    const UINT format = face.hasTextBelow ? DT_CENTER | DT_WORDBREAK : DT_SINGLELINE;
    DrawButtonText(dc, WithCuesAsWanted(GetDisplayText()), label, format, color, state);
}

void CZavuToolbarButton::DrawVerticalText(CDC* dc, const CRect& place, const Face& face) {
    const int top = face.inner.top + face.textOffset.y + (HasImage() ? face.ImageRoom(face.imageSize.cy) : 0);
    const int middle = face.inner.CenterPoint().x;
    const int halfHeight = face.textSize.cy / 2;
    // The font runs downwards, so its lines begin at the right.
    CRect label(middle + halfHeight, top + std::max(0, (face.inner.bottom - top - face.textSize.cx) / 2),
                middle - halfHeight, face.inner.bottom);
    const CString text = GetDisplayText();
    dc->DrawText(WithoutCues(text), &label, DT_SINGLELINE | DT_NOCLIP);

    const int mnemonic = FindMnemonic(text);
    if (mnemonic < 0 || !GlobalData().bShowKeyboardCues || CZavuToolBar::bCustomizeMode) {
        return;
    }
    const int from = dc->GetTextExtent(WithoutMnemonics(text.Left(mnemonic))).cx;
    const int to = dc->GetTextExtent(WithoutMnemonics(text.Left(mnemonic + 2))).cx;
    dc->FillSolidRect(place.CenterPoint().x - halfHeight, label.top + from, 1, to - from, dc->GetTextColor());
}

void CZavuToolbarButton::DrawButtonText(CDC* dc, const CString& text, CRect place, UINT format, COLORREF, int) {
    dc->DrawText(text, &place, format);
}

void CZavuToolbarButton::FillInterior(CDC* dc, const CRect& place, BOOL highlighted, BOOL menuImage) {
    if (bNoInteriorFill) {
        return;
    }
    const bool isCustomized = CZavuToolBar::bCustomizeMode && !CZavuToolBar::bAltCustomizing && !bLocked;
    const int state = isCustomized ? kNormal : DrawState(highlighted);
    if (menuImage) {
        Look()->OnFillCustomizeMenuButton(dc, this, place, state);
    } else {
        Look()->OnFillButtonInterior(dc, this, place, state);
    }
}

int CZavuToolbarButton::OnDrawOnCustomizeList(CDC* dc, const CRect& line, BOOL selected) {
    constexpr int kTextIndent = 10;
    const CZavuScopedValue withoutText(bShowText, FALSE);
    const bool hasMenuImages = CZavuToolBar::imagesSharedMenu.GetCount() == CZavuToolBar::imagesShared.GetCount();
    CZavuToolBarImages* const images = bUserImage      ? CZavuToolBar::pUserImages
                                       : hasMenuImages ? &CZavuToolBar::imagesSharedMenu
                                                       : &CZavuToolBar::imagesShared;
    const bool hasImage = HasImage() && images;
    const CSize imageSize = CZavuToolBar::GetMenuImageSize();
    const CRect box(line.left, line.top, line.left + imageSize.cx + 2 * Margin(), line.bottom);

    CRect rest = line;
    if (selected && hasImage && !Look()->IsHighlightWholeMenuItem()) {
        Look()->OnFillButtonInterior(dc, this, box, kHighlighted);
        Look()->OnDrawButtonBorder(dc, this, box, kHighlighted);
        rest.left = box.right;
    }
    const COLORREF color = Look()->OnFillCommandsListBackground(dc, rest, selected);

    if (CZavuUserTool* const tool = hasImage ? FindTool() : nullptr) {
        tool->DrawToolIcon(dc, box);
    } else if (hasImage) {
        const CZavuImagePass pass(images, imageSize);
        DrawImage(dc, *images, box.TopLeft() + CSize(Margin(), Margin()), selected && HasHotImageShadow(), false,
                  selected);
    }
    if (strText.IsEmpty()) {
        return box.Width();
    }
    CRect label(line.left + imageSize.cx + GlobalData().Scale(kTextIndent), line.top, line.right, line.bottom);
    dc->SetBkMode(TRANSPARENT);
    const COLORREF former = dc->SetTextColor(color);
    dc->DrawText(strText, &label, DT_SINGLELINE | DT_VCENTER);
    dc->SetTextColor(former);
    return box.Width() + std::min(dc->GetTextExtent(WithoutMnemonics(strText)).cx, label.Width());
}
