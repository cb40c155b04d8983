#pragma once

#include "platform/app/drawing/Dc.h"
#include "uilib/grid/GridTypes.h"

/// The part of a grid that keeps its fonts and its zoom.
class CZavuGridFonts {
public:
    /// Grids without a font of their own use the system's instead of the library's.
    static inline bool m_bUseSystemFont = true;

    /// Zoomed; while printing, the printer's.
    HFONT GetTextFont() const;
    HFONT GetScreenFont() const;
    HFONT GetBoldFont(BOOL scaled = TRUE) const;
    HFONT GetUnderlineFont(BOOL scaled = TRUE) const;
    /// Left and right: those of an edit box in the grid's font; top: how far down its text has to move in a row.
    CRect GetEditMargins() const { return m_rectEditMargins; }

    /// Within the limits of the options. What lies under the anchor, counted from the rows area's corner, stays there.
    void SetScale(double scale, BOOL notify = TRUE, CPoint anchor = CPoint(0, 0));
    double GetScale() const { return m_dblScale; }
    int Zoomed(int pixels) const;

    virtual void CreateFonts();
    virtual void CreateScaledFonts();
    virtual void CleanUpFonts();
    virtual void CalcEditMargins();

protected:
    explicit CZavuGridFonts(CZavuGridCtrl& grid) : m_Grid(grid) {}
    ~CZavuGridFonts() = default;

    /// It stays the caller's; null: the usual one.
    void SetBaseFont(HFONT font) { m_hBaseFont = font; }
    void ResetScale() { m_dblScale = 1.0; }
    /// Makes the fonts anew and lays the grid out for them.
    void UpdateFonts();

private:
    HFONT GetBaseFont() const;

    CZavuGridCtrl& m_Grid;
    HFONT m_hBaseFont = nullptr;
    CFont m_fontBold;
    CFont m_fontScaled;
    CFont m_fontScaledBold;
    CFont m_fontScaledUnderline;
    CRect m_rectEditMargins;
    double m_dblScale = 1.0;
};

/// Like `model`, with its height multiplied, and in another weight unless that is 0.
void CreateDerivedFont(CFont& font, HFONT model, double scale, int weight = 0);
