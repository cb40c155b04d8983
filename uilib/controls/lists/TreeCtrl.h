#pragma once

#include "platform/app/controls/TreeCtrl.h"

/// A tree view that can take its colours and its border from the look.
class CZavuTreeCtrl : public CTreeCtrl {
    DECLARE_DYNAMIC(CZavuTreeCtrl)

public:
    /// Set before the window is made, or by ROVA_ONSETCONTROLVMMODE.
    BOOL m_bLookStyle = FALSE;

    /// Without the look's style they are the system's again.
    void ApplyLookColors();
    void PreSubclassWindow() override;

protected:
    int OnCreate(LPCREATESTRUCT create);
    LRESULT OnSetLookStyle(WPARAM on, LPARAM);
    LRESULT OnLookChanged(WPARAM, LPARAM);
    void OnCustomDraw(NMHDR* header, LRESULT* result);
    void OnNcPaint();
    LRESULT OnPrint(WPARAM dc, LPARAM parts);
    DECLARE_MESSAGE_MAP()

private:
    void PrepareItem(NMTVCUSTOMDRAW& draw);
};
