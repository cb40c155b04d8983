#pragma once

#include "uilib/controls/pickers/colors/ColorBar.h"
#include "uilib/ribbon/galleries/RibbonPaletteButton.h"

class CZavuRibbonColorButton;

/// "Automatic" or "other colours" in the drop-down of a colour button.
class CZavuRibbonColorMenuButton : public CZavuRibbonButton {
    DECLARE_DYNCREATE(CZavuRibbonColorMenuButton)

public:
    enum Kind { kindNone = 0, kindAutomatic = 1, kindOther = 2 };

    CZavuRibbonColorMenuButton() = default;
    CZavuRibbonColorMenuButton(UINT id, LPCTSTR text, BOOL checked, CZavuRibbonColorButton* parent, int kind);

    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    void OnDraw(CDC* dc) override;

    CZavuWeakPtr<CZavuBaseRibbonElement> pParentButton;
    int nKind = kindNone;
};

/// A button with a stripe in the chosen colour, and a drop-down of colours to choose from. All buttons of a command
/// have one colour; CLR_NONE is the automatic one.
class CZavuRibbonColorButton : public CZavuRibbonPaletteButton {
    DECLARE_DYNCREATE(CZavuRibbonColorButton)

public:
    CZavuRibbonColorButton();
    CZavuRibbonColorButton(UINT id, LPCTSTR text, int smallImage = -1, int largeImage = -1, COLORREF color = CLR_NONE);

    void SetColor(COLORREF color);
    COLORREF GetColor() const { return m_Color; }
    /// The one under the mouse in the open drop-down; CLR_NONE: none.
    COLORREF GetHighlightedColor() const { return m_clrHighlighted; }
    COLORREF GetAutomaticColor() const { return m_clrAutomatic; }
    /// Of a box; CLR_NONE: there is none.
    COLORREF GetColorByIndex(int index) const;
    /// The first box of the colour, or -1.
    int GetIndexOf(COLORREF color) const;

    // ---- what the drop-down offers ----

    /// Null: the system's twenty colours.
    void SetPalette(CPalette* palette);
    /// At 100 %.
    void SetColorBoxSize(int width, int height);
    void SetColumns(int columns) { nPanelColumns = columns; }
    void EnableAutomaticButton(LPCTSTR label, COLORREF automatic, BOOL enable = TRUE, LPCTSTR toolTip = nullptr,
                               BOOL onTop = TRUE, BOOL frameStripe = FALSE);
    void EnableOtherButton(LPCTSTR label, LPCTSTR toolTip = nullptr, BOOL enable = TRUE);
    /// The frame is asked for them by DOVAVUDAVE__GETDOCUMENTCOLORS each time the drop-down opens.
    void EnableDocumentColors(LPCTSTR label, BOOL enable = TRUE);
    /// The first group takes the place of the palette. With `joined`, each column of boxes is drawn as one.
    void AddColorsGroup(LPCTSTR name, const CZavuColors& colors, BOOL joined = FALSE);
    void RemoveAllColorGroups();
    /// It looks like any other button, without the stripe.
    void SetPlainImage(BOOL plain = TRUE) { m_bPlainImage = plain; }

    void DrawImage(CDC* dc, ImageKind kind, CRect rect) override;
    BOOL HasMenu() const override { return TRUE; }
    void OnShowPopupMenu() override;
    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    LRESULT NotifyHighlightListItem(int index) override;
    void OnClickPaletteIcon(CZavuRibbonPaletteIcon* icon) override;
    CString GetIconToolTip(const CZavuRibbonPaletteIcon* icon) const override;
    BOOL OnClickPaletteSubItem(CZavuBaseRibbonElement* element, CZavuRibbonPanelMenuBar* menuBar) override;
    BOOL IsColorButton() const override { return TRUE; }
    void OnDrawPalette(CDC* dc, CRect rect, int image, CZavuRibbonPaletteIcon* icon, COLORREF textColor) override;

private:
    /// A column of boxes that are drawn as one: its first box and its last.
    struct BoxRange {
        int first;
        int last;

        bool Holds(int index) const { return first <= index && index <= last; }
    };
    /// "Automatic" or "other colours".
    struct MenuItem {
        BOOL isOffered = FALSE;
        CString label;
        CString toolTip;
    };

    void Initialize();
    void AddMenuItem(const MenuItem& item, int kind, BOOL above);
    CZavuColors AskForDocumentColors();
    void ApplyBoxSize();
    void ChooseOtherColor();
    void AskForColor();

    COLORREF m_Color = CLR_NONE;
    COLORREF m_clrHighlighted = CLR_NONE;
    COLORREF m_clrAutomatic = 0;
    CZavuColors m_colors;
    CZavuColors m_documentColors;
    BOOL m_bDocumentColors = TRUE;
    CString m_strDocument;
    MenuItem m_automatic;
    BOOL m_bAutomaticOnTop = TRUE;
    BOOL m_bFrameAutomaticStripe = FALSE;
    MenuItem m_other;
    BOOL m_bGrouped = FALSE;
    BOOL m_bPlainImage = FALSE;
    CSize m_sizeBox;
    std::vector<BoxRange> m_columnGroups;
};
