#pragma once

#include "uilib/ribbon/elements/RibbonButton.h"

class CZavuRibbonPaletteButton;

/// One item of a gallery, or one of the three small buttons at the side of a gallery that lies in the ribbon.
class CZavuRibbonPaletteIcon : public CZavuRibbonButton {
    DECLARE_DYNCREATE(CZavuRibbonPaletteIcon)

public:
    // Instead of an item's index.
    static constexpr int kScrollUp = -1;
    static constexpr int kScrollDown = -2;
    static constexpr int kMore = -3;

    CZavuRibbonPaletteIcon() = default;
    CZavuRibbonPaletteIcon(CZavuRibbonPaletteButton* palette, int index);
    void OnGone() override;

    BOOL IsItem() const { return nIndex >= 0; }
    /// Places the check box in the item; there is none unless the gallery has check boxes.
    void UpdateCheckRect();
    /// Also on the item that this one stands for, and on that of the command's other galleries.
    void SetItemChecked(BOOL checked);

    CWnd* GetParentWnd() const override;
    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;
    CString GetToolTipText() const override;
    CString GetDescription() const override;
    CSize GetRegularSize(CDC* dc) override;
    CSize GetCompactSize(CDC* dc) override { return GetRegularSize(dc); }
    CSize GetIntermediateSize(CDC* dc) override { return GetRegularSize(dc); }
    void OnAfterChangeRect(CDC* dc) override;
    BOOL CanBeAddedToQuickAccessToolbar() const override { return TRUE; }
    BOOL IsAutoRepeatMode(int& delay) const override;
    BOOL OnAutoRepeat() override;
    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    void OnDraw(CDC* dc) override;
    BOOL AddToQuickAccessToolbar(CZavuRibbonQuickAccessToolbar* toolbar) override;
    UINT GetNotifyID() const override;
    BOOL IsMenuModeExempt() const override;
    void OnLButtonDown(CPoint point) override;
    void OnHighlight(BOOL highlighted) override;
    /// The gallery tells it, also when the drop-down closes that the last of the buttons has opened.
    LRESULT NotifyHighlightListItem(int index) override;
    BOOL OnNavigateKey(UINT key) override;
    /// The button that opens the drop-down brings the gallery's own.
    void AddToKeyTips(CZavuRibbonKeyTips& keyTips) override;
    void OnClick(CPoint point) override;

    int nIndex = 0;
    int nImageIndex = 0;
    CZavuWeakPtr<CZavuRibbonPaletteButton> pPalette;
    // Its place among the items that show: there a look may round the gallery's corners.
    BOOL bFirstColumn = FALSE;
    BOOL bLastColumn = FALSE;
    BOOL bFirstRow = FALSE;
    BOOL bLastRow = FALSE;
    BOOL bItemChecked = FALSE;
    CRect rectCheck{0, 0, 0, 0};

private:
    /// By the user: the gallery hears of it.
    void ToggleCheck();
};
