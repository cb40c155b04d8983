#include <gtest/gtest.h>

#include "platform/app/drawing/ImageList.h"
#include "platform/windows/transfer/Clipboard.h"
#include "tests/uilib/foundation/Canvas.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/foundation/ToolBarImages.h"

namespace {

constexpr COLORREF kWhite = RGB(255, 255, 255);
constexpr COLORREF kGreen = RGB(0, 160, 0);
constexpr COLORREF kKey = RGB(255, 0, 255);

/// Two pictures of 8 x 8: a green square of 4 x 4 on the key colour, and all green.
class ToolBarImagesTest : public testing::Test {
protected:
    ToolBarImagesTest() {
        Canvas strip(16, 8, kKey);
        CZavuDrawManager draw(strip);
        draw.DrawRect(CRect(2, 2, 6, 6), kGreen, CLR_NONE);
        draw.DrawRect(CRect(8, 0, 16, 8), kGreen, CLR_NONE);
        images.SetImageSize(CSize(8, 8));
        EXPECT_EQ(images.AddImage(strip.Finish()), 0);
        images.SetTransparentColor(kKey);
    }
    CZavuToolBarImages images;
    Canvas canvas;
};

TEST_F(ToolBarImagesTest, DrawsEachPictureInItsForms) {
    EXPECT_EQ(images.GetCount(), 2);
    EXPECT_TRUE(images.Draw(&canvas, 10, 10, 0));
    EXPECT_EQ(canvas.GetPixel(12, 12), kGreen);
    EXPECT_EQ(canvas.CountOther(CRect(0, 0, 40, 40)), 16);
    EXPECT_FALSE(images.Draw(&canvas, 0, 0, 2));
    EXPECT_FALSE(images.Draw(&canvas, 0, 0, -1));

    // Disabled is grey, faded still green; both pale.
    EXPECT_TRUE(images.Draw(&canvas, 0, 20, 1, FALSE, TRUE));
    const COLORREF disabled = canvas.GetPixel(4, 24);
    EXPECT_EQ(GetRValue(disabled), GetGValue(disabled));
    EXPECT_TRUE(images.PrepareDrawImage(CSize(0, 0), TRUE));
    EXPECT_TRUE(images.Draw(&canvas, 10, 20, 1));
    EXPECT_TRUE(images.Draw(&canvas, 20, 20, 1, TRUE));
    images.EndDrawImage();
    EXPECT_GT(GetGValue(canvas.GetPixel(14, 24)), GetRValue(canvas.GetPixel(14, 24)));
    EXPECT_GT(GetRValue(canvas.GetPixel(14, 24)), 50);
    EXPECT_EQ(canvas.GetPixel(24, 24), kGreen);
}

TEST_F(ToolBarImagesTest, PlacesPicturesInRectangles) {
    using Align = CZavuToolBarImages::Align;
    const CRect rect(0, 0, 40, 20);
    const struct {
        Align horizontal;
        Align vertical;
        CRect covered;
    } cases[] = {
        {Align::Near, Align::Near, {0, 0, 8, 8}},
        {Align::Center, Align::Far, {16, 12, 24, 20}},
        {Align::Far, Align::Center, {32, 6, 40, 14}},
        {Align::Stretch, Align::Stretch, {0, 0, 40, 20}},
    };
    for (const auto& one : cases) {
        Canvas area;
        EXPECT_TRUE(images.DrawInRect(&area, rect, 1, one.horizontal, one.vertical));
        EXPECT_EQ(area.CountOther(one.covered), one.covered.Width() * one.covered.Height());
        EXPECT_EQ(area.CountOther(rect), one.covered.Width() * one.covered.Height());
    }
    // A part of the picture.
    EXPECT_TRUE(images.DrawInRect(&canvas, rect, 0, Align::Near, Align::Near, CRect(2, 2, 4, 4)));
    EXPECT_EQ(canvas.CountOther(rect), 4);
}

TEST_F(ToolBarImagesTest, ChangesAllPictures) {
    images.Recolor(kGreen, RGB(200, 0, 0));
    images.SmoothResize(2);
    EXPECT_EQ(images.GetImageSize(), CSize(16, 16));
    EXPECT_TRUE(images.Draw(&canvas, 0, 0, 1));
    // Neighbours do not run into each other.
    EXPECT_EQ(canvas.GetPixel(0, 0), RGB(200, 0, 0));
    EXPECT_EQ(canvas.CountOther(CRect(0, 0, 40, 40)), 16 * 16);

    CZavuToolBarImages copy;
    images.CopyTo(copy);
    copy.SetSingleImage();
    EXPECT_EQ(copy.GetCount(), 1);
    EXPECT_EQ(copy.GetImageSize(), CSize(32, 16));
    images.Clear();
    EXPECT_FALSE(images.PrepareDrawImage());
    EXPECT_TRUE(copy.PrepareDrawImage());
}

TEST_F(ToolBarImagesTest, OnePictureIsCopiedAndDeleted) {
    ASSERT_TRUE(images.CopyImageToClipboard(0));
    ::OpenClipboard(nullptr);
    CZavuToolBarImages copied;
    copied.SetImageSize(CSize(8, 8));
    EXPECT_EQ(copied.AddImage(static_cast<HBITMAP>(::GetClipboardData(CF_BITMAP))), 0);
    ::CloseClipboard();
    copied.Draw(&canvas, 0, 0, 0);
    EXPECT_EQ(canvas.GetPixel(4, 4), kGreen);
    EXPECT_EQ(canvas.GetPixel(0, 0), GlobalData().clrBtnFace);

    EXPECT_TRUE(images.DeleteImage(0));
    EXPECT_FALSE(images.DeleteImage(1));
    EXPECT_EQ(images.GetCount(), 1);
    images.Draw(&canvas, 0, 20, 0);
    EXPECT_EQ(canvas.GetPixel(0, 20), kGreen);
    images.MakeLighter(150);
    images.Draw(&canvas, 20, 20, 0);
    EXPECT_GT(GetGValue(canvas.GetPixel(20, 20)), GetGValue(kGreen));
}

TEST_F(ToolBarImagesTest, IconsComeAndGo) {
    const HICON icon = images.ExtractIcon(0);
    ASSERT_NE(icon, nullptr);
    EXPECT_EQ(images.AddIcon(icon), 2);
    ::DestroyIcon(icon);
    EXPECT_TRUE(images.Draw(&canvas, 0, 0, 2));
    EXPECT_EQ(canvas.GetPixel(2, 2), kGreen);
    EXPECT_EQ(canvas.CountOther(CRect(0, 0, 40, 40)), 16);
}

TEST_F(ToolBarImagesTest, MissingPicturesAreNoPictures) {
    EXPECT_FALSE(images.LoadFromResourceId(64999));
    EXPECT_EQ(images.GetCount(), 0);
    EXPECT_EQ(images.AddIcon(nullptr), -1);
    EXPECT_EQ(images.GetCount(), 0);
    EXPECT_EQ(images.ExtractIcon(0), nullptr);
}

TEST_F(ToolBarImagesTest, TheTransparentColorCanBeTakenBack) {
    EXPECT_EQ(images.SetTransparentColor(kGreen), kKey);
    images.Draw(&canvas, 0, 0, 0);
    EXPECT_EQ(canvas.GetPixel(0, 0), kKey);
    EXPECT_EQ(canvas.GetPixel(3, 3), kWhite);
    images.SetTransparentColor(CLR_NONE);
    images.Draw(&canvas, 0, 0, 0);
    EXPECT_EQ(canvas.GetPixel(3, 3), kGreen);

    CRgn region;
    region.Attach(CreateRegionFromImage(images.GetImageWell(), kKey));
    EXPECT_TRUE(region.PtInRegion(2, 2));
    EXPECT_TRUE(region.PtInRegion(15, 7));
    EXPECT_FALSE(region.PtInRegion(6, 2));
}

TEST_F(ToolBarImagesTest, GoThroughAnImageListInGray) {
    images.ConvertToGrayScale();
    CImageList list;
    ASSERT_TRUE(images.ExportToImageList(list));
    CZavuToolBarImages back;
    ASSERT_TRUE(back.CreateFromImageList(list));
    EXPECT_EQ(back.GetCount(), 2);
    back.Draw(&canvas, 0, 0, 0);
    EXPECT_EQ(canvas.GetPixel(3, 3), RGB(94, 94, 94));
    EXPECT_EQ(canvas.CountOther(CRect(0, 0, 40, 40)), 16);
}

TEST(ResourceImagesTest, CountAtTheirUsualSizeAndAreSharpAtTheScreens) {
    ::SetScreenResolution(192);
    CZavuToolBarImages images;
    images.SetImageSize(CSize(8, 8));
    EXPECT_TRUE(images.LoadFromResourceId(101));
    ::SetScreenResolution(96);
    EXPECT_TRUE(images.LoadFromResourceId(101, nullptr, TRUE));
    EXPECT_EQ(images.GetCount(), 2);
    EXPECT_EQ(images.GetImageSize(), CSize(8, 8));

    // Half a pixel of the picture is exactly one at 200 %.
    images.SmoothResize(2);
    Canvas canvas;
    images.Draw(&canvas, 0, 0, 0);
    EXPECT_EQ(canvas.GetPixel(0, 15), kGreen);
    EXPECT_EQ(canvas.CountOther(CRect(0, 0, 40, 40)), 16);

    // A bitmap of any shape can become one picture.
    images.SetImageSize(CSize(30, 5));
    EXPECT_TRUE(images.LoadFromResource(u"PAIR"));
    images.SetSingleImage();
    EXPECT_EQ(images.GetCount(), 1);
    EXPECT_EQ(images.GetImageSize(), CSize(16, 8));
}

TEST(MenuImagesTest, SignsStayInTheirSquareAtAnySize) {
    for (int glyph = 0; glyph < 40; ++glyph) {
        for (const int side : {9, 14, 18}) {
            Canvas canvas;
            const CRect rect(10, 10, 10 + side, 10 + side);
            if (!CZavuMenuImages::DrawCentered(&canvas, glyph, rect, CZavuMenuImages::kBlack, rect.Size())) {
                EXPECT_GT(glyph, CZavuMenuImages::kChevronDown);
                EXPECT_EQ(canvas.CountOther(CRect(0, 0, 40, 40)), 0);
                continue;
            }
            const int drawn = canvas.CountOther(rect);
            EXPECT_GT(drawn, side) << glyph;
            EXPECT_EQ(canvas.CountOther(CRect(0, 0, 40, 40)), drawn) << glyph;
        }
    }
}

TEST(MenuImagesTest, StandOutFromTheirGround) {
    EXPECT_EQ(CZavuMenuImages::GetSetForBackground(RGB(0, 0, 90), TRUE), CZavuMenuImages::kWhite);
    EXPECT_EQ(CZavuMenuImages::GetSetForBackground(kWhite, TRUE), CZavuMenuImages::kBlack);
    EXPECT_EQ(CZavuMenuImages::GetSetForBackground(kWhite, FALSE), CZavuMenuImages::kWhite);
    EXPECT_EQ(CZavuMenuImages::GetSetForBackground(CLR_NONE, FALSE), CZavuMenuImages::kBlack);
}

}  // namespace
