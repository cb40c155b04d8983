// Whoever clicks on a part of a caption bar gets what that part promises, once. Whoever thinks better of it gets
// nothing, and whoever closes the bar has its room.

#include <optional>

#include "platform/controls/StandardControls.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/docking/Workbench.h"
#include "uilib/docking/bars/CaptionBar.h"

using namespace workbench;

namespace {

constexpr UINT kCommand = 700;
constexpr LPCTSTR kItems[] = {u"&Bold", u"&Italic", u"&Underlined"};

/// A program that does what the bar tells it, and writes that down.
class BandOwner : public Workbench {
public:
    explicit BandOwner(DWORD exStyle) : Workbench(0, exStyle) {
        menu.CreatePopupMenu();
        for (UINT_PTR item = 1; const LPCTSTR name : kItems) {
            menu.AppendMenu(MF_STRING, item++, name);
        }
    }

    std::vector<std::string> told;
    CMenu menu;
    std::optional<CPoint> menuPlace;  ///< on the screen, when the button is to open one

protected:
    BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override {
        if (message == ROVA_ON_CLICK_CAPTIONBAR_HYPERLINK) {
            told.push_back("link " + std::to_string(wParam));
            return TRUE;
        }
        if (message == WM_COMMAND && LOWORD(wParam) == kCommand) {
            told.push_back("command");
            if (menuPlace) {
                const int item = ::TrackPopupMenu(menu, TPM_RETURNCMD | TPM_NONOTIFY, menuPlace->x, menuPlace->y, 0,
                                                  m_hWnd, nullptr);
                told.push_back("item " + std::to_string(item));
            }
            return TRUE;
        }
        return Workbench::OnWndMsg(message, wParam, lParam, result);
    }
};

class Band : public CZavuCaptionBar {
public:
    using CZavuCaptionBar::m_rectButton;
    using CZavuCaptionBar::m_rectClose;
    using CZavuCaptionBar::m_rectImage;
    using CZavuCaptionBar::m_rectText;
};

struct Part {
    std::string name;     ///< as its owner hears of it
    CRect place;          ///< in the bar; empty: there is no room for it
    bool acts = true;     ///< for a button that is enabled
    bool atOnce = false;  ///< it acts when it goes down
};

class CaptionBarWishes : public Docking {
protected:
    CaptionBarWishes() { controls::RegisterStandardControls(); }

    /// The number of the item that is to be chosen in the menu of the button; 0: none.
    static int UseMenu(user::Wish& wish, const Band& band) {
        const int item = wish.Number(1, static_cast<int>(std::size(kItems)));
        const CPoint button = band.m_rectButton.CenterPoint();
        const int way = wish.Number(1, 4);
        CString name = kItems[item - 1];
        name.Remove(u'&');
        const user::MenuReader reader([&](IAccessible& menu) {
            const auto entry = user::FindInMenu(menu, name);
            if (way == 1 && entry) {
                wish.Note("clicks in the button's menu on", name);
                user::QueueClick(nullptr, entry->place.CenterPoint());
            } else if (way == 2) {
                wish.Note("goes in the button's menu to", name);
                user::QueueKeys({kItems[item - 1][1]});
            } else if (way == 3) {
                wish.Note("opens and leaves the button's menu");
                user::QueueKeys({VK_ESCAPE});
            } else {
                wish.Note("clicks on the button, and again to close its menu");
                user::QueueClick(band, button);
                // What opens again stays open until then.
                user::QueueKeys({VK_ESCAPE});
            }
        });
        user::QueueClick(band, button);
        user::Queue(::GetActiveWindow(), hands::KeyUp(VK_PAUSE));
        user::Pump();
        return way <= 2 ? item : 0;
    }
    struct Content {
        CString text;
        std::vector<std::pair<CString, WCHAR>> pieces;
    };
    static Content PickText(user::Wish& wish) {
        const auto words =
            wish.Who().readsFromRight
                ? std::vector{u"שלום ", u"עזרה", u" עכשיו", u"מסמך ארוך מאוד"}
                : std::vector{u"See the ", u"help", u" & more", u"Größe", u"", u"справка ", u"a very long message"};
        Content content;
        for (int count = wish.Number(0, 5); count > 0; --count) {
            const CString word = wish.Pick(words);
            const WCHAR mark = wish.Pick({u'\0', u'\a', u'\b'});
            content.text += mark ? mark + word + mark : word;
            content.pieces.emplace_back(word, mark);
        }
        return content;
    }
    /// Where the links are seen: one word after the other, each in its own font.
    static void AddLinks(std::vector<Part>& parts, Band& band, const Content& content) {
        CClientDC dc(&band);
        CRect rest = band.m_rectText;
        int number = 0;
        for (const auto& [word, mark] : content.pieces) {
            CFont* const font = mark == u'\a'   ? &GlobalData().fontUnderline
                                : mark == u'\b' ? &GlobalData().fontBold
                                                : &GlobalData().fontRegular;
            CFont* const former = dc.SelectObject(font);
            CRect place = rest;
            rest.left = place.right = std::min(rest.left + dc.GetTextExtent(word).cx, rest.right);
            dc.SelectObject(former);
            if (mark == u'\a') {
                parts.push_back({"link " + std::to_string(number++), place});
            }
        }
    }
};

TEST_F(CaptionBarWishes, EachPartDoesWhatItPromises) {
    BandOwner owners[] = {BandOwner(0), BandOwner(WS_EX_LAYOUTRTL)};
    user::TryWishes([&](user::Wish& wish) {
        BandOwner& owner = owners[wish.Who().readsFromRight];
        owner.SetActiveWindow();
        owner.MoveWindow(20, 20, wish.Maybe(3) ? wish.Number(120, 400) : wish.Number(400, 1000), 500);
        const CRect roomBefore = owner.manager.GetClientAreaRect();
        Band band;
        const bool isMessage = wish.Maybe();
        ASSERT_TRUE(band.Create(WS_CHILD | WS_VISIBLE, &owner, 301, -1, isMessage));
        owner.manager.DockControlBar(&band);
        using Alignment = CZavuCaptionBar::Alignment;
        const auto side = [&wish] {
            return wish.Pick({Alignment::AlignLeft, Alignment::AlignRight, Alignment::AlignCentre});
        };
        const Content content = PickText(wish);
        band.SetText(content.text, side());
        if (wish.Maybe(3)) {
            band.SetImage(::LoadIcon(nullptr, IDI_APPLICATION), side());
        }
        const bool hasArrow = wish.Maybe(3);
        const bool isEnabled = !wish.Maybe(5);
        if (wish.Maybe()) {
            band.SetButton(wish.Pick({u"OK", u"&Options...", u"Настройки"}), kCommand, side(), hasArrow);
            band.EnableButton(isEnabled);
        }
        owner.AdjustDockingLayout();
        user::Pump();

        std::vector<Part> parts{{"command", band.m_rectButton, isEnabled, hasArrow}, {"close", band.m_rectClose}};
        AddLinks(parts, band, content);
        std::erase_if(parts, [](const Part& part) { return part.place.Width() < 3; });
        // Nothing lies over anything else, or beyond the bar.
        const CRect client = ClientRectOf(&band);
        const CRect all[] = {band.m_rectButton, band.m_rectClose, band.m_rectImage, band.m_rectText};
        for (const CRect& one : all) {
            EXPECT_EQ(one & client, one) << one.left << ' ' << one.right << " in " << client.right;
            for (const CRect& other : all) {
                EXPECT_TRUE(&one == &other || (one & other).IsRectEmpty()) << one.left << ' ' << other.left;
            }
        }
        if (parts.empty()) {
            band.DestroyWindow();
            owner.AdjustDockingLayout();
            return;
        }

        const Part& part = wish.Pick(parts);
        const Part& other = wish.Pick(parts);
        const auto in = [&wish](const CRect& place) {
            return CPoint(wish.Number(place.left + 1, place.right - 2), wish.Number(place.top + 1, place.bottom - 2));
        };
        const CPoint nowhere(client.CenterPoint().x, client.bottom + 100);
        owner.told.clear();
        std::vector<std::string> wanted;
        const auto want = [&](const Part& each) {
            if (each.acts) {
                wanted.push_back(each.name);
            }
        };
        CPoint corner(band.m_rectButton.left, band.m_rectButton.bottom);
        band.ClientToScreen(&corner);
        owner.menuPlace =
            hasArrow && isEnabled && part.name == "command" && wish.Maybe() ? std::optional(corner) : std::nullopt;
        switch (owner.menuPlace ? 0 : wish.Number(1, 7)) {
            case 0:
                wanted = {"command", "item " + std::to_string(UseMenu(wish, band))};
                break;
            case 1:
                wish.Note("presses " + part.name + " and lets go elsewhere");
                user::Press(band, in(part.place));
                user::Release(band, nowhere);
                part.atOnce ? want(part) : void();
                break;
            case 2:
                wish.Note("presses elsewhere and lets go on " + part.name);
                user::Press(band, nowhere);
                user::Release(band, in(part.place));
                break;
            case 3:
                wish.Note("presses " + part.name + " and lets go on " + other.name);
                user::Press(band, in(part.place));
                user::Mouse(band, in(other.place));
                user::Release(band, in(other.place));
                part.atOnce || part.name == other.name ? want(part) : void();
                break;
            case 4:
                wish.Note("presses " + part.name + ", leaves it and comes back");
                user::Press(band, in(part.place));
                user::Mouse(band, nowhere);
                user::Mouse(band, in(part.place));
                user::Release(band, in(part.place));
                want(part);
                break;
            case 5:
                wish.Note("is called to another program while " + part.name + " is pressed");
                user::Press(band, in(part.place));
                wish.LookElsewhere();
                user::Release(band, nowhere);
                part.atOnce ? want(part) : void();
                break;
            case 6:
                if (part.name != "close") {
                    wish.Note("clicks twice on " + part.name);
                    user::DoubleClick(band, in(part.place));
                    want(part);
                    want(part);
                    break;
                }
                [[fallthrough]];
            default:
                wish.Click(band, in(part.place), part.name);
                want(part);
        }
        const bool isClosed = std::erase(wanted, "close") > 0;
        EXPECT_EQ(owner.told, wanted);
        EXPECT_EQ(band.IsVisible() == FALSE, isClosed);
        if (isClosed) {
            EXPECT_EQ(owner.manager.GetClientAreaRect(), roomBefore);
            band.ShowControlBar(TRUE);
            EXPECT_EQ(ClientRectOf(&band), client);
        }
        EXPECT_EQ(::GetCapture(), nullptr);
        band.DestroyWindow();
        owner.AdjustDockingLayout();
        EXPECT_EQ(owner.manager.GetClientAreaRect(), roomBefore);
    });
}

}  // namespace
