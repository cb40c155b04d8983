#pragma once

#include "uilib/foundation/LifeToken.h"

/// Points to a category or to a panel, and is null once that is gone.
class CZavuRibbonObjectPtr {
public:
    CZavuRibbonObjectPtr() = default;
    template <class Object>
    CZavuRibbonObjectPtr(Object* object)
        : m_pObject(object), m_watch(object ? object->m_life.Watch() : std::weak_ptr<void>()) {}

    CObject* Get() const { return m_watch.expired() ? nullptr : m_pObject; }
    operator CObject*() const { return Get(); }

private:
    CObject* m_pObject = nullptr;
    std::weak_ptr<void> m_watch;
};
