/*
 * Describes a tool bar to screen readers and similar programs, with each button as a numbered
 * child. Child numbers start at 1 and button indexes at 0, so the methods convert between them.
 * What is not a button mostly goes to `WindowAccessible`. The bar is looked up by its window on
 * each call and no pointer is kept.
 */
#include "platform/bars/BarAccessible.h"

CMFCBaseToolBar* BarAccessible::Bar() const {
    // Null when no lasting object belongs to the window, or when it is another kind of window.
    return dynamic_cast<CMFCBaseToolBar*>(CWnd::FromHandlePermanent(Window()));
}

const CMFCToolBarButton* BarAccessible::Item(const VARIANT& child) const {
    const CMFCBaseToolBar* const bar = Bar();
    // With 5 buttons the children 1 to 5 are valid, and 5 means index 4. 0 is the bar itself and
    // gives null, as does 6.
    const bool isItem = bar && child.vt == VT_I4 && child.lVal > 0 && child.lVal <= bar->GetCount();
    return isItem ? &bar->GetButton(child.lVal - 1) : nullptr;
}

HRESULT BarAccessible::get_accChildCount(LONG* count) {
    const CMFCBaseToolBar* const bar = Bar();
    *count = bar ? bar->GetCount() : 0;
    return S_OK;
}

HRESULT BarAccessible::get_accName(VARIANT child, BSTR* name) {
    const CMFCToolBarButton* const item = Item(child);
    if (!item) {
        return WindowAccessible::get_accName(child, name);
    }
    CString text = item->m_strText;
    // The mark for the access key is not part of the name: "&Open" is read as "Open".
    text.Remove(u'&');
    *name = ::SysAllocString(text);
    return S_OK;
}

HRESULT BarAccessible::get_accRole(VARIANT child, VARIANT* role) {
    // The bar gives the roles itself; -1 asks for its own.
    const CMFCBaseToolBar* const bar = Bar();
    if (!bar) {
        return E_FAIL;
    }
    *role = ChildNumber(bar->GetRole(Item(child) ? child.lVal - 1 : -1));
    return S_OK;
}

HRESULT BarAccessible::get_accState(VARIANT child, VARIANT* state) {
    const CMFCToolBarButton* const item = Item(child);
    if (!item) {
        return WindowAccessible::get_accState(child, state);
    }
    LONG bits = item->m_bEnabled ? 0 : STATE_SYSTEM_UNAVAILABLE;
    bits |= item->m_bChecked ? STATE_SYSTEM_CHECKED : 0;
    // A button that is hot under the mouse is only tracked; it has the focus when the keyboard
    // works the bar.
    if (Bar()->GetHot() == child.lVal - 1) {
        bits |= STATE_SYSTEM_HOTTRACKED | (Bar()->IsKeyboardActive() ? STATE_SYSTEM_FOCUSED : 0);
    }
    *state = ChildNumber(bits);
    return S_OK;
}

HRESULT BarAccessible::get_accFocus(VARIANT* child) {
    // Hot index 2 is reported as child 3. Without the keyboard the focus is on the bar as a whole.
    const CMFCBaseToolBar* const bar = Bar();
    *child = ChildNumber(bar && bar->IsKeyboardActive() ? bar->GetHot() + 1 : CHILDID_SELF);
    return S_OK;
}

HRESULT BarAccessible::get_accDefaultAction(VARIANT child, BSTR* action) {
    const CMFCToolBarButton* const item = Item(child);
    // The bar itself and items without a command have no action.
    if (!item || !item->m_nID) {
        return S_FALSE;
    }
    *action = ::SysAllocString(u"Press");
    return S_OK;
}

HRESULT BarAccessible::accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) {
    const CMFCToolBarButton* const item = Item(child);
    if (!item) {
        return WindowAccessible::accLocation(left, top, width, height, child);
    }
    // Buttons keep client coordinates, but callers expect screen coordinates.
    CRect place = item->m_rect;
    Bar()->ClientToScreen(&place);
    *left = place.left;
    *top = place.top;
    *width = place.Width();
    *height = place.Height();
    return S_OK;
}

HRESULT BarAccessible::accDoDefaultAction(VARIANT child) {
    const CMFCToolBarButton* const item = Item(child);
    // A disabled button can't be pressed this way either.
    if (!item || !item->m_bEnabled) {
        return DISP_E_MEMBERNOTFOUND;
    }
    Bar()->PressButton(child.lVal - 1);
    return S_OK;
}
