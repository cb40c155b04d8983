#pragma once

#include "uilib/ribbon/elements/RibbonButton.h"

/// The last button of the quick access toolbar. It opens the menu that changes the toolbar or, while some of its items
/// have no room, a popup with those.
class CZavuRibbonQuickAccessCustomizeButton : public CZavuRibbonButton {
    DECLARE_DYNCREATE(CZavuRibbonQuickAccessCustomizeButton)

public:
    CZavuRibbonQuickAccessCustomizeButton();

    CString GetToolTipText() const override;
    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;
    CSize GetCompactSize(CDC* dc) override;
    CSize GetImageSize(ImageKind kind) const override;
    void OnShowPopupMenu() override;
    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    void OnDraw(CDC* dc) override;
    CRect GetKeyTipRect(CDC* dc, BOOL menu) override;
    BOOL OnKeyTip(BOOL menu) override;
    void OnLButtonDown(CPoint point) override;

    /// In the toolbar's order, then this button.
    std::vector<CZavuWeakPtr<CZavuBaseRibbonElement>> arHiddenItems;
    CString strMoreButtons;

private:
    void ShowHiddenItems(CPoint screen);
};
