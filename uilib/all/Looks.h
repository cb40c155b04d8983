#pragma once

// The looks, for `CZavuVisualManager::SetManagerClass`.

#include "uilib/themes/looks/2003/VisualManager2003.h"
#include "uilib/themes/looks/2007/VisualManager2007.h"
#include "uilib/themes/looks/2010/VisualManager2010.h"
#include "uilib/themes/looks/xp/VisualManagerXP.h"
