/*
 * Reads a window's class name into a string buffer, counting the terminator beyond the 255
 * characters.
 */
#pragma once

#include "platform/base/text/String.h"
#include "platform/windows/WindowPlatform.h"

inline CString WindowClassOf(HWND window) {
    constexpr int kLongest = 255;
    CString name;
    ::GetClassName(window, name.GetBuffer(kLongest), kLongest + 1);
    name.ReleaseBuffer();
    return name;
}
