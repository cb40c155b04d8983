#pragma once

#include "platform/app/dialogs/Dialog.h"
#include "uilib/controls/dialogs/LibraryDialog.h"
#include "uilib/controls/edits/ClosePopupDialogImpl.h"

extern template class CZavuLibraryDialog<CDialog>;

/// A dialog that can be drawn through the look, resized with its controls, and that comes back where it was.
///
/// Its wishes are best told before the window is made.
class CZavuDialog : public CZavuLibraryDialog<CDialog> {
    DECLARE_DYNAMIC(CZavuDialog)

public:
    CZavuDialog() = default;
    explicit CZavuDialog(UINT id, CWnd* parent = nullptr) : CZavuLibraryDialog(id, parent) {}

    void EnableVisualManagerStyle(BOOL enable, BOOL nonClient = FALSE, const std::vector<UINT>* excludedIds = nullptr);
    void SetWhiteBackground(BOOL enable) { m_Impl.m_bWhiteBackground = enable; }

    /// Without a class of its own, the layout is a `CZavuStaticLayout`, whose anchors are added in `OnInitDialog`.
    BOOL EnableLayout(BOOL enable = TRUE, const CRuntimeClass* layoutClass = nullptr, BOOL sizeGrip = TRUE) {
        return m_Impl.EnableLayout(enable, layoutClass, sizeGrip);
    }
    /// After each change of size.
    virtual void AdjustControlsLayout() { m_Impl.AdjustControlsLayout(); }
    /// The name or number of its template.
    CString GetPlacementName() const override;
    /// A backstage page paints here what is reserved for a picture, when there is none.
    virtual void OnDrawBackgroundArea(CDC*, CRect) {}

    using CDialog::Create;
    BOOL Create(LPCTSTR name, CWnd* parent = nullptr) override;
    INT_PTR DoModal() override;
    BOOL OnInitDialog() override;
    BOOL PreTranslateMessage(MSG* message) override;
    void OnOK() override;
    void OnCancel() override;

    bool m_bLibraryTemplate = false;  ///< the template is the library's own
    /// Set by the control that shows this dialog in a popup.
    std::unique_ptr<CZavuClosePopupDialogImpl> m_pPopupLink;

protected:
    void PreInitDialog() override;
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;

    void OnSize(UINT kind, int width, int height);
    BOOL OnEraseBkgnd(CDC* dc);
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    void OnDestroy();
    DECLARE_MESSAGE_MAP()

private:
    class LibraryTemplate;
};
