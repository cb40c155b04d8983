#include "tools/gallery/Exhibits.h"

#include <algorithm>
#include <string_view>
#include <tuple>

namespace gallery {

namespace {

template <class Exhibit>
std::vector<Exhibit>& All() {
    static std::vector<Exhibit> exhibits;
    return exhibits;
}

auto Order(const ShownPage& page) {
    return std::tuple(std::u16string_view(page.group), std::u16string_view(page.name));
}

auto Order(const ShownWindow& window) {
    return std::u16string_view(window.name);
}

/// Files are linked in any order.
template <class Exhibit>
void Insert(const Exhibit& exhibit) {
    auto& all = All<Exhibit>();
    const auto order = [](const Exhibit& each) { return Order(each); };
    all.insert(std::ranges::upper_bound(all, Order(exhibit), {}, order), exhibit);
}

}  // namespace

ShownPage::ShownPage(LPCTSTR itsGroup, LPCTSTR itsName, Fill itsFill) : group(itsGroup), name(itsName), fill(itsFill) {
    Insert(*this);
}

ShownWindow::ShownWindow(LPCTSTR itsName, Open itsOpen, Advance itsAdvance)
    : name(itsName), open(itsOpen), advance(itsAdvance) {
    Insert(*this);
}

const std::vector<ShownPage>& Pages() {
    return All<ShownPage>();
}

const std::vector<ShownWindow>& Windows() {
    return All<ShownWindow>();
}

}  // namespace gallery
