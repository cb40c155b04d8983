#pragma once

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"

/// Sizes that hit testing and drawing of the list box share.
namespace lists {

inline int RowMargin() {
    return GlobalData().ScaleRounded(4);
}

inline int PinAreaWidth() {
    return CZavuMenuImages::Size().cx + GlobalData().ScaleRounded(10);
}

}  // namespace lists
