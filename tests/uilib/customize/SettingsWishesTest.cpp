// Whoever sets up a program finds it that way, also when it is started again.

#include <algorithm>
#include <map>
#include <sstream>

#include "platform/app/controls/CheckListBox.h"
#include "platform/app/controls/ListCtrl.h"
#include "platform/controls/StandardControls.h"
#include "platform/controls/boxes/ComboBoxMessages.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "tests/uilib/customize/CustomizedFrame.h"
#include "tests/uilib/customize/Shortcuts.h"
#include "uilib/customize/pages/MouseManager.h"

namespace {

/// One kind of what a program lets its users set.
class Setting {
public:
    virtual ~Setting() = default;
    // Makes one random change through the open sheet and records it in the object's own model.
    // What the user gives up must leave the model as it was.
    virtual void Change(user::Wish& wish) = 0;
    // Compares the running program with that model. This runs right after a start and again once
    // the sheet is closed, so it must not need the sheet.
    virtual void ExpectIn(user::Wish& wish, CustomizedFrame& frame) = 0;
};

class Keys : public Setting {
public:
    void Change(user::Wish& wish) override {
        CPropertyPage& page = Page(u"Keyboard");
        const auto& [category, command, id] = wish.Pick(kCommands);
        wish.Note("wants a key for", command);
        auto& categories = Control<CComboBox>(page, IDC_ZAVU_CATEGORY);
        categories.SetFocus();
        // Home and then Down walk the categories as a user would. The limit of nine steps ends the
        // walk if the category is missing, where FindStringExact would keep answering -1.
        wish.Keys({VK_HOME});
        for (int steps = 0; steps < 9 && categories.GetCurSel() != categories.FindStringExact(-1, category); ++steps) {
            wish.Keys({VK_DOWN});
        }
        ChooseRow(wish, Control<CListBox>(page, IDC_ZAVU_KEY_COMMANDS), command);
        auto& current = Control<CListBox>(page, IDC_ZAVU_CURRENT_KEYS);
        const UINT number = id;
        const auto ofCommand = [number](const auto& each) { return each.second == number; };
        EXPECT_EQ(current.GetCount(), std::ranges::count_if(wanted, ofCommand));
        if (current.GetCount() > 0 && wish.Maybe(3)) {
            // Takes the first row each time, as the rows move up after a removal. The model then
            // drops the pairs of this command in one go.
            while (current.GetCount() > 0) {
                CString name;
                current.GetText(0, name);
                ChooseRow(wish, current, name);
                PressButton(wish, page, IDC_ZAVU_KEY_REMOVE);
            }
            std::erase_if(wanted, ofCommand);
            return;
        }
        wish.Click(*page.GetDlgItem(IDC_ZAVU_NEW_KEY), {10, 5}, "the field");
        Shortcut shortcut = NewShortcut(wish);
        Press(wish, shortcut, wish.Maybe(4));
        // Three cases: the shortcut is already this command's, so Assign stays disabled; it
        // belongs to another command, which loses it; or it is free. Giving Ctrl+N to ID_OPEN at
        // the start turns {Ctrl+N, ID_NEW} into {Ctrl+N, ID_OPEN}, so that a shortcut never occurs
        // twice.
        const auto same = std::ranges::find(wanted, shortcut, &std::pair<Shortcut, UINT>::first);
        if (same != wanted.end() && same->second == id) {
            EXPECT_FALSE(page.GetDlgItem(IDC_ZAVU_KEY_ASSIGN)->IsWindowEnabled());
            return;
        }
        if (same != wanted.end()) {
            wanted.erase(same);
        }
        PressButton(wish, page, IDC_ZAVU_KEY_ASSIGN);
        wanted.emplace_back(shortcut, id);
    }
    void ExpectIn(user::Wish& wish, CustomizedFrame& frame) override {
        for (const auto& [shortcut, command] : wanted) {
            frame.commands.clear();
            Press(wish, shortcut, false);
            EXPECT_EQ(frame.commands, Commands{command});
        }
    }

private:
    static constexpr std::tuple<LPCTSTR, LPCTSTR, UINT> kCommands[] = {
        {u"File", u"New", ID_NEW}, {u"File", u"Open", ID_OPEN}, {u"Edit", u"Cut", ID_CUT}, {u"Edit", u"Copy", ID_COPY}};

    // Must match what the program offers a new user, since the first check runs before any change.
    std::vector<std::pair<Shortcut, UINT>> wanted = {{{{VK_CONTROL}, 'N'}, ID_NEW}};
};

class Bars : public Setting {
public:
    void Change(user::Wish& wish) override {
        CPropertyPage& page = Page(u"Toolbars");
        auto& list = Control<CCheckListBox>(page, IDC_ZAVU_TOOLBAR_LIST);
        // Standard counts in the size too, so a size equal to the limit still leaves room for one
        // more: with a limit of 3, Standard and two own bars make 3, and a third may come.
        if (wanted.size() <= CustomizedFrame::kMostUserBars && wish.Maybe(3)) {
            if (const CString name = Name(wish, page, IDC_ZAVU_TOOLBAR_NEW); !name.IsEmpty()) {
                wanted[name] = {.isVisible = true};
            }
            return;
        }
        const auto bar = std::next(wanted.begin(), wish.Number(0, static_cast<int>(wanted.size()) - 1));
        const CString name = bar->first;
        ChooseRow(wish, list, name);
        // Renaming and deleting, ways 3 and 4, are not drawn for Standard. It therefore stays in
        // the map, which is never empty when a bar is picked.
        const int way = wish.Number(1, name == kStandard ? 2 : 4);
        if (way == 1) {
            Toggle(wish, list);
            bar->second.isVisible = !bar->second.isVisible;
        } else if (way == 2) {
            PressButton(wish, page, IDC_ZAVU_TEXT_LABELS);
            bar->second.hasLabels = !bar->second.hasLabels;
        } else if (way == 3) {
            if (const CString next = Name(wish, page, IDC_ZAVU_TOOLBAR_RENAME); !next.IsEmpty()) {
                // Moving the node to the new key keeps visibility and labels. The insertion cannot
                // collide, as Name() passes over names in use.
                auto moved = wanted.extract(bar);
                moved.key() = next;
                wanted.insert(std::move(moved));
            }
        } else {
            const int answer = wish.Maybe(3) ? IDNO : IDYES;
            // Queued before the press, because the question comes up during it. After No the model
            // stays as it is.
            Answer(answer);
            PressButton(wish, page, IDC_ZAVU_TOOLBAR_DELETE);
            if (answer == IDYES) {
                wish.Note("says Yes");
                wanted.erase(bar);
            }
        }
    }
    void ExpectIn(user::Wish&, CustomizedFrame& frame) override {
        std::map<CString, Bar> there;
        for (const CZavuToolBar* const bar : CZavuToolBar::GetAllToolbars()) {
            if (bar != &frame.menuBar && bar->IsShownInToolbarsList()) {
                CString name;
                bar->GetWindowText(name);
                there[name] = {bar->IsVisible() != FALSE, bar->bTextLabels != FALSE};
            }
        }
        // Compared as text, so that a failure shows readable lines such as "Zoo, hidden, with
        // labels". Both maps are sorted by name, so the order in which the bars were made does not
        // matter.
        EXPECT_EQ(Tell(there), Tell(wanted));
    }

private:
    static constexpr LPCTSTR kStandard = u"Standard";
    struct Bar {
        bool isVisible = false;
        bool hasLabels = false;
    };
    static std::string Tell(const std::map<CString, Bar>& bars) {
        std::ostringstream text;
        for (const auto& [name, bar] : bars) {
            text << ToUtf8(name) << (bar.isVisible ? "" : ", hidden") << (bar.hasLabels ? ", with labels" : "") << '\n';
        }
        return text.str();
    }

    /// In the dialog that the button opens. Answers nothing when that was given up.
    CString Name(user::Wish& wish, CWnd& page, int button) const {
        CString name;
        // Draws again until the name is free, which needs at least one of the seven to be unused.
        // A renamed bar thus never gets its present name again.
        do {
            name = wish.Pick({u"Mine", u"two words", u"Größe 12", u"R&D", u"a", u"Zoo", u"50 %s"});
        } while (wanted.contains(name));
        // Drawn before the dialog opens, since both the task and the return value depend on it.
        // The task refers to locals, so it has to run before this method returns.
        const bool isGivenUp = wish.Maybe(5);
        InNextDialog([&wish, &name, isGivenUp](HWND dialog) {
            wish.Enter(::GetDlgItem(dialog, IDC_ZAVU_TOOLBAR_NAME), name);
            LeaveDialog(wish, dialog, isGivenUp);
        });
        PressButton(wish, page, button);
        return isGivenUp ? CString() : name;
    }
    // Works on the selected row, which the caller has to choose first. The click aims at the box,
    // 6 pixels from the left edge, and the double click at the text, 40 pixels from it; the space
    // bar needs the focus instead.
    static void Toggle(user::Wish& wish, CCheckListBox& list) {
        CRect place;
        list.GetItemRect(list.GetCurSel(), &place);
        const int way = wish.Number(1, 3);
        if (way == 1) {
            wish.Click(list, {place.left + 6, place.CenterPoint().y}, "its box");
        } else if (way == 2) {
            wish.Note("double-clicks on it");
            user::DoubleClick(list, {place.left + 40, place.CenterPoint().y});
        } else {
            list.SetFocus();
            wish.Keys({VK_SPACE});
        }
    }

    std::map<CString, Bar> wanted = {{kStandard, {.isVisible = true}}};
};

/// The check boxes of the pages "Options" and "Menu", and the animation.
class Options : public Setting {
public:
    // These values are static and outlive a program run, so each new user starts by putting them
    // back. The sizes are applied afterwards because bLargeIcons was set directly.
    Options() {
        for (const Option& option : kOptions) {
            option.value = option.usual;
        }
        CZavuPopupMenu::animationType = animation;
        CZavuToolBar::ApplyGlobalSizes(FALSE);
    }
    void Change(user::Wish& wish) override {
        if (wish.Maybe(4)) {
            auto& animations = Control<CComboBox>(Page(u"Menu"), IDC_ZAVU_ANIMATIONS);
            // The value is also the number of Down presses from the first row: 2 means Home, Down,
            // Down. The rows therefore have to follow the order of the constants, counted from 0.
            animation = wish.Number(CZavuPopupMenu::animNone, CZavuPopupMenu::animFade);
            wish.Note("wants animation " + std::to_string(animation));
            animations.SetFocus();
            wish.Keys({VK_HOME});
            for (int steps = animation; steps > 0; --steps) {
                wish.Keys({VK_DOWN});
            }
            return;
        }
        const int number = wish.Number(0, static_cast<int>(std::size(kOptions)) - 1);
        const Option& option = kOptions[number];
        CPropertyPage& page = Page(option.page);
        // A box whose parent option is off cannot be pressed. With screen tips off, wanted[0] is
        // false, so option 1 must be disabled and keeps its value in the model.
        if (option.above < 0 || wanted[option.above]) {
            PressButton(wish, page, option.id);
            wanted[number] = !wanted[number];
        } else {
            EXPECT_FALSE(page.GetDlgItem(option.id)->IsWindowEnabled());
        }
    }
    void ExpectIn(user::Wish&, CustomizedFrame&) override {
        for (std::size_t number = 0; number < std::size(kOptions); ++number) {
            EXPECT_EQ(kOptions[number].value != FALSE, wanted[number]) << kOptions[number].id;
        }
        EXPECT_EQ(CZavuPopupMenu::animationType, animation);
    }

private:
    struct Option {
        LPCTSTR page;
        int id;
        BOOL& value;
        BOOL usual;
        int above;  ///< the one that it depends on; -1: none
    };
    // The position in this table is the index into wanted and also what the last column refers to,
    // so a row put in between shifts both: 3 stands for the recently used menus.
    static inline const Option kOptions[] = {
        {u"Options", IDC_ZAVU_SCREEN_TIPS, CZavuToolBar::bShowTooltips, TRUE, -1},
        {u"Options", IDC_ZAVU_SHORTCUT_KEYS, CZavuToolBar::bShowShortcutKeys, TRUE, 0},
        {u"Options", IDC_ZAVU_LARGE_ICONS, CZavuToolBar::bLargeIcons, FALSE, -1},
        {u"Options", IDC_ZAVU_RECENTLY_USED, CZavuMenuBar::bRecentlyUsedMenus, TRUE, -1},
        {u"Options", IDC_ZAVU_FULL_MENUS_DELAY, CZavuMenuBar::bShowAllMenusDelay, TRUE, 3},
        {u"Menu", IDC_ZAVU_MENU_SHADOWS, CZavuPopupMenu::bMenuShadows, TRUE, -1}};

    // Has to agree with the fourth column above, from which the constructor sets the real values.
    std::vector<bool> wanted = {true, true, false, true, true, true};
    int animation = CZavuPopupMenu::animNone;
};

/// What a double click does in each kind of view. The program keeps it itself.
class DoubleClicks : public Setting {
public:
    // Registers A, B and C as views 0, 1 and 2. Change() uses the view number as the row in the
    // list, so the rows must come in this order.
    DoubleClicks() {
        for (int view = 0; view < std::ssize(wanted); ++view) {
            views.RegisterView(CString(static_cast<WCHAR>(u'A' + view)), view);
        }
    }
    void Change(user::Wish& wish) override {
        CPropertyPage& page = Page(u"Mouse");
        const int view = wish.Number(0, static_cast<int>(std::size(wanted)) - 1);
        auto& names = Control<CListCtrl>(page, IDC_ZAVU_VIEWS);
        CRect row;
        names.GetItemRect(view, &row, LVIR_LABEL);
        wish.Click(names, {row.left + 5, row.CenterPoint().y}, "view " + std::to_string(view));
        if (wish.Maybe(3)) {
            PressButton(wish, page, IDC_ZAVU_NO_DOUBLE_CLICK);
            wanted[view] = 0;
            return;
        }
        constexpr std::pair<LPCTSTR, UINT> kCommands[] = {
            {u"FileNew", ID_NEW}, {u"FileOpen", ID_OPEN}, {u"EditCut", ID_CUT}, {u"EditCopy", ID_COPY}};
        const auto& [name, command] = wish.Pick(kCommands);
        PressButton(wish, page, IDC_ZAVU_ASSOCIATE);
        ChooseRow(wish, Control<CListBox>(page, IDC_ZAVU_VIEW_COMMANDS), name);
        wanted[view] = command;
    }
    void ExpectIn(user::Wish&, CustomizedFrame&) override {
        for (int view = 0; view < std::ssize(wanted); ++view) {
            EXPECT_EQ(views.GetDblClickCommand(view), wanted[view]) << view;
        }
    }

private:
    CZavuMouseManager views;
    UINT wanted[3]{};
};

TEST(SettingsWishes, AProgramStaysAsItWasSetUp) {
    controls::RegisterStandardControls();
    CZavuToolBar::AddBasicCommand(ID_NEW);
    int users = 0;
    const auto fulfil = [&](user::Wish& wish) {
        // Each wish gets a name of its own, such as "Settings 1", so it does not find what an
        // earlier one has set, while the runs of one wish share the name.
        const CString user = u"Settings " + CString(std::to_string(++users).c_str());
        CustomizedFrame::exStyle = wish.ExStyle();
        // Made outside the loop over the starts, so the models carry over from one run to the
        // next.
        Keys keys;
        Bars bars;
        Options options;
        DoubleClicks clicks;
        Setting* const settings[] = {&keys, &bars, &options, &clicks};
        for (int start = wish.Number(1, 3); start > 0; --start) {
            // Destroyed at the end of each turn, which stands for leaving the program; the next
            // turn starts it again for the same user.
            ProgramRun<CustomizedFrame> run(user, IDR_MAIN);
            const auto expectAll = [&] {
                for (Setting* const setting : settings) {
                    setting->ExpectIn(wish, run.frame);
                }
            };
            expectAll();
            run.frame.OpenSheet();
            for (int changes = wish.Number(1, 5); changes > 0; --changes) {
                wish.Pick(settings)->Change(wish);
            }
            wish.Note("closes the sheet");
            run.frame.CloseSheet();
            expectAll();
            wish.Note("leaves the program");
        }
    };
    user::TryWishes(fulfil, 60);
    // The list is static and would otherwise carry over into other tests.
    CZavuToolBar::alwaysShownCommands.clear();
}

}  // namespace
