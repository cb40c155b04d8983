#pragma once

#include "platform/windows/queue/Life.h"

class CWnd;

/// Stands while a window handles a message, or looks at one before it is dispatched.
class WindowHandlingMessage {
public:
    explicit WindowHandlingMessage(const CWnd* window) : window_(window), outer_(std::exchange(innermost_, this)) {}
    ~WindowHandlingMessage() { innermost_ = outer_; }
    WindowHandlingMessage(const WindowHandlingMessage&) = delete;
    WindowHandlingMessage& operator=(const WindowHandlingMessage&) = delete;

    /// Whether the window is one that does, at any depth of calls.
    static bool Is(const CWnd* window) {
        const WindowHandlingMessage* handling = innermost_;
        while (handling && handling->window_ != window) {
            handling = handling->outer_;
        }
        return handling != nullptr;
    }

private:
    static inline const WindowHandlingMessage* innermost_ = nullptr;

    windows::HandlerScope handler_;  ///< ends last
    const CWnd* window_;
    const WindowHandlingMessage* outer_;
};
