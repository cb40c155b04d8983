/*
 * Fills a page with list boxes: kinds of selection first, then states and scrolling, then owner
 * drawing and tab stops. AddList puts the first names of kNames into a plain list and returns it
 * for selecting. ColorList paints its own rows, from the string and the colour stored with each
 * item.
 */
#include "platform/app/controls/ListBox.h"

#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"

namespace gallery {

namespace {

constexpr LPCTSTR kNames[] = {
    u"Customers", u"Employees", u"Invoices", u"Orders",    u"Order details and all their notes",
    u"Products",  u"Regions",   u"Shippers", u"Suppliers", u"Territories",
    u"Units",     u"Warehouses"};

// count must not exceed the 12 entries of kNames, which are read without a check; 0 gives an empty
// list.
CListBox& AddList(Page& page, DWORD style, int count = std::size(kNames)) {
    auto& list = page.Add<CListBox>(nullptr, 180, 130, WS_TABSTOP | WS_BORDER | LBS_NOTIFY | style);
    for (int index = 0; index < count; ++index) {
        list.AddString(kNames[index]);
    }
    return list;
}

/// Draws a square of the item's colour and its name.
class ColorList : public CListBox {
    void DrawItem(LPDRAWITEMSTRUCT item) override {
        CDC* const dc = CDC::FromHandle(item->hDC);
        CRect place(item->rcItem);
        const bool isSelected = (item->itemState & ODS_SELECTED) != 0;
        // Fills the whole row in both states, which also wipes the marks left by the state before.
        dc->FillSolidRect(place, ::GetSysColor(isSelected ? COLOR_HIGHLIGHT : COLOR_WINDOW));
        CRect square = place;
        // At a scale of one, a row 20 high gives a square from 2 to 18 after the deflating, and
        // the text starts at 22.
        square.right = square.left + square.Height();
        square.DeflateRect(Page::Scaled(2), Page::Scaled(2));
        dc->FillSolidRect(square, static_cast<COLORREF>(item->itemData));
        place.left = square.right + Page::Scaled(4);
        CString text;
        // The text can be read back because the list has LBS_HASSTRINGS; an owner-drawn list
        // without it keeps no strings.
        GetText(static_cast<int>(item->itemID), text);
        dc->SetTextColor(::GetSysColor(isSelected ? COLOR_HIGHLIGHTTEXT : COLOR_WINDOWTEXT));
        dc->SetBkMode(TRANSPARENT);
        dc->DrawText(text, place, DT_SINGLELINE | DT_VCENTER);
        if (item->itemState & ODS_FOCUS) {
            // Uses the item's full rectangle, as place has been narrowed to the text.
            dc->DrawFocusRect(&item->rcItem);
        }
    }
};

const ShownPage lists(u"Standard controls", u"List boxes", [](Page& page) {
    page.Heading(u"One choice, several, any");
    AddList(page, WS_VSCROLL).SetCurSel(2);
    auto& several = AddList(page, WS_VSCROLL | LBS_MULTIPLESEL);
    // SetCurSel serves only lists with a single selection, so this one selects item by item.
    several.SetSel(1);
    several.SetSel(3);
    // Both ends count: Invoices, Orders and the long name are selected.
    AddList(page, WS_VSCROLL | LBS_EXTENDEDSEL).SelItemRange(TRUE, 2, 4);
    AddList(page, WS_VSCROLL | LBS_NOSEL);

    page.Heading(u"Disabled, few items, empty, scrolled to the side");
    AddList(page, WS_VSCROLL | WS_DISABLED).SetCurSel(2);
    // Three names fit without scrolling; the style keeps the scroll bar visible but disabled.
    AddList(page, WS_VSCROLL | LBS_DISABLENOSCROLL, 3);
    AddList(page, WS_VSCROLL, 0);
    // A list box does not measure its texts, so the width to scroll over has to be given. It
    // exceeds the box's 180, or no bar would appear.
    AddList(page, WS_VSCROLL | WS_HSCROLL).SetHorizontalExtent(Page::Scaled(300));

    page.Heading(u"Drawn by the program, and with tab stops");
    auto& colors = page.Add<ColorList>(nullptr, 180, 100, WS_TABSTOP | WS_BORDER | LBS_OWNERDRAWFIXED | LBS_HASSTRINGS);
    for (const auto& [name, color] : {std::pair(u"Red", RGB(200, 40, 40)), std::pair(u"Green", RGB(40, 150, 60)),
                                      std::pair(u"Blue", RGB(40, 80, 200))}) {
        // The colour goes to the index that AddString returns, which DrawItem later finds in
        // itemData.
        colors.SetItemData(colors.AddString(name), color);
    }
    colors.SetCurSel(1);
    auto& columns = page.Add<CListBox>(nullptr, 180, 100, WS_TABSTOP | WS_BORDER | LBS_USETABSTOPS);
    // Tab stops are measured in dialog units and not in pixels, so this is not passed through
    // Page::Scaled.
    int typeColumn = 48;
    columns.SetTabStops(1, &typeColumn);
    columns.AddString(u"Id\tint");
    columns.AddString(u"Customer\tnvarchar(100)");
    columns.AddString(u"Placed\tdatetime");
});

}  // namespace

}  // namespace gallery
