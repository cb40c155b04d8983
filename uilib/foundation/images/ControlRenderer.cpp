/*
 * Cuts a skin's picture into equal frames and paints a frame in any size from nine pieces: four
 * corners, four sides and the interior. Create loads the sheet, splits it and makes the margins
 * fit. Draw looks for a finished bitmap in `m_drawn` and renders through DrawParts when there is
 * none. Mirror, Rotate and SmoothResize change the pictures first and then go through
 * ChangeMargins, which empties `m_drawn`; any new way of changing the pictures has to empty it
 * too, or old bitmaps would still be painted.
 */
#include "uilib/foundation/images/ControlRenderer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>

#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/images/BitmapContext.h"

namespace {

CRect Inside(CRect rect, const CRect& margins) {
    rect.DeflateRect(margins.left, margins.top, margins.right, margins.bottom);
    return rect;
}

/// Opposite margins that would overlap share the room there is.
CRect Fitted(CRect margins, CSize room) {
    const auto fit = [](LONG& first, LONG& second, int length) {
        // They may come from a document.
        constexpr LONG kWidest = 0x3FFF;
        // The limit keeps the product below within a LONG: it is formed only when `length` is
        // smaller than the sum, which is at most 32766.
        first = std::clamp<LONG>(first, 0, kWidest);
        second = std::clamp<LONG>(second, 0, kWidest);
        // Margins of 10 and 30 in a length of 20 become 5 and 15. Taking the second as the
        // remainder makes them meet without a gap.
        if (first + second > length) {
            first = length * first / (first + second);
            second = length - first;
        }
    };
    fit(margins.left, margins.right, room.cx);
    fit(margins.top, margins.bottom, room.cy);
    return margins;
}

constexpr int kPieces = 8;

/// The four corners, then the four sides between them.
std::array<CRect, kPieces> PiecesOf(const CRect& rect, const CRect& corners, const CRect& sides) {
    // A side runs from corner to corner, but its thickness comes from `sides`. DrawFrame pairs
    // source and target by index and counts on the corners being the first four.
    const CRect in = Inside(rect, corners);
    return {{
        {rect.left, rect.top, in.left, in.top},
        {in.right, rect.top, rect.right, in.top},
        {rect.left, in.bottom, in.left, rect.bottom},
        {in.right, in.bottom, rect.right, rect.bottom},
        {rect.left, in.top, rect.left + sides.left, in.bottom},
        {in.left, rect.top, in.right, rect.top + sides.top},
        {rect.right - sides.right, in.top, rect.right, in.bottom},
        {in.left, rect.bottom - sides.bottom, in.right, rect.bottom},
    }};
}

/// The whole picture as the one image of a strip.
CZavuToolBarImages LoadSheet(const CZavuControlRendererParams& params) {
    CZavuToolBarImages sheet;
    sheet.SetImageSize(CSize(0, 0));
    sheet.SetMapTo3DColors(params.m_bMapTo3DColors);
    sheet.SetTransparentColor(params.m_clrTransparent);
    if (params.m_hBitmap) {
        CBitmap copy;
        // PreMultiplyAlpha changes the bitmap it is given, so it gets a copy and the caller's
        // stays as it was.
        copy.Attach(CZavuPixels::FromBitmap(params.m_hBitmap).ToBitmap());
        if (params.m_bPreMultiplyCheck) {
            CZavuToolBarImages::PreMultiplyAlpha(copy, TRUE);
        }
        sheet.AddImage(copy);
    } else if (!params.m_strResourceName.IsEmpty()) {
        sheet.LoadFromResource(params.m_strResourceName.GetString());
    } else {
        sheet.LoadFromResourceId(params.m_uResourceID);
    }
    return sheet;
}

}  // namespace

BOOL CZavuControlRenderer::Create(const CZavuControlRendererParams& wanted, BOOL flip) {
    // It may be this renderer's own record.
    const CZavuControlRendererParams params = wanted;
    CleanUp();
    const CZavuToolBarImages sheet = LoadSheet(params);
    const CRect whole(CPoint(0, 0), sheet.GetImageSize());
    // The union is larger than the sheet as soon as the first frame sticks out of it. After a
    // failure the renderer stays empty, since CleanUp has already run.
    if (!sheet.IsValid() || params.m_rectImage.IsRectEmpty() || (params.m_rectImage | whole) != whole) {
        return FALSE;
    }
    const CZavuPixels pixels = sheet.GetPicture(0);
    const CSize size = sheet.GetImageSize();
    // The picture can have more pixels than its nominal size says, while the frames are given in
    // nominal units. With 64 pixels for a width of 32, place 10 is pixel 20.
    const auto inPixels = [resolution = 1.0 * pixels.GetSize().cx / size.cx](LONG place) {
        return static_cast<int>(std::lround(place * resolution));
    };
    CRect frame = params.m_rectImage;
    // Frames go downwards if a second one fits below the first, otherwise to the right. A frame of
    // 20 by 10 in a sheet of 20 by 30 gives three frames, one below the other. The frame is not
    // empty, so each step moves on and the loop ends.
    const CSize step = frame.bottom + frame.Height() <= size.cy ? CSize(0, frame.Height()) : CSize(frame.Width(), 0);
    m_images.SetImageSize(frame.Size());
    for (; frame.right <= size.cx && frame.bottom <= size.cy; frame.OffsetRect(step)) {
        m_images.AddPicture(
            pixels.Part({inPixels(frame.left), inPixels(frame.top), inPixels(frame.right), inPixels(frame.bottom)}));
    }
    if (!IsValid()) {
        return FALSE;
    }

    m_params = params;
    // The bitmap is the caller's and may be gone after this call, so its handle is not kept.
    m_params.m_hBitmap = nullptr;
    // The loop has moved `frame` past the last whole one, but its size is unchanged.
    m_params.m_rectImage = CRect(CPoint(0, 0), frame.Size());
    ChangeMargins(
        [&](CRect margins) { return Fitted(margins.IsRectNull() ? params.m_rectCorners : margins, frame.Size()); });
    if (params.m_clrRecolorBase != CLR_NONE && params.m_clrRecolorTarget != CLR_NONE) {
        m_images.Recolor(params.m_clrRecolorBase, params.m_clrRecolorTarget);
    }
    if (flip) {
        // Half a turn and a mirroring leave left and right where they were.
        Rotate(TRUE);
        Rotate(TRUE);
        Mirror();
        // Mirror has set this, but here the mirroring was only part of turning the picture upside
        // down.
        m_bMirrored = false;
    }
    return TRUE;
}

void CZavuControlRenderer::CleanUp() {
    m_images.Clear();
    m_drawn.clear();
    m_params = {};
    m_bMirrored = false;
}

void CZavuControlRenderer::CopyTo(CZavuControlRenderer& target) const {
    // Both renderers then share the kept bitmaps. That works because a bitmap is finished before
    // it is stored and is only read afterwards.
    target = *this;
}

CRect CZavuControlRenderer::GetInteriorRect() const {
    return Inside(m_params.m_rectImage, m_params.m_rectInterior);
}

// Call this after the pictures have changed: the new frame size is taken from them.
template <class Function>
void CZavuControlRenderer::ChangeMargins(Function change) {
    m_drawn.clear();
    for (CRect* margins : {&m_params.m_rectCorners, &m_params.m_rectSides, &m_params.m_rectInterior}) {
        *margins = change(*margins);
    }
    m_params.m_rectImage = CRect(CPoint(0, 0), m_images.GetImageSize());
}

void CZavuControlRenderer::Mirror() {
    if (IsValid()) {
        m_bMirrored = !m_bMirrored;
        m_images.Mirror();
        ChangeMargins([](CRect old) { return CRect(old.right, old.top, old.left, old.bottom); });
    }
}

void CZavuControlRenderer::Rotate(BOOL clockwise) {
    if (IsValid()) {
        m_images.Rotate(clockwise);
        ChangeMargins([clockwise](CRect old) {
            // Clockwise, the old bottom comes to the left and the old left to the top: margins 1,
            // 2, 3, 4 become 4, 1, 2, 3.
            return clockwise ? CRect(old.bottom, old.left, old.top, old.right)
                             : CRect(old.top, old.right, old.bottom, old.left);
        });
    }
}

void CZavuControlRenderer::SmoothResize(double scale) {
    if (!IsValid() || scale <= 1) {
        return;
    }
    m_images.SmoothResize(scale);
    // Rounded down, so that something is left between the corners.
    const auto grown = [scale](LONG margin) { return static_cast<int>(margin * scale); };
    // At a scale of 1.5 a margin of 5 becomes 7, not 8.
    ChangeMargins(
        [&](CRect old) { return CRect(grown(old.left), grown(old.top), grown(old.right), grown(old.bottom)); });
}

void CZavuControlRenderer::Draw(CDC* dc, CRect rect, int index, BYTE alpha) const {
    if (!IsValid() || rect.IsRectEmpty()) {
        return;
    }
    const bool isMirrored = CZavuDrawManager::IsMirrored(*dc);
    // ImageOf turns a missing state into 0 before the search, so such states share the bitmap of
    // the first.
    const std::shared_ptr<CBitmap> drawn = GetDrawn(rect.Size(), ImageOf(index), isMirrored);
    if (!drawn) {
        return DrawParts(dc, rect, index, alpha);
    }
    CZavuBitmapContext source(*drawn);
    // Kept bitmaps are drawn at full strength and `alpha` is applied only here, so one bitmap
    // serves for every value.
    dc->AlphaBlend(rect.left, rect.top, rect.Width(), rect.Height(), &source, 0, 0, rect.Width(), rect.Height(),
                   {AC_SRC_OVER, 0, alpha, AC_SRC_ALPHA});
}

void CZavuControlRenderer::DrawParts(CDC* dc, const CRect& rect, int index, BYTE alpha) const {
    // The fill has to come first. It starts at the thickness of the sides and so can reach under
    // larger corners: with corners of 10 and sides of 2 it begins 2 pixels in, and the frame is
    // painted over it.
    FillInterior(dc, Inside(rect, m_params.m_rectSides), index, alpha);
    DrawFrame(dc, rect, index, alpha);
}

/// Null when it would take too much room.
std::shared_ptr<CBitmap> CZavuControlRenderer::GetDrawn(CSize size, int image, bool isMirrored) const {
    const auto known = std::ranges::find_if(m_drawn, [&](const Drawn& drawn) {
        return drawn.size == size && drawn.image == image && drawn.isMirrored == isMirrored;
    });
    if (known != m_drawn.end()) {
        return known->bitmap;
    }
    const auto areaOf = [](CSize area) { return std::int64_t{area.cx} * area.cy; };
    constexpr std::int64_t kMostPixels = 1 << 20;
    constexpr std::size_t kMostSizes = 64;
    std::int64_t area = areaOf(size);
    // The same limit holds for a single bitmap and for all of them together. A larger one, such as
    // 2000 by 1000, is drawn directly each time.
    if (area > kMostPixels) {
        return nullptr;
    }
    auto bitmap = std::make_shared<CBitmap>();
    if (!bitmap->Attach(CZavuDrawManager::CreateBitmap32(size))) {
        return nullptr;
    }
    {
        CZavuBitmapContext context(*bitmap);
        context.SetLayout(isMirrored ? LAYOUT_RTL : 0);
        DrawParts(&context, CRect(CPoint(0, 0), size), image, 255);
    }
    // `area` becomes the total with the new bitmap included. If 500000 pixels join 400000 and
    // 300000, the sum of 1200000 is over 1048576, and dropping the first leaves 800000.
    for (const Drawn& drawn : m_drawn) {
        area += areaOf(drawn.size);
    }
    // The front is the bitmap made first, not the one unused for longest, because finding a bitmap
    // does not move it.
    while (!m_drawn.empty() && (area > kMostPixels || m_drawn.size() >= kMostSizes)) {
        area -= areaOf(m_drawn.front().size);
        m_drawn.erase(m_drawn.begin());
    }
    m_drawn.push_back({size, image, isMirrored, bitmap});
    return bitmap;
}

void CZavuControlRenderer::DrawFrame(CDC* dc, CRect rect, int index, BYTE alpha) const {
    if (!IsValid() || rect.IsRectEmpty()) {
        return;
    }
    // In a small rectangle the inner parts of the corners are left out.
    const CRect corners = Fitted(m_params.m_rectCorners, rect.Size());
    const CRect sides = Fitted(m_params.m_rectSides, rect.Size());
    const auto targets = PiecesOf(rect, corners, sides);
    // Corners are not scaled, so their source is cut to the size of the target. With corners of 10
    // in a rectangle 12 wide, each shows its outer 6 pixels. Sides take their whole source and are
    // stretched.
    const auto cutSources = PiecesOf(m_params.m_rectImage, corners, sides);
    const auto sources = PiecesOf(m_params.m_rectImage, m_params.m_rectCorners, m_params.m_rectSides);
    constexpr int kCorners = 4;
    for (int piece = 0; piece < kPieces; ++piece) {
        m_images.DrawPiece(dc, targets[piece], ImageOf(index), piece < kCorners ? cutSources[piece] : sources[piece],
                           alpha);
    }
}

void CZavuControlRenderer::FillInterior(CDC* dc, CRect rect, int index, BYTE alpha) const {
    m_images.DrawPiece(dc, rect, ImageOf(index), GetInteriorRect(), alpha);
}

void CZavuControlRenderer::FillInteriorAligned(CDC* dc, CRect rect, Align horizontal, Align vertical, int index,
                                               BYTE alpha) const {
    // Margins that meet leave no interior, and then nothing is drawn.
    if (!GetInteriorRect().IsRectEmpty()) {
        m_images.DrawInRect(dc, rect, ImageOf(index), horizontal, vertical, GetInteriorRect(), alpha);
    }
}
