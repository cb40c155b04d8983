// What a toolbar has to do with its row, its floating frame and its sibling.

#include <algorithm>

#include "uilib/docking/bars/DockBar.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/tabs/TabWnd.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/buttons/CustomizeButton.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

// Gives the whole window with its borders, the measure that AdjustDockedSize compares with the
// size it has worked out.
CSize WindowSizeOf(const CWnd& window) {
    CRect rect;
    window.GetWindowRect(&rect);
    return rect.Size();
}

void LayOutFrameOf(const CWnd& bar) {
    if (CFrameWnd* const frame = bar.GetParentFrame()) {
        frame->RecalcLayout();
    }
}

}  // namespace

void CZavuToolBar::AdjustDockedSize() {
    auto* const miniFrame = dynamic_cast<CZavuMiniFrameWnd*>(GetParent());
    // Without a parent frame or a floating frame there is nobody to fit the bar to.
    if (!GetParentFrame() && !miniFrame) {
        return;
    }
    // The bar is asked to stretch only when it sits neither in a dock bar nor in a floating frame.
    CSize size = CalcFixedLayout(!GetParentDockBar() && !miniFrame, IsHorizontal());
    CRect room;
    GetParent()->GetClientRect(&room);
    const int longest = nMaxStretchLength != 0 ? nMaxStretchLength : kUnlimitedLength;
    // A length of kUnlimitedLength or more means as long as there is room. In a parent 800 wide
    // with nMaxStretchLength 600 the bar becomes 600 wide, while a maximum of 0 sets no limit and
    // gives 800.
    if (size.cx >= kUnlimitedLength) {
        size.cx = std::min(room.Width(), longest);
    }
    if (size.cy >= kUnlimitedLength) {
        size.cy = std::min(room.Height(), longest);
    }

    // In a tab the tab window sets the size, so the calculated one is not used for the bar's
    // rectangle.
    if (const auto* const tabs = dynamic_cast<CZavuTabWnd*>(GetParent())) {
        SetBarRect(CRect(CPoint(), tabs->GetWndArea().Size()), kSizeOnly);
    } else if (size != WindowSizeOf(*this)) {
        // The minimum size is waived while customizing, so a bar may shrink with its buttons.
        if (!bCustomizeMode) {
            size = CSize(std::max(size.cx, GetMinSize().cx), std::max(size.cy, GetMinSize().cy));
        }
        SetBarRect(CRect(CPoint(), size), kSizeOnly);
        UpdateFixedRect();
    }

    // The bar has its size by now, and its surroundings follow: a docked bar's row, a floating
    // frame, or the parent frame. A bar that sizes its frame itself is left out of the last case.
    if (pDockBarRow && GetParentDockBar() && IsVisible()) {
        ResizeOwnRow(size);
        pDockBarRow->RelayoutBars();
        LayOutFrameOf(*this);
    } else if (miniFrame) {
        miniFrame->SizeToContent();
        miniFrame->RedrawWindow();
    } else if (!SizesItsFrame()) {
        LayOutFrameOf(*this);
    }
}

void CZavuToolBar::ResizeOwnRow(CSize size) {
    if (!pDockBarRow || !GetParentDockBar()) {
        return;
    }
    // The row's other bars may be thicker.
    const int thickness = std::max<int>(IsHorizontal() ? size.cy : size.cx, pDockBarRow->GetMaxBarThickness());
    if (thickness != pDockBarRow->GetThickness()) {
        GetParentDockBar()->ResizeRow(pDockBarRow, thickness);
    }
}

void CZavuToolBar::FitToButtons() {
    // The buttons are placed first, because the bar's new size is taken from that layout.
    RecalcLayout();
    AdjustSizeToLayout();
}

void CZavuToolBar::OnChevronCameOrWent() {
    // The layout is settled first, then a floating frame gets its options button only while there
    // is a chevron. A docked bar has its row arranged anew instead.
    RecalcLayout();
    CZavuMiniFrameWnd* const frame = IsFloating() ? GetParentMiniFrame() : nullptr;
    if (frame && frame->m_hWnd) {
        frame->SetCaptionButtons(CZavuMiniFrameWnd::kCloseButton | (pChevron ? CZavuMiniFrameWnd::kOptionsButton : 0));
        AdjustLayout();
    } else if (pDockBarRow) {
        UpdateFixedRect();
        pDockBarRow->RelayoutBars();
        LayOutFrameOf(*this);
    }
}

// ---- floating and docking ----

void CZavuToolBar::OnBeforeChangeParent(CWnd* newParent, BOOL delay) {
    CZavuBaseToolBar::OnBeforeChangeParent(newParent, delay);
    // The flag is set before the parent changes, so code that runs during the change already sees
    // the new state.
    bFloating = dynamic_cast<CZavuMiniFrameWnd*>(newParent) != nullptr;
}

void CZavuToolBar::OnAfterFloat() {
    CZavuBaseToolBar::OnAfterFloat();
    bFloating = TRUE;
    // The floating bar takes up the width it had last, and only then are the buttons laid out for
    // good.
    CalcDynamicLayout(nMRUWidth, 0);
    RecalcLayout();
}

void CZavuToolBar::OnAfterDock(CZavuBaseControlBar*, const RECT*, int) {
    bFloating = FALSE;
    if (bTextLabels) {
        RecalcLayout();  // they come and go with the bar's direction
    }
    SetRoundedRgn();
    if (CWnd* const parent = GetParent()) {
        // The parent repaints the area under the bar, with the rectangle converted to the parent's
        // own coordinates.
        CRect place;
        GetWindowRect(&place);
        parent->ScreenToClient(&place);
        parent->RedrawWindow(&place);
    }
}

bool CZavuToolBar::ShowOptionsMenu(CZavuMiniFrameWnd* frame, CPoint screen) {
    if (!HasOptionsMenu() || bCustomizeMode) {
        return false;
    }
    auto* const popup = new CZavuPopupMenu;
    // The popup is filled before it is created, and the items come from the chevron, so the
    // floating frame offers the same choices.
    pChevron->AddCustomizeItems(*popup);
    popup->pMessageWnd = GetOwner();
    if (!popup->Create(frame, screen.x, screen.y, nullptr)) {
        return false;
    }
    popup->SetOwner(frame);
    return true;
}

void CZavuToolBar::OnTearOffCancelled() {
    // A site without a tear-off menu site gives null here, and nothing is left to remove.
    if (CZavuMenuSite* const site = CZavuMenuSite::Of(GetDockSite())) {
        site->RemoveTearOffToolbar(this);
    }
}

// ---- the sibling ----

void CZavuToolBar::SetSiblingBar(CZavuToolBar* sibling) {
    // The former partner is released first, or it would go on pointing at this bar.
    if (CZavuToolBar* const former = pSiblingBar) {
        former->bHasSiblingBar = FALSE;
        former->pSiblingBar = nullptr;
    }
    // The bar on which this is called becomes the first of the pair and its sibling the second.
    // Null clears both flags.
    bHasSiblingBar = bSiblingFirst = sibling != nullptr;
    pSiblingBar = sibling;
    if (sibling) {
        sibling->bHasSiblingBar = TRUE;
        sibling->bSiblingFirst = FALSE;
        sibling->pSiblingBar = this;
    }
}

BOOL CZavuToolBar::IsSameRowAsSibling() const {
    // The dock bar test runs first because it also proves that pSiblingBar is not null.
    return IsSameDockBarAsSibling() && pDockBarRow == pSiblingBar->pDockBarRow;
}

BOOL CZavuToolBar::IsSameDockBarAsSibling() const {
    return bHasSiblingBar && pSiblingBar && pDockBarRow && pSiblingBar->pDockBarRow &&
           GetParentDockBar() == pSiblingBar->GetParentDockBar();
}

std::pair<CZavuToolBar*, CZavuToolBar*> CZavuToolBar::GetSiblingsInOrder() {
    // Both bars give the same order, since just one of them has bSiblingFirst set. Callers check
    // that the sibling exists before they use the pair.
    return bSiblingFirst ? std::pair(this, pSiblingBar.Get()) : std::pair(pSiblingBar.Get(), this);
}

void CZavuToolBar::MoveSiblingToRow() {
    // Bars in different dock bars are left alone, as are two that share a row already.
    if (!IsSameDockBarAsSibling() || IsSameRowAsSibling()) {
        return;
    }
    const auto [first, second] = GetSiblingsInOrder();
    // The second bar leaves its old row before it joins the first one's, then OrderSiblingInRow
    // puts it in its exact place.
    second->pDockBarRow->RemoveControlBar(second);
    first->pDockBarRow->AddControlBar(second, kDockByDrop, nullptr, TRUE);
    OrderSiblingInRow();
}

void CZavuToolBar::OrderSiblingInRow() {
    if (!IsSameRowAsSibling()) {
        return;
    }
    const auto [first, second] = GetSiblingsInOrder();
    // The row is kept in a local variable because this bar may itself be the second, and its own
    // row can change once it is removed.
    CZavuDockBarRow* const row = pDockBarRow;
    row->RemoveControlBar(second);
    CRect behind;
    first->GetWindowRect(&behind);
    first->GetParent()->ScreenToClient(&behind);
    // The second bar starts where the first ends. If a horizontal first bar ends at x = 200, the
    // second is placed at 200 with the same top; in a vertical row it goes below instead.
    behind = CRect(IsHorizontal() ? CPoint(behind.right, behind.top) : CPoint(behind.left, behind.bottom),
                   second->CalcFixedLayout(FALSE, IsHorizontal()));
    row->AddControlBar(second, kDockToRect, &behind);
    row->RelayoutBars();
    LayOutFrameOf(*this);
}

void CZavuToolBar::SetTwoRowsWithSibling() {
    if (!IsSameRowAsSibling()) {
        return;
    }
    const auto [first, second] = GetSiblingsInOrder();
    CZavuDockBar* const dockBar = GetParentDockBar();
    // The size and the following row are found while both bars are still in place, before the
    // second one leaves.
    const CSize size = second->CalcFixedLayout(FALSE, IsHorizontal());
    CZavuDockBarRow* const next = dockBar->GetRow(dockBar->GetRowIndex(first->pDockBarRow) + 1);
    second->pDockBarRow->RemoveControlBar(second);
    const CRect place(CPoint(), size);
    // The new row is as thick as the second bar: its height when horizontal, its width when
    // vertical.
    dockBar->AddRow(next, IsHorizontal() ? size.cy : size.cx)->AddControlBar(second, kDockToRect, &place);
    // The second bar has left a gap in the first one's row, which its stretched bars can now fill.
    first->pDockBarRow->ExpandStretchedBars();
    LayOutFrameOf(*this);
}
