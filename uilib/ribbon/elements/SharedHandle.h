#pragma once

#include <memory>

#include "platform/app/core/Wnd.h"

/// A menu or an icon that elements and their copies share. One that was handed over is destroyed with the last of them.
template <class Handle, BOOL (*Destroy)(Handle)>
class CZavuSharedHandle {
public:
    CZavuSharedHandle(Handle handle = nullptr, BOOL autoDestroy = FALSE) : m_handle(handle) {
        if (handle && autoDestroy) {
            m_owner = std::shared_ptr<void>(nullptr, [handle](void*) { Destroy(handle); });
        }
    }

    operator Handle() const { return m_handle; }

private:
    Handle m_handle;
    std::shared_ptr<void> m_owner;
};

using CZavuSharedMenu = CZavuSharedHandle<HMENU, ::DestroyMenu>;
using CZavuSharedIcon = CZavuSharedHandle<HICON, ::DestroyIcon>;
