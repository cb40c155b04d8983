/*
 * Shows the library's tab window in each of its styles, once with tabs above and once with tabs
 * below and further options. A Book is the parent of one tab window and owns the sheets in it.
 * Fill creates the tab window and adds sheets up to a count, and the same AddSheet answers the tab
 * window's request for a new tab. A Sheet that is told to close has its parent remove its tab.
 */
#include <deque>

#include "platform/app/controls/Edit.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Hebrew.h"
#include "tools/gallery/Library.h"
#include "tools/gallery/res/resource.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/tabs/TabWnd.h"

namespace gallery {

namespace {

/// Takes its tab along when it is closed.
class Sheet : public CEdit {
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        // WM_CLOSE is not passed on: by default it would destroy the window without regard to its
        // tab.
        if (message != WM_CLOSE) {
            return CEdit::WindowProc(message, wParam, lParam);
        }
        // The cast is unchecked, so a Sheet must be a direct child of a tab window, as AddSheet
        // makes it.
        auto* const tabs = static_cast<CZavuTabWnd*>(GetParent());
        return tabs->RemoveTab(tabs->GetTabFromHwnd(m_hWnd));
    }
};

/// A tab window in a parent that makes its new tabs.
class Book : public CWnd {
public:
    // Closes the windows while tabs_ and sheets_ still exist.
    ~Book() override { DestroyWindow(); }
    BOOL Create(DWORD style, const CRect& place, CWnd* parent, UINT id) {
        // WS_EX_CONTROLPARENT lets the Tab key reach the windows inside.
        return CreateEx(WS_EX_CONTROLPARENT, AfxRegisterWndClass(0), nullptr, style, place, parent, id);
    }
    CZavuTabWnd& Fill(int style, int location, int count, CImageList* images) {
        CRect client;
        GetClientRect(&client);
        // Set before the first AddSheet, which gives the sheets a scroll bar of their own
        // accordingly.
        hasScrollBar_ = style == CZavuTabWnd::StyleFlatSharedScrollBar;
        tabs_.Create(style, client, this, 1, location, TRUE);
        tabs_.ModifyStyleEx(0, WS_EX_CONTROLPARENT);
        tabs_.SetImageList(images ? images->m_hImageList : nullptr);
        tabs_.EnableInPlaceEdit(TRUE);
        while (tabs_.GetTabCount() < count) {
            AddSheet();
        }
        Invariant(tabs_, "one visible tab is active, and only its window is shown", [this] { return IsSound(); });
        return tabs_;
    }

private:
    void AddSheet() {
        constexpr LPCTSTR kLabels[] = {u"Tables",    u"Views", u"Stored procedures", u"Rules & defaults", u"Triggers",
                                       u"Functions", u"Keys"};
        // Closed sheets stay in the deque, so numbers and window ids are not used twice. After
        // seven sheets the next has id 107 and, by 7 % 7 = 0, the first label again.
        const int number = static_cast<int>(sheets_.size());
        const LPCTSTR label = kLabels[number % std::size(kLabels)];
        Sheet& sheet = sheets_.emplace_back();
        sheet.Create(WS_CHILD | WS_TABSTOP | (hasScrollBar_ ? WS_HSCROLL : 0) | ES_MULTILINE, CRect(), &tabs_,
                     100 + number);
        sheet.SetFont(&GlobalData().fontRegular);
        sheet.SetWindowText(
            TextFor(*GetParent(), label) + u": " +
            TextFor(*GetParent(), u"Ctrl+PgDn goes on to the next tab, and a double click renames a flat one."));
        // Without this the ampersand in "Rules & defaults" would be taken for a shortcut mark.
        tabs_.SetDrawNoPrefix(TRUE, FALSE);
        // The images go 7, 14, 21 and round again; -1 means none.
        tabs_.AddTab(&sheet, TextFor(*GetParent(), label), tabs_.GetImageList() ? 7 * (number % 3 + 1) : -1);
    }
    bool IsSound() const {
        for (int tab = 0; tab < tabs_.GetTabCount(); ++tab) {
            const CWnd* const window = tabs_.GetTabWnd(tab);
            // Tabs without a window are passed over. For the others, being visible and being
            // active must coincide, and some tab must be active.
            if (window && (tabs_.GetActiveTab() < 0 ||
                           ((window->GetStyle() & WS_VISIBLE) != 0) != (tab == tabs_.GetActiveTab()))) {
                return false;
            }
        }
        return true;
    }
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        // Adds a sheet and makes it active at once; being new, it is the last tab.
        if (message != ROVA_NEW_TAB) {
            return CWnd::WindowProc(message, wParam, lParam);
        }
        AddSheet();
        return tabs_.SetActiveTab(tabs_.GetTabCount() - 1);
    }

    CZavuTabWnd tabs_;
    // A deque, because the tab window keeps pointers to the sheets while more are added.
    std::deque<Sheet> sheets_;
    bool hasScrollBar_ = false;
};

void ShowStyles(Page& page) {
    // Owned by the page, because the tab windows get only its handle.
    auto& images = page.Own<CImageList>();
    images.Create(IDB_TREE, 16, 0, RGB(255, 0, 255));
    for (int style = CZavuTabWnd::Style3D; style <= CZavuTabWnd::StyleLabelOnly; ++style) {
        const int height = style == CZavuTabWnd::StyleLabelOnly ? 76 : 60;
        page.Add<Book>(nullptr, 388, height, 0).Fill(style, CZavuTabWnd::LocationTop, 7, nullptr);

        CZavuTabWnd& tabs =
            page.Add<Book>(nullptr, 388, height, 0).Fill(style, CZavuTabWnd::LocationBottom, 4, &images);
        // Runs through the numbers 0 to 4, so that neighbouring styles differ in their close
        // buttons.
        tabs.SetTabCloseButtonMode(style % 5);
        tabs.EnableAutoColor(style % 4 == 0);
        tabs.SetActiveTabBoldFont(style == CZavuTabWnd::StyleSlant);
        tabs.EnableActiveTabsMenu(style == CZavuTabWnd::Style3DScrolled || style == CZavuTabWnd::StyleSlant);
        tabs.EnableNewTab(style == CZavuTabWnd::Style3DScrolled || style == CZavuTabWnd::StyleLabelOnly);
        tabs.SetActiveTab(1);
    }
}

const ShownPage styles(kLibrary, u"Tab windows", ShowStyles);
const ShownPage mirrored(kLibrary, u"Tab windows, mirrored", [](Page& page) {
    // Set before any Book exists, so that all of them are created mirrored.
    page.ModifyStyleEx(0, WS_EX_LAYOUTRTL);
    ShowStyles(page);
});

}  // namespace

}  // namespace gallery
