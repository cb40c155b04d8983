/*
 * Lists the pictures of a style group by group, and turns each entry into a sheet of states and a
 * record in the style's document. The Add methods only store painters; Skin::Paint runs them
 * later, when the table that made them is gone. A lambda kept as a painter therefore captures the
 * palette or plain values, never the table or a local by reference. The order of the painters in
 * an entry is the order of the states in its picture, and entries that share a name share one
 * picture file.
 */
#include "tools/stylegen/SkinTable.h"

#include <tuple>

namespace stylegen {

// Strips grow to the right and the other kinds downwards. Three states of 12 by 20 as a renderer
// make a sheet of 12 by 60 with states at 0, 20 and 40; two of 16 by 16 as a strip make one of 32
// by 16. Sizes and positions stay in unscaled units, and the scale is handed to the canvases
// alone.
Canvas Skin::Paint(int scale) const {
    const int count = static_cast<int>(states.size());
    const bool isRow = kind == Kind::Strip;
    Canvas sheet(size.width * (isRow ? count : 1), size.height * (isRow ? 1 : count), scale);
    for (int state = 0; state < count; ++state) {
        // A canvas for each state cuts off what a painter draws past the edge. Shapes pushed out
        // by kOpen would otherwise run into the neighbouring state.
        Canvas canvas(size.width, size.height, scale);
        states[state](canvas);
        sheet.Paste(canvas, isRow ? state * size.width : 0, isRow ? 0 : state * size.height);
    }
    return sheet;
}

// Records the size of a single state, not of the sheet, and nothing about how many states there
// are.
void Skin::Describe(Document& style) const {
    Document& record = style.At(path);
    // The signs of a caption button and its background lie under the same path, so the sign size
    // needs a key of its own. For NORMAL, IconSize is 10, 10 while SIZE is 12, 20. The five signs
    // write the same IconSize one after the other, which is why they must agree on it.
    record.SetNumbers(kind == Kind::CaptionSign ? "IconSize" : "SIZE", {size.width, size.height});
    if (kind == Kind::Renderer) {
        record.SetNumbers("CORNERS", {corners.left, corners.top, corners.right, corners.bottom});
    } else if (kind != Kind::CaptionSign) {
        record.Set("MAPTO3D", "FALSE");
    }
}

// A window frame comes in two pictures that meet below the caption. The caption runs on beyond its
// bottom edge and the border beyond its top edge, so neither shows a corner or a line at the seam.
// The margins match this: the caption keeps 0 at the bottom and the borders 0 at the top.
void Table::AddFrames() {
    constexpr double kRadius = 4.5;
    constexpr Skin::Margins kBelowCaption{6, 0, 6, 6};
    Renderer("MAINWND/CAPTION/BORDER", "MAINBRD_CAPTION", {16, 28}, {6, 5, 6, 0}, Frames({0, 0, 0, kOpen}, kRadius, 1));
    Renderer("MAINWND/BORDER", "MAINBRD", {16, 12}, kBelowCaption, Frames({0, kOpen, 0, 0}, kRadius, 0));
    Renderer("MAINWND/BORDER_MDICHILD", "MDICHILDBRD", {16, 12}, kBelowCaption, Frames({0, kOpen, 0, 0}, 0, 0));
    Renderer("MAINWND/BORDER_DIALOG", "DIALOGBRD", {16, 12}, kBelowCaption, Frames({0, kOpen, 0, 0}, 0, 0));

    // BACK keeps its left edge and gets no shade. BACK_EXT is open on the left too, so that it can
    // continue another part of the bar, and is darkened, more strongly where the frame itself is
    // dark.
    for (const auto& [key, beyond, shade] :
         {std::tuple{"BACK", 0.0, 0.0}, std::tuple{"BACK_EXT", kOpen, p.HasDarkFrame() ? 0.25 : 0.07}}) {
        States states = Frames({beyond, kOpen, 0, 0}, kRadius, 0.8);
        for (Painter& state : states) {
            state = state + Painters::Flat(kBlack.Covering(shade)) + Painters::TopLine(p.FrameLine().Covering(0.6));
        }
        Renderer(std::string("BARS/STATUSBAR/") + key, std::string("SB_") + key, {16, 26}, {6, 1, 6, 6}, states);
    }
    const double light = p.HasDarkFrame() ? 0.2 : 0.8;
    Images(Kind::Strip, "BARS/STATUSBAR/PANEBORDER", "SB_PANEBRD", {2, 20},
           {Painters::Groove(p.FrameLine(), kWhite.Covering(light))});
    // Rows of one, two and three dots, 4 pixels apart, fill the lower right half of the square.
    Images(Kind::Strip, "BARS/STATUSBAR/SIZEBOX", "SB_SIZEBOX", {12, 12},
           {Painters::Dots({{8, 0}, {4, 4}, {8, 4}, {0, 8}, {4, 8}, {8, 8}}, p.line, light)});
}

// Ten sign pictures come out of this, five for each size, with names such as SYS_BTN_CLOSE and
// SYS_BTN_CLOSE_S. The two backgrounds follow as renderers under the same two paths.
void Table::AddCaptionButtons() {
    constexpr std::pair<Sign, const char*> kSigns[] = {{Sign::Close, "CLOSE"},
                                                       {Sign::Restore, "RESTORE"},
                                                       {Sign::Maximize, "MAXIMIZE"},
                                                       {Sign::Minimize, "MINIMIZE"},
                                                       {Sign::Help, "HELP"}};
    constexpr Color kWarning{244, 150, 134};
    const std::string buttons = "MAINWND/CAPTION/BUTTONS/";
    for (const auto& [key, suffix, side] : {std::tuple{"NORMAL", "", 10}, std::tuple{"SMALL", "_S", 8}}) {
        // The small signs of the matt styles stand on the menu bar.
        const bool isOnFrame = p.IsGlossy() || *suffix == '\0';
        const Color color = isOnFrame ? p.frameText : p.text;
        for (const auto& [sign, name] : kSigns) {
            // The first state has the text colour of the ground it stands on. The last is that
            // colour mixed with the ground itself, frame or face, which makes it fainter.
            Images(Kind::CaptionSign, buttons + key, std::string("SYS_BTN_") + name + suffix, {side, side},
                   {Painters::Glyph(sign, color), Painters::Glyph(sign, p.text), Painters::Glyph(sign, p.text),
                    Painters::Glyph(sign, Mix(color, isOnFrame ? p.frame : p.face, 0.4))});
        }
    }
    // Both sizes read the same two pictures.
    Renderer(buttons + "NORMAL", "SYS_BTN_BACK", {12, 20}, kRound, Buttons({hot, pressed}));
    Renderer(buttons + "SMALL", "SYS_BTN_CLOSE_BACK", {12, 20}, kRound,
             Buttons({{kWarning, Darker(kWarning, 0.35)}, {Darker(kWarning, 0.08), Darker(kWarning, 0.45), -1}}));
}

void Table::AddMenus() {
    const Tone item{p.hot, Mix(p.glow, p.hot, 0.3), 0.9};
    Renderer("MENU/ItemBack", "MENU_ITEM_BACK", {12, 20}, kRound,
             Buttons({{Lighter(p.hot, 0.25), p.glow, 0}, disabled}));
    Renderer("MENU/Highlighted", "MENU_BTN", {12, 22}, kRound, Buttons({item}));
    Renderer("MENU/HighlightedDisabled", "MENU_BTN_DISABLED", {12, 22}, kRound, Buttons({disabled}));
    Renderer("MENU/ButtonBorder", "MENU_BTN_V_SEPARATOR", {2, 16}, {}, {Painters::Groove(p.glow, kWhite)});
    // Both states have the same band, and the second adds the button, so only the highlight
    // changes between them.
    Renderer("MENU/ScrollBtn_T", "MENU_BTN_SCROLL_T", {12, 12}, kRound,
             {draw.Band(p.Light()), draw.Band(p.Light()) + draw.Button(item)});
    Renderer("MENU/ItemShowAll", "MENU_ITEM_SHOWALL", {10, 10}, {},
             {Painters::Glyph(Sign::Chevrons, p.accent), Painters::Glyph(Sign::Chevrons, p.text)});
    // As rows, the two states lie one under the other in a sheet of 16 by 32. The pin below is a
    // strip and gives 32 by 16 from the same sizes.
    for (const auto& [key, name, sign] : {std::tuple{"MENU/ItemCheck", "MENU_ITEM_MARKER_C", Sign::Tick},
                                          std::tuple{"MENU/ItemRadio", "MENU_ITEM_MARKER_R", Sign::Dot}}) {
        Images(Kind::Rows, key, name, {16, 16}, {Painters::Glyph(sign, p.text), Painters::Glyph(sign, p.off)});
    }
    Images(Kind::Strip, "MENU/ItemPin", "MENU_ITEM_PIN", {16, 16},
           {Painters::Glyph(Sign::Pin, p.StrongLine()), Painters::Glyph(Sign::StuckPin, p.accent)});

    const std::string popup = "BARS/POPUPBAR/";
    Renderer(popup + "BORDER", "POPMENU_BRD", {8, 8}, {2, 2, 2, 2},
             {Painters::Flat(p.paper) + Painters::Outline(p.line, 0)});
    Renderer(popup + "RESIZEBAR/BACK", "POPMENU_RSB", {4, 10}, kLines,
             {draw.Band(Lighter(p.face, 0.3), 0.6) + Painters::TopLine(p.Dark())});
    // The three dots of HV leave out the upper left place and so point to the lower right corner;
    // those of HVT point to the upper right one.
    Images(Kind::Strip, popup + "RESIZEBAR/ICON_HV", "POPMENU_RSB_ICON_HV", {8, 8}, {Grip({{4, 0}, {0, 4}, {4, 4}})});
    Images(Kind::Strip, popup + "RESIZEBAR/ICON_HVT", "POPMENU_RSB_ICON_HVT", {8, 8}, {Grip({{0, 1}, {4, 1}, {4, 5}})});
    Images(Kind::Strip, popup + "RESIZEBAR/ICON_V", "POPMENU_RSB_ICON_V", {16, 4},
           {Grip({{0, 1}, {4, 1}, {8, 1}, {12, 1}})});
}

void Table::AddBars() {
    Images(Kind::Strip, "BARS/TOOLBAR/GRIPPER", "GRIPPER", {4, 4}, {Grip({{0, 0}})});
    Images(Kind::Strip, "BARS/TOOLBAR/TEAR", "TEAR", {24, 4},
           {Grip({{0, 0}, {4, 0}, {8, 0}, {12, 0}, {16, 0}, {20, 0}})});
    Renderer("BARS/TOOLBAR/BUTTON", "TB_BTN", {12, 22}, kRound, Buttons({disabled, hot, pressed, checked, checkedHot}));
    // The area given to Button is an inset, so a negative number pushes the edge outwards, unlike
    // the positive ones given to Frame. The second state thus has no line or corners at the
    // bottom.
    Renderer("BARS/MENUBAR/BUTTON", "MB_BTN", {12, 22}, kRound,
             {draw.Button(hot), draw.Button({p.paper, p.line, 0}, {0, 0, 0, -kOpen})});
    // Two paths with one picture name. WriteStyle paints a name just once, with the first entry
    // that has it, so both entries must have equal states and sizes.
    for (const char* path : {"COMBO/BUTTON/IMAGE", "RIBBON/PANEL/EDIT/BUTTON/IMAGE"}) {
        Renderer(path, "COMBOBOX_BTN", {12, 20}, kRound,
                 Buttons({{normal.fill, p.SoftLine()}, hot, pressed, disabled}));
    }
}

// Makes sixteen skins: four parts, each lying and upright, in two variants.
void Table::AddScrollBars() {
    // The first variant lies on a frame, the second on anything else.
    for (const int variant : {1, 2}) {
        // Only the first variant follows the frame's colour, and only if the frame is dark; all
        // other tracks are lightened from the face.
        const bool isDark = variant == 1 && p.HasDarkFrame();
        const Color track = isDark ? Lighter(p.frame, 0.12) : Lighter(p.face, variant == 1 ? 0.2 : 0.55);
        const Painter edge = Painters::TopLine(kBlack.Covering(0.05));
        // Takes the palette by reference and not the table, because it runs after the table has
        // ended.
        const Painter lines = [&p = p](Canvas& canvas) {
            // Each line is a dark column with a light one to its right. The last pair covers
            // columns 6 and 7, so in the picture of 10 by 8 two columns on the right and two rows
            // at the bottom stay clear.
            for (const double x : {0, 3, 6}) {
                canvas.Fill(Box({x, 0, x + 1, 6}), p.StrongLine());
                canvas.Fill(Box({x + 1, 0, x + 2, 6}), kWhite.Covering(0.7));
            }
        };
        const Tone thumb{p.IsGlossy() ? Mix(p.face, p.line, 0.12) : p.face, p.line};
        // Takes the lying form and derives the upright one by swapping the axes: BACK of 4 by 17
        // becomes 17 by 4, and left trades with top and right with bottom in the margins.
        const auto add = [&](const std::string& part, Skin::Size size, Skin::Margins corners, States states) {
            const std::string key = part + '_' + std::to_string(variant);
            Renderer("BARS/SCROLLBAR/HORZ/" + key, "SB_H_" + key, size, corners, states);
            // The lying skin above already has its own copy of the states, so turning these leaves
            // it unchanged.
            for (Painter& state : states) {
                state = Painters::Upright(state);
            }
            Renderer("BARS/SCROLLBAR/VERT/" + key, "SB_V_" + key, {size.height, size.width},
                     {corners.top, corners.left, corners.bottom, corners.right}, states);
        };
        add("BACK", {4, 17}, {}, {Painters::Flat(track) + edge, Painters::Flat(Mix(track, p.line, 0.4)) + edge});
        add("ITEM", {15, 15}, kRound,
            {Painters::Nothing(), draw.Button(normal), draw.Button(hot), draw.Button(pressed)});
        add("THUMB_BACK", {12, 15}, kRound, Buttons({thumb, hot, pressed}));
        // The look moves the grip by a pixel, which the clear end of its picture takes back.
        add("THUMB_ICON", {10, 8}, {}, {lines, lines, lines});
    }
}

void Table::AddTabsAndPanes() {
    // Starts 2 pixels down, leaves the last column free and ends 4 pixels below the picture, so
    // the tab has no lower edge. Active tabs start at 0 and look taller.
    const auto tab = [this](Tone tone, double top) { return draw.Button(tone, {0, top, 1, -4}); };
    const auto activeTab = [&](Color border) {
        // The inner lambda is what gets stored, so it copies the border colour and refers to the
        // palette directly.
        return [&p = p, border](Canvas& canvas) {
            const Area whole = canvas.Whole();
            // In a picture of 16 by 22 the shape is 15 wide and reaches down to 30. Filling it
            // again one pixel smaller leaves a thin border on three sides, as the lower one lies
            // outside.
            const Shape shape = Box({0, 0, whole.right - 1, whole.bottom + kOpen}, p.IsGlossy() ? 3 : 2);
            canvas.Fill(shape, border);
            canvas.Fill(Shrunk(shape, 1), Gradient(0, whole.bottom, {{0, kWhite}, {1, p.Dialog()}}));
        };
    };
    const Painter foot = Painters::BottomLine(p.line);
    // The line at the foot is left out of both active states, so the active tab opens onto its
    // page. The bottom margin of 1 keeps that line from being stretched.
    Renderer("TABS/3D/BUTTON", "TAB_3D", {16, 22}, {4, 5, 5, 1},
             {tab({Mix(p.face, p.line, 0.08), p.SoftLine(), 0.5}, 2) + foot, tab(hot, 2) + foot, tab(pressed, 2) + foot,
              activeTab(p.line), activeTab(p.glow)});
    // Open to the right as well as below, which is why the right margin is 0.
    const auto flatTab = [&](Color fill) { return draw.Button({fill, p.line, 0.6}, {0, 0, -kOpen, -kOpen}); };
    Renderer("TABS/FLAT/BUTTON", "TAB_FLAT", {12, 20}, {3, 3, 0, 1},
             {draw.Band(p.face, 0.3) + foot, flatTab(Lighter(p.face, 0.1)) + foot, flatTab(kWhite)});
    // The flat face fills whatever the button leaves clear at its corners.
    Renderer("TASK/SCROLL_BUTTON", "TASKPANE_SCROLL_BTN", {12, 12}, kRound,
             {Painters::Flat(p.face) + draw.Button(normal), Painters::Flat(p.face) + draw.Button(hot)});

    const auto page = [this](Color fill, double shine) {
        return draw.Band(fill, shine) + Painters::TopLine(p.IsGlossy() ? kWhite : p.Dark());
    };
    Renderer("OUTLOOK/PAGEBUTTON/BACK", "OUTLOOK_BTN_PAGE", {4, 30}, kLines,
             {page(p.face, 1), page(p.hot, 1), page(p.Checked(), 1), page(checkedHot.fill, 1), page(p.press, -1)});
    Renderer("OUTLOOK/BAR/BACK", "OUTLOOK_BAR_BACK", {4, 30}, kLines, {page(p.face, 1)});
}

void Table::AddButtons() {
    const std::string buttons = "RIBBON/PANEL/BUTTONS/";
    Images(Kind::Strip, "RIBBON/PANEL/SEPARATOR", "RB_PNL_SEPARATOR", {2, 60}, {Painters::Groove(p.line, kWhite)});
    // Small and big buttons differ in height alone, 22 against 66, and share their tones.
    for (const auto& [key, height] : {std::pair{"S", 22}, {"B", 66}}) {
        Renderer(buttons + "BUTTON_NORMAL_" + key, std::string("RB_BTN_NORMAL_") + key, {12, height}, kRound,
                 Buttons({{Lighter(p.hot, 0.45), Mix(p.glow, p.hot, 0.5), 0.6},
                          {p.Checked(), p.glow, 0.7},
                          {p.hot, p.glow, 0.7},
                          checkedHot}));
    }
    Renderer(buttons + "BUTTON_PUSH", "RB_BTN_PUSH", {12, 24}, kRound,
             Buttons({normal, hot, pressed, checked, checkedHot, preferred, disabled}));
    // Just an outline. Its rounding, 4 at most, fits into the corners of 4, so stretching does not
    // distort it.
    Renderer(buttons + "BUTTON_GROUP", "RB_BTN_GRP", {12, 12}, {4, 4, 4, 4},
             {Painters::Outline(p.SoftLine(), p.IsGlossy() ? 4 : 2)});
    Renderer("CALCULATOR/BUTTON", "CALC_BTN", {12, 20}, kRound,
             Buttons({{p.Light(), p.line}, normal, preferred, hot, pressed}));

    const std::string progress = "RIBBON/STATUS/PROGRESS/";
    Renderer(progress + "BACK", "RB_PROGRESS_BACK", {8, 14}, {2, 2, 2, 2},
             {draw.Button({Lighter(p.face, 0.7), p.line, -1})});
    Renderer(progress + "NORMAL", "RB_PROGRESS_NORMAL", {4, 14}, {}, {draw.Band(Lighter(p.accent, 0.05), 0.6)});
    // One column is enough, because the colour is even and the picture is stretched.
    Renderer(progress + "NORMAL_EXT", "RB_PROGRESS_NORMAL_EXT", {1, 14}, {}, {Painters::Flat(p.accent.Covering(0.3))});
}

void Table::AddMarks() {
    const std::pair<Tone, Color> states[] = {{{Lighter(p.face, 0.6), p.StrongLine()}, Darker(p.accent, 0.15)},
                                             {{p.hot, Darker(p.glow, 0.25)}, p.text},
                                             {{p.press, Darker(p.glow, 0.4)}, p.text},
                                             {disabled, p.off}};
    // Answers four empty wells first and then four for each sign, in the order of the tones above.
    // The check button gets 4 + 2 * 4 = 12 states, and its ticked hot state is number 5 counted
    // from 0; the radio button gets 8.
    const auto marks = [&](bool isRound, std::initializer_list<Sign> signs) {
        States result;
        for (const auto& [tone, color] : states) {
            result.push_back(draw.Well(tone, isRound));
        }
        for (const Sign sign : signs) {
            for (const auto& [tone, color] : states) {
                result.push_back(draw.Well(tone, isRound) + Painters::Glyph(sign, color));
            }
        }
        return result;
    };
    Renderer("RIBBON/PANEL/BUTTONS/BUTTON_CHECK", "RB_BTN_CHECK", {13, 13}, {},
             marks(false, {Sign::Tick, Sign::Square}));
    Renderer("RIBBON/PANEL/BUTTONS/BUTTON_RADIO", "RB_BTN_RADIO", {13, 13}, {}, marks(true, {Sign::Dot}));
}

void Table::AddSliders() {
    AddThumbs("SLIDER/", {"THUMB_B", "THUMB_H", "THUMB_T", "THUMB_R", "THUMB_V", "THUMB_L"}, "SLIDER_", true);
}

// For each tip it adds a lying thumb from the first three keys and its upright twin from the last
// three. With the slider's keys, THUMB_B is 11 by 19 with margins 3, 3, 3, 6, and THUMB_R is 19 by
// 11 with 3, 3, 6, 3.
void Table::AddThumbs(const std::string& path, const std::array<const char*, 6>& keys, const std::string& prefix,
                      bool areStretched) {
    // The side with the tip keeps 6 pixels instead of 3, so that the tip is not stretched. The
    // order here must match that of the keys.
    constexpr std::pair<Tip, Skin::Margins> kTips[] = {
        {Tip::Down, {3, 3, 3, 6}}, {Tip::None, kRound}, {Tip::Up, {3, 6, 3, 3}}};
    for (std::size_t i = 0; i < std::size(kTips); ++i) {
        const Tip tip = kTips[i].first;
        const Skin::Margins corners = areStretched ? kTips[i].second : Skin::Margins{};
        States states;
        States upright;
        // The resting thumb has a stronger outline than a normal button; the other tones are
        // shared.
        for (const Tone& tone : {Tone{normal.fill, p.StrongLine()}, hot, pressed, disabled}) {
            states.push_back(draw.Thumb(tone, tip));
            upright.push_back(Painters::Upright(states.back()));
        }
        const char* const lying = keys[i];
        const char* const standing = keys[i + std::size(kTips)];
        Renderer(path + lying, prefix + lying, {11, 19}, corners, states);
        Renderer(path + standing, prefix + standing, {19, 11},
                 {corners.top, corners.left, corners.bottom, corners.right}, upright);
    }
}

void Table::AddBackstage() {
    const std::string backstage = "RIBBON/BACKSTAGE/";
    const Color line = Mix(p.paper, p.line, 0.5);
    // The right margin of 1 protects the dividing line.
    Renderer(backstage + "PANEL_BACK", "RB_BS_PNL_BACK", {12, 24}, {0, 0, 1, 0},
             {draw.Band(Lighter(p.face, 0.35), 0.6) + Painters::RightLine(p.line)});
    AddBackstageCommands(backstage);
    Images(Kind::Strip, backstage + "BUTTON_LIST_ICON", "RB_BS_BTN_LIST_ICON", {10, 10},
           {Painters::Glyph(Sign::Arrow, p.text)});
    Images(Kind::Strip, backstage + "SEPARATOR_HORZ", "RB_BS_SEP_H", {64, 1}, {Painters::Flat(line)});
    Images(Kind::Strip, backstage + "SEPARATOR_VERT", "RB_BS_SEP_V", {1, 8}, {Painters::Flat(line)});
    // The states run in the same order as those of RB_BTN_PUSH; only the resting one is lighter
    // and has a softer outline.
    Renderer(backstage + "BUTTON_PUSH", "RB_BS_BTN_PUSH", {12, 24}, kRound,
             Buttons({{Lighter(p.face, 0.75), p.SoftLine()}, hot, pressed, checked, checkedHot, preferred, disabled}));
}

// The table is a temporary and its list is moved out of it. The painters in the list may refer to
// the palette too, so that also has to outlive them.
std::vector<Skin> SkinsOf(const Palette& palette, const Painters& painters) {
    return Table(palette, painters).skins;
}

}  // namespace stylegen
