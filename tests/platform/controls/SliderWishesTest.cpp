#include "platform/app/controls/SliderCtrl.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/controls/ControlTest.h"

namespace {

class SliderWishes : public ControlTest {};

TEST_F(SliderWishes, TheThumbStandsAtTheWantedNumberAndItsOwnerKnows) {
    int told = 0;
    answer = [&told](UINT message, WPARAM, LPARAM slider) -> LRESULT {
        if (message == WM_HSCROLL || message == WM_VSCROLL) {
            told = static_cast<int>(::SendMessage(reinterpret_cast<HWND>(slider), TBM_GETPOS, 0, 0));
        }
        return 0;
    };
    user::TryWishes([&](user::Wish& wish) {
        const bool isUpright = wish.Maybe(3);
        const int first = wish.Number(-50, 50);
        const int last = first + wish.Pick({1, 5, 40, 100});
        CSliderCtrl slider;
        slider.Create(WS_CHILD | WS_VISIBLE | TBS_AUTOTICKS | static_cast<DWORD>(isUpright ? TBS_VERT : TBS_HORZ),
                      isUpright ? CRect(0, 0, 40, 250) : CRect(0, 0, 350, 40), CWnd::FromHandle(parent), 1);
        slider.ModifyStyleEx(0, wish.ExStyle());
        slider.SetRange(first, last);
        slider.SetPos(told = wish.Number(first, last));
        const int wanted = wish.Number(first, last);
        wish.Note("wants " + std::to_string(wanted) + " of " + std::to_string(first) + " to " + std::to_string(last) +
                  " instead of " + std::to_string(told));
        if (wish.Maybe(4)) {
            wish.Note("drags the thumb and thinks better of it");
            const int former = told;
            CRect thumb;
            slider.GetThumbRect(&thumb);
            user::Press(slider, thumb.CenterPoint());
            user::Mouse(slider, CPoint(wish.Number(0, isUpright ? 40 : 350), wish.Number(0, isUpright ? 250 : 40)));
            wish.Keys({VK_ESCAPE});
            user::Release(slider, CPoint(5, 5));
            EXPECT_EQ(slider.GetPos(), former);
            EXPECT_EQ(told, former);
        }
        if (wish.Maybe()) {
            // To about there.
            CRect thumb;
            slider.GetThumbRect(&thumb);
            const int length = isUpright ? 250 : 350;
            const int way = (wanted - slider.GetPos()) * (length - 20) / (last - first);
            wish.Note("drags the thumb");
            user::Drag(slider, thumb.CenterPoint(), thumb.CenterPoint() + (isUpright ? CSize(3, way) : CSize(way, 3)));
        } else {
            slider.SetFocus();
        }
        const bool growsToTheLeft = !isUpright && wish.Who().readsFromRight;
        for (int left = std::abs(wanted - slider.GetPos()); left > 0; --left) {
            const bool isHigher = wanted > slider.GetPos();
            user::Keys({isUpright ? (isHigher ? VK_DOWN : VK_UP) : isHigher != growsToTheLeft ? VK_RIGHT : VK_LEFT});
        }
        EXPECT_EQ(slider.GetPos(), wanted);
        EXPECT_EQ(told, wanted);
    });
}

}  // namespace
