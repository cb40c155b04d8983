/*
 * Loads cursors, icons, bitmaps and image lists from the program's resources and checks their
 * sizes, also at other screen resolutions. The pictures are found by number, so the tests need a
 * program that has these resources linked in. The resolution outlasts a test and has to be put
 * back.
 */
#include <gtest/gtest.h>

#include "platform/base/resources/Resource.h"
#include "platform/graphics/gdi/GdiContext.h"
#include "platform/graphics/gdi/GdiObjects.h"
#include "platform/graphics/images/Icons.h"
#include "platform/graphics/images/ImageList.h"

TEST(PictureResource, CursorsAndIconsComeInTheAskedSize) {
    const HCURSOR cursor = LoadCursor(AfxGetInstanceHandle(), MAKEINTRESOURCE(8));
    const graphics::CursorPicture picture = graphics::GetCursorPicture(cursor);
    // Multiplying crosswise keeps the check exact in whole numbers at any size: the hotspot lies
    // at 3/24 of the width and 4/12 of the height, so a picture 48 wide has it at column 6.
    EXPECT_EQ(picture.hotspotX * 24, 3 * picture.width);
    EXPECT_EQ(picture.hotspotY * 12, 4 * picture.height);
    ICONINFO info{};
    const auto icon = static_cast<HICON>(LoadImage(AfxGetInstanceHandle(), MAKEINTRESOURCE(7), IMAGE_ICON, 16, 16, 0));
    ASSERT_TRUE(GetIconInfo(icon, &info));
    BITMAP bitmap{};
    GetObject(info.hbmColor, sizeof bitmap, &bitmap);
    EXPECT_EQ(bitmap.bmWidth, 16);
    // GetIconInfo hands out bitmaps that belong to the caller, apart from the icon itself.
    DeleteObject(info.hbmColor);
    DeleteObject(info.hbmMask);
    EXPECT_TRUE(DestroyIcon(icon));
    const HBITMAP strip = LoadBitmap(AfxGetInstanceHandle(), MAKEINTRESOURCE(201));
    GetObject(strip, sizeof bitmap, &bitmap);
    EXPECT_EQ(bitmap.bmWidth, 48);
    EXPECT_TRUE(DeleteObject(strip));
    EXPECT_EQ(LoadBitmap(AfxGetInstanceHandle(), MAKEINTRESOURCE(9999)), nullptr);
}

TEST(PictureResource, BitmapsFollowTheResolution) {
    // The width is 24 * resolution / 96, so 144 gives 36.
    for (const auto& [resolution, width] : {std::pair{96, 24}, {144, 36}, {192, 48}}) {
        SetScreenResolution(resolution);
        const HBITMAP square = LoadBitmap(AfxGetInstanceHandle(), MAKEINTRESOURCE(200));
        BITMAP bitmap{};
        GetObject(square, sizeof bitmap, &bitmap);
        EXPECT_EQ(bitmap.bmWidth, width);
        DeleteObject(square);

        const HIMAGELIST images =
            ImageList_LoadImage(AfxGetInstanceHandle(), MAKEINTRESOURCE(200), 12, 0, CLR_NONE, IMAGE_BITMAP, 0);
        int imageWidth = 0;
        int imageHeight = 0;
        ImageList_GetIconSize(images, &imageWidth, &imageHeight);
        // The asked 12 pixels grow along with the bitmap, to 18 at 144. Otherwise the wider strip
        // would be cut into more than two images.
        EXPECT_EQ(imageWidth, width / 2);
        EXPECT_EQ(ImageList_GetImageCount(images), 2);
        ImageList_Destroy(images);
    }
    SetScreenResolution(96);
}
