#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/elements/Search.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/toolbars/menus/PopupMenu.h"

CZavuBaseRibbonElement* CZavuRibbonCategory::HitTest(CPoint point, BOOL panelCaption) {
    if (CZavuBaseRibbonElement* const arrow = HitTestScrollButtons(point)) {
        return arrow;
    }
    CZavuRibbonPanel* const panel = GetPanelFromPoint(point);
    return panel ? panel->HitTest(point, panelCaption) : nullptr;
}

CZavuBaseRibbonElement* CZavuRibbonCategory::HitTestScrollButtons(CPoint point) {
    return IsAt(scrollLeft, point) ? &scrollLeft : IsAt(scrollRight, point) ? &scrollRight : nullptr;
}

CZavuRibbonPanel* CZavuRibbonCategory::GetPanelFromPoint(CPoint point) const {
    const auto found = std::ranges::find_if(arPanels, [&](const auto& panel) { return panel->rect.PtInRect(point); });
    return found == arPanels.end() ? nullptr : found->get();
}

CZavuRibbonPanel* CZavuRibbonCategory::FindPanelWithElem(const CZavuBaseRibbonElement* element) const {
    const auto found = std::ranges::find_if(arPanels, [&](const auto& panel) { return panel->HasElement(element); });
    return found == arPanels.end() ? nullptr : found->get();
}

CZavuBaseRibbonElement* CZavuRibbonCategory::FindByID(UINT id, BOOL visibleOnly, BOOL excludeMenuItems) const {
    if (!visibleOnly) {
        for (const auto& element : arHiddenElements) {
            if (element->nID == id) {
                return element.get();
            }
        }
    }
    return FirstOf(arPanels, [&](CZavuRibbonPanel& panel) { return panel.FindByID(id, excludeMenuItems); });
}

void CZavuRibbonCategory::GetElementsByID(UINT id, CZavuRibbonElements& elements) const {
    for (const auto& panel : arPanels) {
        panel->GetElementsByID(id, elements);
    }
    for (const auto& element : arHiddenElements) {
        element->GetElementsByID(id, elements);
    }
}

void CZavuRibbonCategory::GetElementsByText(const CString& text, CZavuRibbonElements& elements, DWORD flag) const {
    for (const auto& panel : arPanels) {
        panel->GetElementsByText(text, elements, flag);
    }
    for (const auto& element : arHiddenElements) {
        element->GetElementsByText(text, elements, flag);
    }
}

void CZavuRibbonCategory::GetElements(CZavuRibbonElements& elements) const {
    for (const auto& panel : arPanels) {
        panel->GetElements(elements);
    }
}

void CZavuRibbonCategory::GetVisibleElements(CZavuRibbonElements& elements) const {
    elements.clear();
    for (const auto& panel : arPanels) {
        panel->GetVisibleElements(elements);
    }
    for (const auto& element : arHiddenElements) {
        elements.push_back(element.get());
    }
}

CZavuBaseRibbonElement* CZavuRibbonCategory::GetDroppedDown() const {
    return FirstOf(arPanels, [](CZavuRibbonPanel& panel) { return panel.GetDroppedDown(); });
}

CZavuBaseRibbonElement* CZavuRibbonCategory::GetFocused() const {
    return FirstOf(arPanels, [](CZavuRibbonPanel& panel) { return panel.GetFocused(); });
}

CZavuBaseRibbonElement* CZavuRibbonCategory::GetParentButton() const {
    const CZavuPopupMenu* const popup = pParentMenuBar ? pParentMenuBar->GetPopup() : nullptr;
    return popup ? dynamic_cast<CZavuBaseRibbonElement*>(popup->pParentRibbonElement) : nullptr;
}

BOOL CZavuRibbonCategory::IsMainButtonTabStyle() const {
    return pParentRibbonBar && pParentRibbonBar->IsMainButtonTabStyle();
}
