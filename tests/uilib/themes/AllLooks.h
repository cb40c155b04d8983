#pragma once

#include <algorithm>

#include "uilib/themes/looks/2010/VisualManager2010.h"

// All ten looks by number: the seven that have a style document, then the three without one.

inline constexpr int kStyles = 7;
inline constexpr int kLooks = kStyles + 3;

inline CZavuVisualManager& Choose(int look) {
    look < 4 ? CZavuVisualManager2007::SetStyle(look) : CZavuVisualManager2010::SetStyle(std::min(look - 4, 2));
    CRuntimeClass* const plain[] = {nullptr, RUNTIME_CLASS(CZavuVisualManagerXP),
                                    RUNTIME_CLASS(CZavuVisualManager2003)};
    CZavuVisualManager::SetManagerClass(look >= kStyles ? plain[look - kStyles]
                                        : look < 4      ? CZavuVisualManager2007::GetThisClass()
                                                        : CZavuVisualManager2010::GetThisClass());
    return *CZavuVisualManager::GetInstance();
}
