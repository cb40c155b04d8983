// A form whose boxes propose texts holds what somebody wanted there, chosen or typed, and not what was proposed.

#include "platform/app/controls/Edit.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/pickers/BarHost.h"
#include "uilib/controls/edits/Edit.h"
#include "uilib/foundation/Messages.h"
#include "uilib/toolbars/menus/DropDownList.h"

namespace {

constexpr const char16_t* kTowns[] = {u"Berlin", u"Bergen", u"Bern", u"Ulm", u"Neu-Ulm"};
/// Also some that are only like those.
constexpr const char16_t* kTexts[] = {u"Berlin", u"Bergen", u"Bern", u"Ulm", u"Neu-Ulm", u"Ber", u"Ulmen", u"Paris"};

/// Of another program's user: Enter ends the form.
class Box : public CZavuEdit {
public:
    BOOL PreTranslateMessage(MSG* message) override {
        enters += message->message == WM_KEYDOWN && message->wParam == VK_RETURN;
        return CZavuEdit::PreTranslateMessage(message);
    }
    int enters = 0;
};

class ProposalWishes : public testing::Test {
protected:
    ProposalWishes() {
        home.Create(WS_CHILD | WS_VISIBLE | WS_BORDER, CRect(10, 100, 160, 124), &host, 720);
        work.Create(WS_CHILD | WS_VISIBLE | WS_BORDER, CRect(200, 100, 350, 124), &host, 721);
        notes.Create(WS_CHILD | WS_VISIBLE | WS_BORDER, CRect(400, 100, 550, 124), &host, 722);
        host.onMessage = [this](UINT message, LPARAM lParam) {
            if (message == ROVA_EDIT_ON_FILL_AUTOCOMPLETE_LIST) {
                const CWnd* const asking = CWnd::GetFocus();
                for (const std::u16string_view town : kTowns) {
                    if (asking && town.starts_with(TextOf(*asking))) {
                        reinterpret_cast<CStringList*>(lParam)->AddTail(town.data());
                    }
                }
            } else if (message == WM_COMMAND && lParam == reinterpret_cast<LPARAM>(home.m_hWnd) && worksAtHome) {
                work.SetWindowText(TextOf(home).c_str());
            }
        };
    }
    static CZavuDropDownList* List() { return dynamic_cast<CZavuDropDownList*>(CZavuPopupMenu::GetActiveMenu()); }

    /// Types the text, or its beginning until it is proposed.
    void Fill(user::Wish& wish, Box& box, const CString& text) {
        wish.SelectAll(box);
        const int enough = wish.Number(1, text.GetLength());
        wish.TypeWithSlips(text.Left(enough));
        const auto rowOf = [&text] {
            for (int row = 0; List() && row < List()->GetCount(); ++row) {
                CString proposal;
                List()->GetItemText(row, proposal);
                if (proposal == text) {
                    return row;
                }
            }
            return -1;
        };
        const int row = rowOf();
        if (row < 0 || wish.Maybe(3)) {
            wish.Type(text.Mid(enough));
        } else if (wish.Maybe()) {
            wish.Click(*List()->GetMenuBar(), List()->GetItem(row)->rect.CenterPoint(), "the proposal");
        } else {
            while (List()->GetCurSel() != row) {
                wish.Keys({VK_DOWN});
            }
            wish.Keys({VK_RETURN});
        }
    }

    BarHost host;
    Box home;
    Box work;
    CEdit notes;
    bool worksAtHome = false;
};

TEST_F(ProposalWishes, AFormHoldsWhatWasTypedOrChosen) {
    user::TryWishes([&](user::Wish& wish) {
        worksAtHome = false;
        for (CWnd* const box : std::initializer_list<CWnd*>{&home, &work, &notes}) {
            box->SetWindowText(wish.Pick({u"", u"Ulm", u"Ber"}));
        }
        worksAtHome = wish.Maybe();
        const CString wanted(wish.Pick(kTexts));
        wish.Note("lives in", wanted);
        Fill(wish, home, wanted);
        EXPECT_EQ(TextOf(home), wanted.View());

        CString workplace(TextOf(work).c_str());
        if (!worksAtHome || wish.Maybe()) {
            workplace = wish.Pick(kTexts);
            wish.Note("works in", workplace);
            worksAtHome = false;
            Fill(wish, work, workplace);
        }
        if (wish.Maybe()) {
            Box& last = CWnd::GetFocus() == &work ? work : home;
            const int former = last.enters;
            wish.Keys({VK_RETURN});
            EXPECT_EQ(last.enters, former + 1) << "the form hasn't ended";
        } else {
            wish.SelectAll(notes);
            wish.Type(u"Bern");
            EXPECT_EQ(TextOf(notes), u"Bern");
        }
        EXPECT_EQ(List(), nullptr);
        EXPECT_EQ(TextOf(home), wanted.View());
        EXPECT_EQ(TextOf(work), workplace.View());
    });
}

}  // namespace
