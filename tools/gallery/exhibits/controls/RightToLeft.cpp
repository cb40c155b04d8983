/*
 * Shows one set of library controls twice, first from left to right and then mirrored with Hebrew
 * texts. The same function builds both halves, and its flag chooses nothing but the texts and the
 * extended layout style, so any other difference between the halves comes from how the controls
 * draw themselves.
 */
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Hebrew.h"
#include "tools/gallery/Library.h"
#include "uilib/controls/buttons/Button.h"
#include "uilib/controls/edits/ComboBox.h"
#include "uilib/controls/labels/Static.h"
#include "uilib/controls/ranges/ProgressCtrl.h"
#include "uilib/controls/ranges/ScrollBar.h"
#include "uilib/controls/ranges/SliderCtrl.h"
#include "uilib/controls/ranges/SpinButtonCtrl.h"

namespace gallery {

namespace {

void AddControls(Page& page, bool isMirrored) {
    const auto say = [isMirrored](LPCTSTR text) { return isMirrored ? InHebrew(text) : CString(text); };
    // Returns the control by reference, which lets callers go on with SetCheck() or SetPos() on
    // it. The style is changed after creation, so the frame has to be worked out anew with
    // SWP_FRAMECHANGED and the client area drawn again with Invalidate().
    const auto turned = [isMirrored](auto& control) -> auto& {
        control.ModifyStyleEx(0, isMirrored ? WS_EX_LAYOUTRTL : 0, SWP_FRAMECHANGED);
        control.Invalidate();
        return control;
    };
    turned(AddThemed<CZavuStatic>(page, say(u"A label"), 150, 24, 0));
    turned(AddThemed<CZavuButton>(page, say(u"Check box"), 150, 24, WS_TABSTOP | BS_AUTOCHECKBOX))
        .SetCheck(BST_CHECKED);
    turned(AddThemed<CZavuButton>(page, say(u"Radio button"), 150, 24, WS_TABSTOP | BS_AUTORADIOBUTTON));
    turned(AddThemed<CZavuButton>(page, say(u"Button"), 150, 24));
    page.NextRow();
    turned(AddThemed<CZavuEdit>(page, say(u"Text"), 150, 24, WS_TABSTOP | WS_BORDER)).EnableFolderBrowseButton();
    for (const DWORD style : {WS_TABSTOP, WS_DISABLED}) {
        auto& list = turned(AddThemed<CZavuComboBox>(page, nullptr, 150, 24, style | CBS_DROPDOWNLIST));
        // AddString() returns the index of the new entry, 0 in this empty list, and that entry is
        // selected at once. Without a selection a list of this style would show no text.
        list.SetCurSel(list.AddString(say(u"Chosen")));
    }
    turned(AddThemed<CZavuSpinButtonCtrl>(page, nullptr, 40, 24, UDS_HORZ));
    page.NextRow();
    turned(AddThemed<CZavuSliderCtrl>(page, nullptr, 150, 24)).SetPos(20);
    turned(AddThemed<CZavuProgressCtrl>(page, nullptr, 150, 18, 0)).SetPos(20);
    auto& bar = turned(AddThemed<CZavuScrollBar>(page, nullptr, 150, 18, SBS_HORZ));
    bar.SetVisualStyle(CZavuScrollBar::StyleColors);
    // A scroll bar control starts with an empty range, so the range has to come before the
    // position, or 20 would be cut down to 0.
    bar.SetScrollRange(0, 100);
    bar.SetScrollPos(20);
}

const ShownPage rightToLeft(kLibrary, u"Library controls from right to left", [](Page& page) {
    page.Heading(u"From left to right");
    AddControls(page, false);
    page.Heading(u"From right to left");
    AddControls(page, true);
});

}  // namespace

}  // namespace gallery
