/*
 * Turns clip resources into a Clip and back: a header with frame count and frame time, then the
 * bytes of the strips, untouched.
 */
#include "platform/base/resources/ClipFile.h"

#include <algorithm>
#include <cstring>

namespace {

struct ClipHeader {
    WORD frames;
    WORD milliseconds;
};

}  // namespace

std::optional<Clip> ReadClip(std::span<const std::byte> data) {
    ClipHeader header{};
    if (data.size() < sizeof header) {
        return std::nullopt;
    }
    std::memcpy(&header, data.data(), sizeof header);
    if (header.frames == 0 || header.milliseconds == 0) {
        return std::nullopt;
    }
    // The strips stay a view into `data`, which must outlive the clip. A bare header gives a clip
    // with empty strips.
    return Clip{header.frames, header.milliseconds, data.subspan(sizeof header)};
}

std::vector<std::byte> PackClip(const Clip& clip) {
    const ClipHeader header = {static_cast<WORD>(clip.frames), static_cast<WORD>(clip.milliseconds)};
    std::vector<std::byte> data(sizeof header + clip.strips.size());
    std::memcpy(data.data(), &header, sizeof header);
    std::ranges::copy(clip.strips, data.begin() + sizeof header);
    return data;
}
