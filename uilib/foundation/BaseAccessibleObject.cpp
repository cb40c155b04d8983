/*
 * Answers for an item inside a window from a record refilled in `FillAccData`, leaves questions
 * about children to the base class, and gives the window's client object as parent.
 */
#include "uilib/foundation/BaseAccessibleObject.h"

IMPLEMENT_DYNAMIC(CZavuBaseAccessibleObject, CCmdTarget)

BOOL CZavuBaseAccessibleObject::FillAccData(const VARIANT& child) {
    if (child.vt == VT_I4 && child.lVal != CHILDID_SELF) {
        return CZavuAccessibleAnswers::FillAccData(child);
    }
    // The record is shared by all such items and may still hold another one's answers.
    m_AccData.Clear();
    return SetACCData(GetParentWnd(), m_AccData);
}

HRESULT CZavuBaseAccessibleObject::get_accParent(IDispatch** parent) {
    const CWnd* window = GetParentWnd();
    if (!parent || !window || !window->GetSafeHwnd()) {
        return CZavuAccessibleAnswers::get_accParent(parent);
    }
    IAccessible* object = nullptr;
    const HRESULT result = ::AccessibleObjectFromWindow(window->m_hWnd, OBJID_CLIENT, &object);
    *parent = object;
    return result;
}
