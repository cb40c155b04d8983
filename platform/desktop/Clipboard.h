#pragma once

#include <memory>

#include "platform/desktop/Transfer.h"

namespace desktop {

/// The clipboard that all programs share.
class Clipboard {
public:
    /// Answers a number for what is offered there now. It is read when somebody wants it, each time anew.
    static int Set(std::unique_ptr<Offer> contents);
    /// Whether it still has the contents of that number.
    static bool Holds(int number);
    /// At the program's end: what it has copied stays there for others, where the desktop keeps such things.
    static void HandOver();
    /// Use it before the next event is taken from the desktop.
    static std::unique_ptr<Offer> Contents();
};

}  // namespace desktop
