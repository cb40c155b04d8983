#include "platform/controls/StandardControls.h"
#include "tests/platform/controls/ScrolledNumber.h"

namespace {

TEST(ScrollBarWishes, TheNumberIsTheOneThatWasWanted) {
    controls::RegisterStandardControls();
    constexpr COLORREF kThumb = RGB(205, 205, 205);
    user::TryWishes([](user::Wish& wish) {
        WishForANumber(wish, kThumb, [](CWnd& owner, DWORD style, const CRect& place) {
            auto bar = std::make_unique<CScrollBar>();
            bar->Create(style, place, &owner, 1);
            return bar;
        });
    });
}

}  // namespace
