#pragma once

#include "uilib/ribbon/elements/BaseRibbonElement.h"

/// How far something is; or, in the infinite mode, that something goes on: then a short block moves with the position.
class CZavuRibbonProgressBar : public CZavuBaseRibbonElement {
    DECLARE_DYNCREATE(CZavuRibbonProgressBar)

public:
    CZavuRibbonProgressBar() = default;
    /// In pixels at 96 an inch.
    CZavuRibbonProgressBar(UINT id, int width, int height = 22, BOOL vertical = FALSE);

    void SetRange(int minimum, int maximum);
    /// What lies outside the range becomes its end.
    void SetPos(int position, BOOL redraw = TRUE);
    void SetInfiniteMode(BOOL infinite = TRUE) { bInfinite = infinite; }
    /// The filled part of a bar; empty when nothing is.
    void CalcChunkRect(const CRect& bar, CRect& chunk) const;
    /// On the quick access toolbar a vertical bar lies down.
    BOOL IsDrawnVertical() const { return bVertical && !bQuickAccessCopy; }

    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;
    CSize GetRegularSize(CDC* dc) override;
    BOOL IsTabStop() const override { return FALSE; }
    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    void OnDrawOnList(CDC* dc, const CString& text, int textOffset, CRect line, BOOL selected,
                      BOOL highlighted) override;
    void OnDraw(CDC* dc) override;
    BOOL CanBeStretched() const override { return FALSE; }
    BOOL HasImageArea() const override { return FALSE; }

    int nMin = 0;
    int nMax = 100;
    int nPos = 0;
    int nWidth = 100;
    int nHeight = 22;
    BOOL bInfinite = FALSE;
    BOOL bVertical = FALSE;
};
