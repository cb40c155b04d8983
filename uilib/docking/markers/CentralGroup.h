#pragma once

#include <array>

#include "uilib/docking/markers/SmartDockingMarker.h"

class CZavuSDCentralGroup;

/// One of the five markers in the window of the central group.
class CZavuSDCentralGroupMarker : public CZavuSmartDockingMarker {
public:
    virtual void CreateInGroup(int kind, CZavuSDCentralGroup* group);
    /// Lays it over the group's picture, unless it is disabled.
    virtual void DrawInGroup(CZavuPixels& picture) const;
    void SetEnabled(BOOL enable, BOOL repaint = TRUE);
    void SetHighlight(BOOL on) override;
    BOOL HitTest(CPoint screen) const override;
    bool IsPlacedAt(CPoint screen) const override;
    CRect GetRect() const override;

private:
    CZavuSDCentralGroup* m_pGroup = nullptr;
    CPoint m_ptOffset;
    bool m_bEnabled = true;
};

/// The cross of markers over a pane or the client area: beside it at four sides, and into it.
class CZavuSDCentralGroup : public CObject {
    DECLARE_DYNCREATE(CZavuSDCentralGroup)

public:
    virtual void Create(CWnd* owner);
    virtual void Destroy();
    virtual void Show(BOOL show);
    /// Over the middle of a rectangle of the screen. `centre`: 1 with that marker, 0 without, -1 as it is. TRUE: it
    /// moved.
    virtual BOOL PlaceOver(const CRect& rect, int centre);
    /// Null for the kinds at the edges.
    virtual CZavuSDCentralGroupMarker* GetMarker(int kind);
    void EnableMarker(int kind, BOOL enable, BOOL repaint = TRUE);
    /// On the screen.
    CRect GetGroupRect() const;
    CSize GetSize() const { return m_background.GetSize(); }
    const CZavuMarkerBmpWnd& GetWindow() const { return m_window; }
    /// Paints it anew.
    void DrawGroup();

private:
    CZavuMarkerBmpWnd m_window;
    std::array<CZavuSDCentralGroupMarker, 5> m_markers;
    CZavuPixels m_background;
};
