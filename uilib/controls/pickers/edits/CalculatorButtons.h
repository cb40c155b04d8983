#pragma once

#include "uilib/toolbars/buttons/ToolbarButton.h"

class CZavuCalculator;

/// What a calculator's keys and its display share.
class CZavuCalculatorPiece : public CZavuToolbarButton {
public:
    void OnChangeParentWnd(CWnd* parent) override;
    BOOL OnToolHitTest(const CWnd*, TOOLINFO*) override { return FALSE; }

protected:
    explicit CZavuCalculatorPiece(LPCTSTR text) : CZavuToolbarButton(0, -1, text, FALSE, TRUE) {}

    CZavuCalculator* m_pCalculator = nullptr;
};

class CCalculatorButton : public CZavuCalculatorPiece {
    DECLARE_SERIAL(CCalculatorButton)

public:
    explicit CCalculatorButton(int digit = 0);
    /// Without a label it has that of the command.
    CCalculatorButton(LPCTSTR label, UINT command, UINT key, UINT secondKey = 0, BOOL virtualKey = FALSE,
                      BOOL control = FALSE, BOOL extraKey = FALSE);

    /// `key` is a virtual key or a character.
    bool IsPressedBy(UINT key, BOOL virtualKey) const;
    void OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal = TRUE,
                BOOL customizing = FALSE, BOOL highlighted = FALSE, BOOL drawBorder = TRUE,
                BOOL grayDisabled = TRUE) override;

    int m_nDigit = -1;
    UINT m_nCmd = 0;  ///< 0 for a digit
    UINT m_nKey = 0;
    UINT m_nKey2 = 0;
    bool m_bVirtualKey = false;  ///< else the keys are characters
    bool m_bCtrl = false;
    bool m_bExtraKey = false;  ///< the program's own
};

class CCalculatorDisplay : public CZavuCalculatorPiece {
    DECLARE_SERIAL(CCalculatorDisplay)

public:
    explicit CCalculatorDisplay(LPCTSTR text = nullptr) : CZavuCalculatorPiece(text ? text : u"0") {}

    void OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal = TRUE,
                BOOL customizing = FALSE, BOOL highlighted = FALSE, BOOL drawBorder = TRUE,
                BOOL grayDisabled = TRUE) override;
    BOOL FillAccessibilityData(CWnd* bar, CZavuAccessibilityData& data) override;

    bool m_bMemory = false;
};
