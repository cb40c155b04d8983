// What the user does with a popup menu as a whole: scrolls it, tears it off, and sizes it.

#include <algorithm>
#include <cstdlib>

#include "platform/app/controls/ScrollSteps.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/menus/MenuItem.h"
#include "uilib/toolbars/menus/PopupMenu.h"
#include "uilib/toolbars/res/resource.h"

namespace {

/// Where the lowest item would end if nothing were scrolled away. With columns that need not be the last one.
int ContentHeightOf(const CZavuPopupMenuBar& bar) {
    int bottom = 0;
    for (const auto& item : bar.buttons) {
        bottom = std::max<int>(bottom, item->rect.bottom + bar.nFirstVisibleRow * bar.GetRowHeight());
    }
    return bottom;
}

void AddToTornOffBar(CZavuToolBar& bar, const CZavuMenuItem& item) {
    if (item.subMenu) {
        auto button = std::make_unique<CZavuToolbarMenuButton>(kSubMenuId, item.subMenu, -1, BeforeTab(item.text));
        button->SetTearOff(item.tearOffId);
        bar.InsertButton(std::move(button));
    } else if (!IsStandardCommand(item.command)) {
        bar.InsertButton(std::make_unique<CZavuToolbarButton>(item.command, -1, BeforeTab(item.text)));
    }
}

}  // namespace

// ---- scrolling ----

BOOL CZavuPopupMenu::IsScrollUpAvailable() {
    return GetMenuBar()->nFirstVisibleRow > 0;
}

BOOL CZavuPopupMenu::IsScrollDownAvailable() {
    return GetMenuBar()->nFirstVisibleRow < GetLastFirstRow();
}

/// The row that is the first when the last item just shows in full.
int CZavuPopupMenu::GetLastFirstRow() {
    const int content = ContentHeightOf(*GetMenuBar());
    const int room = GetItemsRect().Height();
    if (content <= room) {
        return 0;
    }
    const int rowHeight = std::max(1, GetMenuBar()->GetRowHeight());
    const int upperButton = bListMode ? 0 : nScrollButtonHeight + GetBorderSize();
    return (content - (room - upperButton) + rowHeight - 1) / rowHeight;
}

BOOL CZavuPopupMenu::AdjustScrolling(BOOL force) {
    if (!HasBar()) {
        return FALSE;
    }
    CZavuPopupMenuBar* const bar = GetMenuBar();
    CRect place = GetItemsRect();
    const CRect formerUp = std::exchange(rectScrollUp, CRect());
    const CRect formerDown = std::exchange(rectScrollDown, CRect());
    if (!bScrolling) {
        KillTimer(kScrollTimer);
        nScrollDirection = 0;
    } else if (bListMode) {
        place.right -= ::GetSystemMetrics(SM_CXVSCROLL);
    } else {
        if (force) {
            bar->AdjustLocations();  // whether there is more below depends on where the items are
        }
        const int border = GetBorderSize();
        if (IsScrollUpAvailable()) {
            rectScrollUp.SetRect(place.left, place.top + border, place.right, place.top + border + nScrollButtonHeight);
            place.top = rectScrollUp.bottom;
        }
        if (IsScrollDownAvailable()) {
            rectScrollDown.SetRect(place.left, place.bottom - nScrollButtonHeight, place.right, place.bottom);
            place.bottom = rectScrollDown.top - border;
        }
    }
    const bool isChanged = formerUp != rectScrollUp || formerDown != rectScrollDown;
    if (force || isChanged) {
        nVisibleBarHeight = place.Height();
        bar->SetBarRect(place);
    } else {
        bar->RecalcLayout();
    }
    if (isChanged) {
        RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ALLCHILDREN | RDW_UPDATENOW);
    }
    return isChanged;
}

void CZavuPopupMenu::AdjustScrollBar() {
    if (!bListMode || !bScrolling || !HasBar()) {
        return;
    }
    CRect place = GetItemsRect();
    place.left = place.right - ::GetSystemMetrics(SM_CXVSCROLL);
    if (wndScrollBar.m_hWnd) {
        wndScrollBar.SetWindowPos(nullptr, place.left, place.top, place.Width(), place.Height(), kPlaceOnly);
    } else {
        wndScrollBar.Create(WS_CHILD | WS_VISIBLE | SBS_VERT, place, this, 1);
    }
    CZavuPopupMenuBar* const bar = GetMenuBar();
    bar->nRowsPerPage = bar->GetCount() > 0 ? nVisibleBarHeight / std::max(1, bar->GetRowHeight()) : 0;
    const int last = GetLastFirstRow();
    // The thumb is as much of the bar as the page is of the list; its positions are the rows that can be first.
    const int page = std::max(1, bar->nRowsPerPage);
    SCROLLINFO info = {sizeof info, SIF_RANGE | SIF_PAGE, 0, last + page - 1, static_cast<UINT>(page), 0, 0};
    wndScrollBar.SetScrollInfo(&info);
    wndScrollBar.EnableScrollBar(last > 0 ? ESB_ENABLE_BOTH : ESB_DISABLE_BOTH);
    wndScrollBar.EnableWindow();
    ScrollToRow(bar->nFirstVisibleRow);
}

void CZavuPopupMenu::ScrollToRow(int row) {
    CZavuPopupMenuBar* const bar = GetMenuBar();
    row = std::clamp(row, 0, bScrolling ? GetLastFirstRow() : 0);
    if (row == bar->nFirstVisibleRow) {
        return;
    }
    if (CZavuToolbarMenuButton* const open = bar->GetDroppedDownMenu()) {
        open->OnCancelMode();
    }
    bar->nFirstVisibleRow = row;
    bar->AdjustLocations();
    if (wndScrollBar.m_hWnd) {
        wndScrollBar.SetScrollPos(row);
    }
    AdjustScrolling(FALSE);
}

void CZavuPopupMenu::FollowHighlight() {
    CZavuPopupMenuBar* const bar = GetMenuBar();
    // Twice: a scroll button that comes by the first step may cover the item again.
    for (int pass = 0; pass < 2 && bScrolling && bar->GetHighlightedButton(); ++pass) {
        const CRect& item = bar->GetHighlightedButton()->rect;
        const int rowHeight = std::max(1, bar->GetRowHeight());
        if (item.top < 0) {
            ScrollToRow(bar->nFirstVisibleRow - (rowHeight - 1 - item.top) / rowHeight);
        } else if (item.bottom > nVisibleBarHeight) {
            ScrollToRow(bar->nFirstVisibleRow + (item.bottom - nVisibleBarHeight + rowHeight - 1) / rowHeight);
        }
    }
}

void CZavuPopupMenu::ScrollByHovering() {
    if (CZavuToolbarButton* const item = GetMenuBar()->GetHighlightedButton()) {
        item->OnCancelMode();
    }
    if (nScrollDirection != 0 && (nScrollDirection < 0 ? rectScrollUp : rectScrollDown).PtInRect(CursorIn(*this))) {
        // The button may be a derived class's, whose bar has rows without buttons.
        GetMenuBar()->nFirstVisibleRow += nScrollDirection;
        GetMenuBar()->AdjustLocations();
        AdjustScrolling(FALSE);
        return;
    }
    KillTimer(kScrollTimer);
    nScrollDirection = 0;
    InvalidateRect(&rectScrollUp);
    InvalidateRect(&rectScrollDown);
    // The mouse may have gone to the other end at once, and rest there.
    StartScrolling(CursorIn(*this));
}

BOOL CZavuPopupMenu::OnMouseWheel(UINT, short delta, CPoint) {
    if (pActiveMenu == this && bScrolling) {
        ScrollToRow(GetMenuBar()->nFirstVisibleRow + m_wheel.TurnNotches(delta));
    }
    return TRUE;
}

void CZavuPopupMenu::OnVScroll(UINT code, UINT position, CScrollBar* source) {
    if (source != &wndScrollBar) {
        CMiniFrameWnd::OnVScroll(code, position, source);
        return;
    }
    const int row = GetMenuBar()->nFirstVisibleRow;
    const int page = std::max(1, GetMenuBar()->nRowsPerPage);
    ScrollToRow(ScrollSteps<>{row, 1, page, GetLastFirstRow(), static_cast<int>(position)}.After(code));
}

// ---- the mouse ----

BOOL CZavuPopupMenu::PreTranslateMessage(MSG* message) {
    if (wndToolTip.m_hWnd) {
        wndToolTip.RelayEvent(message);
    }
    // The bar may hold the mouse.
    if (message->message == WM_MOUSEMOVE && message->hwnd != m_hWnd && bScrolling) {
        const CPoint cursor = CursorIn(*this);
        if (rectScrollUp.PtInRect(cursor) || rectScrollDown.PtInRect(cursor)) {
            StartScrolling(cursor);
            return TRUE;
        }
    }
    return CMiniFrameWnd::PreTranslateMessage(message);
}

void CZavuPopupMenu::StartScrolling(CPoint point) {
    constexpr UINT kRowMilliseconds = 80;
    if (nScrollDirection != 0) {
        return;
    }
    nScrollDirection = rectScrollUp.PtInRect(point) ? -1 : rectScrollDown.PtInRect(point) ? 1 : 0;
    if (nScrollDirection != 0) {
        InvalidateRect(nScrollDirection < 0 ? &rectScrollUp : &rectScrollDown);
        SetTimer(kScrollTimer, kRowMilliseconds);
    }
}

void CZavuPopupMenu::OnMouseMove(UINT keys, CPoint point) {
    if (!bTearOffTracking) {
        CMiniFrameWnd::OnMouseMove(keys, point);
        StartScrolling(point);
    } else if (!rectTearOff.PtInRect(point)) {
        EndTearOffPress();
        TearOff(point);
    }
}

void CZavuPopupMenu::OnLButtonDown(UINT keys, CPoint point) {
    if (CZavuToolBar::bCustomizeMode || !rectTearOff.PtInRect(point)) {
        CMiniFrameWnd::OnLButtonDown(keys, point);
        return;
    }
    SetTearOffHot(TRUE);
    bTearOffTracking = TRUE;
    m_press.Begin(*this);
}

void CZavuPopupMenu::EndTearOffPress() {
    m_press.End();
    if (std::exchange(bTearOffTracking, FALSE)) {
        SetTearOffHot(FALSE);
    }
}

void CZavuPopupMenu::OnLButtonUp(UINT keys, CPoint point) {
    EndTearOffPress();
    CMiniFrameWnd::OnLButtonUp(keys, point);
}

void CZavuPopupMenu::OnCancelMode() {
    EndTearOffPress();
    CMiniFrameWnd::OnCancelMode();
}

BOOL CZavuPopupMenu::OnSetCursor(CWnd* window, UINT hitCode, UINT message) {
    if (!rectTearOff.PtInRect(CursorIn(*this))) {
        return CMiniFrameWnd::OnSetCursor(window, hitCode, message);
    }
    ::SetCursor(GlobalData().hcurSizeAll);
    return TRUE;
}

// ---- tearing off ----

void CZavuPopupMenu::ShowTearOffTip() {
    constexpr UINT_PTR kTool = 1;
    if (wndToolTip.m_hWnd) {
        wndToolTip.SetToolRect(this, kTool, &rectTearOff);
        return;
    }
    wndToolTip.Create(this, TTS_ALWAYSTIP);
    wndToolTip.Activate(TRUE);
    wndToolTip.SetMaxTipWidth(GlobalData().nMaxToolTipWidth);
    wndToolTip.AddTool(this, LibraryString(IDS_ZAVU_TEAR_OFF_TIP), &rectTearOff, kTool);
}

void CZavuPopupMenu::SetTearOffHot(BOOL hot) {
    bTearOffHot = hot;
    RedrawWindow(&rectTearOff);
}

BOOL CZavuPopupMenu::OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result) {
    const NMHDR& header = *reinterpret_cast<const NMHDR*>(lParam);
    const auto code = static_cast<UINT>(header.code);
    if (header.hwndFrom == wndToolTip.m_hWnd &&
        (code == static_cast<UINT>(TTN_SHOW) || code == static_cast<UINT>(TTN_POP))) {
        SetTearOffHot(code == static_cast<UINT>(TTN_SHOW) || bTearOffTracking);
    }
    return CMiniFrameWnd::OnNotify(wParam, lParam, result);
}

CZavuToolBar* CZavuPopupMenu::CreateTearOffBar(CWnd* frame, UINT id, LPCTSTR name) {
    auto bar = std::make_unique<CZavuToolBar>();
    // Named with its class, or compilers reckon with a menu bar here and warn of what that would do.
    if (!hMenu || !bar->CZavuToolBar::Create(frame, CZavuToolBar::kDefaultStyle, id)) {
        return nullptr;
    }
    bar->SetWindowText(name);
    const int count = ::GetMenuItemCount(hMenu);
    for (int position = 0; position < count; ++position) {
        if (const CZavuMenuItem item(hMenu, position); item.command != 0) {
            AddToTornOffBar(*bar, item);
        } else if (position != count - 1) {
            bar->InsertSeparator();
        }
    }
    bar->SetBarStyle(bar->GetBarStyle() | CBRS_TOOLTIPS | CBRS_FLYBY | CBRS_SIZE_DYNAMIC);
    bar->EnableDocking(CBRS_ALIGN_ANY);
    if (pParentBtn && pParentBtn->bPaletteMode) {
        bar->CalcDynamicLayout((count / std::max(1, pParentBtn->nPaletteRows) + 1) * bar->GetColumnWidth(), 0);
    }
    return bar.release();
}

CZavuToolBar* CZavuPopupMenu::FindOrMakeTearOffBar(CWnd* frame, bool& isNew) {
    CZavuMenuSite& site = dynamic_cast<CZavuMenuSite&>(*frame);
    CZavuBaseControlBar* const existing = site.GetControlBar(pParentBtn->nTearOffId);
    isNew = !existing;
    if (existing) {
        return dynamic_cast<CZavuToolBar*>(existing);
    }
    CZavuToolBar* const bar = CreateTearOffBar(frame, pParentBtn->nTearOffId, WithoutMnemonics(pParentBtn->strText));
    if (bar) {
        site.AddTearOffToolbar(bar);
    }
    return bar;
}

BOOL CZavuPopupMenu::TearOff(CPoint point) {
    CFrameWnd* const frame = TopLevelFrameOf(this);
    auto* const site = dynamic_cast<CZavuMenuSite*>(frame);
    bool isNew = false;
    CZavuToolBar* const bar =
        site && pParentBtn && pParentBtn->IsTearOffMenu() ? FindOrMakeTearOffBar(frame, isNew) : nullptr;
    if (!bar) {
        return FALSE;
    }
    if (!site->OnTearOffMenu(this, bar)) {
        if (isNew) {
            site->RemoveTearOffToolbar(bar);
            delete bar;
        } else {
            bar->ShowControlBar(FALSE, FALSE, FALSE);
        }
        return FALSE;
    }
    ClientToScreen(&point);
    bar->OnUpdateCmdUI(frame, TRUE);
    if (!isNew) {
        bar->ShowControlBar(TRUE, FALSE, TRUE);
    }
    bar->FloatControlBar(CRect(point, bar->CalcSize(FALSE)), kDockByShow);
    bar->RecalcLayout();
    frame->RecalcLayout();
    CZavuMiniFrameWnd* const floating = bar->GetParentMiniFrame();
    if (!floating) {
        return FALSE;
    }
    floating->SetWindowPos(nullptr, point.x, point.y, 0, 0, kMoveOnly);
    return floating->StartTearOff(this, isNew);
}

// ---- sizing ----

LRESULT CZavuPopupMenu::OnNcHitTest(CPoint screen) {
    CPoint point = screen;
    ScreenToClient(&point);
    if (!rectResizeBar.PtInRect(point)) {
        return CMiniFrameWnd::OnNcHitTest(screen);
    }
    if (sizeMinResize.cx < 1) {
        return bResizeBarOnTop ? HTTOP : HTBOTTOM;
    }
    if (point.x < rectResizeBar.right - rectResizeBar.Height()) {
        return HTCLIENT;
    }
    return IsMirrored() ? (bResizeBarOnTop ? HTTOPLEFT : HTBOTTOMLEFT) : (bResizeBarOnTop ? HTTOPRIGHT : HTBOTTOMRIGHT);
}

void CZavuPopupMenu::OnNcLButtonDown(UINT hitCode, CPoint screen) {
    const bool isAtTop = hitCode == HTTOP || hitCode == HTTOPLEFT || hitCode == HTTOPRIGHT;
    const bool isAtBottom = hitCode == HTBOTTOM || hitCode == HTBOTTOMLEFT || hitCode == HTBOTTOMRIGHT;
    if (!rectResizeBar.IsRectEmpty() && (bResizeBarOnTop ? isAtTop : isAtBottom)) {
        TrackResize();
    } else {
        CMiniFrameWnd::OnNcLButtonDown(hitCode, screen);
    }
}

BOOL CZavuPopupMenu::TrackResize() {
    RedrawWindow(nullptr, nullptr, RDW_UPDATENOW | RDW_ALLCHILDREN);
    if (::GetCapture()) {
        return FALSE;
    }
    const CZavuWeakPtr alive(this);
    const CSize startSize = sizeFinal - CSize(0, rectResizeBar.Height() + rectTearOff.Height());
    const int bottom = ptLocation.y + sizeFinal.cy;
    const DWORD pressed = ::GetMessagePos();
    const CPoint start(GET_X_LPARAM(pressed), GET_Y_LPARAM(pressed));
    const int shadow = std::exchange(nShadowDepth, 0);
    bSizing = GetMenuBar()->bKeepSize = TRUE;
    sizeUser = startSize;
    if (pShadowWnd) {
        pShadowWnd->ShowWindow(SW_HIDE);
    }
    m_press.Begin(*this);
    bool isReleased = false;
    const windows::LoopScope loop;
    for (MSG message; alive && m_press && !isReleased;) {
        if (!::GetMessage(&message, nullptr, 0, 0)) {
            ::PostQuitMessage(static_cast<int>(message.wParam));
            break;
        }
        isReleased = message.message == WM_LBUTTONUP;
        if (message.message == WM_MOUSEMOVE && alive) {
            SizeBy(CPoint(message.pt) - start, startSize, bottom);
        } else if (!isReleased) {
            ::DispatchMessage(&message);
        }
    }
    if (!alive) {
        return FALSE;
    }
    if (!isReleased) {
        SizeBy(CSize(), startSize, bottom);  // called off
    }
    m_press.End();
    nShadowDepth = shadow;
    bSizing = FALSE;
    RecalcLayout();
    GetMenuBar()->bKeepSize = FALSE;
    ValidateShadow(FALSE);
    if (pShadowWnd) {
        pShadowWnd->Reposition();
    }
    return isReleased;
}

/// The mouse has gone this far since the popup had that size and that lower edge.
void CZavuPopupMenu::SizeBy(CSize distance, CSize startSize, int bottom) {
    CSize size =
        startSize + CSize(IsMirrored() ? -distance.cx : distance.cx, bResizeBarOnTop ? -distance.cy : distance.cy);
    size.cx = sizeMinResize.cx < 1 ? startSize.cx : std::max(size.cx, sizeMinResize.cx);
    size.cy = std::max(size.cy, sizeMinResize.cy);
    if (size == sizeUser) {
        return;
    }
    sizeUser = size;
    bUserSized = TRUE;
    if (bResizeBarOnTop) {
        ptLocation.y = bottom - size.cy - rectResizeBar.Height() - rectTearOff.Height();
    }
    RecalcLayout();
    RelayoutItems();
}
