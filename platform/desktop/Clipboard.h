#pragma once

#include <memory>

#include "platform/desktop/Transfer.h"

namespace desktop {

/// The clipboard that all programs share.
class Clipboard {
public:
    static void Set(const Transfer& contents);
    /// Whether it still has what Set() put there.
    static bool IsOwn();
    /// Use it before the next event is taken from the desktop.
    static std::unique_ptr<Offer> Contents();
};

}  // namespace desktop
