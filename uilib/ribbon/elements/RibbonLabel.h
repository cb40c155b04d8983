#pragma once

#include "uilib/ribbon/elements/RibbonButton.h"

/// A text in a panel, or a caption between the items of a menu.
class CZavuRibbonLabel : public CZavuRibbonButton {
    DECLARE_DYNCREATE(CZavuRibbonLabel)

public:
    CZavuRibbonLabel() = default;
    /// A text of several lines wraps so that it is no higher than two large images.
    explicit CZavuRibbonLabel(LPCTSTR text, BOOL multiLine = FALSE);

    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;
    CSize GetRegularSize(CDC* dc) override { return GetIntermediateSize(dc); }
    CSize GetCompactSize(CDC* dc) override { return GetIntermediateSize(dc); }
    CSize GetIntermediateSize(CDC* dc) override;
    BOOL IsTabStop() const override { return FALSE; }
    BOOL CanBeAddedToQuickAccessToolbar() const override { return FALSE; }
    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    int AddToListBox(CZavuRibbonCommandsListBox*, BOOL) override { return -1; }
    CZavuGridRow* AddToGrid(CZavuGridCtrl*, CZavuGridRow*) override { return nullptr; }
    void OnDraw(CDC* dc) override;
    void OnCalcTextSize(CDC* dc) override;
    void GetElementsByText(const CString&, CZavuRibbonElements&, DWORD) override {}
    void OnLButtonUp(CPoint) override {}

    BOOL bMenuCaption = FALSE;

private:
    bool HasCaptionLook() const { return bMenuCaption || IsMenuMode(); }
    bool IsMultiLine() const { return bAlwaysLarge && !HasCaptionLook(); }
};
