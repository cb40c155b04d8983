#pragma once

#include <memory>

#include "platform/base/Exception.h"
#include "platform/base/objects/Archive.h"

/// The next object of the archive, which may be null. One that was read before would get two owners, and throws.
template <class Object>
std::unique_ptr<Object> ReadOwned(CArchive& archive) {
    return std::unique_ptr<Object>(static_cast<Object*>(archive.ReadUnsharedObject(Object::GetThisClass())));
}

/// Ends the reading of data that no program of ours has written.
inline void RequireSound(bool condition) {
    if (!condition) {
        throw CArchiveException(CArchiveException::badIndex);
    }
}
