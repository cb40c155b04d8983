#pragma once

#include <concepts>

#include "uilib/foundation/Answers.h"
#include "uilib/ribbon/elements/BaseRibbonElement.h"

// What the bar and its groups answer screen readers alike. Their children are elements, counted from 1.

/// `find` makes the reference that the caller gets, or answers null.
template <std::invocable Find>
HRESULT AnswerObject(IDispatch** answer, Find find) {
    if (!answer) {
        return E_INVALIDARG;
    }
    *answer = find();
    return *answer ? S_OK : S_FALSE;
}

/// Answers the object to which a direction leads; S_FALSE: to none.
inline HRESULT AnswerNext(VARIANT* answer, IDispatch* next) {
    if (!next) {
        return S_FALSE;
    }
    answer->vt = VT_DISPATCH;
    answer->pdispVal = next;
    return S_OK;
}

/// The way begins or ends at one of the children. Every other way leads from the whole group to one beside it.
inline bool IsWayAmongChildren(LONG direction, const VARIANT& start) {
    return start.lVal != CHILDID_SELF || direction == NAVDIR_FIRSTCHILD || direction == NAVDIR_LASTCHILD;
}

/// The object of a child. `children`: anything that answers screen readers.
template <class Children>
HRESULT AnswerChild(const Children& children, const VARIANT& child, IDispatch** answer) {
    if (!answer) {
        return E_INVALIDARG;
    }
    *answer = nullptr;
    if (child.vt != VT_I4 || child.lVal < 1 || child.lVal > std::ssize(children)) {
        return E_INVALIDARG;
    }
    *answer = children[static_cast<std::size_t>(child.lVal - 1)]->GetAccessible();
    return S_OK;
}

template <class Children>
HRESULT DoDefaultActionOf(const Children& children, const VARIANT& child) {
    if (child.vt != VT_I4 || child.lVal < 0 || child.lVal > std::ssize(children)) {
        return E_INVALIDARG;
    }
    if (child.lVal == CHILDID_SELF) {
        return S_FALSE;
    }
    return children[static_cast<std::size_t>(child.lVal - 1)]->accDoDefaultAction({.vt = VT_I4, .lVal = CHILDID_SELF});
}
