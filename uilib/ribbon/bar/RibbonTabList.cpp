#include "uilib/ribbon/bar/RibbonTabList.h"

#include "platform/base/objects/Archive.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/elements/ElementAnswers.h"
#include "uilib/ribbon/panels/RibbonCategory.h"

IMPLEMENT_DYNCREATE(CZavuRibbonTabList, CZavuRibbonButtonsGroup)

CZavuRibbonElements CZavuRibbonTabList::GetTabs() const {
    CZavuRibbonElements tabs;
    if (pRibbonBar) {
        for (const auto& category : pRibbonBar->arCategories) {
            if (!category->tab.rect.IsRectEmpty()) {
                tabs.push_back(&category->tab);
            }
        }
    }
    return tabs;
}

BOOL CZavuRibbonTabList::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    data.Clear();
    data.name = u"Ribbon Tabs";
    data.role = ROLE_SYSTEM_PAGETABLIST;
    for (const CZavuBaseRibbonElement* const tab : GetTabs()) {
        data.location |= tab->rect;
    }
    if (parent && parent->GetSafeHwnd()) {
        parent->ClientToScreen(&data.location);
    }
    return TRUE;
}

BOOL CZavuRibbonTabList::OnSetAccData(LONG child) {
    AccData().Clear();
    const CZavuRibbonElements tabs = GetTabs();
    return child >= 1 && child <= std::ssize(tabs) && tabs[child - 1]->SetACCData(pRibbonBar, AccData());
}

HRESULT CZavuRibbonTabList::get_accParent(IDispatch** parent) {
    return AnswerObject(parent, [this] { return pRibbonBar ? pRibbonBar->GetStdAccessible() : nullptr; });
}

HRESULT CZavuRibbonTabList::get_accChildCount(LONG* count) {
    return AnswerCount(std::ssize(GetTabs()), count);
}

HRESULT CZavuRibbonTabList::get_accChild(VARIANT child, IDispatch** object) {
    return AnswerChild(GetTabs(), child, object);
}

HRESULT CZavuRibbonTabList::accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) {
    return CZavuAccessibleAnswers::accLocation(left, top, width, height, child);
}

HRESULT CZavuRibbonTabList::accNavigate(LONG direction, VARIANT start, VARIANT* end) {
    if (!end || start.vt != VT_I4) {
        return E_INVALIDARG;
    }
    end->vt = VT_EMPTY;
    if (IsWayAmongChildren(direction, start)) {
        return AnswerNeighbour(direction, start.lVal, static_cast<LONG>(GetTabs().size()), end);
    }
    if (!pRibbonBar) {
        return S_FALSE;
    }
    IDispatch* next = nullptr;
    if (direction == NAVDIR_LEFT || direction == NAVDIR_PREVIOUS) {
        next = pRibbonBar->quickAccessToolbar.GetAccessible();
    } else if (direction != NAVDIR_RIGHT && direction != NAVDIR_NEXT) {
        return S_FALSE;
    } else if (!pRibbonBar->tabElements.arButtons.empty()) {
        next = pRibbonBar->tabElements.arButtons.front()->GetAccessible();
    } else if (pRibbonBar->pActiveCategory) {
        next = pRibbonBar->pActiveCategory->GetAccessible();
    }
    return AnswerNext(end, next);
}

HRESULT CZavuRibbonTabList::accHitTest(LONG left, LONG top, VARIANT* child) {
    if (!child) {
        return E_INVALIDARG;
    }
    AnswerNumber(CHILDID_SELF, child);
    CPoint point(left, top);
    if (pRibbonBar && pRibbonBar->GetSafeHwnd()) {
        pRibbonBar->ScreenToClient(&point);
    }
    const CZavuRibbonElements tabs = GetTabs();
    const auto hit = std::ranges::find_if(tabs, [&](const auto* tab) { return tab->rect.PtInRect(point); });
    if (hit != tabs.end()) {
        child->lVal = static_cast<LONG>(hit - tabs.begin()) + 1;
    }
    return S_OK;
}

HRESULT CZavuRibbonTabList::accDoDefaultAction(VARIANT child) {
    return DoDefaultActionOf(GetTabs(), child);
}
