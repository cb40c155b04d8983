/*
 * Turns a Windows menu into a tree of buttons and back again, and opens, places and closes the
 * popup that shows the tree. CreateFromMenu copies the entries of a handle, sub-menus included,
 * and CreateMenu builds a fresh handle from them when OpenPopupMenu needs one. A click goes
 * through OnClick, which asks IsClickForMenu whether it is meant for the menu or for the button's
 * command. Button and popup point at each other through pOpenPopup and pParentBtn; ClosePopup and
 * OnGone cut both ends together, so that neither is left with a pointer to the other.
 */
#include "uilib/toolbars/buttons/ToolbarMenuButton.h"

#include <algorithm>

#include "platform/base/objects/Archive.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/menus/DropDownList.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/MenuHash.h"
#include "uilib/toolbars/menus/MenuIdPool.h"
#include "uilib/toolbars/menus/MenuItem.h"

// Besides storing, this supplies the runtime class by which ImportItem and LoadItems make their
// buttons. VERSIONABLE_SCHEMA keeps CArchive from throwing when the schema number in an archive is
// another one.
IMPLEMENT_SERIAL(CZavuToolbarMenuButton, CZavuToolbarButton, VERSIONABLE_SCHEMA | 1)

namespace {

// Moves the ownership over to a pointer of the derived type. The cast is not checked, so it may be
// used only where the button is known to be of this class.
std::unique_ptr<CZavuToolbarMenuButton> AsMenuButton(std::unique_ptr<CZavuToolbarButton> button) {
    return std::unique_ptr<CZavuToolbarMenuButton>(static_cast<CZavuToolbarMenuButton*>(button.release()));
}

}  // namespace

CZavuToolbarMenuButton::CZavuToolbarMenuButton(UINT command, HMENU menu, int image, LPCTSTR text, BOOL userImage)
    : CZavuToolbarButton(command, image, text, userImage) {
    // Overrides of derived classes cannot be reached from a constructor. For the same reason
    // GetRuntimeClass answers this class in ImportItem, so the items made here are plain menu
    // buttons even when a derived button is being built.
    CZavuToolbarMenuButton::CreateFromMenu(menu);
}

CZavuToolbarMenuButton::~CZavuToolbarMenuButton() {
    CZavuToolbarMenuButton::OnGone();
}

void CZavuToolbarMenuButton::OnGone() {
    CZavuToolbarButton::OnGone();
    if (pOpenPopup) {
        // The popup may outlive the button, so it must forget it. The member is emptied first,
        // which leaves nothing to do here when the destructor calls OnGone once more.
        std::exchange(pOpenPopup, nullptr)->pParentBtn = nullptr;
    }
    // Going through 0 gives the number back to the pool.
    CZavuToolbarMenuButton::SetTearOff(0);
}

void CZavuToolbarMenuButton::CopyFrom(const CZavuToolbarButton& source) {
    CZavuToolbarButton::CopyFrom(source);
    const auto* const other = dynamic_cast<const CZavuToolbarMenuButton*>(&source);
    // A source of another class has only the base part to give, and the items here stay as they
    // are. Copying from itself has to stop here, since the list cleared below would be the one to
    // copy from.
    if (!other || other == this) {
        return;
    }
    bDefaultItem = other->bDefaultItem;
    bPureMenu = other->bPureMenu;
    bRadio = other->bRadio;
    pMenuMessageWnd = other->pMenuMessageWnd;
    bPaletteMode = other->bPaletteMode;
    nPaletteRows = other->nPaletteRows;
    bQuickCustomizeItem = other->bQuickCustomizeItem;
    bOpenAtSide = other->bOpenAtSide;
    // Not a plain assignment, because the pool has to hear that this button uses the number too.
    SetTearOff(other->nTearOffId);
    subItems.clear();
    for (const auto& item : other->subItems) {
        // The copies are deep: each item clones its own sub-items through its CopyFrom or not at
        // all, and one that gives no clone is left out.
        if (auto copy = item->Clone()) {
            subItems.push_back(AsMenuButton(std::move(copy)));
        }
    }
}

// Compares command numbers and the tree below them, in order, but neither texts nor images. A
// button of another class counts as one without items, so it equals a menu button with the same
// command and an empty menu.
BOOL CZavuToolbarMenuButton::CompareWith(const CZavuToolbarButton& other) const {
    static const Items kNone;
    const auto* const menuButton = dynamic_cast<const CZavuToolbarMenuButton*>(&other);
    return nCommandId == other.nCommandId &&
           std::ranges::equal(subItems, menuButton ? menuButton->subItems : kNone,
                              [](const auto& mine, const auto& theirs) { return mine->CompareWith(*theirs); });
}

// ---- storing ----

void CZavuToolbarMenuButton::Serialize(CArchive& archive) {
    CZavuToolbarButton::Serialize(archive);
    // Decides for both directions whether the two palette fields are in the data. Reading must
    // take the fields in the order in which they are written below, or everything after them is
    // misread.
    const bool hasPalette = menuHash.bActive || CZavuToolBar::HasDataVersion(0x60520);
    if (archive.IsLoading()) {
        subItems.clear();
        UINT tearOffId = 0;
        archive >> tearOffId;
        // Read into a local first, since SetTearOff needs the old number still in the member to
        // release it.
        SetTearOff(tearOffId);
        if (hasPalette) {
            archive >> bPaletteMode >> nPaletteRows;
        }
        LoadItems(archive);
        return;
    }
    archive << nTearOffId;
    if (hasPalette) {
        archive << bPaletteMode << nPaletteRows;
    }
    archive.WriteCount(subItems.size());
    for (const auto& item : subItems) {
        item->Write(archive);
    }
}

void CZavuToolbarMenuButton::LoadItems(CArchive& archive) {
    constexpr int kDeepest = 32;
    // Static, so that it is shared by the nested calls on different buttons. The outermost call
    // sees 1; at 32 items are still read, and at 33 the first item throws. An empty list at that
    // level passes, as the test is inside the loop.
    static int depth = 0;
    const CZavuScopedValue deeper(depth, depth + 1);
    for (DWORD_PTR left = archive.ReadCount(); left > 0; --left) {
        if (depth > kDeepest) {
            throw CArchiveException(CArchiveException::badIndex);
        }
        subItems.push_back(AsMenuButton(Read(archive, RUNTIME_CLASS(CZavuToolbarMenuButton))));
    }
}

// ---- the menu ----

int CZavuToolbarMenuButton::CreateFromMenu(HMENU menu) {
    // Cleared before the handle is tested, so that a bad handle does not leave the former items
    // behind.
    subItems.clear();
    if (!::IsMenu(menu)) {
        return 0;
    }
    const int count = ::GetMenuItemCount(menu);
    // FALSE asks for a command number instead of a position, and the flag lets a disabled item be
    // the default too.
    const UINT defaultCommand = ::GetMenuDefaultItem(menu, FALSE, GMDI_USEDISABLED);
    subItems.reserve(static_cast<std::size_t>(count));
    bool wasWindow = false;
    for (int position = 0; position < count; ++position) {
        // The windows that are open now would stay for good. Frames add their list whenever the menu opens.
        const bool isWindow = IsInWindowList(::GetMenuItemID(menu, position));
        // The separator that led to the window list goes with it, at the first window only. From
        // "Cascade", separator, "1 Report", "2 Letter", the separator is added at position 1 and
        // erased at position 2; position 3 changes nothing, and one item is left.
        if (isWindow && !wasWindow && !subItems.empty() && subItems.back()->IsSeparator()) {
            subItems.erase(subItems.end() - 1);
        }
        if (!isWindow) {
            subItems.push_back(ImportItem(menu, position, defaultCommand));
        }
        wasWindow = isWindow;
    }
    return static_cast<int>(subItems.size());
}

std::unique_ptr<CZavuToolbarMenuButton> CZavuToolbarMenuButton::ImportItem(HMENU menu, int position,
                                                                           UINT defaultCommand) const {
    // Items get the class of this button, so a derived menu button fills its menu with its own
    // kind. CreateObject gives null for a class that cannot be created dynamically, and then a
    // plain menu button serves.
    std::unique_ptr<CZavuToolbarMenuButton> item(
        static_cast<CZavuToolbarMenuButton*>(GetRuntimeClass()->CreateObject()));
    if (!item) {
        item = std::make_unique<CZavuToolbarMenuButton>();
    }
    const CZavuMenuItem source(menu, position);
    item->nCommandId = source.command;
    item->strText = source.text;
    item->nStyle = source.style;
    item->bRadio = source.isRadio;
    item->dwItemData = source.data;
    // A sub-menu is read by recursion and is not marked as the default; that mark is for commands.
    if (source.subMenu) {
        item->SetTearOff(source.tearOffId);
        item->CreateFromMenu(source.subMenu);
    } else {
        item->bDefaultItem = source.command == defaultCommand;
    }
    return item;
}

HMENU CZavuToolbarMenuButton::CreateMenu() const {
    // Without items, a button that has a command of its own gets null, while one that has none
    // gets an empty menu.
    if (subItems.empty() && HasOwnCommand()) {
        return nullptr;
    }
    const HMENU menu = ::CreatePopupMenu();
    UINT defaultCommand = 0;
    for (const auto& item : subItems) {
        if (!item->AppendTo(menu)) {
            ::DestroyMenu(menu);
            // Destroying the menu also destroys the sub-menus that were already attached to it.
            return nullptr;
        }
        // If several items carry the mark, the last one wins, since a menu has one default.
        if (item->bDefaultItem && IsRealCommand(item->nCommandId)) {
            defaultCommand = item->nCommandId;
        }
    }
    if (defaultCommand != 0) {
        ::SetMenuDefaultItem(menu, defaultCommand, FALSE);
    }
    return menu;
}

// MF_MENUBARBREAK marks a menu that can be torn off, while a real break in the menu is told by
// MF_MENUBREAK.
UINT CZavuToolbarMenuButton::GetMenuFlags() const {
    return (nStyle & TBBS_BREAK ? MF_MENUBREAK : 0) | (IsDisabled() ? MF_DISABLED : 0) |
           (nStyle & TBBS_CHECKED ? MF_CHECKED : 0) | (nStyle & TBBS_DRAGGED ? MF_HILITE : 0) |
           (bRadio ? MFT_RADIOCHECK : 0) | (IsTearOffMenu() ? MF_MENUBARBREAK : 0);
}

// The number decides the kind of entry: 0 is a separator, kSubMenuId a sub-menu, and anything else
// a command with its item data.
bool CZavuToolbarMenuButton::AppendTo(HMENU menu) const {
    if (nCommandId == 0) {
        return ::AppendMenu(menu, MF_SEPARATOR, 0, nullptr);
    }
    const UINT flags = GetMenuFlags();
    if (nCommandId != kSubMenuId) {
        return ::AppendMenu(menu, flags, nCommandId, strText) && CZavuMenuItem::SetDataOfLast(menu, dwItemData);
    }
    const HMENU subMenu = CreateMenu();
    // Once appended, the sub-menu belongs to the menu; it has to be destroyed here only when that
    // fails. The tear-off number travels in the text, because the handle takes the place of the
    // command number.
    if (!::AppendMenu(menu, flags | MF_POPUP, reinterpret_cast<UINT_PTR>(subMenu),
                      WithTearOffId(nTearOffId, strText))) {
        ::DestroyMenu(subMenu);
        return false;
    }
    return true;
}

void CZavuToolbarMenuButton::RemoveItems(const std::function<bool(CZavuToolbarMenuButton&)>& isUnwanted) {
    const auto eraseAt = [this](std::size_t at) { subItems.erase(subItems.begin() + static_cast<std::ptrdiff_t>(at)); };
    for (std::size_t at = 0; at < subItems.size();) {
        // Sub-items go first, so the test sees a sub-menu as it is after its own clearing and can
        // reject one that has become empty.
        subItems[at]->RemoveItems(isUnwanted);
        if (!isUnwanted(*subItems[at])) {
            ++at;
            continue;
        }
        eraseAt(at);
        // After the erasure, `at` is the next item. Removing Print from Open, separator, Print,
        // separator, Exit leaves two separators side by side, and the second goes. Removing Exit
        // from Open, separator, Exit leaves the separator last, so the branch below steps back and
        // takes it.
        const bool startsGroup = at == 0 || subItems[at - 1]->IsSeparator();
        if (startsGroup && at < subItems.size() && subItems[at]->IsSeparator()) {
            eraseAt(at);
        } else if (startsGroup && at > 0 && at == subItems.size()) {
            eraseAt(--at);
        }
    }
}

void CZavuToolbarMenuButton::SetTearOff(UINT id) {
    // The old number is released before the new one is claimed, and an unchanged number is not
    // reported. Without a pool the number is merely stored.
    if (id != nTearOffId && g_pMenuIdPool) {
        g_pMenuIdPool->UpdateIdUsage(nTearOffId, FALSE);
        g_pMenuIdPool->UpdateIdUsage(id, TRUE);
    }
    nTearOffId = id;
}

void CZavuToolbarMenuButton::ResetImageToDefault() {
    CZavuToolbarButton::ResetImageToDefault();
    for (const auto& item : subItems) {
        item->ResetImageToDefault();
    }
}

// ---- its bar ----

CZavuPopupMenuBar* CZavuToolbarMenuButton::GetPopupBar() const {
    return bMenuItemMode ? dynamic_cast<CZavuPopupMenuBar*>(pParentWnd) : nullptr;
}

CZavuDropDownList* CZavuToolbarMenuButton::GetDropDownList() const {
    const CZavuPopupMenuBar* const bar = GetPopupBar();
    return bar && bar->bListMode ? dynamic_cast<CZavuDropDownList*>(bar->GetPopup()) : nullptr;
}

void CZavuToolbarMenuButton::OnChangeParentWnd(CWnd* parent) {
    CZavuToolbarButton::OnChangeParentWnd(parent);
    // Taken off its bar, the button keeps the flags it had there.
    if (!parent) {
        return;
    }
    bMenuItemMode = dynamic_cast<CZavuPopupMenuBar*>(parent) != nullptr;
    const auto* const menuBar = bMenuItemMode ? nullptr : dynamic_cast<CZavuMenuBar*>(parent);
    if (menuBar) {
        // A title on the menu bar shows an arrow if it has both a command and items, or if the bar
        // wants arrows on all. Elsewhere a missing command or a single sub-item is enough.
        bShowArrow = (nCommandId != 0 && !subItems.empty()) || menuBar->bArrowsOnAllItems;
    } else {
        bShowArrow = nCommandId == 0 || !subItems.empty() || (bMenuItemMode && HasCommandArea());
    }
    if (menuBar || bMenuItemMode) {
        bShowText = TRUE;
        // For items of a popup this is not final: PaintImage switches the image on again when
        // there is one to draw.
        bShowImage = FALSE;
    }
}

void CZavuToolbarMenuButton::SetRadio() {
    // Update handlers say so again whenever the program is idle.
    if (!std::exchange(bRadio, TRUE) && pParentWnd && pParentWnd->m_hWnd) {
        const CRect image = GetImageRect();
        pParentWnd->InvalidateRect(&image);
        pParentWnd->UpdateWindow();
    }
}

BOOL CZavuToolbarMenuButton::FillAccessibilityData(CWnd* bar, CZavuAccessibilityData& data) {
    if (!CZavuToolbarButton::FillAccessibilityData(bar, data)) {
        return FALSE;
    }
    data.role = ROLE_SYSTEM_MENUITEM;
    data.state = STATE_SYSTEM_FOCUSABLE | STATE_SYSTEM_FOCUSED | (nStyle & TBBS_CHECKED ? STATE_SYSTEM_CHECKED : 0) |
                 (IsDisabled() ? STATE_SYSTEM_UNAVAILABLE : 0);
    data.help = u"ZAVUToolbarMenuButton";
    data.defaultAction = bMenuItemMode ? u"Execute" : u"Open";
    return TRUE;
}

// ---- its popup ----

bool CZavuToolbarMenuButton::IsClickForMenu(CWnd* bar, BOOL delayed) {
    bArrowClicked = FALSE;
    if (bShowArrow && !delayed && !bMenuItemMode) {
        bArrowClicked = !HasOwnCommand() || rectArrow.PtInRect(CursorIn(*bar));
        if (!bArrowClicked) {
            return false;
        }
    }
    if (HasCommandArea() && !delayed && rectSplit.PtInRect(CursorIn(*bar))) {
        return false;
    }
    return !HasOwnCommand() || bShowArrow;
}

BOOL CZavuToolbarMenuButton::OnClick(CWnd* bar, BOOL delayed) {
    if (!IsClickForMenu(bar, delayed)) {
        return FALSE;
    }
    // Opening a popup can run code that destroys this button, so its members must not be touched
    // before this pointer has been asked.
    const CZavuWeakPtr<CZavuToolbarMenuButton> self(this);
    auto* const menuBar = dynamic_cast<CZavuMenuBar*>(pParentWnd);
    CZavuPopupMenuBar* const popupBar = GetPopupBar();
    if (pOpenPopup) {
        // A click on a button that is already open closes its popup, and the menu to which the
        // button belongs stays.
        pOpenPopup->bAutoCloseParent = FALSE;
        pOpenPopup->DestroyWindow();
    } else if (delayed && popupBar && !CZavuToolBar::bCustomizeMode) {
        popupBar->OpenSubMenuDelayed(this);
    } else {
        // The menu bar shows one menu at a time, so the title that is open now closes before this
        // one opens.
        if (CZavuToolbarMenuButton* const open = menuBar ? menuBar->GetDroppedDownMenu() : nullptr) {
            open->OnCancelMode();
        }
        if (!OpenPopupMenu(bar)) {
            // If nothing opened, the click is reported as dealt with only when the button is gone,
            // so that the caller does not go on with it.
            return !self;
        }
    }
    if (self && menuBar) {
        menuBar->SetDroppedDownButton(pOpenPopup ? this : nullptr);
    }
    if (pParentWnd) {
        const CRect changed = GetRectWithShadow();
        pParentWnd->RedrawWindow(&changed, nullptr, RDW_INVALIDATE | RDW_FRAME);
    }
    return TRUE;
}

CZavuPopupMenu* CZavuToolbarMenuButton::CreatePopupMenu() {
    return new CZavuPopupMenu;
}

/// Sets the popup's direction, and answers its corner on the screen.
CPoint CZavuToolbarMenuButton::PlacePopup(CWnd* window, CZavuPopupMenu& popup) const {
    const auto onScreen = [window](CPoint point) {
        window->ClientToScreen(&point);
        return point;
    };
    if (const CZavuPopupMenuBar* const bar = GetPopupBar()) {
        CRect parent;
        bar->GetWindowRect(&parent);
        const bool isMirrored = (bar->GetExStyle() & WS_EX_LAYOUTRTL) != 0;
        const int gap = CZavuVisualManager::GetInstance()->GetSubMenuOffset();
        popup.dropDirection = isMirrored ? CZavuPopupMenu::dropLeft : CZavuPopupMenu::dropRight;
        // The horizontal place comes from the edge of the whole menu, the vertical one from the
        // item. With a parent from 100 to 300 and an offset of 2, the popup starts at 302, or at
        // 98 when mirrored.
        return {isMirrored ? parent.left - gap : parent.right + gap, onScreen({0, rect.top - 2}).y};
    }
    if (const auto* const menuBar = dynamic_cast<CZavuMenuBar*>(pParentWnd); menuBar && !menuBar->IsHorizontal()) {
        popup.dropDirection = CZavuPopupMenu::dropRight;
        return onScreen({rect.right, rect.top});
    }
    popup.dropDirection = CZavuPopupMenu::dropBelow;
    return onScreen(bOpenAtSide ? CPoint(rect.right - 1, rect.top)
                                : CPoint(popup.bRightAlign ? rect.right - 1 : rect.left, rect.bottom - 1));
}

BOOL CZavuToolbarMenuButton::OpenPopupMenu(CWnd* window) {
    window = window ? window : pParentWnd;
    if (pOpenPopup || !window) {
        return FALSE;
    }
    HMENU menu = CreateMenu();
    if (!menu && !IsEmptyMenuAllowed()) {
        return FALSE;
    }
    CZavuPopupMenu* const popup = CreatePopupMenu();
    // A popup that brings items of its own needs no handle. The variable is emptied as well, so
    // that Create below does not get a destroyed menu.
    if (!popup || popup->GetMenuItemCount() > 0) {
        ::DestroyMenu(std::exchange(menu, nullptr));
    }
    if (!popup) {
        return FALSE;
    }
    // Both ends are linked before Create, so that the popup can already find its button while its
    // window is being made.
    pOpenPopup = popup;
    popup->pParentBtn = this;
    if (CZavuPopupMenuBar* const bar = GetPopupBar()) {
        bar->OpenSubMenuDelayed(nullptr);  // else it would open again after a quick Escape
    }
    // Its items are updated while it is made, and must ask the window that will get their commands.
    if (pMenuMessageWnd) {
        popup->pMessageWnd = pMenuMessageWnd;
    }
    const CPoint corner = PlacePopup(window, *popup);
    const CZavuWeakPtr<CZavuToolbarMenuButton> self(this);
    // The weak pointer is asked before anything else, as the button may have been destroyed during
    // Create.
    if (!popup->Create(window, corner.x, corner.y, menu, FALSE, FALSE) || !self) {
        return FALSE;
    }
    OnAfterCreatePopupMenu();
    return TRUE;
}

void CZavuToolbarMenuButton::OnMove() {
    // A menu stays open while the user arranges the buttons beside its own.
    if (CZavuToolBar::bCustomizeMode && pOpenPopup && pOpenPopup->m_hWnd && !rect.IsRectEmpty()) {
        pOpenPopup->MoveTo(PlacePopup(pParentWnd, *pOpenPopup));
    }
}

bool CZavuToolbarMenuButton::ClosePopup() {
    if (pOpenPopup && pOpenPopup->m_hWnd) {
        // While a command of the popup runs, both links stay as they are, and the caller learns
        // from false that nothing was closed.
        if (pOpenPopup->IsInCommand()) {
            return false;
        }
        pOpenPopup->bAutoCloseParent = FALSE;
        pOpenPopup->CloseMenu(FALSE);
    }
    // The window goes later, when this button may have another popup, or be gone itself.
    if (CZavuPopupMenu* const popup = std::exchange(pOpenPopup, nullptr)) {
        popup->pParentBtn = nullptr;
    }
    bClosePending = FALSE;
    return true;
}

CRect CZavuToolbarMenuButton::GetRectWithShadow() const {
    const int depth = CZavuVisualManager::GetInstance()->m_nMenuShadowDepth;
    CRect wider = rect;
    wider.InflateRect(depth, depth);
    return wider;
}

void CZavuToolbarMenuButton::OnCancelMode() {
    if (!pOpenPopup) {
        bClosePending = FALSE;
        return;
    }
    // The same test stands in ClosePopup: during a command the items are not cancelled, the popup
    // stays, and nothing is repainted.
    if (pOpenPopup->m_hWnd && !pOpenPopup->IsInCommand()) {
        pOpenPopup->CancelMenuItems();
    }
    if (ClosePopup() && pParentWnd && pParentWnd->m_hWnd) {
        const CRect changed = GetRectWithShadow();
        pParentWnd->InvalidateRect(&changed);
        pParentWnd->UpdateWindow();
    }
}

BOOL CZavuToolbarMenuButton::OnBeforeDrag() {
    if (pOpenPopup) {
        pOpenPopup->CancelMenuItems();
        pOpenPopup->bAutoCloseParent = FALSE;
        // Sent, not posted, so the popup has dealt with it before the drag begins.
        pOpenPopup->SendMessage(WM_CLOSE);
    }
    return TRUE;
}

void CZavuToolbarMenuButton::OnAltDragDrop() {
    const CZavuPopupMenuBar* const bar = GetPopupBar();
    // It passes the word on, up to the outermost menu.
    if (CZavuPopupMenu* const popup = bar ? bar->GetPopup() : nullptr) {
        popup->SaveItemsToParentButton();
    }
}
