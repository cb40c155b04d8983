#pragma once

#include "platform/app/drawing/Dc.h"

/// Pictures of one size, side by side. What is missing leaves the strip empty, without a message.
class CZavuToolBarImages {
public:
    /// Before pictures come in.
    void SetImageSize(CSize size) { imageSize_ = size; }
    CSize GetImageSize() const { return imageSize_; }
    int GetCount() const { return count_; }
    /// All pictures in one row; null when there are none.
    HBITMAP GetImageWell() const { return strip_; }

    void Clear();
    /// A bitmap of the resources, as many pictures as fit side by side; null is the module that resources come from.
    BOOL LoadFromResourceId(UINT id, HINSTANCE module = nullptr, BOOL add = FALSE);
    /// Answers the first new index, or -1. The bitmap stays the caller's.
    int AddImage(HBITMAP bitmap);
    int AddIcon(HICON icon);
    /// The whole strip becomes one picture.
    void SetSingleImage();
    /// The caller destroys it.
    HICON ExtractIcon(int image) const;
    void CopyTo(CZavuToolBarImages& target) const;

    // Changes of all pictures.
    /// Pixels of this colour are not drawn any more.
    void SetTransparentColor(COLORREF color);
    void Recolor(COLORREF from, COLORREF to);
    void SmoothResize(double scale);

    /// The size in which the next pictures are drawn, 0 for their own, and whether those that are not under the mouse
    /// are pale. FALSE when there is nothing to draw.
    BOOL PrepareDrawImage(CSize size = CSize(0, 0), BOOL fadeInactive = FALSE);
    void EndDrawImage() { PrepareDrawImage(); }
    /// FALSE: there is no such picture.
    BOOL Draw(CDC* dc, int x, int y, int image, BOOL highlighted = FALSE, BOOL disabled = FALSE,
              BOOL indeterminate = FALSE, BOOL shadow = FALSE, BOOL inactive = FALSE, BYTE alpha = 255) const;

    enum class Align { Near, Center, Far, Stretch };
    /// An empty `source` is the whole picture.
    BOOL DrawInRect(CDC* dc, CRect rect, int image, Align horizontal = Align::Near, Align vertical = Align::Near,
                    CRect source = CRect(0, 0, 0, 0), BYTE alpha = 255) const;

    /// The pattern of pressed buttons.
    static void FillDitheredRect(CDC* dc, const CRect& rect);
    /// Pictures are drawn mirrored, for layouts from right to left.
    static void EnableRTL(BOOL enable = TRUE) { isRTL_ = enable; }

private:
    enum class Variant { Normal, Faded, Disabled, Shadow };

    CSize StripSize() const { return {imageSize_.cx * count_, imageSize_.cy}; }
    void Resize(int count);
    template <class Function>
    void ForEachPixel(Function change);
    void DrawVariant(CDC* dc, const CRect& target, CRect source, int image, Variant variant, BYTE alpha) const;

    static inline BOOL isRTL_ = FALSE;

    CBitmap strip_;
    DWORD* pixels_ = nullptr;  ///< of the strip: premultiplied 0xAARRGGBB, rows from the top
    CSize imageSize_{16, 15};
    int count_ = 0;
    CSize drawSize_{0, 0};
    BOOL fadeInactive_ = FALSE;
};
