#pragma once

#include "platform/app/frames/View.h"
#include "platform/controls/common/Scrolling.h"

/// A view onto something larger than its window. It scrolls in pixels; what it draws, and its controls, count from the
/// corner of the whole.
class CScrollView : public CView {
    DECLARE_DYNAMIC(CScrollView)

public:
    /// The mapping mode is MM_TEXT. Steps of 0 are a tenth, and a hundredth, of the whole.
    void SetScrollSizes(int mapMode, SIZE total, const SIZE& page = SIZE{}, const SIZE& line = SIZE{});
    CSize GetTotalSize() const { return m_totalDev; }
    /// What shows in the window's corner.
    CPoint GetScrollPosition() const;
    /// As far as the whole reaches.
    void ScrollToPosition(POINT point);

    void OnPrepareDC(CDC* dc, CPrintInfo* info = nullptr) override;

protected:
    void UpdateBars();

    void OnSize(UINT kind, int width, int height);
    void OnHScroll(UINT code, UINT position, CScrollBar* bar);
    void OnVScroll(UINT code, UINT position, CScrollBar* bar);
    BOOL OnMouseWheel(UINT keys, short delta, CPoint screen);
    DECLARE_MESSAGE_MAP()

    CSize m_totalDev;
    CSize m_pageDev;
    CSize m_lineDev;

private:
    static int Step(UINT code, int position, int page, int line, int track);
    bool isUpdating_ = false;
    controls::WheelSteps wheel_;
};
