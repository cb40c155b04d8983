#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "platform/desktop/Display.h"
#include "platform/desktop/FontFace.h"

namespace desktop {

/// Pages that are drawn as shapes and text, not as pixels: into a PDF file, or scaled onto pixels for a preview.
/// Positions are the printer's dots. Colours are premultiplied 0xAARRGGBB. An empty clip allows everything.
class Paper {
public:
    /// Writes to a descriptor that stays the caller's. `origin`: where on the sheet positions count from.
    static std::unique_ptr<Paper> OpenPdf(int file, std::u16string_view title, SIZE sheet, POINT origin,
                                          int dotsPerInch);
    /// One page, whose sheet lies at `place` in the pixels or beyond them. They must live until `Finish`.
    static std::unique_ptr<Paper> OpenPreview(DWORD* pixels, SIZE size, int stride, const RECT& place, SIZE sheet,
                                              POINT origin);
    ~Paper();

    void Fill(std::span<const RECT> parts, DWORD color);
    /// Stretched to the target; the file keeps the picture's own pixels.
    void Draw(std::span<const RECT> clip, const RECT& target, const Pixels& picture);

    struct Line {
        const FontFace& face;
        std::u16string_view text;
        std::span<const int> advances;  ///< one for each 16-bit unit; none: the text has to be shaped
        bool isRightToLeft;
        POINT corner;    ///< top left
        double degrees;  ///< counterclockwise around the corner
        DWORD color;
    };
    void Write(std::span<const RECT> clip, const Line& line);

    void NextPage();
    /// The host's number of the first error in writing; 0 while all went well.
    int Error() const;
    /// Writes what is left, and answers `Error`.
    int Finish();

private:
    struct State;
    explicit Paper(std::unique_ptr<State> state);

    std::unique_ptr<State> state_;
};

}  // namespace desktop
