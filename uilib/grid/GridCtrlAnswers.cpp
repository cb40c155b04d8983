// What a grid tells screen readers.

#include "uilib/foundation/Answers.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/grid/GridCtrl.h"

namespace {

bool IsSelf(const VARIANT& child) {
    return child.vt == VT_I4 && child.lVal == CHILDID_SELF;
}

}  // namespace

CZavuGridRow* CZavuGridCtrl::GetChildRow(LONG child) const {
    return !IsVirtualMode() && child >= 1 && child <= CountShownRows() ? GetDisplayRows()[child - 1] : nullptr;
}

BOOL CZavuGridCtrl::OnSetAccData(LONG child) {
    CZavuGridRow* row = GetChildRow(child);
    return row && row->SetACCData(this, m_AccData);
}

void CZavuGridCtrl::NotifyRowAccessibilityFocus(CZavuGridRow* row, CZavuGridItem* item) {
    TellReadersOf(EVENT_OBJECT_FOCUS, row, item);
}

void CZavuGridCtrl::TellReadersOf(DWORD event, CZavuGridRow* row, CZavuGridItem* item) {
    if (!row || !m_hWnd) {
        return;
    }
    const LONG rowChild = IsVirtualMode() ? CHILDID_SELF : row->GetRowId() + 1;
    const bool isCell = item && !IsVirtualMode() && !m_Options.wholeRowSelection && !row->IsAutoGroup();
    // A step along the row would go unheard if each told of the row.
    GlobalData().NotifyWinEvent(event, m_hWnd, isCell ? rowChild : OBJID_CLIENT,
                                isCell ? row->GetChildOfItem(item->GetColumn()) : rowChild);
}

HRESULT CZavuGridCtrl::get_accChildCount(LONG* count) {
    if (!count) {
        return E_INVALIDARG;
    }
    *count = IsVirtualMode() ? 0 : CountShownRows();
    return S_OK;
}

HRESULT CZavuGridCtrl::get_accChild(VARIANT child, IDispatch** object) {
    if (!object || child.vt != VT_I4) {
        return E_INVALIDARG;
    }
    CZavuGridRow* row = GetChildRow(child.lVal);
    *object = row ? row->GetAccessible() : nullptr;
    return row ? S_OK : S_FALSE;
}

HRESULT CZavuGridCtrl::get_accName(VARIANT child, BSTR* name) {
    if (!name || child.vt != VT_I4) {
        return E_INVALIDARG;
    }
    if (!IsSelf(child)) {
        return CZavuWnd::get_accName(child, name);
    }
    CString text;
    GetWindowText(text);
    *name = ::SysAllocString(text.IsEmpty() ? u"GridControl" : text.GetString());
    return S_OK;
}

HRESULT CZavuGridCtrl::get_accValue(VARIANT child, BSTR* value) {
    return child.vt != VT_I4 ? E_INVALIDARG : IsSelf(child) ? S_FALSE : CZavuWnd::get_accValue(child, value);
}

HRESULT CZavuGridCtrl::get_accDescription(VARIANT child, BSTR* description) {
    return child.vt != VT_I4 ? E_INVALIDARG
           : IsSelf(child)   ? S_FALSE
                             : CZavuWnd::get_accDescription(child, description);
}

HRESULT CZavuGridCtrl::get_accRole(VARIANT child, VARIANT* role) {
    return child.vt != VT_I4 ? E_INVALIDARG
           : IsSelf(child)   ? AnswerNumber(ROLE_SYSTEM_TABLE, role)
                             : CZavuWnd::get_accRole(child, role);
}

HRESULT CZavuGridCtrl::get_accState(VARIANT child, VARIANT* state) {
    return child.vt != VT_I4 ? E_INVALIDARG
           : IsSelf(child)   ? AnswerNumber(0, state)
                             : CZavuWnd::get_accState(child, state);
}

HRESULT CZavuGridCtrl::get_accFocus(VARIANT* child) {
    return child ? DISP_E_MEMBERNOTFOUND : E_INVALIDARG;
}

HRESULT CZavuGridCtrl::get_accSelection(VARIANT* children) {
    return children ? DISP_E_MEMBERNOTFOUND : E_INVALIDARG;
}

HRESULT CZavuGridCtrl::get_accDefaultAction(VARIANT, BSTR*) {
    return DISP_E_MEMBERNOTFOUND;
}

HRESULT CZavuGridCtrl::accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) {
    const bool isComplete = left && top && width && height && child.vt == VT_I4;
    return isComplete ? CZavuWnd::accLocation(left, top, width, height, child) : E_INVALIDARG;
}

HRESULT CZavuGridCtrl::accHitTest(LONG left, LONG top, VARIANT* child) {
    if (AnswerNumber(CHILDID_SELF, child) != S_OK) {
        return E_INVALIDARG;
    }
    CPoint point(left, top);
    ScreenToClient(&point);
    CZavuGridItemID id;
    CZavuGridItem* item = nullptr;
    CZavuGridRow* row = HitTestRowHeader(point);
    if (row || (row = HitTestRow(point, id, item))) {
        child->vt = VT_DISPATCH;
        child->pdispVal = row->GetAccessible();
    }
    return S_OK;
}

LRESULT CZavuGridCtrl::OnFocusItem(WPARAM rowChild, LPARAM itemChild) {
    const CZavuWeakPtr<CZavuGridRow> row = GetChildRow(static_cast<LONG>(rowChild));
    if (!row || !row->IsSelectable()) {
        return FALSE;
    }
    const int column = static_cast<int>(itemChild) - row->GetChildOfItem(0);
    const CZavuWeakPtr<CZavuGridItem> item = row->IsAutoGroup() ? nullptr : row->GetItem(column);
    if (item && !GetColumnsInfo().GetColumnVisible(column)) {
        return FALSE;
    }
    // What was typed, here or wherever the keyboard was, is stored, and the owner may then change the rows.
    if (!EndEdit(GridEndEdit::SelectionChanged, TRUE)) {
        return FALSE;
    }
    SetFocus();
    if (::GetFocus() != m_hWnd || !row) {
        return FALSE;
    }
    if (item) {
        SetCurSel(CZavuGridItemID(row->GetCurrentId(), item->GetColumn()));
    } else {
        SetCurSelRow(row);
    }
    EnsureVisible(row);
    return TRUE;
}
