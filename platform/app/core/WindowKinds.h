#pragma once

#include <memory>

#include "platform/base/Types.h"

class CWnd;

/// An object of the class that fits the window's kind: a CButton for a "Button", a CWnd where nothing fits better. So
/// callers may turn what they get from `GetDlgItem` into the class they know it to be.
std::unique_ptr<CWnd> MakeWindowObject(HWND window);
