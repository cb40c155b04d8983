#pragma once

#include <string_view>

#include "tools/stylegen/Color.h"

namespace stylegen {

/// All that sets one style apart from the others.
struct Palette {
    int year;               ///< 2007 is glossy, 2010 matt
    std::string_view name;  ///< as the names of its resources start

    Color face;       ///< of bars
    Color line;       ///< around things
    Color frame;      ///< of windows, with their captions and status bars
    Color frameText;  ///< on that
    Color desk;       ///< behind documents
    Color text;
    Color off;     ///< disabled text
    Color paper;   ///< of menus
    Color hot;     ///< under the mouse
    Color press;   ///< held down
    Color glow;    ///< around what is hot or held down
    Color accent;  ///< selections, marks, progress

    constexpr bool IsGlossy() const { return year == 2007; }
    constexpr bool HasDarkFrame() const { return frameText.green > frame.green; }

    constexpr Color Light() const { return Lighter(face, 0.62); }
    constexpr Color Dark() const { return Mix(face, line, 0.3); }
    constexpr Color SoftLine() const { return Mix(face, line, 0.6); }
    /// Around fields and marks, which must be found at a glance.
    constexpr Color StrongLine() const { return Mix(line, text, 0.3); }
    constexpr Color Dialog() const { return Lighter(face, 0.45); }
    constexpr Color Checked() const { return Mix(hot, press, 0.45); }
    constexpr Color Disabled() const { return Mix(Light(), {240, 240, 240}, 0.6); }
    constexpr Color FrameLine() const { return HasDarkFrame() ? Darker(frame, 0.5) : Mix(line, text, 0.2); }
    constexpr Color InactiveFrame() const { return HasDarkFrame() ? Lighter(frame, 0.1) : Mix(frame, Disabled(), 0.7); }
    constexpr Color InactiveFrameText() const { return Mix(frameText, frame, HasDarkFrame() ? 0.15 : 0.22); }
    /// The matt styles write on other light grounds in the colour of the menu bar's text, so their bar is never dark.
    constexpr bool HasDarkMenuBar() const { return HasDarkFrame() && IsGlossy(); }
    /// Behind the tabs of the ribbon: that of the menu bar, or the caption that goes on.
    constexpr Color TabRow() const { return HasDarkMenuBar() || !IsGlossy() ? frame : face; }
    constexpr Color TabRowText() const { return HasDarkMenuBar() || !IsGlossy() ? frameText : text; }
};

// clang-format off
inline constexpr Palette kPalettes[] = {
    //               face             line             frame            frameText        desk
    //               text             off              paper
    //               hot              press            glow             accent
    {2007, "BLUE",   {204, 221, 243}, {122, 152, 196}, {184, 208, 240}, {18, 42, 84},    {140, 168, 208},
                     {20, 42, 80},    {108, 120, 140}, {251, 252, 254},
                     {255, 225, 148}, {250, 180, 98},  {201, 146, 58},  {42, 102, 190}},
    {2007, "BLACK",  {209, 212, 218}, {126, 131, 141}, {52, 56, 64},    {246, 247, 249}, {78, 83, 92},
                     {26, 28, 33},    {108, 111, 118}, {250, 250, 251},
                     {255, 225, 148}, {250, 180, 98},  {194, 140, 54},  {58, 96, 156}},
    {2007, "AQUA",   {198, 228, 230}, {102, 160, 168}, {168, 214, 220}, {10, 52, 60},    {118, 170, 178},
                     {12, 52, 60},    {98, 122, 126},  {250, 254, 254},
                     {255, 230, 160}, {250, 188, 110}, {198, 148, 64},  {12, 116, 132}},
    {2007, "SILVER", {220, 222, 229}, {146, 150, 166}, {208, 211, 221}, {36, 38, 50},    {164, 168, 182},
                     {38, 40, 52},    {116, 118, 128}, {252, 252, 253},
                     {255, 225, 148}, {250, 180, 98},  {201, 146, 58},  {84, 94, 162}},
    {2010, "BLUE",   {214, 227, 242}, {138, 162, 194}, {190, 211, 236}, {22, 44, 78},    {160, 182, 212},
                     {26, 46, 78},    {110, 123, 142}, {255, 255, 255},
                     {253, 236, 176}, {247, 206, 116}, {210, 164, 68},  {34, 104, 186}},
    {2010, "SILVER", {229, 232, 236}, {158, 165, 175}, {226, 229, 234}, {40, 44, 52},    {192, 197, 205},
                     {42, 46, 54},    {120, 125, 133}, {255, 255, 255},
                     {206, 229, 252}, {156, 198, 242}, {88, 146, 210},  {30, 108, 188}},
    {2010, "BLACK",  {196, 198, 202}, {116, 119, 125}, {44, 46, 50},    {242, 243, 245}, {70, 72, 77},
                     {22, 23, 26},    {100, 102, 107}, {253, 253, 253},
                     {253, 232, 168}, {245, 198, 104}, {186, 138, 48},  {54, 92, 140}},
};
// clang-format on

}  // namespace stylegen
