#pragma once

#include <memory>

#include "platform/app/core/Wnd.h"

/// A member of an object that may be deleted while others point to it, or while one of its own operations runs.
class CZavuLifeToken {
public:
    CZavuLifeToken() = default;
    CZavuLifeToken(const CZavuLifeToken&) = delete;
    CZavuLifeToken& operator=(const CZavuLifeToken&) = delete;

    /// Expires with the token.
    std::weak_ptr<void> Watch() const {
        if (!m_life) {
            m_life = std::make_shared<char>();
        }
        return m_life;
    }

private:
    mutable std::shared_ptr<void> m_life;
};

/// Points to an object that has a token named `m_life`, and is null once that object is gone.
template <class Object>
class CZavuWeakPtr {
public:
    CZavuWeakPtr() = default;
    CZavuWeakPtr(Object* object)
        : m_pObject(object), m_watch(object ? object->m_life.Watch() : std::weak_ptr<void>()) {}

    Object* Get() const { return m_watch.expired() ? nullptr : m_pObject; }
    operator Object*() const { return Get(); }
    Object* operator->() const { return Get(); }

private:
    Object* m_pObject = nullptr;
    std::weak_ptr<void> m_watch;
};

/// Points to a window by its handle, and is null once that window is gone.
class CZavuWndPtr {
public:
    CZavuWndPtr() = default;
    CZavuWndPtr(const CWnd* window) : m_hWnd(window ? window->m_hWnd : nullptr) {}

    CWnd* Get() const { return ::IsWindow(m_hWnd) ? CWnd::FromHandle(m_hWnd) : nullptr; }
    operator CWnd*() const { return Get(); }
    CWnd* operator->() const { return Get(); }

private:
    HWND m_hWnd = nullptr;
};

/// Taken before a call that runs other people's code; afterwards it tells whether the object and its window are still
/// there, without touching either.
class CZavuWndAlive {
public:
    explicit CZavuWndAlive(const CWnd* window) : m_pWindow(window), m_hWnd(window->m_hWnd) {}

    explicit operator bool() const { return m_hWnd && CWnd::FromHandlePermanent(m_hWnd) == m_pWindow; }

private:
    const CWnd* m_pWindow;
    HWND m_hWnd;
};
