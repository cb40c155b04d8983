/*
 * Shows the library's combo boxes on one page, first drawn through the look, then by the system,
 * and last with a list that is always open. AddRows makes the same states for both ways of
 * drawing, so that they can be compared.
 */
#include "uilib/controls/edits/ComboBox.h"

#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Library.h"

namespace gallery {

namespace {

CZavuComboBox& AddCombo(Page& page, bool isThemed, DWORD style, int chosen = 1) {
    // For a combo box with a drop-down list the height includes the open list, not just the closed
    // field.
    constexpr int kOpenHeight = 90;
    auto& combo = page.Add<CZavuComboBox>(nullptr, 150, kOpenHeight, WS_TABSTOP | WS_VSCROLL | CBS_AUTOHSCROLL | style);
    for (const LPCTSTR text : {u"Customers", u"Orders", u"Order details and all their notes", u"Products"}) {
        combo.AddString(text);
    }
    combo.SetCurSel(chosen);
    combo.SendMessage(ROVA_ONSETCONTROLVMMODE, isThemed);
    return combo;
}

void AddRows(Page& page, bool isThemed) {
    for (const DWORD kind : {CBS_DROPDOWNLIST, CBS_DROPDOWN}) {
        AddCombo(page, isThemed, kind);
        AddCombo(page, isThemed, kind, 2);
        AddCombo(page, isThemed, kind | WS_DISABLED);
        // With -1 nothing is chosen, which leaves the field empty for the prompt.
        AddCombo(page, isThemed, kind, -1).SetPrompt(u"Any table");
        AddCombo(page, isThemed, kind).SetErrorText(u"No longer there", Red());
        page.NextRow();
    }
}

const ShownPage comboBoxes(kLibrary, u"Library combo boxes", [](Page& page) {
    page.Heading(u"Drawn through the look");
    AddRows(page, true);
    page.Heading(u"As the system does, but for prompts and errors");
    AddRows(page, false);
    page.Heading(u"With an open list");
    AddCombo(page, true, CBS_SIMPLE);
});

}  // namespace

}  // namespace gallery
