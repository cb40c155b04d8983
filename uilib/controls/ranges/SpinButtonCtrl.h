#pragma once

#include "platform/app/controls/SpinButtonCtrl.h"
#include "uilib/controls/DrawnControl.h"

/// Two arrow buttons that count, in the current look. "Up" is the upper half, or the right one of a lying control.
class CZavuSpinButtonCtrl : public CZavuDrawnControl<CSpinButtonCtrl> {
    DECLARE_DYNAMIC(CZavuSpinButtonCtrl)

public:
    virtual BOOL IsRibbonControl() { return FALSE; }

protected:
    void OnDraw(CDC* dc) override;
    bool IsOwnerDrawn() const override { return true; }

    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnCancelMode();
    void OnMouseMove(UINT keys, CPoint point);
    void OnMouseLeave();
    DECLARE_MESSAGE_MAP()

private:
    bool IsHorizontal() const { return (GetStyle() & UDS_HORZ) != 0; }
    void FindHalf(CPoint point, bool& up, bool& down) const;
    void ClearStates();

    /// The look draws one frame around the arrows and the field that they count in.
    bool IsFramedWithBuddy() const;
    /// Where the two meet, the field's own border is the line between them, and this one lies outside.
    CRect GetFrameAroundArrows(const CRect& client) const;

    bool m_bIsButtonPressedUp = false;
    bool m_bIsButtonPressedDown = false;
    bool m_bIsButtonHighlightedUp = false;
    bool m_bIsButtonHighlightedDown = false;
};
