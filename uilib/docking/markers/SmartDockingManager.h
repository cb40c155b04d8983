#pragma once

#include "uilib/docking/WindowList.h"
#include "uilib/docking/markers/CentralGroup.h"
#include "uilib/docking/markers/PlaceMarkerWnd.h"

class CZavuMiniFrameWnd;

/// The markers of one frame while a pane is dragged: four at the edges, a cross of five over what the cursor is on,
/// and the preview of the place. Requests are ignored outside a drag. Points and rectangles are on the screen.
class CZavuSmartDockingManager : public CObject {
    DECLARE_DYNAMIC(CZavuSmartDockingManager)

public:
    ~CZavuSmartDockingManager() override { Destroy(); }

    /// Null classes are the library's.
    void Create(CWnd* dockSite, CRuntimeClass* markerClass = nullptr, CRuntimeClass* groupClass = nullptr);
    void Destroy();

    void BeginDrag(CWnd* dragged);
    void EndDrag();
    void CancelDragging();
    bool IsStarted() const { return m_bStarted; }

    /// In the dock site's client coordinates.
    void SetOuterRect(const CRect& rect);
    void SetMarkersVisible(BOOL show);
    /// `frame`: the floating one in which the rectangle lies, if any.
    void PlaceCentralGroup(const CRect& rect, BOOL withCentre, DWORD allowedSides, CZavuMiniFrameWnd* frame = nullptr);
    void SetCentralGroupVisible(BOOL show, DWORD allowedSides);

    /// Hidden markers come back when the cursor reaches the place of one.
    void ReturnMarkersAt(CPoint cursor);
    void TrackCursor(CPoint point);
    /// A `CZavuSmartDockingMarker::Kind`, or -1.
    int GetHighlightedMarker() const { return m_nHighlighted; }
    /// Also between the markers of the cross, while that shows.
    bool IsOverGroup(CPoint cursor) const;
    /// The middle of what the cross stands for while the cursor is over that, which may reach beyond a small pane.
    CPoint GetTargetPoint(CPoint cursor) const;
    /// The floating frame in which that is, although another one may cover its middle; null: it is docked.
    CZavuMiniFrameWnd* GetTargetFrame() const { return m_targetFrame; }
    /// The alignment that the highlighted marker stands for, if it is one at the edges, or else of the cross; or 0.
    DWORD GetHighlightedSide(BOOL outerEdge) const;
    bool IsCentreHighlighted() const { return m_nHighlighted == CZavuSmartDockingMarker::Centre; }
    /// Null for a number that is no kind.
    CZavuSmartDockingMarker* GetMarker(int kind) const;

    /// Only while a marker is highlighted.
    void ShowDockPlace(const CRect& rect);
    /// With a tab below the rectangle, or above it.
    void ShowTabbedDockPlace(const CRect& rect, int tabOffset, int tabWidth, int tabHeight);
    void HideDockPlace() { m_place.Hide(); }

private:
    void ShowSideMarkers(bool show);
    void EnableGroupSides(DWORD sides);
    void Highlight(int kind);

    CZavuWeakPtr<CWnd> m_dockSite;
    CZavuWeakPtr<CWnd> m_dragged;
    CZavuWeakPtr<CZavuMiniFrameWnd> m_targetFrame;
    std::array<std::unique_ptr<CZavuSmartDockingMarker>, 4> m_sideMarkers;
    std::unique_ptr<CZavuSDCentralGroup> m_pGroup;
    CZavuSDPlaceMarkerWnd m_place;
    CRect m_rectOuter;
    DWORD m_dwAllowedSides = 0;
    int m_nHighlighted = -1;
    bool m_bStarted = false;
    bool m_bMarkersShown = false;
    bool m_bGroupShown = false;
};
