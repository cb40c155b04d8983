#pragma once

#include "platform/app/drawing/Dc.h"

struct ProgressState {
    int minimum = 0;
    int maximum = 100;
    int position = 0;
    bool isInfinite = false;  ///< a short block that moves with the position, from 0 to the length of the range
    bool isVertical = false;
};

/// The filled part of a progress bar; empty when there is nothing to fill.
CRect ProgressChunk(const CRect& bar, const ProgressState& state);

/// Draws the bar in the current look. Defined by the ribbon, whose progress element tells the look what it is.
void DrawProgressBar(CDC* dc, const CRect& bar, const ProgressState& state);
