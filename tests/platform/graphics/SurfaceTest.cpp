#include "platform/graphics/raster/Surface.h"

#include <gtest/gtest.h>

#include "platform/base/Geometry.h"

namespace graphics {
namespace {

constexpr DWORD kBlack = 0xFF000000;

/// Each pixel tells where it was painted, and in which round.
DWORD Painted(int round, int x, int y) {
    return kBlack | round << 20 | y << 10 | x;
}

}  // namespace

// Whoever drags a window's corner resizes it many times, out and in again.
TEST(SurfaceTest, KeepsWhatFitsAndShowsNothingOld) {
    Surface surface(300, 260);
    SIZE before{0, 0};
    int round = 0;
    for (const SIZE size : {SIZE{300, 260}, SIZE{300, 264}, SIZE{310, 270}, SIZE{312, 272}, SIZE{305, 280},
                            SIZE{330, 262}, SIZE{100, 90}, SIZE{104, 96}, SIZE{0, 50}, SIZE{500, 400}}) {
        SCOPED_TRACE(testing::Message() << size.cx << " x " << size.cy);
        surface.Resize(size.cx, size.cy);
        ASSERT_EQ(CRect(surface.Bounds()), CRect(0, 0, size.cx, size.cy));
        int wrong = 0;
        for (int y = 0; y < size.cy; ++y) {
            for (int x = 0; x < size.cx; ++x) {
                wrong += surface.Row(y)[x] != (x < before.cx && y < before.cy ? Painted(round, x, y) : kBlack);
            }
        }
        EXPECT_EQ(wrong, 0);
        ++round;
        for (int y = 0; y < size.cy; ++y) {
            for (int x = 0; x < size.cx; ++x) {
                surface.Row(y)[x] = Painted(round, x, y);
            }
        }
        before = size;
    }
}

}  // namespace graphics
