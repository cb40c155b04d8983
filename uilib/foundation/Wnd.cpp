#include "uilib/foundation/Wnd.h"

#include "platform/app/Handlers.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/Messages.h"

namespace {

/// Asks the system's own object for the window, which knows its place, title and state.
template <class... Parameters, class... Arguments>
HRESULT AskSystem(HWND window, HRESULT (IAccessible::*question)(Parameters...), Arguments... arguments) {
    IAccessible* object = nullptr;
    HRESULT result = ::AccessibleObjectFromWindow(window, OBJID_WINDOW, &object);
    if (result == S_OK) {
        result = (object->*question)(arguments...);
        object->Release();
    }
    return result;
}

bool IsNumbered(const VARIANT& child) {
    return child.vt == VT_I4 && child.lVal != CHILDID_SELF;
}

}  // namespace

IMPLEMENT_DYNAMIC(CZavuWnd, CWnd)

BEGIN_MESSAGE_MAP(CZavuWnd, CWnd)
ON_WM_STYLECHANGED()
ON_MESSAGE(WM_GETOBJECT, OnGetObject)
ON_REGISTERED_MESSAGE(ROVA_ONSETCONTROLVMMODE, OnSetVisualManagerMode)
END_MESSAGE_MAP()

void CZavuWnd::InheritVisualManagerStyle(CWnd* owner) {
    if (const auto* source = dynamic_cast<CZavuStyleSource*>(owner)) {
        m_bVisualManagerStyle = source->IsVisualManagerStyle();
    }
}

LRESULT CZavuWnd::OnSetVisualManagerMode(WPARAM wParam, LPARAM) {
    m_bVisualManagerStyle = static_cast<BOOL>(wParam);
    return 0;
}

void CZavuWnd::OnStyleChanged(int kind, LPSTYLESTRUCT style) {
    CWnd::OnStyleChanged(kind, style);
    if (kind == GWL_EXSTYLE && ((style->styleOld ^ style->styleNew) & WS_EX_LAYOUTRTL) != 0) {
        OnRTLChanged((style->styleNew & WS_EX_LAYOUTRTL) != 0);
    }
}

LRESULT CZavuWnd::OnGetObject(WPARAM, LPARAM objectId) {
    if (objectId != OBJID_CLIENT || !GlobalData().bEnableAccessibility || !IsAccessibilityCompatible()) {
        return Default();
    }
    IAccessible* object = GetAccessible();
    const LRESULT answer = ::LresultFromObject(object);
    object->Release();
    return answer;
}

HRESULT CZavuWnd::get_accParent(IDispatch** parent) {
    return AskSystem(m_hWnd, &IAccessible::get_accParent, parent);
}

HRESULT CZavuWnd::get_accName(VARIANT child, BSTR* name) {
    return IsNumbered(child) ? CZavuAccessibleAnswers::get_accName(child, name)
                             : AskSystem(m_hWnd, &IAccessible::get_accName, child, name);
}

HRESULT CZavuWnd::get_accRole(VARIANT child, VARIANT* role) {
    return IsNumbered(child) ? CZavuAccessibleAnswers::get_accRole(child, role)
                             : AskSystem(m_hWnd, &IAccessible::get_accRole, child, role);
}

HRESULT CZavuWnd::get_accState(VARIANT child, VARIANT* state) {
    return IsNumbered(child) ? CZavuAccessibleAnswers::get_accState(child, state)
                             : AskSystem(m_hWnd, &IAccessible::get_accState, child, state);
}

HRESULT CZavuWnd::accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) {
    return IsNumbered(child) ? CZavuAccessibleAnswers::accLocation(left, top, width, height, child)
                             : AskSystem(m_hWnd, &IAccessible::accLocation, left, top, width, height, child);
}
