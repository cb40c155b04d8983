#include <cstring>

#include "platform/app/controls/Button.h"
#include "platform/app/controls/ComboBox.h"
#include "platform/app/controls/Edit.h"
#include "platform/app/controls/ListBox.h"
#include "platform/app/dialogs/DialogFields.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"

namespace {

enum : UINT { kWhole = 100, kReal, kShort, kText, kCheck, kTyped, kChosen, kListed };

/// A customer's record, as a dialog holds it.
struct Record {
    LONGLONG whole;
    double real;
    float shortReal;
    CString text;
    int check;
    CString typed;   ///< in a combo box with a field
    CString chosen;  ///< in one without
    CString listed;

    bool operator==(const Record& other) const {
        return whole == other.whole && std::memcmp(&real, &other.real, sizeof real) == 0 &&
               std::memcmp(&shortReal, &other.shortReal, sizeof shortReal) == 0 && text == other.text &&
               check == other.check && typed == other.typed && chosen == other.chosen && listed == other.listed;
    }
};

constexpr LPCTSTR kTowns[] = {u"Berlin", u"Ber", u"berlin", u"Bern", u"", u"Ulm", u"ULM", u"Neu-Ulm", u"Bergen"};

class Form : public CWnd {
public:
    explicit Form(user::Wish& wish) {
        CreateEx(wish.ExStyle(), nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 400, 400), nullptr, 0);
        auto place = [top = 0]() mutable { return CRect(CPoint(0, top += 30), CSize(150, 24)); };
        constexpr DWORD kField = WS_CHILD | WS_VISIBLE | ES_AUTOHSCROLL;
        whole.Create(kField, place(), this, kWhole);
        real.Create(kField, place(), this, kReal);
        shortReal.Create(kField, place(), this, kShort);
        text.Create(kField, place(), this, kText);
        check.Create(u"", WS_CHILD | WS_VISIBLE | BS_AUTOCHECKBOX, place(), this, kCheck);
        typed.Create(WS_CHILD | WS_VISIBLE | CBS_DROPDOWN, place(), this, kTyped);
        chosen.Create(WS_CHILD | WS_VISIBLE | CBS_DROPDOWNLIST, place(), this, kChosen);
        listed.Create(WS_CHILD | WS_VISIBLE, place(), this, kListed);
        for (int count = wish.Number(0, 8); count > 0; --count) {
            const LPCTSTR town = wish.Pick(kTowns);
            typed.AddString(town);
            chosen.AddString(town);
            listed.AddString(town);
        }
    }
    void DoDataExchange(CDataExchange* exchange) override {
        DDX_Text(exchange, kWhole, record.whole);
        DDX_Text(exchange, kReal, record.real);
        DDX_Text(exchange, kShort, record.shortReal);
        DDX_Text(exchange, kText, record.text);
        DDX_Check(exchange, kCheck, record.check);
        DDX_CBString(exchange, kTyped, record.typed);
        DDX_CBString(exchange, kChosen, record.chosen);
        DDX_LBString(exchange, kListed, record.listed);
    }

    Record record{};
    CEdit whole, real, shortReal, text;
    CButton check;
    CComboBox typed, chosen;
    CListBox listed;
};

/// Any that a program may have, from tiny to huge.
template <class Real>
Real PickReal(user::Wish& wish) {
    constexpr int kUsualDecimals = 3;
    if (wish.Maybe()) {
        return static_cast<Real>(wish.Number(-100'000'000, 100'000'000) / wish.Pick({1, 1000}) /
                                 std::pow(10.0, wish.Number(0, kUsualDecimals)));
    }
    return static_cast<Real>(std::ldexp(wish.Number(-2'000'000'000, 2'000'000'000) / 3.0, wish.Number(-150, 90)));
}

Record PickRecord(user::Wish& wish) {
    Record record;
    record.whole = static_cast<LONGLONG>(wish.Number(-2'000'000'000, 2'000'000'000)) * wish.Number(0, 2'000'000'000);
    record.real = PickReal<double>(wish);
    record.shortReal = PickReal<float>(wish);
    record.text = wish.Pick({u"", u" two words ", u"0012", u"1.5"});
    record.check = wish.Number(0, 1);
    record.typed = wish.Pick(kTowns);
    record.chosen = wish.Pick(kTowns);
    record.listed = wish.Pick(kTowns);
    return record;
}

TEST(FormWishes, ADialogThatIsOnlyLookedAtChangesNothing) {
    TestProgram program;
    user::TryWishes([&](user::Wish& wish) {
        Form form(wish);
        const Record record = form.record = PickRecord(wish);
        form.UpdateData(FALSE);
        EXPECT_TRUE(form.UpdateData());
        EXPECT_TRUE(form.record == record);
        for (const CWnd* const field : {&form.real, &form.shortReal, &form.text}) {
            CString text;
            field->GetWindowText(text);
            wish.Note("sees", text);
        }
        wish.Note("had \"" + ToUtf8(record.typed) + "\", \"" + ToUtf8(record.chosen) + "\" and \"" +
                  ToUtf8(record.listed) + "\", has \"" + ToUtf8(form.record.typed) + "\", \"" +
                  ToUtf8(form.record.chosen) + "\" and \"" + ToUtf8(form.record.listed) + '"');
    });
}

/// By its place, since two may have the same name.
void ChooseRow(user::Wish& wish, CWnd& list, int rows) {
    list.SetFocus();
    wish.Keys({VK_HOME});
    for (int steps = wish.Number(0, rows - 1); steps > 0; --steps) {
        wish.Keys({VK_DOWN});
    }
}

TEST(FormWishes, ADialogStoresWhatWasEntered) {
    TestProgram program;
    user::TryWishes([&](user::Wish& wish) {
        Form form(wish);
        form.SetActiveWindow();
        form.record = PickRecord(wish);
        if (form.chosen.GetCount() > 0) {
            form.chosen.GetLBText(wish.Number(0, form.chosen.GetCount() - 1), form.record.chosen);
            form.listed.GetText(wish.Number(0, form.listed.GetCount() - 1), form.record.listed);
        }
        form.UpdateData(FALSE);
        Record wanted = form.record;

        const int units = wish.Number(-2'000'000'000, 2'000'000'000);
        const int decimals = wish.Number(0, 6);
        wish.Enter(form.real, wish.Write(units, decimals, wish.Maybe()));
        wanted.real = units / std::pow(10.0, decimals);
        wanted.whole = wish.Number(-2'000'000'000, 2'000'000'000);
        wish.Enter(form.whole, wish.Write(wanted.whole, 0, wish.Maybe()));
        wanted.typed = wish.Pick(kTowns);
        wish.Enter(::GetWindow(form.typed, GW_CHILD), wanted.typed);
        if (form.chosen.GetCount() > 0) {
            ChooseRow(wish, form.chosen, form.chosen.GetCount());
            form.chosen.GetLBText(form.chosen.GetCurSel(), wanted.chosen);
            ChooseRow(wish, form.listed, form.listed.GetCount());
            form.listed.GetText(form.listed.GetCurSel(), wanted.listed);
        }
        EXPECT_TRUE(form.UpdateData());
        EXPECT_DOUBLE_EQ(form.record.real, wanted.real);
        form.record.real = wanted.real;
        EXPECT_TRUE(form.record == wanted) << ToUtf8(form.record.chosen) << " for " << ToUtf8(wanted.chosen) << ", "
                                           << ToUtf8(form.record.listed) << " for " << ToUtf8(wanted.listed);
    });
}

}  // namespace
