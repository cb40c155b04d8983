// A toolbar's images and sizes, and the resources that they come from.

#include <cstring>
#include <optional>

#include "platform/base/resources/Resource.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/ToolBar.h"

namespace {

CSize Doubled(CSize size) {
    return {2 * size.cx, 2 * size.cy};
}

CSize AsIconsAre(CSize size) {
    return CZavuToolBar::bLargeIcons ? Doubled(size) : size;
}

CSize Scaled(CSize size) {
    return {GlobalData().ScaleRounded(size.cx), GlobalData().ScaleRounded(size.cy)};
}

struct ToolBarResource {
    CSize imageSize;
    std::vector<UINT> commands;
    HINSTANCE module;
};

/// Words: a version, the images' width and height, a count, and as many commands.
std::optional<ToolBarResource> ReadResource(UINT id) {
    constexpr std::size_t kHeaderWords = 4;
    const HINSTANCE module = AfxFindResourceHandle(MAKEINTRESOURCE(id), RT_TOOLBAR);
    const HRSRC found = ::FindResource(module, MAKEINTRESOURCE(id), RT_TOOLBAR);
    std::vector<WORD> words(found ? ::SizeofResource(module, found) / sizeof(WORD) : 0);
    if (words.size() < kHeaderWords) {
        return std::nullopt;
    }
    std::memcpy(words.data(), ::LockResource(::LoadResource(module, found)), words.size() * sizeof(WORD));
    if (words[3] > words.size() - kHeaderWords) {
        return std::nullopt;
    }
    const auto first = words.begin() + kHeaderWords;
    return ToolBarResource{CSize(words[1], words[2]), {first, first + words[3]}, module};
}

}  // namespace

// ---- strips ----

CZavuToolBar::Strips CZavuToolBar::GetSharedStrips() {
    return {&imagesSharedCold,     &imagesShared,
            &imagesSharedDisabled, &imagesSharedLargeCold,
            &imagesSharedLarge,    &imagesSharedLargeDisabled,
            &imagesSharedMenu,     &imagesSharedMenuDisabled};
}

CZavuToolBar::Strips CZavuToolBar::GetOwnStrips() {
    return {&imagesLockedCold,     &imagesLocked,
            &imagesLockedDisabled, &imagesLockedLargeCold,
            &imagesLockedLarge,    &imagesLockedLargeDisabled,
            &imagesLockedMenu,     &imagesLockedMenuDisabled};
}

CZavuToolBarImages* CZavuToolBar::ChooseStrip(Strip strip) {
    const Strips strips = GetStrips();
    CZavuToolBarImages* const large = strips[strip + kLargeCold];
    return !bMenuMode && bLargeIcons && bLargeIconsAllowed && large->GetCount() > 0 ? large : strips[strip];
}

void CZavuToolBar::RemapImages() {
    for (const Strips& strips : {GetSharedStrips(), GetOwnStrips()}) {
        for (CZavuToolBarImages* const strip : strips) {
            strip->OnSysColorChange();
        }
    }
}

void CZavuToolBar::ResetAllImages() {
    if (bLocked) {
        return;
    }
    for (const auto& button : buttons) {
        button->ResetImageToDefault();
    }
    if (IsFloating()) {
        RecalcLayout();
    }
}

// ---- loading ----

BOOL CZavuToolBar::LoadToolBar(UINT resource, UINT cold, UINT menu, BOOL locked, UINT disabled, UINT menuDisabled,
                               UINT normal) {
    return LoadToolBarEx(
        resource, {.cold = cold, .normal = normal, .disabled = disabled, .menu = menu, .menuDisabled = menuDisabled},
        locked);
}

BOOL CZavuToolBar::LoadBitmap(UINT normal, UINT cold, UINT menu, BOOL locked, UINT disabled, UINT menuDisabled) {
    return LoadBitmapEx(
        {.cold = cold, .normal = normal, .disabled = disabled, .menu = menu, .menuDisabled = menuDisabled}, locked);
}

BOOL CZavuToolBar::LoadToolBarEx(UINT resource, CZavuToolBarLoadParams bitmaps, BOOL locked) {
    constexpr int kButtonMargins = 6;
    const std::optional<ToolBarResource> loaded = ReadResource(resource);
    if (!loaded) {
        return FALSE;
    }
    CSize button = loaded->imageSize + CSize(kButtonMargins, kButtonMargins);
    if (!(locked ? bLockedNoScaling : bDontScaleImages)) {
        button = Scaled(button);
    }
    if (locked) {
        SetLockedSizes(button, loaded->imageSize, bLockedNoScaling);
    } else if (imagesShared.GetScale() == 1.0) {
        SetSizes(button, loaded->imageSize);
    }
    if (bitmaps.normal == 0) {
        bitmaps.normal = resource;
    }
    if (uiResourceId != resource) {
        if (locked && uiResourceId != 0 && CZavuToolBarImages().LoadFromResourceId(bitmaps.normal)) {
            // A locked bar's images are in the order of its buttons.
            std::ranges::for_each(GetOwnStrips(), &CZavuToolBarImages::Clear);
        }
        if (!LoadBitmapEx(bitmaps, locked)) {
            return FALSE;
        }
    }
    int image = iImagesOffset;
    for (const UINT command : loaded->commands) {
        if (command != 0 && !locked) {
            defaultImages[command] = image++;
        }
    }
    uiResourceId = resource;
    if (!SetButtons(loaded->commands.data(), static_cast<int>(loaded->commands.size()))) {
        uiResourceId = 0;
        return FALSE;
    }
    return TRUE;
}

BOOL CZavuToolBar::LoadBitmapEx(const CZavuToolBarLoadParams& bitmaps, BOOL locked) {
    bLocked = locked;
    const Strips strips = GetStrips();
    if (!strips[kNormal]->LoadFromResourceId(bitmaps.normal, nullptr, TRUE)) {
        return FALSE;
    }
    iImagesOffset = locked ? 0 : imagesShared.GetResourceOffset(bitmaps.normal);
    if (bitmaps.cold == 0 && bAutoColdImages) {
        strips[kNormal]->CopyTo(*strips[kCold]);
        strips[kCold]->MakeLighter(nColdImagesLighten);
    }
    const std::pair<Strip, UINT> others[] = {{kCold, bitmaps.cold},
                                             {kDisabled, bitmaps.disabled},
                                             {kLargeNormal, bitmaps.largeNormal},
                                             {kLargeCold, bitmaps.largeCold},
                                             {kLargeDisabled, bitmaps.largeDisabled},
                                             {kMenu, bitmaps.menu},
                                             {kMenuDisabled, bitmaps.menuDisabled}};
    for (const auto& [strip, id] : others) {
        if (id != 0 && !strips[strip]->LoadFromResourceId(id, nullptr, TRUE)) {
            return FALSE;
        }
    }
    return TRUE;
}

// ---- sizes ----

void CZavuToolBar::SetStripSizes(const Strips& strips, CSize image, bool menusToo) {
    for (const Strip strip : {kCold, kNormal, kDisabled}) {
        strips[strip]->SetImageSize(image);
        strips[strip + kLargeCold]->SetImageSize(Doubled(image));
    }
    if (menusToo) {
        strips[kMenu]->SetImageSize(image);
        strips[kMenuDisabled]->SetImageSize(image);
    }
}

void CZavuToolBar::SetSizes(CSize button, CSize image) {
    m_bButtonSizesSet = true;
    sizeDefaultButton = button;
    sizeDefaultImage = image;
    sizeCurButton = AsIconsAre(button);
    sizeCurImage = AsIconsAre(image);
    SetStripSizes(GetSharedStrips(), image, sizeMenuImage.cx == -1);
    if (pUserImages && pUserImages->GetScale() == 1.0) {
        pUserImages->SetImageSize(image);
    }
}

void CZavuToolBar::SetLockedSizes(CSize button, CSize image, BOOL dontScale) {
    bLockedNoScaling = dontScale;
    sizeLockedButton = button;
    sizeLockedImage = image;
    UpdateLockedSizes();
    SetStripSizes(GetOwnStrips(), image, true);
}

/// Answers whether they have changed.
bool CZavuToolBar::UpdateLockedSizes() {
    const CSize formerButton = std::exchange(sizeLockedButtonCur, AsIconsAre(sizeLockedButton));
    const CSize formerImage = std::exchange(sizeLockedImageCur, AsIconsAre(sizeLockedImage));
    return formerButton != sizeLockedButtonCur || formerImage != sizeLockedImageCur;
}

void CZavuToolBar::ApplyGlobalSizes(BOOL largeIcons) {
    bLargeIcons = largeIcons;
    sizeCurButton = AsIconsAre(sizeDefaultButton);
    sizeCurImage = AsIconsAre(sizeDefaultImage);
    ForEachToolbar([](CZavuToolBar& bar) {
        if (bar.bLocked && !bar.UpdateLockedSizes()) {
            return;
        }
        bar.RecalcLayout();
        bar.OnGlobalSizesChanged();
    });
}

CSize CZavuToolBar::OnThisScreen(CSize button) {
    return m_bButtonSizesSet || bDontScaleImages ? button : Scaled(button);
}

CSize CZavuToolBar::GetButtonSize() const {
    const CSize size = bLocked ? (bLargeIconsAllowed ? sizeLockedButtonCur : sizeLockedButton)
                               : OnThisScreen(bLargeIconsAllowed ? sizeCurButton : sizeDefaultButton);
    return IsButtonExtraSizeAvailable() ? size + CZavuVisualManager::GetInstance()->GetButtonExtraBorder() : size;
}

CSize CZavuToolBar::GetImageSize() const {
    return bLocked ? (bLargeIconsAllowed ? sizeLockedImageCur : sizeLockedImage)
                   : (bLargeIconsAllowed ? sizeCurImage : sizeDefaultImage);
}

CSize CZavuToolBar::ScaledForBar(CSize size) const {
    return (bLocked ? bLockedNoScaling : bDontScaleImages) ? size : Scaled(size);
}

CSize CZavuToolBar::GetScaledImageSize() const {
    return ScaledForBar(bMenuMode ? GetMenuImageSize(FALSE) : GetImageSize());
}

CSize CZavuToolBar::GetMenuImageSize(BOOL scaled) {
    // The rows of menus do not grow with large icons, so their images must not either.
    const CSize size = sizeMenuImage.cx == -1 ? sizeDefaultImage : sizeMenuImage;
    return scaled ? Scaled(size) : size;
}

CSize CZavuToolBar::GetGlyphSize() {
    return AsIconsAre(CZavuMenuImages::Size());
}
