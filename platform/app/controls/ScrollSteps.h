#pragma once

#include "platform/windows/frames/ScrollBars.h"

/// What the messages of a scroll bar do to a position. The caller keeps it within its limits.
template <class Number = int>
struct ScrollSteps {
    Number position;
    Number line;
    Number page;
    Number end;
    Number thumb;  ///< where the user has dragged it

    Number After(UINT code) const {
        switch (code) {
            case SB_LINEUP:
                return position - line;
            case SB_LINEDOWN:
                return position + line;
            case SB_PAGEUP:
                return position - page;
            case SB_PAGEDOWN:
                return position + page;
            case SB_THUMBPOSITION:
            case SB_THUMBTRACK:
                return thumb;
            case SB_TOP:
                return 0;
            case SB_BOTTOM:
                return end;
            default:
                return position;
        }
    }
};
