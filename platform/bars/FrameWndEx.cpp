/*
 * Keeps the docked bars in order and shares out keys, menu messages and updates among them.
 * PreTranslateMessage sees messages first: a bar in keyboard mode gets the keys, and without one
 * an Alt letter may open a menu. OnSysCommand switches that mode on and off for the menu key.
 * Docked bars are held as plain pointers and must live as long as the frame uses them; the
 * toolbars made for the user are owned here too.
 */
#include "platform/bars/FrameWndEx.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/bars/MenuBar.h"
#include "platform/bars/ToolBar.h"
#include "platform/bars/WinAppEx.h"
#include "platform/base/text/Ampersands.h"
#include "platform/controls/common/Face.h"

IMPLEMENT_DYNCREATE(CFrameWndEx, CFrameWnd)

const UINT AFX_WM_CREATETOOLBAR = ::RegisterWindowMessage(u"AFX_WM_CREATETOOLBAR");

BEGIN_MESSAGE_MAP(CFrameWndEx, CFrameWnd)
ON_WM_INITMENUPOPUP()
ON_WM_MENUSELECT()
ON_WM_MEASUREITEM()
ON_WM_DRAWITEM()
ON_WM_SYSCOMMAND()
ON_WM_ACTIVATE()
ON_WM_CONTEXTMENU()
ON_WM_ENTERIDLE()
ON_COMMAND_EX_RANGE(AFX_IDW_CONTROLBAR_FIRST, AFX_IDW_CONTROLBAR_LAST, OnPaneCheck)
ON_UPDATE_COMMAND_UI_RANGE(AFX_IDW_CONTROLBAR_FIRST, AFX_IDW_CONTROLBAR_LAST, OnUpdatePaneMenu)
ON_REGISTERED_MESSAGE(AFX_WM_CREATETOOLBAR, OnToolbarCreateNew)
END_MESSAGE_MAP()

CFrameWndEx::CFrameWndEx() = default;
// Defined here because destroying the owned toolbars needs their full type, which the header only
// declares.
CFrameWndEx::~CFrameWndEx() = default;

BOOL CFrameWndEx::LoadFrame(UINT id, DWORD style, CWnd* parent, CCreateContext* context) {
    if (!CFrameWnd::LoadFrame(id, style, parent, context)) {
        return FALSE;
    }
    if (auto* const program = dynamic_cast<CWinAppEx*>(AfxGetApp())) {
        program->PreLoadState();
    }
    // The items get their state now and need not wait for the first idle time.
    UpdateBars();
    return TRUE;
}

void CFrameWndEx::DockPane(CBasePane* bar) {
    // A new bar goes below its siblings, so the child windows stand in the same order as bars_.
    bar->SetWindowPos(FromHandle(HWND_BOTTOM), 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    bars_.push_back(bar);
    RecalcLayout();
}

void CFrameWndEx::UpdateBars() {
    // Walking the child windows also reaches bars that were never docked.
    for (CWnd* child = GetTopWindow(); child; child = child->GetNextWindow()) {
        if (auto* const bar = dynamic_cast<CBasePane*>(child)) {
            bar->OnUpdateCmdUI(this, TRUE);
        }
    }
}

// Windows sends this while a menu or modal dialog waits for input, when the program's own idle
// work does not run.
void CFrameWndEx::OnEnterIdle(UINT, CWnd*) {
    UpdateBars();
}

// ---- the user's choice of bars ----

void CFrameWndEx::EnablePaneMenu(BOOL enable, UINT customizeCommand, const CString& customizeLabel) {
    paneMenu_.reset();
    if (enable) {
        paneMenu_ = PaneMenu{customizeCommand, customizeLabel};
    }
}

// The caller must have checked that paneMenu_ is set. A toolbar's window number serves as its
// command, which brings the choice back to OnPaneCheck.
void CFrameWndEx::FillPaneMenu(CMenu& menu) const {
    for (const CBasePane* const bar : bars_) {
        if (dynamic_cast<const CMFCToolBar*>(bar)) {
            CString title;
            bar->GetWindowText(title);
            menu.AppendMenu(MF_STRING, static_cast<UINT_PTR>(bar->GetDlgCtrlID()), AsLabel(title));
        }
    }
    if (paneMenu_->customizeCommand != 0) {
        menu.AppendMenu(MF_SEPARATOR);
        menu.AppendMenu(MF_STRING, paneMenu_->customizeCommand, paneMenu_->customizeLabel);
    }
}

void CFrameWndEx::OnContextMenu(CWnd* window, CPoint point) {
    if (!paneMenu_ || !dynamic_cast<CBasePane*>(window)) {
        Default();
        return;
    }
    CMenu menu;
    menu.CreatePopupMenu();
    FillPaneMenu(menu);
    menu.TrackPopupMenu(TPM_LEFTALIGN | TPM_RIGHTBUTTON, point.x, point.y, this);
}

CMFCToolBar* CFrameWndEx::ToolBarOf(UINT id) const {
    return dynamic_cast<CMFCToolBar*>(GetDlgItem(static_cast<int>(id)));
}

BOOL CFrameWndEx::OnPaneCheck(UINT id) {
    CMFCToolBar* const bar = ToolBarOf(id);
    if (bar) {
        bar->ShowPane(!(bar->GetStyle() & WS_VISIBLE));
    }
    // FALSE lets the command go on to other handlers when no toolbar has this number.
    return bar != nullptr;
}

void CFrameWndEx::OnUpdatePaneMenu(CCmdUI* ui) {
    // Here the update is for a popup as a whole, which must not be greyed or checked as if it were
    // a toolbar.
    if (ui->m_pSubMenu) {
        return;
    }
    const CMFCToolBar* const bar = ToolBarOf(ui->m_nID);
    ui->Enable(bar != nullptr);
    ui->SetCheck(bar && (bar->GetStyle() & WS_VISIBLE));
}

LRESULT CFrameWndEx::OnToolbarCreateNew(WPARAM, LPARAM name) {
    constexpr UINT kFirstUserToolBar = AFX_IDW_CONTROLBAR_FIRST + 40;
    auto bar = std::make_unique<CMFCToolBar>();
    const auto count = static_cast<UINT>(userToolBars_.size());
    // Numbers follow the count: the first toolbar gets offset 40 and the tenth 49. No toolbar
    // leaves the list, so no number is given twice. On failure the unfinished object is dropped
    // with its pointer.
    if (count == kMostUserToolBars || !bar->Create(this, WS_CHILD | WS_VISIBLE | CBRS_TOP, kFirstUserToolBar + count)) {
        return 0;
    }
    bar->SetWindowText(reinterpret_cast<LPCTSTR>(name));
    DockPane(bar.get());
    // Moving the owner into the list leaves the object where it is, so the pointer that DockPane
    // stored stays good.
    return reinterpret_cast<LRESULT>(userToolBars_.emplace_back(std::move(bar)).get());
}

CMFCToolBar* CFrameWndEx::GetUserToolBarByIndex(int index) const {
    // A negative index turns into a huge number and so gets null as well.
    const auto place = static_cast<std::size_t>(index);
    return place < userToolBars_.size() ? userToolBars_[place].get() : nullptr;
}

// ---- pictures in menus ----

void CFrameWndEx::OnInitMenuPopup(CMenu* menu, UINT index, BOOL isSystemMenu) {
    CFrameWnd::OnInitMenuPopup(menu, index, isSystemMenu);
    MENUITEMINFO picture{};
    picture.cbSize = sizeof picture;
    picture.fMask = MIIM_BITMAP;
    // With this value Windows asks the menu's owner for the size and the drawing, which leads to
    // OnMeasureItem and OnDrawItem.
    picture.hbmpItem = HBMMENU_CALLBACK;
    const UINT count = isSystemMenu ? 0 : menu->GetMenuItemCount();
    for (UINT item = 0; item < count; ++item) {
        // Separators answer 0 and are left out; popups answer -1 and get the callback too.
        if (menu->GetMenuItemID(static_cast<int>(item)) != 0) {
            menu->SetMenuItemInfo(item, &picture, TRUE);
        }
    }
}

void CFrameWndEx::OnMeasureItem(int id, LPMEASUREITEMSTRUCT item) {
    if (item->CtlType != ODT_MENU) {
        CFrameWnd::OnMeasureItem(id, item);
        return;
    }
    // Each item gets the same room whether it has a picture or not, which keeps the labels in
    // line.
    const CSize size = CMFCToolBar::GetMenuImageSize();
    item->itemWidth = static_cast<UINT>(controls::Scale(size.cx));
    item->itemHeight = static_cast<UINT>(controls::Scale(size.cy));
}

void CFrameWndEx::OnDrawItem(int id, LPDRAWITEMSTRUCT item) {
    if (item->CtlType != ODT_MENU) {
        CFrameWnd::OnDrawItem(id, item);
        return;
    }
    const CMFCToolBarMenuButton button(item->itemID, -1);
    OnDrawMenuImage(CDC::FromHandle(item->hDC), &button, item->rcItem);
}

void CFrameWndEx::OnMenuSelect(UINT item, UINT flags, HMENU menu) {
    CFrameWnd::OnMenuSelect(item, flags, menu);
    if (CMFCMenuBar* const bar = GetMenuBar()) {
        bar->NoteSelection(flags, menu);
    }
}

// ---- keyboard ----

CMFCMenuBar* CFrameWndEx::GetMenuBar() const {
    for (CBasePane* const bar : bars_) {
        if (auto* const menuBar = dynamic_cast<CMFCMenuBar*>(bar)) {
            return menuBar;
        }
    }
    return nullptr;
}

CMFCBaseToolBar* CFrameWndEx::KeyboardBar() const {
    for (CBasePane* const bar : bars_) {
        auto* const row = dynamic_cast<CMFCBaseToolBar*>(bar);
        if (row && row->IsKeyboardActive()) {
            return row;
        }
    }
    return nullptr;
}

// Called only while a bar is in keyboard mode, so current is not null. With visible bars A, B and
// C, the keyboard goes from B to C and from C to A.
void CFrameWndEx::GoToNextBar() {
    std::vector<CMFCBaseToolBar*> rows;
    for (CBasePane* const bar : bars_) {
        if (auto* const row = dynamic_cast<CMFCBaseToolBar*>(bar); row && row->IsWindowVisible()) {
            rows.push_back(row);
        }
    }
    CMFCBaseToolBar* const current = KeyboardBar();
    const auto place = std::ranges::find(rows, current);
    CMFCBaseToolBar* const next = place == rows.end() || place + 1 == rows.end() ? rows.front() : *(place + 1);
    // The old bar ends first, so that two bars are never in keyboard mode at once and the last
    // focus event names the new item.
    current->EndKeyboard();
    next->BeginKeyboard(0);
}

void CFrameWndEx::OnSysCommand(UINT command, LPARAM lParam) {
    CMFCMenuBar* const menuBar = GetMenuBar();
    // Windows uses the low four bits of the command itself, so they are masked off. Alt with space
    // is left to Windows for the system menu.
    const bool isMenuKey = (command & 0xFFF0) == SC_KEYMENU && lParam != u' ';
    if (!isMenuKey || !menuBar) {
        CFrameWnd::OnSysCommand(command, lParam);
    } else if (CMFCBaseToolBar* const active = KeyboardBar()) {
        // A second press of the menu key leaves the bar, whichever bar the keyboard has reached.
        active->EndKeyboard();
    } else {
        menuBar->BeginKeyboard(0);
    }
}

BOOL CFrameWndEx::PreTranslateMessage(MSG* message) {
    const bool isKey = message->message >= WM_KEYFIRST && message->message <= WM_KEYLAST;
    const bool isPress = message->message == WM_LBUTTONDOWN || message->message == WM_RBUTTONDOWN ||
                         message->message == WM_NCLBUTTONDOWN;
    if (CMFCBaseToolBar* const bar = KeyboardBar()) {
        // Tab must be caught before HandleKey, which would take it without moving on.
        if (message->message == WM_KEYDOWN && message->wParam == VK_TAB) {
            GoToNextBar();
            return TRUE;
        }
        if (isKey && bar->HandleKey(*message)) {
            return TRUE;
        }
        // The click is not taken: it ends the mode and still reaches its window.
        if (isPress) {
            bar->EndKeyboard();
        }
    }
    CMFCMenuBar* const menuBar = GetMenuBar();
    const bool isMenuLetter = message->message == WM_SYSCHAR && message->wParam != u' ';
    if (isMenuLetter && menuBar && menuBar->OpenByLetter(static_cast<WCHAR>(message->wParam))) {
        return TRUE;
    }
    return CFrameWnd::PreTranslateMessage(message);
}

void CFrameWndEx::OnActivate(UINT state, CWnd* other, BOOL minimized) {
    // Without this the bar would still hold the keys when the user comes back to the frame.
    if (CMFCBaseToolBar* const bar = KeyboardBar(); bar && state == WA_INACTIVE) {
        bar->EndKeyboard();
    }
    CFrameWnd::OnActivate(state, other, minimized);
}
