#pragma once

#include "platform/windows/painting/Paint.h"

/// For a change that the user watches: painted before the next one.
inline constexpr UINT kRedrawNow = RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW;
