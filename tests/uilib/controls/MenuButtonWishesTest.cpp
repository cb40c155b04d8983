// The command runs that somebody has chosen from a button's menu, once, and nothing when they have thought better of
// it.

#include "platform/app/core/WinApp.h"
#include "platform/controls/StandardControls.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/controls/Host.h"
#include "uilib/controls/buttons/MenuButton.h"

namespace {

constexpr LPCTSTR kNames[] = {u"&Open", u"&Copy", u"Cu&t", u"Plain", u"C&&A", u"Save &as", u"&1 a.txt", u"&Größe"};
constexpr UINT kButton = 7;
constexpr UINT kOther = 8;

/// Keys go the way that they go in a dialog.
class DialogHost : public Host {
public:
    explicit DialogHost(DWORD exStyle) {
        ModifyStyleEx(0, exStyle | WS_EX_CONTROLPARENT);
        // A window becomes a dialog with its first key.
        SetActiveWindow();
        user::Keys({VK_TAB});
    }
    // Host sees each message first, and only what it leaves unhandled goes to IsDialogMessage,
    // which moves the focus on Tab and finds underlined letters. A nonzero result ends the
    // handling, so a message taken by either isn't dispatched again.
    BOOL PreTranslateMessage(MSG* message) override {
        return Host::PreTranslateMessage(message) || ::IsDialogMessage(m_hWnd, message);
    }
};

// Fill makes a menu and notes its items. Open and Hold then queue the input that opens it and
// pump. What happens inside the menu is queued by a reader's callback while the menu is open,
// because the places of its items aren't known before.
class MenuButtonWishes : public testing::Test {
protected:
    MenuButtonWishes() { controls::RegisterStandardControls(); }

    struct Item {
        CString name;  ///< as it is seen
        // The key code to press for the underlined letter, or 0 when there is none that can be
        // typed as a plain key.
        int mnemonic;
        bool isEnabled;
    };

    // Makes one to six items. The item at index i gets the command i + 1, so that 0 stays free for
    // a press on the button itself. The first item is enabled whatever the wishes are, which gives
    // the caller one that can always be chosen.
    void Fill(user::Wish& wish, HMENU menu) {
        items.clear();
        std::vector<LPCTSTR> names(std::begin(kNames), std::end(kNames));
        for (int left = wish.Number(1, 6); left > 0; --left) {
            const auto place = names.begin() + wish.Number(0, static_cast<int>(names.size()) - 1);
            CString name = *place;
            // A name is used once in a menu at most, since items are found again by their name.
            // Six of the eight names are taken at the most, so the list doesn't run empty.
            names.erase(place);
            // A separator isn't noted in the items, so the commands go on without a gap. None
            // comes before the first item.
            if (!items.empty() && wish.Maybe(4)) {
                ::AppendMenu(menu, MF_SEPARATOR, 0, nullptr);
            }
            const bool isEnabled = items.empty() || !wish.Maybe(5);
            ::AppendMenu(menu, isEnabled ? MF_STRING : MF_GRAYED, 1 + items.size(), name);
            // A doubled ampersand is a written one, so it is put aside before the search for the
            // mark. "Save &as" has its mark at 5, which gives the letter A. "C&&A" becomes "C|A",
            // has no mark, and ends as "C&A", the way it is seen.
            name.Replace(u"&&", u"|");
            const int mark = name.Find(u'&');
            // Key codes of letters and digits are those of the capital ASCII characters, hence the
            // upper case.
            const int mnemonic = mark < 0 ? 0 : CString(name[mark + 1]).MakeUpper()[0];
            name.Remove(u'&');
            name.Replace(u"|", u"&");
            // A letter from 0x80 on has no key code of its own value, so it counts as none, and
            // Choose takes the arrows instead.
            items.push_back({name, mnemonic < 0x80 ? mnemonic : 0, isEnabled});
        }
    }
    /// Opens the menu, and does in it what `act` queues.
    void Open(user::Wish& wish, CZavuMenuButton& button, const std::function<void(IAccessible&)>& act,
              bool isQuick = false) {
        // The callback runs when the menu is open, so the reader has to live until the pumping
        // below is over.
        const user::MenuReader reader([&](IAccessible& menu) {
            isOpened = true;
            act(menu);
        });
        isOpened = false;
        // Seven ways for six different actions: the numbers 5 to 7 all click on the arrow, and a
        // quick opening goes there straight.
        switch (isQuick ? 7 : wish.Number(1, 7)) {
            case 1:
                button.SetFocus();
                wish.Note("presses Space");
                user::QueueKeys({VK_SPACE});
                break;
            case 2:
                button.SetFocus();
                wish.Note("presses Down");
                user::QueueKeys({VK_DOWN});
                break;
            case 3:
                button.SetFocus();
                wish.Note("presses Enter");
                user::QueueKeys({VK_RETURN});
                break;
            case 4:
                // On a split button Alt+R runs the button's own command and opens no menu, so that
                // case goes on to the click on the arrow.
                if (!button.m_bSplitButton) {
                    wish.Note("presses Alt+R");
                    user::QueueKeys({VK_MENU, 'R'});
                    break;
                }
                [[fallthrough]];
            default:
                wish.Note(isQuick ? "clicks on the arrow at once" : "clicks on the arrow");
                // The press waits a second, or only 100 milliseconds when quick, so that it
                // follows closely on the end of the menu before.
                QueueClick(button, Arrow(button), isQuick ? 100 : 1000);
        }
        user::Queue(::GetActiveWindow(), hands::KeyUp(VK_PAUSE));
        user::Pump();
        // Without this a menu that stays shut would go unnoticed in the rounds that want no
        // command.
        EXPECT_TRUE(isOpened);
    }
    // The point is in the button's client area and is turned into a screen point here. The release
    // follows 50 milliseconds after the press.
    static void QueueClick(CWnd& button, CPoint point, DWORD millisecondsLater) {
        button.ClientToScreen(&point);
        user::Queue(button, hands::ButtonDown(point), millisecondsLater);
        user::Queue(button, hands::ButtonUp(point), 50);
    }
    // Eight pixels in from the right edge, at half height: a client area of 120 by 24 gives (112,
    // 12).
    static CPoint Arrow(const CWnd& button) {
        CRect client;
        button.GetClientRect(&client);
        return {client.right - 8, client.CenterPoint().y};
    }
    /// One press all the way.
    static void Hold(CZavuMenuButton& button, const Item& item) {
        // The button is still held when the menu opens. Only then are the move to the item and the
        // release queued, in that order, so that the item is under the mouse when the button comes
        // up.
        const user::MenuReader reader([&](IAccessible& menu) {
            const auto entry = user::FindInMenu(menu, item.name);
            // If the item can't be found, the release goes to a fixed point, and the caller's
            // comparison of commands fails.
            const CPoint end = entry ? entry->place.CenterPoint() : CPoint(390, 290);
            user::Queue(button, hands::MoveTo(end));
            user::Queue(button, hands::KeyUp(VK_PAUSE));
            user::Queue(button, hands::ButtonUp(end));
        });
        CPoint arrow = Arrow(button);
        button.ClientToScreen(&arrow);
        // Only the press is queued here. Its release comes from the reader above, once there is a
        // menu.
        user::Queue(button, hands::ButtonDown(arrow));
        user::Queue(button, hands::KeyUp(VK_PAUSE));
        user::Pump();
    }
    /// Mouse or keys, whatever has opened the menu.
    void Choose(user::Wish& wish, IAccessible& menu, const Item& item) const {
        const auto entry = user::FindInMenu(menu, item.name);
        if (!entry) {
            ADD_FAILURE() << "the menu lacks " << ToUtf8(item.name);
            // Escape closes the menu, so that the round can end after the failure.
            return user::QueueKeys({VK_ESCAPE});
        }
        switch (wish.Number(1, 3)) {
            case 1:
                wish.Note("clicks there on", item.name);
                return user::QueueClick(nullptr, entry->place.CenterPoint());
            case 2:
                // An item without a letter is reached by the arrows.
                if (item.mnemonic) {
                    wish.Note("presses there the letter of", item.name);
                    return user::QueueKeys({item.mnemonic});
                }
                [[fallthrough]];
            default:
                wish.Note("goes there by arrows to", item.name);
                // The number of steps was found in the open menu itself. Return then takes the
                // item that the last step reached.
                for (int step = 0; step < entry->steps; ++step) {
                    user::QueueKeys({VK_DOWN});
                }
                user::QueueKeys({VK_RETURN});
        }
    }

    CWinApp program{u"Menu buttons"};
    // What the last Fill put into the menu: the command of an item is its index plus one.
    std::vector<Item> items;
    // Cleared by Open before its input is pumped, and set by its reader. Hold doesn't touch it.
    bool isOpened = false;
};

TEST_F(MenuButtonWishes, TheChosenCommandRunsOnce) {
    // The flag in the try picks the window: false gives index 0, and true the mirrored one at
    // index 1. Both live through all tries, while the buttons and menus are made anew in each.
    DialogHost hosts[] = {DialogHost(0), DialogHost(WS_EX_LAYOUTRTL)};
    user::TryWishes([&](user::Wish& wish) {
        DialogHost& host = hosts[wish.Who().readsFromRight];
        host.SetActiveWindow();
        // Underlines and focus marks are shown from the start. Otherwise the first key could bring
        // them up halfway, and later pictures would differ from the one at rest.
        host.SendMessage(WM_CHANGEUISTATE, MAKEWPARAM(UIS_CLEAR, UISF_HIDEACCEL | UISF_HIDEFOCUS));
        // Declared before the button, so that the button, which holds its handle, goes first.
        CMenu menu;
        menu.CreatePopupMenu();
        Fill(wish, menu);
        CZavuMenuButton button;
        button.Create(u"&Run", WS_CHILD | WS_VISIBLE | WS_TABSTOP, CRect(20, 20, 140, 44), &host, kButton);
        CZavuButton other;
        other.Create(u"Other", WS_CHILD | WS_VISIBLE | WS_TABSTOP, CRect(20, 200, 140, 224), &host, kOther);
        other.SetFocus();
        button.m_hDropMenu = menu;
        button.m_bSplitButton = wish.Maybe();
        button.m_bMenuToRight = wish.Maybe(3);
        button.m_bKeepPressed = wish.Maybe();
        wish.Note(std::string("has a ") + (button.m_bSplitButton ? "split " : "") + "button" +
                  (button.m_bKeepPressed ? " that stays down" : ""));
        // Brings the button to the same state before each picture: Tab takes the focus away from
        // it, and the mouse is moved off it. Otherwise a focus mark or a highlight would count as
        // a difference.
        const auto seen = [&] {
            button.SetFocus();
            user::Keys({VK_TAB});
            user::Mouse(host, CPoint(300, 280));
            return SeenOf(button);
        };
        const std::vector<COLORREF> atRest = seen();
        std::vector<int> chosen;
        // Notes each command that reaches the host, in order. A press on the button itself is
        // noted as 0.
        host.onClick = [&] { chosen.push_back(button.m_nChosenCommand); };

        for (int times = wish.Number(1, 4); times > 0; --times) {
            // Stays empty when the round ends without a choice.
            std::vector<int> wanted;
            int number = wish.Number(1, static_cast<int>(items.size()));
            // A disabled item can't be chosen, so command 1 takes its place, which Fill keeps
            // enabled.
            number = items[static_cast<std::size_t>(number) - 1].isEnabled ? number : 1;
            const Item& item = items[static_cast<std::size_t>(number) - 1];
            switch (wish.Number(1, 10)) {
                case 1:
                    // For a button that isn't split there is nothing to do here, and the round
                    // only checks that nothing has changed.
                    if (button.m_bSplitButton) {
                        if (wish.Maybe(3)) {
                            wish.Note("presses Alt+R");
                            user::Keys({VK_MENU, 'R'});
                            wanted.push_back(0);
                            break;
                        }
                        const int count = wish.Number(1, 2);
                        wish.Note(count == 1 ? "clicks on the button itself" : "clicks twice on the button itself");
                        count == 1 ? user::Click(button, CPoint(20, 10)) : user::DoubleClick(button, CPoint(20, 10));
                        // A double click has to run the command twice: two clicks want {0, 0}.
                        wanted.assign(static_cast<std::size_t>(count), 0);
                    }
                    break;
                case 2:
                    // The second time the arrow is clicked soon after Escape has closed the menu,
                    // and the menu has to open again.
                    for (const bool isAgain : {false, true}) {
                        Open(
                            wish, button,
                            [&](IAccessible&) {
                                wish.Note("presses there Escape");
                                user::Queue(::GetActiveWindow(), hands::KeyDown(VK_ESCAPE), 50);
                                user::Queue(::GetActiveWindow(), hands::KeyUp(VK_ESCAPE), 50);
                            },
                            isAgain);
                    }
                    break;
                case 3:
                    Open(wish, button, [&](IAccessible&) {
                        wish.Note("clicks elsewhere");
                        user::QueueClick(host, CPoint(300, 280));
                    });
                    break;
                case 4:
                    Open(wish, button, [&](IAccessible&) {
                        // This click may only close the menu. It must neither choose a command nor
                        // leave the button down.
                        wish.Note("clicks again on the arrow");
                        user::QueueClick(button, Arrow(button));
                    });
                    break;
                case 5:
                    Open(wish, button, [&](IAccessible&) {
                        wish.Note("looks at another program");
                        // The program loses the focus and gets it back, and no command may come of
                        // it.
                        user::Queue(host, desktop::FocusChanged{false, false});
                        user::Queue(host, desktop::FocusChanged{true, false});
                    });
                    break;
                case 6:
                    wish.Note("holds the arrow, and lets go on", item.name);
                    Hold(button, item);
                    wanted.push_back(number);
                    break;
                default:
                    Open(wish, button, [&](IAccessible& open) { Choose(wish, open, item); });
                    wanted.push_back(number);
            }
            // Takes the notes and leaves the list empty for the next round. Whole lists are
            // compared, so a command 3 that ran twice shows as {3, 3} against {3}.
            EXPECT_EQ(std::exchange(chosen, {}), wanted);
            // This holds also for a button that stays down, as it does so only while its menu is
            // open.
            EXPECT_FALSE(button.IsPushed());
            EXPECT_EQ(::GetCapture(), nullptr);
            // Compared outside EXPECT_EQ, which would print all the pixels on a failure.
            EXPECT_TRUE(seen() == atRest);
        }
        // The handler refers to locals of this try, but the host outlives them.
        host.onClick = nullptr;
    });
}

}  // namespace
