// Of a plain menu with menus in it, the command is chosen that somebody wanted, however fast they type.

#include <algorithm>

#include "platform/app/core/Menu.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"

namespace {

constexpr LPCTSTR kNames[] = {u"&Open", u"&Copy",    u"Cu&t",     u"C&lose", u"&Paste", u"Plain",
                              u"C&&A",  u"Save &as", u"&1 a.txt", u"&Find",  u"&Größe", u"two &words"};

/// One level on the way to the command.
struct Level {
    HMENU menu;
    int item;
};

class MenuWishes : public testing::Test {
protected:
    MenuWishes() {
        frame.CreateEx(0, nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 300, 300), nullptr, 0);
        frame.SetActiveWindow();
        user::Pump();
    }
    ~MenuWishes() override { frame.DestroyWindow(); }

    void Fill(user::Wish& wish, HMENU menu, int depth, const std::vector<Level>& path) {
        for (int item = 0, count = wish.Number(1, 6); item < count; ++item) {
            std::vector<Level> way = path;
            way.push_back({menu, item});
            if (depth > 0 && wish.Maybe(4)) {
                const HMENU inner = ::CreatePopupMenu();
                Fill(wish, inner, depth - 1, way);
                ::AppendMenu(menu, MF_POPUP, reinterpret_cast<UINT_PTR>(inner), wish.Pick(kNames));
            } else {
                ways.push_back(way);
                ::AppendMenu(menu, MF_STRING, static_cast<UINT_PTR>(ways.size()), wish.Pick(kNames));
            }
        }
    }
    static int LetterOf(HMENU menu, int item) {
        WCHAR text[32]{};
        ::GetMenuString(menu, static_cast<UINT>(item), text, std::size(text), MF_BYPOSITION);
        CString name(text);
        name.Replace(u"&&", u"");
        const int place = name.Find(u'&');
        return place < 0 ? 0 : name.Mid(place + 1, 1).MakeUpper()[0];
    }
    /// The keys that lead from an open menu to this item and through it.
    static std::vector<int> KeysTo(user::Wish& wish, const Level& level, bool isFirst, bool isLast) {
        const int letter = LetterOf(level.menu, level.item);
        int count = 0;
        for (int item = 0; item < ::GetMenuItemCount(level.menu); ++item) {
            count += LetterOf(level.menu, item) == letter;
        }
        if (letter != 0 && letter < 0x80 && count == 1 && wish.Maybe()) {
            return {letter};
        }
        // A menu that was opened from another one begins with its first item.
        const int items = ::GetMenuItemCount(level.menu);
        const bool isUpward = wish.Maybe(3);
        std::vector<int> keys(isUpward ? items - level.item : level.item + isFirst, isUpward ? VK_UP : VK_DOWN);
        keys.push_back(!isLast && wish.Maybe() ? VK_RIGHT : VK_RETURN);
        return keys;
    }

    TestProgram program;
    CWnd frame;
    std::vector<std::vector<Level>> ways;  ///< by command, from 1 on
};

TEST_F(MenuWishes, TheCommandIsChosenThatWasWanted) {
    user::TryWishes([&](user::Wish& wish) {
        ways.clear();
        CMenu menu;
        menu.CreatePopupMenu();
        Fill(wish, menu.m_hMenu, 2, {});
        const int command = wish.Number(1, static_cast<int>(ways.size()));
        const std::vector<Level>& way = ways[static_cast<std::size_t>(command) - 1];
        std::string typed;
        for (std::size_t depth = 0; depth < way.size(); ++depth) {
            for (const int key : KeysTo(wish, way[depth], depth == 0, depth + 1 == way.size())) {
                user::QueueKeys({key});
                typed += std::to_string(key) + " ";
            }
        }
        wish.Note("wants command " + std::to_string(command) + " and types " + typed);
        // What is still open then is a miss.
        for (std::size_t depth = 0; depth < 4; ++depth) {
            user::QueueKeys({VK_ESCAPE});
        }
        EXPECT_EQ(::TrackPopupMenu(menu.m_hMenu, TPM_RETURNCMD, 100, 100, 0, frame, nullptr), command);
        user::Pump();
    });
}

}  // namespace
