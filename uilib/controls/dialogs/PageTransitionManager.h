#pragma once

#include <vector>

#include "platform/app/core/Wnd.h"
#include "uilib/foundation/ToolBarImages.h"

enum PageTransitionEffect {
    PTE_NONE = 0,
    PTE_STRIP = 1,  ///< all pages between the two pass by
    PTE_SWAP = 2,   ///< the new page pushes the old one out
    PTE_ZOOM = 3,
    PTE_FADE = 4,
    PTE_STRIP_VERT = 5,
    PTE_SWAP_VERT = 6,
};

/// A second base for windows that animate the change from one of their pages to another. It photographs the pages and
/// keeps the time; the host paints `DrawPageTransition` while one runs, and shows the new page at its end.
class CZavuPageTransitionManager {
public:
    CZavuPageTransitionManager() = default;
    virtual ~CZavuPageTransitionManager() { StopPageTransition(); }
    CZavuPageTransitionManager(const CZavuPageTransitionManager&) = delete;
    CZavuPageTransitionManager& operator=(const CZavuPageTransitionManager&) = delete;

    int m_nEffect = PTE_NONE;
    int m_nDuration = 300;                ///< milliseconds
    COLORREF m_clrBackground = CLR_NONE;  ///< behind pages that do not paint all of themselves

    /// The pages stand in their own order: the one that is left is the first, or with `back` the last. The pictures are
    /// smaller than the first page by `subtract`; a side of `instead` that is not 0 replaces that page's.
    /// FALSE: nothing runs, and the host changes the page at once.
    BOOL StartPageTransition(HWND host, const std::vector<HWND>& pages, BOOL back = FALSE, CSize subtract = CSize(),
                             CSize instead = CSize());
    BOOL StartPageTransitionBetween(HWND host, HWND oldPage, HWND newPage, BOOL back = FALSE, CSize subtract = CSize(),
                                    CSize instead = CSize());
    /// Without `OnPageTransitionFinished`.
    void StopPageTransition();
    bool IsPageTransitionRunning() const { return !m_rectPages.IsRectEmpty(); }
    /// In the host's client coordinates, also when the context is a buffer with another origin.
    void DrawPageTransition(CDC* dc, BOOL isOffScreen = FALSE);

protected:
    virtual void OnPageTransitionFinished() {}
    virtual void DoTransitionStep();
    BOOL StartTransitionTimer(BOOL back);

    CZavuToolBarImages m_imgPages;
    CRect m_rectPages;  ///< in the host; empty while nothing runs
    int m_nOffset = 0;
    int m_nStep = 0;
    int m_nRange = 0;
    int m_nFromImage = 0;
    int m_nToImage = 0;
    UINT_PTR m_nTimerID = 0;
    HWND m_hwndHost = nullptr;

private:
    static void TransitionTimerProc(HWND window, UINT message, UINT_PTR timer, DWORD time);
    bool IsVertical() const { return m_nEffect == PTE_STRIP_VERT || m_nEffect == PTE_SWAP_VERT; }
    bool Photograph(const std::vector<HWND>& pages, CSize size);
};
