#include "tests/platform/controls/ScrolledNumber.h"
#include "uilib/controls/ranges/ScrollBar.h"

namespace {

/// The library's own drawing, and the system's.
TEST(LibraryScrollBarWishes, TheNumberIsTheOneThatWasWanted) {
    user::TryWishes([](user::Wish& wish) {
        const bool isOwn = !wish.Maybe(4);
        constexpr COLORREF kOwn = RGB(200, 0, 0);
        constexpr COLORREF kSystem = RGB(205, 205, 205);
        WishForANumber(wish, isOwn ? kOwn : kSystem, [isOwn](CWnd& owner, DWORD style, const CRect& place) {
            auto bar = std::make_unique<CZavuScrollBar>();
            bar->Create(style, place, &owner, 1);
            bar->m_Colors.clrBoxFill = kOwn;
            bar->SetVisualStyle(isOwn ? CZavuScrollBar::StyleColors : CZavuScrollBar::StyleSystem);
            return bar;
        });
    });
}

}  // namespace
