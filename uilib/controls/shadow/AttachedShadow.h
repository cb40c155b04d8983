#pragma once

#include "uilib/controls/shadow/ShadowManager.h"

/// Shadows that belong to their windows: each follows its window by itself, and goes with it.
class CZavuAttachedShadow {
public:
    /// In the place of a former one. The caller goes on with `Create`.
    static CZavuShadowManager& Attach(CWnd& owner, bool resizable);
    /// Null when the window has none.
    static CZavuShadowManager* Of(const CWnd& owner);
    static void Remove(const CWnd& owner);
};
