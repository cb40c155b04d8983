#pragma once

#include "platform/app/core/Wnd.h"

/// A window that only borrows the keyboard: a toolbar for its menus and boxes, a ribbon for its key tips, a popup for
/// its controls. It knows who had the keyboard before.
class CZavuKeyboardBorrower {
public:
    /// To whoever had it, or else to the frame. Does nothing when the keyboard is no longer in this window.
    void ReturnKeyboard();
    /// The same for a popup over a bar, and for the bar. With the keyboard nowhere, it goes to `frame`, which may be
    /// null.
    static void ReturnAll(CWnd* frame);

protected:
    CZavuKeyboardBorrower();
    ~CZavuKeyboardBorrower() = default;
    /// It covers whoever had the keyboard, and keeps that until its end: others borrow from it. Called before it covers
    /// them.
    void KeepKeyboard();

private:
    static LRESULT FollowWindows(int code, WPARAM window, LPARAM former);
    static void OnFocusMoves(HWND next, HWND giver);

    HWND m_hwndLender = nullptr;
    bool m_keepsKeyboard = false;
};
