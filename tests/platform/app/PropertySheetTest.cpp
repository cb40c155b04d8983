/*
 * Drives property sheets and wizards through their windows and checks which page is active, where
 * the keyboard focus lies and what a page is left with. A test that runs a sheet with DoModal sets
 * up its Script first, because DoModal does not return until one of the steps ends the sheet.
 * Steps queue clicks and keys, and a later step or the code after DoModal checks what came of
 * them. Other tests use Create and act on the sheet directly. The page classes record what
 * happened to them in public fields that the tests read.
 */
#include "platform/app/dialogs/PropertySheet.h"

#include <gtest/gtest.h>

#include <memory>

#include "platform/app/controls/Edit.h"
#include "platform/app/controls/ListCtrl.h"
#include "platform/app/controls/TabCtrl.h"
#include "platform/app/core/Ids.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "tests/hands/User.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/platform/app/res/resource.h"

namespace {

// A wizard page steered from outside. The fields next and buttons are read at each call, so a
// script can change them while the wizard runs; hasField counts when the window is initialised, so
// it must be set before the page is first shown.
class Page : public CPropertyPage {
public:
    Page(UINT id, DWORD buttons) : CPropertyPage(id), buttons(buttons) {}

    BOOL OnInitDialog() override {
        // Counts windows, not visits: coming back to a page in the same run adds nothing, while
        // another DoModal adds one.
        ++created;
        ::EnableWindow(::GetDlgItem(m_hWnd, IDC_NAME), hasField);
        return CPropertyPage::OnInitDialog();
    }
    BOOL OnSetActive() override {
        // The buttons belong to the sheet, so they are set at each activation; otherwise those of
        // the page before would remain.
        GetParentSheet()->SetWizardButtons(buttons);
        return CPropertyPage::OnSetActive();
    }
    LRESULT OnWizardNext() override { return next; }
    void DoDataExchange(CDataExchange* exchange) override { DDX_Text(exchange, IDC_NAME, name); }

    // What Next does: 0 goes to the following page, -1 stays, and a dialog ID such as IDD_THIRD
    // leads straight to that page.
    LRESULT next = 0;
    int created = 0;
    bool hasField = true;
    // Filled by the data exchange, so the text can still be read when the window is gone.
    CString name;
    DWORD buttons;
};

class WizardTest : public testing::Test {
protected:
    WizardTest() {
        for (Page* page : {&first, &second, &third}) {
            sheet.AddPage(page);
        }
        sheet.SetWizardMode();
    }

    // Queues the click instead of carrying it out here, so its outcome has to be checked in a
    // later step.
    void Click(int id) { user::QueueClick(::GetDlgItem(sheet.m_hWnd, id)); }
    bool IsEnabled(int id) { return ::IsWindowEnabled(::GetDlgItem(sheet.m_hWnd, id)); }
    bool IsShown(int id) { return ::IsWindowVisible(::GetDlgItem(sheet.m_hWnd, id)); }

    // The order matters: members are destroyed from the last to the first, so the sheet goes
    // before the pages it points to, and the program goes last.
    TestProgram program;
    Page first{IDD_FIRST, PSWIZB_NEXT};
    Page second{IDD_SECOND, PSWIZB_BACK | PSWIZB_NEXT};
    Page third{IDD_THIRD, PSWIZB_BACK | PSWIZB_FINISH};
    CPropertySheet sheet{u"Test"};
};

TEST_F(WizardTest, GoesThroughItsPagesAndKeepsWhatWasTyped) {
    // The way is first, first again, second, back to first, then third, where Enter finishes.
    const Script script({
        [&] {
            EXPECT_EQ(sheet.GetActiveIndex(), 0);
            EXPECT_FALSE(IsEnabled(ID_WIZBACK));
            EXPECT_EQ(second.created, 0) << "pages are made when they are first shown";
            first.SetDlgItemText(IDC_NAME, u"typed");
            first.next = -1;
            Click(ID_WIZNEXT);
        },
        [&] {
            EXPECT_EQ(sheet.GetActiveIndex(), 0) << "the page wanted to stay";
            first.next = 0;
            Click(ID_WIZNEXT);
        },
        [&] {
            EXPECT_EQ(sheet.GetActiveIndex(), 1);
            EXPECT_TRUE(IsEnabled(ID_WIZBACK));
            Click(ID_WIZBACK);
        },
        [&] {
            EXPECT_EQ(sheet.GetActivePage(), &first);
            CString text;
            first.GetDlgItemText(IDC_NAME, text);
            EXPECT_EQ(text, u"typed");
            first.next = IDD_THIRD;
            Click(ID_WIZNEXT);
        },
        [&] {
            EXPECT_EQ(sheet.GetActivePage(), &third);
            EXPECT_TRUE(IsShown(ID_WIZFINISH));
            EXPECT_FALSE(IsShown(ID_WIZNEXT));
            // Enter in a page's field presses the sheet's default button.
            ::SetFocus(::GetDlgItem(third.m_hWnd, IDC_NAME));
            user::QueueKeys({VK_RETURN});
        },
    });
    EXPECT_EQ(sheet.DoModal(), ID_WIZFINISH);
    // The page was shown twice but made once, which is why the typed text was still there after
    // going back.
    EXPECT_EQ(first.created, 1);
    EXPECT_EQ(first.name, u"typed");
    EXPECT_EQ(first.m_hWnd, nullptr);
}

// The third page is reached while the focus is in a field of the first. Its own IDC_NAME is
// disabled, so the focus has to move on to Finish instead of staying in the page that was left.
TEST_F(WizardTest, OnAPageWithoutFieldsEnterGoesOn) {
    first.next = IDD_THIRD;
    third.hasField = false;
    const Script script({
        [&] {
            ::SetFocus(::GetDlgItem(first.m_hWnd, IDC_NAME));
            Click(ID_WIZNEXT);
        },
        [&] {
            EXPECT_EQ(::GetFocus(), ::GetDlgItem(sheet.m_hWnd, ID_WIZFINISH));
            Click(IDCANCEL);
        },
    });
    EXPECT_EQ(sheet.DoModal(), IDCANCEL);
}

TEST_F(WizardTest, EnterGoesOnAlsoWhereTheWizardBeginsWithAPageWithoutFields) {
    for (Page* page : {&second, &third}) {
        page->hasField = false;
        // The sheet has no window yet, so this chooses the page with which DoModal begins.
        sheet.SetActivePage(sheet.GetPageIndex(page));
        const int forward = page == &third ? ID_WIZFINISH : ID_WIZNEXT;
        const Script script({[&] {
            EXPECT_EQ(::GetDlgCtrlID(::GetFocus()), forward);
            Click(IDCANCEL);
        }});
        EXPECT_EQ(sheet.DoModal(), IDCANCEL);
    }
}

// Follows the focus while Finish is disabled and enabled again. As long as the user has not moved
// the focus, Finish gets it back when it is enabled; once the user has tabbed elsewhere, it stays
// there.
TEST_F(WizardTest, TheKeyboardWaitsForTheButtonThatGoesOn) {
    first.next = IDD_THIRD;
    third.hasField = false;
    // The page comes up with Finish disabled, so the step that enables it is the first moment at
    // which Finish can take the focus.
    third.buttons = PSWIZB_BACK | PSWIZB_DISABLEDFINISH;
    const auto focus = [] { return ::GetDlgCtrlID(::GetFocus()); };
    const auto wait = [&] { sheet.SetWizardButtons(PSWIZB_BACK | PSWIZB_DISABLEDFINISH); };
    const auto finish = [&] { sheet.SetWizardButtons(PSWIZB_BACK | PSWIZB_FINISH); };
    const auto tab = [] { user::QueueKeys({VK_TAB}); };
    const Script script({
        [&] {
            ::SetFocus(::GetDlgItem(first.m_hWnd, IDC_NAME));
            Click(ID_WIZNEXT);
        },
        finish,
        [&] {
            EXPECT_EQ(focus(), ID_WIZFINISH);
            wait();
        },
        [&] {
            // Which control has the focus meanwhile is left open, but it must be one that can take
            // keys.
            EXPECT_TRUE(::IsWindowEnabled(::GetFocus()) && ::IsWindowVisible(::GetFocus()));
            // The user looks something up in another program.
            ::SetActiveWindow(nullptr);
            // Enabling Finish now must not activate the sheet. It decides where the focus goes
            // when the user comes back.
            finish();
        },
        [&] {
            EXPECT_EQ(::GetActiveWindow(), nullptr);
            ::SetActiveWindow(sheet.m_hWnd);
            EXPECT_EQ(focus(), ID_WIZFINISH);
            wait();
        },
        // All the way round to where it was, which is the user's own wish now.
        tab,
        tab,
        [&] {
            EXPECT_EQ(focus(), ID_WIZBACK);
            finish();
        },
        [&] {
            EXPECT_EQ(focus(), ID_WIZBACK);
            Click(IDCANCEL);
        },
    });
    EXPECT_EQ(sheet.DoModal(), IDCANCEL);
}

TEST_F(WizardTest, APageThatComesWhileTheUserWorksElsewhereWaitsForTheKeyboard) {
    const Script script({
        [&] {
            ::SetActiveWindow(nullptr);
            sheet.SetActivePage(1);
        },
        [&] {
            EXPECT_EQ(::GetActiveWindow(), nullptr);
            ::SetActiveWindow(sheet.m_hWnd);
            // The parent of the focused control is the page, so the focus is in the second page
            // and not on a button of the sheet.
            EXPECT_EQ(::GetParent(::GetFocus()), second.m_hWnd);
            Click(IDCANCEL);
        },
    });
    EXPECT_EQ(sheet.DoModal(), IDCANCEL);
}

TEST_F(WizardTest, APageMayChooseWhoGetsTheKeyboardBeforeTheWizardIsActive) {
    struct ChoosingPage : Page {
        using Page::Page;
        BOOL OnInitDialog() override {
            chosen.Create(WS_CHILD | WS_VISIBLE | WS_TABSTOP, CRect(7, 60, 99, 80), this, 1);
            // At this moment the sheet is not active yet, so the choice has to be kept until it
            // is.
            GotoDlgCtrl(&chosen);
            return Page::OnInitDialog();
        }
        CEdit chosen;
    } page(IDD_FIRST, PSWIZB_FINISH);
    CPropertySheet single(u"Test");
    single.AddPage(&page);
    single.SetWizardMode();
    ASSERT_EQ(::GetActiveWindow(), nullptr);
    const Script script({[&] {
        EXPECT_EQ(::GetFocus(), page.chosen.m_hWnd);
        // The user looks something up in another program.
        ::SetActiveWindow(nullptr);
        // Chooses another control while the sheet is inactive. This too must wait: nothing is
        // activated now, and IDC_NAME has the focus after the next activation.
        page.GotoDlgCtrl(page.GetDlgItem(IDC_NAME));
        EXPECT_EQ(::GetActiveWindow(), nullptr);
        ::SetActiveWindow(single.m_hWnd);
        EXPECT_EQ(::GetDlgCtrlID(::GetFocus()), IDC_NAME);
        single.EndDialog(IDCANCEL);
    }});
    EXPECT_EQ(single.DoModal(), IDCANCEL);
}

// Escape and WM_CLOSE both stand for Cancel, so neither may end the sheet while that button is
// disabled. Once it is enabled, the same key ends it.
TEST_F(WizardTest, CannotBeLeftWhileCancelIsDisabled) {
    const auto escape = [&] { user::QueueKeys({VK_ESCAPE}); };
    const Script script({
        [&] {
            ::EnableWindow(::GetDlgItem(sheet.m_hWnd, IDCANCEL), FALSE);
            escape();
            sheet.PostMessage(WM_CLOSE);
        },
        [&] {
            EXPECT_TRUE(sheet.IsWindowVisible());
            ::EnableWindow(::GetDlgItem(sheet.m_hWnd, IDCANCEL), TRUE);
            escape();
        },
    });
    EXPECT_EQ(sheet.DoModal(), IDCANCEL);
}

TEST_F(WizardTest, RunsAgainAfterItsEnd) {
    for (int run = 0; run < 2; ++run) {
        const Script script({[&] { Click(IDCANCEL); }});
        EXPECT_EQ(sheet.DoModal(), IDCANCEL);
    }
    // Each run makes the window of the page anew, so two runs give two.
    EXPECT_EQ(first.created, 2);
}

/// Refuses to be left while its field is empty.
class Strict : public CPropertyPage {
public:
    using CPropertyPage::CPropertyPage;
    BOOL OnKillActive() override { return GetDlgItem(IDC_NAME)->GetWindowTextLength() > 0; }
    BOOL OnApply() override {
        ++applied;
        return TRUE;
    }
    int applied = 0;
};

TEST(PropertySheetTest, TabsLeadToPagesThatLetTheUserGo) {
    TestProgram program;
    Strict first(IDD_FIRST);
    Strict second(IDD_SECOND);
    CPropertySheet sheet(u"Test");
    sheet.AddPage(&first);
    sheet.AddPage(&second);
    // Unlike SetCurSel, SetCurFocus makes the tab control notify its parent, so the sheet can ask
    // the page whether it may be left.
    const auto choose = [&](int tab) { sheet.GetTabControl()->SetCurFocus(tab); };
    const auto isApplyEnabled = [&] { return ::IsWindowEnabled(::GetDlgItem(sheet.m_hWnd, ID_APPLY_NOW)); };
    const Script script({
        [&] {
            // The field of the first page is still empty, so the page refuses, and the tab control
            // has to show tab 0 again.
            choose(1);
            EXPECT_EQ(sheet.GetActiveIndex(), 0);
            EXPECT_EQ(sheet.GetTabControl()->GetCurSel(), 0);
            first.SetDlgItemText(IDC_NAME, u"text");
            choose(1);
            EXPECT_EQ(sheet.GetActiveIndex(), 1);

            second.SetDlgItemText(IDC_NAME, u"text");
            // New text alone does not enable Apply; the page has to call SetModified.
            EXPECT_FALSE(isApplyEnabled());
            second.SetModified();
            EXPECT_TRUE(isApplyEnabled());
            // Sent and not posted, so the result can be checked in this same step.
            sheet.SendMessage(WM_COMMAND, ID_APPLY_NOW);
            // Apply reaches the first page too, although the second is the active one.
            EXPECT_EQ(first.applied, 1);
            EXPECT_FALSE(isApplyEnabled());
        },
        [&] { sheet.SendMessage(WM_COMMAND, IDOK); },
    });
    EXPECT_EQ(sheet.DoModal(), IDOK);
    // Once for Apply and once for OK.
    EXPECT_EQ(second.applied, 2);
}

/// Reads a list when it is left.
class Names : public CPropertyPage {
public:
    using CPropertyPage::CPropertyPage;
    BOOL OnInitDialog() override {
        list.Create(WS_CHILD | WS_VISIBLE | LVS_REPORT | LVS_EDITLABELS, CRect(0, 0, 90, 60), this, 1);
        list.InsertColumn(0, u"", LVCFMT_LEFT, 80);
        list.InsertItem(0, u"old");
        return CPropertyPage::OnInitDialog();
    }
    // Answers TRUE to LVN_ENDLABELEDIT, without which the list would drop the edited label, and 0
    // to other notifications. Returning TRUE says that the answer in result counts.
    BOOL OnNotify(WPARAM, LPARAM lParam, LRESULT* result) override {
        *result = reinterpret_cast<const NMHDR*>(lParam)->code == static_cast<UINT>(LVN_ENDLABELEDIT);
        return TRUE;
    }
    BOOL OnKillActive() override {
        // Reads the stored label, so an edit still open at this point would give the old text.
        read = list.GetItemText(0, 0);
        return TRUE;
    }
    CListCtrl list;
    CString read;
};

TEST(PropertySheetTest, APageThatIsLeftHasWhatIsBeingTyped) {
    TestProgram program;
    // The keys are captured by value, because the returned function is called after the parameter
    // is gone.
    const auto press = [](std::vector<int> keys) { return [keys](CPropertySheet&) { user::Keys(keys); }; };
    const std::function<void(CPropertySheet&)> ways[] = {press({VK_CONTROL, VK_TAB}), press({VK_CONTROL, VK_NEXT}),
                                                         [](CPropertySheet& sheet) {
                                                             CRect tab;
                                                             sheet.GetTabControl()->GetItemRect(1, &tab);
                                                             user::Click(*sheet.GetTabControl(), tab.CenterPoint());
                                                         }};
    // Ctrl+Tab, Ctrl+Page Down and a click on the second tab, each with a new sheet whose label is
    // being edited.
    for (const auto& leave : ways) {
        Names names(IDD_FIRST);
        CPropertyPage other(IDD_SECOND);
        CPropertySheet sheet(u"Test");
        sheet.AddPage(&names);
        sheet.AddPage(&other);
        ASSERT_TRUE(sheet.Create());
        sheet.SetActiveWindow();
        names.list.SetFocus();
        names.list.EditLabel(0);
        user::Type(u"new");
        leave(sheet);
        EXPECT_EQ(sheet.GetActiveIndex(), 1);
        EXPECT_EQ(names.read, u"new");
    }
}

TEST(PropertySheetTest, AllButtonsCanBeReachedWhateverTheSizeOfThePages) {
    TestProgram program;
    CRect work;
    ::SystemParametersInfo(SPI_GETWORKAREA, 0, &work, 0);
    for (const UINT id : {IDD_NARROW, IDD_TALL}) {
        SCOPED_TRACE(id);
        CPropertyPage page(id);
        CPropertySheet sheet(u"Test");
        sheet.AddPage(&page);
        ASSERT_TRUE(sheet.Create());
        CRect client;
        sheet.GetClientRect(&client);
        sheet.ClientToScreen(&client);
        for (const int button : {IDOK, IDCANCEL, ID_APPLY_NOW}) {
            CRect place;
            ::GetWindowRect(::GetDlgItem(sheet.m_hWnd, button), &place);
            // The intersection equals the button's place just when the button lies wholly inside
            // both. A button from 380 to 460 in a client area that ends at 400 would be cut to 380
            // to 400 and fail.
            EXPECT_EQ(place & client & work, place) << button;
        }
        sheet.DestroyWindow();
    }
}

TEST(PropertySheetTest, APageThatEndsLeavesItsSheet) {
    TestProgram program;
    CPropertySheet sheet(u"Test");
    Strict first(IDD_FIRST);
    sheet.AddPage(&first);
    {
        // Ends before the sheet does. Its destructor has to take it off the sheet, which would
        // otherwise keep a pointer to a page that is gone.
        Strict second(IDD_SECOND);
        sheet.AddPage(&second);
        ASSERT_EQ(sheet.GetPageCount(), 2);
    }
    ASSERT_EQ(sheet.GetPageCount(), 1);
    EXPECT_EQ(sheet.GetPage(0), &first);
}

TEST(PropertySheetTest, ThePagesOfARemovedSheetMayBeGivenToTheNext) {
    TestProgram program;
    CPropertyPage page(IDD_FIRST);
    auto sheet = std::make_unique<CPropertySheet>(u"Old");
    sheet->AddPage(&page);
    // The new sheet is built before the assignment destroys the old one, which must let go of the
    // page without destroying it.
    sheet = std::make_unique<CPropertySheet>(u"New");
    sheet->AddPage(&page);
    ASSERT_TRUE(sheet->Create());
    // Has to reach the new sheet. If the page still held on to the old one, Apply would stay
    // disabled here.
    page.SetModified();
    EXPECT_TRUE(::IsWindowEnabled(::GetDlgItem(sheet->m_hWnd, ID_APPLY_NOW)));
}

TEST(PropertySheetTest, ArrowsStayAmongTheButtons) {
    TestProgram program;
    Page page(IDD_FIRST, 0);
    CPropertySheet sheet(u"Test");
    sheet.AddPage(&page);
    const Script script({[&] {
        page.SetModified();
        const HWND last = ::GetDlgItem(sheet.m_hWnd, ID_APPLY_NOW);
        // Going on from the last button must wrap round to OK, and not run into the controls of
        // the page.
        EXPECT_EQ(::GetNextDlgGroupItem(sheet.m_hWnd, last, FALSE), ::GetDlgItem(sheet.m_hWnd, IDOK));
        user::QueueClick(::GetDlgItem(sheet.m_hWnd, IDCANCEL));
    }});
    EXPECT_EQ(sheet.DoModal(), IDCANCEL);
}

}  // namespace
