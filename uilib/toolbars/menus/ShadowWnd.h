#pragma once

#include "platform/app/frames/MiniFrameWnd.h"
#include "uilib/foundation/images/ShadowRenderer.h"

/// A soft shadow as a layered window of its own, under the window that casts it. It takes no input, and deletes itself
/// with its window.
class CZavuShadowWnd : public CMiniFrameWnd {
public:
    /// It lies `depth` beside and below the owner, and is drawn with `renderDepth` unless that is 0. `corner` is the
    /// ellipse of a rounded owner.
    CZavuShadowWnd(CWnd* owner, int depth, int renderDepth, CSize corner);

    /// After FALSE the object is gone: the display has no such windows.
    virtual BOOL Create();
    /// Shows it under the owner, wherever that is now.
    void Reposition();
    void Repaint();
    void SetTransparency(BYTE alpha);

protected:
    void OnSize(UINT kind, int width, int height);
    BOOL OnEraseBkgnd(CDC*) { return TRUE; }
    int OnMouseActivate(CWnd*, UINT, UINT) { return MA_NOACTIVATE; }
    DECLARE_MESSAGE_MAP()

private:
    CWnd* pOwnerWnd;
    int nDepth;
    int nRenderDepth;
    CSize sizeCorner;
    CZavuShadowRenderer renderer;
    BOOL bRTL = FALSE;
    BYTE nAlpha = 255;
};
