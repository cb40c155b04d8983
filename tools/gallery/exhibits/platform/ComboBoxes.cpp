/*
 * Shows the standard combo box closed, disabled, with a hint and with an open list, all filled by
 * AddCombo with the same ten texts.
 */
#include "platform/app/controls/ComboBox.h"

#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"

namespace gallery {

namespace {

// For a drop-down combo box the height covers the opened list too, not just the closed field.
constexpr int kOpenHeight = 160;

CComboBox& AddCombo(Page& page, DWORD style, int height = kOpenHeight) {
    auto& combo = page.Add<CComboBox>(nullptr, 160, height, WS_TABSTOP | WS_VSCROLL | CBS_AUTOHSCROLL | style);
    for (const LPCTSTR text : {u"Customers", u"Employees", u"Invoices", u"Orders", u"Order details and all their notes",
                               u"Products", u"Regions", u"Shippers", u"Suppliers", u"Territories"}) {
        combo.AddString(text);
    }
    // Without CBS_SORT the texts keep their order, so 3 is "Orders" and 4 the long one.
    combo.SetCurSel(3);
    return combo;
}

const ShownPage comboBoxes(u"Standard controls", u"Combo boxes", [](Page& page) {
    page.Heading(u"Closed");
    page.Label(u"&Choose:", 70);
    AddCombo(page, CBS_DROPDOWNLIST);
    page.Label(u"&Type:", 70);
    AddCombo(page, CBS_DROPDOWN);
    page.Label(u"&Long:", 70);
    AddCombo(page, CBS_DROPDOWNLIST).SetCurSel(4);
    page.NextRow();

    page.Heading(u"Disabled, and with a hint");
    page.Label(u"Choose:", 70);
    AddCombo(page, CBS_DROPDOWNLIST | WS_DISABLED);
    page.Label(u"Type:", 70);
    AddCombo(page, CBS_DROPDOWN | WS_DISABLED);
    page.Label(u"&Hint:", 70);
    auto& hint = AddCombo(page, CBS_DROPDOWN);
    // The hint shows only while the field is empty, so the selection is removed first.
    hint.SetCurSel(-1);
    hint.SetCueBanner(u"Any table");

    page.Heading(u"With an open list");
    AddCombo(page, CBS_SIMPLE, 130);
    AddCombo(page, CBS_SIMPLE | WS_DISABLED, 130);
});

}  // namespace

}  // namespace gallery
