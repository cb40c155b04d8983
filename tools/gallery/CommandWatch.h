#pragma once

#include <vector>

#include "platform/base/Types.h"

namespace gallery {

/// Counts the commands that reach these windows and their children while it lives: of menus and toolbars, clicks on
/// buttons, and what frames' buttons ask for. There is one at a time.
class CommandWatch {
public:
    explicit CommandWatch(const std::vector<HWND>& windows);
    ~CommandWatch();
    CommandWatch(const CommandWatch&) = delete;
    CommandWatch& operator=(const CommandWatch&) = delete;

    int Count() const;
};

}  // namespace gallery
