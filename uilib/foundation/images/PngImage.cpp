#include "uilib/foundation/images/PngImage.h"

#include <algorithm>

#include "platform/base/resources/Resource.h"
#include "platform/graphics/images/Picture.h"
#include "uilib/foundation/DrawManager.h"

BOOL CZavuPngImage::LoadFromResource(LPCTSTR name, HINSTANCE module) {
    constexpr LPCTSTR kKind = u"PNG";
    DeleteObject();
    const auto file = FindResourceData(module ? module : AfxFindResourceHandle(name, kKind), name, kKind);
    const std::optional<graphics::Surface> picture = file.empty() ? std::nullopt : graphics::DecodedPicture(file);
    void* bits = nullptr;
    if (!picture || !Attach(CZavuDrawManager::CreateBitmap32(CSize(picture->Width(), picture->Height()), &bits))) {
        return FALSE;
    }
    auto* to = static_cast<DWORD*>(bits);
    for (int y = 0; y < picture->Height(); ++y) {
        to = std::copy_n(picture->Row(y), picture->Width(), to);
    }
    return TRUE;
}
