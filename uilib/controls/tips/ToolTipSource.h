#pragma once

#include "platform/app/drawing/Dc.h"

/// A window whose tooltips show a picture of what is under the mouse. A tooltip finds it as its parent, and asks anew
/// each time, so it keeps nothing of the things in that window.
class CZavuToolTipSource {
public:
    /// 0 by 0: there is no picture.
    virtual CSize GetTipImageSize() = 0;
    /// FALSE: nothing was drawn.
    virtual BOOL DrawTipImage(CDC* dc, const CRect& place) = 0;
    /// The tip that `SetHotRibbonButton` was called for is not shown any more.
    virtual void OnTipGone() {}

protected:
    ~CZavuToolTipSource() = default;
};
