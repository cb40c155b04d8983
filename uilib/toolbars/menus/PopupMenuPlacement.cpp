// How large a popup menu is, and where on the screen it fits.

#include <algorithm>

#include "platform/windows/input/Pointer.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/PopupOwner.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

int TearOffHeight() {
    return GlobalData().Scale(10);
}

int ResizeBarHeight(CSize minimum) {
    return GlobalData().Scale(minimum.cx < 1 ? 9 : 12);
}

CRect WindowRectOf(const CWnd& window) {
    CRect rect;
    window.GetWindowRect(&rect);
    return rect;
}

}  // namespace

/// Works out the size, then the place. `m_x` is the popup's leading edge: the right one if it reads from right to left.
class CZavuPopupMenu::Placement {
public:
    explicit Placement(CZavuPopupMenu& popup)
        : m_popup(popup),
          m_bar(*popup.GetMenuBar()),
          m_pParent(popup.GetParentPopupMenu()),
          m_pMenuBar(dynamic_cast<CZavuMenuBar*>(popup.GetParentToolBar())),
          m_pOpenerWnd(popup.GetParentButtonRect(&m_opener)),
          m_work(CZavuGlobalUtils::GetWorkArea(popup.ptLocation)),
          m_border(popup.GetBorderSize()),
          m_bMirrored(popup.IsMirrored()),
          m_x(popup.ptLocation.x),
          m_y(popup.ptLocation.y) {
        if (m_pOpenerWnd) {
            m_pOpenerWnd->ClientToScreen(&m_opener);
        }
    }

    void Run() {
        m_x = std::clamp(m_x, m_work.left, m_work.right);
        if (!m_popup.pParentBtn) {
            m_y = std::clamp(m_y, m_work.top, m_work.bottom);
        }
        Measure();
        FollowFloatingMenuBar();
        JoinParent();
        if (m_bMirrored ? m_x - m_size.cx < m_work.left : !m_popup.bRightAlign && m_x + m_size.cx > m_work.right) {
            TurnSideways();
        }
        if (m_y + m_size.cy > m_work.bottom || m_popup.cutSide == CutSide::Above) {
            TurnUpwards();
        }
        if (m_y < m_work.top) {
            ComeDown();
        }
        if (m_popup.bListMode && m_popup.bScrolling && !IsUserSized()) {
            m_size.cx += ::GetSystemMetrics(SM_CXVSCROLL);
            m_x = m_bMirrored ? m_x : std::max(m_work.left, std::min(m_x, m_work.right - m_size.cx));
        }
        m_popup.sizeFinal = m_size;
        PlaceBars();
    }

private:
    bool IsUserSized() const { return m_popup.bUserSized || m_popup.bSizing; }
    bool HasTearOffBar() const {
        return m_popup.pParentBtn && m_popup.pParentBtn->IsTearOffMenu() && !CZavuToolBar::bCustomizeMode &&
               !m_popup.pCustomizePage;
    }
    int GetResizeBarHeight() const { return m_popup.bResizable ? ResizeBarHeight(m_popup.sizeMinResize) : 0; }
    bool IsOnHorizontalMenuBar() const { return m_pMenuBar && m_pMenuBar->IsHorizontal(); }
    /// The leading edge at which the popup lies before something, as it is read.
    int Before(const CRect& other) const { return m_bMirrored ? other.right + m_size.cx : other.left - m_size.cx; }

    void Measure() {
        CSize items = m_bar.CalcSize(TRUE) + CSize(2 * m_border, 2 * m_border);
        const bool isLogoAtSide = m_popup.logoLocation == logoLeft || m_popup.logoLocation == logoRight;
        (isLogoAtSide ? items.cx : items.cy) += m_popup.nLogoSize;
        m_size = items;
        if (IsUserSized()) {
            CSize& wanted = m_popup.sizeUser;
            if (m_popup.bSizing) {
                wanted.cx = std::min(wanted.cx, (m_bMirrored ? m_x - m_work.left : m_work.right - m_x) - 2 * m_border);
                wanted.cy = std::min(wanted.cy, m_work.bottom - m_y - 2 * m_border - GetResizeBarHeight());
            }
            m_size = wanted;
        }
        if (m_popup.pCustomizePage) {
            CRect frame;
            m_popup.CalcWindowRect(&frame);
            m_size += frame.Size();
        } else if (HasTearOffBar()) {
            m_size.cy += TearOffHeight();
        }
        if (m_popup.nMaxHeight != -1 && m_size.cy > m_popup.nMaxHeight && !IsUserSized()) {
            const int rowHeight = std::max(1, m_bar.GetRowHeight());
            const int rows = std::max(1, (m_popup.nMaxHeight - 2 * m_border) / rowHeight);
            m_size.cy = rows * rowHeight + 2 + 2 * m_border;
        }
        m_popup.bScrolling = m_popup.bScrolling || (m_size.cy < items.cy && m_bar.GetCount() > 0);
        m_size.cy += GetResizeBarHeight();
    }

    void FollowFloatingMenuBar() {
        const int direction = m_pMenuBar ? m_pMenuBar->GetPopupDirection(m_popup.pParentBtn) : -1;
        if (direction == dropAbove) {
            m_y = m_opener.top - m_size.cy;
        } else if (direction == dropRight || direction == dropLeft) {
            m_y = m_opener.top;
            m_x = direction == dropLeft ? Before(m_opener) : m_bMirrored ? m_opener.left : m_opener.right;
        } else {
            return;
        }
        m_popup.dropDirection = direction;
        KeepLeadingEdgeInside();
    }

    /// Some looks draw the menu that adds and removes buttons in one piece with the item that opens it.
    void JoinParent() {
        if (!m_pParent || !m_popup.pParentBtn || !m_popup.pParentBtn->bQuickCustomizeItem ||
            !CZavuVisualManager::GetInstance()->GetPopupMenuCustomFrame()) {
            return;
        }
        m_pParent->Invalidate();
        if (m_pParent->bQuickCustomize && !m_popup.bQuickCustomize) {
            m_bJoined = true;
            m_y = m_opener.top;
            const int before = Before(m_opener);
            const bool fitsBefore = m_bMirrored ? before <= m_work.right : before >= m_work.left;
            m_x = fitsBefore ? before : m_bMirrored ? m_opener.left : m_opener.right;
            m_popup.dropDirection = fitsBefore ? dropLeft : dropRight;
        }
    }

    void TurnSideways() {
        if (m_pParent) {
            const CZavuPopupOwner* const element = m_popup.pParentRibbonElement;
            m_x = Before(element && !element->IsMenuMode() ? m_opener : WindowRectOf(*m_pParent));
            m_popup.dropDirection = m_bMirrored ? dropRight : dropLeft;
        } else if (m_pMenuBar && !m_pMenuBar->IsHorizontal()) {
            m_x = m_bMirrored ? Before(m_opener) : std::min(Before(m_opener), m_work.right - m_size.cx - 1);
            m_popup.dropDirection = dropLeft;
        } else {
            m_x = m_bMirrored ? m_work.left + 1 + m_size.cx : m_work.right - m_size.cx - 1;
            m_popup.dropDirection = dropNone;
        }
        KeepLeadingEdgeInside();
        const int animation = GetEffectiveAnimation();
        if (animation == animUnfold || animation == animFade) {
            m_popup.bAnimFromLeft = FALSE;
            m_popup.bAnimFromTop = m_popup.bAnimFromTop && animation != animFade;
        }
    }

    void KeepLeadingEdgeInside() {
        if (m_bMirrored ? m_x > m_work.right : m_x < m_work.left) {
            m_x = m_bMirrored ? m_work.right : m_work.left;
            m_popup.dropDirection = dropNone;
        }
    }

    void TurnUpwards() {
        m_popup.bResizeBarOnTop = m_popup.bResizable;
        m_popup.bAnimFromTop = FALSE;
        if (m_bJoined) {
            m_y = m_opener.bottom - m_size.cy - 1;
        } else if (!m_pOpenerWnd || m_popup.dropDirection == dropRight || m_popup.dropDirection == dropLeft) {
            m_y -= m_size.cy - (m_pParent ? m_bar.GetRowHeight() + 2 * m_border : 0);
        } else if (m_opener.top - m_size.cy >= m_work.top) {
            m_y = m_opener.top - m_size.cy;
            m_popup.dropDirection = IsOnHorizontalMenuBar() ? dropAbove : dropNone;
        } else {
            CutToLargerSide();
        }
        if (m_y < m_work.top) {
            m_y = m_work.top;
            m_popup.dropDirection = dropNone;
        }
        CutAtBottom();
    }

    /// It fits neither below its opener nor above.
    void CutToLargerSide() {
        const CZavuToolBar* const toolbar = m_popup.GetParentToolBar();
        const bool mayFlip = m_popup.cutSide == CutSide::None || (toolbar && toolbar->IsHorizontal() && !m_pParent);
        if (mayFlip) {
            const bool hasMoreRoomAbove = m_work.bottom - m_opener.top < m_opener.top - m_work.top;
            m_popup.cutSide = hasMoreRoomAbove ? CutSide::Above : CutSide::Below;
        }
        if (m_popup.cutSide == CutSide::Above) {
            m_y = m_work.top;
            m_size.cy = m_opener.top - m_work.top;
            m_popup.dropDirection = dropNone;
        } else {
            m_popup.bAnimFromTop = TRUE;
            m_popup.bResizeBarOnTop = FALSE;
        }
        m_popup.bScrolling = TRUE;
    }

    void CutAtBottom() {
        if (m_y + m_size.cy > m_work.bottom) {
            m_size.cy = m_work.bottom - m_y;
            m_popup.bScrolling = TRUE;
        }
    }

    void ComeDown() {
        m_y = m_work.top;
        if (m_popup.pParentBtn && m_pOpenerWnd && !m_pParent) {
            m_y = std::max(m_opener.bottom, m_work.top);
            m_popup.dropDirection = IsOnHorizontalMenuBar() ? dropBelow : dropNone;
        }
        if (m_y + m_size.cy > m_work.bottom) {
            m_y = m_work.top;
            m_popup.dropDirection = dropNone;
            CutAtBottom();
        }
    }

    void PlaceBars() const {
        CRect inside(CPoint(), m_size);
        inside.DeflateRect(m_border, m_border);
        m_popup.rectResizeBar.SetRectEmpty();
        if (const int height = GetResizeBarHeight()) {
            const int top =
                m_popup.bResizeBarOnTop ? std::exchange(inside.top, inside.top + height) : inside.bottom - height;
            m_popup.rectResizeBar.SetRect(inside.left, top, inside.right, top + height);
        }
        inside.bottom = inside.top + TearOffHeight();
        m_popup.rectTearOff = HasTearOffBar() ? inside : CRect();
    }

    CZavuPopupMenu& m_popup;
    CZavuPopupMenuBar& m_bar;
    CZavuPopupMenu* const m_pParent;
    const CZavuMenuBar* const m_pMenuBar;  ///< of its opener
    CRect m_opener;                        ///< on the screen
    CWnd* const m_pOpenerWnd;
    const CRect m_work;
    const int m_border;
    const bool m_bMirrored;
    LONG& m_x;
    LONG& m_y;
    CSize m_size;
    bool m_bJoined = false;
};

void CZavuPopupMenu::RecalcLayout(BOOL) {
    if (!HasBar() || GetMenuBar()->bNoLayoutOnSize) {
        return;
    }
    Placement(*this).Run();
    if (!rectTearOff.IsRectEmpty()) {
        ShowTearOffTip();
    }
    const CRect former = WindowRectOf(*this);
    const CSize size = sizeFinal + CSize(GetDrawnShadowDepth(), GetDrawnShadowDepth());
    const bool keepsPlace = pCustomizePage && IsWindowVisible();
    SetWindowPos(nullptr, ptLocation.x - (IsMirrored() ? size.cx : 0), ptLocation.y, size.cx, size.cy,
                 SWP_NOZORDER | SWP_NOACTIVATE | (keepsPlace ? SWP_NOMOVE : 0));
    if (size == former.Size()) {
        AdjustScrolling(TRUE);
        GetMenuBar()->AdjustLocations();
    }
    if (IsWindowVisible()) {
        if (WindowRectOf(*this) != former) {
            UpdateShadow();
        }
        RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ALLCHILDREN);
    }
    // The opener looks pressed from now on, also in what the shadow will cover of it.
    if (CWnd* const holder =
            pParentBtn && GetDrawnShadowDepth() > 0 && !IsWindowVisible() ? pParentBtn->pParentWnd : nullptr) {
        holder->RedrawWindow(&pParentBtn->rect);
    }
}

void CZavuPopupMenu::MoveTo(CPoint corner) {
    ptOrigin = ptLocation = corner;
    RecalcLayout();
    if (CZavuToolbarMenuButton* const open = GetMenuBar()->GetDroppedDownMenu()) {
        open->OnMove();
    }
}

void CZavuPopupMenu::RelayoutItems() {
    if (!HasBar()) {
        return;
    }
    const CZavuScopedValue sizing(bSizing, TRUE);
    const CZavuScopedValue keepSize(GetMenuBar()->bKeepSize, TRUE);
    GetMenuBar()->AdjustLocations();
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ALLCHILDREN | RDW_UPDATENOW | RDW_FRAME);
    ValidateShadow(FALSE);
}

int CZavuPopupMenu::GetBorderSize() const {
    return CZavuVisualManager::GetInstance()->GetPopupMenuBorderSize();
}

void CZavuPopupMenu::SetMenuLogo(int size, int location, BOOL gutterThroughLogo) {
    nLogoSize = size;
    logoLocation = location;
    bGutterThroughLogo = gutterThroughLogo && (location == logoTop || location == logoBottom);
    GetMenuBar()->bGutterThroughLogo = bGutterThroughLogo;
    RecalcLayout();
}

void CZavuPopupMenu::EnableResize(CSize minimum) {
    bResizable = minimum != CSize(0, 0);
    sizeMinResize = minimum + CSize(0, bResizable ? ResizeBarHeight(minimum) : 0);
}

void CZavuPopupMenu::EnableVertResize(int minimumHeight) {
    bResizable = minimumHeight > 0;
    sizeMinResize = CSize(0, minimumHeight);
}

// ---- the parts of the window ----

CRect CZavuPopupMenu::GetInnerRect() const {
    CRect inside;
    GetClientRect(&inside);
    inside.DeflateRect(0, 0, GetDrawnShadowDepth(), GetDrawnShadowDepth());
    inside.DeflateRect(GetBorderSize(), GetBorderSize());
    inside.DeflateRect(0, bResizeBarOnTop ? rectResizeBar.Height() : 0, 0,
                       bResizeBarOnTop ? 0 : rectResizeBar.Height());
    return inside;
}

/// The strip of that thickness along the logo's side.
CRect CZavuPopupMenu::GetLogoRect(CRect inside, int size) const {
    switch (logoLocation) {
        case logoLeft:
            inside.right = inside.left + size;
            break;
        case logoRight:
            inside.left = inside.right - size;
            break;
        case logoTop:
            inside.bottom = inside.top + size;
            break;
        default:
            inside.top = inside.bottom - size;
    }
    return inside;
}

/// What the items share with their scroll buttons or scroll bar.
CRect CZavuPopupMenu::GetItemsRect() const {
    CRect items = GetInnerRect();
    items.DeflateRect(logoLocation == logoLeft ? nLogoSize : 0, logoLocation == logoTop ? nLogoSize : 0,
                      logoLocation == logoRight ? nLogoSize : 0, logoLocation == logoBottom ? nLogoSize : 0);
    items.top += rectTearOff.Height();
    return items;
}

int CZavuPopupMenu::HitTestScreenPoint(POINT screen) const {
    CRect client;
    GetClientRect(&client);
    CRect onScreen = client;
    ClientToScreen(&onScreen);
    if (!onScreen.PtInRect(screen)) {
        return hitOutside;
    }
    CPoint point = screen;
    ScreenToClient(&point);
    if (point.x > client.right - nShadowDepth) {
        return hitRightShadow;
    }
    if (point.y > client.bottom - nShadowDepth) {
        return hitBottomShadow;
    }
    if (GetLogoRect(GetInnerRect(), nLogoSize).PtInRect(point)) {
        return hitLogo;
    }
    return rectTearOff.PtInRect(point) ? hitTearOff : hitMenu;
}

void CZavuPopupMenu::OnSize(UINT kind, int width, int height) {
    // Not the frame's handler: that would lay the popup out, and its size is the result of that.
    CWnd::OnSize(kind, width, height);
    if (!HasBar() || GetMenuBar()->bNoLayoutOnSize) {
        return;
    }
    if (CZavuToolbarMenuButton* const open = bSizing ? GetMenuBar()->GetDroppedDownMenu() : nullptr) {
        open->OnCancelMode();
    }
    AdjustScrolling(TRUE);
    AdjustScrollBar();
    Invalidate();
}

void CZavuPopupMenu::OnShowWindow(BOOL show, UINT reason) {
    CMiniFrameWnd::OnShowWindow(show, reason);
    if (!show) {
        bFrameDrawn = FALSE;
    }
}

void CZavuPopupMenu::OnWindowPosChanged(WINDOWPOS* position) {
    CMiniFrameWnd::OnWindowPosChanged(position);
    const bool isShown = (position->flags & SWP_SHOWWINDOW) != 0;
    if (isShown && !GetParentPopupMenu() && !CZavuToolBar::bCustomizeMode && !IsRibbonMiniToolbar()) {
        ::KeepPointer(m_hWnd);
    }
    const CRect window = WindowRectOf(*this);
    const CPoint corner(IsMirrored() ? window.right : window.left, window.top);
    if (corner != ptLocation && IsWindowVisible() && !bSizing) {
        // The program has moved it, and there it stays.
        ptOrigin = ptLocation = corner;
        UpdateShadow();
    }
    if (!pShadowWnd || bSizing) {
        return;
    }
    const bool stays = (position->flags & SWP_NOMOVE) && (position->flags & SWP_NOSIZE);
    if (position->flags & SWP_HIDEWINDOW) {
        pShadowWnd->ShowWindow(SW_HIDE);
    } else if (isShown || (IsWindowVisible() && !stays)) {
        pShadowWnd->Reposition();
    }
}
