#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Types.h"
#include "platform/base/text/String.h"

class CWnd;

namespace gallery {

class Page;

// What the gallery shows. Each file below exhibits/ adds its own at file level, under a name that no other has:
//
//     const ShownPage buttons(u"Standard controls", u"Buttons", [](Page& page) { ... });

/// A page full of controls.
struct ShownPage {
    using Fill = void (*)(Page& page);
    ShownPage(LPCTSTR group, LPCTSTR name, Fill fill);

    LPCTSTR group;
    LPCTSTR name;
    Fill fill;
};

/// A window of its own.
struct ShownWindow {
    /// Opens the window; may return at once or when it is closed.
    using Open = void (*)(CWnd& owner);
    /// Brings the open window to what else there is to see of it. FALSE: that was all.
    using Advance = bool (*)(HWND window);
    ShownWindow(LPCTSTR name, Open open, Advance advance = nullptr);
    /// Opens it from left to right, whatever was shown before.
    void Show(CWnd& owner) const;

    LPCTSTR name;
    Open open;
    Advance advance;
};

/// A look in which everything can be shown; see AllLooks.h.
struct ShownLook {
    int number;
    CString name;
};

/// By group and name.
const std::vector<ShownPage>& Pages();
const std::vector<ShownWindow>& Windows();
/// The plain ones first.
const std::vector<ShownLook>& Looks();

/// Null when none of them has this name.
template <class Shown>
const Shown* Named(const std::vector<Shown>& all, std::u16string_view name) {
    for (const Shown& shown : all) {
        if (name == std::u16string_view(shown.name)) {
            return &shown;
        }
    }
    return nullptr;
}

/// What must be true of an exhibit whatever the user does. As long as the window exists, the monkey asks after each of
/// its steps, also in the middle of a drag or with a menu open:
///
///     Invariant(list, "the selection lies in the list", [&list] { return list.GetCurSel() < list.GetCount(); });
void Invariant(const CWnd& window, std::string claim, std::function<bool()> holds);
/// The claim of the first invariant that does not hold now; empty when all do.
std::string BrokenInvariant();

}  // namespace gallery
