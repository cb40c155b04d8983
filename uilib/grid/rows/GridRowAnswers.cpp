// What a row tells screen readers.

#include "uilib/grid/GridCtrl.h"

namespace {

constexpr LONG kHeaderChild = 1;

bool IsNumber(const VARIANT& child) {
    return child.vt == VT_I4;
}

}  // namespace

CWnd* CZavuGridRow::GetParentWnd() const {
    return m_pGrid;
}

LONG CZavuGridRow::GetChildOfItem(int column) const {
    return column + (m_pGrid && m_pGrid->m_Options.rowHeader ? kHeaderChild + 1 : 1);
}

BOOL CZavuGridRow::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    data.Clear();
    data.name.Format(u"Row %d", m_nId + 1);
    data.value = HasValueField() && !m_Items.empty() ? GetItemsText() : GetName();
    data.isHit = TRUE;
    data.role = ROLE_SYSTEM_ROW;
    const BOOL isShown = m_pGrid ? m_pGrid->IsRowShown(this) : IsItemVisible();
    data.state = STATE_SYSTEM_FOCUSABLE | STATE_SYSTEM_SELECTABLE |
                 (IsSelected() ? STATE_SYSTEM_FOCUSED | STATE_SYSTEM_SELECTED : 0) |
                 (isShown ? 0 : STATE_SYSTEM_INVISIBLE) |
                 (!m_bEnabled || IsLeftOutOfOrder() ? STATE_SYSTEM_READONLY : 0);
    if (m_bGroup) {
        data.state |= m_bExpanded ? STATE_SYSTEM_EXPANDED : STATE_SYSTEM_COLLAPSED;
        data.defaultAction = u"Double-click";
    }
    data.location = GetRect();
    data.location.left -= m_pGrid ? m_pGrid->GetRowHeaderRect().Width() : 0;
    if (parent && parent->m_hWnd) {
        parent->ClientToScreen(&data.location);
    }
    return TRUE;
}

BOOL CZavuGridRow::FillAccData(const VARIANT& child) {
    if (!m_pGrid || !m_pGrid->m_hWnd || child.lVal < 0) {
        return FALSE;
    }
    if (child.lVal >= GetChildOfItem(0)) {
        CZavuGridItem* item = GetItem(child.lVal - GetChildOfItem(0));
        if (!item || !item->SetACCData(m_pGrid, m_AccData)) {
            return FALSE;
        }
    } else if (!SetACCData(m_pGrid, m_AccData)) {
        return FALSE;
    } else if (child.lVal == kHeaderChild) {
        m_AccData.name.Format(u"Select Row %d", m_nId + 1);
        m_AccData.value = m_pGrid->m_Options.lineNumbers ? m_pGrid->GetLineNumber(*this) : CString();
        m_AccData.role = ROLE_SYSTEM_ROWHEADER;
        m_AccData.state |= STATE_SYSTEM_READONLY;
        const CRect header = m_pGrid->GetRowHeaderRect();
        m_AccData.location.SetRect(header.left, GetRect().top, header.right, GetRect().bottom);
        m_pGrid->ClientToScreen(&m_AccData.location);
    }
    if (child.lVal != CHILDID_SELF) {
        m_AccData.description.Empty();
        m_AccData.defaultAction = u"Select";
    }
    return TRUE;
}

HRESULT CZavuGridRow::get_accChildCount(LONG* count) {
    if (!count) {
        return E_INVALIDARG;
    }
    *count = GetChildOfItem(0) - 1 + GetItemCount();
    return S_OK;
}

HRESULT CZavuGridRow::get_accChild(VARIANT child, IDispatch** object) {
    if (!object || !IsNumber(child)) {
        return E_INVALIDARG;
    }
    CZavuGridItem* item =
        m_pGrid && m_pGrid->m_hWnd && child.lVal > 0 ? GetItem(child.lVal - GetChildOfItem(0)) : nullptr;
    *object = item ? item->GetAccessible() : nullptr;
    return item ? S_OK : S_FALSE;
}

HRESULT CZavuGridRow::get_accName(VARIANT child, BSTR* name) {
    return IsNumber(child) ? CZavuBaseAccessibleObject::get_accName(child, name) : E_INVALIDARG;
}

HRESULT CZavuGridRow::get_accValue(VARIANT child, BSTR* value) {
    return IsNumber(child) ? CZavuBaseAccessibleObject::get_accValue(child, value) : E_INVALIDARG;
}

HRESULT CZavuGridRow::get_accDescription(VARIANT child, BSTR* description) {
    return IsNumber(child) ? CZavuBaseAccessibleObject::get_accDescription(child, description) : E_INVALIDARG;
}

HRESULT CZavuGridRow::get_accRole(VARIANT child, VARIANT* role) {
    return IsNumber(child) ? CZavuBaseAccessibleObject::get_accRole(child, role) : E_INVALIDARG;
}

HRESULT CZavuGridRow::get_accState(VARIANT child, VARIANT* state) {
    return IsNumber(child) ? CZavuBaseAccessibleObject::get_accState(child, state) : E_INVALIDARG;
}

HRESULT CZavuGridRow::get_accDefaultAction(VARIANT child, BSTR* action) {
    const HRESULT result =
        IsNumber(child) ? CZavuBaseAccessibleObject::get_accDefaultAction(child, action) : E_INVALIDARG;
    return result == S_FALSE && m_pGrid && m_pGrid->m_hWnd ? DISP_E_MEMBERNOTFOUND : result;
}

HRESULT CZavuGridRow::accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) {
    return IsNumber(child) ? CZavuBaseAccessibleObject::accLocation(left, top, width, height, child) : E_INVALIDARG;
}

HRESULT CZavuGridRow::accHitTest(LONG left, LONG top, VARIANT* child) {
    if (!child) {
        return E_INVALIDARG;
    }
    if (!m_pGrid || !m_pGrid->m_hWnd) {
        return S_FALSE;
    }
    CPoint point(left, top);
    m_pGrid->ScreenToClient(&point);
    int column = -1;
    CZavuGridItem* item = nullptr;
    if (m_pGrid->HitTestRowHeader(point) != this && !HitTest(point, column, item)) {
        return S_FALSE;
    }
    *child = _variant_t(CHILDID_SELF).Detach();
    if (item) {
        child->vt = VT_DISPATCH;
        child->pdispVal = item->GetAccessible();
    }
    return S_OK;
}
