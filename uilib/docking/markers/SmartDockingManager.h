#pragma once

#include <optional>

#include "uilib/docking/WindowList.h"
#include "uilib/docking/markers/CentralGroup.h"
#include "uilib/docking/markers/PlaceMarkerWnd.h"

/// Where the dragged pane would go, as the docking markers say.
struct CZavuMarkerTarget {
    CZavuWeakPtr<CZavuDockingControlBar> pane;
    bool isFrame = true;  ///< it has no pane, which is not the same as one that is gone
    DWORD side = 0;       ///< the alignment; 0 in the centre, and between the markers of the cross
    bool isOuterEdge = false;
    bool isCentre = false;  ///< as a tab, or as a document
};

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
    /// `pane`: whose rectangle it is. Null: the frame's.
    void PlaceCentralGroup(const CRect& rect, BOOL withCentre, DWORD allowedSides,
                           CZavuDockingControlBar* pane = nullptr);
    void SetCentralGroupVisible(BOOL show, DWORD allowedSides);

    /// Hidden markers come back when the cursor reaches the place of one.
    void ReturnMarkersAt(CPoint cursor);
    void TrackCursor(CPoint point);
    /// A `CZavuSmartDockingMarker::Kind`, or -1.
    int GetHighlightedMarker() const { return m_nHighlighted; }
    /// Null: the cursor is elsewhere, so what lies under it counts.
    const CZavuMarkerTarget* GetTarget() const {
        return m_target && (m_target->isFrame || m_target->pane) ? &*m_target : nullptr;
    }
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
    bool IsOverGroup(CPoint point) const;
    void Highlight(int kind);

    CZavuWeakPtr<CWnd> m_dockSite;
    CZavuWeakPtr<CWnd> m_dragged;
    CZavuMarkerTarget m_underGroup;
    std::optional<CZavuMarkerTarget> m_target;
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
