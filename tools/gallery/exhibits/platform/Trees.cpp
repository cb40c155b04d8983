/*
 * Shows the same tree in several styles. The page's lambda loads one image list and calls AddTree
 * six times; each call inserts the same items, so the trees differ only in style, pictures and
 * ticks.
 */
#include "platform/app/controls/TreeCtrl.h"

#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"
#include "tools/gallery/res/resource.h"

namespace gallery {

namespace {

CTreeCtrl& AddTree(Page& page, DWORD style, CImageList* images = nullptr) {
    auto& tree = page.Add<CTreeCtrl>(nullptr, 256, 190, WS_TABSTOP | WS_BORDER | style);
    if (images) {
        tree.SetImageList(images, TVSIL_NORMAL);
    }
    const HTREEITEM server = tree.InsertItem(u"Orders.bak", 0, 0);
    const HTREEITEM tables = tree.InsertItem(u"Tables", 4, 4, server);
    for (const LPCTSTR name : {u"Customers", u"Employees", u"Order details with a very long name indeed", u"Orders"}) {
        // Only "Employees" starts with E, so it alone is ticked, and only where the style has
        // check boxes.
        tree.SetCheck(tree.InsertItem(name, 7, 7, tables), (style & TVS_CHECKBOXES) && name[0] == u'E');
    }
    const HTREEITEM views = tree.InsertItem(u"Views", 9, 9, server);
    tree.InsertItem(u"Sales by year", 14, 14, views);
    // The last argument is the mask: just this bit of the state changes.
    tree.SetItemState(tree.InsertItem(u"Bold", 21, 21, server), TVIS_BOLD, TVIS_BOLD);
    tree.SetItemState(tree.InsertItem(u"Cut", 24, 24, server), TVIS_CUT, TVIS_CUT);
    for (int index = 1; index <= 6; ++index) {
        CString name;
        name.Format(u"Backup %d", index);
        tree.InsertItem(name, 0, 0);
    }
    // An item can be expanded only once it has children, so this follows the insertions.
    tree.Expand(server, TVE_EXPAND);
    tree.Expand(tables, TVE_EXPAND);
    tree.SelectItem(tables);
    return tree;
}

const ShownPage trees(u"Standard controls", u"Trees", [](Page& page) {
    constexpr DWORD kUsual = TVS_HASBUTTONS | TVS_HASLINES | TVS_LINESATROOT | TVS_SHOWSELALWAYS;
    constexpr int kImageSize = 16;
    // A tree only borrows its image list, so the page owns the list beyond the end of this lambda.
    auto& images = page.Own<CImageList>();
    // Pixels of the last colour become transparent.
    images.Create(IDB_TREE, kImageSize, 0, RGB(255, 0, 255));

    page.Heading(u"Lines and buttons; pictures; check boxes");
    AddTree(page, kUsual);
    AddTree(page, kUsual, &images);
    AddTree(page, kUsual | TVS_CHECKBOXES, &images);
    page.Heading(u"Without lines; whole rows; disabled");
    AddTree(page, TVS_HASBUTTONS | TVS_LINESATROOT);
    AddTree(page, TVS_HASBUTTONS | TVS_FULLROWSELECT | TVS_SHOWSELALWAYS, &images);
    AddTree(page, kUsual | TVS_CHECKBOXES | WS_DISABLED, &images);
});

}  // namespace

}  // namespace gallery
