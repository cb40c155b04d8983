#include "platform/app/controls/Edit.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/lists/ListsHost.h"
#include "uilib/controls/edits/Edit.h"

namespace {

/// A field for numbers with a calculator, and another control.
class NumberWishes : public testing::Test {
protected:
    NumberWishes() { other.Create(WS_CHILD | WS_VISIBLE, CRect(0, 100, 100, 124), &host, 2); }

    void Make(user::Wish& wish, const CString& text) {
        field.Create(WS_CHILD | WS_VISIBLE | ES_AUTOHSCROLL, CRect(0, 0, 200, 24), &host, 1);
        field.ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        field.EnableCalculatorMode();
        field.SetWindowText(text);
        field.SetFocus();
        wish.Note("has", text);
    }
    std::string Text() const {
        CString text;
        field.GetWindowText(text);
        return ToUtf8(text);
    }

    ListsHost host;
    CEdit other;
    CZavuEdit field;
};

TEST_F(NumberWishes, AFieldTakesEveryNumberAsItIsWritten) {
    user::TryWishes([&](user::Wish& wish) {
        const auto write = [&wish] {
            return wish.Write(wish.Number(-2'000'000'000, 2'000'000'000) / wish.Pick({1, 1000, 1'000'000}),
                              wish.Number(0, 4), wish.Maybe());
        };
        Make(wish, write());
        const CString wanted = write();
        wish.Enter(field, wanted);
        EXPECT_EQ(Text(), ToUtf8(wanted));
        wish.Leave(other);
        EXPECT_EQ(Text(), ToUtf8(wanted));
        field.DestroyWindow();
    });
}

TEST_F(NumberWishes, ACalculatorGoesOnWithTheNumberAndWritesTheResultLikeIt) {
    user::TryWishes([&](user::Wish& wish) {
        constexpr int kDecimals = 2;
        const LONGLONG first = wish.Number(-1'000'000, 1'000'000);
        const LONGLONG second = wish.Number(1, 5'000);
        Make(wish, CString());
        wish.Enter(field, wish.Write(first, kDecimals, wish.Maybe()));
        wish.Keys({VK_MENU, VK_DOWN});

        const WCHAR operation = wish.Pick({u'+', u'-', u'*'});
        const bool isTimes = operation == u'*';
        wish.Type(CString(operation) + wish.Write(second, isTimes ? 0 : kDecimals));
        wish.Keys({VK_RETURN});
        LONGLONG result = isTimes ? first * second : operation == u'+' ? first + second : first - second;
        int decimals = kDecimals;
        for (; decimals > 0 && result % 10 == 0; --decimals) {
            result /= 10;
        }
        EXPECT_EQ(Text(), ToUtf8(wish.Write(result, decimals)));
        EXPECT_EQ(CWnd::GetFocus(), &field);
        field.DestroyWindow();
    });
}

}  // namespace
