#pragma once

#include "platform/controls/common/AccessibleItems.h"
#include "platform/controls/common/Control.h"
#include "platform/controls/common/Face.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "platform/windows/input/MousePress.h"

namespace controls {

/// "Button": push buttons, check boxes, radio buttons, group boxes and owner-drawn ones.
class Button : public Control, private AccessibleItems {
public:
    explicit Button(HWND window) : Control(window) {}

protected:
    LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context) override;

private:
    // For screen readers: its kind, its check and what a click does.
    AccessibleItems* Items() override { return this; }
    LONG SelfRole() const override;
    int ItemCount() const override { return 0; }
    AccessibleItem DescribeItem(int item) override;
    void FocusItem(int) override {}
    void ActOnItem(int) override { ::SendMessage(Window(), BM_CLICK, 0, 0); }

    DWORD Kind() const { return Style() & BS_TYPEMASK; }
    bool IsPush() const { return Kind() == BS_PUSHBUTTON || Kind() == BS_DEFPUSHBUTTON; }
    bool IsRadio() const { return Kind() == BS_RADIOBUTTON || Kind() == BS_AUTORADIOBUTTON; }
    UINT DialogCode() const;
    FaceState State() const;

    void OnMouseDown();
    void OnMouseMove(POINT point);
    void OnMouseUp();
    void OnKey(bool isDown, WPARAM key);
    void OnFocus(bool hasFocus);

    void SetPushed(bool isPushed);
    void SetCheck(UINT check);
    /// Changes an automatic button's check and tells the parent.
    void Click();
    void ClearGroup();
    void Redraw();

    RECT MarkRect(const RECT& client) const;
    void PaintPush(HDC context, const RECT& client);
    void PaintMarked(HDC context, const RECT& client);
    void PaintGroup(HDC context, const RECT& client);
    void PaintOwn(HDC context, UINT action);
    /// Text or picture, as the style says.
    void PaintContent(HDC context, RECT area, bool isCentered);
    SIZE PictureSize() const;

    HANDLE picture_ = nullptr;  ///< the program's
    UINT check_ = BST_UNCHECKED;
    bool isPushed_ = false;
    bool isHot_ = false;
    bool isHeld_ = false;  ///< by mouse or Space, also while the pointer is outside
    MousePress<int> press_;
};

}  // namespace controls
