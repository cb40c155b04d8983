/*
 * Gathers the skins of one style into a list while it is being built. The constructor derives a
 * handful of tones from the palette, then calls one Add method after another, and these append to
 * the list through Renderer and Images. An entry holds painters to be run later, not finished
 * pictures. The helpers that return states give them in the order in which they will lie in the
 * picture.
 */
#pragma once

#include <array>
#include <string>

#include "tools/stylegen/Skins.h"

namespace stylegen {

using Kind = Skin::Kind;
using States = std::vector<Painter>;

inline constexpr Skin::Margins kRound{3, 3, 3, 3};
// Left and right are 0, so the whole width stretches and just one row of pixels is kept at the top
// and one at the bottom.
inline constexpr Skin::Margins kLines{0, 1, 0, 1};
/// Far enough beyond an edge for a corner not to show.
inline constexpr double kOpen = 8;

/// The table of all skins.
class Table {
public:
    Table(const Palette& palette, const Painters& painters) : p(palette), draw(painters) {
        AddFrames();
        AddCaptionButtons();
        AddMenus();
        AddBars();
        AddScrollBars();
        AddTabsAndPanes();
        AddButtons();
        AddMarks();
        AddSliders();
        // Glossy styles get no backstage entries from here, neither pictures nor records.
        if (!p.IsGlossy()) {
            AddBackstage();
        }
        AddRibbonTabs();
        AddRibbonPanels();
        AddRibbonButtons();
        AddRibbonContexts();
        AddRibbonStatusBar();
    }

    std::vector<Skin> skins;

private:
    void Renderer(std::string path, std::string name, Skin::Size size, Skin::Margins corners, States states) {
        skins.push_back({Kind::Renderer, std::move(path), std::move(name), size, corners, std::move(states)});
    }
    // Leaves the corners at zero, since Describe writes them for renderers only.
    void Images(Kind kind, std::string path, std::string name, Skin::Size size, States states) {
        skins.push_back({kind, std::move(path), std::move(name), size, {}, std::move(states)});
    }
    States Buttons(std::initializer_list<Tone> tones) const {
        States states;
        for (const Tone& tone : tones) {
            states.push_back(draw.Button(tone));
        }
        return states;
    }
    States Frames(Area beyond, double radius, double shine) const {
        return {draw.Frame(true, beyond, radius, shine), draw.Frame(false, beyond, radius, shine)};
    }
    Painter Grip(std::vector<Point> corners) const { return Painters::Dots(std::move(corners), p.StrongLine(), 0.85); }

    void AddFrames();
    void AddCaptionButtons();
    void AddMenus();
    void AddBars();
    void AddScrollBars();
    void AddTabsAndPanes();
    void AddButtons();
    void AddMarks();
    void AddSliders();
    void AddBackstage();
    // In RibbonSkins.cpp.
    void AddBackstageCommands(const std::string& path);
    void AddRibbonTabs();
    void AddRibbonPanels();
    void AddRibbonButtons();
    void AddRibbonContexts();
    void AddRibbonStatusBar();

    /// In the order of the states of one style type.
    States RibbonTabs(Color color) const;
    States MattPanels(Color color) const;
    States CollapsedPanels(Color color) const;
    /// The names of thumbs that point down, nowhere, up; right, nowhere, left. Those that are only drawn in their own
    /// size have no corners.
    void AddThumbs(const std::string& path, const std::array<const char*, 6>& keys, const std::string& prefix,
                   bool areStretched);

    // Both are references, so the table must not outlive what they name. They stand above the
    // tones because members are initialised in the order of declaration, and the tones read p.
    const Palette& p;
    const Painters& draw;

    const Tone normal{Lighter(p.face, p.IsGlossy() ? 0.05 : 0.4), p.line};
    const Tone hot{p.hot, p.glow};
    const Tone pressed{p.press, Darker(p.glow, 0.18), -1};
    const Tone checked{p.Checked(), p.glow, -1};
    const Tone checkedHot{Mix(p.hot, p.press, 0.75), Darker(p.glow, 0.1)};
    // Reads normal, so it has to stay declared after it.
    const Tone preferred{Mix(normal.fill, Lighter(p.accent, 0.6), 0.35), p.accent};
    const Tone disabled{p.Disabled(), Mix(p.Disabled(), p.line, 0.45), 0};
};

}  // namespace stylegen
