/*
 * Keeps the sorted lists of pages and windows, the looks, and the claims that must hold. Exhibits
 * are objects at file level whose constructors insert copies of themselves as the program starts;
 * Pages() and Windows() hand out those lists by reference, and callers keep addresses into them.
 */
#include "tools/gallery/Exhibits.h"

#include <algorithm>
#include <string_view>
#include <tuple>

#include "platform/app/core/Wnd.h"
#include "tools/gallery/AllLooks.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ToolBarImages.h"

namespace gallery {

namespace {

template <class Exhibit>
std::vector<Exhibit>& All() {
    // Created by the first call, so that it exists whichever file's exhibits are constructed
    // first.
    static std::vector<Exhibit> exhibits;
    return exhibits;
}

auto Order(const ShownPage& page) {
    return std::tuple(std::u16string_view(page.group), std::u16string_view(page.name));
}

auto Order(const ShownWindow& window) {
    return std::u16string_view(window.name);
}

struct Claim {
    HWND window;
    std::string text;
    std::function<bool()> holds;
};

void ForgetClaimsOfEndedWindows() {
    std::erase_if(All<Claim>(), [](const Claim& claim) { return !::IsWindow(claim.window); });
}

/// Files are linked in any order.
template <class Exhibit>
void Insert(const Exhibit& exhibit) {
    auto& all = All<Exhibit>();
    const auto order = [](const Exhibit& each) { return Order(each); };
    // Searching for the end of equal keys keeps the list sorted. Inserting moves elements, so
    // addresses into it are good once the last exhibit is in.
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

void ShownWindow::Show(CWnd& owner) const {
    // A mirrored frame sets the direction of the whole program.
    GlobalData().bIsRTL = FALSE;
    CZavuToolBarImages::EnableRTL(FALSE);
    open(owner);
}

const std::vector<ShownPage>& Pages() {
    return All<ShownPage>();
}

const std::vector<ShownWindow>& Windows() {
    return All<ShownWindow>();
}

const std::vector<ShownLook>& Looks() {
    static const std::vector<ShownLook> looks = [] {
        std::vector<ShownLook> all;
        for (int place = 0; place < kLooks; ++place) {
            // Starts at kStyles and wraps round: were kStyles 4 and kLooks 10, the numbers would
            // run 4 to 9, then 0 to 3.
            const int number = (kStyles + place) % kLooks;
            all.push_back({number, NameOfLook(number)});
        }
        return all;
    }();
    return looks;
}

void Invariant(const CWnd& window, std::string claim, std::function<bool()> holds) {
    ForgetClaimsOfEndedWindows();
    All<Claim>().push_back({window.m_hWnd, std::move(claim), std::move(holds)});
}

std::string BrokenInvariant() {
    // Comes first, because holds may refer to controls that ended with their window.
    ForgetClaimsOfEndedWindows();
    const auto broken = std::ranges::find_if(All<Claim>(), [](const Claim& claim) { return !claim.holds(); });
    return broken == All<Claim>().end() ? std::string() : broken->text;
}

}  // namespace gallery
