// The user drags buttons from bar to bar, and stretches those that hold a control.

#include <algorithm>
#include <cstdlib>

#include "platform/app/transfer/OleDataSource.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/tabs/TabWnd.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/buttons/CustomizeButton.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

// The reach to one side of a button's right edge. IsOnStretchGrip measures the distance both ways,
// so the grip is twice as wide as this.
int StretchGrip() {
    return GlobalData().Scale(6);
}

// The shortest way along the bar that makes AddRemoveSeparator act.
int SeparatorDrag() {
    return GlobalData().Scale(6);
}

// Tells a drag that ended in the open from one that ended on a toolbar without a drop. A control
// in a bar has a window of its own, hence the test for children.
bool IsCursorOverToolbar() {
    const CPoint cursor = CursorPosition();
    const HWND window = ::WindowFromPoint(cursor);
    return std::ranges::any_of(CZavuToolBar::GetAllToolbars(), [window](const CZavuToolBar* bar) {
        return bar->m_hWnd == window || ::IsChild(bar->m_hWnd, window);
    });
}

/// The outermost menu in which the bar lies. Null: it lies in none.
CZavuToolbarMenuButton* OutermostMenuOf(const CZavuToolBar& bar) {
    CZavuToolbarMenuButton* outermost = nullptr;
    // Each pass climbs one menu, so the button stored last is the one at the root of the chain.
    for (const auto* popup = dynamic_cast<CZavuPopupMenu*>(bar.GetParent()); popup && popup->pParentBtn;
         popup = popup->GetParentPopupMenu()) {
        outermost = popup->pParentBtn;
    }
    return outermost;
}

/// For an item whose menu has closed while it was dragged, as menus do when the mouse opens others. It is still there,
/// in that menu, which may be open again, or in one above.
void EndDragIn(CZavuToolbarMenuButton& menu, bool hasLeft) {
    // The test also clears the mark, so an item that stays loses it too. With hasLeft false
    // nothing is removed.
    menu.RemoveItems([hasLeft](CZavuToolbarMenuButton& item) {
        const bool isDragged = (item.nStyle & TBBS_DRAGGED) != 0;
        item.nStyle &= ~TBBS_DRAGGED;
        return isDragged && hasLeft;
    });
    if (!menu.pOpenPopup) {
        return;
    }
    CZavuToolBar& items = *menu.pOpenPopup->GetMenuBar();
    // The inner menus come before the removal below, which changes the very list that this loop
    // walks through.
    for (const auto& item : items.buttons) {
        if (auto* const inner = dynamic_cast<CZavuToolbarMenuButton*>(item.get())) {
            EndDragIn(*inner, hasLeft);
        }
    }
    if (const CZavuToolbarButton* const dragged = std::exchange(items.pDragButton, nullptr); dragged && hasLeft) {
        items.RemoveButton(items.ButtonToIndex(dragged));
        items.RecalcLayout();
    }
}

}  // namespace

// ---- the press ----

void CZavuToolBar::PressToCustomize(int index, UINT keys, CPoint point) {
    // The index must name a button. A press on the grip returns with pDragButton still set, since
    // Stretch and EndStretch work on it; otherwise the whole drag runs within DragButton, before
    // this method returns.
    CZavuToolbarButton* const button = GetButton(index);
    pDragButton = button->IsEditable() ? button : nullptr;
    bDragCopy = (keys & MK_CONTROL) != 0;
    Select(pDragButton ? index : -1);
    if (!bAltCustomizing && IsOnStretchGrip(pDragButton, point)) {
        bStretching = TRUE;
        // Empty means that no outline has been drawn yet, so the first Stretch has none to wipe
        // out.
        rectStretch.SetRectEmpty();
        mousePress.Begin(*this);
        ::SetCursor(GlobalData().hcurHorzSplit);
        return;
    }
    // Read before the drag, during which the menu may close.
    const bool wasOpen = button->IsDroppedDown();
    if (pDragButton && button->CanBeStored() && button->OnBeforeDrag()) {
        iHot = wasOpen ? index : -1;  // so that a click opens a menu that was closed, and no other
        DragButton(index, point);
    }
    pDragButton = nullptr;
    ptStartDrag = CPoint(-1, -1);
    if (std::exchange(bAltCustomizing, FALSE)) {
        pSelectedToolbar = nullptr;
        SetCustomizeMode(FALSE);
    }
}

// Runs the OLE drag to its end, then settles what becomes of the button: it was clicked, it goes,
// or it stays and is redrawn.
void CZavuToolBar::DragButton(int index, CPoint point) {
    // Menus may close during the drag, and this bar may be destroyed with its menu before
    // DoDragDrop returns.
    const CZavuWeakPtr alive(this);
    COleDataSource data;
    if (!pDragButton->PrepareDrag(data)) {
        return;
    }
    ShowCommandMessageString(pDragButton->nCommandId);
    // DoDragDrop expects screen coordinates here; leaving this rectangle with the mouse button
    // held begins the drag.
    CRect start = pDragButton->rect;
    ClientToScreen(&start);
    // Kept in client coordinates, as OnDrop compares it with the point of the drop to see which
    // way the button was pulled.
    ptStartDrag = point;
    dropSource.m_bHasBegun = dropSource.m_bEscapePressed = dropSource.m_bDropped = FALSE;
    bCustomizeMode = TRUE;
    // Looked up now, because a bar that has gone can't be asked for its parents afterwards.
    const CZavuWeakPtr<CZavuToolbarMenuButton> menu(OutermostMenuOf(*this));
    const DROPEFFECT effect = data.DoDragDrop(DROPEFFECT_COPY | DROPEFFECT_MOVE, &start, &dropSource);
    // Released over the desktop, the button has left: m_bDropped is FALSE, but no toolbar lies
    // there. If a toolbar refuses it, Escape is pressed or it is copied, it stays.
    const bool hasLeft =
        !dropSource.m_bEscapePressed && (dropSource.m_bDropped || !IsCursorOverToolbar()) && effect != DROPEFFECT_COPY;
    if (!alive && menu) {
        EndDragIn(*menu, hasLeft);
    }
    // A drop on this bar has dealt with the button already.
    if (!alive || !pDragButton) {
        return;
    }
    // Another bar may lie where this one did, as the pages of tabs do.
    if (!dropSource.m_bHasBegun || (!dropSource.m_bDropped && pDragButton->rect.PtInRect(GetCursorInClient()))) {
        // The drag never began, or it ended over the button without a drop, so this counts as a
        // click.
        iHighlighted = index;
        if (!bAltCustomizing) {
            ChangeHotButton(index);
        }
        return;
    }
    // OnBeforeRemoveButton may still refuse; then the button stays and is merely redrawn.
    if (hasLeft && OnBeforeRemoveButton(pDragButton, effect)) {
        RemoveButton(ButtonToIndex(pDragButton));
        FitToButtons();
        GetParent()->RedrawWindow();
        LayOutOuterBar();
    } else {
        InvalidateButton(ButtonToIndex(pDragButton));
    }
}

/// The pages of a tabbed toolbar decide its size.
void CZavuToolBar::LayOutOuterBar() {
    const auto* const tabs = dynamic_cast<CZavuTabWnd*>(GetParent());
    if (auto* const outer = tabs ? dynamic_cast<CZavuToolBar*>(tabs->GetParent()) : nullptr) {
        outer->AdjustLayout();
    }
}

// ---- stretching ----

bool CZavuToolBar::IsOnStretchGrip(const CZavuToolbarButton* button, CPoint point) const {
    // Takes null, as PressToCustomize passes for a button that can't be edited. The grip reaches
    // past the right edge as well as inside it.
    return button && button->CanBeStretched() && std::abs(point.x - button->rect.right) <= StretchGrip();
}

// Moves an outline with the mouse; the button keeps its size meanwhile.
void CZavuToolBar::Stretch(CPoint point) {
    if (!bStretching || !pDragButton) {
        return;
    }
    ::SetCursor(GlobalData().hcurHorzSplit);
    // Too narrow: the outline stays at the last width that was allowed.
    if (point.x - pDragButton->rect.left < GetNarrowestStretch()) {
        return;
    }
    const CSize thickness(GlobalData().Scale(2), GlobalData().Scale(2));
    const CRect former = std::exchange(rectStretch, pDragButton->rect);
    // The frame is drawn just within its rectangle, so it is widened here to run around the
    // control's window and not across it. The right side follows the mouse instead.
    if (pDragButton->GetHwnd()) {
        rectStretch.InflateRect(thickness);
    }
    rectStretch.right = point.x;
    // DrawDragRect wipes out the former outline as it draws the new one, so rectStretch has to
    // hold exactly what was drawn last.
    CClientDC(this).DrawDragRect(&rectStretch, thickness, former.IsRectEmpty() ? nullptr : &former, thickness);
}

// Forgets the button and the outline without applying the new width, so whoever needs either must
// read it first. The redraw clears the last outline from the window.
void CZavuToolBar::EndStretch() {
    pDragButton = nullptr;
    bStretching = FALSE;
    rectStretch.SetRectEmpty();
    mousePress.End();
    RedrawAll();
}

// ---- as the target of a drag ----

DROPEFFECT CZavuToolBar::OnDragEnter(COleDataObject* data, DWORD keys, CPoint point) {
    if (bNoDrop) {
        return DROPEFFECT_NONE;
    }
    // OnDrop refuses a negative marker, so a drop fails unless OnDragOver has found a place since
    // the drag entered.
    iDragMarker = -1;
    InvalidateButton(std::exchange(iHighlighted, -1));  // where the last drag has left
    dropSource.m_bDeleteMode = FALSE;
    return OnDragOver(data, keys, point);
}

DROPEFFECT CZavuToolBar::OnDragOver(COleDataObject* data, DWORD keys, CPoint point) {
    // A button is built from the data just to ask whether it may be dropped here, and is discarded
    // on return.
    const auto dragged = bLocked || bNoDrop ? nullptr : CZavuToolbarButton::CreateFromOleData(data);
    if (!dragged || !dragged->CanBeDropped(this)) {
        return DROPEFFECT_NONE;
    }
    // Read at each move, since Ctrl may be pressed or let go during the drag.
    bDragCopy = (keys & MK_CONTROL) != 0;
    if (!pDragButton) {
        Select(-1);
    }
    CRect marker;
    iDragMarker = FindDropIndex(point, marker);
    SetDragMarker(marker);
    const DROPEFFECT effect = iDragMarker < 0 ? DROPEFFECT_NONE : bDragCopy ? DROPEFFECT_COPY : DROPEFFECT_MOVE;
    // A menu opens under the mouse, so that the button can be dropped into it; but not into its own.
    if (const int hit = HitTest(point); std::exchange(iHighlighted, hit) != hit) {
        const CZavuToolbarButton* const under = GetButton(hit);
        const bool isOwn = under && under == pDragButton && !bDragCopy;
        // A menu already open under the mouse is left alone. Over the dragged button itself, or
        // over none, the hot button is reset to -1.
        if (isOwn || !under || !under->IsDroppedDown()) {
            iHot = -1;  // its menu may have closed since it was hot
            ChangeHotButton(isOwn ? -1 : hit);
        }
    }
    return effect;
}

void CZavuToolBar::SetDragMarker(const CRect& marker) {
    const CRect former = std::exchange(rectDragMarker, marker);
    // OnDragOver comes here at each move, so an unchanged marker must not cause a repaint.
    if (former == marker) {
        return;
    }
    for (CRect changed : {former, marker}) {
        changed.InflateRect(2, 2);
        InvalidateRect(&changed);
    }
    // Paints at once, so that the marker keeps up with the mouse.
    UpdateWindow();
}

void CZavuToolBar::OnDragLeave() {
    if (!bNoDrop) {
        iDragMarker = -1;
        SetDragMarker(CRect());
        dropSource.m_bDeleteMode = TRUE;
    }
}

BOOL CZavuToolBar::OnDrop(COleDataObject* data, DROPEFFECT effect, CPoint point) {
    // Read first, because OnDragLeave below resets iDragMarker to -1.
    int index = iDragMarker;
    if (bNoDrop || index < 0) {
        return FALSE;
    }
    const CZavuWeakPtr alive(this);
    // Set only if the drag began on this bar. Clearing pDragButton tells the waiting DragButton to
    // leave the button alone.
    const CZavuToolbarButton* const own = std::exchange(pDragButton, nullptr);
    CZavuToolBar::OnDragLeave();
    if (own && own->rect.PtInRect(point)) {
        return FALSE;
    }
    std::unique_ptr<CZavuToolbarButton> button = CreateDroppedButton(data);
    // The user may have been asked for an image or a text, and the bar may have gone in the
    // meantime.
    if (!button || !alive) {
        return FALSE;
    }
    // The drop counts as handled, though nothing is inserted and m_bDropped stays unset.
    if (!button->OnBeforeDrop(this)) {
        return TRUE;
    }
    button->bFromCollection = FALSE;
    // A copy gets -1, so that the original is not removed below.
    const int former = effect == DROPEFFECT_COPY ? -1 : ButtonToIndex(own);
    // Both sides of the button are its present place: for a button at 3, markers 3 and 4 move
    // nothing. Such a short pull adds or removes a separator instead.
    if (former >= 0 && (index == former || index == former + 1)) {
        AddRemoveSeparator(own, ptStartDrag, point);
        return TRUE;
    }
    // The old one goes only when the new one is in: separators beside it then stay where they belong.
    CZavuToolbarButton* const dropped = button.get();
    if (InsertButton(std::move(button), std::min(index, GetCount())) < 0) {
        return FALSE;
    }
    if (former >= 0) {
        // Its index is looked up again, as the insertion may have shifted it: a button at 5 is at
        // 6 once the new one is in at 2.
        RemoveButton(ButtonToIndex(own));
    }
    // Makes DragButton count the button as gone although the cursor is over a toolbar.
    dropSource.m_bDropped = TRUE;
    iSelected = -1;
    RecalcLayout();
    LayOutOuterBar();
    if (bAltCustomizing) {
        dropped->OnAltDragDrop();
    }
    if (auto* const popup = dynamic_cast<CZavuPopupMenu*>(GetParent())) {
        popup->RedrawWindow();
    }
    return TRUE;
}

// Gives null if the data hold no button, or if one with neither image nor text gets none from
// EditAppearance.
std::unique_ptr<CZavuToolbarButton> CZavuToolBar::CreateDroppedButton(COleDataObject* data) {
    std::unique_ptr<CZavuToolbarButton> button = CZavuToolbarButton::CreateFromOleData(data);
    if (!button) {
        return nullptr;
    }
    button->strText = BeforeTab(button->strText);
    if (button->bFromCollection) {
        button->bShowText = FALSE;
        button->bShowImage = TRUE;
        if (button->GetImage() < 0 && button->strText.IsEmpty() && !EditAppearance(*button)) {
            return nullptr;
        }
    }
    // Without an image the text must show, or the button would be blank.
    if (button->GetImage() < 0) {
        button->bShowText = TRUE;
        button->bShowImage = FALSE;
    }
    return button;
}

void CZavuToolBar::AddRemoveSeparator(const CZavuToolbarButton* button, const CPoint& start, const CPoint& end) {
    const int index = ButtonToIndex(button);
    // Measured along the bar; a menu runs downwards even where IsHorizontal holds.
    const int distance = IsHorizontal() && !bMenuMode ? end.x - start.x : end.y - start.y;
    if (index <= 0 || std::abs(distance) < SeparatorDrag()) {
        return;
    }
    const CZavuToolbarButton& previous = *GetButton(index - 1);
    // Pulled back towards the start, the button closes the gap before it; pulled away, it opens
    // one, unless a separator is there already.
    if (distance < 0 && previous.IsSeparator() && previous.bVisible) {
        RemoveButton(index - 1);
    } else if (distance > 0 && !previous.IsSeparator()) {
        InsertSeparator(index);
    }
    iSelected = -1;
    RecalcLayout();
}

// ---- where a drop goes ----

int CZavuToolBar::FindDropIndex(CPoint point, CRect& marker) const {
    CRect client;
    GetClientRect(&client);
    // A point above the bar counts as in the first row.
    point.y = std::max<LONG>(point.y, 0);
    const bool isHorizontal = IsHorizontal();
    CRect edge = client;
    const int end = GetCount() - (pChevron ? 1 : 0);
    const int index = end == 0       ? 0
                      : isHorizontal ? FindDropIndexInRows(point, edge)
                                     : FindDropIndexInColumn(point, edge);
    marker = index < 0 ? CRect() : edge;
    if (index >= 0) {
        LONG& from = isHorizontal ? marker.left : marker.top;
        const int width = GetMarkerWidth();
        const int last = (isHorizontal ? client.right : client.bottom) - width;
        // Centred on the edge, but kept inside the window: with a width of 6 in a client area 100
        // wide, an edge at 0 gives 0 to 6, and one at 100 gives 94 to 100.
        from = std::min(std::max(0, from - width / 2), last);
        (isHorizontal ? marker.right : marker.bottom) = from + width;
    }
    // The chevron stays last, so no drop goes behind it. A result of -1 passes through.
    return std::min(index, end);
}

/// `edge` becomes a button's rectangle whose left side is where the marker goes.
int CZavuToolBar::FindDropIndexInRows(CPoint point, CRect& edge) const {
    std::vector<int> shown;
    for (int index = 0; const CZavuToolbarButton* const button = GetButton(index); ++index) {
        if (button->bVisible && !button->bOverflowHidden && button != pChevron) {
            shown.push_back(index);
        }
    }
    const bool hasRows = !shown.empty() && GetButton(shown.back())->rect.top != GetButton(shown.front())->rect.top;
    // A row height of 22 and a gap of 5 give 27 from row to row. A single row counts as twice its
    // height, 44, so that a point somewhat below it still hits.
    const int pitch = GetRowHeight() + (hasRows ? GetRowGap() : GetRowHeight());
    // With no button shown the drop goes to 0; otherwise -1 stands until a button in the row of
    // the point is found.
    int found = shown.empty() ? 0 : -1;
    for (const int index : shown) {
        const CRect& place = GetButton(index)->rect;
        // The division turns heights into row numbers: with 27, centres at 11 and 38 lie in rows 0
        // and 1.
        if (place.CenterPoint().y / pitch != point.y / pitch) {
            continue;
        }
        const bool isBehind = point.x - place.left > place.right - point.x;
        edge = place;
        edge.left = isBehind ? place.right : place.left;
        found = isBehind ? index + 1 : index;
        // Beyond this button the search goes on, so a point past the end of a row keeps the place
        // behind its last button.
        if (point.x <= place.right) {
            break;
        }
    }
    return found;
}

/// The same with the upper side.
int CZavuToolBar::FindDropIndexInColumn(CPoint point, CRect& edge) const {
    // Unlike the search in rows this one has no failure: without a button that has a place, the
    // result is 0.
    int found = 0;
    for (int index = 0; GetButton(index) && GetButton(index) != pChevron; ++index) {
        const CRect& place = GetButton(index)->rect;
        // A button without extent, such as a separator that Placer has suppressed, can't be aimed
        // at.
        if (place.IsRectEmpty()) {
            continue;
        }
        const bool isBehind = point.y - place.top > place.bottom - point.y;
        edge = place;
        edge.top = isBehind ? place.bottom : place.top;
        found = isBehind ? index + 1 : index;
        if (point.y <= place.bottom) {
            break;
        }
    }
    return found;
}
