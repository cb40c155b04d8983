#pragma once

#include <memory>

#include "platform/base/Types.h"
#include "platform/base/system/LastError.h"

/// What a HANDLE stands for: an open file, a running search, a mutex. Any thread may use and close it; the object goes
/// when the last one using it is done.
class KernelObject {
public:
    virtual ~KernelObject() = default;
    /// Called when the handle is closed and nobody else uses the object. False, with the reason in `errno`, if
    /// something was lost.
    virtual bool Close() { return true; }
};

HANDLE AddKernelObject(std::shared_ptr<KernelObject> object);

/// Null for a handle that is gone.
std::shared_ptr<KernelObject> FindKernelObject(HANDLE handle);

/// Null, with the last error set, for a handle that is gone or of another kind.
template <class Kind>
std::shared_ptr<Kind> FindKernelObjectAs(HANDLE handle) {
    auto object = std::dynamic_pointer_cast<Kind>(FindKernelObject(handle));
    if (!object) {
        SetLastError(ERROR_INVALID_HANDLE);
    }
    return object;
}

BOOL CloseHandle(HANDLE handle);
