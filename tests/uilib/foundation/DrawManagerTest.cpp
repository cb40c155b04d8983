#include "uilib/foundation/DrawManager.h"

#include <gtest/gtest.h>

#include "tests/uilib/foundation/Canvas.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MemDC.h"

namespace {

constexpr COLORREF kWhite = RGB(255, 255, 255);
constexpr COLORREF kRed = RGB(255, 0, 0);
constexpr COLORREF kBlue = RGB(0, 0, 255);

TEST(ColorTest, GoesToHueAndBack) {
    for (int red = 0; red < 256; red += 15) {
        for (int green = 0; green < 256; green += 17) {
            for (int blue = 0; blue < 256; blue += 51) {
                const COLORREF color = RGB(red, green, blue);
                double hue = 0, saturation = 0, other = 0;
                CZavuDrawManager::RGBToHLS(color, &hue, &saturation, &other);
                ASSERT_EQ(CZavuDrawManager::HLSToRGB(hue, other, saturation), color);
                CZavuDrawManager::RGBToHSV(color, &hue, &saturation, &other);
                ASSERT_EQ(CZavuDrawManager::HSVToRGB(hue, saturation, other), color);
            }
        }
    }
}

TEST(ColorTest, Calculates) {
    using Draw = CZavuDrawManager;
    const struct {
        COLORREF found;
        COLORREF expected;
    } cases[] = {
        {Draw::ScaleColor(RGB(100, 250, 3), 110), RGB(110, 255, 3)},
        {Draw::ScaleColorChannels(RGB(200, 0, 10), 0.5, 1.1, 1), RGB(100, 26, 10)},
        {Draw::MixColors(RGB(200, 0, 100), RGB(100, 100, 100), 25), RGB(125, 75, 100)},
        {Draw::InterpolateColor(kRed, kBlue, 0), kRed},
        {Draw::InterpolateColor(kRed, kBlue, 1), kBlue},
        {Draw::InterpolateColor(RGB(10, 20, 30), RGB(20, 10, 30), 0.5), RGB(15, 15, 30)},
        {Draw::MixColorsHSV(kRed, kRed, 1, 1, 3), kRed},
        {Draw::MixColorsHSV(kRed, kRed, 1.5, 1, 1), RGB(255, 127, 127)},
        {Draw::MakeColorLighter(kRed, 0.1), RGB(255, 25, 25)},
        {Draw::MakeColorDarker(RGB(128, 128, 128), 0.5), RGB(64, 64, 64)},
    };
    for (const auto& one : cases) {
        EXPECT_EQ(one.found, one.expected) << "case " << &one - cases << std::hex << ": " << one.found;
    }
    EXPECT_TRUE(Draw::IsDarkColor(RGB(0, 0, 0)));
    EXPECT_FALSE(Draw::IsDarkColor(kRed));
    EXPECT_TRUE(Draw::IsLightColor(kWhite));
    EXPECT_FALSE(Draw::IsLightColor(kRed));
}

TEST(DrawManagerTest, GradientsRunTheWayTheySay) {
    const CRect rect(0, 0, 40, 40);
    const struct {
        BOOL horizontal;
        CPoint start;
        CPoint finish;
    } cases[] = {{TRUE, {5, 39}, {5, 0}}, {FALSE, {0, 5}, {39, 5}}};
    for (const auto& one : cases) {
        Canvas canvas;
        CZavuDrawManager(canvas).FillGradient(rect, kRed, kBlue, one.horizontal);
        EXPECT_GT(GetRValue(canvas.GetPixel(one.start)), 240);
        EXPECT_GT(GetBValue(canvas.GetPixel(one.finish)), 240);
    }

    Canvas canvas;
    CZavuDrawManager draw(canvas);
    draw.FillGradient(rect, kRed, kBlue, TRUE, 25, 50);
    EXPECT_EQ(canvas.GetPixel(0, 9), kBlue);
    EXPECT_EQ(canvas.GetPixel(0, 20), kRed);

    // Turned by 45 degrees the pure colours lie in the corners.
    draw.FillGradientAngle(rect, kRed, kBlue, 45);
    EXPECT_GT(GetRValue(canvas.GetPixel(0, 0)), 240);
    EXPECT_GT(GetBValue(canvas.GetPixel(39, 39)), 240);
    EXPECT_EQ(canvas.GetPixel(39, 0), canvas.GetPixel(0, 39));

    const COLORREF corner = canvas.GetPixel(0, 0);
    draw.FillGradientAngle(CRect(0, 0, 0, 40), kBlue, kRed, 45);
    EXPECT_EQ(canvas.GetPixel(0, 0), corner) << "an empty rectangle fills nothing";
}

TEST(DrawManagerTest, ShapesStayInTheirRectangle) {
    const CRect rect(10, 10, 30, 26);
    const struct {
        const char* name;
        void (*draw)(CZavuDrawManager&, const CRect&);
    } shapes[] = {
        {"frame", [](CZavuDrawManager& draw, const CRect& area) { draw.DrawRect(area, CLR_NONE, kRed); }},
        {"dots", [](CZavuDrawManager& draw, const CRect& area) { draw.DrawDottedRect(area, kRed); }},
        {"ellipse", [](CZavuDrawManager& draw, const CRect& area) { draw.DrawEllipse(area, kRed, kBlue); }},
    };
    for (const auto& shape : shapes) {
        Canvas canvas;
        CZavuDrawManager draw(canvas);
        shape.draw(draw, rect);
        const int drawn = canvas.CountOther(rect);
        EXPECT_GT(drawn, 0) << shape.name;
        EXPECT_EQ(canvas.CountOther(CRect(0, 0, 40, 40)), drawn) << shape.name;
    }

    // Dots alternate all the way around.
    Canvas canvas;
    CZavuDrawManager(canvas).DrawDottedRect(rect, kRed);
    EXPECT_EQ(canvas.CountOther(rect), rect.Width() + rect.Height() - 2);
    EXPECT_EQ(canvas.GetPixel(10, 10), kRed);
    EXPECT_EQ(canvas.GetPixel(11, 10), kWhite);
}

TEST(DrawManagerTest, HighlightsAllButTheTransparent) {
    const COLORREF gray = RGB(90, 90, 90);
    const COLORREF key = RGB(255, 0, 255);
    Canvas canvas(10, 10, gray);
    canvas.SetPixelV(3, 3, RGB(250, 2, 253));
    CZavuDrawManager draw(canvas);
    EXPECT_TRUE(draw.HighlightRect(CRect(0, 0, 10, 5), 120, key, 5));
    EXPECT_EQ(canvas.GetPixel(0, 0), RGB(108, 108, 108));
    EXPECT_EQ(canvas.GetPixel(3, 3), RGB(250, 2, 253));
    EXPECT_EQ(canvas.GetPixel(0, 5), gray);
    EXPECT_TRUE(draw.HighlightRect(CRect(0, 5, 10, 10)));
    const int third = (2 * 90 + GetRValue(GlobalData().clrBtnHilite)) / 3;
    EXPECT_EQ(canvas.GetPixel(0, 5), RGB(third, third, third));
    EXPECT_FALSE(draw.HighlightRect(CRect(0, 0, 5, 5), 130, CLR_NONE, 0, kRed));
}

TEST(DrawManagerTest, ShadowsFadeAndCanBeTakenBack) {
    Canvas canvas;
    const CRect rect(5, 5, 25, 25);
    CBitmap bottom;
    CBitmap right;
    CZavuDrawManager(canvas).DrawShadow(rect, 6, 100, 50, &bottom, &right);
    EXPECT_EQ(canvas.CountOther(rect), 0);
    const int near = GetRValue(canvas.GetPixel(25, 20));
    EXPECT_LT(near, 180);
    EXPECT_GT(GetRValue(canvas.GetPixel(30, 20)), near + 50);
    EXPECT_EQ(canvas.GetPixel(31, 20), kWhite);
    EXPECT_EQ(canvas.GetPixel(20, 2), kWhite);

    for (const auto& [bitmap, place] : {std::pair(&right, CPoint(25, 5)), std::pair(&bottom, CPoint(5, 25))}) {
        BITMAP size{};
        bitmap->GetBitmap(&size);
        CDC saved;
        saved.CreateCompatibleDC(nullptr);
        CBitmap* former = saved.SelectObject(bitmap);
        canvas.BitBlt(place.x, place.y, size.bmWidth, size.bmHeight, &saved, 0, 0, SRCCOPY);
        saved.SelectObject(former);
    }
    EXPECT_EQ(canvas.CountOther(CRect(0, 0, 40, 40)), 0);
}

TEST(MemDCTest, ShowsItsPictureAtTheEnd) {
    Canvas canvas;
    const CRect clip(0, 0, 20, 40);
    canvas.IntersectClipRect(&clip);
    {
        CZavuMemDC buffer(canvas, CRect(10, 10, 30, 30));
        const CRect all(0, 0, 40, 40);
        buffer.GetDC().FillSolidRect(&all, kRed);
        EXPECT_EQ(canvas.CountOther(clip), 0);
    }
    canvas.SelectClipRgn(nullptr);
    EXPECT_EQ(canvas.CountOther(CRect(0, 0, 40, 40)), 10 * 20);
    EXPECT_EQ(canvas.GetPixel(10, 10), kRed);
}

}  // namespace
