#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "platform/graphics/DeviceContext.h"
#include "platform/graphics/Object.h"
#include "platform/graphics/raster/Raster.h"

namespace graphics {

class Font;

/// What stands behind an HDC: the attributes that programs set, and where the drawing goes. There are three kinds of
/// positions: the program's logical ones, the device's, which count from the window's corner, and the surface's.
class Context : public Object {
public:
    static constexpr Kind kKind = Kind::kContext;

    /// What SaveDC keeps besides the clip region.
    struct State {
        Pen* pen = nullptr;
        Brush* brush = nullptr;
        Font* font = nullptr;
        Bitmap* bitmap = nullptr;  ///< only in memory contexts
        COLORREF textColor = RGB(0, 0, 0);
        COLORREF backgroundColor = RGB(255, 255, 255);
        COLORREF brushColor = RGB(255, 255, 255);
        COLORREF penColor = RGB(0, 0, 0);
        int backgroundMode = OPAQUE;
        int rasterOperation = R2_COPYPEN;
        int stretchMode = BLACKONWHITE;
        int polygonMode = ALTERNATE;
        UINT textAlign = TA_LEFT | TA_TOP;
        DWORD layout = 0;
        POINT position{};     ///< logical
        POINT brushOrigin{};  ///< device
        int mapMode = MM_TEXT;
        POINT viewportOrigin{};
        POINT windowOrigin{};
        SIZE viewportExtent{1, 1};
        SIZE windowExtent{1, 1};
        int level = 0;  ///< how many states were saved when it was last changed
    };

    /// A memory context draws into the bitmap that is selected into it.
    explicit Context(bool isMemory);
    Context(DrawingTarget target, std::function<void()> released);
    ~Context() override;

    bool IsMemory() const { return isMemory_; }
    const State& Attributes() const { return state_; }
    /// The attributes, to be written to. UpdateMapping() has to follow where positions depend on them.
    State& Change() {
        if (state_.level < savedCount_) {
            KeepState();
        }
        return state_;
    }

    HGDIOBJ SelectPen(Pen* pen) { return Replace(Change().pen, pen); }
    HGDIOBJ SelectBrush(Brush* brush) { return Replace(Change().brush, brush); }
    HGDIOBJ SelectFont(Font* font);
    HGDIOBJ SelectBitmap(Bitmap* bitmap);
    /// Copies nothing: what was there is kept when it is first changed, and mostly that is the clip region alone.
    int Save() { return ++savedCount_; }
    bool Restore(int number);

    // Where to draw.

    const DrawingTarget& Target() const { return target_; }
    void SetTarget(DrawingTarget target);
    Surface& GetSurface() { return *target_.surface; }
    /// Dots per inch.
    int Resolution() const;
    /// All clip regions together, in surface positions.
    const Region& Clip() {
        if (!isClipKnown_) {
            UpdateClip();
        }
        return clip_;
    }
    /// The program's own, if it has one. Device positions.
    const std::optional<Region>& OwnClip() const { return ownClip_.region; }
    void SetClip(Region clip) { ChangeClip() = std::move(clip); }
    void RemoveClip();
    /// Narrows the program's clip region. `rect` has device positions.
    void ClipTo(const RECT& rect) {
        std::optional<Region>& clip = ChangeClip();
        if (clip) {
            *clip &= Region(rect);
        } else {
            clip.emplace(rect);
        }
    }
    /// The program's clip region, or all of the surface where it has none. Device positions.
    Region ProgramClip() const;

    // Positions. To be told after a change to mode, origins, extents or layout.

    void UpdateMapping();
    bool IsScaled() const { return isScaled_; }
    bool IsMirrored() const { return isMirrored_; }
    double ScaleX() const { return scaleX_; }
    double ScaleY() const { return scaleY_; }
    POINT ToDevice(POINT logical) const;
    POINT ToLogical(POINT device) const;
    /// The pixel at a logical position.
    POINT ToSurface(POINT logical) const {
        if (isPlain_) {
            return {logical.x + offset_.x, logical.y + offset_.y};
        }
        const POINT device = ToDevice(logical);
        return {device.x + target_.origin.x, device.y + target_.origin.y};
    }
    /// A rectangle's edges; the answer is never turned round.
    RECT ToSurface(const RECT& logical) const {
        if (isPlain_ && logical.left <= logical.right && logical.top <= logical.bottom) {
            return {logical.left + offset_.x, logical.top + offset_.y, logical.right + offset_.x,
                    logical.bottom + offset_.y};
        }
        const RECT rect = TurnedEdges(logical);
        return {rect.left + target_.origin.x, rect.top + target_.origin.y, rect.right + target_.origin.x,
                rect.bottom + target_.origin.y};
    }
    RECT ToDeviceEdges(const RECT& logical) const {
        if (isPlain_ && logical.left <= logical.right && logical.top <= logical.bottom) {
            const LONG dx = offset_.x - target_.origin.x;
            const LONG dy = offset_.y - target_.origin.y;
            return {logical.left + dx, logical.top + dy, logical.right + dx, logical.bottom + dy};
        }
        return TurnedEdges(logical);
    }

    // What to draw with.

    DWORD PixelOf(COLORREF color) const {
        return target_.surface->Kind() == PixelKind::kMonochrome ? NearestBit(color) : ToPixel(color);
    }
    Ink PenInk() const;
    Ink InkOf(const Brush& brush) const;
    Mix PenMix() const { return static_cast<Mix>(Attributes().rasterOperation - 1); }
    MonochromeColors BitColors() const {
        return {PixelOf(Attributes().textColor), PixelOf(Attributes().backgroundColor)};
    }

private:
    template <class T>
    static HGDIOBJ Replace(T*& current, T* next) {
        HGDIOBJ previous = current->Handle();
        next->Select();
        current->Deselect();
        current = next;
        return previous;
    }
    static DWORD NearestBit(COLORREF color);
    RECT TurnedEdges(const RECT& logical) const;
    void UseBitmap();
    void KeepState();
    std::optional<Region>& ChangeClip() {
        if (ownClip_.level < savedCount_) {
            keptClips_.push_back(ownClip_);
            ownClip_.level = savedCount_;
        }
        isClipKnown_ = false;
        return ownClip_.region;
    }
    void UpdateClip() {
        isClipKnown_ = true;
        if (!OwnClip() || !OwnClip()->IsRect() || !target_.visible.IsRect()) {
            CombineClip();
            return;
        }
        const POINT origin = target_.origin;
        const RECT& own = OwnClip()->Bounds();
        const RECT& visible = target_.visible.Bounds();
        clip_.SetRect({std::max(own.left + origin.x, visible.left), std::max(own.top + origin.y, visible.top),
                       std::min(own.right + origin.x, visible.right), std::min(own.bottom + origin.y, visible.bottom)});
    }
    void CombineClip();

    struct OwnClipRegion {
        std::optional<Region> region;
        int level = 0;  // as in State
    };

    bool isMemory_;
    int savedCount_ = 0;
    State state_;
    OwnClipRegion ownClip_;
    // To be restored, the last first. What a saved state left unchanged has no entry.
    std::vector<State> keptStates_;
    std::vector<OwnClipRegion> keptClips_;
    DrawingTarget target_;
    std::function<void()> released_;
    Region clip_;
    bool isClipKnown_ = false;

    bool isPlain_ = true;
    bool isScaled_ = false;
    bool isMirrored_ = false;
    POINT offset_{};
    double scaleX_ = 1;
    double scaleY_ = 1;
};

}  // namespace graphics
