/*
 * Fills a style document with colours derived from one palette. The helpers each take care of some
 * sections and hand lists of keys and colours to Write, which makes the tags and sets them. As a
 * document keeps its tags in the order in which they were first named, the order of calls and list
 * entries is also that of the output. Naming a known tag again adds to it or changes its value but
 * does not move it, and several sections are filled in steps that way.
 */
#include "tools/stylegen/Colors.h"

#include <utility>

namespace stylegen {

namespace {

using Keys = std::initializer_list<std::pair<std::string_view, Color>>;

// Keys with slashes make tags further down: "NORMAL/AREA/DarkNormal" in "TASK/GROUP" ends up five
// levels below the document.
void Write(Document& style, std::string_view section, Keys keys) {
    Document& tag = style.At(section);
    // `tag` stays good through the loop, as new tags are added below it and not beside it.
    for (const auto& [key, color] : keys) {
        tag.SetColor(key, color);
    }
}

/// The upper end of a gradient that ends in this colour.
Color Lit(const Palette& p, Color color) {
    // A channel of 155 is 100 short of white, so it rises to 223 in a glossy style and to 195 in
    // any other.
    return Lighter(color, p.IsGlossy() ? 0.68 : 0.4);
}

void WriteGlobals(const Palette& p, Document& style) {
    Write(style, "GLOBALS",
          {{"BarText", p.text},
           {"BarFace", p.face},
           {"ActiveCaption", p.hot},
           {"CaptionText", p.text},
           {"InactiveCaption", Mix(p.face, p.line, 0.15)},
           {"InactiveCaptionText", p.text},
           {"BarShadow", p.SoftLine()},
           {"BarDkShadow", p.line},
           {"BarLight", Lighter(p.face, 0.75)},
           {"BarHilite", kWhite},
           {"FloatToolBarBorder", p.FrameLine()},
           {"HighlightGradientDark", p.hot},
           {"HighlightGradientLight", Lit(p, p.hot)},
           {"HighlightDnGradientDark", p.Checked()},
           {"HighlightDnGradientLight", p.press},
           {"HighlightCheckedGradientDark", p.Checked()},
           {"HighlightCheckedGradientLight", Lighter(p.Checked(), 0.3)},
           {"Highlight", p.accent},
           {"HighlightText", kWhite},
           {"MenuShadowColor", p.line},
           {"DlgBackColor", p.Dialog()},
           {"DlgButtonsAreaColor", p.face},
           {"TOOLTIP/COLOR_FILL", kWhite},
           {"TOOLTIP/COLOR_FILLGRADIENT", Lighter(p.face, 0.3)},
           {"TOOLTIP/COLOR_TEXT", p.text},
           {"TOOLTIP/COLOR_BORDER", p.StrongLine()}});
    // Not a colour, so it is set by its whole path. It joins the TOOLTIP tag made by the list
    // above.
    style.Set("GLOBALS/TOOLTIP/ROUNDED_CORNERS", "TRUE");

    // The headers of property sheets take the active pair, with dark text.
    const Color caption = p.HasDarkFrame() ? p.face : p.frame;
    // The active pair is lightened from `caption`, while the inactive pair ends in the inactive
    // frame colour itself. The active title leans 30 % towards `hot` on a dark frame and towards
    // `accent` on any other.
    Write(style, "MAINWND",
          {{"CAPTION/ActiveStart", Lighter(caption, 0.7)},
           {"CAPTION/ActiveFinish", Lighter(caption, 0.4)},
           {"CAPTION/InactiveStart", Lighter(p.InactiveFrame(), 0.2)},
           {"CAPTION/InactiveFinish", p.InactiveFrame()},
           {"CAPTION/ActiveText", p.frameText},
           {"CAPTION/InactiveText", p.InactiveFrameText()},
           {"CAPTION/ActiveTitleText", Mix(p.frameText, p.HasDarkFrame() ? p.hot : p.accent, 0.3)},
           {"CAPTION/InactiveTitleText", p.InactiveFrameText()},
           {"MainClientArea", p.desk}});
    style.Set("MAINWND/CAPTION/TextCenter", p.IsGlossy() ? "FALSE" : "TRUE");
}

void WriteMenusAndBars(const Palette& p, Document& style) {
    Write(style, "MENU",
          {{"Light", p.paper},
           {"Rarely", p.face},
           {"Border", p.line},
           {"Separator1", Mix(p.paper, p.line, 0.4)},
           {"Separator2", p.paper},
           {"GroupBackground", Lighter(p.face, 0.3)},
           {"GroupText", p.text},
           {"ItemBorder", p.glow},
           {"TextNormal", p.text},
           {"TextHighlighted", p.text},
           {"TextDisabled", p.off},
           {"COLORS/Black", p.text},
           {"COLORS/Black2", Mix(p.text, p.line, 0.25)},
           {"COLORS/Gray", Mix(p.off, p.face, 0.25)},
           {"COLORS/LtGray", p.SoftLine()}});

    // Ground and text hang on the same test, so they always come from one pair. The disabled text
    // is mixed from the two and thus stands between them either way.
    const Color menuBar = p.HasDarkMenuBar() ? p.frame : p.face;
    const Color menuText = p.HasDarkMenuBar() ? p.frameText : p.text;
    // A share of 0 leaves a colour as it is, so without gloss both ends of the menu bar's gradient
    // are equal and it looks flat. The toolbar's gradient goes past `face` towards `line` when
    // glossy, and otherwise stays on the lighter side of `face`. Disabled texts of the status bar
    // are mixed with `frame`, to go with their `frameText`.
    Write(style, "BARS",
          {{"DEFAULT/Bkgnd", Mix(p.paper, p.face, p.IsGlossy() ? 0.45 : 0.2)},
           {"DEFAULT/GradientLight", Lighter(p.face, 0.2)},
           {"DEFAULT/GradientDark", p.face},
           {"TOOLBAR/GradientLight", Lighter(p.face, p.IsGlossy() ? 0.75 : 0.7)},
           {"TOOLBAR/GradientDark", p.IsGlossy() ? Mix(p.face, p.line, 0.15) : Lighter(p.face, 0.15)},
           {"TOOLBAR/CustomizeButtonGradientLight", p.face},
           {"TOOLBAR/CustomizeButtonGradientDark", p.SoftLine()},
           {"TOOLBAR/TextNormal", p.text},
           {"TOOLBAR/TextHighlighted", p.text},
           {"TOOLBAR/TextDisabled", p.off},
           {"TOOLBAR/BottomLineColor", Mix(p.face, p.line, 0.8)},
           {"MENUBAR/GradientLight", Lighter(menuBar, p.IsGlossy() ? 0.06 : 0)},
           {"MENUBAR/GradientDark", menuBar},
           {"MENUBAR/TextNormal", menuText},
           {"MENUBAR/TextHighlighted", p.text},
           {"MENUBAR/TextDisabled", Mix(menuText, menuBar, 0.42)},
           {"STATUSBAR/TextNormal", p.frameText},
           {"STATUSBAR/TextDisabled", Mix(p.frameText, p.frame, 0.4)},
           {"STATUSBAR/TextExtendedDisabled", Mix(p.frameText, p.frame, 0.35)},
           {"CAPTIONBAR/GradientLight", Lit(p, p.face)},
           {"CAPTIONBAR/GradientDark", Mix(p.face, p.line, 0.15)},
           {"CAPTIONBAR/TextNormal", p.text},
           {"CAPTIONBAR/TextMessage", p.text}});
}

// Used for EDIT, COMBO and the edit fields of ribbon panels, so a change here shows in all three.
void WriteFields(const Palette& p, Document& style, std::string_view section) {
    Write(style, section,
          {{"BorderNormal", p.SoftLine()},
           {"BorderHighlighted", p.glow},
           {"BorderDisabled", p.Dark()},
           {"Selection", p.accent}});
}

void WriteDropButton(const Palette& p, Document& style, std::string_view section) {
    // The plain colour comes first and the lit one last, the reverse of the pairs that start with
    // Lit.
    Write(
        style, section,
        {{"GradientStartNormal", p.face}, {"GradientFinishNormal", Lit(p, p.face)}, {"BtnBorderNormal", p.SoftLine()}});
}

void WriteTasksAndTabs(const Palette& p, Document& style) {
    Write(style, "TASK", {{"GradientDark", p.face}, {"GradientLight", Lighter(p.face, 0.3)}});
    // Special groups are shifted by one step: their light caption colours, `face` and `hot`, are
    // the dark ones of normal groups, and their light area, 0.7, is the dark area there.
    Write(style, "TASK/GROUP",
          {{"NORMAL/CAPTION/DarkNormal", p.face},
           {"NORMAL/CAPTION/LightNormal", p.Light()},
           {"NORMAL/CAPTION/DarkHighlighted", p.hot},
           {"NORMAL/CAPTION/LightHighlighted", Lit(p, p.hot)},
           {"NORMAL/CAPTION/TextNormal", p.text},
           {"NORMAL/CAPTION/TextHighlighted", p.text},
           {"NORMAL/AREA/DarkNormal", Lighter(p.face, 0.7)},
           {"NORMAL/AREA/LightNormal", Lighter(p.face, 0.85)},
           {"SPECIAL/CAPTION/DarkNormal", p.SoftLine()},
           {"SPECIAL/CAPTION/LightNormal", p.face},
           {"SPECIAL/CAPTION/DarkHighlighted", p.press},
           {"SPECIAL/CAPTION/LightHighlighted", p.hot},
           {"SPECIAL/CAPTION/TextNormal", p.text},
           {"SPECIAL/CAPTION/TextHighlighted", p.text},
           {"SPECIAL/AREA/DarkNormal", Lighter(p.face, 0.5)},
           {"SPECIAL/AREA/LightNormal", Lighter(p.face, 0.7)},
           {"BORDER", p.SoftLine()}});

    Write(style, "TABS",
          {{"TextColorActive", p.text}, {"TextColorInactive", p.text}, {"TextColorHighlighted", p.text}});
    for (const std::string_view kind : {"TABS/3D", "TABS/FLAT"}) {
        // Apart from the texts, both kinds get just two colours: Face and Light share one, and the
        // other four keys share `line`.
        Write(style, kind,
              {{"Face", p.Dialog()},
               {"Black", p.line},
               {"Dark", p.line},
               {"DarkShadow", p.line},
               {"Light", p.Dialog()},
               {"Highlight", p.line},
               {"TextActive", p.text},
               {"TextInactive", Mix(p.text, p.face, 0.12)},
               {"TextHighlighted", p.text}});
    }
    // Adds to the FLAT tag that the loop has just filled; 3D does not get these keys.
    Write(style, "TABS/FLAT",
          {{"BorderInnerNormal", p.Light()},
           {"BorderInnerActive", kWhite},
           {"BorderOuterNormal", p.line},
           {"BorderOuterActive", p.line}});
}

void WriteHeaders(const Palette& p, Document& style, std::string_view section) {
    // A glossy header spans a wider range. With a channel of 155 in `face` it runs from 240 to
    // 165, and otherwise from 220 to 190.
    Write(style, section,
          {{"NormalStart", Lighter(p.face, p.IsGlossy() ? 0.85 : 0.65)},
           {"NormalFinish", Lighter(p.face, p.IsGlossy() ? 0.1 : 0.35)},
           {"NormalBorder", p.SoftLine()},
           {"PressedStart", p.press},
           {"PressedFinish", p.Checked()},
           {"PressedBorder", p.glow}});
}

void WriteRibbon(const Palette& p, Document& style) {
    // Contexts have sections of the same names, which must not be found first.
    for (const char* const section : {"RIBBON/CATEGORY", "RIBBON/PANEL"}) {
        // At() alone makes an empty tag. CATEGORY would come first anyway, through the list below,
        // but PANEL would only be named after CONTEXT and end up behind it.
        style.At(section);
    }
    // Tabs take the colours of the tab row, save for the active one, which takes `text`. Links in
    // the status bar start from `frameText`, like the other text there.
    Write(style, "RIBBON",
          {{"CATEGORY/TAB/TextNormal", p.TabRowText()},
           {"CATEGORY/TAB/TextHighlighted", p.TabRowText()},
           {"CATEGORY/TAB/TextActive", p.text},
           {"CATEGORY/TAB/TextDisabled", Mix(p.TabRowText(), p.TabRow(), 0.4)},
           {"CONTEXT/CATEGORY/CAPTION/TextNormal", p.IsGlossy() ? p.text : kWhite},
           {"MAIN/Bkgnd", Lighter(p.face, 0.7)},
           {"KEYTIP/TextNormal", p.text},
           {"KEYTIP/TextDisabled", p.off},
           {"HYPERLINK/Inactive", Darker(p.accent, 0.15)},
           {"HYPERLINK/Active", p.accent},
           {"HYPERLINK/StatusbarInactive", p.frameText},
           {"HYPERLINK/StatusbarActive", Mix(p.frameText, p.HasDarkFrame() ? p.hot : p.accent, 0.4)}});
    // A glossy style gets no BACKSTAGE tag at all, not even an empty one.
    if (!p.IsGlossy()) {
        Write(style, "RIBBON/BACKSTAGE",
              {{"TextNormal", p.text}, {"TextHighlighted", p.text}, {"TextActive", kWhite}, {"TextDisabled", p.off}});
    }
    // Fills the PANEL tag made at the start. Its EDIT tag gets four fill colours here; the two
    // calls below add borders, selection and button to the same tag.
    Write(style, "RIBBON/PANEL",
          {{"CAPTION/TextNormal", Mix(p.text, p.face, 0.12)},
           {"CAPTION/TextHighlighted", p.text},
           {"BUTTONS/TextNormal", p.text},
           {"BUTTONS/TextHighlighted", p.text},
           {"BUTTONS/TextDisabled", p.off},
           {"EDIT/Normal", Lighter(p.face, 0.85)},
           {"EDIT/Highlighted", kWhite},
           {"EDIT/Disabled", p.Disabled()},
           {"EDIT/Pressed", kWhite},
           {"TextNormal", p.text},
           {"TextHighlighted", p.text}});
    WriteFields(p, style, "RIBBON/PANEL/EDIT");
    WriteDropButton(p, style, "RIBBON/PANEL/EDIT/BUTTON");
}

void WritePlannerAndGrid(const Palette& p, Document& style) {
    // WorkColor takes two steps: `accent` goes 55 % of the way to white, which turns a channel of
    // 55 into 165, and then halfway to Dark().
    Write(style, "PLANNER",
          {{"WorkColor", Mix(Lighter(p.accent, 0.55), p.Dark(), 0.5)},
           {"NcAreaColor", p.Dialog()},
           {"NcLineColor", p.line},
           {"NcTextColor", Mix(p.text, p.accent, 0.4)},
           {"TODAY/Caption1Start", Lighter(p.hot, 0.2)},
           {"TODAY/Caption1Finish", Lighter(p.hot, 0.45)},
           {"TODAY/Caption2Start", p.IsGlossy() ? p.Checked() : p.hot},
           {"TODAY/Caption2Finish", p.IsGlossy() ? p.hot : Lighter(p.hot, 0.3)},
           {"TODAY/BorderColor", p.glow}});

    // The grid's header shares its six base colours with the general HEADER section. As this call
    // names the tag first, they stand before ALL_AREA in it.
    WriteHeaders(p, style, "GRID/HEADER");
    // One colour for the grid's lines and the border of its offset, so that these match.
    const Color gridLine = Lighter(p.Dark(), 0.45);
    Write(style, "GRID",
          {{"HEADER/ALL_AREA/NormalBackStart", p.face},
           {"HEADER/ALL_AREA/PressedBackStart", p.Checked()},
           {"HEADER/ALL_AREA/NormalBorderHighlighted", p.Light()},
           {"HEADER/ALL_AREA/NormalBorderShadow", p.face},
           {"HEADER/ALL_AREA/PressedBorderHighlighted", p.hot},
           {"HEADER/ALL_AREA/NormalSignStart", p.line},
           {"HEADER/ALL_AREA/PressedSignStart", p.accent},
           {"HEADER/Separator", p.SoftLine()},
           {"ExpandBoxLight", p.line},
           {"ExpandBoxDark", p.StrongLine()},
           {"LeftOffset", p.Dialog()},
           {"GroupLine", p.line},
           {"GroupSubLine", p.SoftLine()}});
    // A selected header has the same lit `hot`, `hot` and `glow` as the highlighted header in
    // WriteColors; change both together to keep them alike.
    Write(style, "GRID/COLORS",
          {{"EVEN_COLORS/COLOR_FILL", kWhite},
           {"EVEN_COLORS/COLOR_TEXT", p.text},
           {"ODD_COLORS/COLOR_FILL", Lighter(p.face, 0.78)},
           {"ODD_COLORS/COLOR_TEXT", p.text},
           {"GROUP_COLORS/COLOR_FILL", Lighter(p.face, 0.3)},
           {"GROUP_COLORS/COLOR_TEXT", p.text},
           {"GROUP_SEL_COLORS/COLOR_FILL", p.hot},
           {"GROUP_SEL_COLORS/COLOR_TEXT", p.text},
           {"SEL_COLORS/COLOR_FILL", Lighter(p.hot, 0.2)},
           {"SEL_COLORS/COLOR_TEXT", p.text},
           {"HEADER_SEL_COLORS/COLOR_FILL", Lit(p, p.hot)},
           {"HEADER_SEL_COLORS/COLOR_FILLGRADIENT", p.hot},
           {"HEADER_SEL_COLORS/COLOR_TEXT", p.text},
           {"HEADER_SEL_COLORS/COLOR_BORDER", p.glow},
           {"OFFSET_COLORS/COLOR_FILL", p.Dialog()},
           {"OFFSET_COLORS/COLOR_BORDER", gridLine},
           {"COLOR_H_LINE", gridLine},
           {"COLOR_V_LINE", gridLine},
           {"COLOR_PREVIEW_TEXT", p.accent}});
}

}  // namespace

// The calls fix the order of the sections, provided that the document does not have these tags
// yet. Thus HEADER stands before GRID, which has a HEADER of its own, and EDIT before RIBBON,
// whose panels have an EDIT.
void WriteColors(const Palette& p, Document& style) {
    WriteGlobals(p, style);
    WriteMenusAndBars(p, style);
    WriteFields(p, style, "EDIT");
    WriteFields(p, style, "COMBO");
    WriteDropButton(p, style, "COMBO/BUTTON");
    WriteTasksAndTabs(p, style);
    WriteHeaders(p, style, "HEADER");
    // Adds to the tag that WriteHeaders has just filled. These keys are kept out of that helper,
    // so GRID/HEADER does not get them.
    Write(style, "HEADER",
          {{"HighlightedStart", Lit(p, p.hot)},
           {"HighlightedFinish", p.hot},
           {"HighlightedBorder", p.glow},
           {"TextNormal", p.text},
           {"TextHighlighted", p.text},
           {"TextPressed", p.text}});
    WriteRibbon(p, style);
    WritePlannerAndGrid(p, style);
    Write(style, "OUTLOOK",
          {{"CAPTION/TextNormal", p.text},
           {"PAGEBUTTON/TextNormal", p.text},
           {"PAGEBUTTON/TextHighlighted", p.text},
           {"PAGEBUTTON/TextPressed", p.text}});
    Write(style, "POPUP", {{"GradientFillLight", Lighter(p.face, 0.8)}, {"GradientFillDark", p.face}});
    // Makes an empty tag, which holds its place between POPUP and CALCULATOR.
    style.At("SLIDER");
    Write(style, "CALCULATOR", {{"TextNumber", p.text}, {"TextExtended", p.text}, {"TextUser", p.text}});
}

}  // namespace stylegen
