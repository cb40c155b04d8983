#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/app/drawing/Dc.h"

namespace gallery {

/// CLR_NONE: nothing is drawn there.
struct ShapeStyle {
    COLORREF fill = RGB(42, 123, 208);
    COLORREF outline = CLR_NONE;
    int outlineWidth = 2;
    COLORREF text = RGB(255, 255, 255);

    bool operator==(const ShapeStyle&) const = default;
};

/// One thing on the page. Lengths are pixels at 100 %.
struct Shape {
    enum class Form { Rectangle, Rounded, Ellipse, Triangle, Diamond, Hexagon, Star, Arrow, Speech };
    static constexpr int kForms = 9;
    enum class Align { Left, Center, Right };

    static constexpr int kSmallest = 8;
    static constexpr int kMostTextSize = 96;
    static constexpr int kMostOutlineWidth = 20;

    /// With smooth edges, in a rectangle of the device.
    void Draw(CDC& dc, const CRect& target, double zoom) const;
    /// Puts everything back into its limits, and the shape onto the page.
    void KeepInBounds();

    Form form = Form::Rounded;
    CRect place{0, 0, 120, 80};
    ShapeStyle style;
    CString text;
    int textSize = 16;
    bool isBold = false;
    bool isItalic = false;
    bool isUnderlined = false;
    Align align = Align::Center;
    bool isSelected = false;

private:
    void DrawLabel(CDC& dc, CRect target, double zoom) const;
};

/// A page with shapes, the lowest first.
struct Drawing {
    static constexpr CSize kPage{760, 480};

    static Drawing Sample();
    void Draw(CDC& dc, CPoint origin, double zoom) const;

    std::vector<Shape*> Selected();
    int CountSelected() const;
    void Select(bool selected);
    /// The highest at the point; null: none.
    Shape* At(CPoint point);
    /// Above all others, and alone selected.
    Shape& Add(Shape shape);
    void RemoveSelected();

    std::string ToText(bool onlySelected) const;
    /// False, and nothing has changed, for a text that is no drawing.
    static bool FromText(std::string_view text, Drawing& drawing);

    std::vector<Shape> shapes;
    COLORREF page = RGB(255, 255, 255);
};

}  // namespace gallery
