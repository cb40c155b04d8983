#include "uilib/foundation/WindowAnswers.h"

#include "uilib/foundation/GlobalData.h"

template <class... Parameters, class... Arguments>
HRESULT CZavuWindowAnswers::AskSystem(HRESULT (IAccessible::*question)(Parameters...), Arguments... arguments) const {
    IAccessible* object = nullptr;
    HRESULT result = ::AccessibleObjectFromWindow(GetAnsweringWindow(), OBJID_WINDOW, &object);
    if (result == S_OK) {
        result = (object->*question)(arguments...);
        object->Release();
    }
    return result;
}

LRESULT CZavuWindowAnswers::AnswerGetObject(LPARAM objectId) {
    if (objectId != OBJID_CLIENT || !GlobalData().bEnableAccessibility) {
        return 0;
    }
    IAccessible* object = GetAccessible();
    const LRESULT answer = ::LresultFromObject(object);
    object->Release();
    return answer;
}

HRESULT CZavuWindowAnswers::get_accParent(IDispatch** parent) {
    return AskSystem(&IAccessible::get_accParent, parent);
}

HRESULT CZavuWindowAnswers::get_accName(VARIANT child, BSTR* name) {
    return IsNumbered(child) ? CZavuAccessibleAnswers::get_accName(child, name)
                             : AskSystem(&IAccessible::get_accName, child, name);
}

HRESULT CZavuWindowAnswers::get_accValue(VARIANT child, BSTR* value) {
    return IsNumbered(child) ? CZavuAccessibleAnswers::get_accValue(child, value)
                             : AskSystem(&IAccessible::get_accValue, child, value);
}

HRESULT CZavuWindowAnswers::get_accRole(VARIANT child, VARIANT* role) {
    return IsNumbered(child) ? CZavuAccessibleAnswers::get_accRole(child, role)
                             : AskSystem(&IAccessible::get_accRole, child, role);
}

HRESULT CZavuWindowAnswers::get_accState(VARIANT child, VARIANT* state) {
    return IsNumbered(child) ? CZavuAccessibleAnswers::get_accState(child, state)
                             : AskSystem(&IAccessible::get_accState, child, state);
}

HRESULT CZavuWindowAnswers::get_accKeyboardShortcut(VARIANT child, BSTR* shortcut) {
    return IsNumbered(child) ? CZavuAccessibleAnswers::get_accKeyboardShortcut(child, shortcut)
                             : AskSystem(&IAccessible::get_accKeyboardShortcut, child, shortcut);
}

HRESULT CZavuWindowAnswers::get_accDefaultAction(VARIANT child, BSTR* action) {
    return IsNumbered(child) ? CZavuAccessibleAnswers::get_accDefaultAction(child, action)
                             : AskSystem(&IAccessible::get_accDefaultAction, child, action);
}

HRESULT CZavuWindowAnswers::accSelect(LONG flags, VARIANT child) {
    return IsNumbered(child) ? CZavuAccessibleAnswers::accSelect(flags, child)
                             : AskSystem(&IAccessible::accSelect, flags, child);
}

HRESULT CZavuWindowAnswers::accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) {
    return IsNumbered(child) ? CZavuAccessibleAnswers::accLocation(left, top, width, height, child)
                             : AskSystem(&IAccessible::accLocation, left, top, width, height, child);
}

HRESULT CZavuWindowAnswers::accDoDefaultAction(VARIANT child) {
    return IsNumbered(child) ? CZavuAccessibleAnswers::accDoDefaultAction(child)
                             : AskSystem(&IAccessible::accDoDefaultAction, child);
}

HRESULT CZavuWindowAnswers::put_accValue(VARIANT child, BSTR value) {
    return IsNumbered(child) ? CZavuAccessibleAnswers::put_accValue(child, value)
                             : AskSystem(&IAccessible::put_accValue, child, value);
}
