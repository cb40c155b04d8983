// What a category tells screen readers. Its children are its panels, counted from 1.

#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/elements/ElementAnswers.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"

// The bar, even while a popup shows the category; coordinates go through GetHostWnd instead, which
// prefers the popup.
CWnd* CZavuRibbonCategory::GetParentWnd() const {
    return pParentRibbonBar;
}

BOOL CZavuRibbonCategory::SetACCData(CWnd*, CZavuAccessibilityData& data) {
    data.Clear();
    data.name = strName;
    data.value = u"Group";
    data.role = ROLE_SYSTEM_TOOLBAR;
    data.location = rect;
    // `rect` is in the client coordinates of the host window. Without a host it stays unconverted.
    if (const CWnd* const window = GetHostWnd()) {
        window->ClientToScreen(&data.location);
    }
    return TRUE;
}

// Clears the data first, so a number out of range leaves it empty and answers FALSE. Child 1 is
// `arPanels[0]`; 0, the category itself, is refused here, which is why accLocation deals with it
// before it calls this.
BOOL CZavuRibbonCategory::OnSetAccData(LONG child) {
    AccData().Clear();
    return child >= 1 && child <= GetPanelCount() && arPanels[child - 1]->SetACCData(GetHostWnd(), AccData());
}

HRESULT CZavuRibbonCategory::get_accParent(IDispatch** parent) {
    return AnswerObject(parent, [this] { return pParentRibbonBar ? pParentRibbonBar->GetStdAccessible() : nullptr; });
}

HRESULT CZavuRibbonCategory::get_accChildCount(LONG* count) {
    return AnswerCount(GetPanelCount(), count);
}

HRESULT CZavuRibbonCategory::get_accChild(VARIANT child, IDispatch** object) {
    return AnswerChild(arPanels, child, object);
}

HRESULT CZavuRibbonCategory::accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) {
    if (!left || !top || !width || !height) {
        return E_INVALIDARG;
    }
    if (child.vt == VT_I4 && child.lVal == CHILDID_SELF) {
        SetACCData(nullptr, AccData());
    } else if (child.vt != VT_I4 || !OnSetAccData(child.lVal)) {
        return S_FALSE;
    }
    *left = AccData().location.left;
    *top = AccData().location.top;
    *width = AccData().location.Width();
    *height = AccData().location.Height();
    return S_OK;
}

HRESULT CZavuRibbonCategory::accNavigate(LONG direction, VARIANT start, VARIANT* end) {
    if (!end || start.vt != VT_I4) {
        return E_INVALIDARG;
    }
    // Set before the ways out below, so that a caller who gets S_FALSE still finds a defined
    // variant.
    end->vt = VT_EMPTY;
    if (IsWayAmongChildren(direction, start)) {
        return AnswerNeighbour(direction, start.lVal, GetPanelCount(), end);
    }
    // From the category itself there is a way only backwards: to the last button beside the tabs
    // or, without such buttons, to the list of tabs.
    if (!pParentRibbonBar || (direction != NAVDIR_LEFT && direction != NAVDIR_PREVIOUS)) {
        return S_FALSE;
    }
    return AnswerNext(end, pParentRibbonBar->tabElements.arButtons.empty()
                               ? pParentRibbonBar->tabList.GetAccessible()
                               : pParentRibbonBar->tabElements.arButtons.back()->GetAccessible());
}

HRESULT CZavuRibbonCategory::accHitTest(LONG left, LONG top, VARIANT* child) {
    if (!child) {
        return E_INVALIDARG;
    }
    // The category is the answer until a panel is found, so S_FALSE comes with a valid child too.
    AnswerNumber(CHILDID_SELF, child);
    CWnd* const window = GetHostWnd();
    CPoint point(left, top);
    if (window) {
        window->ScreenToClient(&point);
    }
    // Without a window the screen point cannot be converted, and comparing it with panel rects
    // would be meaningless.
    CZavuRibbonPanel* const panel = window ? GetPanelFromPoint(point) : nullptr;
    if (!panel) {
        return S_FALSE;
    }
    panel->SetACCData(window, AccData());
    child->vt = VT_DISPATCH;
    child->pdispVal = panel->GetAccessible();
    return S_OK;
}
