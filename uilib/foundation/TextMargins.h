#pragma once

#include <algorithm>

#include "uilib/foundation/GlobalData.h"

/// What a line of text of this height gets above and below, together.
inline int TextMarginsOf(int textHeight, const CZavuGlobalData& data = GlobalData()) {
    constexpr int kTallText = 15;
    constexpr int kNarrow = 2;
    constexpr int kWide = 5;
    // A small text of a fine screen has no less room than a large one of a coarse screen.
    return std::max(textHeight >= kTallText ? kWide : kNarrow,
                    data.Scale(textHeight >= data.Scale(kTallText) ? kWide : kNarrow));
}
