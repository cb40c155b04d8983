#include "platform/controls/edit/EditMessages.h"
#include "platform/controls/ranges/UpDownMessages.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/controls/ControlTest.h"

namespace {

class SpinWishes : public ControlTest {};

TEST_F(SpinWishes, ASpinButtonCountsOnFromWhatWasTyped) {
    user::TryWishes([&](user::Wish& wish) {
        const HWND field = Make(u"Edit", ES_AUTOHSCROLL, 24);
        const HWND spin = ::CreateWindowEx(0, UPDOWN_CLASS, nullptr,
                                           WS_CHILD | WS_VISIBLE | UDS_SETBUDDYINT | UDS_ALIGNRIGHT | UDS_ARROWKEYS, 0,
                                           0, 0, 0, parent, nullptr, nullptr, nullptr);
        ::SendMessage(spin, UDM_SETBUDDY, reinterpret_cast<WPARAM>(field), 0);
        ::SendMessage(spin, UDM_SETRANGE32, static_cast<WPARAM>(-2'000'000'000), 2'000'000'000);
        ::SendMessage(spin, UDM_SETPOS32, 0, wish.Number(-1000, 1000));

        int wanted = wish.Number(-1'000'000, 1'000'000);
        wish.Enter(field, wish.Write(wanted, 0, wish.Maybe()));
        const bool isUp = wish.Maybe();
        for (int steps = wish.Number(1, 5); steps > 0; --steps) {
            wanted += isUp ? 1 : -1;
            if (wish.Maybe()) {
                wish.Keys(std::vector{isUp ? VK_UP : VK_DOWN});
            } else {
                wish.Click(spin, user::ArrowOf(spin, isUp), isUp ? "up" : "down");
            }
        }
        EXPECT_EQ(Text(field), wish.Write(wanted).GetString());
        ::DestroyWindow(spin);
        ::DestroyWindow(field);
    });
}

}  // namespace
