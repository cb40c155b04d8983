#pragma once

#include "uilib/ribbon/elements/RibbonButton.h"

/// What a panel shows instead of its elements when there is no room for them: one button that opens the panel as a
/// popup.
class CZavuRibbonDefaultPanelButton : public CZavuRibbonButton {
    DECLARE_DYNCREATE(CZavuRibbonDefaultPanelButton)

public:
    explicit CZavuRibbonDefaultPanelButton(CZavuRibbonPanel* panel = nullptr);

    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;
    CString GetToolTipText() const override;
    CSize GetImageSize(ImageKind kind) const override;
    void DrawImage(CDC* dc, ImageKind kind, CRect place) override;
    CZavuRibbonPanel* GetParentPanel() const override { return pParentPanel; }
    void OnShowPopupMenu() override;
    BOOL CanBeAddedToQuickAccessToolbar() const override { return TRUE; }
    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    int AddToListBox(CZavuRibbonCommandsListBox* list, BOOL deep) override;
    void OnDrawOnList(CDC* dc, const CString& text, int textOffset, CRect line, BOOL selected,
                      BOOL highlighted) override;
    void OnDraw(CDC* dc) override;
    BOOL OnKeyTip(BOOL menu) override;
    void OnLButtonDown(CPoint point) override;
    BOOL IsDefaultPanelButton() const override { return TRUE; }
    void OnClick(CPoint point) override;

    CZavuWeakPtr<CZavuRibbonPanel> pParentPanel;  ///< for which it stands
};
