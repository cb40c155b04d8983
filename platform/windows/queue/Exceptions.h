#pragma once

// What the program's own code throws where nobody waits for it: out of a timer's procedure, deferred work, a drop. It
// is told to the user and goes no further, since loops and the desktop's code around it know nothing of it.

#include <exception>
#include <utility>

#include "platform/windows/queue/MessageLoop.h"

namespace windows {

/// `cause`: the message that was being handled; WM_NULL for work without one.
using ExceptionTeller = void (*)(const std::exception& error, const MSG& cause);
/// Without one, exceptions go on to the caller.
void SetExceptionTeller(ExceptionTeller teller);

/// For a handler of exceptions: tells the one that it has caught, now or from the message loop. The latter is for what
/// runs in the middle of the desktop's own work, where no window may open.
void TellException(const MSG& cause);
void TellExceptionLater(const MSG& cause);

}  // namespace windows
