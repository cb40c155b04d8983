// Of a menu, the command runs that somebody wanted, and no other.

#include <algorithm>
#include <map>
#include <optional>

#include "tests/hands/Wishes.h"
#include "tests/uilib/toolbars/Frame.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/toolbars/buttons/ToolbarMenuButton.h"
#include "uilib/toolbars/menus/MenuBar.h"

namespace {

// Command n of a round is kFirst + n and its way stands at ways[n], so 1503 belongs to ways[3];
// the test subtracts kFirst again to find it.
constexpr UINT kFirst = 1500;

/// A program speaks one language: a key that types letters of two scripts would mean two of its items.
std::vector<LPCTSTR> PickNames(user::Wish& wish) {
    // Even on a matching keyboard the names of that script are only sometimes taken; otherwise the
    // Latin list at the end serves every layout.
    if (wish.Who().keyboard == hands::Layout::Russian && wish.Maybe()) {
        return {u"&Файл", u"&Правка", u"&Вид", u"&Окно", u"В&ыход", u"&Печать", u"Справка"};
    }
    if (wish.Who().keyboard == hands::Layout::Turkish && wish.Maybe()) {
        return {u"&İptal", u"&Isı", u"&Dosya", u"&Çıkış", u"&Şekil", u"&Aç"};
    }
    if (wish.Who().keyboard == hands::Layout::German && wish.Maybe()) {
        return {u"&Öffnen", u"Dr&ucken", u"Ä&ndern", u"&Übernehmen", u"&Datei", u"&1 a.txt"};
    }
    // Some names are awkward on purpose of the test: "&Copy" and "&Close" share a letter, "C&&A"
    // shows a plain ampersand and "Plain" has none, so KeyOf finds no usable key for them.
    return {u"&File",  u"&Edit",    u"Cu&t",     u"&Copy",    u"&Close", u"&Paste",
            u"&Print", u"Save &as", u"&1 a.txt", u"&2 b.txt", u"C&&A",   u"Plain"};
}

class MenuWishes : public FrameTest<CZavuFrameWnd> {
protected:
    // The frame gives up its platform menu first, which leaves the docked bar as the one place
    // where titles stand.
    MenuWishes() {
        ::SetMenu(frame, nullptr);
        bar.Create(&frame);
        frame.DockControlBar(&bar);
    }

    // Names may repeat within one menu: the German list has six, and a menu may have seven items.
    // KeyOf therefore has to count.
    CString NewName(user::Wish& wish) const { return wish.Pick(names); }
    /// Fills it with commands and, down to a depth, more menus.
    void FillMenu(user::Wish& wish, HMENU menu, int depth, std::vector<int> path) {
        // At least one item each, and at depth 0 only commands, so each branch ends in a command
        // and ways is not empty after filling.
        const int count = wish.Number(1, 7);
        for (int item = 0; item < count; ++item) {
            // Positions from the title down: item 3 in the menu of title 2 gets {2, 3}, and a
            // submenu there carries that on as its path.
            std::vector<int> way = path;
            way.push_back(item);
            if (depth > 0 && wish.Maybe(4)) {
                const HMENU inner = ::CreatePopupMenu();
                // The inner menu takes its command numbers before the later items of this one do,
                // so numbers follow the order of creation, not the place on the screen. Once
                // appended, it is destroyed along with its parent menu.
                FillMenu(wish, inner, depth - 1, way);
                ::AppendMenu(menu, MF_POPUP, reinterpret_cast<UINT_PTR>(inner), NewName(wish));
            } else {
                ::AppendMenu(menu, MF_STRING, kFirst + static_cast<UINT>(ways.size()), NewName(wish));
                // Must follow the append, which used ways.size() before it grew; the other way
                // round each command would point at its neighbour's way.
                ways.push_back(way);
            }
        }
    }

    // ---- the user ----

    static int DepthOf(CZavuPopupMenu& menu) {
        // A menu opened from a title has depth 1, its submenu depth 2, which matches the index
        // into the way that is due next.
        int depth = 1;
        for (CZavuPopupMenu* each = &menu; (each = each->GetParentPopupMenu());) {
            ++depth;
        }
        return depth;
    }
    /// The letter that leads to this item and to no other.
    static std::optional<CString> KeyOf(const CZavuToolBar& menu, int item) {
        // Doubled ampersands go first, or "C&&A" would seem to be led by a letter. "Cu&t" yields
        // "t", "Plain" an empty string.
        const auto letterOf = [](const CZavuToolbarButton& button) {
            CString text = button.strText;
            text.Replace(u"&&", u"");
            const int place = text.Find(u'&');
            return place < 0 ? CString() : text.Mid(place + 1, 1).MakeLower();
        };
        const CString letter = letterOf(*menu.GetButton(item));
        // The item counts itself, so 1 means the letter is its own; "&Copy" beside "&Close" gives
        // 2 and no key.
        const auto count =
            std::ranges::count_if(menu.buttons, [&](const auto& each) { return letterOf(*each) == letter; });
        return letter.IsEmpty() || count > 1 ? std::nullopt : std::optional(letter);
    }
    /// Latin ones by their key, whatever that types.
    static void PressLetter(user::Wish& wish, const CString& letter) {
        // For Latin letters and digits the upper-case character equals the virtual key code, so
        // "c" becomes key C; a letter from 0x80 up has no such code and is typed as text.
        const WCHAR key = CString(letter).MakeUpper()[0];
        key < 0x80 ? wish.Keys({key}) : wish.Type(letter);
    }
    // Takes one step by mouse, letter or arrows. An item without a letter of its own falls from
    // the second way to the third.
    static void Step(user::Wish& wish, CZavuPopupMenuBar& menu, int item) {
        const auto key = KeyOf(menu, item);
        const bool isMirrored = (menu.GetExStyle() & WS_EX_LAYOUTRTL) != 0;
        switch (wish.Number(1, 3)) {
            case 1:
                return wish.Press(menu, menu.GetButton(item)->rect.CenterPoint(), "item " + std::to_string(item));
            case 2:
                if (key) {
                    return PressLetter(wish, *key);
                }
                [[fallthrough]];
            default: {
                const bool isMenu = !dynamic_cast<CZavuToolbarMenuButton&>(*menu.GetButton(item)).subItems.empty();
                // A highlight below the item's index, also a negative one, moves down. With at
                // most seven items 20 steps suffice, and the limit ends the loop if the highlight
                // never arrives.
                for (int steps = 0; menu.iHighlighted != item && steps < 20; ++steps) {
                    wish.Keys({menu.iHighlighted < item ? VK_DOWN : VK_UP});
                }
                // A submenu opens by Return or by the arrow that points into it, which is the left
                // one in a mirrored menu; a command needs Return.
                wish.Keys({isMenu && wish.Maybe() ? (isMirrored ? VK_LEFT : VK_RIGHT) : VK_RETURN});
            }
        }
    }
    void OpenTitle(user::Wish& wish, int title) {
        // The letter works in the bar only after Alt or F10 has given it the keyboard. Titles
        // without a letter of their own are clicked.
        if (const auto key = KeyOf(bar, title); key && wish.Maybe()) {
            wish.Keys({wish.Pick({VK_MENU, VK_F10})});
            PressLetter(wish, *key);
            return;
        }
        wish.Press(bar, Middle(bar, title), "title " + std::to_string(title));
    }

    CZavuMenuBar bar;
    std::vector<LPCTSTR> names;
    std::vector<std::vector<int>> ways;  ///< by command: the items that lead there
};

TEST_F(MenuWishes, TheCommandRunsThatWasWanted) {
    user::TryWishes([&](user::Wish& wish) {
        ways.clear();
        names = PickNames(wish);
        CMenu menu;
        menu.CreateMenu();
        for (int title = 0, count = wish.Number(1, 4); title < count; ++title) {
            const HMENU popup = ::CreatePopupMenu();
            FillMenu(wish, popup, 2, {title});
            ::AppendMenu(menu, MF_POPUP, reinterpret_cast<UINT_PTR>(popup), NewName(wish));
        }
        bar.CreateFromMenu(menu, TRUE, TRUE);
        for (CWnd* const window : std::initializer_list<CWnd*>{&frame, &bar}) {
            // Bar and frame outlive the round, so the old direction is taken off before a new one
            // is set. Each window draws its own, and the two may differ.
            window->ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        }
        frame.RecalcLayout();
        user::Pump();
        // Cleared after the pump, so that only what the wishes below cause is counted.
        frame.commands.clear();
        frame.SetFocus();

        const UINT command = kFirst + static_cast<UINT>(wish.Number(0, static_cast<int>(ways.size()) - 1));
        const std::vector<int>& way = ways[command - kFirst];
        wish.Note("wants the command at " + testing::PrintToString(way));
        // A way has two to four entries. {1, 0, 2} opens title 1, then item 0 of its menu, then
        // runs item 2 of the submenu.
        OpenTitle(wish, way.front());
        for (std::size_t depth = 1; depth < way.size(); ++depth) {
            CZavuPopupMenu* const open = CZavuPopupMenu::GetActiveMenu();
            // Before each step exactly as many menus must be open as entries have been used, or
            // the step would go to the wrong one.
            ASSERT_TRUE(open && static_cast<std::size_t>(DepthOf(*open)) == depth) << "no menu";
            Step(wish, *Active()->GetMenuBar(), way[depth]);
        }
        user::Pump();
        EXPECT_EQ(frame.commands, Commands{command});
        EXPECT_EQ(CZavuPopupMenu::GetActiveMenu(), nullptr);
    });
}

}  // namespace
