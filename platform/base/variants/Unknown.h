#pragma once

#include "platform/base/Types.h"

/// An object shared by counted references. Whoever gets one in an answer owns a reference and releases it.
struct IUnknown {
    virtual ULONG AddRef() = 0;
    virtual ULONG Release() = 0;

protected:
    ~IUnknown() = default;
};

/// What a variant can carry.
struct IDispatch : IUnknown {
protected:
    ~IDispatch() = default;
};
