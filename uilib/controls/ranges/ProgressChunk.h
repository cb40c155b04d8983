#pragma once

#include "platform/base/Geometry.h"

struct ProgressState {
    int minimum = 0;
    int maximum = 100;
    int position = 0;
    bool isInfinite = false;  ///< a short block that moves with the position, from 0 to the length of the range
    bool isVertical = false;
};

/// The filled part of a progress bar; empty when there is nothing to fill.
CRect ProgressChunk(const CRect& bar, const ProgressState& state);
