#pragma once

#include <vector>

#include "platform/controls/common/AccessibleItems.h"
#include "platform/controls/common/Control.h"
#include "platform/controls/common/Scrolling.h"
#include "platform/controls/ranges/TrackBarMessages.h"
#include "platform/windows/input/MousePress.h"

namespace controls {

/// "msctls_trackbar32": a thumb on a channel that chooses a number. Tells the parent with WM_HSCROLL or WM_VSCROLL.
class TrackBar : public Control, public AccessibleValue {
public:
    explicit TrackBar(HWND window) : Control(window) {}

    AccessibleItems* Items() override { return this; }

protected:
    CString ValueText() const override { return TextOf(position_); }
    LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context) override;

private:
    LRESULT OnRangeMessage(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT OnTickMessage(UINT message, WPARAM wParam, LPARAM lParam);

    bool IsVertical() const { return HasStyle(TBS_VERT); }
    bool HasThumb() const { return !HasStyle(TBS_NOTHUMB); }
    void SetRange(int first, int last);
    void MakeTicks();
    int PageSize() const;
    /// Moves and tells the parent with this code.
    void Step(UINT code, int position);
    void Report(UINT code) const;

    void OnKey(WPARAM key);
    void OnPress(POINT point);
    /// A page nearer to where the button is held.
    void PageTowards();
    void OnMove(POINT point);
    void Release();

    // ---- places; "along" is the way of the thumb, from the window's left or upper edge ----

    int Along(POINT point) const { return IsVertical() ? point.y : point.x; }
    int Length() const;
    /// Turns a rectangle of a lying bar into one of this bar.
    RECT Turned(const RECT& lying) const;
    /// Of a lying bar.
    RECT Channel() const;
    RECT Thumb() const;
    int PlaceOf(int value) const;
    int ValueAt(int along) const;

    int first_ = 0;
    int last_ = 100;
    int position_ = 0;
    int lineSize_ = 1;
    int pageSize_ = -1;  ///< -1: a fifth of the range
    int tickStep_ = 1;
    std::vector<int> ticks_;  ///< without those at both ends
    int selectionStart_ = 0;
    int selectionEnd_ = 0;

    bool isHot_ = false;
    bool isDragging_ = false;
    int formerPosition_ = 0;  ///< before the drag
    MousePress<int> press_;
    int grip_ = 0;        ///< from the thumb's middle to where it was taken
    int pageTarget_ = 0;  ///< where the held button pages to
    UINT pageCode_ = 0;   ///< TB_PAGEUP or TB_PAGEDOWN while the button is held beside the thumb
    WheelSteps wheel_;
};

}  // namespace controls
