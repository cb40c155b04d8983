#pragma once

// The strip of small images that all planners of a program draw into their appointments.

#include "platform/app/drawing/Dc.h"

/// The first two images mark series; a strip of the program's own keeps them there and goes on with its own.
enum : int { ZAVU_PLANNER_IMAGE_OCCURRENCE, ZAVU_PLANNER_IMAGE_EXCEPTION };

/// `width`: of one image at 100 %. CLR_NONE: the bitmap's own alpha counts. If it does not load, the strip is empty.
void LoadPlannerImageStrip(LPCTSTR name, int width, COLORREF transparent = RGB(255, 0, 255));
inline void LoadPlannerImageStrip(UINT id, int width, COLORREF transparent = RGB(255, 0, 255)) {
    LoadPlannerImageStrip(MAKEINTRESOURCE(id), width, transparent);
}
/// The library's own, unless there is a strip already.
void LoadPlannerImages();
CSize GetPlannerImageSize();
/// Nothing for an index that there is not.
void DrawPlannerImage(CDC* dc, const CPoint& point, int index);
