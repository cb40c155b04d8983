/*
 * Fills a page with report lists that differ in styles, pictures and number of rows. AddList
 * creates the control, its four columns and its rows from a formula, and returns it so that the
 * caller can set more, such as a check mark.
 */
#include "platform/app/controls/ListCtrl.h"

#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"
#include "tools/gallery/res/resource.h"

namespace gallery {

namespace {

CListCtrl& AddList(Page& page, DWORD style, DWORD exStyle, int rows, CImageList* images = nullptr) {
    auto& list = page.Add<CListCtrl>(nullptr, 385, 170, WS_TABSTOP | WS_BORDER | LVS_REPORT | style);
    list.SetExtendedStyle(exStyle);
    if (images) {
        list.SetImageList(images, LVSIL_SMALL);
    }
    list.InsertColumn(0, u"Name", LVCFMT_LEFT, Page::Scaled(130));
    list.InsertColumn(1, u"Rows", LVCFMT_RIGHT, Page::Scaled(70));
    list.InsertColumn(2, u"Changed", LVCFMT_CENTER, Page::Scaled(110));
    list.InsertColumn(3, u"A title that is too long", LVCFMT_LEFT, Page::Scaled(100));
    for (int row = 0; row < rows; ++row) {
        CString text;
        text.Format(row % 4 == 2 ? u"Order details of the year %d" : u"Table %d", row + 1);
        // Row 6 shows picture 7 * 2 = 14, so the strip must reach up to picture 21; -1 stands for
        // no picture.
        list.InsertItem(row, text, images ? 7 * (row % 4) : -1);
        // The largest list ends at 499 * 499 * 137 = 34113137, well within an int.
        text.Format(u"%d", row * row * 137);
        list.SetItemText(row, 1, text);
        list.SetItemText(row, 2, u"2024-12-24");
        list.SetItemText(row, 3, row % 2 ? u"short" : u"a text that does not fit in");
    }
    // An empty list has no row to select.
    if (rows > 0) {
        list.SetItemState(1, LVIS_SELECTED | LVIS_FOCUSED, LVIS_SELECTED | LVIS_FOCUSED);
    }
    return list;
}

const ShownPage listViews(u"Standard controls", u"List views", [](Page& page) {
    constexpr int kImageSize = 16;
    // The list goes on drawing from these images after this function returns, so they cannot be a
    // local object.
    auto& images = page.Own<CImageList>();
    images.Create(IDB_TREE, kImageSize, 0, RGB(255, 0, 255));

    page.Heading(u"Whole rows with lines; first column only, with pictures");
    AddList(page, LVS_SHOWSELALWAYS, LVS_EX_FULLROWSELECT | LVS_EX_GRIDLINES, 500);
    AddList(page, LVS_SHOWSELALWAYS | LVS_SINGLESEL, 0, 30, &images);
    page.Heading(u"Check boxes, few rows; disabled");
    // SetCheck needs the check box style, which AddList has set by then; index 2 is the third row.
    AddList(page, LVS_SHOWSELALWAYS, LVS_EX_FULLROWSELECT | LVS_EX_CHECKBOXES, 4).SetCheck(2);
    AddList(page, WS_DISABLED | LVS_SHOWSELALWAYS, LVS_EX_FULLROWSELECT | LVS_EX_GRIDLINES, 30);
    page.Heading(u"Empty; without a header");
    AddList(page, 0, LVS_EX_GRIDLINES, 0);
    AddList(page, LVS_NOCOLUMNHEADER, LVS_EX_FULLROWSELECT, 30);
});

}  // namespace

}  // namespace gallery
