#pragma once

#include "platform/app/core/Wnd.h"
#include "uilib/foundation/images/Pixels.h"

class CZavuSmartDockingParams;

/// A window above all others that shows a picture, and has its shape.
class CZavuMarkerBmpWnd : public CWnd {
public:
    using CWnd::Create;
    /// It is `translucent` only where windows can be.
    BOOL Create(CWnd* owner, bool translucent);
    void SetBitmap(const CZavuPixels& picture);
    /// In the picture's coordinates, also while it is hidden; false without a window.
    bool FindPoint(CPoint& screen) const;

protected:
    void OnPaint();
    BOOL OnEraseBkgnd(CDC*) { return TRUE; }
    void OnClose() {}
    DECLARE_MESSAGE_MAP()

private:
    CBitmap m_bitmap;
    bool m_bTranslucent = false;
};

/// A marker at one edge of the frame. Only what its picture covers can be hit.
class CZavuSmartDockingMarker : public CObject {
    DECLARE_DYNCREATE(CZavuSmartDockingMarker)

public:
    enum Kind { Left, Right, Top, Bottom, CentreLeft, CentreRight, CentreTop, CentreBottom, Centre };
    /// The alignment that it stands for; 0 for the centre.
    static DWORD SideOf(int kind);
    /// 0: the program's own pictures. 1 to 4: the library's.
    static int GetStyle();
    /// Markers are translucent until they are highlighted.
    static bool IsAlphaMode();
    /// Empty when there is none. What has the transparent colour is clear.
    static CZavuPixels LoadPicture(UINT id, bool isBuiltIn);

    virtual void Create(int kind, CWnd* owner);
    virtual void Destroy();
    virtual void Show(BOOL show);
    /// Inside a rectangle of the screen.
    virtual void PlaceAtEdge(const CRect& rect);
    virtual void SetHighlight(BOOL on);
    virtual BOOL HitTest(CPoint screen) const;
    /// Whether its place is there, also while it is hidden.
    virtual bool IsPlacedAt(CPoint screen) const;
    /// On the screen.
    virtual CRect GetRect() const;

protected:
    virtual void LoadImages(const CZavuSmartDockingParams& params);
    /// As it looks now.
    CZavuPixels GetPicture() const;
    bool Covers(CPoint point) const;

    int m_nKind = Left;
    bool m_bHighlighted = false;
    CZavuPixels m_normal;
    CZavuPixels m_light;

private:
    CZavuMarkerBmpWnd m_window;
};
