/*
 * Fills a ribbon palette either with shape forms or with shape styles, and draws the items as
 * small sample shapes. An item is nothing but its number: FormAt and StyleAt turn it into a form
 * or style, and both Select and OnDrawPalette rely on them, so what is drawn and what is marked
 * agree. The order of the groups and names set up in the constructor must match that arithmetic.
 */
#include "tools/gallery/exhibits/ribbon/ShapeGallery.h"

#include <algorithm>

#include "tools/gallery/Hebrew.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/ribbon/galleries/RibbonPaletteIcon.h"

namespace gallery {

namespace {

constexpr COLORREF kColors[] = {RGB(42, 123, 208), RGB(60, 159, 104), RGB(239, 162, 47),
                                RGB(212, 80, 74),  RGB(128, 96, 180), RGB(83, 100, 121)};
// The colours and kColorNames run in parallel, so a colour added to one needs a name at the same
// place in the other.
constexpr int kColorCount = static_cast<int>(std::size(kColors));
// Indexed by form number up to Shape::kForms, so the order must be that of Shape::Form.
constexpr LPCTSTR kFormNames[] = {u"Rectangle",    u"Rounded rectangle", u"Ellipse", u"Triangle",
                                  u"Diamond",      u"Hexagon",           u"Star",    u"Arrow",
                                  u"Speech bubble"};
constexpr LPCTSTR kColorNames[] = {u"blue", u"green", u"orange", u"red", u"violet", u"grey"};
constexpr CSize kFormSize(24, 20);
constexpr CSize kStyleSize(44, 40);

}  // namespace

IMPLEMENT_DYNCREATE(ShapeGallery, CZavuRibbonPaletteButton)

ShapeGallery::ShapeGallery(UINT id, LPCTSTR text, int smallImage, int largeImage, Content content)
    : CZavuRibbonPaletteButton(id, text, smallImage, largeImage), m_content(content) {
    bOwnerDrawItems = TRUE;
    const CSize size = content == Content::Forms ? kFormSize : kStyleSize;
    SetItemSize(CSize(GlobalData().ScaleRounded(size.cx), GlobalData().ScaleRounded(size.cy)));
    if (content == Content::Forms) {
        AddGroup(u"", Shape::kForms);
        for (int form = 0; form < Shape::kForms; ++form) {
            SetItemToolTip(form, Localized(kFormNames[form]));
        }
        return;
    }
    // One row holds one group, so the same colour stands in the same column in all three rows.
    nPanelColumns = kColorCount;
    // Counts on through the groups, since tooltips go by the item's number in the whole palette.
    int item = 0;
    for (const LPCTSTR name : {u"Full", u"Pale", u"Outline"}) {
        AddGroup(Localized(name), kColorCount);
        for (const LPCTSTR color : kColorNames) {
            SetItemToolTip(item++, Localized(name) + u", " + Localized(color));
        }
    }
}

Shape::Form ShapeGallery::FormAt(int item) {
    // Clamped, so that -1, for no item, gives the first form.
    return static_cast<Shape::Form>(std::clamp(item, 0, Shape::kForms - 1));
}

ShapeStyle ShapeGallery::StyleAt(int item) {
    // Item 8 is 8 % 6 = 2, orange, in group 8 / 6 = 1, pale. The item must not be negative, as it
    // becomes an index.
    const COLORREF color = kColors[item % kColorCount];
    const COLORREF dark = CZavuDrawManager::MixColors(color, RGB(0, 0, 0), 70);
    switch (item / kColorCount) {
        case 0:
            return {color, CLR_NONE, 2, RGB(255, 255, 255)};
        case 1:
            return {CZavuDrawManager::MixColors(color, RGB(255, 255, 255), 20), color, 2, dark};
        default:
            return {RGB(255, 255, 255), color, 3, dark};
    }
}

void ShapeGallery::Select(const Shape* shape) {
    // Searches from the last item down. If nothing matches, or there is no shape, the item ends at
    // -1, which clears the selection.
    int item = shape ? nIcons - 1 : -1;
    while (item >= 0 && (m_content == Content::Forms ? FormAt(item) != shape->form : StyleAt(item) != shape->style)) {
        --item;
    }
    if (item != GetSelectedItem()) {
        SelectItem(item);
    }
}

void ShapeGallery::CopyFrom(const CZavuBaseRibbonElement& source) {
    CZavuRibbonPaletteButton::CopyFrom(source);
    // The base class knows nothing of m_content; without this a copy of a style gallery would draw
    // forms.
    if (const auto* const gallery = dynamic_cast<const ShapeGallery*>(&source)) {
        m_content = gallery->m_content;
    }
}

void ShapeGallery::OnDrawPalette(CDC* dc, CRect rect, int image, CZavuRibbonPaletteIcon*, COLORREF) {
    Shape sample;
    rect.DeflateRect(GetItemMargin() + 2, GetItemMargin() + 2);
    if (m_content == Content::Forms) {
        sample.form = FormAt(image);
        sample.style = {RGB(207, 228, 248), RGB(42, 123, 208), 1, CLR_NONE};
    } else {
        sample.style = StyleAt(image);
        sample.text = u"Aa";
        sample.textSize = 14;
        sample.isBold = true;
    }
    sample.Draw(*dc, rect, GlobalData().GetDPIScale());
}

}  // namespace gallery
