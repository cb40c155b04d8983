#include "uilib/controls/dialogs/PageTransitionManager.h"

#include <algorithm>
#include <map>
#include <utility>

#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/SavedDC.h"

namespace {

constexpr int kTickMilliseconds = 10;
constexpr int kOpaque = 255;

/// By their timers. Only the thread of the windows comes here. It is never destroyed, since a host may be a static
/// object that ends later.
std::map<UINT_PTR, CZavuPageTransitionManager*>& Running() {
    static auto* const running = new std::map<UINT_PTR, CZavuPageTransitionManager*>;
    return *running;
}

}  // namespace

BOOL CZavuPageTransitionManager::StartPageTransitionBetween(HWND host, HWND oldPage, HWND newPage, BOOL back,
                                                            CSize subtract, CSize instead) {
    return StartPageTransition(host, {back ? newPage : oldPage, back ? oldPage : newPage}, back, subtract, instead);
}

BOOL CZavuPageTransitionManager::StartPageTransition(HWND host, const std::vector<HWND>& pages, BOOL back,
                                                     CSize subtract, CSize instead) {
    StopPageTransition();
    if (!::IsWindow(host) || pages.size() < 2 || m_nDuration <= 0 || m_nEffect == PTE_NONE) {
        return FALSE;
    }
    m_hwndHost = host;
    const CWnd* const hostWindow = CWnd::FromHandle(host);
    if ((hostWindow->GetExStyle() & WS_EX_LAYOUTRTL) != 0) {
        subtract.cx = 0;
    }
    CRect rect;
    ::GetWindowRect(pages.front(), &rect);
    hostWindow->ScreenToClient(&rect);
    rect =
        CRect(rect.TopLeft(), CSize(instead.cx ? instead.cx : rect.Width(), instead.cy ? instead.cy : rect.Height()));
    m_nFromImage = back ? 1 : 0;
    m_nToImage = 1 - m_nFromImage;

    const bool showsAll = m_nEffect == PTE_STRIP || m_nEffect == PTE_STRIP_VERT;
    if (!Photograph(showsAll ? pages : std::vector{pages.front(), pages.back()}, rect.Size() - subtract)) {
        StopPageTransition();
        return FALSE;
    }
    m_rectPages = rect;
    // Either end may be the one that is shown, and would cover the animation.
    ::ShowWindow(pages.front(), SW_HIDE);
    ::ShowWindow(pages.back(), SW_HIDE);
    return StartTransitionTimer(back);
}

bool CZavuPageTransitionManager::Photograph(const std::vector<HWND>& pages, CSize size) {
    CBitmap bitmap;
    CDC dc;
    if (size.cx <= 0 || size.cy <= 0 || !dc.CreateCompatibleDC(nullptr) ||
        !bitmap.Attach(CZavuDrawManager::CreateBitmap32(size))) {
        return false;
    }
    // The pictures are drawn into the host, and must be taken the way round that it has.
    dc.SetLayout((::GetWindowLong(m_hwndHost, GWL_EXSTYLE) & WS_EX_LAYOUTRTL) != 0 ? LAYOUT_RTL : 0);
    m_imgPages.SetImageSize(size);
    for (const HWND page : pages) {
        CBitmap* const former = dc.SelectObject(&bitmap);
        if (m_clrBackground != CLR_NONE) {
            dc.FillSolidRect(0, 0, size.cx, size.cy, m_clrBackground);
        }
        ::SendMessage(page, WM_PRINT, reinterpret_cast<WPARAM>(dc.m_hDC),
                      PRF_NONCLIENT | PRF_CLIENT | PRF_ERASEBKGND | PRF_CHILDREN);
        dc.SelectObject(former);
        m_imgPages.AddImage(bitmap);
    }
    return true;
}

BOOL CZavuPageTransitionManager::StartTransitionTimer(BOOL back) {
    const bool isStrip = m_nEffect != PTE_FADE && m_nEffect != PTE_ZOOM;
    if (isStrip) {
        const CSize size = m_imgPages.GetImageSize();
        m_nRange = (IsVertical() ? size.cy : size.cx) * (m_imgPages.GetCount() - 1);
    } else {
        m_nRange = m_nEffect == PTE_FADE ? kOpaque : std::min(m_rectPages.Width(), m_rectPages.Height());
    }
    const int step = std::max(1, m_nRange * kTickMilliseconds / m_nDuration);
    m_nStep = isStrip && back ? -step : step;
    m_nOffset = isStrip && back ? m_nRange : 0;
    m_nTimerID = m_nRange > 0 ? ::SetTimer(nullptr, 0, kTickMilliseconds, TransitionTimerProc) : 0;
    if (m_nTimerID == 0) {
        StopPageTransition();
        return FALSE;
    }
    Running()[m_nTimerID] = this;
    DoTransitionStep();
    return TRUE;
}

void CZavuPageTransitionManager::TransitionTimerProc(HWND, UINT, UINT_PTR timer, DWORD) {
    if (const auto found = Running().find(timer); found != Running().end()) {
        found->second->DoTransitionStep();
    }
}

void CZavuPageTransitionManager::DoTransitionStep() {
    const HWND host = m_hwndHost;
    const CRect rect = m_rectPages;
    m_nOffset += m_nStep;
    if (!::IsWindow(host)) {
        StopPageTransition();
    } else if (m_nStep < 0 ? m_nOffset <= 0 : m_nOffset >= m_nRange) {
        StopPageTransition();
        OnPageTransitionFinished();
    }
    if (::IsWindow(host)) {
        ::RedrawWindow(host, rect, nullptr, RDW_INVALIDATE | RDW_UPDATENOW);
    }
}

void CZavuPageTransitionManager::StopPageTransition() {
    if (m_nTimerID != 0) {
        ::KillTimer(nullptr, m_nTimerID);
        Running().erase(std::exchange(m_nTimerID, 0));
    }
    m_nOffset = m_nStep = m_nRange = 0;
    m_rectPages.SetRectEmpty();
    m_imgPages.Clear();
}

void CZavuPageTransitionManager::DrawPageTransition(CDC* dc, BOOL) {
    if (!IsPageTransitionRunning()) {
        return;
    }
    using Align = CZavuToolBarImages::Align;
    const CZavuSavedDC saved(dc);
    dc->IntersectClipRect(m_rectPages);
    if (m_nEffect == PTE_FADE) {
        // With the old page opaque under it, the new one alone makes the mixture, and nothing else shines through.
        m_imgPages.DrawInRect(dc, m_rectPages, m_nFromImage);
        m_imgPages.DrawInRect(dc, m_rectPages, m_nToImage, Align::Near, Align::Near, CRect(),
                              static_cast<BYTE>(m_nOffset));
    } else if (m_nEffect == PTE_ZOOM) {
        const CSize size(m_rectPages.Width() * m_nOffset / m_nRange, m_rectPages.Height() * m_nOffset / m_nRange);
        const CRect grown(m_rectPages.CenterPoint() - CSize(size.cx / 2, size.cy / 2), size);
        m_imgPages.DrawInRect(dc, m_rectPages, m_nFromImage);
        m_imgPages.DrawInRect(dc, grown, m_nToImage, Align::Stretch, Align::Stretch);
    } else {
        const CSize size = m_imgPages.GetImageSize();
        for (int page = 0; page < m_imgPages.GetCount(); ++page) {
            const CRect place = m_rectPages + (IsVertical() ? CSize(0, page * size.cy - m_nOffset)
                                                            : CSize(page * size.cx - m_nOffset, 0));
            if (!(place & m_rectPages).IsRectEmpty()) {
                m_imgPages.DrawInRect(dc, place, page);
            }
        }
    }
}
