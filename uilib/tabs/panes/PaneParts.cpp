#include "uilib/tabs/panes/PaneParts.h"

#include "uilib/foundation/ToolBarImages.h"
#include "uilib/foundation/gestures/GestureManager.h"
#include "uilib/foundation/settings/AppWorkspace.h"

CSize ImageSizeOf(const CImageList& images) {
    int width = 0;
    int height = 0;
    if (images.GetSafeHandle()) {
        ::ImageList_GetIconSize(images.GetSafeHandle(), &width, &height);
    }
    return {width, height};
}

CSize IconSizeOf(HICON icon) {
    ICONINFO parts{};
    if (!icon || !::GetIconInfo(icon, &parts)) {
        return {};
    }
    BITMAP bitmap{};
    ::GetObject(parts.hbmColor ? parts.hbmColor : parts.hbmMask, sizeof bitmap, &bitmap);
    // Without colours the mask holds two pictures, one above the other.
    const CSize size(bitmap.bmWidth, parts.hbmColor ? bitmap.bmHeight : bitmap.bmHeight / 2);
    ::DeleteObject(parts.hbmColor);
    ::DeleteObject(parts.hbmMask);
    return size;
}

void EnableVerticalPan(HWND window, bool enable) {
    CZavuGestureConfig config;
    config.EnablePan(enable,
                     GC_PAN_WITH_GUTTER | GC_PAN_WITH_INERTIA | (enable ? GC_PAN_WITH_SINGLE_FINGER_VERTICALLY : 0));
    CZavuGestureManager::SetGestureConfig(window, config);
}

BOOL CopyImageList(const CImageList& images, CImageList& copy) {
    copy.DeleteImageList();
    CZavuToolBarImages strip;
    return images.GetSafeHandle() && strip.CreateFromImageList(images) && strip.ExportToImageList(copy);
}

bool HasPaneDataOfVersion(int version) {
    constexpr int kVersionWithout = 0x70000;
    const CZavuAppWorkspace* const workspace = GetAppWorkspace();
    return workspace && workspace->HasDataSince(version) && workspace->GetDataVersion() != kVersionWithout;
}
