/*
 * Compares region arithmetic with the same operations on plain sets of pixels, where the right
 * answer is obvious. Random regions are built from small rectangles, combined, and then checked
 * pixel by pixel for their area and by ExpectSound for the form of their rectangles. Both matter,
 * because regions are compared by their rectangles and equal areas must therefore be stored alike.
 */
#include <gtest/gtest.h>

#include <random>
#include <set>
#include <utility>

#include "platform/graphics/raster/Region.h"

namespace graphics {
namespace {

constexpr int kSide = 12;
using Pixels = std::set<std::pair<int, int>>;

Pixels PixelsOf(const Region& region) {
    Pixels pixels;
    for (const RECT& part : region) {
        for (int y = part.top; y < part.bottom; ++y) {
            for (int x = part.left; x < part.right; ++x) {
                // The set refuses a pixel it already holds, which shows that two rectangles share
                // it.
                EXPECT_TRUE(pixels.emplace(x, y).second) << "rectangles overlap";
            }
        }
    }
    return pixels;
}

/// What every region must keep: sorted bands, neighbours joined, bounds exact.
void ExpectSound(const Region& region) {
    // Starts inside out and beyond any position used here, so the first rectangle replaces all
    // four sides.
    RECT bounds{kSide * 3, kSide * 3, -kSide * 3, -kSide * 3};
    const RECT* previous = nullptr;
    for (const RECT& part : region) {
        EXPECT_LT(part.left, part.right);
        EXPECT_LT(part.top, part.bottom);
        if (previous && previous->top == part.top) {
            EXPECT_EQ(previous->bottom, part.bottom);
            // Strictly less: two rectangles of a band that touch should have been joined into one.
            EXPECT_LT(previous->right, part.left);
        } else if (previous) {
            EXPECT_LE(previous->bottom, part.top);
        }
        bounds = {std::min(bounds.left, part.left), std::min(bounds.top, part.top), std::max(bounds.right, part.right),
                  std::max(bounds.bottom, part.bottom)};
        previous = &part;
    }
    // Without rectangles the bounds would still be inside out, so there is nothing to compare.
    if (!region.IsEmpty()) {
        EXPECT_TRUE(Region(bounds) == Region(region.Bounds()));
    }
}

/// Random regions against plain sets of pixels.
TEST(RegionTest, CombinesLikeSetsOfPixels) {
    // The fixed seed repeats the same regions on each run, so a failure can be reproduced. The
    // remainder in pick is used because library distributions may give other numbers elsewhere.
    std::mt19937 random(7);
    const auto pick = [&random](int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); };
    const auto make = [&] {
        Region region;
        std::vector<RECT> rects;
        // Makes one to five rectangles. A width or height of 0 can occur and must add nothing.
        for (int i = pick(5); i >= 0; --i) {
            const int left = pick(kSide);
            const int top = pick(kSide);
            rects.push_back({left, top, left + pick(6), top + pick(6)});
            region |= Region(rects.back());
        }
        // Joining all rectangles at once must give the same result as adding them one after
        // another.
        EXPECT_TRUE(Region::UnionOf(rects) == region);
        return region;
    };
    for (int round = 0; round < 2000; ++round) {
        const Region a = make();
        const Region b = make();
        const Pixels inA = PixelsOf(a);
        const Pixels inB = PixelsOf(b);
        Region both = a & b;
        Region any = a | b;
        Region rest = a - b;
        Region either = a;
        either ^= b;
        for (const Region* result : {&both, &any, &rest, &either}) {
            ExpectSound(*result);
        }
        // Rectangles end at 11 + 5 = 16 at most, so 24 columns and rows also cover empty ground
        // around them.
        for (int y = 0; y < kSide * 2; ++y) {
            for (int x = 0; x < kSide * 2; ++x) {
                const bool first = inA.count({x, y}) != 0;
                const bool second = inB.count({x, y}) != 0;
                ASSERT_EQ(both.Contains(x, y), first && second);
                ASSERT_EQ(any.Contains(x, y), first || second);
                ASSERT_EQ(rest.Contains(x, y), first && !second);
                ASSERT_EQ(either.Contains(x, y), first != second);
            }
        }
        ASSERT_TRUE((both | either) == any) << "equal areas have equal rectangles";
    }
}

TEST(RegionTest, MovesAndMirrors) {
    Region region = Region(RECT{0, 0, 2, 4}) | Region(RECT{5, 1, 9, 2});
    Region copy = region;
    copy.Offset(3, 1);
    EXPECT_TRUE(copy.Contains(3, 1));
    EXPECT_FALSE(copy.Contains(0, 0));
    EXPECT_TRUE(region.Contains(0, 0)) << "a copy is independent";
    // A span from left to right becomes 10 - right to 10 - left: {0, 2} turns into {8, 10} and {5,
    // 9} into {1, 5}. Their order within the band is reversed, so they have to be sorted anew to
    // stay sound.
    region.MirrorX(10);
    ExpectSound(region);
    EXPECT_TRUE(region.Contains(9, 0) && region.Contains(1, 1) && !region.Contains(0, 1));
}

}  // namespace
}  // namespace graphics
