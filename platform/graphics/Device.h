#pragma once

#include <optional>
#include <span>

#include "platform/desktop/Paper.h"
#include "platform/graphics/raster/Raster.h"

namespace graphics {

/// What stands behind a surface without pixels: paper, or the whole screen. All drawing on such a surface ends in these
/// few operations.
class Device {
public:
    virtual ~Device() = default;

    /// For GetDeviceCaps; none: as the screen.
    virtual std::optional<int> Capability(int) const { return std::nullopt; }

    /// The parts are clipped already.
    virtual void Fill(std::span<const RECT> parts, const Ink& ink, Mix mix) = 0;
    /// Premultiplied pixels over what is there, stretched to the target.
    virtual void Draw(const Region& /*clip*/, const RECT& /*target*/, const Surface& /*picture*/) {}
    virtual void Write(const Region& /*clip*/, const desktop::Paper::Line&, int /*width*/) {}
    /// What is there; transparent where that is not known.
    virtual Surface Read(const RECT& area) {
        return {area.right - area.left, area.bottom - area.top, PixelKind::kAlpha};
    }
};

/// A part of a source as a picture for a device, which can't be combined with what it shows: where the ternary code
/// would leave any destination as it is, the picture is clear.
Surface PictureByCode(const Surface& source, const RECT& part, BYTE code, const Ink& ink,
                      const MonochromeColors& colors);

}  // namespace graphics
