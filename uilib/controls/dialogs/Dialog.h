#pragma once

#include "platform/app/dialogs/Dialog.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/controls/dialogs/DlgImpl.h"
#include "uilib/controls/edits/ClosePopupDialogImpl.h"
#include "uilib/foundation/Wnd.h"

/// A dialog that can be drawn through the look, resized with its controls, and that comes back where it was.
///
/// Its wishes are best told before the window is made.
class CZavuDialog : public CDialog, public CZavuStyleSource, public CZavuPlacementOwner, public CZavuPopupMenuHost {
    DECLARE_DYNAMIC(CZavuDialog)

public:
    CZavuDialog() = default;
    explicit CZavuDialog(UINT id, CWnd* parent = nullptr) : CDialog(id, parent) {}

    void EnableVisualManagerStyle(BOOL enable, BOOL nonClient = FALSE, const std::vector<UINT>* excludedIds = nullptr);
    BOOL IsVisualManagerStyle() const override { return m_Impl.IsVisualManagerStyle(); }
    void SetWhiteBackground(BOOL enable) { m_Impl.m_bWhiteBackground = enable; }

    /// Without a class of its own, the layout is a `CZavuStaticLayout`, whose anchors are added in `OnInitDialog`.
    BOOL EnableLayout(BOOL enable = TRUE, const CRuntimeClass* layoutClass = nullptr, BOOL sizeGrip = TRUE) {
        return m_Impl.EnableLayout(enable, layoutClass, sizeGrip);
    }
    /// After each change of size.
    virtual void AdjustControlsLayout() { m_Impl.AdjustControlsLayout(); }
    BOOL SetPlacement(WINDOWPLACEMENT& placement) override { return m_Impl.SetPlacement(placement); }
    /// That of its template.
    CString GetPlacementName() const override;
    /// A backstage page paints here what is reserved for a picture, when there is none.
    virtual void OnDrawBackgroundArea(CDC*, CRect) {}
    void SetActiveMenu(CWnd* menu) override { m_Impl.SetActiveMenu(menu); }

    using CDialog::Create;
    BOOL Create(LPCTSTR name, CWnd* parent = nullptr) override;
    INT_PTR DoModal() override;
    BOOL OnInitDialog() override;
    BOOL PreTranslateMessage(MSG* message) override;
    void OnOK() override;
    void OnCancel() override;

    CZavuDlgImpl m_Impl{*this};
    bool m_bLibraryTemplate = false;  ///< the template is the library's own
    /// Set by the control that shows this dialog in a popup.
    std::unique_ptr<CZavuClosePopupDialogImpl> m_pPopupLink;

protected:
    void PreInitDialog() override;
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;

    int OnCreate(LPCREATESTRUCT create);
    void OnShowWindow(BOOL show, UINT reason);
    void OnSize(UINT kind, int width, int height);
    void OnGetMinMaxInfo(MINMAXINFO* limits);
    LRESULT OnNcHitTest(CPoint screen);
    void OnNcCalcSize(BOOL calculateValid, NCCALCSIZE_PARAMS* params);
    void OnWindowPosChanged(WINDOWPOS* position);
    void OnSysCommand(UINT command, LPARAM parameter);
    void OnActivate(UINT state, CWnd* other, BOOL minimized);
    void OnEnable(BOOL enable);
    void OnNcPaint();
    BOOL OnNcActivate(BOOL active);
    void OnNcMouseMove(UINT hitCode, CPoint screen);
    void OnMouseMove(UINT keys, CPoint point);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnCaptureChanged(CWnd* next);
    LRESULT OnSetText(WPARAM wParam, LPARAM lParam);
    BOOL OnEraseBkgnd(CDC* dc);
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    void OnSysColorChange();
    void OnSettingChange(UINT flags, LPCTSTR section);
    UINT OnPowerBroadcast(UINT event, UINT data);
    LRESULT OnChangeVisualManager(WPARAM wParam, LPARAM lParam);
    LRESULT OnCompositionChanged(WPARAM wParam, LPARAM lParam);
    void OnDestroy();
    DECLARE_MESSAGE_MAP()

private:
    class LibraryTemplate;

    bool IsMainWindow() const;
};
