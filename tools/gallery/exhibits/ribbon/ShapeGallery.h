#pragma once

#include "tools/gallery/exhibits/ribbon/Drawing.h"
#include "uilib/ribbon/galleries/RibbonPaletteButton.h"

namespace gallery {

/// A gallery of shapes in one colour, or of one shape in many colours.
class ShapeGallery : public CZavuRibbonPaletteButton {
    DECLARE_DYNCREATE(ShapeGallery)

public:
    enum class Content { Forms, Styles };

    ShapeGallery() = default;
    ShapeGallery(UINT id, LPCTSTR text, int smallImage, int largeImage, Content content);

    static Shape::Form FormAt(int item);
    /// Three groups of the same colours: full, pale, and only an outline.
    static ShapeStyle StyleAt(int item);
    /// Shows which item the shape is like; null: like none.
    void Select(const Shape* shape);

    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    void OnDrawPalette(CDC* dc, CRect rect, int image, CZavuRibbonPaletteIcon* icon, COLORREF textColor) override;

private:
    Content m_content = Content::Forms;
};

}  // namespace gallery
