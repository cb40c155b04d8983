/*
 * Drives a property sheet with simulated clicks and keys, then checks that the active page, the
 * visible page window and the mark in the navigation control agree. The fixture holds three pages
 * and a sheet; a test first sets the look, images or effects, then Open or Show creates the
 * window. Marked and ClickOn hide whether the navigation is tabs, a list or a tree, so one
 * parameterised test can run over several looks. Tests that need other pages or several looks in a
 * row build their own sheets and destroy each window before its pages go out of scope.
 */
#include <array>

#include "platform/app/core/Ids.h"
#include "platform/base/text/Ampersands.h"
#include "tests/hands/User.h"
#include "tests/uilib/controls/Host.h"
#include "tests/uilib/controls/res/resource.h"
#include "uilib/controls/dialogs/PropertyPage.h"
#include "uilib/controls/sheets/PropertySheetCtrl.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/tabs/panes/outlook/OutlookBar.h"
#include "uilib/tabs/panes/outlook/OutlookBarPane.h"
#include "uilib/tabs/panes/outlook/OutlookWnd.h"

namespace {

using Sheet = CZavuPropertySheet;

// A page whose answers to being left and to the wizard's Next button can be changed by a test
// while the sheet is open.
class Page : public CZavuPropertyPage {
public:
    Page(UINT id, LPCTSTR title) : CZavuPropertyPage(id) {
        // Only the pointer is stored, so the title's characters must outlive the page. Without
        // PSP_USETITLE the sheet would ignore it and take the caption from the dialog template.
        m_psp.pszTitle = title;
        m_psp.dwFlags |= PSP_USETITLE;
    }
    // FALSE makes the sheet keep this page active, whichever way the change was asked for.
    BOOL OnKillActive() override { return mayBeLeft; }
    LRESULT OnWizardNext() override { return next; }

    bool mayBeLeft = true;
    // As MFC defines it, 0 goes on to the following page, -1 stays, and a dialog template ID jumps
    // to the page made from that template.
    LRESULT next = 0;
};

// The child's outer rectangle in the client coordinates of the parent, so that places of different
// children of one sheet can be compared.
CRect RectIn(const CWnd& parent, const CWnd& child) {
    CRect rect;
    child.GetWindowRect(&rect);
    parent.ScreenToClient(&rect);
    return rect;
}

class PropertySheetTest : public testing::Test {
protected:
    // The window has to go while the pages still exist; members are destroyed only after this
    // body. A test that adds its own local pages can't rely on this, since its locals die before
    // the fixture does.
    ~PropertySheetTest() override { sheet.DestroyWindow(); }

    // Pages that a test added before calling this keep the lower indexes, and the fixture's three
    // follow them.
    void Open(int look) {
        sheet.SetLook(look);
        for (Page& page : pages) {
            sheet.AddPage(&page);
        }
        Show();
    }
    void Show() {
        // ASSERT_TRUE returns from the function it stands in, so a failure here ends Show but not
        // the test that called it.
        ASSERT_TRUE(sheet.Create());
        sheet.SetActiveWindow();
        user::Pump();
    }
    template <class Control>
    Control& Navigation() {
        // A control of another class makes the reference cast throw, which fails the test. The
        // look must have a navigation control; LookWizard, for one, has none.
        return dynamic_cast<Control&>(*sheet.GetNavigationControl());
    }
    /// The page that the navigation shows as the open one.
    int Marked() {
        if (auto* const tabs = dynamic_cast<CZavuTabWnd*>(sheet.GetNavigationControl())) {
            return tabs->GetActiveTab();
        }
        if (auto* const list = dynamic_cast<CListBox*>(sheet.GetNavigationControl())) {
            // Rows can be captions too, so a row number is not a page index. The row's data
            // pointer leads to the page, and the sheet knows its index.
            return sheet.GetPageIndex(static_cast<CPropertyPage*>(list->GetItemDataPtr(list->GetCurSel())));
        }
        // Only the fixture's pages are searched, so a selected category or a page local to a test
        // gives -1. The result is the index in the sheet, which differs from the array position
        // once pages are added before or removed.
        const auto marked = std::ranges::find(pages, Navigation<CTreeCtrl>().GetSelectedItem(), &Page::m_hTreeItem);
        return marked != pages.end() ? sheet.GetPageIndex(&*marked) : -1;
    }
    // For tabs the number is the tab's position, for a list or tree it is the position in the
    // pages array. They agree only while the sheet holds the fixture's pages first and in order.
    void ClickOn(int page) {
        CRect rect;
        if (auto* const tabs = dynamic_cast<CZavuTabWnd*>(sheet.GetNavigationControl())) {
            tabs->GetTabRect(page, rect);
        } else if (auto* const list = dynamic_cast<CListBox*>(sheet.GetNavigationControl())) {
            list->GetItemRect(sheet.GetListRowOfPage(&pages[page]), &rect);
        } else {
            // TRUE limits the rectangle to the item's text, so that its centre is on the label and
            // not in the blank rest of the row.
            Navigation<CTreeCtrl>().GetItemRect(pages[page].m_hTreeItem, &rect, TRUE);
        }
        user::Click(*sheet.GetNavigationControl(), rect.CenterPoint());
    }

    // Declared before the sheet and therefore destroyed after it. IDD_SECOND occurs once, which
    // lets a wizard page name the third page without ambiguity.
    std::array<Page, 3> pages{Page(IDD_FIRST, u"One"), Page(IDD_FIRST, u"Two"), Page(IDD_SECOND, u"Three")};
    Sheet sheet{u"Sheet"};
};

TEST_F(PropertySheetTest, TheUnderlinedLetterOfATabOpensItsPage) {
    // A doubled ampersand is a literal one, so the first caption has no underlined letter. The
    // other two share R, one at the start of its caption and one inside.
    Page lettered[] = {Page(IDD_FIRST, u"R&&D"), Page(IDD_SECOND, u"&Rights"), Page(IDD_FIRST, u"Wo&rds")};
    sheet.EnableVisualManagerStyle(TRUE);
    for (Page& page : lettered) {
        sheet.AddPage(&page);
    }
    Show();
    // With page 0 open, Alt+R goes to 1, then to the next page with that letter, 2, and then round
    // to 1 again, passing over 0.
    for (const int page : {1, 2, 1}) {
        user::Keys({VK_MENU, 'R'});
        EXPECT_EQ(sheet.GetActiveIndex(), page);
        EXPECT_EQ(Marked(), page);
    }
    BSTR name = nullptr;
    // Accessible children count from 1, so this is the first tab. Its name must be what a user
    // reads, with one ampersand.
    EXPECT_EQ(Navigation<CZavuTabWnd>().get_accName(_variant_t(LONG{1}), &name), S_OK);
    EXPECT_EQ(CString(name), u"R&D");
    ::SysFreeString(name);

    // Page 1 is open after the loop. The key would lead to page 2, but the refusal must hold back
    // both the page and the mark.
    lettered[1].mayBeLeft = false;
    user::Keys({VK_MENU, 'R'});
    EXPECT_EQ(sheet.GetActiveIndex(), 1);
    EXPECT_EQ(Marked(), 1);
    // The lettered pages are locals and would be gone before the fixture's destructor closed the
    // window.
    sheet.DestroyWindow();
}

TEST_F(PropertySheetTest, OnlyTabsHaveUnderlinedLetters) {
    for (const int look : {Sheet::LookTree, Sheet::LookList, Sheet::LookOutlookBar}) {
        Page page(IDD_FIRST, u"&Rights && duties");
        Sheet named(u"Sheet");
        named.SetLook(look);
        named.AddPage(&page);
        ASSERT_TRUE(named.Create());
        CString shown;
        if (const auto* const list = dynamic_cast<CListBox*>(named.GetNavigationControl())) {
            list->GetText(0, shown);
        } else if (const auto* const bar = dynamic_cast<CZavuOutlookBar*>(named.GetNavigationControl())) {
            // The text of a button is checked in two steps: it must define no mnemonic, and it
            // must read correctly once its ampersands are resolved. List and tree texts are
            // compared as they are.
            shown = dynamic_cast<CZavuOutlookBarPane&>(*bar->GetOutlookWnd()->GetActiveWnd()).GetButton(0)->strText;
            EXPECT_EQ(MnemonicOf(shown), 0);
            shown = WithoutMnemonics(shown);
        } else {
            shown = dynamic_cast<CTreeCtrl&>(*named.GetNavigationControl()).GetItemText(page.m_hTreeItem);
        }
        EXPECT_EQ(shown, u"Rights & duties");
        named.DestroyWindow();
    }
}

// The parameter is the look; each test below runs once for each value listed.
class NavigationTest : public PropertySheetTest, public testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Looks, NavigationTest,
                         testing::Values(Sheet::LookTree, Sheet::LookSlantedTabs, Sheet::LookList,
                                         Sheet::LookLabelTabs));

TEST_P(NavigationTest, FollowsAndLeadsTheActivePageUnlessThatRefuses) {
    Open(GetParam());
    EXPECT_EQ(Marked(), 0);
    ClickOn(2);
    EXPECT_EQ(sheet.GetActiveIndex(), 2);
    EXPECT_TRUE(pages[2].IsWindowVisible());
    EXPECT_FALSE(pages[0].IsWindowVisible());

    pages[2].mayBeLeft = false;
    // The click lands on another entry, so the control must put its mark back on page 2 when the
    // page refuses.
    ClickOn(1);
    EXPECT_EQ(sheet.GetActiveIndex(), 2);
    EXPECT_EQ(Marked(), 2);

    pages[2].mayBeLeft = true;
    // From the last page, Ctrl+Tab wraps round to the first.
    user::Keys({VK_CONTROL, VK_TAB});
    EXPECT_EQ(Marked(), 0);

    Page later(IDD_FIRST, u"Four");
    sheet.AddPage(&later);
    // Removing the open page 0 opens its successor, pages[1], which moves down to index 0. The
    // navigation has to follow that shift.
    sheet.RemovePage(0);
    EXPECT_EQ(sheet.GetActivePage(), &pages[1]);
    EXPECT_EQ(Marked(), 0);
}

TEST_P(NavigationTest, ArrowsStayAmongTheButtons) {
    Open(GetParam());
    const HWND ok = ::GetDlgItem(sheet.m_hWnd, IDOK);
    const HWND cancel = ::GetDlgItem(sheet.m_hWnd, IDCANCEL);
    ::ShowWindow(ok, SW_SHOW);  // a modeless sheet has hidden them
    ::ShowWindow(cancel, SW_SHOW);
    ::SetFocus(cancel);
    // Right from Cancel must come round to OK and must not leave the buttons for the navigation
    // control or the page.
    user::Keys({VK_RIGHT});
    EXPECT_EQ(::GetFocus(), ok);
}

TEST_P(NavigationTest, OffersPagesOfAnyClass) {
    // This page derives straight from the MFC class and has no m_hTreeItem, so the test finds its
    // entry by position: first tab, row 0 or root item.
    CPropertyPage plain(IDD_FIRST);
    plain.m_psp.pszTitle = u"Plain";
    plain.m_psp.dwFlags |= PSP_USETITLE;
    sheet.AddPage(&plain);
    Open(GetParam());
    // The plain page has index 0 and pages[0] has 1. Leaving the plain page first gives the later
    // click something to change.
    sheet.SetActivePage(1);
    EXPECT_EQ(Marked(), 1);
    CRect first;
    if (auto* const tabs = dynamic_cast<CZavuTabWnd*>(sheet.GetNavigationControl())) {
        tabs->GetTabRect(0, first);
    } else if (auto* const list = dynamic_cast<CListBox*>(sheet.GetNavigationControl())) {
        list->GetItemRect(0, &first);
    } else {
        Navigation<CTreeCtrl>().GetItemRect(Navigation<CTreeCtrl>().GetRootItem(), &first, TRUE);
    }
    user::Click(*sheet.GetNavigationControl(), first.CenterPoint());
    EXPECT_EQ(sheet.GetActivePage(), &plain);
    sheet.DestroyWindow();
}

TEST_P(NavigationTest, PagesKeepTheirDesignedSizeAndGrowWithTheSheet) {
    sheet.EnableLayout();
    sheet.m_nHeaderHeight = 20;
    Open(GetParam());
    // These are dialog units; MapDialogRect turns them into pixels by the dialog's font and needs
    // the page's window to exist.
    CRect designed(0, 0, 200, 100);
    pages[0].MapDialogRect(&designed);
    const CRect page = RectIn(sheet, pages[0]);
    EXPECT_GE(page.Width(), designed.Width());
    // The header's 20 pixels count as part of the page window, so the page must be that much
    // taller than its design.
    EXPECT_GE(page.Height(), designed.Height() + 20);
    EXPECT_GE(page.left, sheet.GetNavBarWidth());
    EXPECT_LE(page.bottom, RectIn(sheet, *sheet.GetDlgItem(IDOK)).top);

    CRect window;
    sheet.GetWindowRect(&window);
    sheet.SetWindowPos(nullptr, 0, 0, window.Width() + 50, window.Height() + 30, SWP_NOMOVE | SWP_NOZORDER);
    // This page is first activated after the sheet has grown, so it must get the enlarged size
    // too, not the one the sheet had at creation.
    sheet.SetActivePage(1);
    EXPECT_EQ(RectIn(sheet, pages[1]).Size(), page.Size() + CSize(50, 30));
    sheet.GetClientRect(&window);
    CRect margin(0, 0, 7, 7);
    pages[0].MapDialogRect(&margin);
    // The Apply button ends 7 dialog units from the right and bottom edges of the client area,
    // even after the resize.
    EXPECT_EQ(RectIn(sheet, *sheet.GetDlgItem(ID_APPLY_NOW)).BottomRight(), window.BottomRight() - margin.Size());
}

TEST_F(PropertySheetTest, ANavigationThatFitsItsCaptionsCutsNone) {
    for (const int look : {Sheet::LookList, Sheet::LookTree}) {
        Sheet fitting;
        Page page(IDD_FIRST, u"A caption that is longer than the others");
        // A width of -1 asks the sheet to fit the navigation to its captions.
        fitting.SetLook(look, -1);
        // Placing the page below a category adds the tree's indentation to the width that the
        // caption needs.
        fitting.AddPageToTree(fitting.AddTreeCategory(u"Outer"), &page);
        ASSERT_TRUE(fitting.Create());
        CWnd& navigation = *fitting.GetNavigationControl();
        user::Pump();
        CRect room;
        navigation.GetClientRect(&room);
        if (auto* const tree = dynamic_cast<CTreeCtrl*>(&navigation)) {
            CRect text;
            // An item below a collapsed category has no rectangle and GetItemRect would fail, so
            // its parents are opened first.
            tree->EnsureVisible(page.m_hTreeItem);
            ASSERT_TRUE(tree->GetItemRect(page.m_hTreeItem, &text, TRUE));
            EXPECT_LE(text.right, room.right);
        } else {
            CClientDC dc(&navigation);
            // A new device context starts with the system font; measuring with that would give
            // another width than the regular font does.
            dc.SelectObject(&GlobalData().fontRegular);
            EXPECT_LE(dc.GetTextExtent(page.m_psp.pszTitle).cx + 8, room.Width());
        }
        fitting.DestroyWindow();
    }
}

TEST_F(PropertySheetTest, TheSheetFitsItsScreenWithAllThatIsBesideItsPages) {
    CRect work;
    ::SystemParametersInfo(SPI_GETWORKAREA, 0, &work, 0);
    CRect page(0, 0, 200, 100);
    {
        // A throwaway sheet, needed only because dialog units can't be converted before a page has
        // a window.
        CZavuPropertySheet usual;
        CZavuPropertyPage one(IDD_FIRST);
        usual.AddPage(&one);
        ASSERT_TRUE(usual.Create());
        one.MapDialogRect(&page);
        usual.DestroyWindow();
    }
    // Together with the page this already fills the work area: with 1920 and 350 pixels it is
    // 1570, leaving nothing for borders. The sheet has to give the navigation less than asked.
    const int tooWide = work.Width() - page.Width();
    CString longCaption;
    // Makes a caption about as wide as tooWide, so that fitting the navigation to its captions,
    // -1, asks for too much as well.
    while (CClientDC(nullptr).GetTextExtent(longCaption).cx < tooWide - 10) {
        longCaption += u'n';
    }
    // Looks with navigation at the side are strained in width. The other two get a header that
    // leaves just 80 pixels of the work area's height beside the page.
    const struct {
        int look;
        int navigationWidth;
        int headerHeight;
    } cases[] = {
        {Sheet::LookOutlookBar, tooWide, 0},
        {Sheet::LookTree, tooWide, 0},
        {Sheet::LookTree, -1, 0},
        {Sheet::LookList, tooWide, 0},
        {Sheet::LookList, -1, 0},
        {Sheet::LookSlantedTabs, 0, work.Height() - page.Height() - 80},
        {Sheet::LookWizard, 0, work.Height() - page.Height() - 80},
    };
    for (const auto& [look, navigationWidth, headerHeight] : cases) {
        SCOPED_TRACE(testing::Message() << look << ", " << navigationWidth);
        Sheet large;
        Page only(IDD_FIRST, longCaption);
        large.SetLook(look, navigationWidth);
        large.m_nHeaderHeight = headerHeight;
        large.AddPage(&only);
        ASSERT_TRUE(large.Create());
        CRect window;
        large.GetWindowRect(&window);
        // The intersection equals the window only if no part of it lies outside the work area.
        EXPECT_EQ(window & work, window);
        CRect designed(0, 0, 200, 100);
        only.MapDialogRect(&designed);
        const CRect place = RectIn(large, only);
        // The room must be taken from the navigation or the header, never from the page's designed
        // size.
        EXPECT_GE(place.Width(), designed.Width());
        EXPECT_GE(place.Height(), designed.Height());
        CRect client;
        large.GetClientRect(&client);
        EXPECT_LE(place.right, client.right);
        large.DestroyWindow();
    }
}

TEST_F(PropertySheetTest, TheRoomThatTabsWillTakeIsKnownBeforeThereIsAWindow) {
    const struct {
        int look;
        int style;
    } cases[] = {{Sheet::LookSlantedTabs, CZavuTabWnd::StyleSlantOverlap},
                 {Sheet::LookLabelTabs, CZavuTabWnd::StyleLabelOnly}};
    for (const auto& [look, style] : cases) {
        Page page(IDD_FIRST, u"One");
        Sheet large;
        // Images of 48 pixels make the tabs higher than their text would, so the measurement must
        // take them into account.
        large.m_PageImages.Create(48, 48, ILC_COLOR32, 1, 1);
        large.SetLook(look);
        large.AddPage(&page);
        // Taken before Create, and compared below with the real difference between the whole tab
        // control and the area it leaves for pages.
        const CSize room = CZavuPropSheetTab(large).MeasureRoomAroundPages(style, large.m_PageImages);
        ASSERT_TRUE(large.Create());
        auto& tabs = dynamic_cast<CZavuTabWnd&>(*large.GetNavigationControl());
        EXPECT_EQ(room, RectIn(large, tabs).Size() - tabs.GetWndArea().Size()) << look;
        large.DestroyWindow();
    }
}

TEST_F(PropertySheetTest, ACategoryOpensThePageThatWasLastOpenBelowItElseItsFirst) {
    sheet.SetLook(Sheet::LookTree, -1);
    CZavuPropSheetCategory* const outer = sheet.AddTreeCategory(u"Outer");
    CZavuPropSheetCategory* const inner = sheet.AddTreeCategory(u"Inner", -1, -1, outer);
    CZavuPropSheetCategory* const empty = sheet.AddTreeCategory(u"Empty");
    // No category puts this page at the top level. Pages get their indexes in the order of these
    // calls: 0, 1, 2.
    sheet.AddPageToTree(nullptr, &pages[0]);
    sheet.AddPageToTree(inner, &pages[1]);
    sheet.AddPageToTree(inner, &pages[2]);
    Show();
    EXPECT_EQ(sheet.GetNavBarWidth(), sheet.CalcNavBarWidth());
    auto& tree = Navigation<CTreeCtrl>();
    // No page below Outer has been open yet, so the first one is chosen, through the nested Inner,
    // which must expand to show it.
    tree.SelectItem(outer->m_hTreeItem);
    EXPECT_EQ(sheet.GetActiveIndex(), 1);
    EXPECT_TRUE(tree.GetItemState(inner->m_hTreeItem, TVIS_EXPANDED) & TVIS_EXPANDED);
    tree.SelectItem(pages[2].m_hTreeItem);
    tree.SelectItem(pages[0].m_hTreeItem);
    // Page 2 was the last one open below Outer; the visit to page 0, outside it, must not change
    // that.
    tree.SelectItem(outer->m_hTreeItem);
    EXPECT_EQ(sheet.GetActiveIndex(), 2);
    // A category without pages has nothing to open, so the active page stays.
    tree.SelectItem(empty->m_hTreeItem);
    EXPECT_EQ(sheet.GetActiveIndex(), 2);
}

TEST_F(PropertySheetTest, ListRowsHaveTheImagesOfTheirPagesAndKeepTheKeyboard) {
    sheet.m_PageImages.Create(16, 16, ILC_COLOR32, 3, 0);
    // The second argument is the index of the page that the caption precedes. The rows become
    // First, One, Two, Last, Three, so row 3 is a caption and page 2 is in row 4.
    sheet.AddListCaption(u"First", 0);
    sheet.AddListCaption(u"Last", 2);
    Open(Sheet::LookList);
    auto& list = Navigation<CZavuListBox>();
    EXPECT_TRUE(list.IsCaptionItem(3));
    for (int page = 0; page < 3; ++page) {
        EXPECT_EQ(list.GetItemImage(sheet.GetListRowOfPage(&pages[page])), page);
    }
    list.SetFocus();
    user::Keys({VK_DOWN});
    // The first key opened page 1, yet the focus must still be in the list. This one has to skip
    // the caption in row 3 to reach page 2.
    user::Keys({VK_DOWN});
    EXPECT_EQ(sheet.GetActiveIndex(), 2);
}

TEST_F(PropertySheetTest, InTheBackstageThePagesPictureGoesOnBehindTheList) {
    constexpr COLORREF kRed = RGB(250, 1, 1);
    CDC canvas;
    canvas.CreateCompatibleDC(nullptr);
    CBitmap square;
    square.CreateBitmap(60, 60, 1, 32, nullptr);
    CBitmap* const former = canvas.SelectObject(&square);
    canvas.FillSolidRect(0, 0, 60, 60, kRed);
    // A bitmap can be selected into only one device context at a time, so it is released before
    // the image list takes it.
    canvas.SelectObject(former);
    CZavuToolBarImages picture;
    picture.SetImageSize(CSize(60, 60));
    picture.AddImage(square, FALSE);
    pages[0].m_Impl.m_pPicture = &picture;
    // In the page's coordinates, so the half from -30 to 0 lies left of the page, where the
    // navigation is.
    pages[0].m_Impl.m_rectPicture = CRect(-30, 70, 30, 130);
    Open(Sheet::LookList);
    const auto shows = [&](CWnd& window) {
        // A point in that left half, at the picture's middle height, converted to the coordinates
        // of the window under test.
        CPoint place(-15, 100);
        pages[0].MapWindowPoints(&window, &place, 1);
        // RDW_UPDATENOW paints before the call returns; otherwise GetPixel could read an old
        // picture.
        window.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW);
        return CClientDC(&window).GetPixel(place) == kRed;
    };
    EXPECT_FALSE(shows(*sheet.GetNavigationControl()));
    sheet.SendMessage(ROVA_ONSETCONTROBACKSTAGEMMODE);
    EXPECT_TRUE(shows(*sheet.GetNavigationControl()));
    // The picture belongs to page 0, so the list must stop showing it when another page opens.
    sheet.SetActivePage(1);
    EXPECT_FALSE(shows(*sheet.GetNavigationControl()));
}

TEST_F(PropertySheetTest, EveryEffectEndsOnTheChosenPageOrOnTheOneThatRefuses) {
    sheet.EnableVisualManagerStyle(TRUE);
    sheet.m_nDuration = 40;
    Open(Sheet::LookTabs);
    // The sheet's own setting is the loop variable, so each round runs with the next effect. The
    // target 2 - former alternates between pages 2 and 0.
    for (sheet.m_nEffect = PTE_STRIP; sheet.m_nEffect <= PTE_SWAP_VERT; ++sheet.m_nEffect) {
        const int former = sheet.GetActiveIndex();
        ASSERT_TRUE(sheet.SetActivePageWithEffects(2 - former));
        EXPECT_TRUE(sheet.IsPageTransitionRunning());
        // The active index changes only when the transition ends, so it still names the former
        // page here.
        EXPECT_EQ(sheet.GetActiveIndex(), former);
        ASSERT_TRUE(user::WaitFor([&] { return !sheet.IsPageTransitionRunning(); }));
        EXPECT_EQ(Marked(), 2 - former);
        EXPECT_TRUE(sheet.GetActivePage()->IsWindowVisible());
    }
    sheet.m_nEffect = PTE_FADE;
    // Page 0 must be open at this point, which holds only if the loop above ran an even number of
    // times.
    pages[0].mayBeLeft = false;
    sheet.SetActivePageWithEffects(1);
    ASSERT_TRUE(user::WaitFor([&] { return !sheet.IsPageTransitionRunning(); }));
    EXPECT_EQ(Marked(), 0);
    EXPECT_TRUE(pages[0].IsWindowVisible());

    pages[0].mayBeLeft = true;
    sheet.SetActivePageWithEffects(1);
    // Destroying the window in the middle of a transition must end that transition too.
    sheet.DestroyWindow();
    EXPECT_FALSE(sheet.IsPageTransitionRunning());
}

TEST_F(PropertySheetTest, AnAnimatedWizardGoesWhereItsPageSays) {
    sheet.EnableVisualManagerStyle(TRUE);
    sheet.m_nEffect = PTE_SWAP;
    sheet.m_nDuration = 40;
    Open(Sheet::LookWizard);
    EXPECT_EQ(sheet.GetNavigationControl(), nullptr);
    // A refusal has to be known before the animation starts, so no transition may be running
    // afterwards.
    pages[0].next = -1;
    user::Click(*sheet.GetDlgItem(ID_WIZNEXT));
    EXPECT_FALSE(sheet.IsPageTransitionRunning());
    // Only pages[2] uses this template, so Next must jump past page 1. The index follows at the
    // end of the animation, hence the wait.
    pages[0].next = IDD_SECOND;
    user::Click(*sheet.GetDlgItem(ID_WIZNEXT));
    EXPECT_TRUE(user::WaitFor([&] { return sheet.GetActiveIndex() == 2; }));
}

TEST_F(PropertySheetTest, TheArrowInTheBandGoesBack) {
    Open(Sheet::LookGlassWizard);
    sheet.SetActivePage(1);
    // Page 1 has a page before it, so Back has somewhere to go once it is enabled.
    sheet.SetWizardButtons(PSWIZB_BACK | PSWIZB_NEXT);
    user::Pump();
    CWnd& arrow = *sheet.GetDlgItem(ID_WIZBACK);
    EXPECT_EQ(sheet.GetBackButtonImages().GetCount(), 4);
    // The arrow sits wholly above the page, in the band, and not in the row of buttons below.
    EXPECT_LE(RectIn(sheet, arrow).bottom, RectIn(sheet, pages[1]).top);
    user::Click(arrow);
    EXPECT_EQ(sheet.GetActiveIndex(), 0);
}

TEST_F(PropertySheetTest, LargeButtonsChooseThePageUnlessItRefuses) {
    Open(Sheet::LookOutlookBar);
    auto& bar = Navigation<CZavuOutlookBar>();
    auto& pane = dynamic_cast<CZavuOutlookBarPane&>(*bar.GetOutlookWnd()->GetActiveWnd());
    // Clicks a button, checks that the active page's button is the only one checked, and returns
    // the active index, which is the old one if the page refused.
    const auto click = [&](int page) {
        user::Click(pane, pane.GetButton(page)->rect.CenterPoint());
        std::vector<int> marked;
        for (int index = 0; index < pane.GetCount(); ++index) {
            if (pane.GetButton(index)->nStyle & TBBS_CHECKED) {
                marked.push_back(index);
            }
        }
        EXPECT_EQ(marked, std::vector{sheet.GetActiveIndex()});
        return sheet.GetActiveIndex();
    };
    EXPECT_EQ(click(2), 2);
    EXPECT_TRUE(pages[2].IsWindowVisible());
    pages[2].mayBeLeft = false;
    EXPECT_EQ(click(0), 2);
    pages[2].mayBeLeft = true;
    EXPECT_EQ(click(0), 0);
    sheet.SetActivePage(1);
    user::Pump();
    // A click on the button of the page that is already open must not switch its check mark off.
    EXPECT_EQ(click(1), 1);
}

TEST_F(PropertySheetTest, WhereAskedAnEmptyPlaceMovesTheWindow) {
    sheet.m_Impl.m_bDragByClientArea = true;
    Open(Sheet::LookList);
    // Drags by 30 and 20 pixels from a point in the window's client coordinates and returns how
    // far the sheet moved. The point is a copy, so converting it to screen coordinates doesn't
    // affect the caller.
    const auto dragFrom = [this](const CWnd& window, CPoint corner) {
        window.ClientToScreen(&corner);
        CRect before;
        sheet.GetWindowRect(&before);
        using desktop::MouseButton;
        // The move has a loop of its own.
        user::Queue(sheet, desktop::MouseInput{corner, MouseButton::None, false});
        // Pressing the button starts that loop, which doesn't return until the drag is over, so
        // the input is queued ahead of it.
        user::Queue(sheet, desktop::MouseInput{corner, MouseButton::Left, true});
        user::Queue(sheet, desktop::MouseInput{corner + CSize(30, 20), MouseButton::None, false});
        user::Send(sheet, desktop::MouseInput{corner + CSize(30, 20), MouseButton::Left, false});
        CRect after;
        sheet.GetWindowRect(&after);
        return CSize(after.TopLeft() - before.TopLeft());
    };
    CRect list;
    sheet.GetNavigationControl()->GetClientRect(&list);
    // Five pixels in from the corner is below the last row, where no entry would take the click.
    EXPECT_EQ(dragFrom(*sheet.GetNavigationControl(), list.BottomRight() - CSize(5, 5)), CSize(30, 20));
    CRect page;
    pages[0].GetClientRect(&page);
    EXPECT_EQ(dragFrom(pages[0], page.BottomRight() - CSize(5, 5)), CSize(30, 20));
    // A click on an entry must still open its page and not be taken for a drag.
    ClickOn(2);
    EXPECT_EQ(sheet.GetActiveIndex(), 2);
}

TEST(PropertySheetCtrlTest, FillsItsPlaceAndGoesWithItsWindow) {
    struct Control : CZavuPropertySheetCtrl {
        explicit Control(bool& gone) : isGone(gone) {}
        ~Control() override { isGone = true; }
        // Refers to a flag in the test, because the object itself can't be asked once it has been
        // deleted.
        bool& isGone;
    };
    for (const int look : {Sheet::LookTabs, Sheet::LookSlantedTabs}) {
        Host host;
        Page page(IDD_FIRST, u"One");
        bool isGone = false;
        // There is no delete in the test: the control has to free itself after its window is
        // destroyed.
        auto* const control = new Control(isGone);
        control->SetLook(look);
        control->AddPage(&page);
        ASSERT_TRUE(control->Create(&host, WS_CHILD | WS_VISIBLE));
        control->MoveWindow(10, 10, 200, 150);
        const CRect place = RectIn(*control, page);
        EXPECT_GT(place.top, 10);
        // The page must reach within a few pixels of the control's size of 200 by 150: 194 to 200
        // on the right, 144 to 150 at the bottom. The space above it is for the tabs.
        EXPECT_NEAR(place.right, 197, 3);
        EXPECT_NEAR(place.bottom, 147, 3);
        control->DestroyWindow();
        // The flag is read only after this call, since the object may outlive the destruction of
        // its window for a while.
        windows::EndWhoIsGone();
        EXPECT_TRUE(isGone);
    }
}

}  // namespace
