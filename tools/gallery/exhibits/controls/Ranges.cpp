/*
 * Fills one gallery page with scroll bars, spin buttons and sliders in several styles, sizes and
 * states. Three helpers each build a control together with its range and position, and the lambda
 * at the end calls them row by row under its headings. The style bits it passes go to the new
 * window and also decide optional steps, such as whether a slider gets a selection.
 */
#include "platform/controls/ranges/ScrollBar.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Library.h"
#include "uilib/controls/edits/Edit.h"
#include "uilib/controls/ranges/ScrollBar.h"
#include "uilib/controls/ranges/SliderCtrl.h"
#include "uilib/controls/ranges/SpinButtonCtrl.h"

namespace gallery {

namespace {

CZavuScrollBar& AddScrollBar(Page& page, int width, int height, DWORD style, UINT pageSize, bool hasOwnColors) {
    auto& bar = page.Add<CZavuScrollBar>(u"Position", width, height, WS_TABSTOP | style);
    SCROLLINFO info{};
    info.fMask = SIF_ALL;
    info.nMax = 100;
    info.nPage = pageSize;
    info.nPos = 30;
    // The braces leave nMin at 0, so the range is 0 to 100 inclusive. With a page of 20 the
    // farthest position a user can scroll to is 100 - 20 + 1 = 81, and 30 lies within that.
    bar.SetScrollInfo(&info);
    if (hasOwnColors) {
        bar.m_Colors.clrChannelFill = RGB(232, 240, 248);
        bar.m_Colors.clrChannelFillPressed = RGB(200, 216, 232);
        bar.m_Colors.clrBoxFill = RGB(160, 192, 224);
        bar.m_Colors.clrBoxFillHot = RGB(184, 212, 240);
        bar.m_Colors.clrBoxFillPressed = RGB(64, 112, 160);
        bar.m_Colors.clrBoxBorder = RGB(96, 136, 176);
        bar.m_Colors.clrGradient = RGB(240, 248, 255);
    }
    // Bars without colours of their own get this style too, so the two kinds differ only in the
    // values held by m_Colors.
    bar.SetVisualStyle(CZavuScrollBar::StyleColors);
    return bar;
}

void AddSpin(Page& page, DWORD style) {
    // Only WS_DISABLED is passed on, because the UDS_ bits mean other things to an edit:
    // UDS_ALIGNRIGHT has the value of ES_MULTILINE, and UDS_ARROWKEYS that of ES_PASSWORD.
    auto& edit = AddThemed<CZavuEdit>(page, u"10", 80, 24, WS_TABSTOP | WS_BORDER | (style & WS_DISABLED));
    auto& spin = AddThemed<CZavuSpinButtonCtrl>(page, nullptr, 20, 24, WS_TABSTOP | style | UDS_SETBUDDYINT);
    spin.SetBuddy(&edit);
    // An up-down control starts with a lower limit of 100 and an upper one of 0, so without this
    // the up arrow would count down.
    spin.SetRange(0, 100);
}

void AddSlider(Page& page, int width, int height, DWORD style) {
    auto& slider = AddThemed<CZavuSliderCtrl>(page, u"Level", width, height, WS_TABSTOP | TBS_AUTOTICKS | style);
    slider.SetRange(0, 50);
    // The frequency has an effect only with TBS_AUTOTICKS, which is set above. Steps of 5 from 0
    // to 50 give eleven marks.
    slider.SetTicFreq(5);
    slider.SetPos(20);
    if (style & TBS_ENABLESELRANGE) {
        slider.SetSelection(10, 35);
    }
}

const ShownPage ranges(kLibrary, u"Library ranges", [](Page& page) {
    page.Heading(u"Scroll bars with the colours of the system, and with their own");
    AddScrollBar(page, 240, 17, SBS_HORZ, 20, false);
    AddScrollBar(page, 240, 17, SBS_HORZ, 20, true);
    AddScrollBar(page, 240, 17, SBS_HORZ | WS_DISABLED, 20, true);
    page.NextRow();
    AddScrollBar(page, 240, 17, SBS_HORZ, 0, false);
    AddScrollBar(page, 240, 17, SBS_HORZ, 0, true);
    AddScrollBar(page, 200, 17, SBS_HORZ, 20, true).ModifyStyleEx(0, WS_EX_LAYOUTRTL);
    // Two square arrow buttons of this height would take 34 units, more than the 24 there are, so
    // this bar shows how the parts share too little room.
    AddScrollBar(page, 24, 17, SBS_HORZ, 0, true);
    page.NextRow();
    AddScrollBar(page, 17, 110, SBS_VERT, 20, false);
    AddScrollBar(page, 17, 110, SBS_VERT, 20, true);
    AddScrollBar(page, 17, 110, SBS_VERT | WS_DISABLED, 20, true);

    page.Heading(u"Spin buttons");
    AddSpin(page, UDS_ALIGNRIGHT | UDS_ARROWKEYS);
    AddSpin(page, UDS_ALIGNLEFT);
    AddSpin(page, UDS_ALIGNRIGHT | WS_DISABLED);
    page.Add<CZavuSpinButtonCtrl>(nullptr, 40, 24, WS_TABSTOP | UDS_HORZ);

    page.Heading(u"Sliders");
    AddSlider(page, 240, 44, TBS_BOTTOM);
    AddSlider(page, 240, 44, TBS_TOP);
    AddSlider(page, 240, 44, TBS_BOTTOM | WS_DISABLED);
    page.NextRow();
    AddSlider(page, 240, 50, TBS_BOTH | TBS_ENABLESELRANGE);
    AddSlider(page, 44, 140, TBS_VERT);
    AddSlider(page, 50, 140, TBS_VERT | TBS_BOTH | TBS_ENABLESELRANGE);
    AddSlider(page, 44, 140, TBS_VERT | TBS_NOTHUMB);
});

}  // namespace

}  // namespace gallery
