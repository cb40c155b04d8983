#pragma once

#include "platform/app/drawing/Dc.h"
#include "platform/app/drawing/ImageList.h"

/// The band at the top of both panes, 20 pixels high at 100 %.
int PaneCaptionHeight();
/// Light, unless the user has strong contrasts.
COLORREF PaneBandColor();
void DrawPaneCaption(CDC& dc, CRect client, LPCTSTR text);

/// The pictures of the object tree, in the size of small icons.
void LoadTreeImages(CImageList& images);
