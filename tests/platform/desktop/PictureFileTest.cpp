#include "platform/desktop/PictureFile.h"

#include <gtest/gtest.h>

namespace desktop {
namespace {

TEST(PictureFile, IsReadByItsContents) {
    constexpr DWORD kPixels[] = {0xFF102030, 0x80000000};
    const std::vector<BYTE> png = EncodePng({kPixels, 2, 1, 2}, true);
    const std::optional<Picture> fromPng = DecodePicture(png);
    ASSERT_TRUE(fromPng);
    EXPECT_EQ(fromPng->width, 2);
    EXPECT_EQ(fromPng->height, 1);
    EXPECT_EQ(fromPng->pixels, (std::vector<DWORD>{0xFF102030, 0x80000000}));

    constexpr BYTE kGif[] = {'G', 'I', 'F', '8', '9', 'a', 1, 0, 1, 0, 0x80, 0, 0, 0x10, 0x20, 0x30, 0,  0,
                             0,   ',', 0,   0,   0,   0,   1, 0, 1, 0, 0,    2, 2, 0x44, 1,    0,    ';'};
    const std::optional<Picture> fromGif = DecodePicture(kGif);
    ASSERT_TRUE(fromGif);
    EXPECT_EQ(fromGif->pixels, std::vector<DWORD>{0xFF102030});

    EXPECT_FALSE(DecodePicture(std::span(png).first(20)));
    EXPECT_FALSE(DecodePicture({}));
}

}  // namespace
}  // namespace desktop
