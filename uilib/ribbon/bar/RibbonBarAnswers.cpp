// What the bar tells screen readers. Its children are the application button, the quick access toolbar, the captions of
// contexts, the tabs, the elements beside them, and the active category.

#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/elements/ElementAnswers.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"

// The order matters: a child's number is its place in this list plus one, and counting, hit
// testing and FindAccessiblePlace each build the list anew. What has an empty rectangle is left
// out and moves the later ones up: without an application button the toolbar is child 1, not 2.
// The list doesn't own its pointers.
std::vector<CZavuBaseAccessibleObject*> CZavuRibbonBar::GetAccessibleChildren() {
    std::vector<CZavuBaseAccessibleObject*> children;
    if (pMainButton && !pMainButton->rect.IsRectEmpty()) {
        children.push_back(pMainButton.get());
    }
    if (!quickAccessToolbar.rect.IsRectEmpty()) {
        children.push_back(&quickAccessToolbar);
    }
    std::vector<CZavuRibbonContextCaption*> captions;
    GetVisibleContextCaptions(captions);
    children.insert(children.end(), captions.begin(), captions.end());
    if (!tabList.GetTabs().empty()) {
        children.push_back(&tabList);
    }
    CZavuRibbonElements elements;
    tabElements.GetVisibleElements(elements);
    for (const auto& element : arExtraElements) {
        element->GetVisibleElements(elements);
    }
    children.insert(children.end(), elements.begin(), elements.end());
    if (pActiveCategory && !pActiveCategory->rect.IsRectEmpty()) {
        children.push_back(pActiveCategory);
    }
    return children;
}

// Gives the numbers that lead from the bar down to the element, counted from 1, or an empty list
// when it can't be reached. The third visible button of a toolbar that is child 2 gives {2, 3}. An
// element of a category has one more step in between, for its panel.
std::vector<int> CZavuRibbonBar::FindAccessiblePlace(const CZavuBaseRibbonElement& element) {
    const auto children = GetAccessibleChildren();
    // The prefix comes by value, so the number added for a failed search is thrown away with it.
    const auto placeIn = [&](const CZavuRibbonElements& group, std::vector<int> place) {
        const auto found = std::ranges::find(group, &element);
        place.push_back(static_cast<int>(found - group.begin()) + 1);
        return found == group.end() ? std::vector<int>() : place;
    };
    for (int number = 1; number <= std::ssize(children); ++number) {
        CZavuBaseAccessibleObject* const child = children[number - 1];
        std::vector<int> place;
        if (child == &element) {
            place = {number};
        } else if (child == &tabList) {
            place = placeIn(tabList.GetTabs(), {number});
        } else if (child == &quickAccessToolbar) {
            CZavuRibbonElements buttons;
            quickAccessToolbar.GetVisibleElements(buttons);
            place = placeIn(buttons, {number});
        } else if (child == pActiveCategory) {
            // The test for an empty place ends the loop at the first hit. Without it the next
            // panel's failed search would overwrite the path.
            for (int panel = 0; panel < pActiveCategory->GetPanelCount() && place.empty(); ++panel) {
                CZavuRibbonElements elements;
                pActiveCategory->GetPanel(panel)->GetVisibleElements(elements);
                place = placeIn(elements, {number, panel + 1});
            }
        }
        if (!place.empty()) {
            return place;
        }
    }
    return {};
}

IAccessible* CZavuRibbonBar::GetStdAccessible() {
    return GetSafeHwnd() ? GetAccessible() : nullptr;
}

HRESULT CZavuRibbonBar::get_accChildCount(LONG* count) {
    return AnswerCount(std::ssize(GetAccessibleChildren()), count);
}

HRESULT CZavuRibbonBar::get_accChild(VARIANT child, IDispatch** object) {
    return AnswerChild(GetAccessibleChildren(), child, object);
}

// Cleared first, so a refused number leaves no data of the former child. Number 0, the bar itself,
// is refused too.
BOOL CZavuRibbonBar::OnSetAccData(LONG child) {
    AccData().Clear();
    const auto children = GetAccessibleChildren();
    return child >= 1 && child <= std::ssize(children) && children[child - 1]->SetACCData(this, AccData());
}

HRESULT CZavuRibbonBar::accHitTest(LONG left, LONG top, VARIANT* child) {
    if (!child) {
        return E_INVALIDARG;
    }
    child->vt = VT_I4;
    child->lVal = CHILDID_SELF;
    const auto children = GetAccessibleChildren();
    // Each child is asked for its location into a fresh record, and the first that contains the
    // point wins. A point between the children stays with the bar, which is still a success.
    for (size_t i = 0; i < children.size(); i++) {
        CZavuAccessibilityData data;
        if (children[i]->SetACCData(this, data) && data.location.PtInRect(CPoint(left, top))) {
            child->lVal = static_cast<LONG>(i) + 1;
            return S_OK;
        }
    }
    return S_OK;
}

HRESULT CZavuRibbonBar::accDoDefaultAction(VARIANT child) {
    return DoDefaultActionOf(GetAccessibleChildren(), child);
}
