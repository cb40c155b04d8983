#pragma once

#include "uilib/ribbon/elements/RibbonButton.h"

/// The small button in a panel's caption. Its copies elsewhere are ordinary buttons.
class CZavuRibbonLaunchButton : public CZavuRibbonButton {
    DECLARE_DYNCREATE(CZavuRibbonLaunchButton)

public:
    CZavuRibbonLaunchButton() = default;

    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;
    CSize GetRegularSize(CDC* dc) override;
    CZavuRibbonPanel* GetParentPanel() const override { return pParentPanel; }
    void OnDraw(CDC* dc) override;
    std::unique_ptr<CZavuBaseRibbonElement> CreateLabeledCopy() override;
    CRect GetKeyTipRect(CDC* dc, BOOL menu) override;
    void OnClick(CPoint point) override;

    CZavuWeakPtr<CZavuRibbonPanel> pParentPanel;  ///< in whose caption it is
};
