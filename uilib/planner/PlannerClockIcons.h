#pragma once

#include "platform/app/drawing/Dc.h"
#include "platform/base/time/DateTime.h"

/// Small clocks that show a time in steps of five minutes: light before noon, dark from then on. They are drawn from
/// shapes, so they are sharp at any scale.
class CZavuPlannerClockIcons : public CObject {
    DECLARE_DYNCREATE(CZavuPlannerClockIcons)

public:
    CZavuPlannerClockIcons() = default;

    /// Draws nothing for a time that does not exist.
    virtual void DrawIcon(CDC* dc, const CPoint& point, int hour, int minute);
    virtual void DrawIcon(CDC* dc, const CPoint& point, const COleDateTime& time);
    /// With a size of 0, the views write times as text.
    virtual CSize GetImageSize();
    /// Runs before each of the others. FALSE: there are no icons.
    virtual BOOL Initialize();

protected:
    int m_nImageWidth = 0;
    int m_nImageHeight = 0;
    BOOL m_bInitialized = FALSE;
};
