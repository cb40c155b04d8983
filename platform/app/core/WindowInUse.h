#pragma once

#include "platform/windows/queue/Life.h"

class CWnd;

/// Stands in an operation of a window that tells others something and then goes on. Deleted meanwhile, the window
/// waits, as it does while it handles a message.
class WindowInUse {
public:
    explicit WindowInUse(const CWnd* window);
    ~WindowInUse() { innermost_ = outer_; }
    WindowInUse(const WindowInUse&) = delete;
    WindowInUse& operator=(const WindowInUse&) = delete;

    static bool Is(const CWnd* window);
    /// An object on the heap, or one of its members.
    static bool IsAnyIn(void* object);

private:
    template <class Condition>
    static bool IsAny(Condition holds);

    static inline const WindowInUse* innermost_ = nullptr;

    windows::HandlerScope handler_;  ///< ends last
    const CWnd* window_;
    const WindowInUse* outer_;
};
