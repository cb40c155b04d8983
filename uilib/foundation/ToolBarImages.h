#pragma once

#include <memory>

#include "platform/app/Dc.h"

/// What `CZavuToolBarImages::PrepareDrawImage` sets up and `EndDrawImage` ends.
struct CZavuDrawState {
    CSize size;  ///< each picture is drawn in
    BOOL fadeInactive = FALSE;
};

/// Pictures of one size, side by side in a 32-bit strip. What is missing leaves the strip empty, without a message.
class CZavuToolBarImages {
public:
    CZavuToolBarImages() = default;
    ~CZavuToolBarImages();
    CZavuToolBarImages(const CZavuToolBarImages&) = delete;
    CZavuToolBarImages& operator=(const CZavuToolBarImages&) = delete;

    // ---- the strip ----

    /// Before pictures come in.
    void SetImageSize(CSize size) { imageSize_ = size; }
    CSize GetImageSize() const { return imageSize_; }
    int GetCount() const { return count_; }
    HBITMAP GetImageWell() const { return bitmap_; }
    /// Pixels of this colour are not drawn. CLR_NONE: only what the picture itself leaves free.
    void SetTransparentColor(COLORREF color);

    void Clear();
    /// A bitmap of the resources, cut by the image size; without one, the strip's height gives squares.
    BOOL LoadFromResourceId(UINT id, HINSTANCE module = nullptr, BOOL add = FALSE);
    BOOL LoadFromFile(LPCTSTR path);
    /// Answers the first new index, or -1. The bitmap stays the caller's.
    int AddImage(HBITMAP bitmap);
    int AddIcon(HICON icon);
    /// The whole bitmap becomes one picture.
    void SetSingleImage();
    /// The caller destroys it.
    HICON ExtractIcon(int image) const;
    void CopyTo(CZavuToolBarImages& target) const;

    // ---- changes ----

    void SmoothResize(double scale);
    void Mirror();
    /// Pixels of one colour take another.
    void Recolor(COLORREF from, COLORREF to);

    // ---- drawing ----

    /// FALSE when there is nothing to draw. A size of 0 is the pictures' own.
    BOOL PrepareDrawImage(CZavuDrawState& state, CSize size = CSize(0, 0), BOOL fadeInactive = FALSE);
    void EndDrawImage(CZavuDrawState& state);
    BOOL Draw(CDC* dc, int x, int y, int image, BOOL highlighted = FALSE, BOOL disabled = FALSE,
              BOOL indeterminate = FALSE, BOOL shadow = FALSE, BOOL inactive = FALSE, BYTE alpha = 255);

    enum class Align { Near, Center, Far, Stretch };
    /// An empty `source` is the whole picture.
    BOOL DrawInRect(CDC* dc, CRect rect, int image, Align horizontal = Align::Near, Align vertical = Align::Near,
                    CRect source = CRect(0, 0, 0, 0), BYTE alpha = 255);
    /// The pattern of pressed buttons.
    static void FillDitheredRect(CDC* dc, const CRect& rect);

    /// Whether drawing goes to a ground that keeps its transparency. Set by `CZavuDrawOnGlass`.
    static inline BOOL bDrawOnGlass = FALSE;
    /// Pictures are mirrored in drawing, for layouts from right to left.
    static void EnableRTL(BOOL enable = TRUE) { isRTL_ = enable; }

private:
    struct Strip;

    static inline BOOL isRTL_ = FALSE;

    HBITMAP bitmap_ = nullptr;
    CSize imageSize_{16, 15};
    int count_ = 0;
    COLORREF transparent_ = CLR_NONE;
    CSize drawSize_{0, 0};
};

/// Sets `bDrawOnGlass` while it lives.
class CZavuDrawOnGlass {
public:
    explicit CZavuDrawOnGlass(BOOL onGlass) : former_(CZavuToolBarImages::bDrawOnGlass) {
        CZavuToolBarImages::bDrawOnGlass = onGlass;
    }
    ~CZavuDrawOnGlass() { CZavuToolBarImages::bDrawOnGlass = former_; }
    CZavuDrawOnGlass(const CZavuDrawOnGlass&) = delete;
    CZavuDrawOnGlass& operator=(const CZavuDrawOnGlass&) = delete;

private:
    BOOL former_;
};
