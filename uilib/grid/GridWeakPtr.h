#pragma once

#include <concepts>

#include "uilib/foundation/LifeToken.h"

class CZavuGridItem;
class CZavuGridRow;

/// How rows and items are watched. A grid has too many of them for a token each, but few pointers that watch:
/// operations have them while they tell the owner something. So each row or item that goes looks through the pointers.
class CZavuGridWatch {
public:
    /// It is gone for everybody, even if it lives on for a while.
    static void Expire(const void* target) {
        for (CZavuGridWatch* watch = first; watch; watch = watch->m_pNext) {
            watch->m_pTarget = watch->m_pTarget == target ? nullptr : watch->m_pTarget;
        }
    }

protected:
    explicit CZavuGridWatch(void* target) : m_pTarget(target), m_pNext(first) {
        if (first) {
            first->m_pPrevious = this;
        }
        first = this;
    }
    CZavuGridWatch(const CZavuGridWatch& other) : CZavuGridWatch(other.m_pTarget) {}
    CZavuGridWatch& operator=(const CZavuGridWatch& other) {
        m_pTarget = other.m_pTarget;
        return *this;
    }
    ~CZavuGridWatch() {
        (m_pPrevious ? m_pPrevious->m_pNext : first) = m_pNext;
        if (m_pNext) {
            m_pNext->m_pPrevious = m_pPrevious;
        }
    }

    void* m_pTarget;

private:
    static inline CZavuGridWatch* first = nullptr;

    CZavuGridWatch* m_pPrevious = nullptr;
    CZavuGridWatch* m_pNext;
};

/// Null once the row has left its grid, or the item its row.
template <class Object>
requires std::same_as<Object, CZavuGridRow> || std::same_as<Object, CZavuGridItem>
class CZavuWeakPtr<Object> : CZavuGridWatch {
public:
    CZavuWeakPtr(Object* object = nullptr) : CZavuGridWatch(object) {}

    Object* Get() const { return static_cast<Object*>(m_pTarget); }
    operator Object*() const { return Get(); }
    Object* operator->() const { return Get(); }
};
