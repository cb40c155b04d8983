/*
 * Fills one page with list boxes, check lists, an editable list, a sorted list, a tree and menu
 * buttons. Small subclasses switch on the look or answer the questions of the library, such as how
 * two rows compare. Image lists and menus belong to the page, since the controls go on using them
 * after the functions here have returned. Some lists also register an invariant, a condition that
 * has to hold whatever is done to the control.
 */
#include <algorithm>

#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Library.h"
#include "uilib/controls/buttons/MenuButton.h"
#include "uilib/controls/lists/CheckListBox.h"
#include "uilib/controls/lists/EditListBox.h"
#include "uilib/controls/lists/ExCheckList.h"
#include "uilib/controls/lists/TreeCtrl.h"
#include "uilib/controls/res/resource.h"
#include "uilib/foundation/LocalResource.h"

namespace gallery {

namespace {

constexpr DWORD kBox = WS_TABSTOP | WS_BORDER | WS_VSCROLL | LBS_NOTIFY | LBS_NOINTEGRALHEIGHT;
constexpr LPCTSTR kTables[] = {u"Customers", u"Employees", u"Orders", u"Order details", u"Products", u"Regions"};

template <class Box>
class Themed : public Box {
public:
    // Set in the constructor, before the control has a window. `this->` is needed because the base
    // depends on the template argument.
    Themed() { this->m_bLookStyle = TRUE; }
};

class PinnedList : public Themed<CZavuListBox> {
    void OnClickPin(int index) override { SetItemPinned(index, !IsItemPinned(index)); }
};

class DescribedList : public Themed<CZavuCheckListBox> {
public:
    DescribedList() {
        m_bShowDescriptions = TRUE;
        m_nDescriptionLines = 1;
    }
};

class SortedList : public Themed<CZavuListCtrl> {
    // The values compared are the item data, which are indexes into kTables, and not positions in
    // the list, which change with sorting. Row counts stay below 500, so their difference cannot
    // overflow.
    int CompareRows(LPARAM first, LPARAM second, int column) override {
        return column == 0 ? CString(kTables[first]).Compare(kTables[second]) : RowsOf(first) - RowsOf(second);
    }
    COLORREF GetCellTextColor(int row, int column) override {
        // The position is turned into the index of the table first, so the red moves along with
        // its row when the list is sorted.
        const bool isEmpty = column == 1 && RowsOf(static_cast<LPARAM>(GetItemData(row))) == 0;
        return isEmpty ? Red() : CZavuListCtrl::GetCellTextColor(row, column);
    }

public:
    // Made up, but the same each time and different for each of the six tables. Table 0 gives 3 *
    // 131 = 393, table 1 gives 524 % 500 = 24, and table 3 gives 0, which is the one shown in red.
    static int RowsOf(LPARAM table) { return static_cast<int>((table + 3) % 6 * 131 % 500); }
};

CImageList& SmallImages(Page& page) {
    const int size = Page::Scaled(16);
    auto& images = page.Own<CImageList>();
    images.Create(size, size, ILC_COLOR32, 0, 1);
    // The order gives the image numbers used by the list: 0 is the file, 1 the folder.
    for (const UINT id : {IDI_ZAVU_FILE, IDI_ZAVU_FOLDER}) {
        const auto icon = static_cast<HICON>(::LoadImage(ZavuModule(), MAKEINTRESOURCE(id), IMAGE_ICON, size, size, 0));
        // The image list keeps a copy, so the icon, loaded without LR_SHARED, has to be destroyed
        // afterwards.
        images.Add(icon);
        ::DestroyIcon(icon);
    }
    return images;
}

void AddListBoxes(Page& page) {
    auto& recent = page.Add<PinnedList>(u"Recent", 250, 190, kBox | LBS_OWNERDRAWVARIABLE);
    recent.SetImageList(SmallImages(page), 2);
    recent.ShowPins();
    recent.AddGroupCaption(u"Backups");
    for (const LPCTSTR name : {u"Shop.bak", u"Warehouse.bak", u"Payroll (locked).bak"}) {
        recent.SetItemImage(recent.AddString(name), 0);
    }
    recent.AddSeparatorRow();
    recent.SetItemImage(recent.AddString(u"Last year"), 1);
    // The caption is row 0, so the pin goes to Shop.bak in row 1, the selection to row 2, and the
    // locked backup in row 3 is disabled.
    recent.SetItemPinned(1);
    recent.EnableItem(3, FALSE);
    recent.SetCurSel(2);
    Invariant(recent, "no caption is selected", [&recent] { return !recent.IsCaptionItem(recent.GetCurSel()); });

    auto& checks = page.Add<Themed<CZavuCheckListBox>>(u"Tables", 170, 190, kBox | LBS_EXTENDEDSEL);
    // Three states are needed, as the rows below take the values 0, 1 and 2 in turn.
    checks.m_nCheckKind = BS_AUTO3STATE;
    for (const LPCTSTR table : kTables) {
        checks.SetCheck(checks.AddString(table), checks.GetCount() % 3);
    }
    checks.EnableItem(4, FALSE);
    // The check is read once, when the invariant is registered, and kept in the lambda to compare
    // with later.
    Invariant(checks, "a disabled row keeps its check",
              [&checks, check = checks.GetCheck(4)] { return checks.GetCheck(4) == check; });

    auto& described = page.Add<DescribedList>(u"Options", 200, 190, kBox);
    described.SetRowDescription(described.AddString(u"Keys"), u"Primary and unique ones");
    described.SetRowDescription(described.AddString(u"Identity"), u"Keeps the counters");
    described.SetCheck(0, 1);

    auto& bars = page.Add<CZavuExCheckList>(u"Bars", 140, 190, kBox);
    for (const LPCTSTR bar : {u"Menu bar (fixed)", u"Standard", u"Format"}) {
        bars.SetCheck(bars.AddString(bar), 1);
    }
    // Comes after the check was set, so the row is fixed in its checked state.
    bars.SetItemCheckable(0, FALSE);
    Invariant(bars, "a fixed check stays", [&bars] { return bars.GetCheck(0) == 1; });
}

void AddViews(Page& page) {
    auto& servers = page.Add<Themed<CZavuEditListBox>>(u"Servers", 250, 190);
    servers.m_bEditorBrowse = TRUE;
    servers.CreateStandardButtons();
    for (const LPCTSTR name : {u"sql01", u"sql02\\reports", u"standby"}) {
        servers.AddItem(name);
    }
    Invariant(servers, "only a row that is being typed is empty", [&servers] {
        int empty = 0;
        for (int row = 0; row < servers.GetCount(); ++row) {
            empty += servers.GetItemText(row).IsEmpty();
        }
        // A new row is empty until its text has been entered. So one empty row is allowed while
        // the list has an edit control open, and none otherwise.
        return empty <= (::SendMessage(servers.GetListHwnd(), LVM_GETEDITCONTROL, 0, 0) ? 1 : 0);
    });

    auto& sorted = page.Add<SortedList>(u"Sizes", 270, 190, WS_TABSTOP | WS_BORDER | LVS_REPORT | LVS_SHOWSELALWAYS);
    sorted.m_bTintSortedColumn = TRUE;
    sorted.InsertColumn(0, u"Table", LVCFMT_LEFT, Page::Scaled(140));
    sorted.InsertColumn(1, u"Rows", LVCFMT_RIGHT, Page::Scaled(90));
    for (int row = 0; row < std::ssize(kTables); ++row) {
        CString count;
        count.Format(u"%d", SortedList::RowsOf(row));
        // The index of the table goes into the item data here, before SortByColumn below, because
        // comparing and colouring rely on it.
        sorted.SetItemData(sorted.InsertItem(row, kTables[row]), static_cast<DWORD_PTR>(row));
        sorted.SetItemText(row, 1, count);
    }
    sorted.SortByColumn(1, FALSE);

    auto& tree = page.Add<Themed<CZavuTreeCtrl>>(
        u"Objects", 248, 190,
        WS_TABSTOP | WS_BORDER | TVS_HASBUTTONS | TVS_HASLINES | TVS_LINESATROOT | TVS_SHOWSELALWAYS);
    const HTREEITEM root = tree.InsertItem(u"Tables");
    for (const LPCTSTR table : kTables) {
        // Selecting a child opens its parent, so the branch is shown expanded, with the last table
        // selected.
        tree.SelectItem(tree.InsertItem(table, root));
    }
}

void AddMenuButtons(Page& page) {
    // Owned by the page and shared by all the buttons, which are only given its handle.
    auto& menu = page.Own<CMenu>();
    menu.CreatePopupMenu();
    menu.AppendMenu(MF_STRING, 1, u"As &scripts");
    menu.AppendMenu(MF_STRING, 2, u"To a se&rver");
    const auto add = [&](LPCTSTR text, DWORD style = WS_TABSTOP) -> CZavuMenuButton& {
        auto& button = AddThemed<CZavuMenuButton>(page, text, 130, 26, style);
        button.m_hDropMenu = menu;
        return button;
    };
    add(u"Save").m_bKeepPressed = TRUE;
    add(u"Split").m_bSplitButton = TRUE;
    add(u"To the right").m_bMenuToRight = TRUE;
    add(u"Disabled", WS_DISABLED);
}

const ShownPage lists(kLibrary, u"Library lists", [](Page& page) {
    page.Heading(u"Captions, pictures and pins; checks; descriptions");
    AddListBoxes(page);
    page.Heading(u"To edit, to sort, and a tree");
    AddViews(page);
    page.Heading(u"Menu buttons");
    AddMenuButtons(page);
});

}  // namespace

}  // namespace gallery
