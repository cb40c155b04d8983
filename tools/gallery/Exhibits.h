#pragma once

#include <vector>

#include "platform/base/Types.h"

class CWnd;

namespace gallery {

class Page;

// What the gallery shows. Each file in pages/ and windows/ adds its own at file level:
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

    LPCTSTR name;
    Open open;
    Advance advance;
};

/// By group and name.
const std::vector<ShownPage>& Pages();
const std::vector<ShownWindow>& Windows();

}  // namespace gallery
