#pragma once

#include <vector>

#include "platform/base/Types.h"

namespace gallery {

/// The visible top-level windows without `browser`, topmost first.
std::vector<HWND> OpenWindows(HWND browser);

/// Gets rid of an exhibit's windows, as a user would as long as that works.
class Closer {
public:
    /// To be called until no window is left, with messages handled in between.
    void CloseOne(const std::vector<HWND>& windows);

private:
    std::size_t attempts_ = 0;
};

}  // namespace gallery
