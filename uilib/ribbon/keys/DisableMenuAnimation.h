#pragma once

#include "uilib/foundation/ScopedValue.h"
#include "uilib/toolbars/menus/PopupMenu.h"

/// While one of these lives, popup menus appear without animation.
class CZavuDisableMenuAnimation {
    CZavuScopedValue<int> m_animation{CZavuPopupMenu::animationType, CZavuPopupMenu::animNone};
};
