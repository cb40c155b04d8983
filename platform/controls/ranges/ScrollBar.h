#pragma once

#include "platform/controls/common/AccessibleItems.h"
#include "platform/controls/common/Control.h"
#include "platform/controls/ranges/ScrollBarStyles.h"
#include "platform/windows/frames/ScrollBarFace.h"

namespace controls {

/// "ScrollBar": a bar of its own, or the grip in the corner that resizes the window.
class ScrollBar : public Control, private AccessibleValue {
public:
    explicit ScrollBar(HWND window) : Control(window) {}

protected:
    LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context) override;

private:
    AccessibleItems* Items() override { return this; }
    CString ValueText() const override { return TextOf(data_.position); }

    bool IsVertical() const { return HasStyle(SBS_VERT); }
    /// Then a pixel's left edge on the screen is its right one here.
    bool IsMirrored() const { return (::GetWindowLong(Window(), GWL_EXSTYLE) & WS_EX_LAYOUTRTL) != 0; }
    bool IsGrip() const { return (Style() & (SBS_SIZEBOX | SBS_SIZEGRIP)) != 0; }
    windows::ScrollBarLayout Layout() const { return {Client(), IsVertical(), data_}; }
    void Tell(int code, int position) const;
    void Track(POINT screen);
    void OnKey(WPARAM key);
    void Change(const SCROLLINFO& info, bool redraw);

    windows::ScrollBarData data_;
    windows::ScrollPart pressed_ = windows::ScrollPart::None;
};

}  // namespace controls
