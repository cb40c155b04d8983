#pragma once

#include <memory>
#include <vector>

#include "platform/base/text/String.h"
#include "uilib/foundation/ToolBarImages.h"

/// Where a skin's picture is and how it is divided. Margins are counted inwards from the four edges of a frame.
struct CZavuControlRendererParams {
    CZavuControlRendererParams() = default;
    /// Of a bitmap, which stays the caller's and must live until the renderer is made.
    CZavuControlRendererParams(HBITMAP bitmap, COLORREF transparent, const CRect& image, const CRect& corners,
                               const CRect& sides = CRect(0, 0, 0, 0), const CRect& interior = CRect(0, 0, 0, 0),
                               BOOL preMultiplyCheck = TRUE)
        : m_hBitmap(bitmap),
          m_rectImage(image),
          m_rectCorners(corners),
          m_rectSides(sides),
          m_rectInterior(interior),
          m_clrTransparent(transparent),
          m_bPreMultiplyCheck(preMultiplyCheck) {}

    // The first of the three that is set holds.
    HBITMAP m_hBitmap = nullptr;
    CString m_strResourceName;
    UINT m_uResourceID = 0;

    CRect m_rectImage{0, 0, 0, 0};     ///< the first frame; the others lie under it, or else beside it
    CRect m_rectCorners{0, 0, 0, 0};   ///< margins
    CRect m_rectSides{0, 0, 0, 0};     ///< margins; all 0: those of the corners
    CRect m_rectInterior{0, 0, 0, 0};  ///< margins; all 0: those of the corners
    COLORREF m_clrTransparent = CLR_DEFAULT;
    BOOL m_bPreMultiplyCheck = TRUE;  ///< the colours of a bitmap may still be at full strength
    BOOL m_bMapTo3DColors = FALSE;
    COLORREF m_clrRecolorBase = CLR_NONE;
    COLORREF m_clrRecolorTarget = CLR_NONE;
};

/// Draws a skin in any size: the corners as they are, the sides and the interior stretched. A skin has one frame for
/// each state. Without a picture nothing is drawn; a state that it lacks is drawn as the first. The sizes it was last
/// drawn in are kept, so that painting them again only copies.
class CZavuControlRenderer {
public:
    using Align = CZavuToolBarImages::Align;

    virtual ~CZavuControlRenderer() = default;

    /// FALSE, and no picture, when it cannot be loaded or holds no whole frame. `flip`: upside down.
    BOOL Create(const CZavuControlRendererParams& params, BOOL flip = FALSE);
    void CleanUp();
    void CopyTo(CZavuControlRenderer& target) const;

    BOOL IsValid() const { return m_images.IsValid(); }
    BOOL IsMirrored() const { return m_bMirrored; }
    BOOL IsScaled() const { return m_images.GetScale() != 1.0; }
    int GetImageCount() const { return m_images.GetCount(); }
    /// As they are now: a frame starts at (0, 0), and all margins are filled in.
    const CZavuControlRendererParams& GetParams() const { return m_params; }
    CRect GetInteriorRect() const;
    /// One picture for each frame. Ask anew for each change.
    CZavuToolBarImages& GetImages() {
        m_drawn.clear();
        return m_images;
    }
    const CZavuToolBarImages& GetImages() const { return m_images; }

    /// A second call restores it.
    void Mirror();
    void Rotate(BOOL clockwise);
    /// Only enlarges.
    void SmoothResize(double scale);

    virtual void Draw(CDC* dc, CRect rect, int index = 0, BYTE alpha = 255) const;
    virtual void DrawFrame(CDC* dc, CRect rect, int index = 0, BYTE alpha = 255) const;
    virtual void FillInterior(CDC* dc, CRect rect, int index = 0, BYTE alpha = 255) const;
    virtual void FillInteriorAligned(CDC* dc, CRect rect, Align horizontal, Align vertical, int index = 0,
                                     BYTE alpha = 255) const;

private:
    /// A frame as it was last drawn in some size.
    struct Drawn {
        CSize size;
        int image;
        bool isMirrored;
        std::shared_ptr<CBitmap> bitmap;
    };

    template <class Function>
    void ChangeMargins(Function change);
    int ImageOf(int index) const { return index >= 0 && index < GetImageCount() ? index : 0; }
    void DrawParts(CDC* dc, const CRect& rect, int index, BYTE alpha) const;
    std::shared_ptr<CBitmap> GetDrawn(CSize size, int image, bool isMirrored) const;

    CZavuToolBarImages m_images;
    CZavuControlRendererParams m_params;
    bool m_bMirrored = false;
    mutable std::vector<Drawn> m_drawn;  ///< the oldest first
};
