#pragma once

#include <optional>

#include "platform/controls/common/AccessibleItems.h"
#include "platform/controls/common/Control.h"
#include "platform/controls/common/Scrolling.h"
#include "platform/controls/ranges/UpDownMessages.h"
#include "platform/windows/input/MousePress.h"

namespace controls {

/// "msctls_updown32": two arrow buttons that count a number up and down, mostly the one in an edit beside them.
class UpDown : public Control, public AccessibleValue {
public:
    explicit UpDown(HWND window) : Control(window) {}

    AccessibleItems* Items() override { return this; }

protected:
    CString ValueText() const override { return TextOf(Position()); }
    LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context) override;

private:
    enum class Part { None, Up, Down };

    void SetBuddy(HWND buddy);
    /// Takes its place at the buddy's edge, which makes room.
    void Align();
    RECT RectOf(Part part) const;
    /// With its outline, which it shares with the other button, and with the buddy's border beside it.
    RECT FaceOf(Part part) const;
    Part PartAt(POINT point) const;
    void Press(POINT point);
    void Release();
    void Step(Part part);
    void OnWheel(WPARAM wheel);
    /// The buddy's number, or the last position where it has none. Nothing where nobody knows which number that is.
    std::optional<int> Shown() const;
    int Position() const { return Shown().value_or(position_); }
    void SetPosition(int position);
    /// Watches the buddy's arrow keys and its wheel.
    static LRESULT BuddyProcedure(HWND buddy, UINT message, WPARAM wParam, LPARAM lParam);
    void LeaveBuddy();

    HWND buddy_ = nullptr;
    int first_ = 100;  ///< where "down" leads to; may lie above `last_`
    int last_ = 0;
    int position_ = 0;
    Part pressed_ = Part::None;
    MousePress<int> press_;
    Part hot_ = Part::None;
    int repeats_ = 0;
    WheelSteps wheel_;
};

}  // namespace controls
