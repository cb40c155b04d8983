#include "uilib/ribbon/elements/RibbonButton.h"
#include "uilib/ribbon/elements/Search.h"
#include "uilib/ribbon/galleries/RibbonPaletteButton.h"
#include "uilib/ribbon/galleries/RibbonPaletteIcon.h"
#include "uilib/ribbon/panels/RibbonPanel.h"

namespace {

enum class PaletteArea { Top, Icons, Bottom };

PaletteArea AreaOf(const CZavuBaseRibbonElement& element) {
    return dynamic_cast<const CZavuRibbonPaletteIcon*>(&element) ? PaletteArea::Icons
           : element.bGalleryItem                                ? PaletteArea::Top
                                                                 : PaletteArea::Bottom;
}

}  // namespace

CZavuBaseRibbonElement* CZavuRibbonPanel::HitTest(CPoint point, BOOL captionCounts) {
    if (IsAt(collapsedButton, point)) {
        return &collapsedButton;
    }
    if (IsAt(launchButton, point)) {
        return &launchButton;
    }
    for (const auto& element : arElements) {
        if (IsAt(*element, point)) {
            return element->HitTest(point);
        }
        if (CZavuBaseRibbonElement* const item = element->GetBackstageSubItem(); item && IsAt(*item, point)) {
            return item;
        }
    }
    return captionCounts && rectCaption.PtInRect(point) ? &collapsedButton : nullptr;
}

int CZavuRibbonPanel::HitTestEx(CPoint point) const {
    const auto found = std::ranges::find_if(arElements, [&](const auto& element) { return IsAt(*element, point); });
    return found == arElements.end() ? -1 : static_cast<int>(found - arElements.begin());
}

CZavuBaseRibbonElement* CZavuRibbonPanel::FindByID(UINT id, BOOL excludeMenuItems) {
    if (CZavuBaseRibbonElement* const found = FirstOf(arElements, [&](CZavuBaseRibbonElement& element) {
            return excludeMenuItems ? element.FindByIDNonMenu(id) : element.FindByID(id);
        })) {
        return found;
    }
    if (CZavuBaseRibbonElement* const found = launchButton.FindByID(id)) {
        return found;
    }
    return collapsedButton.nID == id ? &collapsedButton : nullptr;
}

BOOL CZavuRibbonPanel::HasElement(const CZavuBaseRibbonElement* element) const {
    return std::ranges::any_of(arElements, [&](const auto& own) { return own->Find(element) != nullptr; });
}

void CZavuRibbonPanel::GetElements(CZavuRibbonElements& elements) {
    for (const auto& element : arElements) {
        element->GetElements(elements);
    }
    if (launchButton.nID != 0) {
        elements.push_back(&launchButton);
    }
    if (!IsMainPanel()) {
        elements.push_back(&collapsedButton);
    }
}

void CZavuRibbonPanel::GetElementsByID(UINT id, CZavuRibbonElements& elements) {
    for (const auto& element : arElements) {
        element->GetElementsByID(id, elements);
    }
    collapsedButton.GetElementsByID(id, elements);
    launchButton.GetElementsByID(id, elements);
}

void CZavuRibbonPanel::GetElementsByText(const CString& text, CZavuRibbonElements& elements, DWORD flag) {
    for (const auto& element : arElements) {
        element->GetElementsByText(text, elements, flag);
    }
    if (!IsMainPanel() && !IsBackstageViewPanel()) {
        collapsedButton.GetElementsByText(text, elements, flag);
        launchButton.GetElementsByText(text, elements, flag);
    }
}

void CZavuRibbonPanel::GetVisibleElements(CZavuRibbonElements& elements) {
    CZavuBaseRibbonElement* page = nullptr;
    for (const auto& element : arElements) {
        element->GetVisibleElements(elements);
        if (CZavuBaseRibbonElement* const item = element->GetBackstageSubItem(); item && !item->rect.IsRectEmpty()) {
            page = item;
        }
    }
    if (page) {
        elements.push_back(page);
    }
    collapsedButton.GetVisibleElements(elements);
    launchButton.GetVisibleElements(elements);
}

CZavuBaseRibbonElement* CZavuRibbonPanel::GetFirstTabStop() const {
    const auto first = [](CZavuBaseRibbonElement& element) { return element.GetFirstTabStop(); };
    if (pPaletteButton) {
        for (const PaletteArea area : {PaletteArea::Top, PaletteArea::Icons}) {
            const auto isThere = [area](const auto& element) { return AreaOf(*element) == area; };
            if (CZavuBaseRibbonElement* const found = FirstOf(arElements | std::views::filter(isThere), first)) {
                return found;
            }
        }
    }
    return FirstOf(arElements, first);
}

CZavuBaseRibbonElement* CZavuRibbonPanel::GetLastTabStop() const {
    const auto backwards = arElements | std::views::reverse;
    if (pPaletteButton) {
        for (const PaletteArea area : {PaletteArea::Bottom, PaletteArea::Icons}) {
            const auto isThere = [area](const auto& element) { return AreaOf(*element) == area; };
            if (CZavuBaseRibbonElement* const found =
                    FirstOf(backwards | std::views::filter(isThere),
                            [](CZavuBaseRibbonElement& element) { return element.GetFirstTabStop(); })) {
                return found;
            }
        }
    }
    return FirstOf(backwards, [](CZavuBaseRibbonElement& element) { return element.GetLastTabStop(); });
}

CZavuBaseRibbonElement* CZavuRibbonPanel::GetPressed() const {
    return FirstOf(arElements, [](CZavuBaseRibbonElement& element) { return element.GetPressed(); });
}

CZavuBaseRibbonElement* CZavuRibbonPanel::GetDroppedDown() {
    if (CZavuBaseRibbonElement* const open = IsCollapsed() ? collapsedButton.GetDroppedDown() : nullptr) {
        return open;
    }
    return FirstOf(arElements, [](CZavuBaseRibbonElement& element) { return element.GetDroppedDown(); });
}

CZavuBaseRibbonElement* CZavuRibbonPanel::GetFocused() {
    if (IsCollapsed() && collapsedButton.IsFocused()) {
        return &collapsedButton;
    }
    if (launchButton.IsFocused()) {
        return &launchButton;
    }
    return FirstOf(arElements, [](CZavuBaseRibbonElement& element) { return element.GetFocused(); });
}
