#pragma once

#include "platform/base/resources/Resource.h"

/// The module that holds the library's own pictures, texts and templates.
inline HINSTANCE ZavuModule() {
    return ::GetModuleHandle(u"uilib");
}

/// One of the library's own texts.
inline CString LibraryString(UINT id) {
    CString text;
    text.LoadString(ZavuModule(), id);
    return text;
}

/// While it lives, the library finds its own resources, whatever module the program has put in front of them.
class CZavuLocalResource {
public:
    CZavuLocalResource() : m_former(AfxGetResourceHandle()) { AfxSetResourceHandle(AfxGetInstanceHandle()); }
    ~CZavuLocalResource() { AfxSetResourceHandle(m_former); }
    CZavuLocalResource(const CZavuLocalResource&) = delete;
    CZavuLocalResource& operator=(const CZavuLocalResource&) = delete;

private:
    HINSTANCE m_former;
};
