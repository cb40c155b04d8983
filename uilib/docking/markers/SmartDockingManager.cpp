/*
 * Runs the docking markers during a drag and keeps what the cursor points at in m_target. Between
 * BeginDrag and EndDrag, TrackCursor finds the marker under the cursor, highlights it and fills
 * the target, and ShowDockPlace previews the result. m_bStarted is set only while a central group
 * exists, so methods that check it can use m_pGroup. The markers can be hidden in mid-drag and
 * brought back, as the allowed sides and m_bGroupShown are kept apart from m_bMarkersShown.
 */
#include "uilib/docking/markers/SmartDockingManager.h"

#include "uilib/docking/Places.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/docking/panes/TabbedControlBar.h"

using namespace docking;
using Marker = CZavuSmartDockingMarker;

IMPLEMENT_DYNAMIC(CZavuSmartDockingManager, CObject)

void CZavuSmartDockingManager::Create(CWnd* dockSite, CRuntimeClass* markerClass, CRuntimeClass* groupClass) {
    Destroy();
    m_dockSite = dockSite;
    for (int kind = Marker::Left; kind <= Marker::Bottom; ++kind) {
        auto marker = MakeObject<Marker>(markerClass);
        m_sideMarkers[kind] = marker ? std::move(marker) : std::make_unique<Marker>();
        m_sideMarkers[kind]->Create(kind, dockSite);
    }
    auto group = MakeObject<CZavuSDCentralGroup>(groupClass);
    m_pGroup = group ? std::move(group) : std::make_unique<CZavuSDCentralGroup>();
    m_pGroup->Create(dockSite);
    m_place.Create(dockSite);
}

void CZavuSmartDockingManager::Destroy() {
    // EndDrag still uses the markers and the group, so it runs before they go.
    EndDrag();
    m_sideMarkers = {};
    m_pGroup.reset();
    if (m_place.m_hWnd) {
        m_place.DestroyWindow();
    }
}

void CZavuSmartDockingManager::BeginDrag(CWnd* dragged) {
    // Without a group the exchange is not reached and m_bStarted stays false. A second call during
    // a drag changes nothing.
    if (!m_pGroup || std::exchange(m_bStarted, true)) {
        return;
    }
    const auto* const frame = dynamic_cast<CZavuMiniFrameWnd*>(dragged);
    const CZavuBaseControlBar* const pane = frame ? frame->GetFirstVisibleBar() : nullptr;
    m_dragged = dragged;
    m_dwAllowedSides = pane ? pane->GetEnabledAlignment() : CBRS_ALIGN_ANY;
    m_bGroupShown = false;
    ShowSideMarkers(true);
}

void CZavuSmartDockingManager::EndDrag() {
    if (m_bStarted) {
        // This has to come before m_bStarted is cleared, or it would return at once. It leaves a
        // tabbed place on show, so Hide follows.
        SetMarkersVisible(FALSE);
        m_place.Hide();
        m_bStarted = false;
    }
}

void CZavuSmartDockingManager::CancelDragging() {
    if (CWnd* const dragged = m_bStarted ? m_dragged.Get() : nullptr) {
        dragged->SendMessage(WM_CANCELMODE);
    }
}

// ---- where the markers are ----

void CZavuSmartDockingManager::SetOuterRect(const CRect& rect) {
    m_rectOuter = ToScreen(m_dockSite, rect);
    if (m_bStarted) {
        ShowSideMarkers(m_bMarkersShown);
        m_pGroup->PlaceOver(m_rectOuter, -1);
        // The group no longer lies over the pane it was placed on.
        m_underGroup = {};
    }
}

void CZavuSmartDockingManager::ShowSideMarkers(bool show) {
    m_bMarkersShown = show;
    for (int kind = Marker::Left; kind <= Marker::Bottom; ++kind) {
        // Hidden markers are placed too, since ReturnMarkersAt looks for them by position.
        m_sideMarkers[kind]->PlaceAtEdge(m_rectOuter);
        m_sideMarkers[kind]->Show(show && (m_dwAllowedSides & Marker::SideOf(kind)));
    }
}

void CZavuSmartDockingManager::SetMarkersVisible(BOOL show) {
    if (!m_bStarted || m_bMarkersShown == (show != FALSE)) {
        return;
    }
    ShowSideMarkers(show);
    m_pGroup->Show(show && m_bGroupShown);
    if (!show) {
        Highlight(-1);
    }
    if (!show && !m_place.IsTabbed()) {
        m_place.Hide();
    }
}

void CZavuSmartDockingManager::EnableGroupSides(DWORD sides) {
    for (int kind = Marker::CentreLeft; kind <= Marker::CentreBottom; ++kind) {
        m_pGroup->EnableMarker(kind, (sides & Marker::SideOf(kind)) != 0);
    }
}

void CZavuSmartDockingManager::PlaceCentralGroup(const CRect& rect, BOOL withCentre, DWORD allowedSides,
                                                 CZavuDockingControlBar* pane) {
    if (!m_bStarted) {
        return;
    }
    m_underGroup = {pane, !pane};
    EnableGroupSides(allowedSides);
    if (m_pGroup->PlaceOver(rect, withCentre ? 1 : 0)) {
        // After a move another marker may be under the cursor, so highlight and target are dropped
        // until the next TrackCursor.
        Highlight(-1);
    }
}

void CZavuSmartDockingManager::SetCentralGroupVisible(BOOL show, DWORD allowedSides) {
    // The flag is stored even while the markers are hidden, so that SetMarkersVisible can bring
    // the group back with them.
    if (std::exchange(m_bGroupShown, show != FALSE) != (show != FALSE) && m_bStarted && m_bMarkersShown) {
        EnableGroupSides(allowedSides);
        m_pGroup->Show(show);
    }
}

// ---- the cursor ----

Marker* CZavuSmartDockingManager::GetMarker(int kind) const {
    if (kind >= Marker::Left && kind <= Marker::Bottom) {
        return m_sideMarkers[kind].get();
    }
    return m_pGroup ? m_pGroup->GetMarker(kind) : nullptr;
}

void CZavuSmartDockingManager::ReturnMarkersAt(CPoint cursor) {
    // The first hit sets m_bMarkersShown through SetMarkersVisible, which ends the loop. A miss
    // passes false, which changes nothing while the markers are hidden.
    for (int kind = m_bStarted ? Marker::Centre : -1; kind >= 0 && !m_bMarkersShown; --kind) {
        const bool isOffered = kind <= Marker::Bottom ? (m_dwAllowedSides & Marker::SideOf(kind)) != 0 : m_bGroupShown;
        SetMarkersVisible(isOffered && GetMarker(kind)->IsPlacedAt(cursor));
    }
}

void CZavuSmartDockingManager::TrackCursor(CPoint point) {
    // Counting down tries the group's markers before those at the edges, so they win where both
    // overlap.
    int kind = m_bStarted ? Marker::Centre : -1;
    while (kind >= 0 && !GetMarker(kind)->HitTest(point)) {
        --kind;
    }
    // Highlight clears m_target, so the target can be filled in only afterwards.
    Highlight(kind);
    if (kind >= 0 || IsOverGroup(point)) {
        m_target = kind > Marker::Bottom ? m_underGroup : CZavuMarkerTarget();
        m_target->side = Marker::SideOf(kind);
        m_target->isOuterEdge = kind <= Marker::Bottom;
        m_target->isCentre = kind == Marker::Centre;
    }
}

void CZavuSmartDockingManager::Highlight(int kind) {
    m_target.reset();
    const int former = std::exchange(m_nHighlighted, kind);
    // If both are the same kind, both rounds pass true and the marker stays lit. For -1 GetMarker
    // gives null.
    for (const int changed : {former, kind}) {
        if (Marker* const marker = GetMarker(changed)) {
            marker->SetHighlight(changed == kind);
        }
    }
}

/// Also between its markers.
bool CZavuSmartDockingManager::IsOverGroup(CPoint point) const {
    if (!m_bStarted || !m_bMarkersShown || !m_bGroupShown || !m_pGroup->GetGroupRect().PtInRect(point)) {
        return false;
    }
    // Its corners are free.
    const CRect centre = m_pGroup->GetMarker(Marker::Centre)->GetRect();
    // With a group of 88 at (100, 100) and a centre marker of 30, the centre spans 129 to 159 both
    // ways: (105, 140) counts, (105, 105) does not.
    return (centre.left <= point.x && point.x < centre.right) || (centre.top <= point.y && point.y < centre.bottom);
}

// ---- the place ----

void CZavuSmartDockingManager::ShowDockPlace(const CRect& rect) {
    if (m_bStarted && m_nHighlighted >= 0) {
        m_place.ShowAt(rect);
    }
}

void CZavuSmartDockingManager::ShowTabbedDockPlace(const CRect& rect, int tabOffset, int tabWidth, int tabHeight) {
    if (m_bStarted) {
        // For a rectangle (100, 100, 300, 200), offset 10 and height 20 the tab starts at (110,
        // 200), or at (110, 80) with tabs on top.
        const CPoint corner(rect.left + tabOffset,
                            CZavuTabbedControlBar::m_bTabsOnTop ? rect.top - tabHeight : rect.bottom);
        m_place.ShowTabbedAt(rect, CRect(corner, CSize(tabWidth, tabHeight)));
    }
}
