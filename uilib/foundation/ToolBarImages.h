#pragma once

#include <map>
#include <memory>
#include <vector>

#include "platform/app/drawing/Dc.h"
#include "uilib/foundation/images/Pixels.h"

class CImageList;

/// Pictures of one size, side by side. What is missing leaves the strip empty, without a message.
///
/// Sizes given before loading are those at 100 %. The strip keeps every picture as sharp as it came, so one from the
/// resources is exact at the screen's resolution, after `SmoothResize` or when it is drawn in that size.
class CZavuToolBarImages {
public:
    /// Before pictures come in. (0, 0) makes one picture of the whole first bitmap.
    void SetImageSize(CSize size);
    CSize GetImageSize() const { return m_sizeImage; }
    int GetCount() const { return static_cast<int>(m_pictures.size()); }
    BOOL IsValid() const { return !m_pictures.empty(); }
    /// By how much the pictures were resized.
    double GetScale() const { return m_dblScale; }
    int GetBitsPerPixel() const { return 32; }
    /// All pictures in one row, until the next change; null when there are none.
    HBITMAP GetImageWell() const;
    /// The first of the pictures that came from a resource; -1 when it was not loaded.
    int GetResourceOffset(UINT id) const;

    // ---- pictures come and go; bitmaps and icons stay the caller's ----

    /// The image size is that before any resizing again.
    void Clear();
    /// A "PNG" or a bitmap of the resources, cut into as many pictures as fit; a null module is the one that resources
    /// come from. Adding the same number twice adds nothing.
    BOOL LoadFromResourceId(UINT id, HINSTANCE module = nullptr, BOOL add = FALSE);
    BOOL LoadFromResource(LPCTSTR name, HINSTANCE module = nullptr, BOOL add = FALSE);
    /// These answer the first new index, or -1. An alpha channel is always kept, whatever the flag.
    int AddImage(HBITMAP bitmap, BOOL alpha = TRUE);
    int AddIcon(HICON icon, BOOL alpha = TRUE);
    /// One picture, in any resolution.
    int AddPicture(CZavuPixels pixels);
    BOOL UpdateImage(int image, HBITMAP bitmap);
    BOOL DeleteImage(int image);
    /// The whole strip becomes one picture.
    void SetSingleImage();
    BOOL CreateFromImageList(const CImageList& list);
    /// Makes the list anew.
    BOOL ExportToImageList(CImageList& list) const;
    /// As sharp as it is kept, without its transparent colour. Empty when there is no such picture.
    CZavuPixels GetPicture(int image) const;
    /// The caller destroys it.
    HICON ExtractIcon(int image) const;
    BOOL CopyImageToClipboard(int image) const;
    void CopyTo(CZavuToolBarImages& target) const { target = *this; }

    // ---- how they are shown; the pixels themselves stay ----

    /// Pixels of this colour are not drawn; CLR_NONE: all are. Answers the former one.
    COLORREF SetTransparentColor(COLORREF color);
    COLORREF GetTransparentColor() const { return m_clrTransparent; }
    /// Whether black, white and the two greys of resources without an alpha channel follow the system's colours.
    void SetMapTo3DColors(BOOL map);
    void OnSysColorChange();
    /// The faded (0) or disabled (1) forms are made anew when they are next drawn. Changes see to that by themselves.
    void CreateImageVariant(int variant);
    void SmoothResize(double scale);

    // ---- changes of all pictures ----

    /// As `CZavuDrawManager::ShiftColor`.
    void Recolor(COLORREF from, COLORREF to, BOOL keepDark = FALSE);
    /// Above 100 they become lighter.
    void MakeLighter(int percent);
    void ConvertToGrayScale(double lightnessRatio = 1.0);
    /// Pixels of the colour, CLR_NONE for the strip's transparent one, become clear for good.
    BOOL ConvertTo32Bits(COLORREF transparent = CLR_NONE);
    void Mirror();
    /// By a quarter turn.
    void Rotate(BOOL clockwise);

    // ---- drawing ----

    /// The size in which the next pictures are drawn, 0 or less for their own, and whether those that are not under
    /// the mouse are pale. FALSE when there is nothing to draw.
    BOOL PrepareDrawImage(CSize size = CSize(0, 0), BOOL fadeInactive = FALSE);
    /// As `PrepareDrawImage` has set it.
    CSize GetDrawSize() const { return m_sizeDrawn.cx > 0 && m_sizeDrawn.cy > 0 ? m_sizeDrawn : m_sizeImage; }
    void EndDrawImage() { PrepareDrawImage(); }
    /// FALSE: there is no such picture.
    BOOL Draw(CDC* dc, int x, int y, int image, BOOL highlighted = FALSE, BOOL disabled = FALSE,
              BOOL indeterminate = FALSE, BOOL shadow = FALSE, BOOL inactive = FALSE, BYTE alpha = 255) const;

    enum class Align { Near, Center, Far, Stretch };
    /// An empty `source` is the whole picture. Where the bitmap was higher than one picture, it may lie further down.
    BOOL DrawInRect(CDC* dc, CRect rect, int image, Align horizontal = Align::Near, Align vertical = Align::Near,
                    CRect source = CRect(0, 0, 0, 0), BYTE alpha = 255) const;
    /// A piece of a frame: stretched, and turned over together with the layout, so that it fits its neighbours.
    BOOL DrawPiece(CDC* dc, const CRect& target, int image, const CRect& source, BYTE alpha = 255) const;

    /// The pattern of pressed buttons.
    static void FillDitheredRect(CDC* dc, const CRect& rect);
    static BOOL TransparentBlt(HDC target, int x, int y, int width, int height, CDC* source, int sourceX, int sourceY,
                               COLORREF transparent);
    /// For a 32-bit bitmap whose colours are at full strength. With `check`, one that may be premultiplied already is
    /// left alone. FALSE for other bitmaps.
    static BOOL PreMultiplyAlpha(HBITMAP bitmap, BOOL check = TRUE);
    /// Pictures are drawn mirrored. In a context that runs from right to left the two mirrorings cancel.
    static void EnableRTL(BOOL enable = TRUE) { m_bIsRTL = enable; }
    static BOOL IsRTL() { return m_bIsRTL; }

    /// What the look wants of pictures.
    struct LookOptions {
        bool embossDisabled = false;
        COLORREF shadowColor = CLR_NONE;
    };
    /// Set by the looks, which this class cannot know.
    static inline LookOptions (*pfnGetLookOptions)() = nullptr;

private:
    enum class Variant { Normal, Faded, Disabled, Embossing, Shadow };

    /// A picture as it goes to the screen.
    struct Form {
        Variant variant;
        CSize size;
        bool isMirrored;
        COLORREF tint;
        std::shared_ptr<CBitmap> bitmap;
    };
    struct Picture {
        CZavuPixels pixels;
        double heightInImages = 1;  ///< bitmaps may be higher or lower than the image size
        bool hasSystemColors = false;
        mutable std::vector<Form> forms = {};
    };
    /// A bitmap before it is cut.
    struct Sheet {
        CZavuPixels pixels;
        CSize size{0, 0};  ///< what it counts as, whatever its resolution
        bool hasSystemColors = false;
    };

    bool Has(int image) const { return image >= 0 && image < GetCount(); }
    CSize FullSize(const Picture& picture, CSize imageSize) const;
    int AddSheet(Sheet sheet);
    CZavuPixels Shown(const Picture& picture) const;
    CZavuPixels InImageSize(int image, bool withTransparentColor) const;
    template <class Function>
    void ChangeColors(Function change);
    void OnChanged();
    void DrawForm(CDC* dc, const CRect& target, CRect source, int image, Form form, BYTE alpha) const;

    static inline BOOL m_bIsRTL = FALSE;

    std::vector<Picture> m_pictures;
    Sheet m_onlySheet;  ///< while all pictures are from it and unchanged, it can be cut anew
    std::map<UINT, int> m_resourceOffsets;
    mutable std::shared_ptr<CBitmap> m_pWell;
    CSize m_sizeImage{16, 15};
    CSize m_sizeOriginal{16, 15};
    double m_dblScale = 1.0;
    COLORREF m_clrTransparent = CLR_NONE;
    bool m_bMapTo3DColors = true;
    CSize m_sizeDrawn{0, 0};
    bool m_bFadeInactive = false;
};

/// The pixels of the bitmap that are neither clear nor of that colour. The caller deletes it.
HRGN CreateRegionFromImage(HBITMAP bitmap, COLORREF transparent);

/// Black, white and the two greys of old pictures become the system's colours of buttons, and back. Others stay.
/// `blueFirst`: red and blue are exchanged in both the argument and the answer.
COLORREF MapToSysColor(COLORREF color, BOOL blueFirst = FALSE);
COLORREF MapFromSysColor(COLORREF color, BOOL blueFirst = FALSE);
