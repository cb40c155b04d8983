/*
 * Implements the GDI calls on a device context: attributes, selected objects, coordinate mapping
 * and the program's clip region. Calls that take an HDC look it up as a Context first, directly or
 * through a helper, and answer with a failure value when there is none. Plain attributes go
 * through Exchange and Read, while origins, extents, map mode and layout go through Place, which
 * also renews the mapping. Clip regions are kept with columns counted from the left, so region
 * handles pass through InLayout on the way in and out. Screen size and resolution are shared by
 * all contexts and fill in where the target's device gives no answer.
 */
#include "platform/graphics/gdi/GdiContext.h"

#include <utility>

#include "platform/graphics/Context.h"
#include "platform/graphics/Device.h"
#include "platform/graphics/gdi/GdiObjects.h"
#include "platform/graphics/text/Font.h"

using namespace graphics;

namespace {

// Ten times 25.4, so that GetDeviceCaps can work out millimetres in whole numbers.
constexpr int kMillimetresPerInchTimes10 = 254;

// The defaults hold until SetScreenResolution or SetScreenSize replaces them. GetDeviceCaps
// divides by the resolution, so it must not be 0.
struct Screen {
    int resolution = 96;
    int width = 1920;
    int height = 1080;
};
Screen screen;

/// Sets one attribute and answers what it was; `failure` for a context that is gone.
template <class T, class Value>
T Exchange(HDC context, T Context::State::*attribute, Value value, T failure) {
    // T comes from the field and the failure value, which must agree; the new value may have
    // another type and is converted on storing.
    Context* found = Find<Context>(context);
    return found ? std::exchange(found->Change().*attribute, static_cast<T>(value)) : failure;
}
template <class T>
T Read(HDC context, T Context::State::*attribute, T failure) {
    const Context* found = Find<Context>(context);
    return found ? found->Attributes().*attribute : failure;
}
template <class T>
BOOL ReadInto(HDC context, T Context::State::*attribute, T* value) {
    const Context* found = Find<Context>(context);
    // A null pointer counts as failure here just as a missing context does, which SetExtent has to
    // allow for.
    if (!found || !value) {
        return FALSE;
    }
    *value = found->Attributes().*attribute;
    return TRUE;
}

/// Changes an origin or extent, on which all positions depend.
template <class T>
BOOL Place(HDC context, T Context::State::*attribute, T value, T* previous) {
    Context* found = Find<Context>(context);
    if (!found) {
        return FALSE;
    }
    // The old value is kept in a local because the store comes first; callers may pass null when
    // they don't want it.
    const T old = std::exchange(found->Change().*attribute, value);
    if (previous) {
        *previous = old;
    }
    // Must follow the store: the mapping is renewed from the attributes, and conversions would
    // otherwise go on with the old ones.
    found->UpdateMapping();
    return TRUE;
}
BOOL Shift(HDC context, POINT Context::State::*attribute, int x, int y, POINT* previous) {
    // A missing context reads as a zero point here, but that is never stored because Place looks
    // the context up again and fails. An origin of (10, 5) shifted by (3, -5) becomes (13, 0).
    const POINT old = Read(context, attribute, POINT{});
    return Place(context, attribute, POINT{old.x + x, old.y + y}, previous);
}
/// Extents only count in the two free modes, and none may be 0.
BOOL SetExtent(HDC context, SIZE Context::State::*attribute, int width, int height, SIZE* previous) {
    // A missing context gives mode 0, which is neither free mode, so it ends in the branch below
    // and answers FALSE there.
    const int mode = GetMapMode(context);
    if (width == 0 || height == 0) {
        return FALSE;
    }
    if (mode != MM_ISOTROPIC && mode != MM_ANISOTROPIC) {
        // In the fixed modes the call succeeds without changing anything and reports the current
        // extent. ReadInto also fails when previous is null, so the second lookup decides whether
        // the context exists.
        return ReadInto(context, attribute, previous) || Find<Context>(context) != nullptr;
    }
    return Place(context, attribute, SIZE{width, height}, previous);
}

// Emptiness is tested first, so that a region without area is reported as NULLREGION whatever its
// shape says.
int KindOf(const Region& region) {
    return region.IsEmpty() ? NULLREGION : region.IsRect() ? SIMPLEREGION : COMPLEXREGION;
}

}  // namespace

HDC CreateCompatibleDC(HDC context) {
    // Null is a valid argument; a handle that isn't a context is refused. The given context is
    // only checked, and none of its attributes are passed on to the new one.
    if (context && !Find<Context>(context)) {
        return nullptr;
    }
    return static_cast<HDC>(Register(std::make_unique<Context>(true)));
}

BOOL DeleteDC(HDC context) {
    // Looked up as a Context first, so that Delete isn't reached with a handle that doesn't
    // resolve to one.
    return Find<Context>(context) && Delete(context);
}

int SaveDC(HDC context) {
    Context* found = Find<Context>(context);
    return found ? found->Save() : 0;
}

BOOL RestoreDC(HDC context, int state) {
    Context* found = Find<Context>(context);
    return found && found->Restore(state);
}

HGDIOBJ SelectObject(HDC context, HGDIOBJ object) {
    Context* found = Find<Context>(context);
    Object* selected = FindObject(object);
    if (!found || !selected) {
        return nullptr;
    }
    // The kind decides which cast is valid, so a new kind of object needs its own case here.
    switch (selected->GetKind()) {
        case Object::Kind::kPen:
            return found->SelectPen(static_cast<Pen*>(selected));
        case Object::Kind::kBrush:
            return found->SelectBrush(static_cast<Brush*>(selected));
        case Object::Kind::kFont:
            return found->SelectFont(static_cast<Font*>(selected));
        case Object::Kind::kBitmap:
            return found->SelectBitmap(static_cast<Bitmap*>(selected));
        case Object::Kind::kRegion:
            // A region becomes the clip by copy instead of being selected. The result is therefore
            // the region kind as a number, not the handle of an earlier object.
            return reinterpret_cast<HGDIOBJ>(static_cast<INT_PTR>(SelectClipRgn(context, static_cast<HRGN>(object))));
        case Object::Kind::kPalette:
        case Object::Kind::kContext:
            break;
    }
    return nullptr;
}

HGDIOBJ GetCurrentObject(HDC context, UINT kind) {
    const Context* found = Find<Context>(context);
    if (!found) {
        return nullptr;
    }
    const Context::State& state = found->Attributes();
    switch (kind) {
        case OBJ_PEN:
        case OBJ_EXTPEN:
            // Pen, brush and font are used unchecked, so a state must hold all three at any time.
            // Only the bitmap may be absent.
            return state.pen->Handle();
        case OBJ_BRUSH:
            return state.brush->Handle();
        case OBJ_FONT:
            return state.font->Handle();
        case OBJ_BITMAP:
            return state.bitmap ? state.bitmap->Handle() : nullptr;
        default:
            return nullptr;
    }
}

int GetDeviceCaps(HDC context, int capability) {
    const Context* found = Find<Context>(context);
    if (!found) {
        return 0;
    }
    const Device* const device = found->Target().surface->GetDevice();
    // The device's own answer comes first. Without a device, or when it leaves the capability
    // open, the shared screen values below apply.
    if (const std::optional<int> own = device ? device->Capability(capability) : std::nullopt) {
        return *own;
    }
    switch (capability) {
        case TECHNOLOGY:
            return DT_RASDISPLAY;
        case HORZSIZE:
            // With the defaults this is 1920 * 254 / 960 = 508 mm. Multiplying before dividing
            // keeps the precision; the rest is cut off, as in 1080 * 254 / 960 = 285.
            return screen.width * kMillimetresPerInchTimes10 / (10 * screen.resolution);
        case VERTSIZE:
            return screen.height * kMillimetresPerInchTimes10 / (10 * screen.resolution);
        case HORZRES:
            return screen.width;
        case VERTRES:
            return screen.height;
        case BITSPIXEL:
            return 32;
        case PLANES:
            return 1;
        case NUMCOLORS:
            return -1;  // more than a palette holds
        case LOGPIXELSX:
        case LOGPIXELSY:
            return screen.resolution;
        default:
            return 0;
    }
}

void SetScreenResolution(int dotsPerInch) {
    screen.resolution = dotsPerInch;
}
int GetScreenResolution() {
    return screen.resolution;
}
void SetScreenSize(int width, int height) {
    screen.width = width;
    screen.height = height;
}

COLORREF SetTextColor(HDC context, COLORREF color) {
    return Exchange(context, &Context::State::textColor, color, CLR_INVALID);
}
COLORREF GetTextColor(HDC context) {
    return Read(context, &Context::State::textColor, CLR_INVALID);
}
COLORREF SetBkColor(HDC context, COLORREF color) {
    return Exchange(context, &Context::State::backgroundColor, color, CLR_INVALID);
}
COLORREF GetBkColor(HDC context) {
    return Read(context, &Context::State::backgroundColor, CLR_INVALID);
}
int SetBkMode(HDC context, int mode) {
    return Exchange(context, &Context::State::backgroundMode, mode, 0);
}
int GetBkMode(HDC context) {
    return Read(context, &Context::State::backgroundMode, 0);
}
UINT SetTextAlign(HDC context, UINT align) {
    return Exchange(context, &Context::State::textAlign, align, static_cast<UINT>(GDI_ERROR));
}
UINT GetTextAlign(HDC context) {
    return Read(context, &Context::State::textAlign, static_cast<UINT>(GDI_ERROR));
}
int SetROP2(HDC context, int operation) {
    // An operation outside the range leaves the attribute alone and answers 0, the same as a
    // missing context.
    const bool isKnown = operation >= R2_BLACK && operation <= R2_WHITE;
    return isKnown ? Exchange(context, &Context::State::rasterOperation, operation, 0) : 0;
}
int SetStretchBltMode(HDC context, int mode) {
    return Exchange(context, &Context::State::stretchMode, mode, 0);
}
int SetPolyFillMode(HDC context, int mode) {
    return Exchange(context, &Context::State::polygonMode, mode, 0);
}
COLORREF SetDCBrushColor(HDC context, COLORREF color) {
    return Exchange(context, &Context::State::brushColor, color, CLR_INVALID);
}
BOOL SetBrushOrgEx(HDC context, int x, int y, POINT* previous) {
    return Place(context, &Context::State::brushOrigin, POINT{x, y}, previous);
}
DWORD SetLayout(HDC context, DWORD layout) {
    DWORD previous = GDI_ERROR;
    // The layout affects positions, so it is set through Place and not Exchange. If the context is
    // gone, previous keeps GDI_ERROR.
    Place(context, &Context::State::layout, layout, &previous);
    return previous;
}
DWORD GetLayout(HDC context) {
    return Read(context, &Context::State::layout, GDI_ERROR);
}

int SetMapMode(HDC context, int mode) {
    int previous = 0;
    // An unknown mode changes nothing and returns 0, which is no valid map mode.
    if (mode >= MM_TEXT && mode <= MM_ANISOTROPIC) {
        Place(context, &Context::State::mapMode, mode, &previous);
    }
    return previous;
}
int GetMapMode(HDC context) {
    return Read(context, &Context::State::mapMode, 0);
}
BOOL SetViewportOrgEx(HDC context, int x, int y, POINT* previous) {
    return Place(context, &Context::State::viewportOrigin, POINT{x, y}, previous);
}
BOOL GetViewportOrgEx(HDC context, POINT* origin) {
    return ReadInto(context, &Context::State::viewportOrigin, origin);
}
BOOL OffsetViewportOrgEx(HDC context, int x, int y, POINT* previous) {
    return Shift(context, &Context::State::viewportOrigin, x, y, previous);
}
BOOL SetWindowOrgEx(HDC context, int x, int y, POINT* previous) {
    return Place(context, &Context::State::windowOrigin, POINT{x, y}, previous);
}
BOOL GetWindowOrgEx(HDC context, POINT* origin) {
    return ReadInto(context, &Context::State::windowOrigin, origin);
}
BOOL OffsetWindowOrgEx(HDC context, int x, int y, POINT* previous) {
    return Shift(context, &Context::State::windowOrigin, x, y, previous);
}
BOOL SetViewportExtEx(HDC context, int width, int height, SIZE* previous) {
    return SetExtent(context, &Context::State::viewportExtent, width, height, previous);
}
BOOL GetViewportExtEx(HDC context, SIZE* extent) {
    return ReadInto(context, &Context::State::viewportExtent, extent);
}
BOOL SetWindowExtEx(HDC context, int width, int height, SIZE* previous) {
    return SetExtent(context, &Context::State::windowExtent, width, height, previous);
}
BOOL GetWindowExtEx(HDC context, SIZE* extent) {
    return ReadInto(context, &Context::State::windowExtent, extent);
}

BOOL LPtoDP(HDC context, POINT* points, int count) {
    const Context* found = Find<Context>(context);
    if (!found) {
        return FALSE;
    }
    // Points are converted in place. A count of 0 or less touches nothing and still succeeds.
    for (int i = 0; i < count; ++i) {
        points[i] = found->ToDevice(points[i]);
    }
    return TRUE;
}
BOOL DPtoLP(HDC context, POINT* points, int count) {
    const Context* found = Find<Context>(context);
    if (!found) {
        return FALSE;
    }
    for (int i = 0; i < count; ++i) {
        points[i] = found->ToLogical(points[i]);
    }
    return TRUE;
}

/// Programs count the columns of a region as the context's layout does; the context counts them from the left.
static Region InLayout(const Context& context, Region region) {
    // The region is taken by value, so mirroring leaves the caller's object as it was. The same
    // step serves both directions: ExtSelectClipRgn on the way in and GetClipRgn on the way out.
    if (context.IsMirrored()) {
        region.MirrorX(context.Target().width);
    }
    return region;
}

int SelectClipRgn(HDC context, HRGN region) {
    return ExtSelectClipRgn(context, region, RGN_COPY);
}

int ExtSelectClipRgn(HDC context, HRGN region, int mode) {
    Context* found = Find<Context>(context);
    const RegionObject* other = Find<RegionObject>(region);
    // A null region is allowed with RGN_COPY alone, where it means no clip. A handle that is set
    // but names no region fails in every mode.
    if (!found || (!other && (region || mode != RGN_COPY))) {
        return ERROR;
    }
    if (!other) {
        found->RemoveClip();
        return KindOf(found->Clip());
    }
    const Region given = InLayout(*found, other->region);
    // The other modes combine with the program's clip, not with Clip(), so that the system's paint
    // region doesn't become part of what the program set.
    Region clip = mode == RGN_COPY ? given : found->ProgramClip();
    switch (mode) {
        case RGN_COPY:
            break;
        case RGN_AND:
            clip &= given;
            break;
        case RGN_OR:
            clip |= given;
            break;
        case RGN_XOR:
            clip ^= given;
            break;
        case RGN_DIFF:
            clip -= given;
            break;
        default:
            // Leaves before SetClip, so an unknown mode keeps the clip unchanged.
            return ERROR;
    }
    // Has to be taken before the move below empties the local region. It describes the program's
    // region alone.
    const int kind = KindOf(clip);
    found->SetClip(std::move(clip));
    return kind;
}

int ExcludeClipRect(HDC context, int left, int top, int right, int bottom) {
    Context* found = Find<Context>(context);
    if (!found) {
        return ERROR;
    }
    // The rectangle is in logical units and the program's clip in device units, so the edges are
    // converted before subtracting. The result describes the clip in force, unlike that of
    // ExtSelectClipRgn.
    found->SetClip(found->ProgramClip() - Region(found->ToDeviceEdges({left, top, right, bottom})));
    return KindOf(found->Clip());
}

int IntersectClipRect(HDC context, int left, int top, int right, int bottom) {
    Context* found = Find<Context>(context);
    if (!found) {
        return ERROR;
    }
    found->ClipTo(found->ToDeviceEdges({left, top, right, bottom}));
    return KindOf(found->Clip());
}

int OffsetClipRgn(HDC context, int x, int y) {
    Context* found = Find<Context>(context);
    if (!found) {
        return ERROR;
    }
    // Without a clip of its own the program has nothing to move, and only the kind is reported.
    if (found->OwnClip()) {
        Region clip = found->ProgramClip();
        // The stored region counts from the left, so in a mirrored context a move by 5 columns has
        // to go by -5.
        clip.Offset(found->IsMirrored() ? -x : x, y);
        found->SetClip(std::move(clip));
    }
    return KindOf(found->Clip());
}

int GetClipBox(HDC context, RECT* box) {
    Context* found = Find<Context>(context);
    if (!found || !box) {
        return ERROR;
    }
    const RECT bounds = found->Clip().Bounds();
    const POINT origin = found->Target().origin;
    // An empty clip has no corners worth converting; the box becomes all zeros.
    if (found->Clip().IsEmpty()) {
        *box = {};
        return NULLREGION;
    }
    // The clip is in surface coordinates. Taking off the target's origin gives device coordinates,
    // which ToLogical expects. Mirroring or a negative extent can swap the corners, hence the
    // minimum and maximum below.
    POINT first = found->ToLogical({bounds.left - origin.x, bounds.top - origin.y});
    POINT second = found->ToLogical({bounds.right - origin.x, bounds.bottom - origin.y});
    if (found->IsMirrored()) {
        // Edges lie between pixels.
        ++first.x;
        ++second.x;
    }
    *box = {std::min(first.x, second.x), std::min(first.y, second.y), std::max(first.x, second.x),
            std::max(first.y, second.y)};
    return KindOf(found->Clip());
}

int GetClipRgn(HDC context, HRGN region) {
    const Context* found = Find<Context>(context);
    RegionObject* target = Find<RegionObject>(region);
    if (!found || !target) {
        return -1;
    }
    // The caller's region stays untouched when there is no clip to copy.
    if (!found->OwnClip()) {
        return 0;
    }
    target->region = InLayout(*found, *found->OwnClip());
    return 1;
}

BOOL PtVisible(HDC context, int x, int y) {
    Context* found = Find<Context>(context);
    if (!found) {
        return FALSE;
    }
    // The clip is kept in surface coordinates, so the point has to be converted that far and not
    // just to device units.
    const POINT point = found->ToSurface(POINT{x, y});
    return found->Clip().Contains(point.x, point.y);
}

BOOL RectVisible(HDC context, const RECT* rect) {
    Context* found = Find<Context>(context);
    // Any overlap with the clip is enough; the rectangle needn't lie wholly inside.
    return found && rect && found->Clip().Intersects(found->ToSurface(*rect));
}
