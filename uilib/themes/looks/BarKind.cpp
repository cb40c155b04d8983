#include "uilib/themes/looks/BarKind.h"

#include <map>
#include <string_view>

#include "platform/app/core/Wnd.h"

BarKind KindOfBar(const CWnd* window) {
    static const std::map<std::string_view, BarKind> kKinds = {
        {"CReBar", BarKind::ReBar},
        {"CZavuReBar", BarKind::ReBar},
        {"CZavuDockBar", BarKind::DockBar},
        {"CZavuAutoHideDockBar", BarKind::AutoHideDockBar},
        {"CZavuAutoHideToolBar", BarKind::AutoHideToolBar},
        {"CZavuDockingControlBar", BarKind::DockingPane},
        {"CZavuStatusBar", BarKind::StatusBar},
        {"CZavuRibbonBar", BarKind::RibbonBar},
        {"CZavuRibbonStatusBar", BarKind::RibbonStatusBar},
        {"CZavuCaptionBar", BarKind::CaptionBar},
        {"CZavuToolBar", BarKind::ToolBar},
        {"CZavuDropDownToolBar", BarKind::DropDownToolBar},
        {"CZavuMenuBar", BarKind::MenuBar},
        {"CZavuOutlookBarPane", BarKind::OutlookPane},
        {"CZavuOutlookBarToolBar", BarKind::OutlookToolBar},
        {"CZavuToolBox", BarKind::ToolBox},
        {"CZavuToolBoxEx", BarKind::ToolBox},
        {"CZavuToolBoxPage", BarKind::ToolBox},
        {"CZavuPopupMenuBar", BarKind::PopupMenuBar},
        {"CZavuColorBar", BarKind::ColorBar},
        {"CZavuCalculator", BarKind::Calculator},
        {"CZavuCalendarBar", BarKind::CalendarBar},
        {"CZavuRibbonPanelMenuBar", BarKind::RibbonPopupBar},
    };
    for (const CRuntimeClass* type = window ? window->GetRuntimeClass() : nullptr; type; type = type->m_pBaseClass) {
        if (const auto found = kKinds.find(type->m_lpszClassName); found != kKinds.end()) {
            return found->second;
        }
    }
    return BarKind::Other;
}

bool IsReBarOrOnOne(const CWnd* window) {
    return KindOfBar(window) == BarKind::ReBar ||
           (window && window->m_hWnd && KindOfBar(window->GetParent()) == BarKind::ReBar);
}

const CZavuStatusBarState& CZavuStatusBarState::Of(const CWnd* bar) {
    static const struct Usual final : CZavuStatusBarState {
    } usual{};
    const auto* const own = dynamic_cast<const CZavuStatusBarState*>(bar);
    return own ? *own : usual;
}
