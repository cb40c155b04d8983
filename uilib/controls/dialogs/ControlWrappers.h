#pragma once

#include <vector>

#include "platform/app/core/Wnd.h"

/// The library's own class for one kind of standard control, which draws the control through the look.
struct ControlWrapper {
    LPCTSTR windowClass;
    /// Tells kinds that share a window class apart; null: all of it.
    bool (*fits)(DWORD style);
    CWnd* (*make)();
};

/// An object that lives as long as its window.
template <class Control>
class OwnedByWindow final : public Control {
    void PostNcDestroy() override {
        Control::PostNcDestroy();
        delete this;
    }
};

template <class Control>
CWnd* MakeWrapper() {
    return new OwnedByWindow<Control>;
}

/// What dialogs put around their controls. The first entry that fits counts.
std::vector<ControlWrapper>& ControlWrappers();

/// Takes the control over when it is of a known kind and nobody else has.
void WrapControl(HWND control);
