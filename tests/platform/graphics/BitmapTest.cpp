#include "platform/base/resources/Resource.h"
#include "tests/platform/graphics/Canvas.h"

namespace {

class BitmapTest : public Canvas {
protected:
    BitmapTest() : memory(CreateCompatibleDC(dc)) {}
    ~BitmapTest() override {
        DeleteDC(memory);
        for (const HBITMAP bitmap : made) {
            DeleteObject(bitmap);
        }
    }

    /// A 32-bit section, bottom up, selected into the memory context.
    DWORD* Select(int width, int height) {
        BITMAPINFO info{};
        info.bmiHeader = {sizeof(BITMAPINFOHEADER), width, height, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
        LPVOID bits = nullptr;
        made.push_back(CreateDIBSection(dc, &info, DIB_RGB_COLORS, &bits, nullptr, 0));
        EXPECT_NE(SelectObject(memory, made.back()), nullptr);
        return static_cast<DWORD*>(bits);
    }

    HDC memory;
    std::vector<HBITMAP> made;
};

TEST_F(BitmapTest, SectionsShareTheirMemoryBottomUp) {
    DWORD* bits = Select(4, 3);
    EXPECT_EQ(bits[0], 0u) << "starts transparent";
    SetPixel(memory, 1, 0, RGB(255, 0, 0));
    EXPECT_EQ(bits[2 * 4 + 1], 0xFFFF0000) << "the top row comes last, and plain drawing is opaque";
    bits[0] = 0xFF0000FF;
    EXPECT_EQ(GetPixel(memory, 0, 2), RGB(0, 0, 255));
    PatBlt(memory, 0, 0, 4, 3, BLACKNESS);
    EXPECT_EQ(bits[0], 0u) << "cleared to transparent";

    DIBSECTION section{};
    EXPECT_EQ(GetObject(made.back(), sizeof(section), &section), static_cast<int>(sizeof(section)));
    EXPECT_EQ(section.dsBm.bmBits, bits);
    EXPECT_EQ(section.dsBmih.biHeight, 3);
}

TEST_F(BitmapTest, ABitmapBelongsToOneContextAtATime) {
    Select(2, 2);
    const HDC other = CreateCompatibleDC(nullptr);
    EXPECT_EQ(SelectObject(other, made.back()), nullptr);
    EXPECT_EQ(SelectObject(dc, made.back()), nullptr) << "windows have their own pixels";
    DeleteDC(other);
}

TEST_F(BitmapTest, CopiesWithEveryRasterOperation) {
    struct Case {
        DWORD operation;
        DWORD expected;  // from source 0x0F0F0F, destination 0x333333, brush 0x555555
    };
    const Case cases[] = {{SRCCOPY, 0x0F0F0F},     {SRCPAINT, 0x3F3F3F},  {SRCAND, 0x030303},
                          {SRCINVERT, 0x3C3C3C},   {SRCERASE, 0x0C0C0C},  {NOTSRCCOPY, 0xF0F0F0},
                          {NOTSRCERASE, 0xC0C0C0}, {MERGECOPY, 0x050505}, {MERGEPAINT, 0xF3F3F3},
                          {PATCOPY, 0x555555},     {PATPAINT, 0xF7F7F7},  {PATINVERT, 0x666666},
                          {DSTINVERT, 0xCCCCCC},   {BLACKNESS, 0x000000}, {WHITENESS, 0xFFFFFF}};
    DWORD* bits = Select(1, 1);
    const HBRUSH brush = CreateSolidBrush(0x555555);
    SelectObject(dc, brush);
    for (const Case& test : cases) {
        bits[0] = 0x000F0F0F;  // the target stays opaque
        SetPixel(dc, 0, 0, 0x333333);
        BitBlt(dc, 0, 0, 1, 1, memory, 0, 0, test.operation);
        EXPECT_EQ(surface->Row(0)[0], 0xFF000000 | test.expected) << std::hex << test.operation;
    }
    SelectObject(dc, GetStockObject(WHITE_BRUSH));
    DeleteObject(brush);
}

TEST_F(BitmapTest, OneBitCopiesTakeAndGiveColours) {
    const BYTE rows[] = {0xA0, 0};
    made.push_back(CreateBitmap(4, 1, 1, 1, rows));
    SelectObject(memory, made.back());
    SetTextColor(dc, RGB(255, 0, 0));
    SetBkColor(dc, RGB(0, 0, 255));
    BitBlt(dc, 0, 0, 4, 1, memory, 0, 0, SRCCOPY);
    EXPECT_EQ(Shown().substr(1, 5), "brbr.") << "set bits become the background colour";

    PatBlt(memory, 0, 0, 4, 1, BLACKNESS);
    BitBlt(memory, 0, 0, 4, 1, dc, 0, 0, SRCCOPY);
    BYTE back[2]{};
    GetBitmapBits(made.back(), sizeof(back), back);
    EXPECT_EQ(back[0], 0xA0) << "the background colour becomes set bits";
}

TEST_F(BitmapTest, OverlappingCopiesInOneSurface) {
    for (int x = 0; x < 4; ++x) {
        SetPixel(dc, x, 0, x % 2 == 0 ? RGB(255, 0, 0) : RGB(0, 0, 255));
    }
    BitBlt(dc, 1, 0, 4, 1, dc, 0, 0, SRCCOPY);
    EXPECT_EQ(Shown().substr(1, 6), "rrbrb.");
    BitBlt(dc, 0, 0, 4, 1, dc, 1, 0, SRCCOPY);
    EXPECT_EQ(Shown().substr(1, 6), "rbrbb.");
}

TEST_F(BitmapTest, BlendsPremultipliedPixels) {
    DWORD* bits = Select(3, 1);
    bits[0] = 0x80800000;  // half red
    bits[1] = 0x00000000;
    bits[2] = 0xFF00FF00;
    AlphaBlend(dc, 0, 0, 3, 1, memory, 0, 0, 3, 1, {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA});
    EXPECT_EQ(surface->Row(0)[0], 0xFFFF7F7F);
    EXPECT_EQ(surface->Row(0)[1], 0xFFFFFFFF);
    EXPECT_EQ(surface->Row(0)[2], 0xFF00FF00);
    AlphaBlend(dc, 0, 1, 3, 1, memory, 0, 0, 3, 1, {AC_SRC_OVER, 0, 0, AC_SRC_ALPHA});
    EXPECT_EQ(surface->Row(1)[2], 0xFFFFFFFF) << "a constant alpha of 0 shows nothing";
}

TEST_F(BitmapTest, BlendsAnyMixtureOfSolidSoftAndClearPixels) {
    constexpr DWORD kKinds[] = {0, 0x40201008, 0xFF123456};
    constexpr int kLongest = 7;
    DWORD* bits = Select(kLongest, 1);
    std::size_t mixtures = 1;
    for (int width = 1; width <= kLongest; ++width) {
        mixtures *= std::size(kKinds);
        for (std::size_t mixture = 0; mixture < mixtures; ++mixture) {
            for (std::size_t x = 0, rest = mixture; x < kLongest; ++x, rest /= std::size(kKinds)) {
                bits[x] = kKinds[rest % std::size(kKinds)];
            }
            Clear();
            AlphaBlend(dc, 1, 0, width, 1, memory, 0, 0, width, 1, {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA});
            for (int x = 0; x < width; ++x) {
                const DWORD expected = bits[x] == kKinds[1] ? 0xFFDFCFC7 : bits[x] == 0 ? 0xFFFFFFFF : bits[x];
                ASSERT_EQ(surface->Row(0)[x + 1], expected)
                    << "pixel " << x << " of " << width << ", mixture " << mixture;
            }
            ASSERT_EQ(surface->Row(0)[0] & surface->Row(0)[width + 1], 0xFFFFFFFF);
        }
    }
}

TEST_F(BitmapTest, LeavesOutTheTransparentColour) {
    DWORD* bits = Select(2, 1);
    bits[0] = 0xFFFF00FF;
    bits[1] = 0xFF000000;
    TransparentBlt(dc, 0, 0, 4, 2, memory, 0, 0, 2, 1, RGB(255, 0, 255));
    EXPECT_EQ(Shown().substr(1, 5), "..##.");
}

TEST_F(BitmapTest, StretchesAndMirrors) {
    DWORD* bits = Select(2, 1);
    bits[0] = 0xFFFF0000;
    bits[1] = 0xFF0000FF;
    StretchBlt(dc, 0, 0, 4, 1, memory, 0, 0, 2, 1, SRCCOPY);
    EXPECT_EQ(Shown().substr(1, 5), "rrbb.");
    StretchBlt(dc, 0, 0, 4, 1, memory, 2, 0, -2, 1, SRCCOPY);
    EXPECT_EQ(Shown().substr(1, 5), "bbrr.");
    SetStretchBltMode(dc, HALFTONE);
    StretchBlt(dc, 0, 0, 1, 1, memory, 0, 0, 2, 1, SRCCOPY);
    EXPECT_EQ(surface->Row(0)[0], 0xFF800080) << "smaller pictures are averaged";
}

TEST_F(BitmapTest, ReadsAndWritesPackedPixels) {
    struct {
        BITMAPINFOHEADER header{sizeof(BITMAPINFOHEADER), 3, 2, 1, 8, BI_RGB, 0, 0, 0, 3, 0};
        RGBQUAD colors[3]{{0, 0, 255, 0}, {0, 255, 0, 0}, {255, 0, 0, 0}};
    } info;
    // Rows from the bottom, padded to four bytes; index 7 is not in the palette.
    const BYTE bits[] = {0, 1, 2, 0, 2, 1, 7, 0};
    const auto* bitmapInfo = reinterpret_cast<const BITMAPINFO*>(&info);
    EXPECT_EQ(SetDIBitsToDevice(dc, 0, 0, 3, 2, 0, 0, 0, 2, bits, bitmapInfo, DIB_RGB_COLORS), 2);
    EXPECT_EQ(Shown().substr(1, 3), "bg#");
    EXPECT_EQ(Shown().substr(kWidth + 2, 3), "rgb");

    info.header.biWidth = 1 << 30;
    EXPECT_EQ(SetDIBitsToDevice(dc, 0, 0, 3, 2, 0, 0, 0, 2, bits, bitmapInfo, DIB_RGB_COLORS), 0);
}

TEST_F(BitmapTest, ImageListsKeepTransparency) {
    DWORD* bits = Select(4, 2);
    std::fill_n(bits, 8, 0xFFFF00FF);
    bits[0] = 0xFF000000;  // lower left of the first image
    bits[7] = 0xFF0000FF;  // upper right of the second
    const HIMAGELIST list = ImageList_Create(2, 2, ILC_COLOR32 | ILC_MASK, 0, 1);
    EXPECT_EQ(ImageList_AddMasked(list, made.back(), RGB(255, 0, 255)), 0);
    EXPECT_EQ(ImageList_GetImageCount(list), 2);
    ImageList_Draw(list, 0, dc, 0, 0, ILD_TRANSPARENT);
    ImageList_Draw(list, 1, dc, 3, 0, ILD_TRANSPARENT);
    EXPECT_EQ(Shown().substr(1, 6), "....b.");
    EXPECT_EQ(Shown().substr(kWidth + 2, 6), "#.....");

    const HICON icon = ImageList_GetIcon(list, 1, ILD_NORMAL);
    EXPECT_EQ(ImageList_AddIcon(list, icon), 2);
    EXPECT_TRUE(ImageList_Remove(list, 0));
    Clear();
    ImageList_Draw(list, 0, dc, 0, 0, ILD_TRANSPARENT);
    ImageList_Draw(list, 1, dc, 3, 0, ILD_TRANSPARENT);
    EXPECT_EQ(Shown().substr(1, 6), ".b..b.") << "removing closes the gap; an icon keeps its picture";
    EXPECT_TRUE(DestroyIcon(icon));
    EXPECT_FALSE(DrawIcon(dc, 0, 0, icon));
    EXPECT_TRUE(ImageList_Destroy(list));
    EXPECT_FALSE(ImageList_Draw(list, 0, dc, 0, 0, ILD_NORMAL));
}

TEST_F(BitmapTest, ProgramsReadAnImageListThroughItsBitmap) {
    constexpr int kSide = 16;
    DWORD* bits = Select(3 * kSide, kSide);
    std::fill_n(bits, 3 * kSide * kSide, 0xFF0000FF);
    const HIMAGELIST list = ImageList_Create(kSide, kSide, ILC_COLOR32, 0, 1);
    for (const int count : {3, 6, 9}) {
        ImageList_Add(list, made.back(), nullptr);
        IMAGEINFO info{};
        ASSERT_TRUE(ImageList_GetImageInfo(list, count - 1, &info));
        DIBSECTION section{};
        ASSERT_NE(GetObject(info.hbmImage, sizeof section, &section), 0);
        const auto* const lowestRow =
            static_cast<const DWORD*>(section.dsBm.bmBits) + (kSide - 1) * section.dsBm.bmWidthBytes / sizeof(DWORD);
        EXPECT_EQ(std::count(lowestRow, lowestRow + count * kSide, 0xFF0000FF), count * kSide);
    }
    ImageList_Destroy(list);
}

TEST_F(BitmapTest, SystemIconsAndCursorsAreShared) {
    const HICON icon = LoadIcon(nullptr, IDI_WARNING);
    ASSERT_NE(icon, nullptr);
    EXPECT_EQ(LoadIcon(nullptr, IDI_WARNING), icon);
    EXPECT_TRUE(DestroyIcon(icon));
    ICONINFO info{};
    EXPECT_TRUE(GetIconInfo(icon, &info)) << "a shared icon stays";
    DeleteObject(info.hbmColor);
    DeleteObject(info.hbmMask);
    EXPECT_EQ(graphics::GetCursorPicture(LoadCursor(nullptr, IDC_IBEAM)).systemShape, 32513);
    EXPECT_EQ(LoadIcon(GetModuleHandle(nullptr), MAKEINTRESOURCE(4711)), nullptr);
}

TEST_F(BitmapTest, PicturesFromResourcesKeepTransparency) {
    // All are red on the left and clear on the right.
    const HINSTANCE module = GetModuleHandle(nullptr);
    Reset(40, 40);
    DrawIconEx(dc, 0, 0, LoadIcon(module, MAKEINTRESOURCE(7)), 16, 16, 0, nullptr, DI_NORMAL);
    EXPECT_EQ(surface->Row(8)[0], 0xFFFF0000);
    EXPECT_EQ(surface->Row(8)[15], 0xFFFFFFFF);
    const graphics::CursorPicture cursor = graphics::GetCursorPicture(LoadCursor(module, MAKEINTRESOURCE(8)));
    ASSERT_NE(cursor.pixels, nullptr);
    EXPECT_EQ(cursor.pixels[0], 0xFFFF0000);
    EXPECT_EQ(cursor.pixels[cursor.width - 1], 0u);
}

}  // namespace
