#pragma once

#include "uilib/ribbon/elements/BaseRibbonElement.h"

/// Whether the element is at the point. One that is not shown is nowhere.
inline bool IsAt(const CZavuBaseRibbonElement& element, CPoint point) {
    return !element.rect.IsRectEmpty() && element.rect.PtInRect(point);
}

/// The first answer that is not null.
template <class Parts, class Answer>
CZavuBaseRibbonElement* FirstOf(Parts&& parts, Answer answer) {
    for (const auto& part : parts) {
        if (CZavuBaseRibbonElement* const found = answer(*part)) {
            return found;
        }
    }
    return nullptr;
}
