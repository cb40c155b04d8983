#pragma once

#include <map>

#include "uilib/toolbars/buttons/ToolbarButton.h"

class CZavuColorBar;

/// A piece of a colour bar: a colour's cell, or one of the rows with a text.
class CZavuToolBarColorButton : public CZavuToolbarButton {
    DECLARE_SERIAL(CZavuToolBarColorButton)

public:
    /// What tooltips and screen readers call a colour. Others are given by their numbers.
    static inline std::map<COLORREF, CString> m_ColorNames;
    static CString NameOf(COLORREF color);

    explicit CZavuToolBarColorButton(COLORREF color = 0, BOOL automatic = FALSE, BOOL other = FALSE,
                                     LPCTSTR text = nullptr, BOOL highlighted = FALSE, BOOL document = FALSE,
                                     BOOL custom = FALSE);
    /// A caption.
    CZavuToolBarColorButton(LPCTSTR text, BOOL document);

    bool IsTextRow() const { return m_bAutomatic || m_bOther || m_bLabel; }

    void OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal = TRUE,
                BOOL customizing = FALSE, BOOL highlighted = FALSE, BOOL drawBorder = TRUE,
                BOOL grayDisabled = TRUE) override;
    void OnChangeParentWnd(CWnd* parent) override;
    BOOL OnToolHitTest(const CWnd* bar, TOOLINFO* tool) override;
    BOOL FillAccessibilityData(CWnd* bar, CZavuAccessibilityData& data) override;

    COLORREF m_Color;
    bool m_bHighlighted = false;  ///< it is the bar's chosen colour
    bool m_bAutomatic = false;
    bool m_bOther = false;  ///< it opens a colour dialog
    bool m_bLabel = false;
    bool m_bDocument = false;  ///< one of the document's colours, or their caption
    bool m_bCustom = false;    ///< it shows the chosen colour when no other cell does
    CZavuColorBar* m_pParentBar = nullptr;

private:
    CString GetName() const { return IsTextRow() ? strText : NameOf(m_Color); }
    void DrawSwatch(CDC* dc, const CRect& swatch, bool filled) const;
    void DrawTextRow(CDC* dc, CRect area, CRect swatch, BOOL horizontal, int state);
};
