#pragma once

// Icons and cursors in resources: one picture for each size, all PNG, in the container of .ico and .cur files.

#include <cstddef>
#include <optional>
#include <span>
#include <vector>

struct IconPicture {
    std::span<const std::byte> png;
    int width = 0;
    int height = 0;
    int hotspotX = 0;
    int hotspotY = 0;
};

/// The smallest picture that is at least `width` wide, else the largest; none in data that is no icon. Reads nothing
/// outside `data`, whatever it holds.
std::optional<IconPicture> FindIconPicture(std::span<const std::byte> data, int width);

std::vector<std::byte> PackIcon(std::span<const IconPicture> pictures, bool isCursor);

/// Width and height as the PNG's header says; none if it is no PNG.
struct PictureSize {
    int width;
    int height;
};
std::optional<PictureSize> GetPngSize(std::span<const std::byte> png);
