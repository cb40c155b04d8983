#pragma once

#include "platform/app/controls/ProgressCtrl.h"
#include "uilib/controls/DrawnControl.h"

/// A progress bar in the current look, which also moves the block of a bar without a known end.
class CZavuProgressCtrl : public CZavuDrawnControl<CProgressCtrl> {
    DECLARE_DYNAMIC(CZavuProgressCtrl)

protected:
    void DoPaint(CDC* dc);
    void OnDraw(CDC* dc) override { DoPaint(dc); }
    bool IsOwnerDrawn() const override { return true; }

    void OnTimer(UINT_PTR timer);
    LRESULT OnSetMarquee(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

private:
    int m_nMarqueePos = 0;  ///< 0 to 100
};
