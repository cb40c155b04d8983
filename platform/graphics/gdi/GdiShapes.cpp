/*
 * Draws pixels, lines, curves and closed shapes into the surface behind a device context handle,
 * and reads pixels back. The drawing calls look the handle up with Find, fail if there is no
 * context, and turn logical coordinates into surface pixels before any geometry is worked out.
 * Lines, curves and polygons become a Path for StrokePath and FillPath, while rounded rectangles,
 * ellipses and undashed rectangles become a Region that PaintArea splits into frame and inside.
 * The current position lives in the context's state in logical units; MoveToEx and LineTo change
 * it, the other shapes leave it alone.
 */
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <optional>
#include <utility>
#include <vector>

#include "platform/graphics/Context.h"
#include "platform/graphics/Device.h"
#include "platform/graphics/gdi/GdiContext.h"
#include "platform/graphics/gdi/GdiDraw.h"
#include "platform/graphics/raster/Shapes.h"

using namespace graphics;

namespace {

/// Dash and gap lengths of the pen styles, in pixels.
const std::vector<double>& DashLengths(DWORD style) {
    // Entries alternate between dash and gap, beginning with a dash. Every list has an even count,
    // so wrapping round to index 0 lands on a dash again. The vectors are static because ThinLine
    // keeps a pointer to the one it is given.
    static const std::vector<double> dash{18, 6};
    static const std::vector<double> dot{3, 3};
    static const std::vector<double> dashDot{9, 6, 3, 6};
    static const std::vector<double> dashDotDot{9, 3, 3, 3, 3, 3};
    static const std::vector<double> alternate{1, 1};
    switch (style & PS_STYLE_MASK) {
        case PS_DASH:
            return dash;
        case PS_DOT:
            return dot;
        case PS_DASHDOT:
            return dashDot;
        case PS_DASHDOTDOT:
            return dashDotDot;
        default:
            return alternate;
    }
}

// The default branch of DashLengths would hand out a pattern for solid pens too, so callers ask
// here first. The style bits are masked because a pen's style can carry other flags as well.
bool IsDashed(const Pen& pen) {
    const DWORD style = pen.style & PS_STYLE_MASK;
    return style != PS_SOLID && style != PS_NULL && style != PS_INSIDEFRAME;
}

/// Pixels; a pen of width 0 is one pixel wide at every scale.
int PenWidth(const Context& context) {
    // The lower limit of 1 covers width 0 and also wide pens that shrink away: width 3 at scale
    // 0.1 rounds to 0 and is drawn one pixel wide. The horizontal scale alone decides, and its
    // sign is dropped so that a mirrored axis gives a positive width.
    const int width = context.Attributes().pen->width;
    return std::max(1, context.IsScaled() ? static_cast<int>(std::lround(width * std::abs(context.ScaleX()))) : width);
}

/// The pen's way along lines one pixel wide. Dashes go on from one segment to the next.
class ThinLine {
public:
    // The surface and clip are held by reference, so the object must not outlive the context's
    // current state. It starts at the beginning of a dash, which is why a path needs a single
    // ThinLine for all its segments.
    explicit ThinLine(Context& context)
        : surface_(context.GetSurface()),
          clip_(context.Clip()),
          ink_(context.PenInk()),
          mix_(context.PenMix()),
          dashes_(nullptr) {
        const Pen& pen = *context.Attributes().pen;
        if (IsDashed(pen)) {
            dashes_ = &DashLengths(pen.style);
            left_ = (*dashes_)[0];
            const Context::State& state = context.Attributes();
            // Dashes are as long on paper as on the screen.
            pace_ = static_cast<double>(GetScreenResolution()) / context.Resolution();
            // Gaps are painted only for an opaque background on a surface without a device.
            // Otherwise gapInk_ stays empty and Step leaves the gap pixels untouched.
            if (state.backgroundMode == OPAQUE && !surface_.GetDevice()) {
                gapInk_ = Ink{context.PixelOf(state.backgroundColor)};
            }
        }
    }

    /// Without the end point.
    void Draw(POINT from, POINT to) {
        const int dx = to.x - from.x;
        const int dy = to.y - from.y;
        // Solid horizontal and vertical lines are one rectangle. Dashed ones take the slanted
        // route even when straight, because the pattern has to be counted pixel by pixel.
        if (!dashes_ && (dx == 0 || dy == 0)) {
            if (dx != 0) {
                // Rectangles exclude their right and bottom edges, so going backwards needs a
                // shift by one to keep the start and drop the end. From x 5 to x 2 the rectangle
                // spans 3 to 6 and covers pixels 5, 4 and 3. Equal points draw nothing.
                Paint(dx > 0 ? RECT{from.x, from.y, to.x, from.y + 1} : RECT{to.x + 1, from.y, from.x + 1, from.y + 1});
            } else if (dy != 0) {
                Paint(dy > 0 ? RECT{from.x, from.y, from.x + 1, to.y} : RECT{from.x, to.y + 1, from.x + 1, from.y + 1});
            }
            return;
        }
        DrawSlanted(from, dx, dy);
    }

private:
    void Point(POINT point) {
        const RECT dot{point.x, point.y, point.x + 1, point.y + 1};
        // Without a device the dot is painted at once and Fill receives the clip. With a device
        // the dots are collected and later sent without a clip, so they have to be tested here.
        if (!surface_.GetDevice()) {
            Paint(dot);
        } else if (clip_.Contains(point.x, point.y)) {
            AddToRuns(dot);
        }
    }
    void AddToRuns(const RECT& dot) {
        if (!runs_.empty()) {
            RECT& last = runs_.back();
            const RECT both{std::min(last.left, dot.left), std::min(last.top, dot.top), std::max(last.right, dot.right),
                            std::max(last.bottom, dot.bottom)};
            const auto dotsIn = [](const RECT& rect) {
                return std::int64_t{rect.right - rect.left} * (rect.bottom - rect.top);
            };
            // The dot joins the last run only if the common bounds hold exactly one pixel more, so
            // a run never covers a pixel that is not on the line. {0,0,3,1} and a dot at (3,0)
            // give 4 = 3 + 1 and merge; a dot at (3,1) gives 8 and starts a new run.
            if (dotsIn(both) == dotsIn(last) + 1) {
                last = both;
                return;
            }
        }
        runs_.push_back(dot);
    }
    void Paint(const RECT& rect) { Fill(surface_, clip_, rect, ink_, mix_); }

    void DrawSlanted(POINT from, int dx, int dy) {
        // The loop takes one step per pixel along the longer axis and now and then a step aside,
        // so there are no holes at any slope. `along` and `aside` carry the directions, which
        // leaves length and rise positive.
        const bool isSteep = std::abs(dy) > std::abs(dx);
        const int length = isSteep ? std::abs(dy) : std::abs(dx);
        const int rise = isSteep ? std::abs(dx) : std::abs(dy);
        const POINT along = isSteep ? POINT{0, dy < 0 ? -1 : 1} : POINT{dx < 0 ? -1 : 1, 0};
        const POINT aside = isSteep ? POINT{dx < 0 ? -1 : 1, 0} : POINT{0, dy < 0 ? -1 : 1};

        // Pixels may be stored directly only if nothing has to be mixed, dashed, sent to a device
        // or tested against a clip of several rectangles. The bounds test in the loop then
        // replaces the clipping.
        const bool isPlain = !dashes_ && mix_ == kMixCopy && clip_.IsRect() && !surface_.GetDevice();
        const RECT allowed = AllowedBounds();
        // Starts inside out, so that the first pixel written sets all four edges.
        RECT changed{0x7FFFFFFF, 0x7FFFFFFF, 0, 0};
        int error = length / 2;
        // The same pixels whichever end the line is drawn from, but for the end point.
        if (length % 2 == 0 && (isSteep ? dy < 0 : dx < 0)) {
            --error;
        }
        POINT point = from;
        for (int i = 0; i < length; ++i) {
            if (isPlain) {
                if (point.x >= allowed.left && point.x < allowed.right && point.y >= allowed.top &&
                    point.y < allowed.bottom) {
                    surface_.Row(point.y)[point.x] = ink_.pixel;
                    changed = {std::min(changed.left, point.x), std::min(changed.top, point.y),
                               std::max(changed.right, point.x + 1), std::max(changed.bottom, point.y + 1)};
                }
            } else {
                Step(point);
            }
            error -= rise;
            if (error < 0) {
                error += length;
                point.x += aside.x;
                point.y += aside.y;
            }
            point.x += along.x;
            point.y += along.y;
        }
        // Direct writes bypass Fill, so the touched area is reported here.
        surface_.AddDirty(changed);
        if (!runs_.empty()) {
            // The exchange leaves runs_ empty, so the next segment of the path does not send these
            // runs a second time.
            surface_.GetDevice()->Fill(std::exchange(runs_, {}), ink_, mix_);
        }
    }

    RECT AllowedBounds() const {
        // The clip may reach beyond the surface, and Row is indexed without a further check, so
        // both limits are combined.
        const RECT& bounds = clip_.Bounds();
        return {std::max<LONG>(bounds.left, 0), std::max<LONG>(bounds.top, 0),
                std::min<LONG>(bounds.right, surface_.Width()), std::min<LONG>(bounds.bottom, surface_.Height())};
    }

    void Step(POINT point) {
        if (!dashes_) {
            Point(point);
            return;
        }
        if (isDrawn_) {
            Point(point);
        } else if (gapInk_) {
            Fill(surface_, clip_, RECT{point.x, point.y, point.x + 1, point.y + 1}, *gapInk_, mix_);
        }
        // The pixel is drawn before the pattern moves on. At pace 1 a dash of 18 covers 18 pixels;
        // with a screen of 96 and a context of 600 the pace is 0.16, and the first dash lasts 110
        // pixels.
        left_ -= pace_;
        // What is left over, even below zero, goes into the next length, so rounding does not add
        // up along the line. The loop can pass several lengths in one step if the pace is greater
        // than a length.
        while (left_ < 0.5) {
            index_ = (index_ + 1) % dashes_->size();
            left_ += (*dashes_)[index_];
            isDrawn_ = !isDrawn_;
        }
    }

    Surface& surface_;
    const Region& clip_;
    Ink ink_;
    Mix mix_;
    const std::vector<double>* dashes_;
    std::optional<Ink> gapInk_;
    std::size_t index_ = 0;
    double left_ = 0;
    double pace_ = 1;
    std::vector<RECT> runs_;  // a device gets a whole line at once
    bool isDrawn_ = true;
};

POINT PixelAt(Point2 point) {
    // Undoes the half pixel that CentreOf adds. Rounding down matters left of and above the
    // surface: the centre -0.5 belongs to pixel -1, while a plain cast would give 0.
    return {static_cast<LONG>(std::floor(point.x)), static_cast<LONG>(std::floor(point.y))};
}

/// Draws along the path with the current pen. Points are pixel centres.
void StrokePath(Context& context, const Path& path, bool isClosed) {
    const Pen& pen = *context.Attributes().pen;
    if ((pen.style & PS_STYLE_MASK) == PS_NULL || path.empty()) {
        return;
    }
    const int width = PenWidth(context);
    // Each segment leaves out its end point, which the next segment draws as its start. An open
    // path therefore lacks its last pixel, and a closed one is completed by the segment back to
    // the front.
    if (width == 1) {
        ThinLine line(context);
        for (std::size_t i = 0; i + 1 < path.size(); ++i) {
            line.Draw(PixelAt(path[i]), PixelAt(path[i + 1]));
        }
        if (isClosed) {
            line.Draw(PixelAt(path.back()), PixelAt(path.front()));
        }
        return;
    }

    const RECT bounds = context.Clip().Bounds();
    Region area;
    if (IsDashed(pen)) {
        // Dashes grow with the pen.
        std::vector<double> lengths = DashLengths(pen.style);
        std::for_each(lengths.begin(), lengths.end(), [width](double& length) { length *= width / 3.0; });
        Path whole = path;
        // DashesOf is not told that the path is closed, so the closing side is added as an
        // ordinary segment.
        if (isClosed) {
            whole.push_back(path.front());
        }
        for (const Path& dash : DashesOf(whole, lengths)) {
            // The pieces are united and filled once. Filling them one by one would apply a mix
            // twice where round caps overlap.
            area |= StrokeArea(dash, false, width, PenCap::kRound, PenJoin::kRound, bounds);
        }
    } else {
        area = StrokeArea(path, isClosed, width, PenCap::kRound, PenJoin::kRound, bounds);
    }
    Fill(context.GetSurface(), context.Clip(), area, context.PenInk(), context.PenMix());
}

/// Fills the inside with the brush and draws the outline of a closed shape that is an area already.
void PaintArea(Context& context, const Region& area) {
    const Context::State& state = context.Attributes();
    const bool hasPen = (state.pen->style & PS_STYLE_MASK) != PS_NULL;
    // The frame is taken out of the brush's area, so each pixel is painted by either pen or brush
    // and a mix never sees the brush's result under the outline. A null pen leaves the frame
    // empty, and the brush gets the whole area.
    const Region frame = hasPen ? FrameOf(area, PenWidth(context), PenWidth(context)) : Region();
    if (state.brush->style != BS_NULL) {
        Fill(context.GetSurface(), context.Clip(), area - frame, context.InkOf(*state.brush), context.PenMix());
    }
    if (hasPen) {
        Fill(context.GetSurface(), context.Clip(), frame, context.PenInk(), context.PenMix());
    }
}

/// A shape's edge with the part of a wide pen that lies outside of it.
RECT OuterEdge(const Context& context, const RECT& rect) {
    RECT edge = context.ToSurface(rect);
    const DWORD style = context.Attributes().pen->style & PS_STYLE_MASK;
    if (style != PS_INSIDEFRAME && style != PS_NULL) {
        const int width = PenWidth(context);
        // Half of the pen goes outside, and the odd pixel goes to the left and top. Width 4 moves
        // the edges by 2 and 1, width 5 by 2 and 2, and width 1 moves nothing.
        edge = {edge.left - width / 2, edge.top - width / 2, edge.right + (width - 1) / 2,
                edge.bottom + (width - 1) / 2};
    }
    return edge;
}

Point2 CentreOf(const Context& context, POINT logical) {
    const POINT point = context.ToSurface(logical);
    return {point.x + 0.5, point.y + 0.5};
}

Path PathOf(const Context& context, const POINT* points, int count) {
    // The count must not be negative, since it is converted to an unsigned size; callers check it
    // beforehand.
    Path path(static_cast<std::size_t>(count));
    std::transform(points, points + count, path.begin(), [&](POINT point) { return CentreOf(context, point); });
    return path;
}

// The path is taken by value because its points are shifted, and Polygon and Rectangle still need
// the pixel centres for the outline.
void FillPath(Context& context, Path path) {
    const Context::State& state = context.Attributes();
    if (state.brush->style == BS_NULL) {
        return;
    }
    // Corners are pixels' corners for the inside, so that a polygon without outline ends before its last column.
    for (Point2& point : path) {
        point = {point.x - 0.5, point.y - 0.5};
    }
    const Region area = AreaOf({path}, state.polygonMode == WINDING, context.Clip().Bounds());
    Fill(context.GetSurface(), context.Clip(), area, context.InkOf(*state.brush), context.PenMix());
}

}  // namespace

COLORREF SetPixel(HDC context, int x, int y, COLORREF color) {
    return SetPixelV(context, x, y, color) ? color : CLR_INVALID;
}

BOOL SetPixelV(HDC context, int x, int y, COLORREF color) {
    Context* found = Find<Context>(context);
    if (!found) {
        return FALSE;
    }
    const POINT point = found->ToSurface(POINT{x, y});
    // Fill does not report whether it painted, so the clip is asked first to give the result. The
    // pen's mix is not passed on to Fill below.
    if (!found->Clip().Contains(point.x, point.y)) {
        return FALSE;
    }
    Fill(found->GetSurface(), found->Clip(), RECT{point.x, point.y, point.x + 1, point.y + 1}, {found->PixelOf(color)});
    return TRUE;
}

COLORREF GetPixel(HDC context, int x, int y) {
    Context* found = Find<Context>(context);
    if (!found) {
        return CLR_INVALID;
    }
    const POINT point = found->ToSurface(POINT{x, y});
    const Surface& surface = found->GetSurface();
    // The surface limits are tested as well as the clip, because the row is then read without any
    // check.
    const bool isThere = point.x >= 0 && point.y >= 0 && point.x < surface.Width() && point.y < surface.Height() &&
                         found->Clip().Contains(point.x, point.y);
    if (Device* const device = isThere ? surface.GetDevice() : nullptr) {
        const DWORD pixel = device->Read({point.x, point.y, point.x + 1, point.y + 1}).Row(0)[0];
        // A pixel on a device without any opaque bits has no colour to report and counts as
        // invalid.
        return pixel & kOpaqueBits ? ToColor(pixel) : CLR_INVALID;
    }
    return isThere ? ToColor(surface.Row(point.y)[point.x]) : CLR_INVALID;
}

BOOL MoveToEx(HDC context, int x, int y, POINT* previous) {
    Context* found = Find<Context>(context);
    if (!found) {
        return FALSE;
    }
    if (previous) {
        *previous = found->Attributes().position;
    }
    found->Change().position = {x, y};
    return TRUE;
}

BOOL GetCurrentPositionEx(HDC context, POINT* position) {
    Context* found = Find<Context>(context);
    if (!found || !position) {
        return FALSE;
    }
    *position = found->Attributes().position;
    return TRUE;
}

BOOL LineTo(HDC context, int x, int y) {
    Context* found = Find<Context>(context);
    if (!found) {
        return FALSE;
    }
    Context::State& state = found->Change();
    // The position moves before the pen is looked at, so a null pen moves it too. Each call builds
    // its own line, and dashes begin anew with it.
    const POINT from = std::exchange(state.position, POINT{x, y});
    if (state.pen->style == PS_SOLID && state.pen->width <= 1) {
        ThinLine(*found).Draw(found->ToSurface(from), found->ToSurface(POINT{x, y}));
    } else {
        const POINT points[] = {from, {x, y}};
        StrokePath(*found, PathOf(*found, points, 2), false);
    }
    return TRUE;
}

BOOL Polyline(HDC context, const POINT* points, int count) {
    Context* found = Find<Context>(context);
    if (!found || !points || count < 2) {
        return FALSE;
    }
    StrokePath(*found, PathOf(*found, points, count), false);
    return TRUE;
}

BOOL PolyBezier(HDC context, const POINT* points, DWORD count) {
    Context* found = Find<Context>(context);
    // One start point and three more for each curve: 4, 7, 10 and so on. The lower limit is needed
    // because a count of 1 also leaves a remainder of 1.
    if (!found || !points || count < 4 || count % 3 != 1) {
        return FALSE;
    }
    const Path controls = PathOf(*found, points, static_cast<int>(count));
    Path path{controls.front()};
    for (std::size_t i = 1; i + 2 < controls.size(); i += 3) {
        AddBezier(path, controls[i], controls[i + 1], controls[i + 2]);
    }
    StrokePath(*found, path, false);
    return TRUE;
}

BOOL Polygon(HDC context, const POINT* points, int count) {
    Context* found = Find<Context>(context);
    if (!found || !points || count < 2) {
        return FALSE;
    }
    const Path path = PathOf(*found, points, count);
    // The inside comes first, so that the outline lies on top of it.
    FillPath(*found, path);
    StrokePath(*found, path, true);
    return TRUE;
}

BOOL Rectangle(HDC context, int left, int top, int right, int bottom) {
    Context* found = Find<Context>(context);
    if (!found) {
        return FALSE;
    }
    const RECT outline = found->ToSurface(RECT{left, top, right, bottom});
    // PaintArea paints its frame without gaps, so a dashed outline has to go along a path. The
    // corners are the outermost pixels: {0,0,10,5} gives (0,0), (9,0), (9,4) and (0,4).
    if (IsDashed(*found->Attributes().pen)) {
        const POINT corners[] = {{outline.left, outline.top},
                                 {outline.right - 1, outline.top},
                                 {outline.right - 1, outline.bottom - 1},
                                 {outline.left, outline.bottom - 1}};
        Path path;
        for (const POINT corner : corners) {
            path.push_back({corner.x + 0.5, corner.y + 0.5});
        }
        FillPath(*found, path);
        StrokePath(*found, path, true);
        return TRUE;
    }
    PaintArea(*found, Region(OuterEdge(*found, {left, top, right, bottom})));
    return TRUE;
}

BOOL RoundRect(HDC context, int left, int top, int right, int bottom, int width, int height) {
    Context* found = Find<Context>(context);
    if (!found) {
        return FALSE;
    }
    // Corner sizes are lengths, not positions, so they take the scale without its sign or any
    // offset.
    const int cornerWidth = static_cast<int>(std::lround(width * std::abs(found->ScaleX())));
    const int cornerHeight = static_cast<int>(std::lround(height * std::abs(found->ScaleY())));
    PaintArea(*found, RoundRectArea(OuterEdge(*found, {left, top, right, bottom}), cornerWidth, cornerHeight));
    return TRUE;
}

BOOL Ellipse(HDC context, int left, int top, int right, int bottom) {
    Context* found = Find<Context>(context);
    if (!found) {
        return FALSE;
    }
    // The bounds grow before the curve is made, so the pen lies across the edge. With a pen 4
    // wide, 0 to 20 becomes -2 to 21.
    PaintArea(*found, EllipseArea(OuterEdge(*found, {left, top, right, bottom})));
    return TRUE;
}

BOOL Arc(HDC context, int left, int top, int right, int bottom, int startX, int startY, int endX, int endY) {
    Context* found = Find<Context>(context);
    if (!found) {
        return FALSE;
    }
    RECT outline = found->ToSurface(RECT{left, top, right, bottom});
    // The curve runs through the centres of the outermost pixels.
    --outline.right;
    --outline.bottom;
    // An outline one pixel wide or high has no curve left after the shift. It counts as success
    // with nothing drawn.
    if (outline.right <= outline.left || outline.bottom <= outline.top) {
        return TRUE;
    }
    const POINT first = found->ToSurface(POINT{startX, startY});
    const POINT second = found->ToSurface(POINT{endX, endY});
    Path path = ArcPath(outline, {static_cast<double>(first.x), static_cast<double>(first.y)},
                        {static_cast<double>(second.x), static_cast<double>(second.y)});
    for (Point2& point : path) {
        // StrokePath rounds thin lines down, so the points are first moved to the nearest pixel's
        // centre. 7.6 becomes 8.5 and lands on pixel 8; unrounded it would land on 7.
        point = {std::round(point.x) + 0.5, std::round(point.y) + 0.5};
    }
    StrokePath(*found, path, false);
    return TRUE;
}
