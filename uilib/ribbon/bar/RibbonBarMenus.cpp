// The bar's context menus: they change the quick access toolbar, and minimize the bar.

#include "platform/app/core/Menu.h"
#include "platform/base/text/Ampersands.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/bar/RibbonQuickAccessCustomizeButton.h"
#include "uilib/ribbon/bar/res/resource.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/edits/RibbonEditCtrl.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"

namespace {

// What the items of the menus answer.
constexpr UINT kAdd = 1;
// Commands up to this one need an element; ShowElementContextMenu relies on that order when it
// compares with kRemove.
constexpr UINT kRemove = 2;
constexpr UINT kMoveToolbar = 3;
constexpr UINT kMinimize = 4;
// From here on an answer is an index into the default commands plus 100, so the fixed commands
// must stay below it.
constexpr UINT kFirstCommand = 100;

CString OwnText(UINT id) {
    // Has to exist before the text is loaded, and lasts until the function ends.
    const CZavuLocalResource resources;
    CString text;
    text.LoadString(id);
    return text;
}

/// Below a line, if other items are there.
void AddToolbarItems(CMenu& menu, const CZavuRibbonBar& bar) {
    // Adds the line only if one of the items below will follow it.
    if (menu.GetMenuItemCount() > 0 && (bar.IsReplaceFrameCaption() || bar.GetActiveCategory())) {
        menu.AppendMenu(MF_SEPARATOR);
    }
    if (bar.IsReplaceFrameCaption()) {
        menu.AppendMenu(
            MF_STRING, kMoveToolbar,
            OwnText(bar.IsQuickAccessToolbarOnTop() ? IDS_ZAVU_QUICK_ACCESS_BELOW : IDS_ZAVU_QUICK_ACCESS_ABOVE));
    }
    if (bar.GetActiveCategory()) {
        menu.AppendMenu(MF_STRING | (bar.IsMinimized() ? MF_CHECKED : MF_UNCHECKED), kMinimize,
                        OwnText(IDS_ZAVU_MINIMIZE_RIBBON));
    }
}

CString ListName(const CZavuBaseRibbonElement& element) {
    CString name = element.strToolTip.IsEmpty() ? element.strText : AsLabel(element.strToolTip);
    // A tooltip may have several lines, but a menu item has one.
    name.Replace(u"\n", u" ");
    return name;
}

}  // namespace

void CZavuRibbonBar::RunMenuCommand(UINT command, CZavuBaseRibbonElement* element) {
    // Each of the commands may lead to the end of the bar, so it is checked before the bar is
    // touched again.
    const CZavuWeakPtr alive(this);
    switch (command) {
        case kAdd:
            AddToQuickAccessToolbar(element);
            break;
        case kRemove:
            RemoveFromQuickAccessToolbar(element);
            break;
        case kMoveToolbar:
            SetQuickAccessToolbarOnTop(!bQuickAccessToolbarOnTop);
            break;
        case kMinimize:
            ToggleMinimize();
            break;
        // Also the way out for 0, when the menu was closed without a choice.
        default:
            return;
    }
    if (alive) {
        CloseHiddenItems();
    }
}

/// What the quick access toolbar had no room for may be something else now.
void CZavuRibbonBar::CloseHiddenItems() {
    // The toolbar may have no such button.
    if (CZavuRibbonQuickAccessCustomizeButton* const button = quickAccessToolbar.GetCustomizeButton()) {
        button->ClosePopupMenu();
    }
}

BOOL CZavuRibbonBar::OnShowRibbonQATMenu(CWnd* window, int x, int y, CZavuBaseRibbonElement* customizeButton) {
    CMenu menu;
    menu.CreatePopupMenu();
    // Copied, so that the index still fits after the menu has run, whatever happens to the toolbar
    // meanwhile.
    const std::vector<UINT> commands = quickAccessToolbar.defaultState.arCommands;
    const std::vector<UINT> shown = quickAccessToolbar.GetCommands();
    for (size_t i = 0; i < commands.size(); i++) {
        // Entries of 0 and commands without an element get no item, but `i` still counts them. For
        // the commands 11, 0, 12 the items are 100 and 102, and 102 leads back to commands[2],
        // which is 12.
        if (const CZavuBaseRibbonElement* const element =
                commands[i] == 0 ? nullptr : FindByID(commands[i], FALSE, TRUE)) {
            const bool isShown = std::ranges::find(shown, commands[i]) != shown.end();
            menu.AppendMenu(MF_STRING | (isShown ? MF_CHECKED : MF_UNCHECKED), kFirstCommand + i, ListName(*element));
        }
    }
    AddToolbarItems(menu, *this);
    // FALSE tells the caller that no menu was shown.
    if (menu.GetMenuItemCount() == 0) {
        return FALSE;
    }
    // Messages are handled while the menu is open, and the bar may be destroyed by one of them.
    const CZavuWeakPtr alive(this);
    const UINT command = CZavuPopupMenus::TrackMenu(menu, x, y, window, (GetExStyle() & WS_EX_LAYOUTRTL) != 0);
    if (customizeButton) {
        customizeButton->bDroppedDown = customizeButton->bHighlighted = FALSE;
        customizeButton->Redraw();
    }
    if (!alive) {
        return TRUE;
    }
    // Neither adding nor removing is offered as a fixed item in this menu, so no element is
    // needed; 0 ends here as well and does nothing.
    if (command < kFirstCommand) {
        RunMenuCommand(command, nullptr);
        return TRUE;
    }
    const UINT chosen = commands[command - kFirstCommand];
    // Choosing an item switches it: what is on the toolbar now goes, and anything else is added.
    if (CZavuBaseRibbonElement* const item = quickAccessToolbar.FindByID(chosen)) {
        RemoveFromQuickAccessToolbar(item);
    } else if (CZavuBaseRibbonElement* const element = FindByID(chosen, FALSE, TRUE)) {
        AddToQuickAccessToolbar(element);
    }
    if (alive) {
        CloseHiddenItems();
    }
    return TRUE;
}

BOOL CZavuRibbonBar::ShowElementContextMenu(CWnd* window, int x, int y, CZavuBaseRibbonElement* element) {
    CMenu menu;
    menu.CreatePopupMenu();
    // A copy on the toolbar stands for its original, so both offer the same item: removing if the
    // toolbar has it, adding if it may be put there.
    CZavuBaseRibbonElement* const original = element && element->pOriginal ? element->pOriginal.Get() : element;
    if (original && (element->bQuickAccessCopy || quickAccessToolbar.FindCopy(original))) {
        menu.AppendMenu(MF_STRING, kRemove, OwnText(IDS_ZAVU_REMOVE_FROM_QUICK_ACCESS));
    } else if (original && original->CanBeAddedToQuickAccessToolbar()) {
        menu.AppendMenu(MF_STRING, kAdd, OwnText(IDS_ZAVU_ADD_TO_QUICK_ACCESS));
    }
    AddToolbarItems(menu, *this);
    if (menu.GetMenuItemCount() == 0) {
        return FALSE;
    }
    const CZavuWeakPtr alive(this);
    // Held weakly, since the element can disappear while the menu is open.
    const CZavuWeakPtr<CZavuBaseRibbonElement> shown = original;
    const UINT command = CZavuPopupMenus::TrackMenu(menu, x, y, window);
    // Adding and removing need the element to be there still; moving the toolbar and minimizing do
    // not.
    if (alive && command != 0 && (command > kRemove || shown)) {
        // What stands on the toolbar is found by its original.
        RunMenuCommand(command, shown);
    }
    return TRUE;
}

BOOL CZavuRibbonBar::ShowContextMenuAt(CWnd* window, int x, int y) {
    CPoint point(x, y);
    ScreenToClient(&point);
    // An edit control names its element itself; for other windows the element is looked up under
    // the point, which needs client coordinates.
    const auto* const edit = dynamic_cast<const CZavuRibbonEditCtrl*>(window);
    return ShowElementContextMenu(window, x, y, edit ? edit->pEdit.Get() : HitTest(point, TRUE));
}

void CZavuRibbonBar::OnContextMenu(CWnd*, CPoint screen) {
    // A press still under way is ended before the menu opens, and that may destroy the bar.
    if (pPressed) {
        const CZavuWeakPtr alive(this);
        pointer.CallOff();
        if (!alive) {
            return;
        }
    }
    CPoint point = screen;
    CZavuBaseRibbonElement* element = nullptr;
    // Windows sends -1, -1 when the menu is asked for by keyboard. The focused element of the bar
    // is taken, then that of the active category, and the menu opens at its middle, or at the
    // client's corner if there is none.
    if (screen == CPoint(-1, -1)) {
        element = GetFocused();
        element = element || !pActiveCategory ? element : pActiveCategory->GetFocused();
        screen = element ? element->rect.CenterPoint() : CPoint(0, 0);
        ClientToScreen(&screen);
    } else {
        ScreenToClient(&point);
        element = HitTest(point, TRUE, TRUE);
        // The empty part of the caption acts like that of a frame and shows the system menu.
        if (!element && rectCaption.PtInRect(point)) {
            ShowSysMenu(screen);
            return;
        }
    }
    if (element && element->IsCaptionButton()) {
        return;
    }
    // The element and its position have been read by now, so the focus can be given up.
    DeactivateKeyboardFocus(FALSE);
    ShowElementContextMenu(this, screen.x, screen.y, element);
}
