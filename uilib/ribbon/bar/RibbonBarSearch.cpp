#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/RibbonFloaty.h"

/// Those that are not among the bar's tabs too.
std::vector<CZavuRibbonCategory*> CZavuRibbonBar::GetAllCategories() const {
    std::vector<CZavuRibbonCategory*> categories;
    for (CZavuRibbonCategory* const category : {pMainCategory.get(), pBackstageCategory.get()}) {
        if (category) {
            categories.push_back(category);
        }
    }
    for (const auto& category : arCategories) {
        categories.push_back(category.get());
    }
    return categories;
}

CZavuBaseRibbonElement* CZavuRibbonBar::FindByID(UINT id, BOOL visibleOnly, BOOL skipQuickAccess,
                                                 BOOL skipMenuItems) const {
    // Searching changes nothing; elements just do not promise that.
    auto& self = const_cast<CZavuRibbonBar&>(*this);
    if (!skipQuickAccess) {
        if (CZavuBaseRibbonElement* const found = self.quickAccessToolbar.FindByID(id)) {
            return found;
        }
    }
    for (const CZavuRibbonCategory* const category : {pMainCategory.get(), pBackstageCategory.get()}) {
        if (CZavuBaseRibbonElement* const found = category ? category->FindByID(id, visibleOnly, TRUE) : nullptr) {
            return found;
        }
    }
    for (const auto& element : arExtraElements) {
        if (!visibleOnly || !element->rect.IsRectEmpty()) {
            if (CZavuBaseRibbonElement* const found = element->FindByID(id)) {
                return found;
            }
        }
    }
    for (const auto& category : arCategories) {
        if (!visibleOnly || IsCategoryShown(category.get())) {
            if (CZavuBaseRibbonElement* const found = category->FindByID(id, visibleOnly, skipMenuItems)) {
                return found;
            }
        }
    }
    return self.tabElements.FindByID(id);
}

void CZavuRibbonBar::GetElementsByID(UINT id, CZavuRibbonElements& elements, BOOL withMiniToolbar) const {
    auto& self = const_cast<CZavuRibbonBar&>(*this);
    elements.clear();
    for (const CZavuRibbonCategory* const category : GetAllCategories()) {
        category->GetElementsByID(id, elements);
    }
    self.quickAccessToolbar.GetElementsByID(id, elements);
    self.tabElements.GetElementsByID(id, elements);
    if (CZavuRibbonFloaty* const floaty = withMiniToolbar ? CZavuRibbonFloaty::GetCurrent() : nullptr;
        floaty && floaty->GetSafeHwnd() && floaty->wndRibbonBar.GetPanel()) {
        floaty->wndRibbonBar.GetPanel()->GetElementsByID(id, elements);
    }
}

void CZavuRibbonBar::GetElementsByText(const CString& text, CZavuRibbonElements& elements, DWORD flag) const {
    elements.clear();
    for (const CZavuRibbonCategory* const category : GetAllCategories()) {
        category->GetElementsByText(text, elements, flag);
    }
    const_cast<CZavuRibbonBar&>(*this).tabElements.GetElementsByText(text, elements, flag);
}

template <class Answer>
CZavuBaseRibbonElement* CZavuRibbonBar::FirstOfOwn(Answer answer) {
    if (CZavuBaseRibbonElement* const found = pMainButton ? answer(*pMainButton) : nullptr) {
        return found;
    }
    if (CZavuBaseRibbonElement* const found = answer(quickAccessToolbar)) {
        return found;
    }
    for (const auto& category : arCategories) {
        if (CZavuBaseRibbonElement* const found = answer(category->tab)) {
            return found;
        }
    }
    for (const auto& element : arExtraElements) {
        if (CZavuBaseRibbonElement* const found = answer(*element)) {
            return found;
        }
    }
    return answer(tabElements);
}

CZavuBaseRibbonElement* CZavuRibbonBar::GetDroppedDown() {
    return FirstOfOwn([](CZavuBaseRibbonElement& element) { return element.GetDroppedDown(); });
}

CZavuBaseRibbonElement* CZavuRibbonBar::GetFocused() {
    return FirstOfOwn([](CZavuBaseRibbonElement& element) { return element.GetFocused(); });
}

BOOL CZavuRibbonBar::ReplaceByID(UINT id, const CZavuBaseRibbonElement& element) {
    bool hasReplaced = false;
    const auto replaceIn = [&](CZavuOwnRibbonElements& owner) {
        for (auto& own : owner) {
            auto copy = element.Clone();
            if (!copy) {
                return;
            }
            if (own->nID == id) {
                CZavuBaseRibbonElement::Replace(own, std::move(copy));
                hasReplaced = true;
            } else if (own->ReplaceByID(id, copy) || (copy && own->ReplaceSubItemByID(id, copy, TRUE))) {
                hasReplaced = true;
            }
        }
    };
    for (CZavuRibbonCategory* const category : GetAllCategories()) {
        for (const auto& panel : category->arPanels) {
            replaceIn(panel->arElements);
        }
        replaceIn(category->arHiddenElements);
    }
    replaceIn(tabElements.arButtons);
    if (hasReplaced) {
        quickAccessToolbar.RelinkCopies();
        CleanUpSizes();
        LayOutFrame();
    }
    return hasReplaced;
}
