#pragma once

#include "uilib/controls/shadow/ShadowManager.h"

/// One side of a window's shadow. The upper and the lower one have the corners.
class CZavuShadowSideWnd : public CWnd {
public:
    CZavuShadowSideWnd(CZavuShadowManager* shadow, CZavuShadowManager::Side side)
        : m_pFrameShadow(shadow), m_nSide(side) {}
    ~CZavuShadowSideWnd() override { DestroyWindow(); }

    using CWnd::Create;
    /// FALSE where windows cannot be translucent.
    virtual BOOL Create();
    /// Puts it beside the owner and shows it; at once without a batch. Answers the batch to go on with.
    HDWP Reposition(HDWP batch = nullptr);
    /// The border of the owner that the point stands for; HTBORDER when that cannot be sized.
    UINT HitTest(CPoint screen) const;
    void RebuildBitmap();
    /// Shows the picture when the size has changed, and with `redraw` in any case.
    void UpdateLayered(BOOL redraw);

    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    void OnWindowPosChanged(WINDOWPOS* position);
    int OnMouseActivate(CWnd*, UINT, UINT) { return MA_NOACTIVATE; }
    BOOL OnNcActivate(BOOL) { return static_cast<BOOL>(DefWindowProc(WM_NCACTIVATE, FALSE, 0)); }
    BOOL OnSetCursor(CWnd* window, UINT hitCode, UINT message);
    DECLARE_MESSAGE_MAP()

private:
    CZavuShadowManager* m_pFrameShadow;
    CZavuShadowManager::Side m_nSide;
    CSize m_sizeBitmap;  ///< the part of the bitmap that is in use
    CBitmap m_bmpShadow;
};
