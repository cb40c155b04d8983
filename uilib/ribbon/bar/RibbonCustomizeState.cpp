#include "uilib/ribbon/bar/RibbonCustomizeState.h"

#include <algorithm>

#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"

namespace {

constexpr int kNone = -1;
/// Hidden panels come last, so that they are out of the way when the user shows them again.
constexpr int kHiddenPosition = 9999;

}  // namespace

int CZavuRibbonCustomizeState::GetPanelKey(const CZavuRibbonPanel* panel) {
    const CZavuRibbonCategory* const category = panel->pParentCategory;
    if (panel->nKey <= 0 || !category || category->nKey < 0) {
        return kNone;
    }
    return (panel->nKey << 16) | (category->nKey & 0xFFFF);
}

BOOL CZavuRibbonCustomizeState::IsCategoryHidden(const CZavuRibbonCategory* category) const {
    return category->nKey > 0 && std::ranges::find(arHiddenCategories, category->nKey) != arHiddenCategories.end();
}

BOOL CZavuRibbonCustomizeState::IsPanelHidden(const CZavuRibbonPanel* panel) const {
    const int key = arHiddenPanels.empty() ? kNone : GetPanelKey(panel);
    return key != kNone && std::ranges::find(arHiddenPanels, key) != arHiddenPanels.end();
}

BOOL CZavuRibbonCustomizeState::GetCategoryName(const CZavuRibbonCategory* category, CString& name) const {
    if (category->nKey <= 0) {
        return FALSE;
    }
    if (const CZavuRibbonCustomCategory* const own = FindUserCategory(category->nKey)) {
        name = own->strName;
        return TRUE;
    }
    return LookupName(mapCategoryNames, category->nKey, name);
}

BOOL CZavuRibbonCustomizeState::GetPanelName(const CZavuRibbonPanel* panel, CString& name) const {
    const int key = GetPanelKey(panel);
    return key != kNone && LookupName(mapPanelNames, key, name);
}

int CZavuRibbonCustomizeState::GetPanelOrder(const CZavuRibbonPanel* panel) const {
    const int key = GetPanelKey(panel);
    const auto found = key == kNone ? mapPanelOrder.end() : mapPanelOrder.find(key);
    return found == mapPanelOrder.end() ? kNone : found->second;
}

std::vector<CZavuRibbonPanel*> CZavuRibbonCustomizeState::GetPanelsInOrder(
    const std::vector<CZavuRibbonPanel*>& panels) const {
    const std::map<int, int> positions = GetAllPositions(panels);
    std::vector<CZavuRibbonPanel*> ordered = panels;
    std::ranges::stable_sort(ordered, {}, [&](const auto* panel) {
        const auto found = positions.find(GetPanelKey(panel));
        return found == positions.end() ? kNone : found->second;
    });
    return ordered;
}

/// Every panel with a key gets a position. Those that have one keep their order; a new one follows its predecessor.
std::map<int, int> CZavuRibbonCustomizeState::GetAllPositions(const std::vector<CZavuRibbonPanel*>& panels) const {
    std::map<int, int> positions = mapPanelOrder;
    int last = kNone;
    for (const CZavuRibbonPanel* const panel : panels) {
        const int key = GetPanelKey(panel);
        if (key == kNone) {
            continue;
        }
        if (const auto found = positions.find(key); found != positions.end()) {
            last = found->second < kHiddenPosition ? found->second : last;
            continue;
        }
        if (IsPanelHidden(panel)) {
            positions[key] = kHiddenPosition;
            continue;
        }
        last++;
        for (const CZavuRibbonPanel* const other : panels) {
            const auto found = positions.find(GetPanelKey(other));
            if (found != positions.end() && found->second >= last && found->second < kHiddenPosition) {
                found->second++;
            }
        }
        positions[key] = last;
    }
    return positions;
}

CZavuRibbonCustomCategory* CZavuRibbonCustomizeState::FindUserCategory(int key) const {
    const auto found = std::ranges::find(arUserCategories, key, [](const auto& own) { return own->nKey; });
    return found == arUserCategories.end() ? nullptr : found->get();
}

BOOL CZavuRibbonCustomizeState::LookupName(const std::map<int, CString>& names, int key, CString& name) {
    const auto found = names.find(key);
    if (found == names.end()) {
        return FALSE;
    }
    name = found->second;
    return TRUE;
}
