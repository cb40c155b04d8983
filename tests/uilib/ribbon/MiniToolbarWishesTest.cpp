// Beside a text that was selected, or clicked with the right button, a small toolbar comes up. What is chosen there is
// on the selected text, and on no other.

#include <algorithm>

#include "platform/app/controls/Edit.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/core/Menu.h"
#include "platform/base/text/NumberText.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/ribbon/Ribbon.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/edits/RibbonEditCtrl.h"
#include "uilib/ribbon/edits/RibbonSpinButtonCtrl.h"
#include "uilib/ribbon/galleries/RibbonColorButton.h"
#include "uilib/ribbon/galleries/RibbonPaletteIcon.h"
#include "uilib/ribbon/popups/RibbonFloaty.h"
#include "uilib/toolbars/menus/ContextMenuManager.h"

namespace {

// kCut has no branch of its own in Do: it lands in the last else, which only counts it in marks.
enum : UINT { kBold = 1000, kSize, kColor, kCase, kCut, kUpper = 1010, kLower };
constexpr int kLargest = 99;
// Colors are picked from 0 to 19, and ChangeColor presses the one it finds, so the drop-down must
// hold an icon for each of these places.
constexpr int kColors = 20;
constexpr LPCTSTR kWords[] = {u"One", u"two", u"three", u"four", u"five"};

// Kept once for each word, both for what Do has carried out and for what the user wanted. The test
// compares the two whole, so a new field is checked without further code.
struct Format {
    bool isBold = false;
    int size = 12;
    int color = -1;   ///< by its place in the drop-down
    int letters = 0;  ///< 1: upper, 2: lower

    bool operator==(const Format&) const = default;
};

// Lets a failed comparison print readable values: an untouched word gives "12, color -1, letters
// 0".
std::ostream& operator<<(std::ostream& out, const Format& format) {
    return out << (format.isBold ? "bold " : "") << format.size << ", color " << format.color << ", letters "
               << format.letters;
}

/// Tells when the user has come or gone to another place, has selected something, or wants its menu.
class TextWindow : public CEdit {
public:
    // The handlers call these without looking whether they are set, and an empty std::function
    // throws. All four must be set before the window gets its first message.
    std::function<void()> onFocus;
    std::function<void()> onMoved;
    std::function<void(CPoint)> onSelected;
    std::function<void(CPoint)> onMenu;

protected:
    void OnSetFocus(CWnd* former) {
        // Comes before the base class, and in a click also before onMoved. ShowSize overwrites the
        // size field, so a typed size would be lost if it ran first.
        onFocus();
        CEdit::OnSetFocus(former);
    }
    void OnLButtonDown(UINT keys, CPoint point) {
        m_isPressed = true;
        CEdit::OnLButtonDown(keys, point);
        onMoved();
    }
    void OnLButtonUp(UINT keys, CPoint point) {
        // Only a release that follows a press in this window may bring up the tools. Slip presses
        // on the toolbar and lets go over the text, where a word is still selected; that must not
        // count as selecting.
        const bool isOwnPress = std::exchange(m_isPressed, false);
        CEdit::OnLButtonUp(keys, point);
        onMoved();
        int start = 0;
        int end = 0;
        GetSel(start, end);
        if (isOwnPress && start != end) {
            ClientToScreen(&point);
            onSelected(point);
        }
    }
    // The base class isn't called, so the edit control's own menu stays away. The point is in
    // screen coordinates already, unlike the one in OnLButtonUp.
    void OnContextMenu(CWnd*, CPoint screen) { onMenu(screen); }
    DECLARE_MESSAGE_MAP()

private:
    bool m_isPressed = false;
};

BEGIN_MESSAGE_MAP(TextWindow, CEdit)
ON_WM_SETFOCUS()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONUP()
ON_WM_CONTEXTMENU()
END_MESSAGE_MAP()

class MiniToolbarWishes : public RibbonTest {
protected:
    MiniToolbarWishes() {
        CZavuRibbonPanel& panel = *AddCategory(u"Home").AddPanel(u"Text");
        tools.push_back(&AddButton(panel, kBold, u"Bold"));
        auto& size = *panel.AddNew<CZavuRibbonEdit>(kSize, 40);
        size.EnableSpinButtons(1, kLargest);
        // The order in tools matters: ShowSize and Do take the size field from tools[1] and the
        // color button from tools[2], and their casts throw if something else is there.
        tools.push_back(&size);
        tools.push_back(panel.AddNew<CZavuRibbonColorButton>(kColor, u"Color", 0));
        CZavuRibbonButton& letters = AddButton(panel, kCase, u"Case");
        // A press on "Case" itself is to open its list, not to send kCase, which Do would count as
        // a mark.
        letters.bIsDefaultCommand = FALSE;
        letters.AddSubItem(std::make_unique<CZavuRibbonButton>(kUpper, u"&Upper"));
        letters.AddSubItem(std::make_unique<CZavuRibbonButton>(kLower, u"&Lower"));
        tools.push_back(&letters);

        menu.CreatePopupMenu();
        // Ignore chooses this item by its letter M, as Change chooses from the "Case" list by U or
        // L. The letters behind the ampersands must stay in step with those keys.
        menu.AppendMenu(MF_STRING, kCut, u"&Mark");
        menu.AppendMenu(MF_STRING, kUpper, u"&Upper");

        frame.onCommand = [this](UINT id) { Do(id); };
        // A size that was typed, but not finished, is meant for what was selected until now.
        text.onFocus = [this] { Do(kSize); };
        text.onMoved = [this] { ShowSize(); };
        text.onSelected = [this](CPoint at) { ShowTools(at - CSize(0, 60), false); };
        text.onMenu = [this](CPoint at) {
            ShowTools(at - CSize(0, 60), true);
            menus.ShowPopupMenu(menu, at.x, at.y, &frame);
        };
        text.Create(WS_CHILD | WS_VISIBLE | ES_MULTILINE | ES_NOHIDESEL, CRect(100, 250, 600, 400), &frame, 1);
        Show();
    }

    // ---- the program ----

    void ShowSize() {
        // Keeps the size field in step with the selection. Do(kSize) runs whenever the text gets
        // the focus, and would otherwise give this word the size of another.
        const Format& format = formats[static_cast<std::size_t>(SelectedWord())];
        dynamic_cast<CZavuRibbonEdit&>(*tools[1]).SetEditText(CString(std::to_string(format.size).c_str()));
    }
    void ShowTools(CPoint at, bool withMenu) {
        auto* const floaty = new CZavuRibbonFloaty(&ribbon, tools);
        floaty->bContextMenuMode = withMenu;
        floaty->Show(&frame, at);
    }
    // Finds the word by where the selection starts. The words start at 0, 4, 8, 14 and 19; for a
    // start of 8, place grows to 4, 8 and 14, and the loop stops at word 2. The space behind a
    // word belongs to it, and whatever lies further on counts as the last word. The lengths come
    // from kWords, so a word that is typed over must keep its length.
    int SelectedWord() {
        int start = 0;
        int end = 0;
        text.GetSel(start, end);
        int word = 0;
        for (int place = 0; word + 1 < static_cast<int>(std::size(kWords)); ++word) {
            place += CString(kWords[word]).GetLength() + 1;
            if (place > start) {
                break;
            }
        }
        return word;
    }
    // The word is looked up when the command arrives, not when the toolbar came up, so the
    // selection must still be there by then.
    void Do(UINT id) {
        Format& format = formats[static_cast<std::size_t>(SelectedWord())];
        if (id == kBold) {
            format.isBold = !format.isBold;
        } else if (id == kSize) {
            // Read from the field that was put in the ribbon, so a size entered in the toolbar
            // must have arrived there before the command does. Text without a number gives 0.
            format.size = _wtoi(dynamic_cast<CZavuRibbonEdit&>(*tools[1]).GetEditText());
        } else if (id == kColor) {
            auto& button = dynamic_cast<CZavuRibbonColorButton&>(*tools[2]);
            format.color = button.GetIndexOf(button.GetColor());
        } else if (id == kUpper || id == kLower) {
            format.letters = id == kUpper ? 1 : 2;
            if (id == kLower) {
                Ask();
                EXPECT_EQ(CWnd::GetFocus(), &text);
            }
        } else {
            ++marks;
        }
    }

    // ---- the user ----

    static CZavuRibbonFloaty* Tools() { return CZavuRibbonFloaty::GetCurrent(); }
    template <class Element>
    static Element& Tool(UINT id) {
        return dynamic_cast<Element&>(*Tools()->wndRibbonBar.GetPanel()->FindByID(id));
    }
    static void PressTool(user::Wish& wish, UINT id, std::string_view what) {
        wish.Press(Tools()->wndRibbonBar, Tool<CZavuBaseRibbonElement>(id).rect.CenterPoint(), what);
    }

    CString AllWords() const {
        CString all;
        for (const CString& word : words) {
            all += all.IsEmpty() ? word : u" " + word;
        }
        return all;
    }
    // Aims at the second letter, a little inside it, so that the click surely hits the word. For
    // word 2, first is 4 + 4 = 8, and the place is that of character 9, the "h" of "three".
    CPoint PlaceOf(int word) {
        int first = 0;
        for (int before = 0; before < word; ++before) {
            first += CString(kWords[before]).GetLength() + 1;
        }
        return text.PosFromChar(first + 1) + CSize(2, 4);
    }
    void Select(user::Wish& wish, int word) {
        if (CZavuPopupMenu::FindMenuWithFloaty()) {
            wish.Keys({VK_ESCAPE});  // the menu may lie over the word
            EXPECT_EQ(Tools(), nullptr);
        }
        wish.Note("selects", kWords[word]);
        user::DoubleClick(text, PlaceOf(word));
        EXPECT_EQ(SelectedWord(), word);
        if (wish.Maybe(3)) {
            wish.Note("opens its menu");
            user::Click(text, PlaceOf(word), desktop::MouseButton::Right);
        }
        // Returns from this method only; the caller goes on and has to ask for Tools() again.
        ASSERT_TRUE(Tools());
    }
    void Change(user::Wish& wish, Format& wanted) {
        switch (wish.Number(1, 4)) {
            case 1:
                wanted.isBold = !wanted.isBold;
                return PressTool(wish, kBold, "\"Bold\"");
            case 2:
                return ChangeSize(wish, wanted);
            case 3:
                return ChangeColor(wish, wanted);
            default:
                wanted.letters = wish.Number(1, 2);
                PressTool(wish, kCase, "\"Case\"");
                // The list must have opened as a menu of its own, on top of the toolbar.
                ASSERT_NE(CZavuPopupMenu::GetActiveMenu(), Tools());
                if (wish.Maybe()) {
                    return wish.Keys({wanted.letters == 1 ? 'U' : 'L'});
                }
                auto& letters = dynamic_cast<CZavuRibbonPanelMenu&>(*CZavuPopupMenu::GetActiveMenu()).wndRibbonBar;
                // Letters count from 1 and the items from 0: upper, 1, is element 0.
                wish.Press(letters, letters.GetPanel()->GetElement(wanted.letters - 1)->rect.CenterPoint(), "an item");
        }
    }
    // Takes no wanted format, since nothing may change: the comparison after it fails if "Bold"
    // was carried out all the same.
    void Slip(user::Wish& wish) {
        wish.Note("presses \"Bold\", and lets go beside it");
        user::Press(Tools()->wndRibbonBar, Tool<CZavuBaseRibbonElement>(kBold).rect.CenterPoint());
        wish.Maybe() ? user::Release(text, {450, 130})
                     : user::Release(Tools()->wndRibbonBar, Tool<CZavuBaseRibbonElement>(kCase).rect.CenterPoint());
        // It looks ten times a second whether the button is still down.
        Tools()->wndRibbonBar.pointer.OnTimer();
    }
    /// Goes on in the text, or in the menu, as if it weren't there.
    void Ignore(user::Wish& wish, int word) {
        if (CZavuPopupMenu::FindMenuWithFloaty()) {
            wish.Keys({'M'});
            ++wantedMarks;
        } else if (wish.Maybe()) {
            // The new word is as long as the old one, because SelectedWord and PlaceOf go on
            // counting with the lengths in kWords.
            const int letters = CString(words[static_cast<std::size_t>(word)]).GetLength();
            CString& written = words[static_cast<std::size_t>(word)];
            written.Empty();
            while (written.GetLength() < letters) {
                written += static_cast<WCHAR>(u'a' + wish.Number(0, 25));
            }
            // Selecting a word may take the space behind it along.
            int start = 0;
            int end = 0;
            text.GetSel(start, end);
            // With "three " selected, 6 characters against 5 letters, the space is typed again;
            // without it the word would run into "four". The last word has no space behind it.
            wish.Type(end - start > letters ? written + u" " : written);
        } else {
            wish.Note("moves away");
            user::Mouse(text, {480, 140});
            // Sends the toolbar its timer message by hand, so the test needn't wait for it.
            Tools()->SendMessage(WM_TIMER, 1);
            user::Pump();
        }
        EXPECT_EQ(Tools(), nullptr);
    }
    void ChangeSize(user::Wish& wish, Format& wanted) {
        const auto& edit = Tool<CZavuRibbonEdit>(kSize);
        if (wish.Maybe(3)) {
            // At 99 the arrow must leave the size as it is.
            wanted.size = std::min(wanted.size + 1, kLargest);
            wish.Click(*edit.pWndSpin, user::ArrowOf(*edit.pWndSpin, true), "the spin button");
            return wish.Keys({VK_RETURN});  // Escape would take it back
        }
        wanted.size = wish.Number(1, kLargest);
        wish.Note("wants size " + std::to_string(wanted.size));
        wish.Enter(*edit.pWndEdit, CString(std::to_string(wanted.size).c_str()));
        // The click leaves the size unfinished: the text gets the focus, and onFocus must still
        // give the size to the word selected before.
        wish.Maybe() ? wish.Keys({VK_RETURN}) : wish.Click(text, {450, 130}, "the text");
    }
    void ChangeColor(user::Wish& wish, Format& wanted) {
        wanted.color = wish.Number(0, kColors - 1);
        wish.Note("wants color " + std::to_string(wanted.color));
        const auto& button = Tool<CZavuRibbonColorButton>(kColor);
        wish.Click(Tools()->wndRibbonBar,
                   button.rectMenu.IsRectEmpty() ? button.rect.CenterPoint() : button.rectMenu.CenterPoint(),
                   "the colors");
        auto* const list = dynamic_cast<CZavuRibbonPanelMenu*>(CZavuPopupMenu::GetActiveMenu());
        ASSERT_TRUE(list && list != Tools());
        CZavuRibbonPanelMenuBar& bar = list->wndRibbonBar;
        // Searches by nIndex, since the panel may hold elements that aren't colors. It must be the
        // same number that GetIndexOf gives to Do.
        const auto found = std::ranges::find_if(bar.GetPanel()->arElements, [&](const auto& each) {
            const auto* const icon = dynamic_cast<const CZavuRibbonPaletteIcon*>(each.get());
            return icon && icon->nIndex == wanted.color;
        });
        wish.Press(bar, (*found)->rect.CenterPoint(), "it");
    }

    CZavuContextMenuManager menus;
    CMenu menu;
    TextWindow text;
    CZavuRibbonFloaty::Elements tools;
    std::array<CString, std::size(kWords)> words;
    std::array<Format, std::size(kWords)> formats;
    // Neither count is reset between wishes, unlike words and formats; they grow together, so
    // comparing them still holds.
    int marks = 0;
    int wantedMarks = 0;
};

TEST_F(MiniToolbarWishes, TheFormatIsOnTheTextThatWasSelected) {
    const auto fulfil = [&](user::Wish& wish) {
        for (CWnd* const window : std::initializer_list<CWnd*>{&frame, &ribbon, &text}) {
            // Takes the right-to-left layout of the former wish away before setting that of this
            // one.
            window->ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        }
        frame.RecalcLayout();
        std::ranges::copy(kWords, words.begin());
        text.SetWindowText(AllWords());
        formats = {};
        // Must come before SetFocus, whose onFocus reads the size field: the size left from the
        // former wish would go to the first word.
        ShowSize();
        text.SetFocus();
        auto wanted = formats;
        for (int times = wish.Number(1, 3); times > 0; --times) {
            const int word = wish.Number(0, static_cast<int>(std::size(kWords)) - 1);
            Select(wish, word);
            // Some changes close the toolbar, such as a size finished by a click in the text, so
            // it is looked for before each one.
            for (int changes = wish.Number(0, 3); changes > 0 && Tools(); --changes) {
                if (wish.Maybe(6)) {
                    Slip(wish);
                } else if (wish.Maybe(8)) {
                    wish.LookElsewhere();
                } else {
                    Change(wish, wanted[static_cast<std::size_t>(word)]);
                }
                // Compares all five words, so a format that went to the wrong one is noticed too.
                EXPECT_EQ(formats, wanted);
            }
            // Otherwise the toolbar stays up, and the next selection or the last click has to deal
            // with it.
            if (Tools() && wish.Maybe(4)) {
                wish.Keys({VK_ESCAPE});
            } else if (Tools() && wish.Maybe(3)) {
                Ignore(wish, word);
            }
        }
        wish.Click(text, {450, 130}, "the text");
        EXPECT_EQ(Tools(), nullptr);
        EXPECT_EQ(formats, wanted);
        EXPECT_EQ(CWnd::GetFocus(), &text);
        CString now;
        text.GetWindowText(now);
        EXPECT_EQ(ToUtf8(now), ToUtf8(AllWords()));
        EXPECT_EQ(marks, wantedMarks);
        EXPECT_EQ(CZavuPopupMenu::GetActiveMenu(), nullptr);
        // After a failure, closes what is still open, so that the next wish starts without it.
        while (CZavuPopupMenu::GetActiveMenu()) {
            CZavuPopupMenu::GetActiveMenu()->SendMessage(WM_CLOSE);
        }
    };
    user::TryWishes(fulfil);
}

}  // namespace
