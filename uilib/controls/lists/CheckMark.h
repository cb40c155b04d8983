#pragma once

#include "platform/app/drawing/Dc.h"

namespace lists {

/// A row's check box as the look draws it, in the middle of the place, or at its corner where that is smaller. Answers
/// what it covers.
CRect DrawCheck(CDC* dc, const CRect& place, int check, bool isHot, bool isEnabled);

}  // namespace lists
