// What somebody chooses or writes on a toolbar is what the program gets, and what its other bars show.

#include <algorithm>
#include <cstdlib>

#include "platform/app/controls/Edit.h"
#include "platform/base/text/NumberText.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/pickers/BarHost.h"
#include "uilib/controls/pickers/colors/ColorMenuButton.h"
#include "uilib/controls/pickers/colors/ToolBarColorButton.h"
#include "uilib/controls/pickers/dates/CalendarMenuButton.h"
#include "uilib/controls/pickers/dates/CalendarPopup.h"
#include "uilib/planner/calendar/Calendar.h"
#include "uilib/toolbars/controls/ToolbarComboBoxButton.h"
#include "uilib/toolbars/controls/ToolbarEditBoxButton.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

using Combo = CZavuToolbarComboBoxButton;

enum : UINT { kSize = 700, kStyle, kName, kInk, kDay };
constexpr LPCTSTR kSizes[] = {u"8", u"9", u"10", u"11", u"12", u"14", u"18", u"24", u"120"};
constexpr LPCTSTR kStyles[] = {u"Title", u"Text", u"Table", u"Tables 2", u"List", u"Ústí"};
const CZavuColors kColors = {RGB(255, 0, 0), RGB(0, 128, 0), RGB(0, 0, 255), RGB(9, 9, 9), RGB(200, 200, 0)};

// One state of the five values. The test keeps two: what the program stored from commands, and
// what the user meant to get.
struct Look {
    CString size;
    CString style;
    CString name;
    COLORREF ink = CLR_NONE;
    std::string day;

    bool operator==(const Look&) const = default;
};

// Lets a failed comparison print both states; ink appears as a plain number, so RGB(0, 128, 0)
// reads 32768.
std::ostream& operator<<(std::ostream& out, const Look& look) {
    return out << "size " << ToUtf8(look.size) << ", style " << ToUtf8(look.style) << ", name " << ToUtf8(look.name)
               << ", ink " << look.ink << ", day " << look.day;
}

// Plays the program and the user at once. The Wish methods write the goal into wanted before they
// act on a bar, while look changes after the setup only through Store, so the two agree just when
// the commands and the bars carried the choice.
class BarWishes : public testing::Test {
protected:
    BarWishes() {
        Combo sizes(kSize, -1, CBS_DROPDOWN, 70);
        for (const LPCTSTR size : kSizes) {
            sizes.AddItem(size);
        }
        Combo styles(kStyle, -1, CBS_DROPDOWNLIST, 90);
        for (const LPCTSTR style : kStyles) {
            styles.AddItem(style);
        }
        for (CZavuToolBar* const bar : {&host.first, &host.second}) {
            bar->RemoveAllButtons();
            BarHost::Put(*bar, sizes);
            BarHost::Put(*bar, styles);
            BarHost::Put(*bar, CZavuToolbarEditBoxButton(kName, -1, CZavuToolbarEditBoxButton::kUsualStyle, 80));
            BarHost::Put(*bar, CZavuColorMenuButton(kInk, u"Ink", kColors));
            BarHost::Put(*bar, CZavuCalendarMenuButton(kDay, u"Day"));
        }
        On<CZavuCalendarMenuButton>(host.first, kDay).SetDate(COleDateTime(2024, 3, 15, 0, 0, 0));
        look = {On<Combo>(host.first, kSize).GetText(),
                On<Combo>(host.first, kStyle).GetText(),
                {},
                CLR_NONE,
                "2024-03-15"};
        document.Create(WS_CHILD | WS_VISIBLE, CRect(0, 250, 300, 350), &host, 1);
        // Set last, so that no command from the setup reaches Store. The host has already appended
        // the command when it calls this, so back() is the current one. The edit control's own
        // notifications come here too, under ID 1, and match no branch of Store.
        host.onMessage = [this](UINT message, LPARAM) {
            if (message == WM_COMMAND) {
                Store(LOWORD(host.commands.back()), HIWORD(host.commands.back()));
            }
        };
    }

    template <class Button>
    static Button& On(CZavuToolBar& bar, UINT command) {
        return dynamic_cast<Button&>(*bar.GetButton(bar.CommandToIndex(command)));
    }
    static std::string Seen(const COleDateTime& day) { return ToUtf8(day.Format(u"%Y-%m-%d")); }
    /// As a program does it: from the bar that sent the command, or any other.
    void Store(UINT command, UINT code) {
        // Reading from the second bar even when the first one sent the command means that a choice
        // made there must have reached this copy before the command came.
        CZavuToolBar& bar = host.second;
        // A combo box also sends codes for opening, closing and typing; those are passed over, so
        // unfinished text is not stored. The name is taken at any code.
        if ((command == kSize || command == kStyle) && (code == 0 || code == CBN_SELENDOK)) {
            (command == kSize ? look.size : look.style) = On<Combo>(bar, command).GetText();
        } else if (command == kName) {
            look.name = On<CZavuToolbarEditBoxButton>(bar, command).GetEditText();
        } else if (command == kInk) {
            look.ink = On<CZavuColorMenuButton>(bar, command).GetColor();
        } else if (command == kDay) {
            look.day = Seen(On<CZavuCalendarMenuButton>(bar, command).GetDate());
        }
    }

    // ---- the user ----

    void OpenList(user::Wish& wish, const Combo& combo) {
        wish.Press(*combo.pParentWnd, {combo.rect.right - 8, combo.rect.CenterPoint().y}, "the list's arrow");
    }
    void Choose(user::Wish& wish, Combo& combo, const CString& text) {
        OpenList(wish, combo);
        CComboBox& box = *combo.GetComboBox();
        const int wanted = combo.FindItem(text);
        if (wish.Maybe()) {
            // The selection is read again before each key. From row 0, "12" in row 4 takes four
            // times Down; no selection is -1 and also leads down. The limit of 20 ends the loop if
            // the selection stops moving.
            for (int steps = 0; box.GetCurSel() != wanted && steps < 20; ++steps) {
                wish.Keys({box.GetCurSel() < wanted ? VK_DOWN : VK_UP});
            }
            wish.Keys({VK_RETURN});
            return;
        }
        COMBOBOXINFO info{};
        // The call fails unless the size is set first. It is needed for the handle of the
        // drop-down list, which is a window of its own.
        info.cbSize = sizeof info;
        box.GetComboBoxInfo(&info);
        CRect row;
        // Asks anew each time, since scrolling moves the rows, and leaves the answer in row for
        // the choice of direction below.
        const auto find = [&] {
            ::SendMessage(info.hwndList, LB_GETITEMRECT, static_cast<WPARAM>(wanted), reinterpret_cast<LPARAM>(&row));
            return row.CenterPoint();
        };
        CRect client;
        ::GetClientRect(info.hwndList, &client);
        for (int turns = 0; !client.PtInRect(find()) && turns < 20; ++turns) {
            // A negative top means that the row lies above the visible part, so the wheel turns
            // up; otherwise it turns down.
            user::Wheel(info.hwndList, client.CenterPoint(), row.top < 0 ? 1 : -1);
        }
        wish.Click(info.hwndList, find(), ToUtf8(text));
    }
    void WishSize(user::Wish& wish, CZavuToolBar& bar) {
        auto& combo = On<Combo>(bar, kSize);
        if (wish.Maybe()) {
            wanted.size = wish.Pick(kSizes);
            wish.Note("chooses size", wanted.size);
            Choose(wish, combo, wanted.size);
        } else {
            // Only "12" and "120" are in the list. "1" and "2" are beginnings of listed sizes, so
            // typed text must stay as written and not be completed.
            wanted.size = wish.Pick({u"1", u"2", u"12", u"13", u"120", u"10,5", u"7"});
            wish.Note("wants size", wanted.size);
            wish.Enter(*combo.GetEditCtrl(), wanted.size);
            wish.Keys({VK_RETURN});
        }
    }
    void WishStyle(user::Wish& wish, CZavuToolBar& bar) {
        wanted.style = wish.Pick(kStyles);
        wish.Note("chooses style", wanted.style);
        Choose(wish, On<Combo>(bar, kStyle), wanted.style);
    }
    void WishName(user::Wish& wish, CZavuToolBar& bar) {
        wanted.name = wish.Pick({u"a", u"two words", u"Größe 12", u"1.5", u"José"});
        wish.Note("wants the name", wanted.name);
        wish.Enter(*On<CZavuToolbarEditBoxButton>(bar, kName).GetEditBox(), wanted.name);
        // Without Return the name must still arrive, at the latest when the test clicks on the
        // document.
        if (wish.Maybe()) {
            wish.Keys({VK_RETURN});
        }
    }
    /// Where the drop-down opens.
    void OpenPopup(user::Wish& wish, const CZavuToolbarMenuButton& button) {
        wish.Click(*button.pParentWnd, {button.rect.right - 4, button.rect.CenterPoint().y}, "the button's arrow");
    }
    void WishInk(user::Wish& wish, CZavuToolBar& bar) {
        wanted.ink = wish.Pick(kColors);
        wish.Note("wants ink " + std::to_string(wanted.ink));
        OpenPopup(wish, On<CZavuColorMenuButton>(bar, kInk));
        // Leaves this method only, not the test, and needs the method to return void.
        ASSERT_TRUE(CZavuPopupMenu::GetActiveMenu());
        auto& palette = dynamic_cast<CZavuColorBar&>(*CZavuPopupMenu::GetActiveMenu()->GetMenuBar());
        // Text rows and other buttons count as CLR_NONE, which no color in kColors equals, so they
        // are never found.
        const auto colorOf = [](const CZavuToolbarButton* button) {
            const auto* const cell = dynamic_cast<const CZavuToolBarColorButton*>(button);
            return cell && !cell->IsTextRow() ? cell->m_Color : CLR_NONE;
        };
        const auto cell =
            std::ranges::find(palette.buttons, wanted.ink, [&](const auto& each) { return colorOf(each.get()); });
        if (wish.Maybe()) {
            // Down leads through all of them.
            for (int steps = 0; palette.GetHighlightedButton() != cell->get() && steps < 20; ++steps) {
                wish.Keys({VK_DOWN});
            }
            wish.Keys({VK_RETURN});
            return;
        }
        wish.Press(palette, (*cell)->rect.CenterPoint(), "the color");
    }
    void WishDay(user::Wish& wish, CZavuToolBar& bar) {
        auto& button = On<CZavuCalendarMenuButton>(bar, kDay);
        // Counted from the day on the bar that is used. From 2024-03-15 this reaches from
        // 2024-01-25 to 2024-05-04, so the calendar may have to turn a page or two.
        const COleDateTime day = button.GetDate() + COleDateTimeSpan(wish.Number(-50, 50), 0, 0, 0);
        wanted.day = Seen(day);
        wish.Note("has " + Seen(button.GetDate()) + " and wants " + wanted.day);
        OpenPopup(wish, button);
        ASSERT_TRUE(CZavuPopupMenu::GetActiveMenu());
        CWnd* const inside = CZavuPopupMenu::GetActiveMenu()->GetMenuBar()->GetTopWindow();
        auto& calendar = dynamic_cast<CZavuCalendar&>(*inside);
        CRect place;
        // GetDayRect fills place once the day is shown. Until then each turn clicks an arrow; five
        // are enough for 50 days.
        for (int clicks = 0; clicks < 5 && !calendar.GetDayRect(day.GetYear(), day.GetMonth(), day.GetDay(), place);
             ++clicks) {
            const bool isLater = day > calendar.GetLastShownDate();
            wish.Click(calendar, (isLater ? calendar.GetNextArrowRect() : calendar.GetPrevArrowRect()).CenterPoint(),
                       "the next month that way");
        }
        wish.Press(calendar, place.CenterPoint(), "the day");
    }

    BarHost host;
    CEdit document;
    Look look;
    Look wanted;
};

TEST_F(BarWishes, TheProgramGetsWhatWasChosenAndAllBarsShowIt) {
    user::TryWishes([&](user::Wish& wish) {
        for (CZavuToolBar* const bar : {&host.first, &host.second}) {
            // Takes off the direction of the last attempt before it adds the new one. Each bar
            // asks for itself, so they may differ.
            bar->ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
            bar->AdjustLocations();
        }
        // The bars and the document live on from one attempt to the next, so the goal begins with
        // what the program has now, not with the first state.
        wanted = look;
        document.SetFocus();
        for (int left = wish.Number(1, 4); left > 0; --left) {
            CZavuToolBar& bar = wish.Maybe() ? host.first : host.second;
            switch (wish.Number(1, 5)) {
                case 1:
                    WishSize(wish, bar);
                    break;
                case 2:
                    WishStyle(wish, bar);
                    break;
                case 3:
                    WishName(wish, bar);
                    break;
                case 4:
                    WishInk(wish, bar);
                    break;
                default:
                    WishDay(wish, bar);
            }
            // The commands must have been handled before the next wish reads the bars.
            user::Pump();
        }
        // Takes the keyboard away from the bars, so that a text typed without Return is finished
        // too.
        wish.Click(document, {20, 20}, "the document");
        EXPECT_EQ(look, wanted);
        EXPECT_EQ(CWnd::GetFocus(), &document);
        for (CZavuToolBar* const bar : {&host.first, &host.second}) {
            EXPECT_EQ(On<Combo>(*bar, kSize).GetText(), wanted.size);
            EXPECT_EQ(On<Combo>(*bar, kStyle).GetText(), wanted.style);
            EXPECT_EQ(On<CZavuToolbarEditBoxButton>(*bar, kName).GetEditText(), wanted.name);
            EXPECT_EQ(On<CZavuColorMenuButton>(*bar, kInk).GetColor(), wanted.ink);
        }
        wanted = look;
    });
}

}  // namespace
