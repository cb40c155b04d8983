#pragma once

#include "platform/controls/boxes/ListBox.h"

namespace controls {

/// "ComboLBox": the list of a combo box. As a popup it has the mouse while it is open, and the keyboard never.
class DropList : public ListBox {
public:
    explicit DropList(HWND window) : ListBox(window) {}

protected:
    LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
    HWND Parent() const override { return comboBox_; }
    Identity Self() const override;
    HWND FocusTaker() const override { return comboBox_; }
    bool IsActive() const override;
    void ActOnItem(int item) override;

private:
    bool IsPopup() const { return HasStyle(WS_POPUP); }
    LRESULT HandlePopup(UINT message, WPARAM wParam, LPARAM lParam);
    void FollowMouse(POINT point);
    void OnPress(POINT point, bool isLeft);

    HWND comboBox_ = nullptr;
    POINT pointer_{};  ///< where it was when the list came up or a key moved the mark
    bool isScrolling_ = false;
};

}  // namespace controls
