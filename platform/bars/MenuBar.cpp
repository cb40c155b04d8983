/*
 * Shows a menu as a row of buttons and runs the popup menus beneath them. PressButton is the core:
 * it opens one popup after another in a loop, and Steer, looking at the messages of the open menu,
 * decides through GoTo which one follows. FilterMessage is static and finds its bar through the
 * file's steering pointer, which is set only while that loop runs. The frame has to report
 * selections to NoteSelection meanwhile, because Steer needs them to tell whether an arrow key
 * belongs to the popup or to the bar.
 */
#include "platform/bars/MenuBar.h"

#include <utility>

#include "platform/app/core/Handlers.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/bars/GlobalData.h"
#include "platform/bars/VisualManager.h"
#include "platform/base/text/Ampersands.h"
#include "platform/controls/common/Face.h"

IMPLEMENT_DYNAMIC(CMFCMenuBar, CMFCBaseToolBar)

BEGIN_MESSAGE_MAP(CMFCMenuBar, CMFCBaseToolBar)
ON_WM_LBUTTONDOWN()
END_MESSAGE_MAP()

using controls::Scale;

namespace {

// At 100 %.
constexpr int kPaddingX = 8;
constexpr int kPaddingY = 4;

/// The bar whose menu is open.
CMFCMenuBar* steering = nullptr;

}  // namespace

BOOL CMFCMenuBar::Create(CWnd* parent, DWORD style, UINT id) {
    if (!CreateBar(parent, style, id)) {
        return FALSE;
    }
    SetWindowText(u"Menu");
    // The parent must still have its menu attached at this point, since the bar takes the handle
    // from there.
    CreateFromMenu(::GetMenu(parent->m_hWnd));
    return TRUE;
}

// Button positions equal menu positions: button 2 stands for the popup at position 2, which is how
// PressButton and Steer look it up in m_hMenu. Inserting or skipping a button would break that.
void CMFCMenuBar::CreateFromMenu(HMENU menu) {
    m_hMenu = menu;
    m_buttons.clear();
    CMenu* const items = CMenu::FromHandle(menu);
    const int count = items ? static_cast<int>(items->GetMenuItemCount()) : 0;
    for (int index = 0; index < count; ++index) {
        CString text;
        items->GetMenuString(static_cast<UINT>(index), text, MF_BYPOSITION);
        // Never 0, which would be a separator.
        m_buttons.emplace_back(static_cast<UINT>(index) + 1, -1, text);
    }
    // New buttons have no place until CalcHeight assigns one, so the frame is asked for a new
    // layout before the repaint.
    if (CFrameWnd* const frame = GetParentFrame()) {
        frame->RecalcLayout();
    }
    Invalidate();
}

// Reads the same menu handle again, so changes made to that menu in the meantime show up in the
// bar.
BOOL CMFCMenuBar::RestoreOriginalState() {
    CreateFromMenu(m_hMenu);
    return TRUE;
}

controls::AccessibleItem CMFCMenuBar::DescribeItem(int item) {
    controls::AccessibleItem menu = CMFCBaseToolBar::DescribeItem(item);
    menu.role = ROLE_SYSTEM_MENUITEM;
    menu.state |= item == kSelf ? 0 : STATE_SYSTEM_HASPOPUP;
    return menu;
}

// ---- looks ----

int CMFCMenuBar::CalcHeight(int) {
    // Places the buttons as well as measuring the bar. With text 16 high at 100 %, buttons are 16
    // + 2 * 4 = 24 high and the bar 26; a first text 30 wide gives a button from x = 2 to 48.
    CClientDC dc(this);
    CFont* const former = dc.SelectObject(&afxGlobalData.fontRegular);
    TEXTMETRIC metrics{};
    dc.GetTextMetrics(&metrics);
    const int height = metrics.tmHeight + 2 * Scale(kPaddingY);
    int x = Scale(2);
    for (CMFCToolBarButton& button : m_buttons) {
        const int width = dc.GetTextExtent(WithoutMnemonics(button.m_strText)).cx + 2 * Scale(kPaddingX);
        button.m_rect = CRect(x, Scale(1), x + width, Scale(1) + height);
        x += width;
    }
    // The font is shared, so it must not stay selected in a device context that ends here.
    dc.SelectObject(former);
    return height + 2 * Scale(1);
}

void CMFCMenuBar::OnDrawBar(CDC* dc, const CRect&) {
    CMFCVisualManager* const look = CMFCVisualManager::GetInstance();
    for (int index = 0; index < GetCount(); ++index) {
        const CMFCToolBarButton& button = GetButton(index);
        // Pressed is tested first because the button of an open menu is hot as well.
        const auto state = index == m_nPressed ? CMFCVisualManager::ButtonsIsPressed
                           : index == m_nHot   ? CMFCVisualManager::ButtonsIsHighlighted
                                               : CMFCVisualManager::ButtonsIsRegular;
        look->OnFillButtonInterior(dc, button.m_rect, state);
        look->OnDrawButtonBorder(dc, button.m_rect, state);
        dc->SetTextColor(look->GetToolbarButtonTextColor(TRUE, state));
        CRect place = button.m_rect;
        dc->DrawText(button.m_strText, &place, DT_SINGLELINE | DT_CENTER | DT_VCENTER);
    }
}

// ---- open menus ----

void CMFCMenuBar::OnLButtonDown(UINT, CPoint point) {
    // Menus open when the button goes down, so that one can choose without letting go.
    const int item = HitTest(point);
    if (item >= 0) {
        // PressButton reads m_bKeyboard to decide whether the popup starts with its first entry
        // selected, so keyboard mode has to end before the call.
        EndKeyboard();
        PressButton(item);
    }
}

BOOL CMFCMenuBar::OpenByLetter(WCHAR letter) {
    const int item = FindByLetter(letter);
    if (item >= 0) {
        m_bKeyboard = TRUE;
        PressButton(item);
    }
    return item >= 0;
}

void CMFCMenuBar::PressButton(int index) {
    CFrameWnd* const frame = GetTopLevelFrame();
    // Kept apart from the object, because the bar may be destroyed while a menu is open and its
    // members are then out of bounds.
    const HWND window = m_hWnd;
    const BOOL byKeyboard = m_bKeyboard;
    m_nNext = index;
    m_isBackToBar = false;
    ::GetCursorPos(&m_pointer);
    steering = this;
    const HHOOK hook = ::SetWindowsHookEx(WH_MSGFILTER, FilterMessage, nullptr, 0);
    UINT command = 0;
    int last = index;
    while (m_nNext >= 0) {
        // Taking the index out leaves -1, so the loop ends unless GoTo names a successor while the
        // popup is open. If menu 0 is open and the pointer moves onto item 2, m_nNext becomes 2
        // and the next round opens that one.
        last = std::exchange(m_nNext, -1);
        m_nPressed = last;
        // What was selected in the previous popup says nothing about this one and would mislead
        // Steer.
        m_isSubMenuSelected = false;
        m_hSelectedMenu = nullptr;
        SetHot(last);
        Invalidate();
        // Paints the pressed look now, before the popup's own message loop takes over.
        UpdateWindow();
        CRect place = GetButton(last).m_rect;
        ClientToScreen(&place);
        // The button's rectangle is to stay uncovered by the popup.
        TPMPARAMS around = {sizeof around, place};
        command = static_cast<UINT>(
            ::TrackPopupMenuEx(::GetSubMenu(m_hMenu, last),
                               TPM_LEFTALIGN | TPM_VERTICAL | TPM_RETURNCMD | (byKeyboard ? TPM_SELECTFIRST : 0),
                               place.left, place.bottom, frame->m_hWnd, &around));
        if (!::IsWindow(window)) {
            break;
        }
    }
    ::UnhookWindowsHookEx(hook);
    steering = nullptr;
    if (!::IsWindow(window)) {
        return;
    }
    m_nPressed = -1;
    Invalidate();
    // Keyboard mode outlasts the menu only if Escape closed the top popup and nothing was chosen.
    m_bKeyboard = TRUE;
    if (!m_isBackToBar || command != 0) {
        EndKeyboard();
    }
    if (command != 0) {
        // Posted rather than sent, so that the command is handled after this method has finished
        // with the bar.
        frame->PostMessage(WM_COMMAND, command);
    }
}

void CMFCMenuBar::NoteSelection(UINT flags, HMENU menu) {
    m_isSubMenuSelected = (flags & MF_POPUP) != 0;
    m_hSelectedMenu = menu;
}

// TRUE keeps the message from the menu, so whatever Steer takes has no further effect there.
LRESULT CMFCMenuBar::FilterMessage(int code, WPARAM wParam, LPARAM lParam) {
    if (code == MSGF_MENU && steering && steering->Steer(*reinterpret_cast<const MSG*>(lParam))) {
        return TRUE;
    }
    return ::CallNextHookEx(nullptr, code, wParam, lParam);
}

void CMFCMenuBar::GoTo(int index) {
    m_nNext = index;
    // Ends the open menu.
    ::ReleaseCapture();
}

bool CMFCMenuBar::Steer(const MSG& message) {
    const HMENU open = ::GetSubMenu(m_hMenu, m_nPressed);
    // Without any selection yet, the popup directly below the bar counts as the current one.
    const bool isInTopMenu = !m_hSelectedMenu || m_hSelectedMenu == open;
    CPoint point = message.pt;
    ScreenToClient(&point);
    const int item = HitTest(point);
    switch (message.message) {
        case WM_MOUSEMOVE: {
            // A pointer that rests is reported, too, whenever a menu comes or goes. It must not undo what keys have
            // done.
            const bool isMoving = std::exchange(m_pointer, message.pt) != message.pt;
            if (isMoving && item >= 0 && item != m_nPressed) {
                GoTo(item);
                return true;
            }
            return false;
        }
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
            if (item >= 0) {
                // A click on the item whose menu is open closes it, as -1 leaves no successor.
                GoTo(item == m_nPressed ? -1 : item);
                return true;
            }
            return false;
        case WM_KEYDOWN:
            // On an entry with a submenu, Right is left to the menu, which opens it. Left is
            // likewise the menu's while the selection is in a submenu, so that only this level
            // closes.
            if (message.wParam == VK_RIGHT && !m_isSubMenuSelected) {
                GoTo(Next(m_nPressed, 1));
                return true;
            }
            if (message.wParam == VK_LEFT && isInTopMenu) {
                GoTo(Next(m_nPressed, -1));
                return true;
            }
            if (message.wParam == VK_ESCAPE && isInTopMenu) {
                // Only noted here; returning false lets the menu close itself, and PressButton
                // reads the flag afterwards.
                m_isBackToBar = true;
            }
            return false;
        default:
            return false;
    }
}
