#include "platform/app/frames/ScrollView.h"

#include <algorithm>
#include <limits>

#include "platform/app/controls/ScrollBar.h"
#include "platform/app/controls/ScrollSteps.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/core/ScrollSource.h"
#include "platform/controls/ranges/ScrollBarStyles.h"

IMPLEMENT_DYNAMIC(CScrollView, CView)

BEGIN_MESSAGE_MAP(CScrollView, CView)
ON_WM_SIZE()
ON_WM_HSCROLL()
ON_WM_VSCROLL()
ON_WM_MOUSEWHEEL()
END_MESSAGE_MAP()

void CScrollView::SetScrollSizes(int, SIZE total, const SIZE& page, const SIZE& line) {
    m_totalDev = total;
    m_pageDev = CSize(page.cx ? page.cx : total.cx / 10, page.cy ? page.cy : total.cy / 10);
    m_lineDev = CSize(line.cx ? line.cx : total.cx / 100, line.cy ? line.cy : total.cy / 100);
    if (m_hWnd) {
        UpdateBars();
    }
}

CPoint CScrollView::GetScrollPosition() const {
    return {GetScrollPos(SB_HORZ), GetScrollPos(SB_VERT)};
}

void CScrollView::ScrollToPosition(POINT point) {
    const CPoint former = GetScrollPosition();
    SetScrollPos(SB_HORZ, point.x);
    SetScrollPos(SB_VERT, point.y);
    const CSize distance = former - GetScrollPosition();
    if (distance.cx != 0 || distance.cy != 0) {
        // The controls go along.
        ScrollWindow(distance.cx, distance.cy);
        UpdateWindow();
    }
}

/// A bar takes room from the window, so that the other one may be needed too.
void CScrollView::UpdateBars() {
    if (isUpdating_) {
        return;
    }
    isUpdating_ = true;
    const CPoint former = GetScrollPosition();
    for (int round = 0; round < 2; ++round) {
        CRect client;
        GetClientRect(&client);
        const auto update = [this](int bar, int total, int shown) {
            SCROLLINFO info{};
            info.cbSize = sizeof info;
            info.fMask = SIF_RANGE | SIF_PAGE;
            info.nMax = std::max(0, total - 1);
            info.nPage = static_cast<UINT>(shown);
            SetScrollInfo(bar, &info);
        };
        update(SB_HORZ, m_totalDev.cx, client.Width());
        update(SB_VERT, m_totalDev.cy, client.Height());
    }
    isUpdating_ = false;
    // A window that has grown shows more of the beginning.
    const CSize distance = former - GetScrollPosition();
    if (distance.cx != 0 || distance.cy != 0) {
        ScrollWindow(distance.cx, distance.cy);
    }
}

void CScrollView::OnPrepareDC(CDC* dc, CPrintInfo* info) {
    CView::OnPrepareDC(dc, info);
    if (!dc->IsPrinting()) {
        const CPoint position = GetScrollPosition();
        dc->SetViewportOrg(-position.x, -position.y);
    }
}

void CScrollView::OnSize(UINT kind, int width, int height) {
    CView::OnSize(kind, width, height);
    UpdateBars();
}

int CScrollView::Step(UINT code, int position, int page, int line, int track) {
    return ScrollSteps<>{position, line, page, std::numeric_limits<int>::max(), track}.After(code);
}

void CScrollView::OnHScroll(UINT code, UINT position, CScrollBar* bar) {
    if (IsScrollOfControl()) {
        CView::OnHScroll(code, position, bar);
        return;
    }
    const CPoint now = GetScrollPosition();
    ScrollToPosition(CPoint(Step(code, now.x, m_pageDev.cx, m_lineDev.cx, static_cast<int>(position)), now.y));
}

void CScrollView::OnVScroll(UINT code, UINT position, CScrollBar* bar) {
    if (IsScrollOfControl()) {
        CView::OnVScroll(code, position, bar);
        return;
    }
    const CPoint now = GetScrollPosition();
    ScrollToPosition(CPoint(now.x, Step(code, now.y, m_pageDev.cy, m_lineDev.cy, static_cast<int>(position))));
}

BOOL CScrollView::OnMouseWheel(UINT, short delta, CPoint) {
    const int linesInPage = m_pageDev.cy / std::max<LONG>(m_lineDev.cy, 1);
    const int lines = wheel_.Turn(MAKEWPARAM(0, static_cast<DWORD_PTR>(delta)), linesInPage);
    const CPoint now = GetScrollPosition();
    ScrollToPosition(CPoint(now.x, now.y + lines * m_lineDev.cy));
    return TRUE;
}
