#pragma once

#include "uilib/controls/PopupMenus.h"
#include "uilib/controls/dialogs/DlgImpl.h"
#include "uilib/foundation/Wnd.h"

/// What the library's dialogs and property sheets add to `Base`, the platform's: ground and frame by the look, a
/// layout, and the place where the user left them. `m_Impl` does all that, and is told of the messages here.
template <class Base>
class CZavuLibraryDialog : public Base, public CZavuStyleSource, public CZavuPlacementOwner, public CZavuPopupMenuHost {
public:
    using Base::Base;

    BOOL IsVisualManagerStyle() const override { return m_Impl.IsVisualManagerStyle(); }
    BOOL SetPlacement(WINDOWPLACEMENT& placement) override { return m_Impl.SetPlacement(placement); }
    void SetActiveMenu(CWnd* menu) override { m_Impl.SetActiveMenu(menu); }

    CZavuDlgImpl m_Impl{*this};

protected:
    /// Of a program that has no frame.
    bool IsMainWindow() const;
    /// All pictures follow the direction in which the program's main window is read.
    void PassOnDirection() const;

    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnShowWindow(BOOL show, UINT reason);
    void OnGetMinMaxInfo(MINMAXINFO* limits);
    void OnWindowPosChanged(WINDOWPOS* position);
    void OnNcCalcSize(BOOL calculateValid, NCCALCSIZE_PARAMS* params);
    void OnNcPaint();
    BOOL OnNcActivate(BOOL active);
    void OnActivate(UINT state, CWnd* other, BOOL minimized);
    void OnEnable(BOOL enable);
    void OnSysCommand(UINT command, LPARAM parameter);
    LRESULT OnSetText(WPARAM wParam, LPARAM lParam);
    LRESULT OnNcHitTest(CPoint screen);
    void OnNcMouseMove(UINT hitCode, CPoint screen);
    void OnNcMouseLeave();
    void OnNcLButtonDown(UINT hitCode, CPoint screen);
    void OnMouseMove(UINT keys, CPoint point);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnCancelMode();
    void OnSysColorChange();
    void OnSettingChange(UINT flags, LPCTSTR section);
    UINT OnPowerBroadcast(UINT event, UINT data);
    LRESULT OnCompositionChanged(WPARAM wParam, LPARAM lParam);
    LRESULT OnChangeVisualManager(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()
};
