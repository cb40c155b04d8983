/*
 * Keeps a chain of the windows busy with a message, linked through objects on the stack: each puts
 * itself in front when made and restores the former front when it ends, so they must end in
 * reverse order.
 */
#pragma once

#include "platform/windows/queue/Life.h"

class CWnd;

/// Stands while a window handles or filters a message.
class WindowInUse {
public:
    explicit WindowInUse(const CWnd* window) : window_(window), outer_(std::exchange(innermost_, this)) {}
    ~WindowInUse() { innermost_ = outer_; }
    WindowInUse(const WindowInUse&) = delete;
    WindowInUse& operator=(const WindowInUse&) = delete;

    static bool Is(const CWnd* window) {
        const WindowInUse* use = innermost_;
        while (use && use->window_ != window) {
            use = use->outer_;
        }
        return use != nullptr;
    }

private:
    static inline const WindowInUse* innermost_ = nullptr;

    windows::HandlerScope handler_;  ///< ends last
    const CWnd* window_;
    const WindowInUse* outer_;
};
