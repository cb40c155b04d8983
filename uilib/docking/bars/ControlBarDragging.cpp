// A control bar under the mouse.

#include "platform/windows/input/KeptFocus.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/bars/DockBar.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LifeToken.h"

using namespace docking;

// ---- the drag ----

void CZavuControlBar::EnterDragMode(BOOL moveHotPoint) {
    // One reading of the cursor serves the hot point and the start of the drag, so both tell of
    // the same spot even if the mouse moves on meanwhile.
    const CPoint cursor = CursorPosition();
    UpdateFixedRect();
    if (moveHotPoint) {
        ptHot = cursor;
        ScreenToClient(&ptHot);
    }
    // A second call during a drag, or one for a bar that is not docked, changes no more than the
    // fixed rectangle and the hot point.
    if (bCaptured || !IsDocked()) {
        return;
    }
    if (GetFocus() == this) {
        windows::ReturnKeyboard();  // it was there for the menus
    }
    mousePress.Begin(*this);
    bCaptured = true;
    // OnMouseMove measures its first step from here.
    dragFrame.ptLastDrag = cursor;
    SetDragMode(TRUE);
    rectDragStart = ScreenRectOf(this);
}

void CZavuControlBar::ReleaseDrag() {
    // The flag falls before anything else, so a second call, even one that comes in while the
    // press is being ended, does nothing.
    if (!std::exchange(bCaptured, false)) {
        return;
    }
    SetDragMode(FALSE);
    mousePress.End();
}

void CZavuControlBar::DestroyDragDummy() {
    // The handle is forgotten before the frame is destroyed. A frame that holds bars by now stays.
    auto* const frame = dynamic_cast<CZavuMiniFrameWnd*>(FromHandlePermanent(std::exchange(hWndDragDummy, nullptr)));
    if (frame && frame->GetControlBarCount() == 0) {
        frame->DestroyWindow();
    }
}

void CZavuControlBar::EndDragMode() {
    // Tells the button release still to come that this drag is over, so that OnLButtonUp does not
    // pass it on to a mini frame.
    bDragEnded = true;
    StoreRecentDockSiteInfo();
    dragFrame.FinishDrag();
    ReleaseDrag();
    DestroyDragDummy();
}

void CZavuControlBar::ForwardToMiniFrame(UINT message, UINT keys, CPoint point) {
    // Only for a bar within a mini frame, as the pointer is used untested. The point comes in this
    // bar's client coordinates and must be mapped before it is packed.
    CZavuMiniFrameWnd* const frame = GetParentMiniFrame();
    MapWindowPoints(frame, &point, 1);
    frame->SendMessage(message, keys, MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y)));
}

void CZavuControlBar::OnLButtonDown(UINT keys, CPoint point) {
    bDragDelegated = FALSE;
    bDragEnded = false;
    if (bCaptured || !CanFloat()) {
        Default();
        return;
    }
    const CZavuMiniFrameWnd* const frame = GetParentMiniFrame();
    if (frame || (GetDockingMode() & kDockImmediate)) {
        StoreRecentDockSiteInfo();
    }
    // The only bar of a mini frame does not move within it: the frame takes the press and is
    // dragged as a whole, and this bar captures nothing.
    if (frame && frame->GetControlBarCount() == 1) {
        bDragDelegated = TRUE;
        ForwardToMiniFrame(WM_LBUTTONDOWN, keys, point);
        return;
    }
    EnterDragMode(TRUE);
    if (!frame) {
        Default();
    }
}

void CZavuControlBar::OnMouseMove(UINT, CPoint) {
    if (!bCaptured) {
        Default();
        return;
    }
    // In this mode just the drag frame follows the mouse, and the bar itself stays until the
    // button is released. Otherwise the bar moves with each message.
    if (GetDockingMode() & kDockStandard) {
        dragFrame.TrackMove();
        return;
    }
    const CPoint cursor = CursorPosition();
    // Storing the new position while reading the old one makes this the way since the last
    // message, not since the press.
    const CSize way = cursor - std::exchange(dragFrame.ptLastDrag, cursor);
    rectDragStart += way;
    CZavuDockBar* const dockBar = pParentDockBar;
    if (!dockBar || way == CSize()) {
        OffsetDragRect(way.cx, way.cy);
        return;
    }
    // However fast it is dragged, it passes one row after the other. Each takes it in where the cursor is already.
    const bool isHorizontal = IsHorizontal();
    const int across = isHorizontal ? way.cy : way.cx;
    // With a scaled step of 3, a way of 10 across the rows gives 10 / 3 + 1 = 4 steps, ending at
    // 2, 5, 7 and 10. The added one leaves a single step for a move purely along the row.
    const int steps = std::abs(across) / GlobalData().Scale(3) + 1;
    CSize done;
    // Ends early once the bar has left this dock bar, as when MoveControlBar let it float; the
    // remaining steps would mean nothing there.
    for (int step = 1; step <= steps && pParentDockBar == dockBar; ++step) {
        const int passed = across * step / steps;
        // The way along the row is taken whole in the first step, and only the way across is
        // divided. Subtracting what is done makes the parts add up to the full way.
        const CSize end = isHorizontal ? CSize(way.cx, passed) : CSize(passed, way.cy);
        const CSize part = end - std::exchange(done, end);
        OffsetDragRect(part.cx, part.cy);
        dockBar->MoveControlBar(this, cursor, part.cx, part.cy);
    }
    RedrawWindow();
}

void CZavuControlBar::OnLButtonUp(UINT keys, CPoint point) {
    // Must be asked before ReleaseDrag clears the flag.
    const bool isMoved = bCaptured && rectVirtual != rectFixed;
    if (bCaptured) {
        // The rectangle and the decision to drop are taken before FinishDrag ends the frame they
        // are read from.
        const CRect rect = dragFrame.m_rectDrag;
        const bool drops = dragFrame.IsShown() && keys != kHandOverKeys;
        dragFrame.FinishDrag();
        ReleaseDrag();
        // On a hand-over the drag goes on elsewhere: the dummy frame stays, nothing is dropped,
        // and the row is left alone.
        if (keys != kHandOverKeys) {
            DestroyDragDummy();
        }
        if (drops) {
            DropAtCursor(rect);
        }
    } else if (keys != kHandOverKeys && !bDragEnded && IsShown(GetParentMiniFrame())) {
        ForwardToMiniFrame(WM_LBUTTONUP, keys, point);
    }
    bDragEnded = false;
    if (pDockBarRow && keys != kHandOverKeys) {
        pDockBarRow->SyncFixedRects(FALSE);
        if (isMoved) {
            pDockBarRow->KeepPlaces();
        }
    }
    Default();
}

void CZavuControlBar::DropAtCursor(const CRect& floating) {
    const CZavuWeakPtr self(this);
    StoreRecentDockSiteInfo();
    BOOL docked = FALSE;
    const CZavuControlBar* const target = FindDockTarget(docked);
    // With FindDockTarget as it is below, which finds nothing, the bar floats where the drag frame
    // was last shown.
    if (self && !docked && target != this) {
        FloatControlBar(floating, kDockByDrop);
    }
}

void CZavuControlBar::OnLButtonDblClk(UINT, CPoint) {
    // Comes first, so that no drag is left when the bar changes its place, and the release that
    // follows the double click is not sent to the frame it then floats in.
    EndDragMode();
    if (CanFloat()) {
        FloatControlBar(GetFloatingRect(), kDockToRecent);
    }
    Default();
}

void CZavuControlBar::OnCancelMode() {
    Default();
    // Ends the drag as a release does, but without a drop.
    if (bCaptured) {
        dragFrame.FinishDrag();
        ReleaseDrag();
        DestroyDragDummy();
        if (pDockBarRow) {
            pDockBarRow->SyncFixedRects(FALSE);
        }
    }
}

void CZavuControlBar::OnChar(UINT character, UINT, UINT) {
    if (character == VK_ESCAPE) {
        CZavuControlBar::OnCancelMode();
    } else {
        Default();
    }
}

// ---- where it would go ----

CZavuControlBar* CZavuControlBar::FindDockTarget(BOOL& docked) {
    docked = FALSE;
    return nullptr;
}

int CZavuControlBar::TestDockStateChange(int sensitivity, CZavuBaseControlBar*& target) const {
    // The dock bar under the cursor, or else one within reach, as those without bars are; the strips of auto-hidden
    // panes would not take the bar.
    const CZavuDockManager* const manager = GetSiteManager();
    const CPoint cursor = CursorPosition();
    const auto findWithin = [&](int distance) {
        return manager->GetBars().FindIf([&](CZavuBaseControlBar* bar) {
            CRect reach = ScreenRectOf(bar);
            reach.InflateRect(distance, distance);
            return reach.PtInRect(cursor) && dynamic_cast<CZavuDockBar*>(bar) && bar->CanAcceptBar(this) &&
                   CanBeDocked(bar);
        });
    };
    // The first search takes only a dock bar right under the cursor. Otherwise a neighbour whose
    // widened rectangle also covers the cursor could win by being earlier in the list.
    target = manager ? findWithin(0) : nullptr;
    target = manager && !target ? findWithin(sensitivity) : target;
    // A docked bar is only asked whether it leaves, a floating one whether it is near enough. The
    // target is filled in either way, so it alone does not tell of a change.
    const bool changes =
        pParentDockBar ? ShouldLeaveDockBar(sensitivity) : target && IsNearEnoughToDock(target, sensitivity);
    return changes ? kStatusDockBar : kStatusNone;
}

bool CZavuControlBar::ShouldLeaveDockBar(int sensitivity) const {
    const CRect dockBar = ScreenRectOf(pParentDockBar);
    // Here it would be docked again, though other bars may have pushed it away from the cursor.
    if (dockBar.PtInRect(CursorPosition())) {
        return false;
    }
    CRect free;
    GetFixedRect(free);
    // How far the bar sticks out past either end of the dock bar, negative while it lies within.
    // On a dock bar from 0 to 800, a bar from 770 to 870 sticks out by 70 and leaves at a
    // sensitivity of 30, as 70 > 60.
    const int beyondEnds = pParentDockBar->IsHorizontal()
                               ? std::max(dockBar.left - free.left, free.right - dockBar.right)
                               : std::max(dockBar.top - free.top, free.bottom - dockBar.bottom);
    return (free & dockBar).IsRectEmpty() || beyondEnds > 2 * sensitivity;
}

bool CZavuControlBar::IsNearEnoughToDock(const CWnd* dockBar, int sensitivity) const {
    const CPoint cursor = CursorPosition();
    const CRect target = ScreenRectOf(dockBar);
    const CRect bar = ScreenRectOf(this);
    // The more of the bar hangs from the cursor towards the dock bar, the farther it reaches.
    const auto reaches = [sensitivity](int distance, int hanging, int extent) {
        // With a sensitivity of 20, a bar 200 wide held 50 from its left edge has 150 hanging to
        // the right, so it reaches 20 * 150 / 200 = 15 pixels that way and 5 to the left. An empty
        // bar reaches nothing.
        return extent > 0 && distance <= static_cast<double>(sensitivity) * hanging / extent;
    };
    if (cursor.x < target.left) {
        return reaches(target.left - cursor.x, bar.right - cursor.x, bar.Width());
    }
    if (cursor.x > target.right) {
        return reaches(cursor.x - target.right, cursor.x - bar.left, bar.Width());
    }
    if (cursor.y < target.top) {
        return reaches(target.top - cursor.y, bar.bottom - cursor.y, bar.Height());
    }
    // Here the cursor is level with the dock bar sideways and not above it, so only the distance
    // below is left to judge.
    return cursor.y <= target.bottom || reaches(cursor.y - target.bottom, cursor.y - bar.top, bar.Height());
}
