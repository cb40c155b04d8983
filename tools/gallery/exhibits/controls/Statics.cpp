/*
 * Shows labels, group boxes and progress bars on one gallery page, in the states and styles that
 * change how they are drawn. Most are added through AddThemed(), while the progress bars and one
 * group box go through page.Add() directly.
 */
#include "uilib/controls/labels/Static.h"

#include "platform/graphics/images/SystemIcons.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Library.h"
#include "uilib/controls/labels/Group.h"
#include "uilib/controls/ranges/ProgressCtrl.h"

namespace gallery {

namespace {

void AddProgress(Page& page, int width, int height, int position, DWORD style) {
    auto& bar = page.Add<CZavuProgressCtrl>(nullptr, width, height, style);
    bar.SetPos(position);
    if (style & PBS_MARQUEE) {
        // PBS_MARQUEE alone does not start the movement. The 0 leaves the time between steps to
        // the control.
        bar.SetMarquee(TRUE, 0);
    }
}

const ShownPage statics(kLibrary, u"Library labels and bars", [](Page& page) {
    page.Heading(u"Texts");
    // The ampersand in the first text underlines the letter after it, while SS_NOPREFIX lets "Fish
    // & chips" show its own as a character.
    for (const auto& [text, style] :
         {std::pair(u"Left, &underlined", SS_LEFT), std::pair(u"Centre", SS_CENTER), std::pair(u"Right", SS_RIGHT),
          std::pair(u"Drawn by the system", SS_SIMPLE), std::pair(u"Disabled", WS_DISABLED),
          std::pair(u"Fish & chips", SS_NOPREFIX), std::pair(u"Tab\tstop", SS_LEFT),
          std::pair(u"Centred vertically", SS_CENTERIMAGE)}) {
        AddThemed<CZavuStatic>(page, text, 180, 18, style);
    }
    page.NextRow();
    // The height of 36 is twice that of the labels above, which leaves room for the text to wrap
    // onto a second line.
    AddThemed<CZavuStatic>(page, u"A text with more words than one line of this label can hold.", 180, 36, SS_LEFT);
    auto& colored = AddThemed<CZavuStatic>(page, u"Coloured", 180, 18, SS_LEFT);
    colored.m_clrText = GlobalData().clrHotLight;
    // The colour is written straight into a field, which causes no repaint by itself.
    colored.Invalidate();
    AddThemed<CZavuStatic>(page, nullptr, 32, 32, SS_ICON).SetIcon(::LoadIcon(nullptr, IDI_WARNING));

    page.Heading(u"Group boxes");
    AddThemed<CZavuGroup>(page, u"&Group", 180, 60, BS_GROUPBOX);
    AddThemed<CZavuGroup>(page, u"Disabled", 180, 60, BS_GROUPBOX | WS_DISABLED);
    AddThemed<CZavuGroup>(page, nullptr, 180, 60, BS_GROUPBOX);
    page.Add<CZavuGroup>(u"Drawn by the system", 180, 60, BS_GROUPBOX);

    page.Heading(u"Progress");
    // These are both ends of the default range, its middle, and the smallest step above empty,
    // which covers about 1.8 of the 180 units.
    for (const int position : {0, 1, 50, 100}) {
        AddProgress(page, 180, 20, position, 0);
    }
    page.NextRow();
    AddProgress(page, 180, 20, 0, PBS_MARQUEE);
    AddProgress(page, 20, 90, 30, PBS_VERTICAL);
    AddProgress(page, 20, 90, 100, PBS_VERTICAL);
    AddProgress(page, 20, 90, 0, PBS_VERTICAL | PBS_MARQUEE);
});

}  // namespace

}  // namespace gallery
