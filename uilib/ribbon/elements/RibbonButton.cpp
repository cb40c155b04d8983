// The button's data, images and sizes. What it draws is in RibbonButtonView.cpp, what it does in `popups`.

#include "uilib/ribbon/elements/RibbonButton.h"

#include <algorithm>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/Selected.h"
#include "uilib/toolbars/commands/Labels.h"

IMPLEMENT_DYNCREATE(CZavuRibbonButton, CZavuBaseRibbonElement)

namespace {

CSize ScaledSize(int width, int height) {
    return {CZavuBaseRibbonElement::Scaled(width), CZavuBaseRibbonElement::Scaled(height)};
}

CSize LargeLayoutMargin() {
    return ScaledSize(5, 1);
}

/// The width that the look of ordinary menus needs.
int MenuItemExtra() {
    return CZavuBaseRibbonElement::Scaled(6);
}

CSize Either(CSize first, CSize second) {
    return first != CSize(0, 0) ? first : second;
}

}  // namespace

CZavuRibbonButton::CZavuRibbonButton() {
    CommonInit();
}

CZavuRibbonButton::CZavuRibbonButton(UINT id, LPCTSTR text, int smallImage, int largeImage,
                                     BOOL alwaysShowDescription) {
    CommonInit();
    nID = id;
    CZavuRibbonButton::SetText(text);
    nSmallImageIndex = smallImage;
    nLargeImageIndex = largeImage;
    bAlwaysShowDescription = alwaysShowDescription;
}

CZavuRibbonButton::CZavuRibbonButton(UINT id, HICON icon, LPCTSTR text, BOOL autoDestroy, BOOL alphaBlend) {
    CommonInit();
    nID = id;
    CZavuRibbonButton::SetText(text);
    hIconSmall = CZavuSharedIcon(icon, autoDestroy);
    bSmallIconOnly = TRUE;
    bAlphaBlendIcon = alphaBlend;
}

CZavuRibbonButton::~CZavuRibbonButton() = default;

void CZavuRibbonButton::OnGone() {
    CZavuBaseRibbonElement::OnGone();
    windows::Life::LeaveAll(arSubItems);
}

void CZavuRibbonButton::CommonInit() {
    szMargin = GetDefaultMargin();
}

CSize CZavuRibbonButton::GetDefaultMargin() const {
    return IsBackstageMode() ? ScaledSize(nBackstagePadding + 15, 5) : ScaledSize(3, 3);
}

// ---- texts ----

void CZavuRibbonButton::SetText(LPCTSTR text) {
    CZavuBaseRibbonElement::SetText(text);
    arSpacePositions.clear();
    for (int at = strText.Find(u' '); at >= 0; at = strText.Find(u' ', at + 1)) {
        arSpacePositions.push_back(at);
    }
}

void CZavuRibbonButton::SetDescription(LPCTSTR text) {
    CZavuBaseRibbonElement::SetDescription(text);
    if (bAlwaysShowDescription) {
        RequestLayout();
    }
}

CString CZavuRibbonButton::GetToolTipText() const {
    return ShowsDescription() ? CString() : CZavuBaseRibbonElement::GetToolTipText();
}

bool CZavuRibbonButton::ShowsDescription() const {
    return bAlwaysShowDescription && !strDescription.IsEmpty() && !bQuickAccessCopy && !bMenuMode;
}

// ---- what it has ----

BOOL CZavuRibbonButton::HasMenu() const {
    return !IsBackstageMode() && (HasSubItems() || hMenu);
}

bool CZavuRibbonButton::IsSplit() const {
    return HasArrow() && bIsDefaultCommand && HasCommand();
}

BOOL CZavuRibbonButton::IsAlwaysLarge() const {
    return bAlwaysLarge || (nLargeImageIndex >= 0 && nSmallImageIndex < 0);
}

BOOL CZavuRibbonButton::HasLargeMode() const {
    return !bMenuMode && GetImageSize(LargeImage) != CSize(0, 0);
}

BOOL CZavuRibbonButton::HasIntermediateMode() const {
    return !strText.IsEmpty();
}

BOOL CZavuRibbonButton::HasCompactMode() const {
    return GetImageSize(SmallImage) != CSize(0, 0);
}

BOOL CZavuRibbonButton::CanBeStretched() const {
    return GetImageSize(LargeImage) != CSize(0, 0);
}

int CZavuRibbonButton::GetHorzMargin() const {
    return IsBackstageMode() ? szMargin.cx / 3 : szMargin.cx;
}

void CZavuRibbonButton::SetExtraSize(CSize size) {
    CZavuBaseRibbonElement::SetExtraSize(size);
    for (const auto& item : arSubItems) {
        item->SetExtraSize(size);
    }
}

// ---- images ----

CZavuRibbonButton* CZavuRibbonButton::GetImageSource() const {
    auto* const self = const_cast<CZavuRibbonButton*>(this);
    if (auto* const original = dynamic_cast<CZavuRibbonButton*>(pOriginal.Get())) {
        return original;
    }
    // A row of a list like a menu has none of its own.
    const CZavuRibbonBar* const bar = bMenuMode ? GetRibbonBar() : nullptr;
    auto* const element = bar ? dynamic_cast<CZavuRibbonButton*>(bar->FindByID(nID, FALSE, TRUE, TRUE)) : nullptr;
    return element ? element : self;
}

CSize CZavuRibbonButton::GetImageSize(ImageKind kind) const {
    if (const CZavuRibbonButton* const source = GetImageSource(); source != this) {
        return source->GetImageSize(kind);
    }
    if (hIcon || hIconSmall) {
        return kind == LargeImage && bSmallIconOnly ? CSize(0, 0) : ScaledImageSize(kind);
    }
    const int image = kind == SmallImage ? nSmallImageIndex : nLargeImageIndex;
    if (image < 0) {
        return {0, 0};
    }
    if (const CSize size = pParentGroup ? pParentGroup->GetImageSize() : CSize(0, 0); size != CSize(0, 0)) {
        return size;
    }
    if (!pParentCategory) {
        return {0, 0};
    }
    const CZavuToolBarImages& images = kind == SmallImage ? pParentCategory->imagesSmall : pParentCategory->imagesLarge;
    return image < images.GetCount() ? pParentCategory->GetImageSize(kind == LargeImage) : CSize(0, 0);
}

BOOL CZavuRibbonButton::HasImage(ImageKind kind) const {
    if (const CZavuRibbonButton* const source = GetImageSource(); source != this) {
        return source->HasImage(kind);
    }
    if (hIcon || hIconSmall) {
        return kind == SmallImage || !bSmallIconOnly;
    }
    return (kind == SmallImage ? nSmallImageIndex : nLargeImageIndex) >= 0;
}

CSize CZavuRibbonButton::GetCurrentImageSize(BOOL& isSmall) const {
    isSmall = !bLargeLayout || GetImageSize(LargeImage) == CSize(0, 0);
    return CanShowImage() ? GetImageSize(isSmall ? SmallImage : LargeImage) : CSize(0, 0);
}

HICON CZavuRibbonButton::GetIcon(BOOL large) {
    if (!HasImage(large ? LargeImage : SmallImage)) {
        return nullptr;
    }
    if (CZavuRibbonButton* const source = GetImageSource(); source != this) {
        return source->GetIcon(large);
    }
    if (hIcon || hIconSmall) {
        return ::CopyIcon(hIcon ? hIcon : hIconSmall);
    }
    const int image = large ? nLargeImageIndex : nSmallImageIndex;
    if (pParentGroup && !large && pParentGroup->imagesNormal.GetCount() > 0) {
        return pParentGroup->imagesNormal.ExtractIcon(image);
    }
    return !pParentCategory ? nullptr
                            : (large ? pParentCategory->imagesLarge : pParentCategory->imagesSmall).ExtractIcon(image);
}

// ---- texts are measured once ----

void CZavuRibbonButton::CleanUpSizes() {
    sizeText = sizeTextTwoLines = CSize(0, 0);
    nWrapIndex = -1;
}

void CZavuRibbonButton::OnCalcTextSize(CDC* dc) {
    if (strText.IsEmpty() || IsMainButton()) {
        CleanUpSizes();
        return;
    }
    const bool hasLargeImage = GetImageSize(LargeImage) != CSize(0, 0);
    if (sizeText != CSize(0, 0) && (sizeTextTwoLines != CSize(0, 0) || !hasLargeImage)) {
        return;
    }
    CFont* const font = GetBackstageSubItem() ? CZavuVisualManager::GetInstance()->GetRibbonButtonFont() : nullptr;
    const CZavuSelected selected(dc, font ? font->m_hObject : nullptr);
    if (ShowsDescription()) {
        sizeText = MeasureWithDescription(dc);
    } else {
        CString label = WithoutMnemonics(strText);
        if (bAccessibleChild && CZavuVisualManager::GetInstance()->IsRibbonTextUpperCase()) {
            label.MakeUpper();
        }
        sizeText = dc->GetTextExtent(label);
    }
    sizeTextTwoLines = hasLargeImage ? DrawBottomText(dc, TRUE) : CSize(0, 0);
}

/// The description is wrapped so that it is no higher than two labels.
CSize CZavuRibbonButton::MeasureWithDescription(CDC* dc) {
    constexpr int kStep = 10;
    CSize label;
    {
        const CZavuSelected bold(dc, GlobalData().fontBold.m_hObject);
        label = dc->GetTextExtent(WithoutMnemonics(strText));
    }
    CRect block(0, 0, 0, 0);
    for (int width = label.cx; width < 10 * label.cx; width += kStep) {
        block.SetRect(0, 0, width, 10000);
        if (dc->DrawText(strDescription, &block, DT_CALCRECT | DT_WORDBREAK) <= 2 * label.cy) {
            break;
        }
    }
    return {std::max(label.cx, static_cast<LONG>(block.Width())),
            label.cy + std::min(2 * label.cy, static_cast<LONG>(block.Height())) + 2 * szMargin.cy};
}

int CZavuRibbonButton::GetArrowRoom() {
    return Scaled(2) + CZavuMenuImages::Size().cx;
}

/// Finds the blank at which the label is narrowest on two lines. The arrow stands behind the second line.
CSize CZavuRibbonButton::MeasureTwoLines(CDC* dc) {
    const auto extent = [&](const CString& text) { return dc->GetTextExtent(WithoutMnemonics(text)).cx; };
    const int arrow = HasMenu() || IsDefaultPanelButton() ? GetArrowRoom() : 0;
    const CSize whole = dc->GetTextExtent(WithoutMnemonics(strText));
    int width = whole.cx;
    nWrapIndex = -1;
    for (const int at : arSpacePositions) {
        const int narrower = std::max<int>(extent(strText.Left(at)), extent(strText.Mid(at + 1)) + arrow);
        if (nWrapIndex < 0 || narrower < width) {
            width = narrower;
            nWrapIndex = at;
        }
    }
    return {width & ~1, 2 * whole.cy};
}

// ---- sizes ----

/// For the borders between them, which are lines of one pixel.
int CZavuRibbonButton::GetGroupButtonExtraWidth() const {
    if (!pParentGroup) {
        return 0;
    }
    const auto count = pParentGroup->arButtons.size();
    if (count == 1 || nGroupLocation == InsideGroup) {
        return 2;
    }
    return count == 2 && nGroupLocation == LastInGroup ? 0 : 1;
}

CSize CZavuRibbonButton::GetRegularSize(CDC* dc) {
    if (IsIconOnly()) {
        return GetCompactSize(dc);
    }
    const CSize large = GetImageSize(LargeImage);
    if (IsMainButton()) {
        return large;
    }
    if (!HasLargeMode() || bSearchResult) {
        return GetIntermediateSize(dc);
    }
    const int extra = GetGroupButtonExtraWidth() + (bMenuItemLook ? MenuItemExtra() : 0);
    if (!bTextBesideImage && large != CSize(0, 0)) {
        szMargin = LargeLayoutMargin();
        const int panelExtra = IsDefaultPanelButton() ? 2 * szMargin.cx + Scaled(2) : 0;
        TEXTMETRIC font;
        dc->GetTextMetrics(&font);
        const int gap = Scaled(font.tmHeight >= Scaled(15) ? 5 : 1);
        const int width = std::max<int>(large.cx + panelExtra + 2 * szMargin.cx, sizeTextTwoLines.cx + Scaled(5));
        return CSize(width + (IsDefaultPanelButton() ? Scaled(2) : 0) + extra,
                     large.cy + std::max(sizeTextTwoLines.cy, large.cy + Scaled(1)) + gap) +
               sizeExtra;
    }
    szMargin = GetDefaultMargin();
    CSize image = GetImageSize(SmallImage);
    if (large != CSize(0, 0)) {
        szMargin.cy = Scaled(5);
        image = large + ScaledSize(2, 2);
    }
    int width = image.cx + 2 * szMargin.cx;
    if (sizeText.cx > 0) {
        width += sizeText.cx + (large != CSize(0, 0) ? 2 : 1) * szMargin.cx;
    }
    if (HasArrow()) {
        width += GetTextOffset() + (IsSplit() && sizeText.cx > 0 ? Scaled(nMenuArrowMargin) : 0);
    }
    return CSize(width + extra, std::max(image.cy, sizeText.cy) + (image.cy == 0 ? 4 : 2) * szMargin.cy) + sizeExtra;
}

CSize CZavuRibbonButton::GetCompactSize(CDC*) {
    CSize image = GetImageSize(SmallImage);
    if (IsMainButton()) {
        return image;
    }
    int extra = 0;
    if (IsIconOnly()) {
        szMargin = ScaledSize(3, 3);
        image = Either(image, ScaledImageSize(SmallImage));
    } else {
        szMargin = GetDefaultMargin();
        extra = GetGroupButtonExtraWidth() + (bMenuItemLook ? MenuItemExtra() : 0);
    }
    if (HasArrow()) {
        const int beside = szMargin.cx / 2 + Scaled(1);
        extra += GetTextOffset() + (IsSplit() ? beside : -beside);
    }
    return CSize(image.cx + 2 * szMargin.cx + extra, image.cy + 2 * szMargin.cy) + sizeExtra;
}

CSize CZavuRibbonButton::GetIntermediateSize(CDC* dc) {
    if (IsIconOnly()) {
        return GetCompactSize(dc);
    }
    constexpr int kLowestImage = 16;
    constexpr int kInlineExtra = 10;
    szMargin = GetDefaultMargin();
    const CSize image = GetImageSize(SmallImage);
    const int width = image.cx + 2 * szMargin.cx + (HasArrow() ? GetTextOffset() : 0) + sizeText.cx + GetHorzMargin() +
                      GetGroupButtonExtraWidth() + Scaled(1) + (bMenuItemLook ? MenuItemExtra() : 0);
    const int height = std::max<int>(std::max<int>(image.cy, Scaled(kLowestImage)), sizeText.cy) + 2 * szMargin.cy +
                       (GetBackstageSubItem() ? Scaled(kInlineExtra) : 0);
    return CSize(width, height) + sizeExtra;
}

void CZavuRibbonButton::OnAfterChangeRect(CDC* dc) {
    CZavuBaseRibbonElement::OnAfterChangeRect(dc);
    const bool hasLargeImage = GetImageSize(LargeImage) != CSize(0, 0);
    if (IsMainButton()) {
        bLargeLayout = TRUE;
    } else if (IsIconOnly() || bSearchResult || !hasLargeImage || bMenuMode) {
        bLargeLayout = FALSE;
    } else if (bCompactMode || bIntermediateMode) {
        bLargeLayout = GetImageSize(SmallImage) == CSize(0, 0);
    } else {
        const CSize icon = hIcon ? ScaledImageSize(LargeImage) : CSize(0, 0);
        bLargeLayout = rect.Width() >= icon.cx && rect.Height() >= icon.cy;
    }
    if (bLargeLayout) {
        szMargin = LargeLayoutMargin();
    } else if (szMargin == LargeLayoutMargin()) {
        szMargin = GetDefaultMargin();
    }
    if (!HasMenuItemLook()) {
        FindPlaces();
    }
}
