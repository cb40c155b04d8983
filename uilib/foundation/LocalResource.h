#pragma once

#include "platform/base/Resource.h"

/// While it lives, resources are looked for in the library first.
class CZavuLocalResource {
public:
    CZavuLocalResource() : former_(AfxGetResourceHandle()) {
        if (const HINSTANCE library = GetModuleHandle(u"uilib")) {
            AfxSetResourceHandle(library);
        }
    }
    ~CZavuLocalResource() { AfxSetResourceHandle(former_); }
    CZavuLocalResource(const CZavuLocalResource&) = delete;
    CZavuLocalResource& operator=(const CZavuLocalResource&) = delete;

private:
    HINSTANCE former_;
};
