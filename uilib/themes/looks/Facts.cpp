/*
 * Gathers what the looks need to know about a button, bar, tab window, grid or planner view into
 * small structs and yes-or-no answers, so that drawing code need not query the controls itself.
 * Types are told apart by dynamic_cast or KindOfBar. The FactsOf functions give a default struct
 * for a null pointer, and those defaults are not all false: a missing toolbar button counts as
 * horizontal, for example. The structs are snapshots, so they must be taken again when the control
 * changes.
 */
#include "uilib/themes/looks/Facts.h"

#include "platform/app/dialogs/PropertySheet.h"
#include "uilib/controls/pickers/edits/Calculator.h"
#include "uilib/docking/bars/CaptionBar.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/views/PlannerViewMonth.h"
#include "uilib/planner/views/PlannerViewMulti.h"
#include "uilib/tabs/BaseTabWnd.h"
#include "uilib/tabs/panes/outlook/OutlookBarPane.h"
#include "uilib/tabs/panes/tasks/TaskPaneMiniFrameWnd.h"
#include "uilib/toolbars/buttons/CustomizeButton.h"
#include "uilib/toolbars/controls/ToolbarComboBoxButton.h"
#include "uilib/toolbars/menus/PopupMenu.h"

PushButtonFacts FactsOf(CZavuButtonState* button) {
    const CWnd* const window = button ? button->GetControlWnd() : nullptr;
    // A button without a live window gets the defaults, as the calls below need a handle.
    if (!window || !window->m_hWnd) {
        return {};
    }
    // Pressed needs both states, so a button that is pushed but not highlighted doesn't count. The
    // comparisons with FALSE turn BOOL into bool, which the braces would otherwise refuse as
    // narrowing.
    return {.disabled = !window->IsWindowEnabled(),
            .focused = ::GetFocus() == window->m_hWnd,
            .hot = button->IsHighlighted() != FALSE,
            .pressed = button->IsPushed() && button->IsHighlighted(),
            .checked = button->IsChecked() != FALSE,
            .isDefault = button->IsDefaultButton() != FALSE};
}

bool FollowsLook(const CWnd* window) {
    // Casts across to an interface that the window may also implement. A null window, or one
    // without it, gives null and so the answer false.
    const auto* const source = dynamic_cast<const CZavuStyleSource*>(window);
    return source && source->IsVisualManagerStyle();
}

bool IsDialog(const CWnd* window) {
    return dynamic_cast<const CDialog*>(window) || dynamic_cast<const CPropertySheet*>(window);
}

bool IsPopupMenu(const CWnd* window) {
    return dynamic_cast<const CZavuPopupMenu*>(window) != nullptr;
}

bool HasDialogColors(const CWnd* window) {
    // A window that is not a control bar answers false, even if it lies in a dialog.
    const auto* const bar = dynamic_cast<const CZavuBaseControlBar*>(window);
    return bar && bar->HasDialogColors();
}

bool HasDialogColors(const CZavuCalculator* calculator) {
    return calculator && calculator->HasDialogColors();
}

bool HasBackgroundImage(const CWnd* bar) {
    const auto* const page = dynamic_cast<const CZavuOutlookBarPane*>(bar);
    return page && page->HasBackImage();
}

bool IsOnToolBar(const CZavuToolbarComboBoxButton* box) {
    // Both flags must be clear, and a null box answers false.
    return box && !box->m_bStandalone && !box->m_bOfRibbonEdit;
}

ToolButtonFacts FactsOf(const CZavuToolbarButton* button) {
    if (!button) {
        return {};
    }
    // A menu button is either a menu item or a possible droppedFromBar, never both. On a popup bar
    // it is a menuItem even while its own menu is open; on a menu bar with its menu open it is
    // droppedFromBar.
    const bool hasMenu = dynamic_cast<const CZavuToolbarMenuButton*>(button) != nullptr;
    // A button without a parent gets BarKind::Other, which stands first in the enum and so is
    // neither a toolbar nor a popup bar.
    const BarKind bar = KindOfBar(button->pParentWnd);
    return {.style = button->nStyle,
            .bar = bar,
            .horizontal = button->bHorizontal != FALSE,
            .hasMenu = hasMenu,
            .menuItem = hasMenu && IsPopupBar(bar),
            .droppedFromBar = hasMenu && !IsPopupBar(bar) && button->IsDroppedDown(),
            .chevron = dynamic_cast<const CCustomizeButton*>(button) != nullptr,
            .looksDisabled = button->LooksDisabled(CZavuToolBar::bCustomizeMode),
            .isBeingCustomized = CZavuToolBar::bCustomizeMode && !CZavuToolBar::bAltCustomizing && !button->bLocked};
}

// This and the next two functions use the tab window unchecked, so it must not be null.
bool HasTabsAtTop(const CZavuBaseTabWnd* tabWnd) {
    return tabWnd->GetLocation() == CZavuBaseTabWnd::LocationTop;
}

bool HasSlopedTabs(const CZavuBaseTabWnd* tabWnd) {
    return tabWnd->IsSlantOverlapStyle() || tabWnd->IsSlantStyle() || tabWnd->IsRoundedStyle();
}

bool HasShapedTabs(const CZavuBaseTabWnd* tabWnd) {
    return HasSlopedTabs(tabWnd) || tabWnd->HasTabColors();
}

COLORREF ContrastGroundOf(const CZavuBaseTabWnd* tabWnd, int tab) {
    // The tests run from left to right, so the window and the index are checked before
    // GetTabBkColor uses them. A negative tab gives CLR_NONE.
    return tabWnd && tab >= 0 && GlobalData().IsHighContrast() && !tabWnd->IsLabelOnlyStyle()
               ? tabWnd->GetTabBkColor(tab)
               : CLR_NONE;
}

bool HoldsToolBar(const CZavuMiniFrameWnd* miniFrame) {
    // A frame without a control bar gives a null cast and so false.
    return miniFrame && dynamic_cast<const CZavuBaseToolBar*>(miniFrame->GetControlBar());
}

bool IsTasksPaneFrame(const CZavuMiniFrameWnd* miniFrame) {
    return dynamic_cast<const CZavuTaskPaneMiniFrameWnd*>(miniFrame) != nullptr;
}

CaptionBarFacts FactsOf(const CZavuCaptionBar* captionBar) {
    if (!captionBar) {
        return {};
    }
    return {.isMessageBar = captionBar->IsMessageBarMode() != FALSE,
            .hasDialogColors = captionBar->HasDialogColors(),
            .background = captionBar->m_clrBackground,
            .text = captionBar->m_clrText};
}

CaptionBarFacts CaptionBarFactsOf(const CWnd* bar) {
    // The cast gives null for another kind of window, which FactsOf answers with its defaults: no
    // message bar, and CLR_NONE for both colours.
    return FactsOf(dynamic_cast<const CZavuCaptionBar*>(bar));
}

GridFacts FactsOf(const CZavuGridCtrl* grid) {
    if (!grid) {
        return {};
    }
    // A mask for one bit of headerFlags, so the other bits have no effect: 0x140 passes the test
    // and 0x40 fails it.
    constexpr DWORD kFullHeaderLines = 0x100;
    return {.followsLook = grid->IsVisualManagerStyle() != FALSE,
            .hasFocus = grid->HasFocus(),
            .isOutsideDialog = grid->UsesBarColors(),
            .looksDisabled = grid->m_Options.flatGroupRows,
            .hasFullHeaderLines = (grid->m_Options.headerFlags & kFullHeaderLines) != 0};
}

PlannerFacts FactsOf(const CZavuPlannerView* view) {
    if (!view) {
        return {};
    }
    // The three casts are independent, so more than one may be true for a view whose class derives
    // from another. A view without a planner reports CLR_DEFAULT as its background.
    return {.isMonth = dynamic_cast<const CZavuPlannerViewMonth*>(view) != nullptr,
            .isDayFamily = dynamic_cast<const CZavuPlannerViewDay*>(view) != nullptr,
            .isMulti = dynamic_cast<const CZavuPlannerViewMulti*>(view) != nullptr,
            .left = view->GetAppointmentsRect().left,
            .background = view->GetPlanner() ? view->GetPlanner()->GetBackgroundColor() : CLR_DEFAULT};
}
