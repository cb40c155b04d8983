/*
 * Declares the spin buttons that belong to a ribbon's edit and report their steps to its element,
 * not to the parent window.
 */
#pragma once

#include "uilib/controls/ranges/SpinButtonCtrl.h"
#include "uilib/foundation/LifeToken.h"

class CZavuRibbonEdit;

/// The spin buttons of a ribbon's edit.
class CZavuRibbonSpinButtonCtrl : public CZavuSpinButtonCtrl {
    DECLARE_DYNAMIC(CZavuRibbonSpinButtonCtrl)

public:
    explicit CZavuRibbonSpinButtonCtrl(CZavuRibbonEdit* edit);

    BOOL IsRibbonControl() override { return TRUE; }
    BOOL PreTranslateMessage(MSG* message) override;

    BOOL bOnQuickAccess = FALSE;
    // Empty once the element is gone; OnDeltaPos then changes nothing.
    CZavuWeakPtr<CZavuRibbonEdit> pEdit;

protected:
    BOOL OnDeltaPos(NMHDR* header, LRESULT* result);
    void OnMouseLeave();
    DECLARE_MESSAGE_MAP()
};
