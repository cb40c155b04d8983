#include <gtest/gtest.h>

#include "platform/base/Resource.h"
#include "platform/graphics/GdiObjects.h"
#include "platform/graphics/Icons.h"

TEST(PictureResource, CursorsAndIconsComeInTheAskedSize) {
    const HCURSOR cursor = LoadCursor(AfxGetInstanceHandle(), MAKEINTRESOURCE(8));
    const graphics::CursorPicture picture = graphics::GetCursorPicture(cursor);
    EXPECT_EQ(picture.hotspotX * 24, 3 * picture.width);
    EXPECT_EQ(picture.hotspotY * 12, 4 * picture.height);
    ICONINFO info{};
    const auto icon = static_cast<HICON>(LoadImage(AfxGetInstanceHandle(), MAKEINTRESOURCE(7), IMAGE_ICON, 16, 16, 0));
    ASSERT_TRUE(GetIconInfo(icon, &info));
    BITMAP bitmap{};
    GetObject(info.hbmColor, sizeof bitmap, &bitmap);
    EXPECT_EQ(bitmap.bmWidth, 16);
    DeleteObject(info.hbmColor);
    DeleteObject(info.hbmMask);
    EXPECT_TRUE(DestroyIcon(icon));
    const HBITMAP strip = LoadBitmap(AfxGetInstanceHandle(), MAKEINTRESOURCE(201));
    GetObject(strip, sizeof bitmap, &bitmap);
    EXPECT_EQ(bitmap.bmWidth, 48);
    EXPECT_TRUE(DeleteObject(strip));
    EXPECT_EQ(LoadBitmap(AfxGetInstanceHandle(), MAKEINTRESOURCE(9999)), nullptr);
}
