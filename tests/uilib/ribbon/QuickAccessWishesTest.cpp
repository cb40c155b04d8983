// The commands that somebody wants at hand are on the quick access toolbar, in the order in which they were put there,
// and run from there, also when the program is started again.

#include <algorithm>

#include "platform/app/controls/Edit.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/ribbon/FieldHands.h"
#include "tests/uilib/ribbon/Ribbon.h"
#include "uilib/ribbon/bar/RibbonQuickAccessCustomizeButton.h"
#include "uilib/ribbon/elements/RibbonCheckBox.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"
#include "uilib/toolbars/menus/ContextMenuManager.h"

namespace {

using Ids = std::vector<UINT>;

// An id tells where its element is: (id - kFirst) / 3 is the tab and the remainder the kind, 0 a
// button, 1 a field, 2 a check box. So 1005 is the check box on the second tab.
constexpr UINT kFirst = 1000;
constexpr int kButtons = 9;

// Plays a user who makes random changes to the toolbar. The list of wanted ids is kept beside the
// ribbon and changed with each action, and the toolbar's commands must equal it in content and
// order after each change.
class QuickAccessWishes : public RibbonTest {
protected:
    QuickAccessWishes() {
        for (int tab = 0; tab < 3; ++tab) {
            CZavuRibbonCategory& category = AddCategory(CString(static_cast<WCHAR>(u'A' + tab)));
            for (int button = 0; button < 3; ++button) {
                const UINT id = kFirst + static_cast<UINT>(3 * tab + button);
                CZavuRibbonPanel& panel = *category.AddPanel(CString(static_cast<WCHAR>(u'K' + button)));
                const CString name = u"Command " + CString(std::to_string(id).c_str());
                if (button == 0) {
                    AddButton(panel, id, name);
                } else if (button == 1) {
                    panel.AddNew<CZavuRibbonEdit>(id, 60, name);
                } else {
                    panel.AddNew<CZavuRibbonCheckBox>(id, name);
                }
            }
        }
        // Stands for the user's document. It has the focus at first, must get it back after a
        // field was used, and must stay empty, which shows that no key went astray.
        document.Create(WS_CHILD | WS_VISIBLE | ES_MULTILINE, CRect(300, 400, 700, 500), &frame, 1);
        Show();
    }

    // ---- the program ----

    void Start(const Ids& usual) {
        // The flags belong to the offered commands one by one, so only 1000 and 1001 are on the
        // toolbar at the start.
        ribbon.SetQuickAccessCommands(kOffered, {TRUE, TRUE, FALSE, FALSE});
        EXPECT_EQ(Toolbar().GetCommands(), usual);
        frame.RecalcLayout();
        user::Pump();
    }
    CZavuRibbonQuickAccessToolbar& Toolbar() { return ribbon.GetQuickAccessToolbar(); }

    // ---- the user ----

    void ChooseInMenu(user::Wish& wish, const CWnd& window, CPoint point, desktop::MouseButton button,
                      const std::vector<int>& keys) {
        wish.Note(button == desktop::MouseButton::Right ? "chooses in the menu of a right click" : "chooses in a menu");
        // The keys are a step of their own, because they are meant for the menu that the click
        // opens.
        user::OneByOne({[&] { user::QueueClick(window, point, button); },
                        [&] {
                            for (const int key : keys) {
                                user::QueueKeys({key});
                            }
                        }});
        // The choice must have closed the menu. One left open would take the input of the next
        // action.
        EXPECT_EQ(CZavuPopupMenu::GetActiveMenu(), nullptr);
    }
    /// On its page of the ribbon, or what a minimized one shows.
    std::pair<CWnd*, CZavuBaseRibbonElement*> Find(user::Wish& wish, UINT id) {
        // For id 1004 this is 4 / 3, the second tab.
        CZavuRibbonCategory& page = *ribbon.GetCategory(static_cast<int>(id - kFirst) / 3);
        // A minimized ribbon shows no page until a tab is pressed, even for the active category.
        if (ribbon.IsMinimized() || ribbon.GetActiveCategory() != &page) {
            wish.Press(ribbon, page.tab.rect.CenterPoint(), "its tab");
        }
        if (auto* const popup = dynamic_cast<CZavuRibbonPanelMenu*>(CZavuPopupMenu::GetActiveMenu())) {
            // The element comes with the window in whose coordinates its rectangle is, here the
            // popup's own bar.
            return {&popup->wndRibbonBar, popup->wndRibbonBar.GetCategory()->FindByID(id)};
        }
        return {&ribbon, page.FindByID(id)};
    }
    CZavuBaseRibbonElement& CopyOf(UINT id) {
        // The id must be on the toolbar, since the result of the search is used unchecked. Callers
        // look in the wanted list first.
        return **std::ranges::find(Toolbar().arButtons, id, [](const auto& each) { return each->nID; });
    }
    void Use(user::Wish& wish, UINT id) {
        CZavuBaseRibbonElement& copy = CopyOf(id);
        const auto* const field = dynamic_cast<CZavuRibbonEdit*>(&copy);
        if (!field) {
            // Emptied right before the press, so that the comparison below counts this one command
            // only.
            frame.commands.clear();
            wish.Press(ribbon, copy.rect.CenterPoint(), "the copy of " + std::to_string(id));
            EXPECT_EQ(frame.commands, Ids{id});
            return;
        }
        const CString text = wish.Pick({u"a", u"two words", u"12"});
        wish.Note("wants " + std::to_string(id) + " to be", text);
        GoInto(wish, *field);
        // Emptied only after going into the field, so that just the entry and the Enter key count.
        frame.commands.clear();
        wish.Enter(*field->pWndEdit, text);
        wish.Keys({VK_RETURN});
        EXPECT_EQ(frame.commands, Ids{id});
        // What was typed into the copy must also be the text of the element that the ribbon finds
        // for this command.
        EXPECT_EQ(ToUtf8(dynamic_cast<CZavuRibbonEdit&>(*ribbon.FindByID(id, FALSE, TRUE)).GetEditText()),
                  ToUtf8(text));
        // Enter gives the keyboard back to the document, and neither the text nor the Enter may
        // end up there.
        EXPECT_EQ(CWnd::GetFocus(), &document);
        EXPECT_EQ(document.GetWindowTextLength(), 0);
    }
    void Change(user::Wish& wish, Ids& wanted) {
        const UINT id = kFirst + static_cast<UINT>(wish.Number(0, kButtons - 1));
        const auto place = std::ranges::find(wanted, id);
        const bool isThere = place != wanted.end();
        const int way = wish.Number(1, 5);
        // Erases by the iterator found above, so it may run only once for each change and with the
        // list untouched until then. A new id goes to the end, as on the toolbar.
        const auto toggle = [&] { isThere ? void(wanted.erase(place)) : wanted.push_back(id); };
        if (way == 1) {
            const auto offered = std::ranges::find(kOffered, id);
            // The customize menu lists only the offered commands. For another id nothing happens,
            // and the caller compares an unchanged list.
            if (offered == kOffered.end()) {
                return;
            }
            wish.Note((isThere ? "wants no more " : "wants ") + std::to_string(id));
            // One Down for the first entry and one more for each after it: 1004 is third in
            // kOffered, so it takes three, then Enter.
            std::vector<int> keys(static_cast<std::size_t>(offered - kOffered.begin()) + 1, VK_DOWN);
            keys.push_back(VK_RETURN);
            ChooseInMenu(wish, ribbon, Toolbar().GetCustomizeButton()->rect.CenterPoint(), desktop::MouseButton::Left,
                         keys);
            toggle();
        } else if (way == 2 && isThere) {
            wish.Note("wants no more " + std::to_string(id));
            ChooseInMenu(wish, ribbon, CopyOf(id).rect.CenterPoint(), desktop::MouseButton::Right, {'R'});
            toggle();
        } else if (way <= 3) {
            // Reached by way 3, and by way 2 if the command is not on the toolbar yet. Then there
            // is no copy to click on, and it is added from its page.
            wish.Note((isThere ? "wants no more " : "wants ") + std::to_string(id));
            const auto [window, element] = Find(wish, id);
            ASSERT_TRUE(element);
            // The text of a field has no menu in a popup. Its name has.
            const CPoint name(element->rect.left + 4, element->rect.CenterPoint().y);
            // The same menu offers adding or removing, depending on whether the command is there,
            // so the key differs.
            user::OneByOne({[&] { user::QueueClick(*window, name, desktop::MouseButton::Right); },
                            [&] { user::QueueKeys({isThere ? 'R' : 'A'}); }});
            // With a minimized ribbon the page itself is a popup and can outlast the menu. It must
            // be closed before the next action.
            if (CZavuPopupMenu::GetActiveMenu()) {
                wish.Keys({VK_ESCAPE});
            }
            toggle();
        } else if (way == 4 && isThere) {
            Use(wish, id);
        } else if (way == 5) {
            wish.Note("wants the ribbon larger or smaller");
            const BOOL before = ribbon.IsMinimized();
            ChooseInMenu(wish, ribbon, Toolbar().GetCustomizeButton()->rect.CenterPoint(), desktop::MouseButton::Left,
                         {'N'});
            EXPECT_NE(ribbon.IsMinimized(), before);
        }
    }

    static inline const Ids kOffered = {kFirst, kFirst + 1, kFirst + 4, kFirst + 8};
    CEdit document;
};

TEST_F(QuickAccessWishes, WhatIsWantedIsAtHand) {
    const CZavuContextMenuManager menus;
    const auto fulfil = [&](user::Wish& wish) {
        for (CWnd* const window : std::initializer_list<CWnd*>{&frame, &ribbon}) {
            // Takes away the mirrored layout that the wish before may have left, then sets what
            // this wish asks for.
            window->ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        }
        document.SetFocus();
        document.SetWindowText(u"");
        Ids wanted = {kFirst, kFirst + 1};
        // The ribbon is the same for all wishes, so each begins by putting the usual commands
        // back.
        Start(wanted);
        for (int starts = wish.Number(1, 2); starts > 0; --starts) {
            for (int changes = wish.Number(1, 5); changes > 0; --changes) {
                Change(wish, wanted);
                EXPECT_EQ(Toolbar().GetCommands(), wanted);
            }
            wish.Note("comes back tomorrow");
            EXPECT_TRUE(ribbon.SaveState());
            // Stands for a new start with the usual two commands. Since this undoes all changes,
            // the list compared below can only come from the saved state.
            Start({kFirst, kFirst + 1});
            EXPECT_TRUE(ribbon.LoadState());
            user::Pump();
            EXPECT_EQ(Toolbar().GetCommands(), wanted);
        }
        // Otherwise the next wish would begin with a minimized ribbon.
        if (ribbon.IsMinimized()) {
            ribbon.ToggleMinimize();
        }
    };
    user::TryWishes(fulfil, 60);
}

}  // namespace
