#pragma once

// The forms in which bars and popups answer screen readers. A null place for the answer is an invalid argument.

#include "platform/app/core/Wnd.h"
#include "platform/windows/accessibility/Accessible.h"

inline HRESULT AnswerNumber(LONG number, VARIANT* answer) {
    if (!answer) {
        return E_INVALIDARG;
    }
    answer->vt = VT_I4;
    answer->lVal = number;
    return S_OK;
}

inline HRESULT AnswerName(const CString& name, BSTR* answer) {
    if (!answer) {
        return E_INVALIDARG;
    }
    *answer = ::SysAllocString(name.GetString());
    return S_OK;
}

/// One of the window's objects; S_FALSE, and null, without a window.
inline HRESULT AnswerWindow(const CWnd* window, LONG objectId, IDispatch** answer) {
    if (!answer) {
        return E_INVALIDARG;
    }
    IAccessible* object = nullptr;
    const HRESULT result =
        window && window->m_hWnd ? ::AccessibleObjectFromWindow(window->m_hWnd, objectId, &object) : S_FALSE;
    *answer = object;
    return result;
}
