#pragma once

#include <concepts>

#include "uilib/foundation/LifeToken.h"

class CZavuGridItem;
class CZavuGridRow;

/// How rows and items are watched. A grid has too many of them for a token each, but few pointers that watch:
/// operations have them while they tell the owner something, and each grid has one. So each row or item that goes looks
/// through the pointers.
class CZavuGridWatch {
public:
    /// It is gone for everybody, even if it lives on for a while.
    static void Expire(const void* target) {
        for (Link* link = watches.next; link != &watches; link = link->next) {
            link->target = link->target == target ? nullptr : link->target;
        }
    }

protected:
    /// Not inlined: compilers would see the address of a local pointer get into the ring, but not that it always leaves
    /// that again, and warn.
    [[gnu::noinline]] explicit CZavuGridWatch(void* target) : m_Link{&watches, watches.next, target} {
        watches.next = m_Link.next->previous = &m_Link;
    }
    CZavuGridWatch(const CZavuGridWatch& other) : CZavuGridWatch(other.GetTarget()) {}
    CZavuGridWatch& operator=(const CZavuGridWatch& other) {
        m_Link.target = other.GetTarget();
        return *this;
    }
    ~CZavuGridWatch() {
        m_Link.previous->next = m_Link.next;
        m_Link.next->previous = m_Link.previous;
    }

    void* GetTarget() const { return m_Link.target; }

private:
    struct Link {
        Link* previous;
        Link* next;
        void* target;
    };
    static Link watches;  ///< closes the ring of all watches

    Link m_Link;
};

inline constinit CZavuGridWatch::Link CZavuGridWatch::watches{&watches, &watches, nullptr};

/// Null once the row has left its grid, or the item its row.
template <class Object>
requires std::same_as<Object, CZavuGridRow> || std::same_as<Object, CZavuGridItem>
class CZavuWeakPtr<Object> : CZavuGridWatch {
public:
    CZavuWeakPtr(Object* object = nullptr) : CZavuGridWatch(object) {}

    Object* Get() const { return static_cast<Object*>(GetTarget()); }
    operator Object*() const { return Get(); }
    Object* operator->() const { return Get(); }
};
