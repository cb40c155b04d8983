// Who wants a font or a size gets it, however it is written or chosen, and nothing else is changed on the way.

#include <algorithm>

#include "platform/app/controls/Edit.h"
#include "platform/app/dialogs/Dialog.h"
#include "platform/base/resources/DialogTemplate.h"
#include "platform/base/text/NumberText.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/pickers/BarHost.h"
#include "uilib/controls/pickers/fonts/FontComboBox.h"
#include "uilib/controls/pickers/fonts/ToolbarFontCombo.h"
#include "uilib/foundation/ScopedValue.h"

namespace {

using Combo = CZavuToolbarComboBoxButton;

enum : UINT { kFont = 800, kHeading, kSize };
/// In the order of their names.
constexpr LPCTSTR kFonts[] = {
    u"Arial",       u"Arial Black",      u"Arial Narrow", u"Bitter", u"Cantarell", u"Courier", u"Courier New",
    u"DejaVu Sans", u"DejaVu Sans Mono", u"DejaVu Serif", u"Fira",   u"Fira 2",    u"Inter",   u"Lato",
    u"Times",       u"Times New Roman",  u"Ubuntu",       u"Zilla",  u"Ústí",      u"İnci",    u"Книга",
};
constexpr LPCTSTR kSizes[] = {u"8", u"9", u"10", u"11", u"12", u"14", u"18", u"24", u"120"};

struct Format {
    CString font;
    CString heading;  ///< its font, which can only be chosen
    CString size;

    bool operator==(const Format&) const = default;
};

std::ostream& operator<<(std::ostream& out, const Format& format) {
    return out << ToUtf8(format.font) << ", heading " << ToUtf8(format.heading) << ", " << ToUtf8(format.size);
}

/// Boxes that the look draws, or such as the system has.
class FontWishes : public testing::TestWithParam<bool> {
protected:
    FontWishes() : flat(Combo::bFlatLook, GetParam()) {
        // The machine's own fonts are others everywhere.
        const CZavuToolbarFontCombo keeper;
        for (const LPCTSTR name : kFonts) {
            LOGFONT font{};
            std::u16string_view(name).copy(font.lfFaceName, LF_FACESIZE - 1);
            CZavuToolbarFontCombo::SharedFonts.push_back(std::make_unique<CZavuFontDesc>(font, u"", TRUETYPE_FONTTYPE));
        }
        const CZavuToolbarFontCombo fonts(kFont, -1, CZavuFontDesc::kAllTypes, DEFAULT_CHARSET, CBS_DROPDOWN, 140);
        const CZavuToolbarFontCombo headings(kHeading, -1, CZavuFontDesc::kAllTypes, DEFAULT_CHARSET, CBS_DROPDOWNLIST,
                                             140);
        CZavuToolbarFontSizeCombo sizes(kSize, -1, CBS_DROPDOWN, 70);
        for (const LPCTSTR size : kSizes) {
            sizes.AddItem(size);
        }
        for (CZavuToolBar* const bar : {&host.first, &host.second}) {
            BarHost::Put(*bar, fonts);
            BarHost::Put(*bar, headings);
            BarHost::Put(*bar, sizes);
        }
        document.Create(WS_CHILD | WS_VISIBLE | ES_MULTILINE | ES_WANTRETURN, CRect(0, 250, 300, 350), &host, 1);
        host.onMessage = [this](UINT message, LPARAM) {
            if (message == WM_COMMAND) {
                Store(LOWORD(host.commands.back()), HIWORD(host.commands.back()));
            }
        };
    }

    // ---- the program ----

    static Combo& On(CZavuToolBar& bar, UINT command) {
        return dynamic_cast<Combo&>(*bar.GetButton(bar.CommandToIndex(command)));
    }
    /// It asks any of the bars.
    void Store(UINT command, UINT code) {
        if (command < kFont || command > kSize || (code != 0 && code != CBN_SELENDOK)) {
            return;
        }
        if (command == kSize) {
            format.size = On(*asked, kSize).GetText();
        } else {
            auto& combo = dynamic_cast<CZavuToolbarFontCombo&>(On(*asked, command));
            // The system's boxes leave it to the program to look up what was typed.
            const int item = GetParam() ? -1 : combo.GetComboBox()->FindString(-1, combo.GetText());
            const CZavuFontDesc* const font = combo.GetFontDesc(item);
            (command == kFont ? format.font : format.heading) = font ? font->m_strName : combo.GetText();
        }
        EXPECT_EQ(format, wanted) << "told on the way";
    }

    // ---- the user ----

    static COMBOBOXINFO PartsOf(const Combo& combo) {
        COMBOBOXINFO parts{};
        parts.cbSize = sizeof parts;
        combo.GetComboBox()->GetComboBoxInfo(&parts);
        return parts;
    }
    static HWND FieldOf(Combo& combo) {
        return combo.nCommandId == kHeading ? combo.GetHwnd()
               : combo.GetEditCtrl()        ? combo.GetEditCtrl()->m_hWnd
                                            : PartsOf(combo).hwndItem;
    }
    static void Open(user::Wish& wish, Combo& combo) {
        if (::GetFocus() != FieldOf(combo) || wish.Maybe()) {
            const CWnd& box = GetParam() ? *combo.pParentWnd : *combo.GetComboBox();
            wish.Click(box,
                       GetParam() ? CPoint(combo.rect.right - 8, combo.rect.CenterPoint().y)
                                  : CRect(PartsOf(combo).rcButton).CenterPoint(),
                       "the arrow");
        } else {
            wish.Keys(wish.Pick<std::vector<int>>({{VK_F4}, {VK_MENU, VK_DOWN}}));
        }
        EXPECT_TRUE(combo.IsListOpen());
    }
    /// In the open list.
    static void Mark(user::Wish& wish, const Combo& combo, int row) {
        for (int steps = 0; combo.GetCurSel() != row && steps < 50; ++steps) {
            wish.Keys({combo.GetCurSel() < row ? VK_DOWN : VK_UP});
        }
    }
    static void Choose(user::Wish& wish, const Combo& combo, const CString& text) {
        const int row = combo.FindItem(text);
        if (wish.Maybe()) {
            if (combo.nCommandId == kHeading && wish.Maybe()) {
                wish.Type(wish.Maybe() ? text : wish.InSmallLetters(text));
                EXPECT_EQ(combo.GetCurSel(), row);
            } else {
                Mark(wish, combo, row);
            }
            wish.Keys({VK_RETURN});
            return;
        }
        const HWND list = PartsOf(combo).hwndList;
        CRect place;
        const auto find = [&] {
            ::SendMessage(list, LB_GETITEMRECT, static_cast<WPARAM>(row), reinterpret_cast<LPARAM>(&place));
            return place.CenterPoint();
        };
        CRect client;
        ::GetClientRect(list, &client);
        for (int turns = 0; !client.PtInRect(find()) && turns < 50; ++turns) {
            user::Wheel(list, client.CenterPoint(), place.top < 0 ? 1 : -1);
        }
        wish.Click(list, find(), ToUtf8(text));
    }
    void ChangeMind(user::Wish& wish, Combo& combo) {
        wish.Note("changes their mind");
        if (combo.nCommandId != kHeading && wish.Maybe()) {
            wish.Enter(FieldOf(combo), wish.Pick({u"A", u"1", u"Times", u"12", u"x", u""}));
        }
        if (wish.Maybe()) {
            Open(wish, combo);
            Mark(wish, combo, wish.Number(0, combo.GetCount() - 1));
            wish.Maybe(3) ? wish.LookElsewhere() : wish.Keys({VK_ESCAPE});
        }
        if (wish.Maybe()) {
            wish.LookElsewhere();
        }
        if (CWnd::GetFocus() != &document) {
            wish.Maybe() ? GoBack(wish) : wish.Keys({VK_ESCAPE});
        }
    }
    void GoBack(user::Wish& wish) { wish.Click(document, {20, 20}, "the document"); }
    /// One of the list.
    void Get(user::Wish& wish, Combo& combo, const CString& text) {
        switch (combo.nCommandId == kHeading ? 1 : wish.Number(1, 3)) {
            case 1:
                Open(wish, combo);
                return Choose(wish, combo, text);
            case 2:
                written = combo.nCommandId == kFont && wish.Maybe() ? wish.InSmallLetters(text) : written;
                return Write(wish, combo, combo.nCommandId == kFont ? written : text);
            default:
                wish.Note("writes the beginning");
                wish.Enter(FieldOf(combo), text.Left(wish.Number(1, text.GetLength())));
                Open(wish, combo);
                return Choose(wish, combo, text);
        }
    }
    void Write(user::Wish& wish, Combo& combo, const CString& text) {
        wish.Enter(FieldOf(combo), text);
        if (wish.Maybe(3)) {
            wish.Keys({VK_TAB});
            GoBack(wish);
        } else {
            wish.Keys({VK_RETURN});
        }
    }

    const CZavuScopedValue<BOOL> flat;
    BarHost host;
    CZavuToolBar* asked = nullptr;
    CEdit document;
    Format format{u"Arial", u"Arial", u"8"};
    Format wanted = format;
    CString written = format.font;  ///< maybe without capitals
};

TEST_P(FontWishes, TheDocumentGetsTheFontThatWasWished) {
    user::TryWishes([&](user::Wish& wish) {
        for (CZavuToolBar* const bar : {&host.first, &host.second}) {
            bar->ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
            bar->AdjustLocations();
        }
        asked = wish.Maybe() ? &host.first : &host.second;
        document.SetFocus();
        for (int left = wish.Number(1, 3); left > 0; --left) {
            CZavuToolBar& bar = wish.Maybe() ? host.first : host.second;
            const UINT command = wish.Pick({kFont, kHeading, kSize});
            if (wish.Maybe(4)) {
                ChangeMind(wish, On(bar, command));
            } else if (command != kSize) {
                CString& font = command == kFont ? wanted.font : wanted.heading;
                font = wish.Pick(kFonts);
                wish.Note(command == kFont ? "wants" : "wants headings in", font);
                written = command == kFont ? font : written;
                Get(wish, On(bar, command), font);
            } else if (wish.Maybe()) {
                wanted.size = wish.Pick(kSizes);
                wish.Note("wants", wanted.size);
                Get(wish, On(bar, kSize), wanted.size);
            } else {
                wanted.size = wish.Pick({u"1", u"10,5", u"7", u"13", u"1200"});
                wish.Note("wants", wanted.size);
                Write(wish, On(bar, kSize), wanted.size);
            }
            EXPECT_EQ(format, wanted);
            EXPECT_EQ(CWnd::GetFocus(), &document);
        }
        for (CZavuToolBar* const bar : {&host.first, &host.second}) {
            // An opened list may have given it its capitals.
            const CString& font = On(*bar, kFont).GetText();
            const Format shown{font == written ? wanted.font : font, On(*bar, kHeading).GetText(),
                               On(*bar, kSize).GetText()};
            EXPECT_EQ(shown, wanted);
        }
        EXPECT_EQ(TextOf(document), u"");
        wanted = format;
    });
}

INSTANTIATE_TEST_SUITE_P(Boxes, FontWishes, testing::Bool(),
                         [](const auto& each) { return each.param ? "DrawnByTheLook" : "AsTheSystemHasThem"; });

/// Boxes that can be typed in, and others.
class FontFormWishes : public FontWishes {};

TEST_P(FontFormWishes, AFormHoldsTheFontThatWasWished) {
    const bool canBeTyped = GetParam();
    CDialog form;
    DialogTemplate sheet;
    sheet.style = WS_POPUP | WS_VISIBLE;
    sheet.width = 200;
    sheet.height = 100;
    form.CreateIndirect(sheet, &host);
    CZavuFontComboBox box;
    const DWORD kind = canBeTyped ? CBS_DROPDOWN : CBS_DROPDOWNLIST;
    box.Create(WS_CHILD | WS_VISIBLE | WS_TABSTOP | WS_VSCROLL | CBS_OWNERDRAWFIXED | CBS_HASSTRINGS | kind,
               CRect(5, 5, 200, 200), &form, 5);
    CEdit other;
    other.Create(WS_CHILD | WS_VISIBLE | WS_TABSTOP, CRect(5, 60, 200, 80), &form, 6);
    COMBOBOXINFO parts{};
    parts.cbSize = sizeof parts;
    box.GetComboBoxInfo(&parts);
    const auto mark = [&box](user::Wish& wish, int row) {
        for (int steps = 0; box.GetCurSel() != row && steps < 50; ++steps) {
            wish.Keys({box.GetCurSel() < row ? VK_DOWN : VK_UP});
        }
    };
    box.SetCurSel(0);
    std::u16string chosen = TextOf(box);
    user::TryWishes([&](user::Wish& wish) {
        other.SetFocus();
        if (wish.Maybe(3)) {
            wish.Note("changes their mind");
            wish.Click(box, CRect(parts.rcButton).CenterPoint(), "the arrow");
            mark(wish, wish.Number(0, box.GetCount() - 1));
            wish.Keys({VK_ESCAPE});
        } else {
            const CString font = wish.Pick(kFonts);
            chosen = font.GetString();
            wish.Note("wants", font);
            if (canBeTyped && wish.Maybe()) {
                wish.Enter(parts.hwndItem, font);
            } else {
                wish.Click(box, CRect(parts.rcButton).CenterPoint(), "the arrow");
                if (!canBeTyped && wish.Maybe()) {
                    wish.Type(font);
                } else {
                    mark(wish, box.FindStringExact(-1, font));
                }
                wish.Keys({VK_RETURN});
            }
        }
        EXPECT_FALSE(box.GetDroppedState());
        wish.Leave(other, true);
        EXPECT_EQ(TextOf(box), chosen);
        EXPECT_TRUE(form.m_hWnd) << "the form has ended";
    });
    form.DestroyWindow();
}

INSTANTIATE_TEST_SUITE_P(Boxes, FontFormWishes, testing::Bool(),
                         [](const auto& each) { return each.param ? "TypedIn" : "Chosen"; });

}  // namespace
