// Whoever has no hand free for the mouse reads the labels that Alt brings, and types them: the command runs that they
// wanted, and no other.

#include <algorithm>

#include "platform/app/controls/Edit.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/ribbon/Ribbon.h"
#include "uilib/ribbon/keys/RibbonKeyTip.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"

namespace {

constexpr UINT kFirst = 1000;

class KeyWishes : public RibbonTest {
protected:
    KeyWishes() {
        frame.onCommand = [](UINT id) {
            if (id % 4 == 0) {
                Ask();
            }
        };
        document.Create(WS_CHILD | WS_VISIBLE | ES_MULTILINE, CRect(300, 400, 700, 500), &frame, 1);
        Show();
    }

    /// Of one or two letters, and none begins with another.
    class Labels {
    public:
        CString New(user::Wish& wish) {
            CString label;
            do {
                label = CString(static_cast<WCHAR>(u'A' + wish.Number(0, 25)));
                if (wish.Maybe()) {
                    label += static_cast<WCHAR>(wish.Maybe(3) ? u'0' + wish.Number(0, 9) : u'A' + wish.Number(0, 25));
                }
            } while (std::ranges::any_of(given, [&](const CString& other) {
                return other.View().starts_with(label.View()) || label.View().starts_with(other.View());
            }));
            given.push_back(label);
            return u"\n" + label;
        }

    private:
        std::vector<CString> given;
    };

    void Fill(user::Wish& wish) {
        ribbon.RemoveAllCategories();
        commands = 0;
        Labels ofTabs;
        for (int tabs = wish.Number(1, 4); tabs > 0; --tabs) {
            CZavuRibbonCategory& category = AddCategory(u"Tab" + ofTabs.New(wish));
            Labels ofElements;
            for (int panels = wish.Number(1, 3); panels > 0; --panels) {
                CZavuRibbonPanel& panel = *category.AddPanel(u"Panel" + ofElements.New(wish));
                panel.bAlwaysCollapsed = wish.Maybe(4);
                for (int buttons = wish.Number(1, 4); buttons > 0; --buttons) {
                    CZavuRibbonButton& button = AddButton(panel, NextId(), u"Button" + ofElements.New(wish));
                    if (wish.Maybe(4)) {
                        button.nID = 0;
                        for (const LPCTSTR item : {u"&Sort", u"&Group", u"&Erase"}) {
                            button.AddSubItem(std::make_unique<CZavuRibbonButton>(NextId(), item));
                        }
                    }
                }
            }
        }
        ribbon.SetActiveCategory(ribbon.GetCategory(0));
        ribbon.SetQuickAccessCommands({kFirst});
        frame.RecalcLayout();
        user::Pump();
    }
    UINT NextId() { return kFirst + static_cast<UINT>(commands++); }

    /// What shows of them once the program is idle.
    std::vector<CZavuRibbonKeyTip*> Tips() const {
        if (auto* const popup = dynamic_cast<CZavuRibbonPanelMenu*>(CZavuPopupMenu::GetActiveMenu())) {
            popup->wndRibbonBar.SendMessage(WM_IDLEUPDATECMDUI, TRUE);
        }
        std::vector<CZavuRibbonKeyTip*> tips;
        for (const auto& tip : ribbon.arKeyTips) {
            if (tip->m_hWnd && tip->IsWindowVisible() && tip->GetElement()) {
                tips.push_back(tip.get());
            }
        }
        return tips;
    }
    /// How near to the command this leads: 0 is the command itself, -1 is another way.
    int DistanceBy(const CZavuBaseRibbonElement& shown, UINT command) {
        if (shown.nID == command) {
            return 0;
        }
        if (const_cast<CZavuBaseRibbonElement&>(shown).FindByID(command)) {
            return 1;
        }
        for (int tab = 0; tab < ribbon.GetCategoryCount(); ++tab) {
            CZavuRibbonCategory& category = *ribbon.GetCategory(tab);
            if (!category.FindByID(command)) {
                continue;
            }
            if (&shown == &category.tab) {
                return 3;
            }
            for (const auto& panel : category.arPanels) {
                if (shown.nID == panel->collapsedButton.nID && panel->FindByID(command)) {
                    return 2;
                }
            }
        }
        return -1;
    }

    CEdit document;
    int commands = 0;
};

TEST_F(KeyWishes, TheLabelsLeadToTheWantedCommand) {
    const auto fulfil = [&](user::Wish& wish) {
        for (CWnd* const window : std::initializer_list<CWnd*>{&frame, &ribbon}) {
            window->ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        }
        if (ribbon.IsMinimized()) {
            ribbon.ToggleMinimize();
        }
        Fill(wish);
        if (wish.Maybe(3)) {
            wish.Note("has minimized the ribbon");
            ribbon.ToggleMinimize();
        }
        document.SetFocus();
        document.SetWindowText(u"");
        user::Pump();
        for (int times = wish.Number(1, 3); times > 0; --times) {
            const UINT command = kFirst + static_cast<UINT>(wish.Number(0, commands - 1));
            if (!ribbon.FindByID(command, FALSE, TRUE)) {
                continue;  // that is a button with a menu
            }
            wish.Note("wants " + std::to_string(command));
            frame.commands.clear();
            std::vector<int> typed = {wish.Pick({VK_MENU, VK_F10})};
            wish.Keys(typed);
            for (int steps = 0; frame.commands.empty() && steps < 6; ++steps) {
                CZavuRibbonKeyTip* best = nullptr;
                int least = 9;
                for (CZavuRibbonKeyTip* const tip : Tips()) {
                    if (const int distance = DistanceBy(*tip->GetElement(), command);
                        distance >= 0 && distance < least) {
                        best = tip;
                        least = distance;
                    }
                }
                if (!best) {
                    break;
                }
                const CString keys = best->GetKeys();
                wish.Note("reads", keys);
                for (int key = 0; key < keys.GetLength(); ++key) {
                    wish.Keys({keys[key]});
                    typed.push_back(keys[key]);
                }
            }
            EXPECT_EQ(frame.commands, std::vector<UINT>{command});
            // Who knows the way doesn't wait for the labels.
            wish.Note("types all of it at once");
            frame.commands.clear();
            for (const int key : typed) {
                user::QueueKeys({key});
            }
            user::Pump();
            EXPECT_EQ(frame.commands, std::vector<UINT>{command});
            EXPECT_EQ(CWnd::GetFocus(), &document);
            EXPECT_EQ(document.GetWindowTextLength(), 0);
            EXPECT_EQ(CZavuPopupMenu::GetActiveMenu(), nullptr);
            while (CZavuPopupMenu::GetActiveMenu()) {
                wish.Keys({VK_ESCAPE});
            }
        }
    };
    user::TryWishes(fulfil, 40);
}

}  // namespace
