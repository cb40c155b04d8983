/*
 * Fills the 2007 look's colours, brushes, sizes and pictures from the tagged text of a style
 * document. A section is cut out of its parent's text and becomes a reader of its own, so keys
 * that recur in several sections are looked up in one at a time. Plain values go straight into the
 * caller's fields, while pictures are named through `ResourceOf`, loaded and then scaled. The
 * grid's colours are read the same way, record by record.
 */
#include "uilib/themes/looks/2007/StyleReader.h"

#include "uilib/themes/looks/2007/VisualManager2007.h"
#include "uilib/themes/looks/Fills.h"

namespace {

// Both limits are inclusive: 1 by 512 passes, while 0 by 16 and 513 by 16 fail.
bool IsPlausible(CSize size) {
    constexpr int kLargest = 512;
    return size.cx > 0 && size.cy > 0 && size.cx <= kLargest && size.cy <= kLargest;
}

CString ResourceOf(const CString& name) {
    return CZavuVisualManager2007::MakeResourceID(name);
}

}  // namespace

std::optional<CZavuStyleReader> CZavuStyleReader::Section(LPCTSTR tag) {
    CString text;
    return ExcludeTag(tag, text) ? std::optional(CZavuStyleReader(text)) : std::nullopt;
}

// The pairs hold references, so `const auto&` fixes the pair and still lets `ReadColor` write into
// the caller's colour.
void CZavuStyleReader::Colors(std::initializer_list<std::pair<LPCTSTR, COLORREF&>> keys) {
    for (const auto& [tag, color] : keys) {
        ReadColor(tag, color);
    }
}

// `otherwise` is a copy that serves as default and as target, so a missing tag hands it back
// unchanged.
COLORREF CZavuStyleReader::Color(LPCTSTR tag, COLORREF otherwise) {
    ReadColor(tag, otherwise);
    return otherwise;
}

void CZavuStyleReader::Brush(LPCTSTR tag, CBrush& brush, COLORREF* color) {
    COLORREF unkept = 0;
    if (COLORREF& read = color ? *color : unkept; ReadColor(tag, read)) {
        Renew(brush, read);
    }
}

void CZavuStyleReader::Pen(LPCTSTR tag, CPen& pen, COLORREF* color) {
    COLORREF unkept = 0;
    if (COLORREF& read = color ? *color : unkept; ReadColor(tag, read)) {
        Renew(pen, read);
    }
}

BOOL CZavuStyleReader::Size(LPCTSTR tag, CSize& size) {
    // Read into a local first, so that a rejected size such as 0 by 20 never reaches the caller.
    CSize read;
    if (!ReadSize(tag, read) || !IsPlausible(read)) {
        return FALSE;
    }
    size = read;
    return TRUE;
}

void CZavuStyleReader::Texts(CZavuStyleItems2007::TextColors& text) {
    Colors({{u"TextNormal", text.normal}, {u"TextHighlighted", text.highlighted}, {u"TextDisabled", text.disabled}});
}

void CZavuStyleReader::Texts(CZavuStyleItems2007::TabTextColors& text) {
    Colors({{u"TextNormal", text.normal},
            {u"TextHighlighted", text.highlighted},
            {u"TextActive", text.active},
            {u"TextDisabled", text.disabled}});
}

void CZavuStyleReader::Field(CZavuStyleItems2007::FieldColors& field) {
    Colors({{u"BorderNormal", field.border},
            {u"BorderHighlighted", field.borderHighlighted},
            {u"BorderDisabled", field.borderDisabled},
            {u"Selection", field.selection}});
    // Comes after the list because its default is the highlighted border just read there.
    field.borderPressed = Color(u"BorderPressed", field.borderHighlighted);
}

void CZavuStyleReader::DropButton(CZavuStyleItems2007::DropButton& button) {
    // The joined names, such as "GradientStartNormal", are temporaries that live until the
    // `Colors` call ends.
    const auto read = [&](const CString& state, CZavuStyleItems2007::Shades& shades) {
        Colors({{u"GradientStart" + state, shades.start},
                {u"GradientFinish" + state, shades.finish},
                {u"BtnBorder" + state, shades.border}});
    };
    read(u"Normal", button.normal);
    if (!Skin(u"IMAGE", button.skin, u"COMBOBOX_BTN")) {
        read(u"Highlighted", button.highlighted);
        // A default for styles without "BtnBorderPressed"; it has to stand between the reading of
        // the two states.
        button.pressed.border = button.highlighted.border;
        read(u"Disabled", button.disabled);
        read(u"Pressed", button.pressed);
    }
}

BOOL CZavuStyleReader::Skin(LPCTSTR tag, CZavuControlRenderer& renderer, const CString& name) {
    // A missing tag still goes through `AsSkin`, whose `CleanUp` removes an earlier picture.
    return Part(tag).AsSkin(renderer, name);
}

BOOL CZavuStyleReader::FrameSkin(LPCTSTR tag, CZavuControlRenderer& renderer, const CString& name) {
    return ReadControlRenderer(tag, renderer, ResourceOf(name));
}

BOOL CZavuStyleReader::AsSkin(CZavuControlRenderer& renderer, const CString& name, BOOL flip) const {
    renderer.CleanUp();
    CZavuControlRendererParams params;
    params.m_strResourceName = ResourceOf(name);
    if (!ParseControlRendererParams(GetBuffer(), params) || !renderer.Create(params, flip)) {
        return FALSE;
    }
    renderer.SmoothResize(GlobalData().GetDPIScale());
    return TRUE;
}

void CZavuStyleReader::Strip(LPCTSTR tag, CZavuToolBarImages& images, const CString& name) {
    ReadToolBarImages(tag, images, ResourceOf(name));
    // Judged before scaling, so the limit does not depend on the screen's resolution.
    if (!IsPlausible(images.GetImageSize())) {
        images.Clear();
    }
    images.SmoothResize(GlobalData().GetDPIScale());
}

void CZavuStyleReader::LoadStrip(CZavuToolBarImages& images, CSize size, const CString& name) {
    images.Clear();
    // The size comes before the load because it divides the strip into single pictures.
    images.SetImageSize(size);
    images.SetMapTo3DColors(FALSE);
    images.LoadFromResource(ResourceOf(name));
    images.SmoothResize(GlobalData().GetDPIScale());
}

BOOL CZavuTagManager::ReadGridColors(LPCTSTR tag, ZAVU_GRID_COLOR_DATA& colors) {
    CString text;
    if (!ExcludeTag(tag, text)) {
        return FALSE;
    }
    // The records go first: each has a "COLOR_TEXT" of its own.
    CZavuStyleReader all(text);
    for (const auto& [name, data] :
         {std::pair{u"EVEN_COLORS", &colors.evenRows}, std::pair{u"ODD_COLORS", &colors.oddRows},
          std::pair{u"GROUP_COLORS", &colors.groupRows}, std::pair{u"GROUP_SEL_COLORS", &colors.selectedGroupRows},
          std::pair{u"SEL_COLORS", &colors.selection}, std::pair{u"HEADER_COLORS", &colors.header},
          std::pair{u"HEADER_SEL_COLORS", &colors.selectedHeader}, std::pair{u"OFFSET_COLORS", &colors.leftOffset}}) {
        // `Part` cuts the record out of `all`, so the "COLOR_TEXT" read after the loop can only be
        // the section's own. A missing record gives an empty reader and leaves its colours alone.
        CZavuStyleReader record = all.Part(name);
        record.ReadInt(u"GRADIENT_ANGLE", data->nGradientAngle);
        record.Colors({{u"COLOR_FILL", data->clrFill},
                       {u"COLOR_TEXT", data->clrText},
                       {u"COLOR_FILLGRADIENT", data->clrGradient},
                       {u"COLOR_BORDER", data->clrBorder}});
    }
    all.Colors({{u"COLOR_BACKGROUND", colors.clrBackground},
                {u"COLOR_TEXT", colors.clrText},
                {u"COLOR_HEADER", colors.clrHeader},
                {u"COLOR_H_LINE", colors.clrHorizontalLine},
                {u"COLOR_V_LINE", colors.clrVerticalLine},
                {u"COLOR_PREVIEW_TEXT", colors.clrPreviewText}});
    return TRUE;
}
