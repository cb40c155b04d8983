#include "uilib/themes/looks/Facts.h"

#include "platform/app/dialogs/PropertySheet.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/views/PlannerViewMonth.h"
#include "uilib/planner/views/PlannerViewMulti.h"
#include "uilib/tabs/BaseTabWnd.h"
#include "uilib/toolbars/buttons/CustomizeButton.h"
#include "uilib/toolbars/menus/PopupMenu.h"

PushButtonFacts FactsOf(CZavuButtonState* button) {
    const CWnd* const window = button ? button->GetControlWnd() : nullptr;
    if (!window || !window->m_hWnd) {
        return {};
    }
    return {.disabled = !window->IsWindowEnabled(),
            .focused = ::GetFocus() == window->m_hWnd,
            .hot = button->IsHighlighted() != FALSE,
            .pressed = button->IsPushed() && button->IsHighlighted(),
            .checked = button->IsChecked() != FALSE,
            .isDefault = button->IsDefaultButton() != FALSE};
}

bool FollowsLook(const CWnd* window) {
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
    const auto* const bar = dynamic_cast<const CZavuBaseControlBar*>(window);
    return bar && bar->HasDialogColors();
}

bool HasDialogColors(const CZavuCalculator*) {
    // TODO(pickers): ask the calculator's bar.
    return false;
}

bool HasBackgroundImage(const CWnd* bar) {
    // TODO(tabs): only a page that has such a picture.
    return KindOfBar(bar) == BarKind::OutlookPane;
}

ToolButtonFacts FactsOf(const CZavuToolbarButton* button) {
    if (!button) {
        return {};
    }
    const bool hasMenu = dynamic_cast<const CZavuToolbarMenuButton*>(button) != nullptr;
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

bool HasTabsAtTop(const CZavuBaseTabWnd* tabWnd) {
    return tabWnd->GetLocation() == CZavuBaseTabWnd::LocationTop;
}

bool HasSlopedTabs(const CZavuBaseTabWnd* tabWnd) {
    return tabWnd->IsSlantOverlapStyle() || tabWnd->IsSlantStyle() || tabWnd->IsRoundedStyle();
}

bool HasShapedTabs(const CZavuBaseTabWnd* tabWnd) {
    return HasSlopedTabs(tabWnd) || tabWnd->HasTabColors();
}

bool HoldsToolBar(const CZavuMiniFrameWnd*) {
    // TODO(docking): ask the frame's bar.
    return false;
}

bool IsTasksPaneFrame(const CZavuMiniFrameWnd*) {
    // TODO(tabs): the frame of the tasks pane.
    return false;
}

CaptionBarFacts FactsOf(const CZavuCaptionBar*) {
    // TODO(frames): read the caption bar, here and from a window.
    return {};
}

CaptionBarFacts CaptionBarFactsOf(const CWnd*) {
    return {};
}

GridFacts FactsOf(const CZavuGridCtrl* grid) {
    if (!grid) {
        return {};
    }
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
    return {.isMonth = dynamic_cast<const CZavuPlannerViewMonth*>(view) != nullptr,
            .isDayFamily = dynamic_cast<const CZavuPlannerViewDay*>(view) != nullptr,
            .isMulti = dynamic_cast<const CZavuPlannerViewMulti*>(view) != nullptr,
            .left = view->GetAppointmentsRect().left,
            .background = view->GetPlanner() ? view->GetPlanner()->GetBackgroundColor() : CLR_DEFAULT};
}
