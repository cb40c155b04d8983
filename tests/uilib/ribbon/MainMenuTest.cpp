/*
 * Opens the application menu of a ribbon with mouse and keys and checks its layout, commands,
 * sub-menus, recent files, search and colours. The fixture builds the menu; a test changes it or
 * the program's list of recent files, calls Show, and then Open, which clicks the application
 * button and gives the panel in the popup. From there the tests work on that panel, whose element
 * rectangles are in the coordinates of its parent window. What was run is read from the list of
 * commands that the frame keeps. A test that sets a look puts the usual one back at its end,
 * because the look is not part of the fixture.
 */
#include <ranges>

#include "platform/app/core/Ids.h"
#include "platform/app/frames/DocTemplate.h"
#include "platform/base/text/HostText.h"
#include "tests/hands/Keyboard.h"
#include "tests/uilib/ribbon/Ribbon.h"
#include "tests/uilib/themes/Contrast.h"
#include "tools/gallery/AllLooks.h"
#include "uilib/foundation/settings/AppWorkspace.h"
#include "uilib/ribbon/edits/RibbonEditCtrl.h"
#include "uilib/ribbon/menu/RecentFileButton.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/menu/RibbonMainPanel.h"
#include "uilib/ribbon/menu/RibbonRecentFilesList.h"
#include "uilib/ribbon/menu/RibbonSearchBox.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"
#include "uilib/themes/looks/2007/VisualManager2007.h"

namespace {

class MainMenu : public RibbonTest {
protected:
    MainMenu() {
        auto panel = std::make_unique<CZavuRibbonMainPanel>();
        // Taken before the panel moves into the ribbon, which owns it from then on. The pointer
        // lets tests change the menu before it is shown.
        menu = panel.get();
        ribbon.AddMainCategory(u"Menu")->AddPanel(std::move(panel));
        ribbon.SetApplicationButton(std::make_unique<CZavuRibbonMainButton>());
        // The foot and the right side are filled before the commands. The first test counts on
        // this order when it expects the commands at indexes 0 to 2 all the same.
        menu->AddToBottom(std::make_unique<CZavuRibbonSearchBox>());
        menu->AddToBottom(std::make_unique<CZavuRibbonButton>(1109, u"E&xit"));
        menu->SetRightElement(std::make_unique<CZavuRibbonRecentFilesList>(u"Recent files", TRUE));
        menu->AddNew<CZavuRibbonButton>(1101, u"&New");
        menu->AddSeparator();
        menu->AddNew<CZavuRibbonButton>(1102, u"&Print");
        menu->SetMinCommandWidth(150);

        // Material for the search. "&Paste" and "Page" both begin with "pa", and command 1001 is
        // in two categories, so that a search has a duplicate to drop.
        CZavuRibbonPanel& edit = *AddCategory(u"Home").AddPanel(u"Edit");
        AddButton(edit, 1001, u"&Paste");
        AddButton(edit, 1002, u"Page");
        AddButton(edit, 1003, u"Find");
        AddButton(*AddCategory(u"Insert").AddPanel(u"Texts"), 1001, u"&Paste");
    }
    // Null if no application menu is open after the click. While the menu is open the same click
    // closes it, so a test must not call this twice in a row.
    CZavuRibbonMainPanel* Open() {
        user::Click(ribbon, ribbon.pMainButton->rect.CenterPoint());
        return OpenPanel();
    }
    static CZavuRibbonMainPanel* OpenPanel() {
        // The active menu is the innermost one. While a sub-menu is open its panel is of another
        // class and the result is null, which tests use as the sign that a sub-menu has come. A
        // cast of a null pointer gives null too, so it needs no check of its own.
        auto* const popup = dynamic_cast<CZavuRibbonPanelMenu*>(CZavuPopupMenu::GetActiveMenu());
        return popup ? dynamic_cast<CZavuRibbonMainPanel*>(popup->wndRibbonBar.GetPanel()) : nullptr;
    }
    // Results that have no room keep an empty rectangle and do not count. The labels come with
    // their ampersands, as they were given.
    static std::vector<CString> Found(const CZavuRibbonMainPanel& panel) {
        std::vector<CString> labels;
        for (const auto& element : panel.arElements) {
            if (element->bSearchResult && !element->rect.IsRectEmpty()) {
                labels.push_back(element->strText);
            }
        }
        return labels;
    }

    static void Type(WCHAR character) {
        // Takes the letters a to z. The key code of a letter is that of its capital: 'p' is 15
        // after 'a', and 65 + 15 is 80, the code of 'P'.
        const int key = character - u'a' + 'A';
        const HWND window = ::GetActiveWindow();
        user::Send(window, hands::KeyDown(key));
        user::Send(window, hands::KeyUp(key));
    }

    CZavuRibbonMainPanel* menu = nullptr;
};

}  // namespace

TEST_F(MainMenu, ItsPartsStayApartInWhateverOrderTheyCome) {
    // The separator counts as a command here; the foot and the list of files do not, though they
    // were added first. They come behind the commands, with the exit button at index 5.
    EXPECT_EQ(menu->GetCommandCount(), 3);
    EXPECT_EQ(menu->GetElement(0)->GetID(), 1101u);
    EXPECT_TRUE(menu->GetElement(1)->IsSeparator());
    EXPECT_EQ(menu->GetElement(2)->GetID(), 1102u);
    EXPECT_EQ(menu->GetElement(5)->GetID(), 1109u);
    // The menu has to take commands and open even after it has been emptied.
    menu->RemoveAll();
    menu->AddNew<CZavuRibbonButton>(1101, u"New");
    EXPECT_EQ(menu->GetCommandCount(), 1);

    Show();
    CZavuRibbonMainPanel* const shown = Open();
    ASSERT_NE(shown, nullptr);
    EXPECT_FALSE(shown->GetElement(0)->rect.IsRectEmpty());
    user::Keys({VK_ESCAPE});
}

TEST_F(MainMenu, ACommandIsChosenAndItsPartsDoNotOverlap) {
    Show();
    CZavuRibbonMainPanel* const shown = Open();
    ASSERT_NE(shown, nullptr);
    for (const auto& first : shown->arElements) {
        EXPECT_FALSE(first->rect.IsRectEmpty()) << shown->GetIndex(first.get());
        for (const auto& second : shown->arElements) {
            CRect common;
            // Compares each pair in both orders and passes over an element with itself. Rectangles
            // that only touch have no common area, so neighbours may share an edge.
            EXPECT_TRUE(first == second || !common.IntersectRect(&first->rect, &second->rect));
        }
    }
    // Index 2 is the print command, behind the separator. One click has to run it once and close
    // the menu.
    user::Click(*shown->GetParentWnd(), shown->GetElement(2)->rect.CenterPoint());
    EXPECT_EQ(frame.commands, std::vector<UINT>{1102});
    EXPECT_EQ(CZavuPopupMenu::GetActiveMenu(), nullptr);

    ASSERT_NE(Open(), nullptr);
    user::Click(ribbon, ribbon.pMainButton->rect.CenterPoint());
    EXPECT_EQ(OpenPanel(), nullptr) << "the button closes it again";
}

TEST_F(MainMenu, ASubMenuTakesThePlaceOfTheRecentFiles) {
    auto& print = static_cast<CZavuRibbonButton&>(*menu->GetElement(2));
    // Must come before Show, like all changes to the menu here, so that the popup is made with the
    // sub-item.
    print.AddSubItem(std::make_unique<CZavuRibbonButton>(1103, u"Preview"));
    ribbon.pMainButton->SetKeys(u"F");
    Show();
    frame.SetFocus();
    for (const int key : {VK_MENU, int{'F'}}) {
        user::Keys({key});
    }
    const CZavuRibbonMainPanel* const shown = OpenPanel();
    ASSERT_NE(shown, nullptr) << "by its key tip";
    // Opened by keys, the menu has its first command highlighted at once, so the arrow keys below
    // start from there.
    EXPECT_EQ(shown->GetHighlighted(), shown->GetElement(0));
    // Kept in screen coordinates, because the sub-menu is a window of its own and can be compared
    // with the files only there.
    CRect files = shown->pElemOnRight->rect;
    shown->GetParentWnd()->ClientToScreen(&files);
    // Down goes from the first command over the separator to the print command, and Right opens
    // its sub-menu.
    for (const int key : {VK_DOWN, VK_RIGHT}) {
        user::Keys({key});
    }
    auto* const popup = dynamic_cast<CZavuRibbonPanelMenu*>(CZavuPopupMenu::GetActiveMenu());
    ASSERT_NE(popup, nullptr);
    ASSERT_EQ(OpenPanel(), nullptr);
    CRect place;
    popup->GetWindowRect(&place);
    // An intersection equal to the popup's own rectangle means that the popup lies wholly within
    // the place of the files. It also has to fill more than half of their height, although it has
    // a single item.
    EXPECT_EQ(place & files, place);
    EXPECT_GT(place.Height(), files.Height() / 2);
    user::Click(popup->wndRibbonBar, popup->wndRibbonBar.GetPanel()->FindByID(1103)->rect.CenterPoint());
    EXPECT_EQ(frame.commands, std::vector<UINT>{1103});
}

TEST_F(MainMenu, TheMenuOfACommandStaysOpenWhenTheMouseGoesThere) {
    static_cast<CZavuRibbonButton&>(*menu->GetElement(2))
        .AddSubItem(std::make_unique<CZavuRibbonButton>(1103, u"Preview"));
    Show();
    const CZavuRibbonMainPanel* const shown = Open();
    ASSERT_NE(shown, nullptr);
    const CWnd& items = *shown->GetParentWnd();
    const auto& print = dynamic_cast<CZavuRibbonButton&>(*shown->GetElement(2));
    ASSERT_FALSE(print.rectMenu.IsRectEmpty());
    user::Mouse(items, print.rectMenu.CenterPoint());
    // The sub-menu opens by itself after the mouse has rested on the arrow part, so the test waits
    // until the main panel is no longer the active one.
    ASSERT_TRUE(user::WaitFor([] { return !OpenPanel(); }));
    auto* const popup = dynamic_cast<CZavuRibbonPanelMenu*>(CZavuPopupMenu::GetActiveMenu());
    ASSERT_NE(popup, nullptr);
    // The way starts on the first command, not on the one that the sub-menu belongs to, and ends
    // on the item in the sub-menu. The popup has to outlast the other elements that the mouse
    // crosses.
    MoveAcross(items, shown->GetElement(0)->rect.CenterPoint(), popup->wndRibbonBar,
               popup->wndRibbonBar.GetPanel()->FindByID(1103)->rect.CenterPoint());
    EXPECT_EQ(CZavuPopupMenu::GetActiveMenu(), popup);
    // One Escape for each of the two menus; the loop ends early when the first has closed both.
    for (int key = 0; key < 2 && CZavuPopupMenu::GetActiveMenu(); ++key) {
        user::Keys({VK_ESCAPE});
    }
}

TEST_F(MainMenu, TheSearchBoxFindsCommandsOfTheRibbon) {
    // "Page" is found all the same at first, and falls away once the search is limited to enabled
    // commands.
    frame.disabled = {1002};
    Show();
    CZavuRibbonMainPanel* shown = Open();
    ASSERT_NE(shown, nullptr);
    user::Click(*shown->GetParentWnd(), shown->pSearchBox->rect.CenterPoint());
    Type(u'p');
    // A single letter does not start the search; the second one does.
    EXPECT_FALSE(shown->IsSearchMode());
    Type(u'a');
    // Typing must keep the same panel open, because the checks below go on using the pointer.
    ASSERT_EQ(OpenPanel(), shown);
    EXPECT_EQ(Found(*shown), (std::vector<CString>{u"&Paste", u"Page"}));
    EXPECT_TRUE(shown->GetElement(0)->rect.IsRectEmpty()) << "the commands make way";
    // Backspace leaves "p", which is too short again: the results go and the commands get their
    // places back.
    user::Keys({VK_BACK});
    EXPECT_EQ(Found(*shown), std::vector<CString>{});
    EXPECT_FALSE(shown->GetElement(0)->rect.IsRectEmpty());

    shown->SetSearchEnabledOnly(TRUE);
    Type(u'a');
    EXPECT_EQ(Found(*shown), std::vector<CString>{u"&Paste"});
    // Return runs the command that was found without an arrow key before it.
    user::Keys({VK_RETURN});
    EXPECT_EQ(frame.commands, std::vector<UINT>{1001});
    EXPECT_EQ(CZavuPopupMenu::GetActiveMenu(), nullptr);
}

TEST_F(MainMenu, ItsSearchBoxDoesNotStayOnTheRibbon) {
    Show();
    const auto countEdits = [this] {
        int count = 0;
        // Looks at the direct children of the ribbon. An edit control in the popup is the child of
        // another window and is not counted.
        for (CWnd* child = ribbon.GetWindow(GW_CHILD); child; child = child->GetWindow(GW_HWNDNEXT)) {
            count += child->IsWindowVisible() && dynamic_cast<CZavuRibbonEditCtrl*>(child);
        }
        return count;
    };
    ASSERT_NE(Open(), nullptr);
    EXPECT_EQ(countEdits(), 0);
    user::Keys({VK_ESCAPE});
    EXPECT_EQ(countEdits(), 0);
}

TEST_F(MainMenu, LongPathsOfOneFolderCanBeToldApart) {
    program.m_pRecentFileList = std::make_unique<CRecentFileList>(2);
    // Both paths are the same up to the file name and too long for the menu. If shortening cut off
    // their ends, the two buttons would look alike.
    const CString folder = u"/home/anna/Documents/Customers of the year 2026/All letters and bills";
    program.m_pRecentFileList->Add(folder + u"/Miller.txt");
    program.m_pRecentFileList->Add(folder + u"/Garcia.txt");
    Show();
    CZavuRibbonMainPanel* const shown = Open();
    ASSERT_NE(shown, nullptr);
    CWnd* const window = shown->GetParentWnd();
    window->UpdateWindow();
    const auto pictureOf = [&](const CZavuBaseRibbonElement& file) {
        CClientDC dc(window);
        std::vector<COLORREF> pixels;
        // Without the number.
        for (int y = file.rect.top + 2; y < file.rect.bottom - 2; ++y) {
            for (int x = file.rect.left + 40; x < file.rect.right; ++x) {
                pixels.push_back(dc.GetPixel(x, y));
            }
        }
        return pixels;
    };
    // The first button is the caption of the list, so the files begin at index 1.
    const auto& files = static_cast<CZavuRibbonRecentFilesList&>(*shown->pElemOnRight).arButtons;
    EXPECT_NE(pictureOf(*files[1]), pictureOf(*files[2]));
    // They use the room up to their pins.
    const CRect pin = dynamic_cast<const CZavuRibbonButton&>(*files[1]).rectMenu;
    // Whether column x has ink at the height of the pin: one pixel that differs from the one near
    // the top of the column is enough.
    const auto isWritten = [&](int x) {
        CClientDC dc(window);
        const COLORREF ground = dc.GetPixel(x, pin.top + 2);
        return std::ranges::any_of(std::views::iota(pin.top + 3, pin.bottom - 3),
                                   [&](int y) { return dc.GetPixel(x, y) != ground; });
    };
    // Goes left from the pin to the last column of the text. With a pin 20 pixels wide at 300 the
    // text has to reach at least 281.
    int end = pin.left - 1;
    while (!isWritten(end)) {
        --end;
    }
    EXPECT_LT(pin.left - end, pin.Width());

    // From the first command, Right leads to the first file; the caption is passed over.
    user::Keys({VK_DOWN});
    ASSERT_EQ(shown->GetHighlighted(), shown->GetElement(0));
    user::Keys({VK_RIGHT});
    EXPECT_EQ(shown->GetHighlighted(), files[1].get()) << "the one beside it";
    user::Keys({VK_ESCAPE});
}

TEST_F(MainMenu, RecentFilesAreListedAndOpened) {
    CZavuAppWorkspace workspace;
    // The pinned file comes first in the list. Its name has an ampersand, which must be doubled in
    // the label and single in the path that is opened.
    workspace.PinItem(TRUE, u"/data/Pinned & kept.txt", TRUE);
    program.m_pRecentFileList = std::make_unique<CRecentFileList>(18);
    // Counts down, because the file added last is listed first: 1.txt ends up before 2.txt.
    for (int i = 17; i > 0; --i) {
        CString path;
        path.Format(u"/data/%d.txt", i);
        program.m_pRecentFileList->Add(path);
    }
    // The same path as the pinned one but for its case. It must not give a second entry, so there
    // are 17 numbered files, the pinned one and the caption: 19 buttons.
    program.m_pRecentFileList->Add(u"/data/PINNED & KEPT.TXT");
    std::vector<CString> opened;
    program.AddDocTemplate(new FileKind([&](const CString& path) {
        opened.push_back(path);
        EXPECT_EQ(OpenPanel(), nullptr) << "the menu has gone before";
    }));

    Show();
    CZavuRibbonMainPanel* const shown = Open();
    ASSERT_NE(shown, nullptr);
    const auto& files = static_cast<CZavuRibbonRecentFilesList&>(*shown->pElemOnRight).arButtons;
    ASSERT_EQ(files.size(), 19u) << "the caption, and each file once";
    // The first nine files have their number as mnemonic and the tenth has the 0 of "10"; later
    // ones have no number. The pinned file takes number 1, so 1.txt is the second and 9.txt the
    // tenth.
    EXPECT_EQ(files[1]->strText, u"&1 /data/Pinned && kept.txt");
    EXPECT_EQ(files[2]->strText, u"&2 /data/1.txt");
    EXPECT_EQ(files[10]->strText, u"1&0 /data/9.txt");
    EXPECT_EQ(files[11]->strText, u"/data/10.txt");
    // The IDs follow the place in the list, so the second file has the first ID plus 1. The last
    // file is the eighteenth, beyond the sixteen commands, and is opened by its path instead.
    EXPECT_EQ(files[2]->GetID(), ID_FILE_MRU_FILE1 + 1u);
    EXPECT_EQ(files[18]->GetID(), CZavuRecentFileButton::kOpenByPath) << "there are commands for sixteen";

    auto& pinned = static_cast<CZavuRecentFileButton&>(*files[1]);
    EXPECT_TRUE(
        user::WaitForTip(*shown->GetParentWnd(), pinned.rectMenu.CenterPoint(), u"Unpin this file from the list"));
    // A click on the pin takes the file out of the pinned items at once but leaves the menu open
    // with the same buttons, so the same button can be clicked again below.
    user::Click(*shown->GetParentWnd(), pinned.rectMenu.CenterPoint());
    EXPECT_FALSE(pinned.IsPinned());
    EXPECT_TRUE(workspace.GetPinnedItems(TRUE).empty());
    EXPECT_EQ(opened, std::vector<CString>{}) << "the pin opens nothing";
    // A point near the left end of the button, away from the pin. The file opens some time after
    // the click, hence the wait.
    user::Click(*shown->GetParentWnd(), pinned.rect.TopLeft() + CSize(20, 8));
    EXPECT_TRUE(user::WaitFor([&] { return !opened.empty(); }));
    EXPECT_EQ(opened, std::vector<CString>{u"/data/Pinned & kept.txt"});
}

TEST_F(MainMenu, WithoutAMenuTheButtonIsLikeAnyOther) {
    // This main category has a plain panel, so there is no application menu to open and the button
    // sends its own command instead.
    ribbon.AddMainCategory(u"Menu")->AddPanel(u"No menu");
    ribbon.pMainButton->SetID(1200);
    Show();
    user::Click(ribbon, ribbon.pMainButton->rect.CenterPoint());
    EXPECT_EQ(OpenPanel(), nullptr);
    EXPECT_EQ(frame.commands, std::vector<UINT>{1200});
}

TEST_F(MainMenu, TheOwnerMayRemoveTheRibbonWhenItHearsOfTheMenu) {
    // Passed on as the way to build the application menu for a new ribbon.
    const auto fill = [](CZavuRibbonBar& bar) {
        auto panel = std::make_unique<CZavuRibbonMainPanel>();
        panel->AddToBottom(std::make_unique<CZavuRibbonSearchBox>());
        panel->AddNew<CZavuRibbonButton>(1101, u"&New");
        bar.AddMainCategory(u"Menu")->AddPanel(std::move(panel));
    };
    // A panel may be open if and only if the ribbon still exists: a menu that outlived its ribbon
    // fails here, and so does one that is missing beside a living ribbon.
    const int tried = RemoveRibbonAtEachMessage(
        {WM_COMMAND, WM_NOTIFY, WM_PARENTNOTIFY, WM_CTLCOLOREDIT, WM_INITMENUPOPUP}, fill,
        [](RibbonFrame&, const CZavuRibbonBar* bar) { EXPECT_EQ(OpenPanel() != nullptr, bar != nullptr); });
    // If no message had been met, the check above would never have run and the test would pass
    // without a result.
    EXPECT_GT(tried, 1);
}

TEST_F(MainMenu, EverythingInItCanBeReadInEveryLook) {
    auto& print = static_cast<CZavuRibbonButton&>(*menu->GetElement(2));
    print.AddSubItem(std::make_unique<CZavuRibbonButton>(1103, u"Preview"));
    Show();
    for (int look = 0; look < kLooks; ++look) {
        ChooseLook(look);
        user::Pump();
        CZavuRibbonMainPanel* const shown = Open();
        ASSERT_NE(shown, nullptr) << look;
        CWnd* const window = shown->GetParentWnd();
        // Measures one element with the mouse on it, since the highlight has colours of its own.
        // The ground is a pixel three rows below the top edge, above the text. The band searched
        // for text leaves out a quarter of the height at either end: of 24 rows it takes 6 to 17.
        const auto expectReadable = [&](const CZavuBaseRibbonElement& element) {
            user::Mouse(*window, element.rect.CenterPoint());
            window->UpdateWindow();
            CClientDC dc(window);
            CRect middle = element.rect;
            middle.DeflateRect(3, middle.Height() / 4);
            const COLORREF ground = dc.GetPixel(middle.CenterPoint().x, element.rect.top + 3);
            double best = 0;
            for (int x = middle.left; x < middle.right; ++x) {
                for (int y = middle.top; y < middle.bottom; ++y) {
                    // The best single pixel decides, because the edges of smoothed letters are
                    // blends with a lower contrast than their cores.
                    best = std::max(best, Contrast(dc.GetPixel(x, y), ground));
                }
            }
            EXPECT_GE(best, 4.4) << ToUtf8(element.strText) << " in look " << look;
        };
        // A plain command, one with a sub-menu and the button at the foot: each may be drawn in
        // its own way.
        for (const int index : {0, 2, 5}) {
            expectReadable(*shown->GetElement(index));
        }
        // The second Escape is for the sub-menu that the mouse may have opened on the print
        // command.
        user::Keys({VK_ESCAPE, VK_ESCAPE});
        user::Pump();
    }
    CZavuVisualManager::SetManagerClass(nullptr);
}

namespace {

/// Writes down what it draws like a button.
class ButtonLook : public CZavuVisualManager2007 {
    // The manager is created from its runtime class, which needs this declaration and its
    // counterpart below.
    DECLARE_DYNCREATE(ButtonLook)

public:
    COLORREF OnFillRibbonElementAsButton(CDC* dc, CZavuBaseRibbonElement* element) override {
        // Notes the ID and then lets the base class paint as usual. A set, so that it does not
        // matter how often the menu is painted.
        drawn.insert(element->GetID());
        return CZavuVisualManager2007::OnFillRibbonElementAsButton(dc, element);
    }

    // Static, because the test hands over only the class and has no pointer to the object that is
    // made from it.
    static inline std::set<UINT> drawn;
};

IMPLEMENT_DYNCREATE(ButtonLook, CZavuVisualManager2007)

}  // namespace

TEST_F(MainMenu, TheButtonsAtItsFootLookLikeButtons) {
    CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(ButtonLook));
    Show();
    ASSERT_NE(Open(), nullptr);
    // Paints the whole popup at once, so that the set is complete before it is compared.
    OpenPanel()->GetParentWnd()->RedrawWindow();
    // The exit button and nothing else: the commands of the list must be filled in another way.
    EXPECT_EQ(ButtonLook::drawn, std::set<UINT>{1109});
    user::Keys({VK_ESCAPE});
    CZavuVisualManager::SetManagerClass(nullptr);
}

TEST_F(MainMenu, OnALowScreenTheCommandsScrollAndTheFootStays) {
    // Sixty commands behind the three entries of the fixture, 63 in all, so that they do not fit
    // on the screen.
    for (UINT id = 1200; id < 1260; ++id) {
        menu->AddNew<CZavuRibbonButton>(id, u"Command");
    }
    program.m_pRecentFileList = std::make_unique<CRecentFileList>(2);
    program.m_pRecentFileList->Add(u"/data/A.txt");
    Show();
    CZavuRibbonMainPanel* const shown = Open();
    ASSERT_NE(shown, nullptr);
    CWnd& window = *shown->GetParentWnd();
    // An element that is partly scrolled out does not count as shown: its rectangle must lie
    // wholly in the client area.
    const auto isShown = [&](const CZavuBaseRibbonElement& element) {
        CRect client;
        window.GetClientRect(&client);
        return !element.rect.IsRectEmpty() && (element.rect & client) == element.rect;
    };
    CZavuBaseRibbonElement& exit = *shown->FindByID(1109);
    CZavuBaseRibbonElement& last = *shown->FindByID(1259);
    EXPECT_TRUE(isShown(exit));
    EXPECT_TRUE(isShown(*shown->pSearchBox));
    EXPECT_FALSE(isShown(last));
    // A wheel message carries screen coordinates. The fifth entry is one of the commands, so the
    // turn happens over the part that scrolls.
    CPoint middle = shown->GetElement(4)->rect.CenterPoint();
    window.ClientToScreen(&middle);
    // One notch towards the user for each turn, and more turns than there are entries, so that the
    // end is reached and turned against a few times.
    for (int turn = 0; turn < 70; ++turn) {
        user::Send(window, desktop::WheelInput{middle, -120, false});
    }
    EXPECT_TRUE(isShown(last));
    EXPECT_TRUE(isShown(exit));
    // The commands scroll above the foot and not under it.
    EXPECT_TRUE((last.rect & exit.rect).IsRectEmpty());
    for (int turn = 0; turn < 70; ++turn) {
        user::Send(window, desktop::WheelInput{middle, 120, false});
    }
    EXPECT_TRUE(isShown(*shown->GetElement(0)));

    const auto& file = *static_cast<CZavuRibbonRecentFilesList&>(*shown->pElemOnRight).arButtons[1];
    user::Mouse(window, file.rect.CenterPoint());
    // Upwards from a file the highlight must not land on something lower, although the commands
    // beside it have been scrolled.
    user::Keys({VK_UP});
    ASSERT_TRUE(shown->GetHighlighted());
    EXPECT_LE(shown->GetHighlighted()->rect.top, file.rect.top);

    // The keys go through all of them.
    user::Keys({VK_HOME});
    // From the first command, one step leads over the separator to the print command and sixty
    // more through the added ones, so step 61 ends on 1259. After each step the highlighted
    // command has to be scrolled into view.
    for (int step = 0; step < 61; ++step) {
        user::Keys({VK_DOWN});
        ASSERT_TRUE(shown->GetHighlighted() && isShown(*shown->GetHighlighted())) << step;
    }
    EXPECT_EQ(shown->GetHighlighted(), &last);
    user::Keys({VK_RETURN});
    EXPECT_EQ(frame.commands, Commands{1259});
}

TEST_F(MainMenu, TheSearchFindsTheItemsOfAMenuAndNotTheMenu) {
    CZavuRibbonButton& options = AddButton(*ribbon.GetCategory(0)->GetPanel(0), 1010, u"Paste as");
    // The button then only opens its menu and has no command to run, so it must not turn up among
    // the results though its label matches.
    options.bIsDefaultCommand = FALSE;
    options.AddSubItem(std::make_unique<CZavuRibbonButton>(1011, u"Paste Text"));
    Show();
    CZavuRibbonMainPanel* const shown = Open();
    ASSERT_NE(shown, nullptr);
    // Asks for the results directly, without typing. The small letters must find labels with a
    // capital.
    shown->ShowSearchResults(u"paste");
    EXPECT_EQ(Found(*shown), (std::vector<CString>{u"&Paste", u"Paste Text"}));
    for (int key = 0; key < 2 && CZavuPopupMenu::GetActiveMenu(); ++key) {
        user::Keys({VK_ESCAPE});
    }
}
