#pragma once

#include "platform/app/controls/Button.h"
#include "uilib/controls/DrawnControl.h"
#include "uilib/themes/ControlState.h"

/// A frame with a caption around other controls.
class CZavuGroup : public CZavuDrawnControl<CButton>, public CZavuControlState {
    DECLARE_DYNAMIC(CZavuGroup)

public:
    CWnd* GetControlWnd() override { return this; }

    COLORREF m_clrText = CLR_NONE;  ///< CLR_NONE: that of bars

protected:
    void OnDraw(CDC* dc) override;
    void Paint(CDC& dc) override;

    void OnEnable(BOOL enable);
    LRESULT OnSetText(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

private:
    /// Paints the ground, but not under the controls in the frame.
    void FillAround(CDC* dc);
};
