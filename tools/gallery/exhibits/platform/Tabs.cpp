/*
 * Fills a page with tab controls that vary in number of tabs, rows, pictures and state. AddTabs
 * inserts the first titles of a fixed list, so count may be 6 at most.
 */
#include "platform/app/controls/TabCtrl.h"

#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"
#include "tools/gallery/res/resource.h"

namespace gallery {

namespace {

CTabCtrl& AddTabs(Page& page, DWORD style, int count, CImageList* images = nullptr) {
    auto& tabs = page.Add<CTabCtrl>(nullptr, 380, 120, WS_TABSTOP | style);
    tabs.SetImageList(images);
    constexpr LPCTSTR kTitles[] = {u"General", u"Tables",  u"Views, procedures and functions",
                                   u"Rights",  u"History", u"Advanced"};
    for (int index = 0; index < count; ++index) {
        // Two tabs use pictures 7 and 14; -1 stands for none.
        tabs.InsertItem(index, kTitles[index], images ? 7 * (index + 1) : -1);
    }
    // Selects the second tab; an empty control has none to select.
    tabs.SetCurSel(1);
    return tabs;
}

const ShownPage tabs(u"Standard controls", u"Tabs", [](Page& page) {
    constexpr int kImageSize = 16;
    // Must outlive this function, as the tabs keep drawing from it.
    auto& images = page.Own<CImageList>();
    images.Create(IDB_TREE, kImageSize, 0, RGB(255, 0, 255));

    page.Heading(u"One row; more tabs than room");
    AddTabs(page, 0, 3);
    AddTabs(page, 0, 6);
    page.Heading(u"Several rows; with pictures");
    AddTabs(page, TCS_MULTILINE, 6);
    AddTabs(page, 0, 2, &images);
    page.Heading(u"Disabled; empty");
    AddTabs(page, WS_DISABLED, 3);
    AddTabs(page, 0, 0);
});

}  // namespace

}  // namespace gallery
