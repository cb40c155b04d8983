#include "uilib/ribbon/keys/ChosenElement.h"

#include "platform/desktop/Accessibility.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"

void GiveKeys(CZavuBaseRibbonElement& element, bool hasKeys) {
    element.bFocused = hasKeys;
    element.OnSetFocus(hasKeys);
    element.Redraw();
}

void LeaveKeys(CZavuBaseRibbonElement& element) {
    if (element.IsEditActive()) {
        element.bFocused = FALSE;
        element.Redraw();
    } else {
        GiveKeys(element, false);
    }
}

void ReportChosen(CZavuBaseRibbonElement& element) {
    // An edit's window has told of itself when it got the keyboard.
    if (!GlobalData().bEnableAccessibility || element.IsEditActive()) {
        return;
    }
    CWnd* const window = element.GetParentWnd();
    std::vector<int> place;
    if (auto* const bar = dynamic_cast<CZavuRibbonBar*>(window)) {
        place = bar->FindAccessiblePlace(element);
    } else if (auto* const popup = dynamic_cast<CZavuRibbonPanelMenuBar*>(window)) {
        place = popup->FindAccessiblePlace(element);
    }
    // An element of a panel lies too deep for `NotifyWinEvent`.
    if (!place.empty()) {
        desktop::ReportAccessibleEvent({window->m_hWnd, std::move(place)}, EVENT_OBJECT_FOCUS);
    }
}
