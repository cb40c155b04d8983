/*
 * Drops a menu from a button and reports the choice to the parent as a click. Mouse, keyboard and
 * screen readers all end in ShowDropMenu, which does not return until the menu is closed and the
 * parent has been told. Each press first settles whether it belongs to the menu or is a plain
 * click, and the release goes by that. The button may be destroyed while the menu is open or while
 * the parent handles the click, so nothing of it is touched afterwards without a check.
 */
#include "uilib/controls/buttons/MenuButton.h"

#include "platform/app/core/Handlers.h"
#include "platform/controls/dialogs/Dialog.h"
#include "platform/windows/input/MousePress.h"
#include "platform/windows/menus/ClosingPress.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNAMIC(CZavuMenuButton, CZavuButton)

BEGIN_MESSAGE_MAP(CZavuMenuButton, CZavuButton)
ON_WM_GETDLGCODE()
ON_WM_KEYDOWN()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONUP()
ON_WM_LBUTTONDBLCLK()
ON_WM_KILLFOCUS()
END_MESSAGE_MAP()

void CZavuMenuButton::ShowDropMenu() {
    // The second condition stops a nested call while the menu is up or the parent is still
    // handling the choice.
    if (!m_hDropMenu || m_bMenuOpen) {
        return;
    }
    CRect place;
    GetWindowRect(&place);
    const bool isMirrored = (GetExStyle() & WS_EX_LAYOUTRTL) != 0;
    // The menu hangs from the lower left corner, or opens at the upper right one when it goes to
    // the right. Comparing with != swaps the side in a mirrored window.
    const CPoint anchor((m_bMenuToRight != FALSE) != isMirrored ? place.right : place.left,
                        m_bMenuToRight ? place.top : place.bottom);
    if (m_bKeepPressed) {
        m_bPushed = m_bHighlighted = TRUE;
    }
    m_bMenuOpen = true;
    Invalidate();

    // TrackPopupMenu runs a message loop of its own, in which the button can be destroyed. From
    // then on members may be read only after this pointer has been asked.
    const CZavuWeakPtr alive(this);
    const UINT flags = TPM_RETURNCMD | TPM_NONOTIFY | (isMirrored ? TPM_RIGHTALIGN : TPM_LEFTALIGN);
    const int command = ::TrackPopupMenu(m_hDropMenu, flags, anchor.x, anchor.y, 0, m_hWnd, nullptr);
    if (!alive) {
        return;
    }
    // Stored before the parent is told, because its handler reads the choice from here.
    // TPM_RETURNCMD gives 0 when nothing was chosen, and then no click is sent.
    m_nChosenCommand = command;
    if (command == 0) {
        CRect opener = GetOpener();
        ClientToScreen(&opener);
        ForgetClosingPress(opener);
    } else {
        ::SendMessage(::GetParent(m_hWnd), WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(), BN_CLICKED),
                      reinterpret_cast<LPARAM>(m_hWnd));
    }
    // The parent's handler may have destroyed the button as well.
    if (!alive) {
        return;
    }
    m_bPushed = m_bHighlighted = FALSE;
    m_bMenuOpen = false;
    RedrawWindow();
    LetGoOfMouse();
}

/// The part of the button that opens the menu.
CRect CZavuMenuButton::GetOpener() const {
    CRect opener;
    GetClientRect(&opener);
    // In a split button 100 wide with an arrow part of 26, only 74 to 100 opens the menu.
    if (m_bSplitButton) {
        opener.left = opener.right - ArrowWidth();
    }
    return opener;
}

void CZavuMenuButton::LetGoOfMouse() {
    // Capture held by another window is left alone.
    if (GetCapture() == this) {
        ::ReleaseCapture();
    }
}

// ---- keyboard ----

BOOL CZavuMenuButton::PreTranslateMessage(MSG* message) {
    const bool isOwnKey = message->message == WM_KEYDOWN && message->hwnd == m_hWnd;
    // Caught before the dialog sees it, since Return would otherwise press the default button.
    // While a popup menu of the library is active the key is not taken.
    if (isOwnKey && message->wParam == VK_RETURN && !CZavuPopupMenus::GetActiveMenu()) {
        m_bMenuClick = true;
        ShowDropMenu();
        return TRUE;
    }
    return CZavuButton::PreTranslateMessage(message);
}

/// A dialog would take Down for going to the next control.
UINT CZavuMenuButton::OnGetDlgCode() {
    // WM_GETDLGCODE carries the key message in its lParam, or null when the question is a general
    // one. Only Down is claimed, so the other arrows still move between controls.
    const auto* const key = reinterpret_cast<const MSG*>(GetCurrentMessage()->lParam);
    const bool isDown = key && key->message == WM_KEYDOWN && key->wParam == VK_DOWN;
    return CZavuButton::OnGetDlgCode() | (isDown ? DLGC_WANTARROWS : 0);
}

void CZavuMenuButton::OnKeyDown(UINT key, UINT, UINT) {
    if (key == VK_SPACE || key == VK_DOWN) {
        m_bMenuClick = true;
        ShowDropMenu();
    } else {
        Default();
    }
}

void CZavuMenuButton::OnKillFocus(CWnd* next) {
    // A button held down by its open menu must keep its pressed look when the focus goes, so the
    // base class is passed over.
    if (!IsHeldByMenu()) {
        CZavuButton::OnKillFocus(next);
        return;
    }
    m_bArmed = FALSE;
    Default();
    LetGoOfMouse();
}

// ---- mouse ----

void CZavuMenuButton::OnLButtonDown(UINT keys, CPoint point) {
    if (m_bMenuOpen) {
        Default();
        return;
    }
    // Settled once per press; OnLButtonUp relies on it even if the mouse has moved to the other
    // part by then.
    m_bMenuClick = GetOpener().PtInRect(point) != FALSE;
    if (!m_bMenuClick) {
        // A choice from an earlier menu would otherwise make this plain click look like a command.
        m_nChosenCommand = 0;
        CZavuButton::OnLButtonDown(keys, point);
        return;
    }
    if (windows::FocusByPress(*this, *this)) {
        ShowDropMenu();
    }
}

void CZavuMenuButton::OnLButtonUp(UINT keys, CPoint point) {
    if (IsHeldByMenu()) {
        m_bArmed = FALSE;
        Default();
        LetGoOfMouse();
    } else if (!m_bMenuClick) {
        CZavuButton::OnLButtonUp(keys, point);
    }
}

/// Two quick clicks are two clicks.
void CZavuMenuButton::OnLButtonDblClk(UINT keys, CPoint point) {
    // On the opener the second click is handled as another press, so it can open the menu again.
    if (m_bMenuOpen || GetOpener().PtInRect(point)) {
        OnLButtonDown(keys, point);
        return;
    }
    m_bMenuClick = false;
    m_nChosenCommand = 0;
    CZavuButton::OnLButtonDblClk(keys, point);
}

// ---- screen readers ----

HRESULT CZavuMenuButton::get_accRole(VARIANT child, VARIANT* role) {
    const HRESULT result = CZavuButton::get_accRole(child, role);
    if (result == S_OK && !m_bSplitButton) {
        role->lVal = ROLE_SYSTEM_BUTTONMENU;
    }
    return result;
}

HRESULT CZavuMenuButton::accDoDefaultAction(VARIANT child) {
    if (!m_bSplitButton) {
        // Posted and not called, because the menu would keep the caller waiting until it closes.
        // OnKeyDown opens the menu for the space key.
        return IsWindowEnabled() && PostMessage(WM_KEYDOWN, VK_SPACE) ? S_OK : S_FALSE;
    }
    m_nChosenCommand = 0;
    m_bMenuClick = false;
    return CZavuButton::accDoDefaultAction(child);
}

// ---- picture ----

int CZavuMenuButton::ArrowWidth() {
    return CZavuMenuImages::Size().cx + GlobalData().ScaleRounded(10);
}

CSize CZavuMenuButton::SizeToContent(BOOL calculateOnly) {
    // The base class only calculates, so the window is resized once, with the room for the arrow
    // included.
    const CSize size = CZavuButton::SizeToContent(TRUE) + CSize(CZavuMenuImages::Size().cx, 0);
    if (!calculateOnly) {
        SetWindowPos(nullptr, 0, 0, size.cx, size.cy, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    }
    return size;
}

void CZavuMenuButton::OnDraw(CDC* dc, const CRect& rect, UINT itemState) {
    CRect content = rect;
    CRect arrow = rect;
    // One assignment cuts both: with a width of 100 and an arrow part of 26 the content ends at 74
    // and the arrow starts there.
    arrow.left = content.right -= ArrowWidth();
    const CZavuGlobalData& colors = GlobalData();
    const bool isByLook = IsDrawnByLook();
    dc->SetTextColor(isByLook && m_clrText != CLR_NONE ? m_clrText : colors.clrBtnText);
    CZavuButton::OnDraw(dc, content, itemState);

    // The arrow is as dark or as light as the text beside it.
    const COLORREF text = dc->GetTextColor();
    CZavuMenuImages::DrawCentered(
        dc, m_bMenuToRight ? CZavuMenuImages::kLargeArrowRight : CZavuMenuImages::kLargeArrowDown, arrow,
        itemState & ODS_DISABLED ? CZavuMenuImages::kGray : CZavuMenuImages::GetSetForBackground(text, FALSE));
    if (!m_bSplitButton) {
        return;
    }
    const int inset = GlobalData().Scale(2);
    // Two pixels wide, so the frame drawn in it comes out as a dark line next to a light one.
    CRect line(arrow.left, arrow.top + inset, arrow.left + 2, arrow.bottom - inset);
    // Moves along with the text and picture when the button is pressed without a theme.
    if (m_bPushed && m_bHighlighted && (m_bNoTheme || !CZavuVisualManager::GetInstance()->IsWinXPThemeInUse())) {
        line.OffsetRect(m_sizePushOffset);
    }
    dc->Draw3dRect(&line, isByLook ? colors.clrBarDkShadow : colors.clrBtnDkShadow,
                   isByLook ? colors.clrBarHilite : colors.clrBtnHilite);
}
