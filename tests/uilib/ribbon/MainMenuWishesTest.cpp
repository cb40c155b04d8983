// From the application menu people open one of the files that they had open last, keep some of them at hand, and look
// up commands by their names.

#include <algorithm>

#include "platform/app/controls/Edit.h"
#include "platform/app/core/RecentFileList.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/ribbon/Ribbon.h"
#include "uilib/foundation/settings/AppWorkspace.h"
#include "uilib/ribbon/edits/RibbonEditCtrl.h"
#include "uilib/ribbon/menu/RecentFileButton.h"
#include "uilib/ribbon/menu/RibbonMainPanel.h"
#include "uilib/ribbon/menu/RibbonRecentFilesList.h"
#include "uilib/ribbon/menu/RibbonSearchBox.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"

namespace {

// The command of a name is this number plus its index: "Size", at index 8, has 1008.
constexpr UINT kFirst = 1000;
// Many of them begin alike, have the mnemonic in the middle or hold the name of another, so a few
// letters can give several results and the wanted one has to be picked from them.
constexpr LPCTSTR kNames[] = {u"&Paste",     u"Page",       u"Paste &special", u"Find", u"Font",
                              u"Font si&ze", u"Print &all", u"&Größe",         u"Size", u"&Save"};

class MainMenuWishes : public RibbonTest {
protected:
    MainMenuWishes() {
        program.m_pRecentFileList = std::make_unique<CRecentFileList>(9);
        // The menu is as high as the list of files, and commands that are found are seen only where they fit.
        for (const LPCTSTR path : {u"/data/1.txt", u"/data/2.txt", u"/data/3.txt"}) {
            program.m_pRecentFileList->Add(path);
        }
        // Paths are kept in UTF-8, so that they can be compared with the path read from the
        // button.
        program.AddDocTemplate(new FileKind([&](const CString& path) { opened.push_back(ToUtf8(path)); }));
        auto panel = std::make_unique<CZavuRibbonMainPanel>();
        CZavuRibbonMainPanel& menu = *panel;
        ribbon.AddMainCategory(u"Menu")->AddPanel(std::move(panel));
        ribbon.SetApplicationButton(std::make_unique<CZavuRibbonMainButton>());
        menu.AddToBottom(std::make_unique<CZavuRibbonSearchBox>());
        menu.SetRightElement(std::make_unique<CZavuRibbonRecentFilesList>(u"Recent files", TRUE));
        menu.AddNew<CZavuRibbonButton>(2101, u"&New");
        menu.SetMinCommandWidth(150);
        CZavuRibbonPanel* edit = nullptr;
        // Five names to a category: 0 to 4 go to the first and 5 to 9 to the second. Index 0
        // creates the first panel, so the pointer is set before it is used.
        for (UINT name = 0; name < std::size(kNames); ++name) {
            if (name % 5 == 0) {
                edit = AddCategory(name == 0 ? u"Home" : u"More").AddPanel(u"Edit");
            }
            AddButton(*edit, kFirst + name, kNames[name]);
        }
        // Commands 1000, 1004 and 1008, that is "&Paste", "Font" and "Size", also go through Ask.
        // The checks on menu and focus after each wish must hold for these too.
        frame.onCommand = [](UINT id) {
            if (id % 4 == 0) {
                Ask();
            }
        };
        // The window in which the user works. It has the focus before each wish and must have it
        // again afterwards.
        document.Create(WS_CHILD | WS_VISIBLE | ES_MULTILINE, CRect(300, 400, 700, 500), &frame, 1);
        Show();
    }

    CZavuRibbonMainPanel& Open(user::Wish& wish) {
        wish.Press(ribbon, ribbon.pMainButton->rect.CenterPoint(), "the application button");
        auto* const popup = dynamic_cast<CZavuRibbonPanelMenu*>(CZavuPopupMenu::GetActiveMenu());
        // A cast to a reference throws when the popup shows some other panel, so nothing goes on
        // with the wrong one.
        return dynamic_cast<CZavuRibbonMainPanel&>(*popup->wndRibbonBar.GetPanel());
    }

    // ---- files ----

    std::vector<CZavuRecentFileButton*> Files(CZavuRibbonMainPanel& menu) {
        std::vector<CZavuRecentFileButton*> files;
        for (const auto& each : static_cast<CZavuRibbonRecentFilesList&>(*menu.pElemOnRight).arButtons) {
            // The caption is not a file button and is left out, so index 0 is the first file here.
            if (auto* const file = dynamic_cast<CZavuRecentFileButton*>(each.get())) {
                files.push_back(file);
            }
        }
        return files;
    }
    void OpenFile(user::Wish& wish) {
        CZavuRibbonMainPanel& menu = Open(wish);
        const std::vector<CZavuRecentFileButton*> files = Files(menu);
        const int number = wish.Number(0, static_cast<int>(files.size()) - 1);
        CZavuRecentFileButton& file = *files[number];
        // Copied before anything is pressed, because the button may be gone once the file opens.
        const std::string path = ToUtf8(file.GetPath());
        wish.Note("wants " + path);
        // The pin may be changed first. That must neither open the file nor close the menu, and
        // the file has to keep its place: its number and its button are used right after.
        if (wish.Maybe(3)) {
            const BOOL wasPinned = file.IsPinned();
            wish.Click(*menu.GetParentWnd(), file.rectMenu.CenterPoint(), "its pin");
            EXPECT_NE(file.IsPinned(), wasPinned);
        }
        // The files 0 to 8 have the keys '1' to '9'. One further down can only be pressed.
        if (wish.Maybe() && number < 9) {
            wish.Keys({'1' + number});
        } else {
            wish.Press(*menu.GetParentWnd(), file.rect.TopLeft() + CSize(20, 8), "its name");
        }
        // Ends when a file has opened or a menu is still there. In the second case nothing was
        // opened, and the comparison below reports it without a long wait.
        user::WaitFor([&] { return !opened.empty() || CZavuPopupMenu::GetActiveMenu(); });
        EXPECT_EQ(opened, std::vector{path});
    }

    // ---- commands ----

    void FindCommand(user::Wish& wish) {
        const int number = wish.Number(0, static_cast<int>(std::size(kNames)) - 1);
        CString name(kNames[number]);
        wish.Note("looks for", name);
        // Nobody types the mark of the mnemonic: "Paste &special" is looked up as "Paste special".
        name.Remove(u'&');
        CZavuRibbonMainPanel& menu = Open(wish);
        wish.Click(*menu.GetParentWnd(), menu.pSearchBox->rect.CenterPoint(), "the search box");
        // At least two letters, since a single one does not start the search. For "Find" that is
        // "Fi", "Fin" or "Find".
        const CString typed = name.Left(wish.Number(2, name.GetLength()));
        // Written as in the label or in small letters; both have to find the command.
        wish.TypeWithSlips(wish.Maybe() ? typed : wish.InSmallLetters(typed));
        std::vector<CZavuBaseRibbonElement*> found;
        for (const auto& element : menu.arElements) {
            if (element->bSearchResult && !element->rect.IsRectEmpty()) {
                found.push_back(element.get());
            }
        }
        // Compared by command and not by label, because several of the results may begin with what
        // was typed.
        const auto wanted = std::ranges::find(found, kFirst + static_cast<UINT>(number),
                                              [](const CZavuBaseRibbonElement* each) { return each->nID; });
        // On failure this leaves only the function and not the test, with the menu still open. The
        // caller closes it.
        ASSERT_NE(wanted, found.end()) << "not found";
        if (wish.Maybe()) {
            wish.Press(*menu.GetParentWnd(), (*wanted)->rect.CenterPoint(), "it");
        } else {
            // No key is needed if the wanted result is highlighted already. Twelve steps are more
            // than there are names, so the loop ends even if the highlight never gets there.
            for (int steps = 0; menu.GetHighlighted() != *wanted && steps < 12; ++steps) {
                wish.Keys({VK_DOWN});
            }
            wish.Keys({VK_RETURN});
        }
        EXPECT_EQ(frame.commands, std::vector<UINT>{kFirst + static_cast<UINT>(number)});
    }

    // Made before the body of the constructor runs, so it is there when the menu with its pins is
    // built.
    CZavuAppWorkspace workspace;
    CEdit document;
    std::vector<std::string> opened;
};

TEST_F(MainMenuWishes, TheFileOpensAndTheCommandRunsThatWasMeant) {
    const auto fulfil = [&](user::Wish& wish) {
        for (CWnd* const window : std::initializer_list<CWnd*>{&frame, &ribbon}) {
            // Takes the right-to-left style away and adds what this wish asks for, so the
            // direction does not carry over from the round before. The layout must be done anew
            // after it.
            window->ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        }
        frame.RecalcLayout();
        // One to nine files out of twelve names: some repeat and move to the front, and the list
        // holds no more than nine. The files of earlier rounds stay in it.
        for (int count = wish.Number(1, 9); count > 0; --count) {
            program.m_pRecentFileList->Add(u"/data/" + CString(std::to_string(wish.Number(1, 12)).c_str()) + u".txt");
        }
        for (int times = wish.Number(1, 3); times > 0; --times) {
            document.SetFocus();
            // Both records are emptied before each wish, because the comparisons expect exactly
            // one entry.
            opened.clear();
            frame.commands.clear();
            wish.Maybe() ? OpenFile(wish) : FindCommand(wish);
            EXPECT_EQ(CZavuPopupMenu::GetActiveMenu(), nullptr);
            EXPECT_EQ(CWnd::GetFocus(), &document);
            // After a failure a menu may still be open. It is closed here so that the next wish
            // does not start inside it.
            while (CZavuPopupMenu::GetActiveMenu()) {
                wish.Keys({VK_ESCAPE});
            }
        }
    };
    user::TryWishes(fulfil, 60);
}

}  // namespace
