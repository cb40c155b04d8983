#pragma once

#include "uilib/ribbon/popups/RibbonPanelMenu.h"

/// The mini toolbar: a few elements near the mouse, which fade as it moves away. There is one at a time.
class CZavuRibbonFloaty : public CZavuRibbonPanelMenu {
    DECLARE_DYNCREATE(CZavuRibbonFloaty)

public:
    /// Null when none is open.
    static CZavuRibbonFloaty* GetCurrent() { return pCurrent; }

    CZavuRibbonFloaty();
    CZavuRibbonFloaty(CZavuRibbonBar* ribbonBar, const Elements& elements);
    ~CZavuRibbonFloaty() override;
    void OnGone() override;

    /// Beside a point of the screen. FALSE, and the object is gone: it could not be made.
    BOOL Show(CWnd* owner, CPoint screen);
    /// It was shown with a context menu and an element was clicked: from now on it fades like any other.
    void SetNormalMode();

    BOOL IsRibbonMiniToolbar() const override { return TRUE; }
    HRESULT get_accName(VARIANT child, BSTR* name) override;

    BOOL bContextMenuMode = FALSE;  ///< it stays beside a context menu, and does not fade
    BYTE nAlpha = 0;
    BOOL bWasEntered = FALSE;    ///< by the mouse
    BOOL bSubMenuHover = FALSE;  ///< an element's popup was open; it stays until the mouse has come back

protected:
    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnTimer(UINT_PTR id);
    DECLARE_MESSAGE_MAP()

private:
    static constexpr UINT_PTR kFadeTimer = 1;

    void StartFading();
    /// TRUE: `nAlpha` has changed.
    BOOL UpdateTransparency();
    void ApplyTransparency();
    void LeavePlace();

    static inline CZavuRibbonFloaty* pCurrent = nullptr;
};
