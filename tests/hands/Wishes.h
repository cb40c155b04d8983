#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <initializer_list>
#include <iterator>
#include <map>
#include <random>
#include <string>
#include <vector>

#include "platform/base/text/Characters.h"
#include "platform/base/text/HostText.h"
#include "platform/controls/common/ClipboardText.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/desktop/Language.h"
#include "platform/windows/input/CaretPainting.h"
#include "tests/hands/MenuReader.h"
#include "tests/hands/ScreenReader.h"
#include "tests/hands/User.h"
#include "tests/platform/base/UserLocale.h"

// What somebody wants is picked at random, done the natural way, and must then be there. The wish is the only model:
// a test that knows how a control works passes over the faults in that.
//
//     TEST(NumberField, HoldsTheNumberThatWasWished) {
//         user::TryWishes([](user::Wish& wish) {
//             …make the control, with something in it…
//             const CString wanted = …;  // by wish.Number, wish.Pick and wish.Maybe
//             wish.Enter(field, wanted);
//             wish.Leave(other);
//             EXPECT_EQ(…what is there…, wanted);
//         });
//     }
//
// A test program tries the same few hundred each time. WISHES=100000 in the environment tries as many new ones, and
// WISH=number the one that has failed.
namespace user {

struct Person {
    const char* locale;
    hands::Layout keyboard;
    bool readsFromRight = false;
};
inline constexpr Person kPeople[] = {
    {"en_US", hands::Layout::English}, {"en_GB", hands::Layout::English},      {"de_DE", hands::Layout::German},
    {"de_CH", hands::Layout::German},  {"fr_FR", hands::Layout::French},       {"es_ES", hands::Layout::Spanish},
    {"cs_CZ", hands::Layout::Czech},   {"ru_RU", hands::Layout::Russian},      {"el_GR", hands::Layout::Greek},
    {"sv_SE", hands::Layout::English}, {"he_IL", hands::Layout::Hebrew, true}, {"tr_TR", hands::Layout::Turkish},
};

/// One wish of one person, whose language and keyboard are in use while it lives. What the hands do here is told when
/// the wish doesn't come true.
class Wish {
public:
    explicit Wish(unsigned number)
        : random_(number), person_(Pick(kPeople)), locale_(LocaleOf(person_)), keyboard_(person_.keyboard) {}

    // ---- chance ----

    /// Both ends are possible.
    int Number(int first, int last) {
        const unsigned count = static_cast<unsigned>(last) - static_cast<unsigned>(first) + 1;
        return static_cast<int>(static_cast<unsigned>(first) + random_() % count);
    }
    bool Maybe(int oneIn = 2) { return Number(1, oneIn) == 1; }
    template <class Options>
    auto Pick(const Options& options) -> decltype(*std::begin(options)) {
        return *(std::begin(options) + Number(0, static_cast<int>(std::size(options)) - 1));
    }
    template <class Option>
    Option Pick(std::initializer_list<Option> options) {
        return *(options.begin() + Number(0, static_cast<int>(options.size()) - 1));
    }

    // ---- the person ----

    const Person& Who() const { return person_; }
    const LocaleSettings& Locale() const { return GetUserLocale(); }
    /// For the windows of the person's programs.
    DWORD ExStyle() const { return person_.readsFromRight ? WS_EX_LAYOUTRTL : 0; }
    /// A number as the person writes it: `units`, of which ten to the power of `decimals` make one.
    CString Write(LONGLONG units, int decimals = 0, bool isGrouped = false) const {
        std::u16string digits(CString(std::to_string(units < 0 ? -units : units).c_str()).View());
        const auto fraction = static_cast<std::size_t>(decimals);
        digits.insert(0, std::max(fraction + 1, digits.size()) - digits.size(), u'0');
        const std::size_t whole = digits.size() - fraction;
        if (fraction > 0) {
            digits.insert(whole, Locale().decimalSign.View());
        }
        for (std::size_t place = whole; isGrouped && place > 3;) {
            digits.insert(place -= 3, ThousandsSign().View());
        }
        return (units < 0 ? u"-" : u"") + CString(digits);
    }
    /// As keyboards have it.
    CString ThousandsSign() const {
        const CString& sign = Locale().thousandsSign;
        return sign == u"\u2019" ? u"'" : sign == u"\u202F" || sign == u"\u00A0" ? u" " : sign;
    }

    /// As the person writes it who doesn't care for capitals.
    CString InSmallLetters(const CString& text) const {
        CString small = text;
        if (Locale().language == u"Turkish") {
            small.Replace(u'I', u'ı');
            small.Replace(u'İ', u'i');
        }
        return small.MakeLower();
    }

    // ---- the hands ----

    void Note(const std::string& step) { steps_ += "\n  " + step; }
    void Note(std::string_view what, const CString& text) { Note(std::string(what) + " \"" + ToUtf8(text) + '"'); }
    void Type(const CString& text) {
        // Input methods are there for texts only.
        if (Maybe(8) && windows::CaretOnScreen()) {
            return Compose(text);
        }
        // A busy program finds all of it at once.
        const bool isBusy = Maybe(4);
        Note(isBusy ? "types before the program looks" : "types", text);
        hands::Type(text.View(), [isBusy](desktop::EventDetail detail) {
            user::Queue(::GetActiveWindow(), std::move(detail));
            if (!isBusy) {
                user::Pump();
            }
        });
        user::Pump();
    }
    /// As in languages with more signs than keys: an input method shows what it makes of the keys until it has a word.
    void Compose(const CString& text) {
        Note("types through an input method", text);
        for (int done = 0; done < text.GetLength();) {
            const int end = BesideCharacter(text, Number(done + 1, std::min(done + 5, text.GetLength())));
            const CString word = text.Mid(done, end > done ? end - done : 2);
            done += word.GetLength();
            user::Send(::GetActiveWindow(), desktop::TextComposed{std::u16string(word.Left(1).View()), 1});
            user::Send(::GetActiveWindow(), desktop::TextComposed{std::u16string(word.View()), word.GetLength()});
            user::Send(::GetActiveWindow(), desktop::TextCommitted{std::u16string(word.View())});
            user::Send(::GetActiveWindow(), desktop::TextComposed{});
        }
    }
    void Keys(const std::vector<int>& keys) {
        std::string names;
        for (const int key : keys) {
            names += (names.empty() ? "" : "+") + NameOf(key);
        }
        Note("presses " + names);
        user::Keys(keys);
    }
    void Click(HWND window, CPoint point, std::string_view what) {
        Note("clicks on " + std::string(what));
        user::Click(window, point);
    }
    /// Of what acts as a whole. Mostly that is a click, but now and then a screen reader does it, for somebody who
    /// can't see where to click.
    void Press(HWND window, CPoint point, std::string_view what) {
        const user::Spot spot(window, point);
        // Nobody is so quick that the program hasn't seen yet what has come under the mouse.
        user::Send(spot.receiver, hands::KeyUp(VK_PAUSE));
        if (Maybe(4) && hands::PressByReader(spot.receiver, spot.place)) {
            Note("has a screen reader press " + std::string(what));
            user::Pump();
        } else {
            Click(window, point, what);
        }
    }

    /// Another program gets the keyboard for a while.
    void LookElsewhere() {
        Note("looks at another program and comes back");
        const HWND window = ::GetActiveWindow();
        const HWND focus = ::GetFocus();
        user::Send(window, desktop::FocusChanged{false, false});
        user::Queue(window, desktop::FocusChanged{true, false});
        MSG next;
        ::PeekMessage(&next, nullptr, 0, 0, PM_NOREMOVE);
        // Controls get it back by themselves, for other windows that is left to the program.
        if (::GetFocus() == window) {
            ::SetFocus(focus);
        }
        user::Pump();
    }

    /// Writes the text over all that stands in a field, which has the keyboard or gets it.
    void Enter(HWND field, const CString& text) {
        SelectAll(field);
        if (text.IsEmpty()) {
            Keys({Pick({VK_DELETE, VK_BACK})});
        } else {
            Write(field, text);
        }
    }
    /// Over what is selected: typed, typed with slips that are corrected, or pasted.
    void Write(HWND field, const CString& text) {
        if (Maybe(4)) {
            // Many programs copy a line with its end.
            const bool isOneLine = !(::GetWindowLong(field, GWL_STYLE) & ES_MULTILINE);
            Paste(field, text + (isOneLine ? Pick({u"", u"", u"\n", u"\r\n"}) : u""));
        } else {
            TypeWithSlips(text);
        }
    }
    void Paste(HWND field, const CString& text) {
        Note("copies", text);
        controls::PutTextOnClipboard(field, text.View());
        if (!Maybe(3) || !ChooseInMenu(field, u"&Paste")) {
            Maybe() ? Keys({VK_CONTROL, 'V'}) : Keys({VK_SHIFT, VK_INSERT});
        }
    }
    /// In the menu that a text with the keyboard has by itself. False: it can't be chosen there, as on a ribbon, whose
    /// own menu opens.
    bool ChooseInMenu(HWND field, const CString& name) {
        bool isChosen = false;
        const MenuReader reader([&](IAccessible& menu) {
            CString shown = name;
            shown.Remove(u'&');
            const std::optional<MenuEntry> entry = FindInMenu(menu, shown);
            isChosen = entry.has_value();
            if (!entry) {
                user::QueueKeys({VK_ESCAPE});
            } else if (Maybe()) {
                user::QueueClick(nullptr, entry->place.CenterPoint());
            } else if (Maybe()) {
                user::QueueKeys({ToUpperCase(name[name.Find(u'&') + 1])});
            } else {
                for (int step = 0; step < entry->steps; ++step) {
                    user::QueueKeys({VK_DOWN});
                }
                user::QueueKeys({VK_RETURN});
            }
        });
        const bool isByKeys = Maybe();
        if (isByKeys) {
            user::QueueKeys(Maybe() ? std::vector{VK_APPS} : std::vector{VK_SHIFT, VK_F10});
        } else {
            user::QueueClick(field, MiddleOf(field), desktop::MouseButton::Right);
        }
        user::Queue(::GetActiveWindow(), hands::KeyUp(VK_PAUSE));
        user::Pump();
        Note((isChosen ? "chooses in the text's menu, by " : "finds no such item in the text's menu, by ") +
                 std::string(isByKeys ? "keys," : "mouse,"),
             name);
        return isChosen;
    }
    /// Some signs are typed wrong first, if at all, and erased. `slips`: those that the field takes; empty: the letters
    /// and digits of the text.
    void TypeWithSlips(const CString& text, std::u16string_view slips = {}) {
        std::u16string possible(slips);
        if (slips.empty()) {
            std::ranges::copy_if(text.View(), std::back_inserter(possible),
                                 [](WCHAR sign) { return IsCharAlphaNumeric(sign) != 0; });
        }
        int done = 0;
        for (int times = !possible.empty() && Maybe(3) ? Number(1, 2) : 0; times > 0; --times) {
            // Fields may be full with the last one.
            const int wrong = Number(1, 2);
            if (done + wrong > text.GetLength()) {
                break;
            }
            const int right = BesideCharacter(text, Number(done, text.GetLength() - wrong));
            CString typed = text.Mid(done, right - done);
            for (int letter = 0; letter < wrong; ++letter) {
                typed += Pick(possible);
            }
            Type(typed);
            Erase(wrong);
            done = right;
        }
        if (Maybe(10)) {
            const int middle = BesideCharacter(text, Number(done, text.GetLength()));
            Type(text.Mid(done, middle - done));
            LookElsewhere();
            done = middle;
        }
        Type(text.Mid(done));
    }
    /// Several at once, by a key that is held.
    void Erase(int signs) {
        if (signs == 1) {
            return Keys({VK_BACK});
        }
        Note("holds Backspace");
        for (int times = 0; times < signs; ++times) {
            user::Send(::GetActiveWindow(), hands::KeyDown(VK_BACK, times > 0));
        }
        user::Send(::GetActiveWindow(), hands::KeyUp(VK_BACK));
    }
    void SelectAll(HWND field) {
        if (::GetFocus() != field) {
            Click(field, MiddleOf(field), "the field");
        }
        switch (Number(1, 4)) {
            case 1:
                if (ChooseInMenu(field, u"Select &all")) {
                    return;
                }
                [[fallthrough]];
            case 2:
                return Keys({VK_CONTROL, 'A'});
            case 3:
                Keys({VK_CONTROL, VK_HOME});
                return Keys({VK_CONTROL, VK_SHIFT, VK_END});
            default:
                Keys({VK_CONTROL, VK_END});
                return Keys({VK_CONTROL, VK_SHIFT, VK_HOME});
        }
    }
    /// For another control, by mouse or, where the window is a dialog, by Tab.
    void Leave(HWND other, bool isInDialog = false) {
        if (isInDialog && Maybe()) {
            Keys({VK_TAB});
        } else {
            Click(other, MiddleOf(other), "another control");
        }
    }

    /// Behind a text: Enter, another control, or whatever comes next.
    void Finish(HWND other) {
        switch (Number(1, 3)) {
            case 1:
                return Keys({VK_RETURN});
            case 2:
                return Leave(other);
            default:;
        }
    }

    /// What was done, a line for each step.
    const std::string& Steps() const { return steps_; }

private:
    static const LocaleSettings& LocaleOf(const Person& person) {
        static std::map<std::string, LocaleSettings> known;
        const auto [found, isNew] = known.try_emplace(person.locale);
        if (isNew) {
            found->second = desktop::ReadLocale(person.locale);
        }
        return found->second;
    }
    /// Nobody stops in the middle of an emoji.
    static int BesideCharacter(const CString& text, int place) {
        return place - (place < text.GetLength() && (text[place] & 0xFC00) == 0xDC00);
    }
    static std::string NameOf(int key) {
        constexpr UINT kNavigation = 0x100;
        const bool isNavigation = key >= VK_PRIOR && key <= VK_DELETE;
        const UINT code = ::MapVirtualKey(static_cast<UINT>(key), MAPVK_VK_TO_VSC) | (isNavigation ? kNavigation : 0);
        WCHAR name[32]{};
        ::GetKeyNameText(static_cast<LONG>(code << 16), name, std::size(name));
        return ToUtf8(CString(name));
    }

    std::mt19937 random_;
    const Person& person_;
    const UserLocale locale_;
    const hands::LayoutInUse keyboard_;
    std::string steps_;
};

/// Calls `fulfil` with one wish after the other. What it expects in vain is told with the wish's number and steps;
/// after a few of them it is enough.
template <class Fulfil>
void TryWishes(Fulfil fulfil, unsigned usually = 300) {
    const char* const count = std::getenv("WISHES");
    const char* const told = std::getenv("WISH");
    unsigned number = told    ? static_cast<unsigned>(std::strtoul(told, nullptr, 10))
                      : count ? std::random_device{}()
                              : 1;
    const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
    int misses = 0;
    for (unsigned left = count  ? static_cast<unsigned>(std::strtoul(count, nullptr, 10))
                         : told ? 1
                                : usually;
         left > 0 && misses < 3; --left, ++number) {
        const int before = result.total_part_count();
        Wish wish(number);
        fulfil(wish);
        if (result.total_part_count() != before) {
            ++misses;
            ADD_FAILURE() << "This was wish " << number << ", by " << wish.Who().locale << ", who" << wish.Steps();
        }
    }
}

}  // namespace user
