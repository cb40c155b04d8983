#pragma once

#include "uilib/ribbon/elements/RibbonButton.h"

/// The caption above the tabs of a context: of categories that show only while, for one, a picture is selected. A click
/// activates the first of them.
class CZavuRibbonContextCaption : public CZavuRibbonButton {
    DECLARE_DYNCREATE(CZavuRibbonContextCaption)

public:
    CZavuRibbonContextCaption() = default;
    /// The colour is one of a tab.
    CZavuRibbonContextCaption(LPCTSTR name, UINT contextId, int color);

    UINT GetContextID() const { return nContextID; }
    int GetColorIndex() const { return nColor; }
    /// The right edge of the last tab below it.
    int GetRightTabX() const { return nRightTabX; }

    /// With the space around it. Measured once for a font.
    int GetTextWidth(CDC* dc);
    void CleanUpSizes() override { m_nTextWidth = -1; }

    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    void OnDraw(CDC* dc) override;
    BOOL IsTabStop() const override { return FALSE; }
    void OnLButtonUp(CPoint point) override;
    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;

    UINT nContextID = 0;
    int nColor = 0;
    int nRightTabX = -1;

private:
    int m_nTextWidth = -1;
};
