#pragma once

#include "platform/base/Types.h"

class CWnd;

/// The window behind a modal one: disabled while this lives, so that nothing starts in it meanwhile.
class ModalOwner {
public:
    /// The given window, or else the program's main one, or rather what lies in front of it now.
    explicit ModalOwner(const CWnd* wanted);
    ~ModalOwner() { Release(nullptr); }
    ModalOwner(const ModalOwner&) = delete;
    ModalOwner& operator=(const ModalOwner&) = delete;

    CWnd* Window() const;
    /// Gives the owner back to the user, with the activation if the modal window has it. To be called before that
    /// window is destroyed: the desktop would activate some other program then.
    void Release(HWND modal);

private:
    HWND window_;
    bool isDisabled_ = false;
};
