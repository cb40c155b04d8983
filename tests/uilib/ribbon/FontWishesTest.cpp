// A field of the ribbon that completes names, as that of a font does: the document gets the name that was wished.

#include <algorithm>

#include "platform/app/controls/Edit.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/ribbon/FieldHands.h"
#include "tests/uilib/ribbon/Ribbon.h"

namespace {

// Plays a user who brings a font name into a completing field, and checks that the document
// receives exactly that name. FontField completes from kFontNames, the fixture shows it in a panel
// and as a copy on the quick access toolbar, and each round enters one of the two, writes and
// leaves. Enter has to come before Write, because Field and Written look at the field it chose in
// used. The font carries over from one round to the next.
constexpr UINT kFontField = 1000;
constexpr UINT kOtherField = 1001;
// The order matters, as the search takes the first match: Arial stands before Arial Black, so a
// short prefix completes to the shorter name.
constexpr LPCTSTR kFontNames[] = {u"Arial", u"Arial Black", u"Courier", u"Courier New", u"DejaVu Sans", u"Fira 2",
                                  u"Inter", u"Times",       u"Ubuntu",  u"Ústí",        u"Книга",       u"Übermut"};

/// As a program makes it.
class FontField : public CZavuRibbonEdit {
    DECLARE_DYNCREATE(FontField)

public:
    FontField() : CZavuRibbonEdit(kFontField, 120, u"Font\nF") { bAutoComplete = TRUE; }
    // Compares the start of each name without regard to case. "c" gives Courier and 2, "courier n"
    // gives Courier New and 3, while "x" gives -1 and leaves text alone. An empty prefix matches
    // the first name.
    int FindItemByPrefix(const CString& prefix, CString& text) const override {
        const auto found = std::ranges::find_if(kFontNames, [&prefix](const CString& name) {
            return name.Left(prefix.GetLength()).CompareNoCase(prefix) == 0;
        });
        if (found == std::end(kFontNames)) {
            return -1;
        }
        text = *found;
        return static_cast<int>(found - std::begin(kFontNames));
    }
};

IMPLEMENT_DYNCREATE(FontField, CZavuRibbonEdit)

class RibbonFontWishes : public RibbonTest {
protected:
    RibbonFontWishes() {
        CZavuRibbonPanel& panel = *AddCategory(u"Home\nH").AddPanel(u"Text");
        field = panel.AddNew<FontField>();
        other = panel.AddNew<CZavuRibbonEdit>(kOtherField, 60, u"Other");
        // The name is checked at every command and not just at the end, so a half-typed or
        // completed name that gets out too early fails at once.
        frame.onCommand = [this](UINT id) {
            if (id == kFontField) {
                font = field->GetEditText();
                EXPECT_EQ(ToUtf8(font), ToUtf8(wanted)) << "told on the way";
            }
        };
        // A multiline edit keeps a Return as text, so a key that slips past the field shows up
        // when the length is checked.
        document.Create(WS_CHILD | WS_VISIBLE | ES_MULTILINE | ES_WANTRETURN, CRect(300, 400, 700, 500), &frame, 1);
        field->SetEditText(font);
        // The font field comes second, which is why its copy is arButtons[1] and its key tip is 2.
        ribbon.SetQuickAccessCommands({kOtherField, kFontField});
        Show();
        copy = dynamic_cast<FontField*>(ribbon.quickAccessToolbar.arButtons[1].get());
    }
    HWND Field() const { return used->pWndEdit->m_hWnd; }
    void Enter(user::Wish& wish) {
        used = wish.Maybe(3) ? copy : field;
        wish.Note(used == copy ? "uses the quick access toolbar" : "uses the panel");
        if (wish.Maybe()) {
            GoInto(wish, *used);
            wish.SelectAll(Field());
        } else {
            // No SelectAll on this way: entering by key tips has to leave the old name selected by
            // itself, or the typing would add to it.
            const std::vector<int> way =
                used == copy ? std::vector<int>{VK_MENU, '2'} : std::vector<int>{VK_MENU, 'H', 'F'};
            for (const int key : way) {
                wish.Keys({key});
            }
        }
        EXPECT_EQ(::GetFocus(), Field());
    }
    /// Until it stands there, or as a whole.
    void Write(user::Wish& wish) {
        // For "Courier New" and 3, "Cou" completes to Courier, so the rest is typed as well; with
        // 9, "Courier N" is already enough. For "C" nothing remains to type, and Delete has to
        // take away the "ourier" that was added.
        const int enough = wish.Number(1, wanted.GetLength());
        wish.Type(wanted.Left(enough));
        if (Written() != wanted) {
            wish.Type(wanted.Mid(enough));
        }
        if (Written() != wanted) {
            wish.Keys({VK_DELETE});  // what was completed, and isn't meant
        }
    }
    CString Written() const {
        CString text;
        used->pWndEdit->GetWindowText(text);
        return text;
    }

    FontField* field = nullptr;
    FontField* copy = nullptr;  ///< on the quick access toolbar
    FontField* used = nullptr;
    CZavuRibbonEdit* other = nullptr;
    CEdit document;
    CString font = u"Arial";
    // Initialised from font, which therefore has to be declared first.
    CString wanted = font;
};

TEST_F(RibbonFontWishes, TheDocumentGetsTheNameThatWasWished) {
    user::TryWishes([&](user::Wish& wish) {
        document.SetFocus();
        user::Pump();
        if (wish.Maybe(4)) {
            wish.Note("changes their mind");
            Enter(wish);
            // One text that gets completed, one full name and one without a match. wanted still
            // equals font here, so Escape has to bring the old name back.
            wish.Type(wish.Pick({u"c", u"Times", u"x"}));
            if (wish.Maybe()) {
                wish.LookElsewhere();
            }
            wish.Keys({VK_ESCAPE});
        } else {
            // These aren't in the list: "Aria" and "C" are the start of listed names, and the
            // other two match nothing.
            wanted = wish.Maybe(5) ? CString(wish.Pick({u"Aria", u"C", u"Own font", u"Time 12"}))
                                   : CString(wish.Pick(kFontNames));
            wish.Note("wants", wanted);
            Enter(wish);
            Write(wish);
            switch (wish.Number(1, 3)) {
                case 1:
                    wish.Keys({VK_RETURN});
                    break;
                case 2:
                    wish.Keys({VK_TAB});
                    break;
                default:
                    wish.Click(document, {20, 20}, "the document");
            }
        }
        user::Pump();
        EXPECT_EQ(ToUtf8(font), ToUtf8(wanted));
        EXPECT_EQ(ToUtf8(field->GetEditText()), ToUtf8(wanted));
        EXPECT_EQ(document.GetWindowTextLength(), 0);
        EXPECT_TRUE(other->GetEditText().IsEmpty());
        // Even after a failed check, the next round starts with field, font and wish in agreement.
        wanted = font;
        field->SetEditText(font);
    });
}

}  // namespace
