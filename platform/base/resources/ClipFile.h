#pragma once

// Short clips without sound in resources: strips with all frames side by side, one strip for each resolution.

#include <cstddef>
#include <optional>
#include <span>
#include <vector>

#include "platform/base/Types.h"

/// The kind of these resources.
inline const LPCWSTR RT_CLIP = u"CLIP";

struct Clip {
    int frames = 0;
    int milliseconds = 0;               ///< for one frame
    std::span<const std::byte> strips;  ///< as `PackIcon` packs pictures of several sizes
};

/// None in data that is no clip.
std::optional<Clip> ReadClip(std::span<const std::byte> data);
std::vector<std::byte> PackClip(const Clip& clip);
