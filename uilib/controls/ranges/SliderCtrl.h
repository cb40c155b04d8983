#pragma once

#include <vector>

#include "platform/app/controls/SliderCtrl.h"
#include "uilib/controls/DrawnControl.h"
#include "uilib/themes/ControlState.h"

/// A track bar in the current look.
class CZavuSliderCtrl : public CZavuDrawnControl<CSliderCtrl>, public CZavuSliderState {
    DECLARE_DYNAMIC(CZavuSliderCtrl)

public:
    CWnd* GetControlWnd() override { return this; }
    /// The marked range on the channel; its ends lie on ticks.
    CRect GetSelectionRect() override;

    bool m_bDrawFocus = true;  ///< a frame around the control that has the keyboard

protected:
    void OnDraw(CDC* dc) override;

    void OnMouseMove(UINT keys, CPoint point);
    void OnMouseLeave();
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnCancelMode();
    DECLARE_MESSAGE_MAP()

private:
    bool HasStyle(DWORD style) const { return (GetStyle() & style) != 0; }
    bool IsVertical() const { return HasStyle(TBS_VERT); }
    bool HasThumb() const { return !HasStyle(TBS_NOTHUMB); }
    bool HasTicksTopLeft() const { return HasStyle(TBS_BOTH | TBS_TOP); }
    bool HasTicksBottomRight() const { return HasStyle(TBS_BOTH) || !HasStyle(TBS_TOP); }
    bool IsOnThumb(CPoint point) const;

    // Places along the bar count from the left, or from the top of a standing one. Rectangles that "lie" are as if all
    // bars lay.
    CRect Turned(CRect lying) const;
    CRect LyingChannel() const;
    CRect LyingThumb() const;
    std::vector<int> InnerTicks() const;
    void DrawTicks(CDC* dc);
    void DrawSelectionMarks(CDC* dc);

    bool m_bIsThumbHighlighted = false;
    bool m_bIsThumbPressed = false;
};
