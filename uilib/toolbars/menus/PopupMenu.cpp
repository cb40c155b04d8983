// A popup menu's life, its chain, and its keys.

#include "uilib/toolbars/menus/PopupMenu.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinApp.h"
#include "platform/base/files/FileSystem.h"
#include "platform/base/text/Ampersands.h"
#include "platform/windows/input/KeptFocus.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/foundation/Answers.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/CustomizeHost.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/PopupOwner.h"
#include "uilib/toolbars/buttons/ShowAllButton.h"
#include "uilib/toolbars/commands/UserToolsManager.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/MenuHash.h"
#include "uilib/toolbars/menus/MenuInput.h"
#include "uilib/toolbars/menus/MenuSound.h"
#include "uilib/toolbars/menus/ShadowWnd.h"

// Takes a popup menu from creation, through filling and its place in a chain, to its end. `Create`
// makes the window; `OnCreate` builds the bar in it, and `InitMenuBar` fills that bar and asks the
// top-level frame to accept the menu as active. The chain is walked outward from the static
// `pActiveMenu`, through each menu's opener and the bar that holds that opener. `CloseMenu` passes
// control on and posts WM_CLOSE, while `OnDestroy` does the teardown however the window ends.
// Handlers called on the way may destroy a menu, so weak pointers are tested after such calls
// before members are used again.
IMPLEMENT_DYNCREATE(CZavuPopupMenu, CMiniFrameWnd)

BEGIN_MESSAGE_MAP(CZavuPopupMenu, CMiniFrameWnd)
ON_WM_CREATE()
ON_WM_DESTROY()
ON_WM_CLOSE()
ON_WM_ACTIVATEAPP()
ON_WM_ENABLE()
ON_WM_MOUSEACTIVATE()
ON_WM_SHOWWINDOW()
ON_WM_WINDOWPOSCHANGED()
ON_WM_SIZE()
ON_WM_ERASEBKGND()
ON_WM_PAINT()
ON_WM_TIMER()
ON_WM_KEYDOWN()
ON_WM_NCHITTEST()
ON_WM_SETCURSOR()
ON_WM_MOUSEMOVE()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONUP()
ON_WM_CANCELMODE()
ON_WM_NCLBUTTONDOWN()
ON_WM_MOUSEWHEEL()
ON_WM_VSCROLL()
ON_MESSAGE(WM_GETOBJECT, OnGetObject)
END_MESSAGE_MAP()

namespace {

constexpr UINT kBarId = 1;

/// The dialog's idea of the active menu, so that only that menu takes it back.
CZavuWeakPtr<CZavuPopupMenu> lastAnnounced;

// The index must be that of an existing button; `InsertUserTools` checks the bounds before it
// asks.
bool IsSeparatorAt(const CZavuToolBar& bar, int index) {
    return (bar.GetButtonStyle(index) & TBBS_SEPARATOR) != 0;
}

}  // namespace

// ---- coming ----

CZavuPopupMenu::CZavuPopupMenu(CZavuCustomizeHost* page, LPCTSTR title) : pCustomizePage(page), strTitle(title) {
    Initialize();
}

// Called by both constructors, so a later change of the look, of `bMenuShadows` or of customize
// mode does not alter the values taken here. With images 16 high and a border of 2, a scroll
// button is 16 + 2 * 2 = 20 high.
void CZavuPopupMenu::Initialize() {
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const bool hasShadow = bMenuShadows && !CZavuToolBar::bCustomizeMode && GlobalData().IsHighColor();
    nShadowDepth = hasShadow ? look->m_nMenuShadowDepth : 0;
    nScrollButtonHeight = CZavuMenuImages::Size().cy + 2 * look->GetPopupMenuBorderSize();
}

// With `animSystem`, menu animation and the fade effect both on, the kind becomes `animFade`;
// without high colour that ends as `animNone`, not as a slide. A remote session turns every kind
// into `animNone`.
int CZavuPopupMenu::GetEffectiveAnimation() {
    const CZavuGlobalData& data = GlobalData();
    int kind = animationType;
    if (kind == animSystem) {
        kind = !data.bMenuAnimation ? animNone : data.bMenuFadeEffect ? animFade : animSlide;
    }
    return data.bIsRemoteSession || (kind == animFade && !data.IsHighColor()) ? animNone : kind;
}

// WM_CREATE is handled inside `CreateWindowFor`, so whatever `OnCreate` and `InitMenuBar` read,
// such as `hMenu`, `bModalTracking`, `nMaxWidth` and `bAnimationDone`, has to be set before that
// call.
BOOL CZavuPopupMenu::Create(CWnd* parent, int x, int y, HMENU menu, BOOL locked, BOOL ownMessage) {
    PlayMenuSound(MenuSound::Popup);
    // A tip would lie over the menu, or stay in its shadow.
    CZavuToolBar::ForEachToolbar([](CZavuToolBar& bar) {
        if (bar.pToolTip && bar.pToolTip->m_hWnd) {
            bar.pToolTip->Pop();
        }
    });
    hMenu = menu;
    // Layout may move `ptLocation` to fit the screen; `ptOrigin` keeps the requested point, to
    // which `ExpandAllItems` returns.
    ptOrigin = ptLocation = PlaceOfPopup(CPoint(x, y), parent);
    bRTL = bRTL || bForceRTL || (parent && (parent->GetExStyle() & WS_EX_LAYOUTRTL));
    // Done from the start means shown at once: `OnCreate` then makes the bar visible, and
    // `StartAnimation` is skipped.
    bAnimationDone = GetEffectiveAnimation() == animNone || CZavuToolBar::bCustomizeMode || bRTL || m_bNoAnimation;
    // Only a button counts. A menu opened by a ribbon element has FALSE here, and
    // `IsParentClosedWithIt` then decides by other rules.
    m_bHadOpener = pParentBtn != nullptr;
    // A sub-menu takes over tracking mode and width limit from its parent, but keeps a message
    // window that it was given itself. `ownMessage`, applied afterwards, overrides both.
    if (const CZavuPopupMenu* const parentPopup = GetParentPopupMenu()) {
        bModalTracking = parentPopup->bModalTracking;
        nMaxWidth = parentPopup->nMaxWidth;
        pMessageWnd = pMessageWnd ? pMessageWnd : parentPopup->pMessageWnd;
    }
    if (ownMessage) {
        pMessageWnd = parent;
    }
    CZavuPopupMenuBar* const bar = GetMenuBar();
    // `locked` can only add the lock; FALSE does not lift one that was set on the bar beforehand.
    bar->bLocked = bar->bLocked || locked;
    bar->bListMode = bListMode;

    // A failed creation may have deleted the object already, when its window was destroyed. If no
    // window came into being, nobody else frees it, so `PostNcDestroy` is called by hand. Either
    // way the object is gone when FALSE is returned.
    const CZavuWeakPtr<CZavuPopupMenu> self(this);
    if (!CreateWindowFor(parent)) {
        if (self) {
            PostNcDestroy();
        }
        return FALSE;
    }
    // The frame may have refused the menu, or a handler closed it, during creation. The object
    // still lives until its posted WM_CLOSE is read, so it stays hidden and the caller gets TRUE.
    if (bClosing) {
        return TRUE;
    }
    // `sizeFinal` is known only after the layout in `InitMenuBar`, hence the correction here and a
    // second layout. With x at 300 and a width of 200, the point moves to 499, or to 101 when
    // mirrored. `ptOrigin` moves along, so that expanding the menu starts from the corrected
    // point.
    if (bRightAlign) {
        ptOrigin.x = ptLocation.x += (IsMirrored() ? 1 : -1) * (sizeFinal.cx - 1);
        RecalcLayout();
    }
    ValidateShadow(FALSE);
    if (!bAnimationDone) {
        StartAnimation();
    }
    ShowOnTop();
    return TRUE;
}

BOOL CZavuPopupMenu::CreateWindowFor(CWnd* parent) {
    // Who has heard that the menu comes may have closed what it belongs to.
    if (parent && !parent->m_hWnd) {
        return FALSE;
    }
    const LPCTSTR windowClass =
        AfxRegisterWndClass(CS_SAVEBITS, ::LoadCursor(nullptr, IDC_ARROW), ::GetSysColorBrush(COLOR_BTNFACE));
    const DWORD style = WS_POPUP | WS_CLIPCHILDREN | (pCustomizePage ? WS_CAPTION | WS_SYSMENU : 0);
    // Over a bar, the menu belongs to who gets the bar's commands.
    CWnd* const owner = parent && (parent->GetStyle() & WS_CHILD) && parent->GetOwner() ? parent->GetOwner() : parent;
    // The window starts hidden and with no size; the layout gives it one, and `ShowOnTop` shows
    // it. WS_EX_LAYOUTRTL set here is what `IsMirrored` reads later.
    return CMiniFrameWnd::CreateEx(bRTL ? WS_EX_LAYOUTRTL : 0, windowClass, strTitle, style,
                                   CRect(ptLocation, CSize(0, 0)), owner);
}

void CZavuPopupMenu::ShowOnTop() {
    // The picture of what lies beneath must be taken before the window is shown, or the menu
    // itself would be in it.
    CaptureBackground();
    SetWindowPos(&wndTop, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE | SWP_SHOWWINDOW);
    if (CZavuToolBar::bCustomizeMode) {
        GetMenuBar()->RedrawWindow();
    }
}

// Answering -1 makes the creation fail and destroys the window, so `Create` returns FALSE.
int CZavuPopupMenu::OnCreate(LPCREATESTRUCT create) {
    if (CMiniFrameWnd::OnCreate(create) == -1) {
        return -1;
    }
    windows::SetKeyboardUse(m_hWnd, windows::KeyboardUse::Borrowed);
    CZavuPopupMenuBar* const bar = GetMenuBar();
    bar->bModalTracking = bModalTracking;
    if (pParentBtn && pParentBtn->bPaletteMode) {
        bar->bPaletteMode = bar->bPaletteItems = TRUE;
        bar->nPaletteRows = pParentBtn->nPaletteRows;
    }
    // With an animation to come, the bar is created invisible, so that it does not show its items
    // before the animation has run.
    const DWORD style = CZavuToolBar::kDefaultStyle | CBRS_TOOLTIPS | CBRS_FLYBY;
    if (!bar->Create(this, bAnimationDone ? style : style & ~WS_VISIBLE, kBarId)) {
        return -1;
    }
    bar->nMaxWidth = nMaxWidth;
    // The larger minimum wins: a bar that asks for 120 keeps it when `nMinMenuWidth` is 80.
    bar->nMinWidth = std::max(bar->nMinWidth, nMinMenuWidth);
    bar->SetOwner(GetParent());
    // Has to precede `InitMenuBar`, whose layout reckons with the shadow's margin: a shadow window
    // sets `nShadowDepth` to 0.
    MakeShadowWindow();
    return InitMenuBar() ? 0 : -1;
}

void CZavuPopupMenu::MakeShadowWindow() {
    // Only popups of a ribbon get a window of their own for the shadow; others draw it in their
    // margin.
    if (nShadowDepth <= 0 || !GlobalData().HasLayeredWindows() || !(pParentRibbonElement || IsRibbonMiniToolbar())) {
        return;
    }
    auto* const shadow = new CZavuShadowWnd(this, nShadowDepth, 0, CSize(0, 0));
    if (shadow->Create()) {
        pShadowWnd = shadow;
        // Without this the popup would draw a second shadow. If the shadow window cannot be made,
        // the depth stays and the popup draws the shadow itself.
        nShadowDepth = 0;
    }
}

// ---- filling ----

BOOL CZavuPopupMenu::InitMenuBar() {
    const CZavuWeakPtr alive(this);
    CZavuPopupMenuBar* const bar = GetMenuBar();
    // A menu that a button opened is imported directly. Without a button, a bar stored for this
    // handle is tried first, and the import is the fallback. With a null `hMenu` the bar keeps the
    // items that were inserted before.
    if (hMenu && (pParentBtn || !menuHash.LoadMenuBar(hMenu, bar)) && !bar->ImportFromMenu(hMenu, !pParentBtn)) {
        return FALSE;
    }
    // While customizing, the placeholders stay: `SaveItemsToParentButton` exports what the bar
    // holds, and would otherwise save the files and tools as fixed items.
    if (!CZavuToolBar::bCustomizeMode) {
        InsertRecentFiles();
        InsertUserTools();
    }
    // The update needs a frame window. If the target is none, this popup stands in, and its
    // `OnCmdMsg` passes the queries on to the message window or the parent.
    if (CWnd* const target = bar->GetCommandTarget()) {
        bar->OnUpdateCmdUI(target->IsFrameWnd() ? static_cast<CFrameWnd*>(target) : this, FALSE);
    }
    // Update handlers may have destroyed the menu, so `alive` is tested first. A refusal by the
    // frame only closes the menu; the result is still TRUE while the object lives.
    if (alive && ActivatePopupMenu(TopLevelFrameOf(this), this)) {
        RecalcLayout();
    }
    return static_cast<bool>(alive);
}

void CZavuPopupMenu::InsertRecentFiles() {
    CZavuPopupMenuBar& bar = *GetMenuBar();
    const CRecentFileList* const files = AfxGetApp() ? AfxGetApp()->m_pRecentFileList.get() : nullptr;
    const int place = files ? bar.CommandToIndex(ID_FILE_MRU_FILE1) : -1;
    // The text tells the placeholder from a real entry, since the first file gets the same command
    // number.
    if (place < 0 || bar.GetButtonText(place) != u"Recent File") {
        return;
    }
    // Files go in behind the placeholder, which is removed last. With the placeholder at 5 and
    // three files, they land at 6, 7 and 8 and end at 5, 6 and 7. With no files the placeholder
    // just disappears.
    for (int index = 0; index < std::min(files->GetSize(), CRecentFileList::kMostInMenu); ++index) {
        InsertItem({ID_FILE_MRU_FILE1 + static_cast<UINT>(index), nullptr, -1, files->GetMenuLabel(index)},
                   place + index + 1);
    }
    bar.RemoveButton(place);
}

void CZavuPopupMenu::InsertUserTools() {
    CZavuPopupMenuBar& bar = *GetMenuBar();
    const UINT entry = g_pUserToolsManager ? g_pUserToolsManager->GetToolsEntryCommand() : 0;
    const int place = entry != 0 ? bar.CommandToIndex(entry) : -1;
    if (place < 0) {
        return;
    }
    const CZavuUserToolsManager::Tools& tools = g_pUserToolsManager->GetTools();
    if (tools.empty() && bKeepEmptyToolsEntry) {
        return;
    }
    // With the entry at 3, no separator at 2 and two tools, a separator goes to 4 and the tools to
    // 5 and 6, so `next` is 7. A separator follows there only if another item that is not one
    // stands at 7. Removing the entry then moves them all up by one. An insertion that fails does
    // not advance `next`.
    int next = place + 1;
    if (!tools.empty() && place > 0 && !IsSeparatorAt(bar, place - 1)) {
        InsertSeparator(next++);
    }
    for (const auto& tool : tools) {
        next += InsertItem({tool->m_nCommandId, nullptr, -1, tool->m_strLabel}, next) >= 0 ? 1 : 0;
    }
    if (!tools.empty() && next < bar.GetCount() && !IsSeparatorAt(bar, next)) {
        InsertSeparator(next);
    }
    bar.RemoveButton(place);
}

int CZavuPopupMenu::InsertItem(const CZavuToolbarMenuButton& item, int index) {
    return GetMenuBar()->InsertButtonCopy(item, index);
}

// Null also for a button of another class, so callers must test the result even for a valid index.
CZavuToolbarMenuButton* CZavuPopupMenu::GetMenuItem(int index) {
    return dynamic_cast<CZavuToolbarMenuButton*>(GetMenuBar()->GetButton(index));
}

void CZavuPopupMenu::CancelMenuItems() {
    // `GetButton` ends the loop by answering null past the last item.
    for (int index = 0; CZavuToolbarButton* const item = GetMenuBar()->GetButton(index); ++index) {
        item->OnCancelMode();
    }
}

void CZavuPopupMenu::ExpandAllItems() {
    if (!pParentBtn || !HasBar()) {
        return;
    }
    // Open sub-menus point to buttons of this bar through `pParentBtn`, so they are closed before
    // the bar is filled anew.
    CancelMenuItems();
    CZavuMenuBar::SetShowAllCommands();
    PlayMenuSound(MenuSound::Popup);
    // Hidden, the menu can be refilled and placed afresh, and `ShowOnTop` can capture the
    // background without the old menu in it.
    ShowWindow(SW_HIDE);
    ptLocation = ptOrigin;
    // FALSE may mean that the menu was destroyed meanwhile, so no member may be touched after it.
    if (!InitMenuBar()) {
        return;
    }
    AdjustScrolling(TRUE);
    GetMenuBar()->AdjustLocations();
    ValidateShadow(FALSE);
    ShowOnTop();
    // Tested again, because handlers that ran during the refill may have released the opener.
    if (pParentBtn && pParentBtn->pParentWnd) {
        pParentBtn->pParentWnd->RedrawWindow(&pParentBtn->rect);
    }
}

void CZavuPopupMenu::SetQuickCustomizeMode() {
    // Only the first call saves. A second one would save the FALSE set by the first, and
    // `LetGoOfOthers` would then restore FALSE instead of the user's setting.
    if (!std::exchange(bQuickCustomize, TRUE)) {
        bSavedRecentlyUsedMenus = std::exchange(CZavuMenuBar::bRecentlyUsedMenus, FALSE);
    }
}

void CZavuPopupMenu::SaveItemsToParentButton() {
    if (!CZavuToolBar::bCustomizeMode || !pParentBtn || pParentBtn->bPaletteMode || !hMenu) {
        return;
    }
    // The innermost menu goes first: its button must hold the new items before the parent's bar,
    // which contains that button, is exported in turn.
    const HMENU items = GetMenuBar()->ExportToMenu();
    pParentBtn->CreateFromMenu(items);
    ::DestroyMenu(items);
    if (CZavuPopupMenu* const parent = GetParentPopupMenu()) {
        parent->SaveItemsToParentButton();
    }
}

// ---- the chain ----

CZavuPopupMenu* CZavuPopupMenu::GetActiveMenu() {
    // A disabled menu is hidden from callers but stays in `pActiveMenu`; code that keeps the chain
    // in order therefore reads the field directly.
    return pActiveMenu && pActiveMenu->m_hWnd && pActiveMenu->IsWindowEnabled() ? pActiveMenu : nullptr;
}

void CZavuPopupMenu::SetActive(CZavuPopupMenu* popup) {
    // A menu may be removed while it opens.
    pActiveMenu = popup && !popup->m_life.IsGone() ? popup : nullptr;
    // Input is watched exactly while a menu is active, so changes to `pActiveMenu` must go through
    // here.
    WatchInputForMenus(pActiveMenu != nullptr);
}

BOOL CZavuPopupMenu::ActivatePopupMenu(CWnd* topFrame, CZavuPopupMenu* popup) {
    if (auto* const site = dynamic_cast<CZavuMenuSite*>(topFrame); site && !site->ShowPopupMenu(popup)) {
        // `CloseMenu` sets `bClosing` before it gets here, so a menu on its way out is not closed
        // a second time.
        if (popup && !popup->bClosing) {
            popup->CloseMenu(FALSE);
        }
        return FALSE;
    }
    SetActive(popup);
    if (!popup) {
        return TRUE;
    }
    popup->NotifyParentDialog(TRUE);
    CZavuPopupMenuBar* const bar = popup->GetMenuBar();
    // A menu becomes active again when its sub-menu closes; looking at the last button keeps a
    // second "show all" button from being added.
    if (popup->pParentBtn && !bar->bAllShown &&
        !dynamic_cast<CZavuShowAllButton*>(bar->GetButton(bar->GetCount() - 1))) {
        bar->InsertButton(std::make_unique<CZavuShowAllButton>());
    }
    return TRUE;
}

CZavuPopupMenu* CZavuPopupMenu::FindMenuWithFloaty() {
    CZavuPopupMenu* popup = GetActiveMenu();
    while (popup && !::IsWindow(popup->hWndFloaty)) {
        popup = popup->GetParentPopupMenu();
    }
    return popup;
}

CZavuToolBar* CZavuPopupMenu::GetParentToolBar() const {
    return pParentBtn ? dynamic_cast<CZavuToolBar*>(pParentBtn->pParentWnd) : nullptr;
}

// Null marks the outermost menu, also when a plain toolbar holds the opener. After `ReleaseOpener`
// the link through the button is lost, so `OnDestroy` asks for the parent before that.
CZavuPopupMenu* CZavuPopupMenu::GetParentPopupMenu() const {
    const CWnd* const holder = pParentBtn             ? pParentBtn->pParentWnd
                               : pParentRibbonElement ? pParentRibbonElement->GetParentWnd()
                                                      : nullptr;
    const auto* const bar = dynamic_cast<const CZavuPopupMenuBar*>(holder);
    return bar ? bar->GetPopup() : nullptr;
}

CWnd* CZavuPopupMenu::GetParentButtonRect(RECT* rect) {
    if (pParentBtn) {
        *rect = pParentBtn->rect;
        return pParentBtn->pParentWnd;
    }
    if (pParentRibbonElement) {
        *rect = pParentRibbonElement->GetRect();
        return pParentRibbonElement->GetParentWnd();
    }
    return nullptr;
}

void CZavuPopupMenu::SetParentRibbonElement(CZavuPopupOwner* element) {
    pParentRibbonElement = element;
    if (element) {
        element->SetDroppedDown(this);
    }
}

/// The one that gets the commands, else the nearest one that the popup lies over, else the main window.
CWnd* CZavuPopupMenu::FindDialog() const {
    for (CWnd* const window : {pMessageWnd.Get(), GetParent(), pMessageWnd ? nullptr : AfxGetMainWnd()}) {
        if (dynamic_cast<CZavuPopupMenuHost*>(window)) {
            return window;
        }
    }
    return nullptr;
}

BOOL CZavuPopupMenu::NotifyParentDialog(BOOL open) {
    if (open) {
        // Remembered, so that closing informs the same dialog even if the message window or parent
        // has changed since.
        m_pHostDialog = FindDialog();
    }
    auto* const dialog = dynamic_cast<CZavuPopupMenuHost*>(m_pHostDialog.Get());
    const CZavuPopupMenu* const announced = lastAnnounced;
    // If menu A has announced itself and then B to the same dialog, A's later closing changes
    // nothing, and the dialog keeps B.
    if (!dialog || (!open && announced && announced != this && announced->m_pHostDialog.Get() == m_pHostDialog.Get())) {
        return FALSE;
    }
    if (open || announced == this) {
        lastAnnounced = open ? this : nullptr;
    }
    dialog->SetActiveMenu(open ? this : nullptr);
    return TRUE;
}

// ---- commands ----

BOOL CZavuPopupMenu::IsInCommand() {
    return GetMenuBar()->bInCommand;
}

BOOL CZavuPopupMenu::PostCommand(UINT command) {
    return pMessageWnd && pMessageWnd->PostMessage(IsSystemCommand(command) ? WM_SYSCOMMAND : WM_COMMAND, command);
}

BOOL CZavuPopupMenu::OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) {
    CWnd* const target = pMessageWnd ? pMessageWnd.Get() : GetParent();
    return CMiniFrameWnd::OnCmdMsg(id, code, extra, info) || (target && target->OnCmdMsg(id, code, extra, info));
}

// ---- keys ----

void CZavuPopupMenu::OnKeyDown(UINT key, UINT repeats, UINT flags) {
    // A key may run a command that destroys the menu; `alive` guards what follows `OnKey`.
    const CZavuWeakPtr alive(this);
    CZavuPopupMenuBar* const bar = GetMenuBar();
    // Left and right trade places in a mirrored menu: there VK_RIGHT compares true with true,
    // which leads to `StepLeft`.
    if (key == VK_ESCAPE) {
        bEscapeClosed = TRUE;
        CloseMenu(TRUE);
    } else if (key == VK_LEFT || key == VK_RIGHT) {
        (key == VK_RIGHT) != IsMirrored() ? StepRight() : StepLeft();
    } else if (key == VK_DOWN && ::GetKeyState(VK_CONTROL) < 0 && !bar->bAllShown) {
        ExpandAllItems();
    } else if (key == VK_RETURN && CZavuToolBar::bCustomizeMode) {
        return;
    } else if (!bar->OnKey(key)) {
        CMiniFrameWnd::OnKeyDown(key, repeats, flags);
    } else if (alive) {
        FollowHighlight();
        if (bListMode) {
            OnHighlightItem(bar->iHighlighted);
        }
    }
}

void CZavuPopupMenu::StepLeft() {
    if (GetParentPopupMenu()) {
        CloseMenu(FALSE);
    } else if (CZavuToolBar* const toolbar = GetParentToolBar()) {
        toolbar->PrevMenu();
    }
}

void CZavuPopupMenu::StepRight() {
    // A sub-menu opened by key appears without animation; the shared setting comes back when this
    // function returns.
    const CZavuScopedValue still(animationType, animNone);
    CZavuToolbarMenuButton* const item = GetHighlightedItem();
    if (item && (!IsRealCommand(item->nCommandId) || item->bShowArrow) && GetMenuBar()->OpenByKey(*item)) {
        return;
    }
    // With nothing to open here, the step passes outward, and the outermost menu has its toolbar
    // go on to the next one.
    if (CZavuPopupMenu* const parent = GetParentPopupMenu()) {
        parent->StepRight();
    } else if (CZavuToolBar* const toolbar = GetParentToolBar()) {
        toolbar->NextMenu();
    }
}

// ---- going ----
//
// `CloseMenu` ends one menu: control goes back at once to where it came from, and the window goes when the queue is
// read next. Whatever else destroys the window, as WM_CLOSE does, ends the menus that it was opened from, too. Programs
// can tell the two apart: their frame hears who has control next before this menu's end in the first case, in the
// second after it.
//
// After `CloseMenu` the opener may let go of the menu, and open another one, before the window goes. So both save the
// items, and `m_bHadOpener` tells such a menu from one that nothing has opened.

void CZavuPopupMenu::CloseMenu(BOOL setFocusToBar) {
    if (!m_hWnd) {
        return;
    }
    bClosing = TRUE;
    SaveItemsToParentButton();
    if (CZavuPopupMenu* const parent = GetParentPopupMenu()) {
        // Otherwise `OnDestroy` would close the parent as well when the posted WM_CLOSE arrives.
        bAutoCloseParent = FALSE;
        if (!parent->bClosing) {
            ActivatePopupMenu(TopLevelFrameOf(this), parent);
            parent->GetMenuBar()->NotifyAccessibilityFocus(parent->GetMenuBar()->iHighlighted);
        }
    } else {
        LeaveChain();
        if (CZavuToolBar* const toolbar = setFocusToBar ? GetParentToolBar() : nullptr) {
            toolbar->SetFocus();
        }
    }
    // Posted, not destroyed at once, because callers still use the object: after a refusal in
    // `InitMenuBar`, `Create` goes on to read `bClosing`.
    PostMessage(WM_CLOSE);
}

/// Neither this menu nor one that was opened from it is the active one any more.
void CZavuPopupMenu::LeaveChain() {
    // If A opened B and B opened C, closing A walks from C over B to A and clears the chain. If
    // the walk ends at null, another chain is active and is left alone.
    const CZavuPopupMenu* active = pActiveMenu;
    while (active && active != this) {
        active = active->GetParentPopupMenu();
    }
    if (active) {
        ActivatePopupMenu(TopLevelFrameOf(this), nullptr);
        // The frame may refuse even the null popup, in which case `ActivatePopupMenu` changes
        // nothing; the chain has to end regardless.
        SetActive(nullptr);
    }
    NotifyParentDialog(FALSE);
}

void CZavuPopupMenu::OnActivateApp(BOOL active, DWORD) {
    // A menu that is disabled, being customized or running a command survives the switch to
    // another application.
    if (!active && IsWindowEnabled() && !CZavuToolBar::bCustomizeMode && !IsInCommand()) {
        bClosing = bClosing || bModalTracking;
        PostMessage(WM_CLOSE);
    }
}

/// Its frame is held by a question. Who has asked it from in here waits for the answer; other menus make way.
void CZavuPopupMenu::OnEnable(BOOL enabled) {
    // When enabled again, it becomes active only if no menu or its own parent is; another menu
    // that has opened meanwhile keeps its place.
    CMiniFrameWnd::OnEnable(enabled);
    if (!enabled && !IsBusy() && !CZavuToolBar::bCustomizeMode) {
        bClosing = bClosing || bModalTracking;
        PostMessage(WM_CLOSE);
    } else if (enabled && !bClosing && (!pActiveMenu || pActiveMenu == GetParentPopupMenu())) {
        // Menus of the question's own have come and gone.
        ActivatePopupMenu(TopLevelFrameOf(this), this);
    }
}

void CZavuPopupMenu::OnDestroy() {
    bClosing = TRUE;
    if (CZavuShadowWnd* const shadow = std::exchange(pShadowWnd, {})) {
        shadow->DestroyWindow();
    }
    if (auto* const frame = bQuickCustomize ? dynamic_cast<CZavuMiniFrameWnd*>(GetOwner()) : nullptr) {
        frame->OnOptionsMenuClosed();
    }
    SaveItemsToParentButton();
    // Parent, toolbar and frame are looked up before `ReleaseOpener` cuts the link to them. They
    // are held weakly, since the calls below may destroy them.
    const CZavuWeakPtr<CZavuPopupMenu> parent(GetParentPopupMenu());
    // A toolbar has the keyboard only for its menu, also when the button has let go of that.
    CZavuToolBar* const bar =
        m_bHadOpener && !pParentBtn ? dynamic_cast<CZavuToolBar*>(CWnd::GetFocus()) : GetParentToolBar();
    const CZavuWeakPtr<CZavuToolBar> toolbar(parent ? nullptr : bar);
    const CZavuWeakPtr<CWnd> frame(TopLevelFrameOf(this));
    if (!m_bHadOpener) {
        CZavuMenuBar::SetShowAllCommands(FALSE);
    }
    if (pParentRibbonElement) {
        pParentRibbonElement->SetDroppedDown(nullptr);
    }
    const CZavuWeakPtr<CZavuToolbarMenuButton> opener(pParentBtn);
    ReleaseOpener();
    if (pCustomizePage) {
        pCustomizePage->OnContextMenuClosed(this);
    }
    // Noted before the dialog and the site are told, as they may change the active menu.
    const bool wasActive = pActiveMenu == this;
    NotifyParentDialog(FALSE);
    if (auto* const site = dynamic_cast<CZavuMenuSite*>(frame.Get())) {
        // The opener may open another menu by now, but the site still sees which one this menu came from.
        const CZavuScopedValue known(pParentBtn, opener.Get());
        site->OnClosePopupMenu(this);
    }
    if (wasActive) {
        SetActive(nullptr);
    }
    if (parent && !parent->bClosing && IsParentClosedWithIt(*parent)) {
        // The parent goes during this SendMessage, and `PostNcDestroy` must not call an element
        // that may go with it. The parent's own `OnDestroy` repeats the step for its parent, so
        // the chain closes outward.
        pParentRibbonElement = nullptr;
        parent->SendMessage(WM_CLOSE);
    } else if (parent && !parent->bClosing && wasActive) {
        ActivatePopupMenu(frame, parent);
    }
    // Only in the menu bar do the keys go on from title to title.
    const bool keepsKeyboard = toolbar && ::GetFocus() == toolbar->m_hWnd && dynamic_cast<CZavuMenuBar*>(toolbar.Get());
    // The toolbar is left active when another menu has already opened, for instance after a step
    // to the next title.
    if (toolbar && toolbar->m_hWnd && !CZavuToolBar::bCustomizeMode && !pActiveMenu && !keepsKeyboard) {
        toolbar->Deactivate();
    }
    CMiniFrameWnd::OnDestroy();
}

void CZavuPopupMenu::ReleaseOpener() {
    CZavuToolbarMenuButton* const opener = std::exchange(pParentBtn, nullptr);
    // The button may have opened another menu since, whose state must not be reset. A repeated
    // call does nothing, because `pParentBtn` is null by then.
    if (!opener || opener->pOpenPopup != this) {
        return;
    }
    // Cleared before `OnCancelMode`, which closes a button's open sub-menu and would otherwise
    // come back to this one.
    opener->pOpenPopup = nullptr;
    opener->bArrowClicked = FALSE;
    opener->OnCancelMode();
    if (auto* const bar = dynamic_cast<CZavuToolBar*>(opener->pParentWnd)) {
        bar->InvalidateButton(bar->ButtonToIndex(opener));
        // Looks let an open button reach out to its menu, and throw a shadow.
        const int reach = GlobalData().Scale(8);
        CRect around = opener->GetInvalidateRect();
        around.InflateRect(reach, reach);
        if (bar->m_hWnd) {
            bar->InvalidateRect(&around);
        }
    }
}

bool CZavuPopupMenu::IsParentClosedWithIt(const CZavuPopupMenu& parent) const {
    if (!bAutoCloseParent || CZavuToolBar::bCustomizeMode) {
        return false;
    }
    if (m_bHadOpener) {
        return true;
    }
    // Reached when an element, not a button, opened this menu. A parent outside ribbon menu mode
    // then stays open while the mouse is over it.
    const CPoint cursor = CursorPosition();
    CRect place;
    parent.GetWindowRect(&place);
    return parent.IsClosedWithSubMenus() && (parent.IsRibbonMenuMode() || !place.PtInRect(cursor));
}

void CZavuPopupMenu::PostNcDestroy() {
    // Needed when creation failed before `OnDestroy` could run. The base call stays last, because
    // the object deletes itself there.
    ReleaseOpener();
    if (pParentRibbonElement) {
        pParentRibbonElement->ClosePopupMenu();
    }
    CMiniFrameWnd::PostNcDestroy();
}

CZavuPopupMenu::~CZavuPopupMenu() {
    // If `OnGone` has run, the others have been let go of already.
    if (!m_life.IsGone()) {
        LetGoOfOthers();
    }
    if (bDestroyMenuOnExit && hMenu) {
        // The system may give the same handle to a new menu, which would then find this one's
        // stored bar; so the entry goes first.
        menuHash.RemoveMenu(hMenu);
        ::DestroyMenu(hMenu);
    }
}

void CZavuPopupMenu::OnGone() {
    CMiniFrameWnd::OnGone();
    LetGoOfOthers();
    if (CZavuPopupMenuBar* const bar = GetMenuBar()) {
        windows::Life::Leave(*bar);
    }
}

void CZavuPopupMenu::LetGoOfOthers() {
    if (pActiveMenu == this) {
        SetActive(nullptr);
    }
    if (bQuickCustomize) {
        CZavuMenuBar::SetRecentlyUsedMenus(bSavedRecentlyUsedMenus);
    }
    if (pParentRibbonElement) {
        pParentRibbonElement->SetDroppedDown(nullptr);
    }
    // The handle is not owned, and its window may have gone before; hence the test.
    if (::IsWindow(hWndFloaty)) {
        ::SendMessage(hWndFloaty, WM_CLOSE, 0, 0);
    }
}

// ---- screen readers ----

HRESULT CZavuPopupMenu::get_accParent(IDispatch** parent) {
    return AnswerWindow(GetParent(), OBJID_WINDOW, parent);
}

HRESULT CZavuPopupMenu::get_accChildCount(LONG* count) {
    if (!count) {
        return E_INVALIDARG;
    }
    *count = HasBar() ? 1 : 0;
    // Without a bar the count is 0 and the answer S_FALSE, though the call itself is valid.
    return HasBar() ? S_OK : S_FALSE;
}

HRESULT CZavuPopupMenu::get_accChild(VARIANT child, IDispatch** object) {
    // Whatever number is asked for, the child is the bar, which answers for its items itself.
    return AnswerWindow(IsNumbered(child) ? GetMenuBar() : nullptr, OBJID_CLIENT, object);
}

HRESULT CZavuPopupMenu::get_accName(VARIANT child, BSTR* name) {
    if (IsNumbered(child)) {
        return GetMenuBar()->get_accName(child, name);
    }
    // The button's text comes first, then the element's label, then its alternative label. A
    // button without text leads straight to the fixed name, even if there is an element. A label
    // such as "&File" is read as "File".
    CString text = pParentBtn ? pParentBtn->strText : CString();
    if (!pParentBtn && pParentRibbonElement) {
        text = pParentRibbonElement->GetLabel();
        text = text.IsEmpty() ? pParentRibbonElement->GetAlternativeLabel() : text;
    }
    return AnswerName(text.IsEmpty() ? u"PopupMenu" : WithoutMnemonics(text), name);
}

HRESULT CZavuPopupMenu::get_accRole(VARIANT child, VARIANT* role) {
    return IsNumbered(child) ? GetMenuBar()->get_accRole(child, role) : AnswerNumber(ROLE_SYSTEM_MENUPOPUP, role);
}

HRESULT CZavuPopupMenu::get_accState(VARIANT child, VARIANT* state) {
    return IsNumbered(child) ? GetMenuBar()->get_accState(child, state)
                             : AnswerNumber(STATE_SYSTEM_FOCUSABLE | STATE_SYSTEM_FOCUSED, state);
}
