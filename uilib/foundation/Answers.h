#pragma once

// The forms in which windows, and the things in them, answer screen readers. A null place for the answer is an invalid
// argument.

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

inline HRESULT AnswerCount(std::ptrdiff_t count, LONG* answer) {
    if (!answer) {
        return E_INVALIDARG;
    }
    *answer = static_cast<LONG>(count);
    return S_OK;
}

/// The child to which a direction leads from child `start` of a row, or from the row itself.
inline HRESULT AnswerNeighbour(LONG direction, LONG start, LONG count, VARIANT* answer) {
    LONG child = 0;
    if (start == CHILDID_SELF) {
        child = direction == NAVDIR_FIRSTCHILD ? 1 : direction == NAVDIR_LASTCHILD ? count : 0;
    } else if (direction == NAVDIR_LEFT || direction == NAVDIR_PREVIOUS) {
        child = start - 1;
    } else if (direction == NAVDIR_RIGHT || direction == NAVDIR_NEXT) {
        child = start + 1;
    }
    return child >= 1 && child <= count ? AnswerNumber(child, answer) : S_FALSE;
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
