// Popup menus that open over a frame, and the ones that the frame fills: the list of its bars, and the buttons of a
// toolbar.

#include <algorithm>

#include "platform/base/text/NumberText.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/frames/FrameImpl.h"
#include "uilib/toolbars/buttons/CustomizeButton.h"
#include "uilib/toolbars/buttons/CustomizeMenuButton.h"
#include "uilib/toolbars/commands/CommandCatalogue.h"
#include "uilib/toolbars/controls/DropDownToolbarButton.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/PopupMenu.h"
#include "uilib/toolbars/res/resource.h"

namespace {

/// For items that stand for a button without a command of its own.
constexpr UINT kStandInCommand = static_cast<UINT>(-20);

// Separators and the chevron are no buttons that a user could add or remove.
bool IsListed(const CZavuToolbarButton& button) {
    return !button.IsSeparator() && !dynamic_cast<const CCustomizeButton*>(&button);
}

/// The names of commands, as the frame's menus have them.
class CommandNames {
public:
    // The menus are read once, on construction. A pane therefore makes one object and hands it to
    // each InsertStandIn.
    explicit CommandNames(CFrameWnd* frame) : m_catalogue(frame, TRUE) { m_catalogue.BuildCategoriesFromMenus(); }
    CString Of(UINT command) const { return m_catalogue.GetCommandName(command); }

private:
    CZavuCommandCatalogue m_catalogue;
};

/// A drop-down toolbar's button is told by the toolbar: its command is only the one that was chosen last, which may
/// have a button of its own.
bool IsSameButton(const CZavuToolbarButton& one, const CZavuToolbarButton& other) {
    const auto* const dropDown = dynamic_cast<const CZavuDropDownToolbarButton*>(&one);
    const auto* const otherDropDown = dynamic_cast<const CZavuDropDownToolbarButton*>(&other);
    // Two drop-downs match by toolbar and two plain buttons by command. One of each never match,
    // even if the drop-down's last choice was command 100 and the plain button is 100 too.
    return dropDown && otherDropDown ? dropDown->GetToolBar() == otherDropDown->GetToolBar()
                                     : !dropDown && !otherDropDown && one.nCommandId == other.nCommandId;
}

bool IsOnBar(const CZavuToolBar& bar, const CZavuToolbarButton& original) {
    return std::ranges::any_of(bar.buttons, [&](const auto& button) { return IsSameButton(*button, original); });
}

// For a button on the bar `index` is its place there; for a missing one it is the place in the
// bar's resetItems. `exists` tells the two apart and becomes the item's check state.
void InsertStandIn(CZavuPopupMenu& pane, const CZavuToolbarButton& button, const CommandNames& names, int index,
                   bool exists) {
    const auto* const dropDown = dynamic_cast<const CZavuDropDownToolbarButton*>(&button);
    // A drop-down uses its label and a button on the bar its own text. A missing button, or an
    // empty text, falls back to the name that the menus give the command.
    const CString ownName = dropDown ? dropDown->GetLabel() : exists ? button.strText : CString();
    const CString label = ownName.IsEmpty() ? names.Of(button.nCommandId) : ownName;
    const bool hasCommand = !dropDown && IsRealCommand(button.nCommandId);
    CZavuCustomizeMenuButton item(hasCommand ? button.nCommandId : kStandInCommand, nullptr, button.GetImage(), label,
                                  button.bUserImage);
    item.SetItem(index, exists, FALSE);
    // Buttons on the bar are appended and so keep its order. A missing one is first tried at its
    // place in resetItems, and goes to the end if the pane refuses that place with -1.
    if (exists || pane.InsertItem(item, index) == -1) {
        pane.InsertItem(item);
    }
}

/// The toolbar whose buttons a pane is to list. `options` is the menu of a chevron, or of a floating frame's caption.
CZavuToolBar* FindToolBarOfPane(CZavuPopupMenu& pane, CZavuPopupMenu& options) {
    CZavuToolBar* fallback = nullptr;
    if (const auto* const chevron = dynamic_cast<CCustomizeButton*>(options.pParentBtn)) {
        fallback = chevron->m_pToolBar;
    } else if (auto* const miniFrame = dynamic_cast<CZavuMiniFrameWnd*>(options.GetOwner());
               miniFrame && !options.pParentBtn) {
        // A floating frame holds one bar, which needs no number to be found. The result is null if
        // that bar is not a toolbar.
        return dynamic_cast<CZavuToolBar*>(miniFrame->GetControlBar());
    } else {
        return nullptr;
    }
    // A chevron also speaks for the other toolbars of its row, whose numbers it has left in the panes.
    const CZavuToolbarButton* const first = pane.GetMenuItem(0);
    // Read from the text of the pane's first item, so the pane must not be emptied before this
    // call. Text that is no number gives 0.
    const int id = first ? _wtoi(first->strText) : 0;
    // A first item "1201" leads to the toolbar with control ID 1201, provided it has a window and
    // a chevron. Without such a toolbar the chevron's own one is used.
    for (CZavuToolBar* const bar : CZavuToolBar::GetAllToolbars()) {
        if (bar->m_hWnd && bar->GetDlgCtrlID() == id && bar->pChevron) {
            return bar;
        }
    }
    return fallback;
}

}  // namespace

// Replaces the item with m_nBarListCommandId by one item for each bar the dock manager lists.
// False only if there is such an item in customize mode, and OnShowPopupMenu then refuses the
// popup.
bool CZavuFrameImpl::FillBarList(CZavuPopupMenu& popup) {
    CZavuPopupMenuBar* const items = popup.GetMenuBar();
    // Stays -1 if no command is set, there is no dock manager or the popup has no such item; there
    // is nothing to fill then, which is no failure.
    int place = m_nBarListCommandId != 0 && m_pFrameDockManager ? items->CommandToIndex(m_nBarListCommandId) : -1;
    if (place < 0) {
        return true;
    }
    if (CZavuToolBar::bCustomizeMode) {
        return false;
    }
    CMenu menu;
    menu.CreatePopupMenu();
    m_pFrameDockManager->BuildControlBarsMenu(menu, m_bBarListToolbarsOnly);
    for (int item = 0; item < static_cast<int>(menu.GetMenuItemCount()); ++item) {
        const UINT id = menu.GetMenuItemID(item);
        // Separators have the ID 0 and stand for no bar.
        const CZavuBaseControlBar* const bar = id != 0 ? m_pFrameDockManager->FindBarByID(id, TRUE) : nullptr;
        if (bar && bar->IsVisible()) {
            menu.CheckMenuItem(id, MF_CHECKED);
        }
    }
    CZavuPopupMenuBar bars;
    bars.ImportFromMenu(menu, TRUE);
    // The placeholder goes first, so that the copies start at its place: with it at 2, three bars
    // land at 2, 3 and 4, and the items after it follow. An empty list just removes it.
    items->RemoveButton(place);
    for (const auto& bar : bars.buttons) {
        items->InsertButtonCopy(*bar, place++);
    }
    return true;
}

void CZavuFrameImpl::FocusOpeningBar(CZavuPopupMenu* popup) const {
    CZavuToolBar* bar = nullptr;
    // Climbs from a submenu to the outermost popup that a button opened, so `bar` ends as the
    // toolbar where the chain began.
    for (; popup && popup->pParentBtn; popup = popup->GetParentPopupMenu()) {
        bar = popup->GetParentToolBar();
    }
    // Only a docked toolbar gets the focus, and not one that has it already. The inside of a popup
    // is a bar as well and is left out.
    if (bar && !dynamic_cast<CZavuPopupMenuBar*>(bar) && bar->IsDocked() && ::GetFocus() != bar->m_hWnd &&
        m_bForceMenuFocus) {
        bar->SetFocus();
    }
}

// FALSE keeps the popup from showing: during smart docking, or if its list of bars cannot be
// filled. A null popup is allowed and just clears pActiveMenu.
BOOL CZavuFrameImpl::OnShowPopupMenu(CZavuPopupMenu* popup) {
    if ((m_pFrameDockManager && m_pFrameDockManager->GetStartedSmartDocking()) || (popup && !FillBarList(*popup))) {
        return FALSE;
    }
    CZavuPopupMenu::pActiveMenu = popup;
    if (popup && IsCustomizePane(popup)) {
        ShowQuickCustomizePane(popup);
    }
    if (popup && !CZavuToolBar::bCustomizeMode) {
        FocusOpeningBar(popup);
    }
    return TRUE;
}

void CZavuFrameImpl::OnClosePopupMenu(CZavuPopupMenu* popup) {
    if (popup && GlobalData().bEnableAccessibility) {
        // The menu mode ends with the popup that a button opened directly. A submenu, or a popup
        // closed by Escape, is reported only as a popup that ended.
        const bool endsMenuMode = popup->pParentBtn && !popup->GetParentPopupMenu() && !popup->bEscapeClosed;
        GlobalData().NotifyWinEvent(endsMenuMode ? EVENT_SYSTEM_MENUEND : EVENT_SYSTEM_MENUPOPUPEND, popup->m_hWnd,
                                    OBJID_WINDOW, CHILDID_SELF);
        // With the focus on the menu bar, accessibility clients have to hear which button is the
        // current one now that the popup is gone.
        if (m_pFrameMenuBar && ::GetFocus() == m_pFrameMenuBar->m_hWnd) {
            m_pFrameMenuBar->NotifyHotButtonFocus();
        }
    }
    // If another popup has become the active one meanwhile, it must stay so.
    if (CZavuPopupMenu::pActiveMenu == popup) {
        CZavuPopupMenu::pActiveMenu = nullptr;
    }
    if (m_pFrameDockManager) {
        m_pFrameDockManager->OnClosePopupMenu();
    }
}

// ---- adding and removing the buttons of a toolbar ----

BOOL CZavuFrameImpl::IsCustomizePane(const CZavuPopupMenu* popup) const {
    const CZavuPopupMenu* const parent = popup->GetParentPopupMenu();
    // The pane is known by its ancestors: a parent opened by the button with the text for adding
    // and removing buttons, or by none, and above it a menu in gutterOptionsMenu mode.
    if (!parent ||
        (parent->pParentBtn && parent->pParentBtn->strText.Find(LibraryString(IDS_ZAVU_ADD_REMOVE_BUTTONS)) < 0)) {
        return FALSE;
    }
    const CZavuPopupMenu* const options = parent->GetParentPopupMenu();
    return options && options->gutterMode == CZavuPopupMenu::gutterOptionsMenu;
}

void CZavuFrameImpl::ShowQuickCustomizePane(CZavuPopupMenu* pane) {
    CZavuPopupMenu* const parent = pane->GetParentPopupMenu();
    CZavuPopupMenu* const options = parent ? parent->GetParentPopupMenu() : nullptr;
    // A pane that becomes the active menu again is filled already, and no longer tells its toolbar.
    const bool isFilled = pane->gutterMode == CZavuPopupMenu::gutterTwoColumns;
    CZavuToolBar* const bar = options && !isFilled ? FindToolBarOfPane(*pane, *options) : nullptr;
    if (!bar) {
        return;
    }
    // Must come after FindToolBarOfPane, which reads the toolbar's number from the items removed
    // here.
    pane->RemoveAllItems();
    // Set before the frame is notified: OnShowCustomizePane takes the toolbar from here and not
    // from its arguments.
    CZavuCustomizeMenuButton::CustomizedToolBar = bar;
    const CommandNames names(m_pOwnerFrame);
    for (int index = 0; index < bar->GetCount(); ++index) {
        if (const CZavuToolbarButton& button = *bar->GetButton(index); IsListed(button)) {
            InsertStandIn(*pane, button, names, index, true);
        }
    }
    const bool hasButtons = pane->GetMenuItemCount() > 0;
    // Also marks the pane as filled; the next call sees gutterTwoColumns and leaves it alone.
    pane->gutterMode = CZavuPopupMenu::gutterTwoColumns;
    NotifyFrameCustomizePane(pane, bar->uiResourceId);

    if (hasButtons) {
        pane->InsertSeparator();
    }
    CZavuCustomizeMenuButton reset(kStandInCommand, nullptr, -1, LibraryString(IDS_ZAVU_RESET_TOOLBAR));
    // kResetIndex stands where other items have a button's index, which tells this item from those
    // for buttons.
    reset.SetItem(CZavuCustomizeMenuButton::kResetIndex, TRUE, FALSE);
    pane->InsertItem(reset);
}

// Goes through the frame so that its class can add to the pane or replace what is offered. FALSE
// if the frame is no CZavuFrameSite.
BOOL CZavuFrameImpl::NotifyFrameCustomizePane(CZavuPopupMenu* pane, UINT toolBarId) {
    auto* const site = dynamic_cast<CZavuFrameSite*>(m_pOwnerFrame);
    return site && site->OnShowCustomizePane(pane, toolBarId);
}

// Adds what the toolbar would have after a reset but lacks now, as unchecked items.
// ShowQuickCustomizePane has already listed the buttons that are on it.
void CZavuFrameImpl::OnShowCustomizePane(CZavuPopupMenu* pane, UINT) {
    const CZavuToolBar* const bar = CZavuCustomizeMenuButton::CustomizedToolBar;
    if (!bar) {
        return;
    }
    const CommandNames names(m_pOwnerFrame);
    for (int index = 0; index < std::ssize(bar->resetItems); ++index) {
        const CZavuToolbarButton& button = *bar->resetItems[index];
        // A menu whose command is one of its own items is on the bar under any of theirs.
        const auto* const menu = dynamic_cast<const CZavuToolbarMenuButton*>(&button);
        // Example: a menu button with command 100 that has 100 among its items may stand on the
        // bar as 101 after another choice. IsOnBar would miss it, so it is not offered as missing.
        const bool isOwnItem = menu && std::ranges::any_of(menu->subItems, [&](const auto& item) {
                                   return item->nCommandId == button.nCommandId;
                               });
        if (IsListed(button) && !isOwnItem && !IsOnBar(*bar, button)) {
            InsertStandIn(*pane, button, names, index, false);
        }
    }
}
