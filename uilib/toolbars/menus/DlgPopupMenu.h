#pragma once

#include "uilib/controls/dialogs/Dialog.h"
#include "uilib/toolbars/menus/PopupMenu.h"

/// The bar of a popup that holds a dialog: it has no items, and only keeps the popup wide enough.
class CZavuDlgPopupMenuBar : public CZavuPopupMenuBar {
public:
    CSize CalcSize(BOOL vertical) override;
    CSize GetEmptyMenuSize() const override { return {0, 0}; }

    int m_nDialogWidth = 0;
};

/// A popup with a dialog in the place of items, under an edit box. The dialog lies in the strip of the logo.
class CZavuDlgPopupMenu : public CZavuPopupMenu {
    DECLARE_DYNAMIC(CZavuDlgPopupMenu)

public:
    /// `closer`, which may be null, ties it to the box. `Create` fails unless the class makes a `CZavuDialog`.
    CZavuDlgPopupMenu(std::unique_ptr<CZavuClosePopupDialogImpl> closer, CRuntimeClass* dialogClass, UINT dialogId);

    /// Before it is shown.
    void SetDialog(CRuntimeClass* dialogClass, UINT dialogId);
    /// Null when the class makes none.
    CZavuDialog* GetDialog() const { return m_pDialog.get(); }

    CZavuPopupMenuBar* GetMenuBar() override { return &m_bar; }
    CWnd* GetParentButtonRect(RECT* rect) override;
    void RecalcLayout(BOOL notify = TRUE) override;
    /// Always: what has been entered must not be lost.
    bool IsBusy() override { return true; }

protected:
    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnWindowPosChanging(WINDOWPOS* position);
    DECLARE_MESSAGE_MAP()

private:
    std::unique_ptr<CZavuClosePopupDialogImpl> m_pCloser;
    CZavuDlgPopupMenuBar m_bar;
    std::unique_ptr<CZavuDialog> m_pDialog;
    UINT m_nDialogId = 0;
};
