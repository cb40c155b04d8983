#pragma once

#include <memory>

#include "platform/app/core/Wnd.h"

/// A member of an object that may be deleted while others point to it, or while one of its own operations runs.
using CZavuLifeToken = windows::Life;

/// A base for objects that anything may remove. A deleted one goes at once, its destructor and its memory when no
/// handler can be using it any more. What points to it without owning it does so by a `CZavuWeakPtr`.
template <class Base>
class CZavuEnding : public Base {
public:
    using Base::Base;
    static void operator delete(CZavuEnding* object, std::destroying_delete_t) { windows::Life::End(object); }
    /// It was deleted, but its destructor has to wait: closes what it shows, and lets go of those who know it.
    virtual void OnGone() {}

    CZavuLifeToken m_life;
};

/// How an object is watched. A grid has too many rows and items for a token each; `grid/GridWeakPtr.h` watches those.
template <class Object>
requires requires(const Object& object) {
    object.m_life;
}
std::weak_ptr<void> WatchLife(const Object& object) {
    return object.m_life.Watch();
}

/// Points to an object, and is null once that is gone; if it is a window, also once the window is.
template <class Object>
class CZavuWeakPtr {
public:
    CZavuWeakPtr() = default;
    CZavuWeakPtr(Object* object) : m_pObject(object), m_watch(object ? WatchLife(*object) : std::weak_ptr<void>()) {}

    Object* Get() const { return m_watch.expired() ? nullptr : m_pObject; }
    operator Object*() const { return Get(); }
    Object* operator->() const { return Get(); }

private:
    Object* m_pObject = nullptr;
    std::weak_ptr<void> m_watch;
};

/// The same for any window, also one that has no object of its own and gets a temporary one each time.
template <>
class CZavuWeakPtr<CWnd> {
public:
    CZavuWeakPtr() = default;
    CZavuWeakPtr(const CWnd* window) : m_hWnd(window ? window->m_hWnd : nullptr) {}

    CWnd* Get() const { return ::IsWindow(m_hWnd) ? CWnd::FromHandle(m_hWnd) : nullptr; }
    operator CWnd*() const { return Get(); }
    CWnd* operator->() const { return Get(); }

private:
    HWND m_hWnd = nullptr;
};
