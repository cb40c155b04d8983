#include <gtest/gtest.h>

#include "tests/uilib/foundation/Canvas.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/ToolTipParams.h"
#include "uilib/foundation/images/PngImage.h"
#include "uilib/foundation/images/ShadowRenderer.h"
#include "uilib/foundation/images/TagManager.h"

namespace {

constexpr COLORREF kWhite = RGB(255, 255, 255);
constexpr COLORREF kRed = RGB(200, 0, 0);
constexpr COLORREF kGreen = RGB(0, 160, 0);
constexpr COLORREF kBlue = RGB(0, 0, 192);

/// Two frames of 6 x 6, one under the other: blue with a red left edge of 2, and all green.
CZavuControlRenderer MakeSkin() {
    Canvas sheet(6, 12, kBlue);
    CZavuDrawManager(sheet).DrawRect(CRect(0, 0, 2, 6), kRed, CLR_NONE);
    CZavuDrawManager(sheet).DrawRect(CRect(0, 6, 6, 12), kGreen, CLR_NONE);
    CZavuControlRenderer skin;
    EXPECT_TRUE(skin.Create({sheet.Finish(), CLR_NONE, CRect(0, 0, 6, 6), CRect(2, 1, 1, 1)}));
    return skin;
}

TEST(ControlRendererTest, KeepsItsEdgesAtAnySizeAndInAnyDirection) {
    const CRect all(0, 0, 40, 40);
    const struct {
        void (*change)(CZavuControlRenderer&, Canvas&);
        CRect red;
    } cases[] = {
        {[](CZavuControlRenderer&, Canvas&) {}, {0, 0, 2, 40}},
        {[](CZavuControlRenderer& skin, Canvas&) { skin.Mirror(); }, {38, 0, 40, 40}},
        {[](CZavuControlRenderer& skin, Canvas&) { skin.Rotate(TRUE); }, {0, 0, 40, 2}},
        {[](CZavuControlRenderer& skin, Canvas&) { skin.Rotate(FALSE); }, {0, 38, 40, 40}},
        {[](CZavuControlRenderer&, Canvas& canvas) { canvas.SetLayout(LAYOUT_RTL); }, {38, 0, 40, 40}},
    };
    for (const auto& one : cases) {
        CZavuControlRenderer skin = MakeSkin();
        Canvas canvas;
        one.change(skin, canvas);
        skin.Draw(&canvas, all);
        canvas.SetLayout(0);
        EXPECT_EQ(canvas.CountOther(one.red, kRed), 0) << &one - cases;
        EXPECT_EQ(canvas.CountOther(all, kBlue), 80) << &one - cases;
    }
}

TEST(ControlRendererTest, DrawsTheFrameAskedForAndStaysInside) {
    const CZavuControlRenderer skin = MakeSkin();
    EXPECT_EQ(skin.GetImageCount(), 2);
    Canvas canvas;
    skin.DrawFrame(&canvas, CRect(0, 0, 10, 10), 1);
    EXPECT_EQ(canvas.GetPixel(1, 5), kGreen);
    EXPECT_EQ(canvas.GetPixel(5, 5), kWhite);
    skin.Draw(&canvas, CRect(20, 20, 22, 21), 1);
    EXPECT_EQ(canvas.CountOther(CRect(11, 11, 40, 40)), 2);
    // A state that it lacks is drawn as the first.
    skin.Draw(&canvas, CRect(30, 30, 40, 40), 2);
    EXPECT_EQ(canvas.GetPixel(35, 35), kBlue);
}

TEST(ShadowRendererTest, FadesTowardsItsRim) {
    CZavuShadowRenderer shadow;
    EXPECT_FALSE(shadow.Create(0));
    ASSERT_TRUE(shadow.Create(6, RGB(0, 0, 0), 0, 50));
    Canvas canvas;
    shadow.Draw(&canvas, CRect(0, 0, 40, 40));
    EXPECT_NEAR(GetRValue(canvas.GetPixel(20, 20)), 127, 2);
    for (int x = 1; x <= 6; ++x) {
        EXPECT_LT(GetRValue(canvas.GetPixel(x, 20)), GetRValue(canvas.GetPixel(x - 1, 20)));
    }
    EXPECT_EQ(canvas.GetPixel(0, 0), kWhite);
}

TEST(TagManagerTest, TakesNestedTagsOutOneByOne) {
    CZavuTagManager tags(u"<A> 1<A>2</A><A>3</A> </A><A>LTbGT</A><B>open");
    CString value;
    EXPECT_TRUE(tags.ExcludeTag(u"A", value));
    EXPECT_EQ(value, u"1<A>2</A><A>3</A>");
    EXPECT_TRUE(tags.ExcludeTag(u"A", value, TRUE));
    EXPECT_EQ(value, u"<b>");
    EXPECT_FALSE(tags.ExcludeTag(u"B", value));
    EXPECT_EQ(tags.GetBuffer(), u"<B>open");

    ASSERT_TRUE(tags.LoadFromResource(u"DOCUMENT", u"STYLE"));
    EXPECT_TRUE(tags.ExcludeTag(u"NAME", value));
    EXPECT_EQ(value, u"Straße");
}

TEST(TagManagerTest, ReadsValuesInAllTheirForms) {
    constexpr COLORREF kUnchanged = 7;
    for (const auto& [text, expected] : {std::pair<LPCTSTR, COLORREF>{u"1, 2 ,3", RGB(1, 2, 3)},
                                         {u"1,2,3,4", 0x04030201},
                                         {u"-1", CLR_NONE},
                                         {u"<B>3</B><G>2</G><R>1</R>", RGB(1, 2, 3)},
                                         {u"<A>4</A><R>1</R><G>2</G><B>3</B>", 0x04030201},
                                         {u"<R>1</R>", kUnchanged},
                                         {u"1, 2", kUnchanged}}) {
        COLORREF color = kUnchanged;
        EXPECT_EQ(CZavuTagManager(u"<C>" + CString(text) + u"</C>").ReadColor(u"C", color), expected != kUnchanged);
        EXPECT_EQ(color, expected);
    }
    for (const LPCTSTR text : {u"1,2,4,6", u"<OFFSET><X>1</X><Y>2</Y></OFFSET><SIZE>3,4</SIZE>",
                               u"<LEFTTOP>1,2</LEFTTOP><RIGHTBOTTOM>4,6</RIGHTBOTTOM>",
                               u"<TOP>2</TOP><LEFT>1</LEFT><RIGHT>4</RIGHT><BOTTOM>6</BOTTOM>"}) {
        CRect rect;
        EXPECT_TRUE(CZavuTagManager(u"<R>" + CString(text) + u"</R>").ReadRect(u"R", rect));
        EXPECT_EQ(rect, CRect(1, 2, 4, 6));
    }
    ToolTipParams params;
    EXPECT_TRUE(CZavuTagManager(u"<T><BOLD_LABEL>true</BOLD_LABEL></T>").ReadToolTipParams(u"T", params));
    EXPECT_FALSE(params.boldLabel);
    EXPECT_TRUE(params.drawIcon);
}

TEST(TagManagerTest, LoadsSkinsInAnotherColor) {
    CZavuTagManager tags(u"<S><SIZE>8,8</SIZE><CORNERS>1,1,1,1</CORNERS></S><C>0,0,96</C><D>200,0,0</D><E></E>");
    CZavuTagManager::SetRecolorPair(kBlue, kGreen);
    CZavuControlRenderer skin;
    COLORREF darker = 0;
    COLORREF other = 0;
    EXPECT_TRUE(tags.ReadControlRenderer(u"S", skin, u"PAIR"));
    tags.ReadColor(u"C", darker);
    tags.ReadColor(u"D", other);
    CZavuTagManager::SetRecolorPair(CLR_NONE, CLR_NONE);
    EXPECT_EQ(darker, RGB(0, 80, 0));
    EXPECT_EQ(other, kRed);
    Canvas canvas;
    skin.Draw(&canvas, CRect(0, 0, 40, 40), 1);
    EXPECT_EQ(canvas.CountOther(CRect(0, 0, 40, 40), kGreen), 0);
    EXPECT_FALSE(tags.ReadControlRenderer(u"E", skin, u"PAIR"));
    EXPECT_FALSE(skin.IsValid());
}

TEST(MemDCTest, DrawsAsTheContextItselfWould) {
    for (const DWORD layout : {DWORD{0}, DWORD{LAYOUT_RTL}}) {
        const auto draw = [](CDC& dc) {
            CZavuDrawManager(dc).DrawRect(CRect(8, 8, 30, 30), kWhite, kBlue);
            CRgn clip;
            clip.CreateRectRgn(10, 10, 14, 20);
            dc.SelectClipRgn(&clip);
            CZavuDrawManager(dc).DrawRect(CRect(0, 0, 40, 40), kRed, CLR_NONE);
            CZavuDrawManager(dc).HighlightRect(CRect(12, 10, 20, 20));
            dc.SelectClipRgn(nullptr);
        };
        Canvas direct;
        Canvas buffered;
        direct.SetLayout(layout);
        buffered.SetLayout(layout);
        draw(direct);
        draw(CZavuMemDC(buffered, CRect(8, 8, 30, 30)).GetDC());
        EXPECT_EQ(buffered.GetPixel(10, 10), kRed);
        for (int pixel = 0; pixel < 40 * 40; ++pixel) {
            ASSERT_EQ(buffered.GetPixel(pixel % 40, pixel / 40), direct.GetPixel(pixel % 40, pixel / 40)) << pixel;
        }
    }
}

TEST(MemDCTest, BeginsEmptyWhateverWasPaintedBefore) {
    const CRect all(0, 0, 700, 500);
    const CRect part(300, 350, 450, 460);
    for (const DWORD layout : {DWORD{0}, DWORD{LAYOUT_RTL}}) {
        Canvas canvas(all.Width(), all.Height());
        canvas.SetLayout(layout);
        CZavuMemDC(canvas, all).GetDC().FillSolidRect(&all, kRed);
        { const CZavuMemDC nothing(canvas, part); }
        EXPECT_EQ(canvas.CountOther(part, 0), 0);
        EXPECT_EQ(canvas.CountOther(all, kRed), part.Width() * part.Height());
    }
}

TEST(MemDCTest, KeepsItsPictureWhileAnotherIsPainted) {
    const CRect all(0, 0, 700, 500);
    Canvas canvas(all.Width(), all.Height());
    {
        CZavuMemDC outer(canvas, all);
        outer.GetDC().FillSolidRect(&all, kRed);
        CZavuMemDC(canvas, all).GetDC().FillSolidRect(&all, kGreen);
        EXPECT_EQ(canvas.CountOther(all, kGreen), 0);
    }
    EXPECT_EQ(canvas.CountOther(all, kRed), 0);
}

TEST(MemDCTest, IsLaidOverInAnotherSize) {
    Canvas canvas;
    CZavuDrawManager(CZavuMemDC(canvas, CRect(0, 0, 10, 10), 128, 2).GetDC())
        .DrawRect(CRect(0, 0, 10, 10), 0, CLR_NONE);
    EXPECT_NEAR(GetRValue(canvas.GetPixel(19, 19)), 127, 1);
    EXPECT_EQ(canvas.CountOther(CRect(0, 0, 40, 40)), 400);
}

TEST(PngImageTest, KeepsColorsAndAlpha) {
    CZavuPngImage image;
    ASSERT_TRUE(image.LoadFromResource(102));
    BITMAP info{};
    ::GetObject(image.GetSafeHandle(), sizeof info, &info);
    ASSERT_EQ(info.bmWidth, 2);
    const auto* const pixels = static_cast<const DWORD*>(info.bmBits);
    EXPECT_EQ(pixels[0], 0xFFFF0000u);
    EXPECT_EQ(pixels[1], 0u);
    EXPECT_FALSE(image.LoadFromResource(103));
}

}  // namespace
