/*
 * Fills the table with the ribbon's skins for one palette. The Add methods hand Renderer or Images
 * a path, a resource name, a size and a list of painters, one painter per state, so the order
 * inside a list is part of its meaning. RibbonTabs, MattPanels and CollapsedPanels build such
 * lists from a ground colour, once for the plain ribbon and once more for each context. Glossy and
 * matt palettes take different branches, which can differ in skins and in the number of states.
 * Some painters keep a reference to the palette, so it must outlive them.
 */
#include <algorithm>
#include <cmath>
#include <string>

#include "tools/stylegen/SkinTable.h"

namespace stylegen {

namespace {

/// The colours of contexts, by the letters in their names. White can be read on the strong ones.
struct Context {
    // Goes into the resource names, as in RB_CTX_R_CAT_BACK, so no two contexts may share one.
    char letter;
    // The base of the context's grounds in all styles, and of its caption in the glossy ones.
    Color color;
    // Used as it is for the matt captions only.
    Color strong;
};
constexpr Context kContexts[] = {
    {'R', {255, 160, 160}, {190, 58, 58}},  {'O', {239, 189, 55}, {174, 96, 8}},
    {'Y', {253, 229, 27}, {130, 109, 0}},   {'G', {113, 190, 89}, {44, 122, 52}},
    {'B', {128, 181, 196}, {36, 114, 136}}, {'I', {114, 163, 224}, {44, 96, 180}},
    {'V', {214, 178, 209}, {142, 72, 140}},
};
/// What programs recolour lies near the blue from which looks shift it.
constexpr Color kApplication{24, 38, 172};

/// Of the large grounds: glossy ones have an edge near the top.
std::vector<Stop> GroundOf(const Palette& p, Color color, double light = 0) {
    // `light` closes that part of the gap which `share` leaves up to full lightness. With a light
    // of 0.5 a share of 0.6 becomes 0.6 + 0.4 * 0.5 = 0.8. So 0 changes nothing, and for lights
    // from 0 to 1 the result never goes past 1.
    const auto lit = [=](double share) { return Lighter(color, share + (1 - share) * light); };
    // Two stops at the same place, 0.17, make the hard edge; moving only one of them would turn it
    // into a slope.
    return p.IsGlossy() ? std::vector<Stop>{{0, lit(0.6)}, {0.17, lit(0.38)}, {0.17, lit(0.14)}, {1, lit(0.52)}}
                        : std::vector<Stop>{{0, lit(0.82)}, {1, lit(0.3)}};
}

/// Where the active tab goes over into its category.
Color TopOf(const Palette& p, Color color) {
    // Taken from the first stop rather than worked out again, so that tab and category still meet
    // in one colour when the ground is changed.
    return GroundOf(p, color).front().color;
}

}  // namespace

// ---- tabs and categories ----

States Table::RibbonTabs(Color color) const {
    // Returns three states for matt palettes and five for glossy ones.
    const double radius = p.IsGlossy() ? 3 : 2;
    // One pixel stays free at the top, and the open bottom leaves no border between tab and
    // category.
    const Area onCategory{0, 1, 0, -kOpen};
    const auto active = [&](Color border, Color top) {
        // Captures by value, since the painter is kept after this method has returned.
        return [=, foot = TopOf(p, color)](Canvas& canvas) {
            const Area whole = canvas.Whole();
            // The shape runs on below the canvas, so its lower border and lower round corners are
            // never seen.
            const Shape shape = Box({0, 1, whole.right, whole.bottom + kOpen}, radius);
            canvas.Fill(shape, border);
            // Shrinking by one leaves a border one pixel wide. The gradient reaches `foot` at 0.9,
            // so the last tenth has exactly the colour with which the category's ground begins.
            canvas.Fill(Shrunk(shape, 1), Gradient(0, whole.bottom, {{0, top}, {0.9, foot}}));
        };
    };
    // A veil of white that lets the tab row through: a cover of 0.6 falls to 0.2 at the bottom,
    // with a border of 0.72.
    const auto pale = [&](double cover) {
        return Painters::Sheet({{0, kWhite.Covering(cover)}, {1, kWhite.Covering(cover / 3)}},
                               kWhite.Covering(cover * 1.2), radius, onCategory);
    };
    // Text that is lighter than its row means a dark row, where a strong white veil would swallow
    // the text. The glossy BLACK compares 247 with 56 and gets 0.08; the matt BLUE compares 44
    // with 211 and gets 0.6.
    const double strength = p.TabRowText().green > p.TabRow().green ? 0.08 : 0.6;
    const Color line = p.IsGlossy() ? p.line : p.SoftLine();
    if (!p.IsGlossy()) {
        return {pale(strength), active(line, kWhite), active(p.glow, kWhite)};
    }
    // The third state is the second at 0.6 of its strength. The last two are the active tab, first
    // with the usual line and then with the glow around it.
    return {Painters::Nothing(), pale(strength), pale(strength * 0.6), active(line, kWhite),
            active(p.glow, Lighter(p.hot, 0.4))};
}

void Table::AddRibbonTabs() {
    const std::string category = "RIBBON/CATEGORY/";
    Renderer(category + "BACK", "RB_CAT_BACK", {16, 94}, {4, 4, 4, 4},
             {Painters::Sheet(GroundOf(p, p.face), p.line, p.IsGlossy() ? 4 : 2)});
    Renderer(category + "TAB/BUTTON", "RB_CAT_TAB", {16, 24}, {4, 5, 4, 1}, RibbonTabs(p.face));
    // Fades in from nothing at the top to the full line at 0.6 of the height. The 24 of the
    // gradient is the height of the picture and must change with it.
    Renderer(category + "TAB_SEPARATOR", "RB_CAT_TAB_SEP", {1, 24}, {},
             {[line = Mix(p.TabRow(), p.TabRowText(), 0.4)](Canvas& canvas) {
                 canvas.Fill(Box(canvas.Whole()), Gradient(0, 24, {{0, line.Covering(0)}, {0.6, line}, {1, line}}));
             }});
    for (const char* const side : {"L", "R"}) {
        Renderer(category + "BUTTON_PAGE_" + side, std::string("RB_BTN_PAGE_") + side, {13, 94}, kRound,
                 Buttons({normal, hot, pressed}));
    }
    Renderer("RIBBON/CAPTION/QA", "RB_CAPTION_QA", {24, 26}, {8, 4, 9, 4}, [this] {
        States states;
        // The active window's frame comes first, the inactive one's second.
        for (const Color frame : {p.frame, p.InactiveFrame()}) {
            // Pictures of commands, and above all disabled ones, are made for light grounds.
            const Color ground = p.HasDarkFrame() ? Mix(p.face, frame, 0.15) : frame;
            states.push_back(Painters::Sheet({{0, Lighter(ground, 0.6)}, {1, ground}}, Mix(frame, p.frameText, 0.3),
                                             p.IsGlossy() ? 7 : 4, {0, 1, 2, 1}));
        }
        return states;
    }());
}

// ---- panels, popups and the application menu ----

void Table::AddRibbonPanels() {
    const std::string panel = "RIBBON/PANEL/";
    const double radius = 3;
    // Registers a panel as two pictures, one on top of the other. Their margins are 0 where they
    // meet.
    const auto halves = [&](const std::string& path, const std::string& name, const States& bodies,
                            const States& feet) {
        Renderer(path + "TOP", name + "_T", {16, 70}, {4, 4, 4, 0}, bodies);
        Renderer(path + "BOTTOM", name + "_B", {16, 17}, {4, 0, 4, 4}, feet);
    };
    if (p.IsGlossy()) {
        States bodies, feet, clearBodies, clearFeet;
        // Two states, the second one lighter. The same number lightens the body, the foot and the
        // veils of the contexts.
        for (const double light : {0.0, 0.55}) {
            // The body is open below and the foot above, so the border runs around both without a
            // line between them.
            const Area openBelow{0, 0, 0, -kOpen};
            const Area openAbove{0, -kOpen, 0, 0};
            const Color foot = Lighter(Mix(p.face, p.line, 0.16), light);
            bodies.push_back(Painters::Sheet(GroundOf(p, p.face, 0.1 + light / 2), p.SoftLine(), radius, openBelow));
            feet.push_back(Painters::Sheet({{0, foot}, {1, Lighter(foot, 0.25)}}, p.SoftLine(), radius, openAbove));
            // One pair for all contexts: what is behind it gives it its colour.
            const auto veil = [light](double cover) { return kWhite.Covering(cover + (1 - cover) * light); };
            const Color line = p.line.Covering(0.6);
            // Fades as the panel gets lighter: a cover of 0.24 in the first state, 0.24 * 0.45 =
            // 0.108 in the second.
            const Color shade = p.line.Covering(0.24 * (1 - light));
            // A veil closes the share `light` of what still shows through: 0.4 stays 0.4 in the
            // first state and becomes 0.4 + 0.6 * 0.55 = 0.73 in the second, where less of the
            // context's colour is seen.
            clearBodies.push_back(Painters::Pane({{0, veil(0.4)}, {0.17, veil(0.2)}, {0.17, veil(0.1)}, {1, veil(0.3)}},
                                                 line, radius, openBelow));
            clearFeet.push_back(
                Painters::Pane({{0, shade}, {1, shade.Covering(shade.cover / 2)}}, line, radius, openAbove));
        }
        halves(panel + "BACK/", "RB_PNL_BACK", bodies, feet);
        halves("RIBBON/CONTEXT/PANEL/BACK/", "RB_CTX_PNL_BACK", clearBodies, clearFeet);
    } else {
        // Matt panels are one picture. The right margin of 3 takes in the two pixels in which
        // MattPanels draws its line. Their counterparts for contexts are added with each context,
        // since they are tinted and not veiled.
        Renderer(panel + "BACK/FULL", "RB_PNL_BACK", {16, 90}, {2, 2, 3, 2}, MattPanels(p.face));
    }
    Renderer(panel + "QAT", "RB_PNL_QAT", {16, 26}, {4, 4, 4, 4},
             {Painters::Sheet({{0, Lighter(p.face, 0.6)}, {1, Lighter(p.face, 0.15)}}, p.SoftLine(), radius)});
    Renderer(panel + "CAPTION/LAUNCH_BTN", "RB_BTN_LAUNCH", {15, 14}, kRound,
             {Painters::Nothing(), draw.Button(hot), draw.Button(pressed), Painters::Nothing()});
    const Color sign = Mix(p.text, p.face, 0.2);
    // The same four states as the button above it: the last has no ground there and gets the
    // colour of disabled text here.
    Images(Kind::Strip, panel + "CAPTION/LAUNCH_ICON", "RB_BTN_LAUNCH_ICON", {8, 8},
           {Painters::Glyph(Sign::Launch, sign), Painters::Glyph(Sign::Launch, p.text),
            Painters::Glyph(Sign::Launch, p.text), Painters::Glyph(Sign::Launch, p.off)});

    const Painter menu = Painters::Sheet({{0, Lighter(p.face, 0.45)}, {1, p.face}}, p.StrongLine(), 2);
    Renderer("RIBBON/MAIN/BACK", "RB_PNL_MAIN", {16, 16}, {3, 3, 3, 3}, {menu});
    Renderer("RIBBON/MAIN/BORDER", "RB_PNL_MAIN_BRD", {12, 12}, {2, 2, 2, 2}, {Painters::Outline(p.SoftLine(), 0)});
    Renderer("RIBBON/MAIN/BUTTON", "RB_BTN_PNL_MAIN", {12, 22}, kRound,
             Buttons({{Lighter(p.face, 0.45), p.SoftLine()}, hot}));
    // The first pair names its type so that the list has one; the others can then be bare braces.
    for (const auto& [key, name] :
         {std::pair{"QAT", "RB_BRD_QAT"}, {"FLOATY", "RB_BRD_FLOATY"}, {"PANEL", "RB_BRD_PNL"}}) {
        Renderer(std::string("RIBBON/BORDERS/") + key, name, {12, 12}, {2, 2, 2, 2},
                 {Painters::Sheet({{0, Lighter(p.face, 0.6)}, {1, Lighter(p.face, 0.3)}}, p.StrongLine(), 0)});
    }
    Renderer("RIBBON/KEYTIP/BACK", "RB_KEYTIP_BACK", {12, 16}, kRound,
             {Painters::Sheet({{0, kWhite}, {1, Lighter(p.face, 0.4)}}, p.StrongLine(), 2)});
}

/// Only a line at their end tells them apart.
States Table::MattPanels(Color color) const {
    // Two pixels side by side, the line and a white one to its right, both fading out at the top
    // and the bottom. At a height of 90 the dark one is full from 22.5 to 72.
    const auto line = [&p = p](Canvas& canvas) {
        const Area whole = canvas.Whole();
        const Color clear = p.line.Covering(0);
        canvas.Fill(Box({whole.right - 2, 0, whole.right - 1, whole.bottom}),
                    Gradient(0, whole.bottom, {{0.04, clear}, {0.25, p.line}, {0.8, p.line}, {1, clear}}));
        canvas.Fill(Box({whole.right - 1, 0, whole.right, whole.bottom}),
                    Gradient(0, whole.bottom, {{0.04, kWhite.Covering(0)}, {0.5, kWhite}, {1, kWhite.Covering(0)}}));
    };
    const auto glow = [=](Canvas& canvas) {
        const Area whole = canvas.Whole();
        // Stops two pixels before the right edge, so that it does not tint the line there. Its
        // cover grows from 0 at the top to 0.75 at the bottom.
        canvas.Fill(Box({0, 1, whole.right - 2, whole.bottom - 1}),
                    Gradient(0, whole.bottom, {{0, kWhite.Covering(0)}, {1, Lighter(color, 0.9).Covering(0.75)}}));
    };
    // At rest only the line is there; the second state adds the glow underneath it.
    return {line, glow + line};
}

// ---- buttons ----

void Table::AddRibbonButtons() {
    const std::string buttons = "RIBBON/PANEL/BUTTONS/BUTTON_";
    // These tones are shared by the lists below, in which the place of a tone decides the state it
    // stands for.
    const Tone atRest{Lighter(p.face, 0.35), p.SoftLine(), 0.8};
    // What goes with the hot part of a split button.
    const Tone otherHalf{Lighter(p.hot, 0.62), Mix(p.glow, p.hot, 0.35), 0.4};
    const Tone open{p.press, p.glow, -1};
    const Tone checkedDisabled{Mix(p.Disabled(), p.hot, 0.35), Mix(p.Disabled(), p.line, 0.45), 0};

    /// `joined`: its left side, its right side.
    const auto piece = [this](const Tone& tone, bool left, bool right) {
        // Joined sides are left open, and the left one gets a line of its own. Where two pieces
        // meet, the left piece brings no border and the right one brings the line, so there is one
        // line and not two. It starts at 1 to leave the top row to the border.
        Painter painter = draw.Button(tone, {left ? -kOpen : 0, 0, right ? -kOpen : 0, 0});
        return left ? painter + Painters::LeftLine(tone.border, 1) : painter;
    };
    // One skin with a state for each tone, in the order of `tones`. The key goes into both the
    // path and the resource name.
    const auto pieces = [&](const std::string& key, int width, bool left, bool right, std::vector<Tone> tones) {
        States states;
        for (const Tone& tone : tones) {
            states.push_back(piece(tone, left, right));
        }
        Renderer(buttons + "GROUP" + key, "RB_BTN_GRP" + key, {width, 22}, kRound, std::move(states));
    };
    const std::vector<Tone> whole{atRest, hot, pressed, checked, checkedHot};
    const std::vector<Tone> commands{atRest, hot, pressed, checked, checkedHot, checkedDisabled, otherHalf};
    // `hot` stands here twice, so the second and the third state look the same.
    const std::vector<Tone> menus{atRest, hot, hot, open, checkedDisabled, otherHalf};
    pieces("_F", 12, false, true, whole);
    pieces("_M", 12, true, true, whole);
    pieces("_L", 12, true, false, whole);
    // Both branches add GROUP_S and GROUPMENU_L_M, but the matt GROUPMENU_L_M has seven states
    // where the glossy one has six: `checkedHot` comes in after `open`.
    if (p.IsGlossy()) {
        pieces("_S", 12, false, false, whole);
        pieces("MENU_L_M", 12, true, false, menus);
    } else {
        // Groups have no borders while nothing is hot.
        const auto unlit = [&](States states) {
            // Works on its own copy of the list, which must not be empty.
            states.front() = Painters::Nothing();
            return states;
        };
        Renderer(buttons + "GROUP_S", "RB_BTN_GRP_S", {12, 22}, kRound,
                 unlit(Buttons({atRest, hot, pressed, checked, checkedHot})));
        States ends;
        for (const Tone& tone : {atRest, hot, hot, open, checkedHot, checkedDisabled, otherHalf}) {
            ends.push_back(piece(tone, true, false));
        }
        Renderer(buttons + "GROUPMENU_L_M", "RB_BTN_GRPMENU_L_M", {12, 22}, kRound, unlit(std::move(ends)));
        Renderer(buttons + "GROUP_SEPARATOR", "RB_BTN_GRP_SEPARATOR", {3, 22}, {},
                 {Painters::Groove(p.SoftLine(), kWhite)});
        Images(Kind::Strip, buttons + "MINIMIZE_ICON", "RB_BTN_MINIMIZE_ICON", {9, 9},
               {Painters::Glyph(Sign::Up, p.frameText), Painters::Glyph(Sign::Down, p.frameText)});
    }
    pieces("MENU_F_C", 12, false, true, commands);
    if (!p.IsGlossy()) {
        // Changes the skin that the call just before has added, so nothing may be added between
        // the two.
        skins.back().states.front() = Painters::Nothing();
    }
    // Of the split pieces only the outer ends of a group are closed: MENU_F_C on its left and
    // MENU_L_M on its right. All others join on both sides, as a command is followed by its menu
    // part.
    pieces("MENU_F_M", 12, true, true, menus);
    pieces("MENU_M_C", 12, true, true, commands);
    pieces("MENU_M_M", 12, true, true, menus);
    pieces("MENU_L_C", 12, true, true, commands);

    const Tone soft{Lighter(p.hot, 0.3), p.glow, 0.8};
    // One half of a split button that stands alone. `open1` opens the side towards the other half,
    // and only the menu half draws the line between them: along its top if it lies below, else
    // along its left. `isBelow` counts for menu halves only.
    const auto split = [&](const std::string& key, Skin::Size size, Area open1, const std::vector<Tone>& tones,
                           bool isMenu, bool isBelow) {
        States states;
        for (const Tone& tone : tones) {
            const Painter part = draw.Button(tone, open1);
            states.push_back(
                !isMenu ? part
                        : part + (isBelow ? Painters::TopLine(tone.border) : Painters::LeftLine(tone.border, 1)));
        }
        Renderer(buttons + "MENU_" + key, "RB_BTN_MENU_" + key, size, kRound, std::move(states));
    };
    // Must keep the same order as `arrows`, so that both halves of a button fit together in each
    // state. In the last two states this half only goes along with the other.
    const std::vector<Tone> plain{soft, pressed, checked, checkedHot, otherHalf, otherHalf};
    // The styles differ in the fourth state alone.
    const std::vector<Tone> arrows = p.IsGlossy()
                                         ? std::vector<Tone>{soft, open, open, soft, otherHalf, otherHalf}
                                         : std::vector<Tone>{soft, open, open, checkedHot, otherHalf, otherHalf};
    // The command halves open to the right or below, and the menu halves the opposite way, to the
    // left or above.
    split("H_C", {12, 22}, {0, 0, -kOpen, 0}, plain, false, false);
    split("H_M", {12, 22}, {-kOpen, 0, 0, 0}, arrows, true, false);
    split("V_C", {12, 40}, {0, 0, 0, -kOpen}, plain, false, true);
    split("V_M", {12, 26}, {0, -kOpen, 0, 0}, arrows, true, true);

    Renderer(buttons + "DEFAULT", "RB_BTN_DEF", {16, 80}, {4, 4, 4, 4}, CollapsedPanels(p.face));
    Renderer(buttons + "DEFAULT_ICON", "RB_BTN_DEF_ICON", {16, 44}, {4, 4, 4, 4},
             {Painters::Sheet({{0, kWhite}, {1, Lighter(p.face, 0.35)}}, p.SoftLine(), 3)});
    Renderer(buttons + "DEFAULT_QAT", "RB_BTN_DEF_QAT", {12, 22}, kRound,
             {Painters::Nothing(), draw.Button(hot), draw.Button(pressed)});
    const auto dot = [](Color fill, Color line) {
        return [=](Canvas& canvas) {
            // The smaller disc on top leaves a ring one pixel wide. The gradient from 4 to 12
            // spans just that disc, 8 - 4 to 8 + 4.
            canvas.Fill(Disc({8, 8}, 5), line);
            canvas.Fill(Disc({8, 8}, 4), Gradient(4, 12, {{0, Lighter(fill, 0.5)}, {1, fill}}));
        };
    };
    Images(Kind::Strip, buttons + "DEFAULT_IMAGE", "RB_BTN_DEF_IMAGE", {16, 16},
           {dot(Lighter(p.accent, 0.3), p.accent), dot(p.Disabled(), p.off)});

    for (const char* const key : {"T", "M", "B"}) {
        Renderer(buttons + "PNL_" + key, std::string("RB_BTN_PALETTE_") + key, {12, 20}, kRound,
                 Buttons({{Lighter(p.face, 0.5), p.SoftLine()}, hot, pressed, disabled}));
    }

    // The glossy button is a round one of a fixed size, the matt one a coloured tab that can be
    // stretched. Both have three states.
    if (p.IsGlossy()) {
        States mains;
        for (const Tone& tone :
             {Tone{Lighter(p.face, 0.15), p.StrongLine()}, hot, Tone{p.press, Darker(p.glow, 0.18)}}) {
            // The tone is copied, because the list it comes from is gone when the loop ends and
            // the painters run only after that.
            mains.push_back([tone](Canvas& canvas) {
                const Point center = canvas.Whole().Center();
                canvas.Fill(Disc(center, 20), tone.border);
                // From 2 to 40 is the inner disc, 21 - 19 to 21 + 19. The stops at 0.48 and 0.52
                // put a narrow step about its middle, from y = 20.24 to 21.76.
                canvas.Fill(Disc(center, 19), Gradient(2, 40,
                                                       {{0, Lighter(tone.fill, 0.85)},
                                                        {0.48, Lighter(tone.fill, 0.45)},
                                                        {0.52, tone.fill},
                                                        {1, Lighter(tone.fill, 0.6)}}));
                canvas.Fill(Rim(Disc(center, 19)), kWhite.Covering(0.6));
            });
        }
        Renderer("RIBBON/MAIN_BUTTON", "RB_BTN_MAIN", {42, 42}, {}, std::move(mains));
    } else {
        States mains;
        // The sign chooses the direction: 0.16 lightens the fill, -0.2 darkens it by 0.2, and 0
        // leaves it as it is.
        for (const double light : {0.0, 0.16, -0.2}) {
            const Color fill = light < 0 ? Darker(kApplication, -light) : Lighter(kApplication, light);
            mains.push_back(
                Painters::Sheet({{0, Lighter(fill, 0.22)}, {1, fill}}, Darker(fill, 0.3), 2, {0, 1, 0, -kOpen}));
        }
        Renderer("RIBBON/MAIN_BUTTON", "RB_BTN_MAIN", {16, 24}, kRound, std::move(mains));
    }
}

States Table::CollapsedPanels(Color color) const {
    // Returns four states. `color` shows in the first two only; the other two are made of the
    // palette's hot colours and so are the same in every context.
    const auto sheet = [&](std::vector<Stop> stops, Color border) {
        return Painters::Sheet(std::move(stops), border, 3);
    };
    const States lit{sheet(GroundOf(p, color, 0.5), p.line),
                     sheet({{0, p.Checked()}, {1, Lighter(p.hot, 0.4)}}, p.glow),
                     sheet({{0, Lighter(p.hot, 0.7)}, {1, p.hot}}, p.glow)};
    // A matt panel at rest looks just like one that is not collapsed, with nothing but the line at
    // its end.
    const Painter atRest = p.IsGlossy() ? sheet(GroundOf(p, color, 0.15), p.SoftLine()) : MattPanels(color).front();
    return {atRest, lit[0], lit[1], lit[2]};
}

// `path` is put directly before the keys, so it must bring its own separator at the end.
void Table::AddBackstageCommands(const std::string& path) {
    for (const auto& [key, name] :
         {std::pair{"BUTTON_NORMAL", "RB_BS_BTN_NORMAL"}, {"BUTTON_VIEW", "RB_BS_BTN_VIEW"}}) {
        // A pale state, a strong one and a mere outline. The first two are made of the
        // application's colour and not of the palette, so that they shift together with the main
        // button.
        Renderer(path + key, name, {12, 24}, kRound,
                 {Painters::Sheet({{0, Lighter(kApplication, 0.88)}, {1, Lighter(kApplication, 0.78)}},
                                  Lighter(kApplication, 0.5), 2),
                  Painters::Sheet({{0, Lighter(kApplication, 0.2)}, {1, kApplication}}, Darker(kApplication, 0.25), 2),
                  Painters::Outline(p.off, 2)});
    }
    Images(Kind::Strip, path + "BUTTON_VIEW_ICON", "RB_BS_BTN_VIEW_ICON", {8, 16}, {[&p = p](Canvas& canvas) {
               // A triangle over the full height, with its tip at the left edge, in the colour of
               // menus.
               canvas.Fill(Polygon({{8, 0}, {8, 16}, {0, 8}}), p.paper);
           }});
}

// ---- contexts ----

void Table::AddRibbonContexts() {
    const std::string category = "RIBBON/CONTEXT/CATEGORY/";
    // The paths are the same in each round; only the resource name tells the contexts apart.
    for (const auto& [letter, color, dark] : kContexts) {
        const std::string name = std::string("RB_CTX_") + letter + '_';
        // Mostly a light tint of the context, with a little of the bar's face so that it suits the
        // style. Tabs, panels and collapsed panels all start from it and therefore match.
        const Color ground = Mix(Lighter(color, 0.68), p.face, 0.15);
        const Color strong = p.IsGlossy() ? Mix(color, p.face, 0.15) : dark;
        Renderer(category + "BACK", name + "CAT_BACK", {16, 94}, {4, 4, 4, 4},
                 {Painters::Sheet(GroundOf(p, ground), Mix(p.line, color, 0.4), p.IsGlossy() ? 4 : 2)});
        Renderer(category + "TAB/BUTTON", name + "CAT_TAB", {16, 24}, {4, 5, 4, 1}, RibbonTabs(ground));
        // Glossy captions grow lighter towards the bottom. Matt ones have the same colour at both
        // stops and stay even, dark enough for white text.
        Renderer(category + "CAPTION/BACK", name + "CAT_CAPTION", {8, 22}, {2, 2, 2, 0},
                 {Painters::Sheet({{0, strong}, {1, p.IsGlossy() ? Lighter(strong, 0.45) : strong}},
                                  Darker(strong, 0.2), 0, {0, 0, 0, -kOpen})});
        Renderer(category + "BUTTON_DEFAULT", name + "BTN_DEF", {16, 80}, {4, 4, 4, 4}, CollapsedPanels(ground));
        if (!p.IsGlossy()) {
            Renderer(category + "SEPARATOR", name + "CAT_SEPARATOR", {8, 24}, {1, 0, 1, 0}, {[=](Canvas& canvas) {
                         canvas.Fill(Box(canvas.Whole()),
                                     Gradient(0, 24, {{0, color.Covering(0.35)}, {1, color.Covering(0)}}));
                     }});
            Renderer(category + "PANEL", name + "CAT_PANEL", {16, 90}, {2, 2, 3, 2}, MattPanels(ground));
            Renderer(category + "TAB/GLOW", name + "CAT_TAB_GLOW", {48, 12}, {}, {[=](Canvas& canvas) {
                         canvas.Fill(Box(canvas.Whole()), [=](Point point) {
                             // Measures from the centre in units of half the width and half the
                             // height, which makes the glow an ellipse that fills the picture. The
                             // 24 and 6 follow from the size of 48 by 12.
                             const double x = (point.x - 24) / 24;
                             const double y = (point.y - 6) / 6;
                             // The cover is 0.7 in the centre, 0.7 * 0.75 = 0.525 halfway to the
                             // side, and 0 on the ellipse. In the corners the sum is negative,
                             // hence the lower bound.
                             return Lighter(color, 0.6).Covering(0.7 * std::max(0.0, 1 - x * x - y * y));
                         });
                     }});
        }
    }
    // Added once for all contexts, since it takes its colour from the palette alone.
    Renderer("RIBBON/CONTEXT/SEPARATOR", "RB_CTX_SEPARATOR", {8, 24}, {1, 0, 1, 0},
             {Painters::LeftLine(p.line.Covering(0.5)) + Painters::RightLine(p.line.Covering(0.5))});
}

// ---- the status bar ----

void Table::AddRibbonStatusBar() {
    const std::string status = "RIBBON/STATUS/";
    Renderer(status + "PANE_BUTTON", "RB_BTN_STATUS_PANE", {12, 22}, kRound, Buttons({hot, pressed}));
    for (const auto& [key, sign] : {std::pair{"PLUS", Sign::Plus}, {"MINUS", Sign::Minus}}) {
        States states;
        for (const Tone& tone : {normal, hot, pressed, disabled}) {
            states.push_back([tone](Canvas& canvas) {
                // The discs of 7.5 and 6.5 leave a ring one pixel wide and half a pixel free to
                // the edges of the picture.
                canvas.Fill(Disc({8, 8}, 7.5), tone.border);
                // The sign is put on top of this disc. The disabled tone is recognised by the red
                // of its fill, so the other three need a different red to get the normal text
                // colour.
                canvas.Fill(Disc({8, 8}, 6.5), Gradient(1, 15, {{0, Lighter(tone.fill, 0.6)}, {1, tone.fill}}));
            } + Painters::Glyph(sign, tone.fill.red == disabled.fill.red ? p.off : p.text));
        }
        Renderer(status + "SLIDER/" + key, std::string("RB_SLIDER_BTN_") + key, {16, 16}, {}, std::move(states));
    }
    AddThumbs(status + "SLIDER/", {"THUMB", "THUMB_H", "THUMB_T", "THUMB_R", "THUMB_V", "THUMB_L"}, "RB_SLIDER_",
              false);

    // The number of states, and also the number of steps in which the light crosses the bar.
    constexpr int kPhases = 8;
    States phases;
    for (int phase = 0; phase < kPhases; ++phase) {
        phases.push_back([&p = p, phase](Canvas& canvas) {
            // The middle of the phase's own eighth: at a width of 48 it is 3 in the first phase
            // and 45 in the last, moving on by 6 each time.
            const double middle = canvas.Whole().right * (phase + 0.5) / kPhases;
            canvas.Fill(Box(canvas.Whole()), [&, middle](Point point) {
                // The light reaches one and a half steps to each side, 9 pixels here, so
                // neighbouring phases overlap. At 4.5 pixels from the middle the cover is 0.5. It
                // does not wrap around: what lies beyond an edge is cut off.
                const double away = std::abs(point.x - middle) / (canvas.Whole().right / kPhases * 1.5);
                return Lighter(p.accent, 0.1).Covering(std::max(0.0, 1 - away));
            });
        });
    }
    Renderer(status + "PROGRESS/INFINITY", "RB_PROGRESS_INFINITY", {48, 12}, {}, std::move(phases));
}

}  // namespace stylegen
