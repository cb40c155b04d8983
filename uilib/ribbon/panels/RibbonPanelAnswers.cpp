// What a panel tells screen readers. Its children are the elements that show, counted from 1.

#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/elements/ElementAnswers.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"

namespace {

constexpr LONG kRoleToolBar = ROLE_SYSTEM_TOOLBAR;

CZavuRibbonElements ChildrenOf(CZavuRibbonPanel& panel) {
    CZavuRibbonElements elements;
    panel.GetVisibleElements(elements);
    return elements;
}

bool Has(const CWnd* window) {
    return window && window->GetSafeHwnd();
}

}  // namespace

CWnd* CZavuRibbonPanel::GetParentWnd() const {
    if (pParentMenuBar) {
        return pParentMenuBar;
    }
    return pParentCategory ? pParentCategory->pParentRibbonBar : nullptr;
}

BOOL CZavuRibbonPanel::SetACCData(CWnd*, CZavuAccessibilityData& data) {
    data.Clear();
    data.name = strName;
    data.value = u"Group";
    data.role = kRoleToolBar;
    data.location = rect;
    if (CWnd* const window = GetParentWnd(); Has(window)) {
        window->ClientToScreen(&data.location);
    }
    return TRUE;
}

BOOL CZavuRibbonPanel::OnSetAccData(LONG child) {
    AccData().Clear();
    const CZavuRibbonElements elements = ChildrenOf(*this);
    CWnd* const window = GetParentWnd();
    return Has(window) && child >= 1 && child <= std::ssize(elements) &&
           elements[child - 1]->SetACCData(window, AccData());
}

HRESULT CZavuRibbonPanel::get_accParent(IDispatch** parent) {
    const HRESULT result =
        AnswerObject(parent, [this] { return pParentCategory ? pParentCategory->GetAccessible() : nullptr; });
    return result == S_FALSE ? E_INVALIDARG : result;
}

HRESULT CZavuRibbonPanel::get_accChildCount(LONG* count) {
    return AnswerCount(std::ssize(ChildrenOf(*this)), count);
}

HRESULT CZavuRibbonPanel::accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) {
    if (!left || !top || !width || !height) {
        return E_INVALIDARG;
    }
    if (child.vt != VT_I4 || child.lVal < 0) {
        return S_OK;
    }
    CRect place = rect;
    if (child.lVal == CHILDID_SELF) {
        CWnd* const window = GetParentWnd();
        if (!Has(window)) {
            return S_FALSE;
        }
        window->ClientToScreen(&place);
    } else {
        OnSetAccData(child.lVal);
        place = AccData().location;
    }
    *left = place.left;
    *top = place.top;
    *width = place.Width();
    *height = place.Height();
    return S_OK;
}

HRESULT CZavuRibbonPanel::accNavigate(LONG direction, VARIANT start, VARIANT* end) {
    if (!end || start.vt != VT_I4) {
        return E_INVALIDARG;
    }
    end->vt = VT_EMPTY;
    if (IsWayAmongChildren(direction, start)) {
        return AnswerNeighbour(direction, start.lVal, static_cast<LONG>(ChildrenOf(*this).size()), end);
    }
    const int step = direction == NAVDIR_LEFT || direction == NAVDIR_PREVIOUS ? -1
                     : direction == NAVDIR_RIGHT || direction == NAVDIR_NEXT  ? 1
                                                                              : 0;
    const int own = pParentCategory ? pParentCategory->GetPanelIndex(this) : -1;
    const int next = own + step;
    if (step == 0 || own < 0 || next < 0 || next >= pParentCategory->GetPanelCount()) {
        return S_FALSE;
    }
    return AnswerNext(end, pParentCategory->GetPanel(next)->GetAccessible());
}

HRESULT CZavuRibbonPanel::accHitTest(LONG left, LONG top, VARIANT* child) {
    if (!child) {
        return E_INVALIDARG;
    }
    AnswerNumber(CHILDID_SELF, child);
    CWnd* const window = GetParentWnd();
    if (!Has(window)) {
        return S_FALSE;
    }
    CPoint point(left, top);
    window->ScreenToClient(&point);
    const CZavuRibbonElements elements = ChildrenOf(*this);
    const auto hit = std::ranges::find_if(elements, [&](const auto* element) { return element->rect.PtInRect(point); });
    if (hit != elements.end()) {
        child->lVal = static_cast<LONG>(hit - elements.begin()) + 1;
        (*hit)->SetACCData(window, AccData());
    }
    return S_OK;
}

HRESULT CZavuRibbonPanel::accDoDefaultAction(VARIANT child) {
    return DoDefaultActionOf(ChildrenOf(*this), child);
}
