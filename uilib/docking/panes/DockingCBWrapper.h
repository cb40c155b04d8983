#pragma once

#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/foundation/LifeToken.h"

class CZavuBaseToolBar;

/// A pane around a window that is none, so that it can be torn off its tab and docked.
class CZavuDockingCBWrapper : public CZavuDockingControlBar {
    DECLARE_SERIAL(CZavuDockingCBWrapper)

public:
    ~CZavuDockingCBWrapper() override { m_bAutoDelete = false; }

    /// The window becomes its child and fills it.
    virtual BOOL SetWrappedWnd(CWnd* window);
    virtual CWnd* GetWrappedWnd() const;

    /// With its title, and with the buttons of a toolbar that it wraps.
    BOOL LoadState(LPCTSTR profile = nullptr, int index = -1, UINT extraId = kNoBarId) override;
    BOOL SaveState(LPCTSTR profile = nullptr, int index = -1, UINT extraId = kNoBarId) override;

    /// What `LoadState` does for the toolbar, which has a section of its own, whatever number the wrapper is given.
    void LoadWrappedToolBar(LPCTSTR profile);

    static constexpr CRect kUsualRect{30, 30, 180, 180};
    CRect m_rectInitial = kUsualRect;  ///< it is created with this, and first floats there if another one is set
    DWORD m_dwAlignmentOfPlainWindows = CBRS_ALIGN_ANY;
    /// The object goes with its window, as those do that a tabbed bar makes.
    bool m_bAutoDelete = false;

protected:
    void PostNcDestroy() override;
    void OnSize(UINT kind, int width, int height);
    DECLARE_MESSAGE_MAP()

private:
    void FitWrappedWnd();
    /// Null when it wraps none that the user can change, or one without a number to be found by.
    CZavuBaseToolBar* GetWrappedToolBar() const;

    CZavuWeakPtr<CWnd> m_pWrapped;
};
