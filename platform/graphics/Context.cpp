/*
 * Works out where and in which colours a context draws: logical positions become device positions
 * through the mapping, and adding the target's origin gives surface positions. SetTarget() is the
 * centre of it, since a new target or a newly selected bitmap makes the combined clip stale and
 * renews the cached mapping. Saved states and clip regions sit on two separate stacks, which
 * Restore() unwinds by comparing levels. The functions at the end offer contexts to window code by
 * handle, and check each handle before using it.
 */
#include "platform/graphics/Context.h"

#include <cmath>
#include <tuple>
#include <utility>

#include "platform/graphics/Device.h"
#include "platform/graphics/gdi/GdiContext.h"
#include "platform/graphics/gdi/GdiObjects.h"
#include "platform/graphics/text/Font.h"

namespace graphics {
namespace {

/// The bitmap that a new memory context holds until it gets a real one.
Bitmap* FirstBitmap() {
    // One bitmap shared by all memory contexts, made at the first call and registered for good, so
    // no context owns it.
    static Bitmap* const bitmap = [] {
        auto made = std::make_unique<Bitmap>();
        made->surface = std::make_shared<Surface>(1, 1, PixelKind::kMonochrome);
        return Find<Bitmap>(RegisterForGood(std::move(made)));
    }();
    return bitmap;
}

constexpr double kInch = 25.4;  // millimetres

/// Device pixels for one logical unit; rows of the metric modes count upwards.
std::pair<double, double> ScaleOf(const Context::State& state, double resolution) {
    switch (state.mapMode) {
        case MM_LOMETRIC:
            return {resolution / kInch / 10, -resolution / kInch / 10};
        case MM_HIMETRIC:
            return {resolution / kInch / 100, -resolution / kInch / 100};
        case MM_LOENGLISH:
            return {resolution / 100, -resolution / 100};
        case MM_HIENGLISH:
            return {resolution / 1000, -resolution / 1000};
        case MM_TWIPS:
            return {resolution / 1440, -resolution / 1440};
        case MM_ISOTROPIC:
        case MM_ANISOTROPIC:
            // The cast comes before the division: a viewport of 1 over a window of 2 gives 0.5,
            // where whole numbers would give 0.
            return {static_cast<double>(state.viewportExtent.cx) / state.windowExtent.cx,
                    static_cast<double>(state.viewportExtent.cy) / state.windowExtent.cy};
        default:
            return {1, 1};
    }
}

// Halves go up on both sides of zero: 2.5 becomes 3 and -2.5 becomes -2.
LONG Round(double value) {
    return static_cast<LONG>(std::floor(value + 0.5));
}

void SelectAll(const Context::State& state) {
    state.pen->Select();
    state.brush->Select();
    state.font->Select();
    if (state.bitmap) {
        state.bitmap->Select();
    }
}

void DeselectAll(const Context::State& state) {
    state.pen->Deselect();
    state.brush->Deselect();
    state.font->Deselect();
    if (state.bitmap) {
        state.bitmap->Deselect();
    }
}

}  // namespace

// Without a bitmap there is no surface yet, and Resolution() and PixelOf() rely on one; the other
// constructor therefore calls SetTarget() at once.
Context::Context(bool isMemory) : Object(kKind), isMemory_(isMemory) {
    State& state = Change();
    state.pen = Find<Pen>(GetStockObject(BLACK_PEN));
    state.brush = Find<Brush>(GetStockObject(WHITE_BRUSH));
    state.font = Find<Font>(GetStockObject(SYSTEM_FONT));
    state.bitmap = isMemory ? FirstBitmap() : nullptr;
    SelectAll(state);
    if (isMemory) {
        UseBitmap();
    }
}

Context::Context(DrawingTarget target, std::function<void()> released) : Context(false) {
    released_ = std::move(released);
    SetTarget(std::move(target));
}

// Each kept state holds selections of its own, so all of them are given back, not just the current
// ones. `released_` runs last, while the members still exist.
Context::~Context() {
    DeselectAll(state_);
    for (const State& state : keptStates_) {
        DeselectAll(state);
    }
    if (released_) {
        released_();
    }
}

HGDIOBJ Context::SelectFont(Font* font) {
    return Replace(Change().font, font);
}

HGDIOBJ Context::SelectBitmap(Bitmap* bitmap) {
    // A bitmap can't be in two contexts at once, except the shared first one; selecting the
    // current one again is allowed. The test comes before Change(), so a refusal leaves the state
    // untouched.
    const bool isTaken = bitmap != FirstBitmap() && bitmap != Attributes().bitmap && bitmap->IsSelected();
    if (!isMemory_ || isTaken) {
        return nullptr;
    }
    HGDIOBJ previous = Replace(Change().bitmap, bitmap);
    UseBitmap();
    return previous;
}

void Context::UseBitmap() {
    const std::shared_ptr<Surface>& surface = Attributes().bitmap->surface;
    SetTarget({surface, {}, surface->Width(), Region(surface->Bounds())});
}

void Context::KeepState() {
    // The copy keeps its old level and selections. SelectAll() then adds a second set for the
    // current state, which Restore() takes back.
    keptStates_.push_back(state_);
    state_.level = savedCount_;
    SelectAll(state_);
}

bool Context::Restore(int number) {
    // `left` is the number of saves that remain. After three saves, -1 leaves 2 and 1 leaves 0; 0
    // gives -1 and is refused, as is 4.
    const int left = number < 0 ? savedCount_ + number : number - 1;
    if (left < 0 || left >= savedCount_) {
        return false;
    }
    savedCount_ = left;
    while (ownClip_.level > left) {
        ownClip_ = std::move(keptClips_.back());
        keptClips_.pop_back();
        isClipKnown_ = false;
    }
    if (state_.level <= left) {
        return true;
    }
    // With changes after the first and third of three saves, the levels are 0 and 1 on the stack
    // and 3 here. Restore(2) leaves one save, so a single step brings back level 1. The state that
    // returns still has its selections and needs no SelectAll().
    while (state_.level > left) {
        DeselectAll(state_);
        state_ = keptStates_.back();
        keptStates_.pop_back();
    }
    if (isMemory_) {
        UseBitmap();
    } else {
        UpdateMapping();
    }
    return true;
}

void Context::SetTarget(DrawingTarget target) {
    target_ = std::move(target);
    if (!target_.surface) {
        // A window without pixels: drawing has to go nowhere, not fail.
        target_.surface = std::make_shared<Surface>(0, 0);
    }
    isClipKnown_ = false;
    UpdateMapping();
}

int Context::Resolution() const {
    const Device* const device = target_.surface->GetDevice();
    return (device ? device->Capability(LOGPIXELSX) : std::nullopt).value_or(GetScreenResolution());
}

void Context::CombineClip() {
    clip_ = target_.visible;
    if (OwnClip()) {
        Region own = *OwnClip();
        // The program's region counts from the window's corner, the visible one from the
        // surface's, so it is moved before the two are intersected.
        own.Offset(target_.origin.x, target_.origin.y);
        clip_ &= own;
    }
}

// Goes through ChangeClip(), so that a region set before the last save can still be restored.
void Context::RemoveClip() {
    ChangeClip().reset();
}

Region Context::ProgramClip() const {
    if (OwnClip()) {
        return *OwnClip();
    }
    Region all(target_.surface->Bounds());
    all.Offset(-target_.origin.x, -target_.origin.y);
    return all;
}

void Context::UpdateMapping() {
    // Plain MM_TEXT skips the scale, but a context that was scaled before has to pass here once
    // more to get back to 1.
    if (Attributes().mapMode != MM_TEXT || isScaled_) {
        std::tie(scaleX_, scaleY_) = ScaleOf(Attributes(), Resolution());
        isScaled_ = scaleX_ != 1 || scaleY_ != 1;
    }
    isMirrored_ = (Attributes().layout & LAYOUT_RTL) != 0;
    isPlain_ = !isScaled_ && !isMirrored_;
    // Serves only the plain case, where origins can be added without scaling or mirroring.
    offset_ = {target_.origin.x + Attributes().viewportOrigin.x - Attributes().windowOrigin.x,
               target_.origin.y + Attributes().viewportOrigin.y - Attributes().windowOrigin.y};
}

POINT Context::ToDevice(POINT logical) const {
    POINT point{logical.x - Attributes().windowOrigin.x, logical.y - Attributes().windowOrigin.y};
    if (isScaled_) {
        point = {Round(point.x * scaleX_), Round(point.y * scaleY_)};
    }
    point.x += Attributes().viewportOrigin.x;
    point.y += Attributes().viewportOrigin.y;
    if (isMirrored_) {
        point.x = target_.width - 1 - point.x;
    }
    return point;
}

// Undoes the steps of ToDevice() in reverse order. Rounding can make the way back inexact when
// scaled.
POINT Context::ToLogical(POINT device) const {
    if (isMirrored_) {
        device.x = target_.width - 1 - device.x;
    }
    POINT point{device.x - Attributes().viewportOrigin.x, device.y - Attributes().viewportOrigin.y};
    if (isScaled_) {
        point = {Round(point.x / scaleX_), Round(point.y / scaleY_)};
    }
    return {point.x + Attributes().windowOrigin.x, point.y + Attributes().windowOrigin.y};
}

// In a mirrored width of 100, edges 10 and 30 become 89 and 69, then 90 and 70; sorted, they cover
// pixels 70 to 89.
RECT Context::TurnedEdges(const RECT& logical) const {
    POINT first = ToDevice({logical.left, logical.top});
    POINT second = ToDevice({logical.right, logical.bottom});
    if (isMirrored_) {
        // Pixels are mirrored, and an edge lies between two of them.
        ++first.x;
        ++second.x;
    }
    return {std::min(first.x, second.x), std::min(first.y, second.y), std::max(first.x, second.x),
            std::max(first.y, second.y)};
}

DWORD Context::NearestBit(COLORREF color) {
    // The weights add up to 10, so the sum reaches 2550 and a grey of 128 is the first to count as
    // white.
    const DWORD brightness = GetRValue(color) * 3 + GetGValue(color) * 6 + GetBValue(color);
    return brightness >= 1280 ? 0xFFFFFFFF : kOpaqueBits;
}

Ink Context::PenInk() const {
    return {PixelOf(Attributes().pen->takesContextColor ? Attributes().penColor : Attributes().pen->color)};
}

Ink Context::InkOf(const Brush& brush) const {
    if (!brush.pattern) {
        return {PixelOf(brush.takesContextColor ? Attributes().brushColor : brush.color)};
    }
    Ink ink;
    // The ink only borrows the pattern, so the brush has to outlive it.
    ink.pattern = brush.pattern.get();
    ink.origin = {Attributes().brushOrigin.x + target_.origin.x, Attributes().brushOrigin.y + target_.origin.y};
    if (brush.style == BS_HATCHED) {
        ink.clearPixel = PixelOf(brush.color);
        // Unless the background is opaque, the gaps between hatch lines get 0 instead of a colour.
        ink.setPixel = Attributes().backgroundMode == OPAQUE ? PixelOf(Attributes().backgroundColor) : 0;
    } else {
        ink.clearPixel = PixelOf(Attributes().textColor);
        ink.setPixel = PixelOf(Attributes().backgroundColor);
    }
    return ink;
}

// Contexts for windows.

HDC CreateContext(DrawingTarget target, std::function<void()> released) {
    return static_cast<HDC>(Register(std::make_unique<Context>(std::move(target), std::move(released))));
}

void SetContextTarget(HDC context, DrawingTarget target) {
    if (Context* found = Find<Context>(context)) {
        found->SetTarget(std::move(target));
    }
}

bool ReleaseContext(HDC context) {
    return Find<Context>(context) && Delete(context);
}

DrawingTarget GetContextTarget(HDC context) {
    Context* found = Find<Context>(context);
    if (!found) {
        return {};
    }
    DrawingTarget target = found->Target();
    // Hands out the combined clip, so that whoever draws with this target keeps to the program's
    // region too.
    target.visible = found->Clip();
    return target;
}

}  // namespace graphics
