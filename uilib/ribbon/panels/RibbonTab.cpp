#include "uilib/ribbon/panels/RibbonTab.h"

#include "platform/app/drawing/Dc.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/base/objects/Archive.h"
#include "platform/base/time/Clock.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonTab, CZavuBaseRibbonElement)

CZavuRibbonBar* CZavuRibbonTab::GetBar() const {
    CZavuRibbonBar* const bar = pParentCategory ? pParentCategory->pParentRibbonBar : nullptr;
    return bar && bar->GetSafeHwnd() ? bar : nullptr;
}

CString CZavuRibbonTab::GetToolTipText() const {
    return bIsTruncated && pParentCategory ? pParentCategory->GetDisplayName() : CString();
}

void CZavuRibbonTab::CopyFrom(const CZavuBaseRibbonElement& source) {
    CZavuBaseRibbonElement::CopyFrom(source);
    if (const auto* const other = dynamic_cast<const CZavuRibbonTab*>(&source)) {
        nTabColor = other->nTabColor;
        nValue2 = other->nValue2;
    }
}

// ---- drawing ----

int CZavuRibbonTab::GetTextWidth(CDC* dc) {
    const CString text = pParentCategory->GetDisplayName(TRUE);
    if (m_nTextWidth < 0 || m_strMeasured != text) {
        CRect measured;
        dc->DrawText(text, &measured, DT_CALCRECT | DT_SINGLELINE | DT_VCENTER);
        m_nTextWidth = measured.Width();
        m_strMeasured = text;
    }
    return m_nTextWidth;
}

CRect CZavuRibbonTab::GetTextRect(CDC* dc) {
    constexpr int kLeastMargin = 4;
    const int margin = std::max<int>(GlobalData().Scale(kLeastMargin), (rect.Width() - GetTextWidth(dc)) / 2);
    CRect place = rect;
    place.DeflateRect(margin, CZavuRibbonCategory::GetPanelSpacing(), margin, 0);
    return place;
}

void CZavuRibbonTab::OnDraw(CDC* dc) {
    if (rect.IsRectEmpty() || !pParentCategory) {
        return;
    }
    const CZavuRibbonBar* const bar = pParentCategory->pParentRibbonBar;
    const BOOL isActive =
        (pParentCategory->bIsActive || GetDroppedDown() == this) && !(bar && bar->bBackstageViewActive);
    const COLORREF color = CZavuVisualManager::GetInstance()->OnDrawRibbonTab(dc, this, isActive);
    const CString text = pParentCategory->GetDisplayName(TRUE);
    if (text.IsEmpty()) {
        return;
    }
    nGlowSize = 0;
    DoDrawText(dc, text, GetTextRect(dc), DT_SINGLELINE | DT_VCENTER, color);
}

void CZavuRibbonTab::Redraw() {
    CZavuRibbonBar* const bar = GetBar();
    if (rect.IsRectEmpty() || !bar) {
        return;
    }
    CRect place = rect;
    place.InflateRect(Scaled(10), Scaled(10));
    bar->RedrawWindow(&place, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW);
}

// ---- key tip ----

CRect CZavuRibbonTab::GetKeyTipRect(CDC* dc, BOOL) {
    const CSize size = GetKeyTipText(dc);
    if (size == CSize(0, 0) || rect.IsRectEmpty() || !pParentCategory) {
        return {};
    }
    const CRect text = GetTextRect(dc);
    return {CPoint(text.CenterPoint().x - size.cx / 2, rect.bottom - Scaled(2)), size};
}

BOOL CZavuRibbonTab::OnKeyTip(BOOL) {
    if (IsDisabled() || !pParentCategory) {
        return FALSE;
    }
    if (pParentCategory->pParentMenuBar) {
        return TRUE;
    }
    if (CZavuRibbonBar* const bar = GetBar()) {
        bar->SetActiveCategory(pParentCategory);
    }
    if (CZavuRibbonBar* const bar = GetBar(); bar && !bar->IsMinimized() && !bar->bNoActiveCategory) {
        bar->ShowKeyTips(pParentCategory.Get(), TRUE);
    }
    return FALSE;
}

// ---- the mouse ----

void CZavuRibbonTab::OnLButtonDown(CPoint) {
    if (CZavuRibbonBar* const bar = GetBar()) {
        m_isActivatedByPress = !pParentCategory->bIsActive && !bar->IsMinimized();
        bar->SetActiveCategory(pParentCategory);
    }
}

void CZavuRibbonTab::OnLButtonDblClk(CPoint) {
    // The press that activated the tab and a quick second one are no double click.
    if (CZavuRibbonBar* const bar = GetBar(); bar && pParentCategory->bIsActive && !m_isActivatedByPress) {
        bar->ToggleMinimize();
    }
}

// ---- screen readers ----

BOOL CZavuRibbonTab::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    CZavuRibbonBar* const bar = GetBar();
    if (!bar) {
        return FALSE;
    }
    CZavuBaseRibbonElement::SetACCData(parent, data);
    data.state = STATE_SYSTEM_FOCUSABLE | STATE_SYSTEM_SELECTABLE;
    if (bar->IsMinimized()) {
        data.state |= STATE_SYSTEM_HASPOPUP;
        data.defaultAction = u"Open";
        if (IsDroppedDown()) {
            data.state |= STATE_SYSTEM_PRESSED | STATE_SYSTEM_SELECTED;
            data.defaultAction = u"Close";
        }
    } else {
        data.state |= pParentCategory->bIsActive ? STATE_SYSTEM_SELECTED : 0;
        data.defaultAction = u"Switch";
    }
    data.state |= IsFocused() ? STATE_SYSTEM_FOCUSED : 0;
    data.name = pParentCategory->GetDisplayName();
    data.role = ROLE_SYSTEM_PAGETAB;
    data.keyboardShortcut = u"Alt, " + strKeys;
    return TRUE;
}

HRESULT CZavuRibbonTab::get_accParent(IDispatch** parent) {
    CZavuRibbonBar* const bar = GetBar();
    if (!parent || !bar) {
        return E_INVALIDARG;
    }
    *parent = bar->tabList.GetAccessible();
    return *parent ? S_OK : S_FALSE;
}

HRESULT CZavuRibbonTab::get_accDefaultAction(VARIANT child, BSTR* action) {
    if (!action) {
        return E_INVALIDARG;
    }
    *action = nullptr;
    if (child.vt != VT_I4 || child.lVal != CHILDID_SELF) {
        return S_FALSE;
    }
    *action = ::SysAllocString(u"Switch");
    return S_OK;
}

HRESULT CZavuRibbonTab::accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) {
    if (!left || !top || !width || !height) {
        return E_INVALIDARG;
    }
    CZavuRibbonBar* const bar = GetBar();
    if (!bar || child.vt != VT_I4 || child.lVal != CHILDID_SELF) {
        return S_FALSE;
    }
    CRect place = rect;
    bar->ClientToScreen(&place);
    *left = place.left;
    *top = place.top;
    *width = place.Width();
    *height = place.Height();
    return S_OK;
}

HRESULT CZavuRibbonTab::accNavigate(LONG direction, VARIANT start, VARIANT* end) {
    if (!end) {
        return E_INVALIDARG;
    }
    end->vt = VT_EMPTY;
    CZavuRibbonBar* const bar = GetBar();
    const bool isBack = direction == NAVDIR_LEFT || direction == NAVDIR_PREVIOUS;
    const bool isForward = direction == NAVDIR_RIGHT || direction == NAVDIR_NEXT;
    if (!bar || start.vt != VT_I4 || start.lVal != CHILDID_SELF || (!isBack && !isForward)) {
        return S_FALSE;
    }
    const CZavuRibbonElements tabs = bar->tabList.GetTabs();
    const auto own = std::ranges::find(tabs, this);
    if (own == tabs.end() || (isBack ? own == tabs.begin() : own + 1 == tabs.end())) {
        return S_FALSE;
    }
    end->vt = VT_DISPATCH;
    end->pdispVal = (*(isBack ? own - 1 : own + 1))->GetAccessible();
    return S_OK;
}

HRESULT CZavuRibbonTab::accHitTest(LONG, LONG, VARIANT* child) {
    if (!child) {
        return E_INVALIDARG;
    }
    child->vt = VT_I4;
    child->lVal = CHILDID_SELF;
    return S_OK;
}
