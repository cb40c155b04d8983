/*
 * Sorts windows into the kinds of bar that looks tell apart, using MFC run-time classes. KindOfBar
 * climbs from the window's class to its bases until one is in the table, so a derived bar needs no
 * entry of its own. IsReBarOrOnOne puts the same question to a window and then to its parent. The
 * status bar lookup uses dynamic_cast instead and falls back on a shared default. All three accept
 * a null window.
 */
#include "uilib/themes/looks/BarKind.h"

#include <unordered_map>

#include "platform/app/frames/ReBar.h"
#include "uilib/controls/pickers/colors/ColorBar.h"
#include "uilib/controls/pickers/dates/CalendarBar.h"
#include "uilib/controls/pickers/edits/Calculator.h"
#include "uilib/docking/autohide/AutoHideDockBar.h"
#include "uilib/docking/autohide/AutoHideToolBar.h"
#include "uilib/docking/bars/CaptionBar.h"
#include "uilib/docking/bars/DockBar.h"
#include "uilib/docking/bars/ReBar.h"
#include "uilib/docking/bars/StatusBar.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/bar/RibbonStatusBar.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/tabs/panes/outlook/OutlookBarPane.h"
#include "uilib/tabs/panes/outlook/OutlookBarToolBar.h"
#include "uilib/tabs/panes/toolbox/ToolBox.h"
#include "uilib/tabs/panes/toolbox/ToolBoxEx.h"
#include "uilib/tabs/panes/toolbox/ToolBoxPage.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/controls/DropDownToolBar.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/PopupMenuBar.h"

BarKind KindOfBar(const CWnd* window) {
    // Built once, at the first call, and keyed by the address of each class's run-time record. The
    // order of the entries doesn't matter, as the climb below decides which one wins.
    static const std::unordered_map<const CRuntimeClass*, BarKind> kKinds = {
        {RUNTIME_CLASS(CReBar), BarKind::ReBar},
        {RUNTIME_CLASS(CZavuReBar), BarKind::ReBar},
        {RUNTIME_CLASS(CZavuDockBar), BarKind::DockBar},
        {RUNTIME_CLASS(CZavuAutoHideDockBar), BarKind::AutoHideDockBar},
        {RUNTIME_CLASS(CZavuAutoHideToolBar), BarKind::AutoHideToolBar},
        {RUNTIME_CLASS(CZavuDockingControlBar), BarKind::DockingPane},
        {RUNTIME_CLASS(CZavuStatusBar), BarKind::StatusBar},
        {RUNTIME_CLASS(CZavuRibbonBar), BarKind::RibbonBar},
        {RUNTIME_CLASS(CZavuRibbonStatusBar), BarKind::RibbonStatusBar},
        {RUNTIME_CLASS(CZavuCaptionBar), BarKind::CaptionBar},
        {RUNTIME_CLASS(CZavuToolBar), BarKind::ToolBar},
        {RUNTIME_CLASS(CZavuDropDownToolBar), BarKind::DropDownToolBar},
        {RUNTIME_CLASS(CZavuMenuBar), BarKind::MenuBar},
        {RUNTIME_CLASS(CZavuOutlookBarPane), BarKind::OutlookPane},
        {RUNTIME_CLASS(CZavuOutlookBarToolBar), BarKind::OutlookToolBar},
        {RUNTIME_CLASS(CZavuToolBox), BarKind::ToolBox},
        {RUNTIME_CLASS(CZavuToolBoxEx), BarKind::ToolBox},
        {RUNTIME_CLASS(CZavuToolBoxPage), BarKind::ToolBox},
        {RUNTIME_CLASS(CZavuPopupMenuBar), BarKind::PopupMenuBar},
        {RUNTIME_CLASS(CZavuColorBar), BarKind::ColorBar},
        {RUNTIME_CLASS(CZavuCalculator), BarKind::Calculator},
        {RUNTIME_CLASS(CZavuCalendarBar), BarKind::CalendarBar},
        {RUNTIME_CLASS(CZavuRibbonPanelMenuBar), BarKind::RibbonPopupBar},
    };
    // The nearest class wins: a class derived from CZavuMenuBar gives MenuBar at the second step,
    // whatever bases lie further up. A null window skips the loop and ends as Other.
    for (const CRuntimeClass* type = window ? window->GetRuntimeClass() : nullptr; type; type = type->m_pBaseClass) {
        if (const auto found = kKinds.find(type); found != kKinds.end()) {
            return found->second;
        }
    }
    return BarKind::Other;
}

// The parent is asked only if the window has a handle, which GetParent needs. Only the direct
// parent counts, not a rebar further up.
bool IsReBarOrOnOne(const CWnd* window) {
    return KindOfBar(window) == BarKind::ReBar ||
           (window && window->m_hWnd && KindOfBar(window->GetParent()) == BarKind::ReBar);
}

const CZavuStatusBarState& CZavuStatusBarState::Of(const CWnd* bar) {
    // Static because a reference to it is returned. The empty derived struct just supplies the
    // defaults of CZavuStatusBarState.
    static const struct Usual final : CZavuStatusBarState {
    } usual{};
    // A null bar also gives null here. Otherwise the result refers into the bar itself and is
    // valid only as long as the bar lives.
    const auto* const own = dynamic_cast<const CZavuStatusBarState*>(bar);
    return own ? *own : usual;
}
