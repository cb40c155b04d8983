#pragma once

#include <cstddef>
#include <filesystem>
#include <vector>

#include "tools/rescompiler/Token.h"

struct PixelSize {
    int width = 0;
    int height = 0;
};

/// A .png as it is, a .svg drawn in the given size or, with a width of 0, in its own.
std::vector<std::byte> ReadPicture(const std::filesystem::path& file, PixelSize size, const Place& place);

/// The picture as it is, for 100 %, and if it is a .svg also for higher resolutions, up to the largest.
std::vector<std::vector<std::byte>> ReadForEachResolution(const std::filesystem::path& file, int largestPercentage,
                                                          const Place& place);

std::vector<std::byte> ReadBytes(const std::filesystem::path& file, const Place& place);
