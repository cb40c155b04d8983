/*
 * Fills a page with progress bars, up-down controls, track bars and scroll bars. One helper for
 * each kind creates the control, sets its range and then its position, and swaps width and height
 * for an upright style. The page calls them with varied styles and positions, including both ends
 * of the progress range.
 */
#include "platform/app/controls/Edit.h"
#include "platform/app/controls/ProgressCtrl.h"
#include "platform/app/controls/ScrollBar.h"
#include "platform/app/controls/SliderCtrl.h"
#include "platform/app/controls/SpinButtonCtrl.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"

namespace gallery {

namespace {

void AddProgress(Page& page, int position, DWORD style = 0) {
    const bool isUpright = (style & PBS_VERTICAL) != 0;
    auto& bar = page.Add<CProgressCtrl>(nullptr, isUpright ? 18 : 150, isUpright ? 60 : 18, style);
    bar.SetRange32(0, 100);
    bar.SetPos(position);
}

void AddScrollBar(Page& page, DWORD style, int position) {
    // SBS_HORZ is zero and cannot be tested for, so a bar counts as horizontal unless SBS_VERT is
    // set.
    const bool isUpright = (style & SBS_VERT) != 0;
    auto& bar = page.Add<CScrollBar>(nullptr, isUpright ? 17 : 180, isUpright ? 70 : 17, WS_TABSTOP | style);
    // Range 0 to 100 with a page of 20. The thumb's furthest position is 100 - 20 + 1 = 81, so 80
    // lies almost at the end.
    SCROLLINFO info{sizeof(SCROLLINFO), SIF_ALL, 0, 100, 20, position, 0};
    bar.SetScrollInfo(&info);
}

// fieldStyle goes to both controls, so it must be a window style that means the same for each,
// such as WS_DISABLED.
void AddSpin(Page& page, LPCTSTR label, DWORD style, DWORD fieldStyle = 0) {
    page.Label(label, 60);
    auto& field = page.Add<CEdit>(nullptr, 80, 23, WS_TABSTOP | WS_BORDER | ES_NUMBER | fieldStyle);
    // Needs no size of its own, as the alignment style makes it fit itself to its field.
    auto& spin = page.Add<CSpinButtonCtrl>(nullptr, 0, 0, UDS_SETBUDDYINT | UDS_ARROWKEYS | style | fieldStyle);
    spin.SetBuddy(&field);
    spin.SetRange32(0, 5000);
    // Comes after SetBuddy, because UDS_SETBUDDYINT writes the position into the buddy, which was
    // created without text. It also follows the range, which would otherwise limit 1250.
    spin.SetPos32(1250);
}

void AddSlider(Page& page, DWORD style) {
    const bool isUpright = (style & TBS_VERT) != 0;
    auto& slider =
        page.Add<CSliderCtrl>(nullptr, isUpright ? 32 : 180, isUpright ? 110 : 32, WS_TABSTOP | TBS_AUTOTICKS | style);
    slider.SetRange(0, 10);
    slider.SetPos(3);
    // A selection range exists only with this style; it marks 2 to 7 on the scale, apart from the
    // thumb at 3.
    if (style & TBS_ENABLESELRANGE) {
        slider.SetSelection(2, 7);
    }
}

const ShownPage ranges(u"Standard controls", u"Numbers and progress", [](Page& page) {
    page.Heading(u"Progress bars");
    for (const int position : {0, 1, 35, 100}) {
        AddProgress(page, position);
    }
    AddProgress(page, 60, PBS_VERTICAL);
    page.NextRow();
    // A marquee has no position, so AddProgress is not used; the bar moves every 30 ms.
    page.Add<CProgressCtrl>(nullptr, 310, 18, PBS_MARQUEE).SetMarquee(TRUE, 30);

    page.Heading(u"Up-down controls");
    AddSpin(page, u"&Right:", UDS_ALIGNRIGHT);
    AddSpin(page, u"&Left:", UDS_ALIGNLEFT);
    AddSpin(page, u"&Across:", UDS_ALIGNRIGHT | UDS_HORZ);
    AddSpin(page, u"Disabled:", UDS_ALIGNRIGHT, WS_DISABLED);

    page.Heading(u"Track bars");
    AddSlider(page, TBS_BOTTOM);
    AddSlider(page, TBS_TOP);
    AddSlider(page, TBS_BOTH);
    AddSlider(page, WS_DISABLED);
    page.NextRow();
    AddSlider(page, TBS_NOTICKS);
    AddSlider(page, TBS_ENABLESELRANGE);
    AddSlider(page, TBS_VERT);
    AddSlider(page, TBS_VERT | TBS_LEFT);
    AddSlider(page, TBS_VERT | TBS_BOTH);
    AddSlider(page, TBS_VERT | WS_DISABLED);

    page.Heading(u"Scroll bars");
    AddScrollBar(page, SBS_HORZ, 0);
    AddScrollBar(page, SBS_HORZ, 40);
    AddScrollBar(page, SBS_HORZ | WS_DISABLED, 40);
    AddScrollBar(page, SBS_VERT, 0);
    AddScrollBar(page, SBS_VERT, 80);
    AddScrollBar(page, SBS_VERT | WS_DISABLED, 40);
});

}  // namespace

}  // namespace gallery
