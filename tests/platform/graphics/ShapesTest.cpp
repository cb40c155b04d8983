/*
 * Paints shapes on a small canvas and compares the result with the exact pixels expected. Many
 * cases are pictures drawn in letters, which Canvas produces from the surface through Shown(): a
 * dot is white, # black, r red and b blue. Other tests go through many widths and look just beyond
 * the edge, or check that inverting twice, flood filling and dirty tracking touch the right
 * pixels. Reset and Clear give them a blank ground to start from.
 */
#include <functional>

#include "tests/platform/graphics/Canvas.h"

namespace {

HBRUSH Stock(int brush) {
    return static_cast<HBRUSH>(GetStockObject(brush));
}

// One drawing and the letters it must produce. The expected text begins and ends with a line
// break, as Shown() does.
struct Picture {
    const char* name;
    std::function<void(HDC)> draw;
    const char* expected;
};

TEST_F(Canvas, PaintsExactPixels) {
    const Picture pictures[] = {
        {"a fill leaves out its right and bottom edge",
         [](HDC dc) {
             const RECT rect{2, 1, 5, 3};
             FillRect(dc, &rect, Stock(BLACK_BRUSH));
         },
         R"(
............
..###.......
..###.......
............
............
............
............
............
)"},
        {"a negative width fills to the left, a negative height upwards",
         [](HDC dc) {
             SelectObject(dc, Stock(BLACK_BRUSH));
             // A width of -1 from column 4 covers column 3; below, a height of -2 from row 7
             // covers rows 5 and 6.
             PatBlt(dc, 4, 0, -1, 3, PATCOPY);
             PatBlt(dc, 8, 7, 2, -2, PATCOPY);
         },
         R"(
...#........
...#........
...#........
............
............
........##..
........##..
............
)"},
        {"a line does not paint its end point, in any direction",
         [](HDC dc) {
             // The end points lie in all four directions. The start at (5, 3) is painted, while
             // (9, 3), (1, 3), (5, 0) and (5, 6) stay white.
             for (const POINT end : {POINT{9, 3}, POINT{1, 3}, POINT{5, 0}, POINT{5, 6}}) {
                 MoveToEx(dc, 5, 3, nullptr);
                 LineTo(dc, end.x, end.y);
             }
         },
         R"(
............
.....#......
.....#......
..#######...
.....#......
.....#......
............
............
)"},
        {"slanted lines",
         [](HDC dc) {
             MoveToEx(dc, 0, 0, nullptr);
             // Eight columns over four rows give two pixels to each row. Where the line passes
             // exactly between two pixels, the one nearer to the start's side is taken: at column
             // 1 the height is 0.5 and row 0 is painted.
             LineTo(dc, 8, 4);
             MoveToEx(dc, 11, 0, nullptr);
             LineTo(dc, 8, 6);
         },
         R"(
##.........#
..##.......#
....##....#.
......##..#.
.........#..
.........#..
............
............
)"},
        {"a rectangle has an outline and an inside",
         [](HDC dc) {
             const HBRUSH red = CreateSolidBrush(RGB(255, 0, 0));
             SelectObject(dc, red);
             Rectangle(dc, 1, 1, 7, 5);
             // The red brush is selected out before it is deleted, so it is not in use any more.
             SelectObject(dc, Stock(WHITE_BRUSH));
             DeleteObject(red);
         },
         R"(
............
.######.....
.#rrrr#.....
.#rrrr#.....
.######.....
............
............
............
)"},
        {"a polygon without outline ends before its last row and column",
         [](HDC dc) {
             // With no outline only the inside is painted: corners at 1 and 6 fill columns 1 to 5,
             // corners at 1 and 4 fill rows 1 to 3.
             SelectObject(dc, GetStockObject(NULL_PEN));
             SelectObject(dc, Stock(BLACK_BRUSH));
             const POINT points[] = {{1, 1}, {6, 1}, {6, 4}, {1, 4}};
             Polygon(dc, points, 4);
         },
         R"(
............
.#####......
.#####......
.#####......
............
............
............
............
)"},
        {"an ellipse is even on all sides", [](HDC dc) { Ellipse(dc, 1, 0, 11, 8); },
         R"(
....####....
..##....##..
.#........#.
.#........#.
.#........#.
.#........#.
..##....##..
....####....
)"},
        {"a frame one pixel wide, whatever the pen",
         [](HDC dc) {
             const RECT rect{0, 0, 4, 4};
             FrameRect(dc, &rect, Stock(BLACK_BRUSH));
         },
         R"(
####........
#..#........
#..#........
####........
............
............
............
............
)"},
        {"a one-bit pattern: clear bits take the text colour, set bits the background colour",
         [](HDC dc) {
             // Each row takes a WORD, of which the low byte holds the eight pixels, highest bit
             // first. 0x55 starts with a clear bit, so the first row reads r, b, r, b.
             const WORD rows[] = {0x55, 0xAA, 0x55, 0xAA, 0x55, 0xAA, 0x55, 0xAA};
             const HBITMAP bits = CreateBitmap(8, 8, 1, 1, rows);
             const HBRUSH halftone = CreatePatternBrush(bits);
             // The brush keeps its own pattern and must still paint when the bitmap is gone.
             DeleteObject(bits);
             SetTextColor(dc, RGB(255, 0, 0));
             SetBkColor(dc, RGB(0, 0, 255));
             const RECT rect{0, 0, 4, 2};
             FillRect(dc, &rect, halftone);
             DeleteObject(halftone);
         },
         R"(
rbrb........
brbr........
............
............
............
............
............
............
)"},
    };
    for (const Picture& picture : pictures) {
        // Names the picture in the message when the comparison fails.
        SCOPED_TRACE(picture.name);
        Reset(kWidth, kHeight);
        picture.draw(dc);
        EXPECT_EQ(Shown(), picture.expected);
    }
}

TEST_F(Canvas, RepeatsAPatternFromItsOriginOverEveryWidth) {
    constexpr int kLongest = 40;
    constexpr int kPeriod = 5;
    const COLORREF colors[kPeriod] = {RGB(1, 0, 0), RGB(2, 0, 0), RGB(3, 0, 0), RGB(4, 0, 0), RGB(5, 0, 0)};
    // The same reds as above: a pixel has red in its third byte, a COLORREF in its lowest.
    const DWORD pixels[kPeriod] = {0x010000, 0x020000, 0x030000, 0x040000, 0x050000};
    const HBITMAP bits = CreateBitmap(kPeriod, 1, 1, 32, pixels);
    const HBRUSH brush = CreatePatternBrush(bits);
    DeleteObject(bits);
    Reset(kLongest + 2, 3);
    SetBrushOrgEx(dc, 2, 0, nullptr);
    // The canvas is not cleared between widths. Each fill is one column longer than the last, so
    // the column after it is still white unless the fill runs over.
    for (int width = 1; width <= kLongest; ++width) {
        const RECT rect{1, 1, 1 + width, 2};
        FillRect(dc, &rect, brush);
        for (int x = 1; x <= width; ++x) {
            // The pattern starts at column 2. Column 1 gives (1 - 2 + 5) % 5 = 4, the last colour;
            // without adding the period the remainder would be negative.
            ASSERT_EQ(GetPixel(dc, x, 1), colors[(x - 2 + kPeriod) % kPeriod]) << x << " of " << width;
        }
        ASSERT_EQ(GetPixel(dc, 1 + width, 1), RGB(255, 255, 255)) << width;
    }
    DeleteObject(brush);
}

TEST_F(Canvas, FillsAndInvertsEveryWidthExactly) {
    constexpr int kLongest = 70;
    Reset(kLongest + 2, 4);
    for (int width = 1; width <= kLongest; ++width) {
        const RECT rect{1, 1, 1 + width, 3};
        const std::string blank(kLongest + 2, '.');
        // One dot, width signs and 71 - width dots make up the 72 columns, so an overrun on either
        // side shows.
        const std::string painted = "." + std::string(width, '#') + std::string(kLongest + 1 - width, '.');
        const std::string expected = "\n" + blank + "\n" + painted + "\n" + painted + "\n" + blank + "\n";
        Clear();
        FillRect(dc, &rect, Stock(BLACK_BRUSH));
        EXPECT_EQ(Shown(), expected) << width;
        // Inverting white gives black, so the same picture is expected of both operations, each on
        // fresh ground.
        Clear();
        InvertRect(dc, &rect);
        EXPECT_EQ(Shown(), expected) << width;
    }
}

TEST_F(Canvas, DrawingTwiceRestoresWithInvertingOperations) {
    const RECT rect{1, 1, 9, 6};
    FillRect(dc, &rect, Stock(LTGRAY_BRUSH));
    const std::vector<DWORD> before = Pixels();
    const std::function<void()> operations[] = {
        [&] { InvertRect(dc, &rect); },
        [&] { DrawFocusRect(dc, &rect); },
        [&] { PatBlt(dc, 0, 0, 6, 6, PATINVERT); },
        [&] {
            // The pen is combined as not (pen xor ground). Applied twice, both the pen and the
            // negation cancel out and the ground is back.
            SetROP2(dc, R2_NOTXORPEN);
            MoveToEx(dc, 0, 0, nullptr);
            LineTo(dc, 11, 7);
            SetROP2(dc, R2_COPYPEN);
        },
    };
    // PATINVERT combines the ground with the selected brush, which must not be black, or nothing
    // would change.
    SelectObject(dc, Stock(GRAY_BRUSH));
    for (const auto& operation : operations) {
        operation();
        EXPECT_NE(Pixels(), before);
        operation();
        EXPECT_EQ(Pixels(), before);
    }
}

TEST_F(Canvas, WidePensCoverTheirWidth) {
    Reset(40, 40);
    const HPEN pen = CreatePen(PS_SOLID, 5, RGB(0, 0, 0));
    SelectObject(dc, pen);
    MoveToEx(dc, 10, 20, nullptr);
    LineTo(dc, 30, 20);
    for (int y = 0; y < 40; ++y) {
        // Five rows centred on 20 are 18 to 22. Column 20 is halfway along the line, far from the
        // shape of its ends.
        EXPECT_EQ(GetPixel(dc, 20, y) == RGB(0, 0, 0), y >= 18 && y < 23) << y;
    }
    SelectObject(dc, GetStockObject(BLACK_PEN));
    DeleteObject(pen);
}

TEST_F(Canvas, FloodFillStopsAtTheBorder) {
    Rectangle(dc, 1, 1, 7, 6);
    const HBRUSH red = CreateSolidBrush(RGB(255, 0, 0));
    SelectObject(dc, red);
    EXPECT_TRUE(ExtFloodFill(dc, 3, 3, RGB(255, 255, 255), FLOODFILLSURFACE));
    // The outline takes up columns 1 and 6 and rows 1 and 5, which leaves 4 by 3 inside.
    EXPECT_EQ(CountOf(0xFFFF0000), 4 * 3);
    // The start point is red by now and no longer has the colour to be replaced, so nothing is
    // filled.
    EXPECT_FALSE(ExtFloodFill(dc, 3, 3, RGB(255, 255, 255), FLOODFILLSURFACE));
    SelectObject(dc, Stock(WHITE_BRUSH));
    DeleteObject(red);
}

TEST_F(Canvas, OnlyWhatChangedIsDirty) {
    const RECT rect{3, 2, 7, 5};
    FillRect(dc, &rect, Stock(BLACK_BRUSH));
    // Taking the dirty region also empties it. An exact match needs a canvas that has nothing
    // dirty left from being set up.
    EXPECT_TRUE(surface->TakeDirty() == graphics::Region(rect));
    EXPECT_FALSE(surface->IsDirty());
}

}  // namespace
